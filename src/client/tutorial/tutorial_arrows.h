#pragma once

#include "client/tutorial/script_commands.h"

class GUIObject;
class ValdrinCardWindow;
class ValdrinPlayWindow;

// The large arrows with which a tutorial points at things. Main thread only.

struct PointToArrow {
    enum Direction { Down, Left, Up, Right };

    int X, Y; // its upper left corner on the screen
    int Width, Height;
    Direction Points;
    bool IsRed = false;

    bool operator==(const PointToArrow&) const = default;
};

// Its window, until the next layout; or null. The halves of a split card count before the card
// itself, or not at all.
enum class Halves { Ignored, Counted };
ValdrinCardWindow*
FindNamedCard(const ValdrinPlayWindow& duel, const NamedCard& card, Halves halves);

class TutorialArrows {
public:
    TutorialArrows(const ValdrinPlayWindow& duel, const GUIObject& prompt_bar)
        : duel_(duel), prompt_bar_(prompt_bar)
    {
    }

    // By where things are now. What isn't there, or still flies, gets none. It asks for a redraw
    // only when that changes something.
    void Place(const std::vector<PendingArrow>& pending);

    const std::vector<PointToArrow>& Placed() const { return arrows_; }
    void Draw() const;

private:
    std::optional<PointToArrow> ArrowFor(const PendingArrow& pending) const;
    void Redraw() const;

    const ValdrinPlayWindow& duel_;
    const GUIObject& prompt_bar_;
    std::vector<PointToArrow> arrows_;
};
