#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "client/chat/chat_panel.h"
#include "client/draft/draft_messages.h"
#include "client/draft/draft_people.h"
#include "client/draft/draft_window.h"
#include "client/game_servers/game_endings.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/main_window.h"
#include "client/window_messages.h"
#include "net/real_tcp_connection.h"
#include "session/number_packets.h"
#include "session/packet_table.h"

// A draft room's line to its server.

namespace {

constexpr int keep_alive_period = 10, shortest_stay = 3; // seconds

} // namespace

void DraftWindow::ReadLine()
{
    if (!connection_ || connection_->Flags & ConnectionClosed) {
        if (!is_cancelled_)
            Rejoin();
        return;
    }
    SelectSocket({connection_.get()}, {}); // or a line that is closed looks like a silent one
    while (connection_ && !IsMoving()) {
        const ByteView received = connection_->ReceiveDatagram();
        if (received.empty())
            return;
        // A copy, since the packet may end the room and its connection.
        HandlePacketFromGameServer(Bytes(received.begin(), received.end()));
    }
}

void DraftWindow::HandlePacketFromGameServer(ByteView packet)
{
    using Room = DraftWindow;
    static constexpr PacketRow<void (*)(Room&, ByteView)> handlers[] = {
        {PacketCancelGame, 16, [](Room&, ByteView p) { CancelGameByID(FirstNumber(p)); }},
        {PacketChannelUsers, 26, [](Room&, ByteView p) { HandleUserList(p); }},
        {PacketDraftPack, 23,
         [](Room& room, ByteView p) { room.Follow(room.state_.TakePack(ReadDraftPack(p))); }},
        {PacketDraftTableStatus, 21,
         [](Room& room, ByteView p) {
             room.state_.TakeStatus(ReadDraftTableStatus(p));
             room.people_->FollowState();
         }},
        {PacketDraftPickedCard, 16,
         [](Room& room, ByteView p) {
             room.state_.TakePickedCard(int(FirstNumber(p)));
             room.Follow();
         }},
        {PacketDraftPickResult, 212,
         [](Room& room, ByteView p) {
             room.Follow(room.state_.TakeResult(ReadDraftPickResult(p)));
         }},
        {PacketRochesterTable, 60,
         [](Room& room, ByteView p) { room.Follow(room.state_.TakeTable(ReadRochesterTable(p))); }},
        {PacketDraftHold, 12,
         [](Room& room, ByteView) {
             room.state_.SetHold(true);
             room.Follow();
         }},
        {PacketDraftRelease, 12,
         [](Room& room, ByteView) {
             room.state_.SetHold(false);
             room.Follow();
         }},
        {PacketDraftClose, 12,
         [](Room& room, ByteView) {
             KillTimedEventWithThisGameID(room.Handoff.TournamentID);
             Log("close drft packet - Deleting Draft %d", room.Handoff.TournamentID);
             room.Close();
         }},
        {PacketChatSound, 20, [](Room&, ByteView p) { HandleChatSoundPacket(p); }},
        {PacketDraftPicksList, 13,
         [](Room& room, ByteView p) {
             room.state_.Picks = ReadDraftPicksList(p);
             room.Follow();
         }},
        {PacketDraftStartPack, 17, [](Room& room, ByteView p) { room.AnnouncePack(p); }},
        {PacketCoinFlipQuestion, 12,
         [](Room& room, ByteView) {
             room.Ask(
                 "Would you like to choose heads for the coin flip?", MessageCallHeads,
                 MessageCallTails);
         }},
        {PacketCoinFlipResult, 16, [](Room& room, ByteView p) { room.TossCoin(FirstNumber(p)); }},
        {PacketPickFirstQuestion, 12,
         [](Room& room, ByteView) {
             room.Ask(
                 "Would you like to your team to pick first?", MessagePickFirst, MessagePickSecond);
         }},
        {PacketChat, 24, [](Room&, ByteView p) { HandleUserChat(p); }},
    };
    if (const auto handle = FindPacketHandler(handlers, packet))
        handle(*this, packet);
}

void DraftWindow::AnnouncePack(ByteView packet)
{
    ByteReader reader(packet);
    const AttrList& card = FindCardByTextureNumber(reader.At(12).I32());
    const int number = reader.U8();
    const std::string_view set = GetAttrValueString(ATTR_SET_CODE, card);
    if (set.empty())
        chat_->AddChatLine(SPrintF(GetFormat("@BStarting Pack Number %d"), number));
    else
        chat_->AddChatLine(SPrintF(
            GetFormat("@BStarting Pack Number %d (%s)"), number,
            ConvertSetInitialsToFullName(set)));
    ActivateWindowAndOrBeep(nullptr, "sounds/openpack.wav");
}

void DraftWindow::SendToServer(const ByteWriter& packet)
{
    if (connection_)
        connection_->SendDatagram(packet.Written());
}

void DraftWindow::KeepLineAlive()
{
    const int64_t now = platform::WallTime();
    const bool encrypted = connection_ && connection_->Flags & ConnectionEncrypted;
    if (encrypted && now > last_keep_alive_ + keep_alive_period) {
        SendToServer(Packet(PacketKeepAlive));
        last_keep_alive_ = now;
    }
}

void DraftWindow::Rejoin()
{
    Log("draft connection lost - Deleting Draft %d", Handoff.TournamentID);
    // One more, since the room may have opened at the very end of its second.
    StartHandOff(Handoff, opened_at_ + shortest_stay + 1);
    Close();
}

void DraftWindow::Close()
{
    Send(MainWindow, {MessageCloseDraft, Handoff.TournamentID});
}

void DraftWindow::CloseLine()
{
    chat_->Connection = nullptr;
    connection_ = nullptr;
}
