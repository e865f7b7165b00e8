#include "gui/event_routing.h"

#include "base/process.h"
#include "gfx/gfx_device.h"
#include "gfx/windowed_display.h"
#include "gui/animation.h"
#include "gui/balloon_help.h"
#include "gui/buttons.h"
#include "gui/focus.h"
#include "gui/framed_window.h"
#include "gui/pop_up_menu.h"
#include "gui/redraw.h"
#include "gui/string_gadget.h"
#include "platform/os_window.h"

#include <algorithm>
#include <span>
#include <utility>

int CurMouseX = 0, CurMouseY = 0;

namespace {

using namespace platform;

// The left button's next release belongs to a modal object, even one that is gone by then, or to a
// drag that has been ended.
bool release_is_spent = false;

// The left button's last press. The second press of a double click is meant for the same modal
// window, and for what took the first.
struct {
    bool WasModal = false;
    GUIRef<GUIObject> Window, Taker;
    GUIRef<GUIObject> Frame;                  // the framed window or menu that the taker is in
    bool HadFrame = false, HadWindow = false; // the latter isn't true of a menu
    bool IsDropped = false;                   // and so is its release
} last_press;

// By a place on the screen.
bool IsHit(GUIObject* object, int x, int y)
{
    return object->HitTest(
        x - (object->AbsoluteX() - object->X), y - (object->AbsoluteY() - object->Y));
}

// At the release, when it still holds the mouse. A menu also holds it for clicks beside it.
void NoteTaker(GUIObject* taker, int x, int y)
{
    const bool is_menu = dynamic_cast<GUIMenuObject*>(taker) && IsHit(taker, x, y);
    last_press.Taker = taker;
    last_press.Frame = is_menu ? taker : WindowAround(taker);
    last_press.HadFrame = last_press.Frame;
    last_press.HadWindow = last_press.Frame && !is_menu;
}

// While the windows hear of a click or a key.
int players_inputs = 0;
struct PlayersInput {
    PlayersInput() { ++players_inputs; }
    ~PlayersInput() { --players_inputs; }
    const KeepDestroyed Keep;
};

unsigned MouseModifiers(unsigned held)
{
    return (held & ShiftHeld ? MouseShift : 0) | (held & CtrlHeld ? MouseCtrl : 0);
}

// Keys that reach the objects as special keys; the others only give characters.
constexpr unsigned special_keys[] = {
    0x01, 0x3B, 0x3C, 0x3D, 0x3E, 0x3F, 0x40, 0x41, 0x42, 0x43, 0x44, 0x57, // Escape, F1 to F11
    0x58, 0x46, 0xC5, 0xD2, 0xD3, 0xC7, 0xCF, 0xC9, 0xD1,                   // F12 to Page Down
    0xC8, 0xD0, 0xCB, 0xCD,                                                 // arrows
    0x47, 0x48, 0x49, 0x4B, 0x4C, 0x4D, 0x4F, 0x50, 0x51, 0x52,             // keypad digits
};
// These give a character, but with Ctrl they are special keys, too.
constexpr unsigned special_with_ctrl[] = {0x0E, 0x0F, 0x1C, 0x39, 0x2A, 0x38, 0x3A};
constexpr unsigned f10 = 0x44, keypad_enter = 0x9C, enter = 0x1C;
constexpr unsigned enter_character = '\n';

bool Contains(std::span<const unsigned> codes, unsigned code)
{
    return std::ranges::find(codes, code) != codes.end();
}

void HandleKeyPress(const KeyPressed& press)
{
    const unsigned code = press.ScanCode == keypad_enter ? enter : press.ScanCode;
    if (press.Modifiers & AltHeld || code == f10) {
        GUIHandleKey(code + GUIKey + GUIKeyAlt, GUIKey + GUIKeyAlt);
        return;
    }
    const bool ctrl = press.Modifiers & CtrlHeld;
    if (!Contains(special_keys, code) && !(ctrl && Contains(special_with_ctrl, code)))
        return;
    const unsigned modifiers =
        GUIKey + (ctrl ? GUIKeyCtrl : 0) + (press.Modifiers & ShiftHeld ? GUIKeyShift : 0);
    GUIHandleKey(code + modifiers, modifiers);
}

void FollowWindowSize()
{
    CurGfxDevice->ResizeToClientWindow();
    for (GUIObject* object : EachTopLevelObject()) {
        if (object->Flags & FlagDisabled || !(object->Flags & FlagFollowsWindowSize))
            continue;
        object->Width = GfxDevice::Width;
        object->Height = GfxDevice::Height;
        object->LayoutChildren();
    }
    Need_Redraw = true;
}

void SelectMouseCursor(int x, int y)
{
    int cursor = MouseOwner ? MouseOwner->GetMouseCursor(x, y) : 0;
    for (GUIObject* object : GUIObjList) {
        if (const int answer = object->GetMouseCursor(x, y)) {
            cursor = answer;
            break;
        }
    }
    GUISetCursor(cursor ? cursor : 1);
}

void Handle(const Resized&)
{
    if (!WindowIsMinimised())
        FollowWindowSize();
}

void Handle(const Activated& window)
{
    if (window.Active || !MouseOwner)
        return;
    release_is_spent = true;
    MouseOwner->LetGo(CurMouseX - MouseOwner->AbsoluteX(), CurMouseY - MouseOwner->AbsoluteY());
}

void Handle(const KeyPressed& press)
{
    HandleKeyPress(press);
}

void Handle(const TextTyped& text)
{
    GUIHandleKey(text.Character == '\r' ? '\n' : text.Character, 0);
}

void Handle(const MouseMoved& move)
{
    CurMouseX = move.X;
    CurMouseY = move.Y;
    GUIDoMouseMove(move.X, move.Y, MouseModifiers(move.Modifiers));
    SelectMouseCursor(move.X, move.Y);
}

void Handle(const MouseLeft&)
{
    MoveBalloonHelp(-1, -1);
}

void Handle(const MousePressed& press)
{
    KillBalloonHelp();
    ButtonEventType type = ButtonEventType::LeftPress;
    if (press.Button == MouseButton::Right)
        type = ButtonEventType::RightPress;
    else if (press.Double)
        type = ButtonEventType::LeftDoubleClick;
    GUIDoMouseButtonEvent(press.X, press.Y, type, MouseModifiers(press.Modifiers));
}

void Handle(const MouseReleased& release)
{
    KillBalloonHelp();
    const bool left = release.Button == MouseButton::Left;
    GUIDoMouseButtonEvent(
        release.X, release.Y, left ? ButtonEventType::LeftRelease : ButtonEventType::RightRelease,
        MouseModifiers(release.Modifiers));
    // A click that closes a window leaves the keyboard where he was typing.
    const bool has_closed =
        last_press.HadWindow && (!last_press.Frame || last_press.Frame->IsHidden());
    if (left && has_closed)
        ReturnKeyboard();
}

void Handle(const Timer& timer)
{
    if (timer.Id == TimerId::Tick)
        GUITick();
    else
        GUIAnimateWindows();
}

void Handle(const auto&) {}

void GUIMessageHandler(const Event& event)
{
    const KeepDestroyed keep;
    std::visit([](const auto& happened) { Handle(happened); }, event);
    TickIfOverdue();
}

// The modal object's child at a place on the screen gets the event. False while the modal object is
// not on the screen.
bool OfferToModal(int x, int y, ButtonEventType type, unsigned modifiers)
{
    if (Modal->IsHidden())
        return false;
    if (IsAnyLeftPress(type) && IsHit(Modal, x, y))
        OfferKeyboardToModal();
    else if (IsAnyLeftPress(type))
        ClaimLineBesideModal(GUIObjectUnderCursor(x, y, GUIObjList[0], nullptr));
    for (GUIObject* child : Modal->EachChild()) {
        if (IsHit(child, x, y)) {
            child->DoButtonEvent(type, x - child->AbsoluteX(), y - child->AbsoluteY(), modifiers);
            break;
        }
    }
    return true;
}

// Whether it belongs to a double click whose first press has closed or opened a modal window, or
// closed or hidden the one that it hit.
bool IsForAnotherWindow(ButtonEventType type)
{
    if (IsAnyLeftPress(type)) {
        const bool same = last_press.WasModal == bool(Modal) && last_press.Window == Modal;
        last_press.WasModal = Modal;
        last_press.Window = Modal;
        const bool has_gone = (last_press.HadFrame && !last_press.Frame) ||
                              (last_press.Taker && last_press.Taker->IsHidden());
        last_press.IsDropped = type == ButtonEventType::LeftDoubleClick && (!same || has_gone);
        return last_press.IsDropped;
    }
    return type == ButtonEventType::LeftRelease && std::exchange(last_press.IsDropped, false);
}

// What the second press of a double click is for, when that no longer lies under the pointer.
GUIObject* FirstPressed(int x, int y)
{
    GUIObject* const taker = last_press.Taker;
    if (!taker)
        return nullptr;
    const GUIObject* const pressed = GUIObjectUnderCursor(x, y, GUIObjList[0], nullptr);
    return pressed && pressed->IsIn(taker) ? nullptr : taker;
}

// Where the player is after a click there. Null if he stays where he was: what he does by a button
// or in a framed window is only an aside.
GUIObject* PlaceAt(int x, int y)
{
    GUIObject* const hit = GUIObjectUnderCursor(x, y, GUIObjList[0], nullptr);
    return WindowAround(hit) || dynamic_cast<GUIButton*>(hit) ? nullptr : GUIObjList[0];
}

} // namespace

