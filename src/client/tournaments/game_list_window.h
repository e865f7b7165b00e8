#pragma once

#include "gui/framed_window.h"

class GameDisplayWindow;
class RatingDisplayWindow;
class TabList;

// My Games, with a tab for the player's games (my_games.h) and one for the ratings. It belongs to
// the lobby and is hidden at first. Main thread only.
class GameListWindow : public GUIFramedWindow {
public:
    GameListWindow();

    // Shows it and asks the server for news. False if it is shown already.
    bool Open();

    // After a packet.
    enum Order { NewestFirst, AsSorted };
    void ShowGames(Order order);
    void ShowRatings(std::string_view text);

    void LayoutChildren() override;
    void HandleTimerTick() override;

protected:
    ~GameListWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    TabList* const tabs_;
    GUIObject* const ledge_;
    GameDisplayWindow* games_ = nullptr;
    RatingDisplayWindow* ratings_ = nullptr;
    bool was_opened_ = false;
    bool is_dirty_ = false; // the list has changed while it was minimised, and is yet to be written
};
