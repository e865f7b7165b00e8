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
#include "client/main_window.h"
#include "gui/string_gadget.h"
#include "gui/tab_list.h"
#include "session/number_packets.h"
#include "session/test_player.h"

#include <algorithm>

namespace {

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

void ShowDeckEditor(GameEditorWindow& editor)
{
    MainWindow->OpenTab(&editor);
}

bool SeekAndDestroyDeckEditor(uint32_t game_id)
{
    const KeepDestroyed keep;
    GameEditorWindow* const editor = FindDraftEditor(game_id);
    Destroy(editor);
    CloseGameBoxes(game_id);
    return editor != nullptr;
}

std::string CloseDeckEditorForGame(uint32_t game_id, uint32_t tournament_id)
{
    const auto& editors = MainWindow->DraftEditors;
    const auto chatting = std::ranges::find_if(editors, [&](const GameEditorWindow* editor) {
        return editor->Chat && (editor->GameID == game_id || editor->GameID == tournament_id);
    });
    const std::string typed =
        chatting == editors.end() ? "" : (*chatting)->Chat->Panel->InputLine->Text();
    if (!SeekAndDestroyDeckEditor(game_id))
        SeekAndDestroyDeckEditor(tournament_id);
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
    SeekAndDestroyDeckEditor(cards->GameID);
    KillTimedEventWithThisGameID(cards->GameID);

    const std::optional<std::string> typed_in_match = TypedInMatch(cards->GameID);
    std::string typed = LeaveDraftForDeckBuilding(cards->GameID);
    if (typed.empty())
        typed = typed_in_match.value_or("");

    auto* const editor = new GameEditorWindow(*cards, typed_in_match.has_value());
    MainWindow->AddChild(editor);
    MainWindow->DraftEditors.push_back(editor);
    if (typed_in_match)
        Log("Playing In A Match is Trure - Newly Created Deck Editor Not Selected");
    else
        ShowDeckEditor(*editor);
    if (editor->Chat)
        editor->Chat->Panel->InputLine->Set(typed);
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
