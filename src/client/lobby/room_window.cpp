#include "client/lobby/room_window.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "client/chat/chat_panel.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/room_display.h"
#include "client/main_window.h"
#include "client/tournaments/game_list_window.h"
#include "client/tournaments/tournament_options.h"
#include "gfx/gfx_device.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/tab_list.h"
#include "session/login_session.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int menu_width = 92, menu_top = 9, menu_gap = 3;

constexpr struct {
    const char *Picture, *PressedPicture, *Help;
    RoomWindow::Message Message;
} menu_buttons[] = {
    {"mainmenu/prefer.tga", "mainmenu/prefer2.tga", "Settings", RoomWindow::MessageOpenSettings},
    {"mainmenu/mygame.tga", "mainmenu/mygamhl.tga", "My Games", RoomWindow::MessageMyGames},
    {"mainmenu/home.tga", "mainmenu/homehl.tga", "Home", RoomWindow::MessageHome},
    {"mainmenu/back.tga", "mainmenu/backhl.tga", "Back", RoomWindow::MessageBack},
    {"mainmenu/helpbta.tga", "mainmenu/helphbta.tga", "Help", RoomWindow::MessageLobbyHelp},
    {"mainmenu/logof.tga", "mainmenu/logofhl.tga", "Log Out", RoomWindow::MessageLogOut},
};

} // namespace

RoomWindow::RoomWindow(GUIObject* parent)
    : GUIGroupWindow(0, 0, 0, 0), Display(new RoomDisplayWindow(*this)),
      Games(std::make_unique<LobbyGames>(*this))
{
    Flags |= FlagDisabled;
    Icon = CurGfxDevice->LoadTexture("icons/ionlin.tga");
    parent->AddChild(this);
    AddChild(Display);
    MainWindow->GameList = new GameListWindow;
    AddChild(MainWindow->GameList);
    chat_ = AddRoomChat();
    for (const auto& [picture, pressed, help, message] : menu_buttons) {
        auto* const button = new GUIButton(
            0, 0, -1, -1, "", ButtonDrawMode::TwoTextures, message,
            CurGfxDevice->LoadTexture(picture), CurGfxDevice->LoadTexture(pressed));
        button->HelpString = GetString(help);
        AddChildToHead(menu_.emplace_back(button));
        if (message == MessageBack)
            back_button_ = button;
    }
    back_button_->Disable();
}

RoomWindow::~RoomWindow() = default;

void RoomWindow::LoggedIn()
{
    chat_->Panel->ChannelID = Session.MyRoomID;
    MainWindow->Tabs->AddSubWindowToHead(this);
    MainWindow->Tabs->SelectItem(this);
}

void RoomWindow::Enable()
{
    GUIGroupWindow::Enable();
    LayoutChildren();
    if (intake_.StateWaits())
        ProcessRoomState(true);
}

void RoomWindow::LayoutChildren()
{
    // As the main window does for tabs, since packets may come before this is one.
    PlaceAt(Parent->Inside());
    LayOutMenu();

    Display->X = menu_width;
    Display->Width = Width - menu_width;
    Display->Height = DisplayHeight();
    for (GUIFramedChatBox* chat : chats_)
        chat->PlaceAt({Display->X, Display->Height, Display->Width, Height - Display->Height});
    // What is typed on a table goes to the chat.
    for (const RoomTableList* tables : {&Display->Tables, &Display->Canvas->Tables})
        for (RoomSpreadSheet* table : tables->All())
            table->NextTabObject = chat_->Panel->ShowInputLine ? chat_->Panel->InputLine : nullptr;
    GUIGroupWindow::LayoutChildren();
}

void RoomWindow::LayOutMenu()
{
    int y = menu_top;
    for (GUIButton* button : menu_) {
        if (button->Flags & FlagDisabled)
            continue;
        button->X = (menu_width - button->Width) / 2;
        button->Y = y;
        y += button->Height + menu_gap;
    }
    ticker_.TickerLayout(y);
}

int RoomWindow::DisplayHeight() const
{
    constexpr int small_chat = 110, small_chat_with_input_line = 125;
    if (!(room_.Flags & RoomSmallChat))
        return Height * 7 / 10;
    const bool writes = Session.AccountFlags & AccountWritesInAllRooms;
    return Height - (writes ? small_chat_with_input_line : small_chat);
}

GUIFramedChatBox* RoomWindow::AddRoomChat()
{
    auto* const chat = new GUIFramedChatBox(CHAT_ROOM, 0, 0, 0, 0, " ", TitleBar::Plain);
    chat->DragBar->Disable();
    chat->ResizableEdges = 0;
    chat->ShadowDepth = 0;
    AddChild(chats_.emplace_back(chat));
    return chat;
}

void RoomWindow::ShowRoomChat(uint32_t room)
{
    const GUIUnFramedChatBox* const found = FindChatPanel(CHAT_ROOM, room);
    GUIFramedChatBox* const chat = found && found->Frame ? found->Frame : AddRoomChat();
    if (chat != chat_)
        HideWindow(std::exchange(chat_, chat));
    chat_->Title = Display->Title;
    chat_->Enable();

    GUIUnFramedChatBox& panel = *chat_->Panel;
    const bool open = room_.Flags & RoomOpenChat;
    panel.ChannelID = room;
    panel.ShowUserList = open || !(room_.Flags & RoomSmallChat);
    panel.ShowInputLine = open || Session.AccountFlags & AccountWritesInAllRooms;
    LayoutChildren();
    TakeKeyboardFromHidden();
    if (!KeyOwner)
        OfferKeyboard(panel.InputLine);
    Redraw();
}

void RoomWindow::ChangeRoom(uint16_t room)
{
    const uint16_t first_room = uint16_t(chats_.front()->Panel->ChannelID);
    history_.RoomChanged(Session.StartRoomID ? Session.StartRoomID : first_room, room);
    Session.StartRoomID = room;
    Games->HideNewGameWindow();
    HideWindow(new_tournament_);
    UpdateBackButton();
    if (!(room_.Flags & RoomOpenChat) && !FindChatPanel(CHAT_ROOM, room))
        Log("ChgeRmPkt Recieved- Rm id is %d (Main Room is 100), RoomFlags dont allow userlist- "
            "new RmChtWin created",
            room);
    ShowRoomChat(room);
}

void RoomWindow::UpdateBackButton()
{
    const bool leads_back = history_.LeadsAwayFrom(Session.StartRoomID);
    leads_back ? back_button_->Enable() : back_button_->Disable();
    LayOutMenu();
    Redraw();
}

// What is typed goes to the chat, unless something else has the keyboard.
bool RoomWindow::HandleKey(unsigned key, unsigned modifiers)
{
    GUIGroupWindow::HandleKey(key, modifiers);
    return !KeyOwner && chat_->Panel->ShowInputLine && chat_->Panel->TakeKey(key, modifiers);
}

void RoomWindow::HandleTimerTick()
{
    ticker_.HandleTimerTick();
    GUIGroupWindow::HandleTimerTick();
}
