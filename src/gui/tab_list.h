#pragma once

#include "gui/gui_object.h"

#include <vector>

class GUIButton;

// A row of tabs, one for each of its sub-windows, of which one is enabled and so shown. A tab has
// its window's icon and title. When there are too many tabs, two arrows scroll the row.
//
// The sub-windows stand wherever the program puts them, usually below the tabs, and are destroyed
// with the list. One that is destroyed before leaves it by itself.
class TabList : public GUIObject {
public:
    // As high as the picture of a tab, of which hidden tabs leave out the lowest rows.
    TabList(int x, int y, int w, int bottom_gap, TextureMap* tab);

    // These show and hide nothing: the window that is to be shown first is left enabled.
    void AddSubWindow(GUIObject* window);
    void AddSubWindowToHead(GUIObject* window);

    // If it was shown, the first one is shown instead.
    void RemoveSubWindow(GUIObject* window);

    // Shows it instead of the one that is shown. Another window than a sub-window is passed over.
    virtual void SelectItem(GUIObject* window);

    const std::vector<GUIObject*>& SubWindows() const { return sub_windows_; }
    GUIObject* ShownWindow() const; // or null

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void HandleTimerTick() override;

protected:
    ~TabList() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void DrawTab(const GUIObject& window, int x, int y) const;
    int MostScroll() const;
    void ScrollBy(int steps);

    TextureMap* const tab_;
    const int bottom_gap_;
    std::vector<GUIObject*> sub_windows_;
    int scroll_ = 0;
    GUIButton *left_arrow_ = nullptr, *right_arrow_ = nullptr; // only while there are too many tabs
};

// A window that is being destroyed leaves all lists.
void RemoveFromTabLists(GUIObject* window);
