#include "client/decks/game_editor.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "card_views/card_collection.h"
#include "card_views/card_popup.h"
#include "card_views/chess_clock.h"
#include "card_views/large_card.h"
#include "cards/play_formats.h"
#include "client/chat/chat_panel.h"
#include "client/decks/autosave_name.h"
#include "client/decks/land_selection.h"
#include "client/decks/limited_deck.h"
#include "client/decks/team_tabs.h"
#include "client/decks/visual_deck_window.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "gfx/text_markup.h"
#include "gui/buttons.h"
#include "gui/form_layout.h"
#include "net/packet_types.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/server_clock.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int message_submit_button = 1, message_add_lands = 2, message_offer_draw = 3;
constexpr int usual_deck_size = 40;
constexpr int least_width_for_users = 340; // of the chat

GUIFramedChatBox* NewChat(const CardsForLimitedGamePacket& packet)
{
    if (packet.Flags & CardsForLimitedGamePacket::WithoutChat)
        return nullptr;
    auto* const chat = new GUIFramedChatBox(
        CHAT_DECK_EDITOR, 50, 50, 50, 50, GetString("Chat"), TitleBar::Minimise);
    chat->Panel->ChannelID = packet.GameID;
    chat->ShadowDepth = 0;
    chat->ResizableEdges = 0;
    chat->DragBar->Draggable = false;
    return chat;
}

ChessClock* NewClock(uint32_t deadline)
{
    auto* const clock = new ChessClock;
    clock->TickEnabled = true;
    clock->WarningMinutes = 1;
    clock->SetTime(int(std::clamp<int64_t>(deadline - KestTime(), 0, INT_MAX)), true);
    return clock;
}

} // namespace

GameEditorWindow::GameEditorWindow(
    const CardsForLimitedGamePacket& packet, bool match_is_being_played)
    : DeckEditorWindow("icons/ibuild.tga", DeckPanels::SideboardAbove), GameID(packet.GameID),
      GameType(packet.GameType), Chat(NewChat(packet)), team_(new TeamTabs(this, Own, GameID)),
      autosave_(AutosaveName(GameID))
{
    constexpr int button_width = 96;
    AddOnTop(
        new GUIButton(0, 0, button_width, "Submit", message_submit_button, ButtonStyle::Green));
    if (GameType & GameTypeLimited)
        AddOnTop(new GUIButton(0, 0, button_width, "Add Lands", message_add_lands));
    if (packet.Round > 1 || match_is_being_played)
        AddOnTop(new GUIButton(0, 0, button_width, "Offer Draw", message_offer_draw));
    AddStatisticsButton(false);
    AddHelpButton();
    if (packet.Deadline)
        AddOnTop(NewClock(packet.Deadline));
    AddChild(team_);
    if (Chat)
        AddChild(Chat);
}

void GameEditorWindow::Leaving()
{
    if (MainWindow)
        std::erase(MainWindow->DraftEditors, this);
    DeckEditorWindow::Leaving();
}

void GameEditorWindow::HandleLimitedDeckPacketFromServer(
    const CardsForLimitedGamePacket& packet, bool test_player)
{
    ShowDealtCards(*Own, packet.Deck, packet.Sideboard);
    team_->NoteDealtCards();
    TakeUpAutosave();
    if (test_player)
        FillUpDeck(packet.Sideboard);
    FinishMoves();
}

void GameEditorWindow::TakeUpAutosave()
{
    ValdrinDeck saved;
    if (!autosave_.Read(saved) || !TieToDealtCopies(saved, Own->Deck))
        return;
    Own->Deck.Take(saved);
    Own->ShowNewDeck();
}

void GameEditorWindow::FillUpDeck(const DealtCopies& sideboard)
{
    const LegalityFormat* const format = FindLegalityFmt(GameType);
    const auto is_full = [&] {
        return Own->Deck.Main.NCopies() >= (format ? format->MIN_CARDS : usual_deck_size);
    };
    std::list<ValdrinCardEntry>& spare = Own->Deck.Sideboard.Entries;
    for (const DealtCopy& copy : sideboard) {
        const auto entry = std::ranges::find(spare, copy.Serial, &ValdrinCardEntry::SerialID);
        if (entry != spare.end() && !is_full())
            MoveCopy(*Own->Sideboard, *entry, *Own->Main);
    }
    const std::vector<int> lands = LandsToAdd();
    const size_t most = lands.empty() ? 0 : MostAddedLands - AddedLandsOf(Own->Deck.Main).size();
    for (size_t i = 0; i < most && !is_full(); ++i)
        AddLand(lands[i % lands.size()], {});
}

