// Gifts for a neighbour, the tiers of her favour along a bar, and the episodes of her story.
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/level/EventLevels.h"
#include "Classes/game/scene/level/LevelSummary.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "events/ActivityHelper.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/collections/FavorPoints.h"
#include "events/pieces/Cells.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Used both when a tier is built and when its state is refreshed, so that both reach the same
// nodes.
constexpr TierNames TierNodes{.icon = "reward_icon",
                              .tokenCount = "reward_num_label",
                              .claimed = "reward_claimed_icon",
                              .available = "reward_claim_reddot"};

class FavorPointView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_15_story.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // Gifts can come in while the page is open; only the points and the gift count are
        // rewritten then. The name must match the sender's letter for letter.
        listen("EVENT_EVENTCHAPTER_REFRISH_ITEM", [this](Event&) { refreshTokenData(); });
        askForFriendsIn(favor_points::chapterOf(activityId));
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("episodes_layer", {1, 0});
    }

    void initView() override
    {
        ActivityViewBase::initView();
        // Nothing else in this class builds the episodes, so their locks and "new" marks are those
        // of the moment the page was built.
        initLevelScrollLayer();
    }

    std::string helpText() override { return TextHelper::translateEntryById("2515"); }

    // --- gifts ---

    void initTokenLayer() override
    {
        onTap("send_gift_btn_layer", [this] {
            // The animation needs nodes of this page, hence whileShown(). No limit is passed, so
            // one tap gives all the gifts that the last tier still needs.
            favor_points::sendGifts(*activityTemplate, whileShown([this](int points) { playGetLovepointAni(points); }));
        });
    }

    void refreshTokenData() override
    {
        write("lovepoint_txt_label", TextHelper::translateEntryById("2499") + std::to_string(progress()));
        if (PBase::initItemIcon(need<QzSprite>("gift_icon"), activityTemplate->TokenType))
            write("send_label", TextHelper::fillIn("2634", {{"<num>", std::to_string(tokenCount())}}));
    }

    void playGetLovepointAni(int points)
    {
        // Each gain gets a copy of its own: the copy removes itself at the end, while the pattern
        // stays for the next one, and two gains in quick succession don't disturb each other.
        auto* pattern = need<QzLayer>("lovepoint_add_ani_layer");
        const LayoutPart note = LayoutPart::copy(pattern, pattern->parent());
        note.write("lovepoint_add_label", TextHelper::fillIn("2633", {{"<num>", std::to_string(points)}}));
        note.root()->setPosition(pattern->position());
        note.root()->setZOrder(pattern->zOrder());
        // Half a second upwards, a quarter at rest, a quarter fading, then the copy leaves the
        // tree so that none pile up.
        note.root()->runAction(
            act::sequence({act::moveBy(0.5f, {0, 50}), act::delay(0.25f), act::fadeTo(0.25f, 0), act::removeSelf()}));
    }

    // --- tiers ---

    void initRewardLayer() override
    {
        auto* pattern = need<QzLayer>("reward_layer");
        auto* bar = need<QzSprite>("reward_gropress");
        barOf(bar);
        const std::vector<ActivityAwardInfo> tiers = ActivityHelper::getRewards(*activityTemplate);
        for (const ActivityAwardInfo& tier : tiers) {
            // Tiers stand at equal steps whatever points they cost, just as barPercentage()
            // reckons. Of four tiers, index 0 stands at 1/4 of the bar and index 3 at its end.
            // This needs indices that run from 0 without gaps. The casts keep the division from
            // being cut to a whole number.
            const float along = static_cast<float>(tier.rewardIndex + 1) / static_cast<float>(tiers.size());
            const LayoutPart entry = copyBeside(pattern, {along * bar->contentSize().width, 0});
            entry.root()->setName("tier_" + std::to_string(tier.rewardIndex));
            showTier(entry.root(), *activityTemplate, tier, TierNodes);
            // Only the id is kept, because the tier's state changes later; onTierTapped() looks
            // the state up afresh.
            onCellTap(entry.sprite("reward_icon"), [this, id = tier.rewardIndex] { onTierTapped(id); });
            tiers_[tier.rewardIndex] = entry.root();
        }
    }

    void refreshRewardsLayer() override
    {
        // at() throws for a reward without a node, so initRewardLayer() must have run before, with
        // the same rewards.
        for (const ActivityAwardInfo& tier : ActivityHelper::getRewards(*activityTemplate))
            showTierState(tiers_.at(tier.rewardIndex), tier.state, TierNodes);
        Node* bar = barOf(need<QzSprite>("reward_gropress"));
        // A refresh may come within the 0.2 seconds of the last one; without this, two actions
        // would move the bar at once.
        bar->stopAllActions();
        bar->runAction(act::progressTo(0.2f, favor_points::barPercentage(*activityTemplate)));
    }

    // One that can't be claimed tells what it is.
    void onTierTapped(int id)
    {
        const auto tier = ActivityHelper::getReward(*activityTemplate, id);
        // The shared handler takes the tap if the tier is unknown, can be claimed or the event is
        // over. Details are left for the other states while the event is open. The check for an
        // empty result has to come first, as the rest reads through it.
        if (!tier || tier->state == RewardState::Available || !ActivityHelper::isOpen(activityTemplate))
            return onReceiveItemClicked(id);
        playButtonEffect();
        ActivityRewardDetailDialog::showView({{tier->itemId, tier->itemCount}}, ownerScene);
    }

    // --- episodes ---

    void initLevelScrollLayer()
    {
        write("enter_title_label", TextHelper::translateEntryById("2501"));
        const std::vector<favor_points::Episode> episodes = favor_points::episodesOf(activityId);
        const Cells made = putCells({.area = need<Node>("episode_enter_rect"),
                                     .pattern = need<QzLayer>("episode_enter_layer"),
                                     .arrow = need<Node>("dropdown")},
                                    episodes.size());
        for (std::size_t i = 0; i < episodes.size(); ++i) showEpisode(made.cells[i], episodes[i]);
    }

    void showEpisode(QzLayer* cell, const favor_points::Episode& episode)
    {
        // Cuts the chapter off the front and keeps the leading zero that the picture names need.
        // Task 380005 has chapter 380005 / 100 = 3800, four digits long, so "05" is left and the
        // picture is "chapter_bg_05.png".
        const std::string number = std::to_string(episode.taskId).substr(std::to_string(episode.taskId / 100).size());
        const LayoutPart entry(cell);
        cell->setName("episode_" + number);
        entry.showPicture("episode_enter_img", ActivityChapterTemplate::get(episode.taskId / 100).scenepath +
                                                   "/chapter_bg_" + number + ".png");
        entry.write("episode_title_label", TaskConfigHelper::getTaskName(episode.taskId));
        entry.show("episode_new_icon", episode.isNew);
        entry.show("episode_unlock_icon", !episode.isOpen);
        cell->setGrayEnabled(!episode.isOpen);
        // The episode is captured by value, since the list it comes from is gone by the time of
        // the tap. Its lock is thus as old as the cell, whereas the event's end is checked at the
        // tap.
        onCellTap(cell, [this, episode] {
            if (!ActivityHelper::isOpen(activityTemplate)) return ownerScene->tell(texts::EventIsOver);
            if (!episode.isOpen) return ownerScene->tell("401000");
            playButtonEffect();
            openLevelSummary(ownerScene, episode.taskId, false);
        });
    }

    std::map<int, Node*> tiers_; // nodes of the layout, by reward
};

} // namespace

ActivityViewBase* createFavorPointView(const PageRequest& request) { return create<FavorPointView>(request); }
