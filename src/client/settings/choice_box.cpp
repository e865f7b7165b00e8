#include "client/settings/choice_box.h"

#include "gfx/gfx_device.h"
#include "gui/default_textures.h"

ChoiceBox::ChoiceBox(int x, int y, int message, std::function<bool()> is_checked)
    : GUIButton(x, y, -1, -1, "", ButtonDrawMode::TwoTextures, message, checkbtn0, checkbtn1),
      IsChecked(std::move(is_checked))
{
}

void ChoiceBox::Draw(int x, int y)
{
    CurGfxDevice->CopyTMap(x + X, y + Y, IsChecked() ? checkbtn2 : Textures[IsPressed()]);
}
