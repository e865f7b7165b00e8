#include "client/tournaments/tournament_window.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "client/games/game_requests.h"
#include "client/message_boxes.h"
#include "client/outer_main_window.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "gui/pop_up_menu.h"
#include "gui/toolkit_messages.h"
#include "gui/web_pages.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "session/number_packets.h"
#include "session/server_clock.h"

#include <algorithm>

namespace {

enum : int { MessageGoTo = 0x40001388, MessageDrop, MessageHelp };

constexpr char help_page[] = "file:webhelp/tournaments.htm";

constexpr uint32_t no_end = 0xFFFFFFFF;
constexpr uint32_t not_started = 1, deck_building = 2, in_round = 4, between_rounds = 8;

// The texts for the phases of a tournament: while it has an end, without one, and when it should
// have ended. They get the tournament and the round, but two of the help texts the other way round.
struct Phase {
    uint32_t State;
    const char *Title, *EndlessTitle, *OverdueTitle;
    const char *Help, *OverdueHelp;
};
constexpr Phase phases[] = {
    {
        not_started,
        "@Y{t}%d @WStarts in:",
        "@Y{t}%d @WStarts in:",
        "@Y{t}%d @WWaiting for players",
        "Time remaining before tournament %d starts",
        "{t}Tournament %d (Waiting for players)",
    },
    {
        deck_building,
        "@Y{t}%d @WDeck building:",
        "@Y{t}%d @WDeck building:",
        "@Y{t}%d @WWaiting for decks",
        "Deck building time (Tournament %d)",
        "{t}Tournament %d (Waiting for players to submit decks)",
    },
    {
        in_round,
        "@Y{t}%d @WRound %d ends in:",
        "@Y{t}%d @WRound %d",
        "@Y{t}%d @WWaiting for end of Rnd %d",
        "Time remaining in round %d (Tournament %d)",
        "{t}Tournament %d (Waiting for round %d to end)",
    },
    {
        between_rounds,
        "@Y{t}%d @WRnd %d starts in:",
        "@Y{t}%d @WRnd %d is next",
        "@Y{t}%d @WWaiting to start Rnd %d",
        "Time remaining before round %d starts (Tournament %d)",
        "{t}Tournament %d (Waiting for round %d to start)",
    },
    {
        0x20,
        "@Y{t}%d @WWaiting for deck building",
        "@Y{t}%d @WWaiting for deck building",
        "@Y{t}%d @WWaiting for deck bulding.",
        "Waiting for players to finish deck building (Tournament %d)",
        "{t}Tournament %d waiting for deck building.",
    },
    {
        0x40,
        "@Y{t}%d @WDrafting",
        "@Y{t}%d @WDrafting",
        "@Y{t}%d @WDrafting",
        "Waiting for players to finish drafting (Tournament %d)",
        "Waiting for players to finish drafting (Tournament %d)",
    },
    {
        0x80,
        "@Y{t}%d @WWaiting for players",
        "@Y{t}%d @WWaiting for players",
        "@Y{t}%d @WWaiting for players ",
        "Waiting for additional players to show up (Tournament %d)",
        "Waiting for additional players to show up (Tournament %d)",
    },
};
constexpr Phase other_phase = {
    0, "", "", "@Y{t}%d @WRound %d", "", "{t}Tournament %d round %d",
};

const Phase& PhaseOf(const TournamentStatus& status)
{
    const auto* const phase = std::ranges::find(phases, status.State, &Phase::State);
    return phase == std::end(phases) ? other_phase : *phase;
}

// Between rounds it is about the next one.
int RoundOf(const TournamentStatus& status)
{
    return status.Round + (status.State == between_rounds);
}

int ShownID(const TournamentStatus& status)
{
    return int(status.TournamentID & 0x7FFFFFFF);
}

} // namespace

void HandleTournamentStatusPacket(ByteView packet)
{
    ByteReader reader(packet);
    TournamentStatus status;
    status.TournamentID = reader.At(12).U32();
    status.RoomID = reader.U32();
    status.State = reader.U32();
    status.EndTime = reader.U32();
    status.Round = reader.U8();
    const char* const name = Session.MyName.c_str();
    Log("TESLOG (%s) PKTYPE_TOURNAMENT_EVENT_STATUS RECEIVED", name);
    Log("TESLOG (%s) ID is %d, Time is %d, CurRound is %d", name, int(status.TournamentID),
        int(status.EndTime), status.Round);
    OuterMainWindow->ShowTournament(status);
}

void DropFromTournament(const GUIMessage& answer)
{
    const uint32_t id = uint32_t(answer.P1);
    const TournMessageWindow* const window = OuterMainWindow->FindTournament(id);
    if (!window)
        return;
    if (window->Status.State == not_started)
        SendCancelGame(id);
    else
        SendNumber(PacketResign, id);
}

TournMessageWindow::TournMessageWindow(const TournamentStatus& status)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menudkgr.tga"), 0, 0), Status(status)
{
    Flags |= FlagHelpAbove;
    tick_sound_.SetSample("sounds/tick.wav");
}

