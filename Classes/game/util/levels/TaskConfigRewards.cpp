/*
 * Reads what a level can give from its reward row and, for packages, from the drop table.
 * getTaskRewardInfo() turns the row into a list of chances; getTaskRewardItems() throws the dice
 * on that list and lets randItemFromRewardPackage() pick from a package. Gold and one-time
 * presents have columns of their own. Nothing is booked here: the methods just return what they
 * find or draw.
 */
#include "Classes/game/util/levels/TaskConfigHelper.h"

#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"

#include <cmath>

namespace {

// An empty range gives 0, since a remainder by 0 isn't defined.
int randomInt(int count) { return count > 0 ? engine::Random::next() % count : 0; }

} // namespace

std::vector<TaskConfigHelper::RewardInfo> TaskConfigHelper::getTaskRewardInfo(int taskId)
{
    const LevelRewardTemplate& level = LevelRewardTemplate::get(taskId);
    std::vector<RewardInfo> rewards;
    // An id of 0 marks an unused column. Items carry packageId -1 and packages itemId 0, so
    // packageId > 0 tells them apart later.
    const auto addItem = [&](const std::string& id, const std::string& rank, int chance, bool isTimeLimited = false) {
        if (leadingInt(id) != 0)
            rewards.push_back({leadingInt(id), -1, Scorer::stringToRank(rank), chance, isTimeLimited});
    };
    const auto addPackage = [&](int id, const std::string& rank, int chance) {
        if (id > 0) rewards.push_back({0, id, Scorer::stringToRank(rank), chance});
    };

    addItem(level.Item1id, level.Item1rate, level.Item1drop);
    addItem(level.Item2id, level.Item2rate, level.Item2drop);
    // With a start time, the third item is listed just within its window, by the server's clock.
    // Without one the window doesn't matter.
    const bool isTimeLimited = level.StartTime > 0;
    const auto window = TextHelper::configWindow(level.StartTime, level.OpenTime);
    if (!isTimeLimited || window.contains(ScheduleManager::getServerTime()))
        addItem(level.Item3id, level.Item3rate, level.Item3drop, isTimeLimited);
    addPackage(level.Package1id, level.Package1rate, level.Package1drop);
    addPackage(level.Package2id, level.Package2rate, level.Package2drop);
    return rewards;
}

std::vector<ItemCount> TaskConfigHelper::getTaskRewardItems(int taskId, ScoreRank rank)
{
    std::vector<ItemCount> items;
    for (const RewardInfo& reward : getTaskRewardInfo(taskId)) {
        // The dice give 0 to 9999: a chance of 2500 wins with 0 to 2499, 10000 always wins and 0
        // never does. Rewards are drawn one by one, so a play can give several or none.
        if (!Scorer::rankNoLessThan(rank, reward.rank) || randomInt(10000) >= reward.chance) continue;
        items.push_back({reward.packageId > 0 ? randItemFromRewardPackage(reward.packageId) : reward.itemId, 1});
    }
    return items;
}

int TaskConfigHelper::getTaskRewardGold(int taskId, ScoreRank rank)
{
    const LevelRewardTemplate& level = LevelRewardTemplate::get(taskId);
    // The rank is the index, so the order here must follow ScoreRank.
    const int gold[] = {0, level.Fgold, level.Cgold, level.Bgold, level.Agold, level.Sgold};
    if (rank == ScoreRank::None) return 0;
    // Give or take 5 percent.
    return static_cast<int>(static_cast<int64_t>(gold[static_cast<int>(rank)]) * (95 + randomInt(11)) / 100);
}

std::vector<TaskConfigHelper::PackageItem> TaskConfigHelper::getRewardPackageItemList(int packageId)
{
    std::vector<PackageItem> items;
    for (const DropTemplate& drop : DropTemplate::all())
        if (drop.dropID == packageId) items.push_back({drop.itemID, drop.itemNum, drop.weight});
    return items;
}

int TaskConfigHelper::randItemFromRewardPackage(int packageId)
{
    const auto items = getRewardPackageItemList(packageId);
    int total = 0;
    for (const PackageItem& item : items) total += item.weight;
    // The weights lie end to end, and the draw falls into one of them. With 50, 30 and 20, a draw
    // of 60 passes the first, which leaves 10, and takes the second. Without rows or weights
    // nothing matches, and the loop runs out.
    int draw = randomInt(total);
    for (const PackageItem& item : items) {
        if (draw < item.weight) return item.itemId;
        draw -= item.weight;
    }
    engine::Log::print(engine::Log::Error, "Config", "randItemFromRewardPackage: nothing in package %d", packageId);
    return 0;
}

std::string TaskConfigHelper::getRewardPackageIconFilename(int packageId)
{
    // Stays for a package without rows. Otherwise the first row found gives the icon for the whole
    // package.
    std::string icon = "random_dress";
    for (const DropTemplate& drop : DropTemplate::all()) {
        if (drop.dropID != packageId) continue;
        icon = drop.icon;
        break;
    }
    return "game/ui/common/icon/dropicon/" + icon + ".png";
}

std::vector<ItemCount> TaskConfigHelper::getTaskOneTimeRewardInfo(int taskId)
{
    const LevelRewardTemplate& level = LevelRewardTemplate::get(taskId);
    std::vector<ItemCount> rewards;
    if (const int id = leadingInt(level.Onetime1id); id != 0) rewards.push_back({id, level.Onetime1amounts});
    if (const int id = leadingInt(level.Onetime2id); id != 0) rewards.push_back({id, level.Onetime2amounts});
    return rewards;
}

ScoreRank TaskConfigHelper::getTaskOneTimeRewardRank(int taskId)
{
    // One rank holds for both one-time presents; without a letter, C is enough.
    const std::string& letter = LevelRewardTemplate::get(taskId).Onetime2rate;
    return letter.empty() ? ScoreRank::C : Scorer::stringToRank(letter);
}
