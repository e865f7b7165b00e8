#include "client/settings/password_window.h"

#include "client/message_boxes.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "session/login_session.h"
#include "session/passwords.h"

namespace {

constexpr int message_okay = 0x40000069, message_cancel = 0x4000006A;
constexpr int message_refusal_read = 4009;

constexpr int width = 350, height = 270;
constexpr int field_width = 320, field_height = 20, field_distance = 50;
constexpr int button_width = 90;

constexpr const char* labels[] = {
    "@KType your current password:",
    "@KType your new password:",
    "@KType your new password again to confirm:",
};

} // namespace

ChangePasswordWindow::ChangePasswordWindow(GUIObject* parent)
    : GUIFramedWindow(
          (parent->Width - width) / 2, (parent->Height - height) / 2, width, height,
          "Change Password")
{
    ResizableEdges = 0;
    Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    for (size_t i = 0; i < fields_.size(); ++i) {
        const int y = TopBorder + 35 + int(i) * field_distance;
        fields_[i] = new GUIStringGadget(LeftBorder + 4, y, field_width, field_height);
        fields_[i]->IsPassword = true;
        AddChild(fields_[i]);
        if (i > 0)
            fields_[i - 1]->NextTabObject = fields_[i];
    }
    MainField = fields_.front();

    constexpr int gap = (width - 2 * button_width) / 3;
    for (GUIButton* button :
         {AddAButton(gap, 0, button_width, message_okay, StandardOkay),
          AddAButton(2 * gap + button_width, 0, button_width, message_cancel, StandardCancel)}) {
        button->Y = Height - button->Height - 12;
        AddChild(button);
    }
    parent->AddChildToHead(this);
    Begin();
}

void ChangePasswordWindow::Begin()
{
    Enable();
    OfferKeyboard(MainField);
    RedrawRegion();
}

void ChangePasswordWindow::ChangePassword()
{
    const auto& [current, password, confirmation] = fields_;
    const std::string_view fault = ValidateNewPassword(password->Text(), confirmation->Text());
    if (!fault.empty())
        return Refuse(fault);
    Session.HandleDatagramToLoginServer(ChangePasswordPacket(current->Text(), password->Text()));
    Destroy(this);
}

void ChangePasswordWindow::Refuse(std::string_view reason)
{
    for (GUIStringGadget* field : fields_)
        field->Clear();
    HideWindow(this);
    OpenBox({
        .Text = std::string(reason),
        .Okay = message_refusal_read,
        .Target = this,
        .Background = "backgrnd/menublue.tga",
        .HasFrame = true, // or it would melt into the page
    });
}

bool ChangePasswordWindow::HandleMessage(const GUIMessage& message)
{
    const bool is_last_enter = message.Code == MessageEnter && message.P3 == fields_.back();
    if (message.Code == message_okay || is_last_enter)
        ChangePassword();
    else if (message.Code == message_cancel)
        Destroy(this);
    else if (message.Code == message_refusal_read)
        Begin();
    else
        return false;
    return true;
}

void ChangePasswordWindow::DrawChildren(int x, int y)
{
    GUIFramedWindow::DrawChildren(x, y);
    for (size_t i = 0; i < fields_.size(); ++i)
        MedFont->Print(x + fields_[i]->X, y + fields_[i]->Y - 17, labels[i]);
}
