// The limited lottery: draws for tickets, and milestones for the points that they bring.
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/draws/LotteryCollection.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/DrawRules.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/LimitDrawDialogs.h"
#include "events/draws/LimitedLottery.h"
#include "framework/nodes/QzSprite.h"

namespace {

using draw_rules::LimitedPool;
using limited_lottery::Kind, limited_lottery::priceOf;

// The milestones. Their points are only counted, not spent.
class LotteryLimitTimeExchangeView : public EventGoodsDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        // The base class loads the layout, and the nodes named below are looked up in it. If it
        // fails, the dialog is given up before they are needed.
        if (!EventGoodsDialog::init("game/json/UI/System/event/event_12_claim_popup.json", "claim_bg", event, scene))
            return false;
        initItemScroll({.grid = {.arrow = need<Node>("activity08_receive_dropdown")},
                        .names = {.icon = "item_icon",
                                  .name = "item_name_label",
                                  .count = "item_count_label",
                                  .background = "item_bg",
                                  .claimed = "item_claimed_icon"},
                        .fill = [this](QzLayer* row, const ActivityAwardInfo& tier) { fill(LayoutPart(row), tier); }});
        return true;
    }

private:
    void refreshToken() override
    {
        showBalance(*this, activityTemplate->TokenType, "count_icon", "count_name_label", Balance::Named);
    }

    void fill(const LayoutPart& row, const ActivityAwardInfo& tier)
    {
        // A single item needs no number, so its plate is hidden.
        row.show("item_count_bg", tier.itemCount > 1);
        ItemMarks::showStars(row.sprite("item_star_icon"), ItemConfigHelper::getItemStar(tier.itemId));
        // The item's number is copied, since the tier is only a reference for the time of this
        // call and the tap comes later.
        const auto showDetail = [this, item = tier.itemId](Node*, QzTouchEvent&) {
            ownerScene->showItemDetail(item, 1, PBase::ItemZ, PBase::PopsIn, RibbonType::None, ButtonType::None);
        };
        row.onClick("item_show_layer", showDetail, true);

        const TextHelper::Words words = {{"<num>", std::to_string(tier.tokenCount)},
                                         {"<money>", ActivityHelper::getTokenName(*activityTemplate)}};
        // Each of the three labels stands for one state. The one that fits gets its text and the
        // others are emptied, so a row that is filled again after a claim does not show two states
        // at once.
        const auto writeIf = [&](RewardState state, const char* label, const char* textId) {
            row.write(label, tier.state == state ? TextHelper::fillIn(textId, words) : "");
        };
        writeIf(RewardState::Claimed, "activity08_receive_list_text01_label", "2404");
        writeIf(RewardState::Available, "activity08_receive_list_text02_label", "2405");
        writeIf(RewardState::NotReached, "activity08_receive_list_text03_label", "2406");
    }
};

// The page only offers the draws. Checking, paying and showing prizes is left to
// limited_lottery::draw(), which calls back once the draw is booked, and the page then reads all
// balances and counts anew.
class LotteryLimitTimeView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_12_limitlottery.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // Bought tickets change neither the album nor the milestones, so only the balances are
        // refreshed and not the whole page.
        listen("EVENT_ACTIVITY_BUY_TOKEN", [this](Event&) { refreshTokenData(); });
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("activity08_collection_layer", {-1, 1});
        keepToEdge("activity08_consumption_01_layer", {1, 1});
        keepToEdge("activity08_draw_layer", {0, -1});
        keepToEdge("activity08_drawitem_layer", {1, -1});
    }

    std::string helpText() override { return TextHelper::translateEntryById("2459"); }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        onTap("activity08_consumption_01_bg", [this] { showMilestones(); })->noClickMoveEffect();
        onTap("collection_btn", [this] { openLotteryCollection(LimitedPool, ownerScene); });
        takeTapsOn(need<Node>("reward_plate"), need<QzSprite>("activity08_consumption_01_bg"));
        takeTapsOn(need<Node>("collection_plate"), need<QzSprite>("collection_btn"));
        // Offers a single ticket, of the kind that a single draw costs.
        onTap("add_btn", [this] { LimitDrawBuyDialog::showView(priceOf(Kind::Single).itemId, 1, ownerScene); });
        addDrawButton(Kind::Single, 10012, "draw_draw1_gem");
        // The names with draw5 belong to the tenfold draw. The label below shows how many draws it
        // makes, while the one that addDrawButton() fills shows its price in tickets.
        addDrawButton(Kind::Tenfold, 10063, "draw_draw5_gem");
        write("draw_draw5_gem_old_num_label", std::to_string(draw_rules::Tenfold));
    }

    void addDrawButton(Kind kind, int style, const std::string& price)
    {
        // The price argument is the common start of two node names: draw_draw1_gem leads to
        // draw_draw1_gem_icon and draw_draw1_gem_num_label. Both nodes have to be in the layout.
        PBase::initItemIcon(need<QzSprite>(price + "_icon"), priceOf(kind).itemId);
        write(price + "_num_label", std::to_string(priceOf(kind).count));
        drawButtons_.push_back(putButton(style, [this, kind] {
            playButtonEffect();
            limited_lottery::draw(ownerScene, *activityTemplate, kind, limited_lottery::Page::OfEvent,
                                  whileShown([this] { doShowEvent(); }));
        }));
    }

    void showMilestones()
    {
        if (auto* dialog = create<LotteryLimitTimeExchangeView>(*activityTemplate, ownerScene))
            dialog->show(ownerScene);
    }

    void refreshTokenData() override
    {
        // Two different balances: first the tickets that a draw takes, then the points that count
        // towards the milestones.
        showBalance(*this, priceOf(Kind::Single).itemId, "drawitem_icon", "drawitem_label");
        showBalance(*this, activityTemplate->TokenType, "activity08_consumption_01_icon",
                    "activity08_consumption_01_num_label");
        need<Node>("exchange_btn_reddot")->setVisible(ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
        // Comes with each refresh of the balances, because the draw that fills the album or
        // reaches the last milestone is followed by one.
        refreshDrawBtn();
    }

    void refreshDrawBtn()
    {
        // This works in one direction only. Once the buttons are grey, nothing on this page turns
        // them back, and a page opened later decides anew.
        if (!limited_lottery::hasNothingLeft(*activityTemplate)) return;
        need<Node>("add_btn")->setVisible(false); // nothing else takes the tickets
        for (TextButton* button : drawButtons_) {
            button->setGrayEnabled(true);
            // Grey is the look; taking the callback away is what stops the draws.
            button->setClickCallback({});
        }
    }

    void refreshCollectCountView() override
    {
        // The same count that hasNothingLeft() compares. With 12 of 40 collected, the label ends
        // in 12/40.
        const auto album = LotteryConfigHelper::getLotteryCollectionCount(LimitedPool, false);
        write("collection_label", TextHelper::translateEntryById("1551") + "  " + std::to_string(album.owned) + "/" +
                                      std::to_string(album.total));
    }

    // In the order in which they were added. They are kept so that refreshDrawBtn() can turn them
    // off together.
    std::vector<TextButton*> drawButtons_; // nodes of the layout
};

} // namespace

ActivityViewBase* createLotteryLimitTimeView(const PageRequest& request)
{
    return create<LotteryLimitTimeView>(request);
}
