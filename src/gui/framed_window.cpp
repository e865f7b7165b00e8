#include "gui/framed_window.h"

#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/default_fonts.h"
#include "gui/default_textures.h"
#include "gui/event_routing.h"
#include "gui/focus.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

std::vector<GUIFramedWindow*> IconifiedFramedWindowArray;

namespace {

GUIDragBar* MakeTitleBar(int width, TitleBar gadgets)
{
    if (gadgets == TitleBar::None)
        return nullptr;
    const int height = std::max(WindowTitleBarFont->LineHeight + 2, DefaultDragBarTexture->Height);
    return new GUIDragBar(0, 0, width, height, gadgets);
}

// Moves the left or upper end of a window, unless that would leave less than the least size.
void MoveStart(int& start, int& size, int least, int to)
{
    const int new_size = start + size - to;
    if (new_size < least)
        return;
    start = to;
    size = new_size;
}

} // namespace

GUIFramedWindow::GUIFramedWindow(
    int x, int y, int w, int h, std::string_view title, TitleBar title_bar)
    : GUIObject(x, y, w, h), DragBar(MakeTitleBar(w, title_bar))
{
    Title = title;
    ShadowDepth = 5;
    LeftBorder = DefaultLeftBorder->Width;
    RightBorder = DefaultRightBorder->Width;
    BottomBorder = DefaultBottomBorder->Height;
    TopBorder = DefaultTopBorder->Height;
    if (DragBar) {
        TopBorder = DragBar->Height;
        AddChild(DragBar);
    }
}

void GUIFramedWindow::Draw(int x, int y)
{
    if (minimized_)
        return;
    const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
    const bool framed = !(Flags & FlagNoFrame);
    if (const NarrowClip inside(left, top, right, bottom); !inside.IsEmpty()) {
        if (Background && !(Flags & FlagFollowsWindowSize))
            TileTexture(Background, left, top, right, bottom);
        GUIObject::Draw(x, y);
        if (framed)
            TileTexture(DragBar ? DefaultDragBarTexture : DefaultTopBorder, left, top, right, top);
        if (!Title.empty())
            DrawTitle(left, top);
        if (framed)
            DrawBorders(left, top);
        for (GUIObject* child : EachChildFromBack())
            if (child->Flags & FlagOverFrame && !(child->Flags & FlagDisabled))
                child->Draw(left, top);
    }
    if (ShadowDepth > 0)
        DrawShadow(left, top, Width, Height, ShadowDepth);
}

void GUIFramedWindow::DrawTitle(int x, int y) const
{
    int room = Width; // up to the first gadget, of the bar or beside its own
    for (const GUIObject* child : Children()) {
        if (child == DragBar)
            for (const GUIObject* gadget : DragBar->Children())
                room = std::min(room, gadget->X);
        else if (child->Flags & FlagOverFrame)
            room = std::min(room, child->X);
    }
    const NarrowClip clip(x, y, x + room - 1, y + Height - 1);
    const std::string text = "@W@z  " + Title;
    const int left = DefaultULCornerTexture->Width + 1;
    Font2* const font = left + MedFont->TextWidth(text) <= room ? MedFont : WindowTitleBarFont;
    font->Print(x + left, y + (DefaultDragBarTexture->Height - font->LineHeight) / 2, text);
}

void GUIFramedWindow::DrawBorders(int x, int y) const
{
    const int right = x + Width, bottom = y + Height;
    const int sides = y + (Title.empty() ? 0 : DefaultDragBarTexture->Height);
    const int bottom_border = bottom - DefaultBottomBorder->Height;
    const int right_border = right - DefaultRightBorder->Width;
    TileTexture(DefaultBottomBorder, x, bottom_border, right - 1, bottom_border);
    TileTexture(DefaultLeftBorder, x, sides, x, bottom - 1);
    TileTexture(DefaultRightBorder, right_border, sides, right_border, bottom - 1);

    CurGfxDevice->CopyTMap(x, y, DefaultULCornerTexture);
    CurGfxDevice->CopyTMap(right - DefaultURCornerTexture->Width, y, DefaultURCornerTexture);
    CurGfxDevice->CopyTMap(x, bottom - DefaultLLCornerTexture->Height, DefaultLLCornerTexture);
    CurGfxDevice->CopyTMap(
        right - DefaultLRCornerTexture->Width, bottom - DefaultLRCornerTexture->Height,
        DefaultLRCornerTexture);
}

// What the player could make smaller himself also shrinks. When there is room again, it has the
// place and the size that it had.
void GUIFramedWindow::ComeIntoSight()
{
    const Area room = Parent->Inside();
    if (Bounds() != in_sight_) { // it has been moved or resized since
        wanted_.X = X;
        wanted_.Y = Y;
    }
    if (Width != in_sight_.Width)
        wanted_.Width = Width;
    if (Height != in_sight_.Height)
        wanted_.Height = Height;
    PlaceAt(wanted_);
    if (ResizableEdges & (LeftEdge | RightEdge))
        Width = std::min(Width, std::max(room.Width, LeastWidth()));
    if (ResizableEdges & (TopEdge | BottomEdge))
        Height = std::min(Height, std::max(room.Height, LeastHeight()));
    ClampToBorders();
    in_sight_ = Bounds();
}

