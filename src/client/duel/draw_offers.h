#pragma once

#include "base/bytes.h"
#include "gui/lifetime.h"

#include <cstdint>

struct GUIMessage;

// Intentional draws. They are offered in a duel or while its decks are built, and go through the
// login server. Main thread only.

// The opponent offers one.
void HandleDrawOffer(ByteView packet);

// For the main window: the player wants to offer one; he has answered a box about one.
void ConfirmDrawOffer(const GUIMessage& message);
void SendDrawAnswer(const GUIMessage& message);

// The box with the offer of a duel's opponent. It doesn't wait for ever.
class PendingDrawOffer {
public:
    void Hold(GUIObject* box); // in place of an earlier one
    void CloseIfOverdue();

private:
    GUIRef<GUIObject> box_;
    int64_t since_ = 0; // on the wall clock
};
