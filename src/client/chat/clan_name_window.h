#pragma once

#include "gui/framed_window.h"

class GUIButton;
class GUIStringGadget;

// The two windows in which the player types a line about a clan. Their parent, the lobby, keeps
// them and shows them again: every way out only hides them. It hears when OK is pressed.

// Asks for the name of a new clan.
class NewClanRequestWindow : public GUIFramedWindow {
public:
    NewClanRequestWindow();

    // Sends what was typed to the server.
    virtual void SendText() const;

    // Both pass the keyboard: else the name would be typed into the room's chat.
    void Enable() override;
    void Disable() override;

    void DrawChildren(int x, int y) override;
    void LayoutChildren() override;

protected:
    NewClanRequestWindow(std::string_view title, const char* label, int okay);
    ~NewClanRequestWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

    GUIStringGadget* const field_;

private:
    const char* const label_;
    GUIButton *const okay_, *const cancel_;
};

// Asks for the message that a captain gives his clan.
class ClanInfoStringWindow : public NewClanRequestWindow {
public:
    ClanInfoStringWindow();

    void SendText() const override;

protected:
    ~ClanInfoStringWindow() override = default;
};
