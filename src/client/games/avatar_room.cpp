#include "client/games/avatar_room.h"

#include "client/games/table_seats.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/painting.h"
#include "session/game_types.h"
#include "session/login_session.h"

#include <algorithm>

namespace {

// From the corner of a seat's pictures.
constexpr int name_x = 135, name_y = 60, name_y_of_backs = 46;
constexpr int grip_x = 135, grip_y = 100;

// How near to a seat a dragged player must come.
constexpr int reach_x = 75, reach_y = 70;

TextureMap* Picture(int number)
{
    return CurGfxDevice->LoadTexture(RoomPictureName(number));
}

void DrawPicture(int x, int y, int number)
{
    TextureMap* const texture = Picture(number);
    if (!(texture->Attributes & TexturePlaceholder))
        CurGfxDevice->CopyTMap(x, y, texture);
}

} // namespace

TableKind TableKindOf(uint32_t game_type)
{
    switch (game_type & GameTypeIDMask) {
    case GameTypeSealed:
        return TableKind::Sealed;
    case GameTypeBoosterDraft:
        return TableKind::BoosterDraft;
    case GameTypeRochesterDraft:
        return TableKind::RochesterDraft;
    }
    return TableKind::Constructed;
}

AvatarRoom::AvatarRoom(const GameTableStatus& table)
    : GUIBackdropWindow(
          CurGfxDevice->LoadTexture(RoomBackgroundName(InRoomStyle(FloorNumber, table.RoomStyle))),
          0, 0),
      game_id_(table.GameID), seats_(MostPlayers(table.PlayFormat)),
      table_picture_(
          InRoomStyle(TableNumber(TableSize(), TableKindOf(table.Type)), table.RoomStyle)),
      origin_x_(TableOffsets[TableSize() / 2 - 1]), origin_y_(TableSize() == MostSeats ? 60 : 40)
{
    LayOutPlayers();
}

void AvatarRoom::SeatPlayers(std::span<const SeatedPlayer> players, bool movable)
{
    std::ranges::fill(seats_, PlayerEntry());
    for (const SeatedPlayer& player : players) {
        const int pose = AvatarSeats[SeatEntry(player.Seat, NSeats())];
        seats_[player.Seat] = {
            .Name = player.Name,
            .Picture = AvatarFrameNumber(player.Avatar, pose, WaitingFrame),
            .FirstMark = player.FirstMark,
            .SecondMark = player.SecondMark,
            .State = movable ? PlayerEntry::Movable : PlayerEntry::Fixed,
        };
    }
    EndDrag();
}

void AvatarRoom::LayOutPlayers()
{
    for (int seat = 0; seat < NSeats(); ++seat) {
        const int entry = SeatEntry(seat, NSeats());
        seats_[seat].X = origin_x_ + SeatXOffsets[entry];
        seats_[seat].Y = origin_y_ + SeatYOffsets[entry];
    }
    Redraw();
}

void AvatarRoom::Draw(int x, int y)
{
    const NarrowClip inside(x + X, y + Y, x + X + Width - 1, y + Y + Height - 1);
    if (!inside.IsEmpty())
        GUIBackdropWindow::Draw(x, y);
}

void AvatarRoom::DrawChildren(int x, int y)
{
    DrawPicture(x + origin_x_, y + origin_y_ + TableYOffset(TableSize()), table_picture_);
    for (int turn = 0; turn < NSeats(); ++turn)
        if (const int seat = SeatInDrawingOrder(turn, NSeats()); seat != dragged_)
            DrawSeat(x, y, seat);
    if (dragged_)
        DrawSeat(x, y, *dragged_);
    for (int seat = 0; seat < NSeats(); ++seat) // last, so that nobody sits in front of one
        DrawName(x, y, seat);
}

void AvatarRoom::DrawSeat(int x, int y, int number) const
{
    const PlayerEntry& seat = seats_[number];
    x += seat.X;
    y += seat.Y;
    if (seat.Name.empty())
        return DrawPicture(x, y, ChairNumber(AvatarSeats[SeatEntry(number, NSeats())]));
    const NarrowClip inside(x, y, x + SeatWidth - 1, y + SeatHeight - 1);
    DrawPicture(x, y, seat.Picture);
    if (seat.SecondMark)
        DrawPicture(x, y, OverlayNumber(seat.Picture, 2));
    if (seat.FirstMark)
        DrawPicture(x, y, OverlayNumber(seat.Picture, 1));
}

