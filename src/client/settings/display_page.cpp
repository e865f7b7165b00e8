#include "client/settings/display_page.h"

#include "client/main_window.h"
#include "client/settings/card_picker.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "gui/slide_bar.h"
#include "gui/toolkit_messages.h"
#include "preferences/backgrounds.h"
#include "preferences/preferences.h"

namespace {

using Prefs = RestorablePrefs;

constexpr int layout_changed = MessageDisplayPreferencesChanged;

constexpr PreferenceSwitch switches[] = {
    {"Creatures above lands", &Prefs::CreaturesAboveLands, layout_changed},
    {"Automatically resize cards", &Prefs::AutoResizeCards, layout_changed},
    {"Show enchanted permanent on top", &Prefs::EnchantedOnTop, layout_changed},
    {"Group noncreature permanents", &Prefs::GroupNoncreatures, layout_changed},
    {"Shade keywords and show definitions", &Prefs::ShadeKeywords, MessageKeywordShadingChanged},
    {"Show English card text", &Prefs::ShowEnglishCardText, layout_changed},
    {"Show flavor text", &Prefs::ShowFlavorText, MessageCardTextsChanged},
    {"Show Oracle text", &Prefs::ShowOracleText, MessageCardTextsChanged},
    {"Use abbreviations on small cards", &Prefs::UseAbbreviations, MessageCardTextsChanged},
    {"Allow very small font for card text", &Prefs::AllowTinyCardFont, MessageCardFontChanged},
    {"Use small font for spreadsheets", &Prefs::SmallSpreadsheetFont,
     MessageSpreadsheetFontChanged},
};

// The options fill the page's top. Below them stand the two play areas, and then the deck editor.
constexpr int page_width = 568;
constexpr int options_height = 270, play_area_height = 100;
constexpr int deck_editor_width = 200, deck_editor_height = 54;

constexpr int slider_x = 440, slider_y = 207, slider_width = 90, slider_height = 16;
constexpr int longest_delay = 8;

// A raised part of the page, with labels. What its controls say goes on to the page.
class Panel : public GUIBackdropWindow {
public:
    Panel(TextureMap* tile, int x, int y, int w, int h) : GUIBackdropWindow(tile, x, y)
    {
        Width = w;
        Height = h;
        Flags |= FlagRaisedBevel;
    }

    void AddLabel(Font2* font, int x, int y, const char* text)
    {
        labels_.push_back({font, x, y, text});
    }

    void DrawChildren(int x, int y) override
    {
        GUIBackdropWindow::DrawChildren(x, y);
        for (const Label& label : labels_)
            label.Font->PrintF(x + label.X, y + label.Y, "@z%s", label.Text);
    }

protected:
    bool HandleMessage(const GUIMessage& message) override { return Send(Parent, message); }

private:
    struct Label {
        Font2* Font;
        int X, Y;
        const char* Text;
    };
    std::vector<Label> labels_;
};

class BackgroundPrefImage : public GUIGroupWindow {
public:
    BackgroundPrefImage(int x, int y) : GUIGroupWindow(x, y, 260, 100) { ShadowDepth = 6; }

