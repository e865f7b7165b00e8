#include "client/decks/probabilities_window.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/fonts.h"
#include "gui/text_box.h"

#include <algorithm>

using chart::Fill;

namespace {

constexpr int message_add_one = 0x40000096, message_delete = 0x40000097,
              message_recalculate = 0x4000009F, message_clear_all = 0x400000A0;

constexpr int type_button_size = 30, list_height = 180;
constexpr int button_width = 115, button_height = 24, button_gap = 6;

std::string LineOf(const Criterion& criterion)
{
    const std::string name = criterion.Kind == Criterion::NamedCard
                                 ? MarkupOf(criterion.Name)
                                 : GetString(CriterionKinds[criterion.Kind].Text);
    return criterion.Count > 1 ? SPrintF("@B%d @K%s", criterion.Count, name) : name;
}

// The chart has a pixel for each percent.
constexpr int plot_height = 107, title_height = 14, axis_width = 42;

void DrawChartGround(int left, int top, int right)
{
    const int bottom = top + plot_height, axis = left + axis_width;
    Fill(chart::Frame, left - 2, top - title_height - 2, right + 2, bottom + 16);
    Fill(chart::Axis, left, bottom + 1, right, bottom + 14);
    Fill(chart::Ground, left, top, right, bottom);
    constexpr struct {
        int First, Last;
    } grid_lines[] = {{0, 1}, {25, 26}, {53, 53}, {77, 78}, {plot_height - 1, plot_height}};
    for (const auto [first, last] : grid_lines)
        Fill(chart::Bar, left, top + first, right, top + last);
    Fill(chart::Bar, axis, top - title_height, axis + 1, bottom);
    Fill(chart::Axis, left, top - title_height, axis, bottom);

    Font2& font = *CardTextRenderingFonts[2];
    font.Print(axis, top - title_height, GetString("@Z@W Chance of Drawing These Cards by Turn"));
    font.Print(left + 2, top - 7, "@Z@W100%");
    font.Print(left + 2, top + 46, "@Z@W 50%");
    font.Print(left + 2, bottom - 6, "@Z@W  0%");
    CardTextRenderingFonts[1]->Print(
        left + 52, bottom,
        GetString("@Z@YTurn [1]  Turn [2]  Turn [3]  Turn [4]  Turn [5]  Turn [6]  Turn [7]  "
                  "Turn [8]  Turn [9]  Turn [10]"));
}

// Its number stands inside where there is room.
void DrawChanceBar(int x, int bottom, int hits)
{
    constexpr int width = 20, number_height = 13;
    const int percent = hits * 100 / SampledHands, top = bottom - percent;
    Fill(chart::Bar, x, top, x + width, bottom);

    Font2& font = *CardTextRenderingFonts[2];
    if (percent > number_height) {
        const int inset = percent == 100 ? 1 : 2;
        font.PrintF(x + inset, top + inset, "@Z@K%d", percent);
    } else if (hits > 0) {
        font.PrintF(x + (percent < 10 ? 6 : 2), top - number_height, "@Z@W%d", percent);
    }
}

} // namespace

ProbabilitiesWindow::ProbabilitiesWindow(const Area& place, const ValdrinCardList& deck)
    : StatisticsTab(place, "icons/iprob.tga"),
      List(new GUITextBox(0, 0, 0, 0, SelectionOnParchment)), deck_(deck)
{
    const int types_x = X + Width / 2 - 6 * type_button_size, types_y = Y - 8;
    const int list_x = types_x - 3 * type_button_size - 6, buttons_x = Width - 140;
    List->PlaceAt({list_x, types_y + type_button_size + 1, buttons_x - list_x - 2, list_height});
    List->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    AddChild(List);

    for (int i = 0; i < Criterion::Or; ++i) {
        const CriterionKind& kind = CriterionKinds[i];
        auto* const button = new GUIButton(
            types_x + i * type_button_size, types_y, type_button_size, type_button_size, "",
            ButtonDrawMode::Texture, kind.Message, CurGfxDevice->LoadTexture(kind.Picture));
        button->HelpString = GetString(kind.Text);
        AddChild(button);
    }

    GUIButton* const buttons[] = {
        new GUIButton(0, 0, button_width, "Add 1", message_add_one),
        new GUIButton(0, 0, button_width, "Delete", message_delete),
        new GUIButton(0, 0, button_width, "Or", CriterionKinds[Criterion::Or].Message),
        new GUIButton(0, 0, button_width, "Recalculate", message_recalculate),
        new GUIButton(0, 0, button_width, "Clear All", message_clear_all),
        AddAHelpButton(0, 0, button_width, "file:webhelp/statistics.htm")};
    int y = List->Y;
    for (GUIButton* button : buttons) {
        button->PlaceAt({buttons_x, y, button_width, button_height});
        AddChild(button);
        y += button_height + button_gap;
    }
}

void ProbabilitiesWindow::AddCriterion(const Criterion& criterion)
{
    TextLine* const line = List->AddLineAfterHighlightedLine(LineOf(criterion));
    const auto place = std::ranges::find(List->Lines(), line) - List->Lines().begin();
    criteria_.insert(criteria_.begin() + place, criterion);
    List->SingleSelection(line);
    List->ScrollToBottom();
}

// A line whose count runs out goes.
void ProbabilitiesWindow::ChangeSelectedCounts(int step)
{
    for (size_t i = criteria_.size(); i-- > 0;) {
        TextLine* const line = List->Lines()[i];
        Criterion& criterion = criteria_[i];
        if (!line->Selected || (criterion.Kind == Criterion::Or && step > 0))
            continue;
        criterion.Count += step;
        if (criterion.Count > 0) {
            line->Text = LineOf(criterion);
        } else {
            criteria_.erase(criteria_.begin() + i);
            List->DeleteLine(line);
        }
    }
    List->RecalcHorizontalElements();
}

void ProbabilitiesWindow::CalcProbabilities()
{
    hits_ = DrawChances(deck_, criteria_);
    Redraw();
}

bool ProbabilitiesWindow::DoCommand(int code)
{
    switch (code) {
    case message_add_one:
        ChangeSelectedCounts(1);
        return true;
    case message_delete:
        ChangeSelectedCounts(-1);
        return true;
    case message_clear_all:
        criteria_.clear();
        List->ClearText();
        return true;
    case message_recalculate:
        return true;
    }
    const auto kind = std::ranges::find(CriterionKinds, code, &CriterionKind::Message);
    if (kind == CriterionKinds.end())
        return false;
    AddCriterion({.Kind = Criterion::Kinds(kind - CriterionKinds.begin())});
    return true;
}

bool ProbabilitiesWindow::HandleMessage(const GUIMessage& message)
{
    if (DoCommand(message.Code))
        CalcProbabilities();
    return false;
}

void ProbabilitiesWindow::Draw(int x, int y)
{
    StatisticsTab::Draw(x, y);
    chart::DrawFrameRound(*List);

    // The chart is placed from the corner of the statistics window.
    const int left = x + List->X + 8, right = x + List->X + List->Width + 120;
    const int top = y + List->Y + List->Height + 63;
    DrawChartGround(left, top, right);
    constexpr int first_bar = 58, spacing = 44;
    for (size_t turn = 0; turn < hits_.size(); ++turn)
        DrawChanceBar(left + first_bar + int(turn) * spacing, top + plot_height, hits_[turn]);
}
