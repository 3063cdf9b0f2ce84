/*
 * Checks that a page makes before it acts: each answers whether to go on and, if not, has already
 * told the player why. The caller only needs to stop at false, without a message of its own.
 */
#include "events/pieces/EventTips.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"

namespace {

bool orTell(bool isOpen, PBase* scene)
{
    if (!isOpen) scene->tell(texts::EventIsOver);
    return isOpen;
}

} // namespace

bool isStillOpen(PBase* scene, const ActivityTemplate& event) { return orTell(ActivityHelper::isOpen(&event), scene); }

bool isLevelStillOpen(PBase* scene, int levelId)
{
    if (TaskConfigHelper::isWorldBossTask(levelId))
        return orTell(ActivityHelper::isOpen(ActivityType::WorldBoss), scene);
    // An event's level 70103 would belong to chapter 70103 / 100 = 701. A level outside events, or
    // one whose chapter has no row, counts as open.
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
