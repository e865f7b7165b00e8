#pragma once

#include "gui/framed_window.h"
#include "net/packet_types.h"

class GUIStringGadget;

// The forms of the administrator's page. Each sends one request and waits for no answer.

// Makes an account. What is typed stays.
class AccountCreationWindow : public GUIFramedWindow {
public:
    AccountCreationWindow();

    void DrawChildren(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~AccountCreationWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    int is_administrator_ = 0, is_test_account_ = 0;
    GUIStringGadget *const name_, *const password_;
    GUIButton *const administrator_, *const test_account_, *const create_;
};

// Asks for the game whose id is entered, with a packet that holds nothing else.
class GameRequestorWindow : public GUIFramedWindow {
public:
    GameRequestorWindow(std::string_view english_title, PacketKind request);

    void LayoutChildren() override;

protected:
    ~GameRequestorWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    const PacketKind request_;
    GUIStringGadget* const game_id_;
};
