#pragma once

#include "client/draft/draft_card.h"
#include "client/draft/draft_state.h"
#include "gui/backdrop_window.h"
#include "session/game_server_handoff.h"

// The two pictures of those who draft. State and hand-off are their room's. Main thread only.

class DraftPeopleWindow : public GUIBackdropWindow {
public:
    virtual void FollowState() { Redraw(); }

protected:
    DraftPeopleWindow(const DraftState& state, const GameServerHandoffPacket& handoff);
    ~DraftPeopleWindow() override = default;

    bool IsTaken(int seat) const { return seat < state_.NSeats && handoff_.Seats[seat].Avatar; }

    const DraftState& state_;
    const GameServerHandoffPacket& handoff_;
};

// A booster draft: people at a long table, who move while they think, and the way the packs go.
class DraftRoomWindow : public DraftPeopleWindow {
public:
    DraftRoomWindow(const DraftState& state, const GameServerHandoffPacket& handoff);

    int FrameOf(int seat) const { return gestures_[seat].Frame; }

    void Draw(int x, int y) override;
    void Animate() override;

protected:
    ~DraftRoomWindow() override = default;

private:
    struct Gesture {
        int Frame = 0;
        std::optional<uint32_t> Since; // timer count; nothing while he rests
    };

    bool IsBusy(int seat) const { return state_.Status && state_.Status->Busy[seat]; }
    void DrawSeat(int seat, int x, int y) const;
    void DrawName(int seat, int x, int y) const;

    std::array<Gesture, DraftSeats> gestures_;
};

// A Rochester draft: two rows of faces, each with its last pick, and whose turn it is.
class RochesterFaceAndPickWindow : public DraftPeopleWindow {
public:
    RochesterFaceAndPickWindow(
        const DraftState& state, const GameServerHandoffPacket& handoff,
        DraftCardWindow* large_view);

    void FollowState() override;
    void Draw(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~RochesterFaceAndPickWindow() override = default;

private:
    void DrawFace(int seat, const Area& box) const;
    void DrawTurnArrow(const Area& box) const;

    std::vector<DraftCardWindow*> cards_;
};
