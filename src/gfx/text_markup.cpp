#include "gfx/text_markup.h"

#include "base/text.h"

namespace {

constexpr int longest_run = 128;

bool EndsRun(char16_t character)
{
    return character == 0 || character == '@' || character == '\n' || character == '{';
}

} // namespace

MarkupElement MarkupReader::Next()
{
    for (;;) {
        std::string_view rest = rest_;
        bool wide = wide_;
        const char16_t character = NextChar(rest, wide);
        if (!in_braces_ && !EndsRun(character))
            return TakeRun();
        rest_ = rest;
        wide_ = wide;
        if (character == 0)
            return {};
        if (in_braces_) {
            if (character == '}') {
                in_braces_ = false;
                continue;
            }
            // The closing brace is read with the last picture.
            if (NextChar(rest, wide) == '}') {
                rest_ = rest;
                wide_ = wide;
                in_braces_ = false;
            }
            return {.Type = MarkupElement::Symbol, .Character = character};
        }
        if (character == '\n') {
            return {.Type = MarkupElement::LineBreak};
        } else if (character == '{') {
            // One that nobody closes ends the text.
            in_braces_ = true;
            if (StrChr(rest, '}', wide) == std::string_view::npos)
                rest_ = {};
        } else {
            const char16_t code = NextChar(rest_, wide_);
            if (code == 0)
                return {};
            if (code != '@' && code != 'q')
                return {.Type = MarkupElement::Code, .Character = code};
            const std::string_view text =
                code == '@' ? std::string_view("@\0", 2) : std::string_view("\"\0", 2);
            return {
                .Type = MarkupElement::Literal,
                .Text = text.substr(0, wide_ ? 2 : 1),
                .Wide = wide_};
        }
    }
}

MarkupElement MarkupReader::TakeRun()
{
    // Past the marks in front. The first character is known to be one of a run.
    std::string_view rest = rest_;
    const bool first_is_blank = NextChar(rest, wide_) == ' ';
    const size_t character_size = wide_ ? 2 : 1;
    const char* const start = rest.data() - character_size;
    MarkupElement run = {.Type = MarkupElement::Run, .Wide = wide_};

    const int longest = runs_ == Characters || (runs_ == Words && first_is_blank) ? 1 : longest_run;
    for (int length = 1; length < longest; ++length) {
        const std::string_view before = rest;
        bool wide = wide_;
        const char16_t character = NextChar(rest, wide);
        if (EndsRun(character) || wide != wide_ || (runs_ == Words && character == ' ')) {
            rest = before;
            break;
        }
    }
    rest_ = rest;
    run.Text = {start, size_t(rest.data() - start)};
    return run;
}
