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
        return seats.Scripted ? TitleBar::Plain : TitleBar::Both; // the script closes it
    case ZoneKind::Removed:
    case ZoneKind::Madness:
    case ZoneKind::Shields:
    case ZoneKind::Triggers:
        return TitleBar::Minimise;
    case ZoneKind::GraveyardPile:
        return TitleBar::None;
    default:
        return TitleBar::Plain;
    }
}

int WidthWithTitle(const FramedPlayWindow& frame, int least)
{
    return std::max(least, WidthForTitle(frame.Title, int(frame.DragBar->Children().size())));
}

int HeightWithCards(const FramedPlayWindow& frame, int card_size, int least)
{
    constexpr int margins = 8;
    return std::max(least, CardHeights[card_size] + margins + frame.TopBorder + frame.BottomBorder);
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
        // It is too narrow to spare anything for a frame.
        frame->ResizableEdges = frame->ShadowDepth = 0;
        frame->LeftBorder = frame->RightBorder = frame->BottomBorder = 0;
        frame->TopBorder = 1;
        frame->Flags |= FlagNoFrame | FlagNeverToFront;
    } else if (zone.Kind == ZoneKind::Triggers) {
        frame->ResizableEdges = LeftEdge | RightEdge;
        frame->ShadowDepth = 0;
    } else if (zone.Kind == ZoneKind::Unknown) {
        frame->PlaceAt({duel_.Width - 160, 40, 150, 320});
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
        if (zone.Kind == ZoneKind::Library && seats_.Scripted && turn <= 1)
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
    graveyard.Frame->ComeIntoSight();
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
            cards[seat] = Window(ZoneKind::Hand, seat).Content.Room;
    return cards;
}

void TableZones::Place(const TableLayout& layout)
{
    for (int seat = 0; seat < seats_.NSeats; ++seat) {
        const SeatLayout& places = layout.Seats[seat];
        in_play_[seat]->Place(places);
        PlayAreaWindow& hand = Window(ZoneKind::Hand, seat);
        hand.PlaceAt(places.Hand);
        hand.Prefs.CardSize = uint8_t(layout.HandCardSize);
        PlayAreaWindow& pile = Window(ZoneKind::GraveyardPile, seat);
        pile.Frame->PlaceAt(places.GraveyardPile);
        SetShown(pile, places.PileShown);
        PlacePopUps(seat, layout);
    }
    Window(ZoneKind::Stack).PlaceAt(layout.Stack);
    PlaceSelectPiles(layout.Seats[seats_.LocalSeat]);
}

// Each is wide enough for its title, and high enough for cards that show more than their frames.
void TableZones::PlacePopUps(int seat, const TableLayout& layout)
{
    const Area& area = layout.Seats[seat].Place;
    const int card_size = layout.Seats[seat].PanelKind == LargePanel ? 2 : 1;
    const auto frame = [&](ZoneKind kind) -> FramedPlayWindow& {
        return *Window(kind, seat).Frame;
    };
    const auto at_left = [&](FramedPlayWindow& window, int y, int width, int height) {
        window.SuggestPlace({area.X, y, WidthWithTitle(window, width), height});
    };
    const auto at_right = [&](FramedPlayWindow& window, int y, int width, int height) {
        width = WidthWithTitle(window, width);
        height = HeightWithCards(window, card_size, height);
        window.SuggestPlace({area.Right() - width, y, width, height});
    };

    for (const ZoneKind kind : {ZoneKind::Library, ZoneKind::Sideboard})
        at_left(frame(kind), 60 + 15 * seat, 282, 360);
    at_left(frame(ZoneKind::Graveyard), area.Y, 120, area.Height - 2);

    FramedPlayWindow& triggers = frame(ZoneKind::Triggers);
    const int one_row = layout.Seats[0].Hand.Height + triggers.TopBorder + triggers.BottomBorder;
    at_right(triggers, area.Y, area.Width / 2, std::max(area.Height / 3, one_row));

    // Like a hand of cards, so that all their titles show.
    int y = area.Y;
    for (const ZoneKind kind : {ZoneKind::Removed, ZoneKind::Madness, ZoneKind::Shields}) {
        at_right(frame(kind), y, 200, area.Height / 2);
        y += 24;
    }
}

void TableZones::PlaceSelectPiles(const SeatLayout& local)
{
    const int width = 2 * CardWidths[2], height = int(CardHeights[2] * 2.4);
    for (const int pile : {0, 1})
        Window(ZoneKind::SelectPile, pile)
            .Frame->SuggestPlace(
                {local.Place.X + local.Panel.Width + 8 + pile * width,
                 local.Place.Bottom() - height - 4, width, height});
}

void TableZones::ScrollPilesToTheirEnds()
{
    for (int seat = 0; seat < seats_.NSeats; ++seat)
        Window(ZoneKind::GraveyardPile, seat).ScrollTo(0, INT_MAX);
}
