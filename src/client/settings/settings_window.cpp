#include "client/settings/settings_window.h"

#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/settings/account_page.h"
#include "client/settings/blocked_users_page.h"
#include "client/settings/display_page.h"
#include "client/settings/game_play_page.h"
#include "client/settings/preference_effects.h"
#include "client/settings/privacy_page.h"
#include "client/settings/profile_page.h"
#include "client/settings/skins_page.h"
#include "client/settings/sound_page.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gui/form_layout.h"
#include "gui/tab_list.h"
#include "gui/toolkit_messages.h"
#include "preferences/picture_choice.h"
#include "preferences/preferences.h"
#include "preferences/skins.h"
#include "session/login_session.h"

#include <algorithm>

namespace {

constexpr int width = 580, height = 480;
constexpr int tabs_top = 3, pages_top = 28; // below the title bar
constexpr int hidden_tabs_gap = 7;

// A new window stands where one of this size would be in the middle.
constexpr int centred_size = 400;

// A saved skin whose preview is gone needs the page, too: there it can be taken off.
bool NeedsSkinsPage(const std::vector<std::string>& previews)
{
    const std::string& skin = GlobalPrefs.SkinName;
    const bool is_missing =
        !skin.empty() && FindPicture(previews, PreviewOfSkin(skin)) == previews.size();
    return previews.size() > 1 || is_missing;
}

} // namespace

void OpenSettings(SettingsPage page)
{
    ValdrinMainWindow& main = *MainWindow;
    if (!main.PrefsWindow) {
        const int x = (main.Width - main.LeftBorder - main.RightBorder - centred_size) / 2;
        const int y = (main.Height - main.TopBorder - main.BottomBorder - centred_size) / 2;
        main.PrefsWindow = new GlobalPreferencesWindow(x, y);
        main.AddChild(main.PrefsWindow);
    }
    if (main.PrefsWindow->Flags & FlagDisabled)
        main.PrefsWindow->SaveAndOpenPreferences(page);
}

GlobalPreferencesWindow::GlobalPreferencesWindow(int x, int y)
    : GUIFramedWindow(x, y, width, height, "Settings", TitleBar::Close),
      Tabs(new TabList(
          LeftBorder, TopBorder + tabs_top, width - LeftBorder - RightBorder, hidden_tabs_gap,
          CurGfxDevice->LoadTexture("backgrnd/tab01.png")))
{
    Flags |= FlagDisabled;
    ResizableEdges = 0;
    Background = CurGfxDevice->LoadTexture("backgrnd/menupink.tga");
    AddChild(Tabs);

    auto* const ledge = new GUIBackdropWindow(CurGfxDevice->LoadTexture("icons/brwnb.tga"), 0, 0);
    ledge->X = Tabs->X;
    ledge->Y = Tabs->Y + Tabs->Height - hidden_tabs_gap - 1;
    ledge->Width = Tabs->Width;
    AddChild(ledge);

    CreateRealPrefsIfAppropriate();
    AddPage(SettingsPage::Sound, new SoundPreferencesWindow);
    AddPage(SettingsPage::Display, new PreferencesWindow);
    if (auto previews = ListPictures(SkinPreviewFolder); NeedsSkinsPage(previews))
        AddPage(SettingsPage::Skins, new SkinsPreferencesWindow(std::move(previews)));
    AddPage(SettingsPage::GamePlay, new GamePlayPreferencesWindow);
    AddPage(SettingsPage::BlockedUsers, new IgnoreUsersWindow);
}

void GlobalPreferencesWindow::AddPage(SettingsPage page, SettingsPageWindow* window)
{
    pages_[size_t(page)] = window;
    window->Disable();
    AddChild(window);
    if (page == SettingsPage::Account)
        Tabs->AddSubWindowToHead(window);
    else
        Tabs->AddSubWindow(window);
}

void GlobalPreferencesWindow::CreateRealPrefsIfAppropriate()
{
    if (!Session.IsLoggedIn || Page(SettingsPage::Account))
        return;
    AddPage(SettingsPage::Account, new UserPreferencesWindow);
    AddPage(SettingsPage::Privacy, new PrivacyPrefsWindow);
    AddPage(SettingsPage::Profile, new ProfilePrefsWindow);
}

void GlobalPreferencesWindow::DisableAllWindows()
{
    for (GUIObject* page : Tabs->SubWindows())
        page->Disable();
}

void GlobalPreferencesWindow::ShowStored(SettingsPage page)
{
    CreateRealPrefsIfAppropriate();
    for (SettingsPageWindow* window : pages_)
        if (window)
            window->RestoreSettings();
    DisableAllWindows();
    Tabs->SelectItem(Page(Page(page) ? page : SettingsPage::Display));
}

void GlobalPreferencesWindow::SaveAndOpenPreferences(SettingsPage page)
{
    GlobalPrefs.SaveSettings();
    Enable();
    BringToFront();
    ShowStored(page);
}

void GlobalPreferencesWindow::ShowAccount()
{
    ShowStored(SettingsPage::Account);
}

void GlobalPreferencesWindow::LayoutChildren()
{
    const int top = TopBorder + pages_top;
    for (GUIObject* page : Tabs->SubWindows())
        page->PlaceAt({LeftBorder, top, Inside().Width, Height - top - LeftBorder});
    GUIFramedWindow::LayoutChildren();
}

bool GlobalPreferencesWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code == SettingsPageWindow::MessageOkay)
        Keep();
    else if (message.Code == MessageCloseWindow)
        Cancel();
    return GUIFramedWindow::HandleMessage(message);
}

void GlobalPreferencesWindow::Keep()
{
    for (SettingsPageWindow* page : pages_)
        if (page)
            page->Apply();
    Close();
}

// The pages show what is stored again when the window opens next.
void GlobalPreferencesWindow::Cancel()
{
    const RestorablePrefs cancelled = GlobalPrefs;
    GlobalPrefs.RestoreSettings();
    UseInterfaceSoundPreference();
    if (cancelled.SmallSpreadsheetFont != GlobalPrefs.SmallSpreadsheetFont)
        Send(MainWindow, {.Code = MessageSpreadsheetFontChanged});
    if (cancelled.DeckEditorCardSize != GlobalPrefs.DeckEditorCardSize)
        Send(MainWindow, {.Code = MessageDeckEditorCardSizeChanged});
    for (const int change :
         {MessageDisplayPreferencesChanged, MessageCardTextsChanged, MessageCardFontChanged})
        Send(MainWindow, {.Code = change});

    // These two tabs go to the end of the row.
    DisableAllWindows();
    for (const SettingsPage page : {SettingsPage::Display, SettingsPage::GamePlay}) {
        Tabs->RemoveSubWindow(Page(page));
        Tabs->AddSubWindow(Page(page));
    }
    Close();
}

void GlobalPreferencesWindow::Close()
{
    HideWindow(this);
    if (!GlobalPrefs.WritePrefsToDisk(PreferencesFile))
        ShowWarningBox("Your settings could not be saved.");
    Send(MainWindow, {.Code = MessageGamePreferencesChanged});
}
