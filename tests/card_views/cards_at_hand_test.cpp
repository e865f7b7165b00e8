#include "card_views/card_pictures.h"
#include "card_views/card_popup.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/redraw.h"
#include "gui/scroll_bar.h"
#include "preferences/preferences.h"
#include "shell/startup.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

constexpr int warden = 1001, registrar = 1003, gull = 1005, fireworks = 1014, goat = 1016,
              forest = 1029, split_card = 2016, otter = 2019;

// What a player does with a large view and a pop-up, in front of the main window.
struct CardsAtHandTest : testing::Test {
    Player player{{.Width = 1000, .Height = 700}};
    CardWindow* large_view;
    GUIRef<CardPopupWindow> popup;

    CardsAtHandTest()
    {
        player.SignIn();
        large_view = new CardWindow(20, 40, 0, 0);
        large_view->CardFlags = CWF_DETAIL_VIEW;
        large_view->SetCSize(LargeCardSize, true);
        popup = new CardPopupWindow(300, 40, 442, 394, "New cards", large_view);
        MainWindow->AddChildToHead(large_view);
        MainWindow->AddChildToHead(popup);
        MainWindow->RedrawRegion();
    }

    void Add(const std::vector<int>& card_ids)
    {
        for (const int id : card_ids)
            popup->AddCard(id);
        player.Settle();
    }

    static int ID(const CardWindow* card)
    {
        return GetAttrValue(ATTR_CARD_ID, 0, card->CardAttributes);
    }

    // As one reads.
    std::vector<CardWindow*> Cards() const
    {
        std::vector<CardWindow*> cards = player.All<CardWindow>(popup);
        std::erase_if(cards, [](CardWindow* card) { return card->CardFlags & CWF_SPLIT_HALF; });
        std::ranges::sort(cards, {}, [](CardWindow* card) { return std::pair(card->Y, card->X); });
        return cards;
    }
    std::vector<int> IDs() const
    {
        std::vector<int> ids;
        for (const CardWindow* card : Cards())
            ids.push_back(ID(card));
        return ids;
    }
};

TEST_F(CardsAtHandTest, TheCardUnderThePointerIsShownLargeAndExplained)
{
    Add({goat, split_card});
    GlobalPrefs.HelpDelay = 4;
    player.PointAt(Cards()[0]);
    EXPECT_EQ(ID(large_view), goat);
    player.Wait(1s);
    EXPECT_FALSE(player.Shows("Gilded Tide"));
    player.Wait(1500ms);
    EXPECT_TRUE(player.Shows("Gilded Tide"));

    player.PointAt(Cards()[1]->FirstHalf);
    EXPECT_EQ(ID(large_view), split_card + 1);

    large_view->CardFlags |= CWF_NO_HELP;
    player.PointAt(large_view);
    player.Wait(3s);
    EXPECT_FALSE(player.Shows("Moss and Memoranda"));
}

TEST_F(CardsAtHandTest, APressOnAKeywordExplainsItUntilTheRelease)
{
    constexpr const char* definition = "Hits before the others do.";
    AttrList card = CloneAttributeList(FindCardByTextureNumber(registrar));
    DeleteAttr(ATTR_FLAVOR_TEXT, card);
    SetAttrValue(ATTR_RULES_TEXT, "{1234567} First strike", card); // two lines
    large_view->SetCardAttributes(card);
    large_view->CardFlags |= CWF_NO_HELP;
    const Spot first(large_view, 135, 204), strike(large_view, 22, 220),
        beside(large_view, 99, 220);
    const auto Explains = [&](const Spot& spot) {
        player.Press(spot);
        const bool explained = player.Shows(definition);
        player.Release();
        EXPECT_FALSE(player.Shows(definition));
        EXPECT_FALSE(KeywordPopup);
        return explained;
    };
    GlobalPrefs.ShadeKeywords = 0;
    EXPECT_FALSE(Explains(first));

    GlobalPrefs.ShadeKeywords = 1;
    large_view->RedrawRegion();
    player.Settle();
    EXPECT_TRUE(Explains(strike));
    EXPECT_FALSE(Explains(beside));
    EXPECT_TRUE(Explains(first));

    player.Press(strike);
    player.PointAt(popup);
    EXPECT_FALSE(KeywordPopup);
}

