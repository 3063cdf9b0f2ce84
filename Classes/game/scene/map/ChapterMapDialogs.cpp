/*
 * Opens the map's dialogs and passes on what should happen after them. A caller that has more to
 * show hands over a Next, which usually goes to goOnAfter along with the dialog. That holds for a
 * dialog that didn't open too, so that a row of popups doesn't stop at it. showGiftPushDialog
 * differs: it reports failure and leaves going on to its caller. The survey, the bulletin and the
 * gift dialog are kept in fields for later calls.
 */
#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/map/AgeSurveyDialog.h"
#include "Classes/game/scene/map/BulletinSystem.h"
#include "Classes/game/scene/map/ChapterChooseDialog.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/scene/map/ChapterTaskDialog.h"
#include "Classes/game/scene/map/ChristmasActivityDialog.h"
#include "Classes/game/scene/purchases/FirstChargeDialog.h"
#include "Classes/game/scene/purchases/GiftPushDialog.h"
#include "Classes/game/scene/returns/ReturnTaskDialog.h"
#include "Classes/game/scene/tasks/DailyGoalTask.h"
#include "Classes/game/scene/tasks/DailyTaskDialog.h"
#include "Classes/game/scene/tasks/LimitTaskView.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "events/ActivityHelper.h"
#include "events/ActivityPages.h"
#include "events/dialog/ActivityDialog.h"

void ChapterMap::showActivityDialog() { openScene(GameNumber::ActivityListScene, ActivityListCommand::create()); }

void ChapterMap::showChapterTaskDialog() { openChapterTaskDialog(this, chapter_); }

void ChapterMap::showCommunity() { menu_->onKTPlayButtonClick(); }

void ChapterMap::showChapterChooseDialog()
{
    openChapterChooseDialog(this, ChapterConfigHelper::isAdvancedChapter(chapter_),
                            [this](int chapter) { goToChapter(chapter); });
}

void ChapterMap::showAgeSurveyDialog()
{
    // A survey that was opened before is shown again, not built a second time.
    if (ageSurvey_)
        ageSurvey_->showByTipModalDialog();
    else
        ageSurvey_ = openAgeSurveyDialog(this, [this] { menu_->refreshSideButtons(); });
}

void ChapterMap::showBulletinSystemDialog()
{
    if (bulletin_) return bulletin_->showByTipModalDialog();
    bulletin_ = BulletinSystem::create(this, "", "");
    // If creation failed the field stays null, and the next call tries again.
    if (bulletin_) bulletin_->show(this, TipDialog::ZOrder, false);
}

// --- tasks ---

void ChapterMap::showDailyTaskDialog(int tab, Next next)
{
    // Any number but that of the sign-in page leads to the daily page, so an unknown tab still
    // opens something.
    const DailyTaskPage page =
        DailyTaskPage{tab} == DailyTaskPage::SignIn ? DailyTaskPage::SignIn : DailyTaskPage::Daily;
    goOnAfter(DailyTaskDialog::showView(this, page), std::move(next));
}

void ChapterMap::showDailyGoalTaskDialog(int day, Next next)
{
    goOnAfter(openDailyGoalTask(this, day), std::move(next));
}

void ChapterMap::showLimitTaskView(int taskId, Next next) { LimitTaskView::showView(this, taskId, std::move(next)); }

// --- offers ---

bool ChapterMap::showGiftPushDialog(int packageId, bool taskMode, Next next, int pageKind)
{
    // On false nothing was shown and next will not be called. giftPush_ is set after reload
    // succeeded, so a failed attempt leaves the earlier value in place.
    GiftPushDialog* dialog = GiftPushDialog::create(this);
    if (!dialog || !dialog->reload(packageId, taskMode, pageKind)) return false;
    giftPush_ = dialog;
    dialog->show(this);
    dialog->setOnDialogCloseByTipModalDialog([this, dialog, next = std::move(next)](ZvModalDialog*) {
        dialog->sendCloseBM();
        goOnSoon(next);
    });
    return true;
}

void ChapterMap::onBuyedGiftPackageEnd(int result, int goodsId, int)
{
    // A purchase can end without this dialog ever having been opened. The buttons are refreshed
    // whatever the result was.
    if (giftPush_) giftPush_->onBuyedGiftPackageEnd(result, goodsId);
    menu_->refreshSideButtons();
}

void ChapterMap::showFirstChargeDialog(Next next)
{
    // The callback takes a copy of next, because the original is still needed below if the dialog
    // doesn't open.
    if (!FirstChargeModel::getInstance()->isOpenedFirstCharge() ||
        !openFirstChargeDialog(this, [this, next] { goOnSoon(next); }))
        goOnAfter(nullptr, std::move(next));
}

// --- events ---

void ChapterMap::showReturnTaskDialog(int day, Next next)
{
    goOnAfter(openReturnTaskDialog(this, day), std::move(next));
}

// If she turns to her tasks, they come before whatever is next.
void ChapterMap::showReturnTaskTips(Next next)
{
    // Shared by two callbacks, of which one may use it. Turning to the tasks takes next out and
    // hands it to the task dialog, so goOn finds it empty when the tips close. Closing the tips
    // without that runs it from goOn.
    const auto rest = std::make_shared<Next>(std::move(next));
    const auto goOn = [rest] {
        if (const Next next = std::exchange(*rest, {})) next();
    };
    goOnAfter(openReturnTaskTipsDialog(this, [this, rest] { showReturnTaskDialog(1, std::exchange(*rest, {})); }),
              goOn);
}

void ChapterMap::showChristmasActivityDialog(Next next)
{
    goOnAfter(openChristmasActivityDialog(this, 1), std::move(next));
}

void ChapterMap::showEventDialog(int event, Next next)
{
    // An event that is closed or has no page over the map gives a null dialog, and next is passed
    // on all the same.
    const bool shows = ActivityHelper::isOpen(event) && hasPageOverMap(event);
    goOnAfter(shows ? ActivityDialog::open(this, event) : nullptr, std::move(next));
}
