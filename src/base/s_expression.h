#pragma once

#include "base/result.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// An expression such as (move [1 -2.5 0] 0x1F "a text"), as settings and tutorial scripts have
// them.
struct SExpr {
    enum { Symbol, String, Number, Vector, List } Type = List;
    std::string Text; // of a symbol or string, and a number as it was written
    float Value = 0;  // of a number
    std::array<float, 3> Numbers{};
    std::vector<SExpr> Children;
};

// Takes one expression from the start of `rest`. The end of the text closes what is open.
Result<SExpr> ParseSExpr(std::string_view& rest);

// Takes the next expression in parentheses out of a script. Between them anything may stand, and a
// ";" makes the rest of its line a comment.
Result<SExpr> ParseSExprFromFile(std::string_view& script);

// Counts the opening less the closing parentheses of a text that comes in pieces, without those in
// quoted parts.
class ParenCounter {
public:
    void Add(std::string_view text);
    int Open() const { return open_; }

private:
    int open_ = 0;
    bool quoted_ = false;
};
