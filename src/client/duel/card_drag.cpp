#include "client/duel/card_drag.h"

#include "cards/attribute_families.h"
#include "client/duel/card_actions.h"
#include "client/duel/card_preview.h"
#include "client/duel/duel_card.h"
#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/duel/question.h"
#include "client/duel/status_panel.h"
#include "client/duel/table_marks.h"
#include "client/duel/table_overlay.h"
#include "client/duel/table_zones.h"
#include "client/duel/targeting.h"
#include "client/duel/zone_frames.h"
#include "client/tutorial/tutorial.h"
#include "gui/event_routing.h"

#include <algorithm>

namespace {

constexpr int threshold = 10; // pixels that a click may slip
constexpr int dragged_width = 53, dragged_height = 75;

// The first of the card's actions with this flag; 0 for none.
uint32_t IsAltActionSet(uint32_t flag, const AttrList& card)
{
    for (const AttributeElement& action : AttrFamily(ATTR_ACTION, card))
        if (GetAttrValue(flag, 0, action.ListValue))
            return action.AttrType;
    return 0;
}

// The shown actions that name the target, for this group or for any.
std::vector<uint32_t> ActionsAimingAt(int target, const AttrList& card, std::optional<int> group)
{
    std::vector<uint32_t> actions = ShownActions(card);
    std::erase_if(actions, [&](uint32_t action) {
        return !IsCandidate(target, GetAttrValueList(action, card), group);
    });
    return actions;
}

// The object itself or the nearest one that it is in, of this class.
template <class Window>
Window* Around(GUIObject* object)
{
    while (object && !dynamic_cast<Window*>(object))
        object = object->Parent;
    return static_cast<Window*>(object);
}

} // namespace

class CardDrag::DraggedCard : public CardWindow {
public:
    DraggedCard(CardDrag& drag, const CardWindow& card) : drag_(drag)
    {
        SetCardAttributes(card.CardAttributes, card.LocalizedAttributes);
        BaseAttributes = card.BaseAttributes;
        ThingID = card.ThingID;
        CardFlags = (card.CardFlags & CWF_SPLIT_HALF) | CWF_NUMERIC_PT | CWF_NO_HELP;
        Flags |= FlagMouseTransparent;
        ShadowDepth = ValdrinCardWindow::Shadow;
        Width = LiesSideways() ? dragged_height : dragged_width;
        Height = LiesSideways() ? dragged_width : dragged_height;
        LayoutChildren();
    }

    bool HitTest(int, int) const override { return false; }

    void DoMouseMovement(int x, int y, unsigned) override
    {
        drag_.Move(AbsoluteX() + x, AbsoluteY() + y);
    }

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override
    {
        if (type == ButtonEventType::LeftRelease)
            drag_.Drop(AbsoluteX() + x, AbsoluteY() + y, modifiers);
    }

    // A player who turns to another program has not chosen a place.
    void LetGo(int, int) override { drag_.PutBack(); }

private:
    CardDrag& drag_;
};

void CardDrag::Press(int x, int y)
{
    press_x_ = x;
    press_y_ = y;
}

void CardDrag::Pull(ValdrinCardWindow& card, int x, int y)
{
    if (std::abs(x - press_x_) <= threshold && std::abs(y - press_y_) <= threshold)
        return;
    if (!ScriptLetsPass(seats_.Script, TableInput::CardLift, card))
        return;
    const CardWindow& actor = card.FirstAction() != -1 ? card : card.Whole();
    const AttrList& attributes = actor.CardAttributes;
    if (IsOwnHand(card.ZoneWindow.Content) || IsAltActionSet(ATTR_DRAG_TO_PLAY, attributes) ||
        IsAltActionSet(ATTR_DRAG_TO_GRAVEYARD, attributes) ||
        !GetValidTargets(attributes).empty()) {
        Lift(card, actor);
        Move(x, y);
    }
}

void CardDrag::Lift(ValdrinCardWindow& card, const CardWindow& actor)
{
    PutBack();
    home_ = card.Whole().Placed();
    pressed_part_ = card.ThingID;
    shown_actions_ = card.NActions();
    const std::vector<int> targets = GetValidTargets(actor.CardAttributes);
    drag_targets_ = {targets.begin(), targets.end()};

    dragged_ = new DraggedCard(*this, actor);
    duel_.AddChildToHead(dragged_);
    MouseOwner = dragged_.Get();
    overlay_.FollowDrag(dragged_);
    marks_.SetLifted(home_);
    if (!drag_targets_.empty())
        marks_.SetOffer(TableMarks::Offer{.Legal = drag_targets_, .ForDrag = true});
    dragged_->BringToFront();
}

