#pragma once

#include "client/decks/deck_figures.h"
#include "client/decks/statistics_tab.h"

class GUITextBox;

// The tab of the statistics on which a player lists what he hopes to draw, and sees his chances
// turn by turn. The deck is the editor's; the chart follows it only when it is calculated anew.
class ProbabilitiesWindow : public StatisticsTab {
public:
    ProbabilitiesWindow(const Area& place, const ValdrinCardList& deck);

    GUITextBox* const List; // a line for each criterion

    void AddCriterion(const Criterion& criterion); // after the selected lines, and selects it
    void CalcProbabilities();

    void Draw(int x, int y) override;

protected:
    ~ProbabilitiesWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    bool DoCommand(int code);
    void ChangeSelectedCounts(int step);

    const ValdrinCardList& deck_;
    std::vector<Criterion> criteria_;
    TurnHits hits_{};
};
