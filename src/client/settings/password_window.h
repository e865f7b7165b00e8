#pragma once

#include "gui/framed_window.h"

#include <array>

class GUIStringGadget;

// Asks for the current password and twice for the new one, and sends a good one at once. After a
// bad one it hides until the player has read why, and comes back empty.
class ChangePasswordWindow : public GUIFramedWindow {
public:
    explicit ChangePasswordWindow(GUIObject* parent); // in its middle

    void DrawChildren(int x, int y) override;

protected:
    ~ChangePasswordWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void Begin();
    void ChangePassword();
    void Refuse(std::string_view reason);

    std::array<GUIStringGadget*, 3> fields_; // current, new, new again
};
