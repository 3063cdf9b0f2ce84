// The shop of an event, the recycle shop and the bargain.
#include "outside/server/events/EventShops.h"

#include "config/Bargains.h"
#include "config/Prices.h"
#include "config/RecycleRules.h"
#include "config/tables/Events.h"
#include "config/tables/Outfits.h"
#include "config/tables/Purchases.h"
#include "engine/core/Lookup.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/events/Events.h"
#include "outside/server/friends/Returns.h"
#include "outside/server/shops/Store.h"

#include <algorithm>

namespace outside {

namespace {

// These are the answers to requests. Failed covers closed events and wrong requests, and also a
// bill that settle refuses; TooPoor comes from refreshing offers and from contributing.
enum { Done = 0, TooPoor = 1, Failed = 9 };
using Shelf = EventShopping::Shelf;

EventShopping& shoppingOf(Call& call) { return call.player().state<EventShopping>(); }
// A limit of 0 means there is none. Otherwise, with 2 bought of 5, 3 more are allowed and 4
// aren't. Subtracting keeps a huge requested number from overflowing, as bought + more could.
bool isWithinLimit(int bought, int more, int limit) { return limit == 0 || more <= limit - bought; }

// --- the recycle shop ---

// Null when the request names no recycle shop that is open.
Shelf* shelfOf(Call& call)
{
    // The first request for an event creates its shelf, so the pointer is null only when no event
    // was found.
    const ActivityTemplate* event = eventOf(call, {ActivityType::RecycleShop});
    return event ? &shoppingOf(call).shelves[event->id()] : nullptr;
}

bool isRecycled(int item, int64_t now) { return ItemRecycleLibTemplate::get(item).Weight > 0 && isShown(item, now); }

// What counts is whether a part is in firstTimes, not how many the player owns now.
std::vector<int> missingParts(const Player& player, int outfit)
{
    std::vector<int> parts = itemsOf(OutfitsTemplate::get(outfit).partRun());
    std::erase_if(parts, [&](int part) { return player.firstTimes.contains(part); });
    return parts;
}

// The outfits that can be completed here.
std::vector<int> candidates(int64_t now)
{
    std::vector<int> outfits;
    for (const OutfitsTemplate& outfit : OutfitsTemplate::all()) {
        const std::vector<int> parts = itemsOf(outfit.partRun());
        // Without the test for empty, an outfit with no parts would pass, because all_of is true
        // for an empty list.
        if (!parts.empty() && std::ranges::all_of(parts, [now](int part) { return isRecycled(part, now); }))
            outfits.push_back(outfit.id());
    }
    return outfits;
}

// A wish of 0 means there is none. Parts can come from elsewhere too, so this is asked again
// whenever the wish matters, not just after a purchase here.
void endWishIfTrue(const Player& player, Shelf& shelf)
{
    if (shelf.wish != 0 && missingParts(player, shelf.wish).empty()) shelf.wish = 0;
}

// Adds one of these items that isn't on offer yet, chosen by weight.
void drawOffer(Call& call, Shelf& shelf, std::vector<int> items)
{
    // Three of the six entries are 100, so with an even draw half of the offers have the full
    // price.
    constexpr int percents[] = {100, 100, 100, 90, 80, 70};
    std::erase_if(items, [&](int item) { return shelf.offers.contains(item) || !isRecycled(item, call.now); });
    const auto drawn =
        drawByWeight(call.world, items, [](int item) { return ItemRecycleLibTemplate::get(item).Weight; });
    // When nothing is left to draw, the shelf simply stays shorter.
    if (drawn != items.end()) shelf.offers[*drawn] = {.percent = percents[call.world.draw(std::size(percents))]};
}

void drawOffers(Call& call, Shelf& shelf)
{
    constexpr std::size_t places = 6;
    constexpr int wait = 4 * 3600;
    // The numbers already bought lie in the offers, so clearing them starts the limits anew.
    shelf.offers.clear();
    shelf.until = call.now + wait;
    // The wish comes first, so that one of its missing parts gets a place if it can be recycled at
    // present. The loop below then starts at 1 instead of 0 and fills the places up to six.
    if (shelf.wish != 0) drawOffer(call, shelf, missingParts(call.player(), shelf.wish));
    std::vector<int> all;
    for (const ItemRecycleLibTemplate& row : ItemRecycleLibTemplate::all()) all.push_back(row.id());
    for (std::size_t place = shelf.offers.size(); place < places; ++place) drawOffer(call, shelf, all);
}

// Both the list and the bill ask here, so a player pays the price she was shown.
int priceOf(int item, const Shelf::Offer& offer)
{
    return discountedPrice(ItemRecycleLibTemplate::get(item).Price, offer.percent);
}

// Offers whose time is over are replaced first, so there is always some time left.
void tellOffers(Call& call, Shelf& shelf)
{
    if (call.now >= shelf.until) drawOffers(call, shelf);
    std::vector<JsonObject> listed;
    for (const auto& [item, offer] : shelf.offers) {
        JsonObject& entry = listed.emplace_back();
        entry("item_id", item);
        entry("price", priceOf(item, offer));
        entry("limit_sale", offer.percent);
        entry("limit_times", std::max(0, ItemRecycleLibTemplate::get(item).LimtTimes - offer.bought));
    }
    call.reply("item", listed);
    call.reply("rs", shelf.until - call.now);
}

// The wish is sent before it is ended; the other way round, the client would get 0 and not learn
// which outfit was completed.
int getOffers(Call& call)
{
    Shelf* shelf = shelfOf(call);
    if (!shelf) return Failed;
    tellOffers(call, *shelf);
    call.reply("lucky", candidates(call.now));
    // A wish that has come true elsewhere is told once more, for the congratulation.
    call.reply("outfit_id", shelf->wish);
    endWishIfTrue(call.player(), *shelf);
    return Done;
}

// Only ForDiamonds forces a new draw. WhenOver leaves it to tellOffers, which draws when the time
// is over, so asking too early just lists the present offers again.
int refreshOffers(Call& call)
{
    using namespace recycle_rules;
    Shelf* shelf = shelfOf(call);
    const int kind = call.number("type");
    if (!shelf || (kind != ForDiamonds && kind != WhenOver)) return Failed;
    if (kind == ForDiamonds) {
        // The price follows from the seconds that are left. A shelf whose time is over would give
        // a negative number, so it counts as 0.
        const int price = refreshPrice(static_cast<int>(std::max<int64_t>(0, shelf->until - call.now)));
        if (!call.player().pay(Diamonds, price, call.now)) return TooPoor;
        // This also sets a new end, so tellOffers below doesn't draw a second time.
        drawOffers(call, *shelf);
        call.reply("diamond", price);
    }
    tellOffers(call, *shelf);
    return Done;
}

// An open wish can't be exchanged for another; it has to come true first. The shelf isn't changed
// here, so the wish takes effect at the next draw.
int makeWish(Call& call)
{
    Shelf* shelf = shelfOf(call);
    const int outfit = call.number("outfit_id");
    if (!shelf || std::ranges::count(candidates(call.now), outfit) == 0) return Failed;
    if (missingParts(call.player(), outfit).empty()) return Failed;
    endWishIfTrue(call.player(), *shelf);
    if (shelf->wish != 0) return Failed;
    shelf->wish = outfit;
    return Done;
}

int buyOffers(Call& call)
{
    Shelf* shelf = shelfOf(call);
    // Once the time is over, the old offers can't be bought, although they stay on the shelf until
    // the next draw.
    if (!shelf || call.now >= shelf->until) return Failed;
    const Items wanted = call.get<Items>("items");
    std::vector<BillLine> bill;
    for (const auto& [item, count] : wanted) {
        const Shelf::Offer* offer = engine::lookUp(shelf->offers, item);
        const ItemRecycleLibTemplate& row = ItemRecycleLibTemplate::get(item);
        if (!offer || count < 1 || !isWithinLimit(offer->bought, count, row.LimtTimes)) return Failed;
        // The price is widened before it is multiplied, so a large count can't overflow an int.
        bill.push_back({item, count, leadingInt(row.MoneyType), int64_t{priceOf(item, *offer)} * count});
    }
    // The whole bill is tested before anything is paid, and the purchases are counted only after
    // settle has succeeded. A refusal therefore uses up no limit.
    if (!settle(call, bill, "consume")) return Failed;
    for (const auto& [item, count] : wanted) shelf->offers[item].bought += count;
    endWishIfTrue(call.player(), *shelf);
    return Done;
}

// --- the bargain ---

bool isBargain(const ActivityTemplate& event) { return ActivityType{event.ActivityType} == ActivityType::Bargain; }

// content/server/bargains.json: tokens by outfit.
struct ResidentsPayments {
    // These are paid in once by letResidentsBegin and stored like a player's tokens, while those
    // of during are worked out from the time in totalsOf and aren't stored.
    std::map<int, std::map<int, int>> before; // by resident
    std::map<int, int> during;                // all together

