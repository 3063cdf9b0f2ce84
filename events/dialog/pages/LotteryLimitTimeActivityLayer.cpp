// The limited lottery: draws for tickets, and behind the switch the milestones for the points that they bring.
#include "Classes/game/scene/draws/LotteryCollection.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/DrawRules.h"
#include "config/tables/General.h"
#include "engine/animation/Action.h"
#include "events/dialog/pages/Pages.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/LimitDrawDialogs.h"
#include "events/draws/LimitedLottery.h"

namespace {

using draw_rules::LimitedPool;
using limited_lottery::Kind, limited_lottery::priceOf;

// Offers single and tenfold draws for tickets, with a pane of milestones that slides in behind the
// switch. Both draw buttons are set up by one method, where the kind decides the price shown and
// the draw made. A finished draw or a token purchase leads to refreshAreas, while refreshTokenData
// rewrites balances and the album count and blocks further draws once nothing is left. The switch
// hides the draw view first, moves the figure aside or back, and lets slidePane's callback restore
// the view.
class LotteryLimitTimeActivityLayer : public ActivityLayerBase {
public:
    void onEnter() override
    {
        ActivityLayerBase::onEnter();
        // Tickets are bought in a dialog of its own, so this event is how the page learns that its
        // balances have changed.
        listen("EVENT_ACTIVITY_BUY_TOKEN", [this](Event&) { refreshAreas(); });
    }

private:
    void doFristShowEvent() override
    {
        initHelpButton("$_rule_btn", "2459");
        initDrawButton(Kind::Single, "draw1");
        // The nodes for the tenfold draw are named draw5 in the layout. The name is built into
        // several node names, so it must follow the layout and not the number of draws.
        initDrawButton(Kind::Tenfold, "draw5");
        write("draw_draw5_gem_old_num_label", std::to_string(draw_rules::Tenfold));
        const auto hop = [](float pause) {
            // The move down cancels the move up, so the layer does not drift however often this
            // repeats. A hop takes 1.2 seconds plus its pause; three with 0.7 and one with 3 make
            // a round of 9.9 seconds.
            return act::sequence({act::moveBy(0.6f, {0, 7}), act::moveBy(0.6f, {0, -7}), act::delay(pause)});
        };
        need<Node>(named("$_draw5_sale_layer"))
            ->runAction(act::repeatForever(act::sequence({act::repeat(hop(0.7f), 3), hop(3)})));

        putButton(10011, [this] { openLotteryCollection(LimitedPool, scene()); });
        onButton("add_btn", [this] { LimitDrawBuyDialog::showView(priceOf(Kind::Single).itemId, 1, scene()); });
        write(named("$_up_tips_label"),
              TextHelper::fillIn("1580", {{"<num1>", std::to_string(ParaConfigTemplate::get("201").para)},
                                          {"<num2>", std::to_string(ParaConfigTemplate::get("202").para)}}));
        // The switch on this page moves the content layer and not rewardLayer. So the content
        // layer starts hidden, while rewardLayer is made visible once and left that way.
        show("$_content_layer", false);
        rewardLayer->setVisible(true);
    }

    void initDrawButton(Kind kind, const std::string& name)
    {
        PBase::initItemIcon(need<QzSprite>("draw_" + name + "_gem_icon"), priceOf(kind).itemId);
        write("draw_" + name + "_gem_num_label", std::to_string(priceOf(kind).count));
        onTap(named("$_" + name + "_layer"), [this, kind] {
            limited_lottery::draw(scene(), *activityTemplate, kind, limited_lottery::Page::OfDialog,
                                  whileShown([this] { refreshAreas(); }));
        })->noClickMoveEffect();
    }

    void refreshTokenData() override
    {
        ActivityLayerBase::refreshTokenData();
        showBalance(*this, activityTemplate->TokenType, named("$_consumption_01_icon"),
                    named("$_consumption_01_num_label"));
        // The ticket is whatever item the single draw costs, a separate balance from the event's
        // own token shown above it.
        showBalance(*this, priceOf(Kind::Single).itemId, "drawitem_icon", "drawitem_label");
        const auto album = LotteryConfigHelper::getLotteryCollectionCount(LimitedPool, false);
        write("collection_label", text("1551") + "  " + outOf(album.owned, album.total));
        // With nothing left, buying tickets would serve no purpose, so that button goes too. The
        // draw layers stay in view but are disabled as well as gray.
        const bool isOver = limited_lottery::hasNothingLeft(*activityTemplate);
        show("add_btn", !isOver);
        for (const char* name : {"$_draw1_layer", "$_draw5_layer"}) {
            need<QzLayer>(named(name))->setEnabled(!isOver, true);
            need<QzLayer>(named(name))->setGrayEnabled(isOver);
        }
    }

    void showDrawView(bool shown)
    {
        for (const char* name : {"$_draw_layer", "$_consumption_01_layer", "$_drawitem_layer", "$_collection_layer"})
            show(name, shown);
    }

    void onSwitchLayerClick() override
    {
        auto* content = need<QzLayer>(named("$_content_layer"));
        // Read before slidePane is called, because the figure's move and the pane's slide both
        // depend on where the pane was at the tap.
        const bool comesIn = !content->isVisible();
        const float aside = content->contentSize().width / 2;
        showDrawView(false);
        // The figure moves by half the pane's width: for a pane 600 wide, 300 to the left when it
        // comes in and 300 back when it leaves. The moves are relative, so each pair returns the
        // figure to its place.
        need<Node>("figure_layer")->runAction(act::moveBy(0.3f, {comesIn ? -aside : aside, 0}));
        slidePane(content, comesIn, [this] { showDrawView(true); });
    }
};

} // namespace

ActivityLayerBase* createLotteryLimitTimeActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<LotteryLimitTimeActivityLayer>(layout, row);
}
