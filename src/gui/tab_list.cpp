#include "gui/tab_list.h"

#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_textures.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/painting.h"
#include "gui/redraw.h"
#include "gui/toolkit_messages.h"
#include "gui/toolkit_sounds.h"

#include <algorithm>

namespace {

std::vector<TabList*> tab_lists;

bool IsGoing(const GUIObject* object)
{
    while (object && !object->IsDestroyed())
        object = object->Parent;
    return object != nullptr;
}

} // namespace

void RemoveFromTabLists(GUIObject* window)
{
    for (TabList* list : std::vector(tab_lists))
        list->RemoveSubWindow(window);
}

TabList::TabList(int x, int y, int w, int bottom_gap, TextureMap* tab)
    : GUIObject(x, y, w, tab->Height), tab_(tab), bottom_gap_(bottom_gap)
{
    Flags = FlagTransparent;
    tab_lists.push_back(this);
}

void TabList::Leaving()
{
    std::erase(tab_lists, this);
    for (GUIObject* window : std::vector(sub_windows_))
        Destroy(window);
    GUIObject::Leaving();
}

void TabList::AddSubWindow(GUIObject* window)
{
    sub_windows_.push_back(window);
    LayoutChildren();
    Need_Redraw = true;
}

void TabList::AddSubWindowToHead(GUIObject* window)
{
    sub_windows_.insert(sub_windows_.begin(), window);
    LayoutChildren();
    Need_Redraw = true;
}

void TabList::RemoveSubWindow(GUIObject* window)
{
    if (!std::erase(sub_windows_, window) || IsGoing(this))
        return;
    LayoutChildren();
    Need_Redraw = true;
    if (IsEnabled(window) && !sub_windows_.empty())
        SelectItem(sub_windows_.front());
}

GUIObject* TabList::ShownWindow() const
{
    const auto shown = std::find_if(sub_windows_.rbegin(), sub_windows_.rend(), IsEnabled);
    return shown == sub_windows_.rend() ? nullptr : *shown;
}

void TabList::SelectItem(GUIObject* window)
{
    GUIObject* const old = ShownWindow();
    if (window == old || std::ranges::find(sub_windows_, window) == sub_windows_.end())
        return;
    window->Enable();
    if (old)
        old->Disable();
    TakeKeyboardFromHidden();
    LayOutScreen();
}

void TabList::LayoutChildren()
{
    const bool overflows = int(sub_windows_.size()) * tab_->Width > Width;
    if (overflows && !left_arrow_) {
        left_arrow_ = NewArrowButton(TabListLeftArrowTexture, MessageScrollLeft);
        right_arrow_ = NewArrowButton(TabListRightArrowTexture, MessageScrollRight);
        AddChild(left_arrow_);
        AddChild(right_arrow_);
    } else if (!overflows && left_arrow_) {
        Destroy(std::exchange(left_arrow_, nullptr));
        Destroy(std::exchange(right_arrow_, nullptr));
    }
    RightBorder = 0;
    for (GUIButton* arrow : {right_arrow_, left_arrow_}) {
        if (!arrow)
            continue;
        // As high as a hidden tab, and as many times wider as that is higher than the picture.
        const TextureMap& picture = *TabListLeftArrowTexture;
        arrow->Height = Height - 2 - bottom_gap_;
        arrow->Width = picture.Width * std::max(arrow->Height / picture.Height, 1);
        RightBorder += arrow->Width;
        arrow->X = Width - RightBorder;
        arrow->Y = 2;
    }
    scroll_ = std::clamp(scroll_, 0, MostScroll());
    GUIObject::LayoutChildren();
}

int TabList::MostScroll() const
{
    return std::max(int(sub_windows_.size()) * tab_->Width - (Width - RightBorder), 0);
}

void TabList::ScrollBy(int steps)
{
    scroll_ = std::clamp(scroll_ + steps * std::max(MostScroll() / 10, 1), 0, MostScroll());
    RedrawRegion();
}

bool TabList::HandleMessage(const GUIMessage& message)
{
    if (message.Code == MessageScrollLeft)
        ScrollBy(-1);
    else if (message.Code == MessageScrollRight)
        ScrollBy(1);
    return false;
}

void TabList::HandleTimerTick()
{
    if (left_arrow_ && left_arrow_->Flags & FlagPressed)
        ScrollBy(-1);
    if (right_arrow_ && right_arrow_->Flags & FlagPressed)
        ScrollBy(1);
}

void TabList::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    const size_t tab = size_t(x + scroll_) / tab_->Width;
    if (type != ButtonEventType::LeftPress || x >= Width - RightBorder ||
        tab >= sub_windows_.size()) {
        GUIObject::DoButtonEvent(type, x, y, modifiers);
        return;
    }
    if (!IsEnabled(sub_windows_[tab]))
        GUIPlaySound("sounds/click.wav");
    SelectItem(sub_windows_[tab]);
}

void TabList::Draw(int x, int y)
{
    x += X;
    y += Y;
    {
        // The shown tab lies over its neighbours.
        const NarrowClip row(x, y, x + Width - 1, y + Height - 1);
        for (const bool shown : {false, true})
            for (size_t i = 0; i < sub_windows_.size(); ++i)
                if (IsEnabled(sub_windows_[i]) == shown)
                    DrawTab(*sub_windows_[i], x + int(i) * tab_->Width - scroll_, y);
    }
    if (!(Flags & FlagHideChildren))
        DrawChildren(x, y);
}

void TabList::DrawTab(const GUIObject& window, int x, int y) const
{
    // Hidden tabs stand lower and leave out the gap.
    const bool shown = IsEnabled(&window);
    const int top = shown ? y : y + 2;
    const int bottom = shown ? y + Height - 1 : y + Height - 2 - bottom_gap_;
    const NarrowClip tab(x, top, x + tab_->Width - 1, bottom);
    CurGfxDevice->CopyTMap(x, top, tab_);
    constexpr int margin = 6;
    int text_x = x + margin;
    if (window.Icon) {
        CurGfxDevice->CopyTMap(x, top, window.Icon);
        text_x = x + window.Icon->Width;
    }
    Font2& font = TextFont();
    font.PrintF(text_x, y + (Height - bottom_gap_ - font.LineHeight) / 2, "@W%s", window.Title);
    if (!shown)
        CurGfxDevice->DarkenRect25Percent(x, top, tab_->Width, bottom - top + 1);
}
