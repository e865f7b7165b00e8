#include "client/duel/play_window.h"

#include "base/fail.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "card_views/chess_clock.h"
#include "client/chat/chat_lines.h"
#include "client/chat/chat_panel.h"
#include "client/chat/user_lists.h"
#include "client/decks/game_editors.h"
#include "client/duel/card_preview.h"
#include "client/duel/game_boxes.h"
#include "client/duel/game_record.h"
#include "client/duel/game_results.h"
#include "client/duel/in_play_window.h"
#include "client/duel/prompt_bar.h"
#include "client/duel/status_panel.h"
#include "client/duel/table_overlay.h"
#include "client/duel/turn_bar.h"
#include "client/game_servers/game_endings.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/tutorial/tutorial.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gui/animation.h"
#include "gui/balloon_help.h"
#include "gui/focus.h"
#include "gui/painting.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"
#include "platform/os_clock.h"
#include "preferences/backgrounds.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "session/number_packets.h"
#include "session/packet_table.h"
#include "session/test_player.h"
#include "sound/sound_effects.h"

#include <algorithm>

std::vector<ValdrinPlayWindow*> PlayWindows;

namespace {

constexpr std::string_view PredefinedDuelChatMessages[] = {
    "Hello, and good luck!",
    "One moment, I am thinking.",
    "Go ahead.",
    "Wait, I have an answer to that.",
    "Nicely played!",
    "Oops. That was not the plan.",
    "Are you still there?",
    "I will be right back.",
    "Good game!",
    "Shall we play another?",
};

Seating SeatingOf(const GameServerHandoffPacket& handoff)
{
    Seating seats = {
        .NSeats = handoff.NSeats,
        .Watching = bool(handoff.Flags & GameServerHandoffPacket::Watch),
        .Replaying = bool(handoff.Flags & GameServerHandoffPacket::Recorded),
        .TeamSeating = handoff.HasTeams(),
    };
    for (int seat = seats.NSeats - 1; seat >= 0; --seat) {
        seats.Names[seat] = handoff.Seats[seat].Name;
        if (handoff.Seats[seat].UserID == Session.MyUserID) {
            seats.LocalSeat = seat;
            seats.ShowHandRow = seats.Replaying;
        }
    }
    return seats;
}

bool TestPlayerReplays()
{
    return Autobot && Autobot->Flags & RobotInfo::Plays;
}

// What a script may have a say in.
std::optional<TableInput> InputIn(const GUIMessage& message)
{
    using enum ValdrinPlayWindow::Message;
    switch (message.Code) {
    case MessagePromptAnswered:
        return TableInput{.What = TableInput::BarButton, .Value = int(message.P1 & ~PromptNumber)};
    case MessagePanelPressed:
        return TableInput{TableInput::PanelPress, int(message.P2), int(message.P1)};
    case MessagePanelRightPressed: // which no script waits for
        return TableInput{TableInput::PanelPress};
    default:
        return {};
    }
}

// A balloon went with its card's window. The new one comes without the usual delay.
void ShowBalloonAgain()
{
    const int delay = std::exchange(GlobalPrefs.HelpDelay, 0);
    GUIMouseHasBeenIdleForAWhile();
    GlobalPrefs.HelpDelay = delay;
}

} // namespace

