#pragma once

#include "client/lobby/room_canvas.h"
#include "gui/buttons.h"
#include "gui/framed_window.h"

class GUIScrollBar;

// A button at the bottom of the room. Its message is a RoomAction or one of the display's own.
class RoomDisplayBtn : public GUIButton {
public:
    RoomDisplayBtn(std::string_view label, int message, uint32_t first, uint32_t second);

    // Of Join the game and its type; of the server's buttons the item's id and first value; of the
    // team buttons the player and his team.
    uint32_t First, Second;
    uint32_t Rule = 0; // ButtonForParticipants, ButtonForOthers or neither

protected:
    ~RoomDisplayBtn() override = default;
};

// The window that shows the room: as a picture or as tables, with a button to change between them.
// Along its bottom stand the server's buttons and those that the selected row brings. Main thread
// only.
//
// What it shows is in room_display.cpp, what it does at the player's word in room_actions.cpp.
class RoomDisplayWindow : public GUIFramedWindow {
public:
    // The lobby, its parent, gets the commands that open windows.
    explicit RoomDisplayWindow(GUIObject& lobby);

    RoomBitmapsWindow* const Canvas;
    RoomTableList Tables; // of the table view

    // Replaces all that it shows. In the same room the player finds everything as he has left it,
    // but for what is still missing in a partial state.
    void Show(RoomState state, bool same_room, bool partial);

    // Opens the room's help page. False when it has none.
    bool ShowHelp() const;

    // Whether the player takes part in the room's event: a row is his, or names him in a team.
    bool IsParticipant() const { return participant_; }

    RoomDisplayBtn* ButtonFor(int message) const; // or null

    void LayoutChildren() override;

protected:
    ~RoomDisplayWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    enum Message {
        MessageToggleView = 0x4000045D,
        MessageDropOutConfirmed = 0x40000460,
        MessageHelp = 0x40000463,
        MessageDeleteConfirmed = 0x40000464,
        MessageDelete = 0x40000465,
        MessageFinishConfirmed = 0x40000479,
        MessageFinish = 0x4000047A,
        MessageDeleteClanConfirmed = 0x4000047B,
        MessageInvite = 0x400F4318,
        MessageNameTeam = 0x400F431B,
        MessageTeamNamed = 0x400F431C,
        MessageResignTeam = 0x400F431D,
    };

    void ReplaceTables(const std::vector<SpreadSheetHeaderItem>& tables, bool same_room);
    void ReplaceButtons(const std::vector<RoomButtonItem>& buttons);
    void AddTeamButtons();
    RoomDisplayBtn*
    AddARoomButton(const char* label, int message, uint32_t first = 0, uint32_t second = 0);
    void EnableButton(int message, bool enabled);
    void UpdateInviteButton();

    enum class View { Graphic, Tables };
    void ToggleMode(View view);

    void LayOutCanvas();
    void ShowScrollBar(GUIRef<GUIScrollBar>& bar, bool needed, bool vertical);
    void LayOutButtons();
    void LayOutTables();

    // Rows
    std::vector<TextLine*> SelectedRows() const; // the first of each table
    RoomSpreadSheet* TableOf(const TextLine& row) const;
    void SelectOnly(const TextLine& row);
    void RowSelected(const TextLine& row);
    void OfferButtonsFor(const TextLine& row);
    void DisableRowButtons(std::initializer_list<int> messages);
    void SelectionCleared();
    void FollowRow(const TextLine& row);
    uint32_t MenuMaskOf(const TextLine& row) const;
    void OpenRowMenu(const TextLine& row, int x, int y);
    void DoMenuEntry(int entry, uint32_t id, uint32_t type);

    // Commands
    bool SendID(const GUIMessage& message);
    void Join(uint32_t game_id, uint32_t type);
    void SendSettings(uint32_t event);
    void AskAboutEvents(const char* question, int yes);
    void AskAboutClans();
    void AskForTeamName(uint32_t team);
    void InviteSelected();

    GUIObject& lobby_;
    GUIButton* const help_button_;
    GUIToggleButton* const view_toggle_;
    GUIRef<GUIScrollBar> vertical_bar_, horizontal_bar_; // of the canvas; null while not needed
    std::vector<RoomDisplayBtn*> buttons_;               // from right to left

    View view_ = View::Graphic;
    KeptPlace<View> kept_view_;
    KeptPlace<std::pair<int, int>> kept_scroll_; // of the canvas
    std::string help_page_ = "webhelp/main.htm";
    bool lists_events_ = false, participant_ = false;
};
