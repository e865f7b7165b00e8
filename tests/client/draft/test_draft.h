#pragma once

#include "client/draft/draft_window.h"
#include "client/draft/pick_area.h"
#include "client/player.h"
#include "practice/server/draft_server.h"

// For tests, stations and benchmarks of drafts.

// A draft whose packets the test makes. The player, who is signed in, has seat 0.
class TestDraft {
public:
    TestDraft(Player& player, uint32_t game_type, int seats);

    void Send(const ByteWriter& packet);

    const std::shared_ptr<practice::GameLine> Line;

private:
    Player& player_;
};

// Different practice cards, with the serials 1 and up.
std::vector<DraftCard> SomeDraftCards(int count = CardsInAPack);

// The newest room, and the card at a place of its pick area.
DraftWindow& TheDraft();
DraftCardWindow* CardOnOffer(Player& player, int place);

// Waits until the player may pick.
void AwaitPick(Player& player, Caller caller = Caller::current());

// Says yes to the coin question and the next.
void PassTheToss(Player& player);
