/*
 * Builds the dialog with the goals of a week: a strip of day tabs, the goals of the chosen day and
 * a reward for finishing them all. openDailyGoalTask creates it, picks the day through
 * refreshByDay and then shows it. Tab taps, events, answered claims and the countdown lead to
 * setDailyGoalTaskViewByDay, which stores the day and redraws the tabs, the goals, the time left
 * and the day's reward. The day is part of an id: dividing by 100 gives it, and day * 100 itself
 * is the id of the day's reward.
 */
#include "Classes/game/scene/tasks/DailyGoalTask.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/tasks/TaskList.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/tasks/TaskClaims.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

namespace {

using Task = DailyGoalTaskManager::Task;

constexpr char Layout[] = "game/json/UI/System/dailyGoal/dailygoal.json";
constexpr int ClaimButton = 40007, GoToButton = 40009, DayButton = 40010;
constexpr int WeekEvent = 100001, LastDay = DailyGoalTaskManager::LastDay;

DailyGoalTaskManager& goals() { return *DailyGoalTaskManager::getInstance(); }

// What can be claimed comes first, what is claimed last.
std::vector<int> goalsInOrder(int day)
{
    std::vector<int> ids = DailyGoalTaskManager::getTaskIdsByDay(day);
    // The sort is stable, so goals of the same rank keep the order of getTaskIdsByDay. A state
    // that is neither Claimed nor InProgress counts as ready to be claimed and ranks 0.
    std::ranges::stable_sort(ids, {}, [](int id) {
        const int state = goals().getTaskState(id);
        return state == Task::Claimed ? 2 : state == Task::InProgress ? 1 : 0;
    });
    return ids;
}

// Level and Community are named because onGoToBtnClicked handles them itself. It takes whatever
// has no road and isn't Community for a level, so another type added here needs a branch there
// too.
bool hasGoTo(GameTaskType type) { return type == TaskType::Level || type == TaskType::Community || roadOfTask(type); }

class DailyGoalTask : public TipDialog {
public:
    bool init(ChapterMap* map)
    {
        if (!TipDialog::init(Layout, map)) return false;
        map_ = map;
        for (const char* name : {"title_text_label", "end_in", "fulfil_goals_today", "fulfil_open_in"})
            writeOwnText(name);
        if (const ActivityTemplate* event = ActivityTemplate::find(WeekEvent)) {
            auto* place = need<QzLayer>("daily_detail_label");
            CusTomRichTextHelper::createCustomRichText(place, event->info1, nullptr, place->contentSize().width,
                                                       RichTextAlign::Left);
        }
        dayClaim_ = putButton(DayButton, [this] { onDayRewardClicked(); });
        list_ = TaskList::put(need<QzLayer>("goal_frame_rect"), need<QzLayer>("goal_frame_layer"), {},
                              [this](const TaskPart& row, int id) { setViewByTaskId(row, id); });
        tabs_ = TaskList::put(need<QzLayer>("day_tab_rect"), need<QzLayer>("day1_layer"),
                              {.direction = CusTableScrollType::Horizontal, .lineSpace = 0},
                              [this](const TaskPart& tab, int day) { showDayButton(tab, day); });
        // day_ is still 0, so no tab is drawn as the chosen one yet; setDailyGoalTaskViewByDay
        // draws them again once the day is known.
        tabs_->show({1, 2, 3, 4, 5, 6, 7});
        setDialogTouchRect("goal_layer_bg");
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        schedule(
            "countdown", [this](float) { followTime(); }, 1);
        for (const char* event : {"99DailyUpdate", "EVENT_LATE_ANSWER"})
            listen(event, [this](Event&) { setDailyGoalTaskViewByDay(day_); });
    }

    // A day of 0 asks for the current one. The clamp also covers a current day outside the week:
    // one past the end becomes LastDay, one below 1 becomes 1.
    void refreshByDay(int day) { setDailyGoalTaskViewByDay(std::clamp(day ? day : goals().getCurDay(), 1, LastDay)); }

private:
    void setDailyGoalTaskViewByDay(int day)
    {
        today_ = goals().getCurDay();
        // The exchange stores the new day and gives back the old one. For the same day the rows
        // are just redrawn, so they hold their places after a claim; another day gets its goals
        // sorted afresh.
        if (std::exchange(day_, day) == day)
            list_->refresh();
        else
            list_->show(goalsInOrder(day));
        // Has to follow the change of day_, which showDayButton compares with to move the
        // highlight. Tabs without a cell are passed over.
        for (int each = 1; each <= LastDay; ++each)
            if (QzLayer* tab = tabs_->cellOf(each)) showDayButton(TaskPart(tab), each);
        showTimeLeft();
        setDailyGoalDayRewardViewByDay(day);
    }

