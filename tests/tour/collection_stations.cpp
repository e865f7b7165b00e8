#include "card_views/large_card.h"
#include "client/collection/collection_window.h"
#include "client/collection/trading.h"
#include "client/main_window.h"
#include "gui/tab_list.h"
#include "tour/tour.h"

using namespace std::chrono_literals;

namespace {

constexpr uint32_t pemberly = 904;

void OpenCollection(Player& player)
{
    player.SignIn();
    player.Wait(2s);
    player.OpenTab(MainWindow->Collection);
}

void Offer(Player& player, const char* card, unsigned held = 0)
{
    player.Click(Spot(card).Nth(0));
    player.Click("For Trade", held);
}

void ShowBinder(Player& player)
{
    player.OpenTab(MainWindow->Collection);
    TakePicture(player, "before_sign_in");
    player.OpenTab(MainWindow->Tabs->SubWindows().front());
    OpenCollection(player);
    Offer(player, "x4");
    TakePicture(player, "full");
    player.Click(player.WithHelp("Green"));
    player.Click(player.WithHelp("White"));
    Offer(player, "x4", platform::ShiftHeld);
    TakePicture(player);
}

void ShowTable(Player& player)
{
    OpenCollection(player);
    Offer(player, "x4");
    player.Click(player.WithHelp("Show as a table"));
    TakePicture(player);
}

void ShowNewCards(Player& player)
{
    OpenCollection(player);
    player.Type("booster");
    player.DoubleClick(Spot("x2").Nth(0));
    TakePicture(player, "question");
    player.Click("Yes");
    player.Wait(2s);
    TakePicture(player);
}

void ShowTrade(Player& player)
{
    OpenCollection(player);
    Offer(player, "x4", platform::ShiftHeld);
    RequestTradeByID(pemberly, "Pemberly");
    player.Settle();
    player.DoubleClick(Spot("x3").Nth(0));
    player.Click(Spot("x2").Nth(1));
    player.Click("Take", platform::ShiftHeld);
    player.Type("A fair deal?\n");
    player.Wait(2s);
    TakePicture(player);
    player.Resize(800, 580);
    TakePicture(player, "smallest");
    player.RightClick(player.The<LargeCardWindow>());
    TakePicture(player, "larger_card");
}

const Station stations[] = {
    {"binder", ShowBinder, {.Width = 1024, .Height = 768}},
    {"table", ShowTable, {.Width = 1280, .Height = 800}},
    {"new_cards", ShowNewCards, {.Width = 1024, .Height = 768}},
    {"trade", ShowTrade, {.Width = 1024, .Height = 768}},
};

} // namespace