ValdrinPlayWindow::ValdrinPlayWindow(
    const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection)
    : GUIGroupWindow(0, 0, 1, 1), Handoff(handoff), seats_(SeatingOf(handoff)),
      line_(std::move(connection)), auto_play_(line_), prompt_(new PromptingWindow(seats_)),
      preview_(new CardPreviewWindow), turn_bar_(new TurnbarWindow),
      chat_(new GUIUnFramedChatBox(0, 0, 1, 1, CHAT_DUEL)),
      overlay_(new InvisibleWindow(seats_, zones_)),
      script_(OpenGameScript(*this, seats_, line_, *prompt_)), marks_(seats_, zones_),
      answering_(seats_, line_, *prompt_), choosing_(seats_, line_, answering_, marks_),
      actions_(*this, seats_, line_, zones_, choosing_, *script_),
      drag_(*this, seats_, zones_, marks_, *overlay_, *preview_, actions_, *script_),
      card_input_(line_, *preview_, marks_, *overlay_, actions_, choosing_, drag_),
      zones_(*this, seats_, card_input_),
      choosers_(*zones_.InPlayAreas()[seats_.LocalSeat], *chat_),
      commands_(*this, line_, *prompt_, choosers_), notices_(*this, *prompt_, *preview_)
{
    Icon = CurGfxDevice->LoadTexture("icons/iduel.tga");
    for (GUIObject* child : std::initializer_list<GUIObject*>{prompt_, preview_, turn_bar_, chat_})
        AddChild(child);
    AddChildToHead(overlay_); // a pop-up zone comes in front of it when it is shown

    if (BackgroundImages.empty())
        Fail("no backgrnd images in /playback dir?!?!?!");
    for (size_t seat = 0; InPlayWindow * area : zones_.InPlayAreas()) {
        area->SetBackground(handoff.Seats[seat].Background, seat);
        area->StatusPanel->SetAvatar(uint8_t(handoff.Seats[seat++].Avatar));
    }

    if (!seats_.Scripted)
        zones_.InPlayAreas()[seats_.LocalSeat]->Label = SPrintF("@wID: %d", handoff.GameID);

    chat_->Flags |= FlagNeverToFront;
    chat_->ChannelID = handoff.GameID;
    chat_->Connection = line_.Connection();
    if (seats_.IsPlaying())
        chat_->Macros = PredefinedDuelChatMessages;

    if (TestPlayerReplays())
        auto_play_.Start();
    PlayWindows.push_back(this);
}

ValdrinPlayWindow::~ValdrinPlayWindow() = default;

void ValdrinPlayWindow::Leaving()
{
    std::erase(PlayWindows, this);
    CloseLine();
    CloseGameBoxes(Handoff.GameID);
    notices_.EndWarning();
    if (GameEditorWindow* const next_editor = WhichPendingDeckEditor(Handoff.GameID + 1))
        ShowDeckEditor(*next_editor, chat_->Unsent());
    else if (game_is_over_ && TestPlayerReplays())
        Autobot->AskForGame();
    GUIGroupWindow::Leaving();
}

void ValdrinPlayWindow::CloseLine()
{
    chat_->Connection = nullptr;
    line_.Close();
}

// The line

void ValdrinPlayWindow::HandleGameStatusUpdates()
{
    while (!IsDestroyed()) {
        if (!CanGetStatusUpdates() && line_.HasHeldTooLong())
            EndHolds();
        const bool hold = !CanGetStatusUpdates() || GameRecordMode == GameRecord::PictureIsDue;
        const std::optional<Bytes> packet = line_.NextPacket(hold);
        if (!packet)
            break;
        HandlePacketFromGameServer(*packet);
    }
    if (line_.IsLost() && !IsOver())
        ConnectAgain();
}

// A new state must not come while the last one is still being shown.
bool ValdrinPlayWindow::CanGetStatusUpdates() const
{
    return !AnimationHolds() && (overlay_->CardsInFlight().empty() || IsHidden());
}

bool ValdrinPlayWindow::AnimationHolds() const
{
    const auto holds = [](const InPlayWindow* area) { return area->Animations.Holds(); };
    return line_.HasFlowedLately() && std::ranges::any_of(zones_.InPlayAreas(), holds);
}

void ValdrinPlayWindow::EndHolds()
{
    overlay_->LandAll();
    for (InPlayWindow* area : zones_.InPlayAreas())
        area->Animations.EndHolds();
    UpdatePromptBar();
}

// A player answers only what he has seen to its end.
void ValdrinPlayWindow::UpdatePromptBar()
{
    prompt_->SetUsable(seats_.Replaying || !AnimationHolds());
}

