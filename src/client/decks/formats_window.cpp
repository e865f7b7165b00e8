#include "client/decks/formats_window.h"

#include "base/localised_text.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "cards/play_formats.h"
#include "client/decks/deck_figures.h"
#include "client/decks/deck_file.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/columnar_text_box.h"
#include "gui/fonts.h"

namespace {

ColumnarTextBox* NewList(int y, int width, int height)
{
    constexpr int margin = 5;
    auto* const list = new ColumnarTextBox(margin, y, width, height);
    list->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    list->Sortable = false;
    return list;
}

std::string Cell(std::string_view text)
{
    return CellText(MarkupOf(text));
}

std::string PermittedSets(const LegalityFormat& format)
{
    std::string sets;
    const char* before = " ";
    for (const SExpr& item : format.TOKENLIST.Children) {
        const std::string_view rule = item.Text;
        if (rule == "**") {
            StrAppend(sets, GetString(" All Sets"));
        } else if (rule.starts_with('*')) {
            StrAppend(sets, std::exchange(before, ", "));
            StrAppend(sets, GetString(ConvertSetInitialsToFullName(rule.substr(1))));
        }
    }
    return sets;
}

// Empty when no card has this token.
std::string_view CardNameStringFromCardToken(int token)
{
    for (const auto& card : CardData)
        if (GetAttrValue(ATTR_NAME_TOKEN, -1, *card) == token)
            return GetAttrValueString(ATTR_CARD_NAME, *card);
    return {};
}

void AddCardsRow(ColumnarTextBox& list, const char* heading, const std::vector<int>& tokens)
{
    if (tokens.empty())
        return;
    std::string row = GetString(heading);
    const char* before = "";
    for (const int token : tokens)
        if (const std::string_view name = CardNameStringFromCardToken(token); !name.empty())
            StrAppend(row, SPrintF("%s%s", std::exchange(before, ", "), Cell(name)));
    list.AddLineAtBottom(row);
}

void DrawTitledFrame(const GUIObject& list, const char* title)
{
    constexpr int title_height = 16;
    chart::DrawFrameRound(list, title_height);
    CardTextRenderingFonts[1]->Print(
        list.AbsoluteX(), list.AbsoluteY() - title_height, GetString(title));
}

} // namespace

FormatsWindow::FormatsWindow(const Area& place, const ValdrinDeck& deck)
    : StatisticsTab(place, "icons/iformat.tga"),
      StatusList(NewList(25, Width - 45, Height / 2 - 41)),
      SetsList(NewList(
          StatusList->Y + StatusList->Height + 20, StatusList->Width, StatusList->Height - 25)),
      deck_(deck)
{
    StatusList->AddColumn(GetString("Format"), 170);
    StatusList->AddColumn(GetString("Yes/No"), 55);
    StatusList->AddColumn(GetString("Why Not?"), 300);
    SetsList->AddColumn("Format", 175);
    SetsList->AddColumn("Permitted Sets", 600);
    AddChild(StatusList);
    AddChild(SetsList);
}

void FormatsWindow::RefreshFormatStatus()
{
    StatusList->ClearText();
    SetsList->ClearText();
    for (const LegalityFormat* format : ListedFormats())
        AddRowsOf(*format);
    LayoutChildren();
    Redraw();
}

void FormatsWindow::AddRowsOf(const LegalityFormat& format)
{
    const FormatVerdict verdict = JudgeDeck(format, deck_.Main, deck_.Sideboard);
    const std::string answer = GetString(verdict.IsLegal() ? "Yes" : "No");
    StatusList->AddLineAtBottom(
        SPrintF("%s&%s&%s", Cell(format.NAME), answer, Cell(verdict.Reasons)), format.GAMETYPE);

    SetsList->AddLineAtBottom(
        SPrintF("@B%s&@K%s  ", Cell(GetString(format.NAME)), Cell(PermittedSets(format))));
    AddCardsRow(*SetsList, "& @RBanned Cards@K: ", format.BannedTokens);
    AddCardsRow(*SetsList, "& @RRestricted Cards@K: ", format.RestrictedTokens);
}

void FormatsWindow::Draw(int x, int y)
{
    StatisticsTab::Draw(x, y);
    DrawTitledFrame(*StatusList, " @WIs this deck legal to play in ... ?");
    DrawTitledFrame(*SetsList, " @WPlay Formats");
}
