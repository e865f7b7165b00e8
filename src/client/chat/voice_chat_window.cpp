#include "client/chat/voice_chat_window.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_textures.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"
#include "session/login_session.h"
#include "session/number_packets.h"
#include "session/voice_chat.h"

void WaitForVoiceChat()
{
    if (OuterMainWindow->VoiceWindow)
        return;
    OuterMainWindow->VoiceWindow = new VoiceChatStatusWindow;
    OuterMainWindow->AddChildToHead(OuterMainWindow->VoiceWindow);
    LayOutScreen();
}

void HandleVoiceChatStartPacket(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t user_id = reader.At(12).U32();
    WaitForVoiceChat();
    // Whoever the player is talking with stays the one who hears them.
    if (!OuterMainWindow->VoiceWindow->PeerID())
        OuterMainWindow->VoiceWindow->TalkWith(reader.Text(31), user_id);
}

void HandleVoiceChatEndPacket(ByteView packet)
{
    const uint32_t user_id = FirstNumber(packet);
    Log("%u recieved vce cancel pkt from %u", Session.MyUserID, user_id);
    VoiceChatStatusWindow* const window = OuterMainWindow->VoiceWindow;
    if (!window)
        return Log(
            "Recieved  Voice Chat Cancel Packet with no voice chat win, myuid is %u",
            Session.MyUserID);
    if (window->PeerID() && window->PeerID() != user_id)
        return Log(
            "v win uid is %u, p1->TargetID is %u myuid is %u", window->PeerID(), user_id,
            Session.MyUserID);
    Destroy(window);
    LayOutScreen();
    ActivateWindowAndOrBeep(nullptr, "sounds/challeng.wav");
}

VoiceChatStatusWindow::VoiceChatStatusWindow()
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menupop.tga"), 0, 0),
      peer_name_(GetString("Waiting...")),
      close_button_(new GUIButton(
          1, 0, -1, -1, "", ButtonDrawMode::Texture, MessageCloseWindow, DefaultCloseGadgetTexture))
{
    HelpString = GetString("Waiting for voice chat connection. Data sent / Data recieved");
    Flags |= FlagHelpAbove;
    AddChild(close_button_);
}

void VoiceChatStatusWindow::TalkWith(const std::string& name, uint32_t user_id)
{
    peer_name_ = name;
    peer_id_ = user_id;
    HelpString = SPrintF(GetFormat("Voice Chat with %s. Data sent / Data recieved"), name);
    SetVoiceChatUID(user_id);
    RedrawRegion();
}

void VoiceChatStatusWindow::Leaving()
{
    EndVoiceChat();
    GUIBackdropWindow::Leaving();
}

void VoiceChatStatusWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    x += X;
    y += Y;
    const int right = x + Width - 1, bottom = y + Height - 1;
    const NarrowClip inside(x, y, right, bottom);
    CardTextRenderingFonts[5]->PrintF(
        x + close_button_->X + close_button_->Width + 1, y, "@Y(Voice) %s", peer_name_);
    const auto draw_light = [&](int left, std::atomic<bool>& active) {
        const bool on = active.exchange(false);
        CurGfxDevice->ClearRegion(on ? 250 : 1, on ? 1 : 250, 1, left, y + 4, left + 4, bottom - 4);
    };
    draw_light(right - 12, VoiceDataSent);
    draw_light(right - 5, VoiceDataReceived);
}

bool VoiceChatStatusWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageCloseWindow)
        return false;
    SendNumber(PacketVoiceChatEnded, peer_id_);
    Destroy(this);
    LayOutScreen();
    return true;
}
