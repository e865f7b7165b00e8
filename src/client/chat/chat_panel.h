#pragma once

#include "base/bytes.h"
#include "client/chat/user_actions.h"
#include "client/unsent_line.h"
#include "gui/framed_window.h"

#include <span>
#include <string_view>
#include <vector>

class GUIStringGadget;
class GUITextBox;
class RealTCPConnection;
class TextLine;
struct UserListPacket;

// Chats: the panel that shows a channel, and a window for one. A panel belongs to the window that
// it stands in; packets (chat_lines.h, user_lists.h) find it by its channel. Main thread only.

// With what the channel's id is.
enum ChatChannelType : uint32_t {
    CHAT_PRIVATE = 100, // the partner's user id
    CHAT_ROOM = 101,    // the room's id
    CHAT_DRAFT = 102,   // the game's id, here and in the next three
    CHAT_DUEL = 103,
    CHAT_GAME_TABLE = 104,
    CHAT_DECK_EDITOR = 105,
    CHAT_TRADE = 106, // the partner's user id
    CHAT_CLAN = 107,  // the clan's id
    CHAT_SYSTEM = 108,
};

class GUIFramedChatBox;

// The lines of a channel, its users to the right of them, and below them a line to type in. What is
// typed goes to the server and shows when it comes back.
class GUIUnFramedChatBox : public GUIGroupWindow {
public:
    GUIUnFramedChatBox(
        int x, int y, int w, int h, ChatChannelType type, GUIFramedChatBox* frame = nullptr);

    const ChatChannelType ChannelType;
    GUIFramedChatBox* const Frame; // null in another kind of window

    // The owner sets these.
    uint32_t ChannelID = 0;
    bool ShowUserList = true, ShowInputLine = true; // from the next layout on
    std::span<const std::string_view> Macros;       // canned lines, of which the number travels
    bool KeepsLine = false; // Enter does nothing: the chat that takes its place will show the line

    // Lines go out on it, not to the login server. The owner clears it before the connection goes.
    RealTCPConnection* Connection = nullptr;

    GUITextBox* const ChatText; // a line's Data is its writer's id, or 0
    GUITextBox* const UserList; // its lines are made by AddUser
    GUIStringGadget* const InputLine;

    // A reader who has scrolled back keeps his place.
    TextLine* AddChatLine(std::string_view text, uint32_t writer_id = 0);
    bool IsScrolledToBottom() const;

    // Adds a line with the id in Data, the flags in Data2, the privilege word in Data4 and the bare
    // name in OwnedBlock (client/chat/user_lists.h).
    TextLine* AddUser(
        std::string_view text, std::string_view name, uint32_t id, uint8_t flags = 0,
        uint16_t privilege = 0);

    // These give the input line the keyboard: when the panel opens, and with a key that is meant
    // for it.
    void TakeKeyboard();
    bool TakeKey(unsigned key, unsigned modifiers);

    UnsentLine Unsent() const;
    void GoOnWith(const UnsentLine& line); // that of the chat whose place it takes

    void Draw(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~GUIUnFramedChatBox() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    // user_lists.cpp
    friend void HandleUserList(ByteView packet);
    bool DiffNewState(const UserListPacket& packet); // false when last_list_ stays

    void SendLine();
    void OpenMacroMenu(int x, int y);
    void SendMacro(uint32_t index);
    void SendOnChannel(const ByteWriter& packet);

    // chat_user_menu.cpp
    ListedUser UserOf(const GUITextBox& box, const TextLine& line) const;
    bool OpenUserMenu(GUITextBox* box, const TextLine& line, int x, int y);
    void DoMenuAction(int code);
    void TalkTo(const ListedUser& user, const TextLine& line);

    GUIRef<GUIObject> menu_;          // while one is open
    ListedUser menu_user_;            // whom the user menu is about
    GUITextBox* menu_list_ = nullptr; // and where he was clicked

    // A room's user list as it was last sent, to which the next differences refer.
    Bytes last_list_;
    int last_update_id_ = -1; // -1 before the first list
};

// A panel in a window of its own (chat_frame.cpp). Closing only hides the window, except for a
// system chat.
class GUIFramedChatBox : public GUIFramedWindow {
public:
    GUIFramedChatBox(
        ChatChannelType type, int x, int y, int w, int h, std::string_view title,
        TitleBar title_bar);

    GUIUnFramedChatBox* const Panel;

    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~GUIFramedChatBox() override = default;
    bool HandleMessage(const GUIMessage& message) override;
};

// All panels, in the order in which they were made.
extern std::vector<GUIUnFramedChatBox*> ChatWindowArray;

// The first panel of a channel, or null.
GUIUnFramedChatBox* FindChatPanel(uint32_t type, uint32_t id);

// The login server opens a chat of its own.
void HandleSystemChat(ByteView packet);
