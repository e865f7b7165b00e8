#include "card_views/card_face.h"

#include "base/localised_text.h"
#include "base/text.h"
#include "card_views/card_pictures.h"
#include "card_views/card_window.h"
#include "card_views/type_line.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "preferences/preferences.h"

#include <algorithm>

namespace {

// In pixels
constexpr int widest_card_without_name = 10, widest_card_without_type = 70;

// In layout units
constexpr int label_height = 16, x_value_height = 32, type_band_height = 18;
constexpr CardBox counter_area = {15, 18, 181, 152};

constexpr std::string_view blue_name = "@B", black_name = "@K";
constexpr Colour blue_name_plate = {222, 230, 242}, black_name_plate = {244, 238, 220};
constexpr Colour light_name_plate = {16, 18, 24};

constexpr int most_hands = 8;
constexpr std::string_view overflow_mark = "{v}";

// Numbers and the artist are never printed in the very small font.
Font2& NotTiny(Font2& font)
{
    return &font == CardTextRenderingFonts[7] ? *CardTextRenderingFonts[6] : font;
}

} // namespace

std::string Shortened(Font2& font, const std::string& line, int width)
{
    constexpr std::string_view dots = "..", long_dash = "@-";
    if (font.TextWidth(line) <= width)
        return line;
    const int room = width - font.TextWidth(dots);
    size_t kept = 0;
    for (const CaretPlace& place : font.CaretPlaces(line)) {
        const std::string_view before = std::string_view(line).substr(0, place.At);
        if (place.X <= room && !before.ends_with(' ') && !before.ends_with(long_dash))
            kept = place.At;
    }
    std::string shortened(FitText(line, kept + 1).Text);
    StrAppend(shortened, dots);
    return shortened;
}

void DrawXValue(int value, const CardBox& picture, const CardPlace& place)
{
    if (value == 0)
        return;
    const NarrowClip clip = ClipTo(picture);
    Font2& font = *CardFontsUpTo(place.Down(x_value_height)).front();
    font.PrintF(picture.Left, picture.Top + picture.Height() / 2, " @W@z{X}=%d", value);
}

CardFace::CardFace(CardWindow& window, const CardPlace& place)
    : window_(window), place_(place), card_(window.Shown()), frame_(ChooseFrame(card_.Card)),
      layout_(*frame_.Layout), label_font_(*CardFontsUpTo(place.Down(label_height)).front())
{
}

void CardFace::Draw()
{
    StretchOver(place_.Whole(), CurGfxDevice->LoadTexture(frame_.Name));
    window_.DrawHighlight(place_);
    const bool overflows = place_.Width > WidestCardWithoutText && DrawRulesText();

    const CardBox art = place_.Box(layout_.Art);
    if (const int card_id = card_.Number(ATTR_CARD_ID))
        window_.DrawPicture(card_.Card, card_id & ~FOIL_CARD, art);
    const int cost_left = DrawCost();
    const bool has_name = place_.Width > widest_card_without_name;
    Font2* const name_font = has_name ? DrawName(cost_left) : nullptr;

    // What the game has done to the card lies over a long name's plate.
    if (const int colour = card_.Number(ATTR_CHOSEN_COLOR))
        window_.DrawColorOutline(art.Left, art.Right, art.Top, art.Bottom, colour);
    DrawXValue(card_.Number(ATTR_X_VALUE), art, place_);
    DrawCounters();
    DrawLabels();

    const std::optional<int> numbers_left = DrawPowerAndToughness();
    if (!has_name)
        return;
    DrawDamageAssigned();
    DrawTypeLine(DrawSetSymbol());

    Font2& foot_font = name_font ? *name_font : *CardTextRenderingFonts[6];
    if (overflows && !frame_.IsBasicLand)
        DrawOverflowMark(foot_font); // in the artist's place
    else if (IsLarge())
        DrawArtist(NotTiny(foot_font), numbers_left);
}

