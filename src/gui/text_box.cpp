#include "gui/text_box.h"

#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/default_textures.h"
#include "gui/painting.h"
#include "gui/scroll_bar.h"
#include "gui/text_wrapping.h"
#include "gui/toolkit_messages.h"

#include <strings.h>

#include <algorithm>

// The lines of a text box, and what of them is seen.

int SimpleTextListSort(const TextLine& a, const TextLine& b)
{
    const auto WithoutCode = [](const TextLine& line) {
        return line.Text.c_str() + (line.Text.starts_with('@') && line.Text.size() > 1 ? 2 : 0);
    };
    return strcasecmp(WithoutCode(a), WithoutCode(b));
}

GUITextBox::GUITextBox(int x, int y, int w, int h, const Colour& fill)
    : GUIObject(x, y, w, h), FillColour(fill)
{
    Flags = FlagDisplayOnly;
}

void GUITextBox::Leaving()
{
    for (TextLine* line : lines_)
        Destroy(line);
    GUIObject::Leaving();
}

TextLine* GUITextBox::AddLineAtBottom(std::string_view text, intptr_t data)
{
    FollowAgain();
    TextLine* const line = InsertText(int(lines_.size()), text, data);
    if (follow_updates_ && !IsUpdating())
        FinishUpdate();
    return line;
}

TextLine* GUITextBox::AddLineAfterHighlightedLine(std::string_view text)
{
    const auto selected = std::find_if(
        lines_.rbegin(), lines_.rend(), [](const TextLine* line) { return line->Selected; });
    const auto place = selected == lines_.rend() ? lines_.end() : selected.base();
    TextLine* const line = InsertText(int(place - lines_.begin()), text, -1);
    FinishUpdate();
    return line;
}

TextLine* GUITextBox::InsertText(int at, std::string_view text, intptr_t data)
{
    auto* const first = new TextLine(text, data);
    const std::vector<TextLine*> added = Wrap(first);
    for (const TextLine* line : added)
        widest_ = std::max(widest_, LineWidth(*line));
    if (at <= top_ && !lines_.empty())
        top_ += int(added.size()); // what is seen stays
    lines_.insert(lines_.begin() + at, added.begin(), added.end());
    return first;
}

void GUITextBox::DeleteLine(TextLine* line)
{
    if (!line)
        return;
    const auto [first, end] = WholeText(line);
    for (int i = first; i < end; ++i)
        Destroy(lines_[i]);
    lines_.erase(lines_.begin() + first, lines_.begin() + end);
    if (first < top_)
        top_ = std::max(first, top_ - (end - first)); // what is seen stays
    AnchorLine = CurrentLine = nullptr;
    FinishUpdate();
}

void GUITextBox::ClearText()
{
    for (TextLine* line : std::exchange(lines_, {}))
        Destroy(line);
    top_ = 0;
    RecalcHorizontalElements();
    if (MouseOwner == this)
        MouseOwner = nullptr;
    RedrawRegion();
}

void GUITextBox::Sort()
{
    std::vector<TextLine*> lines = lines_;
    std::ranges::stable_sort(
        lines, [&](const TextLine* a, const TextLine* b) { return CompareFunc(*a, *b) < 0; });
    Reorder(std::move(lines));
}

void GUITextBox::Reorder(std::vector<TextLine*> lines)
{
    lines_ = std::move(lines);
    ScrollToTop();
}

TextLine* GUITextBox::FindLineByUserData(intptr_t data) const
{
    const auto line = std::ranges::find(lines_, data, &TextLine::Data);
    return line == lines_.end() ? nullptr : *line;
}

int GUITextBox::IndexOf(const TextLine* line) const
{
    return int(std::ranges::find(lines_, line) - lines_.begin());
}

// The lines that show the same text as this one.
GUITextBox::Range GUITextBox::WholeText(const TextLine* line) const
{
    Range text = {IndexOf(line), 0};
    text.End = text.First + 1;
    while (text.First > 0 && lines_[text.First]->Continuation)
        --text.First;
    while (text.End < int(lines_.size()) && lines_[text.End]->Continuation)
        ++text.End;
    return text;
}

