#include "gui/focus.h"

#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/framed_window.h"
#include "gui/string_gadget.h"
#include "platform/os_clock.h"

#include <algorithm>
#include <optional>
#include <ranges>

namespace {

struct ModalWindow {
    GUIObject* Window;
    GUIRef<GUIObject> Field; // if it has one
    platform::nanoseconds Since = platform::MonotonicTime();
    bool IsLeft = false; // he goes on in a line beside it, as if it weren't there
};
std::vector<ModalWindow> modal_windows; // the newest last

// Where he has been, the newest last: fields that have had the keyboard, and what he has clicked
// that takes none. When one goes, he is back at the one before.
struct Place {
    GUIRef<GUIObject> Object;
    bool TakesKeys;
};
std::vector<Place> places;

struct {
    GUIRef<GUIObject> Window; // that it was for
    platform::nanoseconds At{};
    std::optional<platform::nanoseconds> FinishedAt; // since then, as by a click
} last_key;

void AddPlace(GUIObject* object, bool takes_keys)
{
    std::erase_if(
        places, [=](const Place& place) { return !place.Object || place.Object == object; });
    places.push_back({object, takes_keys});
}

void SetKeyOwner(GUIObject* object)
{
    if (KeyOwner)
        KeyOwner->RedrawRegion(); // its caret
    KeyOwner = object;
    if (!object)
        return;
    object->RedrawRegion();
    AddPlace(object, true);
}

// Who gets the keyboard when he comes back to the newest place that is still there and fits; null
// for nobody.
GUIObject* OwnerAt(const auto& fits)
{
    for (const auto& [object, takes_keys] : std::views::reverse(places))
        if (object && !object->IsHidden() && fits(object.Get()))
            return takes_keys ? object.Get() : nullptr;
    return nullptr;
}

GUIObject* OwnerBeforeModal()
{
    return OwnerAt([](const GUIObject* place) {
        return std::ranges::none_of(
            modal_windows, [=](const ModalWindow& modal) { return place->IsIn(modal.Window); });
    });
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
    for (GUIObject* owner : {KeyOwner.Get(), OwnerBeforeModal()})
        if (RoomLine(owner))
            Release(owner);
}

// The field of a window that opens. It is his if he has opened that.
GUIObject* Opened(GUIObject* field)
{
    if (field && HandlesPlayersInput()) {
        field->StateFlags |= StatePlayersField;
        last_key.FinishedAt = {}; // he is about to type
    } else if (field) {
        field->StateFlags &= ~StatePlayersField;
    }
    return field;
}

// The line that a click anywhere in a window is for, if it has one.
GUIStringGadget* MainLineAround(GUIObject* object)
{
    const GUIFramedWindow* const window = WindowAround(object);
    return window ? dynamic_cast<GUIStringGadget*>(window->MainField.Get()) : nullptr;
}

// Whether he types in the chat of a tab, such as a room's or a duel's: one without its own window.
bool IsInTabsChat(GUIObject* owner)
{
    auto* const line = dynamic_cast<GUIStringGadget*>(FieldOf(owner));
    return line && line->IsChatLine && !MainLineAround(line);
}

bool MayTakeFrom(GUIObject* owner)
{
    return HandlesPlayersInput() || !IsPlayers(owner);
}

} // namespace

bool HasLeftModal()
{
    return !modal_windows.empty() && modal_windows.back().IsLeft;
}

void OfferKeyboard(GUIObject* field)
{
    if (field && field->IsHidden())
        return;
    LetRoomGiveWayTo(field);
    const bool is_behind_modal = Modal && !HasLeftModal() && !(field && field->IsIn(Modal));
    const bool is_free = MayTakeFrom(KeyOwner);
    if (is_free && !(is_behind_modal && (!KeyOwner || KeyOwner->IsIn(Modal))))
        SetKeyOwner(Opened(field));
    else if (is_behind_modal && field && MayTakeFrom(OwnerBeforeModal()))
        AddPlace(Opened(field), true);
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
    NoteKeyFor(field); // he is about to type
}

void ReleaseKeyboard()
{
    Release(KeyOwner);
}

GUIObject* LastOwnerIn(const GUIObject* window)
{
    return OwnerAt([=](const GUIObject* place) { return place->IsIn(window); });
}

void ReturnKeyboard()
{
    TakeKeyboardFromHidden();
    if (KeyOwner)
        return;
    if (GUIObject* const last = LastOwnerIn(Modal && !HasLeftModal() ? Modal.Get() : GUIObjList[0]))
        ClaimKeyboard(last);
    FinishTyping();
}

void ReleaseKeyboardAfterClick()
{
    if (last_key.FinishedAt &&
        platform::MonotonicTime() - *last_key.FinishedAt < platform::seconds(10))
        Release(KeyOwner);
}

void TakeKeyboardFromHidden()
{
    if (KeyOwner && KeyOwner->IsHidden())
        KeyOwner = nullptr;
}

void MakeModal(GUIObject* window, GUIObject* field)
{
    if (KeyOwner)
        AddPlace(KeyOwner, true); // a list that he clicks takes it by itself
    modal_windows.push_back({window, field});
    Modal = window;
    if (MayTakeFrom(KeyOwner))
        SetKeyOwner(Opened(field));
}

