#include "client/duel/prompt_bar.h"

#include "base/localised_text.h"
#include "base/text.h"
#include "base/ticks.h"
#include "card_views/card_face.h"
#include "client/duel/play_window.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/number_gadget.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"

using enum PromptingWindow::Message;
using enum ValdrinPlayWindow::Message;

namespace {

constexpr const char *gold = "backgrnd/menugold.tga", *red = "backgrnd/menured.tga";

// From the left to the right
constexpr struct {
    PromptFlag Flag;             // that asks for it
    const char *Label, *Texture; // null where there is only a key
    PromptingWindow::Message Message;
    uint32_t Answer;
} prompt_buttons[] = {
    {PromptYes, "Yes", gold, MessagePromptYes, PromptYes},
    {PromptNo, "No", red, MessagePromptNo, PromptNo},
    {PromptOkay, "OK", gold, MessagePromptOkay, PromptOkay},
    {PromptCancel, "Cancel", red, MessagePromptCancel, PromptCancel},
    {PromptDamageOkay, "OK", gold, MessagePromptDamageOkay, PromptDamageOkay},
    {PromptOkayToAll, "OK to all", gold, MessagePromptCancel, PromptCancel},
    {PromptHotKey, nullptr, nullptr, MessagePromptHotKey, PromptHotKey},
};

constexpr struct {
    const char *Help, *Picture;
    ValdrinPlayWindow::Message Message;
} replay_buttons[] = {
    {"Play", "icons/pbplay.tga", MessageReplayPlay},
    {"Stop", "icons/pbpause.tga", MessageReplayStop},
    {"Step", "icons/pbstep.tga", MessageReplayStep},
    {"Next Turn", "icons/pbnturn.tga", MessageReplayNextTurn},
};

constexpr uint32_t blink_period = 90; // ticks

constexpr int below_buttons = 4;
constexpr int margin = 3;       // around the text, and between buttons
constexpr int preview_gap = 16; // it grows no more when it is nearer than this

} // namespace

PromptingWindow::PromptingWindow(const Seating& seats)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/galvtile.tga"), 0, 0), seats_(seats),
      number_field_(new GUINumberGadget(0, 0, 0, 100, 0))
{
    number_field_->Disable();
    AddChild(number_field_);
    SetNeedsPlayer(false);
}

void PromptingWindow::Show(Question question)
{
    const auto what_is_asked = [](const Question& of) {
        return std::tuple(of.Mode, of.Flags, of.Minimum, of.Maximum);
    };
    const bool is_another = what_is_asked(question) != what_is_asked(question_);
    question_ = std::move(question);
    if (is_another) {
        blink_time_ = GetTimerCount();
        blink_phase_ = 0;
        MakeButtons();
        SetUpNumberField();
        Send(Parent, {.Code = MessageQuestionChanged, .P1 = question_.Flags});
    }
    LayoutChildren();
}

void PromptingWindow::MakeButtons()
{
    for (GUIButton* button : std::exchange(buttons_, {}))
        Destroy(button);
    for (const auto& button : prompt_buttons)
        if (question_.Flags & button.Flag && button.Label)
            AddButton(button.Label, button.Texture, button.Message);
    if (question_.Mode != PromptMode::ReplayControls)
        return;
    for (const auto& [help, picture, message] : replay_buttons) {
        buttons_.push_back(new GUIButton(
            0, 0, -1, -1, "", ButtonDrawMode::Texture, message,
            CurGfxDevice->LoadTexture(picture)));
        buttons_.back()->HelpString = help;
        AddChild(buttons_.back());
    }
}

// A range without any number leaves the last one as it was.
void PromptingWindow::SetUpNumberField()
{
    GUINumberGadget& field = *number_field_;
    if (!(question_.Flags & PromptNumber))
        return field.Disable();
    field.Value = 0;
    if (question_.Maximum >= question_.Minimum) {
        field.Value = field.Minimum = question_.Minimum;
        field.Maximum = question_.Maximum;
    }
    if (question_.Flags & PromptStartAtMaximum)
        field.Value = question_.Maximum;
    const int value = std::exchange(field.Value, field.Maximum);
    field.UpdateStringGadget();
    widest_number_ = field.Width;
    field.Value = value;
    field.Enable();
    field.UpdateStringGadget();
    field.LayoutChildren();
}

void PromptingWindow::AddButton(const char* label, const char* texture, int message)
{
    const TextExtent size = MedFont->TextSize(GetString(label));
    buttons_.push_back(new GUIButton(
        0, 0, size.Width + 2 * MedFont->SpaceWidth, size.Height + 8, label, ButtonDrawMode::Texture,
        message, CurGfxDevice->LoadTexture(texture)));
    buttons_.back()->IgnoresDoubleClicks = message != last_answer_; // meant for another button
    AddChild(buttons_.back());
    SetNeedsPlayer(true);
}

void PromptingWindow::SetNeedsPlayer(bool needs_player)
{
    is_bright_ = needs_player && !seats_.Replaying;
    Texture =
        CurGfxDevice->LoadTexture(is_bright_ ? "backgrnd/galvtil2.tga" : "backgrnd/galvtil3.tga");
    Redraw();
}

