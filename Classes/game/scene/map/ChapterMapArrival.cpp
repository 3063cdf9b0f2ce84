/*
 * Takes the player from arrival on the map to the first popup. The consent question comes first,
 * and the guides start once it is settled. After that executeEnterCommand reads how the map was
 * entered and fills popups_, which showPopupQueue then works through. The queue methods append in
 * the order in which they are called, so moving a call changes what is met first. Marks kept in
 * DataManager stop a popup meant for one day, one chapter or one return from coming again.
 */
#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/Common.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/scene/purchases/GiftPushDialog.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "config/tables/General.h"
#include "engine/data/Value.h"
#include "events/ActivityHelper.h"
#include "framework/bridge/QzUtils.h"

namespace {

using enum ChapterMapFields::EnterType;
constexpr int TaskTab = 1, SignInTab = 2;
constexpr int RatingZ = 3010, SeasonEventParameter = 403;
constexpr char LastDailyPopups[] = "ShowEnterGameDialog";

// Compares day numbers and not elapsed time, so a few minutes across the boundary of a day are
// enough. No stored time counts as a new day, and a server time earlier than the stored one gives
// false. Nothing is written here, so asking twice gives the same answer until queueDailyPopups
// stores the time.
bool isFirstTimeToday()
{
    std::string last;
    DataManager::getInstance()->getLocalTabelValueForKey(LastDailyPopups, last);
    return last.empty() ||
           ScheduleManager::dayOf(ScheduleManager::getServerTime()) > ScheduleManager::dayOf(leadingInt(last));
}

} // namespace

// --- consent ---

