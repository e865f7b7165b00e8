#include "gfx/font2.h"

#include "base/fail.h"
#include "base/files.h"
#include "base/hash_collections.h"
#include "base/log.h"
#include "base/process.h"
#include "gfx/colour.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <algorithm>
#include <bitset>
#include <climits>
#include <optional>
#include <vector>

bool (*TextWatcher)(Font2& font, int x, int y, std::string_view text) = nullptr;

namespace {

constexpr Colour white = {255, 255, 255}, caret = {0, 255, 0}, link_colour = {0, 128, 0};

constexpr struct {
    char Code;
    Colour Value;
} colours[] = {
    {'A', {128, 128, 128}}, {'B', {0, 0, 255}},   {'C', {0, 255, 255}}, {'G', {0, 255, 0}},
    {'K', {0, 0, 0}},       {'P', {135, 0, 250}}, {'R', {255, 0, 0}},   {'S', {192, 192, 255}},
    {'W', white},           {'Y', {255, 255, 0}}, {'g', {0, 128, 0}},   {'y', {136, 88, 0}},
};

constexpr size_t most_saved = 20;
std::vector<Colour> saved_colours; // by "@<", across the texts of one redraw
Colour colour_before_link = white; // by "@["

// One run of text at a time, as a mask.
constexpr int mask_width = 1600, mask_height = 64;
uint8_t mask[mask_width * mask_height];

} // namespace

void ForgetSavedColours()
{
    saved_colours.clear();
}

Font2::Font2(const std::string& file, unsigned style, int height)
    : raster_(platform::RasterFont::Open(file, style, height))
{
    if (!raster_)
        Fail("couldn't select font!");
    LineHeight = raster_->Height();
    SpaceWidth = raster_->Width(" ", false);
}

TextureMap* Font2::Symbol(char16_t letter)
{
    if (SymbolNameFormat.empty())
        return nullptr;
    // Letters that would lead the name elsewhere are no symbols.
    constexpr std::u16string_view not_in_names = u"/\\:.";
    if (letter < 32 || letter > 127 || not_in_names.find(letter) != not_in_names.npos) {
        static std::bitset<0x10000> known; // other players' texts are drawn again and again
        if (!known[letter])
            Log("unrecognized symbol font char %d %x", letter, letter);
        known[letter] = true;
        return nullptr;
    }
    TextureMap*& symbol = symbols_[letter - 32];
    if (!symbol) {
        const bool lower = letter >= 'a' && letter <= 'z';
        symbol = CurGfxDevice->LoadTexture(
            SPrintF(lower ? LowerSymbolNameFormat : SymbolNameFormat, char(letter)));
    }
    return symbol;
}

// Draws one text, from left to right and line by line.
class Font2::Pen {
public:
    Pen(Font2& font, int x, int y) : font_(font), left_(x), x_(x), y_(y) {}

    void DrawRun(const MarkupElement& run)
    {
        const int width = font_.raster_->Draw(run.Text, run.Wide, mask, mask_width);
        const int drawn_width = std::min(width, mask_width);
        const int height = std::min(font_.raster_->Height(), mask_height);
        if (shadow_ == Soft) {
            for (const int dx : {1, 3})
                for (const int dy : {1, 3})
                    Blit(height, [&](int x, int y, int rows, const uint8_t* from) {
                        CurGfxDevice->BlitDarken(
                            x + dx, y + dy, drawn_width, rows, mask_width, from, true);
                    });
        } else if (shadow_ == Drop) {
            Blit(height, [&](int x, int y, int rows, const uint8_t* from) {
                CurGfxDevice->BlitDarken(x + 1, y + 1, drawn_width, rows, mask_width, from, false);
            });
        }
        Blit(height, [&](int x, int y, int rows, const uint8_t* from) {
            CurGfxDevice->BlitColor(
                colour_.Red, colour_.Green, colour_.Blue, x, y, drawn_width, rows, mask_width,
                from);
        });
        if (shaded_)
            CurGfxDevice->DarkenRect25Percent(x_, y_ + 2, width, height - 2);
        x_ += width;
    }

    void DrawSymbol(char16_t letter)
    {
        TextureMap* symbol = font_.Symbol(letter);
        if (!symbol)
            return;
        const int lowered = std::max(0, (font_.LineHeight - symbol->Height) / 2);
        CurGfxDevice->CopyTMap(x_, y_ + 1 + lowered, symbol);
        if (shaded_)
            CurGfxDevice->DarkenRect25Percent(x_, y_, symbol->Width, font_.LineHeight);
        x_ += symbol->Width;
    }

