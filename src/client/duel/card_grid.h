#pragma once

#include "client/duel/zones.h"
#include "gfx/area.h"

#include <array>
#include <vector>

// Where the cards of a zone lie. Plain data.
//
// Cards are first filed in piles: lands of one name, a creature with what stands beside it. The
// piles then get the cells of a grid, by their kinds and row by row. What doesn't fit is tried
// again with smaller cards.

struct GridRequest {
    unsigned ZoneFlags = 0;
    PrefVars Prefs;
    int Width = 0, Height = 0;
    int PanelWidth = 0;              // kept free on the left
    std::array<int, 8> StackSteps{}; // by card size: how much shows of a card in a pile
    bool GroupNoncreatures = false;  // they lie with the lands, not with the creatures
    bool EnchantedOnTop = false;
    bool Overflow = false; // as the zone's last layout gave it
};

struct GridCard {
    const ValdrinThing* Thing; // one of those that were given
    int Column, Row;
    int Depth; // in its cell's pile, from 0
    Area Place;
};

struct CardGrid {
    int CardSize = 0;
    std::vector<GridCard> Cards; // from the back to the front

    // There were more piles than cells, so that unlike cards share one. The next layout begins with
    // the smallest cards and the highest piles.
    bool Overflow = false;
};

CardGrid LayOutCards(const ThingList& things, const GridRequest& request);
