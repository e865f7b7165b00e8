#pragma once

#include "base/bytes.h"
#include "gui/backdrop_window.h"

#include <string>

class GUIButton;

// The player has asked for a voice chat: shows the window, unless there is one.
void WaitForVoiceChat();

// The server has connected the player with another one, or ends that.
void HandleVoiceChatStartPacket(ByteView packet);
void HandleVoiceChatEndPacket(ByteView packet);

// The running voice chat, on the task bar's line: with whom, and whether speech goes out and comes
// in. The chat ends with the window.
class VoiceChatStatusWindow : public GUIBackdropWindow {
public:
    VoiceChatStatusWindow(); // waits for a partner

    void TalkWith(const std::string& name, uint32_t user_id); // starts the microphone
    uint32_t PeerID() const { return peer_id_; }              // 0 while it waits

    void Draw(int x, int y) override;
    void HandleTimerTick() override { RedrawRegion(); }

protected:
    ~VoiceChatStatusWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    std::string peer_name_;
    uint32_t peer_id_ = 0;
    GUIButton* const close_button_;
};
