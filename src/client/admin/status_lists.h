#pragma once

#include "base/bytes.h"
#include "gui/framed_window.h"

class ColumnarTextBox;
class GUIToggleButton;
class TextLine;
struct StatusList;

// The windows of the administrator's page that show how the service is. Each is given all of the
// page's packets, whole, and takes its own.

extern const StatusList GameServerList, LoginServerList;

// A table that the server empties with one packet and fills with one packet a row.
class StatusListWindow : public GUIFramedWindow {
public:
    explicit StatusListWindow(const StatusList& kind);

    ColumnarTextBox* const List;

    void SetDataFromPacket(ByteView packet);
    void LayoutChildren() override;

protected:
    ~StatusListWindow() override = default;

    virtual int ListBottom() const { return Height - BottomBorder; }

private:
    const StatusList& kind_;
};

// Who is logged in. A right press on a user opens his menu.
class UserListAdminWindow : public StatusListWindow {
public:
    UserListAdminWindow();

    int AutoRefresh = 0; // the page then asks for the list with each status

    void DrawChildren(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~UserListAdminWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
    int ListBottom() const override;

private:
    void OpenMenu(const TextLine& row, int x, int y);

    GUIButton* const refresh_;
    GUIToggleButton* const auto_refresh_;

    // Whom the menu is about: his row may go while it is open.
    uint32_t picked_id_ = 0;
    std::string picked_name_;
};

// How many entries wait for the database.
class DBQueueSizeWindow : public GUIFramedWindow {
public:
    DBQueueSizeWindow();

    void SetDataFromPacket(ByteView packet);
    void DrawChildren(int x, int y) override;

protected:
    ~DBQueueSizeWindow() override = default;

private:
    int32_t depth_ = 0;
};
