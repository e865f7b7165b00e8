#include "client/games/deck_selection.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "client/decks/deck_file.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gfx/text_markup.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/drop_down_box.h"
#include "gui/form_layout.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_messages.h"
#include "session/game_types.h"

namespace {

constexpr int left_margin = 5, bottom_margin = 10, gap = 3;

} // namespace

DeckSelectionWindow::DeckSelectionWindow(Use use)
    : GUIFramedWindow(
          0, 0, 0, 0, GetString("Deck"), use == Alone ? TitleBar::Close : TitleBar::Plain),
      name_(new GUIStringGadget(left_margin, 0, 0, MedFont->LineHeight + 4)),
      browse_(new GUIButton(0, 0, 90, "Browse", MessageDeckBrowse)),
      okay_(use == Alone ? AddAButton(0, 0, -1, MessageDeckChosen, StandardOkay) : nullptr),
      theme_list_(new GUIDropDownBox(left_margin, 0, 0))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    ResizableEdges = 0;
    if (use == InForm) {
        DragBar->Disable();
        ShadowDepth = 0;
    }
    name_->SizeLimit = 128;
    MainField = name_;
    theme_list_->Height = MedFont->LineHeight + 5;
    AddChild(theme_list_);
    AddChild(name_);
    AddChild(browse_);
    if (okay_)
        AddChild(okay_);
    ShowLastDeck();
    UpdateGadgets("");
}

void DeckSelectionWindow::OpenFor(const PendingJoin& join, const GUIObject& area)
{
    Join = join;
    RedrawRegion();
    Width = 400;
    Height = 3 * MedFont->LineHeight + 15;
    CentreIn(area, *this);
    ShowLastDeck();
    UpdateGadgets(GameTypeDescription(int(join.Type)));
    ShowInFront(Parent, this);
    TakeKeyboard();
}

void DeckSelectionWindow::UpdateGadgets(std::string_view format_name)
{
    theme_list_->Clear();
    theme_files_.clear();
    const bool is_theme = format_name.find("Theme") != format_name.npos;
    if (is_theme) {
        const std::string set(format_name.substr(0, format_name.find(" Theme")));
        const std::string folder = ThemeDecksFolder + set + "/";
        for (const std::string& file : FindMatchingFileNames(folder + "*.dec")) {
            theme_list_->AddItem(MarkupOf(file.substr(0, file.rfind('.') + 1)));
            theme_files_.push_back(folder + file);
        }
    }
    theme_files_.empty() ? theme_list_->Disable() : theme_list_->Enable();
    is_theme ? name_->Disable() : name_->Enable();
    is_theme ? browse_->Disable() : browse_->Enable();
    Redraw();
}

void DeckSelectionWindow::ShowName(std::string_view file)
{
    name_->Set(MarkupOf(file));
    Redraw();
}

void DeckSelectionWindow::ShowLastDeck()
{
    ShowName(LastDeckLoaded);
}

void DeckSelectionWindow::RememberName() const
{
    LastDeckLoaded = PlainText(name_->Text());
}

std::string DeckSelectionWindow::ChosenFile(int message) const
{
    if (!theme_files_.empty())
        return theme_files_[size_t(theme_list_->GetSelectedValue())];
    if (message == MessageDeckBrowse || name_->Flags & FlagDisabled)
        return "";
    return PlainText(name_->Text());
}

void DeckSelectionWindow::LayoutChildren()
{
    const int right = Width - (okay_ ? okay_->Width : 0) - 10; // of field and button, or the list
    name_->Y = Height - bottom_margin - name_->Height;
    name_->Width = right - left_margin - browse_->Width;
    browse_->X = name_->X + name_->Width + gap;
    browse_->Y = name_->Y + (name_->Height - browse_->Height) / 2;
    if (okay_) {
        okay_->X = browse_->X + browse_->Width + gap;
        okay_->Y = browse_->Y;
    }
    theme_list_->Y = name_->Y;
    theme_list_->Width = right + 2 - left_margin;
    GUIFramedWindow::LayoutChildren();
}

// The choice of a theme deck stays here: it changes nothing for a form around this window.
bool DeckSelectionWindow::HandleMessage(const GUIMessage& message)
{
    GUIMessage news = message;
    news.P4 = static_cast<GUIObject*>(this);
    if (message.Code == MessageEnter)
        news.Code = MessageDeckChosen;
    else if (message.Code == MessageCloseWindow)
        news.Code = MessageDeckSelectionClosed;
    else if (message.Code != MessageDeckChosen && message.Code != MessageDeckBrowse)
        return false;
    Send(Target ? Target.Get() : Parent, news);
    return true;
}
