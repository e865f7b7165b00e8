#pragma once

#include "client/games/game_requests.h"
#include "gui/framed_window.h"

class DeckSelectionWindow;
class GUIButton;
class GUIDropDownBox;
class GUIStringGadget;
struct RoomHead;

// The form in which the player sets up a game, and its two kinds. It sends the request itself and
// then only hides, as it does when it is cancelled. Main thread only.
class GameOptionsWindow : public GUIFramedWindow {
public:
    enum Message { MessageOkay = 0x40000001, MessageCancel = 0x40000004 };

    DeckSelectionWindow* const Deck;

    void LayoutChildren() override;
    void DrawChildren(int x, int y) override;

protected:
    GameOptionsWindow(int height, std::string_view help_page);
    ~GameOptionsWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

    virtual bool OffersFormat(int code) const = 0;
    virtual GameOptions Options() const;
    virtual void Finish(); // the request has gone out, or never will

    // Both go from top to bottom: the rows below that of the type, and beside them check boxes.
    void AddRow(const char* label, GUIObject* control);
    void AddCheckBox(const char* label, int* value);
    virtual int CheckBoxX() const = 0;

    void FillMatchMenu(bool with_single_games);

    // Lets the formats follow the type, and the deck window the format.
    void UpdateTypeDescriptionMenu(bool force = false);

    GUIDropDownBox *const type_, *const format_, *const match_;
    int no_watchers_ = 0;

private:
    struct Labelled {
        const char* Label;
        GUIObject* Control;
    };

    int SelectedCode() const;
    void SendRequest(int message);

    std::vector<Labelled> rows_, check_boxes_;
    GUIButton *const okay_, *const cancel_, *const help_;
    int listed_type_ = -1, deck_code_ = -1; // what the formats and the deck window were made for
};

// A game that is open to the room. It offers what the room allows.
class NewGameWindow : public GameOptionsWindow {
public:
    // The room is the one that the lobby shows, whichever that is.
    explicit NewGameWindow(const RoomHead& room);

    // Fills the menus for the room as it is now.
    void UpdateTypeMenu();

protected:
    ~NewGameWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    bool OffersFormat(int code) const override;
    GameOptions Options() const override;
    void Finish() override;
    int CheckBoxX() const override { return Width / 2 + 30; }
    void FillPlayMenu();

    const RoomHead& room_;
    GUIDropDownBox* const play_;
    GUIStringGadget* const comment_;
    int buddy_list_only_ = 0;
    int room_number_ = -1; // for which the menus were filled
};

// A game of two, against one user.
class GameChallengeWindow : public GameOptionsWindow {
public:
    GameChallengeWindow();

    // The other settings stay.
    void SetChallengedUser(uint32_t user_id, std::string_view name);

    // For the test player, who needs no deck that way.
    void SendSealedMatch();

protected:
    ~GameChallengeWindow() override = default;

private:
    bool OffersFormat(int code) const override;
    GameOptions Options() const override;
    int CheckBoxX() const override { return 4 * Width / 7; }

    uint32_t challenged_user_ = 0;
};
