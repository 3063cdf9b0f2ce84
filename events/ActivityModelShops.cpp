#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/tables/Purchases.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"

using namespace engine;

void ActivityModel::initLimitShopData(const Json& purchases)
{
    limitShopLimitTimesMap.clear();
    save::forEachId(purchases, [this](int event, const Json& items) {
        ItemCounts& counts = limitShopLimitTimesMap[event] = {};
        save::forEachId(items, [&](int item, const Json& count) { counts[item] = count.asInt(); });
    });
}

int ActivityModel::getLimitShopLimitTimes(int activityId, int itemId) const
{
    const ItemCounts* shop = lookUp(limitShopLimitTimesMap, activityId);
    return shop ? valueOr(*shop, itemId) : 0;
}

void ActivityModel::addLimitShopLimitTimes(int activityId, int itemId, int amount)
{
    limitShopLimitTimesMap[activityId][itemId] += amount;
}

// --- one package of several ---

int ActivityModel::getChooseStatus(int package) const { return valueOr(chooseMap, package, NotChosen); }

bool ActivityModel::canClaimChoose(int activityId) const
{
    return std::ranges::none_of(chooseMap, [activityId](const auto& choice) {
        const ChooseTemplate* package = ChooseTemplate::find(choice.first);
        return choice.second != NotChosen && package && package->activityID == activityId;
    });
}

void ActivityModel::sendClaimChoosePkg(int activityId, int package)
{
    constexpr int ForPackage = 32; // among the destinations of what players spend
    const auto onClaimed = [this, package](const Json& reply) {
        const std::vector<ItemCount> rewards = receiveItems(reply.find("rewards"));
        std::vector<BrightmereEvent> reports = BrightmereHelper::genRewardItemEvents(rewards, BrightmereSource::Event);
        bool isBought = false;
        save::forEachId(reply.get("cost"), [&](int item, const Json& count) {
            ItemDataManager::getInstance()->changeItemCount(item, -count.asInt());
            reports.push_back(BrightmereHelper::genConsumptionEvent(item, count.asInt(), ForPackage, package));
            isBought = true;
        });
        BrightmereHelper::trackEvent(reports);
        setChooseStatus(package, isBought ? Bought : ChosenForFree);
        Events::get().dispatch("EVENT_SHOW_AWARD", rewards);
        Events::get().dispatch("EVENT_CHOOSE_CLAIM_PKG");
    };
    sendEventRequest("/activitychoose", {{"activity_id", activityId}, {"pack_id", package}},
                     GameErrorCode::EventExchange, onClaimed);
}
