#pragma once

#include "base/bytes.h"
#include "base/result.h"
#include "cards/attribute_lists.h"

#include <string>
#include <vector>

// What the codes, numbers and keywords on cards stand for: sets, creature types and abilities. Read
// at the start and never changed. Main thread only.

// A line of cardsets.txt with a set or another entry of set lists, and the number at its end.
struct CardSetInfo {
    std::string Line;
    int Number;
};

// A line of setlist.txt.
struct CardSetName {
    int Number; // 0: the set's cards have a white border
    std::string Name, Code;
};

struct SetNameStruct {
    std::string Code;
    std::string Name;
};

struct CreatureTypeStruct {
    int ID;
    std::string Name;
};

struct CardDefStruct {
    std::string Name; // of an ability, as card texts have it
    std::string Text;
};

extern std::vector<CardSetInfo> CSetInfo;
extern std::vector<SetNameStruct> SetNameArray;
extern std::vector<CardSetName> CardSetNameList;
extern std::vector<CreatureTypeStruct> CreatureTypesArray;
extern std::vector<CardDefStruct> AbilityDefArray;

void LoadCardSetInfo(); // cardsets.txt, and setlist.txt, which may be missing
void LoadCTypes();      // ctypes.dat
void LoadAbilityDefs(); // defstrings.txt, which may be missing

// The name of the set with exactly this code, or else the code.
std::string ConvertSetInitialsToFullName(std::string_view code);

bool HasWhiteBorder(std::string_view set_code); // in whatever case

// The card's creature types, each followed by a blank.
std::string GetCreatureTypeString(const AttrList& card);

// The types from outside bytes, which must not end the program.
Result<std::vector<CreatureTypeStruct>> ReadCTypes(ByteView file);
