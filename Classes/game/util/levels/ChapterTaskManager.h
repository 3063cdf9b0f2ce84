#pragma once

#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "framework/Singleton.h"

#include <map>
#include <string>
#include <vector>

enum class TaskDifficulty : int { Normal = 0, Advanced = 1 };
enum class ChapterTargetType : int { Stars = 0, Clothes = 1, Outfit = 2 };

constexpr TaskDifficulty TaskIdToTaskDifficulty(int taskId) { return TaskDifficulty(taskId > 10000); }
constexpr int GetChapterIdByTaskId(int taskId) { return taskId / 100; }

struct TaskItem {
    int taskId = 0, number = 0;
    bool isSide = false;
    TaskDifficulty difficulty = TaskDifficulty::Normal;
    TaskConfigHelper::TaskLimit limit;
    std::vector<int> suggestions;
    std::vector<TaskConfigHelper::RewardInfo> rewards;
    std::vector<ItemCount> oneTimeRewards;

    // What the player has done there.
    char rank = 'N';
    int bestScore = 0, timesPlayed = 0;
    std::map<int, int> friendScores;
    void restorePlayerData();
};

struct ChapterItem {
    int id = 0;
    std::string name, shortName, scenePath, music;
    std::map<ChapterTargetType, int> targets;
    int firstSideLevel = 0;
    bool isAccessible = false;
    std::map<int, TaskItem> tasks;

    TaskItem* getTaskItem(int taskId);
};

// All chapters with their levels as records, for whoever wants to walk through them. Screens ask ChapterConfigHelper
// and TaskConfigHelper instead.
class ChapterTaskManager : public Singleton<ChapterTaskManager> {
public:
    void initData();
    // Null for what isn't there.
    ChapterItem* getChapter(int chapterId);

    int getMaxPassTask(TaskDifficulty difficulty) const;

    void clearAllData() { chapters_.clear(); }

    // Nothing in the game calls these.
    TaskItem* getTaskItemByTaskId(int taskId);
    // Only raises it. Side levels don't count.
    void setMaxPassTask(int taskId);
    // What the player has done in each level.
    void clearServerData();

private:
    std::map<TaskDifficulty, int> maxPassTasks_;
    std::map<int, ChapterItem> chapters_;
};

// Stars for a name that it doesn't know.
// Nothing in the game calls this.
ChapterTargetType StringToChapterTargetType(const std::string& name);
