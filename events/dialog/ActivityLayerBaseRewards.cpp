#include "events/dialog/ActivityLayerBase.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/TierTexts.h"

namespace {

std::string countOf(const ActivityAwardInfo& award)
{
    return award.itemCount > 1 ? "x" + std::to_string(award.itemCount) : "";
}

void showRewards(const std::vector<ItemCount>& rewards, std::optional<RibbonType> ribbon)
{
    PBase* scene = PBase::getInstance();
    if (!scene || rewards.empty()) return;
    if (!ribbon) return scene->showItemDetailList(rewards, 0, PBase::ItemZ);
    scene->showItemDetail(rewards.front().itemId, rewards.front().count, PBase::ItemZ, PBase::PopsIn, *ribbon,
                          ButtonType::Share);
}

void track(EventClaim claim, const ActivityLayerBase::ClaimManner& manner)
{
    claim.rewardId -= manner.isTask; // reports() counts places from 1
    std::vector<BrightmereEvent> reports = claim.reports();
    if (manner.tracksPrice && claim.price.itemId && !claim.rewards.empty())
        reports.insert(reports.begin(),
                       BrightmereHelper::genConsumptionEvent(claim.price.itemId, claim.price.count, SpentInEvent,
                                                             claim.rewards.front().itemId));
    BrightmereHelper::trackEvent(reports);
}

} // namespace

// --- the list ---

void ActivityLayerBase::initRewardLayer()
{
    if (find("$_exchange_item_layer"))
        buildGoods(activityType == ActivityType::TreasureMap);
    else if (find(named(nodes->cell) + "_layer"))
        buildReceiveRows();
}

void ActivityLayerBase::buildRewards(const std::string& pattern, TierList::Setup setup)
{
    setup.grid.area = need<Node>(named(nodes->list));
    setup.grid.pattern = need<QzLayer>(named(pattern));
    setup.grid.arrow = find(nodes->listArrow);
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
    TextHelper::setLabelDisplayWidth(label, place->contentSize().width);
}

// --- claims ---

ActivityAwardInfo ActivityLayerBase::reward(int rewardId) const
{
    return ActivityHelper::getReward(*activityTemplate, rewardId).value_or(ActivityAwardInfo());
}

void ActivityLayerBase::claim(int rewardId, const ClaimManner& manner)
{
    auto onBooked = [manner, redraw = whileShown([this] { refreshAreas(); })](const EventClaim& claim) mutable {
        showRewards(claim.rewards, manner.ribbon);
        track(claim, manner);
        redraw();
        refreshEventDot();
    };
    claimEventReward(*activityTemplate, rewardId, onBooked, manner.refusal);
}
