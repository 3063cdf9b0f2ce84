#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/state/ActivityData.h"
#include "Classes/game/util/state/ContestData.h"
#include "Classes/game/util/state/PlayerData.h"
#include "Classes/game/util/state/SummaryData.h"
#include "Classes/game/util/tasks/DailyTaskInfo.h"
#include "engine/graphics/Texture.h"
#include "framework/Singleton.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

enum class ScoreRank : int;
namespace engine {
class Json;
} // namespace engine

// A friend who has passed a level.
struct FriendLevelData {
    std::string playerId, nick, fbName;
    int level = 1;
    int score = 0;
    int frameId = 0;

    std::string getViewName() const;
};

struct LookBookNotifyStruct {
    int id = 0;
    int informer = 0; // the player who caused it
    std::string name;
    int level = 1;
    int type = 0;
    std::string noticeText;
    int noticeTime = 0;
    std::string targetKey; // parts joined by "_", the first a player's code
    int notifyTime = 0;
    int expireTime = 0;
    std::string content;
    bool read = false;
};

struct IapPackageBuyedCount {
    int buyedCount = 0;
    int extraCount = 0;
};

// The player has left a studio to look for a material that was missing.
struct ItemMaterialCollectTipsInfo {
    int sourceId = 0;
    int itemId = 0;
    int needCount = 0;

    bool isCollected() const { return sourceId > 0; }
    void clear() { *this = {}; }
};

// What the loading picture can show of another player.
struct ContestSuit {
    int playerId = 0;
    std::string name;
    ClothesSet outfit;
};

struct LimitTimeReward {
    int state = 0; // 0 while it can be had
    int endTime = 0;
};

// What the server told of the player, apart from items: the save fills it, screens read it and keep it up to date.
class GameManager : public Singleton<GameManager> {
public:
    PlayerData playerData;
    ContestData contestData;
    SummaryData summaryData;
    MysteryShopData mysteryShopData;
    ActivityData activityData;
    MonthlyCardData monthlyCardData;

    // For a player who leaves. The next save brings the rest.
    void onLogout();

    // --- screen ---

    bool shortScreen = false;
    // Whether layouts must shrink; strictly only those between the two sizes.
    static bool isAdaptOnResolution(bool strict);
    // Backgrounds that one scene hands to the next.
    engine::Ref<engine::SpriteFrame> dialogueBackground, mapSnapshot;
    bool mapRightButtonsOpen = true;
    // A guide that goes on in another scene: the number that its reader expects, or 0, and its name.
    int pendingGuideScene = 0;
    std::string pendingGuideName;

    // --- account ---

    std::string attributionId;
    int createTime = 0;
    int playerAge = 0;
    void setCreateTime(int time) { createTime = time; }
    // The account's age in seconds.
    int getCreatedTime() const;
    bool dressRecommendFlag = false;
    // By feature; those that aren't 0 are switched off.
    std::map<std::string, int> functionSwitches;
    std::map<int, LimitTimeReward> limitTimeRewards;
    ItemMaterialCollectTipsInfo materialCollectTips;

    // Nothing in the game calls this.
    bool isHavaActivedLimitTimeReward() const;

    // --- levels ---

    int maxMainTask = 0;  // the highest ones passed, of the story
    int maxOtherTask = 0; // and of the advanced chapters
    // The best that came of a level; ScoreRank::None for one that was never played.
    static ScoreRank bestRank(int levelId);
    // With a better rank than F.
    bool isPassChapterTask(int levelId) const;
    // Only raises them. Levels of events and side levels don't count.
    void setMaxMainTask(int levelId);
    // Whether the rank suffices for the reward of the first clear.
    bool canClaimTaskReward(int levelId) const;

    // --- tasks of the day and of the week, by id; points for them bring rewards, too ---

    std::map<int, DailyTaskInfo> dailyTasks, weeklyTasks;
    std::map<int, int> dailyTaskPointStatus, weeklyTaskPointStatus; // 1 for a reward taken
    int dailyTaskPoints = 0, weeklyTaskPoints = 0;

    // Nothing done yet.
    void initDailyTaskMaps();
    void initWeeklyTaskMaps();
    void initDailyTaskPointMaps();
    void initWeeklyTaskPointMaps();

    void changeDailyTaskProgress(int taskType, int amount);
    void changeWeeklyTaskProgress(int taskType, int amount);

    void setDailyTaskRewardReceived(int id) { dailyTasks[id].rewardReceived = true; }
    void setWeeklyTaskRewardReceived(int id) { weeklyTasks[id].rewardReceived = true; }
    int getDailyTaskPointStatus(int id) const;
    int getWeeklyTaskPointStatus(int id) const;
    // Unknown ones are ignored.
    void setDailyTaskPointStatus(int id, int state);
    void setWeeklyTaskPointStatus(int id, int state);
    // Whether an open event adds to the reward for so many points.
    bool haveActivityRewardByDailyPointId(int id) const;

