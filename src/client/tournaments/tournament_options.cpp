#include "client/tournaments/tournament_options.h"

#include "base/localised_text.h"
#include "card_views/card_collection.h"
#include "client/decks/deck_file.h"
#include "client/decks/deck_requester.h"
#include "client/games/deck_selection.h"
#include "client/games/game_window_frame.h"
#include "client/main_window.h"
#include "client/tournaments/tournament_request.h"
#include "client/window_messages.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/drop_down_box.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/server_clock.h"

#include <algorithm>

namespace {

constexpr int first_size = 500;
constexpr int menu_height = 22, field_height = 20;
constexpr int usual_line_step = 23, least_line_step = 20;
constexpr int longest_text = 48;

// Stands between the label of its line and its menu.
constexpr char min_label[] = "   @YMin";

} // namespace

StartTournamentWindow::StartTournamentWindow(GUIObject& lobby, const RoomHead& room)
    : GUIFramedWindow(0, 0, first_size, first_size, "", TitleBar::Close), lobby_(lobby),
      room_(room), deck_(new DeckSelectionWindow(DeckSelectionWindow::InForm)),
      okay_(AddAButton(0, 0, -1, MessageOkay, StandardOkay)),
      cancel_(AddAButton(0, 0, -1, MessageCancel, StandardCancel)),
      help_(AddAHelpButton(0, 0, -1, "file:webhelp/draft.htm"))
{
    DressGameWindow(*this);
    DragBar->Draggable = false;
    ResizableEdges = 0;
    for (GUIObject* button : {okay_, help_, cancel_})
        AddChild(button);
    for (const SettingRow& row : SettingRows)
        AddChild(controls_[row.ID] = NewControl(row));
    MainField = controls_[Setting::Description];
    CentreIn(*MainWindow, *this);
    lobby.AddChild(this);
}

GUIObject* StartTournamentWindow::NewControl(const SettingRow& row)
{
    switch (row.Kind) {
    case SettingRow::Menu:
        return new GUIDropDownBox(0, 0, 0, row.MenuLines);
    case SettingRow::Field: {
        auto* const field = new GUIStringGadget(0, 0, 0, 0);
        field->SizeLimit = longest_text + 1;
        return field;
    }
    case SettingRow::CheckBox:
        return new GUIToggleButton(0, 0, MessageBoxChecked, &settings_.Values[row.ID]);
    case SettingRow::DeckChooser:
        break;
    }
    return deck_;
}

void StartTournamentWindow::Open()
{
    ValidateAndRefresh();
    deck_->ShowLastDeck();
    ShowInFront(&lobby_, this);
    TakeKeyboard();
}

TournamentPlace StartTournamentWindow::Place() const
{
    return {room_, Session.AccountFlags, KestTime(), TimeZoneDiff};
}

// Check boxes are bound to their values.
void StartTournamentWindow::ReadControls()
{
    for (const SettingRow& row : SettingRows) {
        if (const auto* const field = dynamic_cast<GUIStringGadget*>(controls_[row.ID]))
            settings_.Texts[row.ID] = field->Text();
        const auto* const menu = dynamic_cast<GUIDropDownBox*>(controls_[row.ID]);
        if (menu && settings_.Values[row.ID] != NoChoice)
            settings_.Values[row.ID] = menu->GetSelectedValue();
    }
}

void StartTournamentWindow::ValidateAndRefresh()
{
    const TournamentPlace place = Place();
    const ShownSettings shown = ValidateSettings(settings_, place);
    RedrawRegion();
    Title = GetString(place.MakesLeague() ? "New League Options" : "New Tournament Options");
    for (const SettingRow& row : SettingRows) {
        GUIObject* const control = controls_[row.ID];
        shown[row.ID] ? control->Enable() : HideWindow(control);
        if (auto* const menu = dynamic_cast<GUIDropDownBox*>(control)) {
            menu->Clear();
            for (const auto& [text, value] : EntriesOf(row.ID, settings_, place))
                menu->AddItem(text, value);
            menu->SelectItem(settings_[row.ID]);
        }
    }
    const int code = GameTypeCode(settings_[Setting::Type], settings_[Setting::Product]);
    if (std::exchange(deck_code_, code) != code)
        deck_->UpdateGadgets(GameTypeDescription(code));
    LayoutChildren();
    RedrawRegion();
}

