#pragma once

// Features of the game that open when a level is cleared. The numbers are the keys of FunctionTemplate.
namespace features {
enum Code : int {
    AlwaysOpen = 0,
    DesignStudio = 1,
    Lottery = 2,
    CrownStore = 3,
    Tasks = 4,
    FriendsAndContests = 5,
    TrophyStore = 6,
    ExchangeStudio = 7,
    DyeingStudio = 8,
    Friends = 9,
    Suggestions = 10,
    FreeRewards = 13,
    LoadingInfo = 14,
    LookBook = 15, // and the heart-value store
    ReturnTasks = 16,
    AfterStageClear = 17,
    Renaming = 18,
    Contests = 19,
    DressUpgrade = 20,
    MapButtons = 1001,
    MoreMapButtons = 1002,
    TimeRewards = 1003,
    DailyGoals = 1004,
    GiftPackages = 1006,
    SeasonalEvents = 1007,
    AgeSurvey = 1008,
};
} // namespace features
using MenuFunctionCode = features::Code;

class FunctionConfigHelper {
public:
    static bool isFunctionUnlocked(int code);
    // The task id of the level that unlocks it.
    static int getFunctionUnlockTask(int code);
};
