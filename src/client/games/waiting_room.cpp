#include "client/games/waiting_room.h"

#include "base/localised_text.h"
#include "client/chat/chat_panel.h"
#include "client/game_servers/game_endings.h"
#include "client/games/avatar_room.h"
#include "client/games/game_requests.h"
#include "client/games/game_window_frame.h"
#include "client/games/table_seats.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "gui/buttons.h"
#include "gui/string_gadget.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/number_packets.h"
#include "session/test_player.h"

GameStatusWindow::GameStatusWindow(const GameTableStatus& table, GUIObject* lobby)
    : GUIFramedWindow(0, 0, 400, 500, "", TitleBar::Minimise), GameID(table.GameID),
      IsTournamentQueue(table.IsTournamentQueue), play_format_(table.PlayFormat),
      is_host_(table.HostID == Session.MyUserID), lobby_(lobby), table_(new AvatarRoom(table)),
      chat_(new GUIUnFramedChatBox(10, 10, 50, 100, CHAT_GAME_TABLE)),
      start_(AddAButton(0, 0, GameButtonWidth, MessageStart, StandardOkay)),
      leave_(AddAButton(0, 0, GameButtonWidth, MessageLeave, StandardCancel)),
      help_(AddAHelpButton(0, 0, GameButtonWidth, "file:webhelp/press_start.htm"))
{
    DressGameWindow(*this);
    for (GUIObject* child : std::initializer_list<GUIObject*>{table_, chat_, start_, leave_, help_})
        AddChild(child);
    LabelButton(*start_, "Start"); // the title calls it so
    LabelButton(*leave_, "Leave");
    start_->Disable();
    if (IsTournamentQueue) {
        Title = GetString("Tournament Queue. Waiting for Players.");
        table_->Disable();
    }
    GameStatusWindow::LayoutChildren();

    MainField = chat_->InputLine;
    chat_->ChannelID = GameID;
    chat_->AddUser("@R" + Session.MyName, Session.MyName, Session.MyUserID);
    chat_->AddChatLine(SPrintF(
        GetFormat(
            IsTournamentID(GameID) ? "@BThis is a %s %s tournament." : "@BThis is a %s %s game."),
        WhichGameType(int(table.Type)), GameTypeDescription(int(table.Type))));
}

void GameStatusWindow::ShowPlayers(std::vector<SeatedPlayer> players)
{
    if (IsTournamentQueue) {
        if (!players.empty())
            ContentsChanged();
        return;
    }
    const int seats = MostPlayers(play_format_);
    std::erase_if(players, [&](const SeatedPlayer& player) { return player.Seat >= seats; });
    player_count_ = int(players.size());
    table_->SeatPlayers(players, is_host_ && !IsTournamentID(GameID) && seats > 2);

    if (game_begins_)
        return Redraw();
    const bool can_start = is_host_ && player_count_ >= LeastPlayers(play_format_);
    Title = GetString(can_start ? "Press Start to Begin" : "Waiting for Players");
    if (can_start)
        OfferToStart();
    if (!players.empty())
        UnMinimize();
    Redraw();
}

void GameStatusWindow::GameBegins()
{
    game_begins_ = true;
    Title = GetString("The Game Begins");
    start_->Disable();
    Destroy(question_);
    chat_->KeepsLine = true;
    Redraw();
}

void GameStatusWindow::OfferToStart()
{
    start_->Enable();
    if (!Autobot)
        return ActivateWindowAndOrBeep(this, "sounds/chirp.wav");
    const bool plays = Autobot->Flags & (RobotInfo::Joins | RobotInfo::HasPartner);
    Send(this, {.Code = plays ? MessageStart : MessageLeave});
}

void GameStatusWindow::AskToStartWithFewer()
{
    question_ = OpenBox({
        .Text = GetString("Are you sure you want to start with fewer than 8 players? "),
        .Yes = MessageStartWithFewer,
        .No = DialogOnlyCloses,
        .Target = this,
    });
    ActivateWindowAndOrBeep(nullptr, "sounds/challeng.wav");
}

bool GameStatusWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageStart:
        if (IsTournamentQueue || question_)
            return true;
        if (IsTournamentID(GameID) && player_count_ < MostSeats) {
            AskToStartWithFewer();
            return true;
        }
        [[fallthrough]];
    case MessageStartWithFewer:
        SendNumber(PacketStartGame, GameID);
        return true;
    case MessageLeave:
        SendCancelGame(GameID);
        if (game_begins_)
            CancelGameByID(GameID);
        return true;
    }
    return GUIFramedWindow::HandleMessage(message);
}

void GameStatusWindow::Leaving()
{
    Destroy(question_);
    GUIFramedWindow::Leaving();
}

void GameStatusWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (type == ButtonEventType::LeftRelease && table_->HitTest(x, y))
        Send(lobby_, {.Code = MessageShowGameTable, .P1 = GameID});
    GUIFramedWindow::DoButtonEvent(type, x, y, modifiers);
}

void GameStatusWindow::LayoutChildren()
{
    PlaceGameButtons(*this, (Width - GameButtonsWidth) / 2, {start_, leave_, help_});
    const int width = Inside().Width;
    const int chat_top = IsTournamentQueue ? TopBorder : 2 * Height / 3;
    const int chat_bottom = start_->Y - (IsTournamentQueue ? 6 : 4);
    chat_->PlaceAt({LeftBorder, chat_top, width, chat_bottom - chat_top});
    table_->PlaceAt({LeftBorder, TopBorder, width, chat_top - 10 - TopBorder});
    GUIFramedWindow::LayoutChildren();
}
