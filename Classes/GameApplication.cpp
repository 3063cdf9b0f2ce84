/*
 * Takes the game from its start through the pauses the system imposes and back. At launch it fits
 * the view to the screen and puts up the splash, then sends the first analytics and schedules the
 * loading of store data. Going to the background writes down the time on three clocks: the
 * device's milliseconds, the scene's m_backgroundTime and the analytics' server time. The return
 * reads them to decide what to reload, which session it belongs to and how far timers have moved.
 * Stamina reminders are set on leaving and cleared on return.
 */
#include "Classes/GameApplication.h"

#include "Classes/Splash.h"
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/Common.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "config/ConfigLanguageSetting.h"
#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Scheduler.h"
#include "engine/data/UserDefaults.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvDecryptFileUtils.h"

using namespace engine;

namespace {

constexpr int64_t LongAbsence = 30000; // milliseconds
constexpr float ReloadDelay = 2;       // leaves the first frames alone
constexpr int TimeZone = 111;
constexpr int SentToStore = 2; // the player had gone to rate the game

// Scenes of the game itself; the title has no player yet.
PBase* playersScene()
{
    PBase* scene = PBase::getInstance();
    // Null stands for two cases, no scene at all and the title, so callers need a single check
    // before they touch anything of the player's.
    return scene && scene->getGameNumber() != GameNumber::Homepage ? scene : nullptr;
}

void remindOfStamina()
{
    const int stamina = owned(ItemId::Stamina), most = owned(ItemId::MaxStamina);
    // A negative amount or a full store leaves nothing to wait for, and so sets no reminder.
    if (stamina < 0 || stamina >= most) return;
    // The delay runs until stamina is full, not until the next point: with 10 of 50 it is 40
    // periods.
    QzUtils::addLocalNotification(TextHelper::translateEntryById("2117"),
                                  (most - stamina) * ScheduleManager::StaminaPeriod, false, "");
}

// --- analytics ---

void trackInstallation()
{
    // The device goes out twice, by place and as a property. As the event puts the player's level
    // in front, the device becomes "v2", the system's name "v3", the 1 "v4" and the time zone
    // "v5".
    const std::string device = QzUtils::getVireoBIStyleDeviceType();
    BrightmereEvent event("install", {device, QzUtils::getDeviceOSFullname(), 1, QzUtils::callaction_retstr(TimeZone)});
    event.addPropParam_Tidal("$device_name", device);
    BrightmereHelper::trackEvent({event});
}

void trackReturn()
{
    // Asking also restarts the count, so the answer is kept here; a second call would give about
    // 0.
    const int absence = BrightmereHelper::getBrightmereSessionTime();
    if (absence <= 0) return;
    const int stamina = owned(ItemId::Stamina);
    // Only whole periods count, and no more than was missing. With a period of 300, an absence of
    // 1000 gives 3 points, but 2 if only 2 were missing. The inner max keeps stamina above its
    // maximum from making the result negative.
    const int regained =
        std::min(absence / ScheduleManager::StaminaPeriod, std::max(0, owned(ItemId::MaxStamina) - stamina));
    BrightmereHelper::trackEvent(
        {BrightmereHelper::genCurrencyEvent(), BrightmereHelper::genLoginEvent(regained, false)});
    // A break of 60 seconds or less still belongs to the same session and keeps its number.
    if (ScheduleManager::knownServerTime() - BrightmereHelper::s_enterBackgroundTime > 60)
        ++BrightmereHelper::s_sessionId;
}

} // namespace

GameApplication::GameApplication(FirstScene firstScene)
    : firstScene_(firstScene ? std::move(firstScene) : [] { return createHomepage(nullptr); })
{
    ZvDecryptFileUtils::install(settings().assetScramble);
}

GameApplication::~GameApplication()
{
    // The reload is registered under this object and may still be waiting, so it is taken out
    // before the object goes.
    Scheduler::get().unscheduleAll(this);
    QzUtils::stop();
    UserDefaults::flush();
    TextureCache::get().removeAll();
}

bool GameApplication::launched()
{
    VersionManager::openUpdateDir();
    const Size screen = View::get().frameSize();
    // Compares the height the screen would have at the design's width with the design's own
    // height. If it is less, fixing the width would cut off top or bottom, so the height is fixed
    // and the spare room falls to the sides.
    const bool wide = screen.height / screen.width * DesignSize.width < DesignSize.height;
    View::get().setDesignSize(DesignSize, wide ? DesignPolicy::FixedHeight : DesignPolicy::FixedWidth);
    // The sample game speaks English, whatever was chosen before.
    ConfigLanguageSetting::instance()->setCurLanguage(0);

    Director::get().setFrameInterval(1 / 60.f);
    // Passes a copy of the function, which the splash calls later, in a frame of its own.
    Director::get().replaceScene(createSplash(firstScene_));

    // Must come before the first event: requests carry this group, and without it they would say
    // null.
    BrightmereHelper::initABType();
    if (QzUtils::isInstallRun()) trackInstallation();
    QzUtils::start();
    QzUtils::clearAllLocalNotifications(); // the phone may have ended the game that set them
    QzUtils::randomize();
    reloadSoon(true);
    Common::loadCommonEffect();
    return true;
}

// What other applications there are to show, and what the store sells.
void GameApplication::reloadSoon(bool withPurchases)
{
    const auto reload = [withPurchases](float) {
        // Without this entry the list of other games is left alone, but the purchases below are
        // still fetched.
        if (const CommonTemplate* id = CommonTemplate::find("Google:THIS_APP_ID"))
            QzUtils::updateMoreGameData("", true, id->Value);
        if (withPurchases) IapManager::syncIapInfo();
    };
    // Whoever leaves right after the start still gets the prices.
    Scheduler::get().scheduleOnce(this, withPurchases ? "start" : "return", reload, ReloadDelay);
}

void GameApplication::enteringBackground()
{
    Director::get().stopLoop();
    UserDefaults::flush(); // the system may end the game there
    QzUtils::pauseSound3x();
    backgroundStart_ = Clock::milliseconds();
    // Clears the record of the level entered, so that time spent away is not measured as part of
    // it.
    GameManager::getInstance()->summaryData.roomEnterTaskId = GameManager::getInstance()->summaryData.roomEnterTime = 0;
    ScheduleManager::getInstance()->checkUserSession(true);
    // On the title there is neither stamina to remind of nor a timer to move on, so both are
    // skipped.
    if (PBase* scene = playersScene()) {
        remindOfStamina();
        scene->m_backgroundTime = ScheduleManager::knownServerTime();
    }
    BrightmereHelper::s_enterBackgroundTime = ScheduleManager::knownServerTime();
    BrightmereHelper::trackSessionEnd();
}

void GameApplication::backInForeground()
{
    Director::get().startLoop();
    QzUtils::resumeSound();
    // Measured on the device's clock, which needs no server time. Purchases are left out here,
    // since the start has already asked for them.
    if (Clock::milliseconds() - backgroundStart_ >= LongAbsence) reloadSoon(false);
    ScheduleManager::getInstance()->checkUserSession(false);
    QzUtils::clearAllLocalNotifications();
    trackReturn();
    PBase* scene = PBase::getInstance();
    // Looks at whatever scene is up, the title included, unlike the timers below.
    if (scene && GameManager::getInstance()->summaryData.gradeFlag == SentToStore) scene->onIRateCallBack();
    // The exchange sets the scene's time back to 0, so one absence moves the timers on only once.
    if ((scene = playersScene()))
        GameTimerManager::getInstance()->checkOnBackgroundEnd(std::exchange(scene->m_backgroundTime, 0));
}
