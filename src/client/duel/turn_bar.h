#pragma once

#include "client/duel/table_layout.h"
#include "gui/backdrop_window.h"

#include <vector>

// The column of a turn's steps. It shows which one the game is in, and at which the player has
// asked to stop.
class TurnbarWindow : public GUIGroupWindow {
public:
    TurnbarWindow();

    PictureSize IconSize() const;

    void SetStep(int stage);
    void SetOwnTurn(bool own_turn); // there are other stops for the others' turns

    // The stack lies over the steps' names.
    void Place(const TableLayout& layout, bool stack_shown);

    void Draw(int x, int y) override;

protected:
    ~TurnbarWindow() override = default;

private:
    struct Row {
        int Step;       // in the table of steps
        TableRect Icon; // in the bar
        int NameWidth;  // 0 where there is no room for the name
    };
    std::vector<Row> Rows() const; // as they are shown now
    bool IsCompact() const;

    int stage_ = 0;
    bool own_turn_ = true;
    bool stack_shown_ = false;
    int preview_right_ = 0;
    std::vector<TextureMap*> icons_; // by steps
};
