#include "client/collection/trading.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/collection/collection_files.h"
#include "client/collection/my_collection.h"
#include "client/collection/trade_window.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "gui/redraw.h"
#include "gui/tab_list.h"
#include "session/login_session.h"

#include <algorithm>

namespace {

struct TradeRequest {
    uint32_t UserID;
    std::string Name;
    GUIRef<GUISimpleDialogBox> Box;
};
std::vector<TradeRequest> RequestTradeList; // those that the player has yet to answer

std::optional<TradeRequest> TakeRequestOf(uint32_t user_id)
{
    const auto found = std::ranges::find(RequestTradeList, user_id, &TradeRequest::UserID);
    if (found == RequestTradeList.end())
        return {};
    TradeRequest request = std::move(*found);
    RequestTradeList.erase(found);
    return request;
}

std::vector<TradeWindow*> TradeWindows()
{
    std::vector<TradeWindow*> windows;
    if (MainWindow)
        for (GUIObject* tab : MainWindow->Tabs->SubWindows())
            if (auto* const window = dynamic_cast<TradeWindow*>(tab))
                windows.push_back(window);
    return windows;
}

} // namespace

void RequestTradeByID(uint32_t user_id, std::string_view name)
{
    if (user_id == Session.MyUserID)
        return;
    SendUpdateTradePacket();
    Session.HandleDatagramToLoginServer(
        Packet(PacketTradeRequest).At(42).Raw(CalcTradeCollectionSums(name)).At(60).U32(user_id));
}

bool AmITrading()
{
    return !TradeWindows().empty();
}

TradeWindow* CollectionWindowForUID(uint32_t partner_id)
{
    for (TradeWindow* window : TradeWindows())
        if (window->PartnerID() == partner_id)
            return window;
    return nullptr;
}

TradeWindow& OpenTradeWindow(uint32_t partner_id)
{
    if (TradeWindow* const window = CollectionWindowForUID(partner_id))
        return *window;
    auto* const window = new TradeWindow(MainWindow, partner_id);
    MainWindow->OpenTab(window);
    return *window;
}

void CloseTradeWindow(uint32_t partner_id)
{
    if (const std::optional<TradeRequest> request = TakeRequestOf(partner_id))
        Destroy(request->Box);
    if (TradeWindow* const window = CollectionWindowForUID(partner_id)) {
        if (!window->IsHidden())
            MainWindow->Tabs->SelectItem(MainWindow->Collection);
        Destroy(window);
    }
    Need_Redraw = true;
}

void NameTradePartner(uint32_t user_id, std::string_view name)
{
    if (TradeWindow* const window = CollectionWindowForUID(user_id))
        window->SetUserName(name);
}

void RefreshTradesWhenDue()
{
    for (TradeWindow* window : TradeWindows())
        window->RefreshWhenDue();
}

void ForgetTradeRequests()
{
    RequestTradeList.clear();
}

void HandleTradeRequest(ByteView packet)
{
    ByteReader reader(packet);
    const std::string name = reader.At(12).Text(48);
    const uint32_t user_id = reader.At(60).U32();
    auto* const box = CallAndAsk({
        .Title = GetString("Trade Request Window"),
        .Text = SPrintF(GetFormat("@Y%s @Wwants to trade. Do you accept?"), name),
        .Yes = MessageAcceptTrade,
        .No = MessageDeclineTrade,
        .P1 = user_id,
    });
    RequestTradeList.push_back({user_id, name, box});
}

void AnswerTradeRequest(const GUIMessage& answer)
{
    const uint32_t user_id = uint32_t(answer.P1);
    const std::optional<TradeRequest> request = TakeRequestOf(user_id);
    if (answer.Code == MessageDeclineTrade)
        return Session.HandleDatagramToLoginServer(TradeClosedPacket(user_id));
    SendUpdateTradePacket();
    const MD5Digest stored = CalcTradeCollectionSums(request ? request->Name : "");
    Session.HandleDatagramToLoginServer(Packet(PacketTradeAccept).U32(user_id).Raw(stored));
}

void HandleTradeClosed(ByteView packet)
{
    CloseTradeWindow(ReadTradeClosed(ByteReader(packet)));
}

void HandleTradeState(ByteView packet)
{
    std::optional<TradeState> state = ReadTradeState(ByteReader(packet));
    if (TradeWindow* const window = state ? CollectionWindowForUID(state->PartnerID) : nullptr)
        window->UpdateTradeState(std::move(*state));
}

void HandleTradeCacheCheck(ByteView packet)
{
    constexpr size_t name_size = 30, answer_size = 64;
    const std::string name = ByteReader(packet).At(16).Text(name_size);
    ByteWriter answer;
    answer.Raw(packet.first(std::min(packet.size(), answer_size))).At(answer_size);
    Session.HandleDatagramToLoginServer(answer.At(46).Raw(CalcTradeCollectionSums(name)));
}
