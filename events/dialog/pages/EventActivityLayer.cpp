// Tasks for each day of an event. A day opens on its date.
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Tasks.h"
#include "engine/animation/Action.h"
#include "events/EventTaskHelper.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventClaim.h"

namespace {

using Task = EventTaskTemplate;
using States = ActivityHelper::TaskStates;

// A task's id divided by 100 is its day: 203 belongs to day 2. Only as many rows as TaskRows are
// built, so a day can show four tasks at most.
constexpr int TaskRows = 4, KeysPerDay = 100;

// The rows and the cells of the days are made at the first show and only refilled later. Tapping a
// day sets chosenDay_, puts the panel beside its cell and fills the rows. A timer redraws
// everything once a second, so that countdowns run and days open while the page is in view. The
// states of the tasks are fetched anew for each redraw and not kept in the page.
class EventActivityLayer : public ActivityLayerBase {
    // --- the description, which slides in ---

    void initInfoLayer() override
    {
        auto* mask = need<QzLayer>("inf_text_mask_layer");
        mask->setClipArea({{}, mask->contentSize()});
        mask->setClipEnabled(true);
        putScrollingText(need<QzLayer>("inf_text_label"), activityTemplate->info2, need<Node>("inf_text_pagechange"),
                         RichTextAlign::Center);
        Node* panel = need<Node>("inf_text_layer");
        // One width to the left is the closed place. No flag is kept: an x below 0 means closed.
        panel->setX(-panel->contentSize().width);
        show("inf_btn_choose", false);
        onTap("inf_btn", [this, panel] {
            // During a slide x lies between the two places and doesn't tell which way to go, so
            // the tap is dropped.
            if (panel->runningActionCount() > 0) return;
            const bool comesIn = panel->x() < 0;
            // The mark on the button changes only when the slide has ended.
            panel->runAction(act::sequence({act::moveTo(0.2f, {comesIn ? 0 : -panel->contentSize().width, 0}),
                                            act::call([this, comesIn] { show("inf_btn_choose", comesIn); })}));
        })->noClickMoveEffect();
    }

    // --- the days ---

    void doFristShowEvent() override
    {
        initHelpButton("$_help_btn", "2518");
        dayTasks = EventTaskHelper::getEventTasks();
        for (int place = 0; place < TaskRows; ++place)
            taskRows.push_back(copyBeside(need<QzLayer>("task_layer"), 0, place));
        show("$_tasklist_layer", false);

        // One cell for each day that has tasks, numbered by its position. The days in the table
        // have to run 1, 2, 3 without a gap, or a cell would stand for the wrong tasks.
        const Cells days = putCells({need<Node>("daylist_rect"), need<QzLayer>("daylist_day_layer")}, dayTasks.size());
        for (int day = 1; QzLayer * node : days.cells) {
            const LayoutPart cell = dayItems[day] = LayoutPart(node);
            node->setName("day_" + std::to_string(day));
            cell.write("day_word_label", text("2472"));
            cell.write("day_num_label", std::to_string(day));
            cell.show("day_btn_choose", false);
            // The day is captured by value, as the counter goes on right after this.
            onCellTap(cell.sprite("day_btn"), [this, day] { onDayItemClicked(day); });
            ++day;
        }
        // The timer first fires after a second, and until then the cells would show what the
        // template has in them.
        openTimeUpdate();
        const auto tick = [this](float) {
            openTimeUpdate();
            refreshRewardsLayer();
        };
        schedule("openTimeUpdate", tick, 1);
    }

    bool isDayOpen(int day) const { return day <= ActivityHelper::getEventDay(*activityTemplate); }
    // Empty once its date has come.
    std::string waitFor(int day) const
    {
        const int seconds = EventTaskHelper::secondsUntilDay(*activityTemplate, day);
        // The first day never waits, whatever the clock says. The others give an empty text from
        // zero seconds on.
        return day > 1 && seconds > 0 ? TextHelper::formatDuring(seconds) : "";
    }

    void openTimeUpdate() const
    {
        for (const auto& [day, cell] : dayItems) {
            cell.show("day_reward_icon", isDayOpen(day));
            cell.show("day_locked_layer", !isDayOpen(day));
            cell.write("day_locked_time_label", waitFor(day));
        }
    }

    void refreshRewardsLayer() override
    {
        States states = ActivityHelper::getEventActivityStatus(activityId);
        const auto isDone = [&states](const Task* task) { return states[task->id()] == ActivityHelper::Done; };
        // The dot needs both: the day's date has come, and at least one of its tasks is done but
        // not yet claimed.
        for (const auto& [day, cell] : dayItems)
            cell.show("day_reddot", waitFor(day).empty() && std::ranges::any_of(dayTasks[day], isDone));
        // An open panel is refilled as well, so a claim or the opening of the day shows there too.
        // Days begin at 1, which leaves 0 for "none chosen".
        if (chosenDay_) setTaskViewByDay(chosenDay_);
    }

