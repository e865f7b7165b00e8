#pragma once

#include "gui/framed_window.h"

#include <string>

// Counts down while a game or draft server doesn't answer. It opens in the middle of its parent.
class GameConnectionStatusWindow : public GUIFramedWindow {
public:
    GameConnectionStatusWindow(GUIObject* parent, std::string address, uint32_t port);

    void SetSecondsLeft(int seconds);

    void DrawChildren(int x, int y) override;

    std::string Text() const;

protected:
    ~GameConnectionStatusWindow() override = default;

private:
    const std::string address_;
    const uint32_t port_;
    int seconds_left_ = 59; // the widest that it gets, for measuring
};
