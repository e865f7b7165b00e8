#include "client/tutorial/script_popup.h"

#include "base/log.h"
#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/tutorial/script_state.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/painting.h"

#include <algorithm>

namespace {

using enum PopupContent::ModeBit;

constexpr int plain_width = 300, plain_height = 150;
constexpr int question_width = 400, question_height = 320;
constexpr int text_beside_picture = 180, text_above_picture = 80;
constexpr int margin = 8;
constexpr int picture_top = 24; // at least
constexpr int answers_x = 16, answers_gap = 32;

// A picture that isn't there must not end the program.
TextureMap* PictureOrNull(const std::string& name)
{
    if (name.empty())
        return nullptr;
    TextureMap* const picture = CurGfxDevice->LoadTextureIfThere(name);
    if (!picture)
        Log("can't open %s", name.c_str());
    return picture;
}

void SetShown(GUIObject& object, bool shown)
{
    shown ? object.Enable() : object.Disable();
}

} // namespace

ScriptPopupDialog::ScriptPopupDialog(ValdrinPlayWindow& duel, ScriptState& script)
    : GUIFramedWindow(0, 0, 1, 1, ""),
      OKButton(new GUIButton(0, 0, -1, "", MessageOkay, ButtonStyle::Okay)), duel_(duel),
      script_(script)
{
    Background = CurGfxDevice->LoadTexture("playarea/bigtile.png");
    Font = MedFont;
    ResizableEdges = 0;
    Flags |= FlagDisabled;
    OKButton->IgnoresDoubleClicks = true;
    AddChild(OKButton);
    for (int message = MessageAnswer; GUIButton * &button : AnswerButtons) {
        button = new GUIButton(0, 0, -1, "", message++, ButtonStyle::Okay);
        button->IgnoresDoubleClicks = true;
        button->HelpString.clear();
        AddChild(button);
    }
}

const GUIObject& ScriptPopupDialog::AreaAt(int position) const
{
    return *duel_.ZoneWindows().InPlayAreas()[duel_.Seats().SeatAt(position)];
}

void ScriptPopupDialog::Show(const PopupContent& content)
{
    content_ = content;
    picture_ = PictureOrNull(content.Picture);
    mode_ = content.Mode.value_or(mode_ & ~Asks);
    if (!content.Mode && picture_ && picture_->Height + text_above_picture > AreaAt(0).Height)
        mode_ |= PictureBeside;

    SetShown(*OKButton, content.HasOkay);
    for (size_t answer = 0; answer < AnswerButtons.size(); ++answer)
        SetShown(*AnswerButtons[answer], answer < content.Answers.size());
    home_x_ = X;
    home_y_ = Y;
    Enable();
    LayoutChildren();
}

void ScriptPopupDialog::Hide()
{
    RedrawRegion();
    Disable();
}

bool ScriptPopupDialog::HandleMessage(const GUIMessage& message)
{
    const int answer = message.Code - MessageAnswer;
    if (message.Code == MessageOkay)
        script_.OkayPressed();
    else if (answer >= 0 && answer < std::ssize(content_.Answers))
        script_.AnswerPressed(answer);
    else
        return GUIFramedWindow::HandleMessage(message);
    return true;
}

// Layout

void ScriptPopupDialog::LayoutChildren()
{
    if (Flags & FlagDisabled)
        return;
    RedrawRegion();

    // A question's picture gets a column of its own, when the rest has been laid out.
    const int column = picture_ && !content_.Answers.empty() ? picture_->Width + margin : 0;
    const int widest = std::max(duel_.Width - column, 1), highest = std::max(duel_.Height, 1);
    TakeFirstSize();
    Width = std::min(Width, widest);
    Height = std::min(Height, highest);
    while (!FitText()) {
        const int wider = std::min(int(Width * 1.03), widest);
        const int higher = std::min(int(Height * 1.02), highest);
        if (wider == Width && higher == Height)
            break;
        Width = wider;
        Height = higher;
    }
    Width = std::min(Width + column, duel_.Width);
    OKButton->X = Width - 4 - OKButton->Width - LeftBorder;
    OKButton->Y = Height - 2 - OKButton->Height - BottomBorder;

    if (X == home_x_ && Y == home_y_)
        GoToPlace();
    else
        ClampToBorders();
    GUIFramedWindow::LayoutChildren();
    RedrawRegion();
}

void ScriptPopupDialog::TakeFirstSize()
{
    if (InMode(Asks)) {
        Width = question_width;
        Height = std::max(question_height, picture_ ? picture_->Height + 32 : 0);
        return;
    }
    Width = plain_width;
    Height = plain_height;
    if (!picture_)
        return;
    Width = std::max(plain_width, int(picture_->Width * 1.1));
    Height = picture_->Height + TopBorder + BottomBorder;
    if (!content_.Text.empty())
        InMode(PictureBeside) ? Width += text_beside_picture : Height += text_above_picture;
    if (content_.HasOkay)
        Height += OKButton->Height + margin;
}

