#include "client/update/download_error_window.h"

#include "base/localised_text.h"
#include "client/update/download_window.h"
#include "client/window_messages.h"
#include "gfx/gfx_device.h"
#include "gfx/text_markup.h"
#include "gui/buttons.h"
#include "gui/text_box.h"

#include <algorithm>

namespace {

enum : int { MessageNextError = 0x2696, MessagePreviousError };

constexpr int button_width = 90, gap = 5, below_buttons = 20;
constexpr int margin = 15, text_top = 40;
constexpr int least_width = 3 * button_width + 2 * margin, least_height = 140;

} // namespace

DownloadErrorReportingWindow::DownloadErrorReportingWindow(
    int x, int y, int width, int height, DownloadWindow* downloads)
    : GUIFramedWindow(x, y, width, height, GetString("Download Error Log")), downloads_(downloads),
      previous_(new GUIButton(0, 0, button_width, "Prev", MessagePreviousError)),
      next_(new GUIButton(0, 0, button_width, "Next", MessageNextError)),
      close_(new GUIButton(0, 0, button_width, "", MessageCloseDownloadErrors, ButtonStyle::Okay)),
      text_(new GUITextBox(margin, text_top, 0, 0, {200, 200, 200}))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menudkgr.tga");
    MinExtraWidth = least_width - LeftBorder - RightBorder;
    MinExtraHeight = least_height - TopBorder - BottomBorder;
    text_->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    text_->WordWrap = true;
    for (GUIObject* child : std::initializer_list<GUIObject*>{previous_, next_, close_, text_})
        AddChild(child);
    LayoutChildren();
    LoadErrorInfo(0);
}

void DownloadErrorReportingWindow::LayoutChildren()
{
    Width = std::max(Width, least_width);
    next_->X = (Width - button_width) / 2;
    previous_->X = next_->X - gap - button_width;
    close_->X = next_->X + button_width + gap;
    previous_->Y = next_->Y = close_->Y = Height - below_buttons - close_->Height;
    text_->Width = Width - 2 * margin;
    text_->Height = close_->Y - gap - text_top;
    GUIFramedWindow::LayoutChildren();
}

// Stays with the error that it shows when there is no such one.
void DownloadErrorReportingWindow::LoadErrorInfo(size_t index)
{
    const size_t count = downloads_ ? downloads_->Errors().size() : 0;
    if (index < count) {
        shown_ = index;
        text_->ClearText();
        text_->AddLineAtBottom(MarkupOf(downloads_->Errors()[index]), intptr_t(index + 1));
        text_->ScrollToTop();
    }
    shown_ > 0 ? previous_->Enable() : previous_->Disable();
    shown_ + 1 < count ? next_->Enable() : next_->Disable();
    RedrawRegion();
}

bool DownloadErrorReportingWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessageNextError:
        LoadErrorInfo(shown_ + 1);
        return true;
    case MessagePreviousError:
        LoadErrorInfo(shown_ - 1);
        return true;
    case MessageCloseDownloadErrors:
        return Send(Parent, message);
    }
    return GUIFramedWindow::HandleMessage(message);
}
