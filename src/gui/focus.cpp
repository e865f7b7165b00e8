#include "gui/focus.h"

#include "gui/event_routing.h"
#include "gui/string_gadget.h"

#include <algorithm>

namespace {

struct ModalWindow {
    GUIObject* Window;
    GUIRef<GUIObject> Field;
};
std::vector<ModalWindow> modal_windows; // the newest last
GUIRef<GUIObject> owner_before_modal;   // had the keyboard when the first of them took it

void SetKeyOwner(GUIObject* object)
{
    if (KeyOwner)
        KeyOwner->RedrawRegion(); // its caret
    KeyOwner = object;
    if (object)
        object->RedrawRegion();
}

} // namespace

bool PlayerIsTyping()
{
    const auto* const field = dynamic_cast<GUIStringGadget*>(KeyOwner.Get());
    return !HandlesPlayersInput() && field && field->IsBeingTyped();
}

bool PlayerHasTyped(int seconds)
{
    const auto* const field = dynamic_cast<GUIStringGadget*>(KeyOwner.Get());
    return !HandlesPlayersInput() && field && field->GotKeyWithin(seconds);
}

void OfferKeyboard(GUIObject* field)
{
    if (!PlayerIsTyping() && (!Modal || field->IsIn(Modal)))
        SetKeyOwner(field);
}

void TakeKeyboardFromHidden()
{
    if (KeyOwner && KeyOwner->IsHidden())
        KeyOwner = nullptr;
}

void MakeModal(GUIObject* window, GUIObject* field)
{
    if (!Modal || (KeyOwner && !KeyOwner->IsIn(Modal)))
        owner_before_modal = KeyOwner;
    modal_windows.push_back({window, field});
    Modal = window;
    if (!PlayerIsTyping())
        SetKeyOwner(field);
}

void EndModal(const GUIObject* window)
{
    const auto ended = std::ranges::find(modal_windows, window, &ModalWindow::Window);
    if (ended == modal_windows.end())
        return;
    const bool was_asked = ended + 1 == modal_windows.end();
    modal_windows.erase(ended);
    if (!was_asked)
        return;
    Modal = nullptr;
    GUIObject* next_owner = owner_before_modal;
    if (!modal_windows.empty()) {
        Modal = modal_windows.back().Window;
        Modal->BringToFront();
        Modal->RedrawRegion();
        next_owner = modal_windows.back().Field;
    }
    if (!KeyOwner || KeyOwner->IsIn(window))
        SetKeyOwner(next_owner);
    TakeKeyboardFromHidden();
}

void OfferKeyboardToModal()
{
    if (!modal_windows.empty() && !(KeyOwner && KeyOwner->IsIn(Modal)))
        SetKeyOwner(modal_windows.back().Field);
}

void OfferKeyboardAfterLine()
{
    const bool waits = !modal_windows.empty() && modal_windows.back().Field &&
                       !modal_windows.back().Field->IsHidden();
    if (waits && !PlayerIsTyping() && !PlayerHasTyped(1))
        OfferKeyboardToModal();
}
