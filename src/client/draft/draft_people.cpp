#include "client/draft/draft_people.h"

#include "base/log.h"
#include "base/ticks.h"
#include "client/draft/draft_layout.h"
#include "client/games/table_seats.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/animation.h"
#include "gui/default_fonts.h"
#include "gui/painting.h"

namespace {

constexpr int table_x = 100, table_y = 60;         // its origin in the picture
constexpr int rest_ticks = 51, gesture_ticks = 21; // for which a frame is shown

// A seat's avatar word has the avatar's number in its low byte, and these.
constexpr uint16_t with_overlay_1 = 0x8000, with_overlay_2 = 0x4000;
constexpr int avatars_with_more = 100; // those below have portraits and overlays of their own

void DrawPicture(int x, int y, std::string_view name)
{
    CurGfxDevice->CopyTMap(x, y, CurGfxDevice->LoadTexture(name));
}

TextureMap* FloorOf(const GameServerHandoffPacket& handoff)
{
    return CurGfxDevice->LoadTexture(
        RoomBackgroundName(InRoomStyle(FloorNumber, handoff.RoomPicture)));
}

} // namespace

DraftPeopleWindow::DraftPeopleWindow(
    const DraftState& state, const GameServerHandoffPacket& handoff)
    : GUIBackdropWindow(FloorOf(handoff), 0, 0), state_(state), handoff_(handoff)
{
    Flags |= FlagNeverToFront;
}

DraftRoomWindow::DraftRoomWindow(const DraftState& state, const GameServerHandoffPacket& handoff)
    : DraftPeopleWindow(state, handoff)
{
    for (int seat = 0; seat < state.NSeats; ++seat)
        if (handoff.Seats[seat].Name.empty())
            Log("Name %i = %s", seat, "");
}

void DraftRoomWindow::Animate()
{
    const uint32_t now = GetTimerCount();
    for (int seat = 0; seat < DraftSeats; ++seat) {
        Gesture& gesture = gestures_[seat];
        const int shown = gesture.Frame;
        const auto ticks_left = [&] {
            const int whole = gesture.Frame == RestingFrame ? rest_ticks : gesture_ticks;
            return whole - int(now - *gesture.Since);
        };
        if (IsTaken(seat) && IsBusy(seat)) {
            if (!gesture.Since)
                gesture.Since = now;
            else if (ticks_left() <= 0)
                gesture = {(gesture.Frame + 1) % (LastGestureFrame + 1), now};
            CallAnimateAgainIn(ticks_left());
        } else {
            gesture = {};
        }
        if (gesture.Frame != shown) {
            const int x = table_x + SeatXOffsets[seat], y = table_y + SeatYOffsets[seat];
            RedrawRegion(std::max(x, 0), std::max(y, 0), x + SeatWidth, Height - 1);
        }
    }
}

void DraftRoomWindow::Draw(int x, int y)
{
    const NarrowClip clip(x + X, y + Y, x + X + Width - 1, y + Y + Height - 1);
    if (clip.IsEmpty())
        return;
    GUIBackdropWindow::Draw(x, y);
    x += X + table_x;
    y += Y + table_y;
    DrawPicture(x, y, RoomPictureName(InRoomStyle(TableNumber(MostSeats), handoff_.RoomPicture)));
    if (state_.Status)
        DrawPicture(x, y, state_.Status->PassesUp ? "icons/draftar2.tga" : "icons/draftar1.tga");

    for (int turn = 0; turn < MostSeats; ++turn) {
        const int seat = SeatInDrawingOrder(turn, MostSeats);
        DrawSeat(seat, x + SeatXOffsets[seat], y + SeatYOffsets[seat]);
    }
    for (int turn = 0; turn < MostSeats; ++turn)
        if (const int seat = SeatInDrawingOrder(turn, MostSeats); IsTaken(seat))
            DrawName(seat, x, y);
}

// Above his head, or beside his hat where the picture doesn't reach so far. It gets the table's
// origin.
void DraftRoomWindow::DrawName(int seat, int x, int y) const
{
    constexpr int beside_hat = 34;
    const bool far_side = seat < MostSeats / 2;
    const int top = SeatYOffsets[seat] + (far_side ? 56 : 40);
    x += SeatXOffsets[seat] + (far_side ? 125 : 130) + (top < -table_y ? beside_hat : 0);
    y += std::max(top, -table_y);
    PrintLabel(TextFont(), x, y, (IsBusy(seat) ? "@R" : "@W") + handoff_.Seats[seat].Name);
}

