#pragma once

#include "config/ItemCount.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

class ClothesSet;
struct CGEntry;
struct DialogueMessage;
enum class DressType : int;
enum class ScoreRank : int;

// The levels, by task id: chapter x 100 + the level's number in it. What they are called, what comes before and after,
// what they cost, ask for, tell and give.
class TaskConfigHelper {
public:
    // By the kind of their chapter.
    static bool isStoryTask(int taskId) { return taskId >= 1 && taskId <= 9999; }
    static bool isAdvancedTask(int taskId) { return taskId >= 10001 && taskId <= 99999; }
    static bool isEventTask(int taskId) { return taskId >= 100001 && taskId <= 8999999; }
    static bool isWorldBossTask(int taskId) { return taskId >= 9000001 && taskId <= 9999999; }
    // Played with a better rank than F.
    static bool isCleared(int taskId);

    // --- Order and names ---

    static int getNextTaskId(int taskId);
    // The one that must come before. For side levels that is the level which unlocks them.
    static int getPrevTaskId(int taskId);
    static bool isSideTask(int taskId);
    // "3-5"; side levels have marks of their own.
    static std::string getTaskSerial(int taskId);
    static std::string getTaskName(int taskId);
    static std::string getTaskFullName(int taskId);
    // Whether the map lets the player in, and whether a shortcut does.
    static bool isTaskOpen(int taskId);
    static bool isCanInTask(int taskId);

    // Side levels of the normal chapters (1), the advanced ones (2) or all.
    static std::vector<int> getSideTaskList(int chapterKind);
    static std::vector<int> getTaskListForChapter(int chapterId);

    // The next level on the way to a target.
    // Nothing in the game calls this.
    static int getAutoClearNextTaskId(int taskId, int targetTaskId);

    // --- Costs and limits ---

    static int getTaskStaminaCost(int taskId);
    static int getTaskDailyFreeTimes(int taskId);
    // What the n-th extra play costs; none when it isn't for sale. Type 0 is the usual one of the level, other types
    // are those of StepChargeTemplate.
    static std::optional<ItemCount> getTaskBuyPriceByTimes(int times, int taskId, int type = 0);
    static int getMaxBuyCount(int taskId, int type = 0);

    // 1 for a level that is only a story.
    static int getLevelType(int taskId);
    static bool isStoryOnly(int taskId) { return getLevelType(taskId) == 1; }

    struct TaskLimit {
        enum Type : int { None, Barred, OnlyThese };
        int type = None;
        std::vector<DressType> dressTypes;
        std::vector<int> itemIds; // to be worn

        bool allows(DressType slot) const;
    };
    static TaskLimit getTaskLimit(int taskId);

    // The name that players see for "A1" to "E2".
    static std::string taskParamValueToParamName(const std::string& code);
    static std::vector<std::string> getTaskParameterList(int taskId);

    struct RankInfo {
        int playerId = 0; // 0 is the player
        std::string name;
        int score = 0;

        bool operator==(const RankInfo&) const = default;
    };
    static constexpr int robotFriendId = 2000000001;
    // The player and the friends, best first.
    static std::vector<RankInfo> getTaskPlayerRankInfo(int taskId);

    // Nothing in the game calls these.
    static int getTaskMaxAccessoryCount(int taskId);
    // Whether there is an accessory that may be worn.
    static bool isAccEntryAvailableInTaskLimit(const TaskLimit& limit);

    // --- Rewards ---

    struct RewardInfo {
        int itemId = 0;
        int packageId = -1; // instead of an item
        ScoreRank rank{};   // to be reached
        int chance = 0;     // in 1/10000
        bool isTimeLimited = false;
    };
    static std::vector<RewardInfo> getTaskRewardInfo(int taskId);
    // What one play could give, by the dice of this device. What it does give is the server's business.
    static std::vector<ItemCount> getTaskRewardItems(int taskId, ScoreRank rank);
    static int getTaskRewardGold(int taskId, ScoreRank rank);

    struct PackageItem {
        int itemId = 0;
        int count = 0;
        int weight = 0;
    };
    static std::vector<PackageItem> getRewardPackageItemList(int packageId);
    // 0 when there is nothing to draw.
    static int randItemFromRewardPackage(int packageId);
    static std::string getRewardPackageIconFilename(int packageId);

    // For the first clear with this rank or better.
    static std::vector<ItemCount> getTaskOneTimeRewardInfo(int taskId);
    static ScoreRank getTaskOneTimeRewardRank(int taskId);

    // --- Story ---

    // Stages 1 and 3 come before the dressing room, all others after the rating.
    static std::vector<DialogueMessage> getTaskDialogue(int taskId, int stage);
    static bool isFinaleExistInTask(int taskId);
    // The cut scene that belongs to a line.
    static std::vector<CGEntry> getTaskCGDetail(const std::string& lineKey);
    static ClothesSet getStoryClothesSet(int taskId, int stage);

    static std::string getRoomBgMusicKey(int backgroundItemId);

    struct EventLevelLook {
        std::string background; // the id of a room background item
        std::string soundKey;
    };
    // By level, from the first. Empty for a chapter that isn't there.
    static std::vector<EventLevelLook> getEventChapterBgs(int eventChapterId);

    // Nothing in the game calls this.
    static ClothesSet getAutoClearTaskSuggestion(int taskId);
};
