// The session or the program ends at the worst of times: with every kind of window open, or in one
// of the event loops that run inside the main one.
#include "base/files.h"
#include "base/process.h"
#include "base/window_geometry.h"
#include "card_views/card_popup.h"
#include "cards/card_database.h"
#include "client/admin/administration_window.h"
#include "client/chat/buddy_list.h"
#include "client/chat/clan_window.h"
#include "client/chat/ignore_list.h"
#include "client/chat/player_profile.h"
#include "client/chat/private_chat.h"
#include "client/chat/user_actions.h"
#include "client/child_process.h"
#include "client/collection/collection_files.h"
#include "client/collection/my_collection.h"
#include "client/collection/own_collection_window.h"
#include "client/collection/trade_window.h"
#include "client/collection/trading.h"
#include "client/decks/deck_helpers.h"
#include "client/draft/draft_window.h"
#include "client/duel/test_duel.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/games/game_requests.h"
#include "client/games/waiting_room.h"
#include "client/lobby/lobby_steps.h"
#include "client/purchase/payment_window.h"
#include "client/purchase/prize_window.h"
#include "client/settings/password_window.h"
#include "client/settings/settings_window.h"
#include "client/test_server.h"
#include "client/tournaments/my_games.h"
#include "client/tournaments/tournament_steps.h"
#include "client/update/download_queue.h"
#include "client/update/scripted_web.h"
#include "client/update/updates.h"
#include "client/wires.h"
#include "gfx/gfx_device.h"
#include "gfx/true_color_bitmap.h"
#include "gui/event_routing.h"
#include "gui/redraw.h"
#include "gui/simple_dialog.h"
#include "practice/server/serve_clans.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_deck_building.h"
#include "practice/server/serve_drafts.h"
#include "practice/server/serve_duels.h"
#include "practice/server/serve_purchases.h"
#include "session/my_profile.h"
#include "shell/sign_in_window.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace std::chrono_literals;
using namespace testing;

namespace {

constexpr uint32_t maribel = 901, isaude = 903, pemberly = 904, grumbold = 906, saffi = 907;
constexpr int card_of_the_supplement = 3030;
constexpr uint32_t unreachable_game = 8000;
constexpr char lost_notice[] = "You have lost your connection to the server.";
constexpr char secret[] = "My sideboard is all squirrels";
constexpr char slow_file[] = "webhelp/rumours.htm";

// Lets the test do something at each log-in, on the server's side.
struct Doorman : practice::Subject {
    using Subject::Subject;

    static Doorman& Join(Server& server)
    {
        server.Add<Doorman>();
        return server.Get<Doorman>();
    }
    void FillAccount(practice::User& user) override { user.Account.Flags |= MoreFlags; }
    void LoggedIn(practice::User&) override { AfterLogIn(); }

    uint32_t MoreFlags = 0;
    std::function<void()> AfterLogIn = [] {};
};

// The program runs in a process of its own, with its receive thread, and has to end in it.
class EndingsTest : public Test {
protected:
    // Fails after a sanitizer's report, too. Afterwards the player's folder is the running one.
    void RunProgram(const std::function<void()>& steps)
    {
        const int status = InChildProcess([&] {
            player.emplace(PlayerOptions{
                .Server = {"--account", "0x188", "--refuse-resume", "1"},
                .Folder = folder.Path(),
                .Width = 1280,
                .Height = 800,
                .ReceiveThread = true,
            });
            sockets_at_rest = FlushWires().size();
            steps();
            player->GiveUp("the program goes on");
        });
        std::filesystem::current_path(folder.Path());
        ASSERT_EQ(status, 0);
    }

    // Once the program has shut its line, the server reads what is left on it.
    void ExpectLogOutAtTheEnd(const std::function<void()>& more_expectations = [] {})
    {
        static const auto at_the_end = [=, this, shut = ExitCallback] {
            shut();
            Server& server = player->TheServer();
            const auto limit = std::chrono::steady_clock::now() + 20s;
            while (!server.SignedInUsers().empty() && std::chrono::steady_clock::now() < limit)
                server.Serve(0ns);
            EXPECT_EQ(PacketType(server.Arrivals.back().Packet), PacketLogOut);
            EXPECT_THAT(server.Log, Not(Contains(HasSubstr("after signing out"))));
            more_expectations();
        };
        ExitCallback = [] { at_the_end(); };
    }

