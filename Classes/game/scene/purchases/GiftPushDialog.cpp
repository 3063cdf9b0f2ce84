/*
 * Shows packages on sale as pages that can be turned, above a title, price, limit and countdown
 * shared by all of them. reload picks the ids and makes a page for each in the same order, so the
 * page number is also the index into packageIds_. Packages are looked up by id whenever they are
 * needed instead of being kept. reload has to succeed before the dialog is in use, since the
 * timer, the buy button and the tracking on closing all ask for the page shown.
 */
#include "Classes/game/scene/purchases/GiftPushDialog.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/lists/PagedList.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Events.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

namespace {

// Shared by the buy button's check and the event that restarts its wait; both must use the same
// key.
constexpr char BuyClick[] = "GIFTPUSH_BUY";

enum PopupUIType { WarmPlate = 1, CoolPlate = 2, Poster = 3, Outfit = 4 };

// May find nothing, so the result is tested before use, except in reload, which drops unknown ids
// first.
IapGiftPackageItem* packageOf(int id) { return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(id); }

// --- the three kinds of page ---

// Up to three rewards in a row around the template's place, in pictures of the package's own.
void showRewardIcons(QzLayer* page, const IapGiftPackageItem& package)
{
    constexpr float Gap = 40;
    auto* original = dynamic_cast<QzLayer*>(page->childByName("item_item_layer"));
    if (!original) return;
    const std::size_t count = std::min<std::size_t>(package.rewardItems.size(), 3);
    const float step = original->contentSize().width + Gap;
    for (std::size_t i = 0; i < count; ++i) {
        QzLayer* entry = PackageParts::copyOf(original);
        // Spreads the copies evenly around the template's x. With a width of 100 the step is 140:
        // three rewards stand at -140, 0 and 140, two at -70 and 70, and one in the middle.
        entry->setX(original->x() + step * (static_cast<float>(i) - static_cast<float>(count - 1) / 2));
        // The package may have fewer pictures than rewards; an entry without one keeps the
        // template's.
        if (i < package.popupIcons.size())
            PackageParts::showPicture(entry, "item_icon", package.popupIcons[i] + ".png");
        LayoutPart(entry).write("item_num_label", std::to_string(package.rewardItems[i].count));
        page->addChild(entry, original->zOrder());
    }
}

void fillMoneyPage(QzLayer* page, IapGiftPackageItem& package)
{
    PackageParts::showPicture(page, "item_bg",
                              package.popupUIType == CoolPlate ? "game/ui/system/iap/pushpack_bg002.png"
                                                               : "game/ui/system/iap/pushpack_bg001.png");
    PackageParts(page, package).showBadge("item_salediscount_bg", "item_salediscount_label");
    PackageParts::showPicture(page, "item_sale_model", package.modelFile);
    showRewardIcons(page, package);
}

void fillAdsPage(QzLayer* page, IapGiftPackageItem& package)
{
    if (!package.popupIcons.empty())
        PackageParts::showPicture(page, "adspush_img", package.popupIcons.front() + ".png");
}

void fillOutfitPage(QzLayer* page, IapGiftPackageItem& package)
{
    const PackageParts parts(page, package);
    parts.showBadge("closepush_sale_discount_bg", "closepush_sale_discount_label");
    parts.showModel("closepush_outfit_model");
    LayoutPart(page).writeOwnText("closepush_include_label");
    parts.showContents("closepush_item_scroll_rect", {.entry = "closepush_item_entry_layer",
                                                      .icon = "closepush_item_entry_icon",
                                                      .count = "closepush_item_count_label"});
}

// A type that isn't known gets the plain plate.
QzLayer* createPage(Screen& dialog, IapGiftPackageItem& package)
{
    // The template layer and the function that fills it are chosen together, as each function
    // looks for names that belong to its own layer.
    const auto [name, fill] = package.popupUIType == Poster   ? std::pair("adspush_layer", &fillAdsPage)
                              : package.popupUIType == Outfit ? std::pair("closepush_layer", &fillOutfitPage)
                                                              : std::pair("item_layer", &fillMoneyPage);
    // Works on a copy, so that one template can serve several packages.
    QzLayer* page = PackageParts::copyOf(dialog.need<QzLayer>(name));
    page->setName("pushed_" + std::to_string(package.id));
    fill(page, package);
    return page;
}

std::vector<int> packagesToPush(int requestedId, bool single)
{
    std::vector<int> ids;
    if (!single) {
        for (const IapGiftPackageItem* package : GiftPushDialog::getShowGiftPushItems(false))
            ids.push_back(package->id);
        // A requested package that can't be pushed empties the whole list, and reload then returns
        // false. With 11 and 12 on offer, a request for 15 gives nothing, while 0 asks for no
        // particular one and gives both.
        if (requestedId != 0 && std::ranges::find(ids, requestedId) == ids.end()) ids.clear();
    } else if (IapGiftPackageItem* package = packageOf(requestedId);
               package && package->isOpen() && package->isHavaBuyCount()) {
        // Marked as popped up here alone, so opening the full list doesn't count as a popup for
        // its packages.
        DataManager::getInstance()->setShowGiftPkgPopuped(requestedId);
        ids.push_back(requestedId);
    }
    return ids;
}

} // namespace

