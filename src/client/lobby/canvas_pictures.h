#pragma once

#include "client/lobby/room_state.h"
#include "gui/lifetime.h"
#include "gui/region.h"

#include <array>
#include <list>
#include <optional>

class TextureMap;

// A picture of a room as the canvas shows it: its textures, and where its animation stands. Frames
// are loaded when they are first shown. Main thread only.
class CanvasPicture : public BitmapItem {
public:
    // Starts its clock.
    explicit CanvasPicture(BitmapItem item);

    GUIRef<GUIObject> Help; // the canvas's child that carries its help text

    // That of frame 0, which gives its size and shape; null while it is missing.
    TextureMap* Texture() const { return Textures(0)[0]; }

    // Both take the place of its upper left corner.
    void Draw(int x, int y) const;
    std::optional<ScreenRectangle> DrawnArea(int x, int y) const;

    struct Step {
        size_t Frame = 0;
        uint32_t TicksLeft = 0; // of that frame; 0 when nothing will ever change
        bool Ended = false;     // it has played once
    };
    Step StepAt(uint32_t now) const;
    size_t Frame = 0; // that is drawn

    // Makes frame 0 longer, and starts the clock anew.
    void StretchRest(float factor);

private:
    using Layers = std::array<TextureMap*, 3>; // from the lowest up; null for none
    Layers Textures(size_t frame) const;
    void StartClock();

    mutable std::vector<Layers> loaded_; // by frame, also the missing ones: they may yet arrive
    uint32_t cycle_ = 0, start_ = 0;     // in ticks
};

// The pictures of a room in the order in which they are drawn, and those that wait for their turn.
struct CanvasPictures {
    std::list<CanvasPicture> Shown, Waiting;

    // The next picture of a state.
    void Add(BitmapItem item);

    // Shows the picture that has waited for one that has ended. Null when there is none.
    CanvasPicture* ShowSuccessorOf(uint64_t id);

    // The more people there are, the longer each rests between his movements.
    void AdjustAvatarIdleTimes();
};