    void ExpectOnlySignInAndNotice()
    {
        player->UntilShown(lost_notice);
        EXPECT_THAT(player->Boxes(), SizeIs(1));
        EXPECT_THAT(
            MainWindow->Tabs->SubWindows(),
            ElementsAre(
                MainWindow->SignIn.Get(), MainWindow->ConstructedDeckEditor.Get(),
                MainWindow->Collection.Get()));
        EXPECT_THAT(LooseWindows(), ElementsAre(Modal.Get()));
        EXPECT_EQ(FlushWires().size(), sockets_at_rest) << "a connection is left";
        player->Click("OK");
    }

    // The menus and framed windows that belong to no tab, also minimised ones.
    std::vector<GUIObject*> LooseWindows()
    {
        std::vector<GUIObject*> loose;
        for (const GUIObject* parent : {MainWindow->Parent, static_cast<GUIObject*>(MainWindow)})
            for (GUIObject* child : parent->Children())
                if (dynamic_cast<GUIFramedWindow*>(child) || dynamic_cast<GUIMenuObject*>(child))
                    loose.push_back(child);
        std::erase_if(loose, [](GUIObject* window) {
            return std::ranges::count(MainWindow->Tabs->SubWindows(), window);
        });
        return loose;
    }

    const TempFolder folder;
    std::optional<Player> player;
    size_t sockets_at_rest = 0;
};

class EverythingOpenTest : public EndingsTest {
protected:
    Server& server() { return player->TheServer(); }
    practice::User& me() { return *server().FindUser(Session.MyUserID); }
    const CardCollection& MyCardsAtServer()
    {
        return server().Get<practice::Collections>().Of(Session.MyUserID);
    }

    void SignIn(const char* name, uint32_t more_flags = 0)
    {
        server().Get<Doorman>().MoreFlags = more_flags;
        server().StepTime = 0ms;
        player->SignIn(name);
        player->Wait(2s);
        server().StepTime = 1h; // no game runs to its end
    }

    void OpenEverything()
    {
        BeginADownload();
        OpenWindowsOfPeople();
        OpenTabs();
        OpenGameMenu(*player);
        LetTheServerOpenTheRest();

        EXPECT_THAT(PlayWindows, SizeIs(2));
        EXPECT_THAT(DraftWindows, SizeIs(1));
        EXPECT_THAT(MainWindow->DraftEditors, SizeIs(1));
        EXPECT_TRUE(AmITrading());
        EXPECT_TRUE(MainWindow->AdminWindow);
        EXPECT_TRUE(HandoffPlayerAlreadyInList(unreachable_game));
        EXPECT_TRUE(SessionDownloads()->Head());
        ExpectOpen<
            GUIMenuObject, GameStatusWindow, ClanInfoWindow, BuddyListWindow,
            PlayerInformationWindow, GlobalPreferencesWindow, ChangePasswordWindow,
            PrizeRedemptionContainer, PaymentWindow, GUISimpleDialogBox>();
    }

    void BeginADownload()
    {
        std::vector<std::string>& asked = server().Get<ScriptedWeb>().Paths = {};
        SessionDownloads()->AddNewDownload({slow_file});
        player->Until([&] { return !asked.empty() && asked.back().ends_with(slow_file); });
    }

    // He also leaves his traces in chats and lists.
    void OpenWindowsOfPeople()
    {
        player->Type(std::string(secret) + "\n");
        EXPECT_TRUE(player->Shows(secret));
        OpenMyGames(*player);
        AddToBuddyListByID(saffi);
        BlockUserByID(grumbold);
        server().Get<practice::Clans>().Invite(me(), *practice::FindResident(isaude));
        player->Settle();
        player->Click("Yes");
        player->Click("My buddies");
        OpenPrivateChat({maribel, "Maribel", "Maribel"}, OpenedBy::Player);
        player->Type(std::string(secret) + "\n");
        OpenSettings(SettingsPage::Account);
        player->Settle();
        player->Click("Change Password");
        InfoByID(isaude);
        RequestNewGame({GameTypeSealed, PlayFormatTwoPlayers, MatchFormatDuel}, "", [](bool) {});
        player->Settle();
        ExpectOpen<GameListWindow>(); // it goes behind other tabs with the lobby
        EXPECT_TRUE(IsABuddy(saffi) && IsUserOnIgnoreList(grumbold) && !MyGames().empty());
    }

