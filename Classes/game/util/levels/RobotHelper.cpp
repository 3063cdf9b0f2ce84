/*
 * Picks the table row of the robot friend by the player's progress and builds its outfit from that
 * row. Progress is expressed as a task id, which serves directly as the key for the lookup.
 */
#include "Classes/game/util/levels/RobotHelper.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/ItemCount.h"
#include "config/tables/Levels.h"

#include <algorithm>

int RobotHelper::getPlayerOpenMaxChapter(int chapterKind)
{
    // Kind 0 is settled by the level entered last: 10203 gives 2, 203 gives 1.
    if (chapterKind == 0) chapterKind = GameQuestions::get().lastTaskEntered() > 10000 ? 2 : 1;
    int furthest = 0;
    for (const ChapterTemplate& row : ChapterTemplate::all()) {
        const int chapter = row.id();
        if ((chapterKind == 1 && chapter > 100) || (chapterKind == 2 && chapter < 100)) continue;
        const int progress = ChapterConfigHelper::getChapterProgress(chapter);
        // Seven levels played in chapter 3 give 307. A chapter not yet begun must be skipped, or
        // chapter 4 would count as 400 and win.
        if (progress > 0) furthest = std::max(furthest, chapter * 100 + progress);
    }
    return furthest;
}

const RobotTemplate* RobotHelper::getRobotConfigByPlayerChapter(int progress) { return RobotTemplate::find(progress); }

const RobotTemplate* RobotHelper::getCurRobotConfig()
{
    return getRobotConfigByPlayerChapter(getPlayerOpenMaxChapter(0));
}

const RobotTemplate* RobotHelper::getRobotConfigFor(int levelId)
{
    return getRobotConfigByPlayerChapter(getPlayerOpenMaxChapter(levelId > 10000 ? 2 : 1));
}

const RobotTemplate* RobotHelper::getRobotConfigByRobotChapterId(int robotId)
{
    const auto rows = RobotTemplate::all();
    // The robot id isn't the key of the table, hence the search; the first match counts, and
    // without one the result is null.
    const auto row = std::ranges::find(rows, robotId, &RobotTemplate::robotId);
    return row == rows.end() ? nullptr : &*row;
}

ClothesSet RobotHelper::getClothesSet(const RobotTemplate& robot)
{
    ClothesSet outfit;
    // The item type is the id without its last four digits: 20345 gives 2, which is then mapped to
    // a slot.
    for (const int item : itemsOf(robot.dressRun())) outfit.setItem(ItemTypeToDressType(item / 10000), item);
    return outfit;
}

int RobotHelper::getLastPlayed() { return ScheduleManager::getServerTime() - 600; }