void TournMessageWindow::Leaving()
{
    tick_sound_.Stop();
    GUIBackdropWindow::Leaving();
}

int TournMessageWindow::SecondsLeft() const
{
    return int(std::max<int64_t>(Status.EndTime - KestTime(), 0));
}

bool TournMessageWindow::HasCountdown() const
{
    return Status.EndTime != no_end && SecondsLeft() > 0;
}

std::string TournMessageWindow::Title() const
{
    const Phase& phase = PhaseOf(Status);
    const char* const title = Status.EndTime == no_end ? phase.EndlessTitle
                              : SecondsLeft() > 0      ? phase.Title
                                                       : phase.OverdueTitle;
    return SPrintF(GetFormat(title), ShownID(Status), RoundOf(Status));
}

// The title with the time that is left. The last minute blinks.
std::string TournMessageWindow::Countdown() const
{
    const int seconds = SecondsLeft();
    const char colour = seconds < 60 && seconds % 2 ? 'R' : 'Y';
    return Title() + " " + ConvertTimeInSecondsToEnglish(unsigned(seconds), colour);
}

void TournMessageWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    x += X;
    y += Y;
    const NarrowClip inside(x, y, x + Width - 1, y + Height - 1);
    Font2* font = CardTextRenderingFonts[5];
    if (!HasCountdown())
        return font->Print(x, y, " @W" + Title());
    const std::string text = " @W" + Countdown();
    if (CardTextRenderingFonts[3]->TextWidth(text) < Width)
        font = CardTextRenderingFonts[3];
    font->Print(x + std::max((Width - font->TextWidth(text)) / 2, 0), y, text);
}

std::string TournMessageWindow::HelpText() const
{
    if (HasCountdown()) {
        // In black, since a balloon is bright.
        std::string text = Countdown();
        for (size_t i = 0; i + 1 < text.size(); ++i)
            if (text[i] == '@')
                text[i + 1] = 'K';
        return text;
    }
    const Phase& phase = PhaseOf(Status);
    const int id = ShownID(Status), round = RoundOf(Status);
    if (Status.EndTime != no_end)
        return SPrintF(GetFormat(phase.OverdueHelp), id, round);
    const bool round_first = Status.State == in_round || Status.State == between_rounds;
    return SPrintF(GetFormat(phase.Help), round_first ? round : id, id);
}

void TournMessageWindow::HandleTimerTick()
{
    if (Status.EndTime == no_end)
        return;
    const int seconds = SecondsLeft();
    const bool ticks = Status.State == deck_building && seconds > 0 && seconds < 30;
    if (ticks)
        tick_sound_.SetVolume(127 - seconds);
    tick_sound_.SetImportance(ticks && GlobalPrefs.InterfaceSounds);
    if (std::exchange(last_second_shown_, seconds) != seconds)
        RedrawRegion();
}

void TournMessageWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned)
{
    if (type == ButtonEventType::LeftDoubleClick)
        GoToRoom();
    if (type != ButtonEventType::RightPress)
        return;
    auto* const menu = new GUIMenuObject(this, x, y);
    menu->AddItem(GetString("Go To"), MessageGoTo);
    menu->AddItem(GetString("Drop"), MessageDrop);
    menu->AddItem(GetString("Help"), MessageHelp);
}

bool TournMessageWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code == MessageMenuChosen ? message.P1 : message.Code) {
    case MessageGoTo:
        GoToRoom();
        return true;
    case MessageDrop:
        AskToDrop();
        return true;
    case MessageHelp:
        ShowURL(help_page);
        return true;
    }
    return false;
}

void TournMessageWindow::GoToRoom() const
{
    SendNumber(PacketChangeRoom, uint16_t(Status.RoomID));
}

void TournMessageWindow::AskToDrop()
{
    CallAndAsk(
        {
            .Title = GetString("Drop Confirmation Window"),
            .Text = GetString("Are you sure you want to drop?"),
            .Yes = MessageDropConfirmed,
            .HelpPage = help_page,
            .P1 = intptr_t(Status.TournamentID),
        },
        "sounds/bell.wav");
}

std::string ConvertTimeInSecondsToEnglish(unsigned seconds, char colour)
{
    const unsigned days = seconds / 86'400, hours = seconds / 3600 % 24;
    const unsigned minutes = seconds / 60 % 60, rest = seconds % 60;
    const bool round_up = minutes > 3 && minutes < 59 && rest > 30;
    const std::string shown_minutes = std::to_string(minutes + round_up);

    std::string text = {'@', colour};
    if (days > 3)
        return text + std::to_string(days) + " days ";
    if (days > 0)
        return text + std::to_string(days) + " d " + std::to_string(hours) + " h ";
    if (hours > 0)
        return text + std::to_string(hours) + " h " + (minutes ? shown_minutes + " m " : " ");
    if (minutes > 3)
        return text + shown_minutes + " min";
    return text + (minutes ? shown_minutes : "") + StringPrintF(":%02u ", rest);
}
