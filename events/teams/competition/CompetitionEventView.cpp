// The competition that runs beside the contests: what its ranks bring, who holds them, and the player's own result.
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/LookBookVisit.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RankRewards.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/competition/CompetitionRanking.h"
#include "events/teams/guessing/GuessScoreDialogs.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

using Phase = ActivityModel::CompetitionPhase;

// The RankStr of the row for all who took part. It is compared as a whole text, so the table and
// the player's rankString must spell it the same way.
constexpr char Everybody[] = "100%";

// The numbers leave this page: goTo hands them to updateEnterCommand, and init reads them from the
// request. Changing one changes which tab a caller opens. NoTab matches no entry of Tabs.
enum Tab { NoTab = 0, Result = 1, Ranking = 2, Rewards = 3 };
// The name starts the names of four nodes: "reward" leads to reward_layer, reward_btn,
// reward_choose_label and reward_label. The body has a name of its own.
const struct {
    Tab tab;
    std::string name;
    const char* body;
} Tabs[] = {{Rewards, "reward", "event_layer"},
            {Ranking, "ranking", "activity_ranking_layer"},
            {Result, "result", "activity_ranking_popup_layer"}};

// The best first.
std::vector<const RankRewardTemplate*> rankRewards() { return rank_rewards::rowsOf(rank_rewards::Competition); }

std::vector<ItemCount> rewardsOf(const RankRewardTemplate& row)
{
    return itemsOf(row.RewardItemRun(), row.RewardCountRun());
}

void showRankReward(const LayoutPart& cell, const RankRewardTemplate& row)
{
    constexpr const char* Medals[] = {"first_icon", "second_icon", "third_icon"};
    // Only a row whose id ends in 00 to 09 can be a single place. With an id ending in 12, a text
    // such as "2%" gives 0 and not a second place, so it gets no medal.
    const int place = row.id() % 100 < 10 ? leadingInt(row.RankStr) : 0;
    const bool hasMedal = place >= 1 && place <= 3, isForAll = place == 0 && row.RankStr == Everybody;
    // Medal, plain rank and everybody exclude one another. Since the place must be 0 for the last,
    // the row for everybody needs an id ending in 10 or more.
    cell.show("activity_first_icon", hasMedal);
    cell.show("ranking_list_item_bg", !hasMedal && !isForAll);
    if (hasMedal) {
        cell.showPicture("activity_first_icon",
                         std::string("game/ui/system/activity/36_competition/") + Medals[place - 1] + ".png");
    } else if (isForAll) {
        cell.writeOwnText("ranking_list_attend_label");
    } else {
        cell.writeOwnText("ranking_list_text01_label");
        cell.write("ranking_list_text02_label", row.RankStr);
    }
    showRewardSlots(cell, {3, "item#_show_layer", "item#_icon", "item#_count_label"}, rewardsOf(row));
}

class CompetitionEventView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        // Any other number falls back to the rewards. The tab is just remembered here and opened
        // in onRanking, when the data it may need is there.
        tab_ = request.number == Result || request.number == Ranking ? Tab(request.number) : Rewards;
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_36_competition.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // The listeners are in place before the request goes out, so its answer can't be missed.
        listenForOwn("EVENT_COMPETITIONEVENT_GETRANK", [this] { onRanking(); });
        listenForOwn("EVENT_COMPETITIONEVENT_GETAWARD", [this] { showClaim(1); });
        ActivityModel::getInstance()->sendGetCompetitionRankInfo(activityId);
    }

