#include "client/settings/card_picker.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/fonts.h"
#include "gui/painting.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

constexpr int width = 120, height = 50;

enum class Look {
    Upright,
    Lying,
    Label, // the mark of a tapped card that stays upright
};

struct Picture {
    int Choice;
    int X, Rise; // how far its top is above the picker's lower edge
    int Width = 12, Height = 15;
    Look Shows = Look::Upright;
};

struct Choices {
    std::vector<Picture> Pictures; // from back to front
    std::vector<int> Bounds;       // where the clicks for the second and each later choice begin
};

// clang-format off
const Choices choices_by_kind[] = {
    // Card sizes
    {{{0, 0, 10, 8, 10}, {1, 16, 15, 12, 15}, {2, 36, 19, 15, 19}, {3, 59, 23, 18, 23}},
     {8, 28, 51}},
    // Lands side by side, fanned out and piled up
    {{{0, 0, 21}, {0, 14, 21}, {0, 28, 21},
      {1, 48, 23}, {1, 51, 20}, {1, 54, 17},
      {2, 75, 23}, {2, 75, 20}, {2, 75, 17}},
     {42, 75}},
    // Tapped cards turned and upright
    {{{0, 0, 14, 15, 12, Look::Lying}, {1, 46, 16}, {1, 59, 15, 42, 13, Look::Label}},
     {46}},
};
// clang-format on

void DrawPicture(const Picture& picture, int x, int y)
{
    const int right = x + picture.Width - 1, bottom = y + picture.Height - 1;
    if (picture.Shows == Look::Label) {
        const NarrowClip strip(x, y, right, bottom);
        TileTexture(CurGfxDevice->LoadTexture("backgrnd/galvtile.tga"), x, y, right, bottom);
        TextBoxFont->Print(x + 2, y - 1, "@KTapped");
        return;
    }
    const char* const name =
        picture.Shows == Look::Lying ? "prefs/lilcrd2.tga" : "prefs/lilcrd1.tga";
    CurGfxDevice->TmapBlit(x, right, y, bottom, CurGfxDevice->LoadTexture(name));
}

} // namespace

CardSizeSelectionWindow::CardSizeSelectionWindow(
    PickerKind kind, int x, int y, int32_t& selection, int message)
    : GUIGroupWindow(x, y, width, height), Kind(kind), Selection(selection), message_(message)
{
}

void CardSizeSelectionWindow::Draw(int x, int y)
{
    for (const Picture& picture : choices_by_kind[size_t(Kind)].Pictures) {
        const int left = x + X + picture.X, top = y + Y + Height - picture.Rise;
        DrawPicture(picture, left, top);
        if (picture.Choice != Selection)
            CurGfxDevice->DarkenRect25Percent(left, top, picture.Width, picture.Height);
    }
}

void CardSizeSelectionWindow::DoButtonEvent(ButtonEventType type, int x, int, unsigned)
{
    if (type != ButtonEventType::LeftRelease)
        return;
    const std::vector<int>& bounds = choices_by_kind[size_t(Kind)].Bounds;
    const int choice = int(std::ranges::upper_bound(bounds, x) - bounds.begin());
    const bool changed = std::exchange(Selection, choice) != choice;
    RedrawRegion();
    Send(Parent, {.Code = message_, .P1 = changed});
}
