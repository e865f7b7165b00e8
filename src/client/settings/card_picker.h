#pragma once

#include "gui/backdrop_window.h"

enum class PickerKind { CardSize, LandArrangement, TappedCards };

// A choice among a few pictures of little cards, of which the chosen one is bright. It shows and
// writes a number of GlobalPrefs. After each click its parent gets the message, with P1 set if the
// choice is another one now.
class CardSizeSelectionWindow : public GUIGroupWindow {
public:
    CardSizeSelectionWindow(PickerKind kind, int x, int y, int32_t& selection, int message);

    const PickerKind Kind;
    int32_t& Selection;

    void Draw(int x, int y) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~CardSizeSelectionWindow() override = default;

private:
    int Chosen() const;

    const int message_;
};
