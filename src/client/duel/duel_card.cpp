#include "client/duel/duel_card.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "client/duel/flights.h"
#include "client/duel/zone_window.h"
#include "gfx/text_markup.h"

ValdrinCardWindow::ValdrinCardWindow(PlayAreaWindow& zone) : ZoneWindow(zone)
{
    ShadowDepth = Shadow;
    CardFlags |= CWF_NUMERIC_PT;
}

ValdrinCardWindow::ValdrinCardWindow(PlayAreaWindow& zone, const GridCard& card, int size)
    : ValdrinCardWindow(zone)
{
    const ValdrinThing& thing = *card.Thing;
    SetCardAttributes(*thing.Attributes);
    if (const AttrList& printed = FindCardByTextureNumber(thing.Value(ATTR_CARD_ID, -1));
        !printed.empty())
        BaseAttributes = &printed;
    if (thing.LinkCopy)
        CardFlags |= CardIsLinkCopy;
    SetCSize(size, zone.Prefs.TappedCards != 0);
    X = card.Place.X;
    Y = card.Place.Y;
    GridColumn = card.Column;
    GridRow = card.Row;
    GridDepth = card.Depth;
    HostId = thing.HostId;
}

ValdrinCardWindow& ValdrinCardWindow::Whole()
{
    auto* const whole = dynamic_cast<ValdrinCardWindow*>(Parent);
    return whole ? *whole : *this;
}

void ValdrinCardWindow::ReplaceHalf(const AttrList& attributes)
{
    const int card_id = GetAttrValue(ATTR_CARD_ID, -1, attributes);
    for (CardWindow* half : {FirstHalf.Get(), SecondHalf.Get()}) {
        if (half && GetAttrValue(ATTR_CARD_ID, -1, half->CardAttributes) == card_id) {
            half->SetCardAttributes(attributes);
            SetAttrValue(ATTR_TAPPED, 1, half->CardAttributes);
            return;
        }
    }
}

PlacedCard ValdrinCardWindow::Placed() const
{
    const auto thing = [this](uint32_t id) { return GetAttrValue(id, -1, CardAttributes); };
    return {
        .ThingID = ThingID,
        .Place = PlaceOnScreen(*this),
        .In = &ZoneWindow.Content,
        .LinkCopy = bool(CardFlags & CardIsLinkCopy),
        .HostId = HostId,
        .Sources = {thing(ATTR_ANIM_SOURCE), thing(ATTR_ANIM_SOURCE2)},
    };
}

void ValdrinCardWindow::Draw(int x, int y)
{
    if (!IsInFlight)
        CardWindow::Draw(x, y);
}

void ValdrinCardWindow::DrawInFlight(const Area& frame)
{
    // Some controls on it ask where they are on the screen.
    const Area home = Bounds();
    const int left = AbsoluteX() - X, top = AbsoluteY() - Y;
    PlaceAt({frame.X - left, frame.Y - top, frame.Width, frame.Height});
    LayoutChildren();
    CardWindow::Draw(left, top);
    PlaceAt(home);
    LayoutChildren();
}

void ValdrinCardWindow::DoMouseMovement(int x, int y, unsigned)
{
    ZoneWindow.Cards.CardPulled(*this, AbsoluteX() + x, AbsoluteY() + y);
}

void ValdrinCardWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (MouseOwner != this) {
        for (GUIObject* child : EachChild())
            if (child->HitTest(x, y))
                return child->DoButtonEvent(type, x - child->X, y - child->Y, modifiers);
    }

    CardListener& listener = ZoneWindow.Cards;
    if (!listener.CardPressed(*this, type, AbsoluteX() + x, AbsoluteY() + y))
        return;
    if (IsAnyLeftPress(type)) {
        MouseOwner = this;
    } else if (type == ButtonEventType::LeftRelease && MouseOwner == this) {
        MouseOwner = nullptr;
        if (x >= 0 && x < Width && y >= 0 && y < Height)
            listener.CardClicked(*this, x, y, modifiers);
    } else if (type == ButtonEventType::RightPress && !MouseOwner) {
        listener.CardRightPressed(*this, x, y, modifiers);
    }
}

void ValdrinCardWindow::MouseIsOverYou(int, int)
{
    ZoneWindow.Cards.CardPointedAt(*this);
}

// Says whose card it is where its place doesn't.
std::string ValdrinCardWindow::AdditionalHelpText() const
{
    const auto line = [this](const char* format, int seat) {
        const Seating& seating = ZoneWindow.Seats;
        return seating.IsSeat(seat) ? SPrintF(GetFormat(format), MarkupOf(seating.Names[seat]))
                                    : "";
    };
    const Zone& zone = ZoneWindow.Content;
    const bool in_play = zone.Kind == ZoneKind::InPlay;
    const int controller = GetAttrValue(ATTR_CONTROLLER, -1, CardAttributes);
    const int owner = GetAttrValue(ATTR_OWNER, -1, CardAttributes);
    if (GetAttrValue(ATTR_ZONE, 0, CardAttributes) == ZONE_STACK ||
        (in_play && controller != zone.Seat))
        return line("Controlled by [%s]", controller);
    return in_play && owner != zone.Seat ? line("Owned by [%s]", owner) : "";
}

bool ValdrinCardWindow::IsInStackedZone() const
{
    return ZoneWindow.Content.Flags & ZoneStacked;
}
