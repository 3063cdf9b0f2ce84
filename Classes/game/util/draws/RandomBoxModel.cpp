#include "Classes/game/util/draws/RandomBoxModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

namespace RandomBoxModel {

namespace {

constexpr BrightmereSource OpenedBox{12007};

// `showing` raises the rewards where she is.
void onOpenOwnedBoxItemsResp(int code, const engine::Json* reply, int boxId, int count, const char* showing)
{
    engine::Events& events = engine::Events::get();
    if (code != ReplyCode::Success)
        return events.dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById("400002"));
    payItems({{boxId, count}});
    if (const engine::Json* items = reply->find("items")) {
        const std::vector<ItemCount> rewards = receiveItems(items);
        events.dispatch(showing, rewards);
        BrightmereHelper::trackEvent(BrightmereHelper::genRewardItemEvents(rewards, OpenedBox));
    }
    events.dispatch("EVENT_RANDOM_BOX_REFRESH", boxId);
}

} // namespace

std::map<int, int> getOwnedBoxItems()
{
    std::map<int, int> owned;
    for (const BoxItem* box : ItemDataManager::getInstance()->getBoxItemBases())
        if (box->count > 0) owned[box->id] = box->count;
    return owned;
}

int getOwnedBoxItemTotal()
{
    int total = 0;
    for (const auto& [id, count] : getOwnedBoxItems()) total += count;
    return total;
}

bool haveBoxItems() { return !getOwnedBoxItems().empty(); }
bool haveBoxItemById(int boxId) { return getOwnedBoxItems().contains(boxId); }

void openOwnedBoxItemsReq(int boxId, int count)
{
    const auto onReply = [=](int code, const engine::Json* reply) {
        onOpenOwnedBoxItemsResp(code, reply, boxId, count, "EVENT_RANDOM_BOX_SHOW_REWARDS");
    };
    const auto bookLate = [=](const engine::Json& reply) {
        onOpenOwnedBoxItemsResp(ReplyCode::Success, &reply, boxId, count, "EVENT_SHOW_AWARD");
    };
    NetworkDataHelper::sendMessage(
        "/opentreasurebox", {{"item_id", boxId}, {"num", count}}, {onReply, {.book = bookLate}},
        {.addUserCode = true, .addStamina = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true});
}

} // namespace RandomBoxModel
