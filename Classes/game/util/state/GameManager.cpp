/*
 * Holds the state of the running game that other classes read and change directly, and answers
 * questions about levels and bought packages from it. Results of levels aren't kept here but read
 * from the database through bestRank, on which both passing a level and claiming its reward
 * depend. onLogout puts the player's own data back to its defaults.
 */
#include "Classes/game/util/state/GameManager.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/Common.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/tables/Levels.h"
#include "engine/core/Log.h"

namespace {

constexpr float ShortScreen = 1034, FullScreen = 1353;

} // namespace

GameManager::GameManager()
    : shortScreen(Common::getVisibleHeight() < ShortScreen), attributionId(AppsflyerHelper::getAppsFlyerUniqueID())
{
    engine::Log::write(engine::Log::Debug, "GameManager", "the attribution id was read");
}

GameManager::~GameManager() = default;

void GameManager::onLogout()
{
    playerData = {};
    activityData.clear();
    summaryData.clear();
    mysteryShopData.clear();
    contestData.clear();
    friendLimit = friendDailyStamina = friendAcceptStamina = robotStaminaCd = 0;
    mapRightButtonsOpen = true;
    clearFriendLevelData();
    clearLookBookNotifyDatas();
    materialCollectTips.clear();
    lookbookLikeIds.clear();
    lookbookTags.clear();
}

bool GameManager::isAdaptOnResolution(bool strict)
{
    const float height = Common::getVisibleHeight();
    // Strict leaves out the short screens: a height of 1000 is true only without it, 1200 is true
    // either way, and 1353 is false either way.
    return height < FullScreen && (!strict || height >= ShortScreen);
}

int GameManager::getCreatedTime() const { return ScheduleManager::getServerTime() - createTime; }

bool GameManager::isHavaActivedLimitTimeReward() const
{
    // One reward in state 0 is enough; without any rewards the answer is false.
    return std::ranges::any_of(limitTimeRewards, [](const auto& reward) { return reward.second.state == 0; });
}

ScoreRank GameManager::bestRank(int levelId)
{
    int score = 0;
    std::string rank;
    // A level without a readable result gets None. Callers test for ranks above F, so the order of
    // the values in ScoreRank matters.
    if (DataManager::getInstance()->getTaskBestScoreAndRank(levelId, score, rank) != 0) return ScoreRank::None;
    return Scorer::stringToRank(rank);
}

bool GameManager::isPassChapterTask(int levelId) const { return bestRank(levelId) > ScoreRank::F; }

void GameManager::setMaxMainTask(int levelId)
{
    // Event and side tasks must not raise either of the two highest levels.
    if (TaskConfigHelper::isEventTask(levelId) || TaskConfigHelper::isSideTask(levelId)) return;
    int& highest = TaskConfigHelper::isStoryTask(levelId) ? maxMainTask : maxOtherTask;
    // Only ever raises the value, so playing an older level again changes nothing.
    highest = std::max(highest, levelId);
}

bool GameManager::canClaimTaskReward(int levelId) const
{
    const ScoreRank best = bestRank(levelId);
    const std::string& needed = LevelRewardTemplate::get(levelId).Onetime2rate;
    // The level has to be passed in any case: an empty requirement, or one of F, still asks for a
    // rank above F.
    return best > ScoreRank::F && (needed.empty() || best >= Scorer::stringToRank(needed));
}

void GameManager::insertIapPackageBuyedCount(int id, int buyedCount, int extraCount)
{
    // A package that is already there keeps its counts; setIapPackageBuyedCount is the way to
    // change them.
    iapPackageBuyedCounts.try_emplace(id, IapPackageBuyedCount{buyedCount, extraCount});
}

int GameManager::getIapPackageBuyedCount(int id) const
{
    const auto package = iapPackageBuyedCounts.find(id);
    // -1 tells an unknown package from one that was bought 0 times.
    return package == iapPackageBuyedCounts.end() ? -1 : package->second.buyedCount;
}

void GameManager::setIapPackageBuyedCount(int id, int count)
{
    const auto package = iapPackageBuyedCounts.find(id);
    // An unknown package is ignored, so it has to be inserted first.
    if (package != iapPackageBuyedCounts.end()) package->second.buyedCount = count;
}
