#pragma once

#include "gui/backdrop_window.h"

#include <optional>

// Shows the avatars that the player may choose, one at a time, moving at a table. It changes
// nothing by itself.
class AvatarSelectionWindow : public GUIBackdropWindow {
public:
    AvatarSelectionWindow();

    // As in LoginSession::AnimAvatars. Nothing when the server offers none.
    std::optional<int> Chosen() const;

    // Goes to the player's own, or to the first if that is not on offer.
    void ShowMyAvatar();

    void DrawChildren(int x, int y) override;
    void Animate() override;

protected:
    ~AvatarSelectionWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void Show(size_t index);

    size_t index_ = 0; // among those on offer
    int frame_ = 1;
    uint32_t frame_start_ = 0; // in ticks
};
