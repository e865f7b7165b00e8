#include "client/purchase/payment_window.h"
#include "client/purchase/prize_list.h"
#include "client/purchase/prize_window.h"
#include "client/purchase/purchases.h"
#include "client/test_server.h"
#include "gui/buttons.h"
#include "gui/number_gadget.h"
#include "gui/scroll_bar.h"
#include "practice/server/serve_purchases.h"
#include "session/login_session.h"
#include "tour/tour.h"

using namespace std::chrono_literals;
using practice::BoosterID;
using practice::TicketID;

namespace {

void ShowPrizes(Player& player)
{
    player.SignIn();
    player.Wait(2s);
    player.Click(player.All<PrizeOptionWindow>().at(2)->Quantity->Up);
    TakePicture(player);
    const GUIScrollBar* const bar = player.The<GUIScrollBar>(PrzWinList);
    player.Drag(bar->Slider, bar->Forward);
    TakePicture(player, "scrolled");
}

void ShowPayments(Player& player)
{
    constexpr int plains = 1025, island = 1026, dragon = 1015, longest_name = 9002;
    const struct {
        const char* Name;
        practice::Side First, Alternate;
    } demands[] = {
        {"1", {{1, TicketID}, {2, BoosterID}}, {}},
        {"2_missing", {{2, TicketID}}, {}},
        {"2_alternate", {{1, TicketID}}, {{1, BoosterID}}},
        {"2_only_alternate", {}, {{3, BoosterID}}},
        {"3_first_missing", {{2, TicketID}}, {{1, BoosterID}}},
        {"3_alternate_missing", {{1, TicketID}}, {{3, BoosterID}, {1, dragon}}},
        {"4", {{10, TicketID}}, {{3, BoosterID}, {2, dragon}}},
        {"32_objects", {{8, plains}, {8, island}, {8, TicketID}, {8, longest_name}}, {}},
    };
    player.SignIn();
    player.Wait(2s);
    Server& server = player.TheServer();
    for (const auto& [name, first, alternate] : demands) {
        server.Get<practice::Purchases>().Demand(
            *server.FindUser(Session.MyUserID), first, alternate);
        player.Wait(1s);
        TakePicture(player, name);
        for (const GUIButton* button : player.All<GUIButton>(player.The<PaymentWindow>()))
            player.PointAt(button); // each can be reached
        player.Click("Cancel");
    }
}

const Station stations[] = {
    {"prizes", ShowPrizes, {.Server = {"--prizes", "40"}}},
    {"payment", ShowPayments},
};

} // namespace
