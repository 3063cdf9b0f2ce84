// The tabs of diamonds and of supplies.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/purchases/FreeOffer.h"
#include "Classes/game/scene/purchases/IapStore.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/ZvModalDialog.h"

#include <algorithm>

IapStore::IapStoreMenu* IapStore::createIapMenu(Tab tab)
{
    constexpr int PerRow = 3;
    std::vector<int> offers = IapConfigHelper::getIapItemList(tab);
    // A stable sort keeps offers with equal arrange values in the order of the configured list:
    // values 2, 1, 1 put the second and third offers first, in that order.
    std::ranges::stable_sort(offers, {}, IapConfigHelper::getIapItemArrange);
    std::vector<IapStoreItem*> entries;
    for (const int offer : offers)
        if (auto* entry = create<IapStoreItem>(sceneJson(), offer)) entries.push_back(entry);

    auto* area = need<QzLayer>("item_scroll_rect");
    auto* menu = create<IapStoreMenu>(Rect{{}, area->contentSize()}, entries, ScrollRowInfo{PerRow}, 0.f, 0.f);
    // The touch is checked against the menu's own area too, so that an entry reaching beyond the
    // scroll area is not bought by a tap out there. The cast holds because the menu is built from
    // IapStoreItem entries alone.
    menu->setMenuItemClickEvent([this, menu](Node* entry, QzTouchEvent& tap) {
        if (menu->containsTouchLocation(tap.touch)) onIapButtonClick(*static_cast<IapStoreItem*>(entry));
    });
    area->addChild(menu);
    return menu;
}

// Goes through the menus in m_offerMenus, so an offer whose menu is not among them gives null, and
// callers must check. Each inner loop ends at the first index without an entry.
IapStoreItem* IapStore::offerEntry(int offerId) const
{
    for (const auto& [tab, menu] : m_offerMenus)
        for (int i = 0; IapStoreItem* entry = menu->getMenuItemByIndex(i); ++i)
            if (entry->offerId() == offerId) return entry;
    return nullptr;
}

void IapStore::onIapButtonClick(const IapStoreItem& entry)
{
    if (!entry.isEligible()) return;
    // The purchase goes on in the callback, which may run after the entry has gone. It therefore
    // holds copies of the id and the kind, not the entry.
    askAboutStamina(this, {IapConfigHelper::getIapItemReward(entry.offerId())}, 1,
                    [this, id = entry.offerId(), kind = entry.kind()] { buyOffer(id, kind); });
}

void IapStore::buyOffer(int offerId, IapStoreItem::Kind kind)
{
    switch (kind) {
    case IapStoreItem::ForRealMoney:
        // When canClick turns the tap down, neither the sound nor the purchase follows.
        if (!QzUtils::canClick("APPSTORE_IAP", 1000)) return;
        playButtonEffect();
        return IapManager::getInstance()->purchaseIap(offerId);
    case IapStoreItem::ForVideo:
        // A false result means that no video was started; the attempt is then just recorded as an
        // "ads" event.
        if (!watchVideoForOffer(this, offerId))
            BrightmereHelper::trackSingleEvent("ads", {"0", "8", offerId, "", TextHelper::translateEntryById("1228")});
        return;
    case IapStoreItem::ForGameMoney:
        playButtonEffect();
        return showIapConfirmDialog(offerId);
    }
}

void IapStore::showIapConfirmDialog(int offerId)
{
    const ItemCount price = IapConfigHelper::getIapItemPriceInfo(offerId),
                    goods = IapConfigHelper::getIapItemReward(offerId);
    // The price is checked before the dialog is made, so a player who can't pay sees the shortage
    // and no question.
    if (!affordOrShowShortage(this, price.itemId, price.count)) return;
    PopupDialog* popup =
        CommonGameDialog::createCommonBuyDialog(this, goods.itemId, goods.count, price.itemId, price.count);
    if (!popup) return;
    // The handler holds the id alone and gets the dialog as its argument, so it doesn't depend on
    // the store or on the popup variable.
    popup->setButtonEvent(2, [offerId](TipDialog* dialog) {
        IapManager::getInstance()->internalPurchaseRequest(offerId);
        dialog->closeDialog();
    });
    popup->show(this);
    popup->setClickOutsideCloseByTipModalDialog(true);
}

void IapStore::showIapRewardList(int offerId, const std::vector<ItemCount>& rewards, int zOrder)
{
    // The dialogs have to be put up before the loop, which finds them among the store's children
    // by their zOrder and gives the offer's image to those that hold an ItemDetail. Callers should
    // pass a zOrder that no other ItemDetail dialog of the store uses, or that one would get the
    // image as well.
    showItemPurchaseDetailList(rewards, 0, zOrder);
    for (const Ref<Node>& child : children())
        if (auto* host = dynamic_cast<ZvModalDialog*>(child.get()); host && host->zOrder() == zOrder)
            if (auto* first = dynamic_cast<ItemDetail*>(host->getContentNode()))
                first->reloadImage(IapConfigHelper::getIapItemImageFilename(offerId));
}
