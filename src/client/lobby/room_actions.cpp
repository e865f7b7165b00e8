#include "base/localised_text.h"
#include "base/text.h"
#include "base/text_format.h"
#include "client/chat/user_actions.h"
#include "client/games/game_requests.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "gui/pop_up_menu.h"
#include "gui/toolkit_messages.h"
#include "net/packet_types.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "session/number_packets.h"

#include <algorithm>

// What the room display does with the rows that the player picks and the buttons that he clicks.

namespace {

constexpr size_t team_name_size = 128, background_name_size = 13; // bytes, with their ends

// The rows that lead somewhere, with the button that each brings and the packet that takes its id.
// Joining is the lobby's work.
constexpr struct RowCommand {
    RoomAction Kind;
    const char* Label;
    std::optional<PacketKind> Sends;
} row_commands[] = {
    {ActionJoin, "Join", {}},
    {ActionWatch, "Watch", PacketWatchGame},
    {ActionGoTo, "Go To", PacketChangeRoom},
    {ActionReplay, "Replay", PacketReplayGame},
};

const RowCommand* CommandOf(int kind)
{
    const auto* const command = std::ranges::find(row_commands, kind, &RowCommand::Kind);
    return command == std::end(row_commands) ? nullptr : command;
}

bool IsManager()
{
    return Session.AccountFlags & AccountManagesEvents;
}

void Invite(uint32_t user_id, uint32_t event)
{
    Session.HandleDatagramToLoginServer(Packet(PacketTeamInvite).U32(user_id).U32(event).Text(""));
}

const TextLine& RowOf(void* pointer)
{
    return *static_cast<const TextLine*>(pointer);
}

} // namespace

bool RoomDisplayWindow::HandleMessage(const GUIMessage& message)
{
    if (SendID(message))
        return true;
    const RoomDisplayBtn* const button = ButtonFor(message.Code);
    switch (message.Code) {
    case ActionNewGame:
        return Send(&lobby_, {.Code = LobbyGames::MessageNewGame});
    case ActionNewTournament:
    case ActionNewEvent:
        return Send(&lobby_, {.Code = RoomWindow::MessageNewTournament});
    case ActionNewClan:
        return Send(&lobby_, {.Code = RoomWindow::MessageNewClan});
    case ActionClanMessage:
        return Send(&lobby_, {.Code = RoomWindow::MessageClanMessage});
    case ActionJoin:
        if (button)
            Join(button->First, button->Second);
        return true;
    case ActionEventCommand10:
        if (button)
            SendSettings(button->First);
        return true;
    case ActionDrop:
        CallAndAsk(
            {
                .Title = GetString("Confirmation Window"),
                .Text = GetString("Are you sure you want to drop?"),
                .Yes = MessageDropOutConfirmed,
                .HelpPage = "file:webhelp/tournaments.htm",
                .Target = this,
            },
            "sounds/bell.wav");
        return true;
    case MessageDropOutConfirmed:
        if (const RoomDisplayBtn* const drop = ButtonFor(ActionDrop))
            SendCancelGame(drop->First);
        return true;
    case MessageDelete:
        AskAboutEvents("Do You Really Want to Delete Tournament?", MessageDeleteConfirmed);
        return true;
    case MessageFinish:
        AskAboutEvents("Do You Really Want to Finish Tournament?", MessageFinishConfirmed);
        return true;
    case ActionDeleteClan:
        AskAboutClans();
        return true;
    case MessageInvite:
        InviteSelected();
        return true;
    case MessageNameTeam:
        if (button)
            AskForTeamName(button->Second);
        return true;
    case MessageTeamNamed:
        if (const std::string name = TypedText(message); !name.empty())
            Session.HandleDatagramToLoginServer(Packet(PacketNameTeam)
                                                    .U32(uint32_t(message.P1))
                                                    .Text(FitText(name, team_name_size).Text));
        return true;
    case MessageHelp:
        return ShowHelp();
    case MessageMenuChosen:
        DoMenuEntry(int(message.P1), uint32_t(message.P2), uint32_t(intptr_t(message.P4)));
        return true;
    case MessageLineDoubleClicked:
        FollowRow(RowOf(message.P4));
        return true;
    case RoomSpreadSheet::MessageClicked:
        UpdateInviteButton();
        return true;

    // These change the buttons or the view.
    case MessageLinePressed:
        RowSelected(RowOf(message.P4));
        return true;
    case MessageLineSelectedByKey:
        if (RowOf(message.P3).Selected)
            RowSelected(RowOf(message.P3));
        return true;
    case MessageLineRightPressed:
        OpenRowMenu(RowOf(message.P4), int(message.P1), int(message.P2));
        RowSelected(RowOf(message.P4));
        return true;
    case MessageNoLinePressed:
        SelectionCleared();
        break;
    case MessageToggleView:
        ToggleMode(view_ == View::Graphic ? View::Tables : View::Graphic);
        break;
    default:
        return GUIFramedWindow::HandleMessage(message);
    }
    LayoutChildren();
    Redraw();
    return true;
}