void PromptingWindow::SetUsable(bool usable)
{
    if (usable == !(Flags & FlagDisabled))
        return;
    Redraw();
    usable ? Enable() : Disable();
    Redraw();
}

void PromptingWindow::SetWarning(bool warns)
{
    warning_phase_ = warns ? 1 : 0;
    Redraw();
}

void PromptingWindow::HandleTimerTick()
{
    if (GetTimerCount() - blink_time_ > blink_period) {
        blink_time_ = GetTimerCount();
        ++blink_phase_;
    } else if (warning_phase_ != 0) {
        ++warning_phase_;
    }
    if (warning_phase_ != 0)
        Redraw();
}

bool PromptingWindow::IsOutlined() const
{
    if (warning_phase_ == 0 || seats_.Replaying || seats_.Scripted)
        return false;
    return blink_phase_ == 0 ? warning_phase_ % 2 : is_bright_ && blink_phase_ % 2;
}

bool PromptingWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code == MessageNumberChanged)
        LayoutChildren(); // the field may have another width
    if (message.Code == MessagePromptOkay && question_.Flags & PromptNumber) {
        last_answer_ = 0;
        return Send(
            Parent, {.Code = MessagePromptAnswered,
                     .P1 = PromptOkay | PromptNumber,
                     .P2 = number_field_->Value});
    }
    for (const auto& button : replay_buttons)
        if (button.Message == message.Code)
            return Send(Parent, {.Code = message.Code});
    for (const auto& button : prompt_buttons)
        if (button.Message == message.Code) {
            last_answer_ = message.Code;
            return Send(Parent, {.Code = MessagePromptAnswered, .P1 = button.Answer});
        }
    return false;
}

int PromptingWindow::ButtonsWidth() const
{
    int width = 0;
    for (const GUIButton* button : buttons_)
        width += button->Width + 2;
    if (question_.Flags & PromptNumber)
        width += widest_number_ + 3 * margin;
    return width;
}

void PromptingWindow::Place(const TableLayout& layout)
{
    home_ = layout.Prompt;
    preview_bottom_ = layout.Preview.Bottom();
    LayoutChildren(); // also while it is hidden, since it may show before the next layout
}

void PromptingWindow::LayoutChildren()
{
    Redraw();
    PlaceAt(home_);
    FitText();
    PlaceButtons();
    Redraw();
}

void PromptingWindow::FitText()
{
    Font2* const largest = CardTextRenderingFonts[0];
    const int width = Width - 2 * margin;
    HelpString.clear();
    text_ = {question_.Text, largest, 0};
    if (text_.Text.empty())
        return;
    text_.Height = largest->TextSizeAndWrap(text_.Text, width).Height;
    int room = Height - 2 * margin;
    if (!buttons_.empty())
        room -= buttons_[0]->Height + below_buttons - margin;
    while (text_.Height > room && Y >= preview_bottom_ + preview_gap) {
        Y -= largest->LineHeight;
        Height += largest->LineHeight;
        room += largest->LineHeight;
    }
    if (text_.Height <= room)
        return;
    text_ = AttemptToFitStringToBox(
        question_.Text, std::span(CardTextRenderingFonts).first(7), width, room);
    if (text_.Height <= room)
        return;

    HelpString = question_.Text;
    int whole_lines = room / text_.Font->LineHeight - 1;
    std::string shown, rest;
    for (const std::string& line : SplitText(text_.Text, '\n')) {
        const bool is_whole = whole_lines-- > 0;
        StrAppend(is_whole ? shown : rest, line);
        StrAppend(is_whole ? shown : rest, is_whole ? "\n" : " ");
    }
    StrAppend(shown, Shortened(*text_.Font, rest, width)); // it ends in dots
    text_.Text = std::move(shown);
}

// Yes and No keep away from where a player in a hurry clicks OK, except before the game begins.
bool PromptingWindow::IsLeftJustifiedButton(int message) const
{
    const auto asks = [this](const char* words) {
        return question_.Text.find(words) != std::string::npos;
    };
    return (message == MessagePromptYes || message == MessagePromptNo) && !seats_.Scripted &&
           !asks("take a mulligan") && !asks("play first");
}

void PromptingWindow::PlaceButtons()
{
    int left = 5, right = Width;
    for (const GUIButton* button : buttons_)
        if (!IsLeftJustifiedButton(button->Message))
            right -= button->Width + margin;
    number_field_->X = right - margin - number_field_->Width;
    number_field_->Y = Height - number_field_->Height - margin;
    for (GUIButton* button : buttons_) {
        int& x = IsLeftJustifiedButton(button->Message) ? left : right;
        button->X = x;
        button->Y = Height - button->Height - (question_.Text.empty() ? 10 : below_buttons);
        x += button->Width + margin;
    }
}

void PromptingWindow::Draw(int x, int y)
{
    if (!question_.Text.empty() && seats_.UpdatesOff)
        return;
    GUIBackdropWindow::Draw(x, y);
    if (IsOutlined())
        DrawOutline({255, 30, 30}, {220, 15, 15}, 2);
    x += X;
    y += Y;
    const NarrowClip inside(x + margin, y + margin, x + Width - margin, y + Height - margin - 1);
    if (!text_.Text.empty())
        text_.Font->PrintF(x + margin, y + margin, "@%c%s", is_bright_ ? 'K' : 'W', text_.Text);
}
