/*
 * Works out how far each of the two characters has been won over, and sends her gifts. Her points
 * are kept in GameManager, by event and character, and are measured against the token counts of
 * her share of the event's rewards. A gift goes out through give(), whose reply adds to those
 * points; then the screens hear of it through Changed.
 */
#include "events/stories/Favours.h"

#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "events/EventRequest.h"

namespace favours {

int pointsOf(const ActivityTemplate& event, int character)
{
    return GameManager::getInstance()->activityData.getActivityPlane(event.id(), character);
}

std::vector<ActivityAwardInfo> rewardsOf(const ActivityTemplate& event, int character)
{
    std::vector<ActivityAwardInfo> rewards = ActivityHelper::getRewards(event);
    std::erase_if(rewards, [character](const ActivityAwardInfo& reward) {
        return event_rules::favourOfSlot(reward.rewardIndex) != character;
    });
    return rewards;
}

// Token counts run on from reward to reward, so each heart covers the stretch from the one before.
// With needs of 100, 300 and 600, 200 points give 100, 50 and 0. The division is reached only when
// points lie between `previous` and `need`, so it can't be by zero.
std::vector<float> heartsOf(const ActivityTemplate& event, int character)
{
    const int points = pointsOf(event, character);
    std::vector<float> hearts;
    int previous = 0;
    for (const ActivityAwardInfo& reward : rewardsOf(event, character)) {
        const int need = reward.tokenCount;
        hearts.push_back(points >= need ? 100
                         : points <= previous
                             ? 0
                             : 100 * static_cast<float>(points - previous) / static_cast<float>(need - previous));
        previous = need;
    }
    // Rewards past the sixth have no heart, though isFull still asks for them.
    hearts.resize(std::min<std::size_t>(hearts.size(), Hearts));
    return hearts;
}

// Also true when she has no rewards.
bool isFull(const ActivityTemplate& event, int character)
{
    return std::ranges::all_of(rewardsOf(event, character), [&](const ActivityAwardInfo& reward) {
        return pointsOf(event, character) >= reward.tokenCount;
    });
}

int valueOf(int giftId, int character)
{
    const GiftTemplate& gift = GiftTemplate::get(giftId);
    return character == 1 ? gift.num1 : gift.num2;
}

std::vector<int> giftsFor(int character)
{
    std::vector<int> gifts;
    for (const GiftTemplate& gift : GiftTemplate::all()) gifts.push_back(gift.id());
    // Gifts of equal worth keep the order of the table.
    std::ranges::stable_sort(gifts, std::greater(), [character](int gift) { return valueOf(gift, character); });
    return gifts;
}

void give(const ActivityTemplate& event, int character, const std::map<int, int>& gifts, std::function<void()> onGiven)
{
    constexpr GameErrorCode GiftError{290};
    // Copies the id, as the reply may come after `event` has gone. The points in it are added to
    // hers; they aren't a new total.
    const auto book = [character, id = event.id()](const engine::Json& reply, Receipt&) {
        GameManager::getInstance()->activityData.addActivityPlane(id, bounded::amount(reply.getInt("con_value")),
                                                                  character);
    };
    const auto tell = [onGiven = std::move(onGiven)](const Receipt&) {
        onGiven();
        engine::Events::get().dispatch(Changed);
    };
    makeEventDeal("/senditemtolovenpc",
                  {{"npc_id", character}, {"activity_id", event.id()}, {"items_map", itemsParameter(gifts)}},
                  {.error = GiftError, .price = itemsOf(gifts), .book = book, .report = tell});
}

} // namespace favours
