#include "client/admin/administration_window.h"

#include "client/admin/admin_forms.h"
#include "client/admin/status_lists.h"
#include "client/main_window.h"
#include "gfx/gfx_device.h"
#include "gui/tab_list.h"
#include "gui/text_box.h"
#include "net/packet_frames.h"
#include "session/login_session.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int ticks_between_requests = 10;
constexpr size_t longest_log_line = 255;

} // namespace

AdministrationWindow::AdministrationWindow(uint32_t account_flags)
    : GUIGroupWindow(0, 0, 0, 0), GameServers(new StatusListWindow(GameServerList)),
      LoginServers(new StatusListWindow(LoginServerList)), Users(new UserListAdminWindow),
      LogBox(new GUITextBox(0, 0, 300, 300, {255, 255, 255})), QueueSize(new DBQueueSizeWindow)
{
    Icon = CurGfxDevice->LoadTexture("icons/ladmin.tga");
    LogBox->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");

    AddChild(GameServers);
    AddChild(LoginServers);
    AddChild(Users);
    if (account_flags & AccountIsAdministrator)
        AddChild(account_form_ = new AccountCreationWindow);
    AddChild(LogBox);
    if (account_flags & AccountReplaysAnyGame)
        AddChild(replay_form_ = new GameRequestorWindow("replay game", PacketReplayGame));
    if (account_flags & AccountIsAdministrator)
        AddChild(restore_form_ = new GameRequestorWindow("restore game", PacketWatchGame));
    AddChild(QueueSize);
}

void AdministrationWindow::LayoutChildren()
{
    const bool shows_last_line = LogBox->IsScrolledToBottom();
    if (Width != arranged_width_ || Height != arranged_height_)
        ArrangeWindows();
    GUIGroupWindow::LayoutChildren();
    if (shows_last_line)
        LogBox->ScrollToBottom();
}

// The forms stand at the left and the lists beside them. The log has the lower half of the page,
// or what they leave of it.
void AdministrationWindow::ArrangeWindows()
{
    constexpr int forms_width = 240, account_height = 275, request_height = 45, queue_height = 60;
    constexpr int users_width = 550, servers_width = 510; // at which all columns show
    arranged_width_ = Width;
    arranged_height_ = Height;

    const int log_top =
        std::max(Height - Height / 2, account_height + request_height + queue_height);
    LogBox->PlaceAt({0, log_top, Width, std::max(Height - 1 - log_top, 0)});

    int y = 0;
    if (account_form_) {
        account_form_->PlaceAt({0, y, forms_width, account_height});
        y += account_height;
    }
    if (replay_form_)
        replay_form_->PlaceAt({0, y, forms_width / 2, request_height});
    if (restore_form_)
        restore_form_->PlaceAt({forms_width / 2, y, forms_width / 2, request_height});
    if (replay_form_ || restore_form_)
        y += request_height;
    QueueSize->PlaceAt({0, y, forms_width, queue_height});

    // The servers stand beside the users where there is room, else below them.
    const int room = Width - forms_width;
    const bool beside = room >= users_width + servers_width;
    Users->PlaceAt(
        {forms_width, 0, beside ? std::max(room / 2, users_width) : room,
         beside ? log_top : log_top / 2});
    const int left = forms_width + (beside ? Users->Width : 0), top = beside ? 0 : Users->Height;
    const int middle = (top + log_top) / 2;
    GameServers->PlaceAt({left, top, Width - left, middle - top});
    LoginServers->PlaceAt({left, middle, Width - left, log_top - middle});
}

void AdministrationWindow::HandleTimerTick()
{
    if (Flags & FlagDisabled)
        return;
    if (status_countdown_ > 0) {
        --status_countdown_;
    } else {
        status_countdown_ = ticks_between_requests;
        Session.HandleDatagramToLoginServer(Packet(PacketServerStatusRequest));
        if (!std::exchange(has_asked_for_users_, true) || Users->AutoRefresh)
            Session.HandleDatagramToLoginServer(Packet(PacketUserListRequest));
    }
    GUIGroupWindow::HandleTimerTick();
}

void AdministrationWindow::TakePacket(ByteView packet)
{
    if (PacketType(packet) == PacketAdminLog)
        AddLogText(ByteReader(packet));
    GameServers->SetDataFromPacket(packet);
    LoginServers->SetDataFromPacket(packet);
    Users->SetDataFromPacket(packet);
    QueueSize->SetDataFromPacket(packet);
}

void AdministrationWindow::AddLogText(ByteReader packet)
{
    const uint32_t size = packet.At(12).U32();
    for (const uint8_t byte : packet.Raw(packet.Count(size, 1))) {
        if (byte == '\n') {
            LogBox->AddLineAtBottom(std::exchange(log_line_, {}));
            LogBox->ScrollToBottom();
        } else if (byte != '\r' && log_line_.size() < longest_log_line) {
            log_line_ += char(byte);
        }
    }
}

void OpenAdministration()
{
    if (!(Session.AccountFlags & AccountHasAdminPage))
        return;
    auto* const page = new AdministrationWindow(Session.AccountFlags);
    page->Disable();
    MainWindow->AdminWindow = page;
    MainWindow->AddChild(page);
    MainWindow->Tabs->AddSubWindow(page);
}

void HandleAdminPacket(ByteView packet)
{
    if (MainWindow && MainWindow->AdminWindow)
        MainWindow->AdminWindow->TakePacket(packet);
}
