#include "client/tournaments/game_list_window.h"

#include "base/localised_text.h"
#include "client/tournaments/games_page.h"
#include "client/tournaments/my_games.h"
#include "client/tournaments/ratings_page.h"
#include "gfx/gfx_device.h"
#include "gui/form_layout.h"
#include "gui/tab_list.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

namespace {

constexpr int first_width = 600, first_height = 480;
constexpr int centred_height = 500; // it first stands where so high a window would be in the middle
constexpr int tabs_top = 3, pages_top = 28; // below the title bar
constexpr int hidden_tabs_gap = 7;

} // namespace

GameListWindow::GameListWindow()
    : GUIFramedWindow(0, 0, first_width, first_height, GetString("My Games"), TitleBar::Both),
      tabs_(new TabList(
          LeftBorder, TopBorder + tabs_top, 0, hidden_tabs_gap,
          CurGfxDevice->LoadTexture("backgrnd/tab01.png"))),
      ledge_(new GUIBackdropWindow(
          CurGfxDevice->LoadTexture("icons/brwnb.tga"), tabs_->X,
          tabs_->Y + tabs_->Height - hidden_tabs_gap - 1))
{
    Flags |= FlagDisabled;
    Background = CurGfxDevice->LoadTexture("backgrnd/menupink.tga");
    MinExtraWidth = 550;
    MinExtraHeight = 450;
    AddChild(tabs_);
    AddChild(ledge_);

    const int page_width = Inside().Width;
    games_ = new GameDisplayWindow(page_width);
    ratings_ = new RatingDisplayWindow(page_width);
    for (GUIObject* page : std::initializer_list<GUIObject*>{games_, ratings_}) {
        AddChild(page);
        tabs_->AddSubWindow(page);
    }
    ratings_->Disable();
}

bool GameListWindow::Open()
{
    if (!(Flags & FlagDisabled))
        return false;
    if (!std::exchange(was_opened_, true)) {
        X = std::max((Parent->Width - Width) / 2, 0);
        Y = std::max((Parent->Height - centred_height) / 2, 0);
        ShowGames(NewestFirst);
    }
    if (IsMinimized()) {
        UnMinimize();
    } else {
        games_->ClearSelection();
        ShowInFront(Parent, this);
    }
    RequestMyGames();
    return true;
}

void GameListWindow::ShowGames(Order order)
{
    games_->RebuildGameBox(MyGames());
    if (order == NewestFirst)
        games_->SortByDate();
    if (IsMinimized()) {
        ContentsChanged();
        is_dirty_ = true;
    }
}

void GameListWindow::ShowRatings(std::string_view text)
{
    ratings_->LoadRatingInfo(text);
}

void GameListWindow::LayoutChildren()
{
    tabs_->Width = ledge_->Width = Inside().Width;
    const int top = TopBorder + pages_top;
    for (GUIObject* page : tabs_->SubWindows())
        page->PlaceAt({LeftBorder, top, tabs_->Width, Height - BottomBorder - top});
    GUIFramedWindow::LayoutChildren();
}

void GameListWindow::HandleTimerTick()
{
    GUIFramedWindow::HandleTimerTick();
    if (std::exchange(is_dirty_, false))
        WriteGamesList();
}

bool GameListWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != MessageCloseWindow)
        return GUIFramedWindow::HandleMessage(message);
    HideWindow(this);
    return true;
}
