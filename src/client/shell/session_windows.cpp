#include "client/shell/session_windows.h"

#include "base/localised_text.h"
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
#include "client/settings/ignore_list.h"
#include "client/settings/my_profile.h"
#include "client/settings/settings_window.h"
#include "client/shell/login_retry_window.h"
#include "client/shell/outer_main_window.h"
#include "client/shell/packet_dispatch.h"
#include "client/shell/pending_handoffs.h"
#include "client/shell/sign_in_window.h"
#include "client/shell/test_player.h"
#include "client/tournaments/my_games.h"
#include "client/update/updates.h"
#include "gfx/gfx_device.h"
#include "gui/redraw.h"
#include "gui/simple_dialog.h"

void SessionWindows::OpenSignIn()
{
    KillAllGUIObjects();
    FreeLater(LoadCardData());
    LoadPlayFormats();
    InitAlphabetizedIndex();
    OuterMainWindow = new ValdrinOuterMainWindow;
    GUIObjList.push_back(OuterMainWindow);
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
    new GUISimpleDialogBox(
        OuterMainWindow,
        {
            .Title = GetString("Message Window"),
            .Text = GetString("Cannot establish a connection to the server. Either the server is "
                              "offline or you have lost your  connection to the internet. If the "
                              "server is offline, try again in a few minutes."),
            .Okay = DialogOnlyCloses,
            .Background = "backgrnd/menublue.tga",
        });
}

void SessionWindows::ShowRetryWindow(bool open)
{
    Destroy(retry_window_);
    if (!open)
        return;
    retry_window_ = new LoginRetryWindow;
    OuterMainWindow->AddChild(retry_window_);
    retry_window_->BringToFront();
    retry_window_->LayoutChildren();
    retry_window_->RedrawRegion();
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
    ApplyCustomWindow();
    CurGfxDevice->ResizeToWidthHeight(CustomWindowWidth, CustomWindowHeight);
    if (Session.AccountFlags & AccountHasSupplement) {
        AddExtraCardData();
        LoadPlayFormats();
        InitAlphabetizedIndex();
        MainWindow->ConstructedDeckEditor->ReloadCardDatabaseAndRefresh();
    }
    LoadCollectionOf(Session.MyName);
    if (!BeginUpdates())
        return;
    Destroy(MainWindow->SignIn);
    MainWindow->Room->LoggedIn();
    OpenAdministration();
    if (MainWindow->PrefsWindow)
        MainWindow->PrefsWindow->ShowAccount();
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
    // What the player has not read yet stays.
    std::vector<GUIObject*> kept;
    for (GUIObject* child : OuterMainWindow->EachChild()) {
        if (!(child->StateFlags & StateKeptAtSignIn))
            continue;
        child->DeleteFromParentsChildren();
        if (Modal == child)
            Modal = nullptr;
        kept.push_back(child);
    }
    OpenSignIn();
    for (GUIObject* child : kept)
        OuterMainWindow->AddChildToHead(child);
    if (!lost)
        return;
    new GUISimpleDialogBox(
        OuterMainWindow,
        {
            .Title = GetString("Disconnect Notification Window"),
            .Text = GetString("@WYou have lost your connection to the server. If the server is "
                              "down, you should try reconnecting in a few minutes."),
            .Okay = DialogOnlyCloses,
        });
    ActivateWindowAndOrBeep(nullptr, "sounds/announce.wav");
}
