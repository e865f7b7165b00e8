#include "client/update/updates.h"

#include "base/localised_text.h"
#include "client/message_boxes.h"
#include "client/outer_main_window.h"
#include "client/update/download_error_window.h"
#include "client/update/download_window.h"
#include "client/update/missing_pictures.h"
#include "client/update/patcher.h"
#include "gui/fonts.h"
#include "session/login_session.h"

namespace {

constexpr int log_width = 300, log_height = 200;

DownloadWindow* TheWindow()
{
    return OuterMainWindow ? OuterMainWindow->DownloadWin.Get() : nullptr;
}

} // namespace

bool BeginUpdates()
{
    const GUIRef<DownloadWindow> window = new DownloadWindow(Session.DownloadUrl);
    window->Font = CardTextRenderingFonts[5];
    OuterMainWindow->DownloadWin = window;
    OuterMainWindow->AddChildToHead(window);
    LayOutScreen();

    DownloadPicturesMissedSoFar();
    const bool lists_are_valid = ParseFileListAndDownload(window);
    if (!window)
        return false;
    if (!lists_are_valid)
        OpenBox({
            .Text = GetString("Validity check of download list failed, no critical files will "
                              "be downloaded."),
            .Okay = DialogOnlyCloses,
        });
    if (Modal)
        Modal->BringToFront();
    return true;
}

DownloadQueue* SessionDownloads()
{
    return TheWindow() ? &TheWindow()->Queue : nullptr;
}

void AdvanceDownloads()
{
    if (DownloadWindow* const window = TheWindow())
        window->Work();
}

void ShowDownloadErrors(const GUIMessage&)
{
    ValdrinOuterMainWindow& outer = *OuterMainWindow;
    if (outer.DownloadErrors)
        return;
    outer.DownloadErrors = new DownloadErrorReportingWindow(
        (outer.Width - log_width) / 2, (outer.Height - log_height) / 2, log_width, log_height,
        outer.DownloadWin);
    outer.AddChildToHead(outer.DownloadErrors);
    outer.DownloadErrors->RedrawRegion();
}

void CloseDownloadErrors(const GUIMessage&)
{
    if (!OuterMainWindow->DownloadErrors)
        return;
    Destroy(OuterMainWindow->DownloadErrors);
    if (DownloadWindow* const window = TheWindow())
        window->ForgetErrors();
}