// The commands that are no more than a packet with an id.
bool RoomDisplayWindow::SendID(const GUIMessage& message)
{
    enum Source { ButtonsFirst, ButtonsSecond, Question, Rows };
    static constexpr struct Command {
        int Code;
        PacketKind Sends;
        Source ID;
    } commands[] = {
        {ActionWatch, PacketWatchGame, Rows},
        {ActionGoTo, PacketChangeRoom, Rows},
        {ActionReplay, PacketReplayGame, Rows},
        {ActionEventCommand11, PacketRoomButton11, ButtonsFirst},
        {ActionEventCommand12, PacketRoomButton12, ButtonsFirst},
        {MessageResignTeam, PacketResignTeam, ButtonsSecond},
        {MessageDeleteConfirmed, PacketDeleteTournament, Question},
        {MessageFinishConfirmed, PacketFinishTournament, Question},
        {MessageDeleteClanConfirmed, PacketDeleteClan, Question},
    };
    const Command* const command = std::ranges::find(commands, message.Code, &Command::Code);
    if (command == std::end(commands))
        return false;
    if (command->ID == Rows) {
        for (const TextLine* row : SelectedRows())
            SendNumber(command->Sends, RoomRow(*row).ID);
    } else if (command->ID == Question) {
        SendNumber(command->Sends, uint32_t(message.P1));
    } else if (const RoomDisplayBtn* const button = ButtonFor(message.Code)) {
        SendNumber(command->Sends, command->ID == ButtonsFirst ? button->First : button->Second);
    }
    return true;
}

void RoomDisplayWindow::Join(uint32_t game_id, uint32_t type)
{
    Send(&lobby_, {.Code = LobbyGames::MessageJoinByRow, .P1 = game_id, .P2 = type});
}

void RoomDisplayWindow::SendSettings(uint32_t event)
{
    constexpr size_t size_without_name = 32;
    const std::string_view name = FitText(GlobalPrefs.BackgroundName, background_name_size).Text;
    ByteWriter packet = Packet(PacketRoomButton10);
    packet.U32(event).U32(GlobalPrefs.MyTurnStops).U32(GlobalPrefs.OthersTurnStops);
    packet.U32(GlobalPrefs.AutoYields).Text(name).At(size_without_name + name.size());
    Session.HandleDatagramToLoginServer(packet);
}

// Elsewhere than in an event room a row leads to the event's room, and its type names the event.
void RoomDisplayWindow::AskAboutEvents(const char* question, int yes)
{
    for (const TextLine* line : SelectedRows()) {
        const RoomRow row(*line);
        const intptr_t id = lists_events_ ? row.ID : row.Type;
        AskToConfirm({.Text = GetString(question), .Yes = yes, .Target = this, .P1 = id});
    }
}

void RoomDisplayWindow::AskAboutClans()
{
    for (const TextLine* row : SelectedRows())
        AskToConfirm({
            .Text = SPrintF(
                GetFormat("Do You Really Want to Delete Clan %s?"), GetNthField(0, row->Text)),
            .Yes = MessageDeleteClanConfirmed,
            .Target = this,
            .P1 = RoomRow(*row).ID,
        });
}

void RoomDisplayWindow::AskForTeamName(uint32_t team)
{
    OpenBox({
        .Title = GetString("Name your team"),
        .Yes = MessageTeamNamed,
        .Prompt = GetString("Enter your team's name:"),
        .Close = DialogOnlyCloses,
        .Target = this,
        .P1 = team,
        .CanBeMinimised = true,
    });
}

void RoomDisplayWindow::InviteSelected()
{
    for (const RoomSpreadSheet* table : Tables.AfterFirst())
        if (const TextLine* const row = table->SelectedRow())
            return Invite(RoomRow(*row).ID, RoomRow(*row).Type);
    Invite(0, 0);
}

std::vector<TextLine*> RoomDisplayWindow::SelectedRows() const
{
    std::vector<TextLine*> rows;
    for (const RoomSpreadSheet* table : Tables.All())
        if (TextLine* const row = table->SelectedRow())
            rows.push_back(row);
    return rows;
}

RoomSpreadSheet* RoomDisplayWindow::TableOf(const TextLine& row) const
{
    for (RoomSpreadSheet* table : Tables.All())
        if (std::ranges::find(table->Lines(), &row) != table->Lines().end())
            return table;
    return nullptr;
}

