#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class ClothesSet;
enum class DressType : int;
enum class ScoreRank : int;

// What the rules in the config tables want to know of the running game. GameAnswers knows it. Tests may put a player of
// their own in its place; a question that is left out is answered as for a player who has nothing.
class GameQuestions {
public:
    static const GameQuestions& get();
    // Not owned. Null: the game itself, by its state.
    static void answerWith(const GameQuestions* answers);

    virtual ~GameQuestions() = default;

    // --- The player ---

    virtual int playerId() const;
    virtual std::string playerName() const;
    virtual int playerSkin() const;

    // --- Levels ---

    struct LevelResult {
        int score = 0;
        ScoreRank rank{};
    };
    virtual std::optional<LevelResult> bestResult(int taskId) const;
    virtual int lastTaskEntered() const;
    // Of the story and of the advanced chapters; 0 for none. Side levels and those of events don't count.
    virtual int highestLevelCleared() const;
    virtual int highestAdvancedLevelCleared() const;

    struct FriendResult {
        int playerId = 0;
        std::string name;
        int score = 0;
    };
    virtual std::vector<FriendResult> friendResults(int taskId) const;
    virtual bool hasRobotFriend() const;
    // The unfinished seven-day goals that count a kind of task.
    virtual std::vector<int> openDailyGoals(int taskType) const;
    // In the game or in the social network, or only there.
    virtual bool isFriend(int playerId) const;
    virtual bool isSocialFriend(int playerId) const;

    // The outfits that the player last submitted for a level and that scored best.
    virtual std::optional<ClothesSet> lastOutfit(int taskId) const;
    virtual std::optional<ClothesSet> bestOutfit(int taskId) const;

    // --- Items ---

    virtual bool isItemKnown(int itemId) const;
    // Known, and not hidden at the present server time.
    virtual bool isItemShown(int itemId) const;
    virtual int itemCount(int itemId) const;
    virtual std::string itemName(int itemId) const;
    virtual int itemStar(int itemId) const;
    virtual int dressRankOrder(int itemId) const;
    // How many different pieces of clothing the player has now, and how many there ever were.
    virtual int ownedDresses() const;
    virtual int activatedDresses() const;
    virtual bool ownsDressFor(DressType slot) const;
    // Whether the player has just gained this for the first time.
    virtual bool isFirstOfItsKind(int itemId) const;
    // How many pieces of an outfit the player ever had.
    virtual int outfitProgress(int outfitId) const;

    // --- Shops and events ---

    virtual std::vector<int> openEvents(int eventType) const;
    // What the server counted for an event, a task of it for instance.
    virtual int eventProgress(int eventId, int subject) const;
    virtual int eventShopPurchases(int eventId, int itemId) const;
    // What the mystery store offers until its next refresh.
    virtual std::vector<int> mysteryOffers() const;
    virtual bool isMysteryEventOpen() const;
};
