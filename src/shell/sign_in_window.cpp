#include "shell/sign_in_window.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/focus.h"
#include "gui/fonts.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "gui/web_pages.h"
#include "session/login_session.h"
#include "session/test_player.h"

#include <algorithm>

namespace {

enum : int { MessageLogOn = 0x400F4240, MessageNewAccount = 0x400F4279 };

constexpr int label_height = 22; // above each field

// By SignInStep.
constexpr const char* step_texts[] = {
    "",
    "Attempting to connect to login server at",
    "Connection established, sending login information to ",
    "Loading your card collection",
    "Login accepted, please wait",
    "Login complete!",
};

} // namespace

SignInWindow::SignInWindow(GUIObject* parent)
    : GUIBackdropWindow(
          CurGfxDevice->LoadTexture("signscrn/signin2.png"), parent->LeftBorder, parent->TopBorder),
      name_field_(AddField(309)), password_field_(AddField(372))
{
    Icon = CurGfxDevice->LoadTexture("icons/isign.tga");
    ShadowDepth = 15;
    Flags |= FlagRaisedBevel;
    password_field_->IsPassword = true;
    name_field_->NextTabObject = password_field_;
    password_field_->NextTabObject = name_field_;

    constexpr int y = 238, width = 120;
    auto* const log_on = new GUIButton(178, y, width, "Log On", MessageLogOn, ButtonStyle::Okay);
    log_on->HelpString = "Log on to Valdrin Dorure";
    AddChild(log_on);
    AddChild(new GUIButton(306, y, width, "New Account", MessageNewAccount));
    AddChild(new GUIHelpButton(435, y, width, "file:webhelp/sign_in.htm"));
    parent->AddChild(this);
    BringToFront();
}

GUIStringGadget* SignInWindow::AddField(int y)
{
    auto* const field = new GUIStringGadget(274, y, 180, MedFont->LineHeight + 5);
    AddChild(field);
    return field;
}

void SignInWindow::Enable()
{
    GUIBackdropWindow::Enable();
    OfferKeyboard(last_field_);
}

void SignInWindow::Disable()
{
    KeepCaret();
    GUIBackdropWindow::Disable();
}

// He comes back from another tab, or from a box that refuses his password, to where he was. While
// the client connects nothing has the keyboard, so a second Enter doesn't begin anew.
void SignInWindow::KeepCaret()
{
    for (GUIStringGadget* field : {name_field_, password_field_})
        if (KeyOwner ? KeyOwner == field : PlayerTypesIn(field))
            last_field_ = field;
    if (!KeyOwner && !IsHidden() && (Modal || !Session.IsConnected()))
        OfferKeyboard(last_field_);
}

void SignInWindow::LogOn(std::string_view name, std::string_view password)
{
    name_field_->Set(name);
    password_field_->Set(password);
    Session.LogOn(name, password);
}

bool SignInWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageEnter:
        if (message.P3 != static_cast<GUIObject*>(password_field_))
            return false;
        [[fallthrough]];
    case MessageLogOn:
        last_field_ = password_field_;
        password_field_->SelectAll(); // if it is refused, he types another
        OfferKeyboard(nullptr);
        return Session.LogOn(name_field_->Text(), password_field_->Text());
    case MessageNewAccount:
        ShowURL("file:webhelp/account.htm");
        return true;
    }
    return false;
}

void SignInWindow::HandleTimerTick()
{
    GUIBackdropWindow::HandleTimerTick();
    KeepCaret();
    if (Autobot && Autobot->SignsInAgainAndAgain()) {
        if (Autobot->NextSignInIsDue())
            LogOn(Autobot->UserName, Autobot->Password);
        Redraw();
    }
}

void SignInWindow::LayoutChildren()
{
    Width = Texture->Width;
    Height = Texture->Height;
    const Area room = Parent->Inside();
    X = std::max((room.Width - Width) / 2, room.X);
    Y = std::max((room.Height - Height) / 2, room.Y);
    GUIBackdropWindow::LayoutChildren();
}

void SignInWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    x += X;
    y += Y;
    const auto draw_label = [&](const GUIStringGadget& field, const char* text) {
        const std::string label = "@W@Z" + GetString(text);
        const int room = field.Width - LargeFont->TextWidth(label);
        LargeFont->Print(x + field.X + room / 2, y + field.Y - label_height, label);
    };
    draw_label(*name_field_, "User Name");
    draw_label(*password_field_, "Password");
    const int left = x + password_field_->X, top = y + password_field_->Y;
    if (Autobot && Autobot->SignsInAgainAndAgain())
        SmallFont->PrintF(
            left - 10, top + password_field_->Height + 25,
            GetFormat("@W@ZConnection attempt [%i], next retry: [%i]"), Autobot->Attempts + 1,
            Autobot->SecondsToNextSignIn());
    if (Session.SignInStatus == SignInStep::None)
        return;
    CurGfxDevice->CopyTMap(x + 84, y + 445, CurGfxDevice->LoadTexture("signscrn/ribbon.tga"));
    DrawProgress(left, top - label_height);
}

// What is being done, above a bar that grows and turns from red to green.
void SignInWindow::DrawProgress(int x, int y) const
{
    const int step = int(Session.SignInStatus), done = 50 * (step - 1);
    const int top = y + 120, bottom = y + 135;
    CurGfxDevice->ClearRegion(240, 240, 240, x, top, x + 200, bottom);
    CurGfxDevice->ClearRegion(200 - done, 10 + done, 10, x, top, x + done, bottom);

    std::string text = "@Z@K" + GetString(step_texts[step]);
    if (Session.SignInStatus < SignInStep::LoadingCollection)
        text += " " + Session.NewServerAddress;
    CardTextRenderingFonts[2]->Print(x, y + 105, text);
}
