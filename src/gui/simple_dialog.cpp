#include "gui/simple_dialog.h"

#include "base/text.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/balloon_help.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/painting.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

namespace {

constexpr int button_width = 100, button_step = 106;

// Distances from the lower edge.
constexpr int buttons_top = 40, input_top = 70, prompt_top = 94;

constexpr size_t text_size = 1024 - 4, prompt_size = 128 - 4; // bytes, with their ends

// From right to left, after the help button.
constexpr struct {
    int SimpleDialog::*Message;
    ButtonStyle Style;
    const char* Label;
} standard_buttons[] = {
    {&SimpleDialog::Cancel, ButtonStyle::Cancel, "Cancel"},
    {&SimpleDialog::No, ButtonStyle::Cancel, "No"},
    {&SimpleDialog::Okay, ButtonStyle::Okay, "OK"},
    {&SimpleDialog::Yes, ButtonStyle::Okay, "Yes"},
    {&SimpleDialog::Ignore, ButtonStyle::Plain, "Ignore"},
    {&SimpleDialog::Delete, ButtonStyle::Plain, "Delete"},
    {&SimpleDialog::Respond, ButtonStyle::Plain, "Respond"},
    {&SimpleDialog::IconNo, ButtonStyle::No, "No"},
    {&SimpleDialog::IconYes, ButtonStyle::Yes, "Yes"},
};

int FirstOf(std::initializer_list<int> messages)
{
    const auto* const first = std::ranges::find_if(messages, std::identity());
    return first == messages.end() ? 0 : *first;
}

std::vector<GUISimpleDialogBox*> open_boxes;

} // namespace

GUISimpleDialogBox::GUISimpleDialogBox(GUIObject* parent, SimpleDialog dialog)
    : GUIFramedWindow(0, 0, 0, 0, dialog.Title, TitleBar::Both), Dialog(std::move(dialog))
{
    open_boxes.push_back(this);
    Font = MedFont;
    ShadowDepth = 12;
    ResizableEdges = 0;
    Background = CurGfxDevice->LoadTexture(Dialog.Background);
    if (!Dialog.HasFrame)
        Flags |= FlagNoFrame;
    if (!Dialog.Target)
        Dialog.Target = parent;

    int count = Dialog.HelpPage.has_value(), last = 0;
    for (const auto& button : standard_buttons) {
        if (const int message = Dialog.*button.Message) {
            last = message;
            ++count;
        }
    }
    Width = std::max(count * 120, 325);
    Height = Width * 3 / 5;
    X = (parent->Width - Width) / 2;
    Y = (parent->Height - Height) / 2 - 30;
    GrowToFitText();
    AddButtons();
    if (!Dialog.LongText.empty())
        AddLongText();
    if (!Dialog.Prompt.empty()) {
        Input = new GUIStringGadget(30, Height - input_top, Width - 58, 20);
        AddChild(Input);
        if (Dialog.IsModal)
            MainField = Input.Get();
        if (list_)
            list_->NextTabObject = Input.Get();
    }

    if (!Dialog.Enter)
        Dialog.Enter = FirstOf({Dialog.Yes, Dialog.Okay, Dialog.Respond});
    if (!Dialog.Close)
        Dialog.Close = FirstOf({Dialog.No, Dialog.Cancel, Dialog.Ignore});
    if (!Dialog.Close && count == 1)
        Dialog.Close = last;
    if (!Dialog.Close)
        DragBar->CloseGadget->Disable();
    if (!Dialog.CanBeMinimised)
        DragBar->MinimiseGadget->Disable();

    parent->AddChild(this);
    if (Dialog.IsModal)
        MakeModal(this, Input);
    MoveOffKeyboard(*this);
    ShowInFront(parent, this);
    KillBalloonHelp();
    if (list_)
        list_->ScrollToTop();
}

// A click on its text is for the field; the title and the buttons hold the mouse.
void GUISimpleDialogBox::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    GUIFramedWindow::DoButtonEvent(type, x, y, modifiers);
    if (Input && IsAnyLeftPress(type) && !MouseOwner)
        OfferKeyboard(Input);
}

void GUISimpleDialogBox::GrowToFitText()
{
    const int list_height = Dialog.LongText.empty() ? 0 : 5 * Font->LineHeight;
    for (;;) {
        text_ = "@W@Z" + std::string(FitText(Dialog.Text, text_size).Text);
        Font->TextSizeAndWrap(text_, Width - 12);
        const TextExtent size = Font->TextSize(text_);
        const bool fits = size.Width <= Width - 12 && size.Height + list_height <= TextRoom();
        if (fits || Width + 10 >= GfxDevice::Width || Height + 6 >= GfxDevice::Height)
            break;
        Width += 10;
        Height += 6;
    }
}

