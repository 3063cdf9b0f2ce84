// A calendar with one present a day. A missed day loses nothing.
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityViewBase.h"

namespace {

class LoginRewardView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        // Only the text for a claimed day is set. A day not yet reached needs none while the event
        // is open, since onReceiveItemClicked() ends such a tap itself.
        tierTips.claimed = texts::HadThisPresent;
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_10_login.json");
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("activity07_content_layer", {1, 0});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putRichText(need<QzLayer>("activity07_inf_text_label01"), activityTemplate->info1, RichTextAlign::Left);
    }

    void initRewardLayer() override
    {
        // No node is named for a price, as the days cost nothing. The filler captures the view
        // because showDay() looks up the calendar of this event.
        buildTiers({.grid = {.area = need<Node>("activity07_reward_rect"),
                             .pattern = need<QzLayer>("activity07_reward_list_layer"),
                             .arrow = need<Node>("activity07_reward_dropdown")},
                    .names = {.icon = "activity07_reward_list_item_icon",
                              .count = "activity07_reward_item_count",
                              .claimed = "activity07_reward_list_claim_icon",
                              .available = "activity07_reward_list_bg_chooes"},
                    .fill = [this](QzLayer* tile, const ActivityAwardInfo& day) { showDay(LayoutPart(tile), day); }});
    }

    void showDay(LayoutPart tile, const ActivityAwardInfo& day) const
    {
        const LoginRewardActivityData calendar =
            GameManager::getInstance()->activityData.getLoginRewardActivityData(activityId);
        // Indices count from 0 and days from 1, so index 0 is shown as day 1.
        tile.write("activity07_reward_list_time_label",
                   TextHelper::translateEntryById("2455") + " " + std::to_string(day.rewardIndex + 1));
        tile.show("activity07_reward_item_count_bg", day.itemCount > 1);
        tile.writeOwnText("today_label");
        tile.writeOwnText("next_label");
        // Follows the state and not the date: a missed day that can still be claimed carries this
        // mark too, so several tiles may have it at once.
        tile.show("activity07_reward_list_today_tips", day.state == RewardState::Available);
        // Marks the one tile whose index equals `daily`: with daily at 3 that is index 3, shown as
        // day 4. It takes a set flag as well, and an event that is still open tomorrow, so the
        // last day promises nothing further.
        tile.show("activity07_reward_list_next_tips", calendar.flag && day.rewardIndex == calendar.daily &&
                                                          ActivityHelper::isOpenTomorrow(*activityTemplate));
    }

    // A day that is still to come says nothing.
    void onReceiveItemClicked(int rewardId) override
    {
        const auto day = ActivityHelper::getReward(*activityTemplate, rewardId);
        // The tap is answered with the sound alone. Once the event is over, the condition fails
        // and the shared handler takes the tap even for a day that wasn't reached, as it does for
        // an unknown, claimable or claimed one.
        if (day && day->state == RewardState::NotReached && ActivityHelper::isOpen(activityTemplate))
            return playButtonEffect();
        ActivityViewBase::onReceiveItemClicked(rewardId);
    }
};

} // namespace

ActivityViewBase* createLoginRewardView(const PageRequest& request) { return create<LoginRewardView>(request); }
