#pragma once

#include "client/duel/card_grid.h"
#include "gui/backdrop_window.h"

class CardListener;
class FramedPlayWindow;
class ValdrinCardWindow;

// Shows the things of one zone. At each layout it makes its card windows anew. What doesn't fit is
// reached by dragging its background.
class PlayAreaWindow : public GUIBackdropWindow {
public:
    PlayAreaWindow(const Zone& content, const Seating& seats, CardListener& listener);

    // These belong to the duel window.
    const Zone& Content;
    const Seating& Seats;
    CardListener& Cards;

    PrefVars Prefs;                    // from the next layout on
    FramedPlayWindow* Frame = nullptr; // its parent, if it has a frame

    // From the back to the front, without halves.
    const std::vector<GUIRef<ValdrinCardWindow>>& CardWindows() const { return card_windows_; }
    void CleanGrid();

    void ScrollTo(int x, int y); // as far as there are cards

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    int CursorType(int x, int y) override;
    int GUIObjectType(int x, int y) override;

protected:
    ~PlayAreaWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

    // What the cards leave free on the left.
    virtual int PanelWidth() const { return 0; }

    bool scaled_backdrop_ = false; // one picture covers it; else it is tiled
    bool highlighted_ = false;

private:
    void MakeCardWindows(const CardGrid& grid);
    void DetermineActiveArea();
    void DrawScaledBackdrop(const Area& content) const;
    void DrawBevel(const Area& content) const;

    std::vector<GUIRef<ValdrinCardWindow>> card_windows_;
    bool overflow_ = false;
    int content_width_ = 0, content_height_ = 0; // at least its own
    int grab_x_ = 0, grab_y_ = 0;                // where the pointer was last, while it drags
};

Area PlaceOnScreen(const GUIObject& window);
