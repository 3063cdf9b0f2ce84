/*
 * Turns the wheel and swings its pointer for the same four seconds, and sees to it that a booked
 * prize is still announced when its holder goes away early.
 */
#include "Classes/game/scene/draws/WheelSpin.h"

#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/core/Scheduler.h"
#include "engine/nodes/Node.h"

#include <vector>

using namespace engine;

Action* wheel_spin::turnTo(std::ptrdiff_t slot)
{
    // Slot 2 has its middle at 112.5 degrees, so the plate turns by 1080 - 112.5 = 967.5. Together
    // that is three full turns, which brings the middle to the top.
    return act::ease(act::rotateBy(4, 3 * 360 - degreesOf(slot)), Easing::SineOut);
}

void wheel_spin::tick(Node* pointer)
{
    const auto swing = [](float out, float back) {
        return act::sequence({act::rotateTo(out, -45), act::rotateTo(back, 0)});
    };
    // 10 swings of 0.2 seconds, 3 of 0.4 and one of 0.8 make 4 seconds, as long as turnTo; change
    // both together.
    pointer->runAction(
        act::sequence({act::repeat(swing(0.1f, 0.1f), 10), act::repeat(swing(0.2f, 0.2f), 3), swing(0.6f, 0.2f)}));
    AudioHelper::getInstance()->playGameEffect("Common:price_wheel_spin");
}

wheel_spin::Prize::Prize(ItemCount item) : item_(item), session_(NetworkMsgQueue::session()) {}

wheel_spin::Prize::~Prize()
{
    if (isShown_) return;
    // The prize is gone when this runs, so the lambda holds copies. A session that has changed
    // since then drops the event.
    Scheduler::get().runOnMainThread([item = item_, session = session_] {
        if (session == NetworkMsgQueue::session()) Events::get().dispatch("EVENT_SHOW_AWARD", std::vector{item});
    });
}

ItemCount wheel_spin::Prize::take()
{
    isShown_ = true;
    return item_;
}