void CardDrag::Move(int x, int y)
{
    // It is held where it was pressed, as far as the small card reaches.
    dragged_->RedrawRegion();
    dragged_->X = x - duel_.AbsoluteX() - std::min(press_x_ - home_.Place.X, dragged_width);
    dragged_->Y = y - duel_.AbsoluteY() - std::min(press_y_ - home_.Place.Y, dragged_height);
    dragged_->RedrawRegion();

    const HotSpot spot = OverHotSpot(x, y);
    dragged_->CardFlags &= ~CWF_DIMMED;
    if (spot.Kind == HotSpot::Nothing)
        dragged_->CardFlags |= CWF_DIMMED;

    const ValdrinCardWindow* const target = spot.Kind == HotSpot::TargetCard ? spot.Card : nullptr;
    if (marks_.SetDropTarget(target ? std::optional(spot.Card->Whole().ThingID) : std::nullopt) &&
        target)
        preview_.Show(*target);
}

void CardDrag::End()
{
    if (dragged_ && was_played_)
        overlay_.NoteDrop(AsDropped(nullptr));
    PutBack();
}

void CardDrag::PutBack()
{
    if (!dragged_)
        return;
    if (MouseOwner == dragged_.Get())
        ClearMarks();
    dragged_->RedrawRegion();
    Destroy(dragged_);
    was_played_ = false;
    marks_.SetLifted({});
}

void CardDrag::ClearMarks()
{
    marks_.SetDropTarget({});
    marks_.SetOffer({});
}

// What lies under the pointer

bool CardDrag::IsOwnHand(const Zone& zone) const
{
    return zone.Kind == ZoneKind::Hand && zone.Seat == seats_.LocalSeat;
}

CardDrag::HotSpot CardDrag::OverHotSpot(int x, int y) const
{
    GUIObject* const object = GUIObjectUnderCursor(x, y, GUIObjList[0], nullptr);
    if (Around<ValdrinPlayWindow>(object) != &duel_)
        return {}; // another game has things with the same ids
    if (auto* const card = Around<ValdrinCardWindow>(object))
        return OverCard(*card);

    const AttrList& attributes = dragged_->CardAttributes;
    if (auto* const panel = Around<PlayerStatusWindow>(object)) {
        const int item = panel->GUIObjectType(x, y);
        if (item == GraveyardItem)
            return OverGraveyard(panel->Seat);
        if (item == FaceItem)
            return ActionsAimingAt(panel->Seat, attributes, 0).empty()
                       ? HotSpot{}
                       : HotSpot{HotSpot::Player, panel->Seat};
    }
    if (auto* const frame = Around<FramedPlayWindow>(object);
        frame && frame->GUIObjectType(x, y) == GraveyardItem)
        return OverGraveyard(frame->PlayArea->Content.Seat);
    if (IsOwnHand(*home_.In) && object == &zones_.Window(ZoneKind::Hand, seats_.LocalSeat))
        return {HotSpot::OwnHand};

    const Area area = PlaceOnScreen(*zones_.InPlayAreas()[seats_.LocalSeat]);
    const bool in_area = x >= area.X && x < area.Right() && y >= area.Y && y < area.Bottom();
    if (in_area && IsAltActionSet(ATTR_DRAG_TO_PLAY, attributes))
        return {HotSpot::PlayArea};
    return {};
}

CardDrag::HotSpot CardDrag::OverCard(ValdrinCardWindow& card) const
{
    const Zone& zone = card.ZoneWindow.Content;
    if (IsOwnHand(zone) && &zone == home_.In)
        return {HotSpot::HandCard, card.Whole().ThingID};
    for (ValdrinCardWindow* part : {&card, &card.Whole()})
        if (drag_targets_.contains(part->ThingID))
            return {HotSpot::TargetCard, part->ThingID, part};
    return zone.IsGraveyard() ? OverGraveyard(zone.Seat) : HotSpot{};
}

CardDrag::HotSpot CardDrag::OverGraveyard(int seat) const
{
    const AttrList& attributes = dragged_->CardAttributes;
    if (IsAltActionSet(ATTR_DRAG_TO_GRAVEYARD, attributes) &&
        GetAttrValue(ATTR_CONTROLLER, -1, attributes) == seat)
        return {HotSpot::Graveyard};
    return {};
}

// What a drop does

