#include "gui/buttons.h"

#include "base/localised_text.h"
#include "base/text.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/default_fonts.h"
#include "gui/default_textures.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"
#include "gui/toolkit_sounds.h"
#include "gui/web_pages.h"

#include <algorithm>
#include <optional>

namespace {

constexpr size_t label_size = 32; // bytes, with its end

struct StyleLook {
    const char* Pictures;
    TextureMap* Icon = nullptr;
    const char* Help = "";
};

StyleLook LookOf(ButtonStyle style)
{
    switch (style) {
    case ButtonStyle::Plain:
        break;
    case ButtonStyle::Okay:
        return {"buttons/btn03", DefaultButtonIconOkay, "OK"};
    case ButtonStyle::Cancel:
        return {"buttons/btn04", DefaultButtonIconCancel, "Cancel"};
    case ButtonStyle::Help:
        return {"buttons/btn02", DefaultButtonIconHelp, "Help"};
    case ButtonStyle::Green:
        return {"buttons/btn03"};
    case ButtonStyle::Red:
        return {"buttons/btn04"};
    case ButtonStyle::Yes:
        return {"buttons/btn03", DefaultButtonIconYes, "Yes"};
    case ButtonStyle::No:
        return {"buttons/btn04", DefaultButtonIconNo, "No"};
    }
    return {"buttons/btn01"};
}

} // namespace

GUIButton::GUIButton(
    int x, int y, int w, int h, std::string_view label, ButtonDrawMode mode, int message,
    TextureMap* up, TextureMap* down, int* bound)
    : GUIObject(x, y, w < 0 ? up->Width : w, h < 0 ? up->Height : h),
      Label(FitText(label, label_size).Text), Message(message), Bound(bound),
      DrawMode(mode), Textures{up, down}
{
    Font = MedFont;
    if (!up || up->Attributes & TextureTransparent ||
        (down && down->Attributes & TextureTransparent))
        Flags |= FlagTransparent;
}

GUIButton::GUIButton(
    int x, int y, int w, std::string_view label, int message, ButtonStyle style, int* bound)
    : GUIButton(
          x, y, std::max(w, 0), 0, label, ButtonDrawMode::Pieces, message, nullptr, nullptr, bound)
{
    const StyleLook look = LookOf(style);
    for (int i = 0; i < 6; ++i)
        Textures[i] = CurGfxDevice->LoadTexture(
            std::string(look.Pictures) + "lcr"[i % 3] + "ud"[i / 3] + ".tga");
    if (w < 0)
        Width = Textures[3]->Width + Textures[4]->Width + Textures[5]->Width;
    Height = Textures[0]->Height;
    Icon = look.Icon;
    HelpString = look.Help;
    if (style == ButtonStyle::Cancel)
        Sound = "sounds/cancel.wav";
}

GUIButton::GUIButton(
    int x, int y, int w, int h, std::string_view label, int message, const Colour& fill, int* bound)
    : GUIButton(x, y, w, h, label, ButtonDrawMode::Colour, message, nullptr, nullptr, bound)
{
    FillColour = fill;
    Flags = FlagFramed;
}

bool GUIButton::IsPressed() const
{
    return pointer_inside_ && MouseOwner == this;
}

void GUIButton::Draw(int x, int y)
{
    x += X;
    y += Y;
    const bool pressed = IsPressed();
    const bool greyed = Flags & FlagDisabled && Flags & FlagNoDisabledShade;

    if (ShadowDepth > 0 && !pressed)
        DrawShadow(x, y, Width, Height, ShadowDepth);
    if (!greyed)
        DrawBackground(x, y, pressed);
    else if (Textures[0])
        CurGfxDevice->DarkenRectWithTransparency(x, x + Width - 1, y, y + Height - 1, Textures[0]);
    if (!State && Flags & FlagDarkenWhenOff)
        CurGfxDevice->DarkenRect(x, y, Width, Height);
    if (LeftCap && RightCap) {
        CurGfxDevice->CopyTMap(x, y, LeftCap);
        CurGfxDevice->CopyTMap(x + Width - RightCap->Width, y, RightCap);
    }
    DrawLabel(x, y, pressed, greyed);

    if (Flags & FlagFramed)
        pressed ? DrawRecessedBox(2) : DrawRaisedBox(2);
    else if (pressed && (DrawMode == ButtonDrawMode::Texture || DrawMode == ButtonDrawMode::Colour))
        CurGfxDevice->LightenRect(x, y, Width, Height);
    if (!(Flags & FlagHideChildren))
        DrawChildren(x, y);
}

