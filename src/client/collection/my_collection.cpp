#include "client/collection/my_collection.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "card_views/card_popup.h"
#include "card_views/large_card.h"
#include "client/collection/collection_files.h"
#include "client/collection/delayed_update.h"
#include "client/collection/trade_window.h"
#include "client/collection/trading.h"
#include "client/decks/constructed_editor.h"
#include "client/decks/game_editor.h"
#include "client/decks/game_editors.h"
#include "client/main_window.h"
#include "client/purchase/purchases.h"
#include "gui/toolkit_sounds.h"
#include "session/login_session.h"

#include <algorithm>
#include <set>
#include <utility>

namespace {

DelayedUpdate update;
std::set<uint32_t> changed_marks; // serials, of which the server has not been told

void RefreshWindows()
{
    if (MainWindow && MainWindow->Collection)
        MainWindow->Collection->BuildFilterList();
    if (MainWindow && MainWindow->ConstructedDeckEditor)
        MainWindow->ConstructedDeckEditor->SyncronizeDeckEditor();
}

void SendMarksAndSave()
{
    SendUpdateTradePacket();
    if (!MyCollection.UserName.empty())
        WriteCollection(OwnCollectionFile(MyCollection.UserName), MyCollection);
    update.Done();
}

// Empty when nobody has signed in here yet.
std::string LastLoginName()
{
    constexpr size_t name_size = 30;
    Bytes file = ReadFile("lastlogin.txt").value_or(Bytes());
    file.resize(std::min(file.size(), name_size));
    return file.size() >= 2 && file.back() == 0 ? ByteReader(file).Text() : "";
}

} // namespace

void LoadCollectionOf(const std::string& user_name)
{
    update = {};
    changed_marks.clear();
    MyCollection = {};
    if (!user_name.empty()) {
        MyCollection.UserName = user_name;
        MyCollection.UserID = Session.IsLoggedIn ? Session.MyUserID : 0;
        MyCollection.AddNewCardsToCollection(ReadCollection(OwnCollectionFile(user_name)));
        MyCollection.PaperCounts = ReadPaperCounts();
    }
    RefreshWindows();
}

void LoadLastLoginCollection()
{
    LoadCollectionOf(LastLoginName());
}

void SendCollectionSums()
{
    SendUpdateTradePacket();
    const CollectionSums sums = CalcLocalCollectionSums(MyCollection);
    Session.HandleDatagramToLoginServer(Packet(PacketCollectionSums)
                                            .U32(sums.LowestSerial)
                                            .U32(sums.HighestSerial)
                                            .Raw(sums.Digest));
}

void MarkForTrade(uint32_t serial, bool for_trade)
{
    if (MyCollection.SetFlag(serial, CopyForTrade, for_trade))
        changed_marks.insert(serial);
}

void SendUpdateTradePacket()
{
    TradeMarks marks;
    for (const uint32_t serial : std::exchange(changed_marks, {}))
        if (const CardCopy* const copy = MyCollection.Find(serial))
            marks.Copies.push_back(*copy);
    for (const ByteWriter& packet : TradeMarksPackets(marks))
        Session.HandleDatagramToLoginServer(packet);
}

void SyncCollectionAndDeckEditor()
{
    SendMarksAndSave();
    RefreshWindows();
}

void UpdateDirtyCollection()
{
    update.Dirty = true;
    SyncCollectionWhenDue();
}

void SyncCollectionWhenDue()
{
    if (update.IsDue())
        SyncCollectionAndDeckEditor();
}

void FlushCollection()
{
    if (update.Dirty)
        SendMarksAndSave();
}

void ChangeCollectionTexts(const GUIMessage&)
{
    if (CollectionWindow* const collection = MainWindow->Collection) {
        collection->BuildFilterList();
        collection->LayoutChildren();
    }
}

void ShowCards(std::span<const CardCopy> copies)
{
    if (copies.empty())
        return;
    // In the middle of what the large card leaves, which shows the one that is pointed at.
    const int width = std::max(MainWindow->Width * 11 / 20, 442);
    const int height = std::max(MainWindow->Height * 2 / 3, 394);
    LargeCardWindow* const large_card = MainWindow->Collection->LargeCard;
    const int x = (MainWindow->Width + large_card->Width - width) / 2;
    const int y = (MainWindow->Height - height) / 2;
    auto* const popup =
        new CardPopupWindow(x, y, width, height, GetString("New cards"), large_card);
    for (const CardCopy& copy : copies)
        popup->AddCard(copy.CardID);
    MainWindow->AddChild(popup);
    popup->BringToFront();
    popup->GrowFrom({x + 3 * width / 8, y + 3 * height / 8, width / 4, height / 4});
    GUIPlaySound("sounds/openpack.wav");
}

void HandleCollectionMismatch(ByteView)
{
    if (!Session.IsLoggedIn)
        return;
    Log("Collection mismatch! Zeroing %s's collection!", MyCollection.UserName.c_str());
    MyCollection.ClearCollection();
    MyCollection.PaperCounts = ReadPaperCounts();
    SyncCollectionAndDeckEditor();
    CheckPayments();
}

void HandleCardsAdded(ByteView packet)
{
    const std::optional<AddedCards> added = ReadAddedCards(ByteReader(packet));
    if (!added || !Session.IsLoggedIn)
        return;
    if (added->OwnerID) {
        OpenTradeWindow(added->OwnerID).AddCards(*added);
    } else {
        MyCollection.AddNewCardsToCollection(added->Copies);
        UpdateDirtyCollection();
    }
    if (added->Flags & AddedCards::AreNew) {
        if (!added->GameID)
            ShowCards(TakeOutPurchases(added->Copies));
        else if (GameEditorWindow* const editor = FindDraftEditor(added->GameID))
            editor->ShowNewCards(added->Copies);
    }
    CheckPayments();
    LetTestPlayerPay();
}

void HandleCardsRemoved(ByteView packet)
{
    const auto serials = ReadRemovedCards(ByteReader(packet));
    if (!serials || !Session.IsLoggedIn)
        return;
    Log("User %d recieved remove card pkt", int(Session.MyUserID));
    for (const uint32_t serial : *serials)
        MyCollection.RemoveCardFromCollection(serial);
    UpdateDirtyCollection();
    CheckPayments();
    LetTestPlayerPay();
}

void HandleTradeMarks(ByteView packet)
{
    const std::optional<TradeMarks> marks = ReadTradeMarks(ByteReader(packet));
    if (!marks || !Session.IsLoggedIn)
        return;
    if (!marks->UserID) {
        for (const CardCopy& copy : marks->Copies) {
            MyCollection.SetFlag(copy.Serial, CopyForTrade, copy.IsForTrade());
            changed_marks.erase(copy.Serial);
        }
        UpdateDirtyCollection();
    } else if (TradeWindow* const window = CollectionWindowForUID(marks->UserID)) {
        window->UpdateCardTradeStatus(marks->Copies);
    }
}