// At the ends of a long table the name moves inwards, where it can be read whole.
void AvatarRoom::DrawName(int x, int y, int number) const
{
    const PlayerEntry& seat = seats_[number];
    static constexpr const char* colours[] = {"@W@z", "@Y@z", "@R@z", "@W@z"}; // by state
    constexpr int margin = 2; // of the shade that sets it off from hats and cards
    if (seat.Name.empty())
        return;
    const std::string text = colours[seat.State] + seat.Name;
    const int width = TextFont().TextWidth(text);
    x += std::min(seat.X + name_x, Width - width - margin);
    const bool faces_viewer = AvatarSeats[SeatEntry(number, NSeats())] < 2;
    y += std::max(seat.Y + (faces_viewer ? name_y : name_y_of_backs), 0);
    CurGfxDevice->DarkenRect(x - margin, y, width + 2 * margin, TextFont().LineHeight);
    TextFont().Print(x, y, text);
}

// The player under a point, if he can be dragged.
std::optional<int> AvatarRoom::WhichItem(int x, int y) const
{
    for (int number = NSeats(); number-- > 0;) {
        const PlayerEntry& seat = seats_[number];
        if (seat.Name.empty() || seat.State == PlayerEntry::Swapped ||
            seat.State == PlayerEntry::Fixed)
            continue;
        const int in_x = x - seat.X, in_y = y - seat.Y;
        if (in_x >= 0 && in_x < SeatWidth && in_y >= 0 && in_y < SeatHeight &&
            !Picture(seat.Picture)->IsTransparentPixel(in_x, in_y))
            return number;
    }
    return std::nullopt;
}

int AvatarRoom::CursorType(int x, int y)
{
    constexpr int arrow = 1, hand = 2;
    return WhichItem(x, y) ? hand : arrow;
}

void AvatarRoom::DoButtonEvent(ButtonEventType type, int x, int y, unsigned)
{
    if (type == ButtonEventType::LeftRelease && dragged_) {
        Drop();
    } else if (IsAnyLeftPress(type) && !dragged_ && NSeats() < MostSeats) {
        dragged_ = WhichItem(x, y);
        if (dragged_)
            MouseOwner = this;
        Redraw();
    }
}

void AvatarRoom::DoMouseMovement(int x, int y, unsigned)
{
    if (!dragged_)
        return;
    PlayerEntry& seat = seats_[*dragged_];
    seat.X = x - X - grip_x;
    seat.Y = y - Y - grip_y;
    if (target_)
        seats_[*target_].State = seat.State = PlayerEntry::Movable;
    target_ = SeatNearDraggedOne();
    if (target_)
        seats_[*target_].State = seat.State = PlayerEntry::Highlighted;
    Redraw();
}

// The nearest within reach, since neighbours lie within each other's.
std::optional<int> AvatarRoom::SeatNearDraggedOne() const
{
    const PlayerEntry& dragged = seats_[*dragged_];
    std::optional<int> nearest;
    int least_distance = 0;
    for (int number = 0; number < NSeats(); ++number) {
        const PlayerEntry& seat = seats_[number];
        const int dx = std::abs(seat.X - dragged.X), dy = std::abs(seat.Y - dragged.Y);
        if (number == dragged_ || seat.State == PlayerEntry::Swapped || dx > reach_x ||
            dy > reach_y)
            continue;
        if (!nearest || dx + dy < least_distance) {
            nearest = number;
            least_distance = dx + dy;
        }
    }
    return nearest;
}

void AvatarRoom::Drop()
{
    if (target_) {
        const int from = *dragged_, to = *target_;
        seats_[from].State = seats_[to].State = PlayerEntry::Swapped;
        std::swap(seats_[from], seats_[to]);
        Session.HandleDatagramToLoginServer(
            Packet(PacketSwapSeats).U32(game_id_).U8(uint8_t(from)).U8(uint8_t(to)).At(20));
    }
    EndDrag();
}

void AvatarRoom::EndDrag()
{
    dragged_ = target_ = std::nullopt;
    if (MouseOwner == this)
        MouseOwner = nullptr;
    LayOutPlayers();
}
