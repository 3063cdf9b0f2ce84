/*
 * Converts ranks between enum, letter, star text and the server's numbers, and checks outfits and
 * items against local data. Letters and stars come from one table indexed by the value of
 * ScoreRank, so its rows must keep the order of the enum.
 */
#include "Classes/game/util/levels/Scorer.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "config/tables/Levels.h"

#include <array>
#include <cctype>

namespace {

struct RankTexts {
    const char* letter;
    const char* stars;
};
constexpr std::array<RankTexts, 6> texts{{{"", "0"}, {"F", "0"}, {"C", "1"}, {"B", "2"}, {"A", "2.5"}, {"S", "3"}}};

const RankTexts& textsOf(ScoreRank rank)
{
    // A negative value becomes a huge one here, so the single comparison below catches both ends
    // and falls back to the texts of None.
    const auto number = static_cast<std::size_t>(rank);
    return texts[number < texts.size() ? number : 0];
}

} // namespace

bool Scorer::validate(const ClothesSet& outfit)
{
    const auto wears = [&](DressType slot, int defaultItem) {
        return outfit.isItemInClothesSet(slot) && outfit.getItem(slot) != defaultItem;
    };
    // With a dress on, top and bottom aren't looked at: the default dress fails even over a proper
    // top and bottom.
    if (outfit.isItemInClothesSet(DressType::Dress)) return wears(DressType::Dress, ClothesSet::defaultDress);
    return wears(DressType::Top, ClothesSet::defaultTop) && wears(DressType::Bottom, ClothesSet::defaultBottom);
}

std::string Scorer::rankToString(ScoreRank rank) { return textsOf(rank).letter; }

ScoreRank Scorer::stringToRank(const std::string& letter)
{
    for (std::size_t number = 1; number < texts.size(); ++number) {
        if (letter == texts[number].letter) return static_cast<ScoreRank>(number);
    }
    return ScoreRank::None;
}

ScoreRank Scorer::levelToRank(int level)
{
    // 30 gives 3, which is B. 45 isn't rounded down but gives F.
    const bool named = level == 20 || level == 30 || level == 40 || level == 50;
    return named ? static_cast<ScoreRank>(level / 10) : ScoreRank::F;
}

std::string Scorer::rankToStartNum(ScoreRank rank) { return textsOf(rank).stars; }

bool Scorer::rankNoLessThan(ScoreRank rank, ScoreRank least)
{
    // Without these checks None would pass against None, and every rank against a least of None.
    return rank != ScoreRank::None && least != ScoreRank::None && rank >= least;
}

int Scorer::getItemParamater(int itemId, const std::string& parameter)
{
    const DressItem* item = ItemDataManager::getInstance()->getDressById(itemId);
    return item ? item->getParaScoreByParaType(stringToParaType(parameter)) : 0;
}

float Scorer::getItemStyleRatio(const LevelScoreTemplate& level, int itemId)
{
    const DressItem* item = ItemDataManager::getInstance()->getDressById(itemId);
    // 1 leaves a product unchanged, so an unknown item has no effect.
    if (!item) return 1;
    float ratio = 1;
    // Matching tags multiply: rates of 1.5 and 2 give 3. A tag that stands in two columns counts
    // only for the first.
    for (const std::string& tag : item->styleTags) {
        if (tag == level.tag1)
            ratio *= level.tagrate1;
        else if (tag == level.tag2)
            ratio *= level.tagrate2;
        else if (tag == level.tag3)
            ratio *= level.tagrate3;
    }
    return ratio;
}

ScoreRank stringToScoreRank(const std::string& letter)
{
    if (letter.size() != 1) return ScoreRank::None;
    // toupper() is undefined for negative values, which a plain char can have, hence the cast to
    // unsigned char.
    return Scorer::stringToRank(std::string(1, static_cast<char>(std::toupper(static_cast<unsigned char>(letter[0])))));
}