    static void members(auto& file, auto member) { member("paid", file.before), member("during", file.during); }
};

// The number that leads Para is the hours at the end without contributions: 240 hours with 72 of
// them leave 168 for bargaining.
int bargainingHours(const ActivityTemplate& event) { return event.OpenTime - leadingInt(event.Para); }

// The stored totals are copied first, so the residents' growing part doesn't get into the world's
// row. It is complete when the bargaining hours are over.
std::map<int, int> totalsOf(const Call& call, const ActivityTemplate& event)
{
    const Bargain* bargain = std::as_const(call.world).rows<Bargain>().look(event.id());
    std::map<int, int> totals = bargain ? bargain->totals : std::map<int, int>();
    for (const auto& [outfit, tokens] : call.content.get<ResidentsPayments>("bargains.json").during)
        raise(totals[outfit], doneByNow(call, event, bargainingHours(event), tokens));
    return totals;
}

// Those of the bargain that began last: its prices outlast it.
std::map<int, int> presentTotals(const Call& call)
{
    // Pairs compare by start and then by id, so of two bargains that began together the one with
    // the higher id wins. An id of 0 means that none has begun.
    std::pair<int64_t, int> latest;
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (const int64_t start = isBargain(event) ? startOfEvent(call.player(), event.id()) : 0;
            start > 0 && start <= call.now)
            latest = std::max(latest, {start, event.id()});
    return latest.second ? totalsOf(call, ActivityTemplate::get(latest.second)) : std::map<int, int>();
}

// The total sets the price for everybody, and paidIn remembers the player's own part. Both have to
// be raised together, or the two figures sent by tellContributions would drift apart.
void payIn(World& world, Player& player, int event, int outfit, int tokens)
{
    raise(world.rows<Bargain>()[event].totals[outfit], tokens);
    raise(player.state<EventShopping>().paidIn[event][outfit], tokens);
}

void tellContributions(Call& call, const ActivityTemplate& event)
{
    call.reply("contribution", totalsOf(call, event));
    call.reply("contribution_self", engine::valueOr(shoppingOf(call).paidIn, event.id()));
}

int getContributions(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::Bargain});
    if (!event) return Failed;
    tellContributions(call, *event);
    return Done;
}