void GUIButton::DrawBackground(int x, int y, bool pressed) const
{
    const int right = x + Width - 1, bottom = y + Height - 1;
    switch (DrawMode) {
    case ButtonDrawMode::Nothing:
        break;
    case ButtonDrawMode::Texture:
    case ButtonDrawMode::TwoTextures:
        if (TextureMap* texture = Textures[pressed && DrawMode == ButtonDrawMode::TwoTextures])
            CurGfxDevice->TmapBlit(x, right, y, bottom, texture);
        break;
    case ButtonDrawMode::Colour:
        CurGfxDevice->ClearRegion(
            FillColour.Red, FillColour.Green, FillColour.Blue, x, y, right, bottom);
        break;
    case ButtonDrawMode::Pieces: {
        const size_t first = pressed ? 3 : 0;
        TextureMap *left_end = Textures[first], *middle = Textures[first + 1];
        TextureMap* right_end = Textures[first + 2];
        const int middle_x = x + left_end->Width, end_x = x + Width - right_end->Width;
        CurGfxDevice->CopyTMap(x, y, left_end);
        CurGfxDevice->TmapBlit(middle_x, end_x - 1, y, y + middle->Height - 1, middle);
        CurGfxDevice->CopyTMap(end_x, y, right_end);
        break;
    }
    }
}

void GUIButton::DrawLabel(int x, int y, bool pressed, bool greyed) const
{
    const bool sunk = pressed && DrawMode == ButtonDrawMode::Pieces;
    std::optional<NarrowClip> within_edge;
    if (sunk)
        within_edge.emplace(x, y, x + Width, y + Height - 5);

    if (!Label.empty()) {
        int offset = 0;
        if (pressed && DrawMode == ButtonDrawMode::TwoTextures)
            offset = 1;
        else if (sunk || (pressed && Flags & FlagFramed))
            offset = 2;
        Font2& font = TextFont();
        const std::string text = GetString(Label);
        const int indent = LabelIcon ? LabelIcon->Width : 0;
        const int left = x + (Width - indent - font.TextWidth(text)) / 2 + offset;
        if (LabelIcon)
            CurGfxDevice->CopyTMap(left, y + (Height - LabelIcon->Height) / 2 + offset, LabelIcon);
        font.PrintF(
            left + indent, y + (Height - font.LineHeight) / 2 + offset, "%s@Z%s",
            greyed ? "@A" : "@W", text);
    } else if (Icon) {
        const int offset = sunk ? 2 : 0;
        CurGfxDevice->CopyTMap(
            x + (Width - Icon->Width) / 2 + offset, y + (Height - Icon->Height) / 2 + offset, Icon);
    }
}

void GUIButton::DoButtonEvent(ButtonEventType type, int x, int y, unsigned)
{
    switch (type) {
    case ButtonEventType::LeftDoubleClick:
        if (IgnoresDoubleClicks)
            break;
        [[fallthrough]];
    case ButtonEventType::LeftPress:
        MouseOwner = this;
        pointer_inside_ = HitTest(x + X, y + Y);
        Flags |= FlagPressed;
        SetGUITickPeriod(TickPeriodWhileHeld);
        RedrawRegion();
        break;
    case ButtonEventType::LeftRelease:
        Flags &= ~FlagPressed;
        if (MouseOwner != this)
            break;
        MouseOwner = nullptr;
        SetGUITickPeriod(GUITickPeriod);
        RedrawRegion();
        if (pointer_inside_ && !IsHidden()) // which may have happened since the press
            Click();
        break;
    case ButtonEventType::RightPress:
        Send(Parent, {.Code = MessageButtonRightClicked, .P3 = this});
        break;
    case ButtonEventType::RightRelease:
        break;
    }
}

void GUIButton::Click()
{
    if (Sound)
        GUIPlaySound(Sound);
    State = !State;
    if (Bound)
        *Bound = State;
    if (Message)
        Send(Parent, {.Code = Message, .P1 = State, .P3 = this});
}

