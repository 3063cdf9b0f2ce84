// Two outfits for a short time: each by itself, or both in a bundle. Either way closes the other.
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/LimitedSales.h"
#include "events/ActivityHelper.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventTips.h"
#include "events/shops/ItemCell.h"
#include "events/shops/PackageInfoDialog.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace {

// One of the two, with its price.
class LimitSaleInfoView : public PackageInfoDialog {
public:
    // Needs the bundle's id besides the package, because buying the bundle closes this offer too.
    bool init(int activityId, IapGiftPackageItem& package, int bundleId, PBase* scene)
    {
        if (!PackageInfoDialog::init("game/json/UI/System/event/event_29_detail_popup.json", package, scene))
            return false;
        PackageParts::showLines(layoutJson, "tips_label_2622_1124", TextHelper::translateEntryById("2622"));
        const PackageParts parts(layoutJson, package);
        parts.showContribution();
        parts.showPrice();

        // Either the outfit itself or the bundle being gone ends the offer. The button then gives
        // way to the text.
        const bool isLeft = package.isHavaBuyCount() && canBuyPackage(bundleId);
        write("owned_label", isLeft ? "" : TextHelper::translateEntryById("7136020"));
        auto* button = need<QzSprite>("sale_iap_button");
        button->setVisible(isLeft);
        // The id is copied, so the tap does not rely on the reference to the package.
        PBase::setDressUpButtonTouchEvents(button, [this, activityId, id = package.id](Node*, QzTouchEvent&) {
            // The event may have ended while the dialog was open. On a shortage the dialog closes,
            // and whileShown() guards that callback, which uses it.
            if (isStillOpen(ownerScene, ActivityTemplate::get(activityId)))
                buyPackage(ownerScene, {.packageId = id, .onShortage = whileShown([this] { closeDialog(); })});
        });
        return true;
    }

    void onEnter() override
    {
        PackageInfoDialog::onEnter();
        // A purchase arrives as a reward, after which the price and the button shown here would be
        // out of date.
        listen("EVENT_GETACTIVITYREWARD", [this](Event&) { closeDialog(); });
    }
};

// Shows both outfits and the bundle, and blocks what a purchase has closed. A single is bought in
// the dialog that showSingle() opens, the bundle from the page itself.
class LimitSaleView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        // The layer methods below read `sale_`, so it is set before the base class builds the
        // page.
        sale_ = limitedSaleOf(request.event);
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_29_limitsale.json");
    }