// Spreads the text of a line over as many lines as it needs: this one and new ones.
std::vector<TextLine*> GUITextBox::Wrap(TextLine* first) const
{
    std::vector<TextLine*> lines = {first};
    if (!WordWrap)
        return lines;
    std::string text = std::exchange(first->TextBeforeWrap, {});
    if (text.empty())
        text = first->Text;
    std::vector<WrappedLine> pieces =
        WrapText(text, TextFont(), Width - DefaultDnArrowTexture->Width - 2 * TextMargin);
    first->Text = std::move(pieces[0].Text);
    if (pieces.size() > 1)
        first->TextBeforeWrap = std::move(text);
    for (size_t i = 1; i < pieces.size(); ++i) {
        auto* const line = lines.emplace_back(new TextLine(pieces[i].Text, first->Data));
        line->StartColour = pieces[i].StartColour;
        line->Continuation = true;
        line->Selected = first->Selected;
        line->Data2 = first->Data2;
        line->Data3 = first->Data3;
        line->Data4 = first->Data4;
        line->Data5 = first->Data5;
    }
    return lines;
}

void GUITextBox::WrapAnew()
{
    std::vector<TextLine*> wrapped;
    for (TextLine* line : lines_) {
        if (line->Continuation) {
            Destroy(line);
        } else {
            const std::vector<TextLine*> lines = Wrap(line);
            wrapped.insert(wrapped.end(), lines.begin(), lines.end());
        }
    }
    lines_ = std::move(wrapped);
    RecalcHorizontalElements();
}

void GUITextBox::LayoutChildren()
{
    FollowAgain();
    if (WordWrap && wrapped_width_ != Width) {
        wrapped_width_ = Width;
        WrapAnew();
        ScrollToBottom();
    }
    FinishUpdate();
    GUIObject::LayoutChildren();
}

void GUITextBox::FinishUpdate()
{
    CheckNeedScrollBars();
    RedrawRegion();
}

void GUITextBox::CheckNeedScrollBars()
{
    LeftBorder = RightBorder = TopBorder = BottomBorder = 0;
    // Each bar takes room from which the other may follow.
    for (int i = 0; i < 2; ++i) {
        if (TotalVerticalElements() > NDisplayedVerticalElements())
            RightBorder = DefaultDnArrowTexture->Width;
        if (TotalHorizontalElements() > NDisplayedHorizontalElements())
            BottomBorder = DefaultLeftArrowTexture->Height;
    }
    SetTop(top_);
    const int last = std::max(0, TotalHorizontalElements() - NDisplayedHorizontalElements());
    scrolled_ = std::clamp(scrolled_, 0, last);
    ShowBar(vertical_bar_, RightBorder > 0, true);
    ShowBar(horizontal_bar_, BottomBorder > 0, false);
}

void GUITextBox::ShowBar(GUIRef<GUIScrollBar>& bar, bool needed, bool vertical)
{
    if (!needed) {
        Destroy(bar);
        return;
    }
    const int x = vertical ? Width - RightBorder : 0, y = vertical ? 0 : Height - BottomBorder;
    const int w = vertical ? RightBorder : Width - RightBorder;
    const int h = vertical ? Height - BottomBorder : BottomBorder;
    if (!bar)
        bar = new GUIScrollBar(
            x, y, w, h, vertical ? ScrollBarType::Vertical : ScrollBarType::Horizontal, this);
    bar->PlaceAt({x, y, w, h});
    bar->LayoutChildren();
}

void GUITextBox::RecalcHorizontalElements()
{
    widest_ = 0;
    for (const TextLine* line : lines_)
        widest_ = std::max(widest_, LineWidth(*line));
}

int GUITextBox::LineWidth(const TextLine& line) const
{
    return TextFont().TextWidth(line.Text) + 2 * TextMargin;
}

int GUITextBox::LineHeightPixels() const
{
    return TextFont().LineHeight;
}

int GUITextBox::NDisplayedVerticalElements() const
{
    return std::max(0, Height - BottomBorder - TopExclusion()) / LineHeightPixels();
}

