#include "base/localised_text.h"
#include "card_views/card_filter.h"
#include "cards/card_terms.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/drop_down_box.h"
#include "gui/event_routing.h"
#include "gui/focus.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

namespace {

constexpr int message_changed = 1; // from a control

constexpr int margin = 6, gap = 8, label_height = 15, control_height = 20, row_gap = 4;
constexpr int least_search_width = 130, most_search_width = 280;
constexpr int least_list_width = 112, most_list_width = 170;
constexpr int longest_search = 64;
constexpr Colour field_colour = {207, 193, 157};

constexpr struct {
    int Colour;
    const char *Name, *Picture;
} colours[] = {
    {COLOR_WHITE, "White", "swwhite"}, {COLOR_BLUE, "Blue", "swblue"},
    {COLOR_BLACK, "Black", "swblack"}, {COLOR_RED, "Red", "swred"},
    {COLOR_GREEN, "Green", "swgreen"}, {CardFilter::Colourless, "Colorless", "swnone"},
};

// In the order of CardFilter::CardType
constexpr const char* type_names[] = {"All",     "Creature", "Artifact", "Enchantment",
                                      "Instant", "Sorcery",  "Land",     "Packs"};

// Tells of each change of its text.
class SearchField : public GUIStringGadget {
public:
    SearchField() : GUIStringGadget(0, 0, 0, control_height) {}

    bool HandleKey(unsigned key, unsigned modifiers) override
    {
        if (KeyOwner != this)
            return false;
        if (key == GUIKeyPageUp || key == GUIKeyPageDown)
            return Send(Parent->Parent, {.Code = CardFilterBar::MessagePageKey, .P1 = key});
        const std::string before = Text();
        if (key == GUIKeyEscape)
            Clear();
        else
            GUIStringGadget::HandleKey(key, modifiers);
        if (Text() != before)
            Send(Parent, {.Code = message_changed});
        return true;
    }
};

} // namespace

CardFilterBar::CardFilterBar()
    : GUIObject(0, 0, 0, 0), search_(new SearchField), types_(AddList("Type")),
      rarities_(AddList("Rarity")), sets_(AddList("Set"))
{
    search_->Font = SmallFont;
    search_->FillColour = field_colour;
    search_->SizeLimit = longest_search;
    search_->HelpString = GetString("Finds words in names, types and rules");
    AddChild(search_);

    for (const auto& [colour, name, picture] : colours) {
        TextureMap* const off = CurGfxDevice->LoadTexture(SPrintF("deckedit/%s0.tga", picture));
        TextureMap* const on = CurGfxDevice->LoadTexture(SPrintF("deckedit/%s1.tga", picture));
        auto* const button =
            new GUIToggleButton(0, 0, -1, -1, message_changed, off, on, on, nullptr);
        button->HelpString = GetString(name);
        button->UserValue = colour;
        AddChild(colour_switches_.emplace_back(button));
    }

    for (const char* const name : type_names)
        types_->AddItem(GetString(name));

    rarities_->AddItem(GetString("All"), 0);
    rarities_->AddItem(GetString("Common"), RARITY_COMMON);
    rarities_->AddItem(GetString("Uncommon"), RARITY_UNCOMMON);
    rarities_->AddItem(GetString("Rare"), RARITY_RARE);

    sets_->AddItem(GetString("All"), 0);
    for (int i = 0; i < int(CSetInfo.size()); ++i) {
        const std::string& line = CSetInfo[i].Line;
        const size_t name_end = line.find('.');
        if (line.find_first_not_of('.', name_end) < line.rfind('.')) // it has a code
            sets_->AddItem(line.substr(0, name_end), i + 1);
    }
}

GUIDropDownBox* CardFilterBar::AddList(std::string_view label)
{
    auto* const list = new GUIDropDownBox(0, 0, least_list_width);
    list->Font = SmallFont;
    list->TextField->FillColour = field_colour;
    lists_.push_back({std::string(label), list});
    AddChild(list);
    return list;
}

