/*
 * Picks the robot that matches how far the player has come. The position is packed into one
 * number, the chapter times 100 plus the progress in it, and that number is the key of
 * RobotTemplate: progress 7 in chapter 3 is looked up as 307.
 */
#include "Classes/game/util/RobotHelper.h"

#include "Classes/game/util/ChapterConfigHelper.h"
#include "Classes/game/util/GameQuestions.h"
#include "config/tables/Levels.h"

#include <algorithm>

int RobotHelper::getPlayerOpenMaxChapter(int chapterKind)
{
    // Kind 0 stands for the kind of the task entered last: 10001 gives kind 2, 10000 gives kind 1.
    if (chapterKind == 0) chapterKind = GameQuestions::get().lastTaskEntered() > 10000 ? 2 : 1;
    int furthest = 0;
    for (const ChapterTemplate& row : ChapterTemplate::all()) {
        const int chapter = row.id();
        if ((chapterKind == 1 && chapter > 100) || (chapterKind == 2 && chapter < 100)) continue;
        const int progress = ChapterConfigHelper::getChapterProgress(chapter);
        // Chapters without progress don't count, so a player who has none at all ends with 0.
        if (progress > 0) furthest = std::max(furthest, chapter * 100 + progress);
    }
    return furthest;
}

const RobotTemplate* RobotHelper::getRobotConfigByPlayerChapter(int progress) { return RobotTemplate::find(progress); }

const RobotTemplate* RobotHelper::getCurRobotConfig()
{
    return getRobotConfigByPlayerChapter(getPlayerOpenMaxChapter(0));
}

const RobotTemplate* RobotHelper::getRobotConfigByRobotChapterId(int robotId)
{
    const auto rows = RobotTemplate::all();
    const auto row = std::ranges::find(rows, robotId, &RobotTemplate::robotId);
    return row == rows.end() ? nullptr : &*row;
}
