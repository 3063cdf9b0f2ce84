/*
 * Builds the list of rewards on a page and carries out its claims. initRewardLayer() picks the
 * kind of cell by the nodes that the template has, and both kinds go through buildRewards(), which
 * gives rewardItems the list's nodes, a tap handler and a function that fills a cell. A cell is
 * drawn from one ActivityAwardInfo alone, so its look follows the reward's state. A tap goes to
 * onRewardClicked, while claim() sends the request and has the page redrawn once there is a
 * receipt.
 */
#include "events/dialog/ActivityLayerBase.h"

#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/TierTexts.h"

// --- the list ---

void ActivityLayerBase::initRewardLayer()
{
    // Goods are looked for first, so they win in a template with both kinds of cell, and one with
    // neither gets no list here. The cell's name passes through named() twice, by hand and inside
    // find(), which does no harm: once expanded it no longer begins with "$".
    if (find("$_exchange_item_layer"))
        buildGoods(activityType == ActivityType::TreasureMap);
    else if (find(named(nodes->cell) + "_layer"))
        buildReceiveRows();
}

void ActivityLayerBase::buildRewards(const std::string& pattern, TierList::Setup setup)
{
    // Whatever the caller set for the area, pattern, arrow or tap is overwritten. Only the arrow
    // may be missing, as it is looked up with find().
    setup.grid.area = need<Node>(named(nodes->list));
    setup.grid.pattern = need<QzLayer>(named(pattern));
    setup.grid.arrow = find(nodes->listArrow);
    // The callback is read at the tap and not now, so it may be set or changed after the list is
    // built. Without one a tap does nothing.
    setup.onTap = [this](int rewardId) {
        if (onRewardClicked) onRewardClicked(rewardId);
    };
    rewardItems.build(*activityTemplate, std::move(setup));
}

void ActivityLayerBase::buildGoods(bool isSideways)
{
    const auto fill = [this](QzLayer* node, const ActivityAwardInfo& good) {
        const LayoutPart cell(node);
        const std::string background = good.state == RewardState::Claimed     ? "dye_popup_item_locked.png"
                                       : good.state == RewardState::Available ? "item_bg_claimed02.png"
                                                                              : "item_bg_normal001.png";
        setFramePicture(cell, named("$_exchange_item_bg"), "game/ui/common/button/item/" + background);
        PBase::initItemIcon(cell.sprite(named("$_exchange_item_icon")), good.itemId);
        // The price is in the event's own token, so this icon is the same in each cell.
        PBase::initItemIcon(cell.sprite(named("$_exchange_changeitem_icon")), activityTemplate->TokenType);
        cell.write(named("$_exchange_item_count_label"), countOf(good));
        cell.write(named("$_exchange_item_num_label"), std::to_string(good.tokenCount));
        cell.show(named("$_exchange_item_claimed"), good.state == RewardState::Claimed);
    };
    buildRewards("$_exchange_item_layer",
                 {.grid = {.columns = 2, .columnGap = 4}, .isSideways = isSideways, .fill = fill});
}

void ActivityLayerBase::buildReceiveRows()
{
    const auto fill = [this](QzLayer* node, const ActivityAwardInfo& tier) {
        const LayoutPart row(node);
        PBase::initItemIcon(row.sprite(named(nodes->cell) + "_item_icon"), tier.itemId);
        // This name is fixed and doesn't follow the cell's prefix, so a template that uses these
        // rows has to keep it.
        row.write("activity02_receive_item_count", countOf(tier));
        setReceiveItemStatus(row, tier);
    };
    buildRewards(named(nodes->cell) + "_layer", {.fill = fill});
}

void ActivityLayerBase::setReceiveItemStatus(const LayoutPart& row, const ActivityAwardInfo& tier) const
{
    struct Look {
        std::string picture, words;
        int style;
    };
    // The number picks the picture: a claimed tier gets template02_list03.png, an available one
    // template02_list02.png. Any other state gets 01, and the condition in words instead of a
    // fixed text.
    const Look look = tier.state == RewardState::Claimed ? Look{"03", text("2404"), 1102}
                      : tier.state == RewardState::Available
                          ? Look{"02", text("2405"), 6001}
                          : Look{"01", tier_texts::condition(*activityTemplate, tier), 1001};
    const std::string cell = named(nodes->cell);
    setFramePicture(row, cell + "_bg", "game/ui/system/activity/template02/template02_list" + look.picture + ".png");
    auto* place = row.find<QzLayer>(cell + "_text01_label");
    if (!place) return;
    Label* label = UILabelHelper::reloadWrappedLabel(place, look.words);
    UILabelHelper::reloadLabelWithConfig(label, look.words, look.style);
    label->setHAlign(HAlign::Center);
    // The limit comes last because the words and the style together decide how wide the label is.
    TextHelper::setLabelDisplayWidth(label, place->contentSize().width);
}

std::string countOf(const ActivityAwardInfo& award)
{
    return award.itemCount > 1 ? "x" + std::to_string(award.itemCount) : "";
}

// --- claims ---

ActivityAwardInfo ActivityLayerBase::reward(int rewardId) const
{
    // An id that the event lacks gives a default ActivityAwardInfo, so callers needn't check for a
    // missing one.
    return ActivityHelper::getReward(*activityTemplate, rewardId).value_or(ActivityAwardInfo());
}

void ActivityLayerBase::claim(int rewardId, ClaimManner manner)
{
    // A report that the caller put into `manner` is replaced. Only the redraw is bound to the page
    // by whileShown(); the map's dot is refreshed even when the page has gone.
    manner.report = [redraw = whileShown([this] { refreshAreas(); })](const Receipt&) mutable {
        redraw();
        refreshEventDot();
    };
    claimEventReward(*activityTemplate, rewardId, std::move(manner));
}
