#pragma once

class GUIUnFramedChatBox;
struct ListedUser;

enum class OpenedBy {
    Player,  // the window comes to the front and gets the keyboard
    Partner, // a new or closed one comes up with the bell; another stays where it is
};

// The private chat with a user, which is made if there is none. Main thread only.
GUIUnFramedChatBox& OpenPrivateChat(const ListedUser& partner, OpenedBy opener);
