#pragma once

#include "cards/attribute_lists.h"
#include "gui/lifetime.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

class GUIMenuObject;
class PlayAreaWindow;
class ValdrinCardWindow;

// The menu of what a card on a duel's table can do.

struct MenuCard {
    int ThingID;
    const AttrList& Attributes;
    const AttrList* Localized = nullptr;
};

struct CardMenuEntry {
    std::string Label;
    int ThingID;
    uint32_t Action; // its attribute in that thing

    bool operator==(const CardMenuEntry&) const = default;
};

// The card's actions, and then those of its halves. With a target only those that can have it.
std::vector<CardMenuEntry> CardMenuEntries(
    const MenuCard& card, std::span<const MenuCard> halves, std::optional<int> target,
    bool show_hidden);

// What a click on a card, or on a half of one, has to choose from. Shift among the modifiers shows
// the actions that the player has chosen to hide, or else hides them.
std::vector<CardMenuEntry> ActionsOfClick(ValdrinCardWindow& card, unsigned modifiers);

class CardMenu {
public:
    // The duel window gets the menu's messages, with this as P2.
    static constexpr int UserValue = 1;

    explicit CardMenu(GUIObject& duel) : duel_(duel) {}

    // At a point of the card. False when there are no entries.
    bool
    Open(ValdrinCardWindow& card, int x, int y, unsigned modifiers, std::optional<int> target = {});

    // After a layout. One that was open shows all that its card can do now, if that is still in its
    // cell.
    void OpenAgain();

    // By the value that the menu has sent.
    const CardMenuEntry& Entry(intptr_t value) const { return entries_.at(size_t(value)); }
    std::optional<int> Target() const { return target_; }

private:
    struct Origin {
        const PlayAreaWindow* Zone;
        int ThingID, Column, Row; // of the whole card
        bool OnFirstHalf, OnSecondHalf;
        int X, Y;
        unsigned Modifiers;
    };

    GUIObject& duel_;
    GUIRef<GUIMenuObject> menu_;
    Origin origin_{};
    std::vector<CardMenuEntry> entries_;
    std::optional<int> target_;
};
