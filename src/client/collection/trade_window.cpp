#include "client/collection/trade_window.h"

#include "base/localised_text.h"
#include "card_views/card_rows.h"
#include "card_views/large_card.h"
#include "cards/card_database.h"
#include "client/chat/chat_panel.h"
#include "client/collection/my_collection.h"
#include "client/collection/titled_panel.h"
#include "client/collection/trading.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"
#include "session/login_session.h"

#include <algorithm>

namespace {

enum : int { message_take = 0x40002358, message_put_back, message_confirm, message_cancel };

constexpr int least_foot_height = 118, most_foot_height = 240;
constexpr int confirm_width = 90, cancel_width = 116;

bool AreTheSame(std::span<const CardCopy> a, std::span<const CardCopy> b)
{
    return std::ranges::is_permutation(a, b, {}, &CardCopy::Serial, &CardCopy::Serial);
}

int CountOf(int card_id, std::span<const CardCopy> copies)
{
    return int(std::ranges::count(copies, card_id, &CardCopy::CardID));
}

// Also of a card that the database lacks: nothing is traded unseen.
std::string TradedCardText(int card_id, int count)
{
    const AttrList& card = FindCardByTextureNumber(card_id);
    if (card.empty())
        return SPrintF(GetFormat("@K%d  @RUnknown card %d"), count, card_id);
    return SPrintF(
        "@K%d  %s%s (%s)", count, ShownCardName(card_id), card_id & FOIL_CARD ? " {q}" : "",
        GetAttrValueString(ATTR_SET_CODE, card));
}

} // namespace

// What one of the two gives to the other: a line for each card id, which is its Data.
class TradeWindow::Side : public TitledPanel {
public:
    explicit Side(const char* title_format)
        : List(new GUITextBox(0, 0, 0, 0, SelectionOnParchment)), title_format_(title_format)
    {
        List->Font = SmallFont;
        List->Background = CurGfxDevice->LoadTexture("backgrnd/ledger.tga");
        AddChild(List);
    }

    GUITextBox* const List;

    // The newest card is the last, and in view.
    void Show(std::span<const CardCopy> copies)
    {
        SetTitle(SPrintF(GetFormat(title_format_), copies.size()));
        List->BeginUpdate();
        List->ClearText();
        for (const CardCopy& copy : copies)
            if (!List->FindLineByUserData(copy.CardID))
                List->AddLineAtBottom(
                    TradedCardText(copy.CardID, CountOf(copy.CardID, copies)), copy.CardID);
        List->EndUpdate();
        List->ScrollToBottom();
    }

    void LayoutChildren() override
    {
        FillWith(*List);
        TitledPanel::LayoutChildren();
    }

private:
    const char* const title_format_;
};

TradeWindow::TradeWindow(GUIObject* parent, uint32_t partner_id)
    : TradeWindow(parent, std::make_unique<PartnerCollection>(partner_id))
{
}

TradeWindow::TradeWindow(GUIObject* parent, std::unique_ptr<PartnerCollection> partner)
    : CollectionWindow(parent, partner->Cards(), "icons/itrade.tga", false),
      partner_(std::move(partner)),
      take_(AddAction("Take", message_take, "Asks for one copy, with Shift for all")),
      put_back_(AddAction("Put Back", message_put_back, "Returns one copy, with Shift all")),
      confirm_(new GUIButton(0, 0, confirm_width, "Confirm", message_confirm, ButtonStyle::Green)),
      cancel_(new GUIButton(0, 0, cancel_width, "Cancel Trade", message_cancel, ButtonStyle::Red)),
      get_(new Side("You get: %d")), give_(new Side("You give: %d")), chat_panel_(new TitledPanel),
      chat_(new GUIUnFramedChatBox(0, 0, 1, 80, CHAT_TRADE))
{
    chat_->ChannelID = partner_->Cards().UserID;
    chat_->ShowUserList = false;
    for (Side* side : {get_, give_})
        side->List->NextTabObject = chat_->InputLine; // for what is typed there
    chat_panel_->Title = GetString("Chat");
    chat_panel_->AddChild(chat_);
    for (GUIObject* part :
         std::initializer_list<GUIObject*>{get_, give_, chat_panel_, confirm_, cancel_})
        AddChild(part);
    UpdateTradeState({.PartnerID = partner_->Cards().UserID});
}

void TradeWindow::Leaving()
{
    partner_->Save();
    CollectionWindow::Leaving();
}

void TradeWindow::SetUserName(std::string_view name)
{
    partner_->SetUserName(name);
    Refresh();
}

