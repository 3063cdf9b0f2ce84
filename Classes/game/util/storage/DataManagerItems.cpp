/*
 * Keeps the number of items a player has in item_table and answers questions about closet and
 * recipes from the same rows. Counts are written through toCells, which derives the part and
 * applies the item's limit. changeItemCount builds on getItemCount and setItemCount and adds the
 * effects of a first gain, while bulkInsertItem writes rows without events or new marks. The
 * closet and recipe lists turn a category into an SQL condition on the part column. Apart from
 * that, the clothes templates can be copied into a local table for SQL queries.
 */
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/storage/DataManager.h"

#include "Classes/game/util/items/DressType.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "config/tables/Items.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "framework/db/ZvSqliteUtils.h"

#include <algorithm>
#include <cstdlib>

// --- Counts ---

namespace {

// The part is the id without its last four digits, so 320000 has part 32. The count is capped at
// the limit of the template, where a limit of 0 means practically none. An id without a template
// is capped at 1, so a count of 5 is stored as 1.
SqliteCells toCells(int itemId, int count)
{
    constexpr int unlimited = 999999999;
    const ItemTemplate* item = ItemTemplate::find(itemId);
    const int limit = !item ? 1 : item->limit == 0 ? unlimited : item->limit;
    return {itemId, itemId / 10000, std::min(count, limit)};
}

} // namespace

int DataManager::getItemCount(int itemId, int& count)
{
    // Set before the query, so a missing row or a failed read leaves 0 and not an old value of the
    // caller.
    count = 0;
    SqliteCells cells;
    const int result = select(data_, "item_table", "item_id", itemId, {"num"}, cells);
    if (result == 0) count = cells[0].asInt();
    return result;
}

// Drops the result code: a missing row and a failed read both look like a count of 0.
int DataManager::getItemCount(int itemId)
{
    int count = 0;
    getItemCount(itemId, count);
    return count;
}

int DataManager::setItemCount(int itemId, int count)
{
    if (count < 0) engine::Log::assertionFailed(__FILE__, "setItemCount", __LINE__);
    const int result = ZvSqliteUtils::insertRecord(data_.get(), "item_table", toCells(itemId, count));
    // The event follows a successful write only, so listeners are not told of a count that was not
    // stored.
    if (result == 0 && isSpecialItem(itemId)) engine::Events::get().dispatch("99TopItemUpdate", itemId);
    return result;
}

int DataManager::changeItemCount(int itemId, int delta)
{
    int count = 0;
    // A missing row is no error here but a count of 0, so a delta of 3 then stores 3.
    if (const int result = getItemCount(itemId, count); result != 0 && result != rowMissing) return result;
    // Checked before the write, so a refused change leaves the row as it was. With 2 items and a
    // delta of -3 the sum is -1 and nothing is stored.
    if (count + delta < 0) return belowMinimum;
    if (const int result = setItemCount(itemId, count + delta); result != 0) return result;

    // count still holds the number from before the change. An item that was used up and is gained
    // again therefore counts as a first gain too.
    const bool firstGained = count == 0 && delta > 0;
    if (firstGained && isDressItem(itemId)) setItemNewTag(itemId, 1);
    if (firstGained && isRecipe(itemId)) engine::Events::get().dispatch("99Recipe");
    return 0;
}

// Each pair becomes three cells, the same row that setItemCount writes, with the same limit
// applied.
int DataManager::bulkInsertItem(const std::vector<std::pair<int, int>>& items)
{
    SqliteCells cells;
    cells.reserve(items.size() * 3);
    for (const auto& [itemId, count] : items) std::ranges::move(toCells(itemId, count), std::back_inserter(cells));
    return ZvSqliteUtils::bulkInsertRecord(data_.get(), "item_table", 3, cells);
}

int DataManager::setMaxStamina(int count)
{
    // When the write fails, neither the event nor the new timing follows.
    if (const int result = setItemCount(ItemId::MaxStamina, count); result != 0) return result;
    // setItemCount was given the id of the maximum, so the event for the stamina item itself is
    // sent here.
    engine::Events::get().dispatch("99TopItemUpdate", ItemId::Stamina);
    ScheduleManager::getInstance()->updateStaminaTiming(owned(ItemId::Stamina), owned(ItemId::MaxStamina));
    return 0;
}

int DataManager::changeStamina(int delta, bool overMaximum)
{
    // The work is handed to ItemDataManager, and the 0 below says nothing about its outcome.
    ItemDataManager::getInstance()->changeStamina(delta, overMaximum);
    return 0;
}

int DataManager::changeMaxStamina(int delta)
{
    if (delta < 1) engine::Log::assertionFailed(__FILE__, "changeMaxStamina", __LINE__);
    // setMaxStamina takes the new total, not the difference, so the delta is added to the current
    // maximum first.
    ItemDataManager::getInstance()->setMaxStamina(owned(ItemId::MaxStamina) + delta);
    return 0;
}

// --- Closet and recipe book ---

