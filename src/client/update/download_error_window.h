#pragma once

#include "gui/framed_window.h"

class DownloadWindow;
class GUIButton;
class GUITextBox;

// Pages through the errors of a download window, also those that come meanwhile. Its parent closes
// it, on MessageCloseDownloadErrors.
class DownloadErrorReportingWindow : public GUIFramedWindow {
public:
    DownloadErrorReportingWindow(int x, int y, int width, int height, DownloadWindow* downloads);

    void LayoutChildren() override;

protected:
    ~DownloadErrorReportingWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void LoadErrorInfo(size_t index);

    const GUIRef<DownloadWindow> downloads_;
    GUIButton *const previous_, *const next_, *const close_;
    GUITextBox* const text_;
    size_t shown_ = 0;
};
