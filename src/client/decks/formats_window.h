#pragma once

#include "client/decks/statistics_tab.h"

class ColumnarTextBox;
struct LegalityFormat;
struct ValdrinDeck;

// The tab of the statistics that says in which formats a deck may be played, why not, and what each
// format allows. The deck is the editor's.
class FormatsWindow : public StatisticsTab {
public:
    FormatsWindow(const Area& place, const ValdrinDeck& deck);

    ColumnarTextBox *const StatusList, *const SetsList;

    void RefreshFormatStatus();

    void Draw(int x, int y) override;

protected:
    ~FormatsWindow() override = default;

private:
    void AddRowsOf(const LegalityFormat& format);

    const ValdrinDeck& deck_;
};
