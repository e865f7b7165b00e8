#include "client/main_window.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/focus.h"
#include "gui/tab_list.h"
#include "gui/toolkit_sounds.h"
#include "gui/web_pages.h"
#include "session/test_player.h"

#include <algorithm>

GUIRef<ValdrinMainWindow> MainWindow;
bool (*RouteMainWindowMessage)(const GUIMessage&) = [](const GUIMessage&) { return false; };

ValdrinMainWindow::ValdrinMainWindow()
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("playarea/bigtile.tga"), 0, 0),
      Tabs(new TabList(0, 3, 1, 7, CurGfxDevice->LoadTexture("backgrnd/tab01.tga"))),
      bottom_strip_(AddStrip("playarea/bigbotm.tga", 0)),
      right_strip_(AddStrip("playarea/bigrside.tga", 0)),
      store_button_(new GUIButton(
          0, 0, -1, -1, "", ButtonDrawMode::Texture, MessageOpenStore,
          CurGfxDevice->LoadTexture("icons/mstore.tga")))
{
    LeftBorder = 7;
    TopBorder = 29;
    RightBorder = right_strip_->Width + 1;
    BottomBorder = bottom_strip_->Height;
    AddStrip("playarea/biglside.tga", 3);
    AddStrip("playarea/bigtop.tga", 3)->BringToFront();
    store_button_->HelpString = GetString("Opens the Brakken Web-site");
    AddChildToHead(store_button_);
    Tabs->X = LeftBorder;
    AddChildToHead(Tabs);
}

GUIBackdropWindow* ValdrinMainWindow::AddStrip(const char* texture, int shadow)
{
    auto* const strip = new GUIBackdropWindow(CurGfxDevice->LoadTexture(texture), 0, 0);
    strip->ShadowDepth = shadow;
    AddChild(strip);
    return strip;
}

void ValdrinMainWindow::OpenTab(GUIObject* window)
{
    Tabs->AddSubWindow(window);
    ReleaseKeyboardAfterClick();
    if (ShowTab(window))
        return;
    LayoutChildren();
    window->LayoutChildren(); // for what opens in it meanwhile
    GUIPlaySound("sounds/chirp.wav");
}

// What he types in a loose window goes on, whatever is behind it.
bool ValdrinMainWindow::ShowTab(GUIObject* window, bool leaves_him_alone)
{
    GUIObject* const shown = Tabs->ShownWindow();
    if (window == shown)
        return true;
    const bool is_typing =
        shown && !HandlesPlayersInput() && !PlayerHasFinishedTyping() && PlayerTypesIn(shown);
    if (is_typing || (leaves_him_alone && (Modal || MouseOwner))) {
        // A new tab that is also to be noticed goes on being new.
        leaves_him_alone &= waiting_tab_.Window != window || waiting_tab_.LeavesHimAlone;
        waiting_tab_ = {window, shown, leaves_him_alone};
        return false;
    }
    SelectTab(window);
    return true;
}

void ValdrinMainWindow::SelectTab(GUIObject* window)
{
    waiting_tab_ = {};
    OfferKeyboard(nullptr); // what he types now is for the new tab, unless he has put it elsewhere
    const GUIObject* const hidden = Tabs->ShownWindow();
    Tabs->SelectItem(window);
    NoteTab(window, hidden);
}

void ValdrinMainWindow::ShowWaitingTab()
{
    if (!waiting_tab_.Window)
        return;
    const GUIObject* const shown = Tabs->ShownWindow();
    const bool he_has_chosen =
        waiting_tab_.Window == shown || (waiting_tab_.Shown && waiting_tab_.Shown != shown);
    const bool is_busy = waiting_tab_.LeavesHimAlone && (Modal || MouseOwner);
    if (he_has_chosen)
        waiting_tab_ = {};
    else if (!is_busy && !(shown && PlayerTypesIn(shown)))
        SelectTab(waiting_tab_.Window);
}

void ValdrinMainWindow::LayoutChildren()
{
    store_button_->X = Width - store_button_->Width;
    Tabs->Width = Inside().Width - store_button_->Width;
    Area room = Inside();
    room.Width = std::max(room.Width, 0);
    room.Height = std::max(room.Height, 0);
    for (GUIObject* window : Tabs->SubWindows())
        window->PlaceAt(room);
    GUIBackdropWindow::LayoutChildren();
    bottom_strip_->Width = Width;
    bottom_strip_->Y = Height - bottom_strip_->Height;
    right_strip_->Height = Height;
    right_strip_->X = Width - right_strip_->Width;
}

void ValdrinMainWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    if (Autobot)
        TextFont().PrintF(
            x + X + Width / 2 - 50, y + Y + Height / 2, "AUTOBOT IS PLAYING GAME %d",
            Autobot->GameNumber);
}

bool ValdrinMainWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageOpenStore)
        return RouteMainWindowMessage(message);
    ShowURL("file:webhelp/store.htm");
    return true;
}

void ActivateWindowAndOrBeep(GUIObject* window, const std::string& sound)
{
    if (Autobot)
        return;
    if (window)
        GUIActivateWindow();
    if (window && MainWindow) {
        const auto& tabs = MainWindow->Tabs->SubWindows();
        while (window && std::ranges::find(tabs, window) == tabs.end())
            window = window->Parent;
        if (window)
            MainWindow->ShowTab(window, true);
    }
    if (!sound.empty())
        GUIPlaySound(sound);
}
