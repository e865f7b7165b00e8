#include "gui/drop_down_box.h"

#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"

namespace {
constexpr int message_open = 1;
}

GUIDropDownBox::GUIDropDownBox(int x, int y, int w, int most_menu_lines)
    : GUIGroupWindow(x, y, w, 0), Button(new GUIButton(
                                      0, 0, -1, -1, "", ButtonDrawMode::Texture, message_open,
                                      CurGfxDevice->LoadTexture("deckedit/arromenu.tga"))),
      TextField(new GUIStringGadget(0, 0, 0, 0)), most_menu_lines_(most_menu_lines)
{
    Height = Button->Height;
    TextField->Flags |= FlagDisplayOnly;
    AddChild(Button);
    AddChild(TextField);
    GUIDropDownBox::LayoutChildren();
}

void GUIDropDownBox::LayoutChildren()
{
    TextField->Font = &TextFont();
    Button->X = TextField->Width = Width - Height;
    Button->Width = Button->Height = TextField->Height = Height;
    GUIGroupWindow::LayoutChildren();
}

void GUIDropDownBox::AddItem(std::string_view text, int value)
{
    if (value == -1)
        value = entries_.empty() ? 0 : entries_.back().Value + 1;
    entries_.push_back({std::string(text), value});
    if (entries_.size() == 1)
        Select(0);
}

void GUIDropDownBox::Clear()
{
    Destroy(menu_);
    entries_.clear();
    selected_ = 0;
    TextField->Clear();
    RedrawRegion();
}

void GUIDropDownBox::Select(size_t entry)
{
    selected_ = entry;
    TextField->Set(entries_[entry].Text);
    RedrawRegion();
}

bool GUIDropDownBox::SelectItem(int value)
{
    for (size_t i = entries_.size(); i-- > 0;) {
        if (entries_[i].Value == value) {
            Select(i);
            return true;
        }
    }
    return false;
}

int GUIDropDownBox::GetSelectedValue() const
{
    return entries_.empty() ? 0 : entries_[selected_].Value;
}

std::string GUIDropDownBox::GetSelectedText() const
{
    return entries_.empty() ? "" : entries_[selected_].Text;
}

void GUIDropDownBox::ResetBox()
{
    if (!entries_.empty())
        Select(0);
}

void GUIDropDownBox::OpenMenu()
{
    menu_ = new GUIMenuObject(this, 0, Height - 4, most_menu_lines_, DefaultDropDownTexture);
    menu_->Flags |= FlagRaisedBevel;
    menu_->Font = Font;
    menu_->Width = TextField->Width;
    for (const Entry& entry : entries_)
        menu_->AddItem(entry.Text, entry.Value);
}

bool GUIDropDownBox::HandleMessage(const GUIMessage& message)
{
    if (message.Code == message_open && !menu_) {
        OpenMenu();
        return true;
    }
    if (message.Code == MessageMenuClosed)
        return true;
    if (message.Code != MessageMenuChosen)
        return false;
    SelectItem(int(message.P1));
    GUIMessage news = message;
    news.P4 = this;
    Send(Parent, news);
    return true;
}
