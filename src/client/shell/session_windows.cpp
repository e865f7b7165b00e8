#include "client/shell/session_windows.h"

#include "base/window_geometry.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "client/admin/administration_window.h"
#include "client/chat/clan_window.h"
#include "client/collection/collection_rows.h"
#include "client/collection/my_collection.h"
#include "client/collection/trading.h"
#include "client/decks/constructed_editor.h"
#include "client/draft/drafts.h"
#include "client/duel/duels.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/session/login_session.h"
#include "client/session/voice_chat.h"
#include "client/settings/ignore_list.h"
#include "client/settings/my_profile.h"
#include "client/settings/settings_window.h"
#include "client/shell/login_retry_window.h"
#include "client/shell/outer_main_window.h"
#include "client/shell/packet_dispatch.h"
#include "client/shell/pending_handoffs.h"
#include "client/shell/server_messages.h"
#include "client/shell/sign_in_window.h"
#include "client/shell/test_player.h"
#include "client/tournaments/my_games.h"
#include "client/update/updates.h"
#include "gfx/gfx_device.h"
#include "gui/form_layout.h"
#include "gui/redraw.h"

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
}

} // namespace

void SessionWindows::OpenSignIn()
{
    KillAllGUIObjects();
    FreeLater(LoadCardData());
    IndexCards();
    CreateOuterWindow();
    MainWindow->CreateGameWindows();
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

void SessionWindows::LoggedIn(ByteView)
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
        Autobot->StartPlaying();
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
