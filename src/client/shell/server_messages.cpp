#include "client/shell/server_messages.h"

#include "base/localised_text.h"
#include "client/main_window.h"
#include "client/session/login_session.h"
#include "client/shell/outer_main_window.h"
#include "client/window_messages.h"
#include "gui/simple_dialog.h"

namespace {

constexpr size_t longest_text = 1023, longest_link = 255;

struct Notice {
    std::string Text;
    std::string HelpLink; // behind a help button; empty for none
    bool RefusesLogIn;
    bool TooBusy; // comes again and again: one box is enough
};

GUIRef<GUISimpleDialogBox> too_busy_box; // the last one

Notice ReadNotice(ByteView packet)
{
    ByteReader reader(packet);
    Notice notice;
    notice.RefusesLogIn = reader.At(12).U8() & 1;
    notice.Text = reader.Text(longest_text);
    notice.TooBusy = notice.Text.find("server is too busy") != notice.Text.npos;
    if (const size_t end = notice.Text.find('\xFF'); end != notice.Text.npos) {
        notice.HelpLink = notice.Text.substr(end + 1, longest_link);
        notice.Text.resize(end);
    }
    return notice;
}

void ShowNotice(const Notice& notice)
{
    const bool only_repeats =
        notice.TooBusy && notice.HelpLink.empty() && too_busy_box && Modal == too_busy_box.Get();
    if (only_repeats)
        return;
    SimpleDialog message = {
        .Title = GetString("Message Window"),
        .Text = notice.Text,
        .Okay = DialogOnlyCloses,
    };
    if (!notice.HelpLink.empty())
        message.HelpPage = notice.HelpLink;
    auto* const box = new GUISimpleDialogBox(OuterMainWindow, message);
    if (notice.TooBusy) {
        too_busy_box = box;
        box->StateFlags |= StateKeptAtSignIn;
    }
    ActivateWindowAndOrBeep(nullptr, "sounds/announce.wav");
}

} // namespace

void HandleNoticePacket(ByteView packet)
{
    const Notice notice = ReadNotice(packet);
    ShowNotice(notice);
    if (notice.RefusesLogIn)
        Session.TakeRefusal(notice.TooBusy);
}

void HandleQuestionPacket(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t number = reader.At(12).U32();
    auto* const question = new GUISimpleDialogBox(
        OuterMainWindow, {
                             .Title = GetString("Message Window"),
                             .Text = reader.Text(longest_text),
                             .Yes = MessageServerQuestionYes,
                             .No = DialogOnlyCloses,
                             .Target = MainWindow.Get(),
                             .P1 = intptr_t(number),
                         });
    ActivateWindowAndOrBeep(question, "sounds/challeng.wav");
}

void AnswerQuestionWithYes(const GUIMessage& message)
{
    Session.HandleDatagramToLoginServer(Packet(PacketResign).U32(uint32_t(message.P1)));
}

void Announce(const std::string& text)
{
    new GUISimpleDialogBox(
        OuterMainWindow,
        {.Title = GetString("Message Window"), .Text = text, .Okay = DialogOnlyCloses});
    ActivateWindowAndOrBeep(nullptr, "sounds/announce.wav");
}
