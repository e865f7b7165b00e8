#include "gallery/input_pages.h"

#include "gallery/panels.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/default_textures.h"
#include "gui/number_gadget.h"
#include "gui/painting.h"
#include "gui/scroll_bar.h"
#include "gui/slide_bar.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"

namespace {

// Shows below its fields what was entered last.
class EntryForm : public GUIGroupWindow {
public:
    EntryForm(int w, int h) : GUIGroupWindow(0, 0, w, h) { AddChild(entered_); }

    GUIStringGadget* AddField(const char* caption, const char* text)
    {
        auto* const field = new GUIStringGadget(120, next_y_, Width - 140, 22);
        field->Set(text);
        AddChild(new Caption(16, next_y_ + 3, caption));
        AddChild(field);
        next_y_ += 34;
        return field;
    }

protected:
    ~EntryForm() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code != MessageEnter)
            return false;
        auto* const field = static_cast<GUIStringGadget*>(message.P3);
        entered_->Title = field->IsPassword ? "A password" : field->Text();
        field->Clear();
        RedrawRegion();
        return true;
    }

private:
    int next_y_ = 16;
    Caption* const entered_ = new Caption(16, Height - 30, "Press Enter");
};

// A large picture that is moved by scroll bars.
class ScrolledPicture : public GUIObject {
public:
    ScrolledPicture(const char* texture, int x, int y, int w, int h)
        : GUIObject(x, y, w, h), picture_(CurGfxDevice->LoadTexture(texture))
    {
        RightBorder = DefaultDnArrowTexture->Width;
        BottomBorder = DefaultLeftArrowTexture->Height;
        horizontal_ = new GUIScrollBar(
            0, h - BottomBorder, w - RightBorder, BottomBorder, ScrollBarType::Horizontal, this);
        vertical_ = new GUIScrollBar(
            w - RightBorder, 0, RightBorder, h - BottomBorder, ScrollBarType::Vertical, this);
    }

    void Draw(int x, int y) override
    {
        const int left = x + X, top = y + Y;
        {
            const NarrowClip clip(
                left, top, left + Width - RightBorder - 1, top + Height - BottomBorder - 1);
            CurGfxDevice->CopyTMap(left - shown_x_, top - shown_y_, picture_);
        }
        GUIObject::Draw(x, y);
    }

    int TotalHorizontalElements() const override { return picture_->Width; }
    int NDisplayedHorizontalElements() const override { return Width - RightBorder; }
    int FirstDisplayedHorizontalElement() const override { return shown_x_; }
    int TotalVerticalElements() const override { return picture_->Height; }
    int NDisplayedVerticalElements() const override { return Height - BottomBorder; }
    int FirstDisplayedVerticalElement() const override { return shown_y_; }

protected:
    ~ScrolledPicture() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == MessageShowFromColumn)
            shown_x_ = int(message.P1);
        else if (message.Code == MessageShowFromRow)
            shown_y_ = int(message.P1);
        else
            return false;
        horizontal_->RethinkSliderPosAndSize();
        vertical_->RethinkSliderPosAndSize();
        RedrawRegion();
        return true;
    }

private:
    TextureMap* const picture_;
    int shown_x_ = 0, shown_y_ = 0;
    GUIScrollBar *horizontal_, *vertical_;
};

// Slide bars and number gadgets, each with its value beside it.
class Settings : public GUIGroupWindow {
public:
    using GUIGroupWindow::GUIGroupWindow;

    void AddSlideBar(int y, int minimum, int maximum, int value)
    {
        auto* const caption = AddCaption(y, value);
        AddChild(new GUIHorizontalSlideBar(caption, 16, y, 110, 16, minimum, maximum, value));
    }

    GUINumberGadget* AddNumber(int y, int value, int maximum, int minimum)
    {
        auto* const caption = AddCaption(y, value);
        auto* const gadget = new GUINumberGadget(16, y, value, maximum, minimum);
        gadget->Callback = [caption](GUINumberGadget*, int, int changed) {
            caption->Show(changed);
        };
        AddChild(gadget);
        return gadget;
    }

protected:
    ~Settings() override = default;

private:
    class Value : public Caption {
    public:
        using Caption::Caption;
        void Show(int value)
        {
            Title = std::to_string(value);
            RedrawRegion(0, 0, 40, 20);
        }

    protected:
        ~Value() override = default;
        bool HandleMessage(const GUIMessage& message) override
        {
            Show(int(message.P1));
            return true;
        }
    };

    Value* AddCaption(int y, int value)
    {
        auto* const caption = new Value(140, y, std::to_string(value));
        AddChild(caption);
        return caption;
    }
};

} // namespace

void FillWithFields(GUIObject& page)
{
    auto* const form = new EntryForm(400, 300);
    AddPanel(page, "backgrnd/menupop.tga", 60, 40, form->Width, form->Height)->AddChild(form);
    GUIStringGadget* const name = form->AddField("Name", "Ysolde of the Marsh");
    GUIStringGadget* const password = form->AddField("Password", "secret");
    password->IsPassword = true;
    form->AddField("Cost", "{2}{B}{B} or @Rred@K @@ home");
    GUIStringGadget* const digits = form->AddField("Digits", "1234");
    digits->DigitsOnly = true;
    digits->SizeLimit = 7;
    form->AddField("Only shown", "A text that cannot be changed")->Flags |= FlagDisplayOnly;
    GUIStringGadget* const chat = form->AddField(
        "Chat", "A long line scrolls, so that one sees what one types at its end, up to here");
    name->NextTabObject = password;
    password->NextTabObject = name;

    // As when somebody has dragged over its last words.
    KeyOwner = chat;
    chat->DoButtonEvent(ButtonEventType::LeftPress, 150, 10, 0);
    chat->DoMouseMovement(1000, 10, 0);
    MouseOwner = nullptr;
}

void FillWithScrolling(GUIObject& page)
{
    page.AddChild(new ScrolledPicture("signscrn/signin2.tga", 20, 20, 360, 300));
    auto* const settings = new Settings(0, 0, 200, 300);
    AddPanel(page, "backgrnd/menupop.tga", 410, 20, settings->Width, settings->Height)
        ->AddChild(settings);
    settings->AddSlideBar(16, 0, 8, 4);
    settings->AddSlideBar(46, 0, 100, 100);
    settings->AddSlideBar(76, -24576, 24576, 0);
    settings->AddNumber(116, 5, 10, 0);
    GUINumberGadget* const wrapping = settings->AddNumber(146, 10, 10, 1);
    wrapping->WrapValue = 99;
    wrapping->LayoutChildren();
    settings->AddNumber(176, 100, 100, 0);
}
