#include "Classes/game/scene/level/LevelSummary.h"

#include "Classes/game/scene/map/ChapterMap.h"

TipDialog* openLevelSummary(PBase* scene, int taskId, bool locked)
{
    auto* map = dynamic_cast<ChapterMap*>(scene);
    if (map && !locked) map->enterPreludeDialogue(taskId % 100);
    return nullptr;
}
