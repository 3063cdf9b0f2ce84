// What a contest asks for, how it scores, and what it gives.
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Contests.h"
#include "events/contests/ContestHelper.h"

#include <algorithm>

namespace {

// An empty cell must become an empty list, not a list holding one empty text.
std::vector<std::string> listOf(const std::string& cell)
{
    return cell.empty() ? std::vector<std::string>() : std::vector{cell};
}

// Kept within 0 to 100: 3 of 12 gives 25. A goal of 0 never gets to the division, as anything
// reached above 0 then counts as 100.
float percentOf(float reached, float goal) { return reached <= 0 ? 0 : reached < goal ? reached * 100 / goal : 100; }

// For a tag, a piece is worth 1 or 0, even if it bears the tag twice. For a style it is worth its
// points less those of the opposite, whose code differs in the second character, 1 against 2. With
// 300 points against 120 it is worth 180; the result can be below 0.
int worthOf(int itemId, const std::string& bonus)
{
    if (!isParaString(bonus)) return std::ranges::count(ItemConfigHelper::getDressItemBonus(itemId), bonus) > 0;
    const std::string opposite{bonus[0], bonus[1] == '1' ? '2' : '1'};
    return Scorer::getItemParamater(itemId, bonus) - Scorer::getItemParamater(itemId, opposite);
}

std::vector<ItemCount> rewardsOf(int firstId, int firstCount, int secondId, int secondCount)
{
    return itemsOf(std::array{firstId, secondId}, std::array{firstCount, secondCount});
}

// Level and step share one row id: step 2 of level 3 is row 32. Steps have to stay below 10, or
// they would run into the rows of the next level.
const VoteRewardTemplate& voteReward(int step, int level) { return VoteRewardTemplate::get(step + 10 * level); }

} // namespace

// --- requirements and bonuses ---

std::vector<DressLimitStruct> ContestHelper::getContestDressLimit(int contestId)
{
    std::vector<DressLimitStruct> requirements;
    // The rows keep the order of the table, and callers may refer to a requirement by its place in
    // this list, as ContestColumn::addRequirements does.
    for (const CompetitionLimitTemplate& row : CompetitionLimitTemplate::all()) {
        if (row.CompetitionId != contestId) continue;
        requirements.push_back({.id = row.id(),
                                .taskId = contestId,
                                .count = row.num,
                                .part = std::max(row.part, 0),
                                .styleParameters = listOf(row.para),
                                .styleTags = listOf(row.tag),
                                .partTags = listOf(row.type),
                                .colors = listOf(row.color),
                                .materials = listOf(row.Material),
                                .event = row.Event,
                                .text = row.limitInfo});
    }
    return requirements;
}

std::pair<std::string, int> ContestHelper::getContestBonusRequirement(int contestId)
{
    const CompetitionTemplate& contest = CompetitionTemplate::get(contestId);
    return {contest.bonusType, contest.bonusPara};
}

// Adds up the worth of the pieces worn, so one of the opposite style takes away from the others:
// 180 and -30 against a goal of 600 give 25 percent. A sum below 0 shows as 0.
float ContestHelper::getContestBonusRequirementProgress(int contestId, const ClothesSet& outfit)
{
    const auto [bonus, goal] = getContestBonusRequirement(contestId);
    int worth = 0;
    for (const auto& [slot, itemId] : outfit.clothesMap()) {
        // The default hair and make-up and the placeholders for empty slots earn nothing.
        const bool isOwnLook = itemId == ClothesSet::defaultHair || itemId == ClothesSet::defaultMakeup;
        if (!isOwnLook && !ClothesSet::isPlaceholder(itemId)) worth += worthOf(itemId, bonus);
    }
    return percentOf(static_cast<float>(worth), static_cast<float>(goal));
}

float ContestHelper::getContestUnusedDressMaxScore(int contestId)
{
    return CompetitionTemplate::get(contestId).unworeScore;
}

float ContestHelper::getContestUnusedDressProgress(int contestId, const ClothesSet& outfit)
{
    // What one star adds to the score. With a maximum of 1, 25 stars make 0.5 and so 50 percent.
    constexpr double ForAStar = 0.02;
    const ContestData& contests = GameManager::getInstance()->contestData;
    int stars = 0;
    for (const auto& [slot, itemId] : outfit.clothesMap())
        if (!ClothesSet::isPlaceholder(itemId) && !contests.dressIsUsedInContest(itemId, contestId))
            stars += ItemConfigHelper::getItemStar(itemId);
    return percentOf(static_cast<float>(stars * ForAStar), getContestUnusedDressMaxScore(contestId));
}

// --- scores ---

float ContestHelper::getContestPlayerRankingScore(int vote)
{
    // Everybody starts with one heart, and 4 votes add a hundredth: 200 votes give 1.5. The cast
    // comes before the division, which would otherwise drop the remainder.
    return TextHelper::_45(100 + static_cast<float>(vote) / 4, 0) / 100;
}

// 800 votes make 3 hearts; with bonuses of 75 and 50 hundredths the score is 4.25. There is no
// upper limit here; the pictures clamp for themselves.
float ContestHelper::getContestPlayerScore(int vote, int styleBonus, int unwornBonus)
{
    return getContestPlayerRankingScore(vote) + static_cast<float>(styleBonus) / 100 +
           static_cast<float>(unwornBonus) / 100;
}

// --- rewards ---

ItemCount ContestHelper::getContestEnterReward(int contestId)
{
    const CompetitionTemplate& row = CompetitionTemplate::get(contestId);
    return {row.enterRewardId, row.enterRewardNum};
}

std::vector<ItemCount> ContestHelper::getContestLowScoreReward(int contestId)
{
    const CompetitionTemplate& row = CompetitionTemplate::get(contestId);
    return rewardsOf(row.rewardIdL1, row.rewardNumL1, row.rewardIdL2, row.rewardNumL2);
}

std::vector<ItemCount> ContestHelper::getContestMediumScoreReward(int contestId)
{
    const CompetitionTemplate& row = CompetitionTemplate::get(contestId);
    return rewardsOf(row.rewardIdM1, row.rewardNumM1, row.rewardIdM2, row.rewardNumM2);
}

std::vector<ItemCount> ContestHelper::getContestHighScoreReward(int contestId)
{
    const CompetitionTemplate& row = CompetitionTemplate::get(contestId);
    return rewardsOf(row.rewardIdH1, row.rewardNumH1, row.rewardIdH2, row.rewardNumH2);
}

std::vector<ContestHelper::Tier> ContestHelper::getContestRewardTiers(int contestId)
{
    // The hearts to reach are fixed here, while the rewards come from the contest's row. Keep them
    // rising, and in halves, since tierText prints one decimal.
    return {{4, getContestLowScoreReward(contestId)},
            {4.5f, getContestMediumScoreReward(contestId)},
            {5, getContestHighScoreReward(contestId)}};
}

ItemCount ContestHelper::getContestVoteRewardInfo(int step, int level)
{
    return {voteReward(step, level).rewardId, voteReward(step, level).rewardNum};
}

// Reads the same row as getContestVoteRewardInfo, so a step's votes and its reward belong
// together.
int ContestHelper::getContestVoteRewardRequirement(int step, int level) { return voteReward(step, level).voteNum; }
