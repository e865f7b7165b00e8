#include "card_views/card_popup.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "client/main_window.h"
#include "preferences/preferences.h"
#include "tour/tour.h"

namespace {

void ShowCards(Player& player)
{
    player.SignIn();
    GlobalPrefs.ShadeKeywords = 1;
    auto* const large_view = new CardWindow(20, 40, 0, 0);
    large_view->CardFlags = CWF_DETAIL_VIEW;
    large_view->SetCSize(LargeCardSize, true);
    auto* const popup = new CardPopupWindow(230, 40, 560, 480, "New cards", large_view);
    for (const int card_id :
         {1009, 1001, 1005, 1015 | FOIL_CARD, 1016, 1016, 1021, 1029, 1029, 1029, 1030, 2016, 2019})
        popup->AddCard(card_id);
    MainWindow->AddChildToHead(large_view);
    MainWindow->AddChildToHead(popup);
    MainWindow->RedrawRegion();
    player.Settle();

    player.PointAt("Gull with a Plan");
    player.UntilShown("Gilded Tide");
    TakePicture(player, "help");
    player.Press({large_view, 30, 180});
    player.UntilShown("Only what flies can block it.");
    TakePicture(player, "keyword");
    player.Release();
    player.RightClick(popup);
    TakePicture(player, "sorting");
}

const Station stations[] = {
    {"cards", ShowCards},
};

} // namespace
