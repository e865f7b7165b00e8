#pragma once

#include "client/duel/game_state.h"
#include "gfx/area.h"

class GUIObject;
class TextureMap;

// The moving pictures that the server shows over one seat's cards.
class SeatAnimations {
public:
    explicit SeatAnimations(GUIObject& area) : area_(area) {}

    // Those of the seat that are new begin, those that aren't named end, the others go on as they
    // are.
    void Take(const std::vector<SeatAnimation>& animations, int seat);

    // The next packet is to wait for one of them.
    bool Holds() const;
    void EndHolds();

    // They stand half a panel's width to the right of their places.
    void Animate(int panel_width);
    void Draw(int x, int y, int panel_width) const; // at the area's corner

private:
    struct Running {
        SeatAnimation Asked;
        TextureMap* Texture;
        bool Holds;
        std::optional<uint32_t> StartTime; // from its first step on
        std::optional<int> Frame;          // nothing during its delay
    };

    Area PlaceOf(const Running& animation, int panel_width) const;

    GUIObject& area_;
    std::vector<Running> running_; // the newest first
};
