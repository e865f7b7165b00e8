#include "client/games/game_options_window.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "cards/play_formats.h"
#include "client/chat/user_texts.h"
#include "client/games/deck_selection.h"
#include "client/games/game_window_frame.h"
#include "client/window_messages.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/drop_down_box.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "session/game_types.h"
#include "session/room_head.h"

#include <algorithm>

namespace {

constexpr int form_width = 420;
constexpr int offered_types[] = {GameTypeConstructed, GameTypeSealed};
constexpr uint32_t room_has_only_matches = 0x8; // among its capabilities

int RowHeight()
{
    return MedFont->LineHeight + 5;
}

GUIDropDownBox* NewMenu()
{
    return new GUIDropDownBox(0, 0, 0);
}

} // namespace

GameOptionsWindow::GameOptionsWindow(int height, std::string_view help_page)
    : GUIFramedWindow(0, 0, form_width, height, "", TitleBar::Close),
      Deck(new DeckSelectionWindow(DeckSelectionWindow::InForm)), type_(NewMenu()),
      format_(NewMenu()), match_(NewMenu()),
      okay_(AddAButton(0, 0, GameButtonWidth, MessageOkay, StandardOkay)),
      cancel_(AddAButton(0, 0, GameButtonWidth, MessageCancel, StandardCancel)),
      help_(AddAHelpButton(0, 0, GameButtonWidth, help_page))
{
    DressGameWindow(*this);
    MainField = Deck->MainField;
    AddRow("@ZType", type_);
    for (GUIObject* child : std::initializer_list<GUIObject*>{format_, Deck, okay_, cancel_, help_})
        AddChild(child);
}

void GameOptionsWindow::AddRow(const char* label, GUIObject* control)
{
    AddChild(control);
    rows_.push_back({label, control});
}

void GameOptionsWindow::AddCheckBox(const char* label, int* value)
{
    auto* const box = new GUIToggleButton(0, 0, 0, value);
    AddChild(box);
    check_boxes_.push_back({label, box});
}

void GameOptionsWindow::FillMatchMenu(bool with_single_games)
{
    match_->Clear();
    if (with_single_games)
        match_->AddItem(GetString("Single game"), MatchFormatDuel);
    match_->AddItem(GetString("Best 2-out-of-3 games"), MatchFormatMatch);
}

int GameOptionsWindow::SelectedCode() const
{
    return GameTypeCode(type_->GetSelectedValue(), format_->GetSelectedValue());
}

void GameOptionsWindow::UpdateTypeDescriptionMenu(bool force)
{
    const int type = type_->GetSelectedValue();
    if (std::exchange(listed_type_, type) != type || force) {
        format_->Clear();
        for (const LegalityFormat* format : FormatsMatchingType(type))
            if (OffersFormat(GameTypeCode(type, format->ENUMERATION)))
                format_->AddItem(format->NAME, format->ENUMERATION);
    }
    if (std::exchange(deck_code_, SelectedCode()) != SelectedCode() || force)
        Deck->UpdateGadgets(format_->GetSelectedText());
    type& GameTypeLimited ? Deck->Disable() : Deck->Enable();
    TakeKeyboardFromHidden();
    LayoutChildren();
    Redraw();
}

void GameOptionsWindow::LayoutChildren()
{
    const int menu_width = 3 * Width / 7 + 10, full_width = Inside().Width;
    int y = TopBorder;
    for (const auto& [label, control] : rows_) {
        const bool is_menu = dynamic_cast<GUIDropDownBox*>(control);
        control->PlaceAt(
            {LeftBorder, y + RowHeight(), is_menu ? menu_width : full_width, RowHeight()});
        y += 2 * RowHeight() + 10;
    }
    Deck->PlaceAt({LeftBorder, y - 4, full_width, 3 * MedFont->LineHeight + 5});
    format_->PlaceAt({CheckBoxX() - 30, type_->Y, menu_width, RowHeight()});

    y = type_->Y + 2 * RowHeight() + 10;
    for (const auto& [label, box] : check_boxes_) {
        box->X = CheckBoxX();
        box->Y = y;
        y += RowHeight() + 12;
    }
    PlaceGameButtons(*this, Width - GameButtonsWidth - 8, {okay_, cancel_, help_});
    GUIFramedWindow::LayoutChildren();
}

void GameOptionsWindow::DrawChildren(int x, int y)
{
    for (const auto& [label, control] : rows_)
        MedFont->Print(x + control->X, y + control->Y - RowHeight(), GetString(label));
    for (const auto& [label, box] : check_boxes_)
        MedFont->Print(
            x + box->X + box->Width + 5, y + box->Y + (box->Height - MedFont->LineHeight) / 2,
            GetString(label));
    GUIFramedWindow::DrawChildren(x, y);
}

