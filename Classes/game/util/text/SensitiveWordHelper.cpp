#include "Classes/game/util/text/SensitiveWordHelper.h"

#include "Classes/game/util/text/StringUtils4Me.h"
#include "engine/data/Files.h"

#include <algorithm>

SensitiveWordHelper::SensitiveWordHelper()
{
    const auto bytes = engine::Files::get().read("game/SensitiveWord.txt");
    const auto words = StringUtils4Me::split(std::string(bytes.begin(), bytes.end()), '@');
    for (const auto& word : words) {
        if (word.empty()) continue;
        longest_ = std::max(longest_, word.size());
        words_.insert(word);
    }
}

std::vector<std::string_view> SensitiveWordHelper::wordsAtStart(std::string_view text) const
{
    std::vector<std::string_view> found;
    for (std::size_t length = 1; length <= std::min(longest_, text.size()); ++length) {
        const auto candidate = text.substr(0, length);
        const auto next = words_.lower_bound(candidate);
        if (next == words_.end() || !next->starts_with(candidate)) break;
        if (*next == candidate) found.push_back(candidate);
    }
    return found;
}

bool SensitiveWordHelper::isHaveSensitiveWords(std::string_view text) const
{
    for (; !text.empty(); text.remove_prefix(1))
        if (!wordsAtStart(text).empty()) return true;
    return false;
}

std::vector<std::string> SensitiveWordHelper::findAllSensitiveWords(std::string_view text) const
{
    std::vector<std::string> found;
    for (; !text.empty(); text.remove_prefix(1)) {
        const auto words = wordsAtStart(text);
        found.insert(found.end(), words.begin(), words.end());
    }
    return found;
}
