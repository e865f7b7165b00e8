#include "client/duel/duels.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "client/chat/chat_panel.h"
#include "client/duel/play_window.h"
#include "client/game_script.h"
#include "client/game_servers/game_endings.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "net/real_tcp_connection.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "session/test_player.h"

#include <algorithm>

bool CheckDuelSeats(const GameServerHandoffPacket& handoff)
{
    if (handoff.NSeats >= 1 && handoff.NSeats <= MostSeats)
        return true;
    Log("game %u has %d seats", handoff.GameID, handoff.NSeats);
    CancelGameByID(handoff.GameID, GetString("The game has an invalid number of players."));
    return false;
}

ValdrinPlayWindow* OpenDuel(
    const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection,
    const UnsentLine& line)
{
    auto* const duel = new ValdrinPlayWindow(handoff, std::move(connection));
    duel->Disable();
    MainWindow->AddChild(duel);
    MainWindow->OpenTab(duel);
    if (!duel->Seats().Watching)
        Send(duel, {.Code = MessageGamePreferencesChanged});
    duel->ChatBox().GoOnWith(line);
    if (Autobot && Autobot->Flags & (RobotInfo::Joins | RobotInfo::HasPartner))
        Send(duel, {.Code = DuelCommands::MessageConcedeGame});
    ActivateWindowAndOrBeep(duel, "sounds/chirp.wav");
    duel->Script().Start();
    return duel;
}

ValdrinPlayWindow* FindDuel(uint32_t game_id)
{
    const auto found = std::ranges::find(
        PlayWindows, game_id, [](const ValdrinPlayWindow* duel) { return duel->Handoff.GameID; });
    return found != PlayWindows.end() && game_id != 0 ? *found : nullptr;
}

bool MatchIsBeingPlayed(uint32_t game_id)
{
    constexpr uint32_t game_in_match = 0xF;
    return std::ranges::any_of(PlayWindows, [=](const ValdrinPlayWindow* duel) {
        const uint32_t other = duel->Handoff.GameID;
        return other != game_id && (other | game_in_match) == (game_id | game_in_match);
    });
}

void CloseFinishedDuel(uint32_t game_id)
{
    for (ValdrinPlayWindow* duel : std::vector(PlayWindows))
        if (duel->Handoff.GameID == game_id && duel->IsOver())
            Destroy(duel);
}

bool DuelIsReplayed(uint32_t game_id)
{
    const ValdrinPlayWindow* const duel = FindDuel(game_id);
    return duel && duel->Seats().Replaying;
}

bool CancelDuel(uint32_t game_id, const std::string& reason)
{
    ValdrinPlayWindow* const duel = FindDuel(game_id);
    if (!duel)
        return false;
    duel->NoteCancelled();
    if (reason.empty()) {
        Log("%d Deleting GamePlayWindows in CancelGameByID", int(Session.MyUserID));
        Destroy(duel);
    } else {
        OpenBox({
            .Title = GetString("Lost Game Server Connection"),
            .Text = reason,
            .Okay = ValdrinPlayWindow::MessageCancellationSeen,
            .Target = duel,
            .GameID = int(game_id),
        });
    }
    return true;
}

bool ShowDuelResults(uint32_t game_id, ByteView game_over_packet)
{
    ValdrinPlayWindow* const duel = FindDuel(game_id);
    if (!duel)
        return false;
    duel->NoteCancelled();
    duel->HandlePacketFromGameServer(game_over_packet);
    return true;
}

void HandleDuelPackets()
{
    const KeepDestroyed keep;
    for (ValdrinPlayWindow* duel : std::vector(PlayWindows))
        duel->HandleGameStatusUpdates();
}

void UpdateDuelLifeAnimations()
{
    for (ValdrinPlayWindow* duel : PlayWindows)
        duel->UpdateLifeAnimsAndSounds();
}

void SendDuelPreferences(const GUIMessage&)
{
    for (ValdrinPlayWindow* duel : PlayWindows)
        Send(duel, {.Code = MessageGamePreferencesChanged});
}

void ApplyDuelDisplayPreferences(const GUIMessage&)
{
    for (ValdrinPlayWindow* duel : PlayWindows)
        duel->ApplyDisplayPreferences();
}

bool TutorialsPassChatLine(const GUIUnFramedChatBox& panel, std::string_view line)
{
    for (const ValdrinPlayWindow* duel : PlayWindows) {
        if (duel->Seats().UpdatesOff && &duel->ChatBox() == &panel)
            return false;
        duel->Script().HearChatLine(line);
    }
    return true;
}

bool TutorialMutesChat(const GUIUnFramedChatBox& panel)
{
    return std::ranges::any_of(PlayWindows, [&](const ValdrinPlayWindow* duel) {
        const Seating& seats = duel->Seats();
        return seats.Scripted && &duel->ChatBox() == &panel &&
               (seats.SoundsOff || !GlobalPrefs.GamePlaySounds);
    });
}

void CloseDuelLines()
{
    for (ValdrinPlayWindow* duel : PlayWindows)
        duel->CloseLine();
}