int contribute(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::Bargain});
    const DiscountTemplate* outfit = DiscountTemplate::find(call.number("id"));
    const int tokens = call.number("num");
    if (!event || !outfit || tokens < 1) return Failed;
    // Contributions end before the event does; the very last second still counts.
    if (call.now > startOfEvent(call.player(), event->id()) + bargainingHours(*event) * int64_t{3600}) return Failed;

    // At the top step nothing is paid, but the totals are sent all the same. Below it the whole
    // number is taken, even if it goes beyond the last threshold.
    const bool isAtTopStep = engine::valueOr(totalsOf(call, *event), outfit->id()) >= bargainThresholds(*outfit).back();
    if (!isAtTopStep) {
        if (!call.player().pay(event->TokenType, tokens, call.now)) return TooPoor;
        payIn(call.world, call.player(), event->id(), outfit->id(), tokens);
    }
    tellContributions(call, *event);
    return isAtTopStep ? BargainIsAtTopStep : Done;
}

void letResidentsBegin(World& world, const Content& content, int64_t)
{
    for (const ActivityTemplate& event : ActivityTemplate::all()) {
        // The first payment creates the row, so a later start of the world doesn't pay again. If
        // none of the residents was found, there is no row, and the next start tries once more.
        if (!isBargain(event) || world.rows<Bargain>().contains(event.id())) continue;
        for (const auto& [code, payments] : content.get<ResidentsPayments>("bargains.json").before)
            for (const auto& [outfit, tokens] : payments)
                if (Player* resident = world.find(code)) payIn(world, *resident, event.id(), outfit, tokens);
    }
}

