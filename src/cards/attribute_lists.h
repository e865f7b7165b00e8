#pragma once

#include "cards/attributes.h"

#include <forward_list>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

// Attribute lists: the one record of the game's data. A card, an object of a duel, an action that
// it offers: each is a list of attributes, looked up by their ids.
//
// An AttrList owns its attributes, and they own their sub-lists. Lists are moved or cloned, never
// copied by accident. Adding or removing an attribute leaves the others where they are. What is
// missing reads as an empty list, an empty text or the default. Main thread only.

struct AttributeElement;
struct GameThing;
using AttrList = std::forward_list<AttributeElement>;

// Stands for a list that isn't there.
extern const AttrList NoAttributes;

// Texts never change once they are in a list, so its clones share them.
using SharedText = std::shared_ptr<const std::string>;

struct AttributeElement {
    // What an attribute without a number has as its number. No other does, so a text in a pattern
    // asks whether the list has that text at all.
    static constexpr int NoValue = int(0xABADCAFE);

    explicit AttributeElement(uint32_t id) : AttrType(id) {}
    AttributeElement(AttributeElement&&) = default;

    uint32_t AttrType; // the id
    int Value = NoValue;
    SharedText StrValue; // null for none
    AttrList ListValue;
    std::shared_ptr<GameThing> ThingRef; // see cards/game_things.h; null for none
};

// Reading. Ids compare whole, and the first attribute with the id counts.

const AttributeElement* FindAttr(uint32_t id, const AttrList& list); // null when there is none
AttributeElement* FindAttr(uint32_t id, AttrList& list);

int GetAttrValue(uint32_t id, int default_value, const AttrList& list);
std::string_view GetAttrValueString(uint32_t id, const AttrList& list);
const AttrList& GetAttrValueList(uint32_t id, const AttrList& list);

// The text of the localized record if it has one, even an empty one, and else that of the base
// record.
std::string_view GetAttrValueString(uint32_t id, const AttrList& localized, const AttrList& base);

// Changing. A new attribute becomes the first of its list.

void SetAttrValue(uint32_t id, int value, AttrList& list);
void SetAttrValue(uint32_t id, std::string_view text, AttrList& list);
void SetAttrValue(uint32_t id, AttrList&& sub_list, AttrList& list);

// False when there was none.
bool DeleteAttr(uint32_t id, AttrList& list);

// A deep copy, in reverse order.
AttrList CloneAttributeList(const AttrList& list);

// A new list of numbers, the last one first: MKALIST({{ATTR_ZONE, ZONE_STACK}}).
AttrList MKALIST(std::initializer_list<std::pair<uint32_t, int>> values);

// Patterns and updates are lists whose ids may carry an operator: ATTR_POWER | MatchAbove.

constexpr uint32_t ATTR_OP_MASK = 0x01C00000;

// How the number in a list must compare with the one in a pattern.
enum MatchOperator : uint32_t {
    MatchEqual = 0,
    MatchUnequal = 0x00400000,
    MatchAbove = 0x00800000,
    MatchBelow = 0x00C00000,
    MatchAnyBit = 0x01000000,
    MatchNoBit = 0x01400000,
    MatchInFamily = 0x01800000, // the id, or one that follows it without a gap, has the number
    MatchAnything = 0x01C00000,
};

// What an update does to the number in a list. Texts can be copied and added only.
enum UpdateOperator : uint32_t {
    UpdateCopy = 0, // the whole attribute
    UpdateAdd = 0x00400000,
    UpdateOr = 0x00800000,
    UpdateAnd = 0x00C00000,
    UpdateAppend = 0x01000000, // under the first free id of the family
    UpdateMax = 0x01400000,
    UpdateMin = 0x01800000,
    UpdateNothing = 0x01C00000,
};

// Whether the list fulfils every attribute of the pattern; a missing number counts as 0. A pattern
// may hold another one under ATTR_OR_GROUP: then it is enough to fulfil that.
constexpr uint32_t ATTR_OR_GROUP = 0x10000001;
bool AttributeMatch(const AttrList& pattern, const AttrList& list);

void AddAttributes(AttrList& list, const AttrList& update);

// Takes over one attribute, if the source has it.
void CopyAttr(uint32_t id, AttrList& target, const AttrList& source);

// Names by which a program knows attributes: the last one given to the id, or null.
void AddAttributeName(uint32_t id, std::string_view name);
const std::string* AttributeName(uint32_t id);
