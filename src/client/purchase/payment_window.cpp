#include "client/purchase/payment_window.h"

#include "card_views/card_collection.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "client/main_window.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "session/login_session.h"
#include "session/number_packets.h"

#include <algorithm>

namespace {

constexpr int message_cancel = 0x4000EA64;
constexpr int messages_pay[] = {0x4000EA63, 0x4000138D}, messages_buy[] = {0x4000EA65, 0x4000138C};

// A side is a frame round its sections. Four sections fit into the smallest main window.
constexpr int box_width = 530, box_edge = 3, box_padding = 5, box_gap = 6;
constexpr int picture_width = 60, picture_height = 80;
constexpr int heading_height = 21, section_height = heading_height + picture_height + 5;
constexpr int alternate_notice_height = 22;

void DrawRaisedFrame(int x, int y, int width, int height)
{
    for (int i = 0; i < box_edge; ++i, ++x, ++y, width -= 2, height -= 2) {
        CurGfxDevice->LightenRect(x, y, width - 1, 1);
        CurGfxDevice->LightenRect(x, y + 1, 1, height - 2);
        CurGfxDevice->DarkenRect(x, y + height - 1, width, 1);
        CurGfxDevice->DarkenRect(x + width - 1, y, 1, height - 1);
    }
}

// A line for each card, in the order in which they first appear.
std::vector<std::string> GroupedNames(const std::vector<int>& card_ids)
{
    std::vector<std::string> lines;
    for (auto id = card_ids.begin(); id != card_ids.end(); ++id)
        if (std::ranges::find(card_ids, *id) == id)
            lines.push_back(
                SPrintF("@W(%d) %s", std::ranges::count(card_ids, *id), CardnameFromId(*id)));
    return lines;
}

// Prints the lines so far right of `left`, or less far where they need the room.
void PrintNames(std::vector<std::string> lines, int left, int indent, int right, int y)
{
    for (const std::string& line : lines)
        indent = std::min(indent, right - left - MedFont->TextWidth(line));
    left += std::max(indent, 0);
    for (std::string& line : lines) {
        const int height = MedFont->TextSizeAndWrap(line, right - left + 1).Height;
        MedFont->PrintF(left, y, "@Z%s", line);
        y += height + 1;
    }
}

} // namespace

PaymentWindow::PaymentWindow(PaymentDemand demand)
    : GUIFramedWindow(0, 0, 560, 505, "Payment Window"), demand_(std::move(demand)),
      cancel_(Add(AddAButton(0, 0, -1, message_cancel, StandardCancel)))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    ResizableEdges = 0;
    for (size_t side = 0; side < sides_.size(); ++side) {
        sides_[side].Pay = Add(AddAButton(0, 0, -1, messages_pay[side], StandardOkay));
        sides_[side].Buy = Add(new GUIButton(0, 0, -1, "Buy", messages_buy[side]));
    }
    CalculatePayabilityState();
}

GUIButton* PaymentWindow::Add(GUIButton* button)
{
    AddChild(button);
    return button;
}

void PaymentWindow::CalculatePayabilityState()
{
    CheckPayment(demand_, MyCollection);
    for (size_t side = 0; side < sides_.size(); ++side) {
        SideView& view = sides_[side];
        std::vector<int> card_ids;
        for (const DemandedObject& object : demand_.Sides[side])
            card_ids.push_back(object.CardID);
        Fill(view.Objects, std::move(card_ids));
        Fill(view.Missing, MissingObjects(demand_.Sides[side]));

        const bool misses = view.Missing.IsShown();
        const bool can_pay = !misses && (side == 0 || view.Objects.IsShown());
        misses ? view.Buy->Enable() : view.Buy->Disable();
        can_pay ? view.Pay->Enable() : view.Pay->Disable();
    }
    LayoutChildren();
}

void PaymentWindow::Fill(Section& section, std::vector<int> card_ids)
{
    for (CardWindow* picture : section.Pictures)
        Destroy(picture);
    section = {.CardIDs = std::move(card_ids)};
    for (const int card_id : section.CardIDs) {
        section.Pictures.push_back(
            new CardWindow(0, 0, picture_width, picture_height, FindCardByTextureNumber(card_id)));
        AddChildToHead(section.Pictures.back());
    }
}

void PaymentWindow::PlacePictures(const Section& section, int top) const
{
    const int step = section.Pictures.size() > 10 ? 6 : 20;
    int x = LeftBorder + 10;
    for (CardWindow* picture : section.Pictures) {
        picture->X = x += step;
        picture->Y = top;
    }
}