void TradeWindow::AddCards(const AddedCards& added)
{
    if (added.Flags & AddedCards::AreAsStored) {
        partner_->UseLocalTradeCollection();
    } else {
        partner_->ClearLocalTradeCollection();
        partner_->Add(added.Copies);
    }
    update_.Dirty = true;
    RefreshWhenDue();
}

void TradeWindow::UpdateCardTradeStatus(std::span<const CardCopy> copies)
{
    for (const CardCopy& copy : copies) {
        if (copy.IsForTrade())
            partner_->Add({&copy, 1});
        else
            partner_->Remove(copy.Serial);
    }
    update_.Dirty = true;
    RefreshWhenDue();
}

void TradeWindow::RefreshWhenDue()
{
    if (update_.IsDue())
        Refresh();
}

void TradeWindow::Refresh()
{
    update_.Done();
    BuildFilterList();
    Redraw();
}

void TradeWindow::UpdateTradeState(TradeState state)
{
    // A press that began before this change was not meant for it.
    if (MouseOwner == confirm_ && state.Revision != state_.Revision)
        confirm_->LetGo(0, 0);
    if (!SettleWishes(state))
        unread_since_ = GetTimerCount();
    state_ = std::move(state);
    get_->Show(state_.Get);
    give_->Show(state_.Give);
    ReviewConfirm();
    UpdateActions();
    Redraw();
}

// Forgets the wishes that the state answers. On a slow line it shows at first what the player
// wanted some clicks ago; when it shows anything else, all his wishes have come to nothing. True
// when the change is his own.
bool TradeWindow::SettleWishes(const TradeState& state)
{
    const bool gives_the_same = AreTheSame(state.Give, state_.Give);
    if (AreTheSame(state.Get, state_.Get))
        return gives_the_same;
    const auto answered = std::ranges::find_if(
        wishes_, [&](const auto& wanted) { return AreTheSame(wanted, state.Get); });
    if (answered == wishes_.end()) {
        wishes_.clear();
        return false;
    }
    wishes_.erase(wishes_.begin(), std::next(answered));
    return gives_the_same;
}

// Nobody confirms what he has had less than a second to read.
void TradeWindow::ReviewConfirm()
{
    const bool is_empty = state_.Get.empty() && state_.Give.empty();
    Allow(confirm_, !unread_since_ && !state_.IHaveConfirmed && !is_empty);
}

void TradeWindow::Animate()
{
    if (unread_since_) {
        const int ticks_left = Second - int(GetTimerCount() - *unread_since_);
        if (ticks_left > 0) {
            CallAnimateAgainIn(ticks_left);
        } else {
            unread_since_.reset();
            ReviewConfirm();
        }
    }
    CollectionWindow::Animate();
}

void TradeWindow::Enable()
{
    CollectionWindow::Enable();
    if (unread_since_)
        unread_since_ = GetTimerCount();
}

std::string TradeWindow::ReviewSelection(const CollectionRow& row)
{
    const int taken = CountOf(row.CardID, state_.Get);
    Allow(take_, taken < row.Count && state_.Get.size() < MostCopiesInPacket);
    Allow(put_back_, taken > 0);
    if (!row.CardID)
        return GetString("Click a card that you want.");
    return SPrintF(GetFormat("On offer: %d, you take %d"), row.Count, taken);
}

std::string TradeWindow::EmptyText() const
{
    return partner_->Cards().UserName.empty() ? "" : GetString("Nothing is on offer yet.");
}

// A wish that has had no answer for five seconds was refused.
const std::vector<CardCopy>& TradeWindow::Wanted() const
{
    const uint32_t longest_wait = 5 * Second;
    const bool waits = !wishes_.empty() && GetTimerCount() - last_wish_tick_ < longest_wait;
    return waits ? wishes_.back() : state_.Get;
}

void TradeWindow::Take(bool all)
{
    const int card_id = Selected().CardID;
    std::vector<CardCopy> wanted = Wanted();
    const size_t before = wanted.size();
    const size_t most = all ? MostCopiesInPacket : std::min(before + 1, MostCopiesInPacket);
    for (const CardCopy& copy : partner_->Cards().Copies()) {
        const bool is_free =
            copy.CardID == card_id && !std::ranges::count(wanted, copy.Serial, &CardCopy::Serial);
        if (is_free && wanted.size() < most)
            wanted.push_back(copy);
    }
    if (wanted.size() != before)
        Ask(std::move(wanted));
}

