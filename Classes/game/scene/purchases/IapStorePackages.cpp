// The tab of gift packages, and the tabs within it.
#include "Classes/game/scene/purchases/IapStore.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityHelper.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

using enum PackageTagType;
// The tabs stand in the order of the enum's values, because the map sorts by key; the order
// written here has no effect. Each name is the stem of layout nodes: "cloth" leads to
// cloth_tab_layer, cloth_tab_bg_choose and cloth_tab_label, so a new tag needs all three in the
// layout.
const std::map<PackageTagType, std::string> Tags{
    {Clothes, "cloth"}, {Limited, "limit"}, {Junior, "junior"}, {Daily, "daily"}};
constexpr int ChosenStyle = 609, OtherStyle = 109;

IapGiftPackageItem* packageOf(int id) { return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(id); }

// Some classes are only sold by the tasks and events that they belong to.
IapGiftPackageManager::Packages packagesOn(PackageTagType tag)
{
    constexpr std::array SoldElsewhere{6, 7, 8, 10};
    // This is a copy of the list, so erasing from it leaves the manager's own list as it was. The
    // packages themselves are shared.
    auto packages = IapGiftPackageManager::getInstance()->getOpenedGiftPkgItemsByTagType(tag, true);
    std::erase_if(packages, [&](const IapGiftPackageItem* package) {
        return std::ranges::count(SoldElsewhere, package->packageClass) > 0;
    });
    return packages;
}

// Worked out anew at each call, so the answer follows packages as they open and close. A tag whose
// packages are all sold elsewhere counts as empty.
std::vector<PackageTagType> tagsInUse()
{
    std::vector<PackageTagType> tags;
    for (const auto& [tag, name] : Tags)
        if (!packagesOn(tag).empty()) tags.push_back(tag);
    return tags;
}

} // namespace

void IapStore::showPackageTab(PackageTagType wanted)
{
    const std::vector<PackageTagType> tags = tagsInUse();
    // A tag without packages gives way to the first one in use, and to Clothes when there is none.
    // m_curTag must be set before the bar is laid out, as the bar marks the chosen tab by it.
    m_curTag = std::ranges::count(tags, wanted) > 0 ? wanted : tags.empty() ? Clothes : tags.front();
    initPackageTagTabLayer();
    // A menu is built when its tag is first shown and then kept, hidden while another tag is open.
    // packageCooldownUpdate drops those that no longer fit.
    if (!m_packageMenus.contains(m_curTag)) m_packageMenus[m_curTag] = createIapPackageMenu(m_curTag);
    for (const auto& [tag, menu] : m_packageMenus) menu->setVisible(tag == m_curTag);
}

// The bar is as long as it needs to be; whichever tabs stand at its ends are round there.
void IapStore::initPackageTagTabLayer()
{
    const std::vector<PackageTagType> tags = tagsInUse();
    // All tabs are hidden first, because the loop below visits just those in use and would leave a
    // tab that has emptied on view.
    for (const auto& [tag, name] : Tags) need<Node>(name + "_tab_layer")->setVisible(false);
    auto* bar = need<QzSprite>("package_tab_bg");
    const float width = need<Node>("cloth_tab_layer")->contentSize().width;
    bar->setVisible(!tags.empty());
    need<Node>("no_packages_layer")->setVisible(tags.empty());
    bar->setContentSize({width * static_cast<float>(tags.size()), bar->contentSize().height});

    // Has to follow the change of size above, since it takes the left end from the new width. With
    // three tabs of 150 and the bar at 400, the bar is 450 wide and the tabs get 175, 325 and 475.
    float x = bar->x() - bar->contentSize().width / 2;
    for (const PackageTagType tag : tags) {
        const std::string name = Tags.at(tag) + "_tab";
        auto* layer = need<QzLayer>(name + "_layer");
        layer->setVisible(true);
        layer->setX(std::exchange(x, x + width));
        layer->setCustomizeTouchRect(layer->getSelfRectInNode(), true);
        onTap(name + "_layer", [this, tag] {
            if (tag == m_curTag) return;
            AudioHelper::getInstance()->playGameEffect("Common:button2");
            showPackageTab(tag);
        })->noClickMoveEffect();

        const bool isFirst = tag == tags.front(), isLast = tag == tags.back();
        // A single tab is "alone", two are "left" and "right", and with three or more those
        // between the ends are "middle".
        const std::string shape = isFirst ? (isLast ? "alone" : "left") : (isLast ? "right" : "middle");
        auto* chosen = need<QzSprite>(name + "_bg_choose");
        chosen->loadSpriteTexture("game/ui/system/iap/tag_" + shape + ".png");
        chosen->setVisible(tag == m_curTag);
        showTabLabel(name + "_label", tag == m_curTag ? ChosenStyle : OtherStyle);
    }
}

