#include "client/chat/clan_requests.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text.h"
#include "client/main_window.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"
#include "net/packet_types.h"
#include "session/login_session.h"

#include <algorithm>

namespace {

constexpr int message_approve = 0x4000046A, message_decline = 0x4000046B;
constexpr int text_size = 128; // of a clan's name and of a reason

GUIButton* NewButton(const char* label, int message)
{
    auto* const button = new GUIButton(0, 0, 90, label, message);
    button->HelpString = GetString(label);
    return button;
}

} // namespace

ClanRequestWindow::ClanRequestWindow()
    : GUIFramedWindow(0, 0, 400, 500, GetString("Clan Request Window"), TitleBar::Minimise),
      requests_(new GUITextBox(LeftBorder + 2, TopBorder + 2, 0, 0, SelectionOnParchment)),
      approve_(NewButton("Approve", message_approve)),
      decline_(NewButton("Decline", message_decline)), reason_(new GUIStringGadget(0, 0, 0, 0)),
      requester_(new GUIStringGadget(0, 0, 0, 0))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    MinExtraWidth = MinExtraHeight = 300;
    requests_->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    reason_->SizeLimit = text_size;
    MainField = requests_->NextTabObject = reason_;
    requester_->Flags |= FlagDisplayOnly;
    for (GUIObject* child :
         std::initializer_list<GUIObject*>{requests_, approve_, decline_, reason_, requester_})
        AddChild(child);
}

void ClanRequestWindow::AddRequest(
    uint32_t user_id, const std::string& requester, const std::string& clan)
{
    requests_->AddLineAtBottom(clan, user_id);
    names_.try_emplace(user_id, requester);
}

void ClanRequestWindow::LayoutChildren()
{
    PlaceButtons(*this, {decline_, approve_}, {.Right = 4, .Bottom = 2, .Between = 3});
    PlaceFieldAbove(*this, *reason_, 70, *decline_);
    PlaceFieldAbove(*this, *requester_, 120, *reason_);
    requests_->Width = Inside().Width - 4;
    requests_->Height = requester_->Y - 3 - requests_->Y;
    GUIFramedWindow::LayoutChildren();
}

void ClanRequestWindow::DrawChildren(int x, int y)
{
    DrawLabel(x, y, *reason_, "Reason");
    DrawLabel(x, y, *requester_, "Requested by");
    GUIFramedWindow::DrawChildren(x, y);
}

bool ClanRequestWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageLinePressed:
    case MessageLineSelectedByKey:
        ShowRequester(names_[message.P1]);
        return true;
    case MessageNoLinePressed:
        ShowRequester("");
        return true;
    case message_approve:
    case message_decline:
        Decide(message.Code == message_approve);
        return true;
    }
    return GUIFramedWindow::HandleMessage(message);
}

void ClanRequestWindow::ShowRequester(std::string_view name)
{
    requester_->Set(name);
    requester_->RedrawRegion();
}

void ClanRequestWindow::Decide(bool approved)
{
    const std::vector<TextLine*>& lines = requests_->Lines();
    const size_t at = std::ranges::find(lines, true, &TextLine::Selected) - lines.begin();
    if (at == lines.size())
        return;
    const std::string_view clan = FitText(lines[at]->Text, text_size).Text;
    Session.HandleDatagramToLoginServer(
        approved ? Packet(PacketClanApprove).U32(uint32_t(lines[at]->Data)).Text(clan)
                 : Packet(PacketClanDecline).Text(clan, text_size).Text(reason_->Text()));
    requests_->DeleteLine(lines[at]);

    // The request that followed is the next to decide on.
    const bool has_next = at < lines.size();
    if (has_next)
        requests_->SingleSelection(lines[at]);
    ShowRequester(has_next ? names_[lines[at]->Data] : "");
    if (lines.empty())
        Disable();
    RedrawRegion();
}

void HandleClanRequest(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t user_id = reader.At(12).U32();
    const std::string requester = reader.Text(30), clan = reader.Text();
    Log("Recieved request for clan %s from %d", clan.c_str(), int(user_id));
    if (!MainWindow->ClanRequest)
        MainWindow->ClanRequest = new ClanRequestWindow;
    MainWindow->ClanRequest->AddRequest(user_id, requester, clan);
    MainWindow->ClanRequest->UnMinimize();
    ShowInFront(MainWindow, MainWindow->ClanRequest);
}
