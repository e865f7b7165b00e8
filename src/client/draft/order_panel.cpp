#include "client/draft/order_panel.h"

#include "base/localised_text.h"
#include "card_views/card_pictures.h"
#include "client/draft/draft_window.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/fonts.h"

#include <algorithm>

namespace {

class StackWindow : public GUIBackdropWindow {
public:
    StackWindow() : GUIBackdropWindow(CurGfxDevice->LoadTexture(CardBackName), 0, 0)
    {
        Flags |= FlagStretchTexture | FlagTransparent;
    }

    void DoButtonEvent(ButtonEventType type, int, int, unsigned) override
    {
        if (type == ButtonEventType::LeftDoubleClick)
            Send(Parent->Parent, {DraftWindow::MessageDraftShowPicks, false});
    }
};

GUIButton* NewButton(std::string_view label, DraftWindow::Message message, std::string_view help)
{
    constexpr int width = 85;
    auto* const button = new GUIButton(0, 0, width, label, message);
    button->HelpString = GetString(help);
    return button;
}

void PrintOn(const GUIObject& window, const std::string& text)
{
    Font2& font = *CardTextRenderingFonts[0];
    const TextExtent size = font.TextSize(text);
    PrintLabel(
        font, window.AbsoluteX() + (window.Width - size.Width) / 2,
        window.AbsoluteY() + (window.Height - size.Height) / 2, text);
}

void ShowIf(GUIObject& window, bool shown)
{
    shown ? window.Enable() : window.Disable();
}

} // namespace

DraftOrderWindow::DraftOrderWindow(
    const DraftState& state, std::array<int, 2> later_packs, DraftCardWindow* large_view)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("icons/menublue.tga"), 0, 0),
      SecondPack(new DraftCardWindow(large_view)), ThirdPack(new DraftCardWindow(large_view)),
      Stack(new StackWindow), state_(state),
      resign_(NewButton("Resign", DraftWindow::MessageDraftResign, "Resign from Tournament")),
      picks_(NewButton("Picks", DraftWindow::MessageDraftShowPicks, "View Drafted Cards"))
{
    SecondPack->ShowCard(later_packs[0]);
    ThirdPack->ShowCard(later_packs[1]);
    for (GUIObject* child :
         std::initializer_list<GUIObject*>{resign_, picks_, Stack, ThirdPack, SecondPack}) {
        AddChild(child);
    }
    // A pack has a shape of its own, around which the panel shows.
    SecondPack->Flags |= FlagTransparent;
    ThirdPack->Flags |= FlagTransparent;
}

int DraftOrderWindow::PacksToShow() const
{
    if (state_.Rochester)
        return state_.PacksLeft > 0 ? 1 : 0;
    return std::max(2 - state_.PicksMade / CardsInAPack, 0);
}

void DraftOrderWindow::LayoutChildren()
{
    resign_->X = Width - resign_->Width - 4;
    resign_->Y = picks_->Y = Height - resign_->Height - 4;
    picks_->X = resign_->X - picks_->Width - 3;

    // A pack takes six tenths of the height above the buttons, or less where it would be too wide.
    const int free = std::max(Height - resign_->Height - 6, 0);
    int width, height, parts = 10;
    do {
        height = free / parts++ * 6;
        width = height * CardPlace::UnitsAcross / CardPlace::UnitsDown;
    } while (width > Width);

    const int packs = PacksToShow();
    const int spare_x = Width - width, spare_y = free - height, share = packs == 2 ? 2 : 3;
    ThirdPack->PlaceAt({spare_x / share, spare_y / share, width, height});
    SecondPack->PlaceAt(
        {(spare_x - ThirdPack->X) / 3, (spare_y - ThirdPack->Y) / 3, width, height});
    ShowIf(*ThirdPack, packs >= 1);
    ShowIf(*SecondPack, packs == 2);

    constexpr int margin = 8;
    const int stack_width = width * 4 / 5, stack_height = height * 4 / 5;
    Stack->PlaceAt(
        {Width - stack_width - margin, free - stack_height - margin, stack_width, stack_height});
    ShowIf(*Stack, state_.PicksMade > 0);

    GUIBackdropWindow::LayoutChildren();
    Redraw();
}

void DraftOrderWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    if (state_.PicksMade > 0)
        PrintOn(*Stack, std::to_string(state_.PicksMade));
    if (state_.Rochester && state_.PacksLeft > 0)
        PrintOn(*ThirdPack, SPrintF("@Y@Z%d", state_.PacksLeft));
}

bool DraftOrderWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != DraftWindow::MessageDraftResign &&
        message.Code != DraftWindow::MessageDraftShowPicks)
        return false;
    return Send(Parent, {message.Code, true});
}
