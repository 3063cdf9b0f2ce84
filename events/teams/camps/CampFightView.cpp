// Two camps compete by what their members hand in. Everywhere on this page the dark camp comes first.
#include "Classes/common/widgets/Bar.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RankRewards.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/camps/CampDialogs.h"
#include "framework/nodes/QzSprite.h"

namespace {

// What differs between the camps, so that the rest can loop over both. The prefix starts the names
// of nodes: "firstcamp" leads to firstcamp_bar_bg, firstcamp_name_label and firstcamp_token_icon,
// which must all exist in the layout.
struct Side {
    int camp;
    std::string prefix;
    const char *rankingButton, *ownMark;
};
// The order also decides which name comes first when the camps are level.
const Side Sides[] = {{ActivityModel::Dark, "firstcamp", "camp_title_text01_icon", "camp_choice01_icon"},
                      {ActivityModel::Bright, "secondcamp", "camp_title_text02_icon", "camp_choice_icon"}};

ActivityModel& model() { return *ActivityModel::getInstance(); }

// Keeps no scores of its own. It asks the model for them on entering, and news of a change makes
// it draw everything again from the model; taps send requests and leave the drawing to that news.
class CampFightView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        // Worked out when the tip is needed, so it uses the points missing at that moment, and the
        // template needn't be known yet on this line.
        tierTips.notReached = [this](const ActivityAwardInfo& tier) { return aboutPoints("2430", tier.missing()); };
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_40_camp.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // All four lead to the same full redraw, so a handler needn't know which part has changed.
        for (const char* news :
             {"EVENT_CAMP_FIGHT_INFO", "EVENT_CAMP_EXCHANGE_SCORE", "EVENT_CAMP_RCV_REWARD", "EVENT_CHOOSE_CAMP"})
            listen(news, [this](Event&) { doShowEvent(); });
        listen("EVENT_CAMP_FIGHT_RANK", [this](Event& event) {
            // The news carries the camp whose ranking came. Without it, or while the page is
            // hidden, no popup opens. This also answers the refresh button inside the popup.
            if (const int* camp = event.get<int>(); camp && isVisible())
                CampFightRankPopView::showView(*activityTemplate, *camp, ownerScene);
        });
        model().sendGetCampFightInfo(activityId);
        // The end of scoring names the winner.
        const auto lookAtClock = [this, wasClosed = isClosed()](float) mutable {
            // Compares with the last look and stores the new state in one step, so a change sends
            // one request: after false turns to true, the next look finds true against true. The
            // lambda is mutable for the sake of that stored state.
            if (isClosed() != std::exchange(wasClosed, isClosed())) model().sendGetCampFightInfo(activityId);
        };
        schedule("phase", lookAtClock, 1);
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        refreshCampScore();
        refreshChooseLayer();
        refreshCampAward();
    }