void EndModal(const GUIObject* window)
{
    const auto ended = std::ranges::find(modal_windows, window, &ModalWindow::Window);
    if (ended == modal_windows.end())
        return;
    const bool was_answered = HasBegun(ended->Field);
    const bool was_asked = ended + 1 == modal_windows.end();
    GUIObject* const before = OwnerAt([=](const GUIObject* place) { return !place->IsIn(window); });
    modal_windows.erase(ended);
    if (!was_asked)
        return;
    if (KeyOwner && KeyOwner->IsIn(window))
        SetKeyOwner(nullptr);
    Modal = nullptr;
    GUIObject* next_owner = before;
    if (!modal_windows.empty()) {
        Modal = modal_windows.back().Window;
        Modal->BringToFront();
        Modal->RedrawRegion();
        // Whoever has only closed a box goes on with what he has begun, or with the line that he
        // has left the boxes for. But everybody would read what he begins in a room's.
        const bool goes_on = HasLeftModal()
                                 ? HasBegun(before) || (before && !RoomLine(before))
                                 : HasBegun(before) && IsPlayers(before) && !was_answered;
        if (!goes_on)
            next_owner = modal_windows.back().Field;
    }
    if (!IsPlayers(KeyOwner))
        SetKeyOwner(next_owner);
    TakeKeyboardFromHidden();
}

void OfferKeyboardToModal()
{
    if (modal_windows.empty())
        return;
    modal_windows.back().IsLeft = false;
    if (!(KeyOwner && KeyOwner->IsIn(Modal)))
        SetKeyOwner(Opened(modal_windows.back().Field));
}

void ClaimLineBesideModal(GUIObject* pressed)
{
    auto* line = dynamic_cast<GUIStringGadget*>(pressed);
    if (!line && IsInTabsChat(KeyOwner) && !dynamic_cast<GUIButton*>(pressed))
        line = MainLineAround(pressed);
    if (!line || line->IsHidden() || line->Flags & FlagDisplayOnly)
        return;
    for (ModalWindow& modal : modal_windows)
        modal.IsLeft = true;
    ClaimKeyboard(line);
}

bool MoveOffKeyboard(GUIObject& window)
{
    const auto* const line = dynamic_cast<GUIStringGadget*>(FieldOf(KeyOwner));
    if (!line || line->IsIn(&window))
        return false;
    const GUIObject* beside = line; // becomes the window that it is in
    while (beside->Parent && !dynamic_cast<const GUIFramedWindow*>(beside))
        beside = beside->Parent;
    const auto on_screen = [](const GUIObject& object) {
        return Area{object.AbsoluteX(), object.AbsoluteY(), object.Width, object.Height};
    };
    const auto hides_at = [&](const Area& place) { // so much of the line
        window.PlaceAt(place);
        window.ClampToBorders();
        return Intersection(on_screen(*line), on_screen(window)).Width;
    };
    const Area old = window.Bounds(), taken = on_screen(*beside);
    const auto at = [&](int x, int y) { return Area{x, y, old.Width, old.Height}; };
    window.PlaceAt(std::ranges::min(
        {old, at(taken.Right(), old.Y), at(taken.X - old.Width, old.Y), at(old.X, taken.Bottom()),
         at(old.X, taken.Y - old.Height)},
        {}, hides_at));
    window.ClampToBorders();
    return window.Bounds() != old;
}

void OfferKeyboardAfterPause()
{
    const GUIStringGadget* const line = RoomLine(KeyOwner);
    const bool gives_way = line && line->Text().empty() && !PlayerTypesIn(line);
    if (gives_way && Modal && !HasLeftModal() && !Modal->IsHidden() && modal_windows.back().Field &&
        platform::MonotonicTime() - modal_windows.back().Since > platform::seconds(1))
        OfferKeyboardToModal();
}

bool PlayerTypesIn(const GUIObject* window)
{
    const GUIObject* const typed_in = last_key.Window;
    return typed_in && (typed_in->IsIn(window) || window->IsIn(typed_in)) &&
           platform::MonotonicTime() - last_key.At < platform::seconds(3);
}

bool PlayerHasFinishedTyping()
{
    return last_key.FinishedAt.has_value();
}

void NoteKeyFor(GUIObject* window)
{
    last_key = {window, platform::MonotonicTime(), {}};
    const auto has_keyboard = [](const ModalWindow& modal) {
        return KeyOwner && KeyOwner->IsIn(modal.Window);
    };
    if (std::ranges::any_of(modal_windows, has_keyboard)) // he is back at all of them
        for (ModalWindow& modal : modal_windows)
            modal.IsLeft = false;
}

void FinishTyping()
{
    last_key.FinishedAt = platform::MonotonicTime();
}

void NotePlace(GUIObject* place)
{
    if (place && !KeyOwner)
        AddPlace(place, false);
}

void NoteTab(GUIObject* shown, const GUIObject* hidden)
{
    AddPlace(shown, false);
    if (!KeyOwner)
        return;
    const auto last_hidden =
        std::ranges::find_if(std::views::reverse(places), [=](const Place& place) {
            return hidden && place.Object && place.Object->IsIn(hidden);
        });
    std::rotate(last_hidden.base(), places.end() - 1, places.end());
}

void LeaveKeyboard(GUIObject* place)
{
    const auto* const line = dynamic_cast<GUIStringGadget*>(KeyOwner.Get());
    if (line && line->IsPassword)
        return; // or everybody could read the rest of it
    SetKeyOwner(nullptr);
    NotePlace(place);
}
