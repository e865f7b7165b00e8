#include "gui/task_bar.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/framed_window.h"
#include "gui/painting.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <utility>

int TaskBarMessageWidth = 0;

// Blinks while there is something new in its window.
class GUITaskBarButton : public GUIButton {
public:
    explicit GUITaskBarButton(GUIFramedWindow* window)
        : GUIButton(
              0, 0, -1, -1, "", ButtonDrawMode::Texture, 0,
              CurGfxDevice->LoadTexture("backgrnd/menublue.tga")),
          window_(window)
    {
        Flags |= FlagHelpAbove;
        IgnoresDoubleClicks = true;
    }

    bool IsOf(const GUIFramedWindow* window) const { return window_ == window; }

    void Draw(int x, int y) override
    {
        GUIButton::Draw(x, y);
        if (!window_)
            return;
        x += X;
        y += Y;
        const int right = x + Width - 1, bottom = y + Height - 1;
        const NarrowClip inside(x, y, right, bottom);
        CurGfxDevice->ClearRegion(50, 50, 50, x, y, x + 2, bottom);
        CurGfxDevice->ClearRegion(50, 50, 50, right - 2, y, right, bottom);

        Font2& font = TextFont();
        int text_x = x + 3;
        if (window_->Icon) {
            CurGfxDevice->CopyTMap(x + 1, y + 1, window_->Icon);
            text_x = x + 24;
        } else if (const int room = Width - 2 - font.TextWidth(window_->Title); room >= 0) {
            text_x = x + room / 2;
        }
        font.PrintF(text_x, y - 1, "%s@Z%s", lit_ ? "@G" : "@W", window_->Title);
    }

    // The title, in black where it has a colour that can't be read on a balloon.
    std::string HelpText() const override
    {
        std::string text = window_ ? window_->Title : "";
        for (size_t i = 0; i + 1 < text.size(); ++i) {
            if (text[i] != '@')
                continue;
            char& code = text[++i];
            if (std::isalpha(uint8_t(code)) && code != 'G')
                code = 'K';
        }
        return text;
    }

    void HandleTimerTick() override
    {
        if (!window_ || !window_->HasChangedWhileMinimized())
            return;
        lit_ = !lit_;
        RedrawRegion();
    }

protected:
    ~GUITaskBarButton() override = default;

    void Click() override
    {
        GUIButton::Click();
        if (window_)
            window_->UnMinimize();
    }

private:
    const GUIRef<GUIFramedWindow> window_;
    bool lit_ = false;
};

GUIIconifiedTaskbar::GUIIconifiedTaskbar(int x, int y)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menupink.tga"), x, y)
{
}

void GUIIconifiedTaskbar::LayoutChildren()
{
    std::vector<GUIFramedWindow*> windows;
    std::ranges::copy_if(
        IconifiedFramedWindowArray, std::back_inserter(windows), [](const GUIFramedWindow* window) {
            return window->Parent && !window->Parent->IsHidden();
        });

    // Buttons stay while they can, since one may be held down.
    const auto is_of = [](const GUITaskBarButton* button, const GUIFramedWindow* window) {
        return button->IsOf(window);
    };
    if (!std::ranges::equal(buttons_, windows, is_of)) {
        for (GUITaskBarButton* button : std::exchange(buttons_, {}))
            Destroy(button);
        for (GUIFramedWindow* window : windows)
            AddChild(buttons_.emplace_back(new GUITaskBarButton(window)));
    }
    if (buttons_.empty())
        return;

    // What does not fit is cut off at the left.
    constexpr int gap = 2, least_width = 12, most_width = 160;
    const int count = int(buttons_.size()), room = Width - 295 - TaskBarMessageWidth;
    const int width = std::clamp(room / count - gap, least_width, most_width);
    int x = Width - 52 - TaskBarMessageWidth - width;
    for (GUITaskBarButton* button : buttons_) {
        button->X = x;
        button->Width = width;
        button->Height = Height;
        button->Font = Font;
        x -= width + gap;
    }
}
