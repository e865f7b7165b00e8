#pragma once

#include "gui/animation.h"
#include "gui/gui_object.h"

#include <array>
#include <string>
#include <string_view>

// A button is clicked by a press and a release with the pointer on it. It then plays its sound,
// flips its state and sends its message to its parent, with P1 the new state and P3 the button. The
// parent may destroy it there. A right press sends MessageButtonRightClicked.

enum class ButtonDrawMode : uint8_t {
    Nothing = 0,     // behind the label or icon
    Texture = 1,     // stretched to the button's size
    TwoTextures = 2, // the second one while it is pressed
    Colour = 3,
    Pieces = 4, // left end, stretched middle and right end; other ones while it is pressed
};

// The looks of text buttons. Those with a meaning have their icon and help text.
enum class ButtonStyle { Plain, Okay, Cancel, Help, Green, Red, Yes, No };

class GUIButton : public GUIObject {
public:
    // With textures. A negative width or height is that of the first one.
    GUIButton(
        int x, int y, int w, int h, std::string_view label, ButtonDrawMode mode, int message,
        TextureMap* up, TextureMap* down = nullptr, int* bound = nullptr);

    // A text button. A negative width is that of its pictures, which also give the height.
    GUIButton(
        int x, int y, int w, std::string_view label, int message,
        ButtonStyle style = ButtonStyle::Plain, int* bound = nullptr);

    // Framed, and filled with a colour.
    GUIButton(
        int x, int y, int w, int h, std::string_view label, int message, const Colour& fill,
        int* bound = nullptr);

    std::string Label; // English, translated when it is drawn; without one the icon is shown
    int Message;       // 0 for none
    int State = 0;     // 0 or 1
    int* Bound;        // gets the state after each click, or null
    const char* Sound = "sounds/click.wav"; // null for none
    int TickPeriodWhileHeld = GUITickPeriod;
    bool IgnoresDoubleClicks = false; // their second press: by then another takes its place

    ButtonDrawMode DrawMode;
    std::array<TextureMap*, 6> Textures{}; // up and down; of pieces three up and three down
    TextureMap *LeftCap = nullptr, *RightCap = nullptr; // over the two ends, if both are there
    TextureMap* LabelIcon = nullptr;                    // before the label
    Colour FillColour{};

    void Draw(int x, int y) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void LetGo(int x, int y) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    void Disable() override;
    void Enable() override;

protected:
    ~GUIButton() override = default;
    void Leaving() override;

    // What a click does. The button may be destroyed afterwards.
    virtual void Click();

    // Whether it is held down with the pointer on it.
    bool IsPressed() const;

private:
    void DrawBackground(int x, int y, bool pressed) const;
    void DrawLabel(int x, int y, bool pressed, bool greyed) const;

    bool pointer_inside_ = false;
};

// An arrow that repeats: its owner scrolls at each tick while the arrow has FlagPressed, and the
// tick comes faster.
GUIButton* NewArrowButton(TextureMap* picture, int message);

// A check box, or another button that stays on until it is clicked again. It shows the bound value,
// which the program may change at any time. After each release, also one beside it, it sends
// MessageToggleReleased.
class GUIToggleButton : public GUIButton {
public:
    // Without a bound value it shows `pressed` while it is on.
    GUIToggleButton(
        int x, int y, int w, int h, int message, TextureMap* off, TextureMap* pressed,
        TextureMap* on, int* bound);

    // The usual check box.
    GUIToggleButton(int x, int y, int message, int* bound);

    void Draw(int x, int y) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~GUIToggleButton() override = default;
    void Click() override;

private:
    bool IsOn() const { return Bound ? *Bound : State; }

    TextureMap* on_;
};

// Opens a help page (gui/web_pages.h), or the table of contents.
class GUIHelpButton : public GUIButton {
public:
    GUIHelpButton(int x, int y, int w, std::string_view page = {});

protected:
    ~GUIHelpButton() override = default;
    void Click() override;

private:
    std::string page_;
};

// The buttons that many windows have. OK and Cancel are pictures. The others have an icon and a
// caption, and with a negative width take what they need.
enum StandardButton {
    StandardNew = 7000,
    StandardSave,
    StandardSaveAs,
    StandardLoad,
    StandardStatistics,
    StandardCancel = 7006,
    StandardOkay = 7009,
};
GUIButton* AddAButton(int x, int y, int w, int message, StandardButton button);
GUIButton* AddAHelpButton(int x, int y, int w, std::string_view page);
