#pragma once

#include "Classes/common/dialogs/TipDialog.h"

class DailyTaskPointLayer;
class TaskList;
class TaskPart;

// The week's boxes stand on the daily page, too.
enum class DailyTaskPage : int { Daily = 1, SignIn = 2, Weekly = 3 };

// The tasks of the day and of the week with the boxes for their points, and the sign-in calendar. A page shows the
// game's state as it is when the page comes up.
class DailyTaskDialog : public TipDialog {
public:
    // A tap beside it closes it. Null without the layout.
    static DailyTaskDialog* showView(PBase* scene, DailyTaskPage page);
    bool init(PBase* scene);

    // With `animate` the bar of the points grows to its length.
    void setTabShown(DailyTaskPage page, bool animate);
    // Of the first daily task, for guides; null when that has none.
    TextButton* getFristClaimButton() const;

    void onEnter() override;

private:
    void refreshTabs();
    void initTab(DailyTaskPage page, const std::string& prefix, int count);
    void onTabClick(DailyTaskPage page);
    void cdUpdate();
    void resetAll();
    // For when a claim is granted.
    std::function<void()> showsAgain(DailyTaskPage page, bool animate);

    // --- tasks (DailyTaskDialogTasks.cpp) ---

    void initTaskLists();
    // `kind` is a DailyTaskInfo::Cycle.
    void initTaskMenu(int kind, bool animate);
    void showTask(const TaskPart& row, int kind, int id);
    void onDailyTaskItemClick(int kind, int id);
    void onReceiveAllBtnClick();
    void refreshWeeklyTaskPointLayer();
    void claimBox(int kind, int id);

    // --- the calendar (DailyTaskDialogSignIn.cpp) ---

    void initSignInList();
    void initSignInMenu();
    void showDay(const TaskPart& day, int id);

    // Children
    struct Tasks {
        TaskList* list = nullptr;
        DailyTaskPointLayer* points = nullptr; // made when its page is first shown
    } daily_, weekly_;
    TaskList* calendar_ = nullptr;
    DailyTaskPage page_ = DailyTaskPage::Daily;
    bool offersTea_ = false; // which comes and goes by the hour
};
