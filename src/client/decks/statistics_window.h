#pragma once

#include "gui/framed_window.h"

class AnalysisWindow;
class FormatsWindow;
class ProbabilitiesWindow;
class TabList;
struct ValdrinDeck;

// The statistics of the deck in an editor, on three tabs; in a game's editor without the formats.
// The editor owns the window and the deck. Closing the window hides it. Main thread only.
class StatisticsWindow : public GUIFramedWindow {
public:
    StatisticsWindow(int x, int y, const ValdrinDeck& deck, bool with_formats);

    TabList* const Tabs;
    AnalysisWindow* const Analysis;
    ProbabilitiesWindow* const Probabilities;
    FormatsWindow* const Formats; // or null

    // After each change of the deck. The chances wait until the player asks for them.
    void FollowDeck();

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    int GUIObjectType(int, int) override;

protected:
    ~StatisticsWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void TakeDrop(int card_id);
};
