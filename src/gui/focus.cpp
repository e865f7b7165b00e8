#include "gui/focus.h"

#include "gui/event_routing.h"
#include "gui/string_gadget.h"
#include "platform/os_clock.h"

#include <algorithm>
#include <ranges>

namespace {

// A box's field, if it has one, and when the box has opened.
struct BoxField {
    GUIRef<GUIObject> Field;
    platform::nanoseconds Since = platform::MonotonicTime();
};
struct ModalWindow {
    GUIObject* Window;
    BoxField Box;
};
std::vector<ModalWindow> modal_windows; // the newest last
GUIRef<GUIObject> owner_before_modal;   // gets the keyboard when the last of them has gone
BoxField other_box;                     // the newest that isn't modal, until it has had its turn

// The text fields that have had the keyboard, the newest last.
std::vector<GUIRef<GUIStringGadget>> recent_fields;

struct {
    GUIRef<GUIObject> Window; // that it was for
    platform::nanoseconds At{};
    bool HasFinished = true;
} last_key;

void SetKeyOwner(GUIObject* object)
{
    if (KeyOwner)
        KeyOwner->RedrawRegion(); // its caret
    const auto has_owner = [](const ModalWindow& modal) { return KeyOwner->IsIn(modal.Window); };
    if (KeyOwner && object && object->IsIn(Modal) && std::ranges::none_of(modal_windows, has_owner))
        owner_before_modal = KeyOwner;
    KeyOwner = object;
    if (object)
        object->RedrawRegion();
    if (auto* const field = dynamic_cast<GUIStringGadget*>(object)) {
        std::erase_if(recent_fields, [=](GUIObject* other) { return !other || other == field; });
        recent_fields.emplace_back(field);
    }
}

// The lines of a chat and the field below them are one: what is typed on the lines goes there.
GUIObject* FieldOf(GUIObject* owner)
{
    GUIObject* const next = owner ? owner->NextTabObject.Get() : nullptr;
    const bool is_beside_field =
        next && owner->Flags & FlagDisplayOnly && next->Parent == owner->Parent;
    return is_beside_field ? next : owner;
}

// The field that he types in, if everybody reads it.
GUIStringGadget* RoomLine(GUIObject* owner)
{
    auto* const line = dynamic_cast<GUIStringGadget*>(FieldOf(owner));
    return line && line->IsReadByAll ? line : nullptr;
}

bool HasBeenSeen(const BoxField& box)
{
    return platform::MonotonicTime() - box.Since > platform::seconds(1);
}

// He types, or is about to.
void NoteTypingIn(GUIObject* window)
{
    last_key.Window = window;
    last_key.At = platform::MonotonicTime();
    if (RoomLine(window) && HasBeenSeen(other_box))
        other_box = {}; // he goes on beside it
}

bool IsPlayers(GUIObject* owner)
{
    const GUIObject* const field = FieldOf(owner);
    return field && !field->IsHidden() && field->StateFlags & StatePlayersField;
}

// Whether he is in the middle of a line there, or at a password.
bool HasBegun(GUIObject* owner)
{
    const auto* const line = dynamic_cast<GUIStringGadget*>(FieldOf(owner));
    return line && (line->IsPassword || !line->Text().empty());
}

// His no longer, unless he has begun something.
void Release(GUIObject* owner)
{
    GUIObject* const field = FieldOf(owner);
    if (field && !HasBegun(field))
        field->StateFlags &= ~StatePlayersField;
}

// Or everybody would read what is meant for the chat.
void LetRoomGiveWayTo(const GUIObject* field)
{
    const auto* const line = dynamic_cast<const GUIStringGadget*>(field);
    if (!line || !line->IsChatLine)
        return;
    for (GUIObject* owner : {KeyOwner.Get(), owner_before_modal.Get()})
        if (RoomLine(owner))
            Release(owner);
}

// The field of a window that opens. It is his if he has opened that.
GUIObject* Opened(GUIObject* field)
{
    if (field && HandlesPlayersInput())
        field->StateFlags |= StatePlayersField;
    else if (field)
        field->StateFlags &= ~StatePlayersField;
    return field;
}

bool MayTakeFrom(GUIObject* owner)
{
    return HandlesPlayersInput() || !IsPlayers(owner);
}

} // namespace

