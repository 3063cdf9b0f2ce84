/*
 * Measures how long the player spends in groups of scenes, by the server's clock. Entering a scene
 * starts the timers of the groups that list it and leaving it adds the time since then to their
 * totals, so one scene can drive several timers. A total is fetched once and starts again from
 * zero.
 */
#include "Classes/game/util/GameTimerManager.h"

#include "Classes/game/util/GameQuestions.h"

#include <span>

namespace {

constexpr int FreeDressRoom = 13, LookBookHomePage = 30;

struct SceneTimer {
    GameTimerType type;
    std::initializer_list<int> scenes;
};
const SceneTimer sceneTimers[] = {
    {GameTimerType::Contests, {18, 19, 20, 21, 22, 23, 28}},
    {GameTimerType::ContestVote, {22}},
    {GameTimerType::DressStore, {3}},
    {GameTimerType::PurchaseStore, {27}},
    {GameTimerType::LookBook, {30, 31, 32, 38, FreeDressRoom}},
    {GameTimerType::LookBookEdit, {31}},
};

bool follows(const SceneTimer& timer, GameNumber scene)
{
    return std::ranges::find(timer.scenes, static_cast<int>(scene)) != timer.scenes.end();
}

int64_t now() { return GameQuestions::get().serverTime(); }

} // namespace

GameTimerManager* GameTimerManager::getInstance()
{
    static GameTimerManager manager;
    return &manager;
}

void GameTimerManager::Timer::enter() { start = now(); }

void GameTimerManager::Timer::exit()
{
    // A start of 0 means that the timer is not running, so leaving without having entered adds
    // nothing.
    if (start > 0) counted += now() - start;
    start = 0;
}

void GameTimerManager::checkOnSceneEnter(GameNumber scene, GameNumber below)
{
    // The dress room counts as part of the look book only when it lies over the look book's home
    // page. The exit needs no such check, as a timer that was not started ignores it.
    if (scene == GameNumber(FreeDressRoom) && below != GameNumber(LookBookHomePage)) return;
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
        // Timers that stand still, or started after that moment, have nothing to leave out.
        if (timer.start == 0 || start < timer.start) continue;
        // Time up to start is kept and the rest dropped. Entered at 100, with start at 160 and the
        // clock at 200, a timer gains 60 and runs on from 200.
        timer.counted += start - timer.start;
        timer.start = now();
    }
}

int GameTimerManager::getDurationAndReset(GameTimerType type)
{
    Timer& timer = timers_[static_cast<int>(type)];
    timer.exit();
    // The timer is stopped and emptied, and runs again only after the next enter. A clock that was
    // set back could make the total negative, which is given as 0.
    return static_cast<int>(std::max<int64_t>(std::exchange(timer, {}).counted, 0));
}

void GameTimerManager::resetAll()
{
    for (Timer& timer : timers_) timer = {};
}