    void onDayItemClicked(int day)
    {
        // A tap on the chosen day closes the panel: with day 3 chosen, another tap on 3 gives 0,
        // and one on 5 gives 5.
        chosenDay_ = day == chosenDay_ ? 0 : day;
        for (const auto& [number, cell] : dayItems) cell.show("day_btn_choose", number == chosenDay_);
        show("$_tasklist_layer", chosenDay_ != 0);
        if (!chosenDay_) return;
        placePanelBeside(dayItems.at(day).root());
        setTaskViewByDay(day);
    }

    // --- the tasks of a day ---

    void setTaskViewByDay(int day)
    {
        States states = ActivityHelper::getEventActivityStatus(activityId);
        const std::vector<const Task*>& tasks = dayTasks[day];
        for (std::size_t place = 0; place < taskRows.size(); ++place) {
            // Rows without a task are hidden, so with three tasks the fourth row disappears. They
            // may still hold an earlier day's task.
            taskRows[place].root()->setVisible(place < tasks.size());
            if (place < tasks.size()) showTask(taskRows[place], *tasks[place], states);
        }
    }

    void placePanelBeside(const Node* cell)
    {
        Node* panel = need<Node>(named("$_tasklist_layer"));
        const Node* days = need<Node>(named("$_daylist_layer"));
        const float height = panel->contentSize().height;
        // The cell and the panel hang under different nodes, so the middle of the cell goes
        // through world coordinates into those of the panel's parent.
        const float middle = panel->parent()->toNode(cell->toWorld({0, cell->contentSize().height / 2})).y;
        // Centres the panel on the cell but keeps it within the height of the day list. With the
        // list at 100 and 500 high and a panel of 200, a middle of 150 would give 50 and is raised
        // to 100, while 580 would give 480 and is lowered to 400.
        panel->setY(
            std::max(days->y(), std::min(middle - height / 2, days->y() + days->contentSize().height - height)));
    }

    std::string progressOf(const Task& task, States& states)
    {
        // A usual task shows its own counter against the goal in para3. The task for the whole day
        // has no counter of its own and is worked out from the others below.
        if (leadingInt(task.para1) != event_rules::AllOfTheDay)
            return outOf(GameManager::getInstance()->activityData.getActivityPlane(activityId, task.id()),
                         leadingInt(task.para3));
        const std::vector<const Task*>& tasks = dayTasks[task.id() / KeysPerDay];
        const auto isReached = [&](const Task* other) {
            // Done and claimed tasks both count as reached. The task leaves itself out here and in
            // the total, so on a day of five tasks with two others reached it stands at 2 out of
            // 4.
            return other != &task && states[other->id()] != ActivityHelper::InProgress;
        };
        return outOf(std::ranges::count_if(tasks, isReached), std::ssize(tasks) - 1);
    }

    void showTask(const LayoutPart& row, const Task& task, States& states)
    {
        const ActivityHelper::TaskState state = states[task.id()];
        const int day = task.id() / KeysPerDay;
        const bool isOpen = isDayOpen(day), isWholeDay = leadingInt(task.para1) == event_rules::AllOfTheDay;
        // Only the task for the whole day has a locked and an unlocked frame of its own. The usual
        // ones keep the plain frame, and task_locked_frame is shown for them instead.
        const std::string frame = !isWholeDay ? ".png" : isOpen ? "_task.png" : "_task_lock.png";
        row.root()->setName("task_" + task.Key);
        setFramePicture(row, "task_frame", "game/ui/system/activity/template12/template12_frame01" + frame);
        UILabelHelper::reloadWrappedLabel(row.find<QzLayer>("task_detal_text_label"), task.title);
        // The numbers matter only while the task can still move on. Before the day opens and after
        // the task is done the label is emptied, since the row may hold the text of another task.
        row.write("task_num_label", isOpen && state == ActivityHelper::InProgress ? progressOf(task, states) : "");
        PBase::initItemIcon(row.sprite("reward_item_icon"), task.rewardId);
        row.write("reward_item_count", "x" + std::to_string(task.rewardNum));
        row.show("reward_claimed_icon", state == ActivityHelper::Claimed);
        row.write("task_claim_label", text("2405"));
        row.show("task_claim_layer", isOpen && state == ActivityHelper::Done);
        row.show("task_locked_layer", !isOpen);
        row.show("task_locked_frame", !isWholeDay);
        row.write("task_opentime_label", waitFor(day));
        // The hint says to tap, so all of the row takes it.
        onCellTap(row.sprite("task_frame"), [this, id = task.id()] { onTaskClicked(id); });
    }

    void onTaskClicked(int taskId)
    {
        // The row takes taps in any state, so the state is asked for again here. Anything but a
        // finished, unclaimed task is ignored.
        if (ActivityHelper::getEventActivityStatus(activityId)[taskId] == ActivityHelper::Done)
            claim(taskId, {.refusal = claimedAlreadyText, .analytics = &EventClaim::reportsOfTask});
    }

    std::map<int, std::vector<const Task*>> dayTasks;
    std::map<int, LayoutPart> dayItems; // nodes of the layout
    std::vector<LayoutPart> taskRows;
    int chosenDay_ = 0;
};

} // namespace

ActivityLayerBase* createEventActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<EventActivityLayer>(layout, row);
}
