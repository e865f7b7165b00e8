#include "client/purchase/prize_window.h"

#include "base/text_format.h"
#include "client/purchase/prize_list.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_textures.h"
#include "gui/form_layout.h"
#include "gui/scroll_bar.h"
#include "gui/toolkit_messages.h"
#include "session/login_session.h"

namespace {

constexpr int message_accept = 0x4000138B;
constexpr int least_width = 450, least_height = 400, gap = 4;

} // namespace

PrizeRedemptionContainer::PrizeRedemptionContainer(PrizeOffer offer)
    : GUIFramedWindow(0, 0, 470, 465, "", TitleBar::Minimise), offer_(std::move(offer)),
      list_(new PrizeRedemptionWindow(offer_)),
      accept_(AddAButton(0, 0, -1, message_accept, StandardOkay)),
      help_(AddAHelpButton(0, 0, -1, "file:webhelp/prizepoints.htm"))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    MinExtraWidth = least_width - LeftBorder - RightBorder - 1;
    MinExtraHeight = least_height - TopBorder - BottomBorder - 1;
    accept_->Flags |= FlagShowDisabled;
    AddChild(list_);
    AddChild(accept_);
    AddChild(help_);
    RecalculateRedemptionState();
}

void PrizeRedemptionContainer::RecalculateRedemptionState()
{
    const uint32_t left = offer_.PointsLeft();
    Title = SPrintF("Prize Points Redemption Window @Y(%d Points Remaining)", int64_t(left));
    list_->ShowChoice(left);
    offer_.PointsSpent() ? accept_->Enable() : accept_->Disable();
    Redraw();
}

void PrizeRedemptionContainer::LayoutChildren()
{
    PlaceButtons(*this, {help_, accept_}, {.Right = gap, .Bottom = gap, .Between = gap});
    list_->PlaceAt({LeftBorder, TopBorder, Inside().Width, accept_->Y - gap - TopBorder});
    LayOutScrollBar();
    GUIFramedWindow::LayoutChildren();
}

// It takes its room from the list.
void PrizeRedemptionContainer::LayOutScrollBar()
{
    if (list_->TotalVerticalElements() <= list_->Height) {
        Destroy(scroll_bar_);
        return;
    }
    if (!scroll_bar_) {
        scroll_bar_ = new GUIScrollBar(
            0, TopBorder, DefaultDnArrowTexture->Width, list_->Height, ScrollBarType::Vertical,
            this);
        scroll_bar_->Target = list_;
    }
    list_->Width -= scroll_bar_->Width;
    scroll_bar_->X = list_->X + list_->Width;
    scroll_bar_->Height = list_->Height;
}

bool PrizeRedemptionContainer::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageNumberChanged:
        RecalculateRedemptionState();
        return true;
    case message_accept:
        Accept();
        return true;
    }
    return GUIFramedWindow::HandleMessage(message);
}

void PrizeRedemptionContainer::Accept()
{
    for (const ByteWriter& packet : offer_.Redeem())
        Session.HandleDatagramToLoginServer(packet);
    RedrawRegion();
    if (offer_.Points)
        RecalculateRedemptionState();
    else
        Destroy(this);
}
