#pragma once

#include "client/games/table_status.h"
#include "gui/backdrop_window.h"

#include <optional>
#include <span>

enum class TableKind;

// The kind of table at which a type of game is played.
TableKind TableKindOf(uint32_t game_type);

// A seat of the avatar area.
struct PlayerEntry {
    enum SeatState {
        Movable,
        Highlighted, // it is dragged onto another seat, or is that one
        Swapped,     // stays where it is until the server has spoken
        Fixed,
    };

    std::string Name; // empty for a free seat
    int Picture = 0;  // the number of his avatar, in the pose in which he sat down
    bool FirstMark = false, SecondMark = false;
    SeatState State = Fixed;
    int X = 0, Y = 0; // of its pictures, in the area
};

// The picture in a waiting room: the table, and who sits at it. The host may drag a player onto
// another seat, of which the server is told. Main thread only.
class AvatarRoom : public GUIBackdropWindow {
public:
    explicit AvatarRoom(const GameTableStatus& table);

    // In place of all who sat there; a drag ends. Their seats must be at the table.
    void SeatPlayers(std::span<const SeatedPlayer> players, bool movable);

    const std::vector<PlayerEntry>& Seats() const { return seats_; }

    void DrawChildren(int x, int y) override;
    void Draw(int x, int y) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    int CursorType(int x, int y) override;

protected:
    ~AvatarRoom() override = default;

private:
    int NSeats() const { return int(seats_.size()); }
    int TableSize() const { return NSeats() + NSeats() % 2; } // so that an odd seat is at it too
    void LayOutPlayers();
    void DrawSeat(int x, int y, int seat) const;
    void DrawName(int x, int y, int number) const;

    std::optional<int> WhichItem(int x, int y) const;
    std::optional<int> SeatNearDraggedOne() const;
    void Drop();
    void EndDrag();

    const uint32_t game_id_;
    std::vector<PlayerEntry> seats_;
    const int table_picture_;
    const int origin_x_, origin_y_; // of the table
    std::optional<int> dragged_, target_;
};