    void BreakLine(int height)
    {
        x_ = left_;
        y_ += height;
    }

    void Obey(char16_t code)
    {
        for (const auto& [colour_code, value] : colours)
            if (code == colour_code)
                colour_ = value;
        switch (code) {
        case '[':
            colour_before_link = colour_;
            colour_ = link_colour;
            break;
        case ']':
            colour_ = colour_before_link;
            break;
        case '<':
            if (saved_colours.size() < most_saved)
                saved_colours.push_back(colour_);
            break;
        case '>':
            if (!saved_colours.empty()) {
                colour_ = saved_colours.back();
                saved_colours.pop_back();
            }
            break;
        case 'H':
            x_ += std::max(1, font_.SpaceWidth / 2);
            break;
        case 'L':
            BreakLine(font_.LineHeight / 2);
            break;
        case 'i':
            italics_ = !italics_;
            x_ += italics_ ? font_.LineHeight / 4 : 0;
            break;
        case 'Z':
            shadow_ = shadow_ == Drop ? None : Drop;
            break;
        case 'z':
            shadow_ = shadow_ == Soft ? None : Soft;
            break;
        case 's':
            shaded_ = !shaded_;
            break;
        case 'c':
            DrawCaret();
            break;
        case '-':
            DrawRule();
            break;
        }
    }

private:
    // Italics lean: four rows up, one pixel to the right.
    template <class BlitRows>
    void Blit(int height, BlitRows blit_rows)
    {
        if (!italics_) {
            blit_rows(x_, y_, height, mask);
            return;
        }
        for (int row = 0; row < height; ++row)
            blit_rows(x_ + (height - 1 - row) / 4, y_ + row, 1, mask + row * mask_width);
    }

    void Fill(const Colour& colour, int x1, int y1, int x2, int y2)
    {
        CurGfxDevice->ClearRegion(colour.Red, colour.Green, colour.Blue, x1, y1, x2, y2);
    }

    void DrawCaret()
    {
        const int bottom = y_ + font_.LineHeight - 1;
        Fill(caret, x_ - 1, y_ + 2, x_ - 1, bottom - 1);
        Fill(caret, x_ - 2, y_ + 1, x_, y_ + 1);
        Fill(caret, x_ - 2, bottom, x_, bottom);
    }

    void DrawRule()
    {
        const int width = font_.TextWidth("M");
        const int y = y_ + font_.LineHeight * 6 / 10;
        if (shadow_ != None)
            CurGfxDevice->DarkenRect25Percent(x_ + 1, y + 1, width + 1, 2);
        Fill(colour_, x_, y, x_ + width, y);
        x_ += width + (shadow_ != None ? 2 : 0);
    }

    Font2& font_;
    const int left_;
    int x_, y_;
    Colour colour_ = white;
    bool italics_ = false, shaded_ = false;
    enum { None, Drop, Soft } shadow_ = None;
};

void Font2::Print(int x, int y, std::string_view text)
{
    if (TextWatcher && !TextWatcher(*this, x, y, text))
        return;
    Pen pen(*this, x, y);
    MarkupReader reader(text);
    for (;;) {
        const MarkupElement element = reader.Next();
        switch (element.Type) {
        case MarkupElement::End:
            return;
        case MarkupElement::Run:
        case MarkupElement::Literal:
            pen.DrawRun(element);
            break;
        case MarkupElement::LineBreak:
            pen.BreakLine(LineHeight);
            break;
        case MarkupElement::Code:
            pen.Obey(element.Character);
            break;
        case MarkupElement::Symbol:
            pen.DrawSymbol(element.Character);
            break;
        }
    }
}

TextExtent Font2::TextSize(std::string_view text)
{
    return Measure(text, INT_MAX, nullptr);
}

TextExtent Font2::TextSizeAndWrap(std::string& text, int width)
{
    return Measure(text, width, &text);
}

