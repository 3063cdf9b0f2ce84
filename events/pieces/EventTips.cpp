#include "events/pieces/EventTips.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"

bool isStillOpen(PBase* scene, const ActivityTemplate& event)
{
    if (ActivityHelper::isOpen(&event)) return true;
    scene->tell("2412");
    return false;
}

bool isLevelStillOpen(PBase* scene, int levelId)
{
    const auto* chapter =
        TaskConfigHelper::isEventTask(levelId) ? ActivityChapterTemplate::find(levelId / 100) : nullptr;
    return !chapter || isStillOpen(scene, ActivityTemplate::get(chapter->activityId));
}

bool hasTokens(PBase* scene, const ActivityTemplate& event, int price)
{
    if (owned(event.TokenType) >= price) return true;
    scene->showTextTip(TextHelper::fillIn("2415", {{"<money>", ActivityHelper::getTokenName(event)}}));
    return false;
}
