#include "cards/card_terms.h"

#include "base/files.h"
#include "base/text_edit.h"

#include <algorithm>
#include <cstdlib>

std::vector<CardSetInfo> CSetInfo;
std::vector<SetNameStruct> SetNameArray;
std::vector<CardSetName> CardSetNameList;
std::vector<CreatureTypeStruct> CreatureTypesArray;
std::vector<CardDefStruct> AbilityDefArray;

namespace {

constexpr size_t longest_set_code = 9, longest_set_name = 63;
constexpr int most_creature_types = 9;

std::vector<std::string> Split(const std::string& line, char separator)
{
    std::vector<std::string> parts;
    size_t start = 0, end;
    while ((end = line.find(separator, start)) != line.npos) {
        parts.push_back(line.substr(start, end - start));
        start = end + 1;
    }
    parts.push_back(line.substr(start));
    return parts;
}

void LoadSetList()
{
    for (const std::string& line : SplitLines(ReadFile("setlist.txt").value_or(Bytes()))) {
        std::string_view rest = line;
        std::string code, number;
        if (StrTok(rest, " \t", code) && StrTok(rest, " \t", number))
            CardSetNameList.push_back(
                {std::atoi(number.c_str()), ConvertSetInitialsToFullName(code), code});
    }
}

} // namespace

void LoadCardSetInfo()
{
    for (const std::string& line : SplitLines(ReadRequiredFile("cardsets.txt"))) {
        const std::vector<std::string> parts = Split(line, '.');
        if (parts.size() > 1)
            CSetInfo.push_back({line, std::atoi(parts.back().c_str())});
        if (parts.size() == 3) // the name, the code and the number
            SetNameArray.push_back(
                {parts[1].substr(0, longest_set_code), parts[0].substr(0, longest_set_name)});
    }
    LoadSetList();
}

void LoadCTypes()
{
    CreatureTypesArray = OrFail(ReadEitherCopy(ReadCTypes, "ctypes.dat"));
}

void LoadAbilityDefs()
{
    for (const std::string& line : SplitLines(ReadFile("defstrings.txt").value_or(Bytes()))) {
        const std::vector<std::string> parts = Split(line, '$');
        if (!line.starts_with(';') && parts.size() > 2 && !parts[0].empty())
            AbilityDefArray.push_back({parts[0], parts[1]});
    }
}

std::string ConvertSetInitialsToFullName(std::string_view code)
{
    const auto set = std::ranges::find(SetNameArray, code, &SetNameStruct::Code);
    return set == SetNameArray.end() ? std::string(code) : set->Name;
}

bool HasWhiteBorder(std::string_view set_code)
{
    const std::string code = LowerCase(set_code);
    return std::ranges::any_of(CardSetNameList, [&](const CardSetName& set) {
        return set.Number == 0 && LowerCase(set.Code) == code;
    });
}

std::string GetCreatureTypeString(const AttrList& card)
{
    std::string names;
    for (int i = 0; i < most_creature_types; ++i) {
        const int id = GetAttrValue(ATTR_CREATURE_TYPE + i, -1, card);
        if (id == -1)
            break;
        const auto type = std::ranges::find(CreatureTypesArray, id, &CreatureTypeStruct::ID);
        if (type != CreatureTypesArray.end())
            names += type->Name + " ";
    }
    return names;
}

Result<std::vector<CreatureTypeStruct>> ReadCTypes(ByteView file)
{
    constexpr uint8_t mask = 0x5C;
    ByteReader reader(file);
    std::vector<CreatureTypeStruct> types;
    for (uint32_t left = reader.U32(); left > 0 && reader.Ok(); --left) {
        const int id = reader.I32();
        std::string name;
        for (const uint8_t byte : reader.Raw(reader.U32()))
            name += char(byte ^ mask);
        reader.U8(); // the end of the name
        types.push_back({id, name});
    }
    const bool is_blank = types.empty() && reader.Left() > 0;
    if (!reader.Ok() || is_blank)
        return Error{"damaged ctypes.dat"};
    return types;
}
