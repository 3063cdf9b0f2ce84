/*
 * Remembers which clothes carry a "new" mark and which number each item got, plus the achievements
 * and outfits already shown. The marks and numbers are loaded together into marks_ on first use,
 * and later changes go to the table first and then to marks_. The shown achievements and outfits
 * have no such copy and go straight to their tables.
 */
#include "Classes/game/util/storage/DataManager.h"

#include "engine/core/Lookup.h"
#include "framework/db/ZvSqliteUtils.h"

using namespace engine;

// --- Marks of the user's clothes ---

int DataManager::loadClothesMarks()
{
    if (marks_) return 0;
    ClothesMarks marks;
    std::vector<int> newItems, numbers;
    int result = readUserRows("newtag_table", {"item_id"}, newItems);
    // rowMissing only means an empty table, so the second read still runs. Another error skips it
    // and is returned below, leaving marks_ unset for a later try.
    if (result == 0 || result == rowMissing) result = readUserRows("index_table", {"item_id", "item_index"}, numbers);
    if (result != 0 && result != rowMissing) return result;

    marks.newItems.insert(newItems.begin(), newItems.end());
    // Two columns arrive as one flat list: 10, 1, 20, 2 gives item 10 number 1 and item 20 number
    // 2.
    for (std::size_t i = 0; i < numbers.size(); i += 2) marks.numbers[numbers[i]] = numbers[i + 1];
    marks_ = std::move(marks);
    return 0;
}

int DataManager::getItemNewTag(int itemId, int& mark)
{
    const int result = loadClothesMarks();
    if (result == 0) mark = marks_->newItems.contains(itemId);
    return result;
}

int DataManager::setItemNewTag(int itemId, int mark)
{
    int stored = 0;
    // Besides fetching the old mark, this call loads marks_, which the lines below use without a
    // check.
    if (const int result = getItemNewTag(itemId, stored); result != 0) return result;
    if ((stored != 0) == (mark != 0)) return 0;

    const std::string table = getPersonalTableName("newtag_table");
    const int result = mark != 0 ? ZvSqliteUtils::insertRecord(local_.get(), table, {itemId})
                                 : ZvSqliteUtils::removeRecord(local_.get(), table, {"item_id"}, {itemId});
    // Leaving before marks_ is touched keeps it equal to the table when the write fails.
    if (result != 0) return result;
    if (mark != 0)
        marks_->newItems.insert(itemId);
    else
        marks_->newItems.erase(itemId);
    return 0;
}

// A failed load reads as "not new".
bool DataManager::isNewTagItem(int itemId)
{
    int mark = 0;
    getItemNewTag(itemId, mark);
    return mark != 0;
}

int DataManager::setIsNewTagItem(int itemId, bool isNew) { return setItemNewTag(itemId, isNew); }

int DataManager::getNewTagItemList(std::vector<int>& itemIds)
{
    const int result = loadClothesMarks();
    // The items are appended, so whatever the caller's list already holds stays in front.
    if (result == 0) itemIds.insert(itemIds.end(), marks_->newItems.begin(), marks_->newItems.end());
    return result;
}

int DataManager::getItemDBIndex(int itemId)
{
    if (loadClothesMarks() != 0) return 0;
    return valueOr(marks_->numbers, itemId);
}

// Gives the item its lasting number, or returns the one it has. With two items numbered, the next
// gets 3. Numbers start at 1, which leaves 0 to mean no number or a failure.
int DataManager::setItemDBIndex(int itemId)
{
    if (loadClothesMarks() != 0) return 0;
    if (const int number = getItemDBIndex(itemId); number != 0) return number;

    const int next = static_cast<int>(marks_->numbers.size()) + 1;
    if (ZvSqliteUtils::insertRecord(local_.get(), getPersonalTableName("index_table"), {itemId, next}) != 0) return 0;
    return marks_->numbers[itemId] = next;
}

// --- Achievements and outfits whose completion was shown ---

int DataManager::addAchievementFlagByAchievementId(int achievementId)
{
    return ZvSqliteUtils::insertRecord(local_.get(), getPersonalTableName("achievement_flag_table"), {achievementId});
}

int DataManager::getAchievementFlags(std::vector<int>& achievementIds)
{
    return readUserRows("achievement_flag_table", {"ach_id"}, achievementIds);
}

int DataManager::addShowedOutfit(int outfitId)
{
    return ZvSqliteUtils::insertRecord(local_.get(), getPersonalTableName("outfit_showed_table"), {outfitId});
}

int DataManager::getShowedOutfit(std::vector<int>& outfitIds)
{
    return readUserRows("outfit_showed_table", {"outfit_id"}, outfitIds);
}
