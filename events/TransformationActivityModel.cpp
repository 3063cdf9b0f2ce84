/*
 * Keeps the player's standing in the makeover event as the server last told it, and sends the
 * requests that change it. sendGetInfo() fills the fields and a bought attempt is added to `times`
 * directly. An attack leaves the fields alone: its reply goes into a LevelResultRecord, which the
 * result scene then shows. Screens hear of new values by "EVENT_TRANSFORMATION_REFRESHVIEW".
 */
#include "events/TransformationActivityModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "config/MakeoverRules.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "events/EventRequest.h"

namespace {

void readResult(const engine::Json& reply, LevelResultRecord& result, Receipt& receipt)
{
    int gold = 0;
    // Has to run before the next lines, which replace the rank and the failDetail in the same
    // score.
    NetworkDataHelper::parseDressUpScoreInHttpResponse(reply, result.score, gold, result.rewardItems);
    result.score.rank = ScoreRank::S; // nobody fails a makeover
    result.score.failDetail = {};
    // A reply without "stacost" counts as the usual cost. The receipt below gets the same number
    // as the result.
    result.staminaCost = bounded::amount(reply.getInt("stacost", makeover_rules::StaminaCost));
    receipt.costs = {{ItemId::Stamina, result.staminaCost}};
}

// In place of the dressing room.
void showResult(const std::shared_ptr<const LevelResultRecord>& result)
{
    SceneManager* scenes = SceneManager::getInstance();
    const SceneEntry* top = scenes->topSceneEntry();
    // If anything other than the dressing room is on top by now, the scenes stay as they are and
    // no result is shown.
    if (!top || top->number() != GameNumber::Room) return;
    // The room is taken off before the result is put on, so that it does not stay beneath it.
    scenes->popSceneEntry();
    scenes->pushScene(GameNumber::RatingNewScene, RatingNewCommand::create({.result = result}));
    scenes->showTopEntryScene(false);
}

} // namespace

void TransformationActivityModel::sendGetInfo(bool refreshView, std::function<void()> then)
{
    const auto onInfo = [this, refreshView, then = std::move(then)](const engine::Json& reply) {
        // Noted even when the reply has no "reform", because isOfToday() asks for the time of the
        // answer and not for what was in it.
        answeredAt_ = ScheduleManager::getServerTime();
        // Without this member the four numbers keep their earlier values, unlike the outfit below,
        // which is cleared in any case.
        if (const engine::Json* state = reply.find("reform")) {
            totalScore = bounded::amount(state->getInt("total_score"));
            curThemes = state->getInt("cur_themes");
            bestScore = state->getInt("best_score");
            times = bounded::amount(state->getInt("times"));
        }
        // Emptied first, so that an empty "collocation" does not leave the previous outfit
        // standing.
        collocation.setClothesMap({});
        if (const engine::Json& outfit = reply.get("collocation"); outfit.size() > 0)
            NetworkDataHelper::parseClothesSet(outfit, collocation);
        // Comes after all fields are set, since listeners and `then` may read them.
        if (refreshView) engine::Events::get().dispatch("EVENT_TRANSFORMATION_REFRESHVIEW");
        if (then) then();
    };
    NetworkData options = EventQuestionOptions;
    options.zeroTimestamp = true;
    // A quiet refresh does not cover the screen.
    options.showCoverLayer = refreshView;
    sendEventRequest("/openactivityrefrom", {}, GameErrorCode::TransformationInfo, onInfo, options);
}

void TransformationActivityModel::askAgain(std::function<void()> then)
{
    // When the event is not open, nothing is asked and `then` is not called.
    if (ActivityHelper::isOpen(ActivityType::Transformation)) sendGetInfo(true, std::move(then));
}

bool TransformationActivityModel::isOfToday() const { return !ScheduleManager::mayDayHaveTurnedSince(answeredAt_); }

void TransformationActivityModel::sendBuyTimes(const ActivityTemplate& event)
{
    // Takes the id by value, as the report runs after this method has returned.
    const auto tell = [id = event.id()](const Receipt&) {
        engine::Events::get().dispatch("EVENT_TRANSFORMATION_REFRESHVIEW");
        BrightmereHelper::trackSingleEvent("remouldStart", {id, 4});
    };
    makeEventDeal(event.id(), {.send = countsOnce("/buyactivityreformtimes"),
                               .error = GameErrorCode::TransformationAttack,
                               .price = {{ItemId::Diamonds, makeover_rules::AttemptPrice}},
                               .book = [this](const engine::Json&, Receipt&) { ++times; },
                               .report = tell});
}

void TransformationActivityModel::sendAttack(const ClothesSet& outfit)
{
    engine::ValueMap clothes;
    outfit.printToValueMap(clothes);
    // Shared by the callbacks below: `book` fills it, `report` reads its score and `onGranted`
    // hands it to the result scene. It holds its own copy of the outfit, so the caller's may go.
    const auto result = std::make_shared<LevelResultRecord>(
        LevelResultRecord{.outfit = outfit, .eventType = static_cast<int>(ActivityType::Transformation)});
    makeEventDeal(
        "/challenges", std::move(clothes),
        {.error = GameErrorCode::TransformationAttack,
         .book = [result](const engine::Json& reply, Receipt& receipt) { readResult(reply, *result, receipt); },
         .report = [this, result](const Receipt&) { reportAttack(result->score.total); },
         .onGranted = [result](const Receipt&) { showResult(result); },
         .show = Deal::Show::ByScreen},
        {.addStamina = true});
}

void TransformationActivityModel::reportAttack(int score) const
{
    // sendAttack() is not told which event it is for, so the first open one of the type is
    // reported.
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::Transformation);
    if (events.empty()) return;
    // totalScore does not contain this score yet, as an attack leaves the fields alone. The sum is
    // made in 64 bits: 2,000,000,000 + 500,000,000 would not fit into an int.
    BrightmereHelper::trackSingleEvent("remouldEnd",
                                       {events.front(), 1, score, std::to_string(int64_t{totalScore} + score)});
}

std::optional<ActivityAwardInfo> TransformationActivityModel::nextReward(const ActivityTemplate& event) const
{
    for (const ActivityAwardInfo& tier : ActivityHelper::getRewards(event))
        if (tier.tokenCount > totalScore) return tier;
    return std::nullopt;
}
