#pragma once

#include "card_views/card_sizes.h"
#include "cards/attribute_lists.h"

#include <string>
#include <vector>

class NarrowClip;
class TextureMap;
struct Colour;

// The pictures on cards, and what else all card windows share. Main thread only.

// Once for each display, before the first card is drawn.
void PrepareCardDrawing();

// As large as the largest card. One that is turned or blended is put together here first.
extern TextureMap* RenderCard;

// The places at which counters lie on a card's picture, in layout units.
struct CardPoint {
    int X, Y;
};
extern std::vector<CardPoint> RandomPlopCoords;

constexpr std::string_view CardBackName = "cards/cardback.tga";

// The picture of a card or a digital object with this id; the texture is null while it has to wait
// (LoadTextureQueued).
std::string CardPictureName(const AttrList& card, int card_id);
TextureMap* GetCardTextureMap(const AttrList& card, int card_id);

// The sign of the card's set in the colour of its rarity, as large as it fits on the card. Null for
// none.
TextureMap* GetSetSymbol(const AttrList& card, const CardPlace& place);

TextureMap* GetFlashbackIcon(int line_height);
TextureMap* GetCounterPicture(uint32_t kind);

// Drawing within a box, as long as the result lives; and a colour or a texture all over it.
NarrowClip ClipTo(const CardBox& box);
void Fill(const CardBox& box, const Colour& colour);
void StretchOver(const CardBox& box, TextureMap* texture);
