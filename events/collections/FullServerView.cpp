// Goals that all players reach together, with presents in the lookbook or with packages.
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityScene.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventRoads.h"
#include "events/pieces/InfoAndGiftsView.h"

namespace {

class FullServerView : public InfoAndGiftsView {
public:
    bool init(const PageRequest& request)
    {
        // Set before the base's init(), so that the texts are in place when the page is built. The
        // text for a tier not yet reached is the same for each tier, so its argument goes unused.
        tierTips = {.claimed = texts::HadThisPresent,
                    .notReached = [](const ActivityAwardInfo&) { return TextHelper::translateEntryById("2586"); }};
        return InfoAndGiftsView::init(
            request, "game/json/UI/System/event/event_17_contribution.json",
            {.info = "info_layer",
             .gifts = {"reward_list_layer"},
             .onRight = {"total_mine_layer", "activity13_total_layer", "event_content_layer", "switch_layer"}});
    }

    void onEnter() override
    {
        InfoAndGiftsView::onEnter();
        // The total can grow through other players while the page is open, and tiers may come into
        // reach with it. Rewriting the numbers in refreshTokenData() alone wouldn't show that.
        listen("activityRefrishTokenEvent", [this](Event&) { doShowEvent(); }); // the others' share
    }

private:
    void initInfoLayer() override
    {
        InfoAndGiftsView::initInfoLayer();
        keepToEdge("help_btn", {1, 0});
        putScrollingText(need<QzLayer>("info_text_label"), activityTemplate->info1, need<Node>("info_dropdown"));
        // Captures the view and not the values, so scene and type are read at the tap.
        putButton(40085, [this] { event_roads::toContribute(ownerScene, activityType); });
    }

    std::string helpText() override { return TextHelper::translateEntryById("2618"); }

    void initRewardLayer() override
    {
        buildTiers({.grid = {.area = need<Node>("reward_rect"),
                             .pattern = need<QzLayer>("reward_layer"),
                             .arrow = need<Node>("reward_dropdown")},
                    .names = {.icon = "item_icon",
                              .count = "item_count_label",
                              .tokenCount = "reward_claimpt_label",
                              .background = "reward_bg",
                              .claimed = "item_claimed_icon",
                              .available = "item_available_icon"},
                    .fill = [](QzLayer* row, const ActivityAwardInfo& tier) {
                        // The row is wrapped because each row holds a node of this name, and the
                        // text must go into this one. The name is cut with a limit of 9 to fit its
                        // row.
                        LayoutPart(row).write("item_name_label",
                                              TextHelper::subLongString(ItemConfigHelper::getItemName(tier.itemId), 9));
                    }});
    }

    void refreshTokenData() override
    {
        // Two separate counters: progress() is drawn with pictures of digits, and the one from
        // getFullActivityPlane() is written as text behind its caption. Both are read anew at each
        // call and kept nowhere in this class, so calling this again is enough to bring them up to
        // date.
        showDigits(need<Node>("total_num_layer"), progress(), "game/ui/system/lookbook/num/pink/");
        const int share = GameManager::getInstance()->activityData.getFullActivityPlane(activityId);
        write("total_mine_label", TextHelper::translateEntryById("2520") + std::to_string(share));
    }
};

} // namespace

ActivityViewBase* createFullServerView(const PageRequest& request) { return create<FullServerView>(request); }
