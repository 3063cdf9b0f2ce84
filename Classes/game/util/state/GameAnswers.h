/*
 * Implements GameQuestions on top of the game's managers, so that code which asks through the
 * interface needs none of them. The class has no fields of its own; every method is const and
 * reads the present state when called.
 */
#pragma once

#include "Classes/game/util/state/GameQuestions.h"

// Answers from the player's state, the catalogue of items and the databases.
class GameAnswers : public GameQuestions {
public:
    int playerId() const override;
    std::string playerName() const override;
    int playerSkin() const override;

    // Empty if no result could be read, which is different from a score of 0.
    std::optional<LevelResult> bestResult(int taskId) const override;
    int lastTaskEntered() const override;
    int highestLevelCleared() const override;
    int highestAdvancedLevelCleared() const override;
    // One entry for each friend that has data for this level; empty if there are none.
    std::vector<FriendResult> friendResults(int taskId) const override;
    bool hasRobotFriend() const override;
    bool isFriend(int playerId) const override;
    bool isSocialFriend(int playerId) const override;
    std::vector<int> openDailyGoals(int taskType) const override;
    // Both outfits are copies and are empty when nothing could be read.
    std::optional<ClothesSet> lastOutfit(int taskId) const override;
    std::optional<ClothesSet> bestOutfit(int taskId) const override;

    bool isItemKnown(int itemId) const override;
    bool isItemShown(int itemId) const override;
    int itemCount(int itemId) const override;
    std::string itemName(int itemId) const override;
    int itemStar(int itemId) const override;
    int dressRankOrder(int itemId) const override;
    int ownedDresses() const override;
    int activatedDresses() const override;
    bool ownsDressFor(DressType slot) const override;
    bool isFirstOfItsKind(int itemId) const override;
    int outfitProgress(int outfitId) const override;

    std::vector<int> openEvents(int eventType) const override;
    int eventProgress(int eventId, int subject) const override;
    int eventShopPurchases(int eventId, int itemId) const override;
    // Empty when the time of the last offers has run out.
    std::vector<int> mysteryOffers() const override;
    bool isMysteryEventOpen() const override;
};
