#include "client/duel/table_zones.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/duel/duel_card.h"
#include "client/duel/in_play_window.h"
#include "client/duel/zone_frames.h"
#include "gfx/text_markup.h"
#include "gui/buttons.h"
#include "gui/form_layout.h"

#include <algorithm>
#include <climits>

namespace {

// The window that is shown, hidden and placed for a zone.
GUIObject& Outer(PlayAreaWindow& zone)
{
    return zone.Frame ? static_cast<GUIObject&>(*zone.Frame) : zone;
}

// One that the player has minimised stays so.
void Show(PlayAreaWindow& zone)
{
    GUIObject& window = Outer(zone);
    if (IsEnabled(&window) || (zone.Frame && zone.Frame->IsMinimized()))
        return;
    window.BringToFront();
    window.Enable();
}

void SetShown(PlayAreaWindow& zone, bool shown)
{
    if (shown)
        return Show(zone);
    Outer(zone).Disable();
    zone.CleanGrid();
}

TitleBar TitleBarOf(ZoneKind kind, const Seating& seats)
{
    switch (kind) {
    case ZoneKind::Graveyard:
        return seats.Script ? TitleBar::Plain : TitleBar::Both; // the script closes it
    case ZoneKind::Removed:
    case ZoneKind::Madness:
    case ZoneKind::Shields:
    case ZoneKind::Triggers:
        return TitleBar::Minimise;
    default:
        return TitleBar::Plain;
    }
}

// A pop-up that the player has left at the edge of its seat's area stays there when the area moves.
// Else it would come to lie over the prompt, or on another seat's cards.
void FollowArea(GUIObject& pop_up, const GUIObject& area, const TableRect& new_area)
{
    if (pop_up.X != area.X)
        return;
    pop_up.X = new_area.X;
    if (pop_up.Y == area.Y)
        pop_up.Y = new_area.Y;
}

} // namespace

TableZones::TableZones(GUIObject& duel, const Seating& seats, CardListener& listener)
    : duel_(duel), seats_(seats), listener_(listener), zones_(seats.NSeats)
{
    for (const Zone& zone : zones_.All)
        AddWindow(zone);
    if (seats.HasHandRow() && !seats.Watching)
        ShowLocalHand();
}

void TableZones::AddWindow(const Zone& zone)
{
    if (zone.Kind == ZoneKind::InPlay) {
        windows_.push_back(in_play_.emplace_back(new InPlayWindow(zone, seats_, listener_)));
        duel_.AddChild(windows_.back());
        return;
    }
    PlayAreaWindow* const window =
        windows_.emplace_back(new PlayAreaWindow(zone, seats_, listener_));
    if (RulesOf(zone.Kind).Title)
        return AddFrame(window);
    window->Flags |= FlagDisabled | FlagNeverToFront;
    duel_.AddChild(window);
}

void TableZones::AddFrame(PlayAreaWindow* window)
{
    const Zone& zone = window->Content;
    const char* const title = RulesOf(zone.Kind).Title;
    FramedPlayWindow* frame = nullptr;
    if (zone.Kind == ZoneKind::SelectPile) {
        frame = new PileZoneWindow(window, SPrintF(GetFormat(title), zone.Seat + 1));
    } else {
        const bool is_named =
            zone.Kind != ZoneKind::GraveyardPile && zone.Kind != ZoneKind::Unknown;
        frame = new FramedPlayWindow(
            window, is_named ? SPrintF(GetFormat(title), MarkupOf(seats_.Names[zone.Seat])) : title,
            TitleBarOf(zone.Kind, seats_));
    }
    duel_.AddChildToHead(frame);

    if (zone.Kind == ZoneKind::GraveyardPile) {
        frame->ResizableEdges = frame->ShadowDepth = 0;
        frame->Flags |= FlagNotMovable | FlagNeverToFront;
    } else if (zone.Kind == ZoneKind::Triggers) {
        frame->ResizableEdges = LeftEdge | RightEdge;
        frame->ShadowDepth = 0;
    } else if (zone.Kind == ZoneKind::Unknown) {
        MoveTo(*frame, {duel_.Width - 160, 40, 150, 320});
    }
}

