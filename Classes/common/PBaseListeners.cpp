/*
 * Ties four named events to methods of the scene: the daily and hourly updates, and showing and
 * hiding the cover layer.
 */
#include "Classes/common/PBase.h"

#include "engine/Events.h"

void PBase::defEnterEvent()
{
    listen("99DailyUpdate", [this](Event&) { onDailyUpdate(); });
    listen("99HourlyUpdate", [this](Event&) { onHourlyUpdate(); });
    listen("EVENT_SHOW_COVERLAYER", [this](Event&) { showCoverLayer(true); });
    listen("EVENT_HIDE_COVERLAYER", [this](Event&) { hideCoverLayer(); });
}

void PBase::onGetFreeVideoUnlocked(const std::string&) {}
