/*
 * Adds up seconds per timer from pairs of enter and exit. A change of scene is looked up in
 * sceneTimers and may move several timers at once: the voting scene runs both Contests and
 * ContestVote. Each type is the index of its timer in timers_.
 */
#include "Classes/game/util/phone/GameTimerManager.h"

#include "Classes/game/scene/GameNumber.h"
#include "Classes/game/util/net/ScheduleManager.h"

namespace {

struct SceneTimer {
    GameTimerType type;
    std::initializer_list<GameNumber> scenes;
};
const SceneTimer sceneTimers[] = {
    {GameTimerType::Contests,
     {GameNumber::ContestPortal, GameNumber::ContestList, GameNumber::ContestSummary, GameNumber::ContestRoom,
      GameNumber::ContestVote, GameNumber::ContestResult, GameNumber::ContestRank}},
    {GameTimerType::ContestVote, {GameNumber::ContestVote}},
    {GameTimerType::DressStore, {GameNumber::DressStore}},
    {GameTimerType::PurchaseStore, {GameNumber::IapStore}},
    {GameTimerType::LookBook,
     {GameNumber::LookBookHomePage, GameNumber::LookBookEdit, GameNumber::LookBookOther, GameNumber::LBEventScene,
      GameNumber::FreeDressRoom}},
    {GameTimerType::LookBookEdit, {GameNumber::LookBookEdit}},
};

bool follows(const SceneTimer& timer, GameNumber scene)
{
    return std::ranges::find(timer.scenes, scene) != timer.scenes.end();
}

int64_t now() { return ScheduleManager::knownServerTime(); }

} // namespace

GameTimerManager* GameTimerManager::getInstance()
{
    static GameTimerManager manager;
    return &manager;
}

void GameTimerManager::Timer::enter() { start = now(); }

void GameTimerManager::Timer::exit()
{
    // Leaving a timer that stands adds nothing, so an exit without an enter does no harm. A
    // running timer needs its exit before the next enter, which overwrites start without counting.
    if (start > 0) counted += now() - start;
    start = 0;
}

void GameTimerManager::checkOnSceneEnter(GameNumber scene, GameNumber below)
{
    // Opened from elsewhere, the dressing room starts no timer; its exit then finds the timer
    // standing.
    if (scene == GameNumber::FreeDressRoom && below != GameNumber::LookBookHomePage) return;
    for (const SceneTimer& timer : sceneTimers)
        if (follows(timer, scene)) checkOnEnterByType(timer.type);
}

void GameTimerManager::checkOnSceneExit(GameNumber scene)
{
    for (const SceneTimer& timer : sceneTimers)
        if (follows(timer, scene)) checkOnExitByType(timer.type);
}

void GameTimerManager::checkOnEnterByType(GameTimerType type) { timers_[static_cast<int>(type)].enter(); }
void GameTimerManager::checkOnExitByType(GameTimerType type) { timers_[static_cast<int>(type)].exit(); }

void GameTimerManager::leaveOutSince(int64_t start)
{
    for (Timer& timer : timers_) {
        // A timer begun at 100 with a break from 130 to 160 gets 30 now and runs on from 160. One
        // that began after the break did is left as it is.
        if (timer.start == 0 || start < timer.start) continue;
        timer.counted += start - timer.start;
        timer.start = now();
    }
}

int GameTimerManager::getDurationAndReset(GameTimerType type)
{
    Timer& timer = timers_[static_cast<int>(type)];
    timer.exit();
    // The sum can fall below 0 when the server's clock is set back.
    return static_cast<int>(std::max<int64_t>(std::exchange(timer, {}).counted, 0));
}

void GameTimerManager::resetAll()
{
    for (Timer& timer : timers_) timer = {};
}
