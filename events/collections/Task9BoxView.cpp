// Nine tasks in a grid, with a reward for each row and column and a grand one for all of them.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/collections/Task9BoxPopView.h"
#include "events/pieces/Cells.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

using event_rules::GrandReward;

// The grid is Side by Side. The cells, the line rewards and the claimed count are derived from it.
constexpr int Side = 3;
constexpr int RedrawPrices = 4; // their type in StepChargeTemplate
constexpr int DialogZ = 3000;

ActivityModel& model() { return *ActivityModel::getInstance(); }
int mostRedraws() { return TaskConfigHelper::getMaxBuyCount(0, RedrawPrices); }
// Of the next redraw, or of the last one when there is no other today.
ItemCount redrawPrice()
{
    // With a limit of 5, two redraws bought give number 3. After the fifth the number stays 5 and
    // not 6, so the label still has a price to show. Without a configured price the result is an
    // empty ItemCount.
    const int number = std::min(model().task9BoxRefreshCount + 1, mostRedraws());
    return TaskConfigHelper::getTaskBuyPriceByTimes(number, 0, RedrawPrices).value_or(ItemCount{});
}

// Builds nine cells and seven prizes from patterns in the layout and keeps them, so that later
// refreshes only rewrite their nodes. Tasks are never stored: they are looked up at each refresh
// and each tap, because a redraw replaces them.
class Task9BoxView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        tierTips.claimed = texts::HadThisPresent;
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_09_sudoku.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // Both events lead to the same full refresh, as a finished task can also bring up the
        // layer for the next grid.
        for (const char* event : {"EVENT_TASK9BOX_REFRESHCD", "EVENT_FASTTASKCLEAR"})
            listen(event, [this](Event&) { doShowEvent(); });
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        refreshBoxLayers();
        showRefreshLayer();
    }