// --- the save ---

void addToSave(Call& call, Save& save)
{
    save("activity_shop_limit_status", shoppingOf(call).bought);
    save("activity_all_bargain", presentTotals(call));
    save("recall_buy_endtime", endOfRecallOffers(call.player()));
}

// The names before the colons are the ones that the handlers read, such as "type" in refreshOffers
// or "num" in contribute, so a change is needed in both places.
constexpr Endpoint endpoints[] = {
    {"/itemRecycle", "activity_id:i", getOffers},
    {"/itemRecycleRefresh", "activity_id:i type:i tranid:t", refreshOffers},
    {"/itemRecycleLucky", "activity_id:i outfit_id:i tranid:t", makeWish},
    {"/buyItemRecycle", "activity_id:i items:{} tranid:t", buyOffers},
    {"/getbargainatvinfo", "activity_id:i", getContributions},
    {"/bargainitem", "activity_id:i id:i num:i tranid:t", contribute},
};

} // namespace

int buyInEventShop(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::LimitShop});
    if (!event) return Failed;
    const std::map<int, int> bought = engine::valueOr(shoppingOf(call).bought, event->id());
    std::map<int, int> lines;
    // An item listed twice is bought twice: 7, 7, 9 becomes two of 7 and one of 9. Adding them up
    // first lets the limit see the full number.
    for (const int item : call.get<std::vector<int>>("items")) ++lines[item];

    std::vector<BillLine> bill;
    for (const auto& [item, count] : lines) {
        const EventshopLimitTemplate* good = EventshopLimitTemplate::find(item);
        if (!good || good->ActivityId != event->id() || !isShown(item, call.now)) return Failed;
        // A good can come on sale later than its shop opens.
        if (call.now < secondsOf(leadingInt(good->OpenTime))) return Failed;
        if (!isWithinLimit(engine::valueOr(bought, item), count, good->limitTimes)) return Failed;
        // The line has count times the pieces of a pack, but the price is per pack: two packs of 5
        // give 10 pieces for twice the discounted price. The limit counts packs as well.
        bill.push_back(
            {item, count * good->num, good->moneytype, int64_t{discountedPrice(good->price, good->sale)} * count});
    }
    if (!settle(call, bill)) return Failed;
    for (const auto& [item, count] : lines) shoppingOf(call).bought[event->id()][item] += count;
    return Done;
}

// A package has a bargained price once its outfit appears in the totals of the latest bargain.
// Without such an entry it costs its list price.
int priceOfPackage(const Call& call, const PackageTemplate& package)
{
    for (const auto& [outfit, total] : presentTotals(call))
        if (const auto* row = DiscountTemplate::find(outfit); row && row->PackageId == package.id())
            return bargainedPrice(*row, total);
    return package.Price;
}

// 0 means that no homecoming has begun; otherwise the offers last five days from its beginning.
int64_t endOfRecallOffers(const Player& player)
{
    constexpr int days = 5;
    const int64_t back = player.state<Homecoming>().began;
    return back == 0 ? 0 : back + days * secondsADay;
}

Feature eventShopsFeature() { return {.endpoints = endpoints, .save = addToSave, .openWorld = letResidentsBegin}; }

} // namespace outside
