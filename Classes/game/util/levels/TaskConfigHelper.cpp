/*
 * Finds a level's neighbours, name and state from its task id. Division by 100 splits the id into
 * chapter and number, and ChapterConfigHelper tells where the side levels of a chapter begin; from
 * these two the way from level to level is worked out. getPrevTaskId() holds the rules for chapter
 * borders, side levels and event chapters, and isTaskOpen() and isCanInTask() build on it. Saved
 * results come from GameQuestions. The examples below take a chapter 3 whose side levels begin at
 * 9.
 */
#include "Classes/game/util/levels/TaskConfigHelper.h"

#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"

namespace {

constexpr int firstTask = 101, firstAdvancedTask = 10101;

int chapterOf(int taskId) { return taskId / 100; }
int serialOf(int taskId) { return taskId % 100; }
int firstTaskOf(int chapterId) { return chapterId * 100 + 1; }

bool isSideSerial(int chapterId, int serial)
{
    const int firstSide = ChapterConfigHelper::getChapterFirstSideLevel(chapterId);
    // Without the test for > 0, a chapter with a first side level of 0 would count all its levels
    // as side levels.
    return firstSide > 0 && serial >= firstSide;
}

bool endsMainLine(int taskId)
{
    // The main line ends right before the first side level, here with 308.
    return serialOf(taskId) == ChapterConfigHelper::getChapterFirstSideLevel(chapterOf(taskId)) - 1;
}

// A saved result is enough, even one with F, unlike in isCleared().
bool wasPlayed(int taskId) { return GameQuestions::get().bestResult(taskId).has_value(); }

} // namespace

bool TaskConfigHelper::isCleared(int taskId)
{
    const auto result = GameQuestions::get().bestResult(taskId);
    return result && result->rank != ScoreRank::F;
}

int TaskConfigHelper::getNextTaskId(int taskId)
{
    // 308 leads to 401, and so does the side level 310. Whether the next chapter exists isn't
    // checked.
    return endsMainLine(taskId) || isSideTask(taskId) ? firstTaskOf(chapterOf(taskId) + 1) : taskId + 1;
}

int TaskConfigHelper::getPrevTaskId(int taskId)
{
    const int chapter = chapterOf(taskId), serial = serialOf(taskId);
    if (isEventTask(taskId)) {
        // The first level of an event chapter follows the last one of the chapter before. Without
        // such a chapter, 100101 gives 100100, an id with the level number 0.
        const auto* before = serial < 2 ? ActivityChapterTemplate::find(chapter - 1) : nullptr;
        return before ? (chapter - 1) * 100 + before->levelcount : taskId - 1;
    }
    // From 401 back to 308, past the side levels. The first normal and the first advanced level
    // are left out, as no chapter of their kind comes before them.
    if (serial == 1 && taskId != firstTask && taskId != firstAdvancedTask)
        return (chapter - 1) * 100 + ChapterConfigHelper::getChapterFirstSideLevel(chapter - 1) - 1;
    if (serial == ChapterConfigHelper::getChapterFirstSideLevel(chapter))
        return ChapterConfigHelper::getChapterSideLevelLimit(chapter).taskId;
    return taskId - 1;
}

int TaskConfigHelper::getAutoClearNextTaskId(int taskId, int targetTaskId)
{
    const int chapter = chapterOf(taskId), targetChapter = chapterOf(targetTaskId);
    const int nextChapter = firstTaskOf(chapter + 1);
    if (isAdvancedTask(targetTaskId)) {
        if (!endsMainLine(taskId)) return taskId + 1;
        // For a target in chapter 103 the way follows the normal chapters to the end of its base
        // chapter 3, jumps from 308 to 10101 and goes on through the advanced ones.
        return targetChapter % 100 == chapter ? firstAdvancedTask : nextChapter;
    }
    // Side levels are walked through if the target is one of this chapter: 308 goes to 309 for the
    // target 310. Otherwise the way leaves the chapter at 308.
    const bool toSideLevel = targetChapter == chapter && isSideTask(targetTaskId);
    const bool atEnd =
        toSideLevel ? serialOf(taskId) == ChapterConfigHelper::getChapterTaskCount(chapter) : endsMainLine(taskId);
    return atEnd ? nextChapter : taskId + 1;
}