    void Draw(int x, int y) override
    {
        if (BackgroundImages.empty())
            return;
        const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
        DrawShadow(left, top, Width, Height, ShadowDepth);
        const NarrowClip inside(left, top, right, bottom);
        TileTexture(LoadBackground(GlobalPrefs.BackgroundName), left, top, right, bottom);
    }
};

Panel* NewOptionsPanel(TextureMap* tile)
{
    auto* const panel = new Panel(tile, 0, 0, page_width, options_height);
    Font2* const font = CardTextRenderingFonts[1];
    for (int y = 10; const PreferenceSwitch& row : switches) {
        panel->AddChild(new GUIToggleButton(8, y, row.Message, &(GlobalPrefs.*row.Field)));
        panel->AddLabel(font, 30, y, row.Label);
        y += font->LineHeight * 13 / 10 - 1;
    }

    panel->AddLabel(MedFont, 268, 6, "Background");
    panel->AddChild(NewPictureButton(252, 70, "prefs/smllaro.tga", MessagePreviousBackground));
    panel->AddChild(NewPictureButton(532, 70, "prefs/smlraro.tga", MessageNextBackground));
    panel->AddChild(new BackgroundPrefImage(268, 28));

    panel->AddLabel(MedFont, 242, 180, "Size of Cards in Hand");
    panel->AddChild(new CardSizeSelectionWindow(
        PickerKind::CardSize, 270, slider_y - 25, GlobalPrefs.HandCardSize, layout_changed));

    panel->AddLabel(MedFont, slider_x - 40, 180, "Pop-Up Card Text Delay");
    panel->AddLabel(SmallFont, slider_x - 15, slider_y + 22, "Shorter");
    panel->AddLabel(SmallFont, slider_x + slider_width - 29, slider_y + 22, "Longer");
    return panel;
}

Panel* NewPlayAreaPanel(
    TextureMap* tile, int x, const char* title, int32_t& size, int32_t& lands, int32_t& tapped)
{
    auto* const panel = new Panel(tile, x, options_height, page_width / 2, play_area_height);
    panel->AddLabel(MedFont, 4, 4, title);

    // Each picker reaches over the one before it, which must stay in front.
    const struct {
        const char* Label;
        int LabelY;
        PickerKind Kind;
        int PickerY;
        int32_t& Choice;
    } rows[] = {
        {"Card Size", 28, PickerKind::CardSize, -12, size},
        {"Land Arrangement", 55, PickerKind::LandArrangement, 23, lands},
        {"Tapped Cards", 82, PickerKind::TappedCards, 46, tapped},
    };
    for (const auto& row : rows) {
        panel->AddLabel(SmallFont, 28, row.LabelY, row.Label);
        panel->AddChild(
            new CardSizeSelectionWindow(row.Kind, 170, row.PickerY, row.Choice, layout_changed));
    }
    return panel;
}

Panel* NewDeckEditorPanel(TextureMap* tile)
{
    auto* const panel = new Panel(
        tile, 0, options_height + play_area_height, deck_editor_width, deck_editor_height);
    panel->AddLabel(MedFont, 5, 2, "Deck Editor / Deck Builder");
    panel->AddLabel(SmallFont, 5, 32, "Card Size");
    panel->AddChild(new CardSizeSelectionWindow(
        PickerKind::CardSize, 70, -4, GlobalPrefs.DeckEditorCardSize,
        MessageDeckEditorCardSizeChanged));
    return panel;
}

} // namespace

PreferencesWindow::PreferencesWindow()
    : SettingsPageWindow("icons/idisplay.tga", "file:webhelp/display_prefs.htm"),
      options_(NewOptionsPanel(Texture))
{
    Prefs& prefs = GlobalPrefs;
    AddChild(options_);
    AddChild(NewPlayAreaPanel(
        Texture, 0, "Your cards in play", prefs.MyCardSize, prefs.MyLandArrangement,
        prefs.MyTappedCards));
    AddChild(NewPlayAreaPanel(
        Texture, page_width / 2, "Other players' cards in play", prefs.OthersCardSize,
        prefs.OthersLandArrangement, prefs.OthersTappedCards));
    AddChild(NewDeckEditorPanel(Texture));
}

// The slider is the one control that keeps its own value.
void PreferencesWindow::RestoreSettings()
{
    Destroy(delay_slider_);
    delay_slider_ = new GUIHorizontalSlideBar(
        this, slider_x, slider_y, slider_width, slider_height, 0, longest_delay,
        GlobalPrefs.HelpDelay);
    options_->AddChild(delay_slider_);
}

bool PreferencesWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageSlideMoved:
        GlobalPrefs.HelpDelay = int32_t(message.P1);
        return true;
    case MessageDeckEditorCardSizeChanged:
        return message.P1 && Send(MainWindow, {.Code = message.Code});
    case MessageDisplayPreferencesChanged:
    case MessageKeywordShadingChanged:
    case MessageCardTextsChanged:
    case MessageCardFontChanged:
    case MessageSpreadsheetFontChanged:
    case MessageNextBackground:
    case MessagePreviousBackground:
        return Send(MainWindow, {.Code = message.Code});
    default:
        return SettingsPageWindow::HandleMessage(message);
    }
}
