#include "client/tournaments/ratings_page.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/default_fonts.h"
#include "gui/form_layout.h"

#include <ranges>

namespace {

constexpr const char* headings[] = {
    "@zConstructed Rating.",
    "@zLimited Rating.",
    "@zComposite Rating.",
};

constexpr int units_in_width = 15;
constexpr int above_table = 25, heading_height = 20;

} // namespace

RatingLists ReadRatingLists(std::string_view text)
{
    RatingLists lists;
    for (size_t list = 0; list < lists.size();) {
        const size_t end = text.find_first_of("\n$");
        if (end == text.npos)
            break;
        if (text[end] == '$')
            ++list;
        else
            lists[list].emplace_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    return lists;
}

RatingDisplayWindow::RatingDisplayWindow(int width)
    : RecordPage("icons/iratings.tga"), help_(AddAHelpButton(0, 0, -1, "file:webhelp/ratings.htm"))
{
    constexpr Column RColumns[] = {
        {"Rank", 2}, {"Player", 6}, {"Rating", 3}, {"Matches", 2}, {"Events", 2},
    };
    AddChild(help_);
    for (ColumnarTextBox*& table : tables_)
        table = AddTable(RColumns, width / units_in_width);
}

void RatingDisplayWindow::LoadRatingInfo(std::string_view text)
{
    const RatingLists lists = ReadRatingLists(text);
    for (size_t list = 0; list < lists.size(); ++list) {
        ColumnarTextBox& table = *tables_[list];
        table.BeginUpdate();
        table.ClearText();
        for (const std::string& line : lists[list])
            table.AddLineAtBottom(line);
        table.EndUpdate();
        table.Sort();
        table.ScrollToTop();
    }
    Redraw();
}

void RatingDisplayWindow::LayoutChildren()
{
    const int height = (Height - above_table) / 4;
    int y = above_table;
    for (ColumnarTextBox* table : tables_ | std::views::reverse) {
        table->PlaceAt({0, y, Width, height});
        y += height + above_table;
    }
    PlaceButtons(*this, {help_}, {.Right = 6, .Bottom = 2, .Between = 0});
    RecordPage::LayoutChildren();
}

void RatingDisplayWindow::DrawChildren(int x, int y)
{
    for (size_t list = 0; list < tables_.size(); ++list)
        MedFont->Print(x + 2, y + tables_[list]->Y - heading_height, GetString(headings[list]));
    RecordPage::DrawChildren(x, y);
}
