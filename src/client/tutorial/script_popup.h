#pragma once

#include "client/tutorial/script_commands.h"
#include "gfx/font2.h"
#include "gui/framed_window.h"

class GUIButton;
class ScriptState;
class ValdrinPlayWindow;

// The window in which a tutorial speaks: a text, perhaps with a picture, and an OK button or the
// answers to a question. It is a child of the duel window, and tells the script what is pressed.
class ScriptPopupDialog : public GUIFramedWindow {
public:
    ScriptPopupDialog(ValdrinPlayWindow& duel, ScriptState& script); // hidden

    // Children
    GUIButton* const OKButton;
    std::array<GUIButton*, MostPopupAnswers> AnswerButtons;

    void Show(const PopupContent& content);
    void Hide();

    // It grows until all fits or it is as large as the duel window. Unless the player has moved it,
    // it goes to its place.
    void LayoutChildren() override;
    void ComeIntoSight() override {} // LayoutChildren sees to it
    void Draw(int x, int y) override;

protected:
    ~ScriptPopupDialog() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    static constexpr int MessageOkay = 0x10428, MessageAnswer = 0x10429; // + its number

    struct PlacedText {
        FittedText Wrapped{};
        int X = 0, Y = 0;
    };

    bool InMode(PopupContent::ModeBit bit) const { return mode_ & bit; }
    const GUIObject& AreaAt(int position) const;
    void TakeFirstSize();
    bool FitText();
    bool FitAnswers(int top, int right);
    void GoToPlace();
    void DrawPicture(int x, int y) const;

    ValdrinPlayWindow& duel_;
    ScriptState& script_;

    PopupContent content_;
    int mode_ = 0; // lasts from one content to the next
    TextureMap* picture_ = nullptr;

    PlacedText text_;
    std::vector<PlacedText> answers_;
    int home_x_ = 0, home_y_ = 0; // where it has put itself
};
