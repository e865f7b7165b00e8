#include "client/chat/confirmation.h"

#include "base/localised_text.h"
#include "client/shell/outer_main_window.h"

GUISimpleDialogBox* AskToConfirm(
    GUIObject* target, const std::string& text, int yes, intptr_t value, int no,
    std::optional<std::string> help_page)
{
    const SimpleDialog question = {
        .Title = GetString("Confirmation Window"),
        .Text = text,
        .Yes = yes,
        .No = no,
        .HelpPage = std::move(help_page),
        .Target = target,
        .P1 = value,
    };
    return new GUISimpleDialogBox(OuterMainWindow, question);
}
