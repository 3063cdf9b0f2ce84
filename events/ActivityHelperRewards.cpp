// Which rewards an event has, which of them can be claimed, and whether that is worth a red dot.
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/RechargeBundles.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Studios.h"
#include "config/tables/Tasks.h"
#include "engine/data/UserDefaults.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/EventTaskHelper.h"
#include "events/LatticeConfig.h"
#include "events/TransformationActivityModel.h"
#include "events/draws/DesignEvent.h"
#include "events/shops/EventPass.h"
#include "events/shops/PackageInfoDialog.h"

using namespace event_rules;

namespace {

using Event = ActivityTemplate;
using Rewards = std::vector<ActivityAwardInfo>;
using enum ActivityType;

constexpr int Hour = 3600;

ActivityData& data() { return GameManager::getInstance()->activityData; }
ActivityModel& model() { return *ActivityModel::getInstance(); }
// What the player has in hand, so it falls when tokens are spent; counter() reads recorded
// progress instead.
int tokens(const Event& event) { return owned(event.TokenType); }
// The key picks one count within the event: the main one, a task's id or a favour.
int counter(const Event& event, int key = MainCounter) { return data().getActivityPlane(event.id(), key); }

// `isAllowed` is what a reward needs besides its progress.
ActivityAwardInfo reward(const Event& event, int id, const Slot& slot, int progress, bool isAllowed = true)
{
    // Reaching the goal exactly is enough: 50 of 50 is Available, unless `isAllowed` is false.
    RewardState state = isAllowed && progress >= slot.tokenCount ? RewardState::Available : RewardState::NotReached;
    // Comes last so that a claim overrides the progress. A reward that was claimed stays so even
    // when the tokens have gone since.
    if (data().isClaimActivityReward(event.id(), id)) state = RewardState::Claimed;
    return {id, slot.reward.itemId, slot.reward.count, slot.tokenCount, progress, false, state};
}

// Each slot of the event's row becomes a reward.
template <class Make>
Rewards eachSlot(const Event& event, Make make)
{
    Rewards rewards;
    // The size before the push is the slot's position, so ids count from 0 in the order of
    // slotsOf(). Claims are looked up by these ids.
    for (const Slot& slot : slotsOf(event)) rewards.push_back(make(static_cast<int>(rewards.size()), slot));
    return rewards;
}

Rewards tiers(const Event& event, int progress)
{
    return eachSlot(event, [&](int id, const Slot& slot) { return reward(event, id, slot, progress); });
}

// For goods the goal is a price and the progress is what the player owns, so Available means that
// she can afford it.
Rewards goods(const Event& event)
{
    Rewards rewards = tiers(event, tokens(event));
    for (ActivityAwardInfo& good : rewards) good.isPaid = true;
    return rewards;
}

// --- the rewards of single types ---

Rewards lotteryTiers(const Event& event)
{
    Rewards rewards;
    // The rows' goals are measured by the tokens owned, but `isPaid` stays false, as these are
    // goals and not prices. Ids follow the order of the rows, not the rows' own keys.
    for (const ActivityAwardTemplate* row : awardRowsOf(event.id()))
        rewards.push_back(reward(event, static_cast<int>(rewards.size()), {{row->itemId, row->itemNum}, row->tokenNum},
                                 tokens(event)));
    return rewards;
}

Rewards serverTiers(const Event& event)
{
    // Two measures decide. The main counter is held against the goal scaled to the server, and the
    // count read here must reach the number in `Para` before anything can be claimed.
    const bool hasShare = data().getFullActivityPlane(event.id()) >= leadingInt(event.Para);
    return eachSlot(event, [&](int id, const Slot& slot) {
        return reward(event, id, {slot.reward, scaledToServer(slot.tokenCount)}, counter(event), hasShare);
    });
}

Rewards rechargeReward(const Event& event)
{
    // The goal is 1 because addRechargeActivityPlane() adds 1 for a purchase that is dear enough.
    // Only the first item is named here; contentsOf() gives the rest.
    return {reward(event, 0, {{event.ItemId1, event.ItemNum1}, 1}, counter(event))};
}

Rewards loginDays(const Event& event)
{
    const LoginRewardActivityData calendar = data().getLoginRewardActivityData(event.id());
    return eachSlot(event, [&](int day, const Slot& slot) {
        // `daily` counts the days taken and `flag` says that today's is among them. With `daily` 2
        // and no flag the progress is 3, so the third tile, which needs 3, is Available and the
        // fourth isn't. Once the flag is set, the next tile waits for the daily update to clear
        // it.
        ActivityAwardInfo tile = reward(event, day, {slot.reward, day + 1}, calendar.daily + !calendar.flag);
        // Days already taken are marked from the calendar, whether or not a claim is recorded
        // under their id.
        if (day < calendar.daily) tile.state = RewardState::Claimed;
        return tile;
    });
}

// Ids below GridLines are lines, and GrandReward is the prize for the whole grid. Both measure
// reached cells, 3 for a line and 9 for the grid.
Rewards gridLines(const Event& event)
{
    std::vector<bool> isReached;
    for (const ActivityTaskTemplate* task : ActivityHelper::getTask9BoxConfigByActivityId(event.id()))
        isReached.push_back(counter(event, task->id()) >= leadingInt(task->Para3));
    const bool hasGrid = !isReached.empty();
    // A grid with fewer than nine tasks has its empty cells count as reached, so its lines can
    // still be completed. With no tasks at all that would complete everything, which `hasGrid`
    // prevents.
    isReached.resize(9, true);

    std::vector<Slot> slots = slotsOf(event);
    // A row may fill fewer slots than that. Padding it makes back() the slot of the grand prize
    // and leaves the missing ones empty.
    slots.resize(GrandReward + 1);
    Rewards rewards;
    for (int line = 0; line < GridLines; ++line) {
        const auto reached =
            std::ranges::count_if(cellsOfLine(line), [&](std::size_t cell) { return isReached[cell]; });
        rewards.push_back(reward(event, line, {slots[line].reward, 3}, static_cast<int>(reached), hasGrid));
    }
    // A status of 1 stands for nine reached cells, whatever the present grid shows.
    const auto all = model().task9BoxGrandStatus == 1 ? 9 : std::ranges::count(isReached, true);
    rewards.push_back(reward(event, GrandReward, {slots.back().reward, 9}, static_cast<int>(all), hasGrid));
    return rewards;
}

Rewards dayTasks(const Event& event)
{
    Rewards rewards;
    for (const auto& [id, state] : ActivityHelper::getEventActivityStatus(event.id())) {
        const EventTaskTemplate& task = EventTaskTemplate::get(id);
        const bool isWholeDay = leadingInt(task.para1) == AllOfTheDay;
        // The task for the whole day has no counter of its own. Its goal is 1 and its progress is
        // 0 or 1, taken from the state that getEventActivityStatus() worked out.
        const Slot slot{{task.rewardId, task.rewardNum}, isWholeDay ? 1 : leadingInt(task.para3)};
        // The hundreds of a task's id are its day: 305 belongs to day 3 and can't be claimed
        // before then, even if its count is reached.
        rewards.push_back(reward(event, id, slot, isWholeDay ? state != ActivityHelper::InProgress : counter(event, id),
                                 id / 100 <= ActivityHelper::getEventDay(event)));
    }
    return rewards;
}

Rewards designRewards(const Event& event)
{
    // Two lists in one: goods that are paid for, with ids from 0, and tiers, whose ids are
    // multiples of DesignTierStep. They stay apart as long as there are no more goods than one
    // step, and `isPaid` tells them apart in contentsOf().
    Rewards rewards = goods(event);
    for (int tier = 1; tier <= std::ssize(DesignReward::all()); ++tier)
        if (const DesignReward* row = DesignReward::find(tier))
            rewards.push_back(reward(event, tier * DesignTierStep, {{row->ItemId1, row->ItemNum1}, row->Num},
                                     data().getActivitySelfTotal(event.id())));
    return rewards;
}

// The slot's position chooses which favour's counter its goal is measured by, so two rewards of
// one event can show different progress.
Rewards twoFavours(const Event& event)
{
    return eachSlot(
        event, [&](int id, const Slot& slot) { return reward(event, id, slot, counter(event, favourOfSlot(id))); });
}

Rewards passTiers(const Event& event)
{
    // Without its package the pass has no rewards at all, not even the free ones.
    if (!packageById(event_pass::packageOf(event))) return {};
    Rewards rewards;
    for (const PassTemplate* row : event_pass::tiersOf(event.id())) {
        // Row 3 gives id 2 on the free side and FirstPaidPassReward + 2 on the paid one.
        // contentsOf() takes the remainder and adds 1 to get back to row 3, so ids on the free
        // side must stay below FirstPaidPassReward.
        const int id = row->id() - 1;
        // A first item of 0 means that this side of the tier is empty. Its id is left unused, and
        // the others don't move up.
        if (row->ItemA1)
            rewards.push_back(reward(event, id, {{row->ItemA1, row->NumA1}, row->TokenNum}, counter(event)));
        // Both sides share goal and progress; the paid one also needs the pass to be bought.
        if (row->ItemB1)
            rewards.push_back(reward(event, FirstPaidPassReward + id, {{row->ItemB1, row->NumB1}, row->TokenNum},
                                     counter(event), event_pass::isBought(event)));
    }
    return rewards;
}

Rewards campGoods(const Event& event)
{
    Rewards rewards;
    for (const int camp : {ActivityModel::Bright, ActivityModel::Dark}) {
        // Each camp has its own block of ids: camp 1 starts at 0 and camp 2 at RewardsPerCamp. A
        // camp's list must not be longer than its block, or its ids would run into the next.
        int id = (camp - 1) * RewardsPerCamp;
        for (const ExchangeTemplate* good : campGoodsOf(event.id(), camp)) {
            // Goods of both camps are listed whichever the player chose; her choice goes into the
            // price.
            rewards.push_back(
                reward(event, id++, {{good->id(), 1}, campPrice(*good, model().selectedCamp)}, tokens(event)));
            rewards.back().isPaid = true;
        }
    }
    return rewards;
}

// --- dots that aren't about a reward of the list ---

bool isAnyAvailable(const Rewards& rewards)
{
    return std::ranges::count(rewards, RewardState::Available, &ActivityAwardInfo::state) > 0;
}

bool waitsForRecall()
{
    // Two things wait here: a share that hasn't been rewarded yet, and a recalled friend whose
    // flag isn't set.
    const ActivityData& recall = data();
    return (recall.shareCodeShared && !recall.shareCodeShareRewarded) ||
           std::ranges::count(recall.recalledFriends, false, &RecalledFriend::flag) > 0;
}

// The last task of a day is the one for the whole day.
bool hasDayWithOneTaskLeft(const Event& event)
{
    // Counts claims, not progress. Of a day with 5 tasks, 4 claimed leave one, and the day gets
    // its dot; 3 claimed or all 5 don't. Days that haven't come yet are left out.
    const auto isUnclaimed = [&](const auto* task) { return !data().isClaimActivityReward(event.id(), task->id()); };
    return std::ranges::any_of(EventTaskHelper::getEventTasks(), [&](const auto& day) {
        return day.first >= 1 && day.first <= ActivityHelper::getEventDay(event) &&
               std::ranges::count_if(day.second, isUnclaimed) == 1;
    });
}

bool ownsGift()
{
    return std::ranges::any_of(GiftTemplate::all(), [](const GiftTemplate& gift) { return owns(gift.id()); });
}

bool canOpenCell(const Event& event)
{
    // Looks for a board that the player can afford and that still has something to collect; a full
    // board gives no dot, however many tokens she has.
    return std::ranges::any_of(LatticeConfig::getUnlockLatticeConfigs(event.id()), [&](const LatticeTemplat* board) {
        return board->TokenNum <= tokens(event) &&
               data().getJiugonggeCollectedNum(board->id()) < data().getJiugonggeCollectedTotleNum(board->id());
    });
}

bool waitsForOrder()
{
    const std::optional<LimitOrderInfo>& order = model().limitOrderInfo;
    // An `orderId` of 0 means that there is no order, even if the info is there.
    if (!order || order->orderId == 0) return false;
    // A running order waits for the player only from its finish time on.
    if (order->status == LimitOrderInfo::Running) return order->finishTime <= ScheduleManager::getServerTime();
    return order->status == LimitOrderInfo::Drawn || order->status == LimitOrderInfo::Finished;
}

// Adds what the list of rewards can't tell. A type without a case here depends on its rewards
// alone.
bool hasSomethingToDo(const Event& event)
{
    const int id = event.id();
    switch (ActivityType{event.ActivityType}) {
    case RecallFriends:
        return waitsForRecall();
    case DayTasks:
        return hasDayWithOneTaskLeft(event);
    case WorldBoss:
        return counter(event) > 0;
    case Bargain:
        // Needs a token in hand and at least as many hours left as `Para` says: with 24 there,
        // 86400 seconds are enough and 86399 are not.
        return ActivityHelper::getActivityCD(event) >= leadingInt(event.Para) * Hour && tokens(event) > 0;
    case TreasureHunt:
        return ownsGift();
    case NineGrid:
        return canOpenCell(event);
    case ClothingDesignNew:
        return !ActivityModel::isClaimRecipe(id) || ActivityModel::isCanDesign(id);
    case CampExchange:
        // Asks about the slots in the event's own row, while getRewards() lists the goods of the
        // camps for this type.
        return isAnyAvailable(goods(event));
    case CampFight:
        return model().canClaimCampFightAward(event);
    case CampChoice:
        return model().selectedCamp == ActivityModel::NoCamp;
    case ChooseOneOfThree:
        return model().canClaimChoose(id);
    case LimitedOrders:
        return waitsForOrder();
    case RecycleShop:
        return engine::UserDefaults::getInt(ActivityHelper::recycleShopSeenKey(id)) == 0;
    case AnniversaryReview:
        return model().anniversaryStatus == 0 && TaskConfigHelper::isCanInTask(leadingInt(event.Para));
    default:
        return false;
    }
}

} // namespace

