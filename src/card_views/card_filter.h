#pragma once

#include "cards/attribute_lists.h"
#include "gui/gui_object.h"

#include <string>
#include <string_view>
#include <vector>

class GUIButton;
class GUIDropDownBox;
class GUIStringGadget;

// Which cards a player wants to see, and the bar with which he says so. Main thread only.

// As it is made it passes every card. A split card has what either half has.
struct CardFilter {
    static constexpr int Colourless = 32; // beside the bits COLOR_*
    enum CardType {
        AnyType,
        Creature,
        Artifact,
        Enchantment,
        Instant,
        Sorcery,
        Land,
        DigitalObject
    };

    // Stands in the name, the type line or the rules as the player reads them, whatever the case.
    std::string Search;
    int Colours = 0; // the card has one of them; without any all pass
    CardType Type = AnyType;
    int Rarity = 0;      // RARITY_*, or 0 for all
    std::string SetLine; // of CSetInfo, with the card's set code between two dots; empty for all

    bool Passes(const AttrList& card) const;
};

// Its owner sets the width and lays it out, after which it has the height that it needs.
class CardFilterBar : public GUIObject {
public:
    // To the parent
    enum Message {
        MessageFilterChanged = 0x40002328, // or one of the check boxes
        MessagePageKey,                    // P1 Page Up or Page Down, pressed in the search field
    };

    CardFilterBar();

    const CardFilter& Filter() const { return filter_; }

    // Adds a switch of the owner's below the others. The label is English.
    void AddCheckBox(std::string_view label, int* value);

    // Gives the search field the keyboard and the key, if that is a character or takes one back.
    bool TakeKey(unsigned key, unsigned modifiers);

    void Draw(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~CardFilterBar() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    struct Labelled {
        std::string Label;
        GUIObject* Control;
    };

    GUIDropDownBox* AddList(std::string_view label);
    void ReadControls();

    CardFilter filter_;
    GUIStringGadget* const search_;
    std::vector<GUIButton*> colour_switches_;
    std::vector<Labelled> lists_, check_boxes_;
    GUIDropDownBox *const types_, *const rarities_, *const sets_;
};
