#pragma once

#include "base/bytes.h"
#include "gui/lifetime.h"

#include <vector>

class PaymentWindow;
class PrizeRedemptionContainer;
struct CardCopy;

// Opens the windows for payments and prizes, and keeps them in step with the collection. They are
// children of the main window and go with it. Main thread only.

extern std::vector<GUIRef<PaymentWindow>> PWinList; // the oldest first; null once it is answered
extern GUIRef<PrizeRedemptionContainer> PrzWinList;

// From the login server.
void HandlePaymentRequest(ByteView packet);
void HandlePrizeOffer(ByteView packet);

// Those of some new copies that were not bought for a payment. If any were, the prize window makes
// way for it. Comes before CheckPayments, after which they are no longer missed.
std::vector<CardCopy> TakeOutPurchases(const std::vector<CardCopy>& copies);

// The collection has changed.
void CheckPayments();
void LetTestPlayerPay();
