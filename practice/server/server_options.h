#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace practice {

// The server's command line. An option exists because somebody asks for it while the server is put
// together, with the words for the usage: Number("--busy N", "is too busy N times").
class Options {
public:
    explicit Options(const std::vector<std::string>& words);

    // Whether it is given: alone, or with a number other than 0.
    bool Flag(const std::string& form, const std::string& help);

    // Decimal, or hexadecimal after "0x".
    uint32_t Number(const std::string& form, const std::string& help, uint32_t otherwise = 0);

    std::string Text(const std::string& form, const std::string& help, std::string otherwise = {});

    // For a value that only its subject can judge.
    void Refuse(const std::string& reason) { problems_ += reason + "\n"; }

    // When all have asked: a line for each word that is wrong, and one for each option.
    std::string Problems() const;
    const std::string& Usage() const { return usage_; }

private:
    struct Given {
        std::optional<std::string> Value;
        bool IsKnown = false;
    };

    const Given* Find(const std::string& form, const std::string& help);
    uint32_t ReadNumber(const std::string& form, const std::string& text);

    std::map<std::string, Given> given_;
    std::string usage_, problems_;
};

} // namespace practice
