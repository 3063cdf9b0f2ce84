/*
 * Answers questions about event levels, orders and the review from the config tables. No state is
 * kept: each call looks the rows up again. Lists made from numbered columns leave out unset ones,
 * so a place in them may differ from the column's number.
 */
#include "config/StoryRules.h"

#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "config/tables/Shops.h"

#include <algorithm>

namespace story_rules {

namespace {

std::vector<ItemCount> named(std::vector<ItemCount> items)
{
    std::erase_if(items, [](const ItemCount& item) { return item.itemId == 0; });
    return items;
}

} // namespace

std::vector<const ActivityChapterTemplate*> chaptersOf(int activityId)
{
    std::vector<const ActivityChapterTemplate*> chapters;
    for (const ActivityChapterTemplate& chapter : ActivityChapterTemplate::all())
        if (chapter.activityId == activityId) chapters.push_back(&chapter);
    return chapters;
}

// Within a chapter it is the level before: 100305 gives 100304. For a first level such as 100301
// the loop stops at chapter 1003 and keeps the end of the one before, so 1002 with 12 levels gives
// 100212. This relies on the order of chaptersOf.
int forerunnerOf(int level)
{
    if (level % 100 > 1) return level - 1;
    int last = 0;
    for (const auto* chapter : chaptersOf(ActivityChapterTemplate::get(level / 100).activityId)) {
        if (chapter->id() == level / 100) break;
        last = chapter->id() * 100 + chapter->levelcount;
    }
    return last;
}

// --- orders ---

std::vector<Requirement> requirementsOf(const LimitOrderTemplate& order)
{
    std::vector<Requirement> requirements{{order.Cloth1, order.Cloth1Star, order.Cloth1Num},
                                          {order.Cloth2, order.Cloth2Star, order.Cloth2Num},
                                          {order.Cloth3, order.Cloth3Star, order.Cloth3Num}};
    // The number of pieces decides, not the style: with Cloth2Num 0, the third requirement moves
    // up to second place.
    std::erase_if(requirements, [](const Requirement& requirement) { return requirement.pieces == 0; });
    return requirements;
}

std::vector<ItemCount> materialsOf(const LimitOrderTemplate& order)
{
    return named({{order.ItemID1, order.ItemNum1}, {order.ItemID2, order.ItemNum2}});
}

std::vector<ItemCount> rewardsOf(const LimitOrderTemplate& order)
{
    return named({{order.RewardID1, order.RewardNum1}, {order.RewardID2, order.RewardNum2}});
}

bool isIgnoreItem(int itemId)
{
    return itemId == 320000 || itemId == 330000 || itemId == 340000 || DressDefaultTemplate::find(itemId);
}

int orderPrice(OrderPrices list, int made)
{
    const auto steps = StepChargeTemplate::all();
    // The steps of a list are numbered from 1 in the last two digits of their ids, so their count
    // is also the last number. With 5 steps, made = 0 takes step 1 and made = 9 takes min(10, 5) =
    // 5.
    const auto last = static_cast<int>(std::ranges::count(steps, int{list}, &StepChargeTemplate::type));
    for (const StepChargeTemplate& step : steps)
        if (step.type == list && step.id() % 100 == std::min(made + 1, last)) return step.priceNum;
    return 0;
}

int ordersForSale() { return ParaConfigTemplate::get("1003").para; }

// --- the review ---

const MemoryActivity* reviewGoal(std::string_view type, int value)
{
    const MemoryActivity* reached = nullptr;
    // Below zero, so that a threshold of 0 can be reached too. With thresholds 10, 50 and 100, a
    // value of 70 gives the goal at 50; of equal ones the first stays.
    int best = -1;
    for (const MemoryActivity& goal : MemoryActivity::all()) {
        const int threshold = leadingInt(goal.Para2);
        if (goal.Type != type || threshold <= best || threshold > value) continue;
        best = threshold;
        reached = &goal;
    }
    return reached;
}

} // namespace story_rules