IapStore::IapPackageMenu* IapStore::createIapPackageMenu(PackageTagType tag)
{
    std::vector<IapPackageItem*> entries;
    for (const IapGiftPackageItem* package : packagesOn(tag))
        if (auto* entry = create<IapPackageItem>(sceneJson(), package->id)) entries.push_back(entry);

    // Clothes have a scroll area of their own with two entries to a row; the other tags share one
    // area with three to a row. As their menus lie on top of each other there, showPackageTab must
    // hide all but the current one.
    const bool isLarge = tag == Clothes;
    auto* area = need<QzLayer>(isLarge ? "outfit_entry_scroll_rect" : "sale_entry_scroll_rect");
    auto* menu =
        create<IapPackageMenu>(Rect{{}, area->contentSize()}, entries,
                               isLarge ? ScrollRowInfo{2, 12, 4} : ScrollRowInfo{3}, isLarge ? 0.f : 20.f, 0.f);
    menu->setMenuItemClickEvent([this, menu](Node* entry, QzTouchEvent& tap) {
        if (menu->containsTouchLocation(tap.touch))
            onIapPackageItemClick(static_cast<IapPackageItem*>(entry)->packageId());
    });
    area->addChild(menu);
    return menu;
}

// Finds entries just in the menus built so far. A package whose tag has not been shown yet gives
// null.
IapPackageItem* IapStore::packageEntry(int packageId) const
{
    for (const auto& [tag, menu] : m_packageMenus)
        for (int i = 0; IapPackageItem* entry = menu->getMenuItemByIndex(i); ++i)
            if (entry->packageId() == packageId) return entry;
    return nullptr;
}

// A list is dropped when a package has opened or closed, and built again when it is needed.
void IapStore::packageCooldownUpdate()
{
    // Tells whether a menu still lists exactly the open packages, and updates its entries on the
    // way. Equal counts are not enough: with 4 and 5 open and 4 and 6 in the menu, 6 is not found
    // and the answer is false. Entry 4 has been updated by then, which doesn't matter as the menu
    // is dropped.
    const auto refresh = [](PackageTagType tag, const IapPackageMenu& menu) {
        const auto packages = packagesOn(tag);
        if (std::ssize(packages) != menu.getMenuItemCount()) return false;
        for (int i = 0; IapPackageItem* entry = menu.getMenuItemByIndex(i); ++i) {
            if (std::ranges::find(packages, entry->packageId(), &IapGiftPackageItem::id) == packages.end())
                return false;
            entry->initCooldownView();
            entry->reloadBuyedCountData();
        }
        return true;
    };
    // A stale menu is taken out of its scroll area as its map entry goes; otherwise it would stay
    // on view beneath the new one.
    std::erase_if(m_packageMenus, [&](const auto& list) {
        if (refresh(list.first, *list.second)) return false;
        list.second->removeFromParent();
        return true;
    });
    // Builds the current list again if it was dropped, and moves to another tag if this one has
    // emptied. While another tab of the store is open this waits until the packages are shown
    // again.
    if (m_curTab == Sale) showPackageTab(m_curTag);
    refreshTopScroll();
}

void IapStore::onIapPackageItemClick(int packageId)
{
    trackPackage(PackageStep::Opened, packageId);
    const IapGiftPackageItem* package = packageOf(packageId);
    // A free package needs no confirmation and skips the dialog.
    if (package && package->priceType == IapGiftPackageItem::Free) return buyPackage(this, {.packageId = packageId});
    showGiftPackageBuyDialog(packageId, this);
}

// The package may have closed by now, so its lookup can fail; recording the purchase and closing
// the dialog don't depend on it. The contribution is per piece: 5 each for 3 pieces gives a tip of
// 15.
void IapStore::onBuyPackageSuccess(int packageId, int count)
{
    trackPackage(PackageStep::Bought, packageId);
    const IapGiftPackageItem* package = packageOf(packageId);
    if (package && package->contribution > 0 && ActivityHelper::isOpen(ActivityType::FullServerPackages)) {
        GameManager::getInstance()->refreshFullServerBuyPackage();
        showTextTip(TextHelper::fillIn("2584", {{"<num>", std::to_string(package->contribution * count)}}));
    }
    closeGiftPackageBuyDialog();
    if (IapPackageItem* entry = packageEntry(packageId)) entry->reloadBuyedCountData();
}