std::vector<CaretPlace> Font2::CaretPlaces(std::string_view line)
{
    std::vector<CaretPlace> places = {{0, 0}};
    MarkupReader reader(line, MarkupReader::Characters);
    bool italics = false;
    int x = 0;
    for (;;) {
        const MarkupElement element = reader.Next();
        if (element.Type == MarkupElement::End)
            break;
        x += Advance(element, italics);
        if (!reader.IsInBraces())
            places.push_back({line.size() - reader.Rest().size(), x});
    }
    if (places.back().At != line.size())
        places.push_back({line.size(), x}); // behind what is not shown
    return places;
}

// How far an element moves the pen to the right.
int Font2::Advance(const MarkupElement& element, bool& italics)
{
    if (element.Type == MarkupElement::Run || element.Type == MarkupElement::Literal)
        return raster_->Width(element.Text, element.Wide);
    if (element.Type == MarkupElement::Symbol) {
        const TextureMap* symbol = Symbol(element.Character);
        return symbol ? symbol->Width : 0;
    }
    if (element.Type != MarkupElement::Code)
        return 0;
    switch (element.Character) {
    case 'H':
        return std::max(1, SpaceWidth / 2);
    case 'i':
        italics = !italics;
        return italics ? LineHeight / 4 : 0;
    case '-':
        return raster_->Width("M", false);
    default:
        return 0;
    }
}

TextExtent Font2::Measure(std::string_view text, int width, std::string* wrapped)
{
    MarkupReader reader(text, wrapped ? MarkupReader::Words : MarkupReader::Whole);

    // The last blank of the line, where it can be broken, and the reader behind it.
    std::optional<MarkupReader> behind_blank;
    size_t blank = 0;

    int x = 0, line_height = 0, finished = 0, widest = 0;
    const auto EndLine = [&](int height) {
        widest = std::max(widest, x);
        finished += height;
        x = line_height = 0;
        behind_blank.reset();
    };
    const auto BreakAtBlank = [&] {
        (*wrapped)[blank] = '\n';
        EndLine(line_height ? line_height : LineHeight);
    };

    bool italics = false;
    int group = 0; // the width of the pictures between the same braces
    for (;;) {
        const MarkupElement element = reader.Next();
        const int advance = Advance(element, italics);
        x += advance;
        group = element.Type == MarkupElement::Symbol ? group + advance : 0;
        switch (element.Type) {
        case MarkupElement::End:
            return {std::max(x, widest), finished + LineHeight};
        case MarkupElement::LineBreak:
            EndLine(LineHeight);
            break;
        case MarkupElement::Run:
            if (wrapped && element.IsBlank()) {
                blank = size_t(element.Text.data() - text.data());
                behind_blank = reader;
            } else if (x > width && behind_blank) {
                reader = *behind_blank;
                BreakAtBlank();
            }
            line_height = std::max(line_height, LineHeight);
            break;
        case MarkupElement::Literal:
            line_height = std::max(line_height, LineHeight);
            break;
        case MarkupElement::Symbol:
            if (const TextureMap* symbol = Symbol(element.Character)) {
                if (x > width && behind_blank) {
                    BreakAtBlank();
                    x = group;
                }
                line_height = std::max(line_height, symbol->Height);
            }
            break;
        case MarkupElement::Code:
            if (element.Character == 'L')
                EndLine(LineHeight / 2);
            break;
        }
    }
}

void Font2::Dump(std::string_view font_name) const
{
    const std::string file = "fdump/" + std::to_string(int32_t(HashKey(font_name))) + ".ztf";
    Log("Dumping %s to %s", std::string(font_name).c_str(), file.c_str());
    const int height = std::min(raster_->Height(), mask_height);
    ByteWriter glyphs;
    for (int character = 0; character < 256; ++character) {
        const char letter = char(character);
        const int width = raster_->Draw({&letter, 1}, false, mask, mask_width);
        glyphs.U8(uint8_t(width)).U8(uint8_t(height));
        for (int row = height - 1; row >= 0; --row)
            glyphs.Raw({mask + row * mask_width, size_t(width)});
    }
    if (!SaveFile(file, glyphs.Written()))
        Log("%s cannot be written", file.c_str());
}

FittedText
AttemptToFitStringToBox(std::string_view text, std::span<Font2* const> fonts, int width, int height)
{
    FittedText fitted{};
    for (Font2* font : fonts) {
        fitted = {std::string(text), font, 0};
        fitted.Height = font->TextSizeAndWrap(fitted.Text, width).Height;
        if (fitted.Height < height)
            break;
    }
    return fitted;
}
