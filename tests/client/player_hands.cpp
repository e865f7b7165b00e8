// What the Player does with mouse and keyboard.
#include "client/main_window.h"
#include "client/player.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/balloon_help.h"
#include "gui/event_routing.h"
#include "gui/string_gadget.h"
#include "gui/tab_list.h"
#include "platform/os_window.h"
#include "shell/sign_in_window.h"

#include <algorithm>

using namespace platform;

namespace {

constexpr int shift_key = 0x2A, ctrl_key = 0x1D;

} // namespace

void Player::Do(const Event& event)
{
    PostEvent(event);
    Settle();
}

void Player::Hold(unsigned held)
{
    for (const auto& [bit, key] : {std::pair(ShiftHeld, shift_key), {CtrlHeld, ctrl_key}}) {
        if (held & ~held_ & bit)
            PostEvent(KeyPressed{key, bit});
        else if (held_ & ~held & bit)
            PostEvent(KeyReleased{key});
    }
    held_ = held;
}

ScreenPoint Player::Find(const Spot& spot)
{
    KillBalloonHelp(); // it goes as soon as the pointer moves
    Result<ScreenPoint> point = spot.Find(button_is_down_ ? MouseOwner.Get() : nullptr);
    if (!point)
        GiveUp(point.Reason(), spot.From);
    return *point;
}

void Player::MoveTo(ScreenPoint point, unsigned held)
{
    Hold(held);
    pointer_ = point;
    Do(MouseMoved{point.X, point.Y, held});
}

// Before a press.
void Player::Aim(const Spot& spot, unsigned held)
{
    PointAt(spot, held);
    if (spot.Kind != Spot::OfScreen && IsBlocked(pointer_))
        GiveUp("a dialog box or a menu must be answered first", spot.From);
}

void Player::Button(MouseButton button, bool down, unsigned held, bool second)
{
    Hold(held);
    button_is_down_ = down;
    if (down)
        Do(MousePressed{pointer_.X, pointer_.Y, button, second, held});
    else
        Do(MouseReleased{pointer_.X, pointer_.Y, button, held});
}

void Player::PointAt(const Spot& spot, unsigned held)
{
    MoveTo(Find(spot), held);
}

void Player::Press(const Spot& spot, unsigned held)
{
    Aim(spot, held);
    Button(MouseButton::Left, true, held);
}

void Player::Release(unsigned held)
{
    Button(MouseButton::Left, false, held);
    Hold(0);
}

void Player::Click(const Spot& spot, unsigned held)
{
    Press(spot, held);
    Release(held);
}

void Player::DoubleClick(const Spot& spot, unsigned held)
{
    Click(spot, held);
    Button(MouseButton::Left, true, held, true);
    Release(held);
}

void Player::RightClick(const Spot& spot, unsigned held)
{
    Aim(spot, held);
    Button(MouseButton::Right, true, held);
    Button(MouseButton::Right, false, held);
    Hold(0);
}

void Player::Drag(const Spot& from, const Spot& to, unsigned held)
{
    const ScreenPoint end = Find(to);
    Press(from, held);
    const ScreenPoint start = pointer_;
    constexpr int moves = 4;
    for (int move = 1; move <= moves; ++move)
        MoveTo(
            {start.X + (end.X - start.X) * move / moves,
             start.Y + (end.Y - start.Y) * move / moves},
            held);
    Release(held);
}

void Player::Type(std::string_view text)
{
    for (const char character : text)
        Do(TextTyped{uint8_t(character == '\n' ? '\r' : character)});
}

void Player::PressKey(unsigned key, unsigned held)
{
    const int scan_code = uint8_t(key);
    Hold(held);
    Do(KeyPressed{scan_code, held});
    if (scan_code == uint8_t(GUIKeyEscape) && !(held & (CtrlHeld | AltHeld)))
        Type("\33"); // it is a character, too
    Do(KeyReleased{scan_code});
    Hold(0);
}

void Player::Fill(const Spot& field, std::string_view text)
{
    Click(field);
    const auto* const gadget = dynamic_cast<GUIStringGadget*>(KeyOwner.Get());
    if (!gadget)
        GiveUp("no text field has the keyboard after the click", field.From);
    PressKey(GUIKeyEnd);
    Type(std::string(gadget->Text().size(), '\b'));
    Type(text);
}

void Player::Resize(int width, int height)
{
    SetWindowSize({width, height});
    Settle();
}

void Player::OpenTab(const GUIObject* window, Caller caller)
{
    const TabList* const tabs = MainWindow->Tabs;
    const auto place = std::ranges::find(tabs->SubWindows(), window);
    if (place == tabs->SubWindows().end())
        GiveUp("the window has no tab", caller);
    const int width = CurGfxDevice->LoadTexture("backgrnd/tab01.tga")->Width;
    const int left = int(place - tabs->SubWindows().begin()) * width;
    Click({tabs, left + width / 2, tabs->Height / 2, caller});
    if (window->IsHidden())
        GiveUp("the tab does not open", caller);
}

void Player::CloseProgram()
{
    Do(CloseRequested());
    GiveUp("the program goes on");
}

void Player::TryToSignIn(std::string_view name, std::string_view password, Caller caller)
{
    if (!MainWindow->SignIn)
        GiveUp("there is no sign-in window", caller);
    if (MainWindow->SignIn->IsHidden())
        OpenTab(MainWindow->SignIn, caller);
    std::vector<GUIStringGadget*> fields = All<GUIStringGadget>(MainWindow->SignIn);
    std::ranges::sort(fields, {}, &GUIObject::Y);
    Fill({fields.at(0), caller}, name);
    Fill({fields.at(1), caller}, password);
    Type("\n");
}

void Player::SignIn(std::string_view name, std::string_view password, Caller caller)
{
    TryToSignIn(name, password, caller);
    Until([] { return !MainWindow->SignIn; }, seconds(60), caller);
    if (options_.Width)
        Resize(options_.Width, options_.Height);
}
