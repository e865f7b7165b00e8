#include "card_views/card_pictures.h"

#include "base/random_numbers.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "gfx/dart_throw.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/painting.h"
#include "gui/redraw.h"

#include <algorithm>
#include <cctype>

TextureMap* RenderCard = nullptr;
std::vector<CardPoint> RandomPlopCoords;

namespace {

constexpr int most_counters = 30, candidates_for_a_counter = 30;

// The last part of a texture's name is short, and the server chooses ids and set codes.
constexpr int highest_object_id = 99'999'999;
constexpr size_t longest_set_code = 3;

// The heights in which there are set symbols and flashback icons, from the largest down.
constexpr std::array<int, 5> expansion_symbol_sizes = {17, 14, 11, 9, 7};
constexpr int smallest_symbol = expansion_symbol_sizes.back();

CardPoint RandCardCoord()
{
    return {RangeRand(15, 171), RangeRand(18, 143)};
}

// Squared
int v2dist(const CardPoint& a, const CardPoint& b)
{
    return (a.X - b.X) * (a.X - b.X) + (a.Y - b.Y) * (a.Y - b.Y);
}

bool IsSetCode(std::string_view code)
{
    const auto is_plain = [](unsigned char c) { return c < 0x80 && std::isalnum(c); };
    return !code.empty() && code.size() <= longest_set_code && std::ranges::all_of(code, is_plain);
}

const char* RaritySuffix(int rarity, bool short_form)
{
    switch (rarity) {
    case RARITY_COMMON:
        return "blk";
    case RARITY_UNCOMMON:
        return short_form ? "slv" : "silv";
    case RARITY_RARE:
        return short_form ? "gld" : "gold";
    default:
        return "";
    }
}

} // namespace

void PrepareCardDrawing()
{
    RenderCard = CurGfxDevice->AllocateTexture(CardWidths.back(), CardHeights.back());
    RandomPlopCoords = DartThrow(most_counters, candidates_for_a_counter, RandCardCoord, v2dist);
}

std::string CardPictureName(const AttrList& card, int card_id)
{
    if (!GetAttrValue(ATTR_DIGITAL_OBJECT, 0, card))
        return StringPrintF("cardpics/new/%05d.png", BaseCardNumber(card_id));
    if (card_id < 0 || card_id > highest_object_id)
        return std::string(CardBackName);
    return StringPrintF("cardpics/objects/%d.tga", card_id);
}

TextureMap* GetCardTextureMap(const AttrList& card, int card_id)
{
    return LoadTextureQueued(CardPictureName(card, card_id));
}

TextureMap* GetSetSymbol(const AttrList& card, const CardPlace& place)
{
    const std::string_view code = GetAttrValueString(ATTR_SET_CODE, card);
    const int rarity = GetAttrValue(ATTR_RARITY, RARITY_COMMON, card);
    const int room_down = place.Down(18), room_across = place.Across(28);
    if (!IsSetCode(code) || rarity == -1 || room_down + 1 < smallest_symbol)
        return nullptr;

    const auto Load = [&](const char* suffix, int size) {
        return CurGfxDevice->LoadTexture(SPrintF("cardsets/%s%s%d.tga", code, suffix, size));
    };
    if (Load("blk", expansion_symbol_sizes.front())->Width <= 1)
        return nullptr;
    const int size = *std::ranges::find_if(expansion_symbol_sizes, [&](int tried) {
        return tried == smallest_symbol ||
               (tried <= room_down && Load("blk", tried)->Width <= room_across);
    });
    return Load(RaritySuffix(rarity, code.size() == longest_set_code), size);
}

TextureMap* GetFlashbackIcon(int line_height)
{
    const int size = *std::ranges::find_if(expansion_symbol_sizes, [&](int tried) {
        return tried == smallest_symbol || tried <= line_height;
    });
    return CurGfxDevice->LoadTexture(SPrintF("icons/flashb%d.tga", size));
}

TextureMap* GetCounterPicture(uint32_t kind)
{
    return CurGfxDevice->LoadTexture(
        kind == ATTR_BLUE_COUNTERS       ? "counters/countblu.tga"
        : kind == ATTR_PLUS_ONE_COUNTERS ? "counters/countp1.tga"
                                         : "counters/countred.tga");
}

NarrowClip ClipTo(const CardBox& box)
{
    return NarrowClip(box.Left, box.Top, box.Right, box.Bottom);
}

void Fill(const CardBox& box, const Colour& colour)
{
    CurGfxDevice->ClearRegion(
        colour.Red, colour.Green, colour.Blue, box.Left, box.Top, box.Right, box.Bottom);
}

void StretchOver(const CardBox& box, TextureMap* texture)
{
    CurGfxDevice->TmapBlit(box.Left, box.Right, box.Top, box.Bottom, texture);
}