// The type decides what the goals are measured by: tokens in hand, recorded counters or a score
// kept by a model. The list is built anew for each call, so states are those of this moment. A
// type without a case has no rewards.
std::vector<ActivityAwardInfo> ActivityHelper::getRewards(const ActivityTemplate& event)
{
    switch (ActivityType{event.ActivityType}) {
    case Exchange:
    case TreasureMap:
    case GiveFlowers:
    case Competition:
        return goods(event);
    case SpentTokens:
    case GainedTokens:
    case ClothesPoints:
    case FavorPoints:
    case AccumulatedRecharge:
        return tiers(event, counter(event));
    case ActivityType::RechargeReward:
        return rechargeReward(event);
    case TaskGrid:
        return gridLines(event);
    case LoginRewards:
        return loginDays(event);
    case LimitedLottery:
        return lotteryTiers(event);
    case RecallFriends:
        return tiers(event, data().recalledFriendCount);
    case DayTasks:
        return dayTasks(event);
    case FullServer:
    case FullServerPackages:
        return serverTiers(event);
    case ClothingDesign:
        return designRewards(event);
    case Transformation:
        return tiers(event, TransformationActivityModel::getInstance()->totalScore);
    case TreasureHunt:
        return twoFavours(event);
    case LimitedDyeing:
        return tiers(event, ActivityModel::getDyeingNum(event.id()));
    case PassAward:
        return passTiers(event);
    case ClothingDesignNew:
        return tiers(event, data().getActivitySelfTotal(event.id()));
    case CampExchange:
        return campGoods(event);
    case CampFight:
        return tiers(event, model().campContribution);
    default:
        return {};
    }
}

