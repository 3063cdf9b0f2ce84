// Tasks for each day of an event. A day opens on its date, once the tasks of the day before are done.
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/EventTaskHelper.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventClaim.h"

namespace {

using Task = EventTaskTemplate;
using States = ActivityHelper::TaskStates;

// Task 305 is number 5 of day 3. Number 0, here 300, stands for the whole day.
constexpr int KeysPerDay = 100;
constexpr int ClaimButton = 40007, GoButton = 40009, WholeDayButton = 40010;
// These keep to the lower edge together, and "view_btn" hides and shows them.
constexpr const char* TaskPanels[] = {"activity12_inf_layer", "activity12_daylist_layer", "activity12_tasklist_layer",
                                      "all_task_layer"};

// The days are tabs, and the tasks of the chosen day are rows. initRewardLayer() makes the tabs
// once, setTaskViewByDay() makes the rows anew for each choice, and a tick each second keeps locks
// and countdowns up to date. currentDay_ and showsOpenDay_ describe what the rows were last drawn
// for, so they change only together with the rows once the page is built.
class EventActivityView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        // Set before the base's init(), because that runs the building steps, and
        // initRewardLayer() checks this day.
        currentDay_ = request.number;
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_16_dailytask.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_FASTTASKCLEAR", [this](Event&) { doShowEvent(); });
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        // initRewardLayer() only settles which day is chosen; its rows are drawn from here.
        setTaskViewByDay(currentDay_);
        refreshDayMarks();
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        for (const char* panel : TaskPanels) keepToEdge(panel, {0, -1});
        keepToEdge("view_btn", {-1, 1});
        keepToEdge("help_btn", {1, 0});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putRichText(need<QzLayer>("inf_text_label"), activityTemplate->info2);
        onTap("view_btn", [this] {
            for (const char* panel : TaskPanels) need<Node>(panel)->setVisible(!need<Node>(panel)->isVisible());
        })->noClickMoveEffect();
    }

    std::string helpText() override { return TextHelper::translateEntryById("2518"); }

    // --- the days ---

    void initRewardLayer() override
    {
        // The map is sorted by day, but the tabs below are numbered by position. The days in the
        // table therefore have to run from 1 without a gap, or a tab would show the tasks of
        // another day.
        days_ = EventTaskHelper::getEventTasks();
        const Cells tabs =
            putCellsSideways({need<Node>("daylist_rect"), need<QzLayer>("daylist_day_layer")}, days_.size());
        for (int day = 1; QzLayer * tab : tabs.cells) {
            tab->setName("day_" + std::to_string(day));
            // Takes `day` by value, since the loop goes on counting.
            onCellTap(tab, [this, day] {
                if (day == currentDay_) return;
                // The page gets its day from the scene's command, so the choice is written back
                // there.
                ownerScene->updateEnterCommand(day);
                setTaskViewByDay(day);
            });
            // Counts up only after the name, the tap and the key have used the same number.
            tabs_[day++] = LayoutPart(tab);
        }

        // One button serves all days, so the day is read when it is tapped: on day 3 it claims
        // 300.
        wholeDayButton_ = putButton(WholeDayButton, [this] { claim(currentDay_ * KeysPerDay); });
        wholeDayButton_->setName("claim_whole_day");
        // Catches a request without a day as well as one for a day that has no tab. It needs the
        // finished tabs_, which firstDayWithRewards() goes through.
        if (!tabs_.contains(currentDay_)) currentDay_ = firstDayWithRewards();
        openTimeUpdate();
        const auto tick = [this](float) {
            openTimeUpdate();
            // A day can open while the page is up. The rows are drawn anew only when the lock has
            // changed, not with each tick.
            if (isUnlocked(currentDay_) != showsOpenDay_) setTaskViewByDay(currentDay_);
        };
        schedule("openTimeUpdate", tick, 1);
    }

    std::ptrdiff_t countTasks(const States& states, int day, ActivityHelper::TaskState state) const
    {
        // The states are sorted by task id, so a day is one stretch of the map. For day 2 it runs
        // from 200 up to, but without, 300, and so includes the task for the whole day.
        return std::count_if(states.lower_bound(day * KeysPerDay), states.lower_bound((day + 1) * KeysPerDay),
                             [state](const auto& task) { return task.second == state; });
    }

    bool isCompleted(const States& states, int day) const
    {
        // A finished task whose reward still waits keeps the day from being completed. A day
        // without any states counts as completed.
        return countTasks(states, day, ActivityHelper::InProgress) + countTasks(states, day, ActivityHelper::Done) == 0;
    }

    int firstDayWithRewards() const
    {
        const States states = ActivityHelper::getEventActivityStatus(activityId);
        for (const auto& [day, tab] : tabs_)
            if (!isCompleted(states, day)) return day;
        // Reached when no tab has anything left to do or to claim.
        return 1;
    }

    int today() const { return ActivityHelper::getEventDay(*activityTemplate); }
    bool isUnlocked(int day) const { return EventTaskHelper::isDayOpen(*activityTemplate, day); }

    void openTimeUpdate() const
    {
        for (const auto& [day, tab] : tabs_) {
            // Lock and countdown are separate: once its date has come, a day loses the countdown
            // but stays locked until the tasks of the day before are done.
            const int wait = EventTaskHelper::secondsUntilDay(*activityTemplate, day);
            tab.show("day_locked_icon", !isUnlocked(day));
            tab.write("opentime_label",
                      wait < 1 ? "" : TextHelper::fillIn("2651", {{"<surplus_time>", TextHelper::formatDuring(wait)}}));
        }
    }

    void refreshDayMarks() const
    {
        const States states = ActivityHelper::getEventActivityStatus(activityId);
        for (const auto& [day, tab] : tabs_) {
            // Goes by the date and not by the lock, so a day that still waits for the tasks of the
            // day before can have the dot too.
            tab.show("day_reddot", day <= today() && countTasks(states, day, ActivityHelper::Done) > 0);
            tab.show("day_completed_icon", isCompleted(states, day));
        }
    }

    // --- the tasks of a day ---

    void setTaskViewByDay(int day)
    {
        constexpr int PlainStyle = 105, ChosenStyle = 805;
        currentDay_ = day;
        // Settled before the rows are made, because showTask() and showWholeDay() read it for
        // locks, progress and buttons.
        showsOpenDay_ = isUnlocked(day);
        for (const auto& [number, tab] : tabs_) {
            const std::string caption = TextHelper::translateEntryById("2650") + " " + std::to_string(number);
            tab.show("day_btn_choose", number == day);
            // A tab without this label is passed over; the others get the style that marks the
            // chosen day.
            if (Label* label = tab.write("day_num_label", caption))
                UILabelHelper::reloadLabelWithConfig(label, caption, number == day ? ChosenStyle : PlainStyle);
        }

        // A copy, since the next lines remove and sort entries while days_ has to stay whole for
        // later choices.
        std::vector<const Task*> tasks = days_[day];
        // The task for the whole day has a panel of its own and must not be counted among those it
        // asks for.
        std::erase_if(tasks, [](const Task* task) { return task->id() % KeysPerDay == 0; });
        std::ranges::sort(tasks, {}, [](const Task* task) { return task->id(); });
        const Cells rows = putCells({.area = need<Node>("task_rect"),
                                     .pattern = need<QzLayer>("task_layer"),
                                     .arrow = need<Node>("rect_arrows_icon")},
                                    tasks.size());
        // Keyed by reward index, which is the task's id here. A task without an entry gets a
        // default ActivityAwardInfo from the lookup below.
        std::map<int, ActivityAwardInfo> rewards;
        for (const ActivityAwardInfo& reward : ActivityHelper::getRewards(*activityTemplate))
            rewards[reward.rewardIndex] = reward;

        int done = 0;
        for (std::size_t i = 0; i < tasks.size(); ++i) {
            const ActivityAwardInfo& reward = rewards[tasks[i]->id()];
            // Counts claimed rewards as well as those still waiting. With one claimed, one
            // available and one not reached, the panel gets 2 out of 3.
            done += reward.state != RewardState::NotReached;
            showTask(LayoutPart(rows.cells[i]), *tasks[i], reward);
        }
        const Task* wholeDay = Task::find(day * KeysPerDay);
        // The task list tells whether "view_btn" has hidden the panels. Without that check, a
        // redraw would bring this one back alone.
        need<Node>("all_task_layer")->setVisible(wholeDay && need<Node>("activity12_tasklist_layer")->isVisible());
        if (wholeDay) showWholeDay(*wholeDay, rewards[wholeDay->id()].state, done, tasks.size());
    }

    void showTask(LayoutPart row, const Task& task, const ActivityAwardInfo& reward)
    {
        const bool isUnfinished = reward.state == RewardState::NotReached;
        putRichText(row.find<QzLayer>("task_detal_text_label"), task.title, RichTextAlign::Left);
        // Progress such as "2/5" is shown only while the day is open and the task unfinished.
        row.write("task_num_label",
                  showsOpenDay_ && isUnfinished ? std::to_string(reward.progress) + "/" + task.para3 : "");
        PBase::initItemIcon(row.sprite("reward_item_icon"), task.rewardId);
        row.write("reward_item_count", "x" + std::to_string(task.rewardNum));
        row.show("reward_claimed_icon", reward.state == RewardState::Claimed);
        row.show("task_locker_icon", !showsOpenDay_);
        // Locked and claimed rows end here and get no button.
        if (!showsOpenDay_ || reward.state == RewardState::Claimed) return;

        const int type = leadingInt(task.para1);
        // An unfinished task gets a button that leads to it, if its type has somewhere to go.
        // Otherwise it gets the claim button, grey until the task is done.
        if (isUnfinished && ActivityModel::needJumpTask(type))
            putButtonIn(row, GoButton, [this, type, param = task.para2] {
                ActivityModel::jumpTask(type, ownerScene, param);
            })->setName("go_" + task.Key);
        else {
            TextButton* button = putButtonIn(row, ClaimButton, [this, id = task.id()] { claim(id); });
            button->setName("claim_" + task.Key);
            button->setTouchEnabledGrayEffect(!isUnfinished);
        }
    }

    void showWholeDay(const Task& task, RewardState state, int done, std::size_t all)
    {
        const LayoutPart panel(need<Node>("all_task_layer"));
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("all_task_text_label"), task.title);
        panel.write("all_task_num_label", showsOpenDay_ && state == RewardState::NotReached ? outOf(done, all) : "");
        PBase::initItemIcon(panel.sprite("all_task_reward_icon"), task.rewardId);
        panel.write("all_task_reward_count", "x" + std::to_string(task.rewardNum));
        panel.show("all_task_reward_claimed_icon", state == RewardState::Claimed);
        panel.show("all_task_locker_icon", !showsOpenDay_);
        // Gone while the day is locked. On an open day it is there but grey until the reward is
        // available, so it is grey again after the claim.
        wholeDayButton_->setVisible(showsOpenDay_);
        wholeDayButton_->setTouchEnabledGrayEffect(state == RewardState::Available);
    }

    void claim(int taskId)
    {
        // Asks for the state at the moment of the tap, because what the buttons show may be older.
        // An unknown, unfinished or already claimed reward ends here without a request.
        const auto reward = ActivityHelper::getReward(*activityTemplate, taskId);
        if (!reward || reward->state != RewardState::Available) return;
        const auto reports = [](const EventClaim& claim) {
            std::vector<BrightmereEvent> all = claim.reportsOfTask();
            // The extra report names the first reward, so it is left out when the claim brought
            // none.
            if (!claim.rewards.empty())
                all.emplace_back("limitedTask", engine::ValueList{claim.activityId, "3", claim.rewardId,
                                                                  claim.rewards.front().itemId});
            return all;
        };
        // The redraw is bound to the page being shown. It goes through doShowEvent(), so rows,
        // whole-day panel and the marks on the tabs all take up the new state.
        claimEventReward(*activityTemplate, taskId,
                         {.refusal = claimedAlreadyText,
                          .analytics = reports,
                          .report = whileShown([this](const Receipt&) { doShowEvent(); })});
    }

    // Holds the whole-day tasks too; setTaskViewByDay() leaves them out of the rows.
    std::map<int, std::vector<const Task*>> days_;
    std::map<int, LayoutPart> tabs_;       // by day
    TextButton* wholeDayButton_ = nullptr; // a node of the layout
    int currentDay_ = 0;                   // that is shown
    // Whether the rows were drawn for an open day. The tick compares it with the present lock.
    bool showsOpenDay_ = false;
};

} // namespace

ActivityViewBase* createEventActivityView(const PageRequest& request) { return create<EventActivityView>(request); }
