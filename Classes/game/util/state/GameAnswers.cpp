/*
 * Answers questions about the player by passing each one on to the manager that holds the data.
 * Nothing is cached here, so an answer is as fresh as its source. Pointers and status codes of the
 * managers are turned into plain values on the way: a missing outfit or result becomes an empty
 * optional, an unknown item false, an unknown outfit a progress of 0.
 */
#include "Classes/game/util/state/GameAnswers.h"

#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "config/ConfigTable.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"

namespace {

GameManager& game() { return *GameManager::getInstance(); }
ItemDataManager& items() { return *ItemDataManager::getInstance(); }

// Shared by lastOutfit and bestOutfit, which differ only in the DataManager method they pass. That
// method fills the outfit through its reference and returns 0 when it succeeded; with any other
// code the outfit is dropped, so a half-filled one never gets out.
std::optional<ClothesSet> stored(int (DataManager::*read)(int, ClothesSet&), int taskId)
{
    ClothesSet outfit;
    return (DataManager::getInstance()->*read)(taskId, outfit) == 0 ? std::optional(outfit) : std::nullopt;
}

} // namespace

int GameAnswers::playerId() const { return game().playerData.userCode; }
std::string GameAnswers::playerName() const { return game().playerData.name; }
int GameAnswers::playerSkin() const { return game().playerData.getSkin(); }

std::optional<GameQuestions::LevelResult> GameAnswers::bestResult(int taskId) const
{
    LevelResult result;
    std::string rank;
    // The score alone couldn't tell a level without a result from one with 0 points, so a failed
    // read gives an empty optional.
    if (DataManager::getInstance()->getTaskBestScoreAndRank(taskId, result.score, rank) != 0) return std::nullopt;
    // The database hands out the rank as text; callers get the value that can be compared.
    result.rank = Scorer::stringToRank(rank);
    return result;
}

int GameAnswers::lastTaskEntered() const { return DataManager::getInstance()->getLastTaskEntered(); }
// This is the highest level id that GameManager::setMaxMainTask has seen for story levels, not a
// number of levels.
int GameAnswers::highestLevelCleared() const { return game().maxMainTask; }
// The same for levels that are neither story, event nor side tasks.
int GameAnswers::highestAdvancedLevelCleared() const { return game().maxOtherTask; }

std::vector<GameQuestions::FriendResult> GameAnswers::friendResults(int taskId) const
{
    std::vector<FriendResult> results;
    // The player id is text in this data and is turned into a number, as the other questions about
    // friends take an int.
    for (const FriendLevelData& player : game().getFriendLevelData(taskId))
        results.push_back({leadingInt(player.playerId), player.getViewName(), player.score});
    return results;
}

bool GameAnswers::hasRobotFriend() const { return game().robotFriendAdded; }

bool GameAnswers::isFriend(int playerId) const
{
    return FriendManager::instance()->getFriendByIdInGameAndFaceList(playerId);
}

bool GameAnswers::isSocialFriend(int playerId) const
{
    // Narrower than isFriend: only the list of social friends is asked.
    return FriendManager::instance()->isInFriendListByFriendType(playerId, FriendType::Social);
}

std::vector<int> GameAnswers::openDailyGoals(int taskType) const
{
    return DailyGoalTaskManager::getInstance()->getExecuteTaskByType(taskType);
}

std::optional<ClothesSet> GameAnswers::lastOutfit(int taskId) const
{
    return stored(&DataManager::getTaskLastSet, taskId);
}

std::optional<ClothesSet> GameAnswers::bestOutfit(int taskId) const
{
    return stored(&DataManager::getTaskBestSet, taskId);
}

// Hidden items are known too; isItemShown leaves them out.
bool GameAnswers::isItemKnown(int itemId) const { return items().getItemById(itemId); }

bool GameAnswers::isItemShown(int itemId) const
{
    const ItemBase* item = items().getItemById(itemId);
    // The test for null comes first, so an item that isn't in the catalogue counts as not shown.
    return item && !item->isHide();
}

int GameAnswers::itemCount(int itemId) const { return items().getItemCountById(itemId); }
std::string GameAnswers::itemName(int itemId) const { return ItemConfigHelper::getItemName(itemId); }
int GameAnswers::itemStar(int itemId) const { return ItemConfigHelper::getItemStar(itemId); }
int GameAnswers::dressRankOrder(int itemId) const { return ItemConfigHelper::getDressItemRankOrder(itemId); }
int GameAnswers::ownedDresses() const { return static_cast<int>(items().getHavedDress().size()); }
int GameAnswers::activatedDresses() const { return static_cast<int>(items().getActivateDress().size()); }
bool GameAnswers::ownsDressFor(DressType slot) const { return !items().getDressByType(slot, true).empty(); }

bool GameAnswers::isFirstOfItsKind(int itemId) const
{
    const ItemBase* item = items().getItemById(itemId);
    // Reads a mark kept on the item itself, so the answer can change while the item count stays
    // the same.
    return item && item->isNewlyActivated;
}

int GameAnswers::outfitProgress(int outfitId) const
{
    const OutfitBase* outfit = items().getOutfitById(outfitId);
    return outfit ? outfit->getPlane() : 0;
}

std::vector<int> GameAnswers::openEvents(int eventType) const
{
    // Callers name the type by its number; the enum is needed only from here on.
    return ActivityHelper::getOpenActivitysByType(ActivityType{eventType});
}

int GameAnswers::eventProgress(int eventId, int subject) const
{
    // An unknown event or subject gives 0, and asking doesn't create an entry.
    return game().activityData.getActivityPlane(eventId, subject);
}

int GameAnswers::eventShopPurchases(int eventId, int itemId) const
{
    return ActivityModel::getInstance()->getLimitShopLimitTimes(eventId, itemId);
}

std::vector<int> GameAnswers::mysteryOffers() const
{
    // The time is set by the first question for it, which here would hide that nothing has come yet.
    const MysteryShopData& shop = game().mysteryShopData;
    // Offers count only while their time runs: with a refresh time of 1000 they are there at 999
    // and gone at 1000. The stored ids aren't deleted, just not handed out.
    return shop.nextRefreshTime > ScheduleManager::getServerTime() ? shop.itemIds : std::vector<int>();
}

// Says nothing about the offers: the event can be open while mysteryOffers is still empty.
bool GameAnswers::isMysteryEventOpen() const { return ActivityHelper::isOpen(ActivityType::MysteryShop); }
