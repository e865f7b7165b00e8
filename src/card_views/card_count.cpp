#include "card_views/card_count.h"

#include "card_views/card_frames.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/default_fonts.h"

void DrawCardCount(const CardPlace& place, const std::string& count)
{
    constexpr int padding = 3;
    const int width = MedFont->TextWidth(count) + 2 * padding, height = MedFont->LineHeight;
    const CardBox art = place.Box(NormalCardLayout.Art);
    const int x = art.Right + 1 - width, y = art.Bottom + 1 - height;
    CurGfxDevice->ClearRegion(30, 34, 42, x, y, art.Right, art.Bottom);
    MedFont->Print(x + padding, y, "@Y" + count);
}
