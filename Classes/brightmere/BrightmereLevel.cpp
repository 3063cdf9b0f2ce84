/*
 * Turns the result of a level into analytics events and sends them as one batch. The helpers in
 * the unnamed namespace each pack several facts into one parameter, and handleStageClearData
 * places them in events whose parameters count by position. Owned amounts are read at the moment
 * of the call, so the batch shows what the player holds then. A first clear of a milestone level
 * is also reported through AppsflyerHelper, outside the batch.
 */
#include "Classes/brightmere/BrightmereHelper.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/state/GameQuestions.h"

#include <set>

// What is told about a cleared level.
namespace {

// Levels whose first clear is a milestone for the attribution.
const std::map<int, const char*> milestones = {{203, "level0203_achieved"}, {305, "level0305_achieved"}};

// Two counts in one text, not a decimal number: joined(120, 4500) gives "120.4500".
std::string joined(int a, int b) { return std::to_string(a) + "." + std::to_string(b); }

// Entries follow the key order of the map, so equal scores always give the same text: {"a": 10,
// "b": 7} becomes "a.10;b.7". An empty map gives an empty text.
std::string genScoreDetailParam(const std::map<std::string, int>& scores)
{
    std::string text;
    for (const auto& [parameter, score] : scores)
        text += (text.empty() ? "" : ";") + parameter + "." + std::to_string(score);
    return text;
}

// Counts entries, not amounts: one drop of three equal items adds 1, two separate drops of the
// same item add 2.
int genRareDropParam(int taskId, const std::vector<EarnedItem>& drops)
{
    std::set<int> rare;
    for (const TaskConfigHelper::RewardInfo& reward : TaskConfigHelper::getTaskRewardInfo(taskId))
        if (reward.rank == ScoreRank::S) rare.insert(reward.itemId);
    return static_cast<int>(
        std::ranges::count_if(drops, [&](const EarnedItem& drop) { return rare.contains(drop.itemId); }));
}

// How many slots are filled, and how many the player could have filled by free choice.
std::string genDressPartParam(int taskId, const ClothesSet& outfit)
{
    const TaskConfigHelper::TaskLimit limit = TaskConfigHelper::getTaskLimit(taskId);
    int open = 0;
    for (int type = static_cast<int>(DressType::Hair); type <= static_cast<int>(DressType::FrontSetRight); ++type) {
        const DressType slot{type};
        // The digits above the last four of an item id are its dress type: 70123 / 10000 = 7, so
        // that item takes slot 7 out of the free choice.
        const bool prescribed = std::ranges::any_of(limit.itemIds, [=](int id) { return id / 10000 == type; });
        open += limit.allows(slot) && !prescribed && GameQuestions::get().ownsDressFor(slot);
    }
    return joined(static_cast<int>(outfit.clothesMap().size()), open);
}

} // namespace

void BrightmereHelper::handleStageClearData(const LevelResultRecord& result, const StageClear& clear)
{
    const int level = result.levelId;
    // Reading the timer also resets it, so it's read even for a clear that wasn't played, whose
    // seconds are left out below.
    const int seconds = GameTimerManager::getInstance()->getDurationAndReset(GameTimerType::LevelRoom);
    const bool won = result.score.rank != ScoreRank::F;

    std::vector<BrightmereEvent> events;
    // The fourth parameter is 3 for a first clear, 0 for a repeated one and 1 for a level that
    // wasn't played, whatever firstClear says.
    events.push_back(BrightmereEvent(
        "levelEnd",
        {brightmereLevel(level), joined(owned(ItemId::Stamina), owned(ItemId::Gold)), owned(ItemId::Diamonds),
         clear.played ? (clear.firstClear ? 3 : 0) : 1, won ? 1 : 0, Scorer::rankToStartNum(result.score.rank),
         genScoreDetailParam(result.score.points), clear.played ? std::to_string(seconds) : std::string()}));
    events.push_back(
        BrightmereEvent("levelDetail", {genDressPartParam(level, result.outfit), clear.played ? clear.hintsShown : 0,
                                        genRareDropParam(level, result.rewardItems), clear.firstClear ? 1 : 0}));
    if (result.newMaxStamina > 0) events.push_back(BrightmereEvent("roleLevelUp", {owned(ItemId::PlayerLevel)}));
    events.push_back(genSingleRewardItemEvent(ItemId::Gold, result.gold, BrightmereSource::Level));
    for (const EarnedItem& item : result.rewardItems)
        events.push_back(genSingleRewardItemEvent(item.itemId, item.count, BrightmereSource::Level));
    trackEvent(events);

    const auto milestone = milestones.find(level);
    // Level 203 sends "level0203_achieved" on its first clear and nothing on later ones.
    if (clear.firstClear && milestone != milestones.end()) AppsflyerHelper::trackEvent(milestone->second);
}