void CardDrag::Drop(int x, int y, unsigned modifiers)
{
    const HotSpot spot = OverHotSpot(x, y);
    MouseOwner = nullptr;
    ClearMarks();
    const bool in_hand = spot.Kind == HotSpot::HandCard || spot.Kind == HotSpot::OwnHand;
    if (seats_.Script && !in_hand && spot.Kind != HotSpot::Nothing)
        return TellScript(spot);
    switch (spot.Kind) {
    case HotSpot::Nothing:
        return PutBack();
    case HotSpot::Graveyard:
        return Play(ATTR_DRAG_TO_GRAVEYARD, modifiers);
    case HotSpot::PlayArea:
        return shown_actions_ == 1 ? Play(ATTR_DRAG_TO_PLAY, modifiers)
                                   : OfferMenu(x, y, modifiers, {});
    case HotSpot::TargetCard:
    case HotSpot::Player:
        return Aim(spot, x, y, modifiers);
    case HotSpot::HandCard:
        return Rearrange(spot.Thing);
    case HotSpot::OwnHand:
        return Rearrange(NeighbourInHand(x));
    }
}

// In a tutorial a drop takes no action: the recorded game moves the card.
void CardDrag::TellScript(const HotSpot& spot)
{
    PutBack();
    TableInput drop = {
        .What = TableInput::DropToPlay, .On = home_.ThingID, .OnHalf = pressed_part_};
    if (spot.Kind == HotSpot::TargetCard) {
        drop.What = TableInput::DropOnCard;
        drop.Value = spot.Card->Whole().ThingID;
        drop.ValueHalf = spot.Thing;
    } else if (spot.Kind == HotSpot::Player) {
        drop.What =
            spot.Thing == seats_.LocalSeat ? TableInput::DropOnSelf : TableInput::DropOnOpponent;
    }
    seats_.Script->Script.Judge(drop);
}

void CardDrag::Play(uint32_t flag, unsigned modifiers)
{
    const AttrList& card = dragged_->CardAttributes;
    was_played_ =
        actions_.PerformCardAction(dragged_->ThingID, IsAltActionSet(flag, card), card, modifiers);
    if (!was_played_)
        PutBack();
}

void CardDrag::Aim(const HotSpot& spot, int x, int y, unsigned modifiers)
{
    const AttrList& card = dragged_->CardAttributes;
    const bool at_player = spot.Kind == HotSpot::Player;
    const std::vector<uint32_t> actions =
        ActionsAimingAt(spot.Thing, card, at_player ? std::optional(0) : std::nullopt);
    if (shown_actions_ > 1 && (at_player || actions.size() != 1))
        return OfferMenu(x, y, modifiers, spot.Thing);
    if (actions.size() == 1)
        actions_.PerformCardAction(dragged_->ThingID, actions[0], card, modifiers, spot.Thing);
    PutBack();
}

void CardDrag::OfferMenu(int x, int y, unsigned modifiers, std::optional<int> target)
{
    for (ValdrinCardWindow* whole : zones_.AllCards()) {
        if (whole->ThingID != home_.ThingID || &whole->ZoneWindow.Content != home_.In)
            continue;
        ValdrinCardWindow* card = whole;
        for (CardWindow* half : {whole->FirstHalf.Get(), whole->SecondHalf.Get()})
            if (half && half->ThingID == dragged_->ThingID)
                card = static_cast<ValdrinCardWindow*>(half);
        if (actions_.OpenMenu(
                *card, x - card->AbsoluteX(), y - card->AbsoluteY(), modifiers, target))
            return;
    }
    PutBack();
}

void CardDrag::MenuAnswered(bool played)
{
    was_played_ |= played && dragged_;
    if (!was_played_)
        PutBack();
}

// Without a neighbour it goes to the end.
void CardDrag::Rearrange(std::optional<int> neighbour)
{
    overlay_.NoteDrop(AsDropped(home_.In));
    PutBack();
    if (neighbour != home_.ThingID)
        zones_.RearrangeHand(home_.ThingID, neighbour);
    duel_.LayoutChildren();
}

// For a drop between the cards: the one to its left, or the first.
std::optional<int> CardDrag::NeighbourInHand(int x) const
{
    std::vector<ValdrinCardWindow*> cards;
    for (ValdrinCardWindow* card : zones_.Window(ZoneKind::Hand, seats_.LocalSeat).CardWindows())
        cards.push_back(card);
    std::ranges::stable_sort(cards, {}, &GUIObject::X);
    const auto right = std::ranges::upper_bound(cards, x, {}, &GUIObject::AbsoluteX);
    if (right == cards.end())
        return {};
    return (right == cards.begin() ? *right : *(right - 1))->ThingID;
}

PlacedCard CardDrag::AsDropped(const Zone* in) const
{
    PlacedCard card = home_;
    card.Place = PlaceOnScreen(*dragged_);
    card.In = in;
    return card;
}