void GameEditorWindow::SetTeamInfo(const TeamDeckEditorInformationPacket& packet)
{
    team_->SetMembers(packet);
    LayoutChildren();
    Redraw();
    GetDeckStatus();
}

void GameEditorWindow::SetTeamState(const TeamDeckEditorStatePacket& packet)
{
    team_->SetCards(packet);
}

void GameEditorWindow::SetTeamLandSwapState(const TeamDeckEditorLandswapStatePacket& packet)
{
    team_->SetLands(packet);
}

void GameEditorWindow::ShowNewCards(std::span<const CardCopy> copies)
{
    constexpr int width = 442, height = 394;
    auto* const popup =
        new CardPopupWindow(Own->X, Own->Y, width, height, GetString("New cards"), LargeCard);
    for (const CardCopy& copy : copies)
        popup->AddCard(copy.CardID);
    ShowInFront(this, popup);
}

int GameEditorWindow::SideWidth() const
{
    return Chat ? Width / 5 : 0;
}

void GameEditorWindow::LayOutParts(const Area& side, const Area& rest)
{
    team_->LayOutIn(rest);
    if (Chat) {
        Chat->PlaceAt(side);
        Chat->Panel->ShowUserList = side.Width >= least_width_for_users;
    }
}

DeckEditorWindow::Status GameEditorWindow::KeepDeck()
{
    const bool is_safe = autosave_.Keep(Own->Deck);
    team_->TellOfChanges();
    if (submitted_ != CopiesOf(Own->Deck.Main))
        submitted_.reset();
    if (submitted_)
        return {.Heading = "@G" + GetString("Deck submitted."), .IsSafe = is_safe};
    if (was_refused_)
        return {.Heading = "@R" + GetString("Deck refused."), .IsSafe = is_safe};
    const LegalityFormat* const format = FindLegalityFmt(GameType);
    return {
        .Heading = format ? MarkupOf(format->NAME) : GetString("Deck building"), .IsSafe = is_safe};
}

bool GameEditorWindow::TakeKey(unsigned key, unsigned modifiers)
{
    return Chat && !Chat->IsHidden() && Chat->Panel->TakeKey(key, modifiers);
}

bool GameEditorWindow::EndsIn(Panel& to, ValdrinCardEntry& copy)
{
    return to.Is == Panel::Sideboard && copy.SerialID == 0;
}

ValdrinCardEntry* GameEditorWindow::AddLand(int card_id, std::optional<Pile> pile)
{
    if (AddedLandsOf(Own->Deck.Main).size() < MostAddedLands)
        return AddCopy(ValdrinCardEntry(card_id), *Own->Main, pile);
    ShowWarningBox(GetString("Maximum number of land additions is 128"));
    Destroy(lands_);
    return nullptr;
}

// Over the sideboard, beyond its piles where there is room, so that the deck is free to drop on.
void GameEditorWindow::OpenLands()
{
    constexpr int inset = 30;
    if (!lands_) {
        lands_ = new LandSelectionWindow;
        lands_->X = Own->X + Own->Width - inset - lands_->Width;
        lands_->Y = Own->Y + inset;
    }
    ShowInFront(this, lands_);
}

void GameEditorWindow::Submit()
{
    submitted_ = CopiesOf(Own->Deck.Main);
    was_refused_ = false;
    Session.HandleDatagramToLoginServer(SubmitDeckPacket(GameID, *submitted_));
    GetDeckStatus();
}

void GameEditorWindow::DeckRefused()
{
    submitted_.reset();
    was_refused_ = true;
    GetDeckStatus();
}

void GameEditorWindow::AnswerAdjournment(int answer) const
{
    Session.HandleDatagramToLoginServer(Packet(PacketAdjourn).U32(GameID).U32(answer));
}

bool GameEditorWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case message_submit_button:
        if (FindLegalityFmt(GameType) && !ValidDeckSize(GameType, Own->Deck.Main.NCopies()))
            ShowWarningBox(GetString("Invalid deck size."));
        else
            Submit();
        return true;
    case MessageSubmitDeck:
        Submit();
        return true;
    case message_add_lands:
        OpenLands();
        return true;
    case message_offer_draw:
        Send(MainWindow, {.Code = MessageOfferDraw, .P1 = GameID});
        return true;
    case MessageAdjournYes:
    case MessageAdjournNo:
        AnswerAdjournment(message.Code == MessageAdjournYes ? 1 : -1);
        return true;
    }
    return DeckEditorWindow::HandleMessage(message);
}