    void showTimeLeft()
    {
        const int left = goals().getRemainingTime();
        write("competition_entry_date_label",
              left >= 1 ? TextHelper::formatDuring(left) : TextHelper::translateEntryById("1954"));
    }

    // The goals of a day to come tell when it begins.
    void followTime()
    {
        // A usual tick rewrites just the time left. The whole view is redrawn when the current day
        // has changed, or while a day to come is shown, since its rows and its reward have
        // countdowns of their own.
        if (today_ != goals().getCurDay() || day_ > today_) return setDailyGoalTaskViewByDay(day_);
        showTimeLeft();
    }

    // --- the days ---

    void showDayButton(const TaskPart& tab, int day)
    {
        const std::string picture = "game/ui/system/7daily/day" + std::to_string(day);
        const bool hasBegun = day <= goals().getCurDay();
        tab.fitPicture("side_block", picture + ".png");
        tab.fitPicture("side_block_choose", picture + "_choose.png");
        tab.show("side_block", day != day_);
        tab.show("side_block_choose", day == day_);
        tab.show("side_block_locked", !hasBegun);
        // A day to come shows no dot. The dot also keeps the clear mark away, so a tab doesn't
        // carry both.
        const bool waits = hasBegun && !goals().getCanRewardTaskByDay(day).empty();
        tab.show("day_count_reddot", waits);
        tab.show("clear", !waits && goals().validateTaskAllGetedByDay(day));
        tab.layer()->noClickMoveEffect();
        tab.layer()->setOnClick([this, day](Node*, QzTouchEvent&) { onDayButtonClicked(day); });
    }

    void onDayButtonClicked(int day)
    {
        // Days to come can be opened as well; just the tab that is already chosen is ignored.
        if (day == day_) return;
        AudioHelper::getInstance()->playGameEffect("Common:button2");
        setDailyGoalTaskViewByDay(day);
    }

    void setDailyGoalDayRewardViewByDay(int day)
    {
        const TaskPart view(layoutJson);
        // The day's reward has its own entry among the goals: day 3 uses 300, and dividing that by
        // 100 gives 3 again, which getRewardReq relies on.
        const DailyGoalTemplate& reward = DailyGoalTemplate::get(day * 100);
        view.fitItem("bonus_icon", reward.rewardId);
        write("bonus_count", countText(reward.rewardNum));

        const bool hasBegun = day <= goals().getCurDay();
        const bool isClaimed = goals().getServerTaskState(day * 100) == Task::Claimed;
        write("fulfil_goals_today_count",
              outOf(goals().getOnedayGetRewardTaskCount(day), goals().getTaskNumByDay(day)));
        write("fulfil_time_limit_label", TextHelper::formatDuring(std::max(0, goals().getTimeUntilDay(day))));
        // One of three things is shown: the time until the day begins, the claimed mark, or the
        // claim button, which stays grey until all goals of the day pass the check.
        view.show("fulfil_time_limit_label", !hasBegun);
        view.show("fulfil_open_in", !hasBegun);
        view.show("fulfil_claimed", hasBegun && isClaimed);
        dayClaim_->setVisible(hasBegun && !isClaimed);
        dayClaim_->setGrayEnabled(!goals().validateTaskAllGetedByDay(day));
    }

    void onDayRewardClicked()
    {
        // Checked again on the tap, because the button can be grey at this point; the player then
        // gets a text and no request is sent.
        if (goals().validateTaskAllGetedByDay(day_))
            getRewardReq(day_ * 100);
        else
            map_->tell("1956");
    }

    // --- the goals ---

