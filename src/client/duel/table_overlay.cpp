#include "client/duel/table_overlay.h"

#include "base/ticks.h"
#include "client/duel/duel_card.h"
#include "client/duel/game_record.h"
#include "client/duel/in_play_window.h"
#include "client/duel/status_panel.h"
#include "client/duel/table_zones.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/animation.h"
#include "gui/fonts.h"
#include "gui/number_gadget.h"
#include "gui/painting.h"
#include "gui/redraw.h"

#include <algorithm>

namespace {

constexpr int with_texture = 0x80;
constexpr int amount_shadow = 3; // pixels

// The pictures of a recorded game show each state at rest.
bool ShowsMovement()
{
    return GameRecordMode == GameRecord::Off;
}

bool CardIsInPopupWindow(const ValdrinCardWindow& card)
{
    const Zone& zone = card.ZoneWindow.Content;
    return zone.Kind != ZoneKind::InPlay && zone.Kind != ZoneKind::Stack &&
           !(zone.Kind == ZoneKind::Hand && zone.Seat == 0);
}

std::vector<PlacedCard> PlacesOf(const std::vector<ValdrinCardWindow*>& cards)
{
    std::vector<PlacedCard> places;
    for (const ValdrinCardWindow* card : cards)
        places.push_back(card->Placed());
    return places;
}

NarrowClip ClipTo(const Area& place)
{
    return {place.X, place.Y, place.Right() - 1, place.Bottom() - 1};
}

void RedrawAround(const Area& place, int margin)
{
    RedrawRegionAbs(
        place.X - margin, place.Y - margin, place.Right() + margin, place.Bottom() + margin);
}

// Near its head.
Area PlaceOfAmount(const DrawArrow& arrow)
{
    constexpr int segment = DrawArrow::Segments - 1;
    const vec2 middle = (arrow.Point(0, segment) + arrow.Point(1, segment)) * 0.5f;
    const int width = LargeFont->TextWidth(std::to_string(arrow.Amount));
    const int height = LargeFont->LineHeight;
    return {int(middle.X) - width / 2, int(middle.Y) - height / 2, width, height};
}

void RedrawArrows(const std::vector<DrawArrow>& arrows)
{
    for (const DrawArrow& arrow : arrows) {
        RedrawAround(arrow.Bounds(), 2);
        if (arrow.Amount != 0)
            RedrawAround(PlaceOfAmount(arrow), 2 * amount_shadow);
    }
}

void DrawRibbon(const DrawArrow& arrow)
{
    TextureMap* const picture = CurGfxDevice->LoadTexture(arrow.Picture);
    float across, along;
    picture->GetTextureMapScales(across, along);
    CurGfxDevice->SetTextureMode(picture, with_texture, nullptr);
    CurGfxDevice->SetConstColorVal(arrow.Tint[0], arrow.Tint[1], arrow.Tint[2]);

    // Most of the picture falls on the last segments, so that the head isn't stretched.
    const auto corner = [&](int edge, int segment) {
        const float part = float(segment) / DrawArrow::Segments;
        const vec2 point = arrow.Point(edge, segment);
        return VertexT{
            point.X, point.Y, 1, float(edge) * across, part * part * part * part * (along - 1)};
    };
    const int first = arrow.Starts[0].Y > arrow.Ends[0].Y ? 1 : 0, second = 1 - first;
    for (int segment = 1; segment <= DrawArrow::Segments; ++segment) {
        const VertexT corners[] = {
            corner(first, segment - 1), corner(second, segment - 1), corner(second, segment),
            corner(first, segment)};
        CurGfxDevice->TmapLEPoly(corners, int(std::size(corners)));
    }
}

void DrawAmount(const DrawArrow& arrow)
{
    const Area place = PlaceOfAmount(arrow);
    for (int shadow = amount_shadow; shadow > 0; --shadow)
        LargeFont->PrintF(place.X + shadow, place.Y + shadow, "@K%d", arrow.Amount);
    LargeFont->PrintF(place.X, place.Y, "@%c%d", arrow.GreenAmount ? 'G' : 'W', arrow.Amount);
}

} // namespace

