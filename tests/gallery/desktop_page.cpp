#include "gallery/desktop_page.h"

#include "base/text_format.h"
#include "gallery/panels.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/fonts.h"
#include "gui/framed_window.h"
#include "gui/number_gadget.h"
#include "gui/slide_bar.h"
#include "gui/string_gadget.h"
#include "gui/tab_list.h"
#include "gui/task_bar.h"
#include "gui/toolkit_messages.h"

#include <array>

namespace {

class Desktop : public GUIObject {
public:
    Desktop() : GUIObject(0, 0, 0, 0)
    {
        task_bar_->Font = TextBoxFont;
        AddChild(task_bar_);
    }

    void LayoutChildren() override
    {
        Width = Parent->Width;
        Height = Parent->Height;
        BottomBorder = task_bar_->Height = 13;
        task_bar_->Y = Height - task_bar_->Height;
        task_bar_->Width = Width;
        GUIObject::LayoutChildren();
    }

protected:
    ~Desktop() override = default;

private:
    GUIIconifiedTaskbar* const task_bar_ = new GUIIconifiedTaskbar(0, 0);
};

constexpr int message_okay = 1;

// Closes with its gadget or a button. Something happens in it all the time.
class Window : public GUIFramedWindow {
public:
    Window(int x, int y, int w, int h, const char* title, const char* background)
        : GUIFramedWindow(x, y, w, h, title, TitleBar::Both)
    {
        Background = CurGfxDevice->LoadTexture(background);
        MinExtraWidth = 3 * (button_width + 4) + 4;
        MinExtraHeight = 60;
        for (GUIObject* button : buttons_)
            AddChild(button);
    }

    void LayoutChildren() override
    {
        int x = Width - RightBorder - 4;
        for (GUIObject* button : buttons_) {
            x -= button_width + 4;
            button->X = x;
            button->Y = Height - BottomBorder - button->Height - 6;
        }
        GUIFramedWindow::LayoutChildren();
    }

    void HandleTimerTick() override
    {
        ContentsChanged();
        GUIFramedWindow::HandleTimerTick();
    }

protected:
    ~Window() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == MessageCloseWindow || message.Code == message_okay) {
            Destroy(this);
            return true;
        }
        return GUIFramedWindow::HandleMessage(message);
    }

private:
    static constexpr int button_width = 80;
    const std::array<GUIObject*, 3> buttons_ = {
        AddAHelpButton(0, 0, button_width, ""),
        AddAButton(0, 0, button_width, MessageCloseWindow, StandardCancel),
        AddAButton(0, 0, button_width, message_okay, StandardOkay),
    };
};

// Check boxes on pages with tabs.
class TabbedWindow : public Window {
public:
    TabbedWindow(int x, int y, int w, int h, const char* title)
        : Window(x, y, w, h, title, "backgrnd/menupop.tga")
    {
        AddChild(tabs_);
        AddChild(ledge_);
        for (const char* name :
             {"Account", "Privacy", "Sound", "Display", "Skins", "Play", "Draft"})
            AddPage(name);
        tabs_->SelectItem(tabs_->SubWindows()[0]);
    }

    void LayoutChildren() override
    {
        tabs_->X = LeftBorder;
        tabs_->Y = TopBorder + 3;
        tabs_->Width = Width - LeftBorder - RightBorder;
        ledge_->X = LeftBorder;
        ledge_->Y = tabs_->Y + tabs_->Height - ledge_->Height;
        ledge_->Width = tabs_->Width;
        for (GUIObject* page : tabs_->SubWindows()) {
            page->PlaceAt(
                {LeftBorder, tabs_->Bounds().Bottom(), tabs_->Width,
                 Height - BottomBorder - 40 - tabs_->Bounds().Bottom()});
        }
        Window::LayoutChildren();
    }

protected:
    ~TabbedWindow() override = default;

private:
    void AddPage(const char* name)
    {
        GUIObject* const page = AddPanel(*this, "backgrnd/menublue.tga", 0, 0, 1, 1);
        page->Title = name;
        page->ShadowDepth = 0;
        page->Disable();
        for (int i = 0; i < 4; ++i) {
            page->AddChild(new GUIToggleButton(16, 16 + 26 * i, 0, &chosen_[i]));
            page->AddChild(new Caption(38, 15 + 26 * i, SPrintF("%s, choice %d", name, i + 1)));
        }
        tabs_->AddSubWindow(page);
    }

    TabList* const tabs_ = new TabList(0, 0, 1, 7, CurGfxDevice->LoadTexture("backgrnd/tab01.tga"));
    GUIBackdropWindow* const ledge_ =
        new GUIBackdropWindow(CurGfxDevice->LoadTexture("icons/brwnb.tga"), 0, 0);
    std::array<int, 4> chosen_ = {1, 0, 0, 1};
};

} // namespace

void FillWithDesktop(GUIObject& page)
{
    auto* const desktop = new Desktop;
    page.AddChild(desktop);
    desktop->AddChild(new TabbedWindow(30, 30, 380, 250, "Preferences"));

    auto* const market = new Window(240, 110, 330, 220, "Market Square", "backgrnd/menublue.tga");
    desktop->AddChild(market);
    auto* const wanted = new GUIStringGadget(110, 40, 200, 22);
    wanted->Set("Town Hall Clock");
    for (GUIObject* control : std::initializer_list<GUIObject*>{
             new Caption(20, 43, "Looking for"), wanted, new Caption(20, 79, "Copies"),
             new GUINumberGadget(110, 76, 4, 60, 1), new Caption(20, 115, "At most"),
             new GUIHorizontalSlideBar(market, 110, 114, 200, 16, 0, 100, 30)})
        market->AddChild(control);
    page.LayoutChildren();
}
