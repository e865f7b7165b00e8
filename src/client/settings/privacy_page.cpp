#include "client/settings/privacy_page.h"

#include "client/settings/choice_box.h"
#include "gfx/font2.h"
#include "gui/default_fonts.h"
#include "session/login_session.h"

namespace {

constexpr struct {
    const char* Text;
    PrivacyBits Piece;
} questions[] = {
    {"@zWho do you want to have access to when you logged in last?", LastLogInPrivacy},
    {"@zWho do you want to have access to your real name?", RealNamePrivacy},
    {"@zWho do you want to have access to your email address?", EmailPrivacy},
};

constexpr const char* audiences[] = {"All players", "Only my buddies", "No one"};

// Boxes are numbered through all questions, and send this with their number added.
constexpr int message_first_box = 0x40000078;
constexpr int boxes_per_question = std::size(audiences);
constexpr int box_count = std::size(questions) * boxes_per_question;

int QuestionY(int question)
{
    return 10 + 90 * question;
}

int AnswerY(int box)
{
    const int row = box % boxes_per_question + 1;
    return QuestionY(box / boxes_per_question) + row * (MedFont->LineHeight + 5);
}

} // namespace

PrivacyPrefsWindow::PrivacyPrefsWindow()
    : SettingsPageWindow("icons/iprivacy.tga", "file:webhelp/info_options.htm")
{
    for (int box = 0; box < box_count; ++box) {
        const auto is_chosen = [this, box] {
            return answers_[box / boxes_per_question] == Audience(box % boxes_per_question);
        };
        AddChild(new ChoiceBox(40, AnswerY(box) + 1, message_first_box + box, is_chosen));
    }
}

void PrivacyPrefsWindow::Apply()
{
    MyProfile.PrivacyFlags = 0;
    for (size_t i = 0; i < answers_.size(); ++i)
        MyProfile.PrivacyFlags |= FlagsFor(answers_[i], questions[i].Piece);
    Session.HandleDatagramToLoginServer(MyProfile.PrivacyPacket());
}

void PrivacyPrefsWindow::RestoreSettings()
{
    for (size_t i = 0; i < answers_.size(); ++i)
        answers_[i] = AudienceOf(MyProfile.PrivacyFlags, questions[i].Piece);
}

bool PrivacyPrefsWindow::HandleMessage(const GUIMessage& message)
{
    const int box = message.Code - message_first_box;
    if (box < 0 || box >= box_count)
        return SettingsPageWindow::HandleMessage(message);
    answers_[box / boxes_per_question] = Audience(box % boxes_per_question);
    Redraw();
    return true;
}

void PrivacyPrefsWindow::DrawTexts(int x, int y) const
{
    for (size_t i = 0; i < std::size(questions); ++i)
        MedFont->Print(x + 10, y + QuestionY(int(i)), questions[i].Text);
    for (int box = 0; box < box_count; ++box)
        MedFont->Print(x + 60, y + AnswerY(box), audiences[box % boxes_per_question]);
}