// Places all as well as this size allows.
bool ScriptPopupDialog::FitText()
{
    const int left = LeftBorder + margin;
    int right = Width - RightBorder - margin, bottom = Height - BottomBorder;
    if (picture_ && InMode(PictureBeside))
        right -= picture_->Width;
    if (InMode(Asks))
        bottom = int(bottom * 0.35);
    else if (picture_ && !InMode(PictureBeside))
        bottom -= picture_->Height + 4;
    if (content_.HasOkay)
        bottom -= OKButton->Height;

    const int room = bottom - TopBorder;
    text_.Wrapped = AttemptToFitStringToBox(
        content_.Text, std::span(StatusRenderingFonts).first(2), std::max(right - left, 1), room);
    text_.X = left;
    text_.Y = TopBorder + std::max((room - text_.Wrapped.Height) / 2, 0);
    const bool answers_fit = FitAnswers(bottom + answers_gap, right);
    return answers_fit && (content_.Text.empty() || text_.Wrapped.Height < room);
}

// Each answer tries three ever higher boxes beside its button.
bool ScriptPopupDialog::FitAnswers(int top, int right)
{
    const std::span<Font2* const> font = std::span(StatusRenderingFonts).subspan(1, 1);
    const int half_line = font[0]->LineHeight / 2, count = int(content_.Answers.size());
    const auto box_height = [&](int more) { return half_line * (2 + more) + 6 * more; };
    constexpr int most = 2;

    bool all_fit = true;
    answers_.clear();
    for (int at = 0; at < count; ++at) {
        GUIButton& button = *AnswerButtons[at];
        button.X = answers_x;
        button.Y = top + at * ((Height - BottomBorder - top) / count) - button.Height / 2;
        const int x = LeftBorder + margin + button.Width + 6;
        const FittedText answer =
            AttemptToFitStringToBox(content_.Answers[at], font, std::max(right - x, 1), 0);
        int more = 0;
        while (more < most && answer.Height >= box_height(more))
            ++more;
        all_fit &= answer.Height < box_height(more);
        const int y = button.Y - half_line * more + (box_height(more) - answer.Height) / 2 + 4;
        answers_.push_back({answer, x, y});
    }
    return all_fit;
}

void ScriptPopupDialog::GoToPlace()
{
    const GUIObject& own = AreaAt(0);
    const auto centred_in = [this](const GUIObject& area) {
        return area.Y + std::max((area.Height - Height) / 2, 0);
    };
    if (!InMode(AtTheRight) || !content_.Answers.empty()) {
        X = (duel_.Width - Width) / 2;
        Y = (duel_.Height - Height) / 2;
    } else {
        X = own.X + own.Width - Width;
        Y = InMode(InOpponentsHalf) && duel_.Seats().NSeats == 2
                ? centred_in(AreaAt(1))
                : std::min(InMode(Asks) ? own.Y : centred_in(own), own.Y + own.Height - Height);
    }
    ClampToBorders();
    home_x_ = X;
    home_y_ = Y;
}

// Drawing

void ScriptPopupDialog::Draw(int x, int y)
{
    GUIFramedWindow::Draw(x, y);
    x += X;
    y += Y;
    const int bottom = content_.HasOkay ? OKButton->Y : Height - BottomBorder;
    const NarrowClip inside(
        x + LeftBorder, y + TopBorder, x + Width - RightBorder - 1, y + bottom - 1);
    if (inside.IsEmpty())
        return;
    if (picture_)
        DrawPicture(x, y);
    const auto print = [&](const PlacedText& text) {
        text.Wrapped.Font->PrintF(x + text.X, y + text.Y, "@W@Z%s", text.Wrapped.Text);
    };
    print(text_);
    std::ranges::for_each(answers_, print);
}

void ScriptPopupDialog::DrawPicture(int x, int y) const
{
    const int spare_width = Width - picture_->Width, spare_height = Height - picture_->Height;
    const int okay = content_.HasOkay ? OKButton->Height + 4 : 0;
    int left = spare_width / 2, top = spare_height - BottomBorder - okay;
    if (InMode(Asks)) {
        left = spare_width - 4 - RightBorder;
        top = spare_height / 2;
    } else if (InMode(PictureBeside)) {
        left = spare_width - margin - RightBorder;
        top = (spare_height - okay) / 2;
    }
    CurGfxDevice->CopyTMap(x + left, y + std::max(top, picture_top), picture_);
}
