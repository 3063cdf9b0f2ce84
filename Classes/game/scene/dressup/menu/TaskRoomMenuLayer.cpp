/*
 * Adapts the wardrobe menu to one level: it filters clothes by the level's limit, adds suggested
 * pieces that the player lacks and lays a price over one that is selected. A single price overlay
 * serves all entries, moving to the one concerned and leaving the screen when there is none. The
 * overlay may be null, so its users check for that first.
 */
#include "Classes/game/scene/dressup/menu/TaskRoomMenuLayer.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/RoomDressPriceLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

TaskRoomMenuLayer* TaskRoomMenuLayer::create(RoomBase* room, int taskId, const TaskConfigHelper::TaskLimit& limit)
{
    return engine::create<TaskRoomMenuLayer>(room, taskId, limit);
}

bool TaskRoomMenuLayer::init(RoomBase* room, int taskId, const TaskConfigHelper::TaskLimit& limit)
{
    // levelId() and isAllowed() read these two, so they are set before the base class starts to
    // build the menu.
    m_taskId = taskId;
    m_limit = limit;
    if (!RoomMenuLayer::init(room)) return false;
    QzLayer* price = room->getRoomLayout()->getSubLayer("scroll_item_price_layer");
    m_pPriceLayer = engine::create<RoomDressPriceLayer>(price);
    if (price) price->setVisible(false);
    return true;
}

void TaskRoomMenuLayer::showOnlyBestMemory()
{
    const LayoutPart layout(screenLayout());
    // The best outfit's button takes the place of the last one, whose own button is hidden below.
    need<QzSprite>("best_button")->setPosition(need<QzSprite>("last_button")->position());
    for (const char* name : {"last_button", "best_card", "best_name"}) layout.show(name, false);
    // The label of the last outfit stays visible and gets the text of the hidden "best_name",
    // looked up by the id in its user string.
    write("last_name", TextHelper::translateEntryById(need<QzLayer>("best_name")->getUserString()));
}

bool TaskRoomMenuLayer::isAllowed(const DressItem& item) const
{
    // The ids in the limit are exclusions: a listed item is refused even when its type is allowed.
    return std::ranges::find(m_limit.itemIds, item.id) == m_limit.itemIds.end() &&
           m_limit.allows(ItemTypeToDressType(item.type));
}

void TaskRoomMenuLayer::onListFilled(RoomScrollLayer* list)
{
    if (!list->isForTrying()) list->setItemNeedBuy(m_taskId);
}

void TaskRoomMenuLayer::refreshPriceLayerByByClothes(RoomScrollLayer* list)
{
    RoomScrollItem* borrowed = nullptr;
    // The last match in list order wins: with two such entries selected, the price goes to the
    // lower one.
    for (RoomScrollItem* entry : list->entries())
        if (entry->getSelectStatus() && entry->isNeedBuy()) borrowed = entry;
    if (!borrowed)
        hidePriceLayer();
    else if (m_pPriceLayer && m_pPriceLayer->entry() != borrowed)
        showPriceLayer(borrowed);
}

bool TaskRoomMenuLayer::showPriceLayer(RoomScrollItem* entry)
{
    if (!m_pPriceLayer || !entry->isNeedBuy()) return false;
    const DressStoreItemPriceStruct price = ShopConfigHelper::getDressStoreItemPrice(entry->itemId());
    // A default-constructed price means that the store doesn't sell the item, so the overlay stays
    // as it was.
    if (price == DressStoreItemPriceStruct{}) return false;
    const ItemCount asked = ShopConfigHelper::getItemPriceInfo(ItemId::Gold, price.itemId); // less during a sale
    m_pPriceLayer->setPrice(asked.itemId, asked.count);
    m_pPriceLayer->initState();
    m_pPriceLayer->layOver(entry);
    return true;
}

void TaskRoomMenuLayer::hidePriceLayer()
{
    // Only detached: the Ref keeps the overlay and its callback for the next entry.
    if (m_pPriceLayer) m_pPriceLayer->removeFromParent();
}

void TaskRoomMenuLayer::setBuyItemBtnCallBack(std::function<void(RoomScrollItem*)> onConfirm)
{
    if (!m_pPriceLayer) return;
    m_pPriceLayer->setComfirmBtnEvent([onConfirm = std::move(onConfirm)](RoomScrollItem* entry) {
        playButtonEffect();
        if (onConfirm) onConfirm(entry);
    });
}

QzBase* TaskRoomMenuLayer::getPriceLayerBuyBtn() const { return m_pPriceLayer ? m_pPriceLayer->buyButton() : nullptr; }

QzBase* TaskRoomMenuLayer::getPriceLayerConfirmBtn() const
{
    return m_pPriceLayer ? m_pPriceLayer->pricePanel() : nullptr;
}

void TaskRoomMenuLayer::trackClick(const char* code) const
{
    BrightmereHelper::trackSingleEvent("clickButton", {std::to_string(m_taskId), code});
}
