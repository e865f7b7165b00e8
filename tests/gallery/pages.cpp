#include "gallery/pages.h"

#include "gallery/card_pages.h"
#include "gallery/contact_sheet.h"
#include "gallery/control_pages.h"
#include "gallery/desktop_page.h"
#include "gallery/dialog_pages.h"
#include "gallery/drawing_pages.h"
#include "gallery/input_pages.h"
#include "gallery/list_pages.h"
#include "gallery/text_pages.h"
#include "gallery/window_pages.h"
#include "gfx/gfx_device.h"
#include "gui/gui_object.h"
#include "gui/redraw.h"

namespace {

constexpr GalleryPage pages[] = {
    {"photographs", DrawPhotographs},
    {"copies", DrawCopies},
    {"runs", DrawRunLengthPicture},
    {"boxes", DrawBoxes},
    {"pie", DrawPie},
    {"markup", DrawMarkup},
    {"wrapping", DrawWrappedTexts},
    {"fonts", DrawFonts},
    {"panels", nullptr, FillWithPanels},
    {"balloons", nullptr, FillWithHelp},
    {"fields", nullptr, FillWithFields},
    {"scrolling", nullptr, FillWithScrolling},
    {"buttons", nullptr, FillWithButtons},
    {"dialogs", nullptr, FillWithDialogs},
    {"menus", nullptr, FillWithMenus},
    {"desktop", nullptr, FillWithDesktop},
    {"chat", nullptr, FillWithChat},
    {"table", nullptr, FillWithTable},
    {"file_choice", nullptr, FillWithFileChoice},
    {"contact_sheet", DrawContactSheet, nullptr, false}, // changes with the art
};

constexpr GalleryPage card_pages[] = {
    {"card_sizes", nullptr, FillWithCardSizes, true, 1240, 4400},
    {"card_states", nullptr, FillWithCardStates, true, 1280, 1150},
    {"card_long_texts", nullptr, FillWithLongTexts, true, 850, 740},
    {"card_popups", nullptr, FillWithCardPopups, false, 1000, 700},
    {"all_cards", nullptr, FillWithAllCards, false, 1870, 2600},
    {"german_cards", nullptr, FillWithGermanCards, false, 1260, 1170},
};

class PageWindow : public GUIObject {
public:
    explicit PageWindow(const GalleryPage& page)
        : GUIObject(0, 0, GfxDevice::Width, GfxDevice::Height), page_(page)
    {
        Flags = FlagFollowsWindowSize;
        if (page_.Fill)
            page_.Fill(*this);
    }

    void Draw(int x, int y) override
    {
        if (page_.Draw)
            page_.Draw();
        else
            CurGfxDevice->ClearScreen(46, 52, 60);
        GUIObject::Draw(x, y);
    }

protected:
    ~PageWindow() override = default;

private:
    const GalleryPage& page_;
};

} // namespace

const std::span<const GalleryPage> GalleryPages = pages, CardPages = card_pages;

void ShowPage(const GalleryPage& page)
{
    KillAllGUIObjects();
    GUIObjList.push_back(new PageWindow(page));
    Need_Redraw = true;
}

void ShowWholePage(const GalleryPage& page)
{
    if (page.Width)
        CurGfxDevice->ResizeToWidthHeight(page.Width, page.Height);
    ShowPage(page);
    while (SomethingToRedraw())
        GUIRedrawWindows();
}
