#include "Classes/game/lookbook/LBEventModel.h"

#include "Classes/game/util/net/SaveReply.h"

void LBEventModel::readSave(const engine::Json& save)
{
    createCount = save.getInt("spont_create_count");
    enterCount = save.getInt("spont_enter_count");
    countResetTime = save::timeAfter(save.getInt("spont_atv_countdown"));
    voteCounts.clear();
    save::forEachId(save.get("spont_vote_num"),
                    [this](int event, const engine::Json& votes) { voteCounts[event] = votes.asInt(); });
}

void LBEventModel::updateWeek(int now)
{
    constexpr int Week = 7 * 24 * 3600;
    if (now <= countResetTime) return;
    createCount = enterCount = 0;
    countResetTime += Week;
}
