#include "client/chat/kick_window.h"

#include "base/localised_text.h"
#include "client/chat/user_texts.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/drop_down_box.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "net/packet_types.h"
#include "session/login_session.h"

#include <cstdlib>

namespace {

constexpr int message_cancel = 0x400F4242, message_okay = 0x400F4244;
constexpr int reason_size = 256;

constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
constexpr struct {
    const char* Text;
    int Seconds;
} durations[] = {
    {"1 min", minute},       {"5 min", 5 * minute}, {"15 min", 15 * minute},
    {"30 min", 30 * minute}, {"1 hour", hour},      {"6 hours", 6 * hour},
    {"12 hours", 12 * hour}, {"1 day", day},        {"1 week", 7 * day},
    {"2 weeks", 14 * day},   {"30 days", 30 * day}, {"60 days", 60 * day},
    {"6 months", 180 * day}, {"1 year", 365 * day}, {"Permanently", INT32_MAX},
};

int LongestDuration()
{
    constexpr uint32_t junior_level = 2;
    return (Session.AccountFlags & PrivilegeLevelBits) == junior_level ? day : INT32_MAX;
}

} // namespace

KickUserWindow::KickUserWindow(uint32_t user_id, std::string_view name, Sanction sanction)
    : GUIFramedWindow(130, 130, 380, 220, "", TitleBar::Both), mute_(sanction == Sanction::Mute),
      name_(WithPaleColours(name)), duration_(new GUIDropDownBox(250, TopBorder + 25, 90, 5)),
      reason_(new GUIStringGadget(LeftBorder + 4, 0, Width - LeftBorder - RightBorder - 8, 20)),
      id_(new GUIStringGadget(LeftBorder + 45, duration_->Y, 70, 20)),
      okay_(AddAButton(0, 0, -1, message_okay, StandardOkay)),
      cancel_(AddAButton(0, 0, -1, message_cancel, StandardCancel))
{
    Title = GetString(mute_ ? "Mute User Window" : "Kick User Window");
    Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    ResizableEdges = 0;

    duration_->Height = 22;
    for (const auto& [text, seconds] : durations)
        if (seconds <= LongestDuration())
            duration_->AddItem(GetString(text), seconds);
    reason_->Y = id_->Y + id_->Height + 65;
    reason_->SizeLimit = reason_size;
    MainField = reason_;
    id_->SizeLimit = 12;
    id_->Set(std::to_string(user_id));
    okay_->HelpString = GetString(mute_ ? "Mute User" : "Kick User");
    PlaceButtons(*this, {cancel_, okay_}, {.Right = 4, .Bottom = 4, .Between = 4});
    for (GUIObject* child :
         std::initializer_list<GUIObject*>{duration_, reason_, id_, okay_, cancel_})
        AddChild(child);
}

void KickUserWindow::Enable()
{
    GUIFramedWindow::Enable();
    TakeKeyboard();
}

void KickUserWindow::DrawChildren(int x, int y)
{
    MedFont->PrintF(
        x + reason_->X, y + reason_->Y - MedFont->LineHeight - 2,
        GetFormat(mute_ ? "Reason for muting [%s]." : "Reason for kicking [%s]."), name_);
    DrawLabel(x, y, *id_, "ID:");
    DrawLabel(x, y, *duration_, "How Long:", 4);
    GUIFramedWindow::DrawChildren(x, y);
}

bool KickUserWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case message_okay:
        SendOrder();
        [[fallthrough]];
    case message_cancel:
    case MessageCloseWindow:
        Destroy(this);
        return true;
    }
    return GUIFramedWindow::HandleMessage(message);
}

void KickUserWindow::SendOrder() const
{
    ByteWriter order = Packet(mute_ ? PacketMute : PacketKick);
    order.Text(reason_->Text(), reason_size);
    order.U32(duration_->GetSelectedValue());
    order.U32(uint32_t(std::atoll(id_->Text().c_str())));
    Session.HandleDatagramToLoginServer(order);
}
