#pragma once

#include "card_views/card_sizes.h"
#include "cards/attribute_lists.h"
#include "gfx/colour.h"

#include <string>
#include <vector>

// Which frame a card or an effect gets, and where things stand in it.

// In layout units (card_sizes.h)
struct CardLayoutInfo {
    CardBox Art, Text;
    int TypeLeft, TypeTop;
    int PTRight;    // where power and toughness end
    int BottomLine; // their line, and the artist's
};
inline constexpr CardLayoutInfo NormalCardLayout = {
    {15, 18, 181, 153}, {16, 170, 182, 254}, 12, 154, 189, 260};
inline constexpr CardLayoutInfo TokenLayout = {
    {16, 23, 181, 177}, {28, 202, 171, 248}, 25, 187, 180, 256};

struct CardFrame {
    std::string Name; // of its texture
    const CardLayoutInfo* Layout = &NormalCardLayout;
    bool IsWhite = false; // what is printed on it is black
    bool IsBasicLand = false;
};

CardFrame ChooseFrame(const AttrList& card);

// A card whose name the player is not told.
bool IsFaceDown(const AttrList& card);

// Cards that have a frame of their own. Tokens look at the first 17 rows only.
struct FrameNameToken {
    std::string Frame;
    int NameToken;
    bool Foil;
};
extern std::vector<FrameNameToken> CardNameTokenFrameTable;

// An effect is a coloured panel behind an open frame.
struct EffectFrame {
    std::string_view Name;
    Colour Panel;
    int FootDivisor; // this part of the height stays free below the panel
};

const EffectFrame& ChooseEffectFrame(int colours);
