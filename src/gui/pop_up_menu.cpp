#include "gui/pop_up_menu.h"

#include "base/text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/painting.h"
#include "gui/text_wrapping.h"
#include "gui/toolkit_messages.h"
#include "gui/toolkit_sounds.h"

#include <algorithm>

namespace {

constexpr int border = 4;
constexpr int wrap_width = 300;    // or more, if the menu is wider already
constexpr size_t text_size = 2047; // bytes, with the end

// All of the screen, or the window that must be answered first if the object stands in it.
GUIObject* ScreenOf(GUIObject* object)
{
    while (object->Parent && object != Modal)
        object = object->Parent;
    return object;
}

} // namespace

GUIMenuObject::GUIMenuObject(GUIObject* target, int x, int y, int most_lines, TextureMap* backdrop)
    : GUIBackdropWindow(backdrop, 0, 0), target_(target), most_lines_(most_lines)
{
    GUIObject* const screen = ScreenOf(target);
    X = target->AbsoluteX() + x - screen->AbsoluteX();
    Y = target->AbsoluteY() + y - screen->AbsoluteY();
    Width = Height = 2 * border;
    Flags |= FlagStretchTexture;
    screen->AddChild(this);
    BringToFront();
    MouseOwner = this;
}

void GUIMenuObject::AddItem(std::string_view text, int value)
{
    if (value == -1)
        value = lines_.empty() ? 0 : lines_.back().Value + 1;
    const std::string fitting(FitText(text, text_size).Text);
    bool continued = false;
    for (auto& [line, colour] : WrapText(fitting, TextFont(), std::max(Width, wrap_width), 'W')) {
        if (line.empty())
            continue;
        if (continued)
            line = std::string("  @") + colour + line;
        Width = std::max(Width, TextFont().TextWidth(line) + 2 * border);
        lines_.push_back({line, value, continued});
        continued = true;
    }
    Height = RowCount() * RowHeight() + 2 * border;
    ClampToBorders();
    RedrawRegion();
}

int GUIMenuObject::RowHeight() const
{
    return TextFont().LineHeight + 2;
}

int GUIMenuObject::RowCount() const
{
    return std::min(int(lines_.size()), most_lines_);
}

int GUIMenuObject::LastFirst() const
{
    // The last lines stand below an arrow.
    return int(lines_.size()) > most_lines_ ? int(lines_.size()) - most_lines_ + 1 : 0;
}

int GUIMenuObject::InRow(int row) const
{
    if (row < 0 || row >= RowCount())
        return Nothing;
    if (row == 0 && first_ > 0)
        return UpArrow;
    if (row == most_lines_ - 1 && first_ < LastFirst())
        return DownArrow;
    return first_ + row - (first_ > 0);
}

int GUIMenuObject::RowAt(int x, int y) const
{
    return x >= 0 && x < Width && y >= border ? (y - border) / RowHeight() : -1;
}

void GUIMenuObject::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    DrawBrassEdge(x + X, y + Y, Width, Height);
    x += X;
    y += Y + border;
    if (MouseOwner == this)
        DarkenPointedEntry(x, y);
    for (int row = 0; row < RowCount(); ++row) {
        const int shown = InRow(row), top = y + row * RowHeight();
        if (shown >= 0) {
            TextFont().Print(x + border, top, lines_[shown].Text);
            continue;
        }
        TextureMap* const arrow =
            shown == UpArrow ? DefaultMenuScrollUpTexture : DefaultMenuScrollDownTexture;
        CurGfxDevice->CopyTMap(
            x + (Width - arrow->Width) / 2, top + (RowHeight() - arrow->Height) / 2, arrow);
    }
}

void GUIMenuObject::DarkenPointedEntry(int x, int y) const
{
    int from = RowAt(mouse_x_, mouse_y_), to = from;
    const int pointed = InRow(from);
    if (pointed == Nothing)
        return;
    // The other lines of an entry that has several.
    const auto Continues = [&](int row) { return InRow(row) >= 0 && lines_[InRow(row)].Continued; };
    while (Continues(from) && InRow(from - 1) >= 0)
        --from;
    while (pointed >= 0 && Continues(to + 1))
        ++to;
    CurGfxDevice->DarkenRect25Percent(
        x + border, y + from * RowHeight(), Width - 2 * border, (to - from + 1) * RowHeight() - 2);
}

void GUIMenuObject::DoMouseMovement(int x, int y, unsigned)
{
    mouse_x_ = x;
    mouse_y_ = y;
    Redraw();
}

void GUIMenuObject::HandleTimerTick()
{
    if (!target_) {
        Destroy(this);
        return;
    }
    const int step = std::max(int(lines_.size()) / 10, 1);
    const int pointed = InRow(RowAt(mouse_x_, mouse_y_));
    if (pointed == UpArrow)
        ScrollBy(-step);
    else if (pointed == DownArrow)
        ScrollBy(step);
}

void GUIMenuObject::ScrollBy(int lines)
{
    first_ = std::clamp(first_ + lines, 0, LastFirst());
    Redraw();
}

void GUIMenuObject::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (type != ButtonEventType::LeftRelease)
        return;
    if (MouseOwner != this) { // a dialog box had come up
        MouseOwner = this;
        return;
    }
    const int clicked = InRow(RowAt(x, y));
    if (clicked == UpArrow || clicked == DownArrow) {
        ScrollBy(clicked == UpArrow ? -1 : 1);
        return;
    }
    GUIMessage answer = {
        .Code = MessageMenuClosed,
        .P2 = UserValue,
        .P3 = reinterpret_cast<void*>(intptr_t(modifiers)),
        .P4 = reinterpret_cast<void*>(UserValue2)};
    if (clicked != Nothing) {
        answer.Code = MessageMenuChosen;
        answer.P1 = lines_[clicked].Value;
        GUIPlaySound("sounds/click.wav");
    }
    Destroy(this);
    Send(target_, answer);
}
