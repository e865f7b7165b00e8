#include "practice/server/server_options.h"

#include "base/text_format.h"

#include <charconv>
#include <string_view>

namespace practice {

Options::Options(const std::vector<std::string>& words)
{
    for (size_t i = 0; i < words.size(); ++i) {
        Given& option = given_[words[i]] = {};
        if (i + 1 < words.size() && !words[i + 1].starts_with("--"))
            option.Value = words[++i];
    }
}

bool Options::Flag(const std::string& form, const std::string& help)
{
    const Given* const option = Find(form, help);
    return option && ReadNumber(form, option->Value.value_or("1")) != 0;
}

uint32_t Options::Number(const std::string& form, const std::string& help, uint32_t otherwise)
{
    const Given* const option = Find(form, help);
    return option ? ReadNumber(form, option->Value.value_or("")) : otherwise;
}

std::string Options::Text(const std::string& form, const std::string& help, std::string otherwise)
{
    const Given* const option = Find(form, help);
    if (option && !option->Value)
        Refuse(form + ": the value is missing");
    return option && option->Value ? *option->Value : otherwise;
}

std::string Options::Problems() const
{
    std::string problems = problems_;
    for (const auto& [name, option] : given_)
        if (!option.IsKnown)
            problems += name + ": there is no such option\n";
    return problems;
}

const Options::Given* Options::Find(const std::string& form, const std::string& help)
{
    usage_ += StringPrintF("    %-18s %s\n", form.c_str(), help.c_str());
    const auto option = given_.find(form.substr(0, form.find(' ')));
    if (option == given_.end())
        return nullptr;
    option->second.IsKnown = true;
    return &option->second;
}

uint32_t Options::ReadNumber(const std::string& form, const std::string& text)
{
    constexpr std::string_view hexadecimal = "0x";
    const bool is_hexadecimal = text.starts_with(hexadecimal);
    const char* const start = text.data() + (is_hexadecimal ? hexadecimal.size() : 0);
    const char* const end = text.data() + text.size();
    uint32_t number = 0;
    const auto [stop, error] = std::from_chars(start, end, number, is_hexadecimal ? 16 : 10);
    if (error != std::errc() || stop != end)
        Refuse(form + ": \"" + text + "\" is no number");
    return number;
}

} // namespace practice
