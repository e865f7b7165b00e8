#pragma once

#include "client/tournaments/game_info.h"
#include "client/tournaments/record_page.h"

class GUIButton;

// The table of the player's games. From here he watches a finished one again, or goes on with an
// unfinished one. Main thread only.
class GameDisplayWindow : public RecordPage {
public:
    explicit GameDisplayWindow(int width);

    // The order, the selection and the place in the table stay.
    void RebuildGameBox(std::span<const GameInfo> games);

    void SortByDate(); // the newest first
    void ClearSelection();

    void LayoutChildren() override;

protected:
    ~GameDisplayWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    enum Message { MessageRestore = 0x40000453, MessageReplay = 0x40000454 };

    const TextLine* SelectedLine() const; // or null
    void OfferButtons();

    GUIButton *const restore_, *const replay_, *const help_;
    ColumnarTextBox* table_ = nullptr;
};
