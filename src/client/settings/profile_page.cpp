#include "client/settings/profile_page.h"

#include "gui/default_fonts.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "session/login_session.h"
#include "session/my_profile.h"

namespace {

constexpr struct {
    const char* Label;
    std::string PersonalStats::*Text;
} rows[] = {
    {"@zYour real name:", &PersonalStats::RealName},
    {"@zEmail address:", &PersonalStats::Email},
    {"@zComment:", &PersonalStats::Comment},
};

constexpr int left = 10, top = 36, row_height = 70, field_width = 420;

} // namespace

ProfilePrefsWindow::ProfilePrefsWindow()
    : SettingsPageWindow("icons/iprofile.tga", "file:webhelp/information.htm")
{
    for (int y = top; GUIStringGadget * &field : fields_) {
        field = new GUIStringGadget(left, y, field_width, MedFont->LineHeight + 5);
        AddChild(field);
        y += row_height;
    }
    for (size_t i = 0; i < fields_.size(); ++i)
        fields_[i]->NextTabObject = fields_[(i + 1) % fields_.size()];
    fields_.front()->SizeLimit = RealNameSize;
}

void ProfilePrefsWindow::Apply()
{
    for (size_t i = 0; i < fields_.size(); ++i)
        MyProfile.*rows[i].Text = fields_[i]->Text();
    Session.HandleDatagramToLoginServer(MyProfile.TextsPacket());
}

void ProfilePrefsWindow::RestoreSettings()
{
    for (size_t i = 0; i < fields_.size(); ++i)
        fields_[i]->Set(MyProfile.*rows[i].Text);
}

bool ProfilePrefsWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code == MessageEnter)
        return SettingsPageWindow::HandleMessage({.Code = MessageOkay});
    return SettingsPageWindow::HandleMessage(message);
}

void ProfilePrefsWindow::DrawTexts(int x, int y) const
{
    for (size_t i = 0; i < fields_.size(); ++i)
        MedFont->Print(x + left, y + fields_[i]->Y - MedFont->LineHeight - 2, rows[i].Label);
}