void CardFilterBar::AddCheckBox(std::string_view label, int* value)
{
    auto* const box = new GUIToggleButton(0, 0, message_changed, value);
    check_boxes_.push_back({std::string(label), box});
    AddChild(box);
}

bool CardFilterBar::TakeKey(unsigned key, unsigned modifiers)
{
    if (modifiers & GUIKey || (key < ' ' && key != '\b'))
        return false;
    LendKeyboard(search_);
    search_->SetEnd();
    return search_->HandleKey(key, modifiers);
}

// One row where all fits, else the lists have a second one.
void CardFilterBar::LayoutChildren()
{
    const int n_lists = int(lists_.size()), room = Width - 2 * margin;
    const int switches_width = int(colour_switches_.size()) * colour_switches_[0]->Width;
    const int beside_switches = room - switches_width - gap;
    const int list_room = beside_switches - least_search_width;
    const bool one_row = list_room >= n_lists * (least_list_width + gap);
    const int list_step =
        one_row ? std::min(list_room / n_lists, most_list_width + gap) : (room + gap) / n_lists;

    int x = margin, y = label_height + 2;
    const auto place = [&](GUIObject* control, int step) {
        control->X = x;
        control->Y = y;
        x += step;
    };
    search_->Width = one_row ? std::min(beside_switches - n_lists * list_step, most_search_width)
                             : beside_switches;
    place(search_, search_->Width + gap);
    for (GUIObject* button : colour_switches_)
        place(button, button->Width);
    x += gap;
    if (!one_row) {
        x = margin;
        y += control_height + label_height + 1;
    }
    for (const Labelled& list : lists_) {
        list.Control->Width = list_step - gap;
        place(list.Control, list_step);
    }

    x = Width; // check boxes begin a row of their own
    for (const auto& [label, box] : check_boxes_) {
        const int width = box->Width + row_gap + SmallFont->TextWidth(GetString(label));
        if (x + width > Width - margin) {
            x = margin;
            y += control_height + row_gap;
        }
        place(box, width + 2 * gap);
    }
    Height = y + control_height + margin;
    GUIObject::LayoutChildren();
}

void CardFilterBar::Draw(int x, int y)
{
    const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
    {
        const NarrowClip clip(left, top, right, bottom);
        TileTexture(CurGfxDevice->LoadTexture("backgrnd/menupop.tga"), left, top, right, bottom);
    }
    DrawRaisedBox(1);
    const auto print_above = [&](const GUIObject* control, std::string_view label) {
        SmallFont->Print(
            left + control->X + 1, top + control->Y - label_height + 1, "@W@Z" + GetString(label));
    };
    print_above(search_, "Search");
    print_above(colour_switches_[0], "Colors");
    for (const auto& [label, list] : lists_)
        print_above(list, label);
    for (const auto& [label, box] : check_boxes_)
        SmallFont->Print(
            left + box->X + box->Width + row_gap,
            top + box->Y + (box->Height - SmallFont->LineHeight) / 2, "@W@Z" + GetString(label));
    GUIObject::Draw(x, y);
}

void CardFilterBar::ReadControls()
{
    const int set = sets_->GetSelectedValue();
    filter_ = {
        .Search = search_->Text(),
        .Type = CardFilter::CardType(types_->GetSelectedValue()),
        .Rarity = rarities_->GetSelectedValue(),
        .SetLine = set ? CSetInfo[set - 1].Line : "",
    };
    for (const GUIButton* button : colour_switches_)
        filter_.Colours |= button->State ? int(button->UserValue) : 0;
}

bool CardFilterBar::HandleMessage(const GUIMessage& message)
{
    if (message.Code != message_changed && message.Code != MessageMenuChosen)
        return false;
    ReadControls();
    Send(Parent, {.Code = MessageFilterChanged});
    return true;
}