private:
    // The nodes count from 01: index 0 gives "01" and 1 gives "02".
    static std::string numberOf(std::size_t single) { return "0" + std::to_string(single + 1); }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        // A bundle of 0 means that the event has no sale, so there is nothing to price or to tap.
        if (sale_.bundle == 0) return;
        PackageParts::showLines(layout, "tips_label_2620_1051", TextHelper::translateEntryById("2620"));
        writeOwnText("purchase_label_2619_2006");
        writeOwnText("reward_label_2621_1004");
        putScrollingText(need<QzLayer>("detail_label"), activityTemplate->info1, nullptr, RichTextAlign::Center);
        for (std::size_t i = 0; i < sale_.singles.size(); ++i) {
            const int id = sale_.singles[i];
            // The id is copied for the later tap. The same number names the view button and the
            // price nodes of an outfit.
            onTap("model_" + numberOf(i) + "_view_btn", [this, id] { showSingle(id); })->noClickMoveEffect();
            showPrice(id, numberOf(i) + "_");
        }
        onTap("purchase_btn", [this] { buyBundle(); })->noClickMoveEffect();
        showPrice(sale_.bundle, "");
    }

    // One method serves all the prices, as their nodes differ only by prefix: "01_price_label"
    // belongs to the first outfit, "price_label" to the bundle.
    void showPrice(int id, const std::string& prefix)
    {
        const std::string icon = prefix + "price_icon", amount = prefix + "price_label",
                          former = prefix + "oldprice_label", strike = prefix + "sale_price_old";
        // A package that is not known leaves its nodes untouched.
        if (IapGiftPackageItem* package = packageById(id))
            PackageParts(layout, *package)
                .showPrice({.icon = icon, .amount = amount, .formerAmount = former, .strike = strike});
    }

    void initRewardLayer() override
    {
        // The list shows the rewards of the event's own row, not those read from the packages.
        const auto slots = ActivityHelper::getActivityTemplateRewardItems(*activityTemplate);
        const Cells list = putCellsSideways(
            {.area = need<Node>("item_list_rect"), .pattern = need<QzLayer>("item_layer")}, slots.size());
        for (std::size_t i = 0; i < slots.size(); ++i) showItemCell(LayoutPart(list.cells[i]), slots[i].reward);
    }

    // Shows either two dressed figures on their stands or the one model that the event names.
    void initModelLayer() override
    {
        // Both are needed: the event must ask for figures, and the layout must have the nodes to
        // hold them.
        const bool hasFigures = activityTemplate->Type && layout->getSubNode("event_model_01");
        // An empty name keeps the single model away when the two figures take its place.
        figure.show(layout, false, hasFigures ? "" : activityTemplate->Model);
        need<Node>("stands_layer")->setVisible(hasFigures);
        for (std::size_t i = 0; hasFigures && i < sale_.singles.size(); ++i) {
            std::vector<int> clothes;
            // The outfit is put together from what the package brings. Without the package the
            // list stays empty and the model is still placed.
            if (const IapGiftPackageItem* package = packageById(sale_.singles[i]))
                for (const ItemCount& item : package->rewardItems) clothes.push_back(item.itemId);
            EventFigure::dress(EventFigure::putModel(need<Node>("event_model_" + numberOf(i))), clothes);
        }
    }

    // Marks what is owned and shuts the bundle's button once the offer is over.
    void refreshRewardsLayer() override
    {
        // Without all the packages their state cannot be told, so nothing is marked or blocked
        // yet.
        if (!packageById(sale_.bundle) || !std::ranges::all_of(sale_.singles, packageById)) return;
        // A bundle that can no longer be bought is taken as owned.
        const bool hasBundle = !canBuyPackage(sale_.bundle);
        need<Node>("claimed_icon")->setVisible(hasBundle);
        // The bundle contains both outfits, so owning it marks both; otherwise each goes by its
        // own package.
        for (std::size_t i = 0; i < sale_.singles.size(); ++i)
            need<Node>("model_" + numberOf(i) + "_owned")->setVisible(hasBundle || !canBuyPackage(sale_.singles[i]));
        // The button stays open only while nothing has been bought. With the first outfit bought,
        // the bundle itself may still count as available, but the button closes.
        if (!hasBundle && std::ranges::all_of(sale_.singles, canBuyPackage)) return;
        auto* button = need<QzSprite>("purchase_btn");
        button->setGrayEnabled(true);
        // Gray is only the look; this also stops the taps. No step here opens the button again.
        button->setEnabled(false, true);
    }

    void showSingle(int id)
    {
        playButtonEffect();
        IapGiftPackageItem* package = packageById(id);
        // The bundle's id goes along, so that the dialog can see whether the bundle has closed the
        // offer. An unknown package opens nothing.
        if (auto* dialog =
                package ? create<LimitSaleInfoView>(activityId, *package, sale_.bundle, ownerScene) : nullptr)
            dialog->show(ownerScene);
    }

    void buyBundle()
    {
        playButtonEffect();
        // Checked at the tap, since the page can stay open beyond the end of the event.
        if (isStillOpen(ownerScene, *activityTemplate)) buyPackage(ownerScene, {.packageId = sale_.bundle});
    }

    // The ids of the bundle and the singles. The place of a single in its list also chooses its
    // nodes.
    LimitedSale sale_;
};

} // namespace

ActivityViewBase* createLimitSaleView(const PageRequest& request) { return create<LimitSaleView>(request); }
