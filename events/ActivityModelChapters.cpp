#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/tables/General.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"

void ActivityModel::sendChapterBuyTimes(int activityId)
{
    const auto onBought = [this](const engine::Json& reply) {
        payItems({{ItemId::Diamonds, bounded::amount(reply.getInt("dec_diamond"))}});
        chapterLastNum = bounded::amount(reply.getInt("last_num"));
        chapterBuyNum = bounded::amount(reply.getInt("buy_num"));
        engine::Events::get().dispatch("EVENT_BUY_AC_CD");
    };
    sendEventRequest("/buy_ac_cd", {{"activity_id", activityId}}, GameErrorCode::BuyEventChapterTimes, onBought);
}

void ActivityModel::initChapterCount()
{
    chapterBuyNum = 0;
    chapterLastNum = std::max(chapterLastNum, ParaConfigTemplate::get("1204").para);
}
