/*
 * Holds the object that currently answers questions about the player, and gives each question a
 * default answer that suits a player who has nothing. Callers go through get, and the virtual call
 * then reaches either the running game or a substitute set with answerWith. A substitute overrides
 * what it needs and inherits the rest from here.
 */
#include "Classes/game/util/state/GameQuestions.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/state/GameAnswers.h"

namespace {

const GameAnswers game;
const GameQuestions* current = &game;

} // namespace

const GameQuestions& GameQuestions::get() { return *current; }

// Only the pointer is kept. A substitute must therefore outlive its use, and this must be called
// with null or another object before it is destroyed.
void GameQuestions::answerWith(const GameQuestions* answers) { current = answers ? answers : &game; }

int GameQuestions::playerId() const { return 0; }
std::string GameQuestions::playerName() const { return {}; }
int GameQuestions::playerSkin() const { return 1; }

// An empty result keeps a level that was never played apart from one with a score of 0.
std::optional<GameQuestions::LevelResult> GameQuestions::bestResult(int) const { return std::nullopt; }
// Level 1 of chapter 1, not 0, so that the answer is a level id even for a new player.
int GameQuestions::lastTaskEntered() const { return 101; }
int GameQuestions::highestLevelCleared() const { return 0; }
int GameQuestions::highestAdvancedLevelCleared() const { return 0; }
std::vector<GameQuestions::FriendResult> GameQuestions::friendResults(int) const { return {}; }
bool GameQuestions::hasRobotFriend() const { return false; }
std::vector<int> GameQuestions::openDailyGoals(int) const { return {}; }
bool GameQuestions::isFriend(int) const { return false; }
bool GameQuestions::isSocialFriend(int) const { return false; }

std::optional<ClothesSet> GameQuestions::lastOutfit(int) const { return std::nullopt; }
std::optional<ClothesSet> GameQuestions::bestOutfit(int) const { return std::nullopt; }

bool GameQuestions::isItemKnown(int) const { return false; }
bool GameQuestions::isItemShown(int) const { return false; }
int GameQuestions::itemCount(int) const { return 0; }
std::string GameQuestions::itemName(int) const { return {}; }
int GameQuestions::itemStar(int) const { return 1; }
int GameQuestions::dressRankOrder(int) const { return 0; }
int GameQuestions::ownedDresses() const { return 0; }
int GameQuestions::activatedDresses() const { return 0; }
bool GameQuestions::ownsDressFor(DressType) const { return false; }
bool GameQuestions::isFirstOfItsKind(int) const { return false; }
int GameQuestions::outfitProgress(int) const { return 0; }

std::vector<int> GameQuestions::openEvents(int) const { return {}; }
int GameQuestions::eventProgress(int, int) const { return 0; }
int GameQuestions::eventShopPurchases(int, int) const { return 0; }
std::vector<int> GameQuestions::mysteryOffers() const { return {}; }
bool GameQuestions::isMysteryEventOpen() const { return false; }
