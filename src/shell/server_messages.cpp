#include "shell/server_messages.h"

#include "base/localised_text.h"
#include "client/message_boxes.h"
#include "client/outer_main_window.h"
#include "client/window_messages.h"
#include "gui/focus.h"
#include "session/login_session.h"
#include "session/number_packets.h"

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
    SimpleDialog message = {.Text = notice.Text};
    if (!notice.HelpLink.empty())
        message.HelpPage = notice.HelpLink;
    auto* const box = Announce(message);
    if (notice.TooBusy) {
        too_busy_box = box;
        box->StateFlags |= StateKeptAtSignIn;
    }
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
    CallAndAsk({
        .Text = reader.Text(longest_text),
        .Yes = MessageServerQuestionYes,
        .P1 = intptr_t(number),
    });
}

void AnswerQuestionWithYes(const GUIMessage& message)
{
    SendNumber(PacketResign, uint32_t(message.P1));
}

void ShowNoConnectionNotice()
{
    OpenBox({
        .Text = GetString("Cannot establish a connection to the server. Either the server is "
                          "offline or you have lost your  connection to the internet. If the "
                          "server is offline, try again in a few minutes."),
        .Okay = DialogOnlyCloses,
        .Background = "backgrnd/menublue.tga",
    });
}

void ShowDisconnectNotice()
{
    Announce({
        .Title = GetString("Disconnect Notification Window"),
        .Text = GetString("@WYou have lost your connection to the server. If the server is "
                          "down, you should try reconnecting in a few minutes."),
    });
}

std::vector<GUIObject*> TakeOutUnreadNotices()
{
    std::vector<GUIObject*> notices;
    for (GUIObject* child : OuterMainWindow->EachChild()) {
        if (!(child->StateFlags & StateKeptAtSignIn))
            continue;
        child->DeleteFromParentsChildren();
        EndModal(child);
        notices.push_back(child);
    }
    return notices;
}
