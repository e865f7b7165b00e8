#include "client/lobby/room_display.h"

#include "base/localised_text.h"
#include "card_views/card_face.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/default_textures.h"
#include "gui/scroll_bar.h"
#include "gui/web_pages.h"
#include "session/login_session.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace {

constexpr int button_width = 100, label_margin = 4;

TextureMap* Picture(const char* name)
{
    return CurGfxDevice->LoadTexture(name);
}

void SetEnabled(GUIObject& object, bool enabled)
{
    if (enabled == bool(object.Flags & FlagDisabled))
        enabled ? object.Enable() : object.Disable();
}

// The first result that isn't 0 of a test on the rows of the team tables.
uint32_t FindTeam(std::span<RoomSpreadSheet* const> tables, uint32_t (*test)(const TextLine&))
{
    for (const RoomSpreadSheet* table : tables) {
        if (!table->IsTeamTable())
            continue;
        for (const TextLine* row : table->Lines())
            if (const uint32_t team = test(*row))
                return team;
    }
    return 0;
}

uint32_t TeamWithMe(const TextLine& row)
{
    return IAmPresentInTeamLine(row);
}

uint32_t TeamThatIMayName(const TextLine& row)
{
    return RoomRow(row).ID == Session.MyUserID ? RoomRow(row).Type : IAmCaptainInTeamLine(row);
}

bool HasMyRow(const SpreadSheetHeaderItem& table)
{
    return std::ranges::any_of(table.Rows, [](const SpreadSheetEntryItem& row) {
        return row.Item.ID == Session.MyUserID;
    });
}

} // namespace

RoomDisplayBtn::RoomDisplayBtn(std::string_view label, int message, uint32_t first, uint32_t second)
    : GUIButton(0, 0, button_width, label, message), First(first), Second(second)
{
    Label = Shortened(TextFont(), GetString(label), button_width - 2 * label_margin);
}

RoomDisplayWindow::RoomDisplayWindow(GUIObject& lobby)
    : GUIFramedWindow(0, 0, 256, 256, " "), Canvas(new RoomBitmapsWindow(lobby)), lobby_(lobby),
      help_button_(new GUIButton(
          0, 0, -1, -1, "", ButtonDrawMode::Texture, MessageHelp, Picture("deckedit/helpbt1.tga"))),
      view_toggle_(new GUIToggleButton(
          0, 0, -1, -1, MessageToggleView, Picture("deckedit/viewgrap.tga"),
          Picture("deckedit/viewsprd.tga"), nullptr, nullptr))
{
    DragBar->Disable();
    ResizableEdges = 0;
    ShadowDepth = 0;
    help_button_->Flags |= FlagFramed | FlagOverFrame;
    view_toggle_->Flags |= FlagFramed | FlagOverFrame | FlagFrameShowsPress;
    AddChild(help_button_);
    AddChild(view_toggle_);
    AddChild(Canvas);
}

void RoomDisplayWindow::Show(RoomState state, bool same_room, bool partial)
{
    kept_view_.Keep(view_);
    kept_scroll_.Keep({Canvas->ScrollX, Canvas->ScrollY});
    if (!same_room)
        kept_scroll_.Last = {};

    Title = state.Head.Title;
    help_page_ = state.Head.HelpPage;
    SetEnabled(*help_button_, !help_page_.empty());
    lists_events_ = state.Head.Flags & RoomListsEvents;

    const auto tables = Tables.All();
    const size_t with_keyboard = std::ranges::find(tables, KeyOwner.Get()) - tables.begin();
    const bool table_had_keyboard = with_keyboard < tables.size();
    const bool has_picture = !state.Pictures.empty() || !state.Texts.empty();

    std::tie(Canvas->ScrollX, Canvas->ScrollY) = kept_scroll_.Last;
    Canvas->Show(state.Head, std::move(state.Pictures), std::move(state.Texts));
    ReplaceButtons(state.Buttons);
    ReplaceTables(state.Tables, same_room);
    LayoutChildren();
    Tables.RestoreViews(partial);
    Canvas->Tables.RestoreViews(partial);

    const bool has_tables = !Tables.All().empty();
    SetEnabled(*view_toggle_, has_tables && has_picture);
    ToggleMode(!has_tables ? View::Graphic : !has_picture ? View::Tables : kept_view_.Last);
    if (partial) {
        kept_view_.InPartialState = view_;
        kept_scroll_.InPartialState = {Canvas->ScrollX, Canvas->ScrollY};
    }
    if (table_had_keyboard && view_ == View::Tables && with_keyboard < Tables.All().size())
        KeyOwner = Tables.All()[with_keyboard];

    if (participant_)
        AddTeamButtons();
    UpdateInviteButton();
    EnableButton(ActionDeleteClan, view_ == View::Tables && Tables.All().front()->SelectedRow());
}

