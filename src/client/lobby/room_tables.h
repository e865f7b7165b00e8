#pragma once

#include "client/lobby/kept_place.h"
#include "client/lobby/room_state.h"
#include "gui/columnar_text_box.h"

#include <span>

// The tables of a room. Every state makes them anew; how the player had left them carries over.
// Main thread only.

// What a row of such a table stands for.
struct RoomRow {
    explicit RoomRow(const TextLine& line)
        : Kind(int(line.Data)), Type(uint32_t(line.Data2)), ID(uint32_t(line.Data3))
    {
    }

    int Kind; // a RoomAction
    uint32_t Type, ID;
};

class RoomSpreadSheet : public ColumnarTextBox {
public:
    // To its parent, after whatever a mouse button did.
    static constexpr int MessageClicked = 0x40000480;

    explicit RoomSpreadSheet(const SpreadSheetHeaderItem& table);

    const RoomItem Item;
    bool IsTeamTable() const { return Item.First != 0; }

    TextLine* SelectedRow() const; // the first one, or null

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~RoomSpreadSheet() override = default;
};

// Those of the table view or those on the room's picture, in the order of the state. They are
// children of the window that has the list.
class RoomTableList {
public:
    std::span<RoomSpreadSheet* const> All() const { return tables_; }
    std::span<RoomSpreadSheet* const> AfterFirst() const;

    // Destroys them. The views of the same room's next tables are restored when those have their
    // size.
    void Clear(bool save_views);
    void Add(GUIObject& parent, const SpreadSheetHeaderItem& table);
    void RestoreViews(bool partial);

private:
    std::vector<RoomSpreadSheet*> tables_;
    std::vector<KeptPlace<ColumnarSettings>> views_;
};

// The order of a column with times. Cells without one count as the latest.
int TimeCompareSortData(const TextLine& a, const TextLine& b);

// A team's row is "@B" and its name, "@K" and a character, then its members with "," or "&" between
// them, the captain first. Gives the team, which is the row's type or else 1, if the player is
// among them; otherwise 0.
uint32_t IAmPresentInTeamLine(const TextLine& row, bool captain_only = false);
uint32_t IAmCaptainInTeamLine(const TextLine& row);
