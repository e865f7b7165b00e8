#pragma once

#include "client/decks/autosave.h"
#include "client/decks/deck_editor_window.h"
#include "client/decks/deck_packets.h"

#include <span>

class GUIFramedChatBox;
class LandSelectionWindow;
class TeamTabs;
struct CardCopy;

// The editor in which a player builds the deck for one game from the cards that the server has
// dealt him, and submits it. It stays until the server closes it (game_editors.h).
class GameEditorWindow : public DeckEditorWindow {
public:
    // It is hidden, and empty until it gets the packet again.
    GameEditorWindow(const CardsForLimitedGamePacket& packet, bool match_is_being_played);

    static constexpr int MessageSubmitDeck = 0x40000293; // send the deck as it is

    const uint32_t GameID;
    const int GameType;
    GUIFramedChatBox* const Chat; // or null

    // Fills the lists, from the autosave if that has these cards.
    void
    HandleLimitedDeckPacketFromServer(const CardsForLimitedGamePacket& packet, bool test_player);

    void SetTeamInfo(const TeamDeckEditorInformationPacket& packet);
    void SetTeamState(const TeamDeckEditorStatePacket& packet);
    void SetTeamLandSwapState(const TeamDeckEditorLandswapStatePacket& packet);

    // The server has not taken the deck. He can submit it again.
    void DeckRefused();

    // Shows cards that the player has won, in a window of their own.
    void ShowNewCards(std::span<const CardCopy> copies);

protected:
    ~GameEditorWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

    void LayOutParts(const Area& side, const Area& rest) override;
    int SideWidth() const override;
    Status KeepDeck() override;
    bool TakeKey(unsigned key, unsigned modifiers) override;
    bool EndsIn(Panel& to, ValdrinCardEntry& copy) override;
    ValdrinCardEntry* AddLand(int card_id, std::optional<Pile> pile) override;

private:
    void TakeUpAutosave();
    void FillUpDeck(const DealtCopies& sideboard);
    void OpenLands();
    void Submit();
    void AnswerAdjournment(int answer) const;

    GUIRef<LandSelectionWindow> lands_;
    TeamTabs* const team_;
    Autosave autosave_;
    std::optional<DealtCopies> submitted_; // until the next change
    bool was_refused_ = false;             // until he submits again
};