bool CardFace::DrawRulesText()
{
    const CardBox box = place_.Box(layout_.Text);
    CardTextOptions options = CardTextOptions::For(box, window_.Height);
    options.MarkKeywords = window_.CardFlags & CWF_DETAIL_VIEW && GlobalPrefs.ShadeKeywords;
    options.IsBasicLand = frame_.IsBasicLand;

    WrappedTextCache& cache = window_.text_cache_;
    if (cache.Key != options)
        cache = {options, FitCardText(card_, options)};
    cache.BoxX = box.Left - place_.X;
    cache.BoxY = box.Top - place_.Y;
    cache.Fitted.Print(box);
    return cache.Fitted.Overflows;
}

void CardFace::DrawCounters() const
{
    const CardBox area = place_.Box(counter_area);
    // Widths go by the card's height and heights by its width: that makes the pictures round.
    const auto Across = [&](int units) { return units * area.Width() / CardPlace::UnitsDown; };
    const auto Down = [&](int units) { return units * area.Height() / CardPlace::UnitsAcross; };

    auto point = RandomPlopCoords.begin();
    for (const AttributeElement& kind : GetAttrValueList(ATTR_COUNTERS, card_.Card)) {
        for (int i = 0; i < kind.Value && point != RandomPlopCoords.end(); ++i, ++point) {
            TextureMap* const picture = GetCounterPicture(kind.AttrType);
            const int width = Across((picture->Width - 1) * 3);
            const int height = Down((picture->Height - 1) * 3);
            const int left = std::min(area.Left + Across(point->X), area.Right - width);
            const int top = std::min(area.Top + Down(point->Y), area.Bottom - height);
            StretchOver({left, top, left + width, top + height}, picture);
        }
    }
}

void CardFace::DrawLabels() const
{
    const auto DrawLabel = [&](std::string_view english) {
        constexpr int grey = 40;
        const std::string label = GetString(english);
        const TextExtent size = label_font_.TextSize(label);
        const int x = place_.X + place_.Across(16);
        const int y = place_.Y + place_.Down(85) - label_font_.LineHeight / 2;
        CurGfxDevice->ClearRegion(grey, grey, grey, x, y, x + size.Width, y + size.Height);
        label_font_.Print(x, y, label);
    };
    if (card_.Number(ATTR_TAPPED) && window_.KeepUpright && !window_.IAmASplitCard())
        DrawLabel("@Z@YTapped");
    if (card_.Number(ATTR_ATTACKING))
        DrawLabel("@Z@YAttacking");
    else if (card_.Number(ATTR_IS_BLOCKING))
        DrawLabel("Blocking");
}

int CardFace::DrawCost() const
{
    const int right = place_.X + (IsLarge() ? place_.Across(190) : place_.Width - 2);
    const std::string_view cost = GetAttrValueString(ATTR_MANA_COST, card_.Card);
    const int zone = card_.Number(ATTR_ZONE);
    const bool in_hand = zone >= ZONE_HAND && zone < ZONE_HAND + most_hands;
    if (cost.empty() || (place_.Width <= WidestCardWithoutText && !in_hand))
        return right;
    const std::string symbols = SPrintF("{%s}", cost);
    const int left = right - label_font_.TextWidth(symbols);
    label_font_.Print(left, place_.Y + 2, symbols);
    return left;
}