void ValdrinPlayWindow::ConnectAgain()
{
    Log("Client sock fatal error - attempt to reconnect");
    if (seats_.Scripted) // its script could not find its place again
        return CancelGameByID(
            Handoff.GameID,
            GetString("The connection was lost, and a lesson cannot go on where it stopped. Please "
                      "begin it again."));
    StartHandOff(Handoff, line_.EarliestReturn(), chat_->Unsent());
    Destroy(this);
}

void ValdrinPlayWindow::HandlePacketFromGameServer(ByteView packet)
{
    using Own = ValdrinPlayWindow;
    static constexpr PacketRow<void (Own::*)(ByteView)> own_packets[] = {
        {PacketGameState, StatePacketHeaderSize, &Own::TakeStatePacket},
        {PacketCancelGame, 16, &Own::TakeCancellation},
        {PacketGameOver, LeastGameOverSize, &Own::TakeGameOver},
        {PacketLeftGame, 0, &Own::TakeLeftGame},
    };
    static constexpr PacketRow<void (GameNotices::*)(ByteView)> notices[] = {
        {PacketGameSound, 20, &GameNotices::TakeSound},
        {PacketAdjourn, 0, &GameNotices::TakeAdjournQuestion},
        {PacketInactionWarning, 0, &GameNotices::TakeInactionWarning},
        {PacketRevealCard, 20, &GameNotices::TakeRevealedCard},
    };
    static constexpr PacketRow<> chat_packets[] = {
        {PacketChannelUsers, 0, HandleUserList},     {PacketChatSound, 0, HandleChatSoundPacket},
        {PacketOldChatMacro, 0, HandleOldChatMacro}, {PacketChat, 0, HandleUserChat},
        {PacketChatMacro, 0, HandleNewChatMacro},
    };
    if (const auto take = FindPacketHandler(own_packets, packet))
        (this->*take)(packet);
    else if (const auto notice = FindPacketHandler(notices, packet))
        (notices_.*notice)(packet);
    else if (const auto handle = FindPacketHandler(chat_packets, packet))
        handle(packet);
}

void ValdrinPlayWindow::TakeStatePacket(ByteView packet)
{
    notices_.EndWarning();
    const std::optional<StoredState> stored = OrFail(store_.Take(packet));
    if (!stored)
        return;
    TakeState(OrFail(ReadGameState(*stored, seats_.NSeats)));
    NoteStateForGameRecord();
    GUIAnimateWindows(); // what the state sets going begins before the next packet
}

void ValdrinPlayWindow::TakeCancellation(ByteView packet)
{
    CancelGameByID(FirstNumber(packet));
}

void ValdrinPlayWindow::TakeGameOver(ByteView packet)
{
    game_is_over_ = true;
    notices_.EndWarning();
    if (Autobot)
        return Destroy(this);
    for (InPlayWindow* area : zones_.InPlayAreas())
        area->Clock->Stop();
    const GameResults results = ReadGameResults(packet, seats_, turn_number_);
    if (results.Sound && GlobalPrefs.GamePlaySounds)
        SoundEffect(results.Sound).Play();
    if (!results.WasAdjourned)
        auto_play_.LogReplayTime();
    OpenBox({
        .Title = GetString("Game Results"),
        .Text = results.Text,
        .Okay = MessageResultsSeen,
        .Target = this,
        .IsModal = false,
        .GameID = int(Handoff.GameID),
    });
    ActivateWindowAndOrBeep(this, "sounds/chirp.wav");
}

void ValdrinPlayWindow::TakeLeftGame(ByteView)
{
    seats_.LeftGame = seats_.Watching = true;
}

// A state

