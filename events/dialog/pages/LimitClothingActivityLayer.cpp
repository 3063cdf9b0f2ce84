// Recipes for tokens, and presents along a bar for those that the player has made.
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "events/dialog/Motions.h"
#include "events/dialog/pages/Pages.h"
#include "events/draws/DesignEvent.h"
#include "events/draws/DrawPieces.h"
#include "events/pieces/Cells.h"

namespace {

using design_event::RecipeState;

// Lists recipes bought with tokens, each in a row showing the step that the player has reached,
// and sets presents along a bar by the number of pieces made. The rows have to be built before
// doFristShowEvent, which searches them for the first claimable recipe and passes its position to
// the folding list. A rewards refresh brings the recipe rows up to date and then the gift boxes
// kept in collectRewards. Claims from both kinds go through sendGetActivityAward, which asks
// mayClaim first.
class LimitClothingActivityLayer : public ActivityLayerBase {
    // --- recipes ---

    void initRewardLayer() override
    {
        rewardItems.build(
            *activityTemplate,
            {.grid = {need<Node>("design_list_open_rect"), need<QzLayer>("design_list_layer")},
             .names = {.icon = "sketch_item_icon", .tokenCount = "price_label", .tokenIcon = "consumption_icon"},
             .isListed = &ActivityAwardInfo::isPaid,
             .fill = [this](QzLayer* row, const ActivityAwardInfo& recipe) { showStep(LayoutPart(row), recipe); }});
        for (const ActivityAwardInfo& recipe : rewardItems.tiers())
            buildRow(LayoutPart(rewardItems.cell(recipe.rewardIndex)), recipe);
    }

    void buildRow(const LayoutPart& row, const ActivityAwardInfo& recipe)
    {
        // This icon shows pieceOf the recipe's item, while the item itself goes to
        // sketch_item_icon, named in the build settings.
        PBase::initItemIcon(row.sprite("item_icon"), pieceOf(recipe.itemId));
        row.write("step1_label", text("2576"));
        row.write("step2_label", text("2577"));
        row.write("jumpguide_label", text("2578"));
        row.write("complete_label", text("2579"));
        // The handler keeps its own copy of the index, because recipe is only a reference into a
        // list that need not outlive this call. The button is stored under the same index for
        // showStep.
        claimButtons_[recipe.rewardIndex] = putButtonIn(row, 40101, [this, id = recipe.rewardIndex] {
            playButtonEffect();
            sendGetActivityAward(id);
        });
        onCellTap(row.sprite("studio_icon"), [this, id = recipe.itemId] {
            playButtonEffect();
            scene()->openScene(GameNumber::DesignStudio, DesignStudioCommand::create(id));
        });
    }

    void showStep(const LayoutPart& row, const ActivityAwardInfo& recipe) const
    {
        // A recipe has one state at a time, so at most one of the three step layers is visible.
        const RecipeState state = design_event::stateOf(activityId, recipe);
        row.show("design_step1_layer", state == RecipeState::ForSale);
        row.show("design_step2_layer", state == RecipeState::Bought);
        row.show("design_complete_layer", state == RecipeState::Made);
        // The button follows the reward's state and not the recipe's step, so it is gray both
        // before the reward can be claimed and after. at() throws for an unknown index, so
        // buildRow must have made the button before a row is filled.
        claimButtons_.at(recipe.rewardIndex)->setGrayEnabled(recipe.state != RewardState::Available);
    }

    void refreshTokenData() override
    {
        const LayoutPart tokens(need<Node>("consumption_layer"));
        PBase::initItemIcon(tokens.sprite(nodes->tokenIcon), activityTemplate->TokenType);
        tokens.write(nodes->tokenCount, std::to_string(tokenCount()));
    }

    void doFristShowEvent() override
    {
        initHelpButton("$_help_btn", "2580");
        initCollectRewardLayer();
        const std::vector<ActivityAwardInfo> recipes = rewardItems.tiers();
        // When nothing can be claimed, first is the end of the list: the flag passed on is false
        // and the position equals the number of recipes, which is no valid row. With only the
        // second recipe claimable they are true and 1.
        const auto first = std::ranges::find(recipes, RewardState::Available, &ActivityAwardInfo::state);
        fold_.init(rewardItems.list(), need<Node>("money_explain_layer"), need<QzSprite>("open_btn"),
                   first != recipes.end(), static_cast<int>(first - recipes.begin()));
    }

