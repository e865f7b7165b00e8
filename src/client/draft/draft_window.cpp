#include "client/draft/draft_window.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "card_views/card_popup.h"
#include "client/chat/chat_panel.h"
#include "client/draft/draft_layout.h"
#include "client/draft/draft_motion.h"
#include "client/draft/draft_people.h"
#include "client/draft/order_panel.h"
#include "client/draft/pick_area.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "gfx/gfx_device.h"
#include "gui/event_routing.h"
#include "gui/form_layout.h"
#include "net/real_tcp_connection.h"
#include "session/game_types.h"
#include "session/number_packets.h"
#include "session/test_player.h"

#include <algorithm>

// The room's parts and what the player does in it; draft_protocol.cpp has its line.

std::vector<DraftWindow*> DraftWindows;

namespace {

constexpr uint32_t rochester_bit = GameTypeRochesterDraft & ~GameTypeBoosterDraft;
constexpr int picks_size = 400; // of the pop-up, at first
constexpr char chirp[] = "sounds/chirp.wav";

bool TestPlayerPicks()
{
    return Autobot && Autobot->Flags & (RobotInfo::Joins | RobotInfo::HasPartner);
}

DraftPeopleWindow* NewPeople(
    const DraftState& state, const GameServerHandoffPacket& handoff, DraftCardWindow* large_view)
{
    if (state.Rochester)
        return new RochesterFaceAndPickWindow(state, handoff, large_view);
    return new DraftRoomWindow(state, handoff);
}

} // namespace

DraftWindow::DraftWindow(
    const GameServerHandoffPacket& handoff, std::unique_ptr<RealTCPConnection> connection)
    : GUIGroupWindow(0, 0, 1, 1), Handoff(handoff),
      state_(handoff.GameType & rochester_bit, handoff.NSeats, TestPlayerPicks()),
      line_(std::move(connection)), large_card_(new DraftCardWindow),
      people_(NewPeople(state_, Handoff, large_card_)),
      pick_area_(new CardSelectionWindow(state_, large_card_)),
      order_panel_(new DraftOrderWindow(
          state_, LaterPacksOf(GameTypeDescription(int(handoff.GameType))), large_card_)),
      chat_(new GUIUnFramedChatBox(0, 0, 1, 1, CHAT_DRAFT)), flying_card_(new FlyingCardWindow),
      coin_(new CoinTossWindow),
      picks_(new CardPopupWindow(
          0, 0, picks_size, picks_size, GetString("Draft Picks Window"), large_card_))
{
    Icon = CurGfxDevice->LoadTexture("icons/idraft.tga");
    for (GUIObject* child : std::initializer_list<GUIObject*>{
             flying_card_, picks_, coin_, large_card_, chat_, pick_area_, order_panel_, people_}) {
        AddChild(child);
    }
    picks_->HidesWhenClosed = true;
    picks_->Disable();
    chat_->Flags |= FlagNeverToFront;
    chat_->ChannelID = handoff.GameID;
    chat_->Connection = line_.Connection();
    tick_.KeepsPlaying = true;
    tick_.SetSample("sounds/tick.wav");
    DraftWindows.push_back(this);
}

DraftWindow::~DraftWindow() = default;

void DraftWindow::Leaving()
{
    std::erase(DraftWindows, this);
    CloseLine();
    tick_.Stop();
    for (GUIObject* question : questions_)
        Destroy(question);
    GUIGroupWindow::Leaving();
}

void DraftWindow::LayoutChildren()
{
    const DraftRoomLayout layout = LayOutDraftRoom(state_.Rochester, Width, Height);
    large_card_->PlaceAt(layout.LargeCard);
    order_panel_->PlaceAt(layout.OrderPanel);
    people_->PlaceAt(layout.People);
    pick_area_->PlaceAt(layout.PickArea);
    chat_->PlaceAt(layout.Chat);
    coin_->X = pick_area_->X + pick_area_->Width / 3;
    coin_->Y = pick_area_->Y;
    GUIGroupWindow::LayoutChildren();
    Redraw();
}

void DraftWindow::Follow(const DraftSequel& sequel)
{
    pick_area_->FollowState();
    people_->FollowState();
    order_panel_->LayoutChildren();
    FollowPicks();
    FollowCountdown();

    if (sequel.Reserve)
        line_.Send(Packet(PacketDraftReservePick).U32(*sequel.Reserve));
    if (sequel.Pick) {
        line_.Send(Packet(PacketDraftPick).U32(*sequel.Pick).U32(state_.Token));
        large_card_->ShowCard(0);
    }
    if (sequel.Fly)
        Fly(*sequel.Fly);
    if (sequel.Chirp)
        ActivateWindowAndOrBeep(this, chirp);
}

