#include "client/spot.h"

#include "client/screen_texts.h"
#include "gfx/gfx_device.h"
#include "gui/event_routing.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"

#include <algorithm>
#include <functional>

namespace {

bool IsOnScreen(ScreenPoint point)
{
    return point.X >= 0 && point.X < GfxDevice::Width && point.Y >= 0 &&
           point.Y < GfxDevice::Height;
}

Result<ScreenPoint> FindText(const Spot& spot, const GUIObject* dragged)
{
    std::vector<SeenText> seen = ReadScreen(spot.Text);
    if (spot.Object)
        std::erase_if(seen, [&](auto& text) { return !LiesOn(text.Point, spot.Object, dragged); });

    // Where some are better than the others, only those count.
    const auto prefer = [&](auto is_better) {
        if (std::ranges::any_of(seen, is_better))
            std::erase_if(seen, std::not_fn(is_better));
    };
    prefer([](const SeenText& text) { return !IsBlocked(text.Point); });
    prefer([&](const SeenText& text) { return text.Text == spot.Text; });

    const std::string places = std::to_string(seen.size()) + " places show \"" + spot.Text + '"';
    if (seen.size() <= spot.Number.value_or(0))
        return Error{places};
    if (seen.size() > 1 && !spot.Number)
        return Error{places + ": choose with In or Nth"};
    return seen[spot.Number.value_or(0)].Point;
}

Result<ScreenPoint> FindObject(const Spot& spot, const GUIObject* dragged)
{
    const GUIObject* const object = spot.Object;
    if (!object)
        return Error{"the object is not there"};
    if (object->IsHidden())
        return Error{"the object is hidden or disabled"};

    const int left = object->AbsoluteX(), top = object->AbsoluteY();
    const auto [x, y] = spot.Point.value_or(ScreenPoint{object->Width / 2, object->Height / 2});
    if (const ScreenPoint wanted = {left + x, top + y}; LiesOn(wanted, object, dragged))
        return wanted;
    if (spot.Point)
        return Error{"that point of the object is covered or cut off"};

    constexpr int step = 3;
    std::vector<ScreenPoint> open;
    for (int row = 1; row < object->Height; row += step)
        for (int column = 1; column < object->Width; column += step)
            if (const ScreenPoint point = {left + column, top + row};
                LiesOn(point, object, dragged))
                open.push_back(point);
    if (open.empty())
        return Error{"the object is covered or cut off"};
    return open[open.size() / 2];
}

} // namespace

Spot::Spot(std::string text, Caller caller) : Kind(OfText), Text(std::move(text)), From(caller) {}

Spot::Spot(const GUIObject* object, Caller caller) : Kind(OfObject), Object(object), From(caller) {}

Spot::Spot(const GUIObject* object, int x, int y, Caller caller) : Spot(object, caller)
{
    Point = {x, y};
}

Spot Spot::OnScreen(int x, int y, Caller caller)
{
    Spot spot(nullptr, x, y, caller);
    spot.Kind = OfScreen;
    return spot;
}

Spot Spot::In(const GUIObject* object) const
{
    Spot spot = *this;
    spot.Object = object;
    return spot;
}

Spot Spot::Nth(size_t number) const
{
    Spot spot = *this;
    spot.Number = number;
    return spot;
}

Result<ScreenPoint> Spot::Find(const GUIObject* dragged) const
{
    if (Kind == OfScreen)
        return *Point;
    return Kind == OfText ? FindText(*this, dragged) : FindObject(*this, dragged);
}

bool LiesOn(ScreenPoint point, const GUIObject* object, const GUIObject* dragged)
{
    if (!IsOnScreen(point))
        return false;
    const GUIObject* found = GUIObjectUnderCursor(point.X, point.Y, GUIObjList[0], dragged);
    while (found && found != object)
        found = found->Parent;
    return found != nullptr;
}

bool IsBlocked(ScreenPoint point)
{
    if (dynamic_cast<GUIMenuObject*>(MouseOwner.Get()))
        return !LiesOn(point, MouseOwner);
    if (!Modal || Modal->IsHidden() || LiesOn(point, Modal))
        return false;
    const auto* const line = dynamic_cast<GUIStringGadget*>(
        GUIObjectUnderCursor(point.X, point.Y, GUIObjList[0], nullptr));
    return !line || line->Flags & FlagDisplayOnly; // a line can be chosen beside it
}