void GUIButton::DoMouseMovement(int x, int y, unsigned)
{
    const bool inside = HitTest(x + X, y + Y);
    if (!inside)
        Flags &= ~FlagPressed; // an arrow that the pointer leaves no longer repeats
    if (inside != pointer_inside_)
        RedrawRegion();
    pointer_inside_ = inside;
}

void GUIButton::LetGo(int x, int y)
{
    pointer_inside_ = false; // so that it isn't clicked
    GUIObject::LetGo(x, y);
}

void GUIButton::Leaving()
{
    if (MouseOwner == this)
        SetGUITickPeriod(GUITickPeriod);
    GUIObject::Leaving();
}

void GUIButton::Disable()
{
    RedrawRegion(); // while that still has an effect
    GUIObject::Disable();
}

void GUIButton::Enable()
{
    GUIObject::Enable();
    RedrawRegion();
}

GUIButton* NewArrowButton(TextureMap* picture, int message)
{
    auto* const arrow = new GUIButton(0, 0, -1, -1, "", ButtonDrawMode::Texture, message, picture);
    arrow->TickPeriodWhileHeld = 100;
    return arrow;
}

GUIToggleButton::GUIToggleButton(
    int x, int y, int w, int h, int message, TextureMap* off, TextureMap* pressed, TextureMap* on,
    int* bound)
    : GUIButton(x, y, w, h, "", ButtonDrawMode::TwoTextures, message, off, pressed, bound), on_(on)
{
    State = IsOn();
}

GUIToggleButton::GUIToggleButton(int x, int y, int message, int* bound)
    : GUIToggleButton(x, y, -1, -1, message, checkbtn0, checkbtn1, checkbtn2, bound)
{
}

void GUIToggleButton::Draw(int x, int y)
{
    x += X;
    y += Y;
    const bool on = IsOn(), pressed = IsPressed();
    TextureMap* const picture = Bound && on ? on_ : Textures[on != pressed];
    if (picture)
        CurGfxDevice->CopyTMap(x, y, picture);

    if (Flags & FlagFramed) {
        const bool recessed = Flags & FlagFrameShowsPress ? pressed : !on;
        recessed ? DrawRecessedBox(2) : DrawRaisedBox(2);
    } else if (Flags & (on ? FlagDarkenWhenOn : FlagDarkenWhenOff)) {
        CurGfxDevice->DarkenRect(x, y, Width, Height);
    }
    if (!(Flags & FlagHideChildren))
        DrawChildren(x, y);
}

void GUIToggleButton::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    GUIButton::DoButtonEvent(type, x, y, modifiers);
    if (type == ButtonEventType::LeftRelease && !IsDestroyed())
        Send(Parent, {.Code = MessageToggleReleased, .P4 = this});
}

void GUIToggleButton::Click()
{
    State = IsOn();
    GUIButton::Click();
}

GUIHelpButton::GUIHelpButton(int x, int y, int w, std::string_view page)
    : GUIButton(x, y, w, "", 0, ButtonStyle::Help),
      page_(page.empty() ? "file:webhelp/tabofc.htm" : page)
{
}

void GUIHelpButton::Click()
{
    ShowURL(page_);
}

GUIButton* AddAButton(int x, int y, int w, int message, StandardButton button)
{
    if (button == StandardCancel || button == StandardOkay)
        return new GUIButton(
            x, y, w, "", message,
            button == StandardCancel ? ButtonStyle::Cancel : ButtonStyle::Okay);

    constexpr int padding = 8;
    constexpr struct {
        const char *Caption, *Icon;
    } looks[] = {
        {"New", "buttons/icnnew.tga"},          {"Save", "buttons/icnsave.tga"},
        {"Save As", "buttons/icnsavas.tga"},    {"Load", "buttons/icnload.tga"},
        {"Statistics", "buttons/icnstats.tga"},
    };
    const auto [caption, icon] = looks[button - StandardNew];
    auto* const made = new GUIButton(x, y, w, caption, message);
    made->LabelIcon = CurGfxDevice->LoadTexture(icon);
    if (w < 0)
        made->Width = made->LabelIcon->Width + MedFont->TextWidth(GetString(caption)) + 2 * padding;
    return made;
}

GUIButton* AddAHelpButton(int x, int y, int w, std::string_view page)
{
    return new GUIHelpButton(x, y, w, page);
}
