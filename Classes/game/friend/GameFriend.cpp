/*
 * Makes database records of two people who are no ordinary friends: the player, from her current
 * data, and the robot, from its configuration. Outfits are stored in their printed text form.
 */
#include "Classes/game/friend/GameFriend.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/RobotHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Levels.h"

GameFriend GameFriend::createAsPlayer()
{
    const PlayerData& player = GameManager::getInstance()->playerData;
    ItemDataManager& items = *ItemDataManager::getInstance();
    // Fields left out here, such as id, type and status, keep their default of 0.
    return {.collection = static_cast<int>(items.getHavedDress().size()),
            .level = owned(ItemId::PlayerLevel),
            .nickname = player.name,
            .socialNickname = player.fbName,
            .clothes = player.getClothesSet().print(),
            .greeting = player.greeting};
}

GameFriend GameFriend::createByRobot()
{
    GameFriend robot{.id = TaskConfigHelper::robotFriendId, .type = 1, .status = 1};
    // The id, type and status are set in any case. Without a configured row the rest stays at zero
    // or empty.
    if (const RobotTemplate* row = RobotHelper::getCurRobotConfig()) {
        robot.collection = row->collection;
        robot.level = row->robotLevel;
        robot.lastPlayed = RobotHelper::getLastPlayed();
        robot.nickname = row->robotName;
        robot.clothes = RobotHelper::getClothesSet(*row).print();
    }
    return robot;
}
