#include "Classes/GameApplication.h"

#include "Classes/Splash.h"
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/Common.h"
#include "Classes/common/PBase.h"
#include "Classes/common/Pending.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/GameQuestions.h"
#include "Classes/game/util/GameTimerManager.h"
#include "Classes/game/util/ItemIds.h"
#include "Classes/game/util/ScheduleManager.h"
#include "Classes/game/util/TextHelper.h"
#include "config/ConfigLanguageSetting.h"
#include "config/Settings.h"
#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/Scheduler.h"
#include "engine/Texture.h"
#include "engine/View.h"
#include "framework/QzUtils.h"
#include "framework/ZvDecryptFileUtils.h"

using namespace engine;

namespace {

constexpr Size Design{768, 1363};
constexpr int64_t LongAbsence = 30000; // milliseconds
constexpr float ReloadDelay = 2;       // leaves the first frames alone
constexpr int SecondsForStamina = 360;
constexpr int TimeZone = 111;
constexpr int SentToStore = 2; // the player had gone to rate the game

int count(int itemId) { return GameQuestions::get().itemCount(itemId); }

std::string staminaAndGold(int stamina) { return std::to_string(stamina) + '.' + std::to_string(count(ItemId::Gold)); }

// Scenes of the game itself; the title has no player yet.
PBase* playersScene()
{
    PBase* scene = PBase::getInstance();
    return scene && scene->getGameNumber() != GameNumber::Homepage ? scene : nullptr;
}

void remindOfStamina()
{
    const int stamina = count(ItemId::Stamina), most = count(ItemId::MaxStamina);
    if (stamina < 0 || stamina >= most) return;
    QzUtils::addLocalNotification(TextHelper::translateEntryById("2117"), (most - stamina) * SecondsForStamina, false,
                                  "");
}

// --- analytics ---

void trackInstallation()
{
    const std::string device = QzUtils::getVireoBIStyleDeviceType();
    BrightmereEvent event("install", {device, QzUtils::getDeviceOSFullname(), 1, QzUtils::callaction_retstr(TimeZone)});
    event.addPropParam_Tidal("$device_name", device);
    BrightmereHelper::trackEvent({event});
}

BrightmereEvent currencies()
{
    return BrightmereEvent("currency",
                           {count(ItemId::Gold), count(ItemId::Diamonds), count(ItemId::Crowns),
                            count(ItemId::Trophies), count(ItemId::HeartValue), count(ItemId::ContestTickets)});
}

void addDurations(BrightmereEvent& event, int firstTimer, int lastTimer)
{
    for (int timer = firstTimer; timer <= lastTimer; ++timer)
        event.addParam(GameTimerManager::getInstance()->getDurationAndReset(static_cast<GameTimerType>(timer)));
}

void trackBackground()
{
    BrightmereHelper::s_enterBackgroundTime = GameQuestions::get().serverTime();
    const int session = BrightmereHelper::getBrightmereSessionTime();
    if (session <= 0) return;
    BrightmereEvent summary("background", {staminaAndGold(count(ItemId::Stamina)), count(ItemId::Diamonds), session});
    addDurations(summary, 7, 10);
    BrightmereEvent details("backgroundDetail");
    addDurations(details, 1, 6);
    BrightmereHelper::trackEvent(
        {summary, BrightmereEvent("sessionRecord", {session, BrightmereHelper::s_sessionId}), details, currencies()});
}

void trackReturn()
{
    const int absence = BrightmereHelper::getBrightmereSessionTime();
    if (absence <= 0) return;
    const int stamina = count(ItemId::Stamina);
    const int regained = std::min(absence / SecondsForStamina, std::max(0, count(ItemId::MaxStamina) - stamina));
    BrightmereHelper::trackEvent(
        {currencies(), BrightmereEvent("login", {staminaAndGold(stamina + regained), count(ItemId::Diamonds), regained,
                                                 0, "", QzUtils::isWifiNetworkAvailable() ? 1 : 2})});
    if (GameQuestions::get().serverTime() - BrightmereHelper::s_enterBackgroundTime > 60)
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
    Scheduler::get().unscheduleAll(this);
    QzUtils::stop();
    TextureCache::get().removeAll();
}

bool GameApplication::launched()
{
    const Size screen = View::get().frameSize();
    const bool wide = screen.height / screen.width * Design.width < Design.height;
    View::get().setDesignSize(Design, wide ? DesignPolicy::FixedHeight : DesignPolicy::FixedWidth);
    // The sample game speaks English, whatever was chosen before.
    ConfigLanguageSetting::instance()->setCurLanguage(0);

    Director::get().setFrameInterval(1 / 60.f);
    Director::get().replaceScene(createSplash(firstScene_));

    BrightmereHelper::initABType();
    if (QzUtils::isInstallRun()) trackInstallation();
    QzUtils::start();
    QzUtils::randomize();
    reloadSoon(true);
    Common::loadCommonEffect();
    return true;
}

// What other applications there are to show, and what the store sells.
void GameApplication::reloadSoon(bool withPurchases)
{
    const auto reload = [withPurchases](float) {
        if (const CommonTemplate* id = CommonTemplate::find("Google:THIS_APP_ID"))
            QzUtils::updateMoreGameData("", true, id->Value);
        if (withPurchases) pending::syncPurchases();
    };
    Scheduler::get().scheduleOnce(this, "reload", reload, ReloadDelay);
}

void GameApplication::enteringBackground()
{
    Director::get().stopLoop();
    QzUtils::pauseSound3x();
    backgroundStart_ = Clock::milliseconds();
    pending::forgetFirstAttempt();
    ScheduleManager::getInstance()->checkUserSession(true);
    if (PBase* scene = playersScene()) {
        remindOfStamina();
        scene->m_backgroundTime = GameQuestions::get().serverTime();
    }
    trackBackground();
}

void GameApplication::backInForeground()
{
    Director::get().startLoop();
    QzUtils::resumeSound();
    if (Clock::milliseconds() - backgroundStart_ >= LongAbsence) reloadSoon(false);
    ScheduleManager::getInstance()->checkUserSession(false);
    QzUtils::clearAllLocalNotifications();
    trackReturn();
    PBase* scene = PBase::getInstance();
    if (scene && pending::ratingState() == SentToStore) scene->onIRateCallBack();
    if ((scene = playersScene()))
        GameTimerManager::getInstance()->checkOnBackgroundEnd(std::exchange(scene->m_backgroundTime, 0));
}
