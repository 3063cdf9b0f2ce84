/*
 * Builds one list entry for a gift package by copying a layout template and filling the nodes that
 * a table of names points to. init() picks that table from the package's tag and class and writes
 * what stays fixed, then calls the two methods for the countdown and for what depends on
 * purchases, which can also be run again on a finished entry. The entry holds the package's id and
 * asks the manager for the package at each refresh, so a refresh does nothing once the id is no
 * longer found.
 */
#include "Classes/game/scene/purchases/IapPackageItem.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/layouts/QzLayerJson.h"

// The names of an entry's nodes.
struct IapPackageItem::Look {
    // A part that a look doesn't have gets an empty name, not a null pointer: the first character
    // of unused and soldOut is read before a node is searched for.
    const char *entry, *unused; // the template, and the part of it that belongs to another look
    const char *back, *title, *icon, *button, *soldOut;
    const char *badge, *badgeText, *time, *timeText, *limit, *limitText;
    PriceRow price;

    static const Look& of(const IapGiftPackageItem& package)
    {
        // clang-format off
        static constexpr Look sale{
            "sale_entry_layer", "", "sale_bg", "sale_title_label", "sale_icon", "sale_iap_button", "sold_out",
            "sale_discount_bg", "sale_discount_label", "sale_end_bg", "sale_end_label", "sale_weekly_bg", "sale_weekly_label",
            {}};
        // Shares its template with the box look below. Each of the two names the other's detail
        // layer as unused, so that one set of price and button nodes is left in the copy.
        static constexpr Look outfit{
            "outfit_entry_layer", "randombox_detail_layer",
            "outfit_bg", "package_name_label", "outfit_icon", "package_buy_btn", "package_soldout_icon",
            "package_offer", "package_offer_label", "outfit_time_layer", "outfit_end_label",
            "outfit_available_layer", "outfit_available_label",
            {"package_diamonds_icon", "package_price_label", "", "package_oldprice_label", "package_oldprice_line"}};
        static constexpr Look box{
            "outfit_entry_layer", "package_detail_layer",
            "outfit_bg", "randombox_name_label", "outfit_icon", "randombox_buy_btn", "",
            "", "", "outfit_time_layer", "outfit_end_label", "outfit_available_layer", "outfit_available_label",
            {"randombox_diamonds_icon", "randombox_price_label"}};
        // clang-format on
        if (package.tagType != PackageTagType::Clothes) return sale;
        // A random box under another tag has already left with the sale look, so the class matters
        // for clothes only.
        return package.packageClass == IapGiftPackageItem::RandomBox ? box : outfit;
    }
};

namespace {

IapGiftPackageItem* packageOf(int id) { return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(id); }

} // namespace

bool IapPackageItem::init(const QzLayerJson* templates, int packageId)
{
    IapGiftPackageItem* package = packageOf(packageId);
    if (!package) return false;
    packageId_ = packageId;
    look_ = &Look::of(*package);
    QzLayer* original = templates->getSubLayer(look_->entry);
    if (!original) return false;
    setName("package_" + std::to_string(packageId));
    setContentSize(original->contentSize());
    useAnchor(0, 0);
    addChild(card_ = PackageParts::copyOf(original));
    // Taken out of the copy alone, since the template must keep both detail layers for entries of
    // the other look.
    if (Node* unused = *look_->unused ? card_->childByName(look_->unused) : nullptr) unused->removeFromParent();

    PackageParts::showLines(card_, look_->title, package->packageName);
    PackageParts::showPicture(card_, look_->icon, package->iconFile);
    const PackageParts parts(card_, *package);
    parts.showBadge(look_->badge, look_->badgeText);
    parts.showPrice(look_->price);
    // This call and the next read packageId_, look_ and card_, so they have to come after all
    // three are set.
    initCooldownView();
    reloadBuyedCountData();
    return true;
}

void IapPackageItem::initCooldownView()
{
    if (IapGiftPackageItem* package = packageOf(packageId_))
        PackageParts(card_, *package).showCountdown(look_->time, look_->timeText);
}

void IapPackageItem::reloadBuyedCountData()
{
    constexpr float DotAt = 0.94f;
    IapGiftPackageItem* package = packageOf(packageId_);
    if (!package) return;
    const bool eligible = package->isHavaBuyCount();
    PackageParts(card_, *package).showLimit(look_->limit, look_->limitText);
    // A node that is absent or isn't a sprite gives null here and is skipped, so a look may lack a
    // button.
    if (auto* button = dynamic_cast<QzSprite*>(card_->findByName(look_->button)))
        button->setGrayEnabled(!eligible, false);
    if (Node* mark = *look_->soldOut ? card_->findByName(look_->soldOut) : nullptr) mark->setVisible(!eligible);
    // The condition is passed on instead of deciding whether to call at all: after the last free
    // purchase a refresh has to pass false.
    if (auto* back = dynamic_cast<QzSprite*>(card_->findByName(look_->back)))
        PBase::showRedTipsInButton(back, nullptr, eligible && package->priceType == IapGiftPackageItem::Free, DotAt);
    refreshRandomBox(*package);
}

void IapPackageItem::refreshRandomBox(const IapGiftPackageItem& package)
{
    // Whether the copy contains this node decides if a collection is shown, not the package's
    // class.
    Node* complete = card_->findByName("randombox_outfit_all_collected");
    if (!complete) return;
    const int owned = getRandomBoxCollectedNum(package), all = getRandomBoxAllNum(package);
    // With 3 of 8 pieces owned the mark is hidden and the label gets 3 and 8; at 8 of 8 the mark
    // appears.
    complete->setVisible(owned == all);
    LayoutPart(card_).write(
        "randombox_collect_label",
        TextHelper::fillIn("1245", {{"<surplus_num>", std::to_string(owned)}, {"<total_num>", std::to_string(all)}}));
}
