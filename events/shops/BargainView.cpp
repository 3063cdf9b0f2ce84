// Three outfits whose prices all players bargain down together. The page takes the tokens; the purchase store sells.
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/PriceRow.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Bargains.h"
#include "config/tables/Events.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/Bar.h"
#include "events/shops/Bargaining.h"
#include "events/shops/ShopTips.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

using bargaining::Standing;

std::string percentOff(int discount) { return discount == 0 ? "" : "-" + std::to_string(discount) + "%"; }
std::string partOfButton(int outfit, const char* part) { return "outfit_0" + std::to_string(outfit) + part; }

class BargainView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_20_contribution.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_GET_BARGAIN_INFO", [this](Event&) { refreshView(); });
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        refreshView();
        ActivityModel::sendGetBargainInfo(activityId);
    }

private:
    std::string helpText() override { return TextHelper::translateEntryById("2550"); }

    void initInfoLayer() override
    {
        constexpr int Contribute = 40091;
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        PBase::initItemIcon(need<QzSprite>("token_icon"), activityTemplate->TokenType);
        onTap("reduce_btn", [this] { setAmount(std::max(1, amount_ - 1)); })->noClickMoveEffect();
        onTap("add_btn", [this] { setAmount(amount_ + (amount_ < tokenCount())); })->noClickMoveEffect();
        contributeButton_ = putButton(Contribute, [this] { contribute(); });

        auto* pattern = need<QzLayer>("activity15_salepoint_layer");
        for (LayoutPart& marker : markers_) marker = LayoutPart::copy(pattern, pattern->parent());
        pattern->setVisible(false);

        for (int outfit = 1; outfit <= bargaining::Outfits; ++outfit) {
            const DiscountTemplate& row = DiscountTemplate::get(outfit);
            need<QzSprite>(partOfButton(outfit, "_icon"))->loadSpriteTexture(row.ClothesIcon, false);
            write(partOfButton(outfit, "_name_label"), row.ClothesName);
            onTap(partOfButton(outfit, "_btn_bg"), [this, outfit] {
                selected_ = outfit;
                refreshView();
            });
        }
    }

    // --- showing ---

    void refreshView()
    {
        const LayoutPart page(layout);
        const DiscountTemplate& row = DiscountTemplate::get(selected_);
        const Standing standing = bargaining::standingOf(activityId, selected_);
        page.show("event_img", true);
        page.setPicture("event_img", row.Clothes);
        for (int outfit = 1; outfit <= bargaining::Outfits; ++outfit) {
            const int discount = bargaining::standingOf(activityId, outfit).discount;
            page.write(partOfButton(outfit, "_sale_label"), percentOff(discount));
            page.show(partOfButton(outfit, "_sale_bg"), discount != 0);
            page.show(partOfButton(outfit, "_btn_choose_bg"), outfit == selected_);
        }
        showSteps(row, standing.total);
        showPrices(row, standing);

        const bool isFinal = bargaining::isFinalPhase(*activityTemplate);
        page.show("activity15_final_layer", isFinal);
        page.show("activity15_mydiscount_layer", !isFinal);
        write("contribution_count_label", std::to_string(standing.own));
        write("owned_count_label", "/" + std::to_string(tokenCount()));
        setAmount(1);
        for (QzBase* button :
             std::initializer_list<QzBase*>{need<QzSprite>("reduce_btn"), need<QzSprite>("add_btn"), contributeButton_})
            button->setGrayEnabled(tokenCount() < 1, true);
    }

    void showSteps(const DiscountTemplate& row, int total)
    {
        const auto thresholds = bargainThresholds(row);
        auto* bar = need<QzSprite>("activity15_progress");
        write("progress_count_label", TextHelper::translateEntryById("2519") + std::to_string(total));
        showProgress(bar, total, thresholds.back());
        const Vec2 start = need<Node>("activity15_salepoint_layer")->position();
        const float perToken = bar->contentSize().width / static_cast<float>(std::max(1, thresholds.back()));
        for (std::size_t step = 0; step < markers_.size(); ++step) {
            const LayoutPart& marker = markers_[step];
            const int discount = row.DiscountRun()[step];
            marker.root()->setVisible(discount >= 1);
            marker.root()->setPosition(start + Vec2{perToken * static_cast<float>(thresholds[step]), 0});
            marker.write("sale_point_label", percentOff(discount));
            marker.write("discount_count_label", std::to_string(thresholds[step]));
        }
    }

    void showPrices(const DiscountTemplate& row, const Standing& standing)
    {
        const auto* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(row.PackageId);
        PriceTag price{package ? package->getCurrencyId() : 0, std::to_string(standing.price)};
        if (standing.discount != 0) price.formerAmount = std::to_string(row.Price);
        PriceRow{.amount = "sale_price_label", .formerAmount = "old_price_label", .strike = "old_price_line"}.show(
            layout, price);
        PriceRow{.icon = "final_price_icon",
                 .amount = "final_price_label",
                 .formerAmount = "original_price_label",
                 .strike = "original_price_line"}
            .show(layout, price);
        need<Node>("final_sale_layer")->setVisible(standing.discount != 0);
        write("final_sale_point_label", percentOff(standing.discount));
    }

    // --- paying in ---

    void setAmount(int amount)
    {
        amount_ = amount;
        write("free_count_label", std::to_string(amount));
    }

    void contribute()
    {
        if (!QzUtils::canClick("BargainItem", 500)) return;
        playButtonEffect();
        if (tellsOfEnd(ownerScene, *activityTemplate)) return;
        if (bargaining::isFinalPhase(*activityTemplate)) return refreshView();
        if (tokenCount() < amount_) return showTip(ownerScene, "2546");
        if (bargaining::standingOf(activityId, selected_).isAtTopStep) return showTip(ownerScene, "2617");
        bargaining::bargainItem(*activityTemplate, selected_, amount_, whileShown([this](bool isTaken) {
            showTip(ownerScene, isTaken ? "2573" : "2617");
            refreshView();
        }));
    }

    std::array<LayoutPart, 3> markers_; // nodes of the layout
    TextButton* contributeButton_ = nullptr;
    int selected_ = 1, amount_ = 1;
};

} // namespace

ActivityViewBase* createBargainView(const PageRequest& request) { return create<BargainView>(request); }
