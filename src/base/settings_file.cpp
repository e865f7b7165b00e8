#include "base/settings_file.h"

#include "base/archive.h"
#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "base/text_format.h"

#include <algorithm>
#include <cstdlib>
#include <map>

namespace {

constexpr int deepest_include = 16;
constexpr std::string_view separators = " ()[]=";

using Defines = std::map<std::string, std::string, std::less<>>;

bool StartsWith(std::string_view text, std::string_view start)
{
    return LowerCase(text.substr(0, start.size())) == LowerCase(start);
}

std::string_view SkipBlanks(std::string_view text)
{
    return text.substr(std::min(text.find_first_not_of(' '), text.size()));
}

// The content of a settings file: those of two kinds may stand in an archive of their own.
std::optional<Bytes> ReadSettings(const std::string& name)
{
    static const ArchiveList settings = LoadArchiveList("cfgs.pig");
    static const ArchiveList upgrades = LoadArchiveList("upgs.pig");
    const std::string extension =
        LowerCase(std::string_view(name).substr(std::min(name.find('.'), name.size())));
    std::optional<Bytes> content;
    if (extension == ".cfg")
        content = FindFileInArchive(name, settings);
    else if (extension == ".upg")
        content = FindFileInArchive(name, upgrades);
    return content ? content : ReadFile(name);
}

// Replaces names by their values. The last word of a line stays as it is, unless it is the only
// one, and so does a line that begins with a separator.
void SubstituteDefines(std::string& line, const Defines& defines)
{
    size_t start = 0;
    size_t end = line.find_first_of(separators);
    if (end == 0)
        return;
    do {
        const size_t size = std::min(end, line.size()) - start;
        const auto define = defines.find(std::string_view(line).substr(start, size));
        if (define != defines.end()) {
            line.replace(start, size, define->second);
            end = line.find_first_of(separators, start + define->second.size());
        }
        start = end + 1;
    } while (end != line.npos && (end = line.find_first_of(separators, start)) != line.npos);
}

Result<int> ReadInteger(const ConfigRecord& record, std::string_view value)
{
    const std::string text(value);
    if (text.starts_with('$'))
        return int(std::strtoul(text.c_str() + 1, nullptr, 16));
    if (text.find_first_of("-+0123456789") != 0)
        return Error{
            StringPrintF("strange integer assigned to %s", std::string(record.Keyword).c_str())};
    return int(std::strtol(text.c_str(), nullptr, 10));
}

int FindChoice(const ConfigRecord& record, std::string_view value)
{
    std::string_view choices = record.Choices;
    for (int index = 0; !choices.empty(); ++index) {
        const std::string_view choice = choices.substr(0, choices.find('|'));
        if (StartsWith(SkipBlanks(value), SkipBlanks(choice)))
            return index;
        choices.remove_prefix(std::min(choice.size() + 1, choices.size()));
    }
    return record.Value;
}

// The characters between quotes, or bytes as pairs of hexadecimal digits.
std::string ReadByteString(std::string_view value)
{
    std::string bytes;
    if (value.starts_with('"')) {
        bool quoted = false;
        for (size_t at = 0; at < value.size(); ++at) {
            if (value[at] == '"')
                quoted = !quoted;
            else if (quoted)
                bytes += value[at];
            if (quoted && value.substr(at, 2) == "\\\"")
                bytes += value[++at];
        }
        ApplyBackSlashSequences(bytes);
        return bytes;
    }
    for (value = SkipBlanks(value); value.size() >= 2; value = SkipBlanks(value.substr(2))) {
        const std::string pair(value.substr(0, 2));
        char* end;
        const long byte = std::strtol(pair.c_str(), &end, 16);
        if (end != pair.c_str() + 2)
            break;
        bytes += char(byte);
    }
    return bytes;
}

Result<Done> Apply(std::string line, std::span<ConfigRecord> records)
{
    // A line may also come as a switch: /X or -X.
    for (const char mark : {'/', '-'})
        if (line.starts_with(mark))
            line.erase(0, 1);
    TrimString(line, ';');
    const auto record = std::ranges::find_if(
        records, [&](const ConfigRecord& known) { return StartsWith(line, known.Keyword); });
    if (line.empty() || record == records.end())
        return Done();

    std::string_view value = std::string_view(line).substr(record->Keyword.size());
    switch (record->Type) {
    case ConfigRecord::Integer: {
        auto number = ReadInteger(*record, value);
        if (!number)
            return Error{number.Reason()};
        record->Value = *number;
        break;
    }
    case ConfigRecord::Choice:
        record->Value = FindChoice(*record, value);
        break;
    case ConfigRecord::ByteString:
        if (std::string bytes = ReadByteString(value); !bytes.empty())
            record->Data = std::move(bytes);
        break;
    case ConfigRecord::Flag:
        record->Value = !value.starts_with('0');
        break;
    case ConfigRecord::Float:
        record->FloatValue = std::strtof(std::string(value).c_str(), nullptr);
        break;
    case ConfigRecord::Expression: {
        auto tree = ParseSExpr(value);
        if (!tree)
            return Error{tree.Reason()};
        record->Tree = std::move(*tree);
        break;
    }
    }
    return Done();
}

// Reads one file and those that it includes.
class ConfigReader {
public:
    explicit ConfigReader(std::span<ConfigRecord> records) : records_(records) {}

