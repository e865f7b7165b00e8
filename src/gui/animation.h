#pragma once

// The toolkit's two clocks: a tick every half second, at which things blink, repeat and scroll, and
// animation, which runs only while somebody asks for it.

// How often the tick comes; a held button repeats faster. GUITickPeriod is the normal one.
constexpr int GUITickPeriod = 500; // milliseconds
void SetGUITickPeriod(int milliseconds);

void GUITick();

// Ticks when the last one is more than a second ago, because something held the timer back.
void TickIfOverdue();

// Called by Animate for the next step: in so many 64ths of a second.
void CallAnimateAgainIn(int delay);

// Somebody has asked for another step.
bool SomethingMoves();
int TicksToNextStep(); // while something moves

// Runs a step of all animations. The main loop calls it in each pass.
void GUIAnimateWindows();
