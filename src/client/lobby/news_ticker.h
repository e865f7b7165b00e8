#pragma once

#include "base/bytes.h"
#include "gui/backdrop_window.h"

#include <string>
#include <vector>

// The column of news under the lobby's menu. Main thread only.

struct TickerData {
    std::string Title, Link, Text; // title and text keep their line feeds

    bool operator==(const TickerData&) const = default;
};

// The content of brklinks.txt: three lines for each item, in that order.
std::vector<TickerData> ReadTickerItems(ByteView file);

class NewsTicker;

// One item. A click opens its link.
class TickerWindow : public GUIBackdropWindow {
public:
    TickerWindow(NewsTicker& ticker, TickerData item);

    const TickerData Item;
    bool Highlighted = false;

    void Draw(int x, int y) override;
    void MouseIsOverYou(int x, int y) override;
    void MouseIsNoLongerOverYou() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~TickerWindow() override = default;

private:
    NewsTicker& ticker_;
};

// Downloads the items every half hour, shows as many as fit, and moves them on every ten seconds.
// The tiles are children of the lobby, which owns the ticker.
class NewsTicker {
public:
    explicit NewsTicker(GUIObject& lobby) : lobby_(lobby) {}

    void HandleTimerTick();

    // Between this height and the lobby's bottom.
    void TickerLayout(int top);

    void Highlight(const TickerWindow* tile); // and no other

private:
    void Rotate();
    void LoadTickerData();

    GUIObject& lobby_;
    std::vector<TickerWindow*> tiles_;
    size_t start_ = 0; // the tile at the top
    int top_ = 0;
    int rotation_ticks_ = 0;
    int ticks_to_download_ = 0;
};
