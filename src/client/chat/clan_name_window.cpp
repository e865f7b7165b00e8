#include "client/chat/clan_name_window.h"

#include "base/localised_text.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "net/packet_types.h"
#include "session/login_session.h"

namespace {

constexpr int message_cancel = 0x4000046D;

} // namespace

NewClanRequestWindow::NewClanRequestWindow()
    : NewClanRequestWindow("Request New Clan", "Clan Name", MessageNewClanOkay)
{
}

NewClanRequestWindow::NewClanRequestWindow(std::string_view title, const char* label, int okay)
    : GUIFramedWindow(0, 0, 350, 100, GetString(title), TitleBar::Close),
      field_(new GUIStringGadget(0, 0, 0, 0)), label_(label),
      okay_(AddAButton(0, 0, -1, okay, StandardOkay)),
      cancel_(AddAButton(0, 0, -1, message_cancel, StandardCancel))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    field_->SizeLimit = 128;
    MainField = field_;
    AddChild(okay_);
    AddChild(cancel_);
    AddChild(field_);
}

void NewClanRequestWindow::SendText() const
{
    // The server fills in who asks.
    Session.HandleDatagramToLoginServer(
        Packet(PacketClanRequest).At(46).Text(field_->Text()).U16(0));
}

void NewClanRequestWindow::Enable()
{
    GUIFramedWindow::Enable();
    TakeKeyboard();
}

void NewClanRequestWindow::Disable()
{
    GUIFramedWindow::Disable();
    TakeKeyboardFromHidden();
}

void NewClanRequestWindow::LayoutChildren()
{
    PlaceButtons(*this, {cancel_, okay_}, {.Right = 4, .Bottom = 2, .Between = 3});
    PlaceFieldAbove(*this, *field_, 75, *okay_);
    GUIFramedWindow::LayoutChildren();
}

void NewClanRequestWindow::DrawChildren(int x, int y)
{
    DrawLabel(x, y, *field_, label_);
    GUIFramedWindow::DrawChildren(x, y);
}

bool NewClanRequestWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code == okay_->Message)
        Send(Parent, {.Code = message.Code, .P3 = this});
    else if (message.Code != message_cancel && message.Code != MessageCloseWindow)
        return GUIFramedWindow::HandleMessage(message);
    RedrawRegion();
    Disable();
    return true;
}

ClanInfoStringWindow::ClanInfoStringWindow()
    : NewClanRequestWindow("Clan Message Window", "Message", MessageClanMessageOkay)
{
}

void ClanInfoStringWindow::SendText() const
{
    Session.HandleDatagramToLoginServer(Packet(PacketClanMessage).Text(field_->Text()));
}
