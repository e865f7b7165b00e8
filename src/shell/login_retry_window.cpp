#include "shell/login_retry_window.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/toolkit_messages.h"
#include "session/login_session.h"

LoginRetryWindow::LoginRetryWindow()
    : GUIFramedWindow(200, 200, 300, 200, GetString("Login Attempt Window")),
      cancel_button_(AddAButton(0, 0, -1, MessageCloseWindow, StandardCancel))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    AddChild(cancel_button_);
}

void LoginRetryWindow::LayoutChildren()
{
    cancel_button_->X = Width - RightBorder - 4 - cancel_button_->Width;
    cancel_button_->Y = Height - BottomBorder - 4 - cancel_button_->Height;
    GUIFramedWindow::LayoutChildren();
}

void LoginRetryWindow::DrawChildren(int x, int y)
{
    GUIFramedWindow::DrawChildren(x, y);
    std::string text = GetString(" @WAttempting to re-connect...");
    if (const int seconds = Session.SecondsToRetry(); seconds >= 1)
        text = SPrintF(
            GetFormat("@WServers are currently at maximum capacity.\nWill try to reconnect in %d "
                      "seconds."),
            seconds);
    MedFont->Print(x + 10, y + 30, text);
}

void LoginRetryWindow::HandleTimerTick()
{
    GUIFramedWindow::HandleTimerTick();
    const int seconds = Session.SecondsToRetry();
    if (std::exchange(seconds_shown_, seconds) != seconds)
        RedrawRegion();
}

bool LoginRetryWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageCloseWindow)
        return GUIFramedWindow::HandleMessage(message);
    Session.CancelRetry();
    return true;
}
