/*
 * Looks up wordings in the text table and puts together the phrases made from them. Most phrases
 * go through fillIn(), which fetches a text by id and then replaces its patterns with names and
 * numbers. A missing id gives an empty text, so a phrase built on it comes out empty or lacks that
 * part, and nothing fails.
 */
#include "Classes/game/util/text/TextHelper.h"

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/ConfigLanguageSetting.h"
#include "config/tables/Texts.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace {

constexpr int chinese = 1, fallbackLabel = 1080;
constexpr const char* recipePurchase = "7128048"; // the piece must still be made from it

const std::string& wording(const TextTemplate& row, bool inCurrentLanguage)
{
    const bool useChinese = inCurrentLanguage && ConfigLanguageSetting::instance()->getCurLanguage() == chinese;
    return useChinese ? row.textzh : row.texten;
}

} // namespace

std::string TextHelper::translateEntryById(std::string_view id, bool inCurrentLanguage)
{
    if (const TextTemplate* row = TextTemplate::find(id)) return wording(*row, inCurrentLanguage);
    // Only ids for which leadingInt() gives more than 0 are logged; anything else that isn't in
    // the table gives "" silently.
    if (leadingInt(id) > 0) engine::Log::write(engine::Log::Warning, "TextHelper", "no text: " + std::string(id));
    return {};
}

int TextHelper::getLabelIdByTextId(std::string_view id)
{
    const TextTemplate* row = TextTemplate::find(id);
    // A row's own value is passed on even if it is 0. Only an id without a row gets the fallback,
    // so 0 doesn't mean that the text is missing.
    return row ? row->label_id : fallbackLabel;
}

std::string TextHelper::translateEntryByParamName(std::string_view name, bool inCurrentLanguage)
{
    // The whole table is searched for each new name, so every thread remembers what it found, for as long as the table
    // is the same.
    struct Found {
        // Weak, so that this memory doesn't keep a replaced table alive. The pointers below lead
        // into the table's rows and are good only as long as it is.
        std::weak_ptr<const ConfigRows> table;
        std::map<std::string, const TextTemplate*, std::less<>> rows;
    };
    thread_local Found found;
    const auto table = TextTemplate::table.rows();
    // An expired table locks to null and so differs from the current one. Table and rows are
    // replaced together, which drops the pointers into the old table before one is used.
    if (found.table.lock() != table) found = {table, {}};

    // Names are kept as they were written, so "A1" and "a1" take two entries that lead to the same
    // row.
    auto known = found.rows.find(name);
    if (known == found.rows.end()) {
        const auto rows = TextTemplate::all();
        const auto row = std::ranges::find_if(rows, [&](const auto& text) { return stringcmpi(text.para, name); });
        // A name that isn't found isn't remembered, so each further call with it searches the
        // whole table again.
        if (row == rows.end()) return {};
        known = found.rows.emplace(name, &*row).first;
    }
    return wording(*known->second, inCurrentLanguage);
}

std::string TextHelper::fillIn(std::string_view id, const Words& words)
{
    std::string text = translateEntryById(id);
    // The pairs are applied in turn to the whole text, so a later pattern is also replaced inside
    // a word that an earlier pair put in.
    for (const auto& [pattern, word] : words) replacePattern(text, pattern, word);
    return text;
}

void TextHelper::replacePattern(std::string& text, std::string_view pattern, std::string_view replacement)
{
    // An empty pattern would be found at the same place again and again, and the loop below would
    // never end.
    if (pattern.empty()) return;
    std::string result;
    std::size_t start = 0;
    // The result grows apart from the text, and the search goes on behind each match. A
    // replacement that contains the pattern is therefore not replaced again: "a" to "aa" turns
    // "aba" into "aabaa".
    for (std::size_t at; (at = text.find(pattern, start)) != std::string::npos; start = at + pattern.size())
        result.append(text, start, at - start).append(replacement);
    text = result.append(text, start);
}

std::string TextHelper::getBuyItemText(int itemId, int itemCount, int moneyId, int moneyAmount)
{
    const GameQuestions& game = GameQuestions::get();
    // A count of 0 or less leaves its place in the text empty. The price is written in plain
    // digits, without the grouping that the count gets.
    return fillIn(isRecipe(itemId) ? recipePurchase : "1007",
                  {{"<item_name>", game.itemName(itemId)},
                   {"<item_count>", itemCount > 0 ? getCurrencyDisplay(itemCount) : ""},
                   {"<money_name>", game.itemName(moneyId)},
                   {"<money_count>", std::to_string(moneyAmount)}});
}

std::string TextHelper::getItemNotEnoughFeedback(int itemId)
{
    return fillIn("1111", {{"<item>", GameQuestions::get().itemName(itemId)}});
}

std::string TextHelper::getItemUpperLimitFeedback(int itemId)
{
    return fillIn("1112", {{"<item>", GameQuestions::get().itemName(itemId)}});
}

std::string TextHelper::getItemCountText(int count) { return translateEntryById(1102) + std::to_string(count); }

std::string TextHelper::getTaskLevelText(int taskId)
{
    const int kind = TaskConfigHelper::isAdvancedTask(taskId) ? 500528 : 500527;
    return TaskConfigHelper::getTaskSerial(taskId) + "(" + translateEntryById(kind) + ")";
}

std::string TextHelper::getSideLevelsLockedText(int chapterId)
{
    // Task and rank number come from the same limit, so both words of the phrase belong together.
    const ChapterConfigHelper::SideLevelLimit limit = ChapterConfigHelper::getChapterSideLevelLimit(chapterId);
    return fillIn("1151", {{"<subline_start>", TaskConfigHelper::getTaskSerial(limit.taskId)},
                           {"<subline_param>", std::to_string(limit.bestRanks)}});
}

void TextHelper::replaceLevelText(std::string& text, std::string_view pattern, int taskId)
{
    replacePattern(text, pattern, getTaskLevelText(taskId));
}

std::string TextHelper::getNumberRankSuffix(int number)
{
    if (number <= 0) return {};
    const int last = number % 10, lastTwo = number % 100;
    // 21 ends in 1 and gives text 1744, 22 gives 1745 and 23 gives 1746. 11 to 13 are the
    // exception in every hundred: 112 ends in 2, but its last two digits are 12, so it gets 1747
    // like all the rest.
    const bool irregular = last >= 1 && last <= 3 && (lastTwo < 11 || lastTwo > 13);
    return translateEntryById(irregular ? 1743 + last : 1747);
}