private:
    Phase phase() const { return ActivityModel::getCompetitionEventState(activityId); }

    // The page of another competition may be on stage as well.
    void listenForOwn(const char* news, std::function<void()> handler)
    {
        listen(news, [this, handler = std::move(handler)](Event& event) {
            if (const int* id = event.get<int>(); id && *id == activityId) handler();
        });
    }

    // --- building ---

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        onTap("activity_shop_btn", [this] {
            playButtonEffect();
            GuessScoreExchangView::showView(*activityTemplate, ownerScene);
        })->noClickMoveEffect();
        onTap("package_btn", [this] {
            constexpr int Packages = 3, OfEvents = 2;
            playButtonEffect();
            if (QzUtils::canClick("package_btn", 1000))
                goTo(GameNumber::IapStore, IapStoreCommand::create(Packages, 0, OfEvents));
        });
        takeTapsOn(need<Node>("activity_shop_label"), need<QzSprite>("activity_shop_btn"));
        takeTapsOn(need<Node>("package_label"), need<QzSprite>("package_btn"));
        onTap("competition_btn", [this] {
            playButtonEffect();
            if (ownerScene->onLockFunctionButtonClick(features::FriendsAndContests)) goTo(GameNumber::ContestPortal);
        });
        // The tap leaves the button as it is. The news of the award switches it to claimed through
        // showClaim(1).
        claimButton_ = putButton(40157, [this] {
            playButtonEffect();
            ActivityModel::getInstance()->sendGetCompetitionReward(activityId);
        });
        initSwitch();
        showPhase();
        schedule(
            "phase",
            [this](float) {
                // Looks once a second. A new phase changes the texts and calls for a fresh
                // ranking, as the player's result opens only in the Closing phase. showPhase
                // stores the phase, so each change sends one request.
                if (phase() == shownPhase_) return;
                showPhase();
                ActivityModel::getInstance()->sendGetCompetitionRankInfo(activityId);
            },
            1);
    }

    void showPhase()
    {
        // Stored first, because introduction and the two lines below read it.
        shownPhase_ = phase();
        putRichText(need<QzLayer>("introduce_text_label"), introduction());
        need<Node>("competition_btn_layer")->setVisible(shownPhase_ == Phase::Running);
        need<Node>("result_waiting_frame")->setVisible(shownPhase_ == Phase::Counting);
    }

    std::string introduction() const
    {
        // Over and Closing share a text and Counting has its own; the remaining phases show the
        // event's description.
        if (shownPhase_ == Phase::Over || shownPhase_ == Phase::Closing) return TextHelper::translateEntryById("2714");
        return shownPhase_ == Phase::Counting ? TextHelper::translateEntryById("2713") : activityTemplate->info1;
    }

    void goTo(GameNumber scene, SceneEnterCommand* command = nullptr)
    {
        // Has to come before the scene changes, so that coming back opens the tab she left.
        ownerScene->updateEnterCommand(tab_);
        ownerScene->openScene(scene, command);
    }

    // --- tabs ---

    void initSwitch()
    {
        for (const auto& one : Tabs)
            onTap(one.name + "_layer", [this, tab = one.tab] { choose(tab); })->noClickMoveEffect();
        // No body shows until the ranking has arrived and onRanking picks a tab.
        showTab(NoTab);
    }

    // False after telling why not.
    bool choose(Tab tab)
    {
        // Ranking needs a list with somebody in it; Result needs the Closing phase and an entry of
        // her own, checked in that order. Rewards is never refused. A refused tap changes neither
        // tab_ nor the page.
        const char* refusal = nullptr;
        if (tab == Ranking && standings_.all.empty()) refusal = "2699";
        if (tab == Result) refusal = phase() != Phase::Closing ? "2712" : !standings_.own ? "2587" : nullptr;
        if (refusal)
            ownerScene->tell(refusal);
        else
            showTab(tab_ = tab);
        return !refusal;
    }

    // Draws without touching tab_, which is how initSwitch can hide everything and still keep the
    // tab asked for. A tab has two labels, one for chosen and one for not, and exactly one of them
    // shows.
    void showTab(Tab shown)
    {
        const LayoutPart page(layout);
        for (const auto& [tab, name, body] : Tabs) {
            page.show(body, tab == shown);
            page.show(name + "_btn", tab == shown);
            showLabel(page, name + "_choose_label", tab == shown);
            showLabel(page, name + "_label", tab != shown);
        }
    }

    // --- what the ranking brings ---

    void onRanking()
    {
        const ActivityModel& model = *ActivityModel::getInstance();
        // Copied before the rest, since the reward list, the ranking and choose all read
        // standings_ and not the model.
        standings_ = {model.competitionRankList, model.competitionFriendRankList, model.competitionSelfRank};
        initRankRewardLayer();
        ranking_.build(*this, ownerScene, standings_, [this](int player) {
            ownerScene->updateEnterCommand(tab_);
            LookBookVisit::openPageOf(ownerScene, player);
        });
        if (standings_.own) initResultLayer(*standings_.own);
        // The remembered tab may be refused, such as Result before the Closing phase. Then the
        // player is told why and the rewards open, which is always possible.
        if (!choose(tab_)) choose(Rewards);
    }

    void initRankRewardLayer()
    {
        const auto rows = rankRewards();
        const Cells made = putCells({need<Node>("receive_rect"), need<QzLayer>("first_layer")}, rows.size());
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const LayoutPart cell(made.cells[i]);
            showRankReward(cell, *rows[i]);
            // Frames the tier she is in. The texts must be equal, so her "10%" fits the row "10%"
            // and no other.
            cell.show("activity_frame_icon", standings_.own && standings_.own->rankString == rows[i]->RankStr);
        }
    }

    void initResultLayer(const CompetitionEventRank& own)
    {
        const PlayerData& player = GameManager::getInstance()->playerData;
        const LayoutPart result(need<Node>("activity_ranking_popup_layer"));
        Node* portrait = need<Node>("ranking_avatar_icon");
        // Each new ranking comes through here again, and without this the portraits would pile up.
        portrait->removeAllChildren();
        CircleAvatar::createOn(portrait, player.getClothesSet(), player.frameId);
        result.write("activity_character_label", player.name);
        result.write("activity_number_label", std::to_string(own.score));
        result.write("activity_date_label", ActivityModel::numTransformRank(own.rank));

        // Of the three kinds, "5%" shows the icon with the share, "100%" the label for taking
        // part, and a plain place such as "7" neither of them.
        const bool hasShare = own.rankString.find('%') != std::string::npos && own.rankString != Everybody;
        result.show("activity_ranking_icon", hasShare);
        result.write("activity_ranking_number_label", hasShare ? own.rankString : "");
        showLabel(result, "activiyt_ranking_list_attend_label", own.rankString == Everybody);

        const auto rows = rankRewards();
        const auto tier = std::ranges::find(rows, own.rankString, &RankRewardTemplate::RankStr);
        // If her rankString matches no row she gets no reward, and the whole layer is hidden
        // instead of showing empty slots.
        result.show("activity_reward_layer", tier != rows.end());
        if (tier != rows.end())
            showRewardSlots(result, {3, "reward#_show_layer", "reward#_icon", "reward#_count_label"},
                            rewardsOf(**tier));
        showClaim(own.status);
    }

    // Status 0 shows the button and 1 the claimed mark; any other hides both, as when there is
    // nothing to claim.
    void showClaim(int status)
    {
        claimButton_->setVisible(status == 0);
        need<Node>("activity_claimed_btn")->setVisible(status == 1);
    }

    // The phase last drawn, which the timer compares with the present one.
    Phase shownPhase_{};
    Tab tab_ = Rewards;
    CompetitionStandings standings_;
    CompetitionRanking ranking_;
    TextButton* claimButton_ = nullptr; // in the layout
};

} // namespace

ActivityViewBase* createCompetitionEventView(const PageRequest& request)
{
    return create<CompetitionEventView>(request);
}
