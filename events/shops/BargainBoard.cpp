/*
 * Lets the player pay tokens towards a discount on a chosen outfit and shows how far it has come.
 * init() must run first, since everything else uses the pointers it stores. A tap on an outfit
 * changes selected_ and calls refreshView(), which reads the standings anew, redraws the steps and
 * prices and puts the amount back to 1. contribute() sends the amount for the selected outfit and
 * redraws when the answer arrives.
 */
#include "events/shops/BargainBoard.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/PriceRow.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Bargains.h"
#include "config/tables/Events.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

using bargaining::Standing;

// 30 gives "-30%", and no discount gives an empty text.
std::string percentOff(int discount) { return discount == 0 ? "" : "-" + std::to_string(discount) + "%"; }
// Outfit 2 with "_icon" gives "outfit_02_icon". The zero is fixed, so names come out with two
// digits only for outfits 1 to 9.
std::string partOfButton(int outfit, const char* part) { return "outfit_0" + std::to_string(outfit) + part; }

} // namespace

void BargainBoard::init(Screen& screen, Node* layout, const ActivityTemplate& event, PBase* scene)
{
    constexpr int Contribute = 40091;
    screen_ = &screen;
    layout_ = layout;
    // Kept as a pointer like the screen, the layout and the scene: all four must outlive the
    // board.
    event_ = &event;
    scene_ = scene;
    PBase::initItemIcon(screen_->need<QzSprite>("token_icon"), event_->TokenType);
    screen_->onTap("reduce_btn", [this] { setAmount(std::max(1, amount_ - 1)); })->noClickMoveEffect();
    // The comparison adds 1 or 0. With 4 as the most to pay, 3 becomes 4 and 4 stays. The limit is
    // worked out at each tap, as it depends on the tokens and the selected outfit.
    screen_->onTap("add_btn", [this] { setAmount(amount_ + (amount_ < mostToPay())); })->noClickMoveEffect();
    contributeButton_ = screen_->putButton(Contribute, [this] { contribute(); });

    auto* pattern = screen_->need<QzLayer>("activity15_salepoint_layer");
    // The copies are the markers that show. The hidden pattern must stay in the layout, because
    // showSteps() measures from its position.
    for (LayoutPart& marker : markers_) marker = LayoutPart::copy(pattern, pattern->parent());
    pattern->setVisible(false);

    // Outfits count from 1, and the same number finds the row of the table and the nodes of the
    // button.
    for (int outfit = 1; outfit <= bargaining::Outfits; ++outfit) {
        const DiscountTemplate& row = DiscountTemplate::get(outfit);
        screen_->need<QzSprite>(partOfButton(outfit, "_icon"))->loadSpriteTexture(row.ClothesIcon);
        screen_->write(partOfButton(outfit, "_name_label"), row.ClothesName);
        screen_->onTap(partOfButton(outfit, "_btn_bg"), [this, outfit] {
            selected_ = outfit;
            refreshView();
        });
    }
}

int BargainBoard::tokenCount() const { return owned(event_->TokenType); }

// What the last step doesn't need would bring nothing.
int BargainBoard::mostToPay() const
{
    const int paid = bargaining::standingOf(event_->id(), selected_).total;
    // With the last step at 100, 90 paid and 25 tokens owned, this is min(25, 10) = 10.
    return std::min(tokenCount(), bargainThresholds(DiscountTemplate::get(selected_)).back() - paid);
}

// --- showing ---

void BargainBoard::refreshView()
{
    const LayoutPart page(layout_);
    const DiscountTemplate& row = DiscountTemplate::get(selected_);
    const Standing standing = bargaining::standingOf(event_->id(), selected_);
    page.show(picture_, true);
    page.showPicture(picture_, row.Clothes);
    // All buttons are redrawn, not just the selected one, since each shows the discount of its own
    // outfit.
    for (int outfit = 1; outfit <= bargaining::Outfits; ++outfit) {
        const int discount = bargaining::standingOf(event_->id(), outfit).discount;
        page.write(partOfButton(outfit, "_sale_label"), percentOff(discount));
        page.show(partOfButton(outfit, "_sale_bg"), discount != 0);
        page.show(partOfButton(outfit, "_btn_choose_bg"), outfit == selected_);
    }
    showSteps(row, standing.total);
    showPrices(row, standing);

    const bool isFinal = bargaining::isFinalPhase(*event_);
    page.show("activity15_final_layer", isFinal);
    page.show("activity15_mydiscount_layer", !isFinal);
    screen_->write("contribution_count_label", std::to_string(standing.own));
    screen_->write("owned_count_label", "/" + std::to_string(tokenCount()));
    // The amount is 1 even for a player without tokens. The buttons are grey then, and
    // contribute() still refuses.
    setAmount(1);
    for (QzBase* button : std::initializer_list<QzBase*>{screen_->need<QzSprite>("reduce_btn"),
                                                         screen_->need<QzSprite>("add_btn"), contributeButton_})
        button->setGrayEnabled(tokenCount() < 1);
}

