#pragma once

#include "client/duel/question.h"
#include "client/duel/table_layout.h"
#include "gfx/font2.h"
#include "gui/backdrop_window.h"

class GUIButton;
class GUINumberGadget;

// Shows a question with the buttons that answer it, or only what is going on. It tells the duel
// window the answer.
class PromptingWindow : public GUIBackdropWindow {
public:
    // From its buttons. A key that stands for a button sends the same.
    enum Message {
        MessagePromptCancel = 0x400F4242,
        MessagePromptOkay = 0x400F4244,
        MessagePromptYes = 0x400F4266,
        MessagePromptNo = 0x400F4267,
        MessagePromptDamageOkay = 0x40007ABC,
        MessagePromptHotKey = 0x400F42DB, // has no button
    };

    explicit PromptingWindow(const Seating& seats);

    // Buttons and number stay as they are when only the text is another.
    void Show(Question question);
    const Question& Shown() const { return question_; }

    // The bar is bright while the player is expected to act. A question with buttons says so by
    // itself.
    void SetNeedsPlayer(bool needs_player);

    void SetUsable(bool usable); // else it is hidden

    void SetWarning(bool warns); // it blinks: the player has not acted for too long

    int ButtonsWidth() const; // with the number field and the gaps

    // For a long text it grows upwards from its place, as far as the large card lets it. One that
    // is longer still can be read in the balloon.
    void Place(const TableLayout& layout);

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void HandleTimerTick() override;

protected:
    ~PromptingWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void MakeButtons();
    void SetUpNumberField();
    void AddButton(const char* label, const char* texture, int message);
    bool IsLeftJustifiedButton(int message) const;
    void FitText();
    void PlaceButtons();
    bool IsOutlined() const;

    const Seating& seats_;
    Question question_;
    std::vector<GUIButton*> buttons_; // children
    int last_answer_ = 0;             // the message of its button; 0 for a number
    GUINumberGadget* const number_field_;
    int widest_number_ = 0; // the field's width at its maximum
    bool is_bright_ = false;

    // The outline of a warning blinks fast while the question is new, and then slowly.
    int warning_phase_ = 0; // ticks; 0 without a warning
    int blink_phase_ = 0;
    uint32_t blink_time_ = 0;

    Area home_;
    int preview_bottom_ = 0;
    FittedText text_{};
};
