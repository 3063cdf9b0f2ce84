/*
 * Picks the layout and the two entrance icons from the first table row whose window contains the
 * given server time, or from row "1" when none does.
 */
#include "events/ActivityViewConfig.h"

#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"

ActivityViewConfig::View ActivityViewConfig::getActivityView(int64_t serverTime)
{
    const auto viewOf = [](const ActivityViewTemplate& row) {
        return View{row.jsonFile, row.activityIcon, row.contestIcon};
    };
    for (const ActivityViewTemplate& row : ActivityViewTemplate::all())
        if (TextHelper::configWindow(row.startTime, row.openTime).contains(serverTime)) return viewOf(row);
    return viewOf(ActivityViewTemplate::get("1"));
}
