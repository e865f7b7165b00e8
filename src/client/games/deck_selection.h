#pragma once

#include "client/games/game_requests.h"
#include "gui/framed_window.h"

class GUIButton;
class GUIDropDownBox;
class GUIStringGadget;

// The small window in which the player names his deck: a field and a Browse button or, for a theme
// format, a list of its decks. It reads no deck. Its target gets MessageDeckBrowse,
// MessageDeckChosen and MessageDeckSelectionClosed (client/window_messages.h). Main thread only.
class DeckSelectionWindow : public GUIFramedWindow {
public:
    enum Use {
        InForm, // whose OK it shares, and which sizes and places it
        Alone,
    };
    explicit DeckSelectionWindow(Use use);

    GUIRef<GUIObject> Target; // null for the parent

    // Of a window that stands alone.
    PendingJoin Join;
    GUIRef<GUIObject> Requester; // the question that waits meanwhile, or null

    // Shows it in the middle of an area, ready for the deck of this join.
    void OpenFor(const PendingJoin& join, const GUIObject& area);

    // Offers the field, or the theme decks if the format's name says so.
    void UpdateGadgets(std::string_view format_name);

    void ShowName(std::string_view file);

    // From LastDeckLoaded to the field, and back.
    void ShowLastDeck();
    void RememberName() const;

    // The file that the player means with this message; empty if he wants the file requester.
    std::string ChosenFile(int message) const;

    void LayoutChildren() override;

protected:
    ~DeckSelectionWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    GUIStringGadget* const name_;
    GUIButton* const browse_;
    GUIButton* const okay_; // null in a form
    GUIDropDownBox* const theme_list_;
    std::vector<std::string> theme_files_; // by the list's values
};
