#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "client/chat/chat_lines.h"
#include "client/chat/chat_panel.h"
#include "client/chat/user_lists.h"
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

void DraftWindow::ReadLine()
{
    while (const std::optional<Bytes> packet = line_.NextPacket(IsMoving()))
        HandlePacketFromGameServer(*packet);
    if (line_.IsLost() && !is_cancelled_)
        Rejoin();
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

void DraftWindow::Rejoin()
{
    Log("draft connection lost - Deleting Draft %d", Handoff.TournamentID);
    StartHandOff(Handoff, line_.EarliestReturn(), chat_->Unsent());
    Close();
}

void DraftWindow::Close()
{
    Send(MainWindow, {MessageCloseDraft, Handoff.TournamentID});
}

void DraftWindow::CloseLine()
{
    chat_->Connection = nullptr;
    line_.Close();
}
