/*
 * Keeps one record for each kind of task and moves it along its climb as rewards are claimed. A
 * restore builds the records, steps them past the rewards already received and then adds what the
 * player has; later progress goes through the same counting, which switches a step between open
 * and done. Progress is a running total kept from step to step, so one count can satisfy several
 * steps. Congratulations and claims both look ahead along a climb without changing it; separate
 * calls then record what was shown or given.
 */
#include "Classes/game/util/tasks/AchievementManager.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/AchievementHelper.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"

#include <algorithm>

namespace {

bool contains(const AchievementManager::Ids& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

bool isDone(const std::pair<const GameTaskType, AchievementObj>& record) { return record.second.isDone(); }

// Whether the player never had it.
bool isStillNew(int itemId)
{
    // An id without an item counts as not new.
    const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    return item && !item->isActivated && item->count == 0;
}

} // namespace

AchievementObj::Status AchievementObj::getStatus() const
{
    // Finished is tested first, since an enforced id would otherwise make a climb with nothing
    // left to claim look Claimable.
    if (state == AchievementState::Finished) return AllClaimed;
    return isDone() || AchievementManager::getInstance()->isEnforceCompleted(id) ? Claimable : Open;
}

// --- the save ---

void AchievementManager::restoreDataAndSetDataByServer(const Ids& received)
{
    initAllAchievement();
    // Only the climb standing on a received id moves on. If 102 came before 101, it would be
    // passed over and the climb would stay at 102.
    for (const int id : received)
        if (AchievementObj* record = getAchievementObjById(id)) setAchievementToNext(*record);
    // Counted after the stepping, so that the totals meet the first unclaimed step and the claimed
    // ones aren't tracked as reached once more.
    initPlaneByPlayerData();
    showed_.clear();
    DataManager::getInstance()->getAchievementFlags(showed_);
}

void AchievementManager::initAllAchievement()
{
    std::map<int, GameTaskType> types; // by climb
    // The first row met for a climb decides its kind; step 203 belongs to climb 2, which starts at
    // 201.
    for (const AchievementTemplate& step : AchievementTemplate::all())
        types.try_emplace(step.id() / 100, GameTaskUtils::stringTypeToGameTaskType(step.Para1));
    records_.clear();
    for (const auto& [climb, type] : types) {
        const int first = climb * 100 + 1;
        const int target = AchievementHelper::getAchievementTargetCount(first);
        // One kind has room for one climb: of two with the same kind, the lower number stays.
        records_.try_emplace(type, AchievementObj{.id = first, .target = target, .type = type});
    }
}

void AchievementManager::initPlaneByPlayerData()
{
    enum Scope { Story = 1, Advanced = 2 };
    DataManager* data = DataManager::getInstance();
    const auto cleared = [&](Scope scope) {
        int count = 0;
        data->getTotalTaskFinished(scope, count);
        return count;
    };
    const auto withRank = [&](Scope scope, const char* rank) {
        int count = 0;
        data->getTotalTaskFinishedWithRankNoLessThan(scope, rank, count);
        return count;
    };
    ItemDataManager* items = ItemDataManager::getInstance();
    std::map<GameTaskType, int> counts = {
        {TaskType::PlayerLevels, owned(ItemId::PlayerLevel)},
        {TaskType::StoryLevels, cleared(Story)},
        {TaskType::StoryLevelsWithA, withRank(Story, "A")},
        {TaskType::StoryLevelsWithS, withRank(Story, "S")},
        {TaskType::AdvancedLevels, cleared(Advanced)},
        {TaskType::AdvancedLevelsWithA, withRank(Advanced, "A")},
        {TaskType::AdvancedLevelsWithS, withRank(Advanced, "S")},
        {TaskType::Recipes, static_cast<int>(items->getHavedRecipeItems().size())},
    };
    for (const int level : TaskConfigHelper::getSideTaskList(Story))
        counts[TaskType::SideLevels] += TaskConfigHelper::isCleared(level);
    std::map<int, int> clothes; // by item type
    for (const DressItem* dress : items->getActivateDress()) ++clothes[dress->type];
    // Several item types may share a collection, hence the adding. The factor makes an item id out
    // of a type, as getCollectionType() is asked by item id.
    for (const auto& [type, count] : clothes) counts[GameTaskUtils::getCollectionType(type * 10000)] += count;
    counts.erase(0); // what isn't collected
    // The records are fresh and stand at 0, so adding a total sets it. A kind without a climb is
    // ignored.
    for (const auto& [type, count] : counts) addAchievementPlane(type, count);
}

bool AchievementManager::isEnforceCompleted(int id) const { return contains(enforceCompleted_, id); }

// --- progress ---

void AchievementManager::addAchievementPlane(GameTaskType type, int amount)
{
    if (AchievementObj* record = getAchievementObjByType(type)) count(*record, amount);
}

void AchievementManager::count(AchievementObj& record, int amount) const
{
    // Compared with the state afterwards, this tracks the crossing alone: with a target of 10,
    // going from 9 to 12 is tracked and from 12 to 15 is not.
    const bool wasReached = record.planeIsDone();
    record.progress = std::max(0, record.progress + amount);
    if (!wasReached && record.planeIsDone()) BrightmereHelper::trackSingleEvent("achievements", {record.id, 0});

    // A loss can take a done step back to open. Finished fits neither branch and stays as it is.
    if (record.state == AchievementState::InProgress && record.planeIsDone())
        record.state = doneState(record.id);
    else if (record.isDone() && !record.planeIsDone())
        record.state = AchievementState::InProgress;
}

AchievementState AchievementManager::doneState(int id) const
{
    return isShowed(id) ? AchievementState::Done : AchievementState::NewlyDone;
}

void AchievementManager::setAchievementToNext(AchievementObj& record) const
{
    // A finished climb keeps the id and target of its last step, so it can still be found by that
    // id.
    if (AchievementHelper::isLastLevelInAchievementType(record.id)) {
        record.state = AchievementState::Finished;
        return;
    }
    // The id moves first because target and state belong to the new step, which is done at once if
    // the kept progress already reaches it.
    record.target = AchievementHelper::getAchievementTargetCount(++record.id);
    record.state = record.planeIsDone() ? doneState(record.id) : AchievementState::InProgress;
}

AchievementObj* AchievementManager::getAchievementObjByType(GameTaskType type)
{
    return engine::lookUp(records_, type);
}

AchievementObj* AchievementManager::getAchievementObjById(int id)
{
    const auto record = std::ranges::find_if(records_, [id](const auto& entry) { return entry.second.id == id; });
    return record == records_.end() ? nullptr : &record->second;
}

// --- congratulations ---

AchievementManager::Ids AchievementManager::getAllCanShowAchievement() const
{
    Ids ids;
    for (const auto& [type, record] : records_) {
        if (record.state != AchievementState::NewlyDone) continue;
        // A restore loads the flags after the counts, so a step can be NewlyDone although it was
        // celebrated before.
        if (!isShowed(record.id)) ids.push_back(record.id);
        // With targets of 5, 10 and 20 for 201 to 203 and a progress of 12, this adds 202 and
        // stops at 203. The target test must come first, as it moves the id that the flag test
        // reads.
        for (int id = record.id; !AchievementHelper::isLastLevelInAchievementType(id);) {
            if (record.progress < AchievementHelper::getAchievementTargetCount(++id) || isShowed(id)) break;
            ids.push_back(id);
        }
    }
    return ids;
}

void AchievementManager::updateAchievementStateNewDoneToDone(int id)
{
    if (AchievementObj* record = getAchievementObjById(id); record && record->state == AchievementState::NewlyDone)
        record->state = AchievementState::Done;
    // The id may lie ahead of the step where the climb stands. Its flag is stored all the same,
    // and doneState() finds it when the climb gets there.
    if (isShowed(id)) return;
    showed_.push_back(id);
    DataManager::getInstance()->addAchievementFlagByAchievementId(id);
}

bool AchievementManager::isShowed(int id) const { return contains(showed_, id); }

// --- rewards ---

bool AchievementManager::isHaveCanRewardAchievementTask() const { return std::ranges::any_of(records_, isDone); }

AchievementManager::Ids AchievementManager::getAllCanReceiveAchievements() const
{
    Ids ids;
    Records records = records_; // as they will stand after each reward
    // A reward can complete a step in a climb that this pass has already gone by, so passes repeat
    // until nothing is done.
    while (std::ranges::any_of(records, isDone)) {
        for (auto& [type, record] : records) {
            while (record.isDone()) {
                ids.push_back(record.id);
                countReward(records, record.id);
                setAchievementToNext(record);
            }
        }
    }
    return ids;
}

void AchievementManager::countReward(Records& records, int id) const
{
    const ItemCount reward = AchievementHelper::getAchievementReward(id);
    const GameTaskType collection = GameTaskUtils::getCollectionType(reward.itemId);
    // Only a first copy adds to a collection, and 0 means that the item belongs to none.
    if (collection == 0 || reward.count <= 0 || !isStillNew(reward.itemId)) return;
    if (AchievementObj* record = engine::lookUp(records, collection)) count(*record, 1);
}

void AchievementManager::setAchievementsGeted(const Ids& ids)
{
    // An id that its climb has already left finds no record. The ids of one climb must therefore
    // ascend, as getAllCanReceiveAchievements() lists them.
    for (const int id : ids)
        if (AchievementObj* record = getAchievementObjById(id)) setAchievementToNext(*record);
}
