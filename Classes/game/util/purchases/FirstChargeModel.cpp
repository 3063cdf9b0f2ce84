#include "Classes/game/util/purchases/FirstChargeModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

using namespace engine;

namespace {

constexpr const char* Refresh = "EVENT_FIRST_CHARGE_REFRESH";

const char* textOf(int code)
{
    switch (code) {
    case 1:
        return "2418"; // taken already
    case 2:
        return "2450"; // nothing was bought
    case 3:
        return "2412"; // the event is over
    default:
        return "400002";
    }
}

} // namespace

bool FirstChargeModel::isOpenedFirstCharge() const
{
    return state != Received && ActivityHelper::isOpen(ActivityType::FirstRecharge);
}

bool FirstChargeModel::canReceiveFirstChargeReward() const { return state == Recharged && isOpenedFirstCharge(); }

void FirstChargeModel::recharged()
{
    if (state != Open) return;
    state = Recharged;
    Events::get().dispatch(Refresh);
}

void FirstChargeModel::receiveFirstChargeRewardReq()
{
    NetworkDataHelper::sendMessage(
        "/getfirstcashbuyreward", {},
        alsoLate([](int code, const Json* data) { getInstance()->onReceiveFirstChargeRewardResp(code, data); }),
        {.addUserCode = true, .addStamina = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true});
}

void FirstChargeModel::onReceiveFirstChargeRewardResp(int code, const Json* data)
{
    if (code != ReplyCode::Success) {
        const ErrorTip tip{TextHelper::translateEntryById(textOf(code)), GameErrorCode::FirstRechargeReward, code};
        return Events::get().dispatch("EVENT_SHOW_ERROR_TIPS", tip);
    }
    state = Received;
    if (const Json* rewards = data ? data->find("rewards") : nullptr) {
        const std::vector<ItemCount> items = receiveItems(rewards);
        BrightmereHelper::trackEvent(BrightmereHelper::genRewardItemEvents(items, BrightmereSource::FirstPurchase));
        Events::get().dispatch("EVENT_SHOW_AWARD", items);
    }
    Events::get().dispatch(Refresh);
}
