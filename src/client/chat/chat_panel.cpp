#include "client/chat/chat_panel.h"

#include "base/text_format.h"
#include "cards/card_database.h"
#include "client/chat/chat_lines.h"
#include "client/main_window.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gui/focus.h"
#include "gui/fonts.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"
#include "gui/web_pages.h"
#include "net/packet_types.h"
#include "session/login_session.h"

std::vector<GUIUnFramedChatBox*> ChatWindowArray;

namespace {

constexpr int input_height = 20, gap = 4; // the gap lies between the lines and the users
constexpr int macro_menu = 1000;          // its UserValue

GUITextBox* NewBox()
{
    auto* const box = new GUITextBox(0, 0, 0, 0, SelectionOnParchment);
    box->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    box->Font = ChatFont;
    return box;
}

void FollowLink(const std::string& link, GUIObject* owner)
{
    if (const size_t address = link.find("http:"); address != link.npos)
        ShowURL(link.substr(address));
    else if (const int card_id = FindCardByName(link))
        Send(owner, {.Code = MessageCardNameClicked, .P1 = card_id});
}

} // namespace

GUIUnFramedChatBox* FindChatPanel(uint32_t type, uint32_t id)
{
    for (GUIUnFramedChatBox* panel : ChatWindowArray)
        if (panel->ChannelType == type && panel->ChannelID == id)
            return panel;
    return nullptr;
}

GUIUnFramedChatBox::GUIUnFramedChatBox(
    int x, int y, int w, int h, ChatChannelType type, GUIFramedChatBox* frame)
    : GUIGroupWindow(x, y, w, h), ChannelType(type), Frame(frame), ChatText(NewBox()),
      UserList(NewBox()), InputLine(new GUIStringGadget(0, 0, 0, 0))
{
    ChatText->WordWrap = true;
    ChatText->StateFlags |= StateLinksAtPress;
    InputLine->Font = &TextFont();
    InputLine->IsChatLine = true;
    InputLine->IsReadByAll = type == CHAT_ROOM;
    AddChild(ChatText);
    AddChild(UserList);
    AddChild(InputLine);
    ChatWindowArray.push_back(this);
}

void GUIUnFramedChatBox::Leaving()
{
    std::erase(ChatWindowArray, this);
    Destroy(menu_);
    GUIGroupWindow::Leaving();
}

bool GUIUnFramedChatBox::IsScrolledToBottom() const
{
    return ChatText->IsScrolledToBottom();
}

TextLine* GUIUnFramedChatBox::AddChatLine(std::string_view text, uint32_t writer_id)
{
    const bool follows = IsScrolledToBottom();
    TextLine* const line = ChatText->AddLineAtBottom(text, writer_id);
    if (follows)
        ChatText->ScrollToBottom();
    ChatText->RedrawRegion();
    return line;
}

TextLine* GUIUnFramedChatBox::AddUser(
    std::string_view text, std::string_view name, uint32_t id, uint8_t flags, uint16_t privilege)
{
    TextLine* const line = UserList->AddLineAtBottom(text, id);
    line->Data2 = flags;
    line->Data4 = privilege;
    line->OwnedBlock = std::make_shared<std::string>(name);
    return line;
}

void GUIUnFramedChatBox::TakeKeyboard()
{
    OfferKeyboard(InputLine);
}

bool GUIUnFramedChatBox::TakeKey(unsigned key, unsigned modifiers)
{
    LendKeyboard(InputLine);
    return InputLine->HandleKey(key, modifiers);
}

UnsentLine GUIUnFramedChatBox::Unsent() const
{
    return {InputLine->Text(), KeyOwner && KeyOwner->Parent == this};
}

void GUIUnFramedChatBox::GoOnWith(const UnsentLine& line)
{
    if (line.Text.empty())
        return;
    InputLine->Set(line.Text);
    if (!line.HadKeyboard)
        return;
    TakeKeyboard(); // unless he has put it elsewhere since
    if (KeyOwner == InputLine)
        ClaimKeyboard(InputLine);
}

