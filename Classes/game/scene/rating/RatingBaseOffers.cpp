/*
 * Leads through the dialogs that may follow the rewards, in a fixed order: package, advice,
 * limited task, timed gift, prize wheel. Each step either shows its dialog and goes on when that
 * closes, or passes straight to the step after it. The caller's next is handed down the whole
 * chain and runs at its end, so a new step has to pass it on or the scene won't continue.
 * wasHeldUp_ notes that one of the first three steps had its turn, and the wheel then stays away.
 */
#include "Classes/game/scene/rating/RatingBase.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/dressup/SuggestionDialog.h"
#include "Classes/game/scene/purchases/LimitTimeGiftDialog.h"
#include "Classes/game/scene/tasks/LimitTaskView.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/draws/WheelDeals.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/purchases/LimitTimeRewardHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"

// The server remembers since when it is offered.
void RatingBase::countForPackage()
{
    IapGiftPackageManager& packages = *IapGiftPackageManager::getInstance();
    // The server is told only when the manager answers true, and it gets the package's id, not the
    // level's.
    if (packages.addTaskIapGiftPkgPlane(result_.levelId, 1, result_.score.rank))
        NetworkDataHelper::setIapGiftPackageActive(packages.getIapTaskGiftPkgItemByTaskId(result_.levelId)->id);
}

void RatingBase::showRewardDialog(Advice advice, Next next)
{
    const IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getOfferedTaskGiftPkg(result_.levelId);
    TipDialog* offer = package ? showGiftPackageBuyDialog(package->id, this) : nullptr;
    if (!offer) return showSuggestionDialog(std::move(next));
    wasHeldUp_ = true;
    offer->setOnDialogCloseByTipModalDialog(whileShown([this, advice, next](ZvModalDialog*) {
        // The advice matters only here, after a package was shown: UnlessOffered then skips the
        // suggestion, Always shows it as well. Without a package the suggestion step comes in
        // either case.
        if (advice == Advice::Always)
            showSuggestionDialog(next);
        else
            showLimitTask(next);
    }));
}

// For the next try.
void RatingBase::showSuggestionDialog(Next next)
{
    // C and everything below it is weak, a failure included. A result without a level has nothing
    // to advise on.
    const bool isWeak = result_.score.rank <= ScoreRank::C && result_.levelId > 0 && !isWorldBoss();
    if (!isWeak) return showLimitTask(std::move(next));
    // Set before the dialog is made, so a weak result keeps the wheel away even when no dialog
    // comes of it.
    wasHeldUp_ = true;
    constexpr float untilItIsLightAgain = 0.3f;
    runActionDelay(untilItIsLightAgain, [this, next] {
        TipDialog* dialog = createSuggestionDialog(result_.levelId, this);
        if (!dialog) return showLimitTask(next);
        dialog->show(this);
        dialog->setOnDialogCloseByTipModalDialog(whileShown([this, next](ZvModalDialog*) { showLimitTask(next); }));
    });
}

void RatingBase::showLimitTask(Next next)
{
    const int task = LimitTaskModel::getInstance()->getCompleteTask(result_.levelId);
    if (task <= 0) return showLimitTimeRewardDialog(std::move(next));
    wasHeldUp_ = true;
    LimitTaskView::showView(this, task, whileShown([this, next] { showLimitTimeRewardDialog(next); }));
}

void RatingBase::showLimitTimeRewardDialog(Next next)
{
    // Event levels count as having no gift, and the helper isn't asked about them.
    const int gift =
        TaskConfigHelper::isEventTask(result_.levelId) ? 0 : LimitTimeRewardHelper::offerAfterLevel(result_.levelId);
    if (gift == 0) return offerPrizeWheel(std::move(next));
    // The gift's dialog gets next itself, so the wheel is reached only when there is no gift. That
    // is why wasHeldUp_ isn't set here.
    runActionDelay(0.01f, [this, gift, next] { openLimitTimeGiftDialog(this, gift, whileShown(next)); });
}

// Every few hours, when a spin waits and nothing else has come. Nobody who wants no advertisements is asked.
void RatingBase::offerPrizeWheel(Next next)
{
    constexpr int WheelOffer = 2103;
    DataManager* data = DataManager::getInstance();
    const int now = ScheduleManager::getServerTime();
    const bool isTime = isPrizeWheelOpen() && isSpinLeft() && now >= data->getNextAdsSpinDrawPupupTime() &&
                        GdprManager::getInstance()->functionIsOpen(GdprFunction::Advertising);
    // Whatever speaks against the offer, next must still run, or the result would stop here.
    if (!isTime || wasHeldUp_ || isWorldBoss() || GuideModel::getInstance()->isRunning()) return next();

    PopupDialog* offer = CommonGameDialog::createCommonTipsDialog(
        WheelOffer, this,
        [this](TipDialog*) {
            BrightmereHelper::trackSingleEvent("ads", {"0", "1", "2", "", ""});
            openScene(GameNumber::FreeSpin);
        },
        [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); });
    if (!offer) return next();
    // Written once the dialog exists, whatever she answers: declining also starts the wait, while
    // a dialog that couldn't be made doesn't.
    data->setNextAdsSpinDrawPupupTime(now + AdsLotteryHelper::getShowDialogCds("1"));
    offer->show(this);
    offer->setClickOutsideCloseByTipModalDialog(true);
    offer->setOnDialogCloseByTipModalDialog(whileShown([next](ZvModalDialog*) { next(); }));
}