void ValdrinPlayWindow::TakeState(const GameState& state)
{
    const std::vector<InPlayWindow*>& areas = zones_.InPlayAreas();
    const bool balloon_shows = BalloonHelpObject;
    line_.NoteNewState();
    for (InPlayWindow* area : areas)
        area->TakeClocks(state.Clocks);
    notices_.PlayWaitingSounds();
    drag_.End();
    choosing_.Forget();
    // A script has no use for the replay's controls.
    const bool waits = state.Waits && !seats_.Scripted;
    answering_.Forget(waits);
    FollowReplay(waits);
    if (waits && Autobot)
        return line_.Send(Packet(PacketYield));

    for (const auto& progress : state.Progress)
        std::visit([&](const auto& element) { TakeProgress(element, waits); }, progress);
    for (const ManaPool& pool : state.Mana)
        areas[pool.Seat]->StatusPanel->SetMana(pool.Amounts);
    for (InPlayWindow* area : areas)
        area->Animations.Take(state.Animations, area->Content.Seat);
    if (seats_.UpdatesOff)
        return;
    preview_->Follow(state.Things);
    choosing_.Take(state);
    overlay_->TakeThings(state.Things);
    zones_.TakeThings(state.Things, turn_number_);
    UpdatePromptBar();

    if (!(Flags & FlagDisabled)) // else it is laid out when its tab is shown
        LayoutChildren();
    if (zones_.OffersAnAction())
        prompt_->SetNeedsPlayer(true);
    actions_.DeQueueCommand();
    if (balloon_shows)
        ShowBalloonAgain();
}

// A replay whose state doesn't wait has caught up: the game goes on live.
void ValdrinPlayWindow::FollowReplay(bool waits)
{
    auto_play_.NoteState(waits);
    if (!waits && std::exchange(seats_.Replaying, false)) {
        auto_play_.Stop();
        zones_.ShowLocalHand();
    }
}

void ValdrinPlayWindow::TakeProgress(const PlayerStatus& status, bool)
{
    for (InPlayWindow* area : zones_.InPlayAreas())
        area->TakeStatus(status);
    active_player_ = status.ActivePlayer;
    turn_bar_->SetOwnTurn(status.ActivePlayer == seats_.LocalSeat);
}

void ValdrinPlayWindow::TakeProgress(const TurnStep& step, bool waits)
{
    turn_number_ = step.Turn;
    turn_bar_->SetStep(step.Stage);
    answering_.Take(step, !waits);
    script_->TakeStep(step);
}

// The window

void ValdrinPlayWindow::LayoutChildren()
{
    const TableLayout layout = LayOutTable({
        .Width = Width,
        .Height = Height,
        .Seats = seats_,
        .HandCards = zones_.HandCards(),
        .HandCardSize = script_->HandCardSize().value_or(GlobalPrefs.HandCardSize),
        .PreviewScale = LargeCardCycleSizePercentages[GlobalPrefs.LargeCardSizeIndex],
        .ChatLineHeight = chat_->ChatText->LineHeightPixels(),
        .PromptButtonsWidth = prompt_->ButtonsWidth(),
        .StepIcon = turn_bar_->IconSize(),
        .PanelPictures = PanelPictureSizes(),
    });
    const bool chat_is_at_end = chat_->IsScrolledToBottom();
    card_input_.NotePressedCard();
    overlay_->RememberPlaces();

    chat_->PlaceAt(layout.Chat);
    preview_->Place(layout);
    prompt_->Place(layout);
    turn_bar_->Place(layout, zones_.IsShown(ZoneKind::Stack));
    zones_.Place(layout);
    GUIGroupWindow::LayoutChildren();

    zones_.ScrollPilesToTheirEnds();
    overlay_->BeginFlights();
    marks_.PutOnTable();
    card_input_.RestorePressedCard();
    actions_.OpenMenuAgain();
    script_->PlaceArrows();
    if (chat_is_at_end)
        chat_->ChatText->ScrollToBottom();
    Redraw();
}

void ValdrinPlayWindow::Draw(int x, int y)
{
    {
        // The shadow of a pop-up zone ends with the table, as each redraw does.
        const NarrowClip table(x + X, y + Y, x + X + Width - 1, y + Y + Height - 1);
        GUIGroupWindow::Draw(x, y);
    }
    overlay_->DrawLayer(InvisibleWindow::Layer::Top);
    script_->DrawArrows();
}

void ValdrinPlayWindow::Animate()
{
    GUIGroupWindow::Animate();
    if (!AnimationHolds())
        prompt_->SetUsable(true);
    script_->PlaceArrows();
}