void RoomDisplayWindow::ReplaceTables(
    const std::vector<SpreadSheetHeaderItem>& tables, bool same_room)
{
    Tables.Clear(same_room);
    Canvas->Tables.Clear(same_room);
    for (const SpreadSheetHeaderItem& table : tables) {
        if (table.LiesOnPicture())
            Canvas->Tables.Add(*Canvas, table);
        else
            Tables.Add(*this, table);
    }
    participant_ = std::ranges::any_of(tables, HasMyRow) || FindTeam(Tables.All(), TeamWithMe) ||
                   FindTeam(Canvas->Tables.All(), TeamWithMe);
}

void RoomDisplayWindow::ReplaceButtons(const std::vector<RoomButtonItem>& buttons)
{
    for (RoomDisplayBtn* button : std::exchange(buttons_, {}))
        Destroy(button);
    for (const auto& [item, label] : buttons) {
        auto* const button = new RoomDisplayBtn(label, item.Action, item.LowID(), item.First);
        button->Rule = item.Flags & (ButtonForParticipants | ButtonForOthers);
        AddChildToHead(buttons_.emplace_back(button));
    }
}

void RoomDisplayWindow::AddTeamButtons()
{
    if (const uint32_t team = FindTeam(Tables.AfterFirst(), TeamThatIMayName))
        AddARoomButton("Name Team", MessageNameTeam, Session.MyUserID, team);
    if (const uint32_t team = FindTeam(Tables.All(), TeamWithMe))
        AddARoomButton("Resign Team", MessageResignTeam, Session.MyUserID, team);
    if (const uint32_t team = FindTeam(Tables.AfterFirst(), IAmCaptainInTeamLine))
        AddARoomButton("Invite", MessageInvite, Session.MyUserID, team)->Flags |= FlagShowDisabled;
}

RoomDisplayBtn* RoomDisplayWindow::ButtonFor(int message) const
{
    const auto button = std::ranges::find(buttons_, message, &GUIButton::Message);
    return button == buttons_.end() ? nullptr : *button;
}

// One that is there already is shown again, with the new values.
RoomDisplayBtn*
RoomDisplayWindow::AddARoomButton(const char* label, int message, uint32_t first, uint32_t second)
{
    RoomDisplayBtn* button = ButtonFor(message);
    if (!button) {
        button = buttons_.emplace_back(new RoomDisplayBtn(label, message, 0, 0));
        AddChildToHead(button);
    }
    button->First = first;
    button->Second = second;
    button->Enable();
    return button;
}

void RoomDisplayWindow::EnableButton(int message, bool enabled)
{
    if (RoomDisplayBtn* const button = ButtonFor(message))
        SetEnabled(*button, enabled);
}

void RoomDisplayWindow::UpdateInviteButton()
{
    const auto can_be_invited = [](const TextLine* row) {
        return row->Selected && RoomRow(*row).Kind == ActionLonePlayer;
    };
    EnableButton(MessageInvite, std::ranges::any_of(Tables.AfterFirst(), [&](auto* table) {
                     return std::ranges::any_of(table->Lines(), can_be_invited);
                 }));
}

bool RoomDisplayWindow::ShowHelp() const
{
    if (help_page_.empty())
        return false;
    const bool has_scheme = help_page_.find(':') != help_page_.npos;
    ShowURL(has_scheme ? help_page_ : "file:" + help_page_);
    return true;
}

void RoomDisplayWindow::ToggleMode(View view)
{
    view_ = view;
    view_toggle_->State = view == View::Tables;
    SetEnabled(*Canvas, view == View::Graphic);
    for (RoomSpreadSheet* table : Tables.All())
        SetEnabled(*table, view == View::Tables);
    if (view == View::Graphic)
        SelectionCleared();
    else
        for (RoomDisplayBtn* button : buttons_)
            SetEnabled(*button, true);
    if (const auto selected = SelectedRows(); !selected.empty())
        OfferButtonsFor(*selected.front());
}

