// Offers that are paid at the game server: with gold or diamonds, or with a video that was watched.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/Json.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int RewardZ = 2999;

std::vector<ItemCount> receive(const Json& reply)
{
    // Both lists of the reply are booked while they are read. The first item of this one is what a
    // video's reward shows, so the order counts.
    std::vector<ItemCount> received = receiveItems(reply.find("bitems"));
    std::ranges::copy(receiveItems(reply.find("pitems")), std::back_inserter(received));
    // The task moves on by one for the whole reply, not for each entry of stamina.
    if (std::ranges::find(received, ItemId::Stamina, &ItemCount::itemId) != received.end())
        GameTaskUtils::addGameTaskPlane(GameTaskSource::StaminaPurchase, 1);
    return received;
}

std::vector<ItemCount> pay(const Json& reply)
{
    std::vector<ItemCount> paid;
    // The field holds what was paid, not what is left: 500 here takes 500 gold from the player in
    // the loop below. A missing field means that this currency wasn't used.
    if (reply.find("gold")) paid.push_back({ItemId::Gold, reply.getInt("gold")});
    if (reply.find("diamond")) paid.push_back({ItemId::Diamonds, reply.getInt("diamond")});
    for (const auto& [itemId, count] : paid) ItemDataManager::getInstance()->changeItemCount(itemId, -count);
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
    // Whatever else an offer brings, also something new in the tables, is reported with 0.
    default:
        return 0;
    }
}

void track(int offerId, bool isForVideo, const std::vector<ItemCount>& received, const std::vector<ItemCount>& paid)
{
    constexpr std::array FreeOffers{201, 207, 210};
    const bool isFree = std::ranges::find(FreeOffers, offerId) != FreeOffers.end();
    std::vector<BrightmereEvent> events = BrightmereHelper::genRewardItemEvents(
        received, isFree ? BrightmereSource::FreeOffer : BrightmereSource::Purchase);
    // Goes by the reward that the tables give for the offer, so it is known even if the reply
    // brought no items.
    const int destination = destinationOf(IapConfigHelper::getIapItemReward(offerId).itemId);
    for (const auto& [itemId, count] : paid)
        events.push_back(BrightmereHelper::genConsumptionEvent(itemId, count, destination));
    if (isForVideo) {
        // The first item as id and count, such as "7.20" for 20 of item 7; empty if nothing came.
        const std::string first =
            received.empty() ? "" : std::to_string(received[0].itemId) + "." + std::to_string(received[0].count);
        events.push_back(BrightmereEvent("ads", {"0", "6", std::to_string(offerId), first, ""}));
    }
    AppsflyerHelper::trackEvent("iapbuy", {{"goodsid", offerId}});
    BrightmereHelper::trackEvent(events);
}

void countPurchase(int offerId)
{
    IapCooldownManager& offers = *IapCooldownManager::getInstance();
    // Below zero the offer has no limit of that kind. The free times are asked first, and one
    // purchase uses up one kind at most.
    if (offers.getIapFreeTimes(offerId) >= 0)
        offers.consumeFreeTimes(offerId);
    else if (offers.getIapLimitTimes(offerId) >= 0)
        offers.consumeLimitTimes(offerId);
}

// Silence means that the network has said it already.
std::string refusal(int code, int offerId)
{
    enum { TooPoor = 1, SoldOut = 2, Refused = 9 };
    switch (code) {
    case TooPoor:
        return TextHelper::getItemNotEnoughFeedback(IapConfigHelper::getIapItemPriceInfo(offerId).itemId);
    case SoldOut:
        return TextHelper::translateEntryById("1203");
    case Refused:
        return TextHelper::translateEntryById("400002");
    // The empty text tells the caller to show no tip.
    default:
        return {};
    }
}

} // namespace

void IapManager::internalPurchaseRequest(int offerId)
{
    // Stays up until the answer is there; onInternalPurchaseCallback() takes it down before it
    // looks at the code.
    PBase::getInstance()->showCoverLayer(true);
    // The callback may run much later. It can keep `this`, since the manager is a static object,
    // and has its own copy of the id.
    NetworkDataHelper::internalPurchase("/mallbuy", offerId, [this, offerId](int code, const Json* data) {
        onInternalPurchaseCallback(code, data, offerId);
    });
}

void IapManager::onInternalPurchaseCallback(int code, const Json* data, int offerId)
{
    // Asked for again instead of kept from the request, as the player may have changed scenes
    // since.
    PBase& scene = *PBase::getInstance();
    scene.hideCoverLayer();
    // A success without data goes this way too, so that nothing below reads from a null pointer
    // and nothing is booked.
    if (code != ReplyCode::Success || !data) {
        if (const std::string why = refusal(code, offerId); !why.empty()) scene.showTextTip(why);
        return;
    }
    const bool isForVideo = offerId == s_lastGetFreeIapId;
    // This line already changes what the player owns. The lists are kept because tracking and
    // showing need the same numbers.
    const std::vector<ItemCount> received = receive(*data), paid = pay(*data);
    track(offerId, isForVideo, received, paid);
    // Has to come before the return below: a purchase that brought no items still uses up one of
    // the offer's times.
    countPurchase(offerId);
    // Also guards the access to the first item after a video.
    if (received.empty()) return;
    if (isForVideo)
        scene.showItemDetail(received[0].itemId, received[0].count, RewardZ, 2, RibbonType::Reward, ButtonType::Share);
    else
        scene.showItemPurchaseDetailList(received, 0, RewardZ);
}
