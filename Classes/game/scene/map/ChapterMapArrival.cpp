#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/common/Common.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "framework/bridge/QzUtils.h"

namespace {

enum EnterType { Visit = 0, LevelCleared = 1, OpenLevel = 2, Login = 3, FromDailyGoal = 4, FromReturnTask = 9 };
constexpr int RatingZ = 3010;

} // namespace

// --- consent ---

void ChapterMap::checkToSetGdpr()
{
    const std::function<void()> start = whileShown([this] {
        menu_->refreshSideButtons();
        PBase::changeToExecuteEnterCommon();
    });
    GdprManager* consent = GdprManager::getInstance();
    if (consent->getGdprState() != GdprState::Undecided) return start();

    showCoverLayer(true);
    consent->getUserStateToServer(whileShown([this, consent, start](int isInside) {
        hideCoverLayer();
        if (isInside == 1) return openGDPRDialog(this, GDPRPageType::First, start);
        if (isInside != 0) return CommonGameDialog::showNetRetryDialog(this, [this] { checkToSetGdpr(); });
        consent->setGdprState(GdprState::NotRequired);
        consent->functionAllOpen();
        consent->saveToUserDefault();
        start();
    }));
}

// --- the command ---

void ChapterMap::executeEnterCommand()
{
    auto* command = commandAs<ChapterMapCommand>(enterCommand());
    if (!command) return;
    ScheduleManager::getInstance()->firstRequest();
    PBase::executeEnterCommand();
    popups_.clear();
    const ChapterMapFields arrival = *command;
    command->enterType = Visit; // coming back is a plain visit
    if (arrival.enterType == OpenLevel) return showLevelSummaryByLevel(arrival.argument);
    queuePopups(arrival);
    showPopupQueue();
}

void ChapterMap::queuePopups(const ChapterMapFields& command)
{
    switch (command.enterType) {
    case LevelCleared:
        DataManager::getInstance()->setTaskFirstCleared(0);
        if (!DataManager::getInstance()->isOnetimeRewardReady(command.argument)) break;
        return popups_.push_back([this, level = command.argument](std::function<void()> next) {
            showLevelRewardDialog(level, std::move(next));
        });
    case Visit:
        if (askForRating()) return;
        break;
    case Login:
    case FromDailyGoal:
    case FromReturnTask:
        break;
    default: // back from an offer or an event: the player has seen enough
        return;
    }
    popups_.push_back([this](std::function<void()> next) { showCongratNotice(std::move(next)); });
}

// Once in each chapter but the first, while the next one is still ahead.
bool ChapterMap::askForRating()
{
    DataManager* data = DataManager::getInstance();
    const GameManager* game = GameManager::getInstance();
    if (chapter_ <= 1 || game->isPassChapterTask(chapter_ * 100 + 101) || game->summaryData.gradeFlag != 0 ||
        data->isPopupeIRateDialogByChapterId(chapter_))
        return false;
    const CommonTemplate* page = CommonTemplate::find("Google:THIS_APP_STORE_URL");
    if (chapter_ == 2)
        QzUtils::firstTimeRating("", "", page ? page->Value : "");
    else
        showIRateDialog(RatingZ);
    data->setIRateDialogPopupedChapterId(chapter_);
    return true;
}

// --- popups ---

void ChapterMap::showPopupQueue()
{
    if (popups_.empty()) return;
    const Popup popup = popups_.front();
    popups_.pop_front();
    popup(whileShown([this] { showPopupQueue(); }));
}

void ChapterMap::showCongratNotice(std::function<void()> onFinished)
{
    std::vector<CongratNotice> notices;
    for (const int step : AchievementManager::getInstance()->getAllCanShowAchievement())
        notices.push_back({CongratNoticeType::Achievement, step});
    ItemDataManager* items = ItemDataManager::getInstance();
    for (const OutfitBase* outfit : items->getAllCanGetRewardOutfitByPage(0, false))
        if (!outfit->isTipsShown) notices.push_back({CongratNoticeType::Outfit, outfit->id});
    if (!notices.empty()) return showCongratNoticeDialog(notices, 0, std::move(onFinished));
    if (onFinished) onFinished();
}
