#include "gallery/input_pages.h"

#include "gallery/panels.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"

namespace {

// Shows below its fields what was entered last.
class EntryForm : public GUIGroupWindow {
public:
    EntryForm(int w, int h) : GUIGroupWindow(0, 0, w, h) { AddChild(entered_); }

    GUIStringGadget* AddField(const char* caption, const char* text)
    {
        const int y = 16 + 34 * int(fields_.size());
        auto* const field = new GUIStringGadget(120, y, Width - 140, 22);
        field->Set(text);
        AddChild(new Caption(16, y + 3, caption));
        AddChild(field);
        if (!fields_.empty())
            fields_.back()->NextTabObject = field;
        field->NextTabObject = fields_.empty() ? nullptr : fields_[0];
        fields_.push_back(field);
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
    std::vector<GUIStringGadget*> fields_;
    Caption* const entered_ = new Caption(16, Height - 30, "Press Enter");
};

} // namespace

void FillWithFields(GUIObject& page)
{
    auto* const form = new EntryForm(400, 300);
    AddPanel(page, "backgrnd/menublue.tga", 60, 40, form->Width, form->Height)->AddChild(form);
    form->AddField("Name", "Ysolde of the Marsh");
    form->AddField("Password", "secret")->IsPassword = true;
    form->AddField("Cost", "{2}{B}{B} or @Rred@K @@ home");
    GUIStringGadget* const digits = form->AddField("Digits", "1234");
    digits->DigitsOnly = true;
    digits->SizeLimit = 7;
    GUIStringGadget* const shown = form->AddField("Only shown", "A text that cannot be changed");
    shown->Flags |= FlagDisplayOnly;
    GUIStringGadget* const chat = form->AddField(
        "Chat", "A long line scrolls, so that one sees what one types at its end, up to here");

    // As when somebody has dragged over its last words.
    KeyOwner = chat;
    chat->DoButtonEvent(ButtonEventType::LeftPress, 150, 10, 0);
    chat->DoMouseMovement(1000, 10, 0);
    MouseOwner = nullptr;
}