InvisibleWindow::InvisibleWindow(const Seating& seats, const TableZones& zones)
    : GUIObject(0, 0, 0, 0), seats_(seats), zones_(zones)
{
}

void InvisibleWindow::TakeThings(const std::vector<ValdrinThing>& things)
{
    RememberPlaces(); // a zone that becomes empty loses its cards before the layout
    flights_.NoteFormerZones(things);
    links_.Take(things, seats_.NSeats);
}

// Flights

// They are read from the windows as late as can be, so that scrolling makes nothing fly.
void InvisibleWindow::RememberPlaces()
{
    if (!flights_.RemembersPlaces())
        flights_.Remember(PlacesOf(zones_.AllCards()));
}

void InvisibleWindow::BeginFlights()
{
    const std::vector<ValdrinCardWindow*> cards = zones_.AllCards();
    const Area area = PlaceOnScreen(*zones_.InPlayAreas()[seats_.SeatAt(0)]);
    ShowFlights(false);
    cards_.assign(cards.begin(), cards.end());
    flights_.Begin(PlacesOf(cards), std::exchange(area_, area) != area, [&](size_t card, int zone) {
        return OriginOf(*cards[card], zone);
    });
    if (!ShowsMovement())
        flights_.LandAll();
    ShowFlights(true);
    UpdateArrows();
}

// A small card on the panel that stands for a zone which the table doesn't show.
std::optional<Area> InvisibleWindow::OriginOf(const ValdrinCardWindow& card, int zone_number) const
{
    const int width = CardWidths[1] / 2, height = CardHeights[1] / 2;
    for (const auto& [zone, percent_down] : {std::pair(ZONE_LIBRARY, 10), {ZONE_HAND, 40}}) {
        if (zone_number < zone || !seats_.IsSeat(zone_number - zone))
            continue;
        const Area panel = PlaceOnScreen(*zones_.InPlayAreas()[zone_number - zone]->StatusPanel);
        return Area{
            panel.X + panel.Width * 20 / 100, panel.Y + panel.Height * percent_down / 100, width,
            height};
    }
    const int seat = GetAttrValue(ATTR_CONTROLLER, -1, card.CardAttributes);
    if (zone_number != -1 || !seats_.IsSeat(seat))
        return {};
    const InPlayWindow& area = *zones_.InPlayAreas()[seat];
    const int percent_down = seats_.IsInTopRow(seat) ? 10 : 90;
    return Area{
        area.AbsoluteX() + area.StatusPanel->Width * 45 / 100,
        area.AbsoluteY() + area.Height * percent_down / 100, width, height};
}

// Around each change of the flights. The window of a card in flight draws nothing.
void InvisibleWindow::ShowFlights(bool shown)
{
    for (const Flight& flight : flights_.UnderWay()) {
        RedrawAround(flight.Frame, ValdrinCardWindow::Shadow);
        if (ValdrinCardWindow* const card = cards_[flight.Card])
            card->IsInFlight = shown;
    }
}

void InvisibleWindow::Animate()
{
    if (const std::vector<Flight> before = flights_.UnderWay(); !before.empty()) {
        ShowFlights(false);
        flights_.Step(GetTimerCount(), Parent->Width, Parent->Height, [this](size_t number) {
            const ValdrinCardWindow* const card = cards_[number];
            return card && !card->IsHidden() ? std::optional(PlaceOnScreen(*card)) : std::nullopt;
        });
        ShowFlights(true);
        for (const Flight& flight : before) {
            ValdrinCardWindow* const card = cards_[flight.Card];
            if (!card || card->IsInFlight)
                continue;
            card->RedrawRegion();
            if (card->DamageGadget)
                card->DamageGadget->RedrawRegion();
        }
    }
    if (!flights_.UnderWay().empty())
        CallAnimateAgainIn(1);
    UpdateArrows(); // also for a zone that has been scrolled, moved or closed
}

