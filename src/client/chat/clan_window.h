#pragma once

#include "base/bytes.h"
#include "gui/framed_window.h"

class GUIUnFramedChatBox;
struct ListedUser;
struct UserListRecord;

// The player's clan: its chat and its members. The window is MainWindow->ClanInfo from the clan's
// first user list until the player is dropped or signs out. Main thread only.
class ClanInfoWindow : public GUIFramedWindow {
public:
    explicit ClanInfoWindow(uint32_t clan_id);

    GUIUnFramedChatBox* const Chat; // its channel's id is the clan's

    bool IsCaptain() const; // the player
    bool AlreadyInClan(uint32_t user_id) const;

    // One of the user menu's four entries for clans. All but an invitation ask first.
    void DoClanAction(int code, const ListedUser& user);

    void LayoutChildren() override;

protected:
    ~ClanInfoWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
};

// The first list makes the window, on the task bar. It comes up when the number of members changes.
void ShowClanMembers(uint32_t clan_id, const UserListRecord& list);

// Set by an invitation: the next list brings the window up, also the first.
extern bool MaximizeClanWin;

void HandleClanInvitation(ByteView packet);
void AnswerClanInvitation(const GUIMessage& answer);
void HandleDroppedFromClan(ByteView packet);
