#include "client/duel/duel_commands.h"

#include "base/localised_text.h"
#include "client/chat/chat_panel.h"
#include "client/duel/game_boxes.h"
#include "client/duel/play_window.h"
#include "client/duel/prompt_bar.h"
#include "client/game_script.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/settings/game_play_page.h"
#include "client/settings/settings_window.h"
#include "client/window_messages.h"
#include "gui/event_routing.h"
#include "gui/focus.h"
#include "gui/pop_up_menu.h"
#include "gui/toolkit_messages.h"
#include "gui/web_pages.h"
#include "net/packet_types.h"
#include "preferences/preferences.h"
#include "session/number_packets.h"

#include <algorithm>

using enum DuelCommands::Message;

namespace {

using Duel = ValdrinPlayWindow;

constexpr uint32_t match_of_several_games = 2;

bool Plays(const Duel& duel)
{
    return duel.Seats().IsPlaying();
}

constexpr struct {
    const char* Text;
    bool (*IsOffered)(const Duel& duel);
    int Command;
} game_menu[] = {
    {"Display Preferences", [](const Duel&) { return true; }, MessageOpenDisplayPreferences},
    {"Stop Watching", [](const Duel& duel) { return duel.Seats().Watching; }, MessageStopWatching},
    {"Stop Replaying",
     [](const Duel& duel) { return duel.Seats().Replaying && !duel.Seats().Watching; },
     MessageStopReplaying},
    {"Game Preferences", Plays, MessageOpenGamePreferences},
    {"Concede?", Plays, MessageAskToConcedeGame},
    {"Concede Match?",
     [](const Duel& duel) {
         return Plays(duel) && duel.Handoff.MatchFormat == match_of_several_games;
     },
     MessageAskToConcedeMatch},
    {"Adjourn?",
     [](const Duel& duel) {
         return Plays(duel) && duel.Handoff.TournamentID == 0 && duel.Seats().NSeats > 1;
     },
     MessageAdjournYes},
    {"Draw?",
     [](const Duel& duel) {
         return Plays(duel) && duel.Handoff.Flags & GameServerHandoffPacket::DrawOffers &&
                duel.Seats().NSeats == 2;
     },
     MessageOfferDraw},
    {"Help", Plays, MessageOpenGameHelp},
};

constexpr unsigned FunctionKey(unsigned number)
{
    return GUIKey + 0x3A + number;
}

constexpr unsigned alt_enter = GUIKey + GUIKeyAlt + 0x1C, alt_n = GUIKey + GUIKeyAlt + 0x31,
                   alt_u = GUIKey + GUIKeyAlt + 0x16;
constexpr unsigned ctrl_b = 2, ctrl_z = 26;

// Only the server knows what they mean.
constexpr uint8_t servers_function_keys[] = {3, 5, 6, 7, 8, 9};

constexpr const char* key_sound = "sounds/click.wav";

} // namespace

// The game menu

bool DuelCommands::HandleMessage(const GUIMessage& message)
{
    const uint32_t game_id = duel_.Handoff.GameID;
    switch (message.Code) {
    case MessageOpenGameMenu:
        OpenGameMenu(int(message.P1), int(message.P2));
        return true;
    case MessageMenuChosen:
        return Send(&duel_, {.Code = int(message.P1)});
    case MessageOpenDisplayPreferences:
        OpenSettings(SettingsPage::Display);
        return true;
    case MessageOpenGamePreferences:
        OpenSettings(SettingsPage::GamePlay);
        return true;
    case MessageOpenGameHelp:
        ShowURL("file:webhelp/in_game.htm");
        return true;
    case MessageAskToConcedeGame:
        AskBeforeConceding("Do you really want to concede this game?", MessageConcedeGame);
        return true;
    case MessageAskToConcedeMatch:
        AskBeforeConceding("Do You Really Want to Concede Match?", MessageConcedeMatch);
        return true;
    case MessageConcedeGame:
        line_.Send(Packet(PacketConcedeGame).U32(0));
        return true;
    case MessageConcedeMatch:
        SendNumber(PacketResign, game_id);
        return true;
    case MessageAdjournYes:
    case MessageAdjournNo:
        SendAdjourn(message.Code == MessageAdjournYes ? 1 : -1);
        return true;
    case MessageOfferDraw:
        return Send(MainWindow, {.Code = MessageOfferDraw, .P1 = game_id});
    case MessageStopWatching:
    case MessageStopReplaying:
        line_.Send(
            Packet(message.Code == MessageStopWatching ? PacketStopWatching : PacketStopReplaying));
        Destroy(&duel_);
        return true;
    case MessageStopClicked:
        SwitchStop(int(message.P1), message.P2);
        return true;
    }
    return false;
}

