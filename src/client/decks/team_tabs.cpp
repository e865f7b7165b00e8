#include "client/decks/team_tabs.h"

#include "base/log.h"
#include "client/decks/limited_deck.h"
#include "client/decks/visual_deck_window.h"
#include "gfx/gfx_device.h"
#include "gfx/text_markup.h"
#include "session/login_session.h"

#include <algorithm>

namespace {

using Panel = FramedValdrinCardListBox;

constexpr int tab_gap = 7; // the rows of a tab that lie behind the panels
constexpr CardListSwitches dealt_switches = {.MultipleSets = 0, .OnlyOwned = 1};

} // namespace

void ShowDealtCards(DeckPanels& panels, const DealtCopies& deck, const DealtCopies& sideboard)
{
    FillList(panels.Deck.Main, deck);
    FillList(panels.Deck.Sideboard, sideboard);
    panels.Deck.Sideboard.Entries.remove_if([](auto& added) { return added.SerialID == 0; });
    for (Panel* panel : {panels.Main, panels.Sideboard}) {
        panel->List.Switches = &dealt_switches;
        panel->Pictures->MarksUnowned = false;
        SortIntoPiles(panel->List, panel->Pictures->Rule);
    }
    panels.Refresh();
}

TeamTabs::TeamTabs(GUIObject* editor, DeckPanels* own, uint32_t game_id)
    : TabList(0, 0, 1, tab_gap, CurGfxDevice->LoadTexture("backgrnd/tab01.tga")), editor_(editor),
      own_(own), game_id_(game_id)
{
    Flags |= FlagDisabled;
}

void TeamTabs::SetMembers(const TeamDeckEditorInformationPacket& packet)
{
    SelectItem(own_);
    for (const Member& member : std::exchange(members_, {}))
        if (member.Panels != own_)
            Destroy(member.Panels);
    RemoveSubWindow(own_);

    own_seat_ = packet.OwnSeat;
    for (const std::string& name : packet.Names) {
        DeckPanels* panels = own_;
        if (members_.size() != own_seat_) {
            panels = new DeckPanels(editor_, DeckPanels::SideboardAbove);
            panels->Disable();
            editor_->AddChild(panels);
        }
        panels->Title = MarkupOf(name);
        members_.push_back({panels});
        AddSubWindow(panels);
    }
    // Behind all panels
    DeleteFromParentsChildren();
    editor_->AddChild(this);
    Enable();
}

TeamTabs::Member* TeamTabs::FindMember(uint32_t seat)
{
    if (seat < members_.size())
        return &members_[seat];
    Log("Game %u has no seat %u to build a deck in", game_id_, seat);
    return nullptr;
}

void TeamTabs::ShowCards(const Member& member)
{
    DealtCopies deck = member.Has.Deck;
    for (const int land : member.Has.Lands)
        deck.push_back({0, land});
    ShowDealtCards(*member.Panels, deck, member.Has.Sideboard);
}

void TeamTabs::SetCards(const TeamDeckEditorStatePacket& packet)
{
    Member* const member = FindMember(packet.Seat);
    if (!member)
        return;
    if (member->Panels != own_) {
        member->Has.Deck = packet.Deck;
        member->Has.Sideboard = packet.Sideboard;
        return ShowCards(*member);
    }

    // The player's own cards stay where he has put them, and note where the team sees them.
    for (Panel* panel : {own_->Main, own_->Sideboard}) {
        for (ValdrinCardEntry& entry : panel->List.Entries) {
            const DealtCopy copy = {entry.SerialID, entry.CardID};
            if (std::ranges::count(packet.Deck, copy))
                entry.TeamPlace = Panel::Deck;
            else if (std::ranges::count(packet.Sideboard, copy))
                entry.TeamPlace = Panel::Sideboard;
        }
        panel->Pictures->Refresh();
    }
}

void TeamTabs::SetLands(const TeamDeckEditorLandswapStatePacket& packet)
{
    Member* const member = FindMember(packet.Seat);
    if (!member || member->Panels == own_)
        return;
    member->Has.Lands = packet.Lands;
    ShowCards(*member);
}

TeamTabs::Cards TeamTabs::OwnCards() const
{
    const ValdrinDeck& deck = own_->Deck;
    return {DealtCopiesOf(deck.Main), DealtCopiesOf(deck.Sideboard), AddedLandsOf(deck.Main)};
}

void TeamTabs::NoteDealtCards()
{
    told_ = OwnCards();
}

void TeamTabs::TellOfChanges()
{
    if (members_.empty() || told_ == OwnCards())
        return;
    told_ = OwnCards();
    Session.HandleDatagramToLoginServer(
        TeamStatePacket({game_id_, own_seat_, told_.Deck, told_.Sideboard}));
    Session.HandleDatagramToLoginServer(TeamLandsPacket({game_id_, own_seat_, told_.Lands}));
}

void TeamTabs::LayOutIn(Area room)
{
    if (!members_.empty()) {
        PlaceAt({room.X, room.Y, room.Width, Height});
        room.Y += Height - tab_gap;
        room.Height -= Height - tab_gap;
    }
    own_->PlaceAt(room);
    for (const Member& member : members_)
        member.Panels->PlaceAt(room);
}
