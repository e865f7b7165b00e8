#pragma once

#include "client/update/download_queue.h"
#include "client/update/file_download.h"
#include "gui/backdrop_window.h"

#include <string>
#include <vector>

class GUIButton;

// The strip on the task bar's line that fetches the files of its queue and shows how far it is. It
// is there while a file comes and while errors wait to be read; its button asks the parent for
// their log. The queue ends with the window. Main thread only.
class DownloadWindow : public GUIBackdropWindow {
public:
    explicit DownloadWindow(std::string base_url); // hidden

    DownloadQueue Queue;

    // One for each failure, the oldest first.
    const std::vector<std::string>& Errors() const { return errors_; }
    void ForgetErrors();

    // Goes on with the file that comes. For each pass of the main loop.
    void Work();

    void Show(bool shown);

    void Draw(int x, int y) override;
    void HandleTimerTick() override; // also while it is hidden

protected:
    ~DownloadWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void EndDownload(FileDownload::Status status);
    void StartNextDownload();

    const std::string base_url_;
    GUIButton* const error_button_;
    std::optional<FileDownload> download_;
    int percentage_ = 0;
    std::vector<std::string> errors_;
};
