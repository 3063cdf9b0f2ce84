/*
 * Sends an outfit for a level to the server and books the reply into the player's data. Both entry
 * points build a Deal around one shared LevelResultRecord: the request reads level and outfit from
 * it, and book() adds the judgement to the same record. submitOutfit() then passes that record to
 * its callback, while clearStory() reports only that it is done or was refused.
 */
#include "Classes/game/util/levels/LevelDeals.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/purchases/LimitTimeRewardHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "engine/data/Json.h"
#include "events/pieces/EventTips.h"

namespace {

// The result has at first only what was asked with.
void book(LevelResultRecord& result, int hintsShown, const Json& reply, Receipt& receipt)
{
    const int level = result.levelId;
    NetworkDataHelper::parseLevelResult(&reply, result);
    // Has to be asked before handleStageClearData() below, after which the level may already count
    // as cleared. Rank F is no clear, so a failed first try leaves the first clear still to come.
    const bool isFirstClear = !TaskConfigHelper::isCleared(level) && result.score.rank != ScoreRank::F;
    const int diamonds = bounded::amount(reply.getInt("diamond"));
    LimitTimeRewardHelper::keepNewOnes(reply);
    // Before the result counts: what is reported names the highest level, too.
    if (!TaskConfigHelper::isStoryOnly(level))
        BrightmereHelper::trackSingleEvent("dressDetail", {"1", std::to_string(level), result.outfit.print()});
    handleStageClearData(ClearRoad::Played, result);
    receiveItems({{ItemId::Diamonds, diamonds}});
    BrightmereHelper::handleStageClearData(result, {.firstClear = isFirstClear, .hintsShown = hintsShown});

    // These rows only fill the receipt; the diamonds themselves were received above. Amounts of
    // zero are left out: a reply with 0 diamonds, 0 stamina and 40 gold adds the gold row alone.
    const ItemCount others[] = {{ItemId::Diamonds, diamonds},
                                {ItemId::Stamina, bounded::amount(reply.getInt("stamina"))},
                                {ItemId::Gold, result.gold}};
    for (const ItemCount& other : others)
        if (other.count > 0) receipt.rewards.push_back(other);
}

Deal dealOf(const std::shared_ptr<LevelResultRecord>& result, int hintsShown = 0)
{
    constexpr int PlayedOftenEnough = 1;
    // Holds the record by shared pointer, not by reference, since the function that made it may
    // have returned long before the reply comes.
    const auto send = [result](ReplyCallback reply) {
        NetworkDataHelper::stageClear(result->levelId, result->outfit, std::move(reply));
    };
    return {.send = send,
            .error = GameErrorCode::ClearLevel,
            .refusals = {{PlayedOftenEnough, "1166"}},
            .book = [=](const Json& reply, Receipt& receipt) { book(*result, hintsShown, reply, receipt); },
            .booksItems = true};
}

} // namespace

void submitOutfit(int level, const ClothesSet& outfit, int hintsShown,
                  std::function<void(const LevelResultRecord&)> onJudged)
{
    // Without a scene the check is skipped and the outfit is sent. If the level is no longer open,
    // nothing is sent and onJudged is never called.
    if (PBase* scene = PBase::getInstance(); scene && !isLevelStillOpen(scene, level)) return;
    const auto result = std::make_shared<LevelResultRecord>(LevelResultRecord{.levelId = level, .outfit = outfit});
    Deal deal = dealOf(result, hintsShown);
    // Shares the record with book(), so onJudged gets the parsed result and not a copy from before
    // the reply.
    deal.onGranted = [result, onJudged = std::move(onJudged)](const Receipt&) { onJudged(*result); };
    deal.show = Deal::Show::ByScreen;
    makeDeal(std::move(deal));
}

void clearStory(int level, std::function<void()> onDone, std::function<void()> onRefused)
{
    // Unlike submitOutfit(), this tells the caller when the level has closed, through the same
    // callback as a refusal by the server.
    if (PBase* scene = PBase::getInstance(); scene && !isLevelStillOpen(scene, level)) return onRefused();
    const ClothesSet worn = GameManager::getInstance()->playerData.getClothesSet();
    Deal deal = dealOf(std::make_shared<LevelResultRecord>(LevelResultRecord{.levelId = level, .outfit = worn}));
    // The error number and the reply are ignored, so the caller can't tell one refusal from
    // another.
    deal.onRefused = [onRefused = std::move(onRefused)](int, const Json*) {
        onRefused();
        return false;
    };
    deal.onShown = std::move(onDone);
    makeDeal(std::move(deal));
}