GiftPushDialog* GiftPushDialog::create(PBase* scene) { return engine::create<GiftPushDialog>(scene); }

bool GiftPushDialog::init(PBase* scene)
{
    constexpr int BuyButton = 40054;
    if (!TipDialog::init("game/json/UI/System/iap/iap_sale_packs.json", scene)) return false;
    // These layers serve as templates for the pages, which are made from copies, so they are
    // hidden themselves.
    for (const char* name : {"item_layer", "item_item_layer", "closepush_layer", "adspush_layer"})
        need<QzLayer>(name)->setVisible(false);
    putButton(BuyButton, [this] { onBuyButtonClickEvent(); });
    setDialogTouchRect("packs_bg");
    return true;
}

void GiftPushDialog::onEnter()
{
    TipDialog::onEnter();
    listen("EVENT_REFRESHPACKAGEBTN", [this](Event& event) {
        const int* packageId = event.get<int>();
        // An event without an id says nothing about a purchase and is ignored.
        if (!packageId) return;
        onBuyedGiftPackageEnd(0, *packageId);
        removeOnDialogCloseByTipModalDialog();
    });
    // Counts putting the goods away as a click on the buy button, so that the wait before the next
    // purchase starts from here.
    listen("EVENT_GOODS_PUT_AWAY", [](Event&) { QzUtils::countAsClicked(BuyClick); });
    schedule(
        "time left", [this](float) { showTimeLeft(); }, 1);
}

// Takes the open packages that are meant to pop up and can still be bought. Sorted, the latest
// start comes first, and equal ones keep the manager's order: starts of 100, 300 and 200 give 300,
// 200, 100. Unsorted, they stay in the manager's order, which is also the order of the pages.
std::vector<IapGiftPackageItem*> GiftPushDialog::getShowGiftPushItems(bool sorted)
{
    std::vector<IapGiftPackageItem*> packages = IapGiftPackageManager::getInstance()->getOpenedGiftPkgItems(false);
    std::erase_if(packages, [](IapGiftPackageItem* package) { return !package->popup || !package->isHavaBuyCount(); });
    if (sorted) std::ranges::stable_sort(packages, std::greater(), &IapGiftPackageItem::startTime);
    return packages;
}

// --- pages ---