// Between the title bar and what stands below the text.
int GUISimpleDialogBox::TextRoom() const
{
    return Height - TopBorder - (Dialog.Prompt.empty() ? buttons_top : prompt_top);
}

void GUISimpleDialogBox::AddLongText()
{
    const int above = Font->TextSize(text_).Height + 4;
    list_ = new GUITextBox(
        LeftBorder + 6, TopBorder + above, Width - LeftBorder - RightBorder - 12,
        TextRoom() - above - 6, SelectionOnParchment);
    list_->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    list_->WordWrap = true;
    list_->AddLineAtBottom(Dialog.LongText, Dialog.P1);
    AddChild(list_);
}

void GUISimpleDialogBox::AddButtons()
{
    int x = Width - button_width - RightBorder - 6;
    const auto Add = [&](GUIButton* button) {
        button->Font = DefaultSimpleDialogButtonFont;
        AddChild(button);
        x -= button_step;
    };
    const int y = Height - buttons_top;
    if (Dialog.HelpPage)
        Add(new GUIHelpButton(x, y, button_width, *Dialog.HelpPage));
    for (const auto& [message, style, label] : standard_buttons) {
        if (!(Dialog.*message))
            continue;
        auto* const button = new GUIButton(x, y, button_width, "", Dialog.*message, style);
        button->HelpString = label;
        if (Dialog.No && Dialog.Cancel) // their signs are the same
            button->Icon = nullptr;
        if (!button->Icon)
            button->Label = label;
        Add(button);
    }
}

GUIButton* GUISimpleDialogBox::ButtonFor(int message) const
{
    for (GUIObject* child : Children())
        if (auto* const button = dynamic_cast<GUIButton*>(child);
            button && button->Message == message)
            return button;
    return nullptr;
}

void GUISimpleDialogBox::DrawChildren(int x, int y)
{
    if (!Dialog.HasFrame) // for the title
        CurGfxDevice->DarkenRect(x, y, Width, TopBorder + 1);
    int text_x = LeftBorder + 6, text_y = TopBorder;
    if (!list_) {
        const TextExtent size = Font->TextSize(text_);
        const int below = Input ? 73 : TopBorder + 35;
        text_x = std::max((Width - size.Width) / 2, LeftBorder);
        text_y = std::max((Height - below - size.Height) / 2, TopBorder);
    }
    Font->Print(x + text_x, y + text_y, text_);
    if (Input)
        Font->Print(
            x + Input->X, y + Height - prompt_top,
            "@W@Z" + std::string(FitText(Dialog.Prompt, prompt_size).Text));
    GUIFramedWindow::DrawChildren(x, y);
    if (!Dialog.HasFrame)
        DrawBrassEdge(x, y, Width, Height);
}

bool GUISimpleDialogBox::HandleMessage(const GUIMessage& message)
{
    std::string typed = Input ? Input->Text() : "";
    int answer = message.Code;
    if (answer == MessageCloseWindow) {
        answer = Dialog.Close;
    } else if (answer == MessageEnter) {
        if (typed.empty())
            return true;
        answer = Dialog.Enter;
    } else if (!ButtonFor(answer)) {
        return GUIFramedWindow::HandleMessage(message);
    }
    if (!Dialog.KeepOpen)
        Destroy(this);
    if (answer != DialogOnlyCloses)
        Send(
            Dialog.Target, {.Code = answer,
                            .P1 = Dialog.P1,
                            .P2 = Dialog.P2,
                            .P3 = Dialog.P3,
                            .P4 = typed.empty() ? nullptr : &typed});
    return true;
}

void GUISimpleDialogBox::Leaving()
{
    std::erase(open_boxes, this);
    GUIFramedWindow::Leaving();
}

std::string TypedText(const GUIMessage& answer)
{
    return answer.P4 ? *static_cast<const std::string*>(answer.P4) : "";
}

std::vector<GUISimpleDialogBox*> DialogsOfGame(int game_id)
{
    std::vector<GUISimpleDialogBox*> boxes;
    std::ranges::copy_if(open_boxes, std::back_inserter(boxes), [&](const GUISimpleDialogBox* box) {
        return game_id != 0 && box->Dialog.GameID == game_id;
    });
    return boxes;
}