    void OpenTabs()
    {
        using Role = practice::ToyGame::Player;
        auto& building = server().Get<practice::DeckBuilding>();
        building.Begin(me(), server().NewGameID(), GameTypeSealed, building.SealedCards());
        server().Get<practice::Drafts>().Start(
            me(), server().NewTournamentID(), GameTypeBoosterDraft, {me().ID, maribel, saffi});
        RequestTradeByID(pemberly, "Pemberly");
        for (const Role role : {Role::Watches, Role::Plays}) {
            server().Get<practice::Duels>().Start(me(), role);
            player->Settle();
        }
    }

    void LetTheServerOpenTheRest()
    {
        player->ServerSends(
            practice::HandoffPacket({.Address = address, .Port = 1, .GameID = unreachable_game}));
        server().Get<practice::Purchases>().OfferPrizes(me(), 40);
        server().Get<practice::Purchases>().DemandTickets(me(), 1);
        player->ServerSends(Packet(PacketServerQuestion).U32(7).Text("Are you still there?"));
    }

    template <class... Windows>
    void ExpectOpen()
    {
        const auto expect = [](const auto& shown, const std::type_info& kind) {
            EXPECT_THAT(shown, SizeIs(1)) << kind.name();
        };
        (expect(player->All<Windows>(), typeid(Windows)), ...);
    }

    void CutTheLineBriefly()
    {
        const auto before = CurGfxDevice->ScreenCapture();
        const size_t resumes = player->ServerGot(PacketReconnect).size();
        server().RefusesResume = false;
        server().CutLines();
        player->UntilInRealTime([&] {
            return player->ServerGot(PacketReconnect).size() > resumes && Session.IsConnected();
        });
        server().RefusesResume = true;
        Need_Redraw = true;
        player->Settle();
        EXPECT_TRUE(CurGfxDevice->ScreenCapture()->RGBData == before->RGBData);
    }

    void LoseTheSession()
    {
        server().CutLines();
        ExpectOnlySignInAndNotice();
        // The next log-in would hide what is left of these.
        EXPECT_THAT(IgnoreList, IsEmpty());
        EXPECT_EQ(MyProfile.RealName + MyProfile.Email + MyProfile.Comment, "");
    }

    void ExpectNothingOfAnotherPlayer()
    {
        EXPECT_THAT(
            MainWindow->Tabs->SubWindows(),
            ElementsAre(
                MainWindow->Room.Get(), MainWindow->ConstructedDeckEditor.Get(),
                MainWindow->Collection.Get(), MainWindow->AdminWindow.Get()));
        EXPECT_THAT(LooseWindows(), ElementsAre(WhenDynamicCastTo<BuddyListWindow*>(NotNull())));
        EXPECT_THAT(player->LinesOf(RoomChat(*player).ChatText), Not(Contains(HasSubstr(secret))));
        EXPECT_FALSE(FindChatPanel(CHAT_PRIVATE, maribel));
        EXPECT_FALSE(IsABuddy(saffi));
        EXPECT_FALSE(IsUserOnIgnoreList(grumbold));
        EXPECT_THAT(PInfoWins, IsEmpty());
        EXPECT_THAT(MyGames(), IsEmpty());
        EXPECT_FALSE(HandoffPlayerAlreadyInList(unreachable_game));
        EXPECT_EQ(MyCollection.UserName, me().Name);
        EXPECT_EQ(MyCollection.Digest(), MyCardsAtServer().Digest());
    }

