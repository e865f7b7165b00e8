#pragma once

#include "card_views/card_window.h"

#include <string>

// How large the editors' cards are by the player's preference, and how far apart they lie in a
// pile.
struct DeckCardLook {
    int Size, Width, Height, PileOffset;
};
DeckCardLook PreferredDeckCardLook();

// A card in a deck editor. It tells its parent what the mouse does (DeckEditorWindow::Message).
class DeckEditCardWindow : public CardWindow {
public:
    explicit DeckEditCardWindow(int card_id, int size = PreferredDeckCardLook().Size);

    const int CardID;
    std::string Count;         // printed over the picture, if there is any
    bool KeepSelected = false; // whatever the rubber band does

    bool IsSelected() const { return CardFlags & CWF_GREEN_FRAME; }
    void Select(bool selected);
    void SetCardFlag(CardWindowFlag flag, bool on); // also of its halves

    void Draw(int x, int y) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    void MouseIsOverYou(int x, int y) override;

protected:
    ~DeckEditCardWindow() override = default;

private:
    void Tell(int code, int x, int y);

    int press_x_ = 0, press_y_ = 0;
};