bool TaskConfigHelper::isSideTask(int taskId) { return isSideSerial(chapterOf(taskId), serialOf(taskId)); }

std::string TaskConfigHelper::getTaskSerial(int taskId)
{
    const int chapter = chapterOf(taskId), serial = serialOf(taskId);
    // Advanced chapters carry the numbers and marks of their base chapters.
    const int shown = chapter >= 101 && chapter <= 999 ? chapter % 100 : chapter;
    const std::string begin = std::to_string(shown) + "-";
    if (isEventTask(taskId) || !isSideSerial(shown, serial)) return begin + std::to_string(serial);
    // The first side level takes text 1810, the next one 1811. So 10310 becomes "3-" and text
    // 1811.
    constexpr int firstMark = 1810;
    return begin +
           TextHelper::translateEntryById(firstMark + serial - ChapterConfigHelper::getChapterFirstSideLevel(shown));
}

std::string TaskConfigHelper::getTaskName(int taskId) { return LevelScoreTemplate::get(taskId).name; }

std::string TaskConfigHelper::getTaskFullName(int taskId)
{
    return isEventTask(taskId) ? getTaskName(taskId) : getTaskSerial(taskId) + " " + getTaskName(taskId);
}

bool TaskConfigHelper::isTaskOpen(int taskId)
{
    const int chapter = chapterOf(taskId), before = getPrevTaskId(taskId);
    if (ChapterConfigHelper::isChapterOpen(chapter, true) != ChapterConfigHelper::Open) return false;
    // The two starting levels also have the number 1, so they must be dealt with before the
    // general rule for it, which asks about the chapter of the level before.
    if (taskId == firstTask) return true;
    if (taskId == firstAdvancedTask) return ChapterConfigHelper::isAdvancedChapterPreConditionFinished();
    if (serialOf(taskId) == 1)
        return ChapterConfigHelper::isChapterOpen(chapterOf(before), false) == ChapterConfigHelper::Open;
    if (serialOf(taskId) == ChapterConfigHelper::getChapterFirstSideLevel(chapter))
        return ChapterConfigHelper::isSideLevelsUnlocked(chapter);
    return isCleared(before);
}

// Looser than isTaskOpen(): a failed play of this level or of the one before is enough, and the
// state of the chapter isn't asked.
bool TaskConfigHelper::isCanInTask(int taskId) { return wasPlayed(taskId) || wasPlayed(getPrevTaskId(taskId)); }

std::vector<int> TaskConfigHelper::getSideTaskList(int chapterKind)
{
    std::vector<int> tasks;
    for (const ChapterTemplate& chapter : ChapterTemplate::all()) {
        const int id = chapter.id();
        if ((chapterKind == 1 && id > 100) || (chapterKind == 2 && id < 100)) continue;
        // In chapter 3, a FirstSubline of 9 and a SublineNum of 3 give 309, 310 and 311.
        for (int i = 0; i < chapter.SublineNum; ++i) tasks.push_back(id * 100 + chapter.FirstSubline + i);
    }
    return tasks;
}

std::vector<int> TaskConfigHelper::getTaskListForChapter(int chapterId)
{
    const std::string begin = std::to_string(chapterId);
    std::vector<int> tasks;
    // The length test keeps apart chapters that begin with the same digits: for chapter 3, "305"
    // fits and "3005" doesn't.
    for (const LevelScoreTemplate& level : LevelScoreTemplate::all())
        if (level.Key.size() == begin.size() + 2 && level.Key.starts_with(begin)) tasks.push_back(level.id());
    return tasks;
}