void InvisibleWindow::LandAll()
{
    if (flights_.UnderWay().empty())
        return;
    ShowFlights(false);
    flights_.LandAll();
    Parent->Redraw();
}

// Arrows

void InvisibleWindow::PointAt(int thing_id)
{
    pointed_at_ = thing_id;
    UpdateArrows();
}

std::optional<ArrowEnd> InvisibleWindow::WhereIs(int thing_or_seat) const
{
    if (seats_.IsSeat(thing_or_seat))
        return ArrowEnd{zones_.InPlayAreas()[thing_or_seat]->StatusPanel->FaceOnScreen()};
    const ValdrinCardWindow* const card = zones_.FindCardWindow(thing_or_seat);
    if (!card)
        return {};
    ArrowEnd end = {
        .Place = PlaceOnScreen(*card),
        .Card = &card->CardAttributes,
        .Sideways = card->LiesSideways(),
        .InPopUp = CardIsInPopupWindow(*card),
    };
    const auto flight = std::ranges::find_if(
        flights_.UnderWay(), [&](const Flight& each) { return cards_[each.Card] == card; });
    if (dragged_ && thing_or_seat == pointed_at_)
        end.Place = PlaceOnScreen(*dragged_);
    else if (flight != flights_.UnderWay().end())
        end.Place = flight->Frame;
    else
        end.Within = PlaceOnScreen(card->ZoneWindow);
    return end;
}

void InvisibleWindow::UpdateArrows()
{
    std::vector<DrawArrow> arrows;
    if (pointed_at_ && ShowsMovement())
        arrows = links_.From(*pointed_at_, [this](int id) { return WhereIs(id); });
    if (arrows == arrows_)
        return;
    RedrawArrows(std::exchange(arrows_, std::move(arrows)));
    RedrawArrows(arrows_);
}

void InvisibleWindow::DrawLayer(Layer layer) const
{
    const NarrowClip on_table = ClipTo(PlaceOnScreen(*Parent));
    const bool over_pop_ups = layer == Layer::Top;
    const std::vector<Flight>& flights = flights_.UnderWay();
    for (auto flight = flights.rbegin(); flight != flights.rend(); ++flight) {
        ValdrinCardWindow* const card = cards_[flight->Card];
        if (!card || CardIsInPopupWindow(*card) != over_pop_ups)
            continue;
        const GUIObject& room = flight->ChangesZone ? *Parent : card->ZoneWindow;
        const NarrowClip in_room = ClipTo(PlaceOnScreen(room));
        // A number field may be wider than its card, and only the card's way is drawn anew.
        constexpr int shadow = ValdrinCardWindow::Shadow;
        const auto& [x, y, width, height] = flight->Frame;
        const NarrowClip on_card = ClipTo({x, y, width + shadow, height + shadow});
        card->DrawInFlight(flight->Frame);
    }
    for (const DrawArrow& arrow : arrows_) {
        if (arrow.OverPopUps != over_pop_ups)
            continue;
        DrawRibbon(arrow);
        if (arrow.Amount != 0)
            DrawAmount(arrow);
    }
    if (!over_pop_ups && !arrows_.empty())
        DrawFieldsAgain();
}

// An arrow to a card ends just where its number stands.
void InvisibleWindow::DrawFieldsAgain() const
{
    for (const ValdrinCardWindow* card : cards_) {
        if (!card || !card->DamageGadget || card->IsInFlight || CardIsInPopupWindow(*card))
            continue;
        const NarrowClip clip = ClipTo(PlaceOnScreen(card->ZoneWindow));
        card->DamageGadget->Draw(card->AbsoluteX(), card->AbsoluteY());
    }
}
