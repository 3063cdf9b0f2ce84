#pragma once

#include "engine/data/Value.h"

#include <functional>
#include <string>

// What players do that tasks can count. The number of what was done goes with it; further values are said here.
enum class GameTaskSource : int {
    GoldShop = 0,
    CrownShop = 1,
    HeartShop = 2,
    MysteryShop = 3,
    TrophyShop = 4,
    ItemCount = 5,      // item, whether it is new, its star; items report this themselves
    OutfitComplete = 6, // the album's page
    SynthesisDraw = 7,
    GoldDraw = 8,    // what paid: 0 nothing, 1 gold, 2 diamonds, 3 a card
    DiamondDraw = 9, // the same
    Design = 10,     // the piece's parameters, its item type, its styles
    Dyeing = 11,     // the piece's colours, its item type, its styles
    Nickname = 12,
    PrizeWheel = 13,
    LevelResult = 14, // level, rank, best rank before, whether it is the first clear
    PlayerLevel = 15,
    SignIn = 16,
    ContestEntry = 17, // how many dyed pieces are worn, their colours
    ContestVote = 18,
    Unused = 19,
    NewFriends = 20,
    StaminaGift = 21,
    MonthlyCardDay = 22,
    Share = 23,
    MonthlyCard = 24,
    GiftPackage = 25, // which
    Recharge = 26,    // the purchase's id instead of a number
    StaminaPurchase = 27,
    ContestScore = 28,
    LookbookPresent = 29,
    LookbookPost = 30, // as for an entry to a contest
    LookbookComment = 31,
    LookbookLike = 32,
    LookbookSponsor = 33,
    LookbookEvent = 34,
};

// The numbers that the tables of tasks use for what a task counts. Here are those that the task systems treat in ways
// of their own; the sources above name the others.
using GameTaskType = int;
namespace TaskType {
enum : GameTaskType {
    Level = 10,        // a certain one, which the task names: instead of an amount comes the level
    PerfectLevel = 87, // ... with rank S
    StoryLevels = 11,
    StoryLevelsWithA = 13,
    StoryLevelsWithS = 14,
    SideLevels = 15,
    AdvancedLevels = 12,
    AdvancedLevelsWithA = 17,
    AdvancedLevelsWithS = 18,
    FailedLevels = 16,
    NewClothes = 22,
    Outfits = 23,
    Recipes = 36,
    ContestVotes = 38,
    PlayerLevels = 45,
    Friends = 47,
    Community = 48,
    ContestScore = 85, // counts as a whole, from the target on
};
}

// Where everything that players do is told once, and from where it reaches all systems that have tasks.
class GameTaskUtils {
public:
    static void addGameTaskPlane(GameTaskSource source, int amount, const engine::ValueList& values = {});

    // What counts the collecting of such clothes or recipes; 0 for what isn't collected.
    static GameTaskType getCollectionType(int itemId);
    // The number that a text begins with.
    static GameTaskType stringTypeToGameTaskType(const std::string& text);

    // The systems that count beside the tasks of the day and of returning players. Tests listen in their place.
    using Count = std::function<void(GameTaskType type, int amount)>;
    struct Receivers {
        Count goals; // of seven days
        Count achievements;
        Count limitedTasks;
        // Timed events
        std::function<void(GameTaskType type, int amount, const engine::ValueList& values)> events;
        std::function<void(int itemId, int amount, bool isNew)> eventItems;
        std::function<void(int purchaseId)> eventRecharges;
    };
    static Receivers& receivers();
};
