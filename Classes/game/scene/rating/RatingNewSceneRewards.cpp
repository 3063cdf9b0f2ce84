/*
 * Shows what a level brought and then a chain of dialogs, one after the other, until the buttons
 * appear. showAward opens the award dialog, whose end leads through showHelp, showLimitTask and
 * showTimedGift to showBtn. Each link that has nothing to show calls the next one directly, so the
 * chain must not be left without such a call, or the buttons would come only by a tap. A makeover
 * skips the links between. The stage_ shared with the rest of the scene keeps showBtn from running
 * twice.
 */
#include "Classes/game/scene/rating/RatingNewScene.h"

#include "Classes/common/Pending.h"
#include "Classes/common/dialogs/RatingAwardDialog.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/dressup/SuggestionDialog.h"
#include "Classes/game/scene/purchases/LimitTimeGiftDialog.h"
#include "Classes/game/scene/rating/Experience.h"
#include "Classes/game/scene/tasks/LimitTaskView.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/purchases/LimitTimeRewardHelper.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Whoever has trouble with a level is offered a package for it. The server remembers since when.
void countForPackage(int levelId, ScoreRank rank)
{
    IapGiftPackageManager& packages = *IapGiftPackageManager::getInstance();
    // The server is told only when the manager reports true for this result.
    if (packages.addTaskIapGiftPkgPlane(levelId, 1, rank))
        NetworkDataHelper::setIapGiftPackageActive(packages.getIapTaskGiftPkgItemByTaskId(levelId)->id);
}

} // namespace

void RatingNewScene::showAward()
{
    countForPackage(result_.levelId, result_.score.rank);
    std::vector<ItemCount> rewards;
    for (const EarnedItem& item : result_.rewardItems) rewards.push_back({item.itemId, item.count});
    // A level that pays no gold gets no entry for it, rather than one with 0.
    if (result_.gold > 0) rewards.push_back({ItemId::Gold, result_.gold});
    RatingAwardDialog::showView(rewards, result_.expGained,
                                whileShown([this] { isMakeover() ? showBtn() : showHelp(); }), this);
    // Not part of the chain: the popup is opened beside the award dialog, and nothing here waits
    // for it.
    if (!isMakeover() && result_.newMaxStamina > 0) showLevelUp();
}

void RatingNewScene::showLevelUp()
{
    const int experience = ItemDataManager::getInstance()->getItemCountById(ItemId::Experience);
    // The popup starts from the experience before this level. The owned count already contains the
    // gain, so 1200 owned with 50 gained gives 1150.
    Experience* popup = Experience::create(experience - result_.expGained);
    if (!popup) return;
    addChild(popup, Experience::ZOrder);
    runActionDelay(0.3f, [popup] { popup->show(); });
}

// The package that weak results have opened, or else advice.
void RatingNewScene::showHelp()
{
    const IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getOfferedTaskGiftPkg(result_.levelId);
    // Without a package, or when its dialog doesn't come about, the code goes on to the advice
    // below.
    if (TipDialog* offer = package ? showGiftPackageBuyDialog(package->id, this) : nullptr)
        return offer->setOnDialogCloseByTipModalDialog(whileShown([this](ZvModalDialog*) { showLimitTask(); }));
    // Advice is for rank C and below, on a real level (id above 0) that isn't a world boss.
    const bool isWeak = result_.score.rank <= ScoreRank::C && result_.levelId > 0 && !isWorldBoss();
    if (!isWeak) return showLimitTask();
    // When it is light again.
    runActionDelay(0.3f, [this] { showSuggestionDialog(); });
}

// For the next try.
void RatingNewScene::showSuggestionDialog()
{
    TipDialog* dialog = createSuggestionDialog(result_.levelId, this);
    // No advice for this level: the chain goes on as if the dialog had been closed.
    if (!dialog) return showLimitTask();
    dialog->show(this);
    dialog->setOnDialogCloseByTipModalDialog(whileShown([this](ZvModalDialog*) { showLimitTask(); }));
}

// One that this result has completed.
void RatingNewScene::showLimitTask()
{
    const int task = LimitTaskModel::getInstance()->getCompleteTask(result_.levelId);
    // 0 or less means that no task was completed by this level.
    if (task <= 0) return showTimedGift();
    LimitTaskView::showView(this, task, whileShown([this] { showTimedGift(); }));
}

void RatingNewScene::showTimedGift()
{
    // Event tasks get no timed gift, and LimitTimeRewardHelper isn't even asked about them.
    const int gift =
        TaskConfigHelper::isEventTask(result_.levelId) ? 0 : LimitTimeRewardHelper::offerAfterLevel(result_.levelId);
    if (gift == 0) return showBtn();
    runActionDelay(0.01f, [this, gift] { openLimitTimeGiftDialog(this, gift, whileShown([this] { showBtn(); })); });
}

void RatingNewScene::showBtn()
{
    // The end of the dialogs and a tap can both arrive here; whoever comes second finds the stage
    // already reached.
    if (stage_ >= ShowsButtons) return;
    stage_ = ShowsButtons;
    pending::showGuideTarget("RatingNewScene", this);
    auto* buttons = need<QzLayer>("rating002");
    buttons->setVisible(true);
    // Taps are ignored until the fade is over and the stage becomes Done.
    buttons->runAction(act::sequence({act::fadeIn(0.5f), act::call([this] { stage_ = Done; })}));
    need<QzSprite>("tap_to_continue")
        ->runAction(act::repeatForever(act::sequence({act::ease(act::scaleTo(0.7f, 1.06f), Easing::SineInOut),
                                                      act::ease(act::scaleTo(0.7f, 1), Easing::SineInOut)})));
}
