// Every packet of the login line, cut at every length, against the whole client.

#include "client/chat/chat_panel.h"
#include "client/lobby/room_intake.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "gui/simple_dialog.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::Not;

namespace {

constexpr size_t header_size = 12;
constexpr uint16_t first_room = 100;

struct Sample {
    PacketKind Type;
    size_t Size;           // of a whole one
    bool HasNumber = true; // so its header alone is too short
    ByteWriter Start = {}; // what must make sense for the handler to go on
};
constexpr bool no_number = false;

const Sample samples[] = {
    {PacketUserListStart, 12, no_number},
    {PacketUserListEntry, 80},
    {PacketClanRequest, 52},
    {PacketClanDrop, 12, no_number},
    {PacketGameServerListStart, 12, no_number},
    {PacketGameServerListEntry, 40},
    {PacketClanInvite, 56},
    {PacketIgnoreList, 246},
    {PacketShowFirstTab, 12, no_number},
    {PacketHandoff, 556, true, ByteWriter().Raw(address)},
    {PacketNotice, 18, true, ByteWriter().U8(0)},
    {PacketGameTableStatus, 120},
    {PacketCancelGame, 20},
    {PacketGameOver, 40},
    {PacketTeamInvite, 24},
    {PacketChannelUsers, 80, true, ByteWriter().U32(first_room).U32(CHAT_ROOM).U32(54).U8(false)},
    {PacketRoomContents, 40, true,
     ByteWriter().U32(16).U32(0).U16(first_room).U8(RoomFragment::Head)},
    {PacketChallenge, 62},
    {PacketDeckNotLegal, 28},
    {PacketChangeRoom, 16},
    {PacketDatabaseQueue, 16},
    {PacketCollectionMismatch, 12, no_number},
    {PacketCardsAdded, 34, true, ByteWriter().U8(1).U8(2)},
    {PacketCardsRemoved, 20},
    {PacketLimitedCards, 3124},
    {PacketLoadingCollection, 12, no_number},
    {PacketResumeQuestion, 28},
    {PacketAdjourn, 20},
    {PacketGameListPart, 310},
    {PacketBye, 16},
    {PacketRatings, 24, no_number},
    {PacketCloseDeckEditor, 16},
    {PacketGameListComplete, 12, no_number},
    {PacketGameListChange, 306},
    {PacketTradeMarks, 34},
    {PacketTradeRequest, 64},
    {PacketTournamentStatus, 32},
    {PacketDeckTimeUp, 16},
    {PacketTradeState, 42},
    {PacketTradeClosed, 48},
    {PacketPaymentRequest, 86},
    {PacketTradeCacheCheck, 64},
    {PacketPrizeOffer, 60},
    {PacketBuddyStatus, 80},
    {PacketStoredMessage, 22, true, ByteWriter().U32(7).Text("A: @W")},
    {PacketServerQuestion, 20},
    {PacketChatSound, 26},
    {PacketDrawOffer, 20},
    {PacketLoginServerListStart, 12, no_number},
    {PacketLoginServerListEntry, 40},
    {PacketVoiceChatStarted, 20},
    {PacketVoiceChatEnded, 16},
    {PacketPersonalStats, 44},
    {PacketTeamDeckState, 44},
    {PacketTeamDeckInfo, 90},
    {PacketAdminLog, 24},
    {PacketTeamLandSwap, 32},
    {PacketLoginAccepted, 12, no_number},
    {PacketChat, 30},
    {PacketSystemChat, 20},
    {PacketLoginComplete, 12, no_number},
    {PacketCloseDraft, 16},
    {PacketAcknowledge, 16, true, ByteWriter().U32(0)},
};

class CutPacketsTest : public testing::Test {
protected:
    using Sender = void (practice::Server::*)(const ByteWriter&);

    // With the administration's tab, so that its packets are read too.
    Player player{{.Server = {"--account", "0x188"}}};
    Sender send = &practice::Server::SendToAll;

    // Zeros make every count and text empty; ones make the counts too large and the texts endless.
    void SendCuts(const Sample& sample, uint8_t filler)
    {
        Bytes whole = Packet(sample.Type).Raw(sample.Start.Written()).Written();
        whole.resize(sample.Size, filler);
        for (size_t size = header_size; size <= whole.size(); ++size)
            (player.TheServer().*send)(ByteWriter().Raw(ByteView(whole).first(size)));
        player.Settle();
        for (GUISimpleDialogBox* box : player.All<GUISimpleDialogBox>())
            Destroy(box);
    }

    void ExpectHeaderAloneWasJudged(const Sample& sample, const std::string& log)
    {
        const std::string line = StringPrintF("packet %d of 12 bytes is too short", sample.Type);
        EXPECT_EQ(log.find(line) != log.npos, sample.HasNumber) << line;
    }

    void SendAllThatKeepTheLine()
    {
        for (const uint8_t filler : {0, 1})
            for (const Sample& sample : samples)
                SendCuts(sample, filler);
        const std::string log = player.ClientLog();
        for (const Sample& sample : samples)
            ExpectHeaderAloneWasJudged(sample, log);
    }

    // The client leaves the line for each of these, and comes back on a new one.
    void SendRedirectAndBusy(const std::function<void()>& await_return)
    {
        const Sample leaving[] = {
            {PacketRedirect, 18, true, ByteWriter().U16(login_port).Raw(address)},
            {PacketServersBusy, 12, no_number},
        };
        for (const Sample& sample : leaving) {
            const size_t log_ins = player.ServerGot(PacketLogIn).size();
            SendCuts(sample, 0);
            player.Until([&] { return player.ServerGot(PacketLogIn).size() > log_ins; });
            await_return();
            ExpectHeaderAloneWasJudged(sample, player.ClientLog());
        }
    }
};

TEST_F(CutPacketsTest, ASignedInPlayerOutlivesThemAll)
{
    player.SignIn();
    SendAllThatKeepTheLine();
    SendCuts({PacketLoginAck, 532}, 1);
    SendCuts({PacketEncryptionKey, 40}, 1);
    EXPECT_THAT(player.ClientLog(), HasSubstr("packet 2 of 531 bytes is too short"));
    EXPECT_THAT(player.ClientLog(), Not(HasSubstr("packet 2 of 532")));
    EXPECT_TRUE(Session.IsConnected());
    EXPECT_EQ(Session.MyName, "tester");

    SendRedirectAndBusy([&] { player.Until([] { return Session.IsLoggedIn; }); });

    // The rights of his account go with him.
    EXPECT_TRUE(MainWindow->AdminWindow);
    Session.LogOut();
    player.Settle();
    EXPECT_EQ(Session.AccountFlags, 0u);
    EXPECT_EQ(Session.MyUserID, 0u);
}

TEST_F(CutPacketsTest, SoDoesOneWhoWaitsToBeLetIn)
{
    player.TheServer().StepTime = 10s;
    send = &practice::Server::SendBeforeLogIn;
    player.TryToSignIn();
    SendRedirectAndBusy([] {});
    SendAllThatKeepTheLine();
    SendCuts({PacketEncryptionKey, 13}, 1);
    SendCuts({PacketLoginAck, 531}, 1);
    EXPECT_THAT(player.ClientLog(), HasSubstr("packet 2 of 531 bytes is too short"));
    EXPECT_FALSE(Session.IsLoggedIn);

    player.Until([] { return Session.IsLoggedIn; });
    EXPECT_EQ(Session.MyName, "tester");
    EXPECT_FALSE(MainWindow->SignIn);
}

} // namespace
