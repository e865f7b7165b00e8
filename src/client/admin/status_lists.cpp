#include "client/admin/status_lists.h"

#include "base/localised_text.h"
#include "client/chat/user_actions.h"
#include "client/chat/user_menus.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/form_layout.h"
#include "gui/toolkit_messages.h"
#include "net/packet_frames.h"
#include "session/login_session.h"

#include <optional>

// What tells one list from another.
struct StatusList {
    struct Column {
        const char* Title = nullptr; // null behind the last one
        int Width = 0;
    };
    struct Row {
        std::string Text;
        uint32_t UserID = 0;
    };

    const char* Title;
    Column Columns[5];
    PacketKind ClearType, RowType;
    std::optional<Row> (*ReadRow)(ByteReader packet);
};

namespace {

constexpr int message_refresh = 0x4000DB26, message_auto_refresh = 0x4000DB27;

std::optional<StatusList::Row> ReadGameServer(ByteReader packet)
{
    const std::string address = AddressText(packet.At(12).Array<4>());
    if (!packet.U8())
        return std::nullopt;
    const int load = packet.At(18).U16(); // in hundredths
    const int games = packet.U16();
    return {{StringPrintF("%s&%d.%02d&%d", address.c_str(), load / 100, load % 100, games)}};
}

std::optional<StatusList::Row> ReadLoginServer(ByteReader packet)
{
    const std::string address = AddressText(packet.At(12).Array<4>());
    const std::string is_private = GetString(packet.U8() ? "Yes" : "No");
    const int users = packet.At(18).U16();
    const int port = packet.U16();
    const int most_users = packet.At(24).I32();
    return {{SPrintF("%s&%d&%d&%s&%d", address, users, most_users, is_private, port)}};
}

std::optional<StatusList::Row> ReadUser(ByteReader packet)
{
    const uint32_t id = packet.At(12).U32();
    const std::string name = CellText(packet.At(20).Text(30));
    const std::string address = AddressText(packet.Array<4>());
    const std::string server = AddressText(packet.Array<4>());
    const int ping = packet.At(60).I32();
    return {{SPrintF("%s&%d&%s&%s&%d", name, id, address, server, ping), id}};
}

// clang-format off
constexpr StatusList user_list = {
    "Logged in users",
    {{"Name", 70}, {"UID", 50}, {"IP Address", 150}, {"Login Server", 150}, {"Ping (ms)", 100}},
    PacketUserListStart, PacketUserListEntry, ReadUser};

} // namespace

const StatusList GameServerList = {
    "Active Game Servers",
    {{"IP Addr", 100}, {"Load Avg.", 100}, {"# Games", 100}},
    PacketGameServerListStart, PacketGameServerListEntry, ReadGameServer};

const StatusList LoginServerList = {
    "Active Login Servers",
    {{"IP Addr", 100}, {"# Users.", 100}, {"Max Users.", 100}, {"Private", 100}, {"Port", 100}},
    PacketLoginServerListStart, PacketLoginServerListEntry, ReadLoginServer};
// clang-format on

StatusListWindow::StatusListWindow(const StatusList& kind)
    : GUIFramedWindow(0, 0, 0, 0, GetString(kind.Title)),
      List(new ColumnarTextBox(LeftBorder, TopBorder, 0, 0)), kind_(kind)
{
    List->Font = MedFont;
    List->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    for (const auto& [title, width] : kind.Columns)
        if (title)
            List->AddColumn(GetString(title), width);
    AddChild(List);
}

void StatusListWindow::SetDataFromPacket(ByteView packet)
{
    if (PacketType(packet) == kind_.ClearType) {
        List->ClearText();
        List->CheckNeedScrollBars();
    } else if (PacketType(packet) == kind_.RowType) {
        if (const std::optional<StatusList::Row> row = kind_.ReadRow(ByteReader(packet)))
            List->AddLineAtBottom(row->Text, row->UserID);
    }
}

void StatusListWindow::LayoutChildren()
{
    List->Width = Inside().Width;
    List->Height = std::max(ListBottom() - TopBorder, 0);
    GUIFramedWindow::LayoutChildren();
}

UserListAdminWindow::UserListAdminWindow()
    : StatusListWindow(user_list), refresh_(new GUIButton(0, 0, -1, "Refresh", message_refresh)),
      auto_refresh_(new GUIToggleButton(LeftBorder + 5, 0, message_auto_refresh, &AutoRefresh))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    List->SortBy(0, 1);
    refresh_->HelpString = GetString("Refresh");
    refresh_->Flags |= FlagShowDisabled;
    AddChild(refresh_);
    AddChild(auto_refresh_);
}

int UserListAdminWindow::ListBottom() const
{
    return refresh_->Y - 4;
}

void UserListAdminWindow::LayoutChildren()
{
    PlaceButtons(*this, {refresh_}, {.Right = 4, .Bottom = 2, .Between = 0});
    auto_refresh_->Y = refresh_->Y + 2;
    StatusListWindow::LayoutChildren();
}

void UserListAdminWindow::DrawChildren(int x, int y)
{
    MedFont->Print(
        x + auto_refresh_->X + auto_refresh_->Width + 2, y + auto_refresh_->Y + 1,
        GetString("@WUse Auto Refresh"));
    StatusListWindow::DrawChildren(x, y);
}

void UserListAdminWindow::OpenMenu(const TextLine& row, int x, int y)
{
    picked_id_ = uint32_t(row.Data);
    picked_name_ = GetNthField(0, row.Text);
    CreateUserListMenu(this, List->X + x, List->Y + y, AdministratorsMenu(StandingOf(picked_id_)));
}

bool UserListAdminWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageLineRightPressed:
        OpenMenu(*static_cast<const TextLine*>(message.P4), int(message.P1), int(message.P2));
        return true;
    case MessageMenuChosen:
        return DoUserAction(int(message.P1), {picked_id_, picked_name_, picked_name_});
    case message_refresh:
        Session.HandleDatagramToLoginServer(Packet(PacketUserListRequest));
        return true;
    case message_auto_refresh:
        AutoRefresh ? refresh_->Disable() : refresh_->Enable();
        return true;
    }
    return StatusListWindow::HandleMessage(message);
}

DBQueueSizeWindow::DBQueueSizeWindow() : GUIFramedWindow(0, 0, 0, 0, GetString("DB Queue Depth:"))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
}

void DBQueueSizeWindow::SetDataFromPacket(ByteView packet)
{
    if (PacketType(packet) != PacketDatabaseQueue)
        return;
    depth_ = ByteReader(packet).At(12).I32();
    Redraw();
}

void DBQueueSizeWindow::DrawChildren(int x, int y)
{
    const std::string text = SPrintF("@R%d", depth_);
    LargeFont->Print(x + (Width - LargeFont->TextWidth(text)) / 2, y + TopBorder, text);
    GUIFramedWindow::DrawChildren(x, y);
}
