#pragma once

class TextureMap;

// The pictures of the toolkit's controls, which the program loads before the first window.

// The frame of a window, its title bar and what stands on that
extern TextureMap *DefaultLeftBorder, *DefaultRightBorder, *DefaultTopBorder, *DefaultBottomBorder;
extern TextureMap *DefaultULCornerTexture, *DefaultURCornerTexture;
extern TextureMap *DefaultLLCornerTexture, *DefaultLRCornerTexture;
extern TextureMap *DefaultDragBarTexture, *DefaultCloseGadgetTexture, *DefaultMinGadgetTexture;

// Buttons, and the check box: empty, pressed, checked
extern TextureMap *DefaultButtonIconOkay, *DefaultButtonIconCancel, *DefaultButtonIconHelp;
extern TextureMap *DefaultButtonIconYes, *DefaultButtonIconNo;
extern TextureMap *checkbtn0, *checkbtn1, *checkbtn2;

// Scroll bars and rows of tabs
extern TextureMap *DefaultUpArrowTexture, *DefaultDnArrowTexture;
extern TextureMap *DefaultLeftArrowTexture, *DefaultRightArrowTexture, *DefaultScrollSliderTexture;
extern TextureMap *TabListLeftArrowTexture, *TabListRightArrowTexture;

// Menus and columns
extern TextureMap *DefaultMenuTexture, *DefaultDropDownTexture;
extern TextureMap *DefaultMenuScrollDownTexture, *DefaultMenuScrollUpTexture;
extern TextureMap *ColumnSortUpArrowTexture, *ColumnSortDnArrowTexture;
