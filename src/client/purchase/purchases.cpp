#include "client/purchase/purchases.h"

#include "base/log.h"
#include "card_views/card_collection.h"
#include "client/main_window.h"
#include "client/purchase/payment_window.h"
#include "client/purchase/prize_window.h"
#include "gui/form_layout.h"
#include "session/login_session.h"
#include "session/test_player.h"

#include <algorithm>

std::vector<GUIRef<PaymentWindow>> PWinList;
GUIRef<PrizeRedemptionContainer> PrzWinList;

namespace {

void ShowCentred(GUIObject* window)
{
    CentreIn(*MainWindow, *window);
    ShowInFront(MainWindow, window);
}

// The card ids of all that the payments missed when they were last checked.
std::vector<int> ExpectedObjects()
{
    std::vector<int> expected;
    for (const PaymentWindow* window : PWinList)
        if (window)
            for (const PaymentSide& side : window->Demand().Sides)
                std::ranges::copy(MissingObjects(side), std::back_inserter(expected));
    return expected;
}

} // namespace

void HandlePaymentRequest(ByteView packet)
{
    if (!Session.IsLoggedIn)
        return;
    PaymentDemand demand = ReadPaymentDemand(ByteReader(packet));
    if (demand.IsTooLarge) {
        Log("Payment %u asks for too many objects and is declined", demand.RequestId);
        Session.HandleDatagramToLoginServer(PaymentPacket(demand));
        return;
    }
    auto* const window = new PaymentWindow(std::move(demand));
    ShowCentred(window);
    std::erase_if(PWinList, [](const PaymentWindow* old) { return !old; });
    PWinList.push_back(window);
    if (Autobot)
        window->AutomaticBuy();
    ActivateWindowAndOrBeep(nullptr, "sounds/announce.wav");
}

void HandlePrizeOffer(ByteView packet)
{
    if (!Session.IsLoggedIn)
        return;
    if (PrzWinList)
        PrzWinList->RedrawRegion();
    Destroy(PrzWinList);
    PrzWinList = new PrizeRedemptionContainer(ReadPrizeOffer(ByteReader(packet)));
    ShowCentred(PrzWinList);
}

std::vector<CardCopy> TakeOutPurchases(const std::vector<CardCopy>& copies)
{
    std::vector<int> expected = ExpectedObjects();
    std::vector<CardCopy> others;
    for (const CardCopy& copy : copies) {
        const auto object = std::ranges::find_if(
            expected, [&](int card_id) { return PaysFor(copy.CardID, card_id); });
        if (object == expected.end())
            others.push_back(copy);
        else
            expected.erase(object);
    }
    if (others.size() < copies.size() && PrzWinList)
        PrzWinList->Minimize();
    return others;
}

void CheckPayments()
{
    for (PaymentWindow* window : PWinList)
        if (window)
            window->CalculatePayabilityState();
}

void LetTestPlayerPay()
{
    for (PaymentWindow* window : PWinList)
        if (window && Autobot)
            window->AutomaticBuy();
}
