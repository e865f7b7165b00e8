#include "gui/form_layout.h"

#include "base/localised_text.h"
#include "gfx/font2.h"
#include "gui/default_fonts.h"
#include "gui/focus.h"

void ShowInFront(GUIObject* parent, GUIObject* window)
{
    if (!window->Parent)
        parent->AddChild(window);
    window->Enable();
    window->BringToFront();
    window->ComeIntoSight();
    window->LayoutChildren();
    window->RedrawRegion();
}

void HideWindow(GUIObject* window)
{
    if (!window)
        return;
    window->RedrawRegion();
    window->Disable();
    TakeKeyboardFromHidden();
}

void CentreIn(const GUIObject& area, GUIObject& window)
{
    window.X = (area.Width - window.Width) / 2;
    window.Y = (area.Height - window.Height) / 2;
}

void PlaceButtons(
    const GUIObject& window, std::initializer_list<GUIObject*> buttons, ButtonSpacing spacing)
{
    int right = window.Width - window.RightBorder - spacing.Right;
    for (GUIObject* button : buttons) {
        button->X = right - button->Width;
        button->Y = window.Height - window.BottomBorder - spacing.Bottom - button->Height;
        right = button->X - spacing.Between;
    }
}

void PlaceFieldAbove(const GUIObject& window, GUIObject& field, int indent, const GUIObject& below)
{
    constexpr int gap = 4;
    field.X = window.LeftBorder + indent;
    field.Width = window.Width - window.RightBorder - gap - field.X;
    field.Height = MedFont->LineHeight + 5;
    field.Y = below.Y - gap - field.Height;
}

void DrawLabel(int x, int y, const GUIObject& field, std::string_view label, int distance)
{
    const std::string text = GetString(label);
    MedFont->Print(
        x + field.X - distance - MedFont->TextWidth(text),
        y + field.Y + (field.Height - MedFont->LineHeight) / 2, text);
}
