#pragma once

#include "client/decks/statistics_tab.h"

class ValdrinCardList;

// The first tab of the statistics: two pies, the mana curve and the coloured symbols of a deck,
// which it counts whenever it is drawn. The deck is the editor's.
class AnalysisWindow : public StatisticsTab {
public:
    AnalysisWindow(const Area& place, const ValdrinCardList& deck);

    void Draw(int x, int y) override;

protected:
    ~AnalysisWindow() override = default;

private:
    void AddHotSpot(int x, const char* title, const char* help);

    const ValdrinCardList& deck_;
};