int GUITextBox::NDisplayedHorizontalElements() const
{
    return std::max(0, Width - RightBorder);
}

int GUITextBox::LastTop() const
{
    return std::max(0, TotalVerticalElements() - std::max(1, NDisplayedVerticalElements()));
}

void GUITextBox::SetTop(int line)
{
    line = std::clamp(line, 0, LastTop());
    at_bottom_ = line == LastTop();
    if (line == top_)
        return;
    top_ = line;
    if (vertical_bar_)
        vertical_bar_->RethinkSliderPosAndSize();
    RedrawRegion();
}

void GUITextBox::SetTopLine(const TextLine* line)
{
    SetTop(IndexOf(line));
}

void GUITextBox::MakeLineVisible(const TextLine* line)
{
    const int at = IndexOf(line), count = NDisplayedVerticalElements();
    if (at >= top_ && at < top_ + count)
        return;
    SetTop(at);
    // Near the end there is room above the line, where its text begins if it was wrapped.
    while (top_ < at && lines_[top_]->Continuation && at - top_ + 1 < count)
        SetTop(top_ - 1);
}

void GUITextBox::ScrollToTop()
{
    SetTop(0);
    FinishUpdate();
}

void GUITextBox::ScrollToBottom()
{
    if (!follow_updates_)
        return;
    CheckNeedScrollBars();
    SetTop(LastTop());
}

// Once the player has let go of the mouse.
void GUITextBox::FollowAgain()
{
    if (!MouseOwner)
        follow_updates_ = true;
}

bool GUITextBox::HandleMessage(const GUIMessage& message)
{
    if (Flags & FlagDisabled)
        return false;
    switch (message.Code) {
    case MessageScrollUp:
    case MessageScrollDown:
    case MessageScrollLeft:
    case MessageScrollRight:
    case MessageWindowMoved: // the slider
    case MessagePointerMovedInBox:
        follow_updates_ = false;
        return false;
    case MessageDragEnded:
        follow_updates_ = true;
        return false;
    case MessageShowFromRow: {
        const int page = follow_updates_ ? NDisplayedVerticalElements() : TotalVerticalElements();
        SetTop(std::clamp(int(message.P1), top_ - page, top_ + page));
        return true;
    }
    case MessageShowFromColumn:
        scrolled_ = int(message.P1);
        FinishUpdate();
        return true;
    case MessageLineUp:
        SetTop(top_ - 1);
        return true;
    case MessageLineDown:
        SetTop(top_ + 1);
        return true;
    default:
        return Send(Parent, message);
    }
}

void GUITextBox::Draw(int x, int y)
{
    if (Flags & FlagDisabled)
        return;
    const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
    if (const NarrowClip clip(left, top, right, bottom); !clip.IsEmpty()) {
        if (Background)
            TileTexture(Background, left, top, right, bottom);
        else if (!(Flags & FlagTransparent))
            CurGfxDevice->ClearRegion(
                FillColour.Red, FillColour.Green, FillColour.Blue, left, top, right, bottom);
        DrawContent(left, top);
    }
    GUIObject::Draw(x, y);
}

void GUITextBox::DrawContent(int x, int y)
{
    const int line_height = LineHeightPixels(), right = x + Width - 1 - RightBorder;
    const int bottom = std::min(y + Height - 1 - BottomBorder, GfxDevice::clip_maxy);
    y += TopExclusion();
    for (size_t i = top_; i < lines_.size() && y <= bottom; ++i, y += line_height) {
        if (y + line_height < GfxDevice::clip_miny)
            continue;
        const TextLine& line = *lines_[i];
        if (line.Selected && !(Flags & FlagNoHighlightBar))
            CurGfxDevice->ClearRegion(
                FillColour.Red, FillColour.Green, FillColour.Blue, x, y, right, y + line_height);
        DrawLine(line, x - scrolled_, y);
    }
}

void GUITextBox::DrawLine(const TextLine& line, int x, int y)
{
    TextFont().Print(x + TextMargin, y, std::string{'@', line.StartColour} + line.Text);
}
