#pragma once

#include "client/chat/chat_panel.h"
#include "client/player.h"
#include "gui/buttons.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "hex.h"
#include "practice/server/serve_channels.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

constexpr uint32_t maribel = 901, torvald = 902, isaude = 903, oswin = 908;

// A player who has signed in, in a window with room for several chats.
struct ChatTest : testing::Test {
    ChatTest() { player.SignIn(); }

    // A chat that no subject of the server knows, with these users.
    static constexpr practice::Channel office = {CHAT_SYSTEM, 77};
    GUIUnFramedChatBox* OpenOffice(const std::vector<UserListEntry>& users = {})
    {
        player.ServerSends(Packet(PacketSystemChat).U32(office.ID).Text("Office"));
        player.ServerSends(practice::ChannelUsersPacket(office, {users}));
        return FindChatPanel(office.Type, office.ID);
    }

    // The partner writes first.
    GUIUnFramedChatBox*
    WriteInPrivate(uint32_t id, const std::string& name, const std::string& text)
    {
        player.ServerSends(
            practice::ChatPacket({CHAT_PRIVATE, id}, id, practice::SpokenLine(name, text)));
        return FindChatPanel(CHAT_PRIVATE, id);
    }

    // The entries that a right click offers. The menu is closed again.
    Player::Texts MenuOf(const Spot& name)
    {
        player.RightClick(name);
        const std::vector<GUIMenuObject*> menus = player.All<GUIMenuObject>();
        if (menus.empty())
            return {};
        const Player::Texts entries = player.ShownTexts(menus[0]);
        player.Click(Spot::OnScreen(1, 1));
        return entries;
    }

    void Choose(const Spot& name, const std::string& entry)
    {
        player.RightClick(name);
        player.Click(Spot(entry).In(player.The<GUIMenuObject>()));
    }

    // What follows the header in the last packet of a type that the server got.
    Bytes LastSent(PacketKind type) const
    {
        const std::vector<Bytes> packets = player.ServerGot(type);
        return packets.empty() ? Bytes() : Bytes(packets.back().begin() + 12, packets.back().end());
    }

    Player player{{.Width = 1000, .Height = 700}};
};
