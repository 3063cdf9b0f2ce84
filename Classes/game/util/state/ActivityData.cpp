/*
 * Keeps the player's progress, rewards and grids of the timed events in maps keyed by event or
 * grid id. Questions about progress and rewards go through lookups that leave the maps as they
 * are, while the setters create what isn't there. The nine-grid needs an order: initJiugonggeMap
 * gives each grid its cells, setJiugonggeData fills them, and checkUnlock then looks at the cells
 * of the grid before. It has to be called again after those cells change, as isJiugonggeUnlock
 * only reads the stored result.
 */
#include "Classes/game/util/state/ActivityData.h"

#include "Classes/game/util/net/ReplyNumbers.h"
#include "config/DrawRules.h"
#include "config/tables/Draws.h"
#include "config/tables/General.h"
#include "engine/core/Lookup.h"
#include "events/LatticeConfig.h"

namespace {

int valueOf(const std::map<int, std::map<int, int>>& events, int act, int key)
{
    // Looks up in two steps without operator[], so asking for an unknown event doesn't create an
    // entry for it.
    const auto* values = lookUp(events, act);
    return values ? valueOr(*values, key) : 0;
}

} // namespace

void FindTreasureActivityData::setActivityRewardClaimd(int position)
{
    // Only the first treasure at this position is marked; a position without one changes nothing.
    const auto treasure = std::ranges::find(treasures, position, &Treasure::position);
    if (treasure != treasures.end()) treasure->claimed = true;
}

int FindTreasureActivityData::luckPercent() const
{
    const int full = ParaConfigTemplate::get("4003").para;
    // Multiplies in 64 bits before dividing, since a luck of 30,000,000 times 100 no longer fits
    // an int. A luck of 30 with a full value of 120 gives 25; a full value of 0 gives 0 instead of
    // a division by zero.
    return full ? bounded::amount(int64_t{luckValue} * 100 / full) : 0;
}

bool FindTreasureActivityData::hasRareTreasure() const
{
    // Claimed treasures count as well, so the answer stays true after the player has taken it.
    return std::ranges::count(treasures, ParaConfigTemplate::get("4001").para, &Treasure::packId) > 0;
}

// --- progress ---

int ActivityData::getActivityPlane(int act, int key) const { return valueOf(activityPlanes, act, key); }

void ActivityData::setActivityPlane(int act, int value, int key)
{
    // Values of 0 or below are stored too, unlike in setActivitySelfPlane, so progress can be put
    // back to 0 here.
    if (key >= 0) activityPlanes[act][key] = value;
}

void ActivityData::addActivityPlane(int act, int amount, int key)
{
    // A key that isn't there starts from 0. An amount of 0 passes as well and creates the key.
    if (amount >= 0 && key >= 0) activityPlanes[act][key] += amount;
}

ActivityData::Planes ActivityData::getActivityPlaneMap(int act) const
{
    const Planes* planes = lookUp(activityPlanes, act);
    // Hands out a copy; changes to it don't reach the stored progress.
    return planes ? *planes : Planes();
}

void ActivityData::clearActivityPlaneMap(int act)
{
    // Without this question operator[] would create an entry for an unknown event. A known event
    // keeps its entry, with nothing in it.
    if (activityPlanes.contains(act)) activityPlanes[act].clear();
}

int ActivityData::getActivitySelfPlane(int act, int key) const { return valueOf(activitySelfPlanes, act, key); }

void ActivityData::setActivitySelfPlane(int act, int value, int key)
{
    // A value of 0 or less is ignored and leaves the earlier one standing.
    if (value > 0 && key >= 0) activitySelfPlanes[act][key] = value;
}

void ActivityData::addActivitySelfPlane(int act, int amount, int key)
{
    if (amount > 0 && key >= 0) activitySelfPlanes[act][key] += amount;
}

int ActivityData::getActivitySelfTotal(int act) const
{
    const Planes* planes = lookUp(activitySelfPlanes, act);
    if (!planes) return 0;
    // Counts keys, not their sum: the values 3, 0 and 1 give 2.
    return static_cast<int>(std::ranges::count_if(*planes, [](const auto& plane) { return plane.second > 0; }));
}

int ActivityData::getFullActivityPlane(int act) const { return valueOr(fullActivityPlanes, act); }

void ActivityData::addFullActivityPlane(int act, int amount)
{
    if (amount > 0) fullActivityPlanes[act] += amount;
}

// --- rewards ---

int ActivityData::getRewardClaimCount(int act, int index) const { return valueOf(activityRewardCounts, act, index); }

void ActivityData::changeActivityRewardCount(int act, int index, int delta)
{
    int& count = activityRewardCounts[act][index];
    // A count stops at 0: 1 changed by -3 gives 0. The entry is created even if the count stays 0,
    // and getClaimedRewardMaxIdx then sees its index.
    count = std::max(0, count + delta);
}