void RoomDisplayWindow::LayoutChildren()
{
    constexpr int gadget_top = 3, gadget_margin = 8, gadget_gap = 6;
    help_button_->X = Width - help_button_->Width - gadget_margin;
    const bool has_help = !(help_button_->Flags & FlagDisabled);
    view_toggle_->X =
        (has_help ? help_button_->X - gadget_gap : Width - gadget_margin) - view_toggle_->Width;
    help_button_->Y = view_toggle_->Y = gadget_top;

    LayOutCanvas();
    LayOutButtons();
    LayOutTables();
    const bool is_covered = view_ == View::Graphic && !vertical_bar_ && !horizontal_bar_;
    Background = is_covered ? nullptr : Picture("backgrnd/menudkgr.tga");
    GUIFramedWindow::LayoutChildren();
}

void RoomDisplayWindow::LayOutCanvas()
{
    const int bar_width = DefaultDnArrowTexture->Width;
    const int bar_height = DefaultLeftArrowTexture->Height;
    const Area inside = Inside();
    Canvas->PlaceAt(inside);
    Canvas->LayoutChildren();

    ShowScrollBar(vertical_bar_, Canvas->TotalVerticalElements() > inside.Height, true);
    ShowScrollBar(horizontal_bar_, Canvas->TotalHorizontalElements() > inside.Width, false);
    if (vertical_bar_) {
        Canvas->Width -= bar_width;
        vertical_bar_->X = Width - 1 - RightBorder - bar_width;
        vertical_bar_->Y = TopBorder;
        vertical_bar_->Height = inside.Height;
    }
    if (horizontal_bar_) {
        Canvas->Height -= bar_height - 1;
        horizontal_bar_->X = LeftBorder;
        horizontal_bar_->Y = Height - BottomBorder - bar_height;
        horizontal_bar_->Width = Canvas->Width;
    }
    if (vertical_bar_ || horizontal_bar_)
        Canvas->LayoutChildren();

    const int most_x = horizontal_bar_ ? Canvas->TotalHorizontalElements() - Canvas->Width : 0;
    const int most_y = vertical_bar_ ? Canvas->TotalVerticalElements() - Canvas->Height : 0;
    Canvas->ScrollX = std::max(std::min(Canvas->ScrollX, most_x), 0);
    Canvas->ScrollY = std::max(std::min(Canvas->ScrollY, most_y), 0);
}

void RoomDisplayWindow::ShowScrollBar(GUIRef<GUIScrollBar>& bar, bool needed, bool vertical)
{
    if (!needed) {
        Destroy(bar);
        return;
    }
    if (!bar) {
        bar = new GUIScrollBar(
            0, 0, DefaultDnArrowTexture->Width, DefaultLeftArrowTexture->Height,
            vertical ? ScrollBarType::Vertical : ScrollBarType::Horizontal, this);
        bar->Target = Canvas;
    }
    SetEnabled(*bar, view_ == View::Graphic);
}

void RoomDisplayWindow::LayOutButtons()
{
    constexpr int right_margin = 15, bottom_margin = 3, gap = 4;
    const bool graphic = view_ == View::Graphic;
    int right = Width - right_margin - (graphic && vertical_bar_ ? vertical_bar_->Width : 0);
    const int bottom = Height - BottomBorder - bottom_margin -
                       (graphic && horizontal_bar_ ? horizontal_bar_->Height : 0);
    for (RoomDisplayBtn* button : buttons_) {
        if (button->Rule)
            SetEnabled(*button, button->Rule & ButtonForOthers ? !participant_ : participant_);
        if (button->Flags & FlagDisabled && !(button->Flags & FlagShowDisabled))
            continue;
        button->X = right - button->Width;
        button->Y = bottom - button->Height;
        right = button->X - gap;
    }
}

void RoomDisplayWindow::LayOutTables()
{
    constexpr int gap = 6, around_buttons = 8;
    const int count = int(Tables.All().size());
    const int buttons = buttons_.empty() ? 0 : buttons_.front()->Height + around_buttons;
    const int room = Height - TopBorder - BottomBorder - buttons;
    for (int i = 0; i < count; ++i) {
        RoomSpreadSheet& table = *Tables.All()[i];
        table.X = LeftBorder;
        table.Width = Inside().Width;
        table.Height = std::max(room / count - gap * (count - 1), 0);
        table.Y = TopBorder + i * table.Height +
                  int(std::min<int64_t>(int64_t(gap) * (count - 1) * count * i, INT16_MAX));
    }
}
