#pragma once

#include <cstdint>

enum class GameNumber : int;

// Numbers as the analytics know them.
enum class GameTimerType {
    Level = 1,    // from the end of a level's story until it is cleared or left
    Contests = 2, // all contest scenes
    ContestVote = 3,
    ContestEntry = 4, // dressing for a contest
    DressStore = 5,
    PurchaseStore = 6,
    LookBook = 7, // all its scenes, and the free dressing room when it was opened from there
    FreeDressRoom = 8,
    LookBookEdit = 9,
    LookBookComments = 10,
    LevelRoom = 11, // as 1, for the event of the level's end
    ContestRoom = 12,
};

// How long the player spends where, by the server's clock, for the analytics. Some timers follow the scenes, the others
// are started and stopped by the screens concerned. Advertisements and time in the background don't count.
class GameTimerManager {
public:
    static GameTimerManager* getInstance();

    // `below` is the scene to which a way back leads.
    void checkOnSceneEnter(GameNumber scene, GameNumber below);
    void checkOnSceneExit(GameNumber scene);
    void checkOnEnterByType(GameTimerType type);
    void checkOnExitByType(GameTimerType type);

    // Leaves out the time since an advertisement started or the game went to the background.
    void checkOnAdsEnd(int64_t startedAt) { leaveOutSince(startedAt); }
    void checkOnBackgroundEnd(int64_t startedAt) { leaveOutSince(startedAt); }

    // Seconds since the last reading. Stops the timer until its next start.
    int getDurationAndReset(GameTimerType type);
    void resetAll();

private:
    GameTimerManager() = default;
    void leaveOutSince(int64_t start);

    struct Timer {
        int64_t counted = 0, start = 0; // 0 while it stands
        void enter();
        void exit();
    };
    Timer timers_[13];
};
