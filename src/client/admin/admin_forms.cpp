#include "client/admin/admin_forms.h"

#include "base/localised_text.h"
#include "base/md5.h"
#include "client/message_boxes.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/focus.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "session/login_session.h"
#include "session/number_packets.h"
#include "session/passwords.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr int message_create = 0x400F4241;
constexpr int field_height = 20, widest_field = 600;
constexpr size_t shortest_name = 3, name_size = 30;
constexpr size_t shortest_password = 4, password_size = 33;

GUIStringGadget* NewField()
{
    return new GUIStringGadget(0, 0, 0, field_height);
}

} // namespace

AccountCreationWindow::AccountCreationWindow()
    : GUIFramedWindow(0, 0, 0, 0, GetString("Create Account")), name_(NewField()),
      password_(NewField()), administrator_(new GUIToggleButton(0, 0, 0, &is_administrator_)),
      test_account_(new GUIToggleButton(0, 0, 0, &is_test_account_)),
      create_(new GUIButton(
          0, 0, -1, -1, "Create", ButtonDrawMode::Texture, message_create,
          CurGfxDevice->LoadTexture("signscrn/sibut01.tga")))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    name_->SizeLimit = name_size;
    name_->NextTabObject = password_;
    MainField = name_;
    password_->SizeLimit = password_size;
    password_->IsPassword = true;
    password_->NextTabObject = name_;
    for (GUIObject* control : std::initializer_list<GUIObject*>{
             name_, password_, administrator_, test_account_, create_}) {
        control->X = LeftBorder + 10;
        AddChild(control);
    }
}

void AccountCreationWindow::LayoutChildren()
{
    const int line = MedFont->LineHeight;
    name_->Width = password_->Width = std::clamp(Inside().Width - 20, 0, widest_field);
    name_->Y = TopBorder + 10 + line;
    password_->Y = name_->Y + name_->Height + 20 + line;
    administrator_->Y = password_->Y + line + 40;
    test_account_->Y = administrator_->Y + administrator_->Height + 2 * line;
    create_->Y = Height - BottomBorder - 5 - create_->Height;
    GUIFramedWindow::LayoutChildren();
}

void AccountCreationWindow::DrawChildren(int x, int y)
{
    const std::pair<const GUIObject*, const char*> labels[] = {
        {name_, "New User Name"},
        {password_, "New Password"},
        {administrator_, "Administrator"},
        {test_account_, "Test account"},
    };
    for (const auto& [control, label] : labels)
        MedFont->PrintF(
            x + control->X, y + control->Y - MedFont->LineHeight - 2, "@B%s", GetString(label));
    GUIFramedWindow::DrawChildren(x, y);
}

bool AccountCreationWindow::HandleMessage(const GUIMessage& message)
{
    const std::string &name = name_->Text(), &password = password_->Text();
    if (message.Code != message_create || name.size() < shortest_name ||
        password.size() < shortest_password)
        return false;
    if (password.starts_with(DigestMark)) {
        ShowWarningBox(GetString("Passwords must not begin with #~."));
        return true;
    }
    const uint32_t flags = (is_administrator_ ? AccountIsAdministrator : 0) |
                           (is_test_account_ ? AccountIsForTests : 0);
    ByteWriter request = Packet(PacketCreateAccount);
    request.Text(name, name_size).Text(ConvertStringToMD5(password), DigestFieldSize);
    request.At(76).U16(uint16_t(flags)).At(80);
    Session.HandleDatagramToLoginServer(request);
    return true;
}

GameRequestorWindow::GameRequestorWindow(std::string_view english_title, PacketKind request)
    : GUIFramedWindow(0, 0, 0, 0, GetString(english_title)), request_(request), game_id_(NewField())
{
    Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    LeftBorder = RightBorder = TopBorder = BottomBorder = 5;
    MainField = game_id_;
    AddChild(game_id_);
}

void GameRequestorWindow::LayoutChildren()
{
    game_id_->X = LeftBorder;
    game_id_->Y = Height - BottomBorder - 1 - game_id_->Height;
    game_id_->Width = Inside().Width;
    GUIFramedWindow::LayoutChildren();
}

bool GameRequestorWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageEnter)
        return false;
    const std::string& text = game_id_->Text();
    uint32_t game_id = 0; // for what is no such number
    std::from_chars(text.data(), text.data() + text.size(), game_id);
    SendNumber(request_, game_id);
    game_id_->Clear();
    FinishTyping(); // he waits for the game, whose tab may show itself
    Redraw();
    return true;
}
