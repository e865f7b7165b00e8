#include "gallery/control_pages.h"

#include "gallery/panels.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/default_textures.h"

#include <array>

namespace {

// Puts controls beside each other, under a caption.
void AddRow(
    GUIObject* panel, int y, const char* caption, std::initializer_list<GUIObject*> controls)
{
    panel->AddChild(new Caption(16, y, caption));
    int x = 16;
    for (GUIObject* control : controls) {
        control->X = x;
        control->Y = y + 20;
        panel->AddChild(control);
        x += control->Width + 10;
    }
}

GUIButton* Changed(GUIButton* button, uint32_t flags, int state = 0)
{
    button->Flags |= flags;
    button->State = state;
    return button;
}

GUIButton* CappedButton()
{
    auto* const button = new GUIButton(
        0, 0, 100, 28, "Capped", ButtonDrawMode::Texture, 0,
        CurGfxDevice->LoadTexture("buttons/btn02cu.tga"));
    button->LeftCap = CurGfxDevice->LoadTexture("buttons/btn02lu.tga");
    button->RightCap = CurGfxDevice->LoadTexture("buttons/btn02ru.tga");
    return button;
}

} // namespace

void FillWithButtons(GUIObject& page)
{
    static std::array<int, 2> checked;
    checked = {0, 1};
    TextureMap* const blue = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    const auto text = [](const char* label, ButtonStyle style = ButtonStyle::Plain) {
        return new GUIButton(0, 0, 100, label, 0, style);
    };
    const auto textured = [&] {
        return new GUIButton(0, 0, 100, 24, "Textured", ButtonDrawMode::Texture, 0, blue);
    };
    const auto toggle = [](uint32_t flags, int state) {
        return Changed(
            new GUIToggleButton(
                0, 0, -1, -1, 0, DefaultUpArrowTexture, DefaultDnArrowTexture, nullptr, nullptr),
            flags, state);
    };

    GUIObject* const panel = AddPanel(page, "backgrnd/menupop.tga", 20, 16, 600, 300);
    AddRow(
        panel, 8, "Text buttons",
        {text("Plain"), text("Green", ButtonStyle::Green), text("Red", ButtonStyle::Red)});
    AddRow(
        panel, 66, "With a meaning",
        {text("", ButtonStyle::Okay), text("", ButtonStyle::Cancel), text("", ButtonStyle::Yes),
         text("", ButtonStyle::No), new GUIHelpButton(0, 0, 100)});
    AddRow(
        panel, 124, "Others",
        {textured(), Changed(textured(), FlagFramed),
         new GUIButton(0, 0, 100, 24, "Coloured", 0, {128, 128, 128}), CappedButton(),
         NewArrowButton(DefaultLeftArrowTexture, 0), NewArrowButton(DefaultRightArrowTexture, 0)});
    AddRow(
        panel, 182, "Disabled",
        {Changed(text("Text"), FlagDisabled | FlagShowDisabled),
         Changed(textured(), FlagDisabled | FlagShowDisabled),
         Changed(textured(), FlagDisabled | FlagShowDisabled | FlagNoDisabledShade)});
    AddRow(
        panel, 240, "Check boxes and other toggle buttons",
        {new GUIToggleButton(0, 0, 0, &checked[0]), new GUIToggleButton(0, 0, 0, &checked[1]),
         toggle(0, 0), toggle(0, 1), toggle(FlagFramed, 0), toggle(FlagFramed, 1),
         toggle(FlagDarkenWhenOff, 0), toggle(FlagDarkenWhenOff, 1)});
}
