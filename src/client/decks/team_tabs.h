#pragma once

#include "client/decks/deck_packets.h"
#include "client/decks/deck_panels.h"
#include "gui/tab_list.h"

#include <vector>

// Puts dealt cards into a pair of panels, in piles by colour.
void ShowDealtCards(DeckPanels& panels, const DealtCopies& deck, const DealtCopies& sideboard);

// Those who build their decks together, each with a tab and a pair of panels in the editor. It
// shows what the server says of the others, and tells the server of the player's own deck. Until it
// has members it is hidden and says nothing.
class TeamTabs : public TabList {
public:
    TeamTabs(GUIObject* editor, DeckPanels* own, uint32_t game_id);

    void SetMembers(const TeamDeckEditorInformationPacket& packet);
    void SetCards(const TeamDeckEditorStatePacket& packet);
    void SetLands(const TeamDeckEditorLandswapStatePacket& packet);

    void NoteDealtCards(); // the player's, which the server knows
    void TellOfChanges();

    // Places itself and all pairs, also the player's when he is alone.
    void LayOutIn(Area room);

protected:
    ~TeamTabs() override = default;

private:
    struct Cards {
        DealtCopies Deck, Sideboard;
        std::vector<int> Lands;
        bool operator==(const Cards&) const = default;
    };
    struct Member {
        DeckPanels* Panels;
        Cards Has;
    };

    Cards OwnCards() const;
    Member* FindMember(uint32_t seat);
    static void ShowCards(const Member& member);

    GUIObject* const editor_;
    DeckPanels* const own_;
    const uint32_t game_id_;
    std::vector<Member> members_; // by seat
    uint32_t own_seat_ = 0;
    Cards told_;
};
