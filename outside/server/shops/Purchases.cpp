// The purchase store: offers and gift packages for real money and for the game's own, the present for the first
// purchase, and timed gifts.
#include "outside/server/shops/Purchases.h"

#include "config/DrawRules.h"
#include "config/ItemCount.h"
#include "config/LimitedSales.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"
#include "outside/Receipts.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/EventShops.h"
#include "outside/server/events/Events.h"
#include "outside/server/shops/RandomBoxes.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <optional>
#include <set>
#include <utility>

namespace outside {

namespace {

// Done has to stay 0: the refusals below are tested as conditions, and anything else ends the
// purchase.
enum { Done = 0, TooPoor = 1, SoldOut = 2, NotYet = 4, Over = 5, Failed = 9 };
enum PriceType { InGold = 1, InDiamonds = 2, InRealMoney = 3, ForNothing = 5, InTrophies = 6, InHearts = 7 };
enum FirstRecharge { NotMade = 0, Possible = 1, Made = 2, Thanked = 3 };
constexpr int boxPackage = 4; // its class
constexpr std::size_t mostOpenPayments = 50;

Purchases& purchasesOf(Call& call) { return call.player().state<Purchases>(); }

// An expired entry counts as 0 but stays in the map until the next purchase overwrites it. It
// expires in the very second of until; with an until of 0 it never does.
int countOf(const std::map<int, Uses>& all, int id, int64_t now)
{
    const Uses uses = engine::valueOr(all, id);
    return uses.until != 0 && uses.until <= now ? 0 : uses.count;
}

// Adds to what is there already, so several packages can be gathered in one map. The sum is made
// in 64 bits and stops at INT_MAX instead of overflowing.
void addItems(Items& items, const auto& row, int times = 1)
{
    for (const auto& [item, count] : itemsOf(row.ItemIdRun(), row.ItemNumRun()))
        items[item] = static_cast<int>(std::min<int64_t>(items[item] + int64_t{count} * times, INT_MAX));
}

void deliver(Call& call, const Items& items)
{
    give(call.player(), items, call.now);
    // This task moves only when stamina is among the goods, and once per delivery, whatever the
    // amount.
    if (items.contains(Stamina)) count(call, Task::AnyPurchase);
}

// --- offers ---

// Offers with free claims are only given after a rewarded video; others may be limited as well. 0: no limit.
int mostUses(const IAPTemplate& offer) { return offer.FreeTimes > 0 ? offer.FreeTimes : offer.LimitTimes; }

// When an offer's uses are forgotten. Periods are laid over the day so that it turns with one of them.
int64_t renewalOf(const IAPTemplate& offer, bool isUsedUp, int64_t now)
{
    enum Kind { Daily = 1, AfterAWhile = 2, Periodic = 3 };
    const int length = offer.CDNum * 60;
    const int untilTomorrow = secondsToNextDay(now);
    // While uses are left, 0 keeps the count from expiring. The wait starts with the last use.
    if (offer.CDType == AfterAWhile) return isUsedUp ? now + length : 0;
    // Counted back from midnight. With a length of 14400 and 20000 seconds left today, 19999 %
    // 14400 + 1 gives 5600, after which exactly one full period fits into the day. Taking 1 off
    // and adding it again makes the result a full length on a boundary, never 0.
    if (offer.CDType == Periodic && length > 0) return now + (untilTomorrow - 1) % length + 1;
    return now + untilTomorrow;
}

void grantOffer(Call& call, const IAPTemplate& offer)
{
    if (mostUses(offer) > 0) {
        // An order paid with real money comes here without a check of the limit, so the count is
        // held at the most there can be. Otherwise isUsedUp would miss the limit, and offerStatus
        // would show less than nothing left.
        const int used = std::min(countOf(call.player().offers, offer.id(), call.now) + 1, mostUses(offer));
        call.player().offers[offer.id()] = {.count = used,
                                            .until = renewalOf(offer, used == mostUses(offer), call.now)};
    }
    const Items goods{{offer.ItemId, offer.ItemNum}}, bonus{{offer.BonusId, offer.BonusNum}};
    Items all = goods;
    // Added rather than inserted, so that a bonus of the same item as the goods isn't lost. The
    // reply still lists the two apart.
    all[offer.BonusId] += offer.BonusNum;
    deliver(call, all);
    call.reply("bitems", listOf(goods));
    call.reply("pitems", listOf(bonus));
}

int buyOffer(Call& call)
{
    Player& player = call.player();
    const auto* offer = IAPTemplate::find(call.number("bid"));
    const bool isFree = offer && offer->FreeTimes > 0;
    // Offers for real money are refused here; they are granted by honourOrder once a receipt has
    // come. A free offer passes whatever its PriceType says.
    if (!offer || (!isFree && offer->PriceType != InGold && offer->PriceType != InDiamonds)) return Failed;
    // Has to come before the payment, since nothing is paid back further down.
    if (mostUses(*offer) > 0 && countOf(player.offers, offer->id(), call.now) >= mostUses(*offer)) return SoldOut;

    if (!isFree) {
        const int currency = offer->PriceType == InGold ? Gold : Diamonds;
        if (!player.pay(currency, offer->Price, call.now)) return TooPoor;
        call.reply(currency == Gold ? "gold" : "diamond", offer->Price);
    }
    grantOffer(call, *offer);
    return Done;
}

// --- what a package allows ---

const PackageTemplate* packageOf(int id)
{
    // Hidden packages can't be bought, prepared or chosen. grantProduct looks them up directly, so
    // one that was paid for before it was hidden is still given.
    const auto* package = PackageTemplate::find(id);
    return package && package->Show ? package : nullptr;
}

// StartTime has two meanings: up to this bound it is the level that the package belongs to, above
// it a date.
bool isForLevel(const PackageTemplate& package) { return package.StartTime <= 1'000'000'000; }

// 0 for a level's package that hasn't been activated.
int64_t startOf(const PackageTemplate& package, const Player& player)
{
    return isForLevel(package) ? engine::valueOr(player.activePackages, package.id()) : secondsOf(package.StartTime);
}

// The windows of a limit follow each other from the package's start on. 0: the count never begins anew.
int64_t endOfWindow(const PackageTemplate& package, const Player& player, int64_t now)
{
    enum LimitType { EachDay = 2, EachWeek = 3, EachSeason = 4 };
    static const std::map<int, int> days{{EachDay, 1}, {EachWeek, 7}, {EachSeason, 210}};
    // Other limit types aren't in the map and get a window of 0, a limit for good.
    const int64_t window = int64_t{engine::valueOr(days, package.LimitType)} * secondsADay;
    // Goods that were paid for are counted even if their start lies ahead; without the minimum the
    // difference below would be negative.
    const int64_t start = std::min(startOf(package, player), now);
    // With a daily window, 90000 seconds after the start one window is complete, so the present
    // one ends at 2 * 86400 = 172800 seconds after the start.
    return window == 0 ? 0 : start + ((now - start) / window + 1) * window;
}

bool hasLeft(Call& call, const PackageTemplate& package, int number)
{
    // A LimitType of 0 means no limit, whatever LimitTimes says. Otherwise the whole number has to
    // fit: with 3 of 5 bought, 2 more are allowed and 3 are refused.
    return package.LimitType == 0 ||
           number <= package.LimitTimes - countOf(purchasesOf(call).packages, package.id(), call.now);
}

// "100031;100033;" None when it holds anything but numbers.
std::optional<std::vector<int>> selectionOf(std::string_view indexs)
{
    std::vector<int> ids;
    while (!indexs.empty()) {
        // Without a further semicolon find gives npos, and the piece is all that remains.
        const std::string_view piece = indexs.substr(0, indexs.find(';'));
        const auto [end, error] = std::from_chars(piece.begin(), piece.end(), ids.emplace_back());
        // Comparing the end refuses "12a", of which from_chars would read the 12. An empty piece,
        // as in "1;;2", is an error as well.
        if (error != std::errc() || end != piece.end()) return std::nullopt;
        // Takes the separator along, if there is one. The semicolon at the very end therefore
        // leaves an empty rest and adds no further id.
        indexs.remove_prefix(std::min(piece.size() + 1, indexs.size()));
    }
    return ids;
}

// An optional package comes with so many different ones of its candidates; any other with none.
bool isRightSelection(Call& call, const PackageTemplate& package, std::string_view indexs, int number)
{
    const auto chosen = selectionOf(indexs);
    const auto* rule = DesirePurchaseTemplate::find(package.id());
    // Text that can't be read is refused for every package, also for those that take no selection.
    if (!chosen || !rule) return chosen && chosen->empty();
    const auto isCandidate = [&](int id) {
        // The limit of each candidate counts too, beside that of the package it is chosen for.
        return packageOf(id) && hasLeft(call, *packageOf(id), 1) &&
               std::ranges::any_of(DesireSupplyTemplate::all(), [&](const DesireSupplyTemplate& row) {
                   return row.PackageId == id && row.activityNum == rule->activityNum && row.GearType == rule->GearType;
               });
    };
    // An optional package is sold one at a time, as the selection holds for one only. The set
    // drops duplicates, so "7;7" has one element against two ids and is refused.
    return number == 1 && std::ssize(*chosen) == rule->RangeNum &&
           std::set(chosen->begin(), chosen->end()).size() == chosen->size() &&
           std::ranges::all_of(*chosen, isCandidate);
}

// The packages of an event: a limited sale's, a pass, or custom ones.
bool belongsTo(const ActivityTemplate& event, int package)
{
    const ActivityType type{event.ActivityType};
    if (type == ActivityType::PassAward) return leadingInt(event.Para) == package;
    // Every other type of event is taken for one with custom packages, and the number in their
    // table decides.
    if (type != ActivityType::LimitedSale) return DesirePurchaseTemplate::get(package).activityNum == event.id();
    const LimitedSale sale = limitedSaleOf(event);
    return sale.bundle == package || std::ranges::count(sale.singles, package) > 0;
}

// A bundle is gone with either of its singles, and both are gone with it.
bool isClosedByOthers(Call& call, const LimitedSale& sale, int package)
{
    const auto isSoldOut = [&](int id) { return !hasLeft(call, PackageTemplate::get(id), 1); };
    // Whether the package itself is sold out isn't asked here; refusalOf does that afterwards. One
    // single doesn't close another, only the bundle.
    return package == sale.bundle ? std::ranges::any_of(sale.singles, isSoldOut) : isSoldOut(sale.bundle);
}

int refusalOfEvents(Call& call, int package)
{
    // Candidates of an optional package can't be bought by themselves, only as part of a
    // selection.
    if (std::ranges::count(DesireSupplyTemplate::all(), package, &DesireSupplyTemplate::PackageId) > 0) return Failed;
    // Stays Done for a package that belongs to no event; such a one is bound only by its own times
    // and limits.
    int refusal = Done;
    for (const ActivityTemplate& event : ActivityTemplate::all()) {
        if (!belongsTo(event, package)) continue;
        // The first open event decides. If none is open, the answer comes from the last event in
        // the table that has this package.
        if (isEventOpen(call.player(), event.id(), call.now)) {
            const bool isSale = ActivityType{event.ActivityType} == ActivityType::LimitedSale;
            return isSale && isClosedByOthers(call, limitedSaleOf(event), package) ? SoldOut : Done;
        }
        refusal = call.now < startOfEvent(call.player(), event.id()) ? NotYet : Over;
    }
    return refusal;
}

// Done when so many can be sold now.
int refusalOf(Call& call, const PackageTemplate& package, int number, std::string_view indexs)
{
    const int64_t start = startOf(package, call.player());
    // A start of 0 is that of a level's package which activatePackage hasn't started.
    if (start == 0 || call.now < start) return NotYet;
    // OpenTime is in hours, and 0 means no end: with 24 the package closes 86400 seconds after its
    // start, in that very second.
    if (package.OpenTime != 0 && call.now >= start + package.OpenTime * 3600LL) return Over;
    if (const int refusal = refusalOfEvents(call, package.id())) return refusal;
    if (!hasLeft(call, package, number)) return SoldOut;
    return isRightSelection(call, package, indexs, number) ? Done : Failed;
}

// --- giving a package ---

void countPurchases(Call& call, const PackageTemplate& package, int number)
{
    // Without a limit nothing is recorded, so packageStatus doesn't list such a package.
    if (package.LimitType == 0) return;
    std::map<int, Uses>& bought = purchasesOf(call).packages;
    // Purchases of a window that has ended count as 0, so the number starts again with this one.
    // It may pass the limit, since goods that were paid for are given in any case.
    const int before = countOf(bought, package.id(), call.now);
    bought[package.id()] = {.count = before + number, .until = endOfWindow(package, call.player(), call.now)};
}

// A card that runs gets longer; one that doesn't begins with the present day.
void prolongCard(Call& call, const PackageTemplate& card, int number)
{
    Purchases& purchases = purchasesOf(call);
    // cards holds the end of each card. A new card is reckoned from the midnight before now, so
    // with a CycleTime of 30 today is the first of its 30 days, and it ends at a midnight. A
    // running one has its 30 days added to the old end, so nothing is lost by buying early.
    const int64_t start = purchases.isCardRunning(card.id(), call.now)
                              ? purchases.cards[card.id()]
                              : call.now + secondsToNextDay(call.now) - secondsADay;
    purchases.cards[card.id()] = start + int64_t{DailyTaskTemplate::get(card.TaskID).CycleTime} * number * secondsADay;
    count(call, Task::MonthlyCard);
}

// However it was paid.
void grantPackage(Call& call, const PackageTemplate& package, int number, std::string_view indexs)
{
    constexpr int monthlyCard = 3;
    Items rewards;
    addItems(rewards, package, number);
    if (package.Class == boxPackage) openBoughtBoxes(call, package.id(), package.ItemId1, rewards);
    countPurchases(call, package, number);
    if (package.contribution > 0)
        addToWholeServer(call, call.player(), ActivityType::FullServerPackages, package.contribution * number);
    if (package.Class == monthlyCard) prolongCard(call, package, number);

    // buyPackage and preparePurchase have checked the selection already. Text that can't be read,
    // or none, means that nothing was chosen.
    const std::vector<int> chosen = selectionOf(indexs).value_or(std::vector<int>());
    // Each chosen package adds its own items and uses up its own limit, on top of those of the
    // package it was chosen for.
    for (const int id : chosen) {
        addItems(rewards, PackageTemplate::get(id));
        countPurchases(call, PackageTemplate::get(id), 1);
    }
    // Everything is handed over at once, after all the parts have been gathered, so deliver counts
    // its task at most once for the purchase.
    deliver(call, rewards);
    // The task hears of the chosen packages instead of the one that offered them. It is counted
    // once, even if number is greater.
    for (const int id : chosen.empty() ? std::vector{package.id()} : chosen) count(call, Task::PackageBought, 1, {id});
    call.reply("rewards", rewards);
}

// --- packages for the game's money ---

int buyPackage(Call& call)
{
    // InRealMoney is missing on purpose of the lookup below: such packages fail here and need
    // preparePurchase and a receipt. ForNothing maps to 0, which skips the payment.
    static const std::map<int, int> currencies{
        {InGold, Gold}, {InDiamonds, Diamonds}, {InTrophies, 50002}, {InHearts, 50003}, {ForNothing, 0}};
    const auto* package = packageOf(call.number("gid"));
    const int number = call.number("num");
    if (!package || !currencies.contains(package->PriceType) || number < 1) return Failed;
    if (package->Class == boxPackage && number > draw_rules::MostBoxesAtOnce) return Failed;
    // All refusals come before the payment, so a closed or sold out package takes no money.
    if (const int refusal = refusalOf(call, *package, number, call.text("indexs"))) return refusal;

    Items costs;
    if (const int currency = currencies.at(package->PriceType)) {
        // The product is made in 64 bits, since price and number together may exceed an int. A
        // total that no int can hold is answered with TooPoor.
        const int64_t total = int64_t{priceOfPackage(call, *package)} * number;
        if (total > INT_MAX || !call.player().pay(currency, static_cast<int>(total), call.now)) return TooPoor;
        costs[currency] = static_cast<int>(total);
    }
    grantPackage(call, *package, number, call.text("indexs"));
    call.reply("costs", costs);
    return Done;
}

int activatePackage(Call& call)
{
    const auto* package = packageOf(call.number("gid"));
    if (!package || !isForLevel(*package) || !call.player().levels.contains(package->StartTime)) return Failed;
    // try_emplace keeps the first moment. Activating again is answered with Done but doesn't start
    // the package's time anew.
    call.player().activePackages.try_emplace(package->id(), call.now);
    return Done;
}

// --- the first purchase ---

bool isFirstRechargeOpen(const Player& player, int64_t now)
{
    constexpr int firstRechargeEvent = 100;
    return std::ranges::any_of(ActivityTemplate::all(), [&](const ActivityTemplate& event) {
        return event.ActivityType == firstRechargeEvent && isEventOpen(player, event.id(), now);
    });
}

int thankForFirstRecharge(Call& call)
{
    enum { ThankedAlready = 1, NothingBought = 2, EventIsOver = 3 };
    int& state = call.player().firstRecharge;
    if (state == Thanked) return ThankedAlready;
    // Only honourOrder sets Made; purchases with the game's own money don't lead here.
    if (state != Made) return NothingBought;
    // Asked again when she claims: a purchase made in time doesn't help once the event has closed.
    if (!isFirstRechargeOpen(call.player(), call.now)) return EventIsOver;
    state = Thanked;
    give(call.player(), call.gifts.firstRecharge, call.now);
    call.reply("rewards", call.gifts.firstRecharge);
    return Done;
}

// --- for real money ---

bool isOpen(const CouponTemplate& coupon, int64_t now)
{
    const ItemTemplate& item = ItemTemplate::get(coupon.id());
    const int64_t start = secondsOf(item.startTime);
    // The start belongs to the window, the end doesn't. openTime is in hours.
    return start <= now && now < start + item.openTime * 3600LL;
}

// One that the player owns and that stands for this product; for this package, if one is named. An open one if she has
// it: what was prepared in time may be paid after the coupon's end.
const CouponTemplate* couponFor(const Call& call, const std::string& product, int package = 0)
{
    const CouponTemplate* found = nullptr;
    for (const CouponTemplate& coupon : CouponTemplate::all()) {
        if (coupon.iapId != product || (package != 0 && coupon.packId != package)) continue;
        // A closed coupon is kept only until another that she owns turns up; the first open one
        // stays. Callers that need an open coupon have to check the result with isOpen.
        if (call.player().owns(coupon.id()) && (!found || !isOpen(*found, call.now))) found = &coupon;
    }
    return found;
}

int preparePurchase(Call& call)
{
    enum { EarlierOneIsOpen = 7 };
    constexpr int confirmed = 2;
    const auto* package = packageOf(call.number("pro_id"));
    const std::string product = call.text("iap_id");
    if (!package || package->PriceType != InRealMoney || product.empty()) return Failed;
    const auto* coupon = couponFor(call, product, package->id());
    // Either the package's own product or that of a coupon for it which is open now. The coupon
    // isn't taken yet; that happens in grantProduct.
    if (product != package->IapId1 && !(coupon && isOpen(*coupon, call.now))) return Failed;
    if (const int refusal = refusalOf(call, *package, 1, call.text("indexs"))) return refusal;

    // With a coupon the same package is another product.
    std::map<std::string, Purchases::Payments>& payments = purchasesOf(call).prepared;
    const auto isUnpaid = [&](const auto& payment) {
        const Purchases::Prepared& last = payment.second.last;
        // Under the same product any unpaid package is in the way, under another product only this
        // same package. A package of 0 is an entry in which nothing was prepared.
        return !last.isGiven && (payment.first == product ? last.package != 0 : last.package == package->id());
    };
    // A pre_type of 2 skips the question and prepares the purchase beside the earlier one.
    if (call.number("pre_type") != confirmed && std::ranges::any_of(payments, isUnpaid)) return EarlierOneIsOpen;
    // Creates an empty entry for a product that is new to her, which is why the package is
    // compared with 0 next.
    auto& [last, before] = payments[product];
    if (last.package != 0 && !last.isGiven) {
        // The earlier one is kept because its payment may still arrive. Beyond fifty the oldest is
        // dropped.
        before.push_back(last);
        if (before.size() > mostOpenPayments) before.erase(before.begin());
    }
    last = {package->id(), call.number("type"), call.text("indexs")};
    return Done;
}

// What was prepared for the product, else what it usually stands for. The latest comes first, for she may have given up
// the payments before it; and once more, if the store has taken the money twice.
Purchases::Prepared takePackagePaidWith(Call& call, const std::string& product)
{
    if (auto* prepared = engine::lookUp(purchasesOf(call).prepared, product)) {
        auto& [last, before] = *prepared;
        // exchange marks the latest as given and tells whether it was before. If A, B and C were
        // prepared in this order, the payments get C, B and A, and a fourth gets C again.
        if (!std::exchange(last.isGiven, true) || before.empty()) return last;
        const Purchases::Prepared earlier = before.back();
        before.pop_back();
        return earlier;
    }
    // Without a prepared purchase the highest id wins among the packages that share the product.
    // Coupons are asked only if there is none, and 0 remains if they don't know it either.
    int found = 0;
    for (const PackageTemplate& package : PackageTemplate::all())
        if (package.IapId1 == product && package.PriceType == InRealMoney) found = std::max(found, package.id());
    if (const auto* coupon = found == 0 ? couponFor(call, product) : nullptr) found = coupon->packId;
    return {.package = found, .indexs = {}};
}

// What has been paid is given, even when it has closed or sold out since. Gives the id of the goods, 0 for none.
int grantProduct(Call& call, const std::string& product)
{
    // Offers aren't prepared, so a product that names one is settled here and never reaches the
    // prepared packages.
    for (const IAPTemplate& offer : IAPTemplate::all()) {
        if (offer.IapId != product) continue;
        grantOffer(call, offer);
        return offer.id();
    }
    const Purchases::Prepared paid = takePackagePaidWith(call, product);
    const auto* package = PackageTemplate::find(paid.package);
    if (!package) return 0;
    Items costs;
    const auto* coupon = product == package->IapId1 ? nullptr : couponFor(call, product, package->id());
    // The coupon is used up now. If she no longer has it, the package is given all the same, only
    // without a cost in the reply.
    if (coupon && call.player().pay(coupon->id(), 1, call.now)) costs[coupon->id()] = 1;
    grantPackage(call, *package, 1, paid.indexs);
    call.reply("gid", package->id());
    call.reply("costs", costs);
    call.reply("indexs", paid.indexs);
    return package->id();
}

// Only the receipt counts: what the client says of goods and product is there for whoever reads the journal.
int honourOrder(Call& call)
{
    enum { Forged = 1, HonouredAlready = 3 };
    Player& player = call.player();
    const auto receipt = call.text("channel") == "AMAZON" ? StoreReceipt::checkId(call.text("order"))
                                                          : StoreReceipt::check(call.text("info1"), call.text("info2"));
    if (!receipt || receipt->product.empty()) return Forged;
    // Ties the receipt to this player: one that was issued for another account is refused before
    // its order is looked up.
    if (receipt->accountTag != StoreReceipt::accountTagOf(player.code)) return Failed;
    auto& orders = call.world.rows<HonouredOrder>();
    // Orders are kept for the whole world and not per player, so each is honoured once, however
    // often it is reported.
    if (orders.contains(receipt->order)) return HonouredAlready;

    const int goods = grantProduct(call, receipt->product);
    // Without goods the order isn't recorded, so the same receipt can be sent again later.
    if (goods == 0) return Failed;
    orders[receipt->order] = {.player = player.code, .goods = goods, .time = call.now};
    purchasesOf(call).hasPaid = true;
    // Only ever moves forward: after Thanked a further purchase doesn't bring the present back.
    if (player.firstRecharge < Made && isFirstRechargeOpen(player, call.now)) player.firstRecharge = Made;
    count(call, Task::Recharge, 1, {goods});
    return Done;
}

// --- timed gifts ---

enum Trigger { FirstClear = 1, Claim = 2 };

struct Wait {
    int64_t seconds = 0;
    static void members(auto& wait, auto member) { member("cd", wait.seconds); }
};

// cause is compared with the gift's para: a level for FirstClear, the id of the gift just claimed
// for Claim.
void handOut(Call& call, Trigger trigger, int cause)
{
    std::map<int, Wait> fresh;
    for (const TimeRewardTemplate& gift : TimeRewardTemplate::all()) {
        if (gift.triggerType != trigger || gift.para != cause) continue;
        const int64_t wait = gift.OpenTime * 60LL;
        // A gift she has had is left as it is, claimed or not, so clearing a level again neither
        // renews it nor restarts its wait. The reply names only the new ones.
        if (purchasesOf(call).gifts.try_emplace(gift.id(), Purchases::TimedGift{call.now + wait}).second)
            fresh[gift.id()] = {wait};
    }
    if (!fresh.empty()) call.reply("time_reward_ids", fresh);
}

int claimTimedGift(Call& call)
{
    enum { NotHeld = 1, TooEarly = 2 };
    const int id = call.number("reward_id");
    Purchases::TimedGift* gift = engine::lookUp(purchasesOf(call).gifts, id);
    if (!gift || gift->claimed) return NotHeld;
    if (call.now < gift->from) return TooEarly;
    // Marked and not erased, because the entry is what keeps handOut from giving the same gift
    // again.
    gift->claimed = true;
    Items items;
    addItems(items, TimeRewardTemplate::get(id));
    give(call.player(), items, call.now);
    call.reply("items", items);
    // Claiming one gift can start the wait for the next, so gifts may form a chain.
    handOut(call, Claim, id);
    return Done;
}

// --- the save ---

JsonObject offerStatus(const Player& player, int64_t now)
{
    JsonObject status;
    for (const IAPTemplate& offer : IAPTemplate::all()) {
        if (mostUses(offer) <= 0) continue;
        const int used = countOf(player.offers, offer.id(), now);
        JsonObject left, entry;
        left(offer.FreeTimes > 0 ? "free" : "limit", mostUses(offer) - used);
        // A count above 0 proves that there is an entry, so at can't throw. While an AfterAWhile
        // offer still has uses, its until is 0 and the wait is shown as 0.
        left("cd", used > 0 ? std::max<int64_t>(0, player.offers.at(offer.id()).until - now) : 0);
        entry(offer.FreeTimes > 0 ? "getfree" : "daily_limit", left);
        status(offer.Key, entry);
    }
    return status;
}

JsonObject packageStatus(const Purchases& purchases, int64_t now)
{
    JsonObject status;
    for (const auto& [id, uses] : purchases.packages) {
        // An expired window is left out, which says the same as a package not bought yet.
        if (countOf(purchases.packages, id, now) == 0) continue;
        JsonObject entry;
        // Held at 0, as packages paid for with real money may be counted beyond the limit. A limit
        // for good has an until of 0 and shows a cd of 0.
        entry("times", std::max(0, PackageTemplate::get(id).LimitTimes - uses.count));
        entry("cd", std::max<int64_t>(0, uses.until - now));
        status(std::to_string(id), entry);
    }
    return status;
}

JsonObject giftStatus(const Purchases& purchases, int64_t now)
{
    JsonObject status;
    for (const auto& [id, gift] : purchases.gifts) {
        JsonObject entry;
        // Claimed gifts stay in the save with their flag set.
        entry("flag", gift.claimed);
        entry("cd", std::max<int64_t>(0, gift.from - now));
        status(std::to_string(id), entry);
    }
    return status;
}

void addToSave(Call& call, Save& save)
{
    const Player& player = call.player();
    const Purchases& purchases = player.state<Purchases>();
    save("flag_iap", purchases.hasPaid);
    save("mall_status", offerStatus(player, call.now));
    save("gift_active", player.activePackages);
    save("gift_status", packageStatus(purchases, call.now));
    save("gift_card_status", purchases.cards);
    save("time_reward_status", giftStatus(purchases, call.now));
    // Possible is only shown and never stored: it follows from the event being open, while the
    // player's state remains NotMade.
    save("first_cash_reward",
         player.firstRecharge == NotMade && isFirstRechargeOpen(player, call.now) ? Possible : player.firstRecharge);
}

constexpr Endpoint endpoints[] = {
    {"/mallbuy", "channel:t bid:i stamina:i", buyOffer},
    {"/giftbuy", "channel:t gid:i indexs:t num:i stamina:i", buyPackage},
    {"/giftactivate", "gid:i", activatePackage},
    {"/preparecashbuy", "type:i indexs:t iap_id:t pro_id:i pre_type:i tranid:t", preparePurchase},
    {"/cashbuyreport", "channel:t goods:i product:t order:t2000 info1:t2000 info2:t2000 tranid:t", honourOrder},
    {"/getfirstcashbuyreward", "stamina:i tranid:t", thankForFirstRecharge},
    {"/gettimerewardgift", "reward_id:i stamina:i", claimTimedGift},
};

} // namespace

void handOutTimedGifts(Call& call, int level) { handOut(call, FirstClear, level); }

// Forgets the purchases of recall packages, so that their limits begin anew. Candidates are erased
// as well, since countPurchases counts each one by itself and a used up one couldn't be chosen
// again.
void renewRecallOffers(Player& player)
{
    const auto isForReturns = [](int event) {
        return ActivityType{ActivityTemplate::get(event).ActivityType} == ActivityType::RecallPackage;
    };
    std::map<int, Uses>& bought = player.state<Purchases>().packages;
    for (const DesirePurchaseTemplate& package : DesirePurchaseTemplate::all())
        if (isForReturns(package.activityNum)) bought.erase(package.id());
    for (const DesireSupplyTemplate& candidate : DesireSupplyTemplate::all())
        if (isForReturns(candidate.activityNum)) bought.erase(candidate.PackageId);
}

// True on either side of the coupon's window, so also before its start. Items that aren't coupons
// give false.
bool isLapsedCoupon(int item, int64_t now)
{
    const CouponTemplate* coupon = CouponTemplate::find(item);
    return coupon && !isOpen(*coupon, now);
}

Feature purchasesFeature() { return {.endpoints = endpoints, .save = addToSave}; }

} // namespace outside
