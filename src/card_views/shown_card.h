#pragma once

#include "cards/attribute_lists.h"

// The three lists from which a card's texts are made. It only refers to them.
struct ShownCard {
    const AttrList& Card;                     // as it is now
    const AttrList& Localized = NoAttributes; // its translation
    const AttrList& Base = NoAttributes;      // as it is printed; empty where nothing can change it

    int Number(uint32_t id) const { return GetAttrValue(id, 0, Card); }

    // Translated where there is a translation
    std::string_view Text(uint32_t id) const { return GetAttrValueString(id, Localized, Card); }
    bool Has(uint32_t id) const { return FindAttr(id, Localized) || FindAttr(id, Card); }
};
