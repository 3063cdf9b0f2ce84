/*
 * Builds records of chapters and levels from the config tables and keeps them in a map, from which
 * the lookups hand out pointers. initData() has to run first; until then the lookups find nothing.
 * The pointers lead into the map, so none may be kept across clearAllData() or another initData().
 * The highest passed levels are stored apart from the records and survive both.
 */
#include "Classes/game/util/levels/ChapterTaskManager.h"

#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "config/tables/Levels.h"
#include "engine/core/Lookup.h"

#include <algorithm>

namespace {

using Chapters = ChapterConfigHelper;
using Tasks = TaskConfigHelper;

// Any kind other than dress and outfit ends up as Stars, NoGoal included.
ChapterTargetType targetOf(int goalKind)
{
    if (goalKind == Chapters::DressGoal) return ChapterTargetType::Clothes;
    return goalKind == Chapters::OutfitGoal ? ChapterTargetType::Outfit : ChapterTargetType::Stars;
}

TaskItem readTask(int taskId)
{
    // The id holds everything: 10203 is level 3 of chapter 102, and Advanced because it is above
    // 10000.
    return {.taskId = taskId,
            .number = taskId % 100,
            .isSide = Tasks::isSideTask(taskId),
            .difficulty = TaskIdToTaskDifficulty(taskId),
            .limit = Tasks::getTaskLimit(taskId),
            .suggestions = itemsOf(LevelSuggestionTemplate::get(taskId).dressRun()),
            .rewards = Tasks::getTaskRewardInfo(taskId),
            .oneTimeRewards = Tasks::getTaskOneTimeRewardInfo(taskId)};
}

ChapterItem readChapter(int id)
{
    ChapterItem chapter{.id = id,
                        .name = Chapters::getChapterName(id),
                        .shortName = Chapters::getChapterShortName(id),
                        .scenePath = Chapters::getChapterJsonFilename(id),
                        .music = ChapterTemplate::get(id).bgmkey,
                        .firstSideLevel = Chapters::getChapterFirstSideLevel(id),
                        .isAccessible = Chapters::isChapterAccessible(id)};
    // emplace() keeps the first entry, so of two goals with the same target type the second is
    // dropped.
    for (const Chapters::Goal& goal : Chapters::getChapterLimitVec(id))
        chapter.targets.emplace(targetOf(goal.kind), goal.target);
    for (const int taskId : Tasks::getTaskListForChapter(id)) chapter.tasks.emplace(taskId, readTask(taskId));
    return chapter;
}

} // namespace

ChapterTargetType StringToChapterTargetType(const std::string& name)
{
    return targetOf(Chapters::chapterTaskTypeToInt(name));
}

void TaskItem::restorePlayerData()
{
    rank = 'N';
    bestScore = timesPlayed = 0;
    friendScores.clear();
}

TaskItem* ChapterItem::getTaskItem(int taskId) { return engine::lookUp(tasks, taskId); }

void ChapterTaskManager::initData()
{
    // Needed because emplace() would leave existing chapters as they are. The rebuilt levels start
    // without any player data.
    clearAllData();
    for (const ChapterTemplate& row : ChapterTemplate::all()) chapters_.emplace(row.id(), readChapter(row.id()));
}

ChapterItem* ChapterTaskManager::getChapter(int chapterId) { return engine::lookUp(chapters_, chapterId); }

TaskItem* ChapterTaskManager::getTaskItemByTaskId(int taskId)
{
    ChapterItem* chapter = getChapter(GetChapterIdByTaskId(taskId));
    return chapter ? chapter->getTaskItem(taskId) : nullptr;
}

void ChapterTaskManager::setMaxPassTask(int taskId)
{
    if (Tasks::isSideTask(taskId)) return;
    // A difficulty seen for the first time starts at 0. With 305 stored, passing 204 leaves 305.
    int& highest = maxPassTasks_[TaskIdToTaskDifficulty(taskId)];
    highest = std::max(highest, taskId);
}

int ChapterTaskManager::getMaxPassTask(TaskDifficulty difficulty) const
{
    return engine::valueOr(maxPassTasks_, difficulty);
}

void ChapterTaskManager::clearServerData()
{
    // Resets only the player's part of each level; the configured part stays usable without
    // another initData().
    for (auto& [chapterId, chapter] : chapters_)
        for (auto& [taskId, task] : chapter.tasks) task.restorePlayerData();
}
