/*
 * Shows one task of the grid in a dialog: its texts, how far it is and, while it is unfinished and
 * there is a place to go, the buttons to leave or to jump there. Progress is not stored but read
 * from the activity data at each use, with the activity and the task's id as keys. The task's row
 * supplies the rest, with the target in Para3 and the jump in Para1 and Para2.
 */
#include "events/collections/Task9BoxPopView.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "config/tables/Events.h"
#include "engine/text/Label.h"
#include "events/ActivityModel.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

class TaskPopup : public TipDialog {
public:
    bool init(int activityId, const ActivityTaskTemplate& task, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_09_task_popup.json", scene)) return false;
        // Both fields have to be set before writeProgress, which reads them through progress and
        // target.
        activityId_ = activityId;
        task_ = &task;
        setDialogTouchRect("background");
        showLayoutTexts();
        write("task_name_label", task.DescriptionS);
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("task_details_label"), task.DescriptionL)
            ->setHAlign(HAlign::Center);
        writeProgress();
        showProgress(need<QzSprite>("task_progress"), progress(), target());

        // Progress may pass the target, so 5 of 3 is done as well.
        const bool isDone = progress() >= target();
        need<Node>("clear_icon")->setVisible(isDone);
        // Returning true here still shows the dialog, only without its two buttons.
        if (isDone || !ActivityModel::needJumpTask(leadingInt(task.Para1))) return true;
        addButton(40077, [this] { closeDialog(); });
        addButton(40021, [this] { ActivityModel::jumpTask(leadingInt(task_->Para1), ownerScene, task_->Para2); });
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_FASTTASKCLEAR", [this](Event&) { writeProgress(); });
    }

private:
    int progress() const { return GameManager::getInstance()->activityData.getActivityPlane(activityId_, task_->id()); }
    int target() const { return leadingInt(task_->Para3); }
    void writeProgress() { write("task_progress_label", outOf(progress(), target())); }

    void addButton(int style, std::function<void()> action)
    {
        putButton(style, [action = std::move(action)] {
            // Both buttons ask under one key. A refused tap makes no sound and does nothing.
            if (!QzUtils::canClick("LBEventCLICK", 500)) return;
            playButtonEffect();
            action();
        });
    }

    int activityId_ = 0;
    // Not owned. The row has to outlive the dialog, since taps and events read it later.
    const ActivityTaskTemplate* task_ = nullptr;
};

} // namespace

void Task9BoxPopView::showView(int activityId, const ActivityTaskTemplate& task, PBase* scene)
{
    if (auto* dialog = engine::create<TaskPopup>(activityId, task, scene)) dialog->show(scene);
}
