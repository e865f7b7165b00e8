#include "client/chat/buddy_messages.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/chat/ignore_list.h"
#include "client/chat/user_texts.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "net/packet_types.h"
#include "session/login_session.h"
#include "session/number_packets.h"

namespace {

void AskForMessage(const char* title, const std::string& prompt, uint32_t user_id)
{
    OpenBox({
        .Title = GetString(title),
        .Okay = MessageSendBuddyMessage,
        .Cancel = DialogOnlyCloses,
        .HelpPage = "",
        .Prompt = prompt,
        .P1 = intptr_t(user_id),
        .Background = "backgrnd/menublue.tga",
        .HasFrame = true,
    });
}

} // namespace

void PostNewBuddyMessage(std::string_view name, uint32_t user_id)
{
    const std::string prompt =
        SPrintF(GetFormat("Enter a message for @G%s@W:"), WithPaleColours(name));
    AskForMessage("Buddy Message Window", prompt, user_id);
}

void PostNewClanMessage(std::string_view name, uint32_t user_id)
{
    const std::string prompt =
        SPrintF(GetFormat("Enter a message for @G[%s]@W:"), WithPaleColours(name));
    AskForMessage("Clan Message Window", prompt, user_id);
}

void HandleStoredMessage(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t sender_id = reader.At(12).U32();
    const std::string text = reader.Text(1023);
    if (IsUserOnIgnoreList(sender_id))
        return;

    // It comes as "Name: @Wtext", and the text is shown on a light ground.
    std::string header = text, body = text;
    if (const size_t colon = text.find(':'); colon != text.npos && colon + 1 < text.size()) {
        header = text.substr(0, colon + 1);
        body = text.substr(colon + 2);
        if (body.starts_with("@W"))
            body[1] = 'K';
    }
    OpenBox({
        .Text = header,
        .Ignore = DialogOnlyCloses,
        .Delete = MessageDeleteStoredMessage,
        .Respond = MessageRespondToStoredMessage,
        .LongText = body,
        .Prompt = GetString("Response:"),
        .P1 = intptr_t(sender_id),
        .HasFrame = true,
    });
    ActivateWindowAndOrBeep(nullptr, "sounds/announce.wav");
}

void SendBuddyMessage(const GUIMessage& answer)
{
    if (const std::string text = TypedText(answer); !text.empty())
        Session.HandleDatagramToLoginServer(
            Packet(PacketBuddyMessage).U32(uint32_t(answer.P1)).Text(text));
}

void DeleteStoredMessage(const GUIMessage& answer)
{
    SendNumber(PacketDeleteMessage, uint32_t(answer.P1));
}

void RespondToStoredMessage(const GUIMessage& answer)
{
    DeleteStoredMessage(answer);
    SendBuddyMessage(answer);
}