PlayAreaWindow& TableZones::Window(ZoneKind kind, int seat) const
{
    return **std::ranges::find_if(windows_, [&](const PlayAreaWindow* window) {
        return window->Content.Kind == kind && window->Content.Seat == seat;
    });
}

bool TableZones::IsShown(ZoneKind kind, int seat) const
{
    return IsEnabled(&Outer(Window(kind, seat)));
}

std::vector<ValdrinCardWindow*> TableZones::AllCards() const
{
    std::vector<ValdrinCardWindow*> cards;
    for (PlayAreaWindow* zone : windows_)
        if (IsEnabled(&Outer(*zone)))
            for (ValdrinCardWindow* card : zone->CardWindows())
                if (card)
                    cards.push_back(card);
    return cards;
}

ValdrinCardWindow* TableZones::FindCardWindow(int thing_id) const
{
    for (ValdrinCardWindow* card : AllCards())
        if (card->ThingID == thing_id && !(card->CardFlags & CardIsLinkCopy))
            return card;
    return nullptr;
}

void TableZones::TakeThings(const std::vector<ValdrinThing>& things, int turn)
{
    zones_.Place(things);
    while (windows_.size() < zones_.All.size())
        AddWindow(zones_.All[windows_.size()]);
    UpdateDynamicWindowStates(turn);
}

void TableZones::UpdateDynamicWindowStates(int turn)
{
    const bool piles_shown = !Window(ZoneKind::SelectPile, 0).Content.Things.empty() ||
                             !Window(ZoneKind::SelectPile, 1).Content.Things.empty();
    for (PlayAreaWindow* window : windows_) {
        const Zone& zone = window->Content;
        const bool others_hand = zone.Kind == ZoneKind::Hand && zone.Seat != seats_.LocalSeat;
        if (zone.Kind == ZoneKind::Library && seats_.Script && turn <= 1)
            continue;
        if (zone.Kind == ZoneKind::SelectPile)
            SetShown(*window, piles_shown);
        else if (zone.Flags & ZoneOnlyWithContent || others_hand)
            SetShown(*window, zone.CardCount() > 0);
    }
}

void TableZones::SetLocalTapped(int thing_id)
{
    for (Zone& zone : zones_.All) {
        for (ValdrinThing& thing : zone.Things) {
            if (thing.ThingId != thing_id)
                continue;
            AttrList tapped = CloneAttributeList(*thing.Attributes);
            SetAttrValue(ATTR_TAPPED, 1, tapped);
            thing.Attributes = std::make_shared<const AttrList>(std::move(tapped));
        }
    }
}

void TableZones::ShowLocalHand()
{
    Show(Window(ZoneKind::Hand, seats_.LocalSeat));
}

void TableZones::RearrangeHand(int thing_id, std::optional<int> beside)
{
    for (Zone& zone : zones_.All) {
        if (zone.Kind != ZoneKind::Hand || zone.Seat != seats_.LocalSeat)
            continue;
        beside ? zone.Order.MoveBeside(thing_id, *beside) : zone.Order.MoveToEnd(thing_id);
        zone.Order.Sort(zone.Things);
    }
}

bool TableZones::OffersAnAction() const
{
    const auto offers = [](const ValdrinThing& thing) {
        return CardWindow::NActions(*thing.Attributes) > 0;
    };
    return std::ranges::any_of(windows_, [&](const PlayAreaWindow* zone) {
        return IsEnabled(zone) && std::ranges::any_of(zone->Content.Things, offers);
    });
}

void TableZones::OpenGraveyard(int zone_number)
{
    const int seat = zone_number - ZONE_GRAVEYARD;
    if (!seats_.IsSeat(seat))
        return;
    PlayAreaWindow& graveyard = Window(ZoneKind::Graveyard, seat);
    graveyard.Frame->UnMinimize();
    Show(graveyard);
    graveyard.Frame->LayoutChildren();
    graveyard.Frame->RedrawRegion();
}