void TradeWindow::PutBack(bool all)
{
    const int card_id = Selected().CardID;
    std::vector<CardCopy> wanted = Wanted();
    int staying = all ? 0 : CountOf(card_id, wanted) - 1;
    if (std::erase_if(
            wanted, [&](const CardCopy& copy) { return copy.CardID == card_id && --staying < 0; }))
        Ask(std::move(wanted));
}

void TradeWindow::Ask(std::vector<CardCopy> wanted)
{
    wishes_.push_back(wanted);
    last_wish_tick_ = GetTimerCount();
    SendWish(std::move(wanted), false);
}

void TradeWindow::SendWish(std::vector<CardCopy> wanted, bool confirms) const
{
    SendUpdateTradePacket(); // a copy that the player has just decided to keep must not go
    Session.HandleDatagramToLoginServer(
        TradeWishPacket({state_.PartnerID, state_.Revision, confirms, std::move(wanted)}));
}

int TradeWindow::LayOutFoot(int x, int free_from)
{
    const int wanted_top = Height - std::clamp(Height / 4, least_foot_height, most_foot_height);
    const bool has_whole_width = Height - free_from >= least_foot_height;
    const int top = has_whole_width ? std::max(wanted_top, free_from) : wanted_top;
    const int left = has_whole_width ? Margin : x, width = Width - Margin - left;
    const int side_width = (width - 2 * Margin) * 3 / 10, step = side_width + Margin;

    cancel_->X = Width - Margin - cancel_->Width;
    confirm_->X = cancel_->X - Margin - confirm_->Width;
    confirm_->Y = cancel_->Y = Height - Margin - cancel_->Height;
    const int height = confirm_->Y - Margin - top;
    get_->PlaceAt({left, top, side_width, height});
    give_->PlaceAt({left + step, top, side_width, height});
    chat_panel_->PlaceAt({left + 2 * step, top, width - 2 * step, height});
    chat_panel_->FillWith(*chat_);
    return top;
}

bool TradeWindow::IsSeen(const CollectionRow& row) const
{
    return get_->List->FindLineByUserData(row.CardID) || CollectionWindow::IsSeen(row);
}

std::string TradeWindow::WhoHasConfirmed() const
{
    const std::string name = MarkupOf(partner_->Cards().UserName);
    if (state_.IHaveConfirmed && state_.PartnerHasConfirmed)
        return GetString("@GYou have both confirmed.");
    if (state_.IHaveConfirmed)
        return SPrintF(GetFormat("@YYou have confirmed. Waiting for %s."), name);
    if (state_.PartnerHasConfirmed)
        return SPrintF(GetFormat("@G%s has confirmed."), name);
    return GetString("@WNobody has confirmed.");
}

void TradeWindow::Draw(int x, int y)
{
    CollectionWindow::Draw(x, y);
    const int left = x + X + get_->X, right = x + X + confirm_->X - Margin - 1;
    const int top = y + Y + confirm_->Y, bottom = top + confirm_->Height - 1;
    const NarrowClip clip(left, top, right, bottom);
    DrawWell(left, top, right, bottom, {22, 27, 32}, 2);
    Font2& font = TextFont();
    font.Print(
        left + 2 * Margin, top + (confirm_->Height - font.LineHeight) / 2, WhoHasConfirmed());
}

// What is typed while nothing has the keyboard is meant for the partner.
bool TradeWindow::HandleKey(unsigned key, unsigned modifiers)
{
    const bool is_character = !(modifiers & GUIKey) && key >= ' ';
    if (!is_character)
        return CollectionWindow::HandleKey(key, modifiers);
    chat_->TakeKey(key, modifiers);
    return true;
}

bool TradeWindow::HandleMessage(const GUIMessage& message)
{
    const bool from_get = message.P3 == get_->List, from_give = message.P3 == give_->List;
    switch (message.Code) {
    case message_take:
        Take(message.P2);
        return true;
    case message_put_back:
        PutBack(message.P2);
        return true;
    case message_confirm:
        SendWish(state_.Get, true);
        return true;
    case message_cancel:
        Session.HandleDatagramToLoginServer(TradeClosedPacket(PartnerID()));
        CloseTradeWindow(PartnerID());
        return true;
    case MessageLinePressed:
        if (from_get)
            Select(int(message.P1));
        else if (from_give)
            LargeCard->ShowCard(int(message.P1));
        return true;
    case MessageCardNameClicked:
        LargeCard->ShowCard(int(message.P1));
        return true;
    }
    return CollectionWindow::HandleMessage(message);
}
