#pragma once

#include "gui/backdrop_window.h"
#include "gui/default_textures.h"

#include <string>
#include <string_view>
#include <vector>

// A pop-up menu. It opens at once, in front of everything, and the next click chooses an entry or
// closes it:
//
//     auto* const menu = new GUIMenuObject(this, x, y);
//     menu->AddItem(GetString("Go To"), MessageGoTo);
//     menu->AddItem(GetString("Drop"), MessageDrop);
//
// The target gets MessageMenuChosen with the entry's value, or MessageMenuClosed, when the menu is
// already gone. With either go the menu's UserValue and UserValue2, by which the target can tell
// what it was for. A menu whose target is gone closes by itself.
class GUIMenuObject : public GUIBackdropWindow {
public:
    // Opens at a place in the target, or as near to it as the screen lets it. With more lines than
    // it may show, it scrolls.
    GUIMenuObject(
        GUIObject* target, int x, int y, int most_lines = 10,
        TextureMap* backdrop = DefaultMenuTexture);

    // Makes the menu as wide as it needs, and a long text takes several lines. A value of -1 is the
    // last entry's and one.
    void AddItem(std::string_view text, int value = -1);

    void Draw(int x, int y) override;
    void HandleTimerTick() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void LetGo(int, int) override {} // it stays open
    void DoMouseMovement(int x, int y, unsigned modifiers) override;

protected:
    ~GUIMenuObject() override = default;

private:
    struct Line {
        std::string Text;
        int Value;
        bool Continued; // of the same entry as the line above
    };

    // It shows rows of the same height. In each stands a line, by its number, or an arrow.
    enum { Nothing = -1, UpArrow = -2, DownArrow = -3 };
    int InRow(int row) const;
    int RowAt(int x, int y) const;
    int RowHeight() const;
    int RowCount() const;

    void DarkenPointedEntry(int x, int y) const;
    void ScrollBy(int lines);
    int LastFirst() const; // how far it scrolls

    const GUIRef<GUIObject> target_;
    const int most_lines_;
    std::vector<Line> lines_;
    int first_ = 0; // the first line that is shown
    int mouse_x_ = -1, mouse_y_ = -1;
};
