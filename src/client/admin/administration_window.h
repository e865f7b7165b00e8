#pragma once

#include "base/bytes.h"
#include "gui/backdrop_window.h"

class DBQueueSizeWindow;
class GUITextBox;
class StatusListWindow;
class UserListAdminWindow;

// The administrator's page: the servers, the users, a log, and the forms that his account allows.
// While it is shown it asks for the servers' status again and again. Main thread only.
class AdministrationWindow : public GUIGroupWindow {
public:
    explicit AdministrationWindow(uint32_t account_flags);

    // Children
    StatusListWindow *const GameServers, *const LoginServers;
    UserListAdminWindow* const Users;
    GUITextBox* const LogBox;
    DBQueueSizeWindow* const QueueSize;

    void TakePacket(ByteView packet);

    void HandleTimerTick() override;
    void LayoutChildren() override;

protected:
    ~AdministrationWindow() override = default;

private:
    void AddLogText(ByteReader packet);
    void ArrangeWindows();

    // Children, or null
    GUIObject *account_form_ = nullptr, *replay_form_ = nullptr, *restore_form_ = nullptr;

    // While the page keeps this size, its windows stay where the player has put them.
    int arranged_width_ = 0, arranged_height_ = 0;

    int status_countdown_ = 0; // ticks
    bool has_asked_for_users_ = false;
    std::string log_line_; // as far as it has come
};

// At the log-in: gives an administrator the page, as the main window's last tab.
void OpenAdministration();

// From the login server. Without the page they are dropped.
void HandleAdminPacket(ByteView packet);
