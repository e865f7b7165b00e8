#include "client/chat/chat_panel.h"
#include "client/chat/user_lists.h"
#include "client/chat/user_menus.h"
#include "client/chat/user_texts.h"
#include "gui/pop_up_menu.h"
#include "gui/text_box.h"

#include <algorithm>

// Clicks on the names in a chat panel.

namespace {

std::string_view WithoutColour(std::string_view text)
{
    return text.substr(std::min<size_t>(2, text.size()));
}

const TextLine& FirstPiece(const GUITextBox& box, const TextLine& line)
{
    auto piece = std::ranges::find(box.Lines(), &line);
    while ((*piece)->Continuation)
        --piece;
    return **piece;
}

// These do nothing when the user has left the list while the menu was open.
bool NeedsLine(int code)
{
    constexpr int actions[] = {
        UserActionLeaveMessage, UserActionPrivateChat, UserActionPromote, UserActionKickFromClan,
        UserActionInviteToClan, UserActionKick,        UserActionMute,
    };
    return std::ranges::find(actions, code) != std::end(actions);
}

} // namespace

ListedUser GUIUnFramedChatBox::UserOf(const GUITextBox& box, const TextLine& line) const
{
    ListedUser user = {.ID = uint32_t(line.Data), .ChannelType = ChannelType};
    if (&box == ChatText) {
        constexpr size_t longest_name = 62;
        const std::string_view text = FirstPiece(box, line).WholeText();
        const std::string_view name = WithoutColour(text).substr(0, longest_name);
        user.Name = NameWithID(name.substr(0, name.find('@')), user.ID);
        user.BareName = name.substr(0, name.find_first_of(":@"));
    } else {
        user.Name = ChannelType == CHAT_PRIVATE ? line.Text : WithoutColour(line.Text);
        user.BareName = *std::static_pointer_cast<std::string>(line.OwnedBlock);
    }
    return user;
}

bool GUIUnFramedChatBox::OpenUserMenu(GUITextBox* box, const TextLine& line, int x, int y)
{
    const bool in_game =
        ChannelType == CHAT_DUEL || ChannelType == CHAT_DRAFT || ChannelType == CHAT_GAME_TABLE;
    if (box == ChatText && (!line.Data || in_game))
        return false;
    menu_user_ = UserOf(*box, line);
    menu_list_ = box;
    const uint32_t mask = ChatUserMenu(
        StandingOf(menu_user_.ID), ChannelType, uint8_t(line.Data2), uint16_t(line.Data4));
    menu_ = CreateUserListMenu(this, box->X + x, box->Y + y, mask);
    return true;
}

void GUIUnFramedChatBox::DoMenuAction(int code)
{
    const TextLine* const line = menu_list_->FindLineByUserData(menu_user_.ID);
    if (!line && NeedsLine(code))
        return;
    if (code == UserActionPrivateChat)
        TalkTo(menu_user_, *line);
    else if (code == UserActionInviteToClan && ChannelType == CHAT_PRIVATE)
        DoUserAction(code, {.ID = ChannelID});
    else
        DoUserAction(code, menu_user_);
}

void GUIUnFramedChatBox::TalkTo(const ListedUser& user, const TextLine& line)
{
    const bool absent = ChannelType == CHAT_CLAN && line.Data2 & UserIsAbsent;
    if (user.ID)
        DoUserAction(absent ? UserActionLeaveMessage : UserActionPrivateChat, user);
}
