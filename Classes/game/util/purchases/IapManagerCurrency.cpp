// Purchases that are paid at the game server: with the game's own money, with a video that was watched, or not at all.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/Json.h"

#include <algorithm>

using namespace engine;

namespace {

enum Refusal { TooPoor = 1, SoldOut = 2, NotYet = 4, Over = 5, Refused = 9 };

// The cost is taken from the reply, not from the tables; a currency that the reply doesn't name
// adds no entry. It is booked here, and the list goes back for tracking.
std::vector<ItemCount> pay(const Json& reply)
{
    std::vector<ItemCount> paid;
    if (reply.find("gold")) paid.push_back({ItemId::Gold, bounded::amount(reply.getInt("gold"))});
    if (reply.find("diamond")) paid.push_back({ItemId::Diamonds, bounded::amount(reply.getInt("diamond"))});
    payItems(paid);
    return paid;
}

// By the kind of goods that the money went into.
int destinationOf(int itemId)
{
    switch (itemId) {
    case ItemId::Gold:
        return 1;
    case ItemId::Stamina:
        return 2;
    case ItemId::ContestTickets:
        return 3;
    default:
        return 0;
    }
}

void trackOffer(int offerId, bool isForVideo, const std::vector<ItemCount>& received,
                const std::vector<ItemCount>& paid)
{
    constexpr std::array FreeOffers{201, 207, 210};
    const bool isFree = std::ranges::find(FreeOffers, offerId) != FreeOffers.end();
    std::vector<BrightmereEvent> events = BrightmereHelper::genRewardItemEvents(
        received, isFree ? BrightmereSource::FreeOffer : BrightmereSource::Purchase);
    // Taken from the reward in the tables, not from what was received, so everything paid for one
    // offer has the same destination: diamonds spent on stamina are reported with 2.
    const int destination = destinationOf(IapConfigHelper::getIapItemReward(offerId).itemId);
    for (const auto& [itemId, count] : paid)
        events.push_back(BrightmereHelper::genConsumptionEvent(itemId, count, destination));
    if (isForVideo) {
        // Only the first item is named, as id and count: 20 of item 7 give "7.20". Without items
        // the text is empty.
        const std::string first =
            received.empty() ? "" : std::to_string(received[0].itemId) + "." + std::to_string(received[0].count);
        events.push_back(BrightmereEvent("ads", {"0", "6", std::to_string(offerId), first, ""}));
    }
    AppsflyerHelper::trackEvent("iapbuy", {{"goodsid", offerId}});
    BrightmereHelper::trackEvent(events);
}

void trackPackage(int packageId, const std::vector<ItemCount>& received, const std::vector<ItemCount>& paid)
{
    constexpr int OnPackages = 6;
    std::vector<BrightmereEvent> events =
        BrightmereHelper::genRewardItemEvents(received, BrightmereSource::Package, packageId);
    for (const auto& [itemId, count] : paid) {
        // For these three the event is put together here, because it has to carry the package's
        // id. The others take the general form, which is given only the item, the count and the
        // destination.
        const bool namesPackage =
            itemId == ItemId::Diamonds || itemId == ItemId::Trophies || itemId == ItemId::HeartValue;
        events.push_back(namesPackage ? BrightmereEvent(BrightmereHelper::getConsumptionEventName(itemId),
                                                        {count, OnPackages, 0, packageId})
                                      : BrightmereHelper::genConsumptionEvent(itemId, count, OnPackages));
    }
    AppsflyerHelper::trackEvent("iapbuy", {{"goodsid", packageId}});
    BrightmereHelper::trackEvent(events);
}

// Silence means that the network has said it already: it leaves only a missing answer to its callers.
std::string offerRefusal(int code, int offerId)
{
    switch (code) {
    case TooPoor:
        return TextHelper::getItemNotEnoughFeedback(IapConfigHelper::getIapItemPriceInfo(offerId).itemId);
    case SoldOut:
        return TextHelper::translateEntryById("1203");
    case Refused:
        return TextHelper::translateEntryById(texts::DidNotWork);
    case ReplyCode::NoResponse:
        return TextHelper::translateEntryById("400001");
    // NotYet and Over end here as well: only packages have texts for them.
    default:
        return {};
    }
}

std::string packageRefusal(int code, int packageId)
{
    // The package may be gone by now. Without it nobody can tell which currency was short, and
    // TooPoor gets the general text, as does any code not named below. So a refused package always
    // has a text to show, unlike an offer.
    const IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(packageId);
    if (code == TooPoor && package) return TextHelper::getItemNotEnoughFeedback(package->getCurrencyId());
    return TextHelper::translateEntryById(code == SoldOut  ? texts::NothingLeft
                                          : code == NotYet ? "1223"
                                          : code == Over   ? "1224"
                                                           : texts::DidNotWork);
}

void showCover(bool animated)
{
    // Between two scenes there is nothing to cover, and the request goes out all the same.
    if (PBase* scene = PBase::getInstance()) scene->showCoverLayer(animated);
}

void hideCover()
{
    if (PBase* scene = PBase::getInstance()) scene->hideCoverLayer();
}

} // namespace

