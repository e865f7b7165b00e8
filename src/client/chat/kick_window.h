#pragma once

#include "gui/framed_window.h"

class GUIButton;
class GUIDropDownBox;
class GUIStringGadget;

enum class Sanction {
    Kick, // shuts a user out
    Mute, // keeps him from chatting
};

// Asks a moderator for how long and why, and sends his order. It goes with every way out.
class KickUserWindow : public GUIFramedWindow {
public:
    KickUserWindow(uint32_t user_id, std::string_view name, Sanction sanction);

    void Enable() override;
    void DrawChildren(int x, int y) override;

protected:
    ~KickUserWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void SendOrder() const;

    const bool mute_;
    const std::string name_;
    GUIDropDownBox* const duration_;
    GUIStringGadget *const reason_, *const id_;
    GUIButton *const okay_, *const cancel_;
};
