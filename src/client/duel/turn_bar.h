#pragma once

#include "client/duel/table_layout.h"
#include "gui/backdrop_window.h"

#include <vector>

// The column of a turn's steps. It shows which one the game is in, and at which the player has
// asked to stop. It tells the duel window when he clicks one.
class TurnbarWindow : public GUIGroupWindow {
public:
    TurnbarWindow();

    PictureSize IconSize() const;

    void SetStep(int stage);
    void SetOwnTurn(bool own_turn); // there are other stops for the others' turns

    // The stack lies over the steps' names.
    void Place(const TableLayout& layout, bool stack_shown);

    struct Row {
        int Step;      // in the table of steps
        int StopBit;   // -1 where there can be no stop
        Area Icon;     // in the bar
        int NameWidth; // 0 where there is no room for the name
    };
    std::vector<Row> Rows() const; // as they are shown now

    void Draw(int x, int y) override;
    bool HitTest(int x, int y) const override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~TurnbarWindow() override = default;

private:
    std::optional<Row> RowAt(int x, int y) const;
    bool IsCompact() const;

    int stage_ = 0;
    bool own_turn_ = true;
    bool stack_shown_ = false;
    int preview_right_ = 0;
    std::vector<TextureMap*> icons_; // by steps
};