int StartTournamentWindow::LayOutRows(int y, int line_step)
{
    for (const SettingRow& row : SettingRows) {
        GUIObject& control = *controls_[row.ID];
        if (row.Kind == SettingRow::CheckBox)
            break; // from here on each has a place of its own
        if (control.Flags & FlagDisabled)
            continue;
        if (!row.SharesLine)
            y += line_step;
        const int height =
            row.Kind == SettingRow::Menu ? std::min(menu_height, line_step) : field_height;
        control.PlaceAt({Column() + row.Left, y - line_step, row.Width, height});
    }

    // What depends on the font
    controls_[Setting::MinPlayers]->X = Column() + TextFont().TextWidth(GetString(min_label)) + 1;
    GUIObject& count = *controls_[Setting::RoundCount];
    count.Width = TextFont().TextWidth("Unlimited") + 32;
    controls_[Setting::RoundPeriod]->X = count.X + count.Width + 2;
    return y;
}

int StartTournamentWindow::LayOutCheckBoxes(int y, int line_step)
{
    constexpr int distance = 125;
    constexpr int left_of_column[] = {0, 0, 0, 125, 200}; // by their number

    std::vector<GUIObject*> boxes;
    for (const SettingRow& row : SettingRows)
        if (row.Kind == SettingRow::CheckBox && !(controls_[row.ID]->Flags & FlagDisabled))
            boxes.push_back(controls_[row.ID]);
    int x = Column() - left_of_column[boxes.size()];
    for (GUIObject* box : boxes) {
        box->X = x;
        box->Y = y + (menu_height - box->Height) / 2;
        x += distance;
    }
    return boxes.empty() ? y : y + line_step;
}

void StartTournamentWindow::LayOutForm(int line_step)
{
    const int y = LayOutCheckBoxes(LayOutRows(TopBorder - 3, line_step), line_step);
    controls_[Setting::Description]->PlaceAt({Width / 2 - 20, y, Width / 2, field_height});
    deck_->PlaceAt({LeftBorder, y + field_height + 6, Inside().Width, 3 * MedFont->LineHeight + 5});

    Height = y + (Place().ListsEvents() ? 30 : 35) + help_->Height + BottomBorder;
    if (!(deck_->Flags & FlagDisabled))
        Height += deck_->Height + 48;
}

void StartTournamentWindow::LayoutChildren()
{
    // In a low lobby the lines move closer together.
    for (int line_step = usual_line_step; line_step >= least_line_step; --line_step) {
        LayOutForm(line_step);
        if (Height <= lobby_.Height - lobby_.TopBorder - lobby_.BottomBorder)
            break;
    }
    PlaceButtons(*this, {help_, cancel_, okay_}, {.Right = 2, .Bottom = 5, .Between = 2});
    GUIFramedWindow::LayoutChildren();
    ClampToBorders();
}

void StartTournamentWindow::DrawChildren(int x, int y)
{
    for (const SettingRow& row : SettingRows) {
        const GUIObject& control = *controls_[row.ID];
        if (control.Flags & FlagDisabled)
            continue;
        DrawLabel(x, y, control, row.Label);
        if (row.ID == Setting::MinPlayers)
            DrawLabel(
                x, y, control, "@ZNumber of players ", MedFont->TextWidth(GetString(min_label)));
        MedFont->Print(
            x + control.X + control.Width + (row.Kind == SettingRow::CheckBox ? 4 : 2),
            y + control.Y + (control.Height - MedFont->LineHeight) / 2, GetString(row.Unit));
    }
    GUIFramedWindow::DrawChildren(x, y);
}

bool StartTournamentWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageMenuChosen:
    case MessageBoxChecked:
        ReadControls();
        ValidateAndRefresh();
        return true;
    case MessageOkay:
        SendRequest();
        return true;
    case MessageCancel:
    case MessageCloseWindow:
        deck_->RememberName();
        HideWindow(this);
        return true;
    case MessageDeckBrowse:
        Browse();
        break;
    }
    return false;
}

void StartTournamentWindow::Browse()
{
    AskForDeckFile([this](const std::string& file) {
        if (!file.empty())
            deck_->ShowName(file);
    });
}

// The server judges the deck: a card without a copy travels as 0, whatever the format.
void StartTournamentWindow::SendRequest()
{
    ReadControls();
    if (!NeedsCreatorsDeck(settings_, Place()))
        return SendWith({});
    const std::string named = deck_->ChosenFile(MessageOkay);
    if (!named.empty())
        deck_->RememberName();
    WithDeckFile(named, [this](const std::string& file) {
        std::optional<ValdrinDeck> deck = ObtainDeck(file);
        if (!deck)
            return;
        deck_->ShowLastDeck();
        SendWith(DeckNumbers(std::move(*deck), DeckRules(), MyCollection));
    });
}

void StartTournamentWindow::SendWith(const DeckNumbers& deck)
{
    HideWindow(this);
    Session.HandleDatagramToLoginServer(CreateTournamentPacket(settings_, Place(), deck));
}
