#pragma once

#include "client/tournaments/tournament_rules.h"
#include "gui/framed_window.h"

class DeckSelectionWindow;
struct DeckNumbers;
class GUIButton;
struct RoomHead;

// The form in which the player sets up a tournament or a league: a control for each row of
// SettingRows. It belongs to the lobby, sends the request itself and then only hides, so that it
// still has his choices the next time. Main thread only.
class StartTournamentWindow : public GUIFramedWindow {
public:
    // The room is the one that the lobby shows, whichever that is.
    StartTournamentWindow(GUIObject& lobby, const RoomHead& room);

    void Open();

    void LayoutChildren() override;
    void DrawChildren(int x, int y) override;

protected:
    ~StartTournamentWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    enum Message {
        MessageOkay = 0x4000045A,
        MessageCancel = 0x4000045C,
        MessageBoxChecked = 0x40000478,
    };

    GUIObject* NewControl(const SettingRow& row);
    TournamentPlace Place() const;
    void ReadControls();
    void ValidateAndRefresh();

    // These get the top of the first free line, and give the next.
    int LayOutRows(int y, int line_step);
    int LayOutCheckBoxes(int y, int line_step);

    void LayOutForm(int line_step); // and gives the window its height
    int Column() const { return Width / 2 - 25; }

    void Browse();
    void SendRequest();
    void SendWith(const DeckNumbers& deck);

    GUIObject& lobby_;
    const RoomHead& room_;
    TournamentSettings settings_;
    BySetting<GUIObject*> controls_;
    DeckSelectionWindow* const deck_;
    GUIButton *const okay_, *const cancel_, *const help_;
    int deck_code_ = -1; // the type and product that the deck window was made for
};
