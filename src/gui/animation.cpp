#include "gui/animation.h"

#include "base/ticks.h"
#include "gui/balloon_help.h"
#include "gui/focus.h"
#include "platform/os_events.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int never = INT_MAX;

uint32_t last_tick = 0;
int next_step = never; // the shortest delay asked for in this pass

void TellObjects()
{
    OfferKeyboardAfterPause();
    for (GUIObject* object : EachTopLevelObject())
        object->HandleTimerTick();
    last_tick = GetTimerCount();
}

} // namespace

void SetGUITickPeriod(int milliseconds)
{
    platform::SetTimer(platform::TimerId::Tick, platform::milliseconds(milliseconds));
}

void GUITick()
{
    TellObjects();
    GUIMouseHasBeenIdleForAWhile();
}

void TickIfOverdue()
{
    if (GetTimerCount() - last_tick > uint32_t(Second))
        TellObjects();
}

void CallAnimateAgainIn(int delay)
{
    next_step = std::min(next_step, std::max(delay, 1));
}

bool SomethingMoves()
{
    return next_step != never;
}

int TicksToNextStep()
{
    return next_step;
}

void GUIAnimateWindows()
{
    const KeepDestroyed keep;
    platform::StopTimer(platform::TimerId::Animation);
    next_step = never;
    for (GUIObject* object : EachTopLevelObject())
        if (!(object->Flags & FlagDisabled))
            object->Animate();
    if (next_step != never)
        platform::SetTimer(
            platform::TimerId::Animation, platform::milliseconds(int64_t(next_step) * 1000 / 64));
}
