#pragma once

#include "base/bytes.h"
#include "gui/backdrop_window.h"

#include <string>

class GUIButton;

// The server has connected the player with another one, or ends that.
void HandleVoiceChatStartPacket(ByteView packet);
void HandleVoiceChatEndPacket(ByteView packet);

// The running voice chat, on the task bar's line: with whom, and whether speech goes out and comes
// in. The chat ends with the window.
class VoiceChatStatusWindow : public GUIBackdropWindow {
public:
    VoiceChatStatusWindow(const std::string& name, uint32_t user_id);

    const uint32_t PeerID;

    void Draw(int x, int y) override;
    void HandleTimerTick() override { RedrawRegion(); }

protected:
    ~VoiceChatStatusWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    const std::string peer_name_;
    GUIButton* const close_button_;
};
