#include "client/duel/duel_card.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "client/duel/zone_window.h"
#include "gfx/text_markup.h"

ValdrinCardWindow::ValdrinCardWindow(PlayAreaWindow& zone) : ZoneWindow(zone)
{
    ShadowDepth = 4;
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

void ValdrinCardWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (MouseOwner != this) {
        for (GUIObject* child : EachChild())
            if (child->HitTest(x, y))
                return child->DoButtonEvent(type, x - child->X, y - child->Y, modifiers);
    }

    CardListener& listener = ZoneWindow.Cards;
    listener.CardPressed(*this, type);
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
