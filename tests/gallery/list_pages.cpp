#include "gallery/list_pages.h"

#include "base/text_format.h"
#include "base/ticks.h"
#include "gallery/panels.h"
#include "gfx/gfx_device.h"
#include "gfx/text_markup.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/file_requestor.h"
#include "gui/framed_window.h"
#include "gui/toolkit_messages.h"

namespace {

constexpr const char* names[] = {"Ysolde", "Corvin & Bram", "Old Tamsin", "Perrin", "Wick"};

// A window filled by a list.
class ListWindow : public GUIFramedWindow {
public:
    ListWindow(int x, int y, int w, int h, const char* title, GUITextBox* list)
        : GUIFramedWindow(x, y, w, h, title), list_(list)
    {
        Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
        list_->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
        list_->Flags &= ~FlagDisplayOnly;
        AddChild(list_);
    }

    void LayoutChildren() override
    {
        Area inside = Inside();
        inside.Height -= footer_;
        list_->PlaceAt(inside);
        GUIFramedWindow::LayoutChildren();
    }

protected:
    ~ListWindow() override = default;

    int footer_ = 0;

private:
    GUITextBox* const list_;
};

// Gets fifty lines a second. Its title shows the link that was clicked last.
class Chat : public ListWindow {
public:
    Chat()
        : ListWindow(40, 30, 420, 320, "Market Square", new GUITextBox(0, 0, 0, 0, {160, 150, 120}))
    {
        chat_->WordWrap = true;
        chat_->StateFlags |= StateLinksAtPress;
        chat_->BeginUpdate();
        Say(2000);
        chat_->EndUpdate();
    }

    void Animate() override
    {
        const int due = 2000 + int((GetTimerCount() - start_) * 50 / Second);
        Say(due - count_);
        CallAnimateAgainIn(1);
        ListWindow::Animate();
    }

protected:
    ~Chat() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code != MessageLinkClicked)
            return ListWindow::HandleMessage(message);
        Title = *static_cast<std::string*>(message.P3);
        RedrawRegion();
        return true;
    }

private:
    void Say(int lines)
    {
        constexpr const char* sentences[] = {
            "@KLooking for a @BTown Hall Clock@K, have two spare {2}{B} cards",
            "@KDoes anybody know when the next draft begins? The board by the gate still shows "
            "yesterday's, and the innkeeper only shrugs.",
            "@KHello!",
            "@KRead @[the rules of the square@] before you trade, please. They are short, and "
            "they save everybody a lot of trouble.",
        };
        const bool follow = chat_->IsScrolledToBottom();
        for (int i = 0; i < lines; ++i, ++count_)
            chat_->AddLineAtBottom(
                SPrintF("@R%s (%d): %s", names[count_ % 5], count_, sentences[count_ * 7 % 4]));
        if (follow)
            chat_->ScrollToBottom();
    }

    GUITextBox* const chat_ = static_cast<GUITextBox*>(Children().back());
    const uint32_t start_ = GetTimerCount();
    int count_ = 0;
};

// Games. Its buttons keep the view and make all lines anew, in another order, with that view.
class Games : public ListWindow {
public:
    Games() : ListWindow(40, 30, 520, 320, "Games", new ColumnarTextBox(0, 0, 0, 0))
    {
        footer_ = 36;
        for (GUIObject* button : {save_, refill_})
            AddChild(button);
        table_->AddColumn("!Watch", 56);
        table_->AddColumn("Host", 110);
        table_->AddColumn("Table", 70);
        table_->AddColumn("Players", 70);
        table_->AddColumn("What is played", 120);
        Fill();
        table_->SortBy(2, 1);
        table_->SingleSelection(table_->Lines()[3]);
    }

    void LayoutChildren() override
    {
        save_->X = Width / 2 - save_->Width - 6;
        refill_->X = Width / 2 + 6;
        save_->Y = refill_->Y = Height - BottomBorder - 30;
        ListWindow::LayoutChildren();
    }

protected:
    ~Games() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == message_save) {
            table_->SaveSettings(view_, &TextLine::Data);
        } else if (message.Code == message_refill) {
            table_->ClearText();
            Fill();
            table_->RestoreSettings(view_, &TextLine::Data);
        } else {
            return ListWindow::HandleMessage(message);
        }
        return true;
    }

private:
    static constexpr int message_save = 1, message_refill = 2;

    void Fill()
    {
        constexpr const char* kinds[] = {
            "Draft", "Sealed boxes", "Own decks, best of three, with time for a tea"};
        table_->BeginUpdate();
        for (int i = 0; i < 200; ++i) {
            const int id = (i * 37 + first_) % 200;
            table_->AddLineAtBottom(
                SPrintF(
                    "&%s&%sTable %d&%d of 8&%s", CellText(names[id % 5]), id % 7 ? "" : "@R", id,
                    id % 9, kinds[id % 3]),
                id);
        }
        table_->EndUpdate();
        first_ += 11;
    }

    ColumnarTextBox* const table_ = static_cast<ColumnarTextBox*>(Children().back());
    GUIButton* const save_ = new GUIButton(0, 0, 120, "Keep the view", message_save);
    GUIButton* const refill_ = new GUIButton(0, 0, 120, "Fill anew", message_refill);
    ColumnarSettings view_;
    int first_ = 0;
};

// Asks for a file and says which it was.
class FileChoice : public GUIGroupWindow {
public:
    FileChoice() : GUIGroupWindow(0, 0, 300, 90)
    {
        AddChild(new GUIButton(16, 16, 120, "Choose a file", message_choose));
        AddChild(chosen_);
    }

protected:
    ~FileChoice() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code != message_choose)
            return false;
        GUIFileRequestor({
            .Title = "Choose a file",
            .Filters = {{"Pictures (*.png, *.tga)", "*.png;*.tga"}, {"All files", "*"}},
            .Folder = "pictures",
            .Answer =
                [caption = GUIRef<Caption>(chosen_)](const std::string& file) {
                    if (!caption)
                        return;
                    caption->Title = file.empty() ? "None" : MarkupOf(file);
                    caption->RedrawRegion();
                },
        });
        return true;
    }

private:
    static constexpr int message_choose = 1;

    Caption* const chosen_ = new Caption(16, 56, "");
};

} // namespace

void FillWithChat(GUIObject& page)
{
    page.AddChild(new Chat);
    page.LayoutChildren();
}

void FillWithTable(GUIObject& page)
{
    page.AddChild(new Games);
    page.LayoutChildren();
}

void FillWithFileChoice(GUIObject& page)
{
    auto* const choice = new FileChoice;
    AddPanel(page, "backgrnd/menupop.tga", 60, 40, choice->Width, choice->Height)->AddChild(choice);
}
