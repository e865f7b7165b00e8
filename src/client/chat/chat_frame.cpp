#include "client/chat/chat_panel.h"
#include "client/outer_main_window.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "net/packet_types.h"
#include "session/number_packets.h"

// A chat panel in a window of its own.

GUIFramedChatBox::GUIFramedChatBox(
    ChatChannelType type, int x, int y, int w, int h, std::string_view title, TitleBar title_bar)
    : GUIFramedWindow(x, y, w, h, title, title_bar),
      Panel(new GUIUnFramedChatBox(x, y, w, h, type, this))
{
    if (type == CHAT_ROOM)
        Flags |= FlagNeverToFront;
    else
        MainField = Panel->InputLine;
    ResizableEdges = RightEdge | LeftEdge | BottomEdge;
    MinExtraWidth = 160;
    MinExtraHeight = 65;
    Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    AddChildToHead(Panel);
}

void GUIFramedChatBox::LayoutChildren()
{
    Panel->PlaceAt(Inside());
    GUIFramedWindow::LayoutChildren();
}

void GUIFramedChatBox::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (IsMinimized()) {
        if (type == ButtonEventType::LeftPress)
            UnMinimize();
        return;
    }
    // A room's chat, whose bar is hidden, stays: it could be brought back in another room.
    if (DragBar && type == ButtonEventType::LeftDoubleClick && DragBar->HitTest(x, y))
        return Minimize();
    // Not at a release: the click may just have opened another window.
    const bool press = IsAnyLeftPress(type) || type == ButtonEventType::RightPress;
    if (press && DragBar && DragBar->Draggable && !(Flags & FlagNeverToFront)) {
        BringToFront();
        RedrawRegion();
    }
    GUIFramedWindow::DoButtonEvent(type, x, y, modifiers);
}

bool GUIFramedChatBox::HandleMessage(const GUIMessage& message)
{
    if (message.Code == MessageCardNameClicked || message.Code == MessageChatUserClicked)
        return Send(Parent, message);
    if (message.Code != MessageCloseWindow)
        return GUIFramedWindow::HandleMessage(message);
    HideWindow(this);
    if (Panel->ChannelType == CHAT_SYSTEM) {
        SendNumber(PacketLeaveSystemChat, Panel->ChannelID);
        Destroy(this);
    }
    return true;
}

void HandleSystemChat(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t channel_id = reader.At(12).U32();
    auto* const frame =
        new GUIFramedChatBox(CHAT_SYSTEM, 120, 120, 600, 250, reader.Text(), TitleBar::Both);
    frame->Panel->ChannelID = channel_id;
    ShowInFront(OuterMainWindow, frame);
    frame->Panel->TakeKeyboard();
    if (MoveOffKeyboard(*frame))
        frame->RedrawRegion();
}
