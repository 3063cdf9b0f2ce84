#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/menu/MultiItemRowMenu.h"
#include "Classes/game/scene/purchases/IapPackageItem.h"
#include "Classes/game/scene/purchases/IapStoreItem.h"
#include "Classes/game/scene/purchases/PackageDialogs.h"

#include <map>

class PagedList;
enum class PackageTagType : int;

// The purchase store: diamonds for real money, supplies for the game's money or a video, and gift packages on up to
// four tabs of their own; above them banners that turn by themselves. Each list is built when it is first shown.
//
// It only begins purchases. IapManager books them and tells the store, if that is still on stage.
class IapStore : public PBase, public IapGiftPackageDelegate {
public:
    enum Tab : int { Diamond = 1, Special = 2, Sale = 3 };
    // For showItemByGoldId().
    static constexpr int AnyPackage = -1;

    bool init();
    GameNumber getGameNumber() const override { return GameNumber::IapStore; }
    Tab tab() const { return m_curTab; }

    // The tab that sells an item, scrolled to it.
    void showItemByGoldId(int itemId);
    bool showCurrencyOffer(int itemId) override;
    void executeEnterCommand() override;
    void updateEnterCommand(int hint) override;
    void onBuyedGiftPackageEnd(int result, int goodsId, int count) override;
    void onDailyUpdate() override { packageCooldownUpdate(); }
    void onLeave() override;

    // What an offer brought, item by item; the first one in the offer's own picture.
    // Nothing in the game calls this.
    void showIapRewardList(int offerId, const std::vector<ItemCount>& rewards, int zOrder);

private:
    using IapStoreMenu = MultiItemRowMenu<IapStoreItem>;
    using IapPackageMenu = MultiItemRowMenu<IapPackageItem>;

    bool sellsInBatches() const override { return true; }
    void adaptOnResolution();
    void showTab(Tab tab);
    void showTabLabel(const std::string& name, int style);
    // So that this row stands at the top.
    static void scrollTo(QzScrollLayer* list, const Node* entry);

    // --- offers (IapStoreOffers.cpp) ---

    IapStoreMenu* createIapMenu(Tab tab);
    // Null while its list hasn't been shown.
    IapStoreItem* offerEntry(int offerId) const;
    void onIapButtonClick(const IapStoreItem& entry);
    void buyOffer(int offerId, IapStoreItem::Kind kind);
    void showIapConfirmDialog(int offerId);

    // --- packages (IapStorePackages.cpp) ---

    // That one, or the first that has packages.
    void showPackageTab(PackageTagType wanted);
    void initPackageTagTabLayer();
    IapPackageMenu* createIapPackageMenu(PackageTagType tag);
    IapPackageItem* packageEntry(int packageId) const;
    void packageCooldownUpdate();
    void onIapPackageItemClick(int packageId);
    void onBuyPackageSuccess(int packageId, int count);

    // --- banners (IapStoreBanners.cpp) ---

    void createTopScroll();
    void refreshTopScroll();
    QzLayer* createTopScrollItem(IapGiftPackageItem& package);
    void turnBannersAfter(float seconds);
    void topScrollUpdate();

    Tab m_curTab = Diamond;
    PackageTagType m_curTag{1};
    std::map<Tab, IapStoreMenu*> m_offerMenus; // children
    std::map<PackageTagType, IapPackageMenu*> m_packageMenus;
    PagedList* m_topScroll = nullptr;
    bool m_topScrollForward = true;
};
