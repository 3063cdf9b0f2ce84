/*
 * Stands in for the running game where its rules ask about the player: the answers come straight
 * from public fields that a test fills. The constructor registers the object as the one that
 * answers and the destructor takes it back, so rules may ask only while it lives. Config rows go
 * through table() into a world of their own, apart from these answers.
 */
#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/ConfigLanguageSetting.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/ServerTime.h"

#include <map>
#include <set>

// A player in a world of a few tables.
class Game : public GameQuestions {
public:
    Game()
    {
        // The language is process-wide, so it is set anew and a choice made by an earlier test
        // doesn't carry over.
        ConfigLanguageSetting::instance()->setCurLanguage(0);
        answerWith(this);
    }
    // Leaves no pointer to a dead object behind.
    ~Game() override { answerWith(nullptr); }

    template <class Record>
    void table(const std::vector<Record>& rows)
    {
        world.set(rows);
    }
    // A later result for the same task replaces the earlier one, even if it is worse.
    void play(int taskId, ScoreRank rank = ScoreRank::A, int score = 100) { results[taskId] = {score, rank}; }

    int playerId() const override { return 77; }
    std::string playerName() const override { return "Ann"; }
    int playerSkin() const override { return 2; }
    std::optional<LevelResult> bestResult(int taskId) const override { return lookUp(results, taskId); }
    int lastTaskEntered() const override { return lastEntered; }
    // The task is ignored: all tasks have the same friends' results.
    std::vector<FriendResult> friendResults(int) const override { return friends; }
    bool hasRobotFriend() const override { return robot; }
    std::optional<ClothesSet> lastOutfit(int taskId) const override { return lookUp(outfits, taskId); }
    // Hidden items are known but not shown, and they count as zero unless they are in items as
    // well.
    bool isItemKnown(int itemId) const override { return items.contains(itemId) || hidden.contains(itemId); }
    bool isItemShown(int itemId) const override { return items.contains(itemId); }
    // An item entered with the count 0 is still shown; one that isn't entered has the same count
    // but isn't shown.
    int itemCount(int itemId) const override { return lookUp(items, itemId).value_or(0); }
    std::string itemName(int itemId) const override { return "item" + std::to_string(itemId); }
    // The last digit of the id gives the stars, so a test picks them with the id: 310005 has five.
    // dressRankOrder uses the same digit.
    int itemStar(int itemId) const override { return itemId % 10; }
    int dressRankOrder(int itemId) const override { return itemId % 10; }
    int activatedDresses() const override { return dresses; }
    int outfitProgress(int) const override { return outfitPieces; }
    std::vector<int> openEvents(int type) const override
    {
        // An open type has exactly one event, with the id 1. The questions about progress and
        // purchases ignore the event's id.
        return eventTypes.contains(type) ? std::vector{1} : std::vector<int>();
    }
    int eventProgress(int, int subject) const override { return lookUp(progress, subject).value_or(0); }
    int eventShopPurchases(int, int itemId) const override { return lookUp(purchases, itemId).value_or(0); }
    std::vector<int> mysteryOffers() const override { return offers; }
    bool isMysteryEventOpen() const override { return eventTypes.contains(3); }

    ConfigWorld world;
    ServerTime clock{1'600'000'000};
    std::map<int, LevelResult> results;
    std::map<int, ClothesSet> outfits;
    std::map<int, int> items, progress, purchases; // those that are shown, with their counts
    std::set<int> hidden, eventTypes;
    std::vector<FriendResult> friends;
    std::vector<int> offers;
    int lastEntered = 101, dresses = 0, outfitPieces = 0;
    bool robot = false;

private:
    // Gives a copy or nothing, so callers can tell a missing entry from one that holds zero, and
    // later changes to the map don't touch the answer.
    template <class Value>
    static std::optional<Value> lookUp(const std::map<int, Value>& map, int key)
    {
        const auto found = map.find(key);
        return found == map.end() ? std::nullopt : std::optional(found->second);
    }
};
