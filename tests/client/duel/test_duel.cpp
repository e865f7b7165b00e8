#include "client/duel/test_duel.h"

#include "base/fail.h"
#include "client/duel/prompt_bar.h"
#include "client/duel/table_overlay.h"
#include "client/test_server.h"
#include "gfx/gfx_device.h"
#include "gfx/true_color_bitmap.h"
#include "gui/number_gadget.h"
#include "gui/redraw.h"
#include "platform/os_clock.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

std::shared_ptr<practice::GameLine> HandOff(Server& server, int seats, uint32_t flags)
{
    const practice::User& user = *server.SignedInUsers().at(0);
    GameServerHandoffPacket table = {
        .GameID = server.NewGameID(), .Flags = flags, .NSeats = uint8_t(seats)};
    for (uint16_t seat = 0; seat < MostSeats; ++seat)
        table.Seats[seat] = {900u + seat, "Seat" + std::to_string(seat), "", uint16_t(seat + 1)};
    table.Seats[0].UserID = user.ID;
    return server.Get<practice::Handoffs>().HandOff(user, table);
}

bool AsksNothing(const ValdrinCardWindow& card)
{
    using namespace practice;
    constexpr int plain_cards[] = {Forest,           Mountain,      Plains,        KilnApprentice,
                                   GoatOfCivicPride, FoundryDragon, GullWithAPlan, Lamplighter};
    return std::ranges::count(plain_cards, GetAttrValue(ATTR_CARD_ID, 0, card.CardAttributes));
}

bool CardsFly()
{
    return !PlayWindows.empty() && !TheDuel().IsHidden() && !TheOverlay().CardsInFlight().empty();
}

// Without drawing each frame.
void LetCardsFlyOn(Player& player)
{
    platform::AdvanceClocks(250ms);
    player.Settle();
}

void PlayOneStep(Player& player)
{
    for (const ZoneKind kind : {ZoneKind::Hand, ZoneKind::InPlay}) {
        for (const ValdrinCardWindow* card : CardsIn(kind)) {
            const auto has = [&](uint32_t id) { return GetAttrValue(id, 0, card->CardAttributes); };
            const bool only_gives_mana = kind == ZoneKind::InPlay && has(ATTR_LAND);
            const bool fights = has(ATTR_ATTACKING) || has(ATTR_IS_BLOCKING);
            if (card->NActions() == 1 && !only_gives_mana && !fights && AsksNothing(*card))
                return player.Click(card);
        }
    }
    if (player.The<PromptingWindow>()->Shown().Flags & (PromptOkay | PromptDamageOkay))
        player.Click("OK");
    else
        player.Wait(500ms);
}

} // namespace

AttrList SentThing(int id, int card, int zone, int seat, AttrValues more)
{
    AttrList thing = MKALIST({
        {ATTR_THING_ID, id},
        {ATTR_CARD_ID, card},
        {ATTR_ZONE, zone},
        {ATTR_OWNER, seat},
        {ATTR_CONTROLLER, seat},
    });
    AddAttributes(thing, MKALIST(more));
    return thing;
}

AttrList WithAction(AttrList thing, AttrValues values)
{
    AttrList action = MKALIST(values);
    SetAttrValue(ATTR_ACTION_TEXT, "Do it", action);
    SetAttrValue(ATTR_ACTION + ActionsAvailable(thing), std::move(action), thing);
    return thing;
}

practice::StateWriter PlainState(int life, TurnStep step)
{
    PlayerStatus status;
    status.Seats.fill({.Life = life, .HandSize = 7, .LibrarySize = 33});
    return practice::StateWriter().Add(status).Add(step);
}

Numbers NumbersOf(const Bytes& packet)
{
    Numbers numbers;
    for (ByteReader reader = ByteReader(packet).At(PacketHeaderSize); reader.Left() >= 4;)
        numbers.push_back(reader.U32());
    return numbers;
}

std::vector<Numbers> Got(const Player& player, PacketKind type)
{
    std::vector<Numbers> all;
    for (const Bytes& packet : player.ServerGot(type))
        all.push_back(NumbersOf(packet));
    return all;
}

TurnStep Asking(uint32_t flags, std::string text)
{
    return {.Turn = 3, .Stage = StageMain, .PromptFlags = flags, .Text = std::move(text)};
}