void DraftWindow::FollowPicks()
{
    const std::vector<int>& picks = state_.Picks;
    auto [kept, added] = std::ranges::mismatch(shown_picks_, picks);
    if (kept != shown_picks_.end()) {
        picks_->DeleteCards();
        added = picks.begin();
    }
    for (; added != picks.end(); ++added)
        picks_->AddCard(*added);
    shown_picks_ = picks;
}

void DraftWindow::FollowCountdown()
{
    if (state_.Ticking)
        tick_.SetVolume(state_.TickVolume());
    tick_.SetImportance(state_.Ticking ? 1 : 0);
}

// Also behind another tab.
void DraftWindow::HandleTimerTick()
{
    if (state_.CountDown()) {
        FollowCountdown();
        pick_area_->RedrawWithFrame();
    }
    line_.SendWhatIsDue();
    GUIGroupWindow::HandleTimerTick();
}

// Packets must not wait for what nobody sees.
bool DraftWindow::ShowsMotion() const
{
    return !IsHidden() && !Autobot;
}

bool DraftWindow::IsMoving() const
{
    return IsEnabled(flying_card_) || IsEnabled(coin_);
}

// Behind another tab the others' picks are only heard.
void DraftWindow::Fly(const DraftSequel::Flight& flight)
{
    if (!ShowsMotion())
        return ActivateWindowAndOrBeep(nullptr, chirp);
    Area seat =
        LayOutRochesterSeat(flight.Seat, state_.NSeats, people_->Width, people_->Height).Card;
    seat.X += people_->X;
    seat.Y += people_->Y;
    flying_card_->Fly(flight.CardID, pick_area_->PlaceInRoom(flight.Place), seat);
}

void DraftWindow::TossCoin(bool heads)
{
    if (ShowsMotion())
        coin_->Toss(heads);
}

void DraftWindow::Enable()
{
    GUIGroupWindow::Enable();
    if (!HandlesPlayersInput())
        pick_area_->PassClicksOver();
}

void DraftWindow::Disable()
{
    if (IsEnabled(flying_card_))
        ActivateWindowAndOrBeep(nullptr, chirp);
    flying_card_->Disable();
    coin_->Disable();
    GUIGroupWindow::Disable();
}

bool DraftWindow::HandleKey(unsigned key, unsigned modifiers)
{
    if (!KeyOwner)
        chat_->TakeKey(key, modifiers);
    return false;
}

void DraftWindow::ShowPicks(bool over_people)
{
    if (picks_->NCards() == 0 || IsEnabled(picks_))
        return;
    if (over_people)
        picks_->PlaceAt(people_->Bounds());
    ShowInFront(this, picks_);
}

void DraftWindow::Ask(std::string_view question, int yes, int no, std::optional<std::string> help)
{
    std::erase_if(questions_, [](const GUIObject* box) { return !box; });
    questions_.push_back(AskToConfirm({
        .Text = GetString(question),
        .Yes = yes,
        .No = no,
        .HelpPage = std::move(help),
        .Target = this,
    }));
}

void DraftWindow::ShowCancellation(const std::string& reason)
{
    is_cancelled_ = true;
    OpenBox({
        .Title = GetString("Lost Game Server Connection"),
        .Text = reason,
        .Yes = MessageDraftCancellationSeen,
        .Target = this,
    });
}

bool DraftWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageDraftCardClicked:
        Follow(state_.Click(state_.Offer[message.P1], message.P2));
        break;
    case MessageDraftTableClicked:
        state_.ClearReserves();
        Follow();
        break;
    case MessageDraftShowPicks:
        ShowPicks(message.P1 && !state_.Rochester);
        break;
    case MessageDraftResign:
        Ask("Are you sure you wish to resign?", MessageDraftResignYes, DialogOnlyCloses, "");
        break;
    case MessageDraftResignYes:
        Log("Resign Packet being sent from DraftServer");
        SendNumber(PacketResign, Handoff.GameID);
        break;
    case MessageCallHeads:
    case MessageCallTails:
        line_.Send(Packet(PacketCoinFlipCall).U32(message.Code == MessageCallHeads));
        break;
    case MessagePickFirst:
    case MessagePickSecond:
        line_.Send(Packet(PacketPickFirstAnswer).U32(message.Code == MessagePickFirst));
        break;
    case MessageDraftCancellationSeen:
        Destroy(this);
        break;
    default:
        return false;
    }
    return true;
}
