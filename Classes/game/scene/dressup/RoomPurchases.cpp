#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/RoomMenuLayer.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

// Clothes that the level suggests are bought on the spot.
namespace {

constexpr int NoAnswerPopup = 1006, DetailZOrder = 2999;
constexpr int SpentOnClothes = 31; // for analytics

BrightmereSource sourceOf(int currency)
{
    constexpr std::pair<int, int> sources[] = {
        {ItemId::Gold, 2100}, {ItemId::Diamonds, 2200}, {50001, 2300}, {50003, 2600}};
    const auto* known = std::ranges::find(sources, currency, &std::pair<int, int>::first);
    return BrightmereSource(known != std::end(sources) ? known->second : 2400);
}

} // namespace

void Room::buyDressItem(int itemId)
{
    const DressStoreItemPriceStruct price = ShopConfigHelper::getDressStoreItemPrice(itemId);
    if (price == DressStoreItemPriceStruct{} || ItemDataManager::getInstance()->getItemCountById(itemId) > 0) return;
    if (ItemDataManager::getInstance()->getItemCountById(price.moneyType) < price.price)
        return showShortage(price.moneyType);

    PopupDialog* popup = CommonGameDialog::createCommonBuyDialog(this, itemId, 1, price.moneyType, price.price);
    if (!popup) return;
    popup->setButtonEvent(2, [this, itemId](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        sendPurchase(itemId);
    });
    popup->show(this);
    popup->setClickOutsideCloseByTipModalDialog(true);
}

void Room::sendPurchase(int itemId)
{
    showCoverLayer(true);
    NetworkDataHelper::buyItem({itemId}, whileShown([this, itemId](int code, const Json* data) {
                                   hideCoverLayer();
                                   if (code == ReplyCode::Success) return onItemBought(itemId, data);
                                   if (code == ReplyCode::NoResponse) return offerToTryAgain(itemId);
                                   constexpr int SomebodyWasFaster = 30;
                                   const char* text = code == SomebodyWasFaster ? "400006" : "400002";
                                   showTextTipByErrorCode(TextHelper::translateEntryById(text),
                                                          GameErrorCode::EventShop, code);
                               }));
}

// The purchase may have been made all the same. As the same transaction it isn't paid twice.
void Room::offerToTryAgain(int itemId)
{
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(NoAnswerPopup, this);
    if (!popup) return;
    popup->setButtonEvent(1, [this, itemId](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        sendPurchase(itemId);
    });
    popup->need<Node>("title_close")->setVisible(false);
    popup->show(this);
}

void Room::onItemBought(int itemId, const Json* data)
{
    ItemDataManager* items = ItemDataManager::getInstance();
    std::vector<BrightmereEvent> events;
    save::forEachId(data->get("costs"), [&](int currency, const Json& cost) {
        items->changeItemCount(currency, -cost.asInt());
        events.push_back(BrightmereHelper::genConsumptionEvent(currency, cost.asInt(), SpentOnClothes, itemId));
    });
    items->changeItemCount(itemId, 1);
    if (DressItem* dress = items->getDressById(itemId)) dress->setIsNewItem(false, true);
    m_pRoomMenu->refreshList();
    reloadRequirementSatisfiedStatus();

    const int currency = ShopConfigHelper::getDressStoreItemPrice(itemId).moneyType;
    events.push_back(BrightmereHelper::genSingleRewardItemEvent(itemId, 1, sourceOf(currency)));
    BrightmereHelper::trackEvent(events);
    for (const char* event : {"store_buy", "roomtoshop"})
        AppsflyerHelper::trackEvent(event, {{"store_type", currency}, {"item", itemId}});
    GameTaskUtils::addGameTaskPlane(GameTaskSource::GoldShop, 1);
    Events::get().dispatch("EVENT_ROOM_BUY_DRESS_ITEM_SUCCESSED");
    showItemPurchaseDetailList({{itemId, 1}}, 0, DetailZOrder);
}
