#pragma once

#include "gui/framed_window.h"

#include <optional>
#include <string>
#include <vector>

class GUIButton;
class GUIStringGadget;
class GUITextBox;

// A button's message that only closes the box and reaches nobody.
constexpr int DialogOnlyCloses = -1;

// What a dialog box says and asks.
struct SimpleDialog {
    std::string Title, Text;

    // The buttons, by the messages that they send. One without a message is left out.
    int Yes = 0, Okay = 0, No = 0, Cancel = 0;
    int Ignore = 0, Delete = 0, Respond = 0;
    int IconYes = 0, IconNo = 0;         // Yes and No with pictures of their own
    std::optional<std::string> HelpPage; // adds a help button; "" opens the table of contents

    std::string LongText; // adds a list with this text, which scrolls
    std::string Prompt;   // adds a text field with this label

    // What Enter in the field and the close gadget send. If 0, Enter is as good as the first of
    // Yes, Okay and Respond, and the gadget as the first of No, Cancel and Ignore or as the only
    // button.
    int Enter = 0, Close = 0;

    // Who gets the answer, if not the box's parent, and what goes with it.
    GUIRef<GUIObject> Target;
    intptr_t P1 = -1, P2 = 0;
    void* P3 = nullptr;

    const char* Background = "backgrnd/menupop.tga";
    bool HasFrame = false;
    bool CanBeMinimised = false;
    bool IsModal = true; // nothing else can be done before it is answered
    int KeepOpen = 0;    // not 0: stays after its answer. The program numbers its kinds of them
    int GameID = 0;      // the game that it belongs to
};

// A message or question. It opens in the middle of its parent, in front:
//
//     new GUISimpleDialogBox(OuterMainWindow, {
//         .Title = GetString("Confirmation Window"),
//         .Text = GetString("Are you sure you want to drop?"),
//         .Yes = MessageDropConfirmed,
//         .No = DialogOnlyCloses,
//         .Target = this,
//     });
//
// When a button is clicked, the box is destroyed and the target gets the button's message, with
// what was typed (TypedText). A target that is gone by then gets nothing, and nobody else does.
class GUISimpleDialogBox : public GUIFramedWindow {
public:
    GUISimpleDialogBox(GUIObject* parent, SimpleDialog dialog);

    SimpleDialog Dialog;
    GUIRef<GUIStringGadget> Input; // the text field, or null

    GUIButton* ButtonFor(int message) const; // or null

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DrawChildren(int x, int y) override;

protected:
    ~GUISimpleDialogBox() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void GrowToFitText();
    int TextRoom() const;
    void AddLongText();
    void AddButtons();

    std::string text_;        // as it is shown
    GUIRef<GUITextBox> list_; // the long text, or null
};

// What the player typed in the box whose answer this is.
std::string TypedText(const GUIMessage& answer);

// The open boxes of a game; none for 0.
std::vector<GUISimpleDialogBox*> DialogsOfGame(int game_id);