    void sendGetActivityAward(int rewardId)
    {
        if (mayClaim(scene(), *activityTemplate, rewardId)) claim(rewardId);
    }

    // --- presents ---

    void initCollectRewardLayer()
    {
        const std::vector<ActivityAwardInfo> tiers = design_event::tiersOf(*activityTemplate);
        // The last tier stands for the full length of the bar, which relies on the tiers being in
        // ascending order.
        const int last = tiers.empty() ? 0 : tiers.back().tokenCount;
        auto* bar = need<QzSprite>(named("$_progress"));
        // The upper limit is kept at 1 or more, so that a bar without tiers is shown as 0 of 1 and
        // not 0 of 0.
        showProgress(bar, last > 0 ? design_event::madeCount(activityId) : 0, std::max(1, last));
        auto* pattern = need<QzLayer>(named("$_giftbox_layer"));
        pattern->setVisible(false);
        for (const ActivityAwardInfo& tier : tiers) {
            // The copy hangs under the pattern's own parent, so the transform copied below fits it
            // unchanged. It is kept by reward index for later refreshes and taps.
            const LayoutPart gift = collectRewards[tier.rewardIndex] = LayoutPart::copy(pattern, pattern->parent());
            // The presents are spread along y, with the bar's content width as its length. For a
            // last tier of 10 and a length of 500, the present for 4 pieces gets 0.4 and sits 200
            // above the bar's y.
            const float part = last > 0 ? static_cast<float>(tier.tokenCount) / static_cast<float>(last) : 1;
            copyNodeTransform(gift.root(), pattern);
            gift.root()->setY(bar->y() + part * bar->contentSize().width);
            gift.root()->setName("gift_" + std::to_string(tier.rewardIndex));
            gift.write("gift_point_label", std::to_string(tier.tokenCount));
            fillContents(gift, design_event::contentsOf(tier));
            onCellTap(gift.sprite("gift_box"), [this, id = tier.rewardIndex] { onGiftClicked(id); });
        }
    }

    static void fillContents(const LayoutPart& gift, const std::vector<ItemCount>& items)
    {
        auto* pattern = gift.find<QzLayer>("reward_item_layer");
        Node* panel = gift.find("reward_check_bg");
        // The panel already has room for one item and grows by one item's width for each further
        // one: three items 80 wide add 160. The signed size keeps the subtraction from wrapping
        // round on an empty list.
        const float more = pattern->contentSize().width * static_cast<float>(std::ssize(items) - 1);
        panel->setContentSize({panel->contentSize().width + more, panel->contentSize().height});
        for (int place = 0; const auto& [item, count] : items) {
            // The offsets run 0, -1, -2, so the first item keeps the pattern's place and the
            // others follow on the negative side.
            const LayoutPart cell = copyBeside(pattern, -place++, 0);
            PBase::initItemIcon(cell.sprite("reward_item_icon"), item);
            cell.write("reward_num_label", std::to_string(count));
        }
        gift.show("reward_check_layer", false);
    }

    void refreshRewardsLayer() override
    {
        rewardItems.refresh();
        for (const auto& [id, gift] : collectRewards) {
            const RewardState state = reward(id).state;
            // Only the opened picture is ever set here; until the claim the box keeps the one from
            // the layout.
            if (state == RewardState::Claimed) gift.showPicture("gift_box", "game/ui/common/icon/vote_gift_open.png");
            gift.show("gift_reddot", state == RewardState::Available);
        }
    }

    void onGiftClicked(int rewardId)
    {
        playButtonEffect();
        // A present that can be claimed is claimed by the tap. In any other state the tap opens or
        // closes the view of its contents.
        if (reward(rewardId).state == RewardState::Available) return sendGetActivityAward(rewardId);
        auto* contents = collectRewards.at(rewardId).find<QzLayer>("reward_check_layer");
        // Drops the closing still pending from an earlier tap. With taps at 0, 1 and 2 seconds the
        // contents open, close and open again; the first tap's timer would otherwise shut them at
        // 3 seconds and not at 5.
        contents->stopAllActions();
        contents->setVisible(!contents->isVisible());
        contents->runActionDelay(3, [contents] { contents->setVisible(false); });
    }

    std::map<int, TextButton*> claimButtons_; // nodes of the layout, by reward
    std::map<int, LayoutPart> collectRewards;
    FoldingList fold_;
};

} // namespace

ActivityLayerBase* createLimitClothingActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<LimitClothingActivityLayer>(layout, row);
}
