#include "client/update/download_window.h"

#include "base/text_edit.h"
#include "client/window_messages.h"
#include "gfx/font2.h"
#include "gfx/text_markup.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/painting.h"

#include <utility>

namespace {

constexpr int strip_width = 230, strip_height = 13;
constexpr int bar_width = 50, bar_top = 3, bar_bottom = 9;
constexpr int gap_before_bar = 10, gap_behind_bar = 7, gap_behind_button = 2;
constexpr Colour bar_colour = {100, 100, 100}, done_colour = {200, 0, 0};

void DrawBar(int x, int y, int width, const Colour& colour)
{
    if (width > 0)
        CurGfxDevice->ClearRegion(
            colour.Red, colour.Green, colour.Blue, x, y + bar_top, x + width - 1, y + bar_bottom);
}

} // namespace

DownloadWindow::DownloadWindow(std::string base_url)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menudkgr.tga"), 0, 0),
      base_url_(std::move(base_url)),
      error_button_(new GUIButton(
          0, 0, -1, -1, "", ButtonDrawMode::Texture, MessageShowDownloadErrors,
          CurGfxDevice->LoadTexture("icons/error.tga")))
{
    Width = strip_width;
    Height = strip_height;
    error_button_->X = Width - gap_behind_button - error_button_->Width;
    error_button_->Y = (Height - error_button_->Height) / 2;
    AddChild(error_button_);
    error_button_->Disable();
    Disable();
}

void DownloadWindow::Leaving()
{
    download_.reset();
    GUIBackdropWindow::Leaving();
}

void DownloadWindow::ForgetErrors()
{
    errors_.clear();
    Show(download_.has_value());
}

void DownloadWindow::Show(bool shown)
{
    const bool was_shown = !(Flags & FlagDisabled);
    if (shown == was_shown)
        return;
    if (shown) {
        Enable();
        BringToFront();
        Redraw();
    } else {
        if (MouseOwner == error_button_)
            error_button_->LetGo(-1, -1);
        Redraw();
        Disable();
    }
}

void DownloadWindow::HandleTimerTick()
{
    Queue.CountTick();
    if (download_)
        Work();
    else
        StartNextDownload();
}

void DownloadWindow::Work()
{
    if (!download_)
        return;
    using enum FileDownload::Status;
    const FileDownload::Status status = download_->Update();
    if (std::exchange(percentage_, download_->Percentage()) != download_->Percentage())
        Redraw();
    if (status == Connecting || status == Receiving)
        return;
    EndDownload(status);
    if (!IsDestroyed())
        StartNextDownload();
}

void DownloadWindow::EndDownload(FileDownload::Status status)
{
    const std::string error = download_->ErrorText();
    download_.reset();
    Redraw();
    if (status == FileDownload::Status::Failed) {
        errors_.push_back(error);
        error_button_->Enable();
        Queue.TryAgainLater();
        return;
    }
    const std::vector<DownloadCallback> callbacks = Queue.Finish();
    if (status == FileDownload::Status::Stored)
        for (const DownloadCallback& callback : callbacks)
            callback();
}

void DownloadWindow::StartNextDownload()
{
    const bool starts = Queue.Start();
    Show(starts || !errors_.empty());
    if (!starts)
        return;
    const DownloadRequest& file = *Queue.Head();
    download_.emplace(base_url_ + LowerCase(file.Name), file.Name, file.Flags, file.Digest);
    percentage_ = 0;
    Redraw();
    WakeUpGUIMessageHandler(); // no socket tells of a download that could not begin
}

void DownloadWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    x += X;
    y += Y;
    const NarrowClip beside_button(x, y, x + error_button_->X - 1, y + Height - 1);
    Font2& font = TextFont();
    if (const DownloadRequest* const file = Queue.Head()) {
        const std::string name = "@W" + MarkupOf(file->Name);
        font.Print(x + 1, y, name);
        x += 1 + font.TextWidth(name);
    }
    x += gap_before_bar;
    DrawBar(x, y, bar_width, bar_colour);
    DrawBar(x, y, bar_width * percentage_ / 100, done_colour);
    font.PrintF(x + bar_width + gap_behind_bar, y, "@W%d%%", percentage_);
}

bool DownloadWindow::HandleMessage(const GUIMessage& message)
{
    return message.Code == MessageShowDownloadErrors && Send(Parent, message);
}
