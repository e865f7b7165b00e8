#include "client/games/game_packets.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "client/decks/game_editor.h"
#include "client/decks/game_editors.h"
#include "client/game_servers/game_endings.h"
#include "client/games/deck_selection.h"
#include "client/games/game_window_frame.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/outer_main_window.h"
#include "client/window_messages.h"
#include "gui/buttons.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/test_player.h"

namespace {

PendingJoin JoinOf(const GUIMessage& answer)
{
    return {
        .GameID = uint32_t(answer.P1),
        .Type = uint32_t(answer.P2),
        .Flag = JoinAnswersQuestion,
    };
}

DeckSelectionWindow* DeckWindowOf(const GUIMessage& message)
{
    return static_cast<DeckSelectionWindow*>(static_cast<GUIObject*>(message.P4));
}

void CloseAndAskAgain(DeckSelectionWindow* window)
{
    if (window->Requester)
        ShowInFront(OuterMainWindow, window->Requester);
    Destroy(window);
}

std::string RefusalText(uint8_t reason, int card_id, int game_type)
{
    enum {
        Restricted = 1,
        TooManyCopies = 2,
        NotOwned = 4,
        DeckSize = 8,
        SideboardSize = 16,
        NotAllowed = 32,
        Banned = 64,
    };
    const std::string card = CardnameFromId(card_id);
    const auto about_card = [&](const char* format) {
        return SPrintF(
            GetFormat(format), card, WhichGameType(game_type), GameTypeDescription(game_type));
    };
    switch (reason) {
    case Restricted:
        return about_card("@W%s is restricted in a %s (%s) game.");
    case TooManyCopies:
        return SPrintF(GetFormat("@WSubmitted a deck with >4 copy of %s!"), card);
    case NotOwned:
        return GetString("You have submitted cards you do not own.");
    case DeckSize:
        return GetString("Invalid deck size.");
    case SideboardSize:
        return GetString("Invalid sideboard size.");
    case NotAllowed:
        return about_card("@W%s is not allowed in a %s (%s) game.");
    case Banned:
        return about_card("@W%s is banned in a %s (%s) game.");
    }
    if (card_id == 0 || card_id == -1)
        return GetString("@WYou entered an invalid deck.  Please try again.");
    return about_card("@W%s is not legal in a %s (%s) game.");
}

} // namespace

void HandleChallengePacket(ByteView packet)
{
    constexpr size_t name_size = 30;
    constexpr int excuse_size = 64;

    ByteReader reader(packet);
    const uint32_t type = reader.At(12).U32(), match_format = reader.U32(), game_id = reader.U32();
    const std::string challenger = reader.At(28).Text(name_size);
    const bool is_private = reader.U8() != 0;
    if (Autobot)
        return AcceptChallenge({.Code = MessageAcceptChallenge, .P1 = game_id, .P2 = type});

    auto* const question = OpenBox({
        .Title = GetString("Challenge Window"),
        .Text = SPrintF(
            GetFormat("@Y%s @Wchallenges you to a%s %s (%s) %s.\n\nDo you accept?"), challenger,
            is_private ? GetString(" private") : "", WhichGameType(int(type)),
            GameTypeDescription(int(type)), WhichMatchFormat(int(match_format)).value_or("")),
        .Yes = MessageAcceptChallenge,
        .No = MessageRejectGame,
        .Prompt = GetString("Optional excuse:"),
        .Enter = MessageRejectGame,
        .P1 = game_id,
        .P2 = type,
        .CanBeMinimised = true,
        .IsModal = false,
        .KeepOpen = KeptChallenge,
        .GameID = int(game_id),
    });
    question->Dialog.P3 = static_cast<GUIObject*>(question);
    question->Input->SizeLimit = excuse_size;
    LabelButton(*question->ButtonFor(MessageAcceptChallenge), "Accept");
    LabelButton(*question->ButtonFor(MessageRejectGame), "Reject");
    ActivateWindowAndOrBeep(question, "sounds/challeng.wav");
}

void AcceptChallenge(const GUIMessage& answer)
{
    const PendingJoin join = JoinOf(answer);
    const GUIRef<GUIObject> question = static_cast<GUIObject*>(answer.P3);
    if (join.Type & GameTypeLimited) {
        JoinGame(join, "", [question](bool sent) {
            if (sent)
                Destroy(question);
        });
        return;
    }
    HideWindow(question);
    auto* const window = new DeckSelectionWindow(DeckSelectionWindow::Alone);
    window->Target = MainWindow.Get();
    window->Requester = question;
    OuterMainWindow->AddChild(window);
    window->OpenFor(join, *MainWindow);
}

void JoinWithChosenDeck(const GUIMessage& choice)
{
    const GUIRef<DeckSelectionWindow> window = DeckWindowOf(choice);
    const auto close = [window](bool joined) {
        if (!window)
            return;
        if (joined)
            Destroy(window->Requester);
        CloseAndAskAgain(window);
    };
    JoinGame(window->Join, window->ChosenFile(choice.Code), close, UnownedCards::OnlyWarn);
}

void ReturnToChallenge(const GUIMessage& closing)
{
    DeckWindowOf(closing)->RememberName();
    CloseAndAskAgain(DeckWindowOf(closing));
}

void RejectGame(const GUIMessage& answer)
{
    SendCancelGame(uint32_t(answer.P1), TypedText(answer));
    Destroy(static_cast<GUIObject*>(answer.P3));
}

void HandleResumeQuestionPacket(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t type = reader.At(12).U32(), game_id = reader.At(20).U32();
    CallAndAsk({
        .Text = SPrintF(
            GetFormat("@Y%s @Wasks if you want to resume your %s game now. Do you agree?"),
            reader.Text(), WhichGameType(int(type))),
        .Yes = MessageAcceptResume,
        .No = MessageRejectGame,
        .P1 = game_id,
        .P2 = type,
    });
}

void AcceptResume(const GUIMessage& answer)
{
    const PendingJoin join = JoinOf(answer);
    Log("%d Calling CancelGameByID for %d", Session.MyUserID, join.GameID);
    CancelGameByID(join.GameID);
    JoinGame(join, "", [join](bool sent) {
        if (!sent)
            SendCancelGame(join.GameID);
    });
}

void HandleDeckNotLegalPacket(ByteView packet)
{
    constexpr uint32_t last_type_with_retry = 1000; // above it the deck was built from a pool

    ByteReader reader(packet);
    const uint32_t game_id = reader.At(12).U32(), type = reader.U32();
    const int card_id = reader.I32();
    const uint8_t reason = reader.U8(), join_flag = reader.U8();
    if (GameEditorWindow* const editor = FindDraftEditor(game_id))
        editor->DeckRefused();
    Announce({
        .Text = RefusalText(reason, card_id, int(type)),
        .Okay = type <= last_type_with_retry ? MessageRetryWithOtherDeck : DialogOnlyCloses,
        .P1 = game_id,
        .P2 = type,
        .P3 = reinterpret_cast<void*>(uintptr_t(join_flag)),
    });
}
