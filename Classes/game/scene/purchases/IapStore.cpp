/*
 * Runs the store screen: lays it out for the screen size, switches its tabs and leads requests for
 * an item or a package to the right list. Such requests end in showItemByGoldId(), which calls
 * showTab() before it scrolls, because an offer list is built when its tab is first shown and then
 * kept. The package tag travels through m_curTag, which has to be set before showTab(Sale) reads
 * it.
 */
#include "Classes/game/scene/purchases/IapStore.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

// The word is the stem of several names: tab_sale leads to tab_sale_layer, tab_sale_choose_bg,
// tab_sale_label and tab_sale_icon, and to the icon's two picture files.
constexpr std::pair<IapStore::Tab, const char*> Tabs[] = {
    {IapStore::Diamond, "tab_diamond"}, {IapStore::Special, "tab_special"}, {IapStore::Sale, "tab_sale"}};
constexpr int ChosenStyle = 806, OtherStyle = 106;
constexpr float RefreshPeriod = 60;

// Analytics count the tabs from the other end.
void trackTab(IapStore::Tab tab, const std::string& packageTab = "")
{
    // Diamond, 1 in the enum, is sent as 3, and Sale, 3 in the enum, as 1. Renumbering Tab would
    // change what is reported.
    BrightmereHelper::trackSingleEvent("package", {"0", 4 - tab, packageTab, ""});
}

} // namespace

PBase* createIapStore(SceneEnterCommand*) { return engine::create<IapStore>(); }

bool IapStore::init()
{
    if (!PBase::init()) return false;
    initSceneJson("game/json/UI/System/iap/iap.json");
    if (!sceneJson()) return false;
    // Entries and banners are copied from such layers, so the originals stay out of sight.
    for (const char* name : {"item_entry_layer", "sale_entry_layer", "outfit_entry_layer", "ads_layer"})
        need<QzLayer>(name)->setVisible(false);
    initTopDisplay();
    showLayoutTexts();
    // Has to precede createTopScroll(), which builds its pages in top_scroll_rect and copies
    // ads_layer; both are widened here.
    adaptOnResolution();
    for (const auto& [tab, name] : Tabs)
        onTap(name + std::string("_layer"), [this, tab = tab] {
            if (tab == m_curTab) return;
            AudioHelper::getInstance()->playGameEffect("Common:button2");
            showTab(tab);
        })->noClickMoveEffect();
    showTab(Diamond);
    createTopScroll();
    schedule(
        "packages", [this](float) { packageCooldownUpdate(); }, RefreshPeriod);
    IapManager::getInstance()->m_purchaseSource = IapManager::Store;
    return true;
}

void IapStore::onLeave()
{
    // The mark is set by the enter command and must not outlast this visit.
    IapManager::getInstance()->m_storeFromFirstCharge = false;
    PBase::onLeave();
}

// The lists take what a tall screen has to spare.
void IapStore::adaptOnResolution()
{
    const Size design = sceneJson()->contentSize();
    // For a visible height of 1400, a design height of 1200 and margins of 40 and 20, spare is
    // 100, above is 60 and more is 60 + 100 - 20 = 140. The content rises by 60, and the lists
    // grow by 140.
    const float spare = (m_visibleSize.height - design.height) / 2;
    const float above = spare - m_marginTop, more = above + spare - m_marginBottom;
    const auto change = [this](const char* name, Vec2 by, Size grow = {}) {
        Node* node = need<Node>(name);
        node->setPosition(node->position() + by);
        if (grow != Size())
            node->setContentSize({node->contentSize().width + grow.width, node->contentSize().height + grow.height});
    };
    change("top_blackbg", {0, spare});
    change("content_layer", {0, above});
    change("buttom_blackbg", {0, -spare});
    // Moved down by as much as they grow, so the top edge of a list anchored at its bottom stays
    // where it was.
    for (const char* list : {"item_scroll_rect", "sale_entry_scroll_rect", "outfit_entry_scroll_rect"})
        change(list, {0, -more}, {0, more});
    // Half the shift for the full growth does the same for a node anchored at its centre.
    change("list_bg", {0, -more / 2}, {0, more});

    const float aside = (m_visibleSize.width - design.width) / 2;
    // A screen no wider than the design keeps the horizontal layout as it is. On one 200 wider,
    // aside is 100: the strips grow by 200 and the arrows move 100 outwards.
    if (aside <= 0) return;
    for (const char* strip : {"top_scroll_rect", "ads_layer"}) change(strip, {}, {2 * aside, 0});
    for (const char* name : {"ads002", "ads_end_bg", "ads_end_label", "next_button"}) change(name, {aside, 0});
    change("prev_button", {-aside, 0});
}

// --- tabs ---

