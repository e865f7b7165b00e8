#include "client/chat/buddy_list.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "base/ticks.h"
#include "client/chat/user_actions.h"
#include "client/chat/user_lists.h"
#include "client/chat/user_menus.h"
#include "client/chat/user_texts.h"
#include "client/outer_main_window.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/form_layout.h"
#include "gui/pop_up_menu.h"
#include "gui/time_compare.h"
#include "gui/toolkit_messages.h"
#include "net/packet_types.h"
#include "session/login_session.h"

namespace {

constexpr int status_column = 2;
constexpr int seconds_between_requests = 5 * 60;

// Who is logged in comes first or last, which the colour and the first letter tell.
int LoggedTimeCompare(const TextLine& a, const TextLine& b)
{
    const auto start = [](const TextLine& line) {
        return LowerCase(GetNthField(status_column, line.Text).substr(0, 3));
    };
    const int order = ColumnSortDir ? start(b).compare(start(a)) : start(a).compare(start(b));
    return order ? order : TimeCompare(a, b);
}

ListedUser UserOf(const TextLine& line)
{
    const auto id = uint32_t(line.Data);
    const std::string& bare_name = *std::static_pointer_cast<std::string>(line.OwnedBlock);
    std::string name = bare_name;
    UpdateNameStringPrivilege(name, uint16_t(line.Data4));
    return {.ID = id, .Name = NameWithID(name, id), .BareName = bare_name};
}

} // namespace

BuddyListWindow::BuddyListWindow(int x, int y, int w, int h)
    : GUIFramedWindow(x, y, w, h, GetString("My buddies"), TitleBar::Minimise),
      table_(new ColumnarTextBox(LeftBorder, TopBorder, 0, 0)),
      help_(AddAHelpButton(0, 0, 100, "file:webhelp/buddy_list.htm"))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    MinExtraWidth = 160;
    MinExtraHeight = 100;
    table_->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    table_->AddColumn("Buddy name", 120);
    table_->AddColumn("Rating", 64);
    table_->AddColumn("Status", 440, LoggedTimeCompare);
    AddChild(table_);
    AddChild(help_);
    BuddyListWindow::LayoutChildren();
}

void BuddyListWindow::UpdateBuddyList(const std::vector<Buddy>& buddies)
{
    ColumnarSettings settings;
    table_->SaveSettings(settings, &TextLine::Data);
    table_->BeginUpdate();
    table_->ClearText();
    for (const Buddy& buddy : buddies) {
        TextLine* const line = table_->AddLineAtBottom(BuddyRow(buddy), buddy.ID);
        line->Data2 = buddy.Status;
        line->Data4 = buddy.Privilege;
        line->OwnedBlock = std::make_shared<std::string>(buddy.Name);
    }
    table_->EndUpdate();
    table_->RestoreSettings(settings, &TextLine::Data);

    if (buddies.empty()) {
        Log("BUDDYLOG UpdateBuddyList called with 0 buddys");
        GUIFramedWindow::UnMinimize();
        Disable();
    } else if (Flags & FlagDisabled && !IsMinimized()) {
        ShowInFront(Parent, this);
    }
    RedrawRegion();
    UpdateNamesInChatWindows();
}

void BuddyListWindow::RemoveBuddy(uint32_t user_id)
{
    table_->DeleteLine(table_->FindLineByUserData(user_id));
    UpdateNamesInChatWindows();
}

bool BuddyListWindow::IsABuddy(uint32_t user_id) const
{
    return table_->FindLineByUserData(user_id);
}

void BuddyListWindow::RefreshWhenDue()
{
    const uint32_t now = GetTimerCount();
    if (IsMinimized() || now - last_request_ <= uint32_t(seconds_between_requests * Second))
        return;
    last_request_ = now;
    if (!table_->Lines().empty())
        RequestBuddies();
}

void BuddyListWindow::UnMinimize()
{
    if (IsMinimized())
        RequestBuddies();
    GUIFramedWindow::UnMinimize();
}

void BuddyListWindow::LayoutChildren()
{
    PlaceButtons(*this, {help_}, {.Right = 3, .Bottom = 3, .Between = 0});
    table_->Width = Inside().Width;
    table_->Height = help_->Y - 2 - table_->Y;
    GUIFramedWindow::LayoutChildren();
}

bool BuddyListWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageLineRightPressed: {
        const auto& line = *static_cast<const TextLine*>(message.P4);
        const uint32_t mask = BuddyMenu(StandingOf(uint32_t(line.Data)), uint16_t(line.Data2));
        const int x = table_->X + int(message.P1), y = table_->Y + int(message.P2);
        CreateUserListMenu(this, x, y, mask)->UserValue = line.Data;
        return true;
    }
    case MessageLineDoubleClicked: {
        const auto& line = *static_cast<const TextLine*>(message.P4);
        return DoUserAction(
            line.Data2 ? UserActionPrivateChat : UserActionLeaveMessage, UserOf(line));
    }
    case MessageMenuChosen: {
        // The list may have come anew while the menu was open.
        const TextLine* const line = table_->FindLineByUserData(message.P2);
        if (line && !DoUserAction(int(message.P1), UserOf(*line)))
            Log("message not found in buddymsg menu select....");
        return true;
    }
    }
    return GUIFramedWindow::HandleMessage(message);
}

bool IsABuddy(uint32_t user_id)
{
    const BuddyListWindow* const list = OuterMainWindow->BuddyList;
    return list && list->IsABuddy(user_id);
}

void RequestBuddies()
{
    Session.HandleDatagramToLoginServer(Packet(PacketBuddyStatusRequest));
}

void HandleBuddyList(ByteView packet)
{
    Log("BUDDYLOG BuddyStatusPacket Received!!!");
    BuddyListWindow* window = OuterMainWindow->BuddyList;
    if (!window) {
        Log("BUDDYLOG Creating BuddyListWindow");
        OuterMainWindow->BuddyList = window = new BuddyListWindow(120, 60, 660, 260);
        OuterMainWindow->AddChild(window);
        window->Minimize();
    }
    window->UpdateBuddyList(ReadBuddies(packet));
    if (window->Flags & FlagDisabled && !window->IsMinimized())
        Log("BUDDYLOG buddywindow disabled AFTER buddy status update!!!");
}

void RefreshBuddiesWhenDue()
{
    if (OuterMainWindow->BuddyList && !Session.SecondsToReconnect())
        OuterMainWindow->BuddyList->RefreshWhenDue();
}
