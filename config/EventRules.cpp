/*
 * Works out rewards, prices, task progress and grids of events from the config tables. The
 * functions keep no state; what changes per player comes in as arguments. Lists of rows point into
 * the tables' records, so they must not outlive this thread's hold on them.
 */
#include "config/EventRules.h"

#include "config/tables/Events.h"
#include "config/tables/General.h"

#include <algorithm>

namespace event_rules {

std::vector<Slot> slotsOf(const ActivityTemplate& event)
{
    const auto items = event.ItemIdRun(), counts = event.ItemNumRun(), tokens = event.TokenNumRun();
    std::vector<Slot> slots;
    // The three runs belong together by index. Places without an item are left out, so a slot's
    // position may be lower than its number in the row.
    for (std::size_t i = 0; i < items.size(); ++i)
        if (items[i] > 0) slots.push_back({{items[i], counts[i]}, tokens[i]});
    return slots;
}

std::vector<const ActivityAwardTemplate*> awardRowsOf(int activityId)
{
    std::vector<const ActivityAwardTemplate*> rows;
    for (const ActivityAwardTemplate& row : ActivityAwardTemplate::all())
        if (row.activityId == activityId) rows.push_back(&row);
    // Keys are ordered as text, 10 before 9, so the rows are put in order by id.
    std::ranges::stable_sort(rows, {}, [](const auto* row) { return row->id(); });
    return rows;
}

int scaledToServer(int amount)
{
    // 64 bits, so that the product doesn't overflow before the division. With 10 and 25, an amount
    // of 7 gives 175 / 10 = 17, the fraction dropped.
    const int64_t from = ParaConfigTemplate::get("100").para, to = ParaConfigTemplate::get("101").para;
    return from == 0 ? 0 : static_cast<int>(amount * to / from);
}

std::vector<const ExchangeTemplate*> campGoodsOf(int activityId, int camp)
{
    std::vector<const ExchangeTemplate*> goods;
    for (const ExchangeTemplate& good : ExchangeTemplate::all())
        if (good.activityId == activityId && good.Camp == camp) goods.push_back(&good);
    std::ranges::stable_sort(goods, {}, &ExchangeTemplate::number);
    return goods;
}

int campPrice(const ExchangeTemplate& good, int ownCamp)
{
    // Discount is in percent and the result is rounded up: 15 off 30 gives (85 * 30 - 1) / 100 + 1
    // = 26. Even a discount of 100 leaves a price of 1, as -1 / 100 is 0.
    return good.Camp == ownCamp ? ((100 - good.Discount) * good.TokenNum - 1) / 100 + 1 : good.TokenNum;
}

// Tells how far one happening advances a task: the condition belongs to the task, amount and
// values to what happened. Task types not listed count the full amount.
int counted(int taskType, std::string_view condition, int amount, std::span<const std::string> values)
{
    constexpr int FirstPackage = 200004, LastPackage = 200006;
    const int first = values.empty() ? 0 : leadingInt(values.front());
    // The sign is dropped, so spending -50 counts as 50.
    const auto countIf = [&](bool applies) { return applies ? std::abs(amount) : 0; };
    switch (taskType) {
    case 2: // one of the values is asked for
    case 4:
    case 6:
    case 20:
    case 21:
    case 24:
    case 68:
    case 69:
    case 70:
    case 71:
    case 88:
        return countIf(std::ranges::find(values, condition) != values.end());
    case 3: // at least so many at once
    case 5:
        // Counts happenings, not amounts: 250 against a condition of "100" gives 1.
        return amount >= leadingInt(condition) ? 1 : 0;
    case 8:
        // Without values `first` is 0 and would match a condition of 0, hence the check for empty.
        return countIf(!values.empty() && first == leadingInt(condition));
    case 9:
        return countIf(first >= FirstPackage && first <= LastPackage);
    default:
        return countIf(true);
    }
}

std::array<std::size_t, 3> cellsOfLine(int line)
{
    const auto n = static_cast<std::size_t>(line);
    return n < 3 ? std::array{3 * n, 3 * n + 1, 3 * n + 2} : std::array{n - 3, n, n + 3};
}

std::vector<ItemCount> gridPrize(const ActivityTemplate& event, int reward)
{
    std::vector<ItemCount> items;
    for (int place = 0; const Slot& slot : slotsOf(event))
        if (std::min(place++, GrandReward) == reward) items.push_back(slot.reward);
    return items;
}

// With tasks 1 to 12 in order and 6 as the highest, the grid is 7 to 12, then 1, 2, 3. Fewer than
// nine tasks give a smaller grid, and none an empty one.
std::vector<int> nextGrid(int activityId, int highestTask)
{
    constexpr std::size_t Cells = 9;
    std::vector<const ActivityTaskTemplate*> tasks;
    for (const ActivityTaskTemplate& task : ActivityTaskTemplate::all())
        if (task.ActivityId == activityId) tasks.push_back(&task);
    std::ranges::stable_sort(tasks, {}, &ActivityTaskTemplate::Index);

    std::vector<int> cells;
    for (const ActivityTaskTemplate* task : tasks)
        if (task->id() > highestTask && cells.size() < Cells) cells.push_back(task->id());
    // After the last tasks come the first ones again.
    for (std::size_t i = 0; cells.size() < std::min(Cells, tasks.size()); ++i) cells.push_back(tasks[i]->id());
    return cells;
}

} // namespace event_rules
