// The makeover. The page is blank until the server has told the player's score.
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "config/MakeoverRules.h"
#include "engine/text/Label.h"
#include "events/TransformationActivityModel.h"
#include "events/collections/MakeoverDialogs.h"
#include "events/dialog/Motions.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/EventTips.h"
#include "events/stories/DropAwardDialog.h"
#include "events/stories/Flourish.h"

namespace {

TransformationActivityModel& makeover() { return *TransformationActivityModel::getInstance(); }

// The page is passed to each call, so one constant object can serve every page of this kind.
const MakeoverAttempts attempts{"dailytimes_label", "dailytimes_add_btn", "dailytimes_limit_label"};

// The first show prepares the nodes and hides the page, doShowEvent asks for the score, and
// refreshContentLayer fills the page and makes it visible when the model's event arrives.
class TransformationActivityLayer : public ActivityLayerBase {
public:
    void onEnter() override
    {
        ActivityLayerBase::onEnter();
        // The model can raise its events while this page is not loaded, and then they are dropped;
        // doShowEvent asks for the data later.
        listen("EVENT_TRANSFORMATION_REFRESHVIEW", [this](Event&) {
            if (dataLoaded) refreshContentLayer();
        });
        listen("EVENT_TRANSFORMATION_MODELCHANGE", [this](Event&) {
            // The flourish starts half a second after the event.
            if (dataLoaded) runActionDelay(0.5f, [this] { showModelChange(); });
        });
        // Its countdown has run out: there are new attempts.
        listen("99DailyUpdate", [this](Event&) {
            if (dataLoaded) makeover().askAgain();
        });
    }

private:
    void doFristShowEvent() override
    {
        constexpr int DropGroupParameter = 302;
        initHelpButton("$_help_btn", "2589");
        putScrollingText(need<QzLayer>("story_label"), activityTemplate->info1, need<Node>("guide_down_icon"));
        beckon(need<Node>("acdtivity19_drop_layer"), {0, 8}, 0.8f);
        onTap("acdtivity19_drop_layer", [this] {
            DropAwardDialog::showView(DropGroupParameter, scene());
        })->noClickMoveEffect();
        onButton(named("$_reward_btn"), [this] { ActivityAwardDialog::showView(*activityTemplate, scene()); });
        onTap("challenge_btn", [this] {
            TransformationStartDialog::showView(*activityTemplate, scene(), true);
        })->noClickMoveEffect();
        write("challenge_energy_label", "x" + std::to_string(makeover_rules::StaminaCost));
        attempts.init(*this, *activityTemplate, scene());
        refreshModel();
        // The hidden state also tells doShowEvent that there is no score yet, so nothing else
        // should make the layout visible.
        pageLayout->setVisible(false);
    }

    void doShowEvent() override
    {
        // A visible page has had its answer, so showing it again sends no new request.
        if (pageLayout->isVisible()) return;
        scheduleOnce(
            "ask",
            [this](float) {
                // Checked when the timer fires and not when it is set, because the event may end
                // in between.
                if (isStillOpen(scene(), *activityTemplate)) makeover().sendGetInfo(true);
            },
            0.1f);
    }

    // Makes the page visible, then fills in the score, the attempts and the next reward. It can
    // run any number of times.
    void refreshContentLayer()
    {
        pageLayout->setVisible(true);
        refreshCollectCountView();
        const int total = makeover().totalScore;
        // A score below 1 shows the label for not having taken part; from 1 on the number stands
        // there instead.
        writeOwnText("noattending_label")->setVisible(total < 1);
        write("score_num_label", std::to_string(total))->setVisible(total >= 1);
        show("$_reward_reddot", ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
        attempts.refresh(*this, *activityTemplate);

        const std::optional<ActivityAwardInfo> next = makeover().nextReward(*activityTemplate);
        show("reward_item_layer", next.has_value());
        show("$_succeed", !next);
        write("nextreward_num_label", next ? std::to_string(next->tokenCount) : "");
        // The fields of the next reward may be read only below this line. The number above is
        // written even without one, so that an old value does not remain.
        if (!next) return;
        PBase::initItemIcon(need<QzSprite>("item_icon"), next->itemId);
        // Dress items show their name; for other items a count of 20 reads "x20".
        write("item_num_label", isDressItem(next->itemId) ? ItemConfigHelper::getItemName(next->itemId)
                                                          : "x" + std::to_string(next->itemCount));
    }

    void refreshModel()
    {
        // There may be no model on the page, and then there is nothing to gray.
        if (model) model->setNotOwnedGray();
    }

    // The model is repainted first, so the flourish plays over its new look.
    void showModelChange()
    {
        refreshModel();
        const Node* stand = need<Node>("figure_stand");
        // Played in the stand's parent, 100 above the stand, with an order one higher than the
        // model's so that it is drawn in front.
        playFlourish("game/skeleton/Reward/Reward", "Reward", stand->parent(), stand->position() + Vec2{0, 100},
                     need<Node>(named("$_model"))->zOrder() + 1);
    }
};

} // namespace

ActivityLayerBase* createTransformationActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<TransformationActivityLayer>(layout, row);
}
