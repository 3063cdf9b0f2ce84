/*
 * Takes the bought and remaining chapter tries from the purchase reply, and resets both counts
 * locally between purchases.
 */
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "config/tables/General.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"

void ActivityModel::sendChapterBuyTimes(int activityId)
{
    const auto book = [this](const engine::Json& reply, Receipt&) {
        // Both counts are replaced by the reply's totals, not added to, so local drift ends with
        // each purchase.
        chapterLastNum = bounded::amount(reply.getInt("last_num"));
        chapterBuyNum = bounded::amount(reply.getInt("buy_num"));
    };
    makeEventDeal("/buy_ac_cd", {{"activity_id", activityId}},
                  {.error = GameErrorCode::BuyEventChapterTimes,
                   .costsKey = "dec_diamond",
                   .book = book,
                   .report = announcing("EVENT_BUY_AC_CD")});
}

void ActivityModel::initChapterCount()
{
    chapterBuyNum = 0;
    // Tries above the configured number survive; a smaller count is raised to it.
    chapterLastNum = std::max(chapterLastNum, ParaConfigTemplate::get("1204").para);
}
