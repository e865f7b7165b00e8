#include "client/duel/choosers.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "client/chat/chat_panel.h"
#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/duel/question.h"
#include "client/duel/status_panel.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"

#include <strings.h>

#include <algorithm>
#include <unordered_set>

namespace {

constexpr int message_select = 0x40007AB9, message_show_all = 0x40007ABA;
constexpr int button_width = 70, button_height = 24, gap = 2;
constexpr int least_height = 100;

constexpr int unnameable_token = 0x400FE600;

using Pattern = std::initializer_list<std::pair<uint32_t, int>>;

// Of several flags the last one counts.
const struct CardChooser {
    PromptFlag Flag;
    Pattern Cards, WiderCards; // the latter come with "Show All"
} card_choosers[] = {
    {PromptNonbasicName, {{ATTR_NO_NAME_TOKEN, 0}, {ATTR_AVAILABLE, 1}}, {}},
    {PromptNonlandName, {{ATTR_LAND, 0}, {ATTR_AVAILABLE, 1}}, {}},
    {PromptNontokenName, {{ATTR_TOKEN, 0}, {ATTR_AVAILABLE, 1}}, {}},
    {PromptBasicLandName, {{ATTR_NO_NAME_TOKEN, 1}}, {}},
    {PromptLandName, {{ATTR_NO_NAME_TOKEN, 1}}, {{ATTR_LAND, 1}, {ATTR_AVAILABLE, 1}}},
};

ChooserLines Alphabetical(ChooserLines lines)
{
    std::ranges::sort(lines, [](const ChooserLine& a, const ChooserLine& b) {
        return strcasecmp(a.Text.c_str(), b.Text.c_str()) < 0;
    });
    return lines;
}

ChooserLines CreatureTypeLines()
{
    ChooserLines lines;
    for (const CreatureTypeStruct& type : CreatureTypesArray)
        lines.push_back({type.Name, type.ID});
    return Alphabetical(std::move(lines));
}

GUIButton* NewButton(const char* label, int message)
{
    auto* const button = new GUIButton(0, 0, button_width, label, message);
    button->Height = button_height;
    return button;
}

} // namespace

ChooserLines CardNameLines(std::span<const AttrList> patterns)
{
    ChooserLines lines;
    std::unordered_set<int> seen = {-1, unnameable_token};
    for (const AttrList& pattern : patterns) {
        for (const auto& card : CardData) {
            if (AttributeMatch(pattern, *card) && !GetAttrValue(ATTR_SHOWN_UNDER, 0, *card) &&
                seen.insert(GetAttrValue(ATTR_NAME_TOKEN, -1, *card)).second)
                lines.push_back(
                    {std::string(GetAttrValueString(ATTR_CARD_NAME, *card)),
                     GetAttrValue(ATTR_CARD_ID, -1, *card)});
        }
    }
    return Alphabetical(std::move(lines));
}

ChooserWindow::ChooserWindow(
    std::string_view title, uint32_t answer, const ChooserLines& lines,
    std::function<ChooserLines()> all_lines)
    : GUIFramedWindow(0, 0, 0, 300, title),
      List(new GUITextBox(0, 0, 10, 10, SelectionOnParchment)), answer_(answer),
      all_lines_(std::move(all_lines)), show_all_(NewButton("Show All", message_show_all)),
      select_(NewButton("Select", message_select))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    MinExtraWidth = 2 * button_width + gap;
    MinExtraHeight = least_height - TopBorder - BottomBorder;
    Width = LeftBorder + RightBorder + MinExtraWidth + 45;

    List->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    List->Flags &= ~FlagDisplayOnly;
    if (!all_lines_)
        show_all_->Disable();
    AddChild(List);
    AddChild(show_all_);
    AddChild(select_);
    Fill(lines);
}

void ChooserWindow::Fill(const ChooserLines& lines)
{
    List->BeginUpdate();
    List->ClearText();
    for (const ChooserLine& line : lines)
        List->AddLineAtBottom(line.Text, line.Value);
    List->ScrollToTop();
    List->EndUpdate();
    if (!lines.empty())
        List->SingleSelection(List->Lines().front());
}

void ChooserWindow::LayoutChildren()
{
    select_->X = Width - LeftBorder - gap - button_width;
    show_all_->X = select_->X - button_width;
    select_->Y = show_all_->Y = Height - BottomBorder - button_height - gap;
    List->PlaceAt({LeftBorder, TopBorder, Inside().Width, select_->Y - gap - TopBorder});
    GUIFramedWindow::LayoutChildren();
}

bool ChooserWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageLineDoubleClicked:
        List->SingleSelection(static_cast<TextLine*>(message.P4));
        [[fallthrough]];
    case MessageLineEntered:
    case message_select:
        Reply();
        return true;
    case message_show_all:
        ShowAll();
        return true;
    }
    return GUIFramedWindow::HandleMessage(message);
}

void ChooserWindow::ShowAll()
{
    show_all_->Disable();
    Fill(all_lines_());
    Redraw();
}

void ChooserWindow::Reply()
{
    const auto line = std::ranges::find(List->Lines(), true, &TextLine::Selected);
    if (line == List->Lines().end() || IsHidden())
        return;
    if (answer_ & PromptAnyName)
        Log("id=%d", int((*line)->Data));
    Send(
        Parent,
        {.Code = ValdrinPlayWindow::MessagePromptAnswered, .P1 = answer_, .P2 = (*line)->Data});
}

void Choosers::Show(uint32_t prompt_flags)
{
    for (ChooserWindow* chooser : std::exchange(open_, {})) {
        const bool had_keyboard = KeyOwner && KeyOwner->IsIn(chooser);
        Destroy(chooser);
        if (had_keyboard)
            LendKeyboard(chat_.InputLine);
    }
    if (prompt_flags & PromptAnyName)
        OpenCardChooser(prompt_flags);
    if (prompt_flags & PromptCreatureType)
        Open(new ChooserWindow(
            GetString("Choose a creature type"), PromptCreatureType, CreatureTypeLines()));
}

void Choosers::OpenCardChooser(uint32_t prompt_flags)
{
    const CardChooser* chosen = nullptr;
    for (const CardChooser& chooser : card_choosers)
        if (prompt_flags & chooser.Flag)
            chosen = &chooser;

    const auto lines = [chosen](size_t how_many_patterns) {
        const AttrList patterns[] = {MKALIST(chosen->Cards), MKALIST(chosen->WiderCards)};
        return CardNameLines(std::span(patterns).first(how_many_patterns));
    };
    std::function<ChooserLines()> all_lines;
    if (chosen->WiderCards.size() > 0)
        all_lines = std::bind_front(lines, 2);
    Open(new ChooserWindow(
        GetString("Choose a card name"), prompt_flags & PromptAnyName, lines(1), all_lines));
}

void Choosers::Open(ChooserWindow* chooser)
{
    chooser->X = own_area_.X + own_area_.StatusPanel->Width + 8;
    chooser->Y = own_area_.Y + own_area_.Height - chooser->Height - 4;
    ShowInFront(own_area_.Parent, chooser);
    if (KeyOwner == chat_.InputLine)
        ReleaseKeyboardAfterClick();
    OfferKeyboard(chooser->List);
    open_.emplace_back(chooser);
}

bool Choosers::TakeKey(unsigned key, unsigned modifiers)
{
    if (open_.empty())
        return false;
    GUITextBox* const list = open_.back()->List;
    LendKeyboard(list);
    list->HandleKey(key, modifiers);
    return true;
}
