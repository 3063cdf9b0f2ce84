/*
 * Fills one card of the store from the offer's configuration and keeps its remaining count
 * current. The card is a copy of a layout layer, and it must exist before the functions that write
 * into it. The kind of offer is settled next, because goods, price and token are each written
 * according to it. These are written once, while the count, the countdown and the answer to
 * whether the card takes taps are worked out again by updateCooldown. The store reads that answer
 * when the card is tapped.
 */
#include "Classes/game/scene/purchases/IapStoreItem.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityHelper.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

using Offers = IapConfigHelper;

// Fails when the layout has no item_entry_layer; createIapMenu then leaves the offer out of its
// list.
bool IapStoreItem::init(const QzLayerJson* templates, int offerId)
{
    QzLayer* original = templates->getSubLayer("item_entry_layer");
    if (!original) return false;
    offerId_ = offerId;
    // The order of the tests matters: an offer with free times is ForVideo even if its page is
    // "diamond", so it never gets as far as the money price. An offer that passes neither test
    // keeps the default, ForGameMoney.
    if (Offers::getIapItemFreeTimes(offerId) > 0)
        kind_ = ForVideo;
    else if (Offers::getIapItemPage(offerId) == "diamond")
        kind_ = ForRealMoney;
    setName("offer_" + std::to_string(offerId));
    setContentSize(original->contentSize());
    useAnchor(0, 0);
    addChild(card_ = PackageParts::copyOf(original));

    showGoods();
    showPrice();
    showEventToken();
    updateCooldown();
    // An offer with neither free times nor a limit is settled by the one call above and needs no
    // timer.
    if (kind_ == ForVideo || Offers::getIapItemLimitTimes(offerId) > 0)
        schedule(
            "iap_item_cd", [this](float) { updateCooldown(); }, 1);
    return true;
}

void IapStoreItem::showGoods()
{
    const bool isFree = kind_ == ForVideo;
    const ItemCount goods = Offers::getIapItemReward(offerId_);
    // The picture and the count each have two possible places. A video offer of 5 pieces passes ""
    // to item_icon and item_num_label, and puts its picture in item_getfree_icon and "x5" in the
    // free reward row. Other offers do it the other way round, and leave out the count if
    // isShowRewardNum says so.
    const std::string picture = Offers::getIapItemIconFilename(offerId_), count = "x" + std::to_string(goods.count);
    PackageParts::showLines(card_, "item_title_label", Offers::getIapItemName(offerId_));
    PackageParts::showPicture(card_, "item_icon", isFree ? "" : picture);
    PackageParts::showPicture(card_, "item_getfree_icon", isFree ? picture : "");
    PackageParts::showNote(card_, "", "item_num_label", !isFree && Offers::isShowRewardNum(offerId_) ? count : "");
    PackageParts::showNote(card_, "", "item_bonus_label", Offers::getIapItemBonusDespcription(offerId_));
    PackageParts::showNote(card_, "item_discount_bg", "item_discount_label",
                           Offers::getIapItemDiscountDescription(offerId_));
    PriceRow{.icon = "item_getfree_reward", .amount = "item_getfree_reward_label"}.show(
        card_, isFree ? PriceTag{goods.itemId, count} : PriceTag());
    if (isFree) PackageParts::showPicture(card_, "item_saletimes_bg", "game/ui/system/iap/freetimes_bg.png");
}

void IapStoreItem::showPrice()
{
    const ItemCount cost = Offers::getIapItemPriceInfo(offerId_);
    // Stays empty for a video offer, whose button picture takes the place of a price. For real
    // money the amount is the text from IapManager and no item is set; the configured cost is used
    // for game money alone.
    PriceTag price;
    if (kind_ == ForVideo)
        PackageParts::showPicture(card_, "item_iap_button", "game/ui/system/iap/iap_getfree_button.png");
    else if (kind_ == ForRealMoney)
        price.amount = IapManager::getInstance()->getIapItemPrice(offerId_);
    else
        price = {cost.itemId, std::to_string(cost.count)};
    PriceRow{.icon = "item_price_icon", .amount = "item_price_label"}.show(card_, price);
}

// While the nine-grid runs, its tokens come with what is bought for real money. A bonus of the same kind as the goods
// is no token, and the card names it already.
void IapStoreItem::showEventToken()
{
    const ItemCount token = Offers::getIapItemBonus(offerId_);
    const bool isToken = token.itemId > 0 && token.itemId != Offers::getIapItemReward(offerId_).itemId;
    const bool isShown =
        kind_ == ForRealMoney && isToken && token.count > 0 && ActivityHelper::isOpen(ActivityType::NineGrid);
    PackageParts::showNote(card_, "event_token", "event_token_num_label",
                           isShown ? "x" + std::to_string(token.count) : "");
    // The icon is loaded just for a token that is shown, since otherwise the item id may be 0.
    if (isShown) PBase::initItemIcon(part<QzSprite>("event_token_icon"), token.itemId);
}

// A negative count means that there is no limit and gives an empty text. At 0 the text is the time
// until the cooldown ends. Above that it is the count: 2 left of 5 fills <surplus_num> with 2 and
// <total_num> with 5, in text 1201 for videos and 1202 for the rest.
std::string IapStoreItem::limitText() const
{
    IapCooldownManager& limits = *IapCooldownManager::getInstance();
    const bool isFree = kind_ == ForVideo;
    const int left = isFree ? limits.getIapFreeTimes(offerId_) : limits.getIapLimitTimes(offerId_);
    if (left < 0) return {};
    if (left == 0) return TextHelper::convertTimeToHourMinuteSecondFormat(limits.getIapCooldown(offerId_));
    const int all = isFree ? Offers::getIapItemFreeTimes(offerId_) : Offers::getIapItemLimitTimes(offerId_);
    return TextHelper::fillIn(isFree ? "1201" : "1202",
                              {{"<surplus_num>", std::to_string(left)}, {"<total_num>", std::to_string(all)}});
}

void IapStoreItem::updateCooldown()
{
    IapCooldownManager& limits = *IapCooldownManager::getInstance();
    // Compared with 0 and not tested for being positive, because a negative count stands for no
    // limit and must not block the offer.
    eligible_ = limits.getIapFreeTimes(offerId_) != 0 && limits.getIapLimitTimes(offerId_) != 0;
    // Only periodic offers ask whether a video is ready, and only their button says so.
    const bool asksForVideo = kind_ == ForVideo && limits.getIapCDType(offerId_) == IapCooldownInfo::Periodic;
    // Readiness is asked for last, so an offer whose times are used up stays ineligible whatever
    // the video's state.
    if (eligible_ && asksForVideo) eligible_ = QzUtils::isGetFreeRewardVideoReady(std::to_string(offerId_));
    if (auto* button = part<QzSprite>("item_iap_button"))
        button->setGrayEnabled(!eligible_ || (kind_ == ForVideo && !asksForVideo), false);
    PackageParts::showNote(card_, "item_saletimes_bg", "item_limit_label", limitText());
}
