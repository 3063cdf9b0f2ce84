// The limited design event: recipes from its shop, and a present at each mark of those that are made.
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/draws/DesignEvent.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/LimitClothingPopView.h"
#include "framework/nodes/QzSprite.h"

namespace {

// The present boxes are built once in initRewardLayer, which also fills lastGoal_ and boxes_.
// refreshRewardsLayer reads both, so the building has to come first.
class LimitClothingView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_23_limitdesign.json");
    }

private:
    // --- building ---

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("shop_layer", {1, 1});
        keepToEdge("design_reward_layer", {0, -1});
        keepToEdge("design_completed_layer", {-1, -1});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        initHelpButton("help_icon", TextHelper::translateEntryById("2580"));
        initHelpButton("materials_gethelp_btn", TextHelper::translateEntryById("2576"));
        onTap("shop_icon", [this] {
            LimitClothingPopView::showView(*activityTemplate, ownerScene);
        })->noClickMoveEffect();
        takeTapsOn(need<Node>("shop_plate"), need<QzSprite>("shop_icon"));
    }

    void initRewardLayer() override
    {
        const std::vector<ActivityAwardInfo> tiers = design_event::tiersOf(*activityTemplate);
        // The last tier is taken as the end of the bar, so tiersOf has to list the tiers by rising
        // goal. Without tiers, or with a goal below 1, the end is 1, which keeps the division
        // below from dividing by zero.
        lastGoal_ = tiers.empty() ? 1 : std::max(1, tiers.back().tokenCount);
        // Width of the bar for one made recipe. With a bar 600 wide and a last goal of 30 it is
        // 20, so the present for 15 stands 300 to the right, in the middle of the bar.
        const float step = need<Node>("reward_progress")->contentSize().width / static_cast<float>(lastGoal_);
        auto* pattern = need<QzLayer>("giftbox_layer");
        for (const ActivityAwardInfo& tier : tiers) {
            // The offset is counted from the pattern, so the pattern's place in the layout marks
            // the zero of the bar.
            const LayoutPart box = copyBeside(pattern, {step * static_cast<float>(tier.tokenCount), 0});
            box.write("gift_point_label", std::to_string(tier.tokenCount));
            // The id is captured by value, since the tier belongs to a list that is gone once this
            // method returns.
            box.onClick(
                "gift_box", [this, id = tier.rewardIndex](Node*, QzTouchEvent&) { onReceiveItemClicked(id); }, true);
            boxes_[tier.rewardIndex] = box;
        }
    }

    // --- refreshing ---

    void refreshTokenData() override
    {
        showBalance(*this, activityTemplate->TokenType, "materials_icon", "materials_num_label");
    }

    void refreshCollectCountView() override
    {
        // The total is the number of recipes in the event, and those that are made are counted
        // within the same list, so the first number can't exceed the second.
        const std::vector<ActivityAwardInfo> recipes = design_event::recipesOf(*activityTemplate);
        const auto isMade = [this](const ActivityAwardInfo& one) {
            return design_event::isMade(activityId, one.itemId);
        };
        showCollected(std::ranges::count_if(recipes, isMade), std::ssize(recipes));
    }

    void refreshRewardsLayer() override
    {
        // The bar and its label follow the number of made recipes, while the marks on the presents
        // follow the state of each tier, which is read anew on every refresh.
        const int made = design_event::madeCount(activityId);
        showProgress(need<QzSprite>("reward_progress"), made, lastGoal_);
        write("completed_label", TextHelper::translateEntryById("2579") + " : " + std::to_string(made));
        for (const ActivityAwardInfo& tier : design_event::tiersOf(*activityTemplate)) {
            // The lookup adds an empty part for an index it doesn't know, so the tiers have to
            // keep the reward indexes they had when the boxes were built.
            const LayoutPart& box = boxes_[tier.rewardIndex];
            box.show("gift_claimed", tier.state == RewardState::Claimed);
            box.show("gift_reddot", tier.state == RewardState::Available);
            // Of the two point marks exactly one shows: the plain one before the goal is reached,
            // the attained one from then on. An available present thus has the red dot and the
            // attained mark, a claimed one the claimed sign and the attained mark.
            box.show("gift_point", tier.state == RewardState::NotReached);
            box.show("gift_point_attain", tier.state != RewardState::NotReached);
        }
    }

    // A present that can't be taken shows what it holds.
    void onReceiveItemClicked(int rewardId) override
    {
        playButtonEffect();
        const std::optional<ActivityAwardInfo> tier = ActivityHelper::getReward(*activityTemplate, rewardId);
        // Details open for a tier that is found and is either not reached or already claimed.
        // Otherwise the request for the award is sent.
        if (tier && tier->state != RewardState::Available)
            ActivityRewardDetailDialog::showView(design_event::contentsOf(*tier), ownerScene);
        else
            design_event::sendGetActivityAward(ownerScene, *activityTemplate, rewardId);
    }

    // The made count at which the bar is full; it is at least 1.
    int lastGoal_ = 1;
    std::map<int, LayoutPart> boxes_; // by reward
};

} // namespace

ActivityViewBase* createLimitClothingView(const PageRequest& request) { return create<LimitClothingView>(request); }
