#pragma once

#include "gui/framed_window.h"

// Counts down to the next attempt to sign in to servers that were too busy.
class LoginRetryWindow : public GUIFramedWindow {
public:
    LoginRetryWindow();

    void LayoutChildren() override;
    void DrawChildren(int x, int y) override;
    void HandleTimerTick() override;

protected:
    ~LoginRetryWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    GUIButton* const cancel_button_;
    int seconds_shown_ = 0;
};