private:
    struct Prize {
        LayoutPart part;
        // The three sorts of prize name their nodes alike except for this first part, as in
        // "horizontal_reward_icon" and "vertical_reward_icon".
        std::string prefix; // of its nodes' names
    };

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("activity06_text_layer", {0, 1});
        keepToEdge("activity06_sudoku_reward_layer", {0, -1});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putScrollingText(need<QzLayer>("activity06_story_text_label"), activityTemplate->info1, nullptr);
        // The cells can be built while there are no tasks yet: they are made from the pattern
        // alone, and refreshBoxLayers and the taps ask for the tasks again.
        if (tasks().empty()) model().refreshTask9Box(activityId);
        createBoxLayers();
        onTap("offers_button", [this] { offerRedraw(); })->noClickMoveEffect();
        // Runs once a second, and showTimeToRedraw decides each time whether there is a countdown
        // at all.
        schedule(
            "REFRESH_TIME_LABEL", [this](float) { showTimeToRedraw(); }, 1);
    }

    // Empty on purpose of the override: the base class's step is left out for this page.
    void initModelLayer() override {}

    // --- cells ---

    std::vector<const ActivityTaskTemplate*> tasks() const
    {
        return ActivityHelper::getTask9BoxConfigByActivityId(activityId);
    }
    int progressOf(const ActivityTaskTemplate& task) const
    {
        return GameManager::getInstance()->activityData.getActivityPlane(activityId, task.id());
    }

    void createBoxLayers()
    {
        auto* pattern = need<QzLayer>("sudoku_task_layer");
        for (int place = 0; place < Side * Side; ++place) {
            // Places run row by row from the top left cell of the pattern: place 5 is column 2 of
            // row 1, and its node is named "sudoku_task_6".
            cells_.push_back(copyBeside(pattern, place % Side, place / Side));
            const std::string name = "sudoku_task_" + std::to_string(place + 1);
            cells_.back().root()->setName(name);
            onCellTap(dynamic_cast<QzLayer*>(cells_.back().root()), [this, place] {
                // The tap holds the place and not the task, so after a redraw it opens the task
                // that is there now. A place beyond the list does nothing.
                if (const auto grid = tasks(); place < std::ssize(grid))
                    Task9BoxPopView::showView(activityId, *grid[static_cast<std::size_t>(place)], ownerScene);
            });
        }
    }

    // A cell without a task is finished.
    void refreshBoxLayers() const
    {
        static const ActivityTaskTemplate none{};
        const auto grid = tasks();
        for (std::size_t place = 0; place < cells_.size(); ++place) {
            const ActivityTaskTemplate& task = place < grid.size() ? *grid[place] : none;
            const LayoutPart& cell = cells_[place];
            // Capped, so 7 of 5 shows as 5 of 5. The comparison for the tick below relies on it,
            // as it tests for equality.
            const int target = leadingInt(task.Para3), done = std::min(progressOf(task), target);
            UILabelHelper::reloadWrappedLabel(cell.find<QzLayer>("sudoku_task_title_label"), task.DescriptionS)
                ->setHAlign(HAlign::Center);
            cell.write("sudoku_task_count_label", outOf(done, target));
            showProgress(cell.sprite("sudoku_task_progress"), done, target);
            cell.show("sudoku_task_clear_icon", done == target);
        }
    }

    // --- rewards ---

    void initRewardLayer() override
    {
        auto *row = need<QzLayer>("horizontal_reward_layer"), *column = need<QzLayer>("vertical_reward_layer");
        // The position in prizes_ is the index of the reward: 0 to 2 for the rows, 3 to 5 for the
        // columns and 6 for the whole grid. GrandReward has to match that last position, and
        // refreshRewardsLayer finds its nodes by it.
        for (int i = 0; i < Side; ++i) prizes_.push_back({copyBeside(row, 0, i), "horizontal"});
        for (int i = 0; i < Side; ++i) prizes_.push_back({copyBeside(column, i, 0), "vertical"});
        prizes_.push_back({LayoutPart(need<Node>("activity06_sudoku_reward_layer")), "sudoku"});
        putRichText(need<QzLayer>("sudoku_reward_text_label"), layoutText("sudoku_reward_text_label"),
                    RichTextAlign::Left);
        if (const auto grand = event_rules::gridPrize(*activityTemplate, GrandReward); !grand.empty())
            PBase::initItemIcon(need<QzSprite>("sudoku_reward_first_icon"), grand.front().itemId);
        for (int id = 0; const Prize& prize : prizes_) {
            // The grand prize is a node of the layout itself and keeps its name, while the copies
            // get one each, such as "line_reward_4".
            if (id != GrandReward) prize.part.root()->setName("line_reward_" + std::to_string(id));
            // The id is captured by value, so each icon keeps its own number while the loop counts
            // on.
            onCellTap(prize.part.sprite(prize.prefix + "_reward_icon"), [this, id] { onRewardTapped(id); });
            ++id;
        }
    }

    void refreshRewardsLayer() override
    {
        for (const ActivityAwardInfo& reward : ActivityHelper::getRewards(*activityTemplate)) {
            // An index without a prize throws here, so the rewards of the event must stay within
            // the seven built by initRewardLayer.
            const Prize& prize = prizes_.at(static_cast<std::size_t>(reward.rewardIndex));
            const bool isGrand = reward.rewardIndex == GrandReward, isClaimed = reward.state == RewardState::Claimed;
            prize.part.show(prize.prefix + "_reward_claim_icon", isClaimed);
            // The layout names the dot of the grand prize differently: "sudoku_reward_reddot", but
            // "horizontal_reddot" for a row.
            prize.part.show(prize.prefix + (isGrand ? "_reward_reddot" : "_reddot"),
                            reward.state == RewardState::Available);
            showSparkles(prize.part.sprite(prize.prefix + "_reward_icon"), reward.state == RewardState::Available);
            if (!isGrand) continue;
            constexpr int ClaimedStyle = 7049;
            // Once claimed, the count reads 9/9 whatever progress the reward reports. Before that,
            // 4 finished tasks give 4/9.
            const std::string count = std::to_string(isClaimed ? Side * Side : reward.progress) + "/9";
            Label* label = write("sudoku_reward_count_label", count);
            if (isClaimed) UILabelHelper::reloadLabelWithConfig(label, count, ClaimedStyle);
        }
    }

    void onRewardTapped(int id)
    {
        const auto reward = ActivityHelper::getReward(*activityTemplate, id);
        if (!reward || reward->state == RewardState::Claimed) return;
        // An available prize is claimed at once. One that is not reached yet shows what it
        // contains, and a claimed or unknown one has left the method already.
        if (reward->state == RewardState::Available) return onReceiveItemClicked(id);
        ActivityRewardDetailDialog::showView(event_rules::gridPrize(*activityTemplate, id), ownerScene);
    }

    // --- the next grid ---

    std::string layoutText(const std::string& name)
    {
        // The layout stores the id of the text in the node's user string. Reading it there gives
        // the bare caption again each time, however often a number has been added behind it.
        return TextHelper::translateEntryById(need<QzLayer>(name)->getUserString());
    }

    void showRefreshLayer()
    {
        // The layer for the next grid shows when no task is short of its target. This also holds
        // for an empty list.
        need<Node>("sudoku_refresh_layer")->setVisible(std::ranges::all_of(tasks(), [this](const auto* task) {
            return progressOf(*task) >= leadingInt(task->Para3);
        }));
        showTimeToRedraw();
        const int bought = model().task9BoxRefreshCount;
        const ItemCount price = redrawPrice();
        write("refresh_label", layoutText("refresh_label") + "(" + outOf(bought, mostRedraws()) + ")");
        write("price_label", std::to_string(price.count));
        PBase::initItemIcon(need<QzSprite>("diamond_icon"), price.itemId);
        // Grey from the last redraw on. With 5 of 5 bought, offerRedraw also returns early, as
        // number 6 is over the limit.
        need<QzSprite>("offers_button")->setGrayEnabled(bought >= mostRedraws());
    }

    void showTimeToRedraw()
    {
        // When the event ends today no new grid follows, so a fixed text takes the place of the
        // countdown.
        if (!ActivityHelper::isOpenTomorrow(*activityTemplate)) {
            write("refresh_time_label", TextHelper::translateEntryById("7135021"));
            return;
        }
        const int seconds = std::max(0, ScheduleManager::getInstance()->getNextDailyTimesCD());
        write("refresh_time_label",
              layoutText("refresh_time_label") + TextHelper::convertTimeToHourMinuteSecondFormat(seconds));
    }

    // Checks the limit first, then whether the model allows a redraw, and only then asks with the
    // price. Number and price are fixed at this moment, so the request matches what the question
    // showed.
    void offerRedraw()
    {
        constexpr int ClaimFirst = 1044, Question = 1146;
        const int number = model().task9BoxRefreshCount + 1;
        if (number > mostRedraws()) return;
        if (!ActivityModel::canRefreshTask9Box(activityId)) {
            if (auto* tip = CommonGameDialog::createCommonTipsDialog(ClaimFirst, ownerScene))
                tip->show(ownerScene, DialogZ);
            return;
        }
        const ItemCount price = redrawPrice();
        // Captures values and not the view, so the callback does not depend on the view still
        // being there. The scene is held by pointer and must outlive the dialog.
        const auto buy = [scene = ownerScene, id = activityId, number, price](TipDialog* dialog) {
            // A refused click leaves the dialog open. After an accepted one it closes, whether or
            // not the player could pay.
            if (!QzUtils::canClick("ONUPDATEFAILED", 2000)) return;
            if (affordOrShowShortage(scene, price.itemId, price.count)) {
                BrightmereHelper::trackSingleEvent("Sudoku", {id, "3"});
                // Type and number travel as one value: the third redraw is 4 * 100 + 3 = 403. This
                // keeps them apart as long as the number stays below 100.
                model().sendRefreshTask9BoxCd(id, RedrawPrices * 100 + number);
            }
            dialog->closeAndPlayCloseEffect();
        };
        PopupDialog* question = CommonGameDialog::createCommonTipsDialog(Question, ownerScene, {}, buy);
        if (!question) return;
        question->fillIn({{"<money_count>", std::to_string(price.count)},
                          {"<money_name>", ItemConfigHelper::getItemName(price.itemId)}});
        // Reads the count and the permission anew at each call, the two things the question was
        // based on.
        question->asksAbout(
            [id = activityId] { return std::pair(model().task9BoxRefreshCount, model().canRefreshTask9Box(id)); });
        question->show(ownerScene, DialogZ);
    }

    // By place, from 0 to 8. Empty until initInfoLayer has run, and refreshBoxLayers then has
    // nothing to do.
    std::vector<LayoutPart> cells_;
    std::vector<Prize> prizes_; // by reward
};

} // namespace

ActivityViewBase* createTask9BoxView(const PageRequest& request) { return create<Task9BoxView>(request); }
