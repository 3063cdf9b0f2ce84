/*
 * Writes an event's remaining time into a label and renews it each second. startCountdown() sets
 * the text at once and then schedules a tick on the placeholder; both take their words from
 * countdownText(), which chooses them by the event's type and phase. The timer has one fixed name,
 * so a node carries one countdown at a time.
 */
#include "events/pieces/Countdown.h"

#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "engine/text/Label.h"
#include "events/ActivityHelper.h"
#include "framework/nodes/QzLayer.h"

namespace {

constexpr char Timer[] = "END_TIME_SCHEDULE";

std::string timeIn(const char* text, int seconds)
{
    return TextHelper::fillIn(text, {{"<surplus_time>", TextHelper::formatDuring(seconds)}});
}

std::string phaseText(int left, int lastHours, const char* before, const char* within)
{
    // With 10 hours left and lastHours 4 it counts the 6 hours until the phase begins; with 3 left
    // the difference is negative, and the full 3 hours are shown.
    const int untilLastHours = left - lastHours * 3600;
    return untilLastHours > 0 ? timeIn(before, untilLastHours) : timeIn(within, left);
}

} // namespace

std::string countdownText(const ActivityTemplate& event, CountTo target)
{
    const int left = ActivityHelper::getActivityCD(event);
    if (left <= 0) return TextHelper::translateEntryById("2401");
    const ActivityType type{event.ActivityType};
    if (target == CountTo::NextPhase && type == ActivityType::Bargain)
        return phaseText(left, leadingInt(event.Para), "2571", "2572");
    if (target == CountTo::NextPhase && type == ActivityType::CampFight)
        return phaseText(left, ParaConfigTemplate::get("34008").para, "2736", "2737");
    return timeIn("2400", left);
}

bool startCountdown(QzLayer* place, const ActivityTemplate& event, CountTo target, std::function<void()> onOver)
{
    const bool hasEnd = event.OpenTime > 0;
    // Comes before the check for an end, so that a place reused for an event without one loses its
    // old countdown.
    place->unschedule(Timer);
    UILabelHelper::reloadLabelWithLayerTemplate(place, countdownText(event, target))->setVisible(hasEnd);
    if (!hasEnd) return false;

    // Keeps the id rather than the reference, and looks the row up at each tick, because the ticks
    // outlast this call.
    const auto tick = [place, id = event.id(), target, onOver = std::move(onOver)](float) {
        const ActivityTemplate& row = ActivityTemplate::get(id);
        UILabelHelper::reloadLabelWithLayerTemplate(place, countdownText(row, target));
        if (ActivityHelper::getActivityCD(row) > 0) return;
        if (onOver) onOver();
        place->unschedule(Timer);
    };
    place->schedule(Timer, tick, 1);
    return true;
}
