#include "client/chat/chat_fixture.h"
#include "client/chat/chat_lines.h"
#include "client/chat/player_profile.h"
#include "client/chat/user_lists.h"
#include "client/child_process.h"
#include "client/outer_main_window.h"
#include "client/sounding_voices.h"
#include "damaged.h"
#include "gui/form_layout.h"
#include "gui/redraw.h"
#include "practice/server/serve_buddies.h"
#include "preferences/preferences.h"
#include "shell/packet_dispatch.h"
#include "sound/sound_effects.h"
#include "sound_card.h"
#include "temp_folder.h"

using practice::ChannelUsersPacket;
using practice::ChatPacket;
using testing::HasSubstr;

namespace {

constexpr practice::Channel room = {CHAT_ROOM, 4000};

GUIUnFramedChatBox* OpenRoom()
{
    auto* const frame = new GUIFramedChatBox(CHAT_ROOM, 0, 0, 400, 200, "", TitleBar::Plain);
    frame->Panel->ChannelID = room.ID;
    ShowInFront(OuterMainWindow, frame);
    return frame->Panel;
}

ByteWriter Sound(std::string_view name)
{
    return Packet(PacketChatSound).U32(room.ID).U32(room.Type).Text(name);
}

ByteWriter Differences()
{
    return Packet(PacketChannelUsers).U32(room.ID).U32(room.Type).U32(2).U8(1).U8(9).U16(0x008C);
}

TEST_F(ChatTest, NoDamagedPacketDoesHarm)
{
    constexpr std::string_view macros[] = {"Good luck"};
    OpenRoom()->Macros = macros;
    const UserListRecord list = {{{"Al", 5, 0x1F, 0x8003}, {"Bo", 6}}, "Owls"};
    player.ServerSends(ChannelUsersPacket(room, list));

    const struct {
        ByteWriter Good;
        void (*Handle)(ByteView) = DispatchLoginServerPacket;
    } cases[] = {
        {Packet(PacketClanRequest).U32(5).Text("Al", 30).Text("Owls")},
        {Packet(PacketClanInvite).U32(5).U32(500).Text("Al", 30).Text("Owls")},
        {Packet(PacketIgnoreList).U8(2).At(16).U32(15).U32(16).At(216).Text("Al", 60)},
        {Packet(PacketBuddyStatus).U8(1).U32(5).U32(9).U8(3).Text("Al").U16(1).U16(63).U16(2)},
        {Packet(PacketStoredMessage).U32(5).Text("Al: @WHello")},
        {practice::ProfilePacket({"Al", "Alan", "a@b", "Hi", "Owls", 1, 2, 3, 1, 9, 5, true})},
        {Packet(PacketSystemChat).U32(77).Text("Office")},
        {ChannelUsersPacket({CHAT_CLAN, 500}, list), HandleUserList},
        {Packet(PacketClanDrop)},
        {Differences(), HandleUserList},
        {ChannelUsersPacket(room, list, 1), HandleUserList},
        {ChatPacket(room, 5, "@gAl@K: @(T99) @(f1) @(p7) @[a@]"), HandleUserChat},
        {ChatPacket({CHAT_PRIVATE, 5}, 5, "@BAl@K: Hello"), HandleUserChat},
        {Sound("bell.wav"), HandleChatSoundPacket},
        {Packet(PacketChatMacro).At(20).U32(room.ID).U32(room.Type).U32(0).Text("Al"),
         HandleNewChatMacro},
        {Packet(PacketOldChatMacro).At(16).U32(room.ID).U32(room.Type).U32(0).Text("Al"),
         HandleOldChatMacro},
    };
    const std::vector<GUIObject*> lasting = OuterMainWindow->Children();
    for (const auto& [good, handle] : cases) {
        ForEachDamaged(good.Written(), 60, [&](const Bytes& packet) {
            if (PacketType(packet) != PacketType(good.Written()))
                return;
            // A list for another room would be a difference without a last list.
            if (ByteReader(packet).At(16).U32() == CHAT_ROOM && handle == HandleUserList &&
                ByteReader(packet).At(12).U32() != room.ID)
                return;
            const KeepDestroyed keep;
            handle(packet);
            GUIRedrawWindows();
            for (GUIObject* window : OuterMainWindow->EachChild())
                if (std::ranges::count(lasting, window) == 0)
                    Destroy(window);
        });
    }
    for (const char* logged :
         {"packet 72 of 25", "packet 159 of 19", "packet 164 of 27", "packet 184 of 40",
          "packet 218 of 23", "packet 222 of 31"})
        EXPECT_THAT(player.ClientLog(), HasSubstr(logged));
}

TEST(ChatEndTest, DifferencesWithoutAListEndTheProgram)
{
    const TempFolder folder;
    EXPECT_EQ(1, InChildProcess([&] {
                  Player player({.Folder = folder.Path()});
                  player.SignIn();
                  OpenRoom();
                  player.ServerSends(Differences());
              }));
    EXPECT_THAT(
        folder.Read("game.log"),
        HasSubstr("Got a diff packet for user list in room 4000 with no last state!"));
}

TEST(ChatSoundTest, OnlyAShownChatPlaysSoundsAndAPrivateOneRings)
{
    const SoundCard card; // nobody listens, so no sound ends
    card.PlugIn();
    Player player;
    player.SignIn();
    GUIFramedChatBox* const frame = OpenRoom()->Frame;
    const auto is_heard = [&](const ByteWriter& packet) {
        const int before = SoundingVoices();
        player.ServerSends(packet);
        return SoundingVoices() > before;
    };
    EXPECT_TRUE(is_heard(Sound("bell.wav")));
    EXPECT_FALSE(is_heard(Sound("a/fourteen__.wav")));
    EXPECT_THAT(player.ClientLog(), HasSubstr("Illegal sound a/fourteen__.wav"));
    EXPECT_FALSE(is_heard(Sound("../sounds/bell.wav")));
    GlobalPrefs.RoomSounds = false;
    EXPECT_FALSE(is_heard(Sound("bell.wav")));
    GlobalPrefs.RoomSounds = true;
    frame->Disable();
    EXPECT_FALSE(is_heard(Sound("bell.wav")));

    const ByteWriter line = ChatPacket({CHAT_PRIVATE, 5}, 5, "@BAl@K: Hello");
    EXPECT_TRUE(is_heard(line));
    EXPECT_FALSE(is_heard(line));
    FindChatPanel(CHAT_PRIVATE, 5)->Frame->Disable();
    EXPECT_TRUE(is_heard(line));
}

} // namespace
