#pragma once

#include "gui/backdrop_window.h"

#include <string>
#include <vector>

class AdministrationWindow;
class ClanInfoWindow;
class ClanRequestWindow;
class GlobalPreferencesWindow;
class CollectionWindow;
class ConstructedEditorWindow;
class GameEditorWindow;
class GameListWindow;
class GUIButton;
class RoomWindow;
class SignInWindow;
class TabList;

// The area above the task bar's line, with a row of tabs: at first only the sign-in window, later
// the player's other windows. What wants to be found by others stands here. Every return to the
// sign-in window makes it anew.
class ValdrinMainWindow : public GUIBackdropWindow {
public:
    ValdrinMainWindow();

    TabList* const Tabs;
    GUIRef<SignInWindow> SignIn;         // null while the player is signed in
    GUIRef<RoomWindow> Room;             // the lobby, which has a tab while he is
    GUIRef<GameListWindow> GameList;     // My Games, in the lobby
    GUIRef<ClanInfoWindow> ClanInfo;     // null for a player without a clan
    GUIRef<CollectionWindow> Collection; // the browser on the player's own cards
    GUIRef<ClanRequestWindow> ClanRequest;
    GUIRef<AdministrationWindow> AdminWindow;    // null for a player who is no administrator
    GUIRef<GlobalPreferencesWindow> PrefsWindow; // from OpenSettings on, also while it is hidden

    GUIRef<ConstructedEditorWindow> ConstructedDeckEditor;
    std::vector<GameEditorWindow*> DraftEditors; // those of games, which leave it by themselves

    // Gives a child a tab behind the others and shows it or, if ShowTab doesn't yet, plays a sound.
    void OpenTab(GUIObject* window);

    // Shows a window that has a tab. While the player is typing in the one that is shown it has to
    // wait, and then the result is false; so it does while a box is open or the mouse is held, if
    // it `leaves_him_alone`. Of several the newest is shown, unless he chooses a tab himself.
    bool ShowTab(GUIObject* window, bool leaves_him_alone = false);

    // In each pass of the main loop.
    void ShowWaitingTab();

    void Draw(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~ValdrinMainWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    GUIBackdropWindow* AddStrip(const char* texture, int shadow);

    void SelectTab(GUIObject* window);

    struct {
        GUIRef<GUIObject> Window, Shown; // what the player sees meanwhile
        bool LeavesHimAlone = false;
    } waiting_tab_;

    GUIBackdropWindow *const bottom_strip_, *const right_strip_;
    GUIButton* const store_button_;
};

extern GUIRef<ValdrinMainWindow> MainWindow;

// Brings a message that the main or the outer window got (client/window_messages.h) to its subject.
// False when none wants it. The program sets this at its start.
extern bool (*RouteMainWindowMessage)(const GUIMessage& message);

// Something has happened that the player should notice. Brings the program to the front and shows
// the tab that the window is in, when the player isn't busy with a question, the mouse or a line in
// another tab; without a window there is only the sound.
void ActivateWindowAndOrBeep(GUIObject* window, const std::string& sound);
