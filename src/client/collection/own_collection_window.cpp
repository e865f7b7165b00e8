#include "client/collection/own_collection_window.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "card_views/card_rows.h"
#include "client/collection/my_collection.h"
#include "client/message_boxes.h"
#include "gui/buttons.h"
#include "session/login_session.h"
#include "session/number_packets.h"

#include <algorithm>

namespace {

enum : int {
    message_for_trade = 0x40002348,
    message_keep,
    message_open,
    message_open_confirmed, // P1 the serial
};

bool CanBeOpened(const CollectionRow& row)
{
    return Session.IsLoggedIn && row.Count && GetAttrValue(ATTR_DIGITAL_OBJECT, 0, *row.Record);
}

// Of the player's copies of a card that are for trade, or are not; ascending.
std::vector<uint32_t> SerialsOf(int card_id, bool for_trade)
{
    std::vector<uint32_t> serials;
    for (const CardCopy& copy : MyCollection.Copies())
        if (copy.CardID == card_id && copy.IsForTrade() == for_trade)
            serials.push_back(copy.Serial);
    return serials;
}

} // namespace

OwnCollectionWindow::OwnCollectionWindow(GUIObject* parent)
    : CollectionWindow(parent, MyCollection, "icons/icollect.tga", true),
      for_trade_(AddAction("For Trade", message_for_trade, "Offers one copy, with Shift all")),
      keep_(AddAction("Keep", message_keep, "Takes one copy off offer, with Shift all")),
      open_(AddAction("Open", message_open, "Opens the pack"))
{
    AddAction(new GUIHelpButton(0, 0, 0, "file:webhelp/collection.htm"));
}

std::string OwnCollectionWindow::ReviewSelection(const CollectionRow& row)
{
    Allow(for_trade_, Session.IsLoggedIn && row.ForTrade < row.Count);
    Allow(keep_, Session.IsLoggedIn && row.ForTrade > 0);
    Allow(open_, CanBeOpened(row));
    if (row.CardID)
        return SPrintF(GetFormat("You own %d, for trade: %d"), row.Count, row.ForTrade);
    return GetString(
        Session.IsLoggedIn ? "Click a card to trade or open it."
                           : "Sign in to trade and open packs.");
}

std::string OwnCollectionWindow::EmptyText() const
{
    return Session.IsLoggedIn ? "" : GetString("Sign in to see your cards.");
}

// A partner takes the lowest serials first, so those are the last to be kept.
void OwnCollectionWindow::Mark(bool for_trade, bool all)
{
    std::vector<uint32_t> serials = SerialsOf(Selected().CardID, !for_trade);
    if (!for_trade)
        std::ranges::reverse(serials);
    if (!all && !serials.empty())
        serials.resize(1);
    for (const uint32_t serial : serials)
        MarkForTrade(serial, for_trade);
    UpdateDirtyCollection();
    BuildFilterList();
}

void OwnCollectionWindow::AskToOpen()
{
    const CollectionRow row = Selected();
    std::vector<uint32_t> serials = SerialsOf(row.CardID, false);
    if (serials.empty())
        serials = SerialsOf(row.CardID, true);
    if (!CanBeOpened(row) || serials.empty())
        return;
    AskToConfirm({
        .Text = SPrintF(GetFormat("Do you want to open @Y%s@W?"), ShownCardName(row.CardID)),
        .Yes = message_open_confirmed,
        .Target = this,
        .P1 = serials.front(),
    });
}

bool OwnCollectionWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case message_for_trade:
    case message_keep:
        Mark(message.Code == message_for_trade, message.P2);
        return true;
    case message_open:
        AskToOpen();
        return true;
    case message_open_confirmed:
        SendNumber(PacketOpenObject, uint32_t(message.P1));
        return true;
    }
    return CollectionWindow::HandleMessage(message);
}