bool GiftPushDialog::reload(int requestedId, bool single, int source, const std::vector<int>& packageIds)
{
    isSingle_ = single;
    source_ = source;
    // A list given by the caller is taken as it is, without the checks for open packages and
    // purchases left.
    packageIds_ = packageIds.empty() ? packagesToPush(requestedId, single) : packageIds;
    // Must come before the pages are made, as createPage gets the package through a pointer that
    // isn't tested there.
    std::erase_if(packageIds_, [](int id) { return !packageOf(id); });
    if (packageIds_.empty()) return false;
    // Comes after the test for an empty list, so a dialog with nothing to show isn't tracked, and
    // the first id can be read.
    track(Loaded, requestedId == 0 ? packageIds_.front() : requestedId);

    std::vector<QzLayer*> pages;
    for (const int id : packageIds_) pages.push_back(createPage(*this, *packageOf(id)));
    pages_ = PagedList::createIn(need<QzLayer>("item_scroll_rect"), pages, need<QzSprite>("page001"));
    pages_->setOnTurned([this](int) { onPageTurned(); });
    const auto requested = std::ranges::find(packageIds_, requestedId);
    // With pages for 11, 12 and 15, a request for 12 opens page 1; 0 or an id that isn't among
    // them opens page 0.
    pages_->openAt(requested == packageIds_.end() ? 0 : static_cast<int>(requested - packageIds_.begin()));
    setViewByGiftPkgItem(shownPackage());
    return true;
}

// Needs the pages that reload makes; at() throws if the page number doesn't fit the ids.
int GiftPushDialog::shownPackage() const { return packageIds_.at(pages_->page()); }

// What she has seen here needn't be pushed at her again.
void GiftPushDialog::onPageTurned()
{
    setViewByGiftPkgItem(shownPackage());
    // Applies only when the chapter map owns the dialog and the list was opened as a whole.
    if (auto* map = dynamic_cast<ChapterMap*>(ownerScene); map && !isSingle_)
        map->removePopupQueue(MapPopup::Package, shownPackage());
}

void GiftPushDialog::setViewByGiftPkgItem(int packageId)
{
    // If the package is gone, the texts stay as they are.
    IapGiftPackageItem* package = packageOf(packageId);
    if (!package) return;
    write("title_text_label", package->packageName);
    const PackageParts parts(layoutJson, *package);
    parts.showPrice(
        {"price_diamond_icon", "price_sale_text_label", "price_old_icon", "price_old_text_label", "price_sale_old"});
    parts.showLimit("", "item_limit_label");
    // Fills the countdown at once; otherwise the time of the page before would stand until the
    // next tick.
    showTimeLeft();
}

void GiftPushDialog::showTimeLeft() const
{
    if (IapGiftPackageItem* package = packageOf(shownPackage()))
        PackageParts(layoutJson, *package).showCountdown("sale_end_bg", "time_text_label");
}

// --- buying ---

void GiftPushDialog::onBuyButtonClickEvent()
{
    // The goods are tapped away above this button, and one tap too many would buy them again.
    if (!QzUtils::canClick(BuyClick, 1600)) return;

    track(BuyTapped, shownPackage());
    // A shortage closes this dialog; the callback goes through whileShown, since it may come when
    // the dialog is no longer there.
    buyPackage(ownerScene, {.packageId = shownPackage(),
                            .source = IapManager::PushedOffer,
                            .onShortage = whileShown([this] { closeDialog(); })});
}

void GiftPushDialog::onBuyedGiftPackageEnd(int result, int packageId)
{
    if (result != 0) return;
    // Tracked before the lookup, so a purchase counts even if its package can't be found any more.
    track(Bought, packageId);
    IapGiftPackageItem* package = packageOf(packageId);
    if (!package) return;
    // With purchases left the view is written again, so that the limit shows the new count. With
    // none left the dialog closes, even if it has other pages.
    if (package->isHavaBuyCount())
        setViewByGiftPkgItem(shownPackage());
    else
        closeDialog();
}

void GiftPushDialog::sendCloseBM() const { track(Closed, shownPackage()); }

void GiftPushDialog::track(Step step, int packageId) const
{
    std::string ids;
    // Each id is followed by a comma, the last one too: 11 and 12 give "11,12,". The full list
    // goes with every step, beside the one package concerned.
    for (const int id : packageIds_) ids += std::to_string(id) + ',';
    BrightmereHelper::trackSingleEvent("specialOffer", {ids, packageId, static_cast<int>(step), source_});
}
