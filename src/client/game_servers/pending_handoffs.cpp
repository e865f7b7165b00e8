#include "client/game_servers/pending_handoffs.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "client/chat/chat_panel.h"
#include "client/decks/game_editors.h"
#include "client/draft/drafts.h"
#include "client/duel/duels.h"
#include "client/duel/game_boxes.h"
#include "client/game_servers/game_connection_status.h"
#include "client/game_servers/game_endings.h"
#include "client/lobby/lobby_games.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/outer_main_window.h"
#include "gui/focus.h"
#include "gui/string_gadget.h"
#include "session/login_session.h"

#include <algorithm>

bool UseSetSocketOpt = false;

namespace {

// In seconds.
constexpr int pause_between_attempts = 3;
constexpr int longest_attempt = 60;
constexpr int before_countdown = 60;
constexpr int longest_handoff = 420;         // from the first socket on
constexpr int longest_wait_for_socket = 600; // from the hand-off on

constexpr char GameServerInitError[] = "Could not initialize a connection: Could not connect.";

// Says who we are. A watcher's line stays plain; on all others both sides use the key from here on.
void Join(RealTCPConnection& line, const GameServerHandoffPacket& packet)
{
    if (!packet.IsDraft() && packet.Flags & GameServerHandoffPacket::Watch) {
        line.SendDatagram(Packet(PacketJoinAsWatcher).U32(Session.MyUserID).Written());
        return;
    }
    line.SendDatagram(
        Packet(PacketJoinGameServer).U32(packet.GameID).U32(Session.MyUserID).Written());
    line.InitEncryption(packet.Key);
}

// Joins, and gives the line to the window that plays on it.
void HandoffPlayer(
    const GameServerHandoffPacket& packet, std::unique_ptr<RealTCPConnection> line,
    const UnsentLine& typed)
{
    if (packet.IsDraft())
        Log("GameServerHandoffPacket p1->TournamentID is %d", packet.TournamentID);
    if (packet.IsDraft() ? FindDraft(packet.TournamentID) != nullptr : !CheckDuelSeats(packet))
        return;
    Join(*line, packet);
    if (packet.IsDraft())
        OpenDraft(packet, std::move(line), typed);
    else
        OpenDuel(packet, std::move(line), typed);
}

bool IsWatched(const GameServerHandoffPacket& packet)
{
    return !packet.IsDraft() && packet.Flags & GameServerHandoffPacket::Watch;
}

// These two give what the player was typing in what they close.
UnsentLine CloseWaitingRooms(const GameServerHandoffPacket& packet)
{
    UnsentLine typed;
    if (IsWatched(packet))
        return typed;
    for (const uint32_t id : {packet.GameID, packet.TournamentID})
        if (UnsentLine line = DropGameTable(id); !line.Text.empty())
            typed = std::move(line);
    return typed;
}

// The game's own window takes their place.
UnsentLine CloseWhatCameBefore(const GameServerHandoffPacket& packet)
{
    UnsentLine in_editor = CloseDeckEditorForGame(packet.GameID, packet.TournamentID);
    UnsentLine in_room = CloseWaitingRooms(packet);
    return in_room.Text.empty() ? in_editor : in_room;
}

// One hand-off: it waits, tries to connect, and waits again, until it is done.
class HandoffPlayerStruct {
public:
    HandoffPlayerStruct(
        const GameServerHandoffPacket& packet, int64_t not_before, std::optional<UnsentLine> typed)
        : Handoff(packet), typed_(std::move(typed)), next_attempt_(not_before)
    {
        if (typed_ && typed_->HadKeyboard && !typed_->Text.empty())
            GoOnTyping();
    }

    const GameServerHandoffPacket Handoff;

    void ProcessTimedEvent();
    void Finish();
    bool IsDone() const { return done_; }

private:
    void GoOnTyping();
    void EndTyping();
    void MakeSocket(int64_t now);
    void Pause(int64_t now);
    void ShowCountdown(int64_t now);
    void GiveUp();

    std::unique_ptr<RealTCPConnection> line_; // null between attempts
    GUIRef<GameConnectionStatusWindow> countdown_;
    bool done_ = false;
    std::optional<UnsentLine> typed_; // in the window that has closed
    GUIRef<GUIStringGadget> field_;   // without a size: takes the rest of that line meanwhile

