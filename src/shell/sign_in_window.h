#pragma once

#include "gui/backdrop_window.h"

class GUIButton;
class GUIStringGadget;

// Where the player signs in with a name and a password. It shows how far that has come
// (Session.SignInStatus), and is destroyed when the player is in.
class SignInWindow : public GUIBackdropWindow {
public:
    explicit SignInWindow(GUIObject* parent);

    // As if the player had typed these and clicked the button.
    void LogOn(std::string_view name, std::string_view password);

    void Enable() override;
    void Disable() override;
    void LayoutChildren() override;
    void Draw(int x, int y) override;
    void HandleTimerTick() override;

protected:
    ~SignInWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    GUIStringGadget* AddField(int y);
    void KeepCaret();
    void DrawProgress(int x, int y) const;

    GUIStringGadget *const name_field_, *const password_field_;
    GUIStringGadget* last_field_ = name_field_; // that has had the caret
};
