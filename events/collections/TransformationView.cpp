// The makeover: the total of the player's scores, what it brings next, and the way to her next attempt.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "config/MakeoverRules.h"
#include "engine/text/Label.h"
#include "events/ActivityHelper.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/TransformationActivityModel.h"
#include "events/collections/MakeoverDialogs.h"
#include "framework/nodes/QzSprite.h"

namespace {

TransformationActivityModel& model() { return *TransformationActivityModel::getInstance(); }

// The nodes of this page, in the order of the fields: the number, the button that buys, the
// countdown.
const MakeoverAttempts attempts{"activity_dailytimes_label02", "activity_dailytimes_add_icon",
                                "activity_dailytimes_label03"};

// Draws from TransformationActivityModel alone and keeps no data of its own. initView shows what
// the model holds already, and each refresh event draws the same nodes again.
class TransformationView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_24_change.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_TRANSFORMATION_REFRESHVIEW", [this](Event&) { refreshContentLayer(); });
        // The daily update only asks for new data. The page is redrawn by the refresh event, not
        // from here.
        listen("99DailyUpdate", [](Event&) { model().askAgain(); });
        // Sent last, so that both listeners are in place before an answer can come.
        model().sendGetInfo(true);
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        for (const char* name : {"help_btn", "activity_content_layer"}) keepToEdge(name, {1, 0});
    }

    void initView() override
    {
        ActivityViewBase::initView();
        showLayoutTexts();
        write("activity_challenge_quantity_label", "x" + std::to_string(makeover_rules::StaminaCost));
        onTap("activity_rewards_btn", [this] {
            ActivityAwardDialog::showView(*activityTemplate, ownerScene);
        })->noClickMoveEffect();
        onTap("activity_challenge_btn", [this] {
            BrightmereHelper::trackSingleEvent("remouldStart", {activityId, 2});
            TransformationStartDialog::showView(*activityTemplate, ownerScene, true);
        })->noClickMoveEffect();
        // Needs activityTemplate, which the taps above read as well. It starts the countdown, so
        // it belongs here and not in refreshContentLayer, which runs many times.
        attempts.init(*this, *activityTemplate, ownerScene);
        refreshContentLayer();
    }

    void refreshContentLayer()
    {
        refreshCollectCountView();
        const int total = model().totalScore;
        // Exactly one of the two labels shows: the text at a total of 0, the number from 1 on. The
        // number is written even while it is hidden.
        writeOwnText("activity_noattending_label")->setVisible(total < 1);
        write("activity_fraction_label", std::to_string(total))->setVisible(total >= 1);
        need<Node>("activity_reddot_icon")->setVisible(ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
        attempts.refresh(*this, *activityTemplate);

        // Without a next reward the claimed background replaces the whole layer, and the method
        // returns before it would read the empty optional.
        const std::optional<ActivityAwardInfo> next = model().nextReward(*activityTemplate);
        need<Node>("activity_claimed_bg")->setVisible(!next);
        need<Node>("activity_noattending_layer_0")->setVisible(next.has_value());
        if (!next) return;
        PBase::initItemIcon(need<QzSprite>("activity_award_icon"), next->itemId);
        write("activity_noattending_number_label", std::to_string(next->tokenCount));
        // Clothes are shown by name, as their count says little. Other items show the count, so
        // three of them read "x3".
        write("activity_quantity_label", isDressItem(next->itemId) ? ItemConfigHelper::getItemName(next->itemId)
                                                                   : "x" + std::to_string(next->itemCount));
    }
};

} // namespace

ActivityViewBase* createTransformationView(const PageRequest& request) { return create<TransformationView>(request); }
