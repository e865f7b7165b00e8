#pragma once

#include "client/chat/buddies.h"
#include "gui/framed_window.h"

class ColumnarTextBox;
class GUIButton;
class TextLine;

// The table of the player's buddies. The list itself lives on the login server, which sends all of
// it. The window is OuterMainWindow->BuddyList from the first list on, and waits on the task bar;
// without buddies it is hidden. Main thread only.
class BuddyListWindow : public GUIFramedWindow {
public:
    BuddyListWindow(int x, int y, int w, int h);

    // The order, the selection and the view stay.
    void UpdateBuddyList(const std::vector<Buddy>& buddies);
    void RemoveBuddy(uint32_t user_id);
    bool IsABuddy(uint32_t user_id) const;

    // Asks for the list every five minutes, unless it is on the task bar.
    void RefreshWhenDue();

    void UnMinimize() override; // and asks for the list
    void LayoutChildren() override;

protected:
    ~BuddyListWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    // A line has the id in Data, the status word in Data2, the privilege word in Data4 and the bare
    // name in OwnedBlock.
    ColumnarTextBox* const table_;
    GUIButton* const help_;
    uint32_t last_request_ = 0; // in ticks
};

bool IsABuddy(uint32_t user_id); // false before the first list

void RequestBuddies();
void HandleBuddyList(ByteView packet);
void RefreshBuddiesWhenDue(); // for the main loop
