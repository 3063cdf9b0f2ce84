/*
 * Carries out what the player buys, refreshes or claims in the stores. Each of these functions
 * describes its transaction in one Deal, with the request, the price, the texts for refusals and
 * the callbacks, and hands it to makeDeal. The callbacks may run after the function has returned,
 * so they hold copies of what they need and ask for the current scene again. A receipt carries
 * rewards and costs to the reports, except for clothes, which are reported from the purchase
 * itself.
 */
#include "Classes/game/util/store/StoreDeals.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Prices.h"
#include "config/tables/Shops.h"
#include "engine/data/Json.h"

namespace {

// What was spent on, in analytics.
enum Destination { OnRefresh = 7, OnMysteryOffer = 30, OnClothes = 31, OnOtherGoods = 131 };

// Where a purchase counts: its source in analytics and the task it advances.
struct Till {
    BrightmereSource source;
    GameTaskSource task;
};

// Gold and diamonds are told apart in analytics but advance the same task. A currency that isn't
// named here counts for the trophy shop.
Till tillOf(int currency)
{
    switch (currency) {
    case ItemId::Gold:
        return {BrightmereSource::BoutiqueGold, GameTaskSource::GoldShop};
    case ItemId::Diamonds:
        return {BrightmereSource::BoutiqueDiamonds, GameTaskSource::GoldShop};
    case ItemId::Crowns:
        return {BrightmereSource::CrownShop, GameTaskSource::CrownShop};
    case ItemId::HeartValue:
        return {BrightmereSource::HeartShop, GameTaskSource::HeartShop};
    default:
        return {BrightmereSource::TrophyShop, GameTaskSource::TrophyShop};
    }
}

// Makes two events for each line, what was spent and what was received, but adds up the pieces by
// task first. Lines in gold, diamonds and crowns make six events, two pieces for the gold shop's
// task and one for the crown shop's.
void report(const ClothesPurchase& purchase)
{
    std::vector<BrightmereEvent> events;
    std::map<GameTaskSource, int> pieces;
    for (const DressStoreItemPriceStruct& line : purchase.lines) {
        const Till till = tillOf(line.moneyType);
        // Whatever the boutique sells counts as clothes; in a token shop it depends on the item.
        const bool countsAsClothes = till.task == GameTaskSource::GoldShop || isDressItem(line.itemId);
        events.push_back(BrightmereHelper::genConsumptionEvent(
            line.moneyType, line.price, countsAsClothes ? OnClothes : OnOtherGoods, line.itemId));
        events.push_back(BrightmereHelper::genSingleRewardItemEvent(line.itemId, 1, till.source));
        const AppsflyerHelper::Parameters what{{"store_type", line.moneyType}, {"item", line.itemId}};
        AppsflyerHelper::trackEvent("store_buy", what);
        if (purchase.isForRoom) AppsflyerHelper::trackEvent("roomtoshop", what);
        ++pieces[till.task];
    }
    for (const auto& [task, count] : pieces) GameTaskUtils::addGameTaskPlane(task, count);
    BrightmereHelper::trackEvent(events);
}

std::vector<ItemCount> totalOf(const PurchaseLines& lines) { return itemsOf(getAllPrice(lines)); }

// A sale may have begun or ended since she was shown the prices.
bool arePricesOutdated(const ClothesPurchase& purchase)
{
    const int money = ShopConfigHelper::DressStoreTypeToMoneyId(purchase.shop);
    return std::ranges::any_of(purchase.lines, [money](const DressStoreItemPriceStruct& line) {
        const ItemCount price = ShopConfigHelper::getItemPriceInfo(money, line.itemId);
        // The money is compared as well as the amount, since a sale can ask for a different one.
        return price.itemId != line.moneyType || price.count != line.price;
    });
}

} // namespace

// --- prices ---

std::map<int, int> getAllPrice(const PurchaseLines& lines)
{
    // Lines of 100 gold and of 50 gold with 5 diamonds make 150 gold and 5 diamonds.
    std::map<int, int> totals;
    for (const DressStoreItemPriceStruct& line : lines) {
        totals[line.moneyType] += line.price;
        // A second money of 0 means there is none; without the test, the totals would get an entry
        // for currency 0.
        if (line.secondMoneyType > 0) totals[line.secondMoneyType] += line.secondPrice;
    }
    return totals;
}

bool affordOrShowShortage(PBase* scene, const PurchaseLines& lines, int zOrder, const char* textId)
{
    return affordOrShowShortage(scene, totalOf(lines), zOrder, textId);
}

// --- clothes ---

