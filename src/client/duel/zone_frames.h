#pragma once

#include "gfx/area.h"
#include "gui/framed_window.h"

class GUIButton;
class PlayAreaWindow;

// A zone in a window of its own, as a graveyard is. It stays for the whole game: closing hides it.
class FramedPlayWindow : public GUIFramedWindow {
public:
    // It is hidden at first, and owns the zone's window.
    FramedPlayWindow(PlayAreaWindow* zone, std::string_view title, TitleBar title_bar);

    PlayAreaWindow* const PlayArea;

    // Where the table's layout would have it. Once the player has moved or resized it, it stays
    // where he has put it.
    void SuggestPlace(const Area& place);

    void LayoutChildren() override;
    void Disable() override;
    int GUIObjectType(int x, int y) override;

protected:
    ~FramedPlayWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

    virtual void LayOutZone();

private:
    Area suggested_;
};

// The width from which on all of a window's title can be read, beside so many gadgets.
int WidthForTitle(std::string_view title, int gadgets);

// One of two piles of cards to choose from.
class PileZoneWindow : public FramedPlayWindow {
public:
    PileZoneWindow(PlayAreaWindow* zone, std::string_view title);

    // Hidden at first. It tells the zone's window.
    static constexpr int MessageSelectPile = 31415; // + the pile, from 0
    GUIButton* const SelectButton;

protected:
    ~PileZoneWindow() override = default;
    void LayOutZone() override;
};