void DuelCommands::OpenGameMenu(int x, int y)
{
    auto* const menu = new GUIMenuObject(&duel_, x, y);
    if (duel_.Seats().Scripted) {
        menu->AddItem(GetString("End Tutorial"), MessageStopReplaying);
        return;
    }
    for (const auto& entry : game_menu)
        if (entry.IsOffered(duel_))
            menu->AddItem(GetString(entry.Text), entry.Command);
}

void DuelCommands::AskBeforeConceding(const char* question, int yes)
{
    AskToConfirm({
        .Text = GetString(question),
        .Yes = yes,
        .HelpPage = "file:webhelp/concede.htm",
        .Target = &duel_,
        .GameID = int(duel_.Handoff.GameID),
    });
}

void DuelCommands::SendAdjourn(int answer)
{
    line_.Send(Packet(PacketAdjourn).U32(duel_.Handoff.GameID).U32(uint32_t(answer)));
}

// The stops are the same for all games. While the settings are open, their page switches it.
void DuelCommands::SwitchStop(int stop_bit, bool in_own_turn)
{
    using Page = GamePlayPreferencesWindow;
    if (!Plays(duel_) || duel_.Seats().Scripted)
        return;
    if (const GlobalPreferencesWindow* const settings = MainWindow->PrefsWindow;
        settings && !settings->IsHidden()) {
        const int first = in_own_turn ? Page::MessageMyStop : Page::MessageOthersStop;
        Send(settings->Page(SettingsPage::GamePlay), {.Code = first + stop_bit});
        return;
    }
    (in_own_turn ? GlobalPrefs.MyTurnStops : GlobalPrefs.OthersTurnStops) ^= 1u << stop_bit;
    Send(MainWindow, {.Code = MessageGamePreferencesChanged});
}

// The keys

void DuelCommands::HandleKey(unsigned key, unsigned modifiers)
{
    static constexpr struct {
        unsigned Key;
        void (DuelCommands::*Answer)();
    } answer_keys[] = {
        {FunctionKey(2), &DuelCommands::SayOkay},
        {alt_enter, &DuelCommands::SayOkay},
        {alt_n, &DuelCommands::SayOkay},
        {FunctionKey(4), &DuelCommands::SayHotKeyAnswer},
        {alt_u, &DuelCommands::Undo},
        {ctrl_z, &DuelCommands::Undo},
    };
    for (const auto& row : answer_keys)
        if (row.Key == key)
            return line_.Answered() ? void() : (this->*row.Answer)();
    for (const uint8_t number : servers_function_keys)
        if (FunctionKey(number) == key)
            return line_.Send(Packet(PacketFunctionKey).U32(number));

    if (key == FunctionKey(1))
        duel_.Script().SkipToNextTurn();
    else if (key != ctrl_b && !KeyOwner && !choosers_.TakeKey(key, modifiers))
        duel_.ChatBox().TakeKey(key, modifiers);
}

void DuelCommands::SayOkay()
{
    if (duel_.Seats().Scripted)
        return;
    const Question asked = bar_.Shown();
    if (duel_.Seats().Replaying) {
        line_.Send(Packet(PacketReplayStep));
    } else if (asked.Flags & (PromptDamageOkay | PromptOkay)) {
        ReleaseKeyboard();
        const bool deals_damage = asked.Flags & PromptDamageOkay;
        Send(
            &bar_, {.Code = deals_damage ? PromptingWindow::MessagePromptDamageOkay
                                         : PromptingWindow::MessagePromptOkay});
    }
    if (asked.Mode != PromptMode::Targeting)
        ActivateWindowAndOrBeep(&duel_, key_sound);
}

void DuelCommands::SayHotKeyAnswer()
{
    constexpr uint32_t needed = PromptHotKey | PromptOkay;
    if ((bar_.Shown().Flags & needed) != needed || duel_.Seats().Scripted)
        return;
    ReleaseKeyboard();
    ActivateWindowAndOrBeep(&duel_, key_sound);
    Send(&bar_, {.Code = PromptingWindow::MessagePromptHotKey});
}

// A recorded game has nothing to take back, and would send no new state.
void DuelCommands::Undo()
{
    if (duel_.Seats().Replaying || duel_.Seats().Scripted)
        return;
    if (bar_.Shown().Mode == PromptMode::Targeting)
        Send(&bar_, {.Code = PromptingWindow::MessagePromptCancel});
    else
        line_.SendAnswer(Packet(PacketUndo));
}
