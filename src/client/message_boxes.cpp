#include "client/message_boxes.h"

#include "base/localised_text.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"

namespace {

void CloseUnlessSet(int& button)
{
    if (!button)
        button = DialogOnlyCloses;
}

} // namespace

GUISimpleDialogBox* OpenBox(SimpleDialog dialog)
{
    if (dialog.Title.empty())
        dialog.Title = GetString("Message Window");
    return new GUISimpleDialogBox(OuterMainWindow, std::move(dialog));
}

void ShowWarningBox(const std::string& text, int code, intptr_t p1, intptr_t p2)
{
    if (MainWindow)
        OpenBox({.Text = text, .Yes = code, .P1 = p1, .P2 = p2});
}

GUISimpleDialogBox* Announce(SimpleDialog news)
{
    CloseUnlessSet(news.Okay);
    GUISimpleDialogBox* const box = OpenBox(std::move(news));
    ActivateWindowAndOrBeep(nullptr, "sounds/announce.wav");
    return box;
}

GUISimpleDialogBox* CallAndAsk(SimpleDialog question, const char* sound)
{
    CloseUnlessSet(question.No);
    GUISimpleDialogBox* const box = OpenBox(std::move(question));
    ActivateWindowAndOrBeep(box, sound);
    return box;
}

GUISimpleDialogBox* AskToConfirm(SimpleDialog question)
{
    question.Title = GetString("Confirmation Window");
    CloseUnlessSet(question.No);
    return OpenBox(std::move(question));
}
