#include "card_views/fitted_card_text.h"

#include "base/text.h"
#include "card_views/card_pictures.h"
#include "card_views/rules_text.h"
#include "cards/card_database.h"
#include "gfx/font2.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "preferences/preferences.h"

#include <algorithm>

namespace {

constexpr int lines_in_a_card = 14; // no font is larger than gives so many
constexpr int allowed_overhang = 2; // pixels

struct Wording {
    std::string_view Text;
    bool Present = false;
    bool MayBeShortened = false; // the shorter wordings are those of the printed text
};

Wording ChooseWording(const ShownCard& card, bool oracle)
{
    for (const uint32_t id :
         {ATTR_TEXT_OVERRIDE, ATTR_ORACLE_TEXT, ATTR_RULES_TEXT, ATTR_EFFECT_TEXT}) {
        if (card.Has(id) && (oracle || id != ATTR_ORACLE_TEXT))
            return {card.Text(id), true, id != ATTR_TEXT_OVERRIDE && id != ATTR_ORACLE_TEXT};
    }
    return {.MayBeShortened = true};
}

std::string FirstLines(std::string_view text, int count)
{
    MarkupReader reader(text);
    size_t kept = 0;
    for (MarkupElement element; (element = reader.Next()).Type != MarkupElement::End;) {
        if (element.Type == MarkupElement::LineBreak && --count == 0)
            break;
        kept = text.size() - reader.Rest().size();
    }
    return std::string(text.substr(0, kept));
}

// The marked span that holds the character at this place of a wrapped text.
std::string MarkedSpanAt(std::string_view text, size_t place)
{
    MarkupReader reader(text);
    size_t start = 0; // behind the mark that has opened a span; 0 outside
    for (MarkupElement element; (element = reader.Next()).Type != MarkupElement::End;) {
        if (element.Type != MarkupElement::Code || element.Character != 's')
            continue;
        const size_t behind_mark = text.size() - reader.Rest().size();
        if (!start) {
            start = behind_mark;
            continue;
        }
        const size_t end = behind_mark - KeywordMark.size();
        if (start <= place && place < end)
            return OnOneLine(text.substr(start, end - start));
        start = 0;
    }
    return {};
}

} // namespace

std::span<Font2* const> CardFonts()
{
    const std::span<Font2* const> all = CardTextRenderingFonts;
    return GlobalPrefs.AllowTinyCardFont ? all : all.first(all.size() - 1);
}

std::span<Font2* const> CardFontsUpTo(int line_height)
{
    std::span<Font2* const> fonts = CardFonts();
    while (fonts.size() > 1 && fonts.front()->LineHeight > line_height)
        fonts = fonts.subspan(1);
    return fonts;
}

CardTextOptions CardTextOptions::For(const CardBox& box, int card_height)
{
    return {
        .BoxWidth = box.Width(),
        .BoxHeight = box.Height(),
        .TallestLine = card_height / lines_in_a_card,
        .ShowFlavorText = GlobalPrefs.ShowFlavorText != 0,
        .ShowOracleText = GlobalPrefs.ShowOracleText != 0,
        .UseAbbreviations = GlobalPrefs.UseAbbreviations != 0,
        .AllowTinyCardFont = GlobalPrefs.AllowTinyCardFont != 0,
        .MarkKeywords = false,
        .IsBasicLand = false};
}

FittedCardText FitToCardBox(std::string_view text, const CardTextOptions& options)
{
    if (text.empty())
        return {};
    FittedText wrapped = AttemptToFitStringToBox(
        text, CardFontsUpTo(options.TallestLine), options.BoxWidth, options.BoxHeight);
    FittedCardText fitted = {std::move(wrapped.Text), wrapped.Font};
    fitted.Overflows = wrapped.Height > options.BoxHeight + allowed_overhang;
    if (bool wide = false; StrChr(fitted.Text, '\n', wide) == fitted.Text.npos)
        fitted.X = std::max(0, (options.BoxWidth - fitted.Font->TextWidth(fitted.Text)) / 2);
    if (fitted.Overflows) {
        const int line = fitted.Font->LineHeight;
        const int whole_lines = std::max((options.BoxHeight + allowed_overhang) / line, 1);
        fitted.Text = FirstLines(fitted.Text, whole_lines);
        wrapped.Height = whole_lines * line;
    }
    const int spare = options.BoxHeight - wrapped.Height;
    fitted.Y = spare > 0 ? spare / 2 : -1;
    return fitted;
}

FittedCardText FitCardText(const ShownCard& card, const CardTextOptions& options)
{
    const std::string blue = card.Base.empty() ? "" : GetBlueText(card.Base, card.Card, false);
    const auto AfterBlue = [&](std::string_view rules) {
        std::string text = blue;
        StrAppend(text, rules);
        return options.MarkKeywords ? AddDefHelpSymbols(text) : text;
    };

    Wording wording = ChooseWording(card, options.ShowOracleText);
    const bool has_rules = wording.Present && !options.IsBasicLand;
    const std::string rules =
        AfterBlue(has_rules ? HandleColorWordReplacement(wording.Text, card.Card) : "");
    if (has_rules && HasWordChanges(card.Card))
        wording.MayBeShortened = false;

    if (card.Has(ATTR_FLAVOR_TEXT) && (options.ShowFlavorText || rules.empty())) {
        FittedCardText with_flavor = FitToCardBox(
            SPrintF(wording.Present ? "%s\n@L%s" : "%s@L%s", rules, card.Text(ATTR_FLAVOR_TEXT)),
            options);
        if (!with_flavor.Overflows)
            return with_flavor;
    }

    FittedCardText fitted = FitToCardBox(rules, options);
    // There are shorter wordings in English only.
    if (options.UseAbbreviations && wording.MayBeShortened && LocalizedCardData.empty())
        for (uint32_t id = ATTR_SHORT_TEXT; fitted.Overflows && FindAttr(id, card.Card); ++id)
            fitted = FitToCardBox(AfterBlue(GetAttrValueString(id, card.Card)), options);
    return fitted;
}

void FittedCardText::Print(const CardBox& box) const
{
    const NarrowClip clip = ClipTo({box.Left, box.Top, box.Right, box.Bottom + allowed_overhang});
    if (!Text.empty() && !clip.IsEmpty())
        Font->Print(box.Left + X, box.Top + Y, "@K" + Text);
}

std::string FittedCardText::KeywordAt(int x, int y) const
{
    if (Text.empty() || x < X || y < Y || (y - Y) % Font->LineHeight == 0)
        return {};
    // Only flavor text has lines of another height, and it has no marks.
    size_t start = 0;
    for (int above = (y - Y) / Font->LineHeight; above > 0; --above) {
        start = Text.find('\n', start);
        if (start++ == Text.npos)
            return {};
    }
    const std::vector<CaretPlace> places =
        Font->CaretPlaces(std::string_view(Text).substr(start, Text.find('\n', start) - start));
    const auto behind = std::ranges::upper_bound(places, x - X, {}, &CaretPlace::X);
    return behind == places.end() ? "" : MarkedSpanAt(Text, start + std::prev(behind)->At);
}