TestDuel::TestDuel(Player& player, int seats, uint32_t flags)
    : Line(HandOff(player.TheServer(), seats, flags)), player_(player)
{
    player.Settle();
}

void TestDuel::Send(const ByteWriter& packet)
{
    Send(std::vector<Bytes>{packet.Written()});
}

void TestDuel::Send(const std::vector<Bytes>& packets)
{
    for (const Bytes& packet : packets)
        Line->Send(ByteWriter().Raw(packet));
    player_.Settle();
    if (WaitsForFlights)
        LetCardsLand(player_);
}

void TestDuel::Send(const practice::StateWriter& state)
{
    Send(slots_.PacketsOf(state));
}

void LetCardsLand(Player& player)
{
    while (CardsFly())
        LetCardsFlyOn(player);
}

bool ScreenIsUpToDate()
{
    const Bytes shown = CurGfxDevice->ScreenCapture()->RGBData;
    Need_Redraw = true;
    GUIRedrawWindows();
    return shown == CurGfxDevice->ScreenCapture()->RGBData;
}

ValdrinPlayWindow& TheDuel()
{
    if (PlayWindows.empty())
        Fail("no duel is open");
    return *PlayWindows.back();
}

const InvisibleWindow& TheOverlay()
{
    for (const GUIObject* child : TheDuel().Children())
        if (const auto* const overlay = dynamic_cast<const InvisibleWindow*>(child))
            return *overlay;
    Fail("the duel has no overlay");
}

PlayerStatusWindow* PanelOf(int seat)
{
    return TheDuel().ZoneWindows().InPlayAreas().at(seat)->StatusPanel;
}

Spot FaceOf(int seat)
{
    const PlayerStatusWindow* const panel = PanelOf(seat);
    return {panel, panel->Width / 2, TheDuel().Seats().IsInTopRow(seat) ? 20 : panel->Height - 20};
}

Spot OwnArea()
{
    const GUIObject* const area = TheDuel().ZoneWindows().InPlayAreas()[0];
    return {area, area->Width * 2 / 3, area->Height - 6};
}

Spot OwnMana(int row)
{
    const PlayerStatusWindow* const panel = PanelOf(0);
    const int face =
        FaceHeight[panel->Width > FaceWidths[SmallPanel] + 10 ? LargePanel : SmallPanel];
    const int pool = panel->Height - face;
    return {panel, panel->Width * 3 / 4, pool - (5 - row) * (pool / 6) - pool / 12};
}

void OpenGameMenu(Player& player)
{
    const GUIObject* const area = TheDuel().ZoneWindows().InPlayAreas().back();
    player.RightClick({area, area->Width - 2, area->Height - 2});
}

Spot GraveyardOf(int seat)
{
    const PlayerStatusWindow* const panel = PanelOf(seat);
    const int percent_down = TheDuel().Seats().IsInTopRow(seat) ? 85 : 58;
    return {panel, panel->Width / 4, panel->Height * percent_down / 100};
}

std::vector<ValdrinCardWindow*> CardsIn(ZoneKind kind, int seat)
{
    const auto& cards = TheDuel().ZoneWindows().Window(kind, seat).CardWindows();
    return {cards.begin(), cards.end()};
}

ValdrinCardWindow* CardOfThing(int thing_id)
{
    return TheDuel().ZoneWindows().FindCardWindow(thing_id);
}

GUINumberGadget* FieldOf(int thing_or_seat)
{
    const ValdrinCardWindow* const card = CardOfThing(thing_or_seat);
    GUINumberGadget* const field = card ? card->DamageGadget : PanelOf(thing_or_seat)->Field;
    if (!field)
        Fail("%d has no number field", thing_or_seat);
    return field;
}

ValdrinCardWindow* CardToClick(int card_id, ZoneKind kind)
{
    ValdrinCardWindow* found = nullptr;
    for (ValdrinCardWindow* card : CardsIn(kind))
        if (GetAttrValue(ATTR_CARD_ID, 0, card->CardAttributes) == card_id && card->NActions() > 0)
            found = card;
    return found;
}

void PlayUntil(Player& player, const std::function<bool()>& holds, Caller caller)
{
    constexpr int most_steps = 1000;
    for (int steps = 0; !holds(); ++steps) {
        if (steps == most_steps)
            player.GiveUp("the game never gets there", caller);
        CardsFly() ? LetCardsFlyOn(player) : PlayOneStep(player);
    }
}