std::optional<int> CardFace::DrawPowerAndToughness() const
{
    if (!card_.Number(ATTR_HAS_CREATURE_TYPES))
        return {};
    Font2& font = NotTiny(label_font_);
    const bool has_text_box = place_.Width > WidestCardWithoutText;
    const int lowest = place_.Height - 1 - font.LineHeight;
    const bool is_small = place_.Width <= 90;
    const int raised = has_text_box && is_small ? 2 : 0;
    const int y = place_.Y + std::min(place_.Down(layout_.BottomLine), lowest) - raised;

    const std::string_view printed = GetAttrValueString(ATTR_PT_TEXT, card_.Card);
    const bool counted = window_.CardFlags & CWF_NUMERIC_PT &&
                         GetAttrValue(ATTR_ZONE, ZONE_IN_PLAY, card_.Card) == ZONE_IN_PLAY;
    const std::string text =
        printed.empty() || counted
            ? SPrintF("%d/%d ", card_.Number(ATTR_POWER), card_.Number(ATTR_TOUGHNESS))
            : SPrintF("%s ", printed);
    const int right = has_text_box ? place_.Across(layout_.PTRight)
                                   : place_.Width - window_.HighlightThickness() + 1;
    const int left = place_.X + right - font.TextWidth(text);
    const bool sick = card_.Number(ATTR_SUMMONING_SICK) && !card_.Number(ATTR_HASTE);
    // On small cards the numbers reach into the text box; and yellow could not be read on white.
    if (is_small || (sick && frame_.IsWhite))
        Fill(
            {left - 1, y + 1, left + font.TextWidth(text) - 2, y + font.LineHeight + raised / 2},
            frame_.IsWhite && !sick ? black_name_plate : light_name_plate);
    font.PrintF(left, y, "%s%s", sick ? "@Z@Y" : FootColour(), text);

    if (const int damage = card_.Number(ATTR_DAMAGE))
        font.PrintF(place_.X + 2, y, "@R@z%d", damage);
    return left;
}

Font2* CardFace::DrawName(int right) const
{
    const bool token = card_.Number(ATTR_TOKEN);
    std::string name = GetString(token ? "TOKEN" : card_.Text(ATTR_CARD_NAME));
    if (name.empty())
        return nullptr;

    Font2& font = token ? *CardFontsUpTo(place_.Down(layout_.Art.Top)).front() : label_font_;
    const int border = window_.HighlightThickness();
    const int top = place_.Y + std::max(border, place_.Down(2)) - 1 + (place_.Width > 200);
    int left = place_.X + (token ? (place_.Width - font.TextWidth(name)) / 2
                                 : std::max(place_.Across(2), border));
    if (card_.Number(ATTR_FLASHBACK) || card_.Number(ATTR_FLASHBACK_ICON) ||
        card_.Number(ATTR_FLASHBACK_ICON2)) {
        TextureMap* const icon = GetFlashbackIcon(font.LineHeight);
        CurGfxDevice->CopyTMap(left, top + 1, icon);
        left += icon->Width;
    }
    if (IsLarge())
        left = std::max(left, place_.X + place_.Across(12));

    if (window_.IsCovered)
        name = Shortened(font, name, right - left);
    const TextExtent size = font.TextSizeAndWrap(name, right - left);
    const NarrowClip clip = ClipTo({left, top, right, place_.Whole().Bottom});
    // Blue could not be read on a dark frame, nor a second line or a pile on the bare picture.
    const bool needs_plate = size.Height > font.LineHeight || window_.IsCovered;
    if (NameColour() == blue_name)
        Fill({left, top + 1, right, top + size.Height + 1}, blue_name_plate);
    else if (needs_plate && NameColour() == black_name)
        Fill({left, top + 1, left + size.Width, top + size.Height + 1}, black_name_plate);
    else if (needs_plate)
        CurGfxDevice->DarkenRect(left, top + 1, size.Width + 1, size.Height + 1);
    else if (NameColour() != FootColour())
        ShadeWhiteFrame(left, top + 1, size.Width + 2, size.Height);
    font.PrintF(left, top, "%s%s", NameColour(), name);
    return &font;
}

// Under bright letters, which could not be read on it.
void CardFace::ShadeWhiteFrame(int x, int y, int width, int height) const
{
    if (!frame_.IsWhite)
        return;
    CurGfxDevice->DarkenRect(x, y, width, height);
    CurGfxDevice->DarkenRect(x, y, width, height);
}

