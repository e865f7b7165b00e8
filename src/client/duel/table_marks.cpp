#include "client/duel/table_marks.h"

#include "client/duel/duel_card.h"
#include "client/duel/in_play_window.h"
#include "client/duel/status_panel.h"
#include "client/duel/table_zones.h"
#include "client/duel/zone_frames.h"
#include "gui/number_gadget.h"

#include <algorithm>

namespace {

// In a smaller pile the cards cannot be told apart.
constexpr int least_pile_width = 50, least_pile_height = 150;

void SetFlags(CardWindow& card, uint32_t which, uint32_t flags)
{
    if ((card.CardFlags & which) == (flags & which))
        return;
    card.CardFlags = (card.CardFlags & ~which) | (flags & which);
    card.RedrawRegion();
}

bool HasActionBesideCasting(const AttrList& card)
{
    return std::ranges::any_of(ShownActions(card), [&](uint32_t action) {
        return !GetAttrValue(ATTR_ACTION_CAST, 0, GetAttrValueList(action, card));
    });
}

} // namespace

void TableMarks::PointAt(int thing_id)
{
    pointed_at_ = thing_id;
    PutOnCards();
}

bool TableMarks::SetDropTarget(std::optional<int> thing_id)
{
    if (std::exchange(drop_target_, thing_id) == thing_id)
        return false;
    PutOnCards();
    return true;
}

void TableMarks::SetLifted(std::optional<PlacedCard> card)
{
    lifted_ = card;
    PutOnCards();
}

void TableMarks::SetExtraMana(const ManaAmounts& mana)
{
    if (std::exchange(extra_mana_, mana) != mana)
        PutOnPanels();
}

void TableMarks::SetOffer(std::optional<Offer> offer)
{
    if (!offer && !offer_)
        return;
    offer_ = std::move(offer);
    PutOnTable();
}

void TableMarks::SetFields(std::vector<NumberField> fields, FieldChanged changed)
{
    if (fields.empty() && fields_.empty())
        return;
    fields_ = std::move(fields);
    field_changed_ = std::move(changed);
    PutOnCards();
    PutOnPanels();
}

void TableMarks::PutOnTable()
{
    for (int seat = 0; seat < seats_.NSeats; ++seat)
        GraveyardIsOffered(seat) ? OpenGraveyard(seat) : PutGraveyardBack(seat);
    PutOnCards();
    PutOnPanels();
}

// Cards and faces

void TableMarks::PutOnCards() const
{
    for (ValdrinCardWindow* card : zones_.AllCards())
        PutOn(*card);
}

void TableMarks::PutOn(ValdrinCardWindow& card) const
{
    uint32_t marks = IsDark(card) ? CWF_DIMMED : 0u;
    if (card.ThingID == pointed_at_)
        marks |= CardIsPointedAt;
    if (card.ThingID == drop_target_)
        marks |= CardIsDropTarget;
    SetFlags(card, uint32_t(CWF_DIMMED) | CardIsPointedAt | CardIsDropTarget, marks);
    for (CardWindow* half : {card.FirstHalf.Get(), card.SecondHalf.Get()})
        if (half)
            SetFlags(*half, CWF_DIMMED, marks);

    const bool is_lifted = lifted_ && card.ThingID == lifted_->ThingID &&
                           card.HostId == lifted_->HostId &&
                           &card.ZoneWindow.Content == lifted_->In;
    if (is_lifted != bool(card.Flags & FlagDisabled)) {
        card.RedrawRegion(); // what is hidden asks for no redraw
        card.Flags ^= FlagDisabled;
        card.RedrawRegion();
    }

    const NumberField* const field =
        card.CardFlags & CardIsLinkCopy ? nullptr : FieldFor(card.ThingID);
    if (GUINumberGadget* const gadget = UpdatedGadget(card.DamageGadget, field);
        gadget && !gadget->Parent) {
        card.MakeDamageAssignmentButton(gadget);
        gadget->BringToFront();
        gadget->RedrawRegion();
    }
}

