#include "card_views/card_frames.h"

#include "card_views/card_pictures.h"
#include "cards/card_database.h"

#include <algorithm>
#include <bit>
#include <span>

std::vector<FrameNameToken> CardNameTokenFrameTable;

namespace {

constexpr int black = COLOR_BLACK, blue = COLOR_BLUE, green = COLOR_GREEN, red = COLOR_RED,
              white = COLOR_WHITE;
constexpr int all_colours = black | blue | green | red | white;

// A frame's name is "frames/", its stem, and "frm.tga" or for a foil "ffl.tga".
struct Stem {
    int Key;
    std::string_view Name;
};

constexpr std::string_view colourless = "a", multicoloured = "z";
constexpr Stem by_colour[] = {{black, "b"}, {blue, "u"}, {green, "g"}, {red, "r"}, {white, "w"}};

constexpr Stem basic_lands[] = {
    {TOKEN_FOREST, "lgbl"},   {TOKEN_SWAMP, "lbbl"},  {TOKEN_PLAINS, "lwbl"},
    {TOKEN_MOUNTAIN, "lrbl"}, {TOKEN_ISLAND, "lubl"},
};

// Other lands go by the mana that they make.
constexpr std::string_view plain_land = "lsbsl", land_of_any_mana = "lzbl";
constexpr Stem lands_by_mana[] = {
    {black, "lsbsl"},         {blue, "lsusl"},         {green, "lsgsl"},
    {red, "lsrsl"},           {white, "lswsl"},        {black | blue, "lubml"},
    {black | red, "lbrml"},   {blue | white, "lwuml"}, {green | red, "lrgml"},
    {green | white, "lgwml"},
};

constexpr Stem token_frames[] = {
    {black, "token02"},        {green, "token03"},
    {blue, "token04"},         {red, "token05"},
    {white, "token06"},        {black | white, "token07"},
    {red | white, "token08"},  {black | green, "token09"},
    {blue | green, "token10"}, {blue | red, "token11"},
    {black | blue, "token12"}, {green | white, "token13"},
    {blue | white, "token14"}, {black | red, "token15"},
    {green | red, "token16"},  {0, "token17"},
};
constexpr size_t special_frames_for_tokens = 17;

std::string_view StemFor(int key, std::span<const Stem> table, std::string_view otherwise)
{
    const auto row = std::ranges::find(table, key, &Stem::Key);
    return row == table.end() ? otherwise : row->Name;
}

std::string FrameName(std::string_view stem, bool foil)
{
    return "frames/" + std::string(stem) + (foil ? "ffl.tga" : "frm.tga");
}

int CountColours(int colours)
{
    return std::popcount(unsigned(colours & all_colours));
}

// The colours of the mana symbols in a text.
int ManaColours(std::string_view text)
{
    constexpr std::string_view letters = "BUGRW"; // in the order of the colours' bits
    int colours = 0;
    bool in_symbol = false;
    for (const char character : text) {
        if (character == '{' || character == '}')
            in_symbol = character == '{';
        else if (const size_t bit = letters.find(character); in_symbol && bit != letters.npos)
            colours |= 1 << bit;
    }
    return colours;
}

std::string_view NonbasicLandStem(const AttrList& card, int name_token)
{
    if (name_token == -1)
        return plain_land;
    const int mana = ManaColours(GetAttrValueString(ATTR_RULES_TEXT, card));
    return StemFor(mana, lands_by_mana, CountColours(mana) == 2 ? plain_land : land_of_any_mana);
}

const FrameNameToken* FindSpecialFrame(int name_token, bool foil, bool for_token)
{
    std::span<const FrameNameToken> rows = CardNameTokenFrameTable;
    if (for_token)
        rows = rows.first(std::min(rows.size(), special_frames_for_tokens));
    const auto row = std::ranges::find_if(rows, [&](const FrameNameToken& special) {
        return special.NameToken == name_token && special.Foil == foil;
    });
    return row == rows.end() ? nullptr : &*row;
}

} // namespace

bool IsFaceDown(const AttrList& card)
{
    return !GetAttrValue(ATTR_TOKEN, 0, card) && GetAttrValueString(ATTR_CARD_NAME, card).empty();
}

CardFrame ChooseFrame(const AttrList& card)
{
    const int colours = GetAttrValue(ATTR_COLOR, 0, card);
    const int name_token = GetAttrValue(ATTR_NAME_TOKEN, -1, card);
    const bool foil = GetAttrValue(ATTR_CARD_ID, 0, card) & FOIL_CARD;
    const bool token = GetAttrValue(ATTR_TOKEN, 0, card);
    bool shows_without_a_name = false;

    CardFrame frame;
    if (token) {
        const std::string stem(StemFor(colours, token_frames, ""));
        frame.Name = stem.empty() ? FrameName(colourless, false) : "frames/" + stem + ".tga";
        frame.Layout = &TokenLayout;
    } else if (GetAttrValue(ATTR_LAND, 0, card) && colours == 0) {
        const std::string_view basic = StemFor(name_token, basic_lands, "");
        frame.IsBasicLand = !basic.empty();
        frame.Name =
            FrameName(frame.IsBasicLand ? basic : NonbasicLandStem(card, name_token), foil);
        shows_without_a_name = foil;
    } else {
        const std::string_view other = CountColours(colours) > 1 ? multicoloured : colourless;
        frame.Name = FrameName(StemFor(colours & all_colours, by_colour, other), foil);
        frame.IsWhite = colours == white;
    }

    if (const FrameNameToken* special = FindSpecialFrame(name_token, foil, token)) {
        frame.Name = special->Frame;
        shows_without_a_name |= foil;
    }

    if (IsFaceDown(card) && !shows_without_a_name) {
        const bool on_stack = GetAttrValue(ATTR_ZONE, 0, card) == ZONE_STACK;
        frame.Name = on_stack ? "frames/combat.tga" : CardBackName;
    }
    return frame;
}

const EffectFrame& ChooseEffectFrame(int colours)
{
    static constexpr struct {
        int Colours;
        EffectFrame Frame;
    } plain[] = {
        {0, {"frames/effect0.tga", {200, 170, 120}, 28}},
        {black, {"frames/effectb.tga", {170, 170, 170}, 20}},
        {blue, {"frames/effectu.tga", {150, 220, 255}, 15}},
        {green, {"frames/effectg.tga", {200, 250, 200}, 15}},
        {red, {"frames/effectr.tga", {202, 150, 127}, 28}},
        {white, {"frames/effectw.tga", {250, 250, 250}, 20}},
    };
    static constexpr EffectFrame of_several = {"frames/effectz.tga", {220, 190, 140}, 15};
    for (const auto& row : plain)
        if (row.Colours == (colours & all_colours))
            return row.Frame;
    return of_several;
}
