// The button of the package that weak results have opened for this level.
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/purchases/IapPackageItem.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"

void Room::initOfferButton()
{
    constexpr float RefreshPeriod = 60;
    onTap("special_offer_button", [this] {
        // Looked up at the tap and not when the button is set up, since the package may have run
        // out by then. In that case the tap does nothing.
        if (const auto* package = IapGiftPackageManager::getInstance()->getOfferedTaskGiftPkg(m_taskId))
            showGiftPackageBuyDialog(package->id, this);
    })->noClickMoveEffect();
    iapGiftPkgTaskUpdate();
    // The update above has just decided whether the layer shows. Without a package no timer
    // starts, and a running one is stopped by the update that finds the package gone.
    if (need<Node>("special_offer_layer")->isVisible())
        schedule(
            "offer", [this](float) { iapGiftPkgTaskUpdate(); }, RefreshPeriod);
}

void Room::iapGiftPkgTaskUpdate()
{
    // While the background is offered the button stays as it is. hideBuyBgEntryLayer makes up for
    // the skipped updates.
    if (isBackgroundOffered()) return;
    const IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getOfferedTaskGiftPkg(m_taskId);
    need<Node>("special_offer_layer")->setVisible(package != nullptr);
    if (!package) return unschedule("offer");
    PackageParts::showNote(sceneJson(), "special_offer_plate", "special_offer_limit_label",
                           IapPackageItem::getCooldownStrByItem(*package));
}

// The package may have run out meanwhile.
bool Room::hideBuyBgEntryLayer()
{
    const bool wasOffered = RoomBase::hideBuyBgEntryLayer();
    if (wasOffered) iapGiftPkgTaskUpdate();
    return wasOffered;
}

void Room::onBuyedGiftPackageEnd(int, int, int)
{
    closeGiftPackageBuyDialog();
    iapGiftPkgTaskUpdate();
    m_pRoomMenu->refreshList();
    // A search may find more now.
    const auto searched = static_cast<std::size_t>(m_searchIndex);
    // A negative search index has become a huge number in the cast, so this one comparison rules
    // it out too.
    if (m_pRoomMenu->curScrollType() == RoomScrollType::Search && searched < m_taskRequirment.size())
        showSearchMenu(m_taskRequirment[searched], m_searchIndex, m_lastItemId);
}