void DraftRoomWindow::DrawSeat(int seat, int x, int y) const
{
    const int pose = AvatarSeats[seat];
    if (!IsTaken(seat))
        return DrawPicture(x, y, RoomPictureName(ChairNumber(pose)));

    const uint16_t word = handoff_.Seats[seat].Avatar;
    const int avatar = uint8_t(word);
    DrawPicture(x, y, RoomPictureName(AvatarFrameNumber(avatar, pose, FrameOf(seat))));
    const int overlaid = AvatarFrameNumber(avatar % avatars_with_more, pose, FrameOf(seat));
    if (word & with_overlay_2)
        DrawPicture(x, y, RoomPictureName(OverlayNumber(overlaid, 2)));
    if (word & with_overlay_1)
        DrawPicture(x, y, RoomPictureName(OverlayNumber(overlaid, 1)));
}

RochesterFaceAndPickWindow::RochesterFaceAndPickWindow(
    const DraftState& state, const GameServerHandoffPacket& handoff, DraftCardWindow* large_view)
    : DraftPeopleWindow(state, handoff)
{
    for (int seat = 0; seat < state.NSeats; ++seat)
        AddChild(cards_.emplace_back(new DraftCardWindow(large_view)));
}

void RochesterFaceAndPickWindow::FollowState()
{
    for (int seat = 0; seat < state_.NSeats; ++seat)
        cards_[seat]->ShowCard(state_.LastPicks[seat]);
    DraftPeopleWindow::FollowState();
}

void RochesterFaceAndPickWindow::LayoutChildren()
{
    for (int seat = 0; seat < state_.NSeats; ++seat)
        cards_[seat]->PlaceAt(LayOutRochesterSeat(seat, state_.NSeats, Width, Height).Card);
    GUIBackdropWindow::LayoutChildren();
}

void RochesterFaceAndPickWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    for (int seat = 0; seat < state_.NSeats; ++seat) {
        Area box = LayOutRochesterSeat(seat, state_.NSeats, Width, Height).Face;
        box.X += x + X;
        box.Y += y + Y;
        if (seat == state_.CurrentPicker)
            DrawTurnArrow(box);
        DrawFace(seat, box);
    }
}

void RochesterFaceAndPickWindow::DrawFace(int seat, const Area& box) const
{
    constexpr int inset = 2;
    const NarrowClip clip(box.X, box.Y, box.X + box.Width - 1, box.Y + box.Height - 1);
    const int avatar = uint8_t(handoff_.Seats[seat].Avatar);
    if (IsTaken(seat) && avatar < avatars_with_more)
        DrawPicture(box.X, box.Y, PortraitName(avatar));
    const int name_top = box.Y + box.Height - inset - MedFont->LineHeight;
    if (IsTaken(seat)) // so that the name can be read on a light beard or collar
        CurGfxDevice->DarkenRect(box.X, name_top, box.Width, MedFont->LineHeight + inset);
    MedFont->PrintF(box.X + inset, name_top, "@W@z%s", handoff_.Seats[seat].Name);
    if (seat == state_.CurrentPicker)
        DrawDraftFrame(box, state_.OnHold ? DraftGold : DraftGreen);
}

// An arrow stands on the side from which it points at the face.
void RochesterFaceAndPickWindow::DrawTurnArrow(const Area& box) const
{
    const TurnArrow arrow = TurnArrowOf(state_.CurrentPicker, state_.NextPicker, state_.NSeats);
    const int gap = arrow == TurnArrow::Both ? 0 : 2;
    TextureMap* const left = CurGfxDevice->LoadTexture("icons/draftarl.tga");
    TextureMap* const right = CurGfxDevice->LoadTexture("icons/draftarr.tga");
    const int middle = box.Y + box.Height / 2;
    if (arrow != TurnArrow::Right)
        CurGfxDevice->CopyTMap(box.X + box.Width + gap, middle - left->Height / 2, left);
    if (arrow != TurnArrow::Left)
        CurGfxDevice->CopyTMap(box.X - right->Width - gap, middle - right->Height / 2, right);
}