void GUIUnFramedChatBox::LayoutChildren()
{
    const Area inside = Inside();

    ShowUserList ? UserList->Enable() : UserList->Disable();
    UserList->PlaceAt({Width - Width / 4, inside.Y, Width / 4 - RightBorder, inside.Height});

    ChatText->PlaceAt(
        {inside.X, inside.Y, inside.Width - (ShowUserList ? UserList->Width + gap : 0),
         inside.Height - (ShowInputLine ? input_height : 0)});

    ShowInputLine ? InputLine->Enable() : InputLine->Disable();
    ChatText->NextTabObject = UserList->NextTabObject = ShowInputLine ? InputLine : nullptr;
    InputLine->PlaceAt(
        {inside.X + 1, inside.Bottom() - input_height, ChatText->Width - (ShowUserList ? 2 : 4),
         input_height});

    if (Parent)
        ClampToBorders();
    GUIGroupWindow::LayoutChildren();
}

void GUIUnFramedChatBox::Draw(int x, int y)
{
    if (ShowUserList) {
        const int left = x + X + UserList->X - gap, top = y + Y + UserList->Y;
        CurGfxDevice->ClearRegion(0, 0, 0, left, top, left + 2, top + UserList->Height - 1);
    }
    GUIGroupWindow::Draw(x, y);
}

bool GUIUnFramedChatBox::HandleMessage(const GUIMessage& message)
{
    auto* const box = static_cast<GUITextBox*>(message.P3);
    const auto* const line = static_cast<TextLine*>(message.P4);
    switch (message.Code) {
    case MessageEnter:
        SendLine();
        return true;
    case MessageFieldRightClicked:
        OpenMacroMenu(int(message.P1), int(message.P2));
        return true;
    case MessageLinePressed:
        if (message.P1 != 0)
            Send(Parent, {.Code = MessageChatUserClicked, .P1 = message.P1});
        return true;
    case MessageLineRightPressed:
        return OpenUserMenu(box, *line, int(message.P1), int(message.P2));
    case MessageLineDoubleClicked:
        if (box == UserList)
            TalkTo(UserOf(*box, *line), *line);
        return true;
    case MessageLinkClicked:
        FollowLink(*static_cast<const std::string*>(message.P3), Parent);
        return true;
    case MessageMenuChosen:
        if (message.P2 == macro_menu)
            SendMacro(uint32_t(message.P1));
        else
            DoMenuAction(int(message.P1));
        return true;
    }
    return false;
}

void GUIUnFramedChatBox::SendLine()
{
    if (InputLine->Text().empty() || KeepsLine)
        return;
    if (ChannelType == CHAT_PRIVATE)
        ChatText->ScrollToBottom();
    SendOnChannel(ChatLinePacket(ChannelType, ChannelID, InputLine->Text()));
    InputLine->Clear();
    InputLine->RedrawRegion();
}

void GUIUnFramedChatBox::OpenMacroMenu(int x, int y)
{
    if (Macros.empty())
        return;
    auto* const menu = new GUIMenuObject(this, InputLine->X + x, InputLine->Y + y);
    menu->UserValue = macro_menu;
    for (const std::string_view macro : Macros)
        menu->AddItem(SPrintF("\"%s\"", macro));
    menu_ = menu;
}

void GUIUnFramedChatBox::SendMacro(uint32_t index)
{
    SendOnChannel(
        Packet(PacketChatMacro).At(20).U32(ChannelID).U32(ChannelType).U32(index).Text(""));
}

void GUIUnFramedChatBox::SendOnChannel(const ByteWriter& packet)
{
    if (Connection && !(Connection->Flags & ConnectionClosed) && ChannelType != CHAT_PRIVATE)
        Connection->SendDatagram(packet.Written());
    else
        Session.HandleDatagramToLoginServer(packet);
}
