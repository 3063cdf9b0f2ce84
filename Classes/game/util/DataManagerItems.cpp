/*
 * Keeps small per-player tables in the local database: items marked as new, the order in which
 * items were first numbered, and the achievements and outfits already shown. In the tables of
 * marks a row's presence is the whole information, so marking inserts a row and unmarking removes
 * it. Most methods return a result where 0 means success, and rowMissing is told apart from real
 * errors.
 */
#include "Classes/game/util/DataManager.h"

#include "framework/db/ZvSqliteUtils.h"

// --- New marks ---

int DataManager::getItemNewTag(int itemId, int& mark)
{
    SqliteCells cells;
    const int result = select(local_, getPersonalTableName("newtag_table"), "item_id", itemId, {"item_id"}, cells);
    // A missing row is an answer, not an error: the mark is 0 and so is the result. After any
    // other error mark keeps the value it had.
    if (result == 0 || result == rowMissing) mark = result == 0;
    return result == rowMissing ? 0 : result;
}

int DataManager::setItemNewTag(int itemId, int mark)
{
    int stored = 0;
    if (const int result = getItemNewTag(itemId, stored); result != 0) return result;
    // Nothing is written if the mark is already as wanted, so marking an item twice does not
    // insert a second row.
    if ((stored != 0) == (mark != 0)) return 0;
    const std::string table = getPersonalTableName("newtag_table");
    return mark != 0 ? ZvSqliteUtils::insertRecord(local_.get(), table, {itemId})
                     : ZvSqliteUtils::removeRecord(local_.get(), table, {"item_id"}, {itemId});
}

bool DataManager::isNewTagItem(int itemId)
{
    int mark = 0;
    // An item whose mark can't be read counts as not new.
    return getItemNewTag(itemId, mark) == 0 && mark != 0;
}

int DataManager::setIsNewTagItem(int itemId, bool isNew) { return setItemNewTag(itemId, isNew); }

int DataManager::getNewTagItemList(std::vector<int>& itemIds)
{
    const int result = readUserColumn("newtag_table", "item_id", itemIds);
    // No marked items at all is a success with nothing to list.
    return result == rowMissing ? 0 : result;
}

// --- Acquisition numbers ---

int DataManager::getItemDBIndex(int itemId)
{
    int number = 0;
    readItemNumber(itemId, number);
    // 0 if the item has no number or it can't be read.
    return number;
}

int DataManager::readItemNumber(int itemId, int& number)
{
    SqliteCells cells;
    const int result = select(local_, getPersonalTableName("index_table"), "item_id", itemId, {"item_index"}, cells);
    if (result == 0) number = cells[0].asInt();
    return result;
}

int DataManager::setItemDBIndex(int itemId)
{
    int number = 0;
    const int result = readItemNumber(itemId, number);
    // An item keeps the number it was first given.
    if (result == 0) return number;

    const std::string table = getPersonalTableName("index_table");
    int given = 0;
    // Only an item known to have no row gets a number; after an error 0 is returned and nothing is
    // written.
    if (result != rowMissing || countRows(local_, table, "", given) != 0) return 0;
    // The next number is the count of rows plus one, so after 4 items comes 5. This stays unique
    // only as long as no row is removed from the table.
    return ZvSqliteUtils::insertRecord(local_.get(), table, {itemId, given + 1}) == 0 ? given + 1 : 0;
}

// --- Achievements and outfits whose completion was shown ---

int DataManager::addAchievementFlagByAchievementId(int achievementId)
{
    return ZvSqliteUtils::insertRecord(local_.get(), getPersonalTableName("achievement_flag_table"), {achievementId});
}

int DataManager::getAchievementFlags(std::vector<int>& achievementIds)
{
    // Unlike getNewTagItemList, this passes rowMissing on to the caller.
    return readUserColumn("achievement_flag_table", "ach_id", achievementIds);
}

int DataManager::addShowedOutfit(int outfitId)
{
    return ZvSqliteUtils::insertRecord(local_.get(), getPersonalTableName("outfit_showed_table"), {outfitId});
}

int DataManager::getShowedOutfit(std::vector<int>& outfitIds)
{
    return readUserColumn("outfit_showed_table", "outfit_id", outfitIds);
}