// --- offers ---

void IapManager::internalPurchaseRequest(int offerId)
{
    showCover(true);
    // Settled now and copied into the grant: the player may have chosen another video by the time
    // the answer is there.
    const bool isForVideo = offerId == s_lastGetFreeIapId;
    // Holds copies of all it needs, so it can run long after this call. The manager itself is a
    // static object and outlives it.
    const Grant grant = [=, this](const Json& reply) { grantOffer(reply, offerId, isForVideo); };
    const auto onReply = [=, this](int code, const Json* data) {
        onInternalPurchaseCallback(code, data, offerId, grant);
    };
    // The grant is handed over twice: within onReply for an answer in time, and as `book` for one
    // that comes late.
    NetworkDataHelper::internalPurchase("/mallbuy", offerId, {onReply, {.book = grant}}, isForVideo);
}

void IapManager::onInternalPurchaseCallback(int code, const Json* data, int offerId, const Grant& grant)
{
    // Comes before the code is looked at, so that the cover goes away after a refusal too.
    hideCover();
    // Relies on a success bringing its data; the grant reads from it at once.
    if (code == ReplyCode::Success) return grant(*data);
    if (const std::string why = offerRefusal(code, offerId); !why.empty()) showTip(why);
}

void IapManager::grantOffer(const Json& reply, int offerId, bool isForVideo)
{
    // Receiving books the items while the struct is filled. They are kept in it because both
    // tracking and showing need them.
    const Goods goods{.id = offerId, .isForVideo = isForVideo, .items = receive(reply, "pitems")};
    // pay() runs as an argument here, so this line also takes the cost from the player. Leaving
    // out the tracking would leave out the payment.
    trackOffer(offerId, isForVideo, goods.items, pay(reply));
    countOffer(offerId);
    // Comes last, as it may wait for a scene; by then everything is booked and counted.
    showGoods(goods);
}

// --- packages ---

void IapManager::internalPackagePurchaseRequest(int packageId, int count, const std::string& indexs)
{
    showCover(false);
    // The count and the chosen packages are copied, since countPackage() needs them when the
    // answer comes.
    const Grant grant = [=, this](const Json& reply) { grantPackage(reply, packageId, count, indexs); };
    const auto onReply = [=, this](int code, const Json* data) {
        onInternalPackagePurchaseCallback(code, data, packageId, grant);
    };
    NetworkDataHelper::internalPackagePurchase("/giftbuy", packageId, {onReply, {.book = grant}}, count, indexs);
}

void IapManager::onInternalPackagePurchaseCallback(int code, const Json* data, int packageId, const Grant& grant)
{
    hideCover();
    if (code == ReplyCode::Success)
        grant(*data);
    else
        showTip(packageRefusal(code, packageId));
}

void IapManager::grantPackage(const Json& reply, int packageId, int count, const std::string& indexs)
{
    // The price goes first: what the package brings may be the same currency, and have little room left.
    const std::vector<ItemCount> paid = readItems(reply.find("costs"));
    payItems(paid);
    const Goods goods{.id = packageId, .count = count, .isPackage = true, .items = receive(reply, "rewards")};

    IapGiftPackageManager& packages = *IapGiftPackageManager::getInstance();
    // Looked up only now, because a save that was loaded since the request has built the packages
    // anew. If it is gone, the goods are booked and shown all the same.
    const IapGiftPackageItem* package = packages.getIapGiftPkgItemById(packageId);
    // -1 stands for a reply without this number and leaves the old count alone, while 0 is a real
    // count and is stored.
    const int guaranteed = bounded::amount(reply.getInt("guaranteed", -1));
    if (package && package->packageClass == IapGiftPackageItem::RandomBox && guaranteed != -1)
        packages.setPkgGuaranteedTimes(packageId, guaranteed);

    trackPackage(packageId, goods.items, paid);
    countPackage(packageId, count, indexs);
    showGoods(goods);
    // By now countPackage() has raised the package's purchases, so whoever looks them up finds
    // this one included.
    LimitTaskModel::getInstance()->onBuyPackage(packageId);
}