    Result<Done> Read(const std::string& name, ByteView content, int depth = 0)
    {
        const std::vector<std::string> lines = SplitLines(content);
        for (auto next = lines.begin(); next != lines.end();) {
            std::string line;
            ParenCounter parens;
            bool goes_on;
            do {
                if (next == lines.end()) {
                    if (parens.Open() != 0)
                        return Error{"no closing parens found in " + name};
                    break;
                }
                std::string piece = *next++;
                TrimString(piece, ';');
                goes_on = piece.ends_with('\\');
                if (goes_on)
                    piece.pop_back();
                parens.Add(piece);
                line += (line.empty() ? "" : " ") + piece;
            } while (goes_on || parens.Open() != 0);
            if (auto done = Handle(name, line, depth); !done)
                return done;
        }
        return Done();
    }

private:
    Result<Done> Handle(const std::string& name, std::string& line, int depth)
    {
        if (line.empty())
            return Done();
        if (line.starts_with('#'))
            return Direct(name, line, depth);
        if (line.starts_with('$')) {
            // Such lines once held machine code that decided about the rest of the file.
            if (StartsWith(line, "$TEST="))
                Log("%s: a $TEST is not run", name.c_str());
            return Done();
        }
        if (line.starts_with('@'))
            line.erase(0, 1);
        SubstituteDefines(line, defines_);
        return Apply(line, records_);
    }

    Result<Done> Direct(const std::string& name, std::string_view line, int depth)
    {
        std::string directive, word;
        StrTok(line, " ,", directive);
        directive = LowerCase(directive);
        if (directive == "#include") {
            StrTok(line, " ,", word);
            SubstituteDefines(word, defines_);
            const auto content = depth < deepest_include ? ReadSettings(word) : std::nullopt;
            if (!content)
                return Error{StringPrintF(
                    "can't open include files %s (used in %s)", word.c_str(), name.c_str())};
            return Read(word, *content, depth + 1);
        }
        if (directive == "#define") {
            if (!StrTok(line, " \t", word))
                return Error{"bare #define in config file"};
            std::string value(SkipBlanks(line.substr(0, line.find(';'))));
            SubstituteDefines(value, defines_);
            defines_[word] = value.empty() ? "1" : value;
        }
        return Done();
    }

    std::span<ConfigRecord> records_;
    Defines defines_;
};

void SetDefaults(std::span<ConfigRecord> records)
{
    for (ConfigRecord& record : records) {
        record.Value = record.DefaultValue;
        record.FloatValue = record.DefaultFloat;
    }
}

} // namespace

void ParseConfigFile(const std::string& name, std::span<ConfigRecord> records)
{
    SetDefaults(records);
    if (const auto content = ReadSettings(name))
        OrFail(ParseConfig(name, *content, records));
}

Result<Done> ParseConfig(const std::string& name, ByteView content, std::span<ConfigRecord> records)
{
    return ConfigReader(records).Read(name, content);
}

void ParseConfigString(std::string_view line, std::span<ConfigRecord> records)
{
    OrFail(Apply(std::string(line), records));
}

void FreeConfigData(std::span<ConfigRecord> records)
{
    SetDefaults(records);
    for (ConfigRecord& record : records) {
        record.Data.clear();
        record.Tree = {};
    }
}
