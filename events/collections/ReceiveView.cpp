// Rewards in tiers, for tokens spent, for tokens gained, or for the stars of new clothes with the event's tag.
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityScene.h"
#include "events/pieces/InfoAndGiftsView.h"
#include "events/pieces/TierTexts.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Describes its layout to InfoAndGiftsView by node names and lets that class build the page. The
// overrides add the description, one row for each tier and the token total.
class ReceiveView : public InfoAndGiftsView {
public:
    bool init(const PageRequest& request)
    {
        // The second tip is a function because the shortfall differs from tier to tier. It reads
        // activityTemplate when it is called, not here, so it can be set before the base class's
        // init.
        tierTips = {.claimed = texts::HadThisPresent, .notReached = [this](const ActivityAwardInfo& tier) {
                        return tier_texts::shortfall(*activityTemplate, tier);
                    }};
        return InfoAndGiftsView::init(
            request, "game/json/UI/System/event/event_02_claim.json",
            {.info = "activity02_inf_layer",
             .gifts = {"activity02_receive_layer", "activity02_consumption_layer"},
             .onRight = {"activity02_content_layer", "activity02_consumption_layer", "activity02_switch_layer"}});
    }

private:
    void initInfoLayer() override
    {
        InfoAndGiftsView::initInfoLayer();
        showDescription("activity02_inf");
    }

    void initRewardLayer() override
    {
        // The rows are copies of one pattern in the layout, so the names given here are looked up
        // within a row. The fill function adds what the names can't express, the condition of the
        // tier.
        buildTiers({.grid = {.area = need<Node>("activity02_receive_rect"),
                             .pattern = need<QzLayer>("activity02_receive_list_layer"),
                             .arrow = need<Node>("activity02_receive_dropdown"),
                             .rowGap = 6,
                             .topGap = 2},
                    .names = {.icon = "activity02_receive_list_item_icon",
                              .count = "activity02_receive_item_count",
                              .background = "activity02_receive_list_bg",
                              .state = "activity02_receive_claimed_icon"},
                    .fill = [this](QzLayer* row, const ActivityAwardInfo& tier) { showCondition(row, tier); }});
    }

    void showCondition(const QzLayer* row, const ActivityAwardInfo& tier) const
    {
        // A row without this node is left as it is, since the cast of a null pointer is null
        // again.
        if (auto* place = dynamic_cast<QzLayer*>(row->findByName("activity02_receive_list_text01_label")))
            UILabelHelper::reloadWrappedLabel(place, tier_texts::condition(*activityTemplate, tier));
    }

    // Events for clothes points have no token item, so their picture comes from the event's own
    // row: a ScoreIcon of "star" loads "star.png". The other types take the icon of the item in
    // TokenType. If that can't be set, the method returns before the write, and the label keeps
    // what it had.
    void refreshTokenData() override
    {
        auto* icon = need<QzSprite>("activity02_consumption_icon");
        if (activityType == ActivityType::ClothesPoints)
            icon->loadSpriteTexture(activityTemplate->ScoreIcon + ".png");
        else if (!PBase::initItemIcon(icon, activityTemplate->TokenType))
            return;
        // Caption and number form one text, so a change of progress rewrites both.
        write("activity02_consumption_label",
              tier_texts::progressCaption(*activityTemplate) + std::to_string(progress()));
    }
};

} // namespace

ActivityViewBase* createReceiveView(const PageRequest& request) { return create<ReceiveView>(request); }
