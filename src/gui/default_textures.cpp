#include "gui/default_textures.h"

TextureMap *DefaultLeftBorder, *DefaultRightBorder, *DefaultTopBorder, *DefaultBottomBorder;
TextureMap *DefaultULCornerTexture, *DefaultURCornerTexture;
TextureMap *DefaultLLCornerTexture, *DefaultLRCornerTexture;
TextureMap *DefaultDragBarTexture, *DefaultCloseGadgetTexture, *DefaultMinGadgetTexture;

TextureMap *DefaultButtonIconOkay, *DefaultButtonIconCancel, *DefaultButtonIconHelp;
TextureMap *DefaultButtonIconYes, *DefaultButtonIconNo;
TextureMap *checkbtn0, *checkbtn1, *checkbtn2;

TextureMap *DefaultUpArrowTexture, *DefaultDnArrowTexture;
TextureMap *DefaultLeftArrowTexture, *DefaultRightArrowTexture, *DefaultScrollSliderTexture;
TextureMap *TabListLeftArrowTexture, *TabListRightArrowTexture;

TextureMap *DefaultMenuTexture, *DefaultDropDownTexture;
TextureMap *DefaultMenuScrollDownTexture, *DefaultMenuScrollUpTexture;
TextureMap *ColumnSortUpArrowTexture, *ColumnSortDnArrowTexture;
