#include "shell/session_windows.h"

#include "base/window_geometry.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "client/admin/administration_window.h"
#include "client/chat/clan_window.h"
#include "client/chat/ignore_list.h"
#include "client/collection/collection_rows.h"
#include "client/collection/my_collection.h"
#include "client/collection/own_collection_window.h"
#include "client/collection/trading.h"
#include "client/decks/constructed_editor.h"
#include "client/draft/drafts.h"
#include "client/duel/duels.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "client/settings/settings_window.h"
#include "client/tournaments/my_games.h"
#include "client/update/updates.h"
#include "gfx/gfx_device.h"
#include "gui/form_layout.h"
#include "gui/redraw.h"
#include "gui/tab_list.h"
#include "session/login_session.h"
#include "session/my_profile.h"
#include "session/number_packets.h"
#include "session/test_player.h"
#include "session/voice_chat.h"
#include "shell/login_retry_window.h"
#include "shell/packet_dispatch.h"
#include "shell/server_messages.h"
#include "shell/sign_in_window.h"

namespace {

// The sign-in window has a size of its own; from here on it is the player's.
void TakePlayersWindow()
{
    ApplyCustomWindow();
    CurGfxDevice->ResizeToWidthHeight(CustomWindowWidth, CustomWindowHeight);
}

// What is worked out from the cards, whenever these have changed.
void IndexCards()
{
    LoadPlayFormats();
    InitAlphabetizedIndex();
}

void AddSupplement()
{
    AddExtraCardData();
    IndexCards();
    MainWindow->ConstructedDeckEditor->ReloadCardDatabaseAndRefresh();
}

void CreateOuterWindow()
{
    OuterMainWindow = new ValdrinOuterMainWindow;
    GUIObjList.push_back(OuterMainWindow);
    LayOutScreen(); // boxes open in its middle
}

// They show the cards, which must have been loaded. The lobby gets its tab when the player is in.
void CreateFirstTabs()
{
    ValdrinMainWindow& main = *MainWindow;
    main.SignIn = new SignInWindow(&main);
    main.Room = new RoomWindow(&main);
    main.Collection = new OwnCollectionWindow(&main);
    main.ConstructedDeckEditor = new ConstructedEditorWindow;
    main.AddChild(main.ConstructedDeckEditor);
    main.Tabs->AddSubWindow(main.SignIn);
    main.Tabs->AddSubWindow(main.ConstructedDeckEditor);
    main.Tabs->AddSubWindow(main.Collection);
    main.SignIn->Enable();
}

// The test player goes to the room where it plays.
void StartPlaying()
{
    constexpr uint16_t playing_room = 110, joining_room = 103;
    const int flags = Autobot->Flags;
    if (!(flags & (RobotInfo::Plays | RobotInfo::Joins | RobotInfo::HasPartner)))
        return;
    const bool only_joins = flags & RobotInfo::Joins && !(flags & RobotInfo::Plays);
    SendNumber(PacketChangeRoom, only_joins ? joining_room : playing_room);
    if (!(flags & RobotInfo::Plays))
        return;
    for (int i = 0; i < NAutoBotGames; ++i)
        Autobot->AskForGame();
}

} // namespace

void SessionWindows::OpenSignIn()
{
    KillAllGUIObjects();
    FreeLater(LoadCardData());
    IndexCards();
    CreateOuterWindow();
    CreateFirstTabs();
    LoadLastLoginCollection();
    LayOutScreen();
}

void SessionWindows::RedrawSignInStatus()
{
    if (MainWindow && MainWindow->SignIn)
        MainWindow->SignIn->Redraw();
}

void SessionWindows::ShowNoConnection()
{
    ShowNoConnectionNotice();
}

void SessionWindows::ShowRetryWindow(bool open)
{
    Destroy(retry_window_);
    if (!open)
        return;
    retry_window_ = new LoginRetryWindow;
    ShowInFront(OuterMainWindow, retry_window_);
}

bool SessionWindows::WantsToLogIn()
{
    if (!Autobot || !Autobot->SignsInAgainAndAgain())
        return true;
    Autobot->StartWaiting();
    return false;
}

void SessionWindows::LoggedIn()
{
    TakePlayersWindow();
    if (MainWindow->PrefsWindow)
        MainWindow->PrefsWindow->ShowAccount();
    if (Session.AccountFlags & AccountHasSupplement)
        AddSupplement();
    LoadCollectionOf(Session.MyName);
    if (!BeginUpdates())
        return;
    OpenAdministration();
    Destroy(MainWindow->SignIn);
    MainWindow->Room->LoggedIn();
    if (MainWindow->PrefsWindow)
        MainWindow->PrefsWindow->BringToFront(); // of the windows that came with the log-in
    LayOutScreen();
    if (Autobot)
        StartPlaying();
}

void SessionWindows::HandlePacket(ByteView packet)
{
    DispatchLoginServerPacket(packet);
}

// One line for each subject that keeps something of a session outside its windows.
void SessionWindows::EndSession()
{
    EndVoiceChat();
    EndAllHandOffs();
    CloseDuelLines();
    CloseAllDrafts();
    FlushCollection();
    ForgetTradeRequests();
    CloseGamesList();
    IgnoreList.clear();
    MyProfile = {};
    MaximizeClanWin = false;
}

void SessionWindows::ReturnToSignIn(bool lost)
{
    const std::vector<GUIObject*> notices = TakeOutUnreadNotices();
    OpenSignIn();
    for (GUIObject* notice : notices)
        OuterMainWindow->AddChildToHead(notice);
    if (lost)
        ShowDisconnectNotice();
}