TEST_F(CardsAtHandTest, ARightClickStepsTheScaleOfTheLargeViewOnly)
{
    for (const int index : {1, 2, 0}) {
        player.RightClick(large_view);
        EXPECT_EQ(GlobalPrefs.LargeCardSizeIndex, index);
    }
    large_view->CardFlags = 0;
    player.RightClick(large_view);
    EXPECT_EQ(GlobalPrefs.LargeCardSizeIndex, 0);
}

TEST_F(CardsAtHandTest, ARightClickSortsThePopup)
{
    Add({forest, goat, fireworks, otter, goat, registrar, goat});
    EXPECT_EQ(popup->NCards(), 7);
    EXPECT_TRUE(player.Shows("x3", popup));
    const std::pair<const char*, std::vector<int>> orders[] = {
        {"Sort by Name", {forest, goat, otter, registrar, fireworks}},
        {"Sort by Color", {registrar, fireworks, goat, otter, forest}},
        {"Sort by Rarity", {registrar, otter, fireworks, forest, goat}},
        {"Sort as Added", {forest, goat, fireworks, otter, registrar}},
        {"Sort by Cost", {forest, otter, goat, registrar, fireworks}},
    };
    for (const auto& [entry, order] : orders) {
        player.RightClick(Cards()[0]);
        player.Click(entry);
        EXPECT_EQ(IDs(), order) << entry;
    }

    popup->DeleteCards();
    Add({gull, 5, warden}); // there is no card 5
    EXPECT_THAT(IDs(), ElementsAre(0, warden, gull));
}

TEST_F(CardsAtHandTest, CardsAreAsLargeAsTheyFit)
{
    int added = 0;
    for (const auto& [count, size] : {std::pair(2, 4), {3, 3}, {9, 2}, {16, 1}, {24, 1}}) {
        while (added < count)
            popup->AddCard(warden + added++);
        EXPECT_EQ(Cards()[0]->CSize, size) << count;
        EXPECT_TRUE(player.All<GUIScrollBar>(popup).empty());
    }

    player.Settle();
    player.Drag({popup, 200, popup->Height - 1}, Spot::OnScreen(500, 240));
    const GUIScrollBar* const bar = player.The<GUIScrollBar>(popup);
    player.Click(bar->Forward);
    player.Click(bar->Forward);
    player.PointAt(Cards().back());
    EXPECT_EQ(ID(large_view), warden + 23);
}

TEST_F(CardsAtHandTest, APopupFillsWithPicturesBitByBitAndThenRests)
{
    popup->Width = 690;
    popup->Height = 620;
    std::vector<std::string> pictures;
    for (int i = 0; i < 75; ++i) {
        const AttrList& card = *CardData[i];
        const int id = GetAttrValue(ATTR_CARD_ID, 0, card);
        popup->AddCard(id);
        if (id != split_card && id == BaseCardNumber(id))
            pictures.push_back(CardPictureName(card, id));
    }
    const auto Loaded = [&] { return size_t(std::ranges::count_if(pictures, FindTexture)); };
    for (size_t pass = 0; pass < pictures.size() && SomethingToRedraw(); ++pass) {
        const size_t before = Loaded();
        DoMainLoopPass(true);
        EXPECT_LE(Loaded(), before + 3);
    }
    EXPECT_EQ(Loaded(), pictures.size());
    EXPECT_FALSE(SomethingToRedraw());
}

TEST_F(CardsAtHandTest, APopupGrowsToItsPlace)
{
    const auto Place = [&] { return std::tuple(popup->X, popup->Y, popup->Width, popup->Height); };
    MainWindow->Room->Disable(); // its people never sit still
    Add({goat});
    popup->GrowFrom({100, 400, 34, 46});
    player.Wait(8 * 1000ms / 64);
    EXPECT_EQ(Place(), std::tuple(200, 220, 238, 220));
    player.WaitUntilNothingMoves();
    EXPECT_EQ(Place(), std::tuple(300, 40, 442, 394));
}

TEST_F(CardsAtHandTest, ClosingHidesAPopupOnlyIfItsOwnerSaysSo)
{
    popup->HidesWhenClosed = true;
    Add({goat});
    player.Click(popup->DragBar->CloseGadget);
    ASSERT_TRUE(popup);
    EXPECT_FALSE(player.Shows("New cards"));

    popup->HidesWhenClosed = false;
    popup->Enable();
    popup->RedrawRegion();
    player.Settle();
    player.Click(popup->DragBar->CloseGadget);
    EXPECT_FALSE(popup);
}

} // namespace
