// The sketch event: it hands out recipes, and rewards those that are made.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/draws/DesignEvent.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/LimitClothingNewPopView.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Turns a tier's token count into its goal text. The reward list and the tip for a tier that isn't
// reached both use it, so the two wordings stay alike.
std::string goalOf(const ActivityAwardInfo& tier)
{
    // No currency is named here, so the money placeholder is filled with nothing. The entry with a
    // leading space takes that space out along with the placeholder.
    return TextHelper::fillIn("2406", {{"<num>", std::to_string(tier.tokenCount)}, {" <money>", ""}, {"<money>", ""}});
}

class LimitClothingNewView : public ActivityViewBase {
public:
    // The recipe number and the tip text are set before the base init, so that whatever it builds
    // or calls already finds them.
    bool init(const PageRequest& request)
    {
        initialRecipe_ = request.number;
        tierTips.notReached = goalOf;
        return ActivityViewBase::init(request,
                                      "game/json/UI/System/event/event_37_freesketch/event_37_freesketch.json");
    }

    void onEnter() override
    {
        // The listeners are in place before a claim is sent below, so that an event raised by the
        // claim isn't missed.
        ActivityViewBase::onEnter();
        listen("EVENT_FASTTASKCLEAR", [this](Event&) { refreshCollectCountView(); });
        // The count is refreshed whatever the event carries. The popup needs a list with at least
        // one recipe in it, and a page that is visible at that moment.
        listen("EVENT_LIMITCLOTHINGNEW_CLAIMRECIPE", [this](Event& event) {
            refreshCollectCountView();
            const auto* recipes = event.get<std::vector<ItemCount>>();
            if (recipes && !recipes->empty() && isVisible())
                LimitClothingNewClaimPopView::showView(*recipes, ownerScene);
        });
        // One entry does one thing at most: while isClaimRecipe is false the claim is sent and the
        // initial recipe isn't opened. Otherwise the sketches open on that recipe after 0.1
        // seconds, and 0 opens nothing.
        if (!ActivityModel::isClaimRecipe(activityId))
            ActivityModel::sendClaimAllRecipe(activityId);
        else if (initialRecipe_ != 0)
            runAction(act::sequence({act::delay(0.1f), act::call([this] { showSketches(initialRecipe_); })}));
    }

private:
    // --- building ---

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("design_reward_layer", {1, 0});
        keepToEdge("design_layer", {1, -1});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putScrollingText(need<QzLayer>("inf_text_label"), activityTemplate->info1, need<Node>("inf_dropdown"));
        showLayoutTexts();
        putButton(10104, [this] {
            BrightmereHelper::trackSingleEvent("limitedDesign", {activityId, 2});
            playButtonEffect();
            // 0 leaves the choice of the sketch to the popup.
            showSketches(0);
        });
    }

    void initRewardLayer() override
    {
        buildTiers({.grid = {.area = need<Node>("receive_rect"),
                             .pattern = need<QzLayer>("receive_list_layer"),
                             .arrow = need<Node>("receive_dropdown"),
                             .topGap = 8},
                    .names = {.icon = "receive_list_item_icon",
                              .state = "receive_claimed_icon",
                              .available = "reward_count_icon"},
                    .fill = [](QzLayer* cell, const ActivityAwardInfo& tier) {
                        const LayoutPart row(cell);
                        row.write("receive_item_count", std::to_string(tier.itemCount));
                        row.write("receive_list_text01_label", goalOf(tier));
                        // The background may be absent, hence the test. Gray is set for both
                        // outcomes, so a cell filled again for a tier that isn't claimed loses it.
                        if (QzSprite* back = row.sprite("receive_list_bg"))
                            back->setGrayEnabled(tier.state == RewardState::Claimed, false);
                    }});
    }

    // The figure wears all the sketches of the event, made or not.
    void refreshModel() override { figure.dress(design_event::sketchesOf(activityId)); }

    // --- on stage ---

    void refreshCollectCountView() override
    {
        // Both numbers come from the same list: with five sketches of which two are made,
        // showCollected gets 2 and 5. The red dot doesn't follow from them but is asked of
        // ActivityModel.
        const std::vector<int> all = design_event::sketchesOf(activityId);
        const auto isMade = [this](int recipe) { return design_event::isMade(activityId, recipe); };
        showCollected(std::ranges::count_if(all, isMade), std::ssize(all));
        need<Node>("design_reddot")->setVisible(ActivityModel::isCanDesign(activityId));
    }

    void showSketches(int recipeId) { LimitClothingNewPopView::showView(*activityTemplate, ownerScene, recipeId); }

    int initialRecipe_ = 0; // the player comes back to this one
};

} // namespace

ActivityViewBase* createLimitClothingNewView(const PageRequest& request)
{
    return create<LimitClothingNewView>(request);
}