    // It stands in his binder and in his deck when the card data are read anew.
    void TakeACardOfTheSupplement()
    {
        server().Get<practice::Collections>().Give(me().ID, {&card_of_the_supplement, 1});
        player->Wait(2s);
        ConstructedEditorWindow& editor = OpenDeckEditor(*player);
        player->Click(player->The<CardPopupWindow>()->DragBar->CloseGadget);
        player->DoubleClick(
            CardIn(*player, PoolOf(editor), CardnameFromId(card_of_the_supplement)));
        EXPECT_THAT(CardIDsOf(editor.Own->Deck.Main), ElementsAre(card_of_the_supplement));
        player->OpenTab(MainWindow->Room);
    }
};

TEST_F(EverythingOpenTest, ThreeSessionsAreLostAndTheFourthIsClosedThreads)
{
    constexpr struct {
        const char* Name;
        uint32_t Flags;
    } rounds[] = {{"ann", 0}, {"bea", AccountHasSupplement}, {"cyd", 0}};

    RunProgram([&] {
        Doorman::Join(server());
        ScriptedWeb::Join(server()).Answers["/" + std::string(slow_file)] = {
            "HTTP/1.1 200 OK\r\n\r\nIt is said that", false};
        sockets_at_rest = FlushWires().size();

        for (const auto& [name, flags] : rounds) {
            SCOPED_TRACE(name);
            SignIn(name, flags);
            ExpectNothingOfAnotherPlayer();
            if (flags & AccountHasSupplement)
                TakeACardOfTheSupplement();
            OpenEverything();
            CutTheLineBriefly();
            LoseTheSession();
        }

        SignIn("dot");
        ExpectNothingOfAnotherPlayer();
        OpenEverything();
        // Of two changes within a second, the later one is neither sent nor saved yet.
        for (const CardCopy& copy :
             std::vector(MyCollection.Copies().begin(), MyCollection.Copies().begin() + 2)) {
            MarkForTrade(copy.Serial, true);
            UpdateDirtyCollection();
        }
        player->Resize(900, 700);
        ExpectLogOutAtTheEnd([&] {
            EXPECT_THAT(practice::OfferOf(MyCardsAtServer()), SizeIs(2));
            EXPECT_EQ(ReadCollection(OwnCollectionFile("dot")), MyCardsAtServer().Copies());
        });
        player->CloseProgram();
    });
    ASSERT_FALSE(HasFailure());

    for (const std::string name : {"ann", "bea", "cyd", "dot"})
        EXPECT_THAT(ReadGamesFile(ReadRequiredFile("mygames." + name + ".dat")), SizeIs(40))
            << name;
    ReadCustomWindow();
    EXPECT_EQ(std::pair(CustomWindowWidth, CustomWindowHeight), std::pair(900, 700));
}

// The requester goes with the session. The deck that was to be saved stays in its autosave.
TEST_F(EndingsTest, WithTheFileRequesterOpenThreads)
{
    RunProgram([&] {
        const auto begin_to_save = [&] {
            player->SignIn();
            player->Wait(2s);
            Panel& pool = PoolOf(OpenDeckEditor(*player));
            player->DoubleClick(CardIn(*player, pool, "Island"));
            player->Click("Save");
            player->Type("Isl");
        };
        begin_to_save();
        player->TheServer().RefusesResume = true;
        player->TheServer().CutLines();
        ExpectOnlySignInAndNotice();
        EXPECT_EQ(OpenDeckEditor(*player).Own->Deck.Main.NCopies(), 1);

        begin_to_save();
        ExpectLogOutAtTheEnd();
        player->CloseProgram();
    });
    EXPECT_TRUE(std::filesystem::exists("autosave/unsaved.dec"));
}

TEST_F(EndingsTest, InTheFileCheckThreads)
{
    RunProgram([&] {
        // The check handles the first event that comes after the packet that accepts the log-in.
        static const auto is_checking = [] { return Session.IsLoggedIn && MainWindow->SignIn; };
        Doorman& doorman = Doorman::Join(player->TheServer());
        const auto sign_in_with = [&](const platform::Event& event) {
            doorman.AfterLogIn = [=] { platform::PostEvent(event); };
            player->TryToSignIn();
        };

        static Server& server = player->TheServer();
        AddWindozeMessageHandler([](const platform::Event& event) {
            if (is_checking() && std::holds_alternative<platform::MouseMoved>(event))
                server.CutLines();
        });
        sign_in_with(platform::MouseMoved{1, 1});
        ExpectOnlySignInAndNotice();

        ExpectLogOutAtTheEnd([] { EXPECT_TRUE(is_checking()); });
        sign_in_with(platform::CloseRequested());
    });
}

} // namespace
