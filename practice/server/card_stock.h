#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace practice {

// The cards that the server deals, by their ids: all that were loaded when it was made, but for
// tokens and the halves of split cards.
class CardStock {
public:
    CardStock();

    // What a new player owns, always in the same order.
    std::vector<int> StartingCards() const;

    // Foils and rares, and some of the rest: what a collector has to offer.
    std::vector<int> CollectorsCards() const;

    // What is in a booster or a tournament pack this time. Nothing for anything else.
    std::vector<int> OpenPack(int card_id) const;

private:
    enum Kind { Common, Uncommon, Rare, BasicLand, Foil, Booster, TournamentPack, Ticket, Other };
    struct Card {
        int ID;
        Kind Is;
        std::string Set;
        bool IsAvailable;
    };

    void Draw(std::vector<int>& drawn, int count, Kind kind, std::string_view set) const;

    std::vector<Card> cards_;
};

} // namespace practice
