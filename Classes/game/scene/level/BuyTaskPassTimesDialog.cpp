/*
 * Sells further rounds of a level for today. offerTaskPassTimes opens either the purchase dialog
 * or a notice that nothing more is to be had, depending on canBuyTaskPassTimes. In the dialog, a
 * tap checks the level and the price once more; then an event level with an activity goes through
 * ActivityModel, and everything else through makeDeal, which gets a function that books the new
 * counts. Both the check beforehand and the price rest on boughtToday, so that count has to be
 * kept up by the booking.
 */
#include "Classes/game/scene/level/BuyTaskPassTimesDialog.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"
#include "config/tables/Levels.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityModel.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int PopupZ = 3001;
constexpr int CancelButton = 40040, BuyButton = 40039;
constexpr int AdvancedLevelPrices = 1, EventLevelPrices = 3, OfEvent = 5; // lists of StepChargeTemplate
constexpr int SpentOnRounds = 5;                                          // for analytics

// Event levels share one count.
int boughtToday(int levelId, int activityId)
{
    if (activityId > 0 || TaskConfigHelper::isEventTask(levelId)) return ActivityModel::getInstance()->chapterBuyNum;
    return valueOr(GameManager::getInstance()->summaryData.taskBuyPassTimes, levelId);
}

// By which rounds are counted and priced; 0 is what goes with the level.
int purchaseType(int activityId) { return activityId > 0 ? OfEvent : 0; }

