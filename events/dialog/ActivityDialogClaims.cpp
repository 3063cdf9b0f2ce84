/*
 * Connects the reward buttons of the simple pages with their claims. bindRewards() runs once a
 * page has loaded for the first time, and sets the handler that suits its type. Each handler plays
 * the click sound, lets mayClaim() decide and only then goes on to onGetActivityRewardReq(), which
 * picks the manner of the claim.
 */
#include "Classes/game/util/text/CommonTexts.h"
#include "events/dialog/ActivityDialog.h"

#include "events/dialog/pages/Pages.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/TierTexts.h"

using enum ActivityType;

void ActivityDialog::bindRewards(ActivityLayerBase* page)
{
    switch (page->activityType) {
    case Exchange:
    case TreasureMap:
    case GiveFlowers:
        page->onRewardClicked = [this, page](int id) { onExchangeItemClicked(page, id); };
        break;
    case SpentTokens:
    case GainedTokens:
    case ClothesPoints:
    case TaskGrid:
    case LoginRewards:
    case LimitedLottery:
    case FavorPoints:
        page->onRewardClicked = [this, page](int id) { onReceiveItemClicked(page, id); };
        break;
    case ActivityType::RechargeReward:
        // The id from the button is dropped, as this type claims with reward 0.
        page->onRewardClicked = [this, page](int) { onRechargeRewardOfOneClaimButtonEventClicked(page); };
        break;
    // Other types keep whatever handler they already have.
    default:
        break;
    }
}

void ActivityDialog::onExchangeItemClicked(ActivityLayerBase* page, int rewardId)
{
    playButtonEffect();
    if (mayClaim(ownerScene, *page->activityTemplate, rewardId)) onGetActivityRewardReq(page, rewardId);
}

void ActivityDialog::onReceiveItemClicked(ActivityLayerBase* page, int rewardId)
{
    playButtonEffect();
    const ActivityTemplate& event = *page->activityTemplate;
    // A day of the calendar that is still to come says nothing.
    const bool isToCome = page->activityType == LoginRewards && page->reward(rewardId).state == RewardState::NotReached;
    // The silence holds only while the event is open. After that a day not reached goes on to
    // mayClaim() like the rest.
    if (isToCome && ActivityHelper::isOpen(&event)) return;
    // std::cref matters here, since bind_front would otherwise store a copy of the whole template.
    const TierTips tips{.claimed = texts::HadThisPresent,
                        .notReached = std::bind_front(tier_texts::shortfall, std::cref(event))};
    if (mayClaim(ownerScene, event, rewardId, tips)) onGetActivityRewardReq(page, rewardId);
}

void ActivityDialog::onRechargeRewardOfOneClaimButtonEventClicked(ActivityLayerBase* page)
{
    playButtonEffect();
    if (mayClaim(ownerScene, *page->activityTemplate, 0)) onGetActivityRewardReq(page, 0);
}

void ActivityDialog::onGetActivityRewardReq(ActivityLayerBase* page, int rewardId)
{
    const ActivityType type = page->activityType;
    ClaimManner manner{.refusal = refusalsOf(*page->activityTemplate), .analytics = &EventClaim::reportsWithPrice};
    // RechargeReward and TaskGrid keep the default ribbon. GiveFlowers shares the handler of
    // Exchange but not its ribbon, and gets 2417.
    if (type != ActivityType::RechargeReward && type != TaskGrid)
        manner.ribbon = type == Exchange || type == TreasureMap ? RibbonType::Reward2416 : RibbonType::Reward2417;
    page->claim(rewardId, manner);
}
