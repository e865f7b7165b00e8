#include "base/fail.h"
#include "base/files.h"
#include "base/log.h"
#include "client/chat/chat_panel.h"
#include "client/chat/clan_window.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_text_code.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "platform/os_clock.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/number_packets.h"
#include "session/server_clock.h"
#include "session/test_player.h"

// The way of a room's state from the packets to the lobby screen.

namespace {

bool IsForOthers(const RoomItem& item)
{
    return item.Flags & ItemForManagers && !(Session.AccountFlags & AccountManagesEvents);
}

bool MayUse(const RoomButtonItem& button)
{
    if (button.Item.Action == ActionDeleteClan)
        return Session.AccountFlags & AccountDeletesClans;
    if (button.Item.Action == ActionClanMessage)
        return MainWindow->ClanInfo && MainWindow->ClanInfo->IsCaptain();
    return true;
}

// Every player gets the same state.
void KeepWhatIsForThisPlayer(RoomState& state)
{
    const auto for_others = [](const auto& content) { return IsForOthers(content.Item); };
    std::erase_if(state.Pictures, for_others);
    std::erase_if(state.Texts, for_others);
    std::erase_if(state.Buttons, for_others);
    std::erase_if(state.Buttons, std::not_fn(MayUse));
    std::erase_if(state.Head.GameTypes, std::not_fn(AllowedGameType));
}

// A test player that joins an event goes where the row of that event leads.
void FollowRowsForTestPlayer(const RoomState& state)
{
    if (!Autobot || !(Autobot->Flags & RobotInfo::Joins))
        return;
    for (const SpreadSheetHeaderItem& table : state.Tables)
        for (const SpreadSheetEntryItem& row : table.Rows)
            if (row.Item.First == uint32_t(Autobot->GameNumber))
                SendNumber(PacketChangeRoom, uint16_t(row.Item.LowID()));
}

} // namespace

void RoomWindow::SetDataFromPacket(ByteView packet)
{
    const RoomFragment fragment = ReadRoomFragment(packet);
    const uint16_t room_before = Session.MyRoomID;
    const int64_t now = platform::WallTime();
    if (!OrFail(intake_.Take(fragment, Session.MyRoomID, now)))
        return;
    room_changed_ |= Session.MyRoomID != room_before;
    TimeDiff = int(now - fragment.ServerTime);
    OuterMainWindow->UpdateClock();
    ShowWaitingState();
}

void RoomWindow::ShowWaitingState()
{
    const bool is_held = MouseOwner && MouseOwner->IsIn(this);
    if (intake_.StateWaits() && !(Flags & FlagDisabled) && !is_held)
        ProcessRoomState(false);
}

void RoomWindow::ProcessRoomState(bool was_hidden)
{
    intake_.BeginProcessing();
    auto state = ReadRoomState(intake_.LastState(), intake_.IsPartial(), TheRoomTextCode());
    if (!state && !intake_.IsPartial() && ReplaceRoomTextCode())
        state = ReadRoomState(intake_.LastState(), false, TheRoomTextCode());
    if (!state && intake_.IsPartial())
        return intake_.EndProcessing(room_.Number, platform::WallTime());
    if (!state) {
        intake_.LogLastState(was_hidden);
        Fail("%s", state.Reason().c_str());
    }
    KeepWhatIsForThisPlayer(*state);
    FollowRowsForTestPlayer(*state);

    const bool same_room = state->Head.Number == room_.Number;
    room_ = state->Head;
    Display->Height = DisplayHeight(); // in which its tables find their places again
    Display->Show(std::move(*state), same_room, intake_.IsPartial());
    if (std::exchange(room_changed_, false) || !same_room)
        ShowRoomChat(Session.MyRoomID);
    else if (const GUIUnFramedChatBox* const chat = FindChatPanel(CHAT_ROOM, Session.MyRoomID))
        chat->Frame->Title = room_.Title;
    LayoutChildren();
    Redraw();
    if (TableToMakeVisible)
        Display->Canvas->ScrollToTable(std::exchange(TableToMakeVisible, 0));
    intake_.EndProcessing(room_.Number, platform::WallTime());

    if (Autobot && !Display->IsParticipant())
        Send(Display, {.Code = ActionJoin});
    if (CalcFreq && !SaveFile("freq.out", CountsFile(*CalcFreq)))
        Log("freq.out could not be written");
}
