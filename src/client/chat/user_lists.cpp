#include "client/chat/user_lists.h"

#include "base/diff_script.h"
#include "base/fail.h"
#include "base/log.h"
#include "base/text.h"
#include "client/chat/buddy_list.h"
#include "client/chat/chat_panel.h"
#include "client/chat/clan_window.h"
#include "client/chat/ignore_list.h"
#include "client/chat/user_texts.h"
#include "client/collection/trading.h"
#include "client/duel/duels.h"
#include "gui/text_box.h"
#include "session/login_session.h"
#include "session/packet_table.h"
#include "session/test_player.h"

#include <algorithm>

namespace {

constexpr size_t longest_record = 32767; // that differences may give
constexpr size_t name_size = 128;        // with its end

const char* NameColour(uint8_t flags, bool in_clan)
{
    if (in_clan)
        return flags & UserIsAbsent ? "@A" : "@K";
    return flags & UserIsRed ? "@R" : flags & UserIsYellow ? "@y" : "@K";
}

std::string LineText(const UserListEntry& user, bool in_clan)
{
    std::string text = NameColour(user.Flags, in_clan);
    StrAppend(text, FitText(user.Name, name_size).Text);
    if (in_clan && user.Flags & UserIsCaptain)
        StrAppend(text, " -@RCaptain");
    text = NameWithID(text, user.ID);
    if (user.Flags & UserIsAway)
        StrAppend(text, "{z}");
    UpdateNameStringPrivilege(text, user.Privilege);
    return text;
}

// The ids in the first lines that are seen. There are several, since some of them may leave.
std::vector<intptr_t> TopUsers(const GUITextBox& box)
{
    constexpr size_t count = 5;
    std::vector<intptr_t> ids;
    const std::vector<TextLine*>& lines = box.Lines();
    for (size_t i = box.FirstDisplayedVerticalElement(); i < lines.size() && ids.size() < count;
         ++i)
        ids.push_back(lines[i]->Data);
    return ids;
}

GUIUnFramedChatBox* PanelFor(const UserListPacket& packet)
{
    if (packet.ChannelType != CHAT_TRADE)
        return FindChatPanel(packet.ChannelType, packet.ChannelID);
    // There is one trade at a time, whatever the server calls its channel.
    const auto trade =
        std::ranges::find(ChatWindowArray, CHAT_TRADE, &GUIUnFramedChatBox::ChannelType);
    return trade == ChatWindowArray.end() ? nullptr : *trade;
}

// The record that a room's packet carries or implies. Nothing when its differences are damaged.
std::optional<Bytes> NewRoomRecord(const UserListPacket& packet, ByteView last)
{
    const ByteView data = packet.Data.first(std::min<size_t>(packet.DataSize, packet.Data.size()));
    if (!packet.IsDifference)
        return Bytes(data.begin(), data.end());
    if (data.size() < packet.DataSize)
        return {};
    return ApplyDiffs2(last, data, longest_record);
}

// True when a line has changed.
bool MarkNames(const GUITextBox& list)
{
    bool changed = false;
    for (TextLine* line : list.Lines()) {
        std::string text = KillEndSymbols(line->Text, "sf");
        if (IsABuddy(uint32_t(line->Data)))
            StrAppend(text, BuddyMark);
        if (IsUserOnIgnoreList(uint32_t(line->Data)))
            StrAppend(text, BlockedMark);
        changed |= text != line->Text;
        line->Text = std::move(text);
    }
    return changed;
}

UserListRecord ListOfPlayerAlone()
{
    return {.Users = {{Session.MyName, Session.MyUserID, 0, uint16_t(Session.AccountFlags)}}};
}

} // namespace

UserListRecord ReadUserList(ByteView record)
{
    UserListRecord list;
    ByteReader reader(record);
    for (int count = reader.U16(); count > 0; --count) {
        UserListEntry user = {reader.Text(), reader.U32(), reader.U8(), reader.U16()};
        if (!reader.Ok())
            return list;
        list.Users.push_back(std::move(user));
    }
    if (reader.Ok())
        list.ClanName = reader.Text();
    return list;
}

std::optional<UserListPacket> ReadUserListPacket(ByteView packet)
{
    ByteReader reader(packet);
    const UserListPacket read = {
        .ChannelID = reader.At(12).U32(),
        .ChannelType = reader.U32(),
        .DataSize = reader.U32(),
        .IsDifference = reader.U8() != 0,
        .UpdateID = reader.U8(),
        .Data = reader.Raw(reader.Left()),
    };
    return reader.Ok() ? std::optional(read) : std::nullopt;
}

void UnpackUserList(GUIUnFramedChatBox& panel, const UserListRecord& list)
{
    GUITextBox& box = *panel.UserList;
    const auto selected = std::ranges::find(box.Lines(), true, &TextLine::Selected);
    const intptr_t selected_id = selected == box.Lines().end() ? -1 : (*selected)->Data;
    const std::vector<intptr_t> top_users = TopUsers(box);

    box.BeginUpdate();
    box.ClearText();
    for (const UserListEntry& user : list.Users) {
        const std::string text = LineText(user, panel.ChannelType == CHAT_CLAN);
        TextLine* const line = panel.AddUser(text, user.Name, user.ID, user.Flags, user.Privilege);
        line->Selected = line->Data == selected_id;
        if (panel.ChannelType == CHAT_TRADE)
            NameTradePartner(user.ID, user.Name);
        if (Autobot)
            Autobot->SeeUser(user.Name, user.ID);
    }
    box.Sort();
    box.EndUpdate();

    for (const intptr_t id : top_users) {
        if (const TextLine* const line = box.FindLineByUserData(id)) {
            box.SetTopLine(line);
            break;
        }
    }
}

void HandleUserList(ByteView bytes)
{
    const std::optional<UserListPacket> packet = ReadUserListPacket(bytes);
    if (!packet)
        return LogShortPacket(bytes);
    if (packet->ChannelType == CHAT_CLAN) {
        ShowClanMembers(packet->ChannelID, ReadUserList(packet->Data));
    } else if (GUIUnFramedChatBox* const panel = PanelFor(*packet)) {
        if (packet->ChannelType == CHAT_DUEL && DuelIsReplayed(packet->ChannelID))
            UnpackUserList(*panel, ListOfPlayerAlone());
        else if (packet->ChannelType != CHAT_ROOM)
            UnpackUserList(*panel, ReadUserList(packet->Data));
        else if (panel->DiffNewState(*packet))
            UnpackUserList(*panel, ReadUserList(panel->last_list_));
    }
    UpdateNamesInChatWindows();
}

bool GUIUnFramedChatBox::DiffNewState(const UserListPacket& packet)
{
    if (packet.UpdateID == last_update_id_)
        return false;
    if (packet.IsDifference && last_update_id_ < 0)
        Fail("Got a diff packet for user list in room %d with no last state!", int(ChannelID));
    std::optional<Bytes> record = NewRoomRecord(packet, last_list_);
    if (!record) {
        Log("the differences for the user list of room %u are damaged", ChannelID);
        return false;
    }
    last_list_ = std::move(*record);
    last_update_id_ = packet.UpdateID;
    return true;
}

void UpdateNamesInChatWindows()
{
    for (const GUIUnFramedChatBox* panel : ChatWindowArray) {
        GUITextBox& list = *panel->UserList;
        if (!MarkNames(list))
            continue;
        list.RecalcHorizontalElements();
        list.LayoutChildren();
    }
}
