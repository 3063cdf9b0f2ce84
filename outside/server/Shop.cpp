// What the player buys, gets and marks outside the levels.
#include "config/tables/Draws.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

#include <algorithm>
#include <vector>

namespace outside {

namespace {

enum { Done = 0, TooPoor = 1, SoldOut = 2, Failed = 9 };

// Offers with free claims are only given after a rewarded video; others may be limited as well. 0: no limit.
int mostUses(const IAPTemplate& offer) { return offer.FreeTimes > 0 ? offer.FreeTimes : offer.LimitTimes; }

// Uses whose time is over stay stored but count as 0 from that very second on. With until at 0
// they have no end yet.
int usesOf(const Player& player, int id, int64_t now)
{
    const Uses uses = engine::valueOr(player.offers, id);
    return uses.until != 0 && uses.until <= now ? 0 : uses.count;
}

// When an offer's uses are forgotten. Periods are laid over the day so that it turns with one of them.
int64_t renewalOf(const IAPTemplate& offer, bool isUsedUp, int64_t now)
{
    enum Kind { Daily = 1, AfterAWhile = 2, Periodic = 3 };
    const int length = offer.CDNum * 60;
    const int untilTomorrow = secondsToNextDay(now);
    // The wait begins with the last use. Until then 0 is stored, which usesOf() takes for no end,
    // so the uses left don't run out.
    if (offer.CDType == AfterAWhile) return isUsedUp ? now + length : 0;
    // The end of the present period, counted back from midnight. With periods of 14400 seconds and
    // 50000 left of the day it is 49999 % 14400 + 1 = 6800 seconds away, which leaves three whole
    // periods. Taking 1 off and adding it again gives a full period instead of 0 when one has just
    // begun.
    if (offer.CDType == Periodic && length > 0) return now + (untilTomorrow - 1) % length + 1;
    // Also for a periodic offer without a length, which would otherwise divide by zero, and for
    // other kinds.
    return now + untilTomorrow;
}

void countUse(Player& player, int id, const IAPTemplate& offer, int64_t now)
{
    // Offers without a limit leave no entry, and offerStatus() passes over them too.
    if (mostUses(offer) <= 0) return;
    // After a renewal usesOf() gives 0, so this begins again at 1.
    const int count = usesOf(player, id, now) + 1;
    player.offers[id] = {.count = count, .until = renewalOf(offer, count >= mostUses(offer), now)};
}

int buyOffer(Call& call)
{
    enum PriceType { InGold = 1, InDiamonds = 2 };
    Player& player = call.player();
    const int id = call.number("bid");
    const auto* offer = IAPTemplate::find(id);
    const bool isFree = offer && offer->FreeTimes > 0;
    // A free offer needs no valid price type, since nothing is paid for it.
    if (!offer || (!isFree && offer->PriceType != InGold && offer->PriceType != InDiamonds)) return Failed;
    // Asked before the payment, so that an offer which is used up takes no money.
    if (mostUses(*offer) > 0 && usesOf(player, id, call.now) >= mostUses(*offer)) return SoldOut;

    if (!isFree) {
        const int currency = offer->PriceType == InGold ? Gold : Diamonds;
        if (!player.pay(currency, offer->Price, call.now)) return TooPoor;
        call.reply(currency == Gold ? "gold" : "diamond", offer->Price);
    }
    // Counted only now, so that a purchase she couldn't pay for uses up nothing.
    countUse(player, id, *offer, call.now);
    const Items goods{{offer->ItemId, offer->ItemNum}}, bonus{{offer->BonusId, offer->BonusNum}};
    give(player, goods, call.now);
    give(player, bonus, call.now);
    call.reply("bitems", listOf(goods));
    call.reply("pitems", listOf(bonus));
    return Done;
}

int buyClothes(Call& call)
{
    Player& player = call.player();
    const auto items = call.get<std::vector<int>>("items");
    // Prices are added up for each currency first, since one request may mix them. An item that is
    // listed twice is paid and given twice.
    std::map<int, int64_t> costs; // the sum may be more than an int holds
    for (const int item : items) {
        const auto* good = FashionshopTemplate::find(item);
        if (!good) return Failed;
        costs[good->moneytype] += good->price;
    }
    // Every currency is looked at before the first is paid, so that she doesn't lose gold for a
    // purchase that then fails for want of diamonds.
    for (const auto& [currency, price] : costs)
        if (player.count(currency) < price) return Failed;
    for (const auto& [currency, price] : costs) player.pay(currency, static_cast<int>(price), call.now);
    for (const int item : items) player.change(item, 1, call.now);
    count(call, Task::ClothesBought, static_cast<int>(items.size()));
    call.reply("costs", costs);
    return Done;
}

int buyBackground(Call& call)
{
    enum { ForSale = 1, CantPay = 8 };
    Player& player = call.player();
    const int id = call.number("bgid");
    const auto* background = BackgroundTemplate::find(id);
    // A background is bought once: owning it already is a failure and costs nothing.
    if (!background || background->getType != ForSale || player.owns(id)) return Failed;
    if (!player.pay(background->currency, background->price1, call.now)) return CantPay;
    player.change(id, 1, call.now);
    return Done;
}

int activatePackage(Call& call)
{
    if (!PackageTemplate::find(call.number("gid"))) return Failed;
    // A package that is active already keeps the time of its first activation, and the answer is
    // Done all the same.
    call.player().activePackages.try_emplace(call.number("gid"), call.now);
    return Done;
}

int thankForFirstRecharge(Call& call)
{
    enum { Thanked = 1, NothingBought = 2 };
    enum State { Made = 2, Over = 3 };
    // A reference, so that setting it changes the player. The state goes from Made to Over here
    // and not back, which makes the gift a single one.
    int& state = call.player().firstRecharge;
    if (state == Over) return Thanked;
    if (state != Made) return NothingBought;
    state = Over;
    give(call.player(), call.gifts.firstRecharge, call.now);
    call.reply("rewards", call.gifts.firstRecharge);
    return Done;
}

int answerAgeSurvey(Call& call)
{
    const int age = call.number("age");
    if (age < 1 || age > 150) return Failed;
    Items thanks;
    // Age 0 means that she hasn't answered yet. As 0 is no valid answer, the gift comes with the
    // first one only; later answers change the age and get an empty list.
    if (call.player().age == 0) thanks = call.gifts.ageSurvey;
    call.player().age = age;
    give(call.player(), thanks, call.now);
    call.reply("items", listOf(thanks));
    return Done;
}

// What a level gives once, when it was won well enough.
int openPresent(Call& call)
{
    const int level = call.number("stage");
    // Check and removal in one step: erase() tells whether the level was waiting, so a second
    // request for the same present fails.
    if (!call.player().waitingRewards.erase(level)) return Failed;
    const auto& present = LevelRewardTemplate::get(level);
    Items items;
    // Added up, because both rewards may name the same item: 5 and 3 of it make 8, where a plain
    // list of pairs would keep only the first amount.
    items[leadingInt(present.Onetime1id)] += present.Onetime1amounts;
    items[leadingInt(present.Onetime2id)] += present.Onetime2amounts;
    give(call.player(), items, call.now);
    call.reply("items", listOf(items));
    return Done;
}

// Each share of a day has its own reward, up to the last row.
int thankForShare(Call& call)
{
    count(call, Task::Share);
    Items reward;
    // The share is counted even if no row has its number; the reward then stays empty. The first
    // share of a day looks for row 1.
    if (const auto* bonus = ShareBonusTemplate::find(++call.player().shares))
        reward[bonus->rewardId] = bonus->rewardNumber;
    give(call.player(), reward, call.now);
    call.reply("items", listOf(reward));
    return Done;
}

// Called for a new day, so that the rewards begin with the first row again.
void forgetShares(Call&, Player& player, int64_t) { player.shares = 0; }

int addBookmark(Call& call)
{
    if (!ItemTemplate::find(call.number("item_id"))) return Failed;
    call.player().bookmarks.insert(call.number("item_id"));
    return Done;
}

int removeBookmark(Call& call)
{
    // Taking away a bookmark that isn't there is Done as well.
    call.player().bookmarks.erase(call.number("item_id"));
    return Done;
}

int getDrawStatus(Call& call)
{
    call.reply("draw_status", drawStatus());
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/mallbuy", "channel:t bid:i stamina:i", buyOffer},
    {"/buy", "items:[] tranid:t", buyClothes},
    {"/buybg", "bgid:i", buyBackground},
    {"/giftactivate", "gid:i", activatePackage},
    {"/getfirstcashbuyreward", "stamina:i tranid:t", thankForFirstRecharge},
    {"/agesurvey", "age:i", answerAgeSurvey},
    {"/getonetimereward", "stage:i stamina:i", openPresent},
    {"/fbshared", "type:i stamina:i", thankForShare},
    {"/addwearitemtobookmark", "item_id:i tranid:t", addBookmark},
    {"/deletewearitemtobookmark", "item_id:i tranid:t", removeBookmark},
    {"/getdrawstatus", "", getDrawStatus},
};

} // namespace

// Comes from the table alone, so it is the same for every player, and no pool has a waiting time.
JsonObject drawStatus()
{
    JsonObject status;
    for (const DrawTypeTemplate& pool : DrawTypeTemplate::all()) {
        JsonObject draws;
        draws("free", pool.tag2);
        draws("cd", 0);
        status(pool.Key, draws);
    }
    return status;
}

// Lists limited offers only, by the Key of their row, with the uses left and the seconds until
// they are renewed.
JsonObject offerStatus(const Player& player, int64_t now)
{
    JsonObject status;
    for (const IAPTemplate& offer : IAPTemplate::all()) {
        if (mostUses(offer) <= 0) continue;
        const int used = usesOf(player, offer.id(), now);
        JsonObject left, entry;
        left(offer.FreeTimes > 0 ? "free" : "limit", mostUses(offer) - used);
        // With used above 0 there is an entry, so at() finds it. Its until may be 0 while a wait
        // hasn't begun; the difference is then far below zero and is raised to 0.
        left("cd", used > 0 ? std::max<int64_t>(0, player.offers.at(offer.id()).until - now) : 0);
        entry(offer.FreeTimes > 0 ? "getfree" : "daily_limit", left);
        status(offer.Key, entry);
    }
    return status;
}

Feature shopFeature() { return {.endpoints = endpoints, .newDay = forgetShares}; }

} // namespace outside
