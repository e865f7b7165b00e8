#include "client/draft/drafts.h"

#include "base/log.h"
#include "client/chat/chat_panel.h"
#include "client/draft/draft_window.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/main_window.h"
#include "client/window_messages.h"
#include "net/real_tcp_connection.h"
#include "session/number_packets.h"

#include <algorithm>
#include <utility>

namespace {

// What the player was typing in the last room that has closed. Its tournament's cards come after
// that.
struct {
    uint32_t TournamentID = 0;
    UnsentLine Typed;
} last_closed;

} // namespace

DraftWindow* FindDraft(uint32_t tournament_id)
{
    const auto found = std::ranges::find(DraftWindows, tournament_id, [](const DraftWindow* room) {
        return room->Handoff.TournamentID;
    });
    return found == DraftWindows.end() ? nullptr : *found;
}

void OpenDraft(
    const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection,
    const UnsentLine& line)
{
    auto* const room = new DraftWindow(handoff, std::move(connection));
    room->Disable();
    MainWindow->AddChild(room);
    MainWindow->OpenTab(room);
    room->ChatBox().GoOnWith(line);
}

void HandleDraftPackets()
{
    const KeepDestroyed keep;
    for (DraftWindow* room : std::vector(DraftWindows))
        if (!room->IsDestroyed())
            room->ReadLine();
}

bool CancelDraft(uint32_t id, const std::string& reason)
{
    const auto found = std::ranges::find_if(DraftWindows, [id](const DraftWindow* room) {
        return room->Handoff.GameID == id || room->Handoff.TournamentID == id;
    });
    if (found == DraftWindows.end() || id == 0)
        return false;
    if (reason.empty())
        Destroy(*found);
    else
        (*found)->ShowCancellation(reason);
    return true;
}

UnsentLine LeaveDraftForDeckBuilding(uint32_t tournament_id)
{
    if (FindDraft(tournament_id))
        CloseDraft({MessageCloseDraft, tournament_id});
    const bool is_this = last_closed.TournamentID == tournament_id;
    return is_this ? std::exchange(last_closed, {}).Typed : UnsentLine();
}

void CloseDraft(const GUIMessage& message)
{
    const auto tournament_id = uint32_t(message.P1);
    if (DraftWindow* const room = FindDraft(tournament_id)) {
        last_closed = {tournament_id, room->ChatBox().Unsent()};
        return Destroy(room);
    }
    Log("Draft To Be Deleted Not Found arg 1 is %d!!!", tournament_id);
    for (const DraftWindow* room : DraftWindows)
        Log("...Draft found %d (%d)", room->Handoff.TournamentID, room->Handoff.GameID);
}

void HandleCloseDraftPacket(ByteView packet)
{
    const uint32_t tournament_id = FirstNumber(packet);
    KillTimedEventWithThisGameID(tournament_id);
    Send(MainWindow, {MessageCloseDraft, tournament_id});
}

void CloseAllDrafts()
{
    while (!DraftWindows.empty())
        Destroy(DraftWindows.front());
    last_closed = {};
}
