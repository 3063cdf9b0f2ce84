/*
 * Builds the sentences that the player reads from rows of TextTemplate. A row is found by its id
 * or by the name in its para column, wording picks the Chinese or the English text, and
 * replacePattern puts names and numbers in place of the marks in angle brackets. The methods for
 * particular sentences are thin layers over these steps.
 */
#include "Classes/game/util/TextHelper.h"

#include "Classes/game/util/GameQuestions.h"
#include "Classes/game/util/TaskConfigHelper.h"
#include "config/ConfigLanguageSetting.h"
#include "config/tables/Texts.h"

#include <algorithm>

namespace {

constexpr int chinese = 1, fallbackLabel = 1080;

const std::string& wording(const TextTemplate& row, bool inCurrentLanguage)
{
    // English serves for the other languages, and also for Chinese players when the caller turns
    // inCurrentLanguage off.
    const bool useChinese = inCurrentLanguage && ConfigLanguageSetting::instance()->getCurLanguage() == chinese;
    return useChinese ? row.textzh : row.texten;
}

std::string withItem(std::string text, int itemId)
{
    TextHelper::replacePattern(text, "<item>", GameQuestions::get().itemName(itemId));
    return text;
}

} // namespace

std::string TextHelper::translateEntryById(std::string_view id, bool inCurrentLanguage)
{
    return wording(TextTemplate::get(id), inCurrentLanguage);
}

int TextHelper::getLabelIdByTextId(std::string_view id)
{
    const TextTemplate* row = TextTemplate::find(id);
    return row ? row->label_id : fallbackLabel;
}

std::string TextHelper::translateEntryByParamName(std::string_view name, bool inCurrentLanguage)
{
    // The whole table is searched for each new name, so every thread remembers what it found, for as long as the table
    // is the same.
    struct Found {
        // Held weakly, so that the cache doesn't keep a replaced table in memory.
        std::weak_ptr<const ConfigRows> table;
        std::map<std::string, const TextTemplate*, std::less<>> rows;
    };
    thread_local Found found;
    // This shared pointer keeps the table alive until the text has been copied at the end. If it
    // isn't the table that the cache was filled from, the cache is emptied, since its pointers
    // lead into the rows of the old one.
    const auto table = TextTemplate::table.rows();
    if (found.table.lock() != table) found = {table, {}};

    auto known = found.rows.find(name);
    if (known == found.rows.end()) {
        const auto rows = TextTemplate::all();
        const auto row = std::ranges::find_if(rows, [&](const auto& text) { return stringcmpi(text.para, name); });
        // A failed search isn't remembered, so an unknown name costs a pass through the whole
        // table each time.
        if (row == rows.end()) return {};
        known = found.rows.emplace(name, &*row).first;
    }
    return wording(*known->second, inCurrentLanguage);
}

void TextHelper::replacePattern(std::string& text, std::string_view pattern, std::string_view replacement)
{
    // An empty pattern is found at every position, so the loop below would never end.
    if (pattern.empty()) return;
    // Goes on behind the inserted text, so a replacement may contain the pattern itself: replacing
    // "a" by "aa" turns "aba" into "aabaa" and stops.
    for (auto at = text.find(pattern); at != std::string::npos; at = text.find(pattern, at + replacement.size()))
        text.replace(at, pattern.size(), replacement);
}

std::string TextHelper::getBuyItemText(int itemId, int itemCount, int moneyId, int moneyAmount)
{
    const GameQuestions& game = GameQuestions::get();
    std::string text = translateEntryById(1007);
    replacePattern(text, "<item_name>", game.itemName(itemId));
    // A count of 0 or less removes the mark without putting a number there.
    replacePattern(text, "<item_count>", itemCount > 0 ? getCurrencyDisplay(itemCount) : "");
    replacePattern(text, "<money_name>", game.itemName(moneyId));
    replacePattern(text, "<money_count>", std::to_string(moneyAmount));
    return text;
}

std::string TextHelper::getItemNotEnoughFeedback(int itemId) { return withItem(translateEntryById(1111), itemId); }

std::string TextHelper::getItemUpperLimitFeedback(int itemId) { return withItem(translateEntryById(1112), itemId); }

std::string TextHelper::getItemCountText(int count) { return translateEntryById(1102) + std::to_string(count); }

std::string TextHelper::getTaskLevelText(int taskId)
{
    // Task 10001 gets text 500528 and task 10000 still 500527, in brackets behind the serial.
    const bool advanced = taskId >= 10001 && taskId <= 99999;
    return TaskConfigHelper::getTaskSerial(taskId) + "(" + translateEntryById(advanced ? 500528 : 500527) + ")";
}

void TextHelper::replaceLevelText(std::string& text, std::string_view pattern, int taskId)
{
    replacePattern(text, pattern, getTaskLevelText(taskId));
}

std::string TextHelper::getNumberRankSuffix(int number)
{
    if (number <= 0) return {};
    const int last = number % 10, lastTwo = number % 100;
    // The numbers 11 to 13 end in 1 to 3 but take the common suffix: 21 uses text 1744 and 23 text
    // 1746, while 11 uses 1747 just as 4 does.
    const bool irregular = last >= 1 && last <= 3 && (lastTwo < 11 || lastTwo > 13);
    return translateEntryById(irregular ? 1743 + last : 1747);
}
