#pragma once

#include "client/draft/draft_card.h"

#include <optional>

// What moves in a draft room while its packets wait. Each is hidden except while it moves, and ends
// by the clock. Main thread only.

// A picked card on its way to a seat.
class FlyingCardWindow : public DraftCardWindow {
public:
    FlyingCardWindow();

    void Fly(int card_id, const Area& from, const Area& to); // places in its parent
    void Animate() override;

protected:
    ~FlyingCardWindow() override = default;

private:
    Area from_{}, to_{};
    std::optional<uint32_t> start_; // timer count, from the first step on
};

class CoinTossWindow : public GUIObject {
public:
    CoinTossWindow();

    void Toss(bool heads);
    void Draw(int x, int y) override;
    void Animate() override;

protected:
    ~CoinTossWindow() override = default;

private:
    void ShowFrame(int frame);

    bool heads_ = false;
    uint32_t start_ = 0; // timer count
    TextureMap* picture_ = nullptr;
};