void BargainBoard::showSteps(const DiscountTemplate& row, int total)
{
    const auto thresholds = bargainThresholds(row);
    auto* bar = screen_->need<QzSprite>("activity15_progress");
    screen_->write("progress_count_label", TextHelper::translateEntryById("2519") + std::to_string(total));
    showProgress(bar, total, thresholds.back());
    const Vec2 start = screen_->need<Node>("activity15_salepoint_layer")->position();
    // Turns tokens into a distance along the bar: with a width of 400 and the last step at 100,
    // each token takes 4, so a step at 25 lies 100 from the start. The 1 keeps a last step of 0
    // from dividing by zero.
    const float perToken = bar->contentSize().width / static_cast<float>(std::max(1, thresholds.back()));
    // Thresholds and discounts are read by the marker's index, so the row must give at least as
    // many of each as there are markers.
    for (std::size_t step = 0; step < markers_.size(); ++step) {
        const LayoutPart& marker = markers_[step];
        const int discount = row.DiscountRun()[step];
        // A step without a discount isn't used by this outfit, and its marker is hidden.
        marker.root()->setVisible(discount >= 1);
        marker.root()->setPosition(start + Vec2{perToken * static_cast<float>(thresholds[step]), 0});
        marker.write("sale_point_label", percentOff(discount));
        marker.write("discount_count_label", std::to_string(thresholds[step]));
    }
}

void BargainBoard::showPrices(const DiscountTemplate& row, const Standing& standing)
{
    const auto* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(row.PackageId);
    // Without a package the currency id is 0. The former amount is filled in only when there is a
    // discount to compare with.
    PriceTag price{package ? package->getCurrencyId() : 0, std::to_string(standing.price)};
    if (standing.discount != 0) price.formerAmount = std::to_string(row.Price);
    PriceRow{.amount = "sale_price_label", .formerAmount = "old_price_label", .strike = "old_price_line"}.show(layout_,
                                                                                                               price);
    // The same tag goes into the nodes of the final offer, whichever phase it is.
    PriceRow{.icon = "final_price_icon",
             .amount = "final_price_label",
             .formerAmount = "original_price_label",
             .strike = "original_price_line"}
        .show(layout_, price);
    screen_->need<Node>("final_sale_layer")->setVisible(standing.discount != 0);
    screen_->write("final_sale_point_label", percentOff(standing.discount));
}

// --- paying in ---

void BargainBoard::setAmount(int amount)
{
    amount_ = amount;
    screen_->write("free_count_label", std::to_string(amount));
}

void BargainBoard::contribute()
{
    // Drops a tap that follows the last one too soon, so that a double tap doesn't pay twice.
    if (!QzUtils::canClick("BargainItem", 500)) return;
    Screen::playButtonEffect();
    if (!isStillOpen(scene_, *event_)) return;
    // The final phase may have begun since the page was drawn. Nothing is paid then; the redraw
    // shows the final layer.
    if (bargaining::isFinalPhase(*event_)) return refreshView();
    // Checked again here, as tokens may have been spent since the amount was chosen.
    if (tokenCount() < amount_) return scene_->tell("2546");
    if (bargaining::standingOf(event_->id(), selected_).isAtTopStep) return scene_->tell("2617");
    // Redraws whether or not the tokens were taken, as the standing may have moved either way. A
    // refusal has the same message as an outfit already at its top step.
    bargaining::bargainItem(*event_, selected_, amount_, screen_->whileShown([this](bool isTaken) {
        scene_->tell(isTaken ? "2573" : "2617");
        refreshView();
    }));
}