void SetupGUIObjEventHandler()
{
    AddWindozeMessageHandler(GUIMessageHandler);
    SetGUITickPeriod(GUITickPeriod);
}

void GUIDoEvents(bool no_wait)
{
    if (!no_wait && !SomethingToRedraw())
        WaitForEvent();
    while (const auto event = NextEvent())
        OurWindowProc(*event);
}

void WakeUpGUIMessageHandler()
{
    Wake();
}

bool HandlesPlayersInput()
{
    return players_inputs > 0;
}

void GUIActivateWindow()
{
    RaiseWindow();
}

void GUIDoMouseButtonEvent(int x, int y, ButtonEventType type, unsigned modifiers)
{
    if (IsForAnotherWindow(type))
        return;
    const PlayersInput input;
    const auto Tell = [&](GUIObject* object) {
        object->DoButtonEvent(type, x - object->AbsoluteX(), y - object->AbsoluteY(), modifiers);
    };
    // A menu that is open in the modal object also hears of presses beside it.
    const bool release = type == ButtonEventType::LeftRelease;
    const bool is_spent = release && std::exchange(release_is_spent, false);
    if (IsAnyLeftPress(type))
        release_is_spent = Modal && !Modal->IsHidden();
    if (release)
        NoteTaker(MouseOwner, x, y);
    else if (type != ButtonEventType::RightRelease)
        FinishTyping();
    if (MouseOwner && (!Modal || (!release && MouseOwner->IsIn(Modal)))) {
        Tell(MouseOwner);
        return;
    }
    if (type == ButtonEventType::LeftPress && !Modal)
        LeaveKeyboard(PlaceAt(x, y));
    if (const GUIObject* const modal = Modal) {
        if (const GUIObject* const owner = MouseOwner; owner && release) {
            Tell(MouseOwner);
            // It has closed a box or a menu, or opened one: what lies there now wasn't meant.
            if (Modal != modal || owner->IsDestroyed() || (MouseOwner && MouseOwner != owner))
                return;
        }
        if (OfferToModal(x, y, type, modifiers))
            return;
    }
    if (is_spent)
        return;
    if (type == ButtonEventType::LeftDoubleClick) {
        if (GUIObject* const first = FirstPressed(x, y)) {
            Tell(first);
            return;
        }
    }
    for (GUIObject* object : EachTopLevelObject())
        if (object->HitTest(x, y))
            object->DoButtonEvent(type, x - object->X, y - object->Y, modifiers);
}

