#pragma once

#include "gui/simple_dialog.h"

// Asks the player whether he means it, in a modal box. The target gets the message of Yes or No
// with the value as P1. A help page adds a button for it.
GUISimpleDialogBox* AskToConfirm(
    GUIObject* target, const std::string& text, int yes, intptr_t value = -1,
    int no = DialogOnlyCloses, std::optional<std::string> help_page = {});
