/*
 * Turns an enter command into a dressed figure, and the room's state back into such a command.
 * Entering checks the command's outfit, puts it on and may open a search or an item's menu;
 * onEntered then adds the makeover's listeners, the guides and a note of when a level without a
 * rank was entered. On the way back, keepOutfit and updateEnterCommand store the result of
 * presentCommand in the top scene entry, from which executeEnterCommand can restore the outfit.
 */
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/TaskRoomMenuLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/store/StoreDeals.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"

#include <algorithm>

// What the room shows when the player comes, and what it remembers when another scene covers it.

void Room::executeEnterCommand()
{
    RoomBase::executeEnterCommand();
    const auto* command = commandAs<RoomCommand>(enterCommand());
    if (!command) return Log::write(Log::Error, "Room", "entered without its command");

    ClothesSet outfit = command->clothesSet;
    // Has to come before the next line, which moves the outfit away. Pieces that are for sale
    // count as borrowed here, so they are passed to the check along with those of the limit.
    const bool isComplete = checkClothesSet(outfit, borrowedItems(outfit));
    arriveIn(withLentItems(std::move(outfit)), isComplete);
    s_hintShowTimes = 0;

    if (command->searchIndex >= 0) {
        // An index past the end opens no menu, and the return below also keeps the focus item from
        // being tried instead.
        const auto index = static_cast<std::size_t>(command->searchIndex);
        if (index < m_taskRequirment.size())
            showSearchMenu(m_taskRequirment[index], command->searchIndex, command->searchItemId);
        return;
    }
    const DressItem* item = ItemDataManager::getInstance()->getDressById(command->focusItemId);
    if (item && !isLent(item->id) && m_limit.allows(ItemTypeToDressType(item->type)))
        m_pRoomMenu->showDefaultItemMenu(item->id);
}

std::vector<int> Room::borrowedItems(const ClothesSet& outfit) const
{
    std::vector<int> borrowed = m_limit.itemIds;
    std::ranges::copy_if(outfit.itemIds(), std::back_inserter(borrowed), isForSale);
    return borrowed;
}

RoomCommand* Room::presentCommand() const
{
    // In an event the command carries the event's own task id, not the level id that the rest of
    // the room works with.
    return RoomCommand::create({.taskId = m_activityType != 0 ? m_activityTaskId : m_taskId,
                                .clothesSet = m_pRoomModel->outfit(),
                                .activityType = m_activityType});
}

void Room::keepOutfit() const
{
    SceneManager::getInstance()->updateTopEntryCommand(GameNumber::Room, presentCommand());
}

void Room::updateEnterCommand(int)
{
    RoomCommand* command = presentCommand();
    if (m_pRoomMenu->curScrollType() == RoomScrollType::Search) {
        // Outside a search both fields keep their defaults, so the search isn't opened again.
        command->searchIndex = m_searchIndex;
        command->searchItemId = m_lastItemId;
    }
    SceneManager::getInstance()->updateTopEntryCommand(GameNumber::Room, command);
}

void Room::defEnterEvent()
{
    RoomBase::defEnterEvent();
    if (isWorldBoss()) listenToBoss();
    listenForItem("EVENT_SHOPCART_DELETE_DRESS_ITEM", [this](int itemId) { undressClothes(itemId); });
    listen("EVENT_SHOPCART_BUY_DRESS_ITEM", [this](Event& event) {
        if (const auto* lines = event.get<PurchaseLines>()) buyDressItems(*lines);
    });
}

void Room::onEntered()
{
    RoomBase::onEntered();
    if (isMakeover()) listenToMakeover();
    runActionDelay(0.1f, [this] { startGuides(); });
    if (GameManager::bestRank(m_taskId) != ScoreRank::None) return;
    SummaryData& summary = GameManager::getInstance()->summaryData;
    summary.roomEnterTaskId = m_taskId;
    summary.roomEnterTime = ScheduleManager::getServerTime();
}

void Room::onLeave()
{
    GuideModel::viewLeft("Room", this);
    RoomBase::onLeave();
}
