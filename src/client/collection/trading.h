#pragma once

#include "base/bytes.h"

#include <string_view>

class TradeWindow;
struct GUIMessage;

// How trades begin and end. One player asks and the other answers in a box; the partner's first
// cards open the trade window, and the server or either player closes it. Main thread only.

void RequestTradeByID(uint32_t user_id, std::string_view name); // not of the player himself

bool AmITrading();
TradeWindow* CollectionWindowForUID(uint32_t partner_id); // or null
TradeWindow& OpenTradeWindow(uint32_t partner_id);        // unless it is open

// Closes the box and the window of this user, whichever there is.
void CloseTradeWindow(uint32_t partner_id);

// The list of a trade's chat has named a user.
void NameTradePartner(uint32_t user_id, std::string_view name);

void RefreshTradesWhenDue(); // in each pass of the main loop
void ForgetTradeRequests();  // at the end of a session

void HandleTradeRequest(ByteView packet);
void HandleTradeClosed(ByteView packet);
void HandleTradeState(ByteView packet);
void HandleTradeCacheCheck(ByteView packet);

void AnswerTradeRequest(const GUIMessage& answer); // MessageAcceptTrade or MessageDeclineTrade
