#pragma once

#include "engine/data/Value.h"

// Where endpoints say what a player did, and from where it reaches every feature that has tasks. The server must count
// what the client counts, or it would refuse what a dialog offers.
namespace outside {

struct Call;
struct ItemChange;
struct Player;

// Task types, by the numbers of the tables.
namespace Task {
enum : int {
    // Endpoints tell these. With details, the variants that events filter by them are counted as well.
    Dyed = 1,            // details: the piece's colours, its item type, its styles
    Designed = 19,       // details: the piece's parameters, its item type, its styles
    ContestEntered = 37, // details: how many dyed pieces are worn, their colours
    ContestVote = 38,
    SynthesisDraw = 41,
    PresentSent = 42,
    PostPublished = 43, // details: as for a contest
    PostComment = 44,
    PlayerLevels = 45,
    Nickname = 46,
    FriendAccepted = 47,
    MonthlyCard = 49,
    GoldDraw = 52,    // only when gold paid
    DiamondDraw = 53, // only when diamonds paid
    SignIn = 54,
    Share = 55,
    PrizeWheel = 56,
    StaminaGift = 57,
    ClothesBought = 58,
    MysteryPurchase = 59,
    PackageBought = 60, // details: which
    HeartPurchase = 61,
    AnyDraw = 66, // beside the two above
    EventSponsored = 78,
    EventPost = 79,
    PostLiked = 81,
    Recharge = 82, // details: the purchase's id
    TrophyPurchase = 83,
    AnyPurchase = 84,
    TaskPoints = 1000, // of daily and weekly tasks, for pass events; no table names it

    // Levels and items tell these, and others that have no name here.
    Level = 10,        // instead of an amount comes the level
    PerfectLevel = 87, // the same
    FailedLevel = 16,
    AnyLevel = 80,
    NewClothes = 22,
    OutfitCompleted = 23,
    GoldSpent = 62,
    DiamondsSpent = 63,
    GoldGained = 64,
    DiamondsGained = 65,
    StaminaSpent = 86,
};
} // namespace Task

struct Deed {
    enum Tracker {
        Achievements = 1,
        DailyTasks = 2, // and weekly ones
        Goals = 4,
        LimitedTasks = 8,
        Events = 16,
        ReturnTasks = 32,
    };

    int type = 0;
    int amount = 0; // never below 0: what is spent counts upwards too
    engine::ValueList details;
    int trackers = 0;

    // Not every tracker counts every type: a listener asks this first.
    bool reaches(Tracker tracker) const { return trackers & tracker; }
};

// Also moves the lifetime counters of the save's summary ("buy_cnt", "vote_cnt" and so on).
void count(Call& call, int type, int amount = 1, const engine::ValueList& details = {});
// For another player than the sender.
void count(Call& call, Player& player, int type, int amount = 1, const engine::ValueList& details = {});

// How a counter rises: never beyond the largest int, and it doesn't fall.
void raise(int& counter, int amount);
// What the player has done of this type in all, if the save's summary counts it.
std::optional<int> lifetimeCount(const Player& player, int type);

struct LevelResult {
    int level = 0, rank = 0, formerRank = 0, times = 1;
};
void countLevel(Call& call, const LevelResult& result);

// Player::change does this for the sender.
void countItem(Call& call, const ItemChange& change);

// The collection that an item belongs to, as a task type; 0 for what isn't collected.
int collectionOf(int item);

} // namespace outside
