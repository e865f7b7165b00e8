#pragma once

#include "base/bytes.h"
#include "base/s_expression.h"

#include <span>
#include <string>
#include <string_view>

// Settings files: text files with a keyword and its value on each line. ";" begins a comment, and a
// line goes on over the next ones until its parentheses balance or when it ends in a backslash.
// #INCLUDE reads another file in between, #DEFINE gives a value a name. Main thread only.

// A keyword that the caller understands, and its value.
struct ConfigRecord {
    enum Kind { Integer, Choice, ByteString, Flag, Float, Expression };

    std::string_view Keyword; // with its "=", in any letter case
    Kind Type = Integer;
    std::string_view Choices; // with "|" between them
    int DefaultValue = 0;     // of an integer, flag or choice, which counts from 0
    float DefaultFloat = 0;

    int Value = 0;
    float FloatValue = 0;
    std::string Data{}; // of a byte string
    SExpr Tree{};       // of an expression
};

// Sets the records' numbers to their defaults and then to what the file says. A missing file says
// nothing, as do lines without a known keyword; a wrong value ends the program.
void ParseConfigFile(const std::string& name, std::span<ConfigRecord> records);

// Applies one line.
void ParseConfigString(std::string_view line, std::span<ConfigRecord> records);

// The same for outside bytes that must not end the program. `name` is for the messages.
Result<Done>
ParseConfig(const std::string& name, ByteView content, std::span<ConfigRecord> records);

// Brings back the defaults and drops texts and expressions.
void FreeConfigData(std::span<ConfigRecord> records);
