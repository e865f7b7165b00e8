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

// So that a new window doesn't hide an older one's title. It passes them from above.
void Cascade(GUIFramedChatBox& frame)
{
    std::vector<const GUIFramedChatBox*> others;
    for (const GUIUnFramedChatBox* panel : ChatWindowArray)
        if (panel->ChannelType == CHAT_PRIVATE && panel->Frame != &frame)
            others.push_back(panel->Frame);
    std::ranges::sort(others, {}, [](const auto* other) { return std::pair(other->Y, other->X); });
    for (const GUIFramedChatBox* other : others) {
        if (std::abs(other->Y - frame.Y) < 18) {
            frame.X += 12;
            frame.Y = other->Y + 18;
            frame.ClampToBorders();
        }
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
        CHAT_PRIVATE, 100, 100, 600, 200, WithPaleColours(title), TitleBar::Both);
    frame->Disable();
    OuterMainWindow->AddChild(frame);
    Cascade(*frame);
    frame->Panel->ChannelID = partner.ID;
    frame->Panel->AddUser(name, partner.BareName, partner.ID);
    UpdateNamesInChatWindows();
    return frame->Panel;
}

} // namespace

GUIUnFramedChatBox& OpenPrivateChat(const ListedUser& partner, OpenedBy opener)
{
    GUIUnFramedChatBox* panel = FindChatPanel(CHAT_PRIVATE, partner.ID);
    if (!panel)
        panel = NewPrivateChat(partner, opener);
    GUIFramedChatBox& frame = *panel->Frame;
    const bool closed = frame.Flags & FlagDisabled && !frame.IsMinimized();
    if (opener == OpenedBy::Partner && !closed)
        return *panel;

    frame.UnMinimize();
    ShowInFront(OuterMainWindow, &frame);
    panel->TakeKeyboard();
    if (MoveOffKeyboard(frame)) {
        Cascade(frame);
        frame.RedrawRegion();
    }
    if (opener == OpenedBy::Partner)
        ActivateWindowAndOrBeep(MainWindow, "sounds/bell.wav");
    return *panel;
}