void ValdrinPlayWindow::UpdateLifeAnimsAndSounds()
{
    for (InPlayWindow* area : zones_.InPlayAreas())
        area->StatusPanel->UpdateLifeAnimsAndSounds();
}

void ValdrinPlayWindow::HandleTimerTick()
{
    const ChessClock& own_clock = *zones_.InPlayAreas()[seats_.LocalSeat]->Clock;
    DrawOffer.CloseIfOverdue();
    auto_play_.SendWhatIsDue();
    line_.SendWhatIsDue(!(own_clock.Flags & FlagDisabled) && !seats_.Replaying);
    GUIGroupWindow::HandleTimerTick();
}

// After a click on the table, what he types is for a list of names or the duel's chat, also when he
// has closed another window meanwhile.
void ValdrinPlayWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (IsAnyLeftPress(type))
        NotePlace(this);
    GUIGroupWindow::DoButtonEvent(type, x, y, modifiers);
}

bool ValdrinPlayWindow::HandleKey(unsigned key, unsigned modifiers)
{
    commands_.HandleKey(key, modifiers);
    return false;
}

bool ValdrinPlayWindow::HandleMessage(const GUIMessage& message)
{
    if (const auto input = InputIn(message); input && !script_->LetsPass(*input))
        return true;
    switch (message.Code) {
    case MessagePromptAnswered:
        if (!choosing_.BarAnswered(uint32_t(message.P1)))
            answering_.BarAnswered(uint32_t(message.P1), uint32_t(message.P2));
        return true;
    case MessagePanelPressed:
        if (!choosing_.PanelPressed(int(message.P1), int(message.P2)))
            answering_.PanelPressed(int(message.P1), int(message.P2));
        return true;
    case MessagePanelRightPressed:
        answering_.PanelRightPressed(int(message.P1));
        return true;
    case MessageWindowMoved:
        overlay_->LandAll();
        return false;
    case MessageOpenGraveyard:
        if (!seats_.Scripted)
            zones_.OpenGraveyard(int(message.P1));
        return true;
    case MessageGamePreferencesChanged:
        SendPreferences();
        return true;
    case MessageResultsSeen:
    case MessageCancellationSeen:
        Destroy(this);
        return true;
    case MessageQuestionChanged:
        choosers_.Show(uint32_t(message.P1));
        zones_.OfferPiles(message.P1 & PromptPile);
        zones_.InPlayAreas()[seats_.LocalSeat]->StatusPanel->OfferMana(uint32_t(message.P1));
        return true;
    case MessageReplayPlay:
        auto_play_.Start();
        return true;
    case MessageReplayStop:
        auto_play_.Stop();
        return true;
    case MessageReplayStep:
        auto_play_.Step();
        return true;
    case MessageReplayNextTurn:
        auto_play_.NextTurn(turn_number_, active_player_);
        return true;
    case MessageCardNameClicked:
        preview_->ShowPrinted(int(message.P1));
        return true;
    case MessageMenuChosen:
        if (message.P2 != CardMenu::UserValue)
            break;
        drag_.MenuAnswered(
            actions_.TakeMenuChoice(message.P1, unsigned(reinterpret_cast<intptr_t>(message.P3))));
        return true;
    case MessageMenuClosed:
        drag_.MenuAnswered(false);
        return true;
    case DuelCommands::MessageConcedeMatch:
        seats_.Watching = true;
        break;
    }
    return commands_.HandleMessage(message);
}

void ValdrinPlayWindow::SendPreferences()
{
    line_.SendPreferences(
        GlobalPrefs.BackgroundName, GlobalPrefs.MyTurnStops, GlobalPrefs.OthersTurnStops,
        GlobalPrefs.AutoYields);
    turn_bar_->Redraw();
}

void ValdrinPlayWindow::ApplyDisplayPreferences()
{
    if (seats_.Scripted)
        return;
    for (InPlayWindow* area : zones_.InPlayAreas())
        area->TakeDisplayPreferences();
    if (!seats_.Watching)
        zones_.InPlayAreas()[seats_.LocalSeat]->SetBackground(GlobalPrefs.BackgroundName);
    LayoutChildren();
}