    // By the wall clock.
    const int64_t made_ = platform::WallTime();
    int64_t next_attempt_;
    std::optional<int64_t> first_attempt_;
    int64_t this_attempt_ = 0;
};

// Those that are done stay until the walk over the list is over.
std::vector<std::unique_ptr<HandoffPlayerStruct>> HandoffPlayerList;

void HandoffPlayerStruct::ProcessTimedEvent()
{
    const int64_t now = platform::WallTime();
    if (field_ && !PlayerTypesIn(field_))
        EndTyping();
    if (!done_ && !line_ && now >= next_attempt_)
        MakeSocket(now);
    if (done_ || !first_attempt_)
        return;

    if (line_) {
        line_->TryToConnect();
        if (line_->Flags & ConnectionClosed) {
            Pause(now);
        } else if (line_->Flags & ConnectionConnected) {
            if (UseSetSocketOpt)
                platform::SendWithoutDelay(line_->Socket());
            auto line = std::move(line_);
            Finish();
            return HandoffPlayer(Handoff, std::move(line), *typed_);
        } else if (now > this_attempt_ + longest_attempt) {
            line_.reset();
        }
    }

    if (now > *first_attempt_ + longest_handoff)
        GiveUp();
    else if (now > *first_attempt_ + before_countdown)
        ShowCountdown(now);
}

// Until the window comes back or he pauses. In the lobby, which shows now, everybody would read it.
void HandoffPlayerStruct::GoOnTyping()
{
    field_ = new GUIStringGadget(0, 0, 0, 0);
    OuterMainWindow->AddChild(field_);
    field_->Set(typed_->Text);
    ClaimKeyboard(field_);
}

void HandoffPlayerStruct::EndTyping()
{
    typed_ = {field_->Text(), KeyOwner == field_};
    Destroy(field_);
}

void HandoffPlayerStruct::Finish()
{
    done_ = true;
    line_.reset();
    Destroy(countdown_);
    if (field_)
        EndTyping();
    if (!typed_)
        typed_ = CloseWhatCameBefore(Handoff);
}

void HandoffPlayerStruct::MakeSocket(int64_t now)
{
    line_ = std::make_unique<RealTCPConnection>(uint16_t(Handoff.Port), Handoff.Address, false);
    if (!(line_->Flags & ConnectionClosed)) {
        first_attempt_ = first_attempt_.value_or(now);
        this_attempt_ = now;
    } else if (now <= made_ + longest_wait_for_socket) {
        Pause(now);
    } else {
        const int error = line_->LastError;
        Finish();
        Announce({
            .Text = SPrintF(
                GetFormat("Failed to init game/draft server connection. %s (%d)"),
                GetString(GameServerInitError), error),
        });
    }
}

void HandoffPlayerStruct::Pause(int64_t now)
{
    line_.reset();
    next_attempt_ = now + pause_between_attempts + 1; // the present second is nearly over at worst
}

void HandoffPlayerStruct::ShowCountdown(int64_t now)
{
    if (!countdown_)
        countdown_ = new GameConnectionStatusWindow(
            OuterMainWindow, AddressText(Handoff.Address), Handoff.Port);
    countdown_->SetSecondsLeft(int(*first_attempt_ + longest_handoff - now));
}

void HandoffPlayerStruct::GiveUp()
{
    constexpr uint8_t only_a_report = 1;

    Finish();
    if (Session.IsConnected())
        Session.HandleDatagramToLoginServer(Packet(PacketLogOut)
                                                .U8(only_a_report)
                                                .At(16)
                                                .U32(Handoff.Port)
                                                .Text(AddressText(Handoff.Address)));
    CancelGameByID(Handoff.GameID);
    Announce({
        .Text = GetString("Failed to connect to game/draft server. Please check your internet "
                          "connection before reconnecting."),
    });
}

} // namespace

void HandleHandoffPacket(ByteView packet)
{
    const auto handoff = ReadHandoff(packet);
    if (!handoff)
        return;
    CloseFinishedDuel(handoff->GameID);
    if (FindDuel(handoff->GameID)) {
        Log("Already Recieved Handoff Packet for game %d", handoff->GameID);
        CloseWaitingRooms(*handoff);
        return;
    }
    for (const uint32_t id : {handoff->GameID, handoff->TournamentID}) {
        CloseGameBoxes(id);
        if (!IsWatched(*handoff))
            ShowThatGameBegins(id);
    }
    StartHandOff(*handoff);
}

void StartHandOff(
    const GameServerHandoffPacket& packet, int64_t not_before, std::optional<UnsentLine> typed)
{
    if (!HandoffPlayerAlreadyInList(packet.GameID))
        HandoffPlayerList.push_back(
            std::make_unique<HandoffPlayerStruct>(packet, not_before, std::move(typed)));
}

bool HandoffPlayerAlreadyInList(uint32_t game_id)
{
    return game_id != 0 && std::ranges::any_of(HandoffPlayerList, [game_id](const auto& pending) {
               return !pending->IsDone() && pending->Handoff.GameID == game_id;
           });
}

void KillTimedEventWithThisGameID(uint32_t id)
{
    if (id == 0)
        return;
    for (const auto& pending : HandoffPlayerList)
        if (pending->Handoff.GameID == id || pending->Handoff.TournamentID == id)
            pending->Finish();
}

void AdvanceHandOffs()
{
    // By number, since a step may add hand-offs.
    for (size_t i = 0; i < HandoffPlayerList.size(); ++i)
        HandoffPlayerList[i]->ProcessTimedEvent();
    std::erase_if(HandoffPlayerList, [](const auto& pending) { return pending->IsDone(); });
}

void EndAllHandOffs()
{
    for (const auto& pending : HandoffPlayerList)
        pending->Finish();
}
