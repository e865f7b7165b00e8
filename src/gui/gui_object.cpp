#include "gui/gui_object.h"

#include "gui/redraw.h"

#include <algorithm>

std::vector<GUIObject*> GUIObjList;
GUIRef<GUIObject> MouseOwner, KeyOwner, Modal, LastMouseWindow;

bool Send(GUIObject* to, const GUIMessage& message)
{
    return to && !to->IsDestroyed() && to->HandleMessage(message);
}

GUIWalk EachTopLevelObject()
{
    return GUIWalk(GUIObjList, nullptr);
}

void LayOutScreen()
{
    if (!GUIObjList.empty())
        GUIObjList[0]->LayoutChildren();
    Need_Redraw = true;
}

void KillAllGUIObjects()
{
    const KeepDestroyed keep;
    for (GUIObject* object : EachTopLevelObject())
        Destroy(object);
}

std::shared_ptr<void> GUIObject::Life() const
{
    if (!life_ && !IsDestroyed())
        life_ = std::make_shared<char>();
    return life_;
}

void GUIObject::AddChild(GUIObject* child)
{
    child->Parent = this;
    children_.push_back(child);
}

void GUIObject::AddChildToHead(GUIObject* child)
{
    child->Parent = this;
    children_.insert(children_.begin(), child);
}

void GUIObject::DeleteFromParentsChildren()
{
    std::erase(Parent ? Parent->children_ : GUIObjList, this);
}

GUIWalk GUIObject::EachChild() const
{
    return GUIWalk(children_, this);
}

GUIWalk GUIObject::EachChildFromBack() const
{
    return {{children_.rbegin(), children_.rend()}, this};
}

void GUIObject::BringToFront()
{
    // The modal object stays in front of whatever else comes there.
    for (GUIObject* object : {this, Modal.Get()}) {
        if (!object || !object->Parent || object->Flags & FlagNeverToFront)
            return;
        std::vector<GUIObject*>& siblings = object->Parent->children_;
        const auto place = std::ranges::find(siblings, object);
        std::rotate(siblings.begin(), place, place + (place != siblings.end()));
    }
}

bool GUIObject::IsIn(const GUIObject* window) const
{
    const GUIObject* object = this;
    while (object && object != window)
        object = object->Parent;
    return object != nullptr;
}

bool GUIObject::IsHidden() const
{
    for (const GUIObject* object = this; object; object = object->Parent)
        if (object->Flags & FlagDisabled)
            return true;
    return false;
}

Area GUIObject::Inside() const
{
    return {
        LeftBorder, TopBorder, Width - LeftBorder - RightBorder, Height - TopBorder - BottomBorder};
}

void GUIObject::PlaceAt(const Area& bounds)
{
    X = bounds.X;
    Y = bounds.Y;
    Width = bounds.Width;
    Height = bounds.Height;
}

int GUIObject::AbsoluteX() const
{
    int x = X + (Flags & FlagFixed && Parent ? Parent->ScrollX : 0);
    for (const GUIObject* ancestor = Parent; ancestor; ancestor = ancestor->Parent)
        x += ancestor->X - ancestor->ScrollX;
    return x;
}

int GUIObject::AbsoluteY() const
{
    int y = Y + (Flags & FlagFixed && Parent ? Parent->ScrollY : 0);
    for (const GUIObject* ancestor = Parent; ancestor; ancestor = ancestor->Parent)
        y += ancestor->Y - ancestor->ScrollY;
    return y;
}

void GUIObject::ClampToBorders()
{
    // One too large for its parent keeps its right or lower edge inside.
    const int old_x = X, old_y = Y;
    X = std::max(X, Parent->LeftBorder);
    X = std::min(X, Parent->Width - Parent->RightBorder - Width);
    Y = std::max(Y, Parent->TopBorder);
    Y = std::min(Y, Parent->Height - Parent->BottomBorder - Height);
    if (X != old_x || Y != old_y)
        RedrawRegion();
}

void GUIObject::ResizeToFitOurChildren()
{
    for (const GUIObject* child : children_) {
        if (child->Flags & FlagNotFitted)
            continue;
        const int dx = std::max(LeftBorder - child->X, 0), dy = std::max(TopBorder - child->Y, 0);
        Width += dx;
        Height += dy;
        MoveChildrenRelative(dx, dy);
    }
    for (const GUIObject* child : children_) {
        if (child->Flags & FlagNotFitted)
            continue;
        Width = std::max(Width, child->X + child->Width + child->ShadowDepth + RightBorder);
        Height = std::max(Height, child->Y + child->Height + child->ShadowDepth + BottomBorder);
    }
    if (Parent)
        ClampToBorders();
    RedrawRegion();
}

void GUIObject::MoveChildrenRelative(int dx, int dy)
{
    if (dx == 0 && dy == 0)
        return;
    for (GUIObject* child : children_) {
        child->RedrawRegion();
        child->X += dx;
        child->Y += dy;
        child->RedrawRegion();
    }
}

void GUIObject::LayoutChildren()
{
    if (StateFlags & StateBeingDestroyed)
        return;
    Flags &= ~FlagLayoutPending;
    for (GUIObject* child : EachChild()) {
        if (child->Flags & FlagDisabled) {
            child->Flags |= FlagLayoutPending;
            continue;
        }
        child->ComeIntoSight();
        child->LayoutChildren();
    }
}

bool GUIObject::HitTest(int x, int y) const
{
    return !(Flags & FlagDisabled) && x >= X && y >= Y && x < X + Width && y < Y + Height;
}

void GUIObject::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    for (GUIObject* child : EachChild()) {
        if (child->HitTest(x, y)) {
            child->DoButtonEvent(type, x - child->X, y - child->Y, modifiers);
            return;
        }
    }
}

void GUIObject::LetGo(int x, int y)
{
    DoButtonEvent(ButtonEventType::LeftRelease, x, y, 0);
}

bool GUIObject::HandleKey(unsigned key, unsigned modifiers)
{
    for (GUIObject* child : EachChild())
        if (!(child->Flags & FlagDisabled) && child->HandleKey(key, modifiers))
            return true;
    return false;
}

int GUIObject::GetMouseCursor(int x, int y)
{
    if (Flags & FlagDisabled)
        return 0;
    x -= X;
    y -= Y;
    for (GUIObject* child : children_)
        if (const int cursor = child->GetMouseCursor(x, y))
            return cursor;
    return x >= 0 && x < Width && y >= 0 && y < Height ? CursorType(x, y) : 0;
}

void GUIObject::HandleTimerTick()
{
    if (Flags & FlagDisabled)
        return;
    for (GUIObject* child : EachChild())
        child->HandleTimerTick();
}

void GUIObject::Animate()
{
    for (GUIObject* child : EachChild())
        if (!(child->Flags & FlagDisabled))
            child->Animate();
}

bool GUIObject::HelpHitTest(int x, int y) const
{
    const bool takes_part =
        Flags & FlagHelpWhenDisabled || !(Flags & (FlagDisabled | FlagMouseTransparent));
    return takes_part && x >= X && y >= Y && x < X + Width && y < Y + Height;
}

float GUIObject::GetScrollYSpeed() const
{
    return float(std::max(1, Height / 20));
}

float GUIObject::GetScrollXSpeed() const
{
    return float(std::max(1, Width / 20));
}

void GUIObject::EndUpdate()
{
    if (--update_depth_ == 0)
        FinishUpdate();
}