bool TableMarks::IsDark(const ValdrinCardWindow& card) const
{
    if (!offer_)
        return false;
    const auto is_legal = [this](const CardWindow* part) {
        return part && offer_->Legal.contains(part->ThingID);
    };
    return offer_->Chosen.contains(card.ThingID) ||
           !(is_legal(&card) || is_legal(card.FirstHalf) || is_legal(card.SecondHalf));
}

void TableMarks::PutOnPanels() const
{
    for (const InPlayWindow* area : zones_.InPlayAreas()) {
        PlayerStatusWindow& panel = *area->StatusPanel;
        const PlayerStatusWindow::PanelMarks marks = {
            .FaceIsDark = offer_ && !offer_->Legal.contains(panel.Seat),
            .GraveyardIsLit = GraveyardIsOffered(panel.Seat),
            .ExtraMana = panel.Seat == seats_.LocalSeat ? extra_mana_ : ManaAmounts{},
        };
        if (std::exchange(panel.Marks, marks) != marks)
            panel.Redraw();
        if (GUINumberGadget* const gadget = UpdatedGadget(panel.Field, FieldFor(panel.Seat)))
            panel.SetField(gadget);
    }
}

// Number fields

const NumberField* TableMarks::FieldFor(int thing) const
{
    const auto field = std::ranges::find(fields_, thing, &NumberField::Thing);
    return field != fields_.end() ? &*field : nullptr;
}

// The gadget is kept if there is one, since its arrow may be held down. A new one has no parent.
GUINumberGadget* TableMarks::UpdatedGadget(GUINumberGadget* gadget, const NumberField* field) const
{
    if (!field) {
        if (gadget)
            gadget->RedrawRegion();
        Destroy(gadget);
        return nullptr;
    }
    if (!gadget) {
        gadget = new GUINumberGadget(0, 0, 0, 0, 0);
        gadget->Callback = [this, thing = field->Thing](GUINumberGadget*, int, int value) {
            const FieldChanged changed = field_changed_; // it sets the fields anew
            changed(thing, value);
        };
    }
    const bool locked = field->Locked || seats_.Replaying;
    const auto wanted =
        std::tie(field->Value, field->Minimum, field->Maximum, field->PlayerStop, locked);
    auto shown = std::tie(
        gadget->Value, gadget->Minimum, gadget->Maximum, gadget->WrapValue, gadget->Locked);
    if (shown != wanted) {
        shown = wanted;
        gadget->UpdateStringGadget();
        gadget->LayoutChildren();
    }
    return gadget;
}

// Graveyards

bool TableMarks::GraveyardIsOffered(int seat) const
{
    const ThingList& things = zones_.Window(ZoneKind::Graveyard, seat).Content.Things;
    return std::ranges::any_of(things, [this](const ValdrinThing& thing) {
        if (offer_ && offer_->Legal.contains(thing.ThingId))
            return true;
        return !(offer_ && offer_->ForDrag) && HasActionBesideCasting(*thing.Attributes);
    });
}

// Here and below, the task bar lays out the whole screen, and so comes back to these functions.
void TableMarks::OpenGraveyard(int seat)
{
    const GUIObject& pile = *zones_.Window(ZoneKind::GraveyardPile, seat).Frame;
    const bool pile_will_do = zones_.IsShown(ZoneKind::GraveyardPile, seat) &&
                              pile.Width >= least_pile_width && pile.Height >= least_pile_height;
    if (pile_will_do || seats_.Scripted || zones_.IsShown(ZoneKind::Graveyard, seat))
        return;
    const FramedPlayWindow& frame = *zones_.Window(ZoneKind::Graveyard, seat).Frame;
    popped_open_[seat] = frame.IsMinimized() ? PopOpen::FromTaskBar : PopOpen::FromHiding;
    zones_.OpenGraveyard(ZONE_GRAVEYARD + seat);
}

void TableMarks::PutGraveyardBack(int seat)
{
    const PopOpen from = std::exchange(popped_open_[seat], PopOpen::No);
    FramedPlayWindow& frame = *zones_.Window(ZoneKind::Graveyard, seat).Frame;
    if (from == PopOpen::FromHiding)
        frame.Disable();
    else if (from == PopOpen::FromTaskBar && zones_.IsShown(ZoneKind::Graveyard, seat))
        frame.Minimize();
}
