#include "client/screen_texts.h"

#include "gfx/font2.h"
#include "gfx/memory_device.h"
#include "gui/buttons.h"
#include "gui/redraw.h"

#include <algorithm>
#include <climits>
#include <map>
#include <span>

namespace {

struct PrintedText {
    Font2* Font;
    int X, Y;
    std::string Markup;

    bool operator==(const PrintedText&) const = default;
};

struct Page : MemoryDevice {
    using MemoryDevice::Target;
};

struct Rectangle {
    int Left, Top, Right, Bottom; // the last two lie outside
};

// The words of a text, and where each of their characters stands.
struct Letters {
    std::string Text;
    std::vector<Rectangle> Places;

    void Add(std::string_view characters, const Rectangle& place = {})
    {
        for (const char character : characters) {
            const bool blank = character == ' ' || character == '\n';
            if (blank && (Text.empty() || Text.back() == ' '))
                continue;
            Text += blank ? ' ' : character;
            Places.push_back(place);
        }
    }
    void Finish()
    {
        if (Text.ends_with(' ')) {
            Text.pop_back();
            Places.pop_back();
        }
    }
};

std::string Characters(std::string_view markup)
{
    std::string text;
    MarkupReader reader(markup);
    bool in_braces = false;
    for (MarkupElement element; (element = reader.Next()).Type != MarkupElement::End;) {
        const bool is_symbol = element.Type == MarkupElement::Symbol;
        if (std::exchange(in_braces, is_symbol) != is_symbol)
            text += is_symbol ? '{' : '}';
        if (is_symbol)
            text += char(element.Character);
        else if (element.Type == MarkupElement::LineBreak || element.Character == 'L')
            text += '\n';
        else
            text += element.Text;
    }
    return in_braces ? text + '}' : text;
}

Letters LettersOf(const PrintedText& printed)
{
    Letters letters;
    const int height = printed.Font->LineHeight;
    const std::string_view markup = printed.Markup;
    const std::vector<CaretPlace> places = printed.Font->CaretPlaces(markup);
    int x = printed.X, y = printed.Y;
    for (size_t i = 0; i + 1 < places.size(); ++i) {
        const std::string_view piece = markup.substr(places[i].At, places[i + 1].At - places[i].At);
        const int width = places[i + 1].X - places[i].X;
        const std::string characters = Characters(piece);
        letters.Add(characters, {x, y, x + width, y + height});
        x += width;
        if (characters == "\n") {
            x = printed.X;
            y += piece.ends_with('L') ? height / 2 : height;
        }
    }
    letters.Finish();
    return letters;
}

// What lies on the screen of the rectangle around them.
Rectangle Around(std::span<const Rectangle> places)
{
    Rectangle all = {INT_MAX, INT_MAX, INT_MIN, INT_MIN};
    for (const Rectangle& place : places) {
        all.Left = std::max(std::min(all.Left, place.Left), 0);
        all.Top = std::max(std::min(all.Top, place.Top), 0);
        all.Right = std::min(std::max(all.Right, place.Right), GfxDevice::Width);
        all.Bottom = std::min(std::max(all.Bottom, place.Bottom), GfxDevice::Height);
    }
    return all;
}

void DrawWhatIsDue()
{
    // After all of the screen, its single areas are still asked for.
    GUIRedrawWindows();
    GUIRedrawWindows();
}

std::vector<PrintedText> PrintedTexts()
{
    static std::vector<PrintedText> texts;
    DrawWhatIsDue();
    TextWatcher = [](Font2& font, int x, int y, std::string_view markup) {
        texts.push_back({&font, x, y, std::string(markup)});
        return true;
    };
    Need_Redraw = true;
    GUIRedrawWindows();
    TextWatcher = nullptr;
    DrawWhatIsDue();
    return std::exchange(texts, {});
}

// Draws a part of the screen anew, with or without a text, and gives its pixels row by row.
std::vector<uint32_t> Draw(const Rectangle& area, const PrintedText* without)
{
    static const PrintedText* left_out;
    left_out = without;
    TextWatcher = [](Font2& font, int x, int y, std::string_view markup) {
        return !left_out || *left_out != PrintedText{&font, x, y, std::string(markup)};
    };
    RedrawRegionAbs(area.Left, area.Top, area.Right - 1, area.Bottom - 1);
    GUIRedrawWindows();
    TextWatcher = nullptr;

    std::vector<uint32_t> pixels;
    WithPageFormat(GfxDevice::ScreenFormat, [&](auto format) {
        using Pixel = typename decltype(format)::Pixel;
        for (int y = area.Top; y < area.Bottom; ++y) {
            const Pixel* const row = Page::Target.From<Pixel>(area.Left, y).First;
            pixels.insert(pixels.end(), row, row + (area.Right - area.Left));
        }
    });
    return pixels;
}

// Of the pixels that the text gives an area, the one nearest to its middle.
std::optional<ScreenPoint> SeenPixel(const PrintedText& text, const Rectangle& area)
{
    if (area.Left >= area.Right || area.Top >= area.Bottom)
        return {};
    const int width = area.Right - area.Left, height = area.Bottom - area.Top;
    const std::vector<uint32_t> without = Draw(area, &text), with = Draw(area, nullptr);
    std::optional<ScreenPoint> nearest;
    int least_distance = INT_MAX;
    for (int i = 0; i < width * height; ++i) {
        const int x = i % width, y = i / width;
        // The line matters more than the place in it.
        const int distance = std::abs(x - width / 2) + 4 * std::abs(y - height / 2);
        if (with[i] != without[i] && distance < least_distance) {
            least_distance = distance;
            nearest = {area.Left + x, area.Top + y};
        }
    }
    return nearest;
}

// The same text once more, as its shadow or outline.
bool IsEcho(const PrintedText& a, const PrintedText& b)
{
    constexpr int near = 3;
    return std::abs(a.X - b.X) <= near && std::abs(a.Y - b.Y) <= near &&
           Words(a.Markup) == Words(b.Markup);
}

// By the row and the column where they begin.
using SeenTexts = std::multimap<std::pair<int, int>, SeenText>;

void ReadPrintedTexts(std::string_view part, SeenTexts& seen)
{
    std::vector<PrintedText> taken;
    for (const PrintedText& text : PrintedTexts()) {
        const std::string words = Words(text.Markup);
        if (words.empty() || words.find(part) == words.npos)
            continue;
        if (std::ranges::any_of(taken, [&](auto& other) { return IsEcho(text, other); }))
            continue;
        const Letters letters = LettersOf(text);
        std::span<const Rectangle> places = letters.Places;
        if (const size_t start = letters.Text.find(part); !part.empty() && start != words.npos)
            places = places.subspan(start, part.size());
        if (const auto pixel = SeenPixel(text, Around(places))) {
            seen.insert({{text.Y, text.X}, {words, *pixel}});
            taken.push_back(text);
        }
    }
}

void ReadSigns(std::string_view part, SeenTexts& seen)
{
    for (const GUIObject* object : ShownObjects(*GUIObjList[0])) {
        const auto* const button = dynamic_cast<const GUIButton*>(object);
        if (!button || !button->Icon || !button->Label.empty())
            continue;
        const std::string words = Words(button->HelpText());
        if (words.empty() || words.find(part) == words.npos)
            continue;
        if (Result<ScreenPoint> point = Spot(button).Find(nullptr))
            seen.insert({{button->AbsoluteY(), button->AbsoluteX()}, {words, *point}});
    }
}

} // namespace

std::vector<SeenText> ReadScreen(std::string_view part)
{
    SeenTexts seen;
    ReadPrintedTexts(part, seen);
    ReadSigns(part, seen);
    std::vector<SeenText> texts;
    for (const auto& [place, text] : seen)
        texts.push_back(text);
    return texts;
}

std::vector<GUIObject*> ShownObjects(const GUIObject& parent)
{
    constexpr uint32_t shown_anyway = FlagShowDisabled | FlagDrawWhenDisabled;
    std::vector<GUIObject*> objects;
    for (GUIObject* child : parent.Children()) {
        if (child->Flags & FlagDisabled && !(child->Flags & shown_anyway))
            continue;
        objects.push_back(child);
        std::ranges::copy(ShownObjects(*child), std::back_inserter(objects));
    }
    return objects;
}

std::string Words(std::string_view markup)
{
    Letters letters;
    letters.Add(Characters(markup));
    letters.Finish();
    return letters.Text;
}
