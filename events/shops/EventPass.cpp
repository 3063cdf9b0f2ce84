/*
 * Answers what the pass of an event contains, whether it is bought and whether a coupon makes it
 * cheaper, and sells it in a dialog. Tiers come from PassTemplate, points and claims from the
 * shared ActivityData, and the purchase state from the gift package. The dialog remembers the
 * product whose price it has shown and compares it again on the tap, so that the player pays only
 * what she has seen.
 */
#include "events/shops/EventPass.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/PriceRow.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "config/tables/Events.h"
#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"
#include "events/ActivityHelper.h"
#include "events/pieces/Countdown.h"
#include "events/pieces/EventTips.h"
#include "events/shops/ItemCell.h"
#include "events/shops/PackageInfoDialog.h"

// Goes by key and not by the table's own order, which gives the tiers their sequence. Keys are
// tried from 1 to the number of rows, so they must run without gaps: 40 rows need the keys 1 to
// 40.
std::vector<const PassTemplate*> event_pass::tiersOf(int activityId)
{
    std::vector<const PassTemplate*> tiers;
    for (int key = 1; key <= std::ssize(PassTemplate::all()); ++key)
        if (const auto* tier = PassTemplate::find(key); tier && tier->ActivityId == activityId) tiers.push_back(tier);
    return tiers;
}

bool event_pass::takesPoints()
{
    const auto isUnfinished = [](int event) {
        const int points = GameManager::getInstance()->activityData.getActivityPlane(event, 0);
        // Tiers that need 10, 20 and 30 points leave something to reach at 29, but nothing at 30.
        return std::ranges::any_of(tiersOf(event), [points](const auto* tier) { return tier->TokenNum > points; });
    };
    return std::ranges::any_of(ActivityHelper::getOpenActivitysByType(ActivityType::PassAward), isUnfinished);
}

int event_pass::packageOf(const ActivityTemplate& event) { return leadingInt(event.Para); }

bool event_pass::isBought(const ActivityTemplate& event)
{
    IapGiftPackageItem* pass = packageById(packageOf(event));
    // The package may not be known, which counts as not bought.
    return pass && pass->getBuyedCount() > 0;
}

// Takes the first matching row of the coupon table. The player must hold the coupon, and it must
// be open at this moment, so the answer can change while a page is shown.
std::string event_pass::couponProductOf(const ActivityTemplate& event)
{
    for (const CouponTemplate& row : CouponTemplate::all()) {
        // The cast gives null for an unknown id as well as for an item that is no coupon.
        const auto* coupon = dynamic_cast<const CouponItem*>(ItemDataManager::getInstance()->getItemById(row.id()));
        if (row.packId == packageOf(event) && coupon && coupon->count > 0 &&
            coupon->getItemOpenState() == CouponItem::Open)
            return row.iapId;
    }
    return {};
}

namespace {

// Lists the second rewards and sells the pass, at the coupon's price if there is one. It closes
// itself as soon as a reward arrives.
class PassDialog : public TipDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_30_pass_popup.json", scene)) return false;
        // Set first, because event(), the price and the list all go by it.
        activityId_ = event.id();
        showLayoutTexts();
        startCountdown(need<QzLayer>("endtime_label"), event);
        showPrice();
        onTap("purchase_btn", [this] { buy(); })->noClickMoveEffect();
        initItemList();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_GETACTIVITYREWARD", [this](Event&) { closeDialog(); });
    }

private:
    // Looked up by id each time, so the dialog keeps no reference to the row.
    const ActivityTemplate& event() const { return ActivityTemplate::get(activityId_); }

    // It is worth nothing once she has paid the full price.
    bool hasCouponToTake() const
    {
        // True while the first tier's free reward is a coupon that is still unclaimed. With the
        // key 21 for that tier, the claim is looked up under 20.
        const std::vector<const PassTemplate*> tiers = event_pass::tiersOf(activityId_);
        return !tiers.empty() && CouponTemplate::find(tiers.front()->ItemA1) &&
               !GameManager::getInstance()->activityData.isClaimActivityReward(activityId_, tiers.front()->id() - 1);
    }

    void showPrice()
    {
        const std::string usual = IapManager::getInstance()->getIapItemPrice(event_pass::packageOf(event()));
        // Remembered together with the price drawn from it, for buy() to compare.
        coupon_ = event_pass::couponProductOf(event());
        need<Node>("price_sale_coupon_tips")->setVisible(!coupon_.empty());
        LayoutPart(layoutJson).show("coupon_to_come_label", hasCouponToTake());
        // With a coupon its price is the amount and the usual one becomes the former price;
        // without one the usual price stands alone.
        PriceRow{.amount = "price_sale_text_label", .formerAmount = "price_old_text_label", .strike = "price_sale_old"}
            .show(layoutJson, coupon_.empty() ? PriceTag{.amount = usual}
                                              : PriceTag{0, IapManager::getIapItemPrice(coupon_), usual});
    }

    void initItemList()
    {
        std::vector<const PassTemplate*> tiers = event_pass::tiersOf(activityId_);
        // Tiers without a second reward would leave empty cells. They go before the cells are
        // counted, so that cells and tiers share their index.
        std::erase_if(tiers, [](const PassTemplate* tier) { return tier->ItemB1 == 0; });
        const Cells list = putCells(
            {.area = need<Node>("item_rect"), .pattern = need<QzLayer>("item_layer"), .columns = 4}, tiers.size());
        for (std::size_t i = 0; i < tiers.size(); ++i)
            showItemCell(LayoutPart(list.cells[i]), {tiers[i]->ItemB1, tiers[i]->NumB1});
    }

    void buy()
    {
        playButtonEffect();
        if (!isStillOpen(ownerScene, event())) return;
        // Any change counts, also a coupon that has opened meanwhile. The new price is drawn and
        // the purchase ends here, so she has to tap again to accept it.
        if (event_pass::couponProductOf(event()) != coupon_) { // it has run out since she was told the price
            showPrice();
            return ownerScene->tell(texts::OfferHasChanged);
        }
        // Passes on the very product whose price is shown; the key is empty when no coupon
        // applies.
        buyPackage(ownerScene, {.packageId = event_pass::packageOf(event()), .productKey = coupon_});
    }

    int activityId_ = 0;
    std::string coupon_; // the cheaper product whose price is shown
};

} // namespace

void PassAwardBuyView::showView(const ActivityTemplate& event, PBase* scene)
{
    // If init() fails there is no dialog, and nothing is shown.
    if (auto* dialog = engine::create<PassDialog>(event, scene)) dialog->show(scene);
}