void IapStore::showTabLabel(const std::string& name, int style)
{
    Label* label = writeOwnText(name);
    UILabelHelper::reloadLabelWithConfig(label, std::string(label->text()), style);
}

void IapStore::showTab(Tab shown)
{
    m_curTab = shown;
    for (const auto& [tab, word] : Tabs) {
        const std::string name = word;
        need<Node>(name + "_choose_bg")->setVisible(tab == shown);
        showTabLabel(name + "_label", tab == shown ? ChosenStyle : OtherStyle);
        need<QzSprite>(name + "_icon")
            ->loadSpriteTexture("game/ui/system/iap/tab_icon/" + name +
                                (tab == shown ? "_icon_choose.png" : "_icon.png"));
    }
    // Sale never gets an entry in this map, as its lists are kept by tag in m_packageMenus. For
    // the other tabs the test keeps a second visit from building the list again.
    if (shown != Sale && !m_offerMenus.contains(shown)) m_offerMenus[shown] = createIapMenu(shown);
    // When Sale is shown no key matches, so this hides every offer list built so far.
    for (const auto& [tab, menu] : m_offerMenus) menu->setVisible(tab == shown);
    for (const char* name : {"package_tab_layer", "sale_entry_scroll_rect", "outfit_entry_scroll_rect"})
        need<Node>(name)->setVisible(shown == Sale);
    if (shown == Sale) showPackageTab(m_curTag);
}

void IapStore::scrollTo(QzScrollLayer* list, const Node* entry)
{
    // The list's items are rows that hold the entries, hence the parent. A null entry, or one from
    // another list, leaves the scroll position alone.
    if (entry && list->isAncestorOf(entry))
        list->setY(list->getItemScrollPosition(list->getItemIndex(entry->parent()) - 1));
}

void IapStore::showItemByGoldId(int itemId)
{
    // Leaves m_curTag as it is, so a caller that wants a certain package tab sets it first, as
    // executeEnterCommand() does.
    if (itemId == AnyPackage) {
        showTab(Sale);
        return trackTab(Sale, "1");
    }
    if (itemId == ItemId::Trophies) {
        auto packages = IapGiftPackageManager::getInstance()->getOpenedGiftPkgItemsByRewardId(itemId, true);
        // Those that only an event sells have no tab.
        std::erase_if(packages, [](const IapGiftPackageItem* package) { return package->tagType == PackageTagType{}; });
        if (!packages.empty()) m_curTag = packages.front()->tagType;
        showTab(Sale);
        // With no package for the item the tab still opens, at the tag used last, but nothing is
        // tracked or scrolled to.
        if (packages.empty()) return;
        trackTab(Sale, std::to_string(static_cast<int>(m_curTag)));
        return scrollTo(m_packageMenus.at(m_curTag), packageEntry(packages.front()->id));
    }
    // Whatever isn't diamonds and wasn't handled above is looked for among the supplies.
    showTab(itemId == ItemId::Diamonds ? Diamond : Special);
    trackTab(m_curTab);
    // at() would throw for a list not yet built; the showTab() call above has made sure of this
    // one.
    scrollTo(m_offerMenus.at(m_curTab), offerEntry(IapConfigHelper::getSelectedIapConfigIdByMoneyId(itemId)));
}

bool IapStore::showCurrencyOffer(int itemId)
{
    showItemByGoldId(itemId);
    return true;
}

// --- the enter command ---

void IapStore::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<IapStoreCommand>(enterCommand());
    if (!command) return;
    if (command->tab != Sale) {
        IapManager::getInstance()->m_storeFromFirstCharge = command->firstChargeMark == 1;
        // A target of 0 on the diamond tab stands for diamonds. Otherwise the target item picks
        // the tab, and command->tab isn't consulted again.
        return showItemByGoldId(command->targetId == 0 && command->tab == Diamond ? ItemId::Diamonds
                                                                                  : command->targetId);
    }
    const IapGiftPackageItem* target = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(command->targetId);
    // A package that is unknown or has closed can't choose the tab, so the command's own tag is
    // used.
    m_curTag = target && target->isOpen() ? target->tagType : PackageTagType{command->tagType};
    showItemByGoldId(AnyPackage);
}

void IapStore::updateEnterCommand(int)
{
    SceneManager::getInstance()->updateTopEntryCommand(GameNumber::IapStore, IapStoreCommand::create(m_curTab, 0, 1));
}

void IapStore::onBuyedGiftPackageEnd(int, int goodsId, int count)
{
    // Packages and offers arrive through the same callback. An offer whose list hasn't been shown
    // has no entry and needs no update.
    if (IapManager::isPackage(goodsId))
        onBuyPackageSuccess(goodsId, count);
    else if (IapStoreItem* entry = offerEntry(goodsId))
        entry->updateCooldown();
}