GUIObject* GUIObjectUnderCursor(int x, int y, GUIObject* start, const GUIObject* exclude)
{
    if (!start || start == exclude)
        return nullptr;
    const bool disabled = start->Flags & FlagDisabled;
    if (disabled ? !(start->Flags & FlagDrawWhenDisabled) : start->Flags & FlagMouseTransparent)
        return nullptr;
    if (!start->HitTest(x, y))
        return nullptr;
    for (GUIObject* child : start->Children()) {
        const bool fixed = child->Flags & FlagFixed;
        GUIObject* found = GUIObjectUnderCursor(
            x - start->X + (fixed ? 0 : start->ScrollX),
            y - start->Y + (fixed ? 0 : start->ScrollY), child, exclude);
        if (found)
            return found;
    }
    return start;
}

void GUIDoMouseMove(int x, int y, unsigned modifiers)
{
    const KeepDestroyed keep;
    const GUIRef<GUIObject> object =
        GUIObjList.empty() ? nullptr : GUIObjectUnderCursor(x, y, GUIObjList[0], MouseOwner);
    const auto Move = [&](GUIObject* receiver) {
        receiver->DoMouseMovement(x - receiver->AbsoluteX(), y - receiver->AbsoluteY(), modifiers);
    };
    if (MouseOwner)
        Move(MouseOwner);
    else if (object && object->Flags & FlagMouseMoves)
        Move(object);

    if (object && object != LastMouseWindow) {
        if (LastMouseWindow)
            LastMouseWindow->MouseIsNoLongerOverYou();
        if (object && (!MouseOwner || MouseOwner == object))
            object->MouseIsOverYou(x - object->AbsoluteX(), y - object->AbsoluteY());
    }
    MoveBalloonHelp(x, y);
    LastMouseWindow = object;
}

