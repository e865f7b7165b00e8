#include "gallery/window_pages.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/backdrop_window.h"
#include "gui/balloon_help.h"
#include "gui/default_fonts.h"
#include "gui/event_routing.h"

namespace {

// A panel that can be taken by the mouse and typed on, and that comes to the front when pressed.
class Note : public GUIBackdropWindow {
public:
    Note(const char* texture, int x, int y, int w, int h, std::string text)
        : GUIBackdropWindow(CurGfxDevice->LoadTexture(texture), x, y), text_(std::move(text))
    {
        Width = w;
        Height = h;
        ShadowDepth = 4;
        Flags |= FlagRaisedBevel;
    }

    void Draw(int x, int y) override
    {
        GUIBackdropWindow::Draw(x, y);
        const bool typing = KeyOwner == this;
        std::string wrapped = text_ + (typing ? "@c" : "");
        DefaultGUIObjFont->TextSizeAndWrap(wrapped, Width - 20);
        DefaultGUIObjFont->Print(x + X + 10, y + Y + 8, "@Z" + wrapped);
    }

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned) override
    {
        if (type == ButtonEventType::LeftPress) {
            BringToFront();
            MouseOwner = KeyOwner = this;
            grip_x_ = x;
            grip_y_ = y;
        } else if (type == ButtonEventType::LeftRelease) {
            MouseOwner = nullptr;
        } else if (type == ButtonEventType::RightPress) {
            Destroy(this);
            return;
        }
        RedrawRegion();
    }

    void DoMouseMovement(int x, int y, unsigned) override
    {
        RedrawRegion();
        X += x - grip_x_;
        Y += y - grip_y_;
        RedrawRegion();
    }

    bool HandleKey(unsigned key, unsigned) override
    {
        if (key == '\b' && !text_.empty())
            text_.pop_back();
        else if (key >= ' ' && key < 256)
            text_ += char(key);
        RedrawRegion();
        return true;
    }

protected:
    ~Note() override = default;

private:
    std::string text_;
    int grip_x_ = 0, grip_y_ = 0;
};

} // namespace

void FillWithPanels(GUIObject& page)
{
    page.AddChild(new Note(
        "backgrnd/menublue.tga", 40, 50, 300, 180,
        "Drag these notes, type on them, and throw one away with the right button."));
    page.AddChild(new Note("backgrnd/menupink.tga", 220, 160, 300, 180, "This one lies behind."));
}

void FillWithHelp(GUIObject& page)
{
    const int right = page.Width - 60, bottom = page.Height - 40, middle = page.Width / 2 - 30;
    const struct {
        int X, Y;
        uint32_t Flags;
        const char* Help;
    } panels[] = {
        {0, 0, 0, "Below, at the left edge"},
        {right, 0, 0, "Moved in from the right edge, where there is no room for it"},
        {middle, 0, FlagHelpAbove, "Below after all"},
        {0, bottom, FlagHelpAbove, "Above"},
        {middle, bottom, 0, "Moved up from the lower edge"},
        {right, bottom, FlagHelpAbove, "In the corner, above"},
        {middle, page.Height / 2, FlagHelpCentred,
         "Over its middle. A long text makes the balloon wider, so that it does not hang down "
         "too far over what one would like to read."},
    };
    for (const auto& [x, y, flags, help] : panels) {
        auto* panel = new GUIBackdropWindow(x, y, 60, 40, 120, 90, 50);
        panel->Flags |= flags | FlagRaisedBevel;
        panel->HelpString = help;
        page.AddChild(panel);
    }
}
