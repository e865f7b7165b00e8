#include "client/duel/card_menu.h"

#include "base/text_format.h"
#include "cards/attribute_families.h"
#include "client/duel/duel_card.h"
#include "client/duel/targeting.h"
#include "client/duel/zone_window.h"
#include "gui/event_routing.h"
#include "gui/pop_up_menu.h"

namespace {

bool ShowsHidden(unsigned modifiers)
{
    return HidesMarkedActions() == bool(modifiers & MouseShift);
}

MenuCard MenuCardOf(const CardWindow& card)
{
    return {card.ThingID, card.CardAttributes, card.LocalizedAttributes};
}

// In a pile one half may be covered, so there a split card offers the actions of both.
std::vector<MenuCard> HalvesInPile(const ValdrinCardWindow& whole)
{
    if (!(whole.ZoneWindow.Content.Flags & ZoneStacked) || !whole.FirstHalf || !whole.SecondHalf)
        return {};
    return {MenuCardOf(*whole.FirstHalf), MenuCardOf(*whole.SecondHalf)};
}

} // namespace

std::vector<CardMenuEntry> CardMenuEntries(
    const MenuCard& card, std::span<const MenuCard> halves, std::optional<int> target,
    bool show_hidden)
{
    std::vector<CardMenuEntry> entries;
    const auto add = [&](const MenuCard& actor, const std::string& heading) {
        for (const AttributeElement& action : AttrFamily(ATTR_ACTION, actor.Attributes)) {
            const bool is_hidden = GetAttrValue(ATTR_ACTION_HIDDEN, 0, action.ListValue);
            if ((is_hidden && !show_hidden) ||
                (target && !IsCandidate(*target, action.ListValue, {})))
                continue;
            const std::string_view text = GetAttrValueString(ATTR_ACTION_TEXT, action.ListValue);
            entries.push_back(
                {SPrintF("@%c%s%s", is_hidden ? 'W' : 'G', heading, text), actor.ThingID,
                 action.AttrType});
        }
    };
    add(card, "");
    for (const MenuCard& half : halves) {
        const AttrList& localized = half.Localized ? *half.Localized : NoAttributes;
        add(half,
            SPrintF("@i%s@i - ", GetAttrValueString(ATTR_CARD_NAME, localized, half.Attributes)));
    }
    return entries;
}

std::vector<CardMenuEntry> ActionsOfClick(ValdrinCardWindow& card, unsigned modifiers)
{
    const ValdrinCardWindow& whole = card.Whole();
    std::vector<MenuCard> halves = HalvesInPile(whole);
    if (halves.empty() && &card != &whole)
        halves.push_back(MenuCardOf(card));
    return CardMenuEntries(MenuCardOf(whole), halves, {}, ShowsHidden(modifiers));
}

bool CardMenu::Open(
    ValdrinCardWindow& card, int x, int y, unsigned modifiers, std::optional<int> target)
{
    Destroy(menu_);
    // A half has a menu of its own only when the whole card has nothing to offer.
    const ValdrinCardWindow& whole = card.Whole();
    const bool show_hidden = ShowsHidden(modifiers);
    entries_ = CardMenuEntries(MenuCardOf(whole), HalvesInPile(whole), target, show_hidden);
    if (entries_.empty())
        entries_ = CardMenuEntries(MenuCardOf(card), {}, target, show_hidden);
    if (entries_.empty())
        return false;

    target_ = target;
    origin_ = {
        .Zone = &whole.ZoneWindow,
        .ThingID = whole.ThingID,
        .Column = whole.GridColumn,
        .Row = whole.GridRow,
        .OnFirstHalf = &card == whole.FirstHalf.Get(),
        .OnSecondHalf = &card == whole.SecondHalf.Get(),
        .X = x,
        .Y = y,
        .Modifiers = modifiers,
    };
    menu_ = new GUIMenuObject(
        &duel_, card.AbsoluteX() + x - duel_.AbsoluteX(), card.AbsoluteY() + y - duel_.AbsoluteY());
    menu_->UserValue = UserValue;
    for (int value = 0; const CardMenuEntry& entry : entries_)
        menu_->AddItem(entry.Label, value++);
    menu_->DoMouseMovement(CurMouseX - menu_->AbsoluteX(), CurMouseY - menu_->AbsoluteY(), 0);
    return true;
}

void CardMenu::OpenAgain()
{
    if (!menu_)
        return;
    Destroy(menu_);
    const Origin origin = origin_;
    for (ValdrinCardWindow* whole : origin.Zone->CardWindows()) {
        if (!whole || whole->ThingID != origin.ThingID || whole->GridColumn != origin.Column ||
            whole->GridRow != origin.Row)
            continue;
        CardWindow* const half = origin.OnFirstHalf    ? whole->FirstHalf.Get()
                                 : origin.OnSecondHalf ? whole->SecondHalf.Get()
                                                       : nullptr;
        auto* const card = half ? static_cast<ValdrinCardWindow*>(half) : whole;
        Open(*card, origin.X, origin.Y, origin.Modifiers);
        return;
    }
}