// The result is where the last frame ends.
int PaymentWindow::PlaceSections()
{
    int y = TopBorder;
    for (SideView& side : sides_) {
        if (!side.Objects.IsShown())
            continue;
        side.Top = y + box_gap + (&side == &sides_[1] ? alternate_notice_height : 0);
        y = side.Top + box_padding;
        for (const Section* section : {&side.Objects, &side.Missing}) {
            if (!section->IsShown())
                continue;
            PlacePictures(*section, y + heading_height);
            y += section_height;
        }
        side.Bottom = y += box_padding;
    }
    return y;
}

void PaymentWindow::LayoutChildren()
{
    RedrawRegion();
    constexpr int inset = box_edge + box_padding;
    const int right = LeftBorder + box_padding + box_width - inset;
    cancel_->X = right - cancel_->Width;
    cancel_->Y = PlaceSections() + box_gap;
    Height = cancel_->Y + cancel_->Height + box_gap + BottomBorder;
    for (const SideView& side : sides_) {
        const bool has_box = side.Objects.IsShown();
        for (GUIButton* button : {side.Pay, side.Buy}) {
            button->X = (has_box ? right : cancel_->X - box_gap) - button->Width;
            button->Y = has_box ? side.Bottom - inset - button->Height : cancel_->Y;
        }
    }
    GUIFramedWindow::LayoutChildren();
    if (Parent)
        ClampToBorders();
    RedrawRegion();
}

void PaymentWindow::DrawChildren(int x, int y)
{
    for (const SideView& side : sides_) {
        if (!side.Objects.IsShown())
            continue;
        DrawRaisedFrame(
            x + LeftBorder + box_padding, y + side.Top, box_width, side.Bottom - side.Top);
        DrawSection(side.Objects, x, y, demand_.Description, side.Objects.CardIDs.size());
        if (side.Missing.IsShown())
            DrawSection(
                side.Missing, x, y,
                "The following objects must be purchased:", side.Missing.CardIDs.size() - 1);
    }
    if (const SideView& alternate = sides_[1]; alternate.Objects.IsShown())
        MedFont->Print(
            x + LeftBorder + 100, y + alternate.Top - alternate_notice_height,
            "@W@Z*** YOU MAY USE ALTERNATE PAYMENT BELOW ***");
    GUIFramedWindow::DrawChildren(x, y);
}

// The names keep three pixels from the fan for each of their steps.
void PaymentWindow::DrawSection(
    const Section& section, int x, int y, std::string_view heading, size_t name_steps) const
{
    const CardWindow& last = *section.Pictures.back();
    const int left = x + LeftBorder + box_padding, top = y + last.Y;
    MedFont->PrintF(x + section.Pictures.front()->X, top - heading_height + 1, "@Z@Y%s", heading);
    PrintNames(
        GroupedNames(section.CardIDs), x + last.X + last.Width + 3, 3 * int(name_steps),
        left + box_width - 2 * box_edge, top + 2);
}

bool PaymentWindow::HandleMessage(const GUIMessage& message)
{
    for (size_t side = 0; side < sides_.size(); ++side) {
        if (message.Code == messages_buy[side])
            Buy(side);
        else if (message.Code == messages_pay[side])
            Answer(demand_.Sides[side]);
    }
    if (message.Code == message_cancel)
        Answer({});
    return false;
}

void PaymentWindow::AutomaticBuy()
{
    if (!(sides_[0].Buy->Flags & FlagDisabled))
        Buy(0);
    else if (!(sides_[0].Pay->Flags & FlagDisabled))
        Answer(demand_.Sides[0]);
}

// The side has no button until the collection changes.
void PaymentWindow::Buy(size_t side)
{
    if (Session.AccountFlags & AccountBuysInStore) {
        Send(MainWindow, {.Code = MessageOpenStore});
        return;
    }
    for (const int card_id : sides_[side].Missing.CardIDs)
        SendNumber(PacketPurchaseObject, card_id);
    Fill(sides_[side].Missing, {});
    sides_[side].Buy->Disable();
    LayoutChildren();
}

void PaymentWindow::Answer(const PaymentSide& side)
{
    Session.HandleDatagramToLoginServer(PaymentPacket(demand_, side));
    RedrawRegion();
    Destroy(this);
}