void buyClothes(ClothesPurchase purchase)
{
    // The code by which the server refuses a sale that has ended, for the case that it ends after
    // the check below.
    constexpr int SaleIsOver = 30;
    // Compares the prices she was shown with those of now before anything is sent. On a mismatch
    // the store is told to refresh and the purchase ends, with neither onBought nor onRefused
    // called. Without a scene the check is skipped.
    if (PBase* scene = PBase::getInstance(); scene && arePricesOutdated(purchase)) {
        engine::Events::get().dispatch("EVENT_REFRESH_STOREITEM");
        return scene->tell(texts::OfferHasChanged);
    }
    std::vector<int> ids;
    std::vector<ItemCount> goods;
    // A line is one piece, so an item on two lines goes out twice.
    for (const DressStoreItemPriceStruct& line : purchase.lines) {
        ids.push_back(line.itemId);
        goods.push_back({line.itemId, 1});
    }
    // The boutique and the token stores have separate requests. The shop is copied because
    // purchase is moved away further down.
    const auto send = [ids, shop = purchase.shop](ReplyCallback reply) {
        if (shop == DressStoreType::Boutique)
            NetworkDataHelper::buyItem(ids, std::move(reply));
        else
            NetworkDataHelper::tokenBuy(ids, std::move(reply));
    };
    const auto refused = [onRefused = purchase.onRefused](int, const Json*) {
        if (onRefused) onRefused();
        return false;
    };
    const auto granted = [onBought = purchase.onBought](const Receipt&) {
        if (onBought) onBought();
    };
    // The fields are set from top to bottom, and report takes purchase over by move. Whatever
    // reads purchase must therefore stand above it, as price and isBag do, and granted has already
    // copied its callback. The last two fields read goods, which is copied into the deal rather
    // than moved for that reason.
    makeDeal({.send = send,
              .error = GameErrorCode::EventShop,
              .price = totalOf(purchase.lines),
              .refusals = {{SaleIsOver, texts::OfferHasChanged}},
              .offersRetry = true,
              .onRefused = refused,
              .rewardsKey = "",
              .goods = goods,
              .isBag = purchase.isBag,
              .report = [purchase = std::move(purchase)](const Receipt&) { report(purchase); },
              .onGranted = granted,
              .show = Deal::Show::Purchases,
              .withSkip = goods.size() > 1,
              .showRewardsAtEnd = goods.size() > 1});
}

// --- the mystery shop ---

int MysteryStore::getNextMysteryRefreshPrice(int countdown) { return priceOfWait(int64_t{countdown} - Grace); }

// Both callbacks must be set, since they are called without a test, unlike those of buyClothes.
void MysteryStore::refresh(Refresh kind, int price, std::function<void()> onRefreshed, std::function<void()> onRefused)
{
    const auto book = [kind](const Json& reply, Receipt&) {
        MysteryShopData& shop = GameManager::getInstance()->mysteryShopData;
        // Grace lengthens the wait named in the reply; getNextMysteryRefreshPrice takes it off
        // again before it prices the wait.
        shop.nextRefreshTime = save::timeAfter(bounded::amount(reply.getInt("cd")) + Grace);
        shop.itemIds.clear();
        for (const Json& offer : reply.get("ref_ids")) shop.itemIds.push_back(offer.asInt());
        // What follows is only for a refresh earned by a video: it uses up one of those left,
        // never going below 0.
        if (kind != AfterVideo) return;
        shop.adsRefreshTimes = std::max(shop.adsRefreshTimes - 1, 0);
        BrightmereHelper::trackSingleEvent("ads", {"0", "6", VideoSource, "", ""});
    };
    // When no response came, onRefused isn't called, as nothing has been refused.
    const auto refused = [onRefused = std::move(onRefused)](int code, const Json*) {
        if (code != ReplyCode::NoResponse) onRefused();
        return false;
    };
    // The price is sent with the request as well as set in the deal. The key ref_ids is required
    // because book replaces the whole list of offers with it.
    makeDeal({.send = [kind,
                       price](ReplyCallback reply) { NetworkDataHelper::refreshMysReq(kind, price, std::move(reply)); },
              .error = GameErrorCode::MysteryRefresh,
              .price = {{ItemId::Diamonds, price}},
              .required = {"ref_ids"},
              .refusals = {{1, "1106"}, {2, "1105"}, {3, "1106"}},
              .offersRetry = true,
              .onRefused = refused,
              .costsKey = "diamond",
              .book = book,
              .destination = OnRefresh,
              .onGranted = [onRefreshed = std::move(onRefreshed)](const Receipt&) { onRefreshed(); }});
}

