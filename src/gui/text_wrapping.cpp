#include "gui/text_wrapping.h"

#include "base/text.h"
#include "gfx/font2.h"

namespace {

std::vector<size_t> BlanksInLinks(std::string_view text)
{
    std::vector<size_t> blanks;
    size_t before_link = 0; // so many of them stand there
    bool in_link = false;
    MarkupReader reader(text, MarkupReader::Words);
    for (;;) {
        const MarkupElement element = reader.Next();
        if (element.Type == MarkupElement::End)
            break;
        if (element.Type == MarkupElement::Code && element.Character == '[') {
            before_link = blanks.size();
            in_link = true;
        } else if (element.Type == MarkupElement::Code && element.Character == ']') {
            in_link = false;
        } else if (in_link && element.IsBlank()) {
            blanks.push_back(size_t(element.Text.data() - text.data()));
        }
    }
    if (in_link) // one that doesn't end is none
        blanks.resize(before_link);
    return blanks;
}

// The colour codes in force, and what @< has put aside.
struct Colours {
    char Current, Saved;
};

void Follow(std::string_view text, Colours& colours)
{
    constexpr std::u16string_view codes = u"KWRGgBASYPC";
    MarkupReader reader(text);
    for (;;) {
        const MarkupElement element = reader.Next();
        if (element.Type == MarkupElement::End)
            return;
        if (element.Type != MarkupElement::Code)
            continue;
        if (element.Character == '<')
            colours.Saved = colours.Current;
        else if (element.Character == '>')
            colours.Current = colours.Saved;
        else if (codes.find(element.Character) != codes.npos)
            colours.Current = char(element.Character);
    }
}

} // namespace

std::vector<WrappedLine> WrapText(std::string text, Font2& font, int width, char colour)
{
    // Lines break at blanks only, so those in links are something else for a moment.
    constexpr char no_break_space = '\xA0';
    const std::vector<size_t> kept = BlanksInLinks(text);
    for (const size_t blank : kept)
        text[blank] = no_break_space;
    font.TextSizeAndWrap(text, width);
    for (const size_t blank : kept)
        text[blank] = ' ';

    std::vector<WrappedLine> lines;
    Colours colours = {colour, colour};
    for (std::string& line : SplitText(text, '\n')) {
        const char start = colours.Current;
        Follow(line, colours);
        lines.push_back({std::move(line), start});
    }
    return lines;
}