void ChapterMap::checkToSetGdpr()
{
    // Shared by the three ways past the consent question: a state that is decided already, the end
    // of the dialog, and the server's answer 0. The guides start before the enter step because
    // executeEnterCommand gives up while a guide is running.
    const std::function<void()> start = whileShown([this] {
        menu_->refreshSideButtons();
        startGuides();
        PBase::changeToExecuteEnterCommon();
    });
    GdprManager* consent = GdprManager::getInstance();
    if (consent->getGdprState() != GdprState::Undecided) return start();

    // The reply hides the cover before it looks at the answer, so no branch can leave the map
    // covered. A retry runs the whole method again and shows the cover anew.
    showCoverLayer(true);
    consent->getUserStateToServer(whileShown([this, consent, start](int isInside) {
        hideCoverLayer();
        // With 1 the dialog gets start and decides when it runs. Any answer but 0 and 1 counts as
        // a failed request: the state stays Undecided and start waits for a retry.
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
    // When this returns early the command keeps its enterType, so a later call still finds the
    // real reason for the arrival.
    auto* command = commandAs<ChapterMapCommand>(enterCommand());
    if (!command || GuideModel::getInstance()->isRunning()) return;
    ScheduleManager::getInstance()->firstRequest();
    PBase::executeEnterCommand();
    popups_.clear();
    // Copied before the reset, because queuePopups needs the original type. Without the reset a
    // later entry with the same command would handle a cleared level a second time.
    const ChapterMapFields arrival = *command;
    command->enterType = Visit; // coming back is a plain visit
    // This entry carries 1 and ignores the saved popup state, unlike the one from
    // queueFirstRecharge, which carries 0.
    if (arrival.enterType == FromStore && arrival.argument == 1) popups_.emplace_back(MapPopup::FirstRecharge, 1);
    // After a level it has a place of its own, and under a level's dialog nobody would see it.
    if (arrival.enterType != LevelCleared && arrival.enterType != FromStore && arrival.enterType != OpenLevel)
        queueFirstRecharge();
    // The greeting shows the queue itself when it is over, so the popups of this arrival are left
    // out. After a Login that includes the daily ones, and the day's mark stays unwritten.
    if (welcomeBack()) return;
    queuePopups(arrival);
    showPopupQueue();
}

// What the argument means depends on the type: a whole task id for OpenLevel, a package id for
// WithLevelPackage, an event for FromEvent. OpenLevel shows its summary at once and adds nothing
// to the queue.
void ChapterMap::queuePopups(const ChapterMapFields& command)
{
    const int argument = command.argument;
    const auto queue = [this](MapPopup kind, int id = 0) { popups_.emplace_back(kind, id); };
    switch (command.enterType) {
    case Visit:
        // True means that a rating was asked for, and then this visit brings no congratulations.
        if (!askForRating()) queue(MapPopup::Congratulations);
        return;
    case LevelCleared:
        return queueLevelPopups(argument);
    case OpenLevel:
        return showLevelSummaryByLevel(argument);
    case Login:
        if (isFirstTimeToday()) queueDailyPopups();
        // Stands outside the daily check, so the sign-in tab comes at each Login for as long as a
        // reward is waiting.
        if (GameManager::getInstance()->summaryData.isSignInRewardAvail()) queue(MapPopup::DailyTasks, SignInTab);
        return queue(MapPopup::Congratulations);
    case FromDailyGoal:
        // Drops the last two digits: 305 gives 3, which becomes the id of the entry.
        queue(MapPopup::DailyGoals, argument / 100);
        return queue(MapPopup::Congratulations);
    case WithLevelPackage:
        return queue(MapPopup::LevelPackage, argument);
    case FromEvent:
        return queue(MapPopup::Event, argument);
    case FromDailyTask:
        return queue(MapPopup::DailyTasks, TaskTab);
    case FromReturnTask:
        queue(MapPopup::ReturnTasks, argument / 100);
        return queue(MapPopup::Congratulations);
    case FromStore:
        // Argument 1 was queued in executeEnterCommand already. The day's mark is read but not
        // written, so a later Login on the same day still gets its daily popups.
        if (argument != 1 && isFirstTimeToday()) queue(MapPopup::FirstRecharge);
        return;
    }
}

void ChapterMap::queueLevelPopups(int level)
{
    DataManager::getInstance()->setTaskFirstCleared(0);
    if (DataManager::getInstance()->isOnetimeRewardReady(level)) popups_.emplace_back(MapPopup::LevelReward, level);
    queueFirstRecharge();
    if (const auto package = IapGiftPackageManager::getInstance()->isActivateTaskGiftPush(level))
        popups_.emplace_back(MapPopup::LevelPackage, *package);
    if (const int task = LimitTaskModel::getInstance()->getNewTask(level); task > 0) {
        popups_.emplace_back(MapPopup::LimitedTask, task);
        BrightmereHelper::trackSingleEvent("flashTask", {std::to_string(task), "0"});
    }
    // popups_ was cleared on entry and a cleared level adds nothing before this method, so empty
    // means that none of the steps above had anything to show.
    if (popups_.empty()) popups_.emplace_back(MapPopup::Congratulations, 0);
}

void ChapterMap::queueDailyPopups()
{
    if (FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::SeasonalEvents) &&
        ActivityHelper::isOpen(ParaConfigTemplate::get(SeasonEventParameter).para))
        popups_.emplace_back(MapPopup::Season, 0);
    // However many packages are pushed, the first one alone is queued.
    if (FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::GiftPackages))
        if (const auto pushed = GiftPushDialog::getShowGiftPushItems(true); !pushed.empty())
            popups_.emplace_back(MapPopup::Package, pushed.front()->id);
    // Written even if neither popup was queued, so the day counts as used from here on.
    DataManager::getInstance()->setLocalTabelValueForKey(LastDailyPopups, ScheduleManager::getServerTime());
}

// It comes by itself only once.
void ChapterMap::queueFirstRecharge()
{
    // Id 0 belongs to the popup that comes unasked. Its state is saved when it is queued, not when
    // it is shown, so a second call adds nothing.
    constexpr int kind = static_cast<int>(MapPopup::FirstRecharge);
    DataManager* data = DataManager::getInstance();
    if (!FirstChargeModel::getInstance()->isOpenedFirstCharge() || data->isPopuped(kind, 0)) return;
    data->savePopupState(kind, 0);
    popups_.emplace_back(MapPopup::FirstRecharge, 0);
}

// Once for each return of a player who was away. What is queued already comes after it.
bool ChapterMap::welcomeBack()
{
    ReturnTaskData& welcome = GameManager::getInstance()->activityData.getReturnTaskData();
    if (!welcome.isOpen()) return false;
    // The start time is part of the key, so a later return with another start time finds no mark
    // and is greeted again.
    const std::string key = "ReturnTask_" + std::to_string(welcome.startTime);
    std::string seen;
    DataManager::getInstance()->getLocalTabelValueForKey(key, seen);
    if (!seen.empty()) return false;
    showReturnTaskTips(whileShown([this] { showPopupQueue(); }));
    DataManager::getInstance()->setLocalTabelValueForKey(key, "1");
    return true;
}

// Once in each chapter but the first, while the next one is still ahead.
bool ChapterMap::askForRating()
{
    DataManager* data = DataManager::getInstance();
    const GameManager* game = GameManager::getInstance();
    // The sum names the first level of the next chapter: chapter 3 gives 3 * 100 + 101 = 401. A
    // gradeFlag other than 0 rules the question out in every chapter.
    if (chapter_ <= 1 || game->isPassChapterTask(chapter_ * 100 + 101) || game->summaryData.gradeFlag != 0 ||
        data->isPopupeIRateDialogByChapterId(chapter_))
        return false;
    const CommonTemplate* page = CommonTemplate::find("Google:THIS_APP_STORE_URL");
    if (chapter_ == 2)
        QzUtils::firstTimeRating("", "", page ? page->Value : "");
    else
        showIRateDialog(RatingZ);
    // Set whichever way the question was asked and whatever the answer, so one chapter asks once.
    data->setIRateDialogPopupedChapterId(chapter_);
    return true;
}