void OfferKeyboard(GUIObject* field)
{
    if (field && field->IsHidden())
        return;
    LetRoomGiveWayTo(field);
    const bool is_behind_modal = Modal && !(field && field->IsIn(Modal));
    const bool is_free = MayTakeFrom(KeyOwner);
    if (is_behind_modal && MayTakeFrom(owner_before_modal))
        owner_before_modal = Opened(field);
    if (is_free && !(is_behind_modal && (!KeyOwner || KeyOwner->IsIn(Modal))))
        SetKeyOwner(Opened(field));
}

void LendKeyboard(GUIObject* field)
{
    if (KeyOwner == field)
        return;
    Release(field);
    SetKeyOwner(field);
}

void ClaimKeyboard(GUIObject* field)
{
    SetKeyOwner(field);
    field->StateFlags |= StatePlayersField;
    NoteTypingIn(field);
}

void ReleaseKeyboard()
{
    Release(KeyOwner);
}

GUIObject* RecentField(const GUIObject* window)
{
    for (GUIObject* const field : std::views::reverse(recent_fields))
        if (field && !field->IsHidden() && (!window || field->IsIn(window)))
            return field;
    return nullptr;
}

void ReturnKeyboard()
{
    if (!KeyOwner || KeyOwner->IsHidden())
        SetKeyOwner(RecentField(Modal));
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
    modal_windows.push_back({window, {field}});
    Modal = window;
    if (MayTakeFrom(KeyOwner))
        SetKeyOwner(Opened(field));
}

void EndModal(const GUIObject* window)
{
    const auto ended = std::ranges::find(modal_windows, window, &ModalWindow::Window);
    if (ended == modal_windows.end())
        return;
    const bool was_answered = HasBegun(ended->Box.Field);
    const bool was_asked = ended + 1 == modal_windows.end();
    modal_windows.erase(ended);
    if (!was_asked)
        return;
    if (KeyOwner && KeyOwner->IsIn(window))
        SetKeyOwner(nullptr); // nobody comes back to a field that goes
    Modal = nullptr;
    GUIObject* next_owner = owner_before_modal;
    if (!modal_windows.empty()) {
        Modal = modal_windows.back().Window;
        Modal->BringToFront();
        Modal->RedrawRegion();
        // Whoever has only closed a box goes on with what he has begun.
        if (was_answered || !IsPlayers(owner_before_modal) || !HasBegun(owner_before_modal))
            next_owner = modal_windows.back().Box.Field;
    }
    if (!IsPlayers(KeyOwner))
        SetKeyOwner(next_owner);
    TakeKeyboardFromHidden();
}

void OfferKeyboardToModal()
{
    if (!modal_windows.empty() && !(KeyOwner && KeyOwner->IsIn(Modal)))
        SetKeyOwner(Opened(modal_windows.back().Box.Field));
}

void OfferKeyboardLater(GUIObject* field)
{
    other_box = {field};
}

void OfferKeyboardAfterPause()
{
    const GUIStringGadget* const line = RoomLine(KeyOwner);
    BoxField& box = modal_windows.empty() ? other_box : modal_windows.back().Box;
    if (!line || !line->Text().empty() || PlayerTypesIn(line) || !box.Field ||
        box.Field->IsHidden() || !HasBeenSeen(box))
        return;
    SetKeyOwner(Opened(box.Field));
    if (modal_windows.empty())
        box = {};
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
    NoteTypingIn(window);
    last_key.HasFinished = false;
}

void FinishTyping()
{
    last_key.HasFinished = true;
}

void NotePress(bool in_window)
{
    FinishTyping();
    if (!KeyOwner && !in_window)
        ForgetRecentFields(false);
}

void ForgetRecentFields(bool begun_ones_too)
{
    std::erase_if(
        recent_fields, [=](GUIObject* field) { return begun_ones_too || !HasBegun(field); });
}
