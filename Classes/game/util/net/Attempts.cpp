#include "Classes/game/util/net/Attempts.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/ScheduleManager.h"

Attempts::Try Attempts::begin(const std::string& request, ReplyCallback reply, bool isPoll)
{
    Attempt& attempt = unanswered_[request];
    if (attempt.isUnderWay && isPoll && !attempt.isPoll) return {};
    attempt.reply = std::move(reply);
    attempt.isPoll = isPoll;
    if (std::exchange(attempt.isUnderWay, true)) return {};

    const int today = ScheduleManager::getInstance()->getPrevDailyUpdateTime();
    const bool isRepeated = !attempt.transactionId.empty() && attempt.day == today;
    if (!isRepeated) attempt.transactionId = PBase::getTransactionId();
    attempt.day = today;
    return {attempt.transactionId, isRepeated,
            [request](int code, const engine::Json* data) { getInstance()->end(request, code, data); }};
}

void Attempts::end(const std::string& request, int code, const engine::Json* data)
{
    Attempt& attempt = unanswered_[request];
    const ReplyCallback reply = std::exchange(attempt.reply, {});
    attempt.isUnderWay = false;
    if (code != ReplyCode::Failed && code != ReplyCode::NoResponse) answered_ = unanswered_.extract(request);
    if (reply) reply(code, data);
    // The reply may have logged her out.
    getInstance()->answered_ = {};
}

void Attempts::keepUnanswered()
{
    if (answered_) unanswered_.insert(std::move(answered_));
}