namespace {

constexpr int recipe = 100; // added to the type of the piece that it makes
// Starts with AND because it is put behind the condition that owned builds. Only
// getClosetItemCount adds it, so getClosetItemList can still return these three ids.
const std::string exceptDefaults = " AND item_id NOT IN (320000, 330000, 340000)";

// Categories bear the name of their first type.
int closetCategory(int type)
{
    // Types 36 and 37 share category 36. Types 39 to 47 fall under 39 except 46, and those from 48
    // on fall under 48 except 51. Both exceptions keep a category of their own.
    if (type == 37) return 36;
    if (type >= 39 && type <= 47 && type != 46) return 39;
    if (type >= 48 && type != 51) return 48;
    return type;
}

// The lists of the dressing room are finer.
int roomCategory(int type)
{
    // Just two types are merged within 39 to 47: 42 goes to 41 and 45 to 44. Outside that range
    // the closet's grouping applies.
    if (type == 42 || type == 45) return type - 1;
    return type >= 39 && type <= 47 ? type : closetCategory(type);
}

// The condition for owned items of a category, or of all. Without such a category it is none that SQL accepts.
std::string owned(DressType category, int (*categoryOf)(int type), int offset = 0)
{
    // Category 36 in the closet collects "36, 37", and with the recipe offset "136, 137". A type
    // that is not the first of its group, such as 37, matches nothing and gives an empty
    // condition. Testing num is necessary because a row can remain with a count of 0.
    std::string types;
    for (int type = 31; type <= 56; ++type) {
        if (category != DressType::None && categoryOf(type) != static_cast<int>(category)) continue;
        types += (types.empty() ? "" : ", ") + std::to_string(type + offset);
    }
    return types.empty() ? "" : "num > 0 AND part IN (" + types + ")";
}

} // namespace

// Adds the ids behind those already in the vector. The condition is placed after WHERE unchanged,
// so it must be a complete SQL expression.
int DataManager::listItems(const std::string& condition, std::vector<int>& itemIds)
{
    SqliteCells cells;
    const std::string sql = "SELECT item_id FROM item_table WHERE " + condition + ";";
    const int result = ZvSqliteUtils::executeSelectSQL(data_.get(), sql, cells);
    for (const SqliteCell& cell : cells) itemIds.push_back(cell.asInt());
    return result;
}

int DataManager::getClosetTotalItemCount(int& count) { return getClosetItemCount(DressType::None, count); }

int DataManager::getClosetItemCount(DressType category, int& count)
{
    count = 0;
    return countRows(data_, "item_table", owned(category, closetCategory) + exceptDefaults, count);
}

int DataManager::getClosetItemList(DressType category, std::vector<int>& itemIds)
{
    return listItems(owned(category, closetCategory), itemIds);
}

int DataManager::getRecipeTotalCount(int& count)
{
    return countRows(data_, "item_table", owned(DressType::None, closetCategory, recipe), count);
}

int DataManager::getRecipeList(DressType category, std::vector<int>& itemIds)
{
    return listItems(owned(category, closetCategory, recipe), itemIds);
}

int DataManager::getNewRecipeCount(DressType category, int& count)
{
    std::vector<int> stored;
    if (const int result = getRecipeList(category, stored); result != 0 && result != rowMissing) return result;
    const SideDressType side = DressTypeToSideDressType(category);
    count = static_cast<int>(ItemDataManager::getInstance()->getNoDesignRecipeItems(side).size());
    return 0;
}

int DataManager::getScrollItemList(DressType category, std::vector<int>& itemIds, std::vector<int>& newMarks)
{
    // owned would take None as all categories, so it is turned away first.
    if (category == DressType::None) return -1;
    // Marks are added only for ids found by this call. The two lists stay parallel if they had the
    // same length before.
    const std::size_t first = itemIds.size();
    const int result = listItems(owned(category, roomCategory), itemIds);
    for (std::size_t i = first; i < itemIds.size(); ++i) newMarks.push_back(isNewTagItem(itemIds[i]));
    return result;
}

// --- Clothes as a table, for questions in SQL ---

int DataManager::importDressInfoIntoLocalDB(bool again)
{
    const std::string table = "local_dress_table";
    std::vector<std::string> tables;
    if (ZvSqliteUtils::getTableNamesInDatabase(local_.get(), tables) == -1) return -1;
    // An existing table is kept as it is unless the caller asks for a new import.
    if (std::ranges::count(tables, table) > 0 && !again) return 0;

    SqliteCells cells;
    for (const DressTemplate& dress : DressTemplate::all()) {
        // The poles of the five style axes: 1 or 2, 3 or 4, up to 9 or 10.
        const auto pole = [](int firstPole, int value) { return value > 0 ? firstPole : firstPole + 1; };
        // Fifteen cells per piece, in the order of the columns below, so a new column has to be
        // added in both places. A paraB1 of 7 gives pole 3, while 0 or -7 gives pole 4.
        cells.insert(cells.end(),
                     {std::atoi(dress.Key.c_str()), dress.name, dress.part, pole(1, dress.paraA1),
                      pole(3, dress.paraB1), pole(5, dress.paraC1), pole(7, dress.paraD1), pole(9, dress.paraE1),
                      dress.style1, dress.style2, dress.part1, dress.part2, dress.color1, dress.color2, dress.color3});
    }
    const std::vector<std::string> columns{"dress_id INTEGER",      "dress_name TEXT",       "dress_type INTEGER",
                                           "dress_param_1 INTEGER", "dress_param_2 INTEGER", "dress_param_3 INTEGER",
                                           "dress_param_4 INTEGER", "dress_param_5 INTEGER", "dress_style_1 TEXT",
                                           "dress_style_2 TEXT",    "dress_part_1 TEXT",     "dress_part_2 TEXT",
                                           "dress_color_1 TEXT",    "dress_color_2 TEXT",    "dress_color_3 TEXT"};
    return inLocalTransaction([&] {
        int result = ZvSqliteUtils::createTable(local_.get(), table, columns, {"dress_id"});
        // On a repeated import the old rows have to go before the new ones are inserted. A step
        // runs only if the one before returned 0, and the first other code is handed to the
        // transaction.
        if (result == 0) result = ZvSqliteUtils::clearTable(local_.get(), table);
        if (result == 0) {
            result = ZvSqliteUtils::bulkInsertRecord(local_.get(), table, static_cast<int>(columns.size()), cells);
        }
        return result;
    });
}
