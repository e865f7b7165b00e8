#include "gui/toolkit_textures.h"

#include "gfx/gfx_device.h"
#include "gui/default_textures.h"

void LoadToolkitTextures()
{
    const struct {
        TextureMap*& Texture;
        const char* File;
    } textures[] = {
        {DefaultLeftBorder, "borders/lside.tga"},
        {DefaultRightBorder, "borders/rside.tga"},
        {DefaultTopBorder, "borders/top.tga"},
        {DefaultBottomBorder, "borders/bottom.tga"},
        {DefaultULCornerTexture, "borders/cornerul.tga"},
        {DefaultURCornerTexture, "borders/cornerur.tga"},
        {DefaultLLCornerTexture, "borders/cornerll.tga"},
        {DefaultLRCornerTexture, "borders/cornerlr.tga"},
        {DefaultDragBarTexture, "borders/ttlbar.tga"},
        {DefaultCloseGadgetTexture, "deckedit/closebt1.tga"},
        {DefaultMinGadgetTexture, "deckedit/minibt1.tga"},

        {DefaultButtonIconOkay, "buttons/icnok.tga"},
        {DefaultButtonIconCancel, "buttons/icncancl.tga"},
        {DefaultButtonIconHelp, "buttons/icnhelp.tga"},
        {DefaultButtonIconYes, "buttons/icnyes.tga"},
        {DefaultButtonIconNo, "buttons/icnno.tga"},
        {checkbtn0, "icons/button01.tga"},
        {checkbtn1, "icons/button02.tga"},
        {checkbtn2, "icons/button03.tga"},

        {DefaultUpArrowTexture, "deckedit/arrowup.tga"},
        {DefaultDnArrowTexture, "deckedit/arrowdn.tga"},
        {DefaultLeftArrowTexture, "deckedit/arrowlft.tga"},
        {DefaultRightArrowTexture, "deckedit/arrowrt.tga"},
        {DefaultScrollSliderTexture, "deckedit/scrollm.tga"},
        {TabListLeftArrowTexture, "icons/tabarowl.tga"},
        {TabListRightArrowTexture, "icons/tabarowr.tga"},

        {DefaultMenuTexture, "backgrnd/popup.tga"},
        {DefaultDropDownTexture, "backgrnd/dropdown.tga"},
        {DefaultMenuScrollDownTexture, "icons/dddown.tga"},
        {DefaultMenuScrollUpTexture, "icons/ddup.tga"},
        // These two are named after the other order.
        {ColumnSortUpArrowTexture, "icons/ColSrtDn.tga"},
        {ColumnSortDnArrowTexture, "icons/ColSrtUp.tga"},
    };
    for (const auto& [texture, file] : textures)
        texture = CurGfxDevice->LoadTexture(file);
}
