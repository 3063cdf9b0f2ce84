/*
 * Follows the present through state. recharged() moves Open to Recharged, which lets
 * canReceiveFirstChargeReward() answer true while the event runs. Booking the server's answer
 * makes it Received, and from then on both questions answer false.
 */
#include "Classes/game/util/purchases/FirstChargeModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"

using namespace engine;

namespace {

constexpr const char* Refresh = "EVENT_FIRST_CHARGE_REFRESH";

} // namespace

bool FirstChargeModel::isOpenedFirstCharge() const
{
    return state != Received && ActivityHelper::isOpen(ActivityType::FirstRecharge);
}

bool FirstChargeModel::canReceiveFirstChargeReward() const { return state == Recharged && isOpenedFirstCharge(); }

void FirstChargeModel::recharged()
{
    // A later purchase finds Recharged or Received and changes nothing, so a present already taken
    // isn't offered again and the event isn't repeated. Unknown stays Unknown, too.
    if (state != Open) return;
    state = Recharged;
    Events::get().dispatch(Refresh);
}

void FirstChargeModel::receiveFirstChargeRewardReq()
{
    // The server's refusal codes, each matched below with the text the player gets.
    enum { TakenAlready = 1, NothingBought = 2, EventIsOver = 3 };
    makeDeal({.send = countsOnce("/getfirstcashbuyreward", {}, {.addStamina = true}),
              .error = GameErrorCode::FirstRechargeReward,
              .refusals = {{TakenAlready, texts::HadThisPresent},
                           {NothingBought, "2450"},
                           {EventIsOver, texts::EventIsOver}},
              .rewardsKey = "rewards",
              .book = [this](const Json&, Receipt&) { state = Received; },
              .source = BrightmereSource::FirstPurchase,
              .report = announcing(Refresh)});
}