// The offer's id goes to the server and to the table, while line tells the item and its price.
void MysteryStore::buy(int offerId, const DressStoreItemPriceStruct& line, std::function<void()> onBought)
{
    enum { TooPoor = 1, NoSuchOffer = 2 };
    PBase* store = PBase::getInstance();
    // One offer can hold several pieces, so room is checked for the table's itemNum. If there is
    // too little, nothing is sent and onBought isn't called.
    if (store && !hasRoomOrTell(store, {{line.itemId, MysteryshopTemplate::get(offerId).itemNum}})) return;
    // Returns true only when it has shown a text of its own. That text names the missing currency,
    // so it has to be filled in here, while the table of refusals below holds a fixed one.
    const auto refused = [currency = line.moneyType](int code, const Json*) {
        PBase* scene = PBase::getInstance();
        if (code != TooPoor || !scene) return false;
        scene->showTextTipByErrorCode(
            TextHelper::fillIn("1107", {{"<money>", ItemConfigHelper::getItemName(currency)}}),
            GameErrorCode::MysteryPurchase, code);
        return true;
    };
    // Events follow the costs and rewards of the receipt, not the price in line. The task advances
    // by one for a purchase of clothes, however many pieces it brings.
    const auto report = [itemId = line.itemId](const Receipt& receipt) {
        if (isDressItem(itemId)) GameTaskUtils::addGameTaskPlane(GameTaskSource::MysteryShop, 1);
        std::vector<BrightmereEvent> events;
        for (const auto& [currency, amount] : receipt.costs)
            events.push_back(BrightmereHelper::genConsumptionEvent(currency, amount, OnMysteryOffer, itemId));
        std::ranges::move(BrightmereHelper::genRewardItemEvents(receipt.rewards, BrightmereSource::MysteryShop),
                          std::back_inserter(events));
        BrightmereHelper::trackEvent(events);
    };
    makeDeal({.send = [offerId](ReplyCallback reply) { NetworkDataHelper::buyMysReq(offerId, std::move(reply)); },
              .error = GameErrorCode::MysteryPurchase,
              .price = totalOf({line}),
              .refusals = {{NoSuchOffer, "1108"}},
              .onRefused = refused,
              .rewardsKey = "item",
              .costsKey = "consume_items",
              .report = report,
              .onGranted = [onBought = std::move(onBought)](const Receipt&) { onBought(); }});
}

// --- crowns and outfits ---

void synthesizeCrowns(std::function<void(int)> onMade)
{
    // Both numbers must be above 0, so a reply that takes fragments without giving crowns, or the
    // reverse, doesn't pass.
    const auto makesSense = [](const Json& made) {
        return bounded::amount(made.getInt("cost")) > 0 && bounded::amount(made.getInt("crown")) > 0;
    };
    // The reply has bare numbers instead of lists of items, so the receipt is put together here,
    // rewards first and costs second. A cost of 30 and a crown count of 3 become 3 crowns gained
    // and 30 fragments spent.
    const auto book = [](const Json& reply, Receipt& receipt) {
        receipt = {{{ItemId::Crowns, bounded::amount(reply.getInt("crown"))}},
                   {{CrownFragment, bounded::amount(reply.getInt("cost"))}}};
    };
    const auto report = [](const Receipt& receipt) {
        // There is a first reward to read because book has put exactly one in.
        const int crowns = receipt.rewards.front().count;
        BrightmereHelper::trackSingleEvent("gotCrown",
                                           {std::to_string(crowns), "2", std::to_string(owned(ItemId::Crowns))});
    };
    makeDeal(
        {.send = [](ReplyCallback reply) { NetworkDataHelper::tokenSynthesize(std::move(reply)); },
         .error = GameErrorCode::CrownSynthesis,
         .makesSense = makesSense,
         .book = book,
         .report = report,
         .onGranted = [onMade = std::move(onMade)](const Receipt& receipt) { onMade(receipt.rewards.front().count); },
         .show = Deal::Show::ByScreen});
}

void claimOutfitReward(int outfitId, std::function<void()> onClaimed)
{
    const auto send = [outfitId](ReplyCallback reply) {
        NetworkDataHelper::getOutfitReward(outfitId, std::move(reply));
    };
    const auto report = [outfitId](const Receipt& receipt) {
        AppsflyerHelper::trackEvent("outfit", {{"outfit", outfitId}});
        auto events = BrightmereHelper::genRewardItemEvents(receipt.rewards, BrightmereSource::OutfitCollection);
        // The claim goes in front of the events for its rewards. Division drops the last two
        // digits: outfit 1203 is reported as "12" and "1203".
        events.insert(events.begin(),
                      BrightmereEvent("claimOutfits", {std::to_string(outfitId / 100), std::to_string(outfitId)}));
        BrightmereHelper::trackEvent(events);
    };
    // A reply with an empty reward list doesn't pass as a claim. Here book only notes the outfit
    // as rewarded and leaves the receipt alone, since the rewards have a key of their own in the
    // reply.
    makeDeal(
        {.send = send,
         .error = GameErrorCode::OutfitReward,
         .makesSense = [](const Json& claim) { return claim.get("reward").size() > 0; },
         .rewardsKey = "reward",
         .book = [outfitId](const Json&, Receipt&) { ItemDataManager::getInstance()->setOutfitGetRewarded(outfitId); },
         .report = report,
         .onGranted = [onClaimed = std::move(onClaimed)](const Receipt&) { onClaimed(); }});
}