class BuyTaskPassTimesDialog : public TipDialog {
public:
    bool init(PBase* scene, int levelId, int activityId)
    {
        if (!TipDialog::init("game/json/UI/System/level/daily_buy_popup.json", scene)) return false;
        levelId_ = levelId;
        activityId_ = activityId;
        // Remembered for buyTaskPassTimes, which compares it with the passes left at the moment of
        // the tap.
        passesBefore_ = passesLeft();
        showLayoutTexts();
        write("title_text_label", TextHelper::translateEntryById(isEventLevel() ? "400013" : "807001"));
        write("text_label", TextHelper::fillIn(isEventLevel() ? "400012" : "1155",
                                               {{"<level>", TextHelper::getTaskLevelText(levelId)}}));
        const ItemCount cost = price();
        PBase::initItemIcon(need<QzSprite>("model_icon"), cost.itemId);
        write("model_count", std::to_string(cost.count));
        write("daily_time_count", "+" + std::to_string(rounds()));

        initButton(false, CancelButton);
        initButton(true, BuyButton);
        // canClick holds back a second tap that follows too quickly, so that one purchase isn't
        // sent twice.
        setOnYesButtonCallBack([this](TipDialog*) {
            if (QzUtils::canClick("BuyTaskPassTimes", 1000)) buyTaskPassTimes();
        });
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        // sendChapterBuyTimes gets no callback from this dialog, so after that kind of purchase
        // the closing hangs on this event.
        listen("EVENT_BUY_AC_CD", [this](Event&) { closeDialog(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
    bool isEventLevel() const { return TaskConfigHelper::isEventTask(levelId_); }
    int passesLeft() const { return GameManager::getInstance()->summaryData.getTaskFreePassTimes(levelId_); }
    // The same number is promised as "+N" in the dialog and booked after the purchase.
    int rounds() const
    {
        constexpr int ForEventLevels = 1205;
        return isEventLevel() ? ParaConfigTemplate::get(ForEventLevels).para
                              : LevelScoreTemplate::get(levelId_).limitTimes;
    }

    // Prices go by the number of the purchase: after two today, this asks for the price of the
    // third. Where there is none the cost is empty, which canBuyTaskPassTimes rules out before the
    // dialog opens.
    ItemCount price() const
    {
        const int number = boughtToday(levelId_, activityId_) + 1;
        return TaskConfigHelper::getTaskBuyPriceByTimes(number, levelId_, purchaseType(activityId_))
            .value_or(ItemCount());
    }

    void buyTaskPassTimes()
    {
        // Nobody pays for what a new day has brought meanwhile.
        if (passesLeft() > passesBefore_ || !isLevelStillOpen(ownerScene, levelId_)) return closeDialog();
        // Worked out again rather than kept from init, as the count of purchases may have changed
        // while the dialog was open.
        const ItemCount cost = price();
        if (owned(cost.itemId) < cost.count) return LevelSweep::showShortage(ownerScene, cost.itemId, levelId_);
        if (activityId_ > 0 && isEventLevel()) return ActivityModel::getInstance()->sendChapterBuyTimes(activityId_);
        // Copies, so that sending and booking don't need the dialog, which may be gone when the
        // reply comes. The number is fixed before booking raises the count.
        const int level = levelId_, number = boughtToday(levelId_, activityId_) + 1;
        // Names the price list outright, whereas purchaseType passes 0 and leaves the choice to
        // the level.
        const int type = activityId_ > 0 ? OfEvent : isEventLevel() ? EventLevelPrices : AdvancedLevelPrices;
        const auto book = [level, rounds = rounds()](const Json&, Receipt&) {
            SummaryData& summary = GameManager::getInstance()->summaryData;
            // Counted by level for event levels too, although boughtToday reads chapterBuyNum for
            // those.
            ++summary.taskBuyPassTimes[level];
            if (TaskConfigHelper::isEventTask(level)) {
                ++ActivityModel::getInstance()->chapterBuyNum;
                // The event's rounds are added to what is left, so 2 left and 5 bought make 7.
                // Other levels are set to the number bought.
                ActivityModel::getInstance()->chapterLastNum += rounds;
            } else {
                summary.taskFreePassTimes[level] = rounds;
            }
        };
        makeDeal({.send = [=](ReplyCallback reply) { NetworkDataHelper::buyDailyPass(level, number, type, reply); },
                  .error = GameErrorCode::BuyFastPass,
                  .price = {cost},
                  .onRefused = sayIfSoldOut,
                  .costsKey = "",
                  .book = book,
                  .destination = SpentOnRounds,
                  .report = announcing("EVENT_BUYTASKPASSTIMES"),
                  .onGranted = whileShown([this](const Receipt&) { closeDialog(); })});
    }

    // Returns true only for a code that it has reported itself. For 9, and for zero or less, it
    // shows nothing and returns false.
    static bool sayIfSoldOut(int code, const Json*)
    {
        constexpr int Refused = 9;
        if (code <= 0 || code == Refused) return false;
        Events::get().dispatch("EVENT_SHOW_ERROR_TIPS",
                               ErrorTip{TextHelper::translateEntryById("1176"), GameErrorCode::BuyFastPass, code});
        return true;
    }

    int levelId_ = 0, activityId_ = 0;
    int passesBefore_ = 0; // when she was asked
};

} // namespace

bool canBuyTaskPassTimes(int levelId, int activityId)
{
    const int bought = boughtToday(levelId, activityId), type = purchaseType(activityId);
    // Both have to hold: with a limit of 3 and 2 bought, a price for the third purchase must exist
    // as well; with 3 bought the answer is no.
    return bought < TaskConfigHelper::getMaxBuyCount(levelId, type) &&
           TaskConfigHelper::getTaskBuyPriceByTimes(bought + 1, levelId, type);
}

void offerTaskPassTimes(PBase* scene, int levelId, int activityId)
{
    constexpr int NoMoreToday = 1001;
    if (!isLevelStillOpen(scene, levelId)) return;
    TipDialog* dialog = nullptr;
    if (canBuyTaskPassTimes(levelId, activityId))
        dialog = engine::create<BuyTaskPassTimesDialog>(scene, levelId, activityId);
    else
        dialog = CommonGameDialog::createCommonTipsDialog(NoMoreToday, scene);
    // Creating either dialog can fail, and then nothing is shown.
    if (!dialog) return;
    dialog->show(scene, PopupZ);
    dialog->setClickOutsideCloseByTipModalDialog(true);
}
