#include "client/chat/chat_lines.h"

#include "base/files.h"
#include "base/log.h"
#include "base/process.h"
#include "base/text_format.h"
#include "client/chat/chat_panel.h"
#include "client/chat/embedded_commands.h"
#include "client/chat/ignore_list.h"
#include "client/chat/private_chat.h"
#include "client/duel/duels.h"
#include "gui/text_box.h"
#include "net/packet_types.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "session/packet_table.h"
#include "session/test_player.h"
#include "sound/sound_effects.h"

#include <algorithm>

// What servers send to the chat panels, but for user lists: lines, sounds and macros.

namespace {

constexpr size_t longest_sound_name = 13;

// A line in this colour is news that a chat shows only once.
constexpr std::string_view only_once = "@g";

// Servers begin a line with a colour and the writer's name.
std::string_view WriterName(std::string_view line)
{
    constexpr size_t name_end = 30;
    line = line.substr(0, name_end);
    line.remove_prefix(std::min<size_t>(line.starts_with('@') ? 2 : 1, line.size()));
    return line.substr(0, line.find_first_of(":@"));
}

bool IsShown(const GUITextBox& box, std::string_view text)
{
    return std::ranges::any_of(box.Lines(), [&](const TextLine* line) {
        return !line->Continuation && line->WholeText() == text;
    });
}

// The window that the panel stands in blinks, if it is on the task bar.
void MarkNewContent(const GUIUnFramedChatBox& panel)
{
    for (GUIObject* above = panel.Parent; above; above = above->Parent)
        if (auto* const window = dynamic_cast<GUIFramedWindow*>(above))
            return window->ContentsChanged();
}

void ShowLine(GUIUnFramedChatBox& panel, const std::string& text, uint32_t writer_id)
{
    if (text.starts_with(only_once) && IsShown(*panel.ChatText, text))
        panel.ChatText->ScrollToBottom();
    else
        panel.AddChatLine(text, writer_id);
    MarkNewContent(panel);
}

void PlayChatSound(const std::string& name)
{
    const std::string base(BaseName(name));
    if (base.size() > longest_sound_name)
        Fail("Illegal sound %s (%s)", base.c_str(), name.c_str());
    if (IsSafeRelativePath(name))
        SoundEffect("sounds/" + name).Play();
    else
        Log("the chat sound %s lies outside the sounds", name.c_str());
}

// Both layouts end alike, and the reader stands there.
void ShowMacro(ByteView packet, ByteReader& reader, uint32_t sender_id)
{
    const uint32_t id = reader.U32(), type = reader.U32(), index = reader.U32();
    const std::string sender = reader.Text();
    if (!reader.Ok())
        return LogShortPacket(packet);
    if (IsUserOnIgnoreList(sender_id))
        return;
    for (GUIUnFramedChatBox* panel : ChatWindowArray) {
        if (panel->ChannelType == type && panel->ChannelID == id && index < panel->Macros.size()) {
            panel->AddChatLine(SPrintF("%s@K%s", sender, panel->Macros[index]));
            return;
        }
    }
}

} // namespace

ByteWriter ChatLinePacket(uint32_t channel_type, uint32_t channel_id, std::string_view text)
{
    return Packet(PacketChat).U32(channel_id).U32(channel_type).At(24).Text(text).U8(0);
}

void HandleUserChat(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t id = reader.At(12).U32(), type = reader.U32(), writer_id = reader.U32();
    const std::string text = reader.Text();
    if (!reader.Ok())
        return LogShortPacket(packet);

    if (Autobot && (type == CHAT_PRIVATE || type == CHAT_SYSTEM))
        if (const auto reply = Autobot->ReplyTo(text))
            Session.HandleDatagramToLoginServer(ChatLinePacket(type, id, *reply));
    if (IsUserOnIgnoreList(writer_id))
        return;

    GUIUnFramedChatBox* const panel = FindChatPanel(type, id);
    if (panel) {
        const std::string line = ParseEmbeddedStringCommands(text).Text;
        if (TutorialsPassChatLine(*panel, line))
            ShowLine(*panel, line, writer_id);
    }
    if (type != CHAT_PRIVATE)
        return;
    const std::string name(WriterName(text));
    GUIUnFramedChatBox& chat = OpenPrivateChat({id, name, name}, OpenedBy::Partner);
    if (!panel)
        chat.AddChatLine(text, writer_id);
}

void HandleChatSoundPacket(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t id = reader.At(12).U16(), type = reader.At(16).U32();
    const std::string name = reader.Text();
    if (!reader.Ok())
        return LogShortPacket(packet);
    if (!GlobalPrefs.RoomSounds || IsUserOnIgnoreList(id))
        return;
    for (const GUIUnFramedChatBox* panel : ChatWindowArray)
        if (panel->ChannelType == type && panel->ChannelID == id && !panel->IsHidden() &&
            !TutorialMutesChat(*panel))
            PlayChatSound(name);
}

void HandleNewChatMacro(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t sender_id = reader.At(16).U32();
    ShowMacro(packet, reader, sender_id);
}

void HandleOldChatMacro(ByteView packet)
{
    // Where the older layout has the macro's number, the newer one has the channel's type.
    const uint32_t number = ByteReader(packet).At(24).U32();
    if (number >= CHAT_PRIVATE && number <= CHAT_SYSTEM)
        return HandleNewChatMacro(packet);
    ByteReader reader(packet);
    ShowMacro(packet, reader.At(16), 0);
}
