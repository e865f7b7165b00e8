#include "client/chat/private_chat.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/chat/chat_panel.h"
#include "client/chat/user_lists.h"
#include "client/chat/user_texts.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "gui/focus.h"
#include "gui/form_layout.h"

#include <algorithm>

namespace {

constexpr int usual_x = 100, usual_y = 100;
constexpr int step_x = 12, step_y = 18; // a title is as high

// The half with the name is what counts.
bool HidesATitle(const GUIFramedChatBox& frame)
{
    return std::ranges::any_of(ChatWindowArray, [&](const GUIUnFramedChatBox* panel) {
        const GUIFramedChatBox* const other = panel->Frame;
        if (panel->ChannelType != CHAT_PRIVATE || other == &frame || other->Flags & FlagDisabled)
            return false;
        const Area title = {other->X, other->Y, other->Width / 2, step_y};
        return Intersection(frame.Bounds(), title).Width > 0;
    });
}

// The first place, from the usual one down and then from the top, that hides neither the line in
// use nor the title of another chat.
bool FindFreePlace(GUIFramedChatBox& frame)
{
    const int room = OuterMainWindow->Height - frame.Height;
    for (int step = 0; step * step_y < room; ++step) {
        frame.X = usual_x + step * step_x;
        frame.Y = (usual_y + step * step_y) % room;
        frame.ClampToBorders();
        if (!HidesATitle(frame) && !MoveOffKeyboard(frame))
            return true;
    }
    return false;
}

// So that no window hides another whole, not even one that is closed now and comes back.
void Cascade(GUIFramedChatBox& frame, int down)
{
    const auto hides = [&](const GUIUnFramedChatBox* panel) {
        const GUIFramedChatBox* const other = panel->Frame;
        return panel->ChannelType == CHAT_PRIVATE && other != &frame && other->X == frame.X &&
               other->Y == frame.Y;
    };
    for (size_t i = 0; i < ChatWindowArray.size() && std::ranges::any_of(ChatWindowArray, hides);
         ++i) {
        frame.X += step_x;
        frame.Y += down;
        if (frame.Bounds().Right() > OuterMainWindow->Width)
            frame.X = 0; // at the edge all would get the same place
        frame.ClampToBorders();
    }
}

// It is still hidden.
GUIUnFramedChatBox* NewPrivateChat(const ListedUser& partner, OpenedBy opener)
{
    const std::string name = KillEndSymbols(partner.Name);
    const std::string title = opener == OpenedBy::Player
                                  ? SPrintF(GetFormat("[%s] (private chat)"), name)
                                  : SPrintF("%s (private chat)", NameWithID(name, partner.ID));
    auto* const frame = new GUIFramedChatBox(
        CHAT_PRIVATE, usual_x, usual_y, 600, 200, WithPaleColours(title), TitleBar::Both);
    frame->Disable();
    OuterMainWindow->AddChild(frame);
    Cascade(*frame, step_y);
    frame->Panel->ChannelID = partner.ID;
    frame->Panel->AddUser(name, partner.BareName, partner.ID);
    UpdateNamesInChatWindows();
    return frame->Panel;
}

} // namespace

GUIUnFramedChatBox& OpenPrivateChat(const ListedUser& partner, OpenedBy opener)
{
    GUIUnFramedChatBox* panel = FindChatPanel(CHAT_PRIVATE, partner.ID);
    const bool keeps_place = panel && opener == OpenedBy::Player; // unless it hides his line
    if (!panel)
        panel = NewPrivateChat(partner, opener);
    GUIFramedChatBox& frame = *panel->Frame;
    const bool closed = frame.Flags & FlagDisabled && !frame.IsMinimized();
    if (opener == OpenedBy::Partner && !closed)
        return *panel;

    frame.UnMinimize();
    ShowInFront(OuterMainWindow, &frame);
    panel->TakeKeyboard();
    const Area old = frame.Bounds();
    const bool is_in_the_way = MoveOffKeyboard(frame) || (!keeps_place && HidesATitle(frame));
    if (is_in_the_way && !FindFreePlace(frame)) { // then at least the line
        frame.PlaceAt(old);
        MoveOffKeyboard(frame);
    }
    Cascade(frame, 0);
    frame.RedrawRegion();
    if (opener == OpenedBy::Partner)
        ActivateWindowAndOrBeep(MainWindow, "sounds/bell.wav");
    return *panel;
}
