#include "client/shell/session_windows.h"

#include "base/localised_text.h"
#include "base/window_geometry.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "client/main_window.h"
#include "client/session/login_session.h"
#include "client/shell/login_retry_window.h"
#include "client/shell/outer_main_window.h"
#include "client/shell/sign_in_window.h"
#include "client/shell/test_player.h"
#include "client/shell/voice_chat_window.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gui/redraw.h"
#include "gui/simple_dialog.h"

void SessionWindows::OpenSignIn()
{
    KillAllGUIObjects();
    FreeLater(LoadCardData());
    LoadPlayFormats();
    OuterMainWindow = new ValdrinOuterMainWindow;
    GUIObjList.push_back(OuterMainWindow);
    MainWindow->CreateGameWindows();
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

void SessionWindows::LoggedIn()
{
    ApplyCustomWindow();
    CurGfxDevice->ResizeToWidthHeight(CustomWindowWidth, CustomWindowHeight);
    if (Session.AccountFlags & AccountHasSupplement) {
        AddExtraCardData();
        LoadPlayFormats();
    }
    Destroy(MainWindow->SignIn);
    LayOutScreen();
    if (Autobot)
        Autobot->StartPlaying();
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

void SessionWindows::ShowNotice(const ServerNotice& notice)
{
    const bool only_repeats =
        notice.TooBusy && notice.HelpLink.empty() && too_busy_box_ && Modal == too_busy_box_.Get();
    if (only_repeats)
        return;
    SimpleDialog message = {
        .Title = GetString("Message Window"),
        .Text = notice.Text,
        .Okay = DialogOnlyCloses,
    };
    if (!notice.HelpLink.empty())
        message.HelpPage = notice.HelpLink;
    auto* const box = new GUISimpleDialogBox(OuterMainWindow, message);
    if (notice.TooBusy) {
        too_busy_box_ = box;
        box->StateFlags |= StateKeptAtSignIn;
    }
    ActivateWindowAndOrBeep(nullptr, "sounds/announce.wav");
}

void SessionWindows::ShowTournament(const TournamentStatus& status)
{
    OuterMainWindow->ShowTournament(status);
}

void SessionWindows::AskQuestion(uint32_t number, const std::string& text)
{
    auto* const question = new GUISimpleDialogBox(
        OuterMainWindow, {
                             .Title = GetString("Message Window"),
                             .Text = text,
                             .Yes = MessageServerQuestionYes,
                             .No = DialogOnlyCloses,
                             .Target = MainWindow.Get(),
                             .P1 = intptr_t(number),
                         });
    ActivateWindowAndOrBeep(question, "sounds/challeng.wav");
}

void SessionWindows::OpenVoiceChat(uint32_t user_id, const std::string& name)
{
    // Whoever the player is talking with stays the one who hears them.
    if (OuterMainWindow->VoiceWindow)
        return;
    OuterMainWindow->VoiceWindow = new VoiceChatStatusWindow(name, user_id);
    OuterMainWindow->AddChildToHead(OuterMainWindow->VoiceWindow);
    LayOutScreen();
}

void SessionWindows::CloseVoiceChat(uint32_t user_id)
{
    VoiceChatStatusWindow* const window = OuterMainWindow->VoiceWindow;
    if (!window || window->PeerID != user_id)
        return;
    Destroy(window);
    LayOutScreen();
    ActivateWindowAndOrBeep(nullptr, "sounds/challeng.wav");
}