// Answers a copy, since the list it was found in ends with the call. An id that isn't in the list,
// such as the empty side of a pass tier, gives nothing.
std::optional<ActivityAwardInfo> ActivityHelper::getReward(const ActivityTemplate& event, int rewardId)
{
    const Rewards rewards = getRewards(event);
    const auto found = std::ranges::find(rewards, rewardId, &ActivityAwardInfo::rewardIndex);
    return found == rewards.end() ? std::nullopt : std::optional(*found);
}

std::vector<ItemCount> ActivityHelper::contentsOf(const ActivityTemplate& event, const ActivityAwardInfo& reward)
{
    // What most cases come down to: the one item that the list names, in its count.
    const std::vector<ItemCount> named{{reward.itemId, reward.itemCount}};
    switch (const int id = reward.rewardIndex; ActivityType{event.ActivityType}) {
    case ActivityType::RechargeReward:
        return itemsOf(event.ItemIdRun(), event.ItemNumRun());
    case AccumulatedRecharge:
        // Here `itemId` is the key of a bundle and not the item to hand out.
        return rechargeBundle(reward.itemId);
    case TaskGrid:
        return gridPrize(event, id);
    case ClothingDesign:
        return reward.isPaid ? named : design_event::contentsOf(reward);
    case PassAward: {
        // Undoes the numbering of passTiers(): the remainder finds the tier, and the comparison
        // below its side.
        const PassTemplate& tier = PassTemplate::get(id % FirstPaidPassReward + 1);
        return id < FirstPaidPassReward ? itemsOf(tier.ItemARun(), tier.NumARun())
                                        : itemsOf(tier.ItemBRun(), tier.NumBRun());
    }
    default:
        return named;
    }
}

bool ActivityHelper::isHaveCanGetActivityReward(const ActivityTemplate* event)
{
    // Competition has goods in getRewards(), yet they give no dot even when the player can afford
    // them.
    if (!event || ActivityType{event->ActivityType} == Competition) return false;
    return isAnyAvailable(getRewards(*event)) || hasSomethingToDo(*event);
}

bool ActivityHelper::isHaveCanGetRewardActivity()
{
    // In the season the pass has no place in the list.
    const bool isSeason = ActivityModel::isInSpecialActivity();
    return std::ranges::any_of(getOpenActivitys(), [isSeason](int id) {
        const ActivityTemplate& event = ActivityTemplate::get(id);
        return !(isSeason && ActivityType{event.ActivityType} == PassAward) && isHaveCanGetActivityReward(&event);
    });
}

// Counts events, not rewards: one with three rewards to claim adds 1. Unlike the question above,
// it doesn't leave out the pass in the season.
int ActivityHelper::getAllCanClaimCount()
{
    return static_cast<int>(std::ranges::count_if(
        getOpenActivitys(), [](int id) { return isHaveCanGetActivityReward(getActivityTemplateById(id)); }));
}
