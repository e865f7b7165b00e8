#include "shell/packet_dispatch.h"

#include "cards/string_constants.h"
#include "client/admin/administration_window.h"
#include "client/chat/buddy_list.h"
#include "client/chat/buddy_messages.h"
#include "client/chat/chat_lines.h"
#include "client/chat/chat_panel.h"
#include "client/chat/clan_requests.h"
#include "client/chat/clan_window.h"
#include "client/chat/ignore_list.h"
#include "client/chat/player_profile.h"
#include "client/chat/user_lists.h"
#include "client/chat/voice_chat_window.h"
#include "client/collection/my_collection.h"
#include "client/collection/trading.h"
#include "client/decks/game_editors.h"
#include "client/draft/drafts.h"
#include "client/duel/draw_offers.h"
#include "client/game_servers/game_endings.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/games/game_packets.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/lobby_packets.h"
#include "client/purchase/purchases.h"
#include "client/tournaments/my_games.h"
#include "client/tournaments/tournament_window.h"
#include "client/window_messages.h"
#include "gui/gui_object.h"
#include "session/number_packets.h"
#include "session/packet_table.h"
#include "session/test_player.h"
#include "shell/server_messages.h"

#include <utility>

namespace {

// What the subjects ask when the server is ready for it, in this order.
void SendFirstRequests(ByteView)
{
    RequestBuddies();
    SendCollectionSums();
    SendNumber(PacketStringTableSize, ConstantStringTable.N());
}

void HandleChannelUsers(ByteView packet)
{
    MakeChatOfListedRoom(packet);
    HandleUserList(packet);
    const bool finds_partner =
        Autobot && Autobot->Flags & RobotInfo::HasPartner && Autobot->PartnerID;
    if (finds_partner && !std::exchange(Autobot->Joined, true))
        ChallengeUser({
            .Code = MessageChallengeUser,
            .P1 = Autobot->PartnerID,
            .P3 = &Autobot->PartnerName,
        });
}

// By ascending type. A packet that isn't here is ignored.
constexpr PacketRow<> handlers[] = {
    {PacketUserListStart, 12, HandleAdminPacket},
    {PacketUserListEntry, 64, HandleAdminPacket},
    {PacketClanRequest, 46, HandleClanRequest},
    {PacketClanDrop, 12, HandleDroppedFromClan},
    {PacketGameServerListStart, 12, HandleAdminPacket},
    {PacketGameServerListEntry, 22, HandleAdminPacket},
    {PacketClanInvite, 20, HandleClanInvitation},
    {PacketIgnoreList, 13, HandleIgnoreList},
    {PacketShowFirstTab, 12, HandleShowFirstTabPacket},
    {PacketHandoff, 553, HandleHandoffPacket},
    {PacketNotice, 13, HandleNoticePacket},
    {PacketGameTableStatus, 29, HandleGameTableStatusPacket},
    {PacketCancelGame, 16, HandleCancelGamePacket},
    {PacketGameOver, 21, HandleGameOverPacket},
    {PacketTeamInvite, 20, HandleTeamInvitePacket},
    {PacketChannelUsers, 26, HandleChannelUsers},
    {PacketRoomContents, 24, HandleRoomContentsPacket},
    {PacketChallenge, 59, HandleChallengePacket},
    {PacketDeckNotLegal, 26, HandleDeckNotLegalPacket},
    {PacketChangeRoom, 14, HandleRoomChangedPacket},
    {PacketDatabaseQueue, 16, HandleAdminPacket},
    {PacketCollectionMismatch, 12, HandleCollectionMismatch},
    {PacketCardsAdded, 24, HandleCardsAdded},
    {PacketCardsRemoved, 16, HandleCardsRemoved},
    {PacketLimitedCards, 3121, HandleLimitedCardsPacket},
    {PacketResumeQuestion, 24, HandleResumeQuestionPacket},
    {PacketAdjourn, 16, HandleAdjournmentQuestion},
    {PacketGameListPart, 16, HandleGameListPart},
    {PacketBye, 16, HandleByePacket},
    {PacketRatings, 12, HandleRatingsPacket},
    {PacketCloseDeckEditor, 16, HandleCloseDeckEditorPacket},
    {PacketGameListComplete, 12, HandleGameListComplete},
    {PacketGameListChange, 304, HandleGameListChange},
    {PacketTradeMarks, 20, HandleTradeMarks},
    {PacketTradeRequest, 64, HandleTradeRequest},
    {PacketTradeClosed, 48, HandleTradeClosed},
    {PacketTournamentStatus, 29, HandleTournamentStatusPacket},
    {PacketDeckTimeUp, 16, HandleDeckTimeUpPacket},
    {PacketTradeState, 24, HandleTradeState},
    {PacketPaymentRequest, 81, HandlePaymentRequest},
    {PacketTradeCacheCheck, 16, HandleTradeCacheCheck},
    {PacketPrizeOffer, 20, HandlePrizeOffer},
    {PacketBuddyStatus, 13, HandleBuddyList},
    {PacketStoredMessage, 16, HandleStoredMessage},
    {PacketServerQuestion, 16, HandleQuestionPacket},
    {PacketChatSound, 20, HandleChatSoundPacket},
    {PacketDrawOffer, 16, HandleDrawOffer},
    {PacketLoginServerListStart, 12, HandleAdminPacket},
    {PacketLoginServerListEntry, 28, HandleAdminPacket},
    {PacketVoiceChatStarted, 16, HandleVoiceChatStartPacket},
    {PacketVoiceChatEnded, 16, HandleVoiceChatEndPacket},
    {PacketPersonalStats, 34, HandlePlayerProfile},
    {PacketTeamDeckState, 24, HandleTeamStatePacket},
    {PacketTeamDeckInfo, 20, HandleTeamInformationPacket},
    {PacketAdminLog, 16, HandleAdminPacket},
    {PacketTeamLandSwap, 24, HandleTeamLandsPacket},
    {PacketChat, 24, HandleUserChat},
    {PacketSystemChat, 16, HandleSystemChat},
    {PacketLoginComplete, 12, SendFirstRequests},
    {PacketCloseDraft, 16, HandleCloseDraftPacket},
};

} // namespace

void DispatchLoginServerPacket(ByteView packet)
{
    if (const auto handle = FindPacketHandler(handlers, packet))
        handle(packet);
}
