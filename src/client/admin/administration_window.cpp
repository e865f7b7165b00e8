#include "client/admin/administration_window.h"

#include "client/admin/admin_forms.h"
#include "client/admin/status_lists.h"
#include "client/main_window.h"
#include "client/session/login_session.h"
#include "gfx/gfx_device.h"
#include "gui/tab_list.h"
#include "gui/text_box.h"
#include "net/packet_frames.h"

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
        AddChild(new AccountCreationWindow);
    AddChild(LogBox);
    if (account_flags & AccountReplaysAnyGame)
        AddChild(replay_form_ = new GameRequestorWindow(600, "replay game", PacketReplayGame));
    if (account_flags & AccountIsAdministrator)
        AddChild(restore_form_ = new GameRequestorWindow(800, "restore game", PacketWatchGame));
    AddChild(QueueSize);
}

void AdministrationWindow::LayoutChildren()
{
    const bool shows_last_line = LogBox->IsScrolledToBottom();
    LogBox->Width = Width;
    LogBox->Height = Height / 2;
    LogBox->Y = Height - 1 - LogBox->Height;
    KeepWindowsInside();
    GUIGroupWindow::LayoutChildren();
    if (shows_last_line)
        LogBox->ScrollToBottom();
}

void AdministrationWindow::KeepWindowsInside()
{
    // The restore form, when it has to come in from the right, pushes its neighbour along.
    if (replay_form_ && restore_form_ && replay_form_->Y == restore_form_->Y &&
        restore_form_->X + restore_form_->Width > Width) {
        const int room = Width - restore_form_->Width;
        replay_form_->X = std::min(replay_form_->X, room - replay_form_->Width);
    }
    for (GUIObject* child : Children())
        child->ClampToBorders();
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
