#include "client/settings/account_page.h"

#include "client/settings/avatar_panel.h"
#include "client/settings/password_window.h"
#include "gui/buttons.h"
#include "session/login_session.h"
#include "session/number_packets.h"

namespace {

constexpr int message_change_password = 0x40000068;

} // namespace

UserPreferencesWindow::UserPreferencesWindow()
    : SettingsPageWindow("icons/iaccount.tga", "file:webhelp/acct_prefs.htm"),
      avatar_chooser_(new AvatarSelectionWindow),
      change_password_(new GUIButton(0, 0, 150, "Change Password", message_change_password))
{
    AddChild(avatar_chooser_);
    AddChild(change_password_);
}

// He comes back to a password that he has begun.
void UserPreferencesWindow::Enable()
{
    SettingsPageWindow::Enable();
    if (password_window_)
        password_window_->TakeKeyboard();
}

void UserPreferencesWindow::Apply()
{
    if (const std::optional<int> avatar = avatar_chooser_->Chosen()) {
        SendNumber(PacketSetAvatar, *avatar);
        Session.MyAvatar = *avatar;
    }
}

void UserPreferencesWindow::RestoreSettings()
{
    avatar_chooser_->ShowMyAvatar();
    Destroy(password_window_);
}

void UserPreferencesWindow::LayoutChildren()
{
    SettingsPageWindow::LayoutChildren();
    avatar_chooser_->X = (Width - avatar_chooser_->Width) / 2;
    avatar_chooser_->Y = 30;
    change_password_->X = (Width - change_password_->Width) / 2;
    change_password_->Y = okay_->Y - okay_->Height - 25;
}

bool UserPreferencesWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != message_change_password)
        return SettingsPageWindow::HandleMessage(message);
    if (!password_window_)
        password_window_ = new ChangePasswordWindow(this);
    return true;
}
