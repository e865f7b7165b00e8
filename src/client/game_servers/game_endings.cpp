#include "client/game_servers/game_endings.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "client/decks/autosave_name.h"
#include "client/decks/game_editors.h"
#include "client/draft/drafts.h"
#include "client/duel/duels.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/lobby/lobby_games.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "session/number_packets.h"

namespace {

void ShowLostConnection(const std::string& reason)
{
    OpenBox({
        .Title = GetString("Lost Game Server Connection"),
        .Text = reason,
        .Yes = DialogOnlyCloses,
    });
}

// Whether there were any. A challenge stays: it is answered, not cancelled.
bool CloseDialogsOfGame(uint32_t game_id)
{
    bool closed = false;
    for (GUISimpleDialogBox* box : DialogsOfGame(int(game_id))) {
        if (box->Dialog.KeepOpen != KeptChallenge) {
            Destroy(box);
            closed = true;
        }
    }
    return closed;
}

void ShowCrash(uint32_t game_id)
{
    OpenBox({
        .Title = GetString("Game Results Window"),
        .Text = SPrintF(
            GetFormat("The game has crashed, please report this bug and reference game "
                      "number: %d"),
            game_id),
        .Okay = DialogOnlyCloses,
        .IsModal = false,
        .GameID = int(game_id),
    });
    ActivateWindowAndOrBeep(MainWindow, "sounds/chirp.wav");
}

} // namespace

void CancelGameByID(uint32_t game_id, const std::string& reason)
{
    const KeepDestroyed keep;
    KillTimedEventWithThisGameID(game_id);
    if (CancelDuel(game_id, reason))
        return;
    const bool had_draft = CancelDraft(game_id, reason);
    if (!reason.empty() && !had_draft)
        ShowLostConnection(reason);
    if (!CloseDialogsOfGame(game_id) && !had_draft)
        DropGameTable(game_id);
}

void HandleCancelGamePacket(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t game_id = reader.At(12).U32();
    CancelGameByID(game_id, reader.Text());
}

void HandleGameOverPacket(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t game_id = reader.At(12).U32();
    const bool crashed = reader.At(20).U8() == 1;

    KillTimedEventWithThisGameID(game_id);
    RemoveFile(AutosaveName(game_id));
    if (ShowDuelResults(game_id, packet))
        return;
    if (crashed)
        ShowCrash(game_id);
    else
        Log("ERROR: recieved results for an unkown game %d", game_id);
}

void HandleByePacket(ByteView packet)
{
    const uint32_t game_id = FirstNumber(packet);
    SeekAndDestroyDeckEditor(game_id);
    DropGameTable(game_id);
    Announce({.Text = GetString("You have a bye this round.")});
}
