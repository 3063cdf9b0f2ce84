/*
 * Loads the player's yearly review and claims the rewards of its pages. The reply is turned into
 * one record with four rewards, and anniversaryStatus is derived from it: true once all of them
 * are claimed. The load replaces the record whole, while a claim marks one page in it and derives
 * the status again. A claim also takes its promised item from the record, so the review should be
 * loaded first.
 */
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"

using namespace engine;

namespace {

AnniversaryReviewData readReview(const Json& reply)
{
    const Json& data = reply.get("data");
    const Json &items = data.get("item"), &contests = data.get("competitions"), &friends = data.get("friends");
    // A page joins two parts of the reply: the item under "reward" and the flag under "status".
    // Only a status of 1 counts as claimed, so a page with 0 or 2 is still unclaimed.
    const auto page = [&](const char* reward, const char* status) {
        return AnniversaryReviewData::Reward{firstItem(reply.get("reward").get(reward)),
                                             reply.get("status").getInt(status) == 1};
    };
    using enum AnniversaryReviewData::Page;
    return {.createTime = data.getText("create_time"),
            .day = bounded::amount(data.getInt("day")),
            .itemTotal = bounded::amount(items.getInt("total")),
            .fourStarCount = bounded::amount(items.getInt("four_stars")),
            .fiveStarCount = bounded::amount(items.getInt("five_stars")),
            .sixStarCount = bounded::amount(items.getInt("six_stars")),
            .contestTotal = bounded::amount(contests.getInt("total")),
            .maxScore = bounded::amount(contests.getInt("max_score")),
            .maxScoreTime = contests.getText("time"),
            .maxScoreTheme = contests.getText("theme"),
            .fiveScoreCount = bounded::amount(contests.getInt("five_score")),
            .fourPointFiveCount = bounded::amount(contests.getInt("four_point_five")),
            .fourScoreCount = bounded::amount(contests.getInt("four_score")),
            .friendTotal = bounded::amount(friends.getInt("total")),
            .friendTime = friends.getText("time"),
            .lookBookTotal = bounded::amount(data.getInt("look_book_total")),
            .rewards = {{Clothes, page("clothcollect", "item_status")},
                        {Contests, page("competitiontimes", "competition_status")},
                        {Friends, page("friendsnum", "friends_status")},
                        {Days, page("logindays", "day_status")}}};
}

// False while no review is loaded. The test on the optional must come first, because the rewards
// are read through it.
bool isAllClaimed(const std::optional<AnniversaryReviewData>& review)
{
    return review && std::ranges::all_of(review->rewards, [](const auto& page) { return page.second.isClaimed; });
}

} // namespace

void ActivityModel::sendGetExperienceReviewInfo(int activityId)
{
    const auto onInfo = [this](const Json& reply) {
        // The status is computed from the record just stored, and both are in place before
        // listeners hear of it. The event carries 0 here and the error code on a refusal, so one
        // listener can tell the two apart.
        anniversaryReviewData = readReview(reply);
        anniversaryStatus = isAllClaimed(anniversaryReviewData);
        Events::get().dispatch("EVENT_ANNIVERSARY", 0);
    };
    const auto onRefused = [](int code) {
        Events::get().dispatch("EVENT_ANNIVERSARY", code);
        return std::string();
    };
    // A copy is changed, so that other requests keep the shared options.
    NetworkData options = EventQuestionOptions;
    options.showCoverLayer = false;
    sendEventRequest("/anniversary", {{"activity_id", activityId}}, GameErrorCode::ReviewInfo, onInfo, options,
                     onRefused);
}

void ActivityModel::sendGetExperienceReviewAward(int activityId, int type)
{
    const auto book = [this, type](const Json&, Receipt&) {
        // A type that isn't among the pages must not be added by the index operator, since an
        // extra entry would count in isAllClaimed.
        if (anniversaryReviewData && anniversaryReviewData->rewards.contains(type))
            anniversaryReviewData->rewards[type].isClaimed = true;
        // With three pages claimed before, booking the fourth turns this true.
        anniversaryStatus = isAllClaimed(anniversaryReviewData);
    };
    // Without a loaded review, or for an unknown type, this is a default reward and the deal is
    // given its default item.
    const auto page =
        anniversaryReviewData ? valueOr(anniversaryReviewData->rewards, type) : AnniversaryReviewData::Reward();
    makeEventDeal("/receive_anniversary", {{"activity_id", activityId}, {"type", type}},
                  {.error = GameErrorCode::ReviewReward,
                   .promised = {page.item},
                   .rewardsKey = "reward",
                   .book = book,
                   .report = announcing("EVENT_RECEIVE_ANNIVERSARY")});
}