// It tells whether the card can be had, and what the player can do with it.
std::string_view CardFace::NameColour() const
{
    if (!card_.Number(ATTR_AVAILABLE) && !card_.Number(ATTR_TOKEN) &&
        !card_.Number(ATTR_SHOWN_UNDER))
        return "@Z@R";
    if (window_.CardFlags & CWF_BLUE_NAME)
        return blue_name;
    int actions = CardWindow::NActions(card_.Card);
    if (const CardWindow* const whole = window_.WholeCard(); whole && actions == 0)
        actions = CardWindow::NActions(whole->CardAttributes);
    if (actions > 1)
        return "@Z@C";
    if (actions == 1 || window_.CardFlags & CWF_GREEN_NAME)
        return "@Z@G";
    return FootColour();
}

void CardFace::DrawDamageAssigned() const
{
    if (const int damage = card_.Number(ATTR_DAMAGE_ASSIGNED))
        label_font_.PrintF(
            place_.X + place_.Across(2) + (IsLarge() ? 30 : 5), place_.Y + place_.Down(2) + 20,
            "@Z@G%d", damage);
}

std::optional<int> CardFace::DrawSetSymbol() const
{
    TextureMap* const symbol = GetSetSymbol(card_.Card, place_);
    if (!symbol)
        return {};
    const int left = place_.X + place_.Across(layout_.Art.Right + 4) - symbol->Width;
    const int lowered = std::max(0, (place_.Down(type_band_height) - symbol->Height) / 2);
    CurGfxDevice->CopyTMap(left, place_.Y + place_.Down(layout_.TypeTop - 1) + lowered, symbol);
    return left;
}

void CardFace::DrawTypeLine(std::optional<int> set_symbol_left) const
{
    if (place_.Width <= widest_card_without_type)
        return;
    const int right = set_symbol_left ? *set_symbol_left - 2 : place_.X + place_.Across(172);
    std::string type = GetSummaryText(card_.Card, false);
    if (GlobalPrefs.UseAbbreviations && card_.Number(ATTR_HAS_CREATURE_TYPES) &&
        label_font_.TextWidth(type) > right - place_.X - 4)
        type = GetCreatureTypeString(card_.Card);
    type = GetString(type);

    // A long line takes the largest font in which it fits.
    const int left = place_.X + place_.Across(layout_.TypeLeft), room = right + 1 - left;
    const std::span<Font2* const> fonts = CardFontsUpTo(label_font_.LineHeight);
    Font2& font = **std::find_if(fonts.begin(), fonts.end() - 1, [&](Font2* candidate) {
        return candidate->TextWidth(type) <= room;
    });
    const int lowered = (label_font_.LineHeight - font.LineHeight) / 3;
    const int raised = place_.Width < 100 ? 2 : 0;
    font.PrintF(
        left, place_.Y + place_.Down(layout_.TypeTop) + lowered - raised, "@Z%s",
        Shortened(font, type, room));
}

void CardFace::DrawOverflowMark(Font2& font) const
{
    const int width = window_.text_cache_.Fitted.Font->TextWidth(overflow_mark);
    font.Print(
        place_.X + (place_.Width - width) / 2, place_.Y + place_.Down(layout_.BottomLine),
        overflow_mark);
}

void CardFace::DrawArtist(Font2& font, std::optional<int> numbers_left) const
{
    const std::string_view artist = card_.Text(ATTR_ARTIST);
    if (artist.empty())
        return;
    const int edge = place_.Across(5), left_end = place_.X + edge;
    const int right_end = numbers_left ? *numbers_left - 8 : place_.X + place_.Width - edge;
    std::string credit = SPrintF("%s %s", GetString("Illus."), artist);
    if (font.TextWidth(credit) > right_end - left_end)
        credit = Shortened(font, std::string(artist), right_end - left_end);
    const int width = font.TextWidth(credit);
    const int left = std::min(place_.X + (place_.Width - width) / 2, right_end - width);
    font.PrintF(left, place_.Y + place_.Down(layout_.BottomLine), "%s%s", FootColour(), credit);
}
