#include "client/duel/turn_bar.h"

#include "base/localised_text.h"
#include "client/duel/duel_commands.h"
#include "client/duel/game_state.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/fonts.h"
#include "preferences/preferences.h"

namespace {

constexpr int none = -1;

constexpr struct Step {
    int Icon;
    const char* Name;
    int Stage, StopBit;
} steps[] = {
    {1, "Untap", StageUntap, none},
    {2, "Upkeep", StageUpkeep, 0},
    {3, "Draw", StageDraw, 1},
    {4, "Main", StageMain, 2},
    {5, "Combat", none, none}, // stands for the next five in a compact bar
    {6, "Beginning combat", StageBeginCombat, 3},
    {7, "Declare attackers", StageAttackers, 4},
    {8, "Declare blockers", StageBlockers, 5},
    {9, "Combat damage", StageCombatDamage, 6},
    {10, "End of combat", StageEndCombat, 7},
    {11, "Main", StageSecondMain, 8},
    {13, "End of turn", StageEndOfTurn, 9},
    {14, "Cleanup", StageCleanup, 10},
};

constexpr int top_margin = 4;

bool IsCombat(int stage)
{
    return stage >= StageBeginCombat && stage <= StageEndCombat;
}

bool IsCurrent(const Step& step, int stage)
{
    return step.Stage != none && step.Stage == stage;
}

} // namespace

TurnbarWindow::TurnbarWindow() : GUIGroupWindow(0, 0, 1, 1)
{
    for (const Step& step : steps)
        icons_.push_back(
            CurGfxDevice->LoadTexture(StringPrintF("icons/status%02d.tga", step.Icon)));
}

PictureSize TurnbarWindow::IconSize() const
{
    return {icons_[0]->Width, icons_[0]->Height};
}

void TurnbarWindow::SetStep(int stage)
{
    if (std::exchange(stage_, stage) != stage)
        Redraw();
}

void TurnbarWindow::SetOwnTurn(bool own_turn)
{
    if (std::exchange(own_turn_, own_turn) != own_turn)
        Redraw();
}

void TurnbarWindow::Place(const TableLayout& layout, bool stack_shown)
{
    PlaceAt(layout.Turnbar);
    preview_right_ = layout.Preview.Right();
    stack_shown_ = stack_shown;
}

bool TurnbarWindow::IsCompact() const
{
    return IsCompactTable(Parent->Width, Parent->Height) ||
           Parent->Height <= Y + 10 * IconSize().Height;
}

// A compact bar shows the steps of combat only during it, in a column of their own: beside the
// others or, where the bar is too narrow, in their place.
std::vector<TurnbarWindow::Row> TurnbarWindow::Rows() const
{
    const auto [width, height] = IconSize();
    const bool compact = IsCompact(), in_combat = IsCombat(stage_);
    const int current_indent = compact && stack_shown_ ? 0 : width / 2;
    const bool combat_alone =
        compact && in_combat && X + current_indent + width * 5 / 2 > preview_right_;
    const int name_room = Width - (compact ? StackXofs(width) + 2 : StackXofs(width) / 2 + 1);

    std::vector<Row> rows;
    int y = top_margin, combat_y = 0;
    const int first = stage_ == StageCleanup ? 1 : 0; // the first and the last take turns
    for (int at = first; at < first + int(std::size(steps)) - 1; ++at) {
        const Step& step = steps[at];
        const bool is_heading = step.Stage == none, is_combat = IsCombat(step.Stage);
        if (is_heading && !compact)
            continue;
        const int indent = (IsCurrent(step, stage_) ? current_indent : 0) +
                           (in_combat && is_combat && !compact ? width / 2 : 0);
        const bool in_column = compact && is_combat;
        int& row_y = in_column ? combat_y : y;
        const Area icon = {indent + (in_column && !combat_alone ? width : 0), row_y, width, height};
        row_y += height - 1;
        if (is_heading && !combat_alone)
            combat_y = y - 2 * height;

        const bool beside_column =
            compact && in_combat && !is_combat && (is_heading || step.Stage > StageDraw);
        if (in_column ? in_combat : !combat_alone)
            rows.push_back(
                {at, step.StopBit, icon, stack_shown_ || beside_column ? 0 : name_room - indent});
    }
    return rows;
}

// Where two icons share a line of pixels, the lower one is drawn last.
std::optional<TurnbarWindow::Row> TurnbarWindow::RowAt(int x, int y) const
{
    std::optional<Row> found;
    for (const Row& row : Rows())
        if (x >= row.Icon.X && x < row.Icon.Right() && y >= row.Icon.Y && y < row.Icon.Bottom())
            found = row;
    return found;
}

// The icons may reach beyond its own place.
bool TurnbarWindow::HitTest(int x, int y) const
{
    return RowAt(x - X, y - Y).has_value();
}

void TurnbarWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned)
{
    const std::optional<Row> row = RowAt(x, y);
    if (IsAnyLeftPress(type) && row && row->StopBit != none)
        Send(
            Parent,
            {.Code = DuelCommands::MessageStopClicked, .P1 = row->StopBit, .P2 = own_turn_});
}

void TurnbarWindow::Draw(int x, int y)
{
    const uint32_t stops = own_turn_ ? GlobalPrefs.MyTurnStops : GlobalPrefs.OthersTurnStops;
    TextureMap* const mark = CurGfxDevice->LoadTexture("icons/stop.tga");
    for (const Row& row : Rows()) {
        const Step& step = steps[row.Step];
        const bool current = IsCurrent(step, stage_);
        const Area icon = {x + X + row.Icon.X, y + Y + row.Icon.Y, row.Icon.Width, row.Icon.Height};
        CurGfxDevice->CopyTMap(icon.X, icon.Y, icons_[row.Step]);
        if (current)
            CurGfxDevice->DarkenRect(icon.X, icon.Y, icon.Width, icon.Height);
        if (step.StopBit != none && stops & 1u << step.StopBit)
            CurGfxDevice->CopyTMap(
                icon.Right() - mark->Width - 2, icon.Bottom() - mark->Height - 2, mark);
        if (row.NameWidth <= 0)
            continue;
        const FittedText name = AttemptToFitStringToBox(
            GetString(step.Name), std::span(CardTextRenderingFonts).first(7), row.NameWidth,
            icon.Height);
        name.Font->PrintF(
            icon.Right() + 2, icon.Y + (icon.Height - name.Height) / 2, current ? "@Y%s" : "%s",
            name.Text);
    }
}
