#include "client/decks/game_editors.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "client/chat/chat_panel.h"
#include "client/decks/constructed_editor.h"
#include "client/decks/game_editor.h"
#include "client/draft/drafts.h"
#include "client/duel/duels.h"
#include "client/duel/game_boxes.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/lobby/lobby_games.h"
#include "client/main_window.h"
#include "gui/tab_list.h"
#include "session/number_packets.h"
#include "session/test_player.h"

#include <algorithm>

namespace {

UnsentLine TypedIn(const GameEditorWindow* editor)
{
    return editor && editor->Chat ? editor->Chat->Panel->Unsent() : UnsentLine();
}

// Closes what the editor for a game takes the place of. Gives what the player was typing there.
UnsentLine MakeWayForEditor(uint32_t game_id)
{
    UnsentLine typed = DropGameTable(game_id);
    if (const GameEditorWindow* const editor = FindDraftEditor(game_id))
        typed = TypedIn(editor);
    SeekAndDestroyDeckEditor(game_id);
    if (UnsentLine in_draft = LeaveDraftForDeckBuilding(game_id); !in_draft.Text.empty())
        typed = std::move(in_draft);
    return typed;
}

template <class Team>
void PassToEditor(const std::optional<Team>& packet, void (GameEditorWindow::*take)(const Team&))
{
    if (GameEditorWindow* const editor = packet ? FindDraftEditor(packet->GameID) : nullptr)
        (editor->*take)(*packet);
}

} // namespace

GameEditorWindow* FindDraftEditor(uint32_t game_id)
{
    if (!MainWindow)
        return nullptr;
    const auto& editors = MainWindow->DraftEditors;
    const auto editor = std::ranges::find(editors, game_id, &GameEditorWindow::GameID);
    return editor == editors.end() ? nullptr : *editor;
}

GameEditorWindow* WhichPendingDeckEditor(uint32_t game_id)
{
    GameEditorWindow* const editor = FindDraftEditor(game_id);
    return editor && !std::ranges::count(MainWindow->Tabs->SubWindows(), editor) ? editor : nullptr;
}

void ShowDeckEditor(GameEditorWindow& editor, const UnsentLine& line)
{
    MainWindow->OpenTab(&editor);
    if (editor.Chat)
        editor.Chat->Panel->GoOnWith(line);
}

bool SeekAndDestroyDeckEditor(uint32_t game_id)
{
    const KeepDestroyed keep;
    GameEditorWindow* const editor = FindDraftEditor(game_id);
    Destroy(editor);
    CloseGameBoxes(game_id);
    return editor != nullptr;
}

UnsentLine CloseDeckEditorForGame(uint32_t game_id, uint32_t tournament_id)
{
    const GameEditorWindow* const own = FindDraftEditor(game_id);
    const GameEditorWindow* const editor = own ? own : FindDraftEditor(tournament_id);
    UnsentLine typed = TypedIn(editor);
    if (editor)
        SeekAndDestroyDeckEditor(editor->GameID);
    return typed;
}

void RefreshDeckEditors(const GUIMessage&)
{
    if (MainWindow->ConstructedDeckEditor)
        MainWindow->ConstructedDeckEditor->RefreshPanels();
    for (GameEditorWindow* editor : MainWindow->DraftEditors)
        editor->RefreshPanels();
}

void HandleLimitedCardsPacket(ByteView packet)
{
    const std::optional<CardsForLimitedGamePacket> cards = ReadLimitedCards(packet);
    if (!cards || (cards->Round > 1 && FindDraftEditor(cards->GameID)))
        return;
    Log("Pktype cards_for_a _limited game recieved for game %d", cards->GameID);
    const UnsentLine typed = MakeWayForEditor(cards->GameID);
    KillTimedEventWithThisGameID(cards->GameID);

    const bool in_match = MatchIsBeingPlayed(cards->GameID);
    auto* const editor = new GameEditorWindow(*cards, in_match);
    MainWindow->AddChild(editor);
    MainWindow->DraftEditors.push_back(editor);
    if (in_match)
        Log("Playing In A Match is Trure - Newly Created Deck Editor Not Selected");
    else
        ShowDeckEditor(*editor, typed);
    editor->HandleLimitedDeckPacketFromServer(*cards, Autobot != nullptr);
    if (Autobot)
        Send(editor, {.Code = GameEditorWindow::MessageSubmitDeck});
}

void HandleAdjournmentQuestion(ByteView packet)
{
    GameEditorWindow* const editor = FindDraftEditor(FirstNumber(packet));
    if (!editor)
        return Log("Deck editor for adjourn was not found");
    AskWhetherToAdjourn(*editor, editor->GameID);
}

void HandleCloseDeckEditorPacket(ByteView packet)
{
    SeekAndDestroyDeckEditor(FirstNumber(packet));
}

void HandleDeckTimeUpPacket(ByteView packet)
{
    Send(FindDraftEditor(FirstNumber(packet)), {.Code = GameEditorWindow::MessageSubmitDeck});
}

void HandleTeamInformationPacket(ByteView packet)
{
    PassToEditor(ReadTeamInformation(packet), &GameEditorWindow::SetTeamInfo);
}

void HandleTeamStatePacket(ByteView packet)
{
    PassToEditor(ReadTeamState(packet), &GameEditorWindow::SetTeamState);
}

void HandleTeamLandsPacket(ByteView packet)
{
    PassToEditor(ReadTeamLands(packet), &GameEditorWindow::SetTeamLandSwapState);
}
