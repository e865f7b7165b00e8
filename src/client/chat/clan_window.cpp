#include "client/chat/clan_window.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/chat/chat_panel.h"
#include "client/chat/user_lists.h"
#include "client/chat/user_texts.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "net/packet_types.h"
#include "session/login_session.h"
#include "session/number_packets.h"

bool MaximizeClanWin = false;

namespace {

// The player has said yes. P1 the member's id.
constexpr int message_drop_member = 0x40000470, message_promote_member = 0x40000472;

} // namespace

ClanInfoWindow::ClanInfoWindow(uint32_t clan_id)
    : GUIFramedWindow(0, 0, 550, 500, GetString("My Clan"), TitleBar::Minimise),
      Chat(new GUIUnFramedChatBox(10, 10, 50, 100, CHAT_CLAN))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    MinExtraWidth = 300;
    MinExtraHeight = 250;
    Chat->ChannelID = clan_id;
    MainField = Chat->InputLine;
    AddChild(Chat);
    ClanInfoWindow::LayoutChildren();
}

bool ClanInfoWindow::IsCaptain() const
{
    const TextLine* const own = Chat->UserList->FindLineByUserData(Session.MyUserID);
    return own && own->Data2 & UserIsCaptain;
}

bool ClanInfoWindow::AlreadyInClan(uint32_t user_id) const
{
    return Chat->UserList->FindLineByUserData(user_id);
}

void ClanInfoWindow::DoClanAction(int code, const ListedUser& user)
{
    const auto ask = [this](const std::string& question, int yes, uint32_t about_user) {
        AskToConfirm({.Text = question, .Yes = yes, .Target = this, .P1 = about_user});
    };
    const std::string name = WithPaleColours(user.Name);
    switch (code) {
    case UserActionPromote: {
        const std::string question =
            GetFormat("Are you sure you want to make [%s]@W the new captain? This will result in "
                      "losing your status as clan captain.");
        ask(SPrintF(question, name), message_promote_member, user.ID);
        break;
    }
    case UserActionKickFromClan: {
        const std::string question = GetFormat("Are you sure you want to kick [%s]@W from clan?");
        ask(SPrintF(question, name), message_drop_member, user.ID);
        break;
    }
    case UserActionDropFromClan: {
        const std::string question = GetString("Are you sure you wish to drop from clan?");
        ask(question, message_drop_member, Session.MyUserID);
        break;
    }
    case UserActionInviteToClan: // the server fills in the names
        Session.HandleDatagramToLoginServer(
            Packet(PacketClanInvite).U32(user.ID).U32(Chat->ChannelID).At(53));
        break;
    }
}

void ClanInfoWindow::LayoutChildren()
{
    constexpr int margin = 2;
    const Area inside = Inside();
    Chat->PlaceAt(
        {inside.X + margin, inside.Y + margin, inside.Width - 2 * margin,
         inside.Height - 2 * margin});
    GUIFramedWindow::LayoutChildren();
}

bool ClanInfoWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != message_drop_member && message.Code != message_promote_member)
        return GUIFramedWindow::HandleMessage(message);
    const PacketKind type =
        message.Code == message_drop_member ? PacketClanDrop : PacketClanPromote;
    Session.HandleDatagramToLoginServer(
        Packet(type).U32(Chat->ChannelID).U32(uint32_t(message.P1)));
    return true;
}

void ShowClanMembers(uint32_t clan_id, const UserListRecord& list)
{
    ClanInfoWindow* window = MainWindow->ClanInfo;
    bool has_news = false;
    if (!window) {
        MainWindow->ClanInfo = window = new ClanInfoWindow(clan_id);
        if (!list.ClanName.empty())
            window->Title = list.ClanName;
        MainWindow->AddChild(window);
        window->Minimize();
    } else if (window->Chat->ChannelID == clan_id) {
        has_news = window->Chat->UserList->Lines().size() != list.Users.size();
    } else {
        return;
    }
    UnpackUserList(*window->Chat, list);
    if (std::exchange(MaximizeClanWin, false) || has_news)
        window->UnMinimize();
}

void HandleClanInvitation(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t clan_id = reader.At(16).U32();
    const std::string inviter = reader.Text(30), clan = reader.Text();
    CallAndAsk({
        .Text =
            SPrintF(GetFormat("%s invites you to join clan\"%s\". Do you accept?"), inviter, clan),
        .Yes = MessageAcceptClan,
        .No = MessageDeclineClan,
        .P1 = intptr_t(clan_id),
    });
    if (!MainWindow->ClanInfo)
        MaximizeClanWin = true;
}

void AnswerClanInvitation(const GUIMessage& answer)
{
    const bool accepted = answer.Code == MessageAcceptClan;
    SendNumber(accepted ? PacketClanAccept : PacketClanReject, uint32_t(answer.P1));
}

void HandleDroppedFromClan(ByteView)
{
    Destroy(MainWindow->ClanInfo);
    Announce({.Text = GetString("You have been dropped from your clan.")});
}