void RoomDisplayWindow::SelectOnly(const TextLine& row)
{
    for (const RoomSpreadSheet* table : Tables.All())
        for (TextLine* other : table->Lines())
            other->Selected = other == &row;
}

void RoomDisplayWindow::RowSelected(const TextLine& row)
{
    OfferButtonsFor(row);
    UpdateInviteButton();
    LayoutChildren();
    // The first button takes room from the table.
    if (RoomSpreadSheet* const table = TableOf(row))
        table->MakeLineVisible(&row);
    Redraw();
}

void RoomDisplayWindow::OfferButtonsFor(const TextLine& line)
{
    SelectOnly(line);
    if (view_ == View::Graphic)
        return; // the row cannot be seen there
    EnableButton(ActionDeleteClan, true);
    DisableRowButtons({ActionJoin, ActionWatch, ActionReplay, ActionGoTo});

    const RoomRow row(line);
    const bool has_joined =
        row.Kind == ActionJoin && MainWindow->Room->Games->FindWaitingRoom(row.ID);
    if (const RowCommand* const command = CommandOf(row.Kind); command && !has_joined)
        AddARoomButton(command->Label, row.Kind, row.ID, row.Type);
    if (IsManager() && (row.Kind == ActionGoTo || lists_events_)) {
        AddARoomButton("Delete", MessageDelete);
        AddARoomButton("Finish", MessageFinish);
    }
}

// Beside a button to drop from the room's event, Join is the server's and stays.
void RoomDisplayWindow::DisableRowButtons(std::initializer_list<int> messages)
{
    for (const int message : messages)
        if (message != ActionJoin || !ButtonFor(ActionDrop))
            EnableButton(message, false);
}

void RoomDisplayWindow::SelectionCleared()
{
    DisableRowButtons(
        {ActionJoin, ActionWatch, ActionReplay, ActionGoTo, ActionDeleteClan, MessageDelete,
         MessageFinish});
}

void RoomDisplayWindow::FollowRow(const TextLine& line)
{
    const RoomRow row(line);
    const RowCommand* const command = CommandOf(row.Kind);
    if (command && command->Sends)
        SendNumber(*command->Sends, row.ID);
    else if (command)
        Join(row.ID, row.Type);
}

// 0 for no menu.
uint32_t RoomDisplayWindow::MenuMaskOf(const TextLine& line) const
{
    const RoomRow row(line);
    if (row.Kind == ActionReplay) {
        const bool is_featured = line.Text.find("{q}") != line.Text.npos;
        const bool may_feature = IsManager() && row.Type != 0 && !is_featured;
        return OfferNoInformation | OfferReplayGame | (may_feature ? OfferFeatureMatch : 0u);
    }
    if (row.Kind != ActionLonePlayer && row.Kind != ActionTeam)
        return 0;

    const TextLine* my_team = nullptr;
    if (const RoomSpreadSheet* table = TableOf(line);
        table->IsTeamTable() && table != Tables.All().front()) {
        const auto captained = std::ranges::find_if(
            table->Lines(), [](const TextLine* team) { return IAmCaptainInTeamLine(*team); });
        if (captained != table->Lines().end())
            my_team = *captained;
    }
    if (row.Kind == ActionLonePlayer && my_team && my_team != &line)
        return OfferInviteToTeam;
    if (row.ID == Session.MyUserID || my_team == &line)
        return OfferNoInformation | OfferNameTeam;
    return 0;
}

// The menu carries the row's id and type: the row itself goes with the next state.
void RoomDisplayWindow::OpenRowMenu(const TextLine& row, int x, int y)
{
    const RoomSpreadSheet* const table = TableOf(row);
    const uint32_t mask = table ? MenuMaskOf(row) : 0;
    if (!mask)
        return;
    GUIMenuObject* const menu = CreateUserListMenu(this, table->X + x, table->Y + y, mask);
    menu->UserValue = RoomRow(row).ID;
    menu->UserValue2 = RoomRow(row).Type;
}

void RoomDisplayWindow::DoMenuEntry(int entry, uint32_t id, uint32_t type)
{
    switch (entry) {
    case UserActionInformation:
        return InfoByID(id);
    case UserActionInviteToTeam:
        return Invite(id, type);
    case UserActionNameTeam:
        return AskForTeamName(type);
    case UserActionReplayGame:
        return SendNumber(PacketReplayGame, id);
    case UserActionFeatureMatch:
        return Session.HandleDatagramToLoginServer(Packet(PacketFeatureMatch).U32(id).U32(type));
    }
}
