// A calendar with one present a day.
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "events/dialog/pages/Pages.h"

namespace {

// Shows a calendar in which each day's row takes its picture and text styles from one of four
// looks. The row builder is given showDay, which chooses the look from the reward's state and the
// login data and then writes caption, count, item name and claim text. The picture in a look is
// only the number that completes the frame's file name.
struct DayLook {
    const char* picture;
    int captionStyle, countStyle;
};
constexpr DayLook Today{"01", 1026, 7008}, Tomorrow{"02", 1007, 7047}, Past{"03", 1114, 7050}, Later{"04", 1007, 7047};

class LoginRewardActivityLayer : public ActivityLayerBase {
    void initRewardLayer() override
    {
        buildRewards(
            "$_reward_list_layer",
            {.names = {.icon = "activity07_reward_list_item_icon", .claimed = "activity07_reward_list_claim_icon"},
             .fill = [this](QzLayer* row, const ActivityAwardInfo& day) { showDay(LayoutPart(row), day); }});
    }

    void showDay(const LayoutPart& row, const ActivityAwardInfo& day) const
    {
        const LoginRewardActivityData calendar =
            GameManager::getInstance()->activityData.getLoginRewardActivityData(activityId);
        const bool isToday = day.state == RewardState::Available;
        // The day number is compared with an index that starts at 0: when daily is 3, the fourth
        // day is tomorrow's. It is marked only if the flag is set and the event will still be open
        // then.
        const bool isTomorrow =
            calendar.flag && day.rewardIndex == calendar.daily && ActivityHelper::isOpenTomorrow(*activityTemplate);
        // The order decides where conditions overlap: a claimed day looks past whatever else
        // holds, and today comes before tomorrow.
        const DayLook& look = day.state == RewardState::Claimed ? Past
                              : isToday                         ? Today
                              : isTomorrow                      ? Tomorrow
                                                                : Later;
        // Tomorrow has a caption without a number. Other days get their index plus one, so index 0
        // reads as 1.
        const std::string caption =
            isTomorrow ? text("2456") : text(isToday ? "2455" : "2472") + " " + std::to_string(day.rewardIndex + 1);

        setFramePicture(row, named("$_reward_list_bg"),
                        std::string("game/ui/system/activity/template07/template07_btn_") + look.picture + ".png");
        writeInStyle(row, named("$_reward_list_tips_label"), caption, look.captionStyle);
        writeInStyle(row, named("$_reward_item_count"), "x" + std::to_string(day.itemCount), look.countStyle);
        // On the claimable day the claim text replaces the item's name. Both labels are written
        // each time, an unused one with an empty text, so nothing stale remains after a claim.
        row.write(named("$_reward_list_itemname_label"), isToday ? "" : ItemConfigHelper::getItemName(day.itemId));
        row.write(named("$_reward_list_claim_label"), isToday ? text("2405") : "");
    }
};

} // namespace

ActivityLayerBase* createLoginRewardActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<LoginRewardActivityLayer>(layout, row);
}
