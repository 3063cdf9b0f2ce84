/*
 * Answers questions about draws, cards and the shop by comparing stored times with the server's
 * clock. No timer runs here: isCanDraw() itself refills the counts when their time has come, so
 * asking it can change the state.
 */
#include "Classes/game/util/state/PlayerData.h"

#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"

namespace {

constexpr int Day = 24 * 3600;
const std::string PrizeWheel = "1"; // among the places for videos

int now() { return ScheduleManager::getServerTime(); }

} // namespace

void PlayerData::setClothesSet(const ClothesSet& outfit)
{
    const int shape = clothesSet.modelChangeId;
    clothesSet = outfit;
    clothesSet.modelChangeId = shape;
}

bool AdsDrawStatus::isCanDraw()
{
    // The day's count is looked at first, so a used-up day can't open another batch.
    if (dailyTimes <= 0) {
        if (now() < nextDailyTime) return false;
        dailyTimes = AdsLotteryHelper::getDailyLimitTimes(PrizeWheel);
        playTimes = AdsLotteryHelper::getOneTimePlayTimes(PrizeWheel);
        // Counted on from the old time and not from now, which keeps the hour of the change.
        nextDailyTime += Day;
        return true;
    }
    if (playTimes > 0) return true;
    if (now() < nextPlayTime) return false;
    playTimes = AdsLotteryHelper::getOneTimePlayTimes(PrizeWheel);
    nextPlayTime += AdsLotteryHelper::getPlayCds(PrizeWheel);
    return true;
}

int AdsDrawStatus::getNextRefrishTime() const
{
    if (dailyTimes <= 0) return nextDailyTime;
    return playTimes <= 0 ? nextPlayTime : 0;
}

void AdsDrawStatus::startDay(int time)
{
    playTimes = AdsLotteryHelper::getOneTimePlayTimes(PrizeWheel);
    dailyTimes = AdsLotteryHelper::getDailyLimitTimes(PrizeWheel);
    nextDailyTime = time + Day;
}

void MonthlyCardData::onBuyMonthlyCard(int kind, int days)
{
    // One that has ended begins anew.
    const int start = isOpen(kind) ? cards[kind] : ScheduleManager::getInstance()->getPrevDailyUpdateTime();
    // A running card with 3 days left that gets 30 more ends in 33 days.
    cards[kind] = start + days * Day;
}

bool MonthlyCardData::isOpen(int kind) const
{
    const auto card = cards.find(kind);
    // The final second still counts as open.
    return card != cards.end() && card->second >= now();
}

int MonthlyCardData::getCD(int kind) const
{
    const auto card = cards.find(kind);
    return card == cards.end() ? -1 : card->second - now();
}

int MysteryShopData::getNextRefrshCD()
{
    // One second ago makes the first answer -1, so a refresh is due at once.
    if (nextRefreshTime == 0) nextRefreshTime = now() - 1;
    return nextRefreshTime - now();
}
