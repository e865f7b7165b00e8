#include "gui/number_gadget.h"

#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

namespace {

constexpr int field_width = 22, field_height = 20;
enum { step_down = 1, step_up = 2 }; // the arrows' messages

GUIButton* NewArrow(int y, int message, const char* picture)
{
    auto* const arrow = new GUIButton(
        0, y, 16, 10, "", ButtonDrawMode::Texture, message, CurGfxDevice->LoadTexture(picture));
    arrow->Flags |= FlagFramed | FlagShowDisabled;
    return arrow;
}

} // namespace

GUINumberGadget::GUINumberGadget(int x, int y, int value, int maximum, int minimum)
    : GUIObject(x, y, 0, 22), Value(std::max(value, minimum)), Maximum(maximum), Minimum(minimum),
      Field(new GUIStringGadget(0, 0, field_width, field_height)),
      Up(NewArrow(1, step_up, "deckedit/cycleup.tga")),
      Down(NewArrow(11, step_down, "deckedit/cycledn.tga"))
{
    Field->Flags |= FlagDisplayOnly;
    AddChild(Field);
    AddChild(Down);
    AddChild(Up);
    UpdateStringGadget();
    GUINumberGadget::LayoutChildren();
}

void GUINumberGadget::UpdateStringGadget()
{
    RedrawRegion();
    Field->Set((Value < 10 ? " " : "") + std::to_string(Value));
    // Three digits and more take more room.
    const int text_width = Field->TextFont().TextWidth(Field->Text());
    Field->Width = std::max(field_width, GUIStringGadget::TextLeft + text_width);
    Up->X = Down->X = Field->Width + 1;
    Width = Up->X + Up->Width + 1;
    RedrawRegion();
}

void GUINumberGadget::LayoutChildren()
{
    GUIObject::LayoutChildren();
    const bool higher = !Locked && (Value < Maximum || WrapValue > Value);
    const bool lower = !Locked && Value > Minimum;
    higher ? Up->Enable() : Up->Disable();
    lower ? Down->Enable() : Down->Disable();
}

bool GUINumberGadget::HandleMessage(const GUIMessage& message)
{
    const int old_value = Value;
    if (message.Code == step_up) {
        if (Value < Maximum)
            Value += Step;
        else if (WrapValue)
            Value = *WrapValue;
    } else if (message.Code == step_down) {
        if (Value > Minimum)
            Value = Value == WrapValue ? Maximum : Value - Step;
    } else {
        return false;
    }
    UpdateStringGadget();
    if (Callback)
        Callback(this, old_value, Value);
    ContentsChanged();
    if (Value != old_value)
        Send(Parent, {.Code = MessageNumberChanged, .P1 = message.P1, .P3 = message.P3});
    LayoutChildren();
    return true;
}

void GUINumberGadget::ContentsChanged()
{
    if (Bound)
        *Bound = Value;
}