void TableZones::OfferPiles(bool offered)
{
    for (const int pile : {0, 1}) {
        auto& frame = static_cast<PileZoneWindow&>(*Window(ZoneKind::SelectPile, pile).Frame);
        offered ? frame.SelectButton->Enable() : frame.SelectButton->Disable();
        frame.Redraw();
    }
}

const ValdrinThing* TableZones::FindThing(int thing_id) const
{
    for (const Zone& zone : zones_.All)
        for (const ValdrinThing& thing : zone.Things)
            if (thing.ThingId == thing_id)
                return &thing;
    return nullptr;
}

std::array<std::optional<int>, MostSeats> TableZones::HandCards() const
{
    std::array<std::optional<int>, MostSeats> cards;
    for (int seat = 0; seat < seats_.NSeats; ++seat)
        if (IsShown(ZoneKind::Hand, seat))
            cards[seat] = Window(ZoneKind::Hand, seat).Content.CardCount();
    return cards;
}

void TableZones::Place(const TableLayout& layout)
{
    for (int seat = 0; seat < seats_.NSeats; ++seat) {
        const SeatLayout& places = layout.Seats[seat];
        for (const ZoneKind kind : {ZoneKind::Library, ZoneKind::Sideboard, ZoneKind::Graveyard})
            FollowArea(*Window(kind, seat).Frame, *in_play_[seat], places.Area);
        in_play_[seat]->Place(places);
        PlayAreaWindow& hand = Window(ZoneKind::Hand, seat);
        MoveTo(hand, places.Hand);
        hand.Prefs.CardSize = uint8_t(layout.HandCardSize);
        PlayAreaWindow& pile = Window(ZoneKind::GraveyardPile, seat);
        MoveTo(*pile.Frame, places.GraveyardPile);
        SetShown(pile, places.PileShown);
    }
    MoveTo(Window(ZoneKind::Stack), layout.Stack);

    if (std::exchange(pop_ups_placed_, true))
        return;
    for (int seat = 0; seat < seats_.NSeats; ++seat)
        PlacePopUps(seat, layout);
    PlaceSelectPiles(layout.Seats[seats_.LocalSeat]);
}

void TableZones::PlacePopUps(int seat, const TableLayout& layout)
{
    const auto frame = [&](ZoneKind kind) -> GUIObject& { return *Window(kind, seat).Frame; };
    const TableRect& area = layout.Seats[seat].Area;

    GUIObject& triggers = frame(ZoneKind::Triggers);
    const int one_row = layout.Seats[0].Hand.Height + triggers.TopBorder + triggers.BottomBorder;
    MoveTo(
        triggers,
        {area.X + area.Width / 2, area.Y, area.Width / 2, std::max(area.Height / 3, one_row)});
    for (const ZoneKind kind : {ZoneKind::Library, ZoneKind::Sideboard})
        MoveTo(frame(kind), {area.X, 60 + 15 * seat, 282, 360});
    MoveTo(frame(ZoneKind::Graveyard), {area.X, area.Y, 120, area.Height - 2});

    // Like a hand of cards, so that all their titles show.
    TableRect place = {area.Right() - 200, area.Y, 200, area.Height / 2};
    for (const ZoneKind kind : {ZoneKind::Removed, ZoneKind::Madness, ZoneKind::Shields}) {
        MoveTo(frame(kind), place);
        place.Y += 24;
    }
}

void TableZones::PlaceSelectPiles(const SeatLayout& local)
{
    const int width = 2 * CardWidths[2], height = int(CardHeights[2] * 2.4);
    for (const int pile : {0, 1})
        MoveTo(
            *Window(ZoneKind::SelectPile, pile).Frame,
            {local.Area.X + local.Panel.Width + 8 + pile * width, local.Area.Bottom() - height - 4,
             width, height});
}

void TableZones::ScrollPilesToTheirEnds()
{
    for (int seat = 0; seat < seats_.NSeats; ++seat)
        Window(ZoneKind::GraveyardPile, seat).ScrollTo(0, INT_MAX);
}
