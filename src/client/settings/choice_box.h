#pragma once

#include "gui/buttons.h"

#include <functional>

// A check box for what is no number of its own, such as a bit or one answer of three. It only asks
// whether it is checked: whoever gets its message makes the change.
class ChoiceBox : public GUIButton {
public:
    ChoiceBox(int x, int y, int message, std::function<bool()> is_checked);

    const std::function<bool()> IsChecked;

    void Draw(int x, int y) override;

protected:
    ~ChoiceBox() override = default;
};