bool GUIPassKeyboardOn()
{
    GUIObject* const next = KeyOwner ? KeyOwner->NextTabObject : nullptr;
    if (!next)
        return false;
    ClaimKeyboard(next);
    return true;
}

void GUIHandleKey(unsigned key, unsigned modifiers)
{
    const PlayersInput input;
    if (key == GUIKeyEscape && !Modal && dynamic_cast<GUIMenuObject*>(MouseOwner.Get()))
        return; // it isn't a line that he wants to get rid of
    const unsigned without_shift = key & ~GUIKeyShift;
    const bool function_key = without_shift >= GUIKey + 0x3B && without_shift <= GUIKey + f10;
    if (KeyOwner && !(key & GUIKeyAlt) && !function_key) {
        if (key == '\t') {
            GUIPassKeyboardOn();
            return;
        }
        // He may go on with what he was typing when the modal object came, but Escape isn't meant
        // for that, and Enter only in a chat.
        const bool is_for_modal = Modal && (key == GUIKeyEscape || KeyOwner->IsIn(Modal));
        const GUIRef<GUIObject> owner = KeyOwner;
        GUIObject* const receiver = is_for_modal ? Modal : KeyOwner;
        const auto* const line = dynamic_cast<GUIStringGadget*>(receiver);
        NoteKeyFor(receiver);
        if (!Modal || is_for_modal || key != enter_character || (line && line->IsChatLine))
            receiver->HandleKey(key, modifiers);
        if (!owner || owner->IsHidden())
            ReturnKeyboard(); // it has closed a window, as a click does
        return;
    }
    const bool is_letter = !(key & GUIKey);
    if (Modal && !(is_letter && HasLeftModal())) {
        NoteKeyFor(Modal);
        Modal->HandleKey(key, modifiers);
        return;
    }
    for (GUIObject* object : EachTopLevelObject()) {
        if (object->Flags & FlagDisabled)
            continue;
        NoteKeyFor(object);
        if (object->HandleKey(key, modifiers))
            return;
    }
}
