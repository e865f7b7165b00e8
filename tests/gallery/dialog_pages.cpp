#include "gallery/dialog_pages.h"

#include "base/text_format.h"
#include "gallery/panels.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/drop_down_box.h"
#include "gui/framed_text_window.h"
#include "gui/pop_up_menu.h"
#include "gui/simple_dialog.h"
#include "gui/toolkit_messages.h"

namespace {

// Says at its lower edge what it was answered last.
class Asker : public GUIObject {
public:
    explicit Asker(GUIObject& page) : GUIObject(0, 0, page.Width, page.Height)
    {
        AddChild(answer_);
        page.AddChild(this);
    }

protected:
    ~Asker() override = default;

    void ShowAnswer(const std::string& answer)
    {
        answer_->Title = answer;
        RedrawRegion();
    }

private:
    Caption* const answer_ = new Caption(16, Height - 24, "");
};

class Dialogs : public Asker {
public:
    explicit Dialogs(GUIObject& page) : Asker(page)
    {
        AddChild(new GUIButton(16, Height - 60, 100, "Ask again", message_ask));
        Ask();
    }

protected:
    ~Dialogs() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == message_ask)
            Ask();
        else if (message.Code == message_accept)
            ShowAnswer("You play.");
        else if (message.Code == message_reject)
            ShowAnswer(SPrintF("You don't play. %s", TypedText(message)));
        else if (message.Code == message_respond)
            ShowAnswer(SPrintF("You write: %s", TypedText(message)));
        else
            return false;
        return true;
    }

private:
    enum { message_ask = 1, message_accept, message_reject, message_respond };

    void Ask()
    {
        auto* const notice = new GUIFramedTextWindow(
            400, 10, "The market closes in ten minutes.", nullptr, "file:webhelp/market.htm");
        AddChild(notice);
        notice->BringToFront();

        auto* const letter = new GUISimpleDialogBox(
            this, {
                      .Title = "Message Window",
                      .Text = "@YYsolde:",
                      .Ignore = DialogOnlyCloses,
                      .Delete = DialogOnlyCloses,
                      .Respond = message_respond,
                      .LongText = "I have a Town Hall Clock to spare, and another one that is a "
                                  "little bent.\n\nWould you give me a Lamplighter for it? I'm "
                                  "at the market square until eight.",
                      .Prompt = "Response:",
                      .HasFrame = true,
                      .IsModal = false,
                  });
        letter->X = 264;
        letter->Y = 170;

        auto* const challenge = new GUISimpleDialogBox(
            this, {
                      .Title = "Challenge Window",
                      .Text = "@YTadeus @Wchallenges you to a two-player game (Open Gate).\n\n"
                              "Do you accept?",
                      .Yes = message_accept,
                      .No = message_reject,
                      .Prompt = "Optional excuse:",
                      .Enter = message_reject,
                  });
        challenge->ButtonFor(message_accept)->Label = "Accept";
        challenge->ButtonFor(message_reject)->Label = "Reject";
        challenge->X = 16;
        challenge->Y = 16;
        RedrawRegion();
    }
};

class Menus : public Asker {
public:
    explicit Menus(GUIObject& page) : Asker(page)
    {
        AddChild(new Caption(16, 16, "Press the right button anywhere."));
        AddDropDownBox(16, 50, 4);
        AddDropDownBox(Width - 160, Height - 30, 40);
    }

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override
    {
        if (type != ButtonEventType::RightPress) {
            Asker::DoButtonEvent(type, x, y, modifiers);
            return;
        }
        auto* const menu = new GUIMenuObject(this, x, y);
        menu->AddItem("@GPlay this card");
        menu->AddItem("@GTap for {B}");
        menu->AddItem(
            "@YA long entry takes several lines, each in the colour of the first, and all of "
            "them go dark together when the pointer is on one");
        menu->AddItem("Help");
    }

protected:
    ~Menus() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == MessageMenuChosen)
            ShowAnswer(SPrintF("Chosen: %d", int(message.P1)));
        else if (message.Code == MessageMenuClosed)
            ShowAnswer("Nothing chosen");
        else
            return false;
        return true;
    }

private:
    void AddDropDownBox(int x, int y, int entries)
    {
        auto* const box = new GUIDropDownBox(x, y, 140);
        for (int i = 1; i <= entries; ++i)
            box->AddItem(SPrintF("%d players", i));
        AddChild(box);
    }
};

} // namespace

void FillWithDialogs(GUIObject& page)
{
    new Dialogs(page);
}

void FillWithMenus(GUIObject& page)
{
    new Menus(page);
}
