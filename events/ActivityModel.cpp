/*
 * Decides by the server's clock whether the special season is running.
 */
#include "events/ActivityModel.h"

#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"

bool ActivityModel::isInSpecialActivity()
{
    const ParaConfigTemplate *begin = ParaConfigTemplate::find("401"), *end = ParaConfigTemplate::find("402");
    const int now = ScheduleManager::getServerTime();
    // The begin belongs to the season, the end doesn't; a missing row means no season.
    return begin && end && TextHelper::configTimeToUTCTime(begin->para) <= now &&
           now < TextHelper::configTimeToUTCTime(end->para);
}
