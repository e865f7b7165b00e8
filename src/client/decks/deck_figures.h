#pragma once

#include "card_views/card_lists.h"

#include <array>
#include <span>
#include <string>
#include <vector>

struct LegalityFormat;

// What the statistics tell of a deck: functions of card lists, without windows. They take the cards
// ByCardID, in whatever order the lists have them. Main thread only.

// What a deck is made of. A split card has two faces, any other one.
struct DeckCounts {
    enum Type { Lands, Instants, Sorceries, Enchantments, Artifacts, Creatures, ArtifactCreatures };
    enum ColourClass { Black, Blue, Green, Red, White, Colourless, Multicoloured };

    std::array<int, 7> Types{};   // cards
    std::array<int, 7> Colours{}; // faces, without lands that cost nothing
    std::array<int, 5> Symbols{}; // in their costs, from Black to White
    std::array<int, 20> Curve{};  // those faces by converted cost; the last also has dearer ones

    bool operator==(const DeckCounts&) const = default;
};
DeckCounts CountDeck(const ValdrinCardList& deck);

// The constructed formats, without those of theme decks.
std::vector<const LegalityFormat*> ListedFormats();

struct FormatVerdict {
    std::string Reasons; // plain text for the player
    bool IsLegal() const { return Reasons.empty(); }
};
FormatVerdict JudgeDeck(
    const LegalityFormat& format, const ValdrinCardList& deck, const ValdrinCardList& sideboard);

// One line of what a player hopes to draw. Or lines part the others into groups, of which one has
// to be drawn whole.
struct Criterion {
    enum Kinds { Land, Artifact, Creature, Sorcery, Instant, Enchantment, Or, NamedCard };
    Kinds Kind;
    int Count = 1;
    std::string Name{}; // of a NamedCard, in English
};

struct CriterionKind {
    int Message;         // of its button
    const char* Picture; // on that
    const char* Text;    // English
    bool (*Test)(const AttrList& card);
};
extern const std::array<CriterionKind, Criterion::NamedCard> CriterionKinds; // by Criterion::Kinds

// For the turns 1 to 10, how many of the sampled hands meet the criteria. Only the first 32 wanted
// cards count. The same deck always gives the same numbers: this seeds the program's generator.
constexpr int SampledHands = 10'000;
using TurnHits = std::array<int, 10>;
TurnHits DrawChances(const ValdrinCardList& deck, std::span<const Criterion> criteria);