int ActivityData::getClaimedRewardMaxIdx(int act) const
{
    const auto* counts = lookUp(activityRewardCounts, act);
    if (!counts) return 0;
    // The map is sorted, so its last key is the highest index, whatever its count. The keys 0, 1
    // and 4 give 5; a known event without any entries gives 1.
    return counts->empty() ? 1 : std::max(0, counts->rbegin()->first) + 1;
}

// --- single events ---

void ActivityData::setFindTreasureActivityData(int act, FindTreasureActivityData data)
{
    // Overwrites the id that came with the data, so that it agrees with the key in the map.
    data.activityId = act;
    findTreasureActivityDatas[act] = std::move(data);
}

FindTreasureActivityData& ActivityData::getFindTreasureActivityDataByChapterId(int chapter)
{
    for (auto& [act, data] : findTreasureActivityDatas)
        if (data.chapterId == chapter) return data;
    // The reference has to point at something, so without a match it is the entry of event 0,
    // created if needed.
    return findTreasureActivityDatas[0];
}

void ActivityData::onAddGreetingCardActivityPlane()
{
    for (auto& [act, cards] : greetingCardsActivityDatas) {
        // Each event has its own limit. At a dailyTime of 2 the third card still counts and makes
        // it 3; after that allTime stands still too.
        if (cards.dailyTime > 2) continue;
        ++cards.dailyTime;
        ++cards.allTime;
    }
}

ReturnTaskData& ActivityData::getReturnTaskData()
{
    // The tasks are built at the first question. clear() resets the flag along with the data, so
    // they are built anew afterwards.
    if (!returnTaskLoaded_) returnTaskData_.buildTasks();
    returnTaskLoaded_ = true;
    return returnTaskData_;
}

// --- the nine-grid ---

void ActivityData::initJiugonggeMap()
{
    // Without this, resize would keep the cells that are already there, with the items collected
    // in them.
    jiugonggeMap.clear();
    for (const LatticeTemplat& row : LatticeTemplat::all()) {
        // A negative number would turn into a huge size in the cast.
        jiugonggeMap[row.id()].resize(static_cast<std::size_t>(std::max(0, row.LatticeNum)));
        // Only the first grid of an event starts open; the others wait for checkUnlock.
        jiugonggeUnlock[row.id()] = LatticeConfig::getFirstLatticeId(row.EventID) == row.id();
    }
}

void ActivityData::setJiugonggeData(int lattice, int index, ItemCount item)
{
    const auto cells = jiugonggeMap.find(lattice);
    // The index is checked for being negative before the cast. Cells are never added here, so
    // unknown grids and places outside the grid are ignored.
    if (cells == jiugonggeMap.end() || index < 0 || index >= static_cast<int>(cells->second.size())) return;
    cells->second[static_cast<std::size_t>(index)] = item;
}

int ActivityData::getJiugonggeCollectedNum(int lattice) const
{
    const auto* cells = lookUp(jiugonggeMap, lattice);
    // Takes the cells with item 0 from all cells: 9 cells, 4 of them with item 0, give 5.
    return cells ? getJiugonggeCollectedTotleNum(lattice) -
                       static_cast<int>(std::ranges::count(*cells, 0, &ItemCount::itemId))
                 : 0;
}

int ActivityData::getJiugonggeCollectedTotleNum(int lattice) const
{
    const auto* cells = lookUp(jiugonggeMap, lattice);
    return cells ? static_cast<int>(cells->size()) : 0;
}

bool ActivityData::isJiugonggeAllColltected(int act) const
{
    // Tells an event without any grid, which isn't complete, from one whose grids have no open
    // cell left.
    bool hasGrid = false;
    for (const auto& [lattice, cells] : jiugonggeMap) {
        if (LatticeConfig::getActivityIdByLatticeId(lattice) != act) continue;
        hasGrid = true;
        if (std::ranges::find(cells, 0, &ItemCount::itemId) != cells.end()) return false;
    }
    return hasGrid;
}

void ActivityData::checkUnlock(int lattice)
{
    if (!jiugonggeMap.contains(lattice)) return;
    const int act = LatticeConfig::getActivityIdByLatticeId(lattice);
    const int previous = LatticeConfig::getPrevLatticeId(act, lattice);
    // No grid comes before this one, so there is nothing to win first.
    if (previous == 0) {
        jiugonggeUnlock[lattice] = true;
        return;
    }
    const auto* cells = lookUp(jiugonggeMap, previous);
    const auto isWon = [cells](int goal) { return std::ranges::count(*cells, goal, &ItemCount::itemId) > 0; };
    // Only the goals of the previous grid have to be among its cells; the other cells may still be
    // open. The test of cells comes first because isWon dereferences it. The result is written
    // either way, so a grid can also close again.
    jiugonggeUnlock[lattice] = cells && std::ranges::all_of(draw_rules::goalsOf(LatticeTemplat::get(previous)), isWon);
}

bool ActivityData::isJiugonggeUnlock(int lattice) const
{
    const bool* isUnlocked = lookUp(jiugonggeUnlock, lattice);
    return isUnlocked && *isUnlocked;
}
