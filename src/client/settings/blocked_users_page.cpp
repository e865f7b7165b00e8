#include "client/settings/blocked_users_page.h"

#include "client/chat/ignore_list.h"
#include "client/main_window.h"
#include "client/settings/settings_window.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"

namespace {

constexpr int message_unblock = 0x40000073;
constexpr int list_x = 4, list_y = 40;

} // namespace

void DisplayIgnoreList()
{
    if (MainWindow && MainWindow->PrefsWindow)
        MainWindow->PrefsWindow->Page(SettingsPage::BlockedUsers)->RestoreSettings();
}

IgnoreUsersWindow::IgnoreUsersWindow()
    : IgnoreUsersWindow(
          new GUIButton(0, 0, ButtonWidth, "Unblock", message_unblock, ButtonStyle::Red))
{
}

IgnoreUsersWindow::IgnoreUsersWindow(GUIButton* unblock)
    : SettingsPageWindow("icons/iblocked.tga", "file:webhelp/block_user.htm", unblock),
      unblock_(unblock), list_(new GUITextBox(list_x, list_y, 1, 1, SelectionOnParchment))
{
    okay_->HelpString = "Save these changes";
    unblock_->HelpString = "Remove user from list ";
    list_->ShadowDepth = 8;
    list_->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    AddChild(list_);
}

void IgnoreUsersWindow::RestoreSettings()
{
    list_->BeginUpdate();
    list_->ClearText();
    for (const IgnoredUser& user : IgnoreList)
        list_->AddLineAtBottom(user.Name, user.UserID);
    list_->EndUpdate();
    CheckRemoveButtonStatus();
}

std::vector<uint32_t> IgnoreUsersWindow::SelectedUsers() const
{
    std::vector<uint32_t> user_ids;
    for (const TextLine* line : list_->Lines())
        if (line->Selected)
            user_ids.push_back(uint32_t(line->Data));
    return user_ids;
}

void IgnoreUsersWindow::CheckRemoveButtonStatus()
{
    SelectedUsers().empty() ? unblock_->Disable() : unblock_->Enable();
    Redraw();
}

bool IgnoreUsersWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case message_unblock:
        if (const std::vector<uint32_t> user_ids = SelectedUsers(); !user_ids.empty())
            RemoveFromIgnoreList(user_ids);
        [[fallthrough]];
    case MessageLinePressed:
    case MessageNoLinePressed:
    case MessageLineSelectedByKey:
        CheckRemoveButtonStatus();
        return true;
    default:
        return SettingsPageWindow::HandleMessage(message);
    }
}

void IgnoreUsersWindow::LayoutChildren()
{
    list_->Width = Width - 2 * list_x;
    list_->Height = Height - list_y - okay_->Height - 15;
    SettingsPageWindow::LayoutChildren();
}

void IgnoreUsersWindow::DrawTexts(int x, int y) const
{
    constexpr std::string_view text =
        "@W@zYou won't receive chats, challenges, or trade requests from blocked users.";
    MedFont->Print(x + (Width - MedFont->TextWidth(text)) / 2, y + 5, text);
}