private:
    // Scoring can be over while the page is still open; then handing in is refused, its icon is
    // grey and the winner is shown.
    bool isClosed() const { return ActivityModel::isCloseCampFight(*activityTemplate); }

    std::string aboutPoints(const char* text, int points) const
    {
        return TextHelper::fillIn(
            text, {{"<num>", std::to_string(points)}, {"<money>", ActivityHelper::getTokenName(*activityTemplate)}});
    }

    // --- building ---

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        for (const char* name : {"activity_list_layer", "activity_contribution_layer", "camp_reward_layer", "help_btn"})
            keepToEdge(name, {1, 0});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        putScrollingText(need<QzLayer>("activity_describe_label"), activityTemplate->info1, nullptr);
        for (const Side& side : Sides) {
            PBase::initItemIcon(need<QzSprite>(side.prefix + "_token_icon"), activityTemplate->TokenType);
            // The tap just sends the request. The popup opens from the listener in onEnter once
            // the ranking is there.
            onTap(side.rankingButton, [this, camp = side.camp] {
                model().sendGetCampFightRank(activityId, camp);
            })->noClickMoveEffect();
        }
        // Button and picture claim alike when that is possible. Otherwise the button gives a
        // message and the picture shows the prize.
        onTap("claim_btn", [this] { claimOr([this] { ownerScene->tell("2738"); }); })->noClickMoveEffect();
        onTap("reward_icon", [this] { claimOr([this] { previewCampAward(); }); })->noClickMoveEffect();
    }

    void initTokenLayer() override
    {
        onTap("activity_contribution_icon", [this] {
            if (isClosed()) return ownerScene->tell(texts::EventIsOver);
            // Only members can hand in.
            if (!CampChoosePopView::offer(ownerScene))
                CampFightExchangePopView::showView(*activityTemplate, ownerScene);
        })->noClickMoveEffect();
    }

    void initRewardLayer() override
    {
        buildTiers({.grid = {.area = need<Node>("activity_content_item_rect"),
                             .pattern = need<QzLayer>("activity_receive_list_layer"),
                             .topGap = 8},
                    .names = {.icon = "activity_receive_list_item_icon",
                              .count = "activity_receive_num01_label",
                              .background = "activity_receive_list_bg",
                              .claimed = "activity_receive_claimed_icon",
                              .available = "activity_receive_icon"},
                    .fill = [this](QzLayer* row, const ActivityAwardInfo& tier) {
                        // Names the whole count that the tier asks for, unlike the tip set in
                        // init, which names what is still missing.
                        UILabelHelper::reloadWrappedLabel(
                            LayoutPart(row).find<QzLayer>("activity_receive_list_text_label"),
                            aboutPoints("2406", tier.tokenCount));
                    }});
    }

    // --- refreshing ---

    void refreshTokenData() override
    {
        // The mark needs both: scoring still on and at least one fitting item owned.
        need<Node>("activity_contribution_count_icon")
            ->setVisible(!isClosed() && CampFightExchangePopView::hasSomethingToHandIn());
        need<QzSprite>("activity_contribution_icon")->setGrayEnabled(isClosed());
        // If initItemIcon returns false, the label below keeps its old text.
        if (!PBase::initItemIcon(need<QzSprite>("activity_token_icon"), activityTemplate->TokenType)) return;
        write("activity_contribution_label",
              ActivityHelper::getTokenName(*activityTemplate) + ":" + std::to_string(model().campContribution));
    }

    void refreshCampScore()
    {
        // At least 1, so that the division below also works before anybody has scored; both bars
        // then go to 0.
        const auto total = static_cast<float>(std::max(1, model().getAllCampFightScore()));
        // Compared with each score below rather than picking one camp, so that a tie yields two
        // winners.
        const int best = std::max(model().getCampFightScore(Sides[0].camp), model().getCampFightScore(Sides[1].camp));
        std::string winners;
        for (const Side& side : Sides) {
            const int score = model().getCampFightScore(side.camp);
            const std::string label = side.prefix + "_name_label";
            // The text id of the camp's name sits in the label's user string. Taking the name from
            // there, and not from the visible text, keeps old scores from piling up in it at each
            // refresh.
            const std::string name = TextHelper::translateEntryById(need<QzLayer>(label)->getUserString());
            write(label, name + ":" + std::to_string(score));
            Node* bar = barOf(need<QzSprite>(side.prefix + "_bar_bg"), BarGrows::Upwards);
            // News may come within the half second that the bar takes to move. The earlier
            // movement is stopped so that two don't pull at the same bar.
            bar->stopAllActions();
            // The bar shows the share in percent: 30 points of a total of 120 give 30 * 100 / 120
            // = 25.
            bar->runAction(act::progressTo(0.5f, static_cast<float>(score) * 100 / total));
            // With 80 against 80 both names are joined by a space, the dark camp's first. The
            // result stays hidden until scoring is over.
            if (score == best) winners += (winners.empty() ? "" : " ") + name;
        }
        need<Node>("wincamp_layer")->setVisible(isClosed());
        write("wincampname_label", winners);
    }

    void refreshChooseLayer()
    {
        // Marks the player's own camp; while she has none, neither mark shows.
        for (const Side& side : Sides) need<Node>(side.ownMark)->setVisible(model().selectedCamp == side.camp);
    }

    // --- the reward of the camp ---

    void refreshCampAward()
    {
        // Three looks: claimed hides the button and shows the icon, claimable shows it in colour,
        // and anything else shows it grey. A grey button still takes taps, for the message in
        // claimOr's other branch.
        const bool isClaimed = model().campAwardStatus == 1;
        need<QzSprite>("claim_btn")->setGrayEnabled(!model().canClaimCampFightAward(*activityTemplate));
        need<Node>("claim_btn")->setVisible(!isClaimed);
        showLabel(LayoutPart(layout), "claim_text", !isClaimed);
        need<Node>("receive_claimed_icon")->setVisible(isClaimed);
    }

    // Asks the model at the moment of the tap instead of relying on how the button was last drawn.
    void claimOr(const std::function<void()>& otherwise)
    {
        if (model().canClaimCampFightAward(*activityTemplate))
            model().sendGetCampAward(activityId);
        else
            otherwise();
    }

    void previewCampAward()
    {
        const RankRewardTemplate& row = RankRewardTemplate::get(rank_rewards::WinningCamp);
        const std::vector<int> items = itemsOf(row.RewardItemRun());
        // Shows the first item of the winning camp's row, the same for both camps. After claiming,
        // or with an empty row, the tap does nothing.
        if (model().campAwardStatus != 1 && !items.empty()) previewItem(ownerScene, items.front());
    }
};

} // namespace

ActivityViewBase* createCampFightView(const PageRequest& request) { return create<CampFightView>(request); }
