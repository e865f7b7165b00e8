#include "client/duel/draw_offers.h"

#include "base/localised_text.h"
#include "client/duel/duels.h"
#include "client/duel/play_window.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/window_messages.h"
#include "net/packet_types.h"
#include "platform/os_clock.h"
#include "session/login_session.h"
#include "session/number_packets.h"

namespace {

constexpr const char* help_page = "file:webhelp/draw.htm";
constexpr int64_t time_to_answer = 90; // seconds

} // namespace

void HandleDrawOffer(ByteView packet)
{
    const uint32_t game_id = FirstNumber(packet);
    GUISimpleDialogBox* const box = OpenBox({
        .Text = GetString("Your opponent is asking for an intentional draw.  Do you agree? "),
        .Yes = MessageDrawYes,
        .No = MessageDrawNo,
        .HelpPage = help_page,
        .P1 = game_id,
        .GameID = int(game_id),
    });
    box->Dialog.P3 = static_cast<GUIObject*>(box);
    if (ValdrinPlayWindow* const duel = FindDuel(game_id)) {
        box->Dialog.KeepOpen = KeptDrawOffer;
        duel->DrawOffer.Hold(box);
    }
    ActivateWindowAndOrBeep(nullptr, "sounds/bell.wav");
}

void ConfirmDrawOffer(const GUIMessage& message)
{
    AskToConfirm({
        .Text = GetString("Are you sure you wish to offer a draw?"),
        .Yes = MessageDrawYes,
        .HelpPage = help_page,
        .P1 = message.P1,
        .GameID = int(message.P1),
    });
}

// An offer is a yes that nobody has asked for.
void SendDrawAnswer(const GUIMessage& message)
{
    Destroy(static_cast<GUIObject*>(message.P3));
    Session.HandleDatagramToLoginServer(
        Packet(PacketDrawOffer).U32(uint32_t(message.P1)).U32(message.Code == MessageDrawYes));
}

void PendingDrawOffer::Hold(GUIObject* box)
{
    Destroy(std::exchange(box_, box));
    since_ = platform::WallTime();
}

void PendingDrawOffer::CloseIfOverdue()
{
    if (platform::WallTime() > since_ + time_to_answer)
        Destroy(box_);
}