    enum TaskStatus : int { InProgress = 0, Finished = 1, Rewarded = 2, Unavailable = 3 };
    int getDailyTaskStatus(int id, int cycleKind);
    std::vector<int> getAllCanReceiveDailyIds();
    // Rewards that wait, for tasks and for points.
    int getAvailDailyTaskCount();
    int getAvailWeeklyTaskCount();
    // Free stamina.
    bool canReceiveEnergyRewardByTaskId(int id);
    bool canReceiveEnergyReward();
    std::vector<int> getCanReceiveEnergyRewardTasks();

    // Nothing in the game calls these.
    void setDailyTaskProgress(int id, int value) { dailyTasks[id].progress = value; }
    void setWeeklyTaskProgress(int id, int value) { weeklyTasks[id].progress = value; }
    bool isDailyTaskRewardReceived(int id) const;
    bool isWeeklyTaskRewardReceived(int id) const;

    // --- friends ---

    int friendLimit = 0;
    int friendDailyStamina = 0;
    int friendAcceptStamina = 0;
    bool robotFriendAdded = false;
    int robotStaminaCd = 0;     // seconds, when it was told
    int robotStaminaCdTime = 0; // the device's uptime then

    std::map<int, std::vector<FriendLevelData>> friendLevelData; // who has passed each level
    bool isHavaFriendLevelData(int levelId) const { return friendLevelData.contains(levelId); }
    std::vector<FriendLevelData> getFriendLevelData(int levelId) const;
    void setFriendLevelDataMap(int levelId, std::vector<FriendLevelData> friends);
    // The highest levels passed, too.
    void clearFriendLevelData();
    // Asks for a chapter now and every 300 seconds; "99FriendLevelDataUpdate" and its number say that it is there.
    void scheduleFriendLevelDataUpdate(int chapter);
    void reqFriendLevelData(int chapter);
    void clearAndRepetReqFriendLevelData();
    // Those who have come as far as this level and no further.
    std::vector<FriendLevelData> getMaxLevelFriendByChapter(int levelId) const;

    // --- purchase packages: how often they were bought ---

    std::map<int, IapPackageBuyedCount> iapPackageBuyedCounts;

    // Nothing in the game calls these.
    void insertIapPackageBuyedCount(int id, int buyedCount, int extraCount);
    // -1 for one that isn't known.
    int getIapPackageBuyedCount(int id) const;
    bool haveIapPackageBuyedCountData(int id) const { return iapPackageBuyedCounts.contains(id); }
    void setIapPackageBuyedCount(int id, int count);
    IapPackageBuyedCount& getIapPackageBuyedCountData(int id) { return iapPackageBuyedCounts[id]; }
    void clearPackageBuyedCount() { iapPackageBuyedCounts.clear(); }

    // --- lookbook ---

    int lookbookLogLimit = 12; // posts that the player may have
    int lookbookLogCount = 0;
    std::vector<LookBookNotifyStruct> lookbookNotifies;
    std::set<std::string> lookbookLikeIds; // posts that the player likes
    std::vector<int> lookbookTags;

    void clearLookBookNotifyDatas() { lookbookNotifies.clear(); }
    // Tells "LookBookNotify" when it is done; the callback gets the reply's code.
    void onGetLookBookNotifysReq(std::function<void(int)> done = nullptr);
    const std::vector<int>& getLookbookTags() const { return lookbookTags; }
    void setLookbookTags(std::vector<int> tags) { lookbookTags = std::move(tags); }
    // False when it was known already.
    bool addLookbookLikeId(const std::string& postId) { return lookbookLikeIds.insert(postId).second; }
    void clearLookbookLikeId() { lookbookLikeIds.clear(); }

    // Nothing in the game calls these.
    void setAllLookBookNotifiesRead();
    void addLookbookTag(int tag) { lookbookTags.push_back(tag); }

    // --- outfits of a contest and of the player; the loading picture shows a page of the game instead ---

    std::string selfImageNick;
    ClothesSet selfImageOutfit;
    int selfImageBackground = 0;
    bool selfImageUsed = true; // nothing fresh is there
    int contestSuitsId = 0;
    std::vector<ContestSuit> contestSuits;
    bool contestSuitsUsed = true;

    // Kind 1 are the outfits, 2 is the player.
    void reqGetLoadingInfoData(int kind);
    void clearLoadingInfo();
    // Asks for what was shown already.
    void renewLoadingInfo();
    // What a reply or the save says of them; null for nothing.
    void readContestSuits(const engine::Json* suits);
    void readSelfImage(const engine::Json* image);

    // --- mail ---

    // What is new. Whoever looks at the mailbox hears of failures, the periodic jobs don't.
    void refreshMailList(bool silent);

    // --- events of the whole server ---

    void refreshFullServerEvent();
    void refreshFullServerBuyPackage();

private:
    friend Singleton;
    GameManager();
    ~GameManager();
    void readFriendLevels(const engine::Json& levels);
    void readNotices(const engine::Json* notices);

    std::set<int> friendLevelChapters_; // that are kept up to date
};
