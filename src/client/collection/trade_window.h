#pragma once

#include "client/collection/collection_packets.h"
#include "client/collection/collection_window.h"
#include "client/collection/delayed_update.h"
#include "client/collection/partner_collection.h"

class GUIUnFramedChatBox;
class TitledPanel;

// The browser on what a partner offers, above the two sides of the trade and a chat with him. The
// two sides are what the server said last, never what the player has only asked for, and that is
// what he confirms. Main thread only.
class TradeWindow : public CollectionWindow {
public:
    TradeWindow(GUIObject* parent, uint32_t partner_id);

    uint32_t PartnerID() const { return state_.PartnerID; }

    // What the server says. The cards that it adds show at most once a second.
    void SetUserName(std::string_view name);
    void AddCards(const AddedCards& added);
    void UpdateCardTradeStatus(std::span<const CardCopy> copies);
    void UpdateTradeState(TradeState state);
    void RefreshWhenDue();

    void Draw(int x, int y) override;
    void Animate() override;
    void Enable() override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

protected:
    ~TradeWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    class Side;

    TradeWindow(GUIObject* parent, std::unique_ptr<PartnerCollection> partner);

    std::string ReviewSelection(const CollectionRow& row) override;
    bool IsSeen(const CollectionRow& row) const override;
    void ActOnDoubleClick() override { Take(false); }
    std::string EmptyText() const override;
    int LayOutFoot(int x, int free_from) override;

    void Refresh();
    bool SettleWishes(const TradeState& state);
    void ReviewConfirm();
    std::string WhoHasConfirmed() const;
    void Take(bool all);
    void PutBack(bool all);
    const std::vector<CardCopy>& Wanted() const;
    void Ask(std::vector<CardCopy> wanted);
    void SendWish(std::vector<CardCopy> wanted, bool confirms) const;

    const std::unique_ptr<PartnerCollection> partner_;
    DelayedUpdate update_;
    TradeState state_;
    std::vector<std::vector<CardCopy>> wishes_; // those that the server has yet to answer
    uint32_t last_wish_tick_ = 0;
    std::optional<uint32_t> unread_since_; // when others' last change came into view, for a second

    GUIButton *const take_, *const put_back_, *const confirm_, *const cancel_;
    Side *const get_, *const give_;
    TitledPanel* const chat_panel_;
    GUIUnFramedChatBox* const chat_;
};