GameOptions GameOptionsWindow::Options() const
{
    return {
        .Type = uint32_t(SelectedCode()),
        .PlayFormat = PlayFormatTwoPlayers,
        .MatchFormat = uint32_t(match_->GetSelectedValue()),
        .NoWatchers = no_watchers_ != 0,
    };
}

void GameOptionsWindow::SendRequest(int message)
{
    Deck->RememberName();
    RequestNewGame(Options(), Deck->ChosenFile(message), [this](bool sent) {
        if (sent)
            Finish();
        else
            Deck->TakeKeyboard();
    });
}

void GameOptionsWindow::Finish()
{
    HideWindow(this);
}

bool GameOptionsWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageOkay:
    case MessageDeckChosen:
    case MessageDeckBrowse:
        SendRequest(message.Code);
        return true;
    case MessageCancel:
    case MessageCloseWindow:
        Finish();
        return true;
    case MessageMenuChosen:
        UpdateTypeDescriptionMenu();
        TakeKeyboard(); // with another type the deck's field may be there again
        break;
    }
    return false;
}

NewGameWindow::NewGameWindow(const RoomHead& room)
    : GameOptionsWindow(330, "file:webhelp/new_game.htm"), room_(room), play_(NewMenu()),
      comment_(new GUIStringGadget(0, 0, 0, 0))
{
    Title = GetString("New Game Options");
    comment_->SizeLimit = 49;
    MainField = comment_;
    AddRow("@ZPlay structure", play_);
    AddRow("@ZMatch structure", match_);
    AddRow("@ZComment", comment_);
    AddCheckBox("Buddy list only", &buddy_list_only_);
    AddCheckBox("No watchers", &no_watchers_);
    UpdateTypeMenu();
}

void NewGameWindow::UpdateTypeMenu()
{
    const auto type_of = [](uint16_t code) { return code & 0x3F; };
    type_->Clear();
    for (const int type : offered_types)
        if (std::ranges::count(room_.GameTypes, type, type_of))
            type_->AddItem(GetString(WhichGameType(type)), type);
    FillPlayMenu();
    FillMatchMenu(!(room_.Capabilities & room_has_only_matches));
    UpdateTypeDescriptionMenu(std::exchange(room_number_, room_.Number) != room_.Number);
    Deck->ShowLastDeck();
}

void NewGameWindow::FillPlayMenu()
{
    const int selected = play_->GetSelectedValue();
    play_->Clear();
    for (const auto& [name, format] : PlayFormats)
        if (LeastPlayers(format) >= room_.MinPlayers && MostPlayers(format) <= room_.MaxPlayers &&
            PlayFormatSupported(uint8_t(format), room_.Capabilities))
            play_->AddItem(GetString(name), format);
    if (!selected || !play_->SelectItem(selected))
        play_->SelectItem(PlayFormatTwoPlayers);
}

bool NewGameWindow::OffersFormat(int code) const
{
    return std::ranges::count(room_.GameTypes, code) > 0;
}

GameOptions NewGameWindow::Options() const
{
    GameOptions options = GameOptionsWindow::Options();
    options.PlayFormat = uint32_t(play_->GetSelectedValue());
    options.BuddyListOnly = buddy_list_only_ != 0;
    options.Comment = comment_->Text();
    return options;
}

bool NewGameWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code == MessageEnter && !Deck->IsHidden()) {
        Deck->TakeKeyboard();
        Redraw();
        return true;
    }
    return GameOptionsWindow::HandleMessage(
        message.Code == MessageEnter ? GUIMessage{MessageOkay} : message);
}

void NewGameWindow::Finish()
{
    Log("PLAYFORMAT selection is %d", play_->GetSelectedValue());
    GameOptionsWindow::Finish();
}

GameChallengeWindow::GameChallengeWindow() : GameOptionsWindow(220, "file:webhelp/challenge.htm")
{
    AddRow("@ZMatch structure", match_);
    AddCheckBox("No watchers", &no_watchers_);
    for (const int type : offered_types)
        type_->AddItem(GetString(WhichGameType(type)), type);
    FillMatchMenu(true);
    UpdateTypeDescriptionMenu();
}

void GameChallengeWindow::SetChallengedUser(uint32_t user_id, std::string_view name)
{
    challenged_user_ = user_id;
    Title = SPrintF(GetFormat("Challenging [%s]"), WithPaleColours(KillEndSymbols(name)));
    Deck->ShowLastDeck();
}

void GameChallengeWindow::SendSealedMatch()
{
    match_->SelectItem(MatchFormatMatch);
    type_->SelectItem(GameTypeSealed);
    UpdateTypeDescriptionMenu();
    Send(this, {.Code = MessageOkay});
}

bool GameChallengeWindow::OffersFormat(int code) const
{
    return AllowedGameType(code) && GameTypeDescription(code) != "March Standard";
}

GameOptions GameChallengeWindow::Options() const
{
    GameOptions options = GameOptionsWindow::Options();
    options.ChallengedUser = challenged_user_;
    return options;
}