    void setViewByTaskId(const TaskPart& row, int id)
    {
        const DailyGoalTemplate& goal = DailyGoalTemplate::get(id);
        const GameTaskType type = GameTaskUtils::stringTypeToGameTaskType(goal.para1);
        row.writeWrapped("goal_name_label", goal.title);
        row.fitPicture("goal_entry_icon", "game/ui/common/icon/daily_goal/" + goal.Icon + ".png");
        row.fitItem("gold_icon", goal.rewardId);
        row.write("gold_count", countText(goal.rewardNum));

        const int state = goals().getTaskState(id);
        const Task* task = goals().getTaskById(id);
        // For a level goal para2 holds the level itself, as onGoToBtnClicked reads it, so it can't
        // serve as a count. Such goals and contest scores are simply done or not, 0 or 1; for the
        // others para2 begins with the number to reach.
        const int target = type == TaskType::Level || type == TaskType::ContestScore ? 1 : leadingInt(goal.para2);
        // Once a goal is no longer in progress its bar is full whatever its record says, such as 5
        // of 5. A goal in progress without a record stands at 0.
        const int progress = state != Task::InProgress ? target : task ? task->progress : 0;
        row.showProgress("task_entry_progress", progress, target);
        row.show("goal_claimed", state == Task::Claimed);

        // Goal 405 belongs to day 4, so on day 2 it shows just the time until it opens. A goal
        // that has begun gets a button to go there if it is unfinished and has somewhere to go;
        // otherwise it gets the claim button, grey while unfinished. A claimed goal gets neither.
        if (id / 100 > goals().getCurDay()) {
            row.writeOwnText("open_in");
            row.write("time_limit_label", TextHelper::formatDuring(goals().getTimeUntilDay(id / 100)));
        } else if (state == Task::InProgress && hasGoTo(type)) {
            row.putButton(GoToButton, [this, id] { onGoToBtnClicked(id); });
        } else if (state != Task::Claimed) {
            const bool isDone = state != Task::InProgress;
            const auto claim = [this, id, isDone] {
                playButtonEffect();
                if (isDone)
                    getRewardReq(id);
                else
                    map_->tell("1955");
            };
            row.putButton(ClaimButton, claim, "button_40009")->setGrayEnabled(!isDone);
        }
    }

    void getRewardReq(int id)
    {
        // The answer shows the day that the id belongs to, so 305 and the day reward 300 both lead
        // to day 3, even if another tab was opened meanwhile.
        claims::goal(id, whileShown([this, id] { setDailyGoalTaskViewByDay(id / 100); }));
    }

    void onGoToBtnClicked(int id)
    {
        if (!QzUtils::canClick("DAILYGOALGOTO", 500)) return;
        playButtonEffect();
        const DailyGoalTemplate& goal = DailyGoalTemplate::get(id);
        const GameTaskType type = GameTaskUtils::stringTypeToGameTaskType(goal.para1);
        // The callback puts the chapter and the goal into the map's entry command. Both are copied
        // now, so it needs neither this dialog nor the map when it runs.
        if (const Road* road = roadOfTask(type))
            return road->take(map_, [id, chapter = map_->getChapterId()] {
                SceneManager::getInstance()->updateTopEntryCommand(
                    GameNumber::ChapterMap, ChapterMapCommand::create(ChapterMapCommand::FromDailyGoal, chapter, id));
            });

        if (type == TaskType::Community) {
            map_->showCommunity();
            setClickOutsideCloseByTipModalDialog(true, false);
            return closeDialog();
        }
        const int level = leadingInt(goal.para2);
        // Checked before closing, so a level that isn't open yet leaves the dialog where it is.
        if (!TaskConfigHelper::isTaskOpen(level)) return map_->tell("1961");
        closeDialog();
        map_->showLevelSummaryByLevel(level);
    }

    ChapterMap* map_ = nullptr;
    TaskList *list_ = nullptr, *tabs_ = nullptr; // children
    TextButton* dayClaim_ = nullptr;
    int day_ = 0; // the one that is shown
    // The current day at the last redraw; followTime compares it with the clock's day to notice
    // the change.
    int today_ = 0;
};

} // namespace

TipDialog* openDailyGoalTask(ChapterMap* map, int day)
{
    auto* dialog = engine::create<DailyGoalTask>(map);
    if (!dialog) return nullptr;
    // Comes before show, so that the dialog appears with its goals filled in and day_ is set
    // before the countdown and the events use it.
    dialog->refreshByDay(day);
    dialog->show(map);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    return dialog;
}
