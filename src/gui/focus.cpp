#include "gui/focus.h"

#include "gui/event_routing.h"
#include "gui/string_gadget.h"
#include "platform/os_clock.h"

#include <algorithm>

namespace {

struct ModalWindow {
    GUIObject* Window;
    GUIRef<GUIObject> Field;
};
std::vector<ModalWindow> modal_windows; // the newest last
GUIRef<GUIObject> owner_before_modal;   // had the keyboard when the first of them took it

struct {
    GUIRef<GUIObject> Window; // that it was for
    platform::nanoseconds At{};
    bool HasFinished = true;
} last_key;

void SetKeyOwner(GUIObject* object)
{
    if (KeyOwner)
        KeyOwner->RedrawRegion(); // its caret
    KeyOwner = object;
    if (object)
        object->RedrawRegion();
}

// The lines of a chat and the field below them are one: what is typed on the lines goes there.
GUIObject* FieldWithKeyboard()
{
    GUIObject* const owner = KeyOwner;
    GUIObject* const next = owner ? owner->NextTabObject.Get() : nullptr;
    const bool is_beside_field =
        next && owner->Flags & FlagDisplayOnly && next->Parent == owner->Parent;
    return is_beside_field ? next : owner;
}

// Whether what opens now may have the keyboard.
bool KeyboardIsFree()
{
    const GUIObject* const field = FieldWithKeyboard();
    return HandlesPlayersInput() || !field || field->IsHidden() ||
           !(field->StateFlags & StatePlayersField);
}

// To a window that opens.
void GiveKeyboard(GUIObject* field)
{
    SetKeyOwner(field);
    if (!field)
        return;
    if (HandlesPlayersInput())
        field->StateFlags |= StatePlayersField;
    else
        field->StateFlags &= ~StatePlayersField;
}

} // namespace

void OfferKeyboard(GUIObject* field)
{
    if (KeyboardIsFree() && (!Modal || (field && field->IsIn(Modal))))
        GiveKeyboard(field);
}

void ClaimKeyboard(GUIObject* field)
{
    SetKeyOwner(field);
    field->StateFlags |= StatePlayersField;
}

void ReleaseKeyboard()
{
    GUIObject* const field = FieldWithKeyboard();
    const auto* const line = dynamic_cast<GUIStringGadget*>(field);
    if (field && !(line && !line->Text().empty()))
        field->StateFlags &= ~StatePlayersField;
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
    if (KeyboardIsFree())
        GiveKeyboard(field);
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
        GiveKeyboard(modal_windows.back().Field);
}

bool PlayerTypesIn(const GUIObject* window)
{
    const GUIObject* const typed_in = last_key.Window;
    return typed_in && (typed_in->IsIn(window) || window->IsIn(typed_in)) &&
           platform::MonotonicTime() - last_key.At < platform::seconds(3);
}

bool PlayerHasFinishedTyping()
{
    return last_key.HasFinished;
}

void NoteKeyFor(GUIObject* window)
{
    last_key = {window, platform::MonotonicTime(), false};
}

void FinishTyping()
{
    last_key.HasFinished = true;
}
