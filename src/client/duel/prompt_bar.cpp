#include "client/duel/prompt_bar.h"

#include "base/localised_text.h"
#include "client/duel/duel_messages.h"
#include "client/duel/zone_window.h"
#include "client/shell/fonts.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/painting.h"

namespace {

constexpr const char *gold = "backgrnd/menugold.tga", *red = "backgrnd/menured.tga";

// From the left to the right
constexpr struct {
    PromptFlag Flag; // that asks for it
    const char *Label, *Texture;
    PromptButtonMessage Message;
    uint32_t Answer;
} prompt_buttons[] = {
    {PromptYes, "Yes", gold, MessagePromptYes, PromptYes},
    {PromptNo, "No", red, MessagePromptNo, PromptNo},
    {PromptOkay, "OK", gold, MessagePromptOkay, PromptOkay},
    {PromptCancel, "Cancel", red, MessagePromptCancel, PromptCancel},
    {PromptDamageOkay, "OK", gold, MessagePromptDamageOkay, PromptDamageOkay},
};

constexpr int margin = 3;       // around the text, and between buttons
constexpr int preview_gap = 16; // it grows no more when it is nearer than this

} // namespace

PromptingWindow::PromptingWindow(const Seating& seats)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/galvtile.tga"), 0, 0), seats_(seats)
{
    SetNeedsPlayer(false);
}

void PromptingWindow::Show(Question question)
{
    question_ = std::move(question);
    for (GUIButton* button : std::exchange(buttons_, {}))
        Destroy(button);
    for (const auto& button : prompt_buttons)
        if (question_.Flags & button.Flag)
            AddButton(button.Label, button.Texture, button.Message);
    LayoutChildren();
}

void PromptingWindow::AddButton(const char* label, const char* texture, int message)
{
    const TextExtent size = MedFont->TextSize(GetString(label));
    buttons_.push_back(new GUIButton(
        0, 0, size.Width + 2 * MedFont->SpaceWidth, size.Height + 8, label, ButtonDrawMode::Texture,
        message, CurGfxDevice->LoadTexture(texture)));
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

bool PromptingWindow::HandleMessage(const GUIMessage& message)
{
    for (const auto& button : prompt_buttons)
        if (button.Message == message.Code)
            return Send(Parent, {.Code = MessagePromptAnswered, .P1 = button.Answer});
    return false;
}

int PromptingWindow::ButtonsWidth() const
{
    int width = 0;
    for (const GUIButton* button : buttons_)
        width += button->Width + 2;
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
    MoveTo(*this, home_);
    FitText();
    PlaceButtons();
    Redraw();
}

void PromptingWindow::FitText()
{
    Font2* const largest = CardTextRenderingFonts[0];
    text_ = {question_.Text, largest, 0};
    if (text_.Text.empty())
        return;
    text_.Height = largest->TextSizeAndWrap(text_.Text, Width - 2 * margin).Height;
    int room = Height - 2 - (buttons_.empty() ? 0 : buttons_[0]->Height + 2);
    while (text_.Height > room && Y >= preview_bottom_ + preview_gap) {
        Y -= largest->LineHeight;
        Height += largest->LineHeight;
        room += largest->LineHeight;
    }
    if (text_.Height > room)
        text_ = AttemptToFitStringToBox(
            question_.Text, std::span(CardTextRenderingFonts).first(7), Width - margin, room);
}

// Yes and No keep away from where a player in a hurry clicks OK, except before the game begins.
bool PromptingWindow::IsLeftJustifiedButton(int message) const
{
    const auto asks = [this](const char* words) {
        return question_.Text.find(words) != std::string::npos;
    };
    return (message == MessagePromptYes || message == MessagePromptNo) &&
           !asks("take a mulligan") && !asks("play first");
}

void PromptingWindow::PlaceButtons()
{
    int left = 5, right = Width;
    for (const GUIButton* button : buttons_)
        if (!IsLeftJustifiedButton(button->Message))
            right -= button->Width + margin;
    for (GUIButton* button : buttons_) {
        int& x = IsLeftJustifiedButton(button->Message) ? left : right;
        button->X = x;
        button->Y = Height - button->Height - (question_.Text.empty() ? 10 : 4);
        x += button->Width + margin;
    }
}

void PromptingWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    x += X;
    y += Y;
    const NarrowClip inside(x + margin, y + margin, x + Width - margin, y + Height - margin - 1);
    if (!text_.Text.empty())
        text_.Font->PrintF(x + margin, y + margin, "@%c%s", is_bright_ ? 'K' : 'W', text_.Text);
}
