// The clothes store with its five shops, and the rewards of the outfit album.
#include "outside/server/shops/Store.h"

#include "config/Prices.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Shops.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/events/EventShops.h"
#include "outside/server/events/Events.h"

#include <algorithm>
#include <optional>

namespace outside {

namespace {

// Done has to stay 0: the buying methods take any other result of sell as a refusal and pass it
// on.
enum { Done = 0, TooPoor = 1, Failed = 9, SaleIsOver = 30 };
// These are item ids as well as currencies, so pay, change and count work on them as on other
// items.
enum Token { Crowns = 50001, Trophies = 50002, Hearts = 50003, Fragments = 3000001 };

// --- the boutique and the token shops ---

struct Price {
    int currency = 0, amount = 0;
    bool isSale = false;
};

template <class Sale>
std::optional<Price> salePrice(int item, int64_t now)
{
    const Sale* sale = Sale::find(item);
    const int64_t start = sale ? secondsOf(sale->startime) : 0;
    // endtime is a length in hours, not a moment: 48 keeps the sale open for 172800 seconds after
    // its start, both ends included. A start of 0 counts as no sale.
    if (start == 0 || now < start || now > start + sale->endtime * 3600LL) return std::nullopt;
    return Price{sale->moneytype, sale->price, true};
}

// None for what she can't buy now. A sale unlocks its goods.
template <class Good, class Sale>
std::optional<Price> priceIn(const Call& call, int item, bool hasSale)
{
    const Good* good = Good::find(item);
    if (!good || !isShown(item, call.now)) return std::nullopt;
    // The sale price returns before the level check below, which is how a sale opens goods of
    // levels that she hasn't cleared. Goods that aren't shown stay closed even then.
    if (const auto sale = hasSale ? salePrice<Sale>(item, call.now) : std::nullopt) return sale;
    if (good->levellimit != 0 && !isCleared(call.player(), good->levellimit)) return std::nullopt;
    return Price{good->moneytype, good->price};
}

bool isShopOpen(const Player& player, int token)
{
    const int function = token == Crowns ? 3 : token == Trophies ? 6 : 15;
    return isFunctionUnlocked(player, function);
}

// All that the request names, or nothing. `sold` gets the number of pieces for each currency.
template <class PriceOf>
int sell(Call& call, PriceOf priceOf, std::map<int, int>& sold)
{
    Items pieces;
    // Repeated ids become one entry with a count: 7, 7, 9 gives two of 7 and one of 9. priceOf and
    // the room check thus see the whole number of an item at once.
    for (const int item : call.get<std::vector<int>>("items")) ++pieces[item];
    std::vector<BillLine> bill;
    bool isAnyOnSale = false;
    for (const auto& [item, count] : pieces) {
        const std::optional<Price> price = priceOf(item, count);
        // An item without a price is left out instead of ending the loop, so that the rest can
        // still show whether a sale is on. The bill is then shorter than the list of pieces, which
        // refuses the whole purchase below.
        if (!price) continue;
        isAnyOnSale |= price->isSale;
        bill.push_back({item, count, price->currency, int64_t{price->amount} * count});
        sold[price->currency] += count;
    }
    const bool expectsSale = call.number("type") == 1;
    // The sender expected sale prices. If no item has one any more, she is told so before settle
    // could charge her the normal price. One item on sale is enough to pass; the others cost their
    // usual price.
    if (expectsSale && !isAnyOnSale) return SaleIsOver;
    // An empty request gets past the size comparison, 0 and 0, but settle refuses an empty bill.
    return bill.size() == pieces.size() && settle(call, bill) ? Done : Failed;
}

int buyInBoutique(Call& call)
{
    if (call.number("activity_id") != 0) return buyInEventShop(call);
    // The event is looked up once, when the lambda is made, so one answer holds for all items of
    // the request.
    const auto priceOf = [&, hasSale = runningEvent(call, ActivityType::BoutiqueDiscount)](int item, int) {
        return priceIn<FashionshopTemplate, FashionshopSaleTemplate>(call, item, hasSale);
    };
    std::map<int, int> sold;
    if (const int refusal = sell(call, priceOf, sold)) return refusal;
    // sell fills the counts even when it refuses, so they may be used only after it has returned
    // Done.
    for (const auto& [currency, pieces] : sold) count(call, Task::ClothesBought, pieces);
    return Done;
}

int buyForTokens(Call& call)
{
    const Player& player = call.player();
    const auto priceOf = [&, hasSale = runningEvent(call, ActivityType::TokenShopDiscount)](
                             int item, int pieces) -> std::optional<Price> {
        const auto price = priceIn<TokenshopTemplate, TokenshopSaleTemplate>(call, item, hasSale);
        const TokenshopTemplate& good = TokenshopTemplate::get(item);
        // The shop is chosen by the currency of the regular row, and it must be open even for
        // goods on sale.
        if (!price || !isShopOpen(player, good.moneytype)) return std::nullopt;
        // A sale also lifts the release time of a good.
        if (!price->isSale && good.time > 0 && secondsOf(good.time) > call.now) return std::nullopt;
        // A good without Repetition can be owned once: with none owned, one piece makes 1 and
        // passes, while two pieces, or one more beside an owned one, make 2 and are refused.
        return good.Repetition || player.count(item) + pieces == 1 ? price : std::nullopt;
    };
    std::map<int, int> sold;
    if (const int refusal = sell(call, priceOf, sold)) return refusal;
    if (sold.contains(Trophies)) count(call, Task::TrophyPurchase, sold[Trophies]);
    if (sold.contains(Hearts)) count(call, Task::HeartPurchase, sold[Hearts]);
    return Done;
}

int joinFragments(Call& call)
{
    constexpr int forOneCrown = 50;
    Player& player = call.player();
    // 120 fragments make 2 crowns and cost 100; the other 20 stay with her. The division also
    // ensures that she has what pay takes below.
    const int crowns = player.count(Fragments) / forOneCrown;
    if (crowns == 0) return Failed;
    player.pay(Fragments, crowns * forOneCrown, call.now);
    player.change(Crowns, crowns, call.now);
    call.reply("cost", crowns * forOneCrown);
    call.reply("crown", crowns);
    return Done;
}

// --- the mystery shop ---

std::vector<int> drawOffers(Call& call)
{
    constexpr std::size_t shelves = 6;
    std::vector<const MysteryshopTemplate*> pool;
    for (const MysteryshopTemplate& offer : MysteryshopTemplate::all()) {
        if (offer.weight <= 0 || !isShown(offer.itemID, call.now)) continue;
        pool.push_back(&offer);
    }
    std::vector<int> offers;
    while (offers.size() < shelves && !pool.empty()) {
        const auto drawn = drawByWeight(call.world, pool, &MysteryshopTemplate::weight);
        // The id is read before the erase, which invalidates the iterator. Erasing keeps an offer
        // from filling two shelves, and a small pool leaves shelves empty.
        offers.push_back((*drawn)->id());
        pool.erase(drawn);
    }
    return offers;
}

// Who has missed a reply may believe that less is left of the wait. She gets the present offers for nothing.
int refreshOffers(Call& call)
{
    enum Kind { Free = 1, Paid, AfterFilm };
    constexpr int wait = 4 * 3600, filmSaves = 1800, noMoreFilms = 2;
    Player& player = call.player();
    StoreRecord& shop = player.state<StoreRecord>();
    const int64_t left = std::max<int64_t>(shop.offersUntil - call.now, 0);
    const int kind = call.number("type"), offered = kind == Paid ? call.number("diamond") : 0;
    if (kind < Free || kind > AfterFilm) return Failed;

    // A film is due at once, whatever is left of the wait. A free request offers 0, so it is due
    // only if priceOfWait asks for nothing. An offer that is too low isn't refused: it costs
    // nothing and the reply repeats the present offers.
    const bool isDue = kind == AfterFilm || offered >= priceOfWait(left);
    // She pays the sum that she named, not the one worked out here, so the price matches what her
    // screen showed.
    const int price = isDue ? offered : 0;
    if (price > 0 && !player.pay(Diamonds, price, call.now)) return TooPoor;
    if (kind == AfterFilm) {
        // A film request has a price of 0, so nothing has been taken when this refuses.
        if (mysteryFilmsLeft(player) == 0) return noMoreFilms;
        ++shop.filmsWatched;
    }
    if (isDue) {
        shop.offers = drawOffers(call);
        // A film with 7200 seconds left sets the next wait to 5400. With 1800 or fewer left there
        // is nothing to shorten, and the full 14400 start, as they do after a free or paid
        // refresh.
        shop.offersUntil = call.now + (kind == AfterFilm && left > filmSaves ? left - filmSaves : wait);
    }
    call.reply("cd", shop.offersUntil - call.now);
    call.reply("ref_ids", shop.offers);
    call.reply("diamond", price);
    return Done;
}

int buyOffer(Call& call)
{
    constexpr int noSuchOffer = 2;
    Player& player = call.player();
    const int id = call.number("ref_id");
    const auto* offer = MysteryshopTemplate::find(id);
    // The id must be among the offers drawn for her; being in the table isn't enough. An id from
    // before a refresh fails unless it was drawn again.
    if (!offer || std::ranges::count(player.state<StoreRecord>().offers, id) == 0) return noSuchOffer;
    // Room is checked before pay, since she would otherwise lose the price for goods that she
    // can't hold.
    if (!hasRoomFor(player, offer->itemID, offer->itemNum)) return Failed;
    const int percent = runningEvent(call, ActivityType::MysteryShop) ? offer->discountT : offer->discount;
    const int price = discountedPrice(offer->Price, percent);
    if (!player.pay(offer->tokenType, price, call.now)) return TooPoor;

    player.change(offer->itemID, offer->itemNum, call.now);
    if (isClothing(offer->itemID)) count(call, Task::MysteryPurchase);
    call.reply("item", listOf({{offer->itemID, offer->itemNum}}));
    call.reply("consume_items", listOf({{offer->tokenType, price}}));
    return Done;
}

// --- the album ---

int rewardOutfit(Call& call)
{
    Player& player = call.player();
    const auto* outfit = OutfitsTemplate::find(call.number("suit"));
    if (!outfit || !hasCome(outfit->StartTime, call.now)) return Failed;
    if (!isCollected(player, *outfit)) return Failed;
    // insert both tests and marks: second is false if the outfit was already rewarded. It has to
    // follow the other checks, or a refused request would use up the reward.
    if (!player.state<StoreRecord>().rewardedOutfits.insert(outfit->id()).second) return Failed;
    const Items reward{{outfit->rewardId, std::max(outfit->rewardNum, 1)}}; // a piece has no number
    grant(call, reward);
    return Done;
}

void addToSave(Call& call, Save& save) { save("suit_received", call.player().state<StoreRecord>().rewardedOutfits); }

// The offers and their wait run on over the change of day; just the number of films starts again.
void forgetFilms(Call&, Player& player, int64_t) { player.state<StoreRecord>().filmsWatched = 0; }

constexpr Endpoint endpoints[] = {
    {"/buy", "items:[] type:i? activity_id:i? tranid:t", buyInBoutique},
    {"/tokenbuy", "items:[] type:i? tranid:t", buyForTokens},
    {"/synthesize", "tranid:t", joinFragments},
    {"/refreshmys", "type:i diamond:i? tranid:t", refreshOffers},
    {"/mysbuy", "ref_id:i tranid:t", buyOffer},
    {"/getsuitreward", "suit:i tranid:t", rewardOutfit},
};

} // namespace

int mysteryFilmsLeft(const Player& player)
{
    // Stops at 0 if the limit is lower than the films already watched today.
    return std::max(AdsTemplate::get("2").DailyLimit - player.state<StoreRecord>().filmsWatched, 0);
}

bool hasRoomFor(const Player& player, int item, int count)
{
    const int limit = ItemTemplate::get(item).limit;
    // A limit of 0 or less means none. With a limit of 10 and 9 owned, one more fits and two
    // don't. The sum is made in 64 bits so that a huge count can't overflow.
    return limit <= 0 || int64_t{player.count(item)} + count <= limit;
}

bool settle(Call& call, const std::vector<BillLine>& bill, const char* costsMember)
{
    Player& player = call.player();
    std::map<int, int64_t> costs; // the sum may be more than an int holds
    for (const BillLine& line : bill) {
        // Each line is checked against what she owns now, not against the other lines, so a bill
        // needs a single line for each item, as sell makes it.
        if (!hasRoomFor(player, line.item, line.pieces)) return false;
        costs[line.currency] += line.price;
    }
    const auto isTooDear = [&](const auto& cost) { return player.count(cost.first) < cost.second; };
    // All refusals lie before the first payment, which is what keeps a failed bill from changing
    // anything. Costs are compared as sums: two lines of 60 need 120 of that currency, though 100
    // would cover either alone.
    if (bill.empty() || std::ranges::any_of(costs, isTooDear)) return false;

    // The cast fits because no sum here is greater than what she has of its currency. For the same
    // reason the result of pay isn't looked at.
    for (const auto& [currency, price] : costs) player.pay(currency, static_cast<int>(price), call.now);
    for (const BillLine& line : bill) player.change(line.item, line.pieces, call.now);
    call.reply(costsMember, costs);
    return true;
}

Feature storeFeature() { return {.endpoints = endpoints, .save = addToSave, .newDay = forgetFilms}; }

} // namespace outside