void GUIFramedWindow::LayoutChildren()
{
    if (DragBar)
        DragBar->Width = Width;
    GUIObject::LayoutChildren();
}

void GUIFramedWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (type == ButtonEventType::LeftPress || type == ButtonEventType::RightPress)
        TakeKeyboard();
    if (IsAnyLeftPress(type)) {
        dragged_edges_ = ResizableEdgesAt(x, y);
        if (dragged_edges_) {
            MouseOwner = this;
            press_x_ = AbsoluteX() + x;
            press_y_ = AbsoluteY() + y;
            at_press_ = Bounds();
        }
    } else if (type == ButtonEventType::LeftRelease && MouseOwner == this) {
        MouseOwner = nullptr;
    }
    GUIObject::DoButtonEvent(type, x, y, modifiers);
    if (MouseOwner != this)
        dragged_edges_ = 0; // a title bar that is pressed near the edge takes the mouse for itself
}

void GUIFramedWindow::DoMouseMovement(int x, int y, unsigned)
{
    if (MouseOwner != this || !dragged_edges_)
        return;
    const int dx = AbsoluteX() + x - press_x_, dy = AbsoluteY() + y - press_y_;
    RedrawRegion();
    if (dragged_edges_ & LeftEdge)
        MoveStart(X, Width, LeastWidth(), std::max(at_press_.X + dx, Parent->LeftBorder));
    if (dragged_edges_ & TopEdge)
        MoveStart(Y, Height, LeastHeight(), std::max(at_press_.Y + dy, Parent->TopBorder));
    if (dragged_edges_ & RightEdge) {
        const int most = Parent->Width - Parent->RightBorder - X;
        Width = std::max(std::min(at_press_.Width + dx, most), LeastWidth());
    }
    if (dragged_edges_ & BottomEdge) {
        const int most = Parent->Height - Parent->BottomBorder - Y;
        Height = std::max(std::min(at_press_.Height + dy, most), LeastHeight());
    }
    RedrawRegion();
    LayoutChildren();
}

unsigned GUIFramedWindow::ResizableEdgesAt(int x, int y) const
{
    unsigned edges = 0;
    if (x > Width - DefaultRightBorder->Width)
        edges |= RightEdge;
    else if (x < DefaultLeftBorder->Width)
        edges |= LeftEdge;
    if (y < DefaultDragBarTexture->Height)
        edges |= TopEdge;
    else if (y > Height - DefaultBottomBorder->Height)
        edges |= BottomEdge;
    return edges & ResizableEdges;
}

int GUIFramedWindow::CursorType(int x, int y)
{
    const unsigned edges = ResizableEdgesAt(x, y);
    return edges ? int(0x100 | edges) : 1;
}

bool GUIFramedWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageMinimiseWindow)
        return false;
    Minimize();
    return true;
}

void GUIFramedWindow::Minimize()
{
    if (minimized_)
        return;
    minimized_ = true;
    dragged_edges_ = 0;
    normal_ = Bounds();
    Flags |= FlagDisabled;
    HandlesPlayersInput() ? ReturnKeyboard() : TakeKeyboardFromHidden();
    IconifiedFramedWindowArray.push_back(this);
    LayOutScreen();
}

void GUIFramedWindow::UnMinimize()
{
    if (!minimized_)
        return;
    minimized_ = changed_ = false;
    std::erase(IconifiedFramedWindowArray, this);
    PlaceAt(normal_);
    Flags &= ~FlagDisabled;
    if (Flags & FlagNeverToFront) {
        DeleteFromParentsChildren();
        Parent->AddChild(this);
    } else {
        BringToFront();
    }
    ComeIntoSight();
    LayoutChildren();
    LayOutScreen();
    if (HandlesPlayersInput())
        MainField ? TakeKeyboard() : ReturnKeyboard();
}

void GUIFramedWindow::TakeKeyboard()
{
    if (!MainField)
        return;
    GUIObject* const last = LastOwnerIn(this);
    OfferKeyboard(last ? last : MainField.Get());
}

void GUIFramedWindow::ContentsChanged()
{
    changed_ = minimized_;
}

void GUIFramedWindow::Leaving()
{
    if (std::erase(IconifiedFramedWindowArray, this))
        LayOutScreen();
    GUIObject::Leaving();
}

GUIFramedWindow* WindowAround(GUIObject* object)
{
    while (object && !dynamic_cast<GUIFramedWindow*>(object))
        object = object->Parent;
    return static_cast<GUIFramedWindow*>(object);
}
