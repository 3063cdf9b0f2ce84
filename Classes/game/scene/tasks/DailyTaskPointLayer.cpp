/*
 * Reads the point boxes from the config table, works out their state and draws them along a
 * progress bar. PointBox holds just a kind and an id and asks the game for the rest each time, so
 * copies do not go stale. The layer places its boxes once in init; refreshTaskPointLayer then
 * updates the bar, pictures and marks. Taps are sent out as events, which leaves the claiming to
 * whoever listens.
 */
#include "Classes/game/scene/tasks/DailyTaskPointLayer.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Tasks.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/nodes/ProgressNode.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr int WobbleTag = 550;

int pointsOf(int kind)
{
    const GameManager& game = *GameManager::getInstance();
    return kind == DailyTaskInfo::Weekly ? game.weeklyTaskPoints : game.dailyTaskPoints;
}

// Without a box there is nothing to reach.
float share(int points, int maximum)
{
    // 30 of 120 points give 0.25, and 150 of 120 are cut to 1 so that the bar cannot run past its
    // end.
    return maximum > 0 ? std::min(static_cast<float>(points) / static_cast<float>(maximum), 1.f) : 0;
}

std::string pictureOf(const PointBox& box)
{
    if (GameManager::getInstance()->haveActivityRewardByDailyPointId(box.id))
        return DailyTaskIntegrateTemplate::get(box.id).RewardIcon + ".png";
    return "game/ui/system/dailyTask/login_reward_btn.png";
}

} // namespace

// --- a box ---

std::vector<PointBox> PointBox::allOf(int kind)
{
    std::vector<PointBox> boxes;
    // Ids must run from 1 without a gap, because the first missing one ends the search for both
    // kinds.
    for (int id = 1; const DailyTaskIntegrateTemplate* row = DailyTaskIntegrateTemplate::find(id); ++id)
        if (row->Type == kind) boxes.push_back({kind, id});
    return boxes;
}

int PointBox::points() const { return DailyTaskIntegrateTemplate::get(id).Point; }

bool PointBox::isClaimed() const
{
    const GameManager& game = *GameManager::getInstance();
    return (kind == DailyTaskInfo::Weekly ? game.getWeeklyTaskPointStatus(id) : game.getDailyTaskPointStatus(id)) == 1;
}

bool PointBox::waits() const { return !isClaimed() && pointsOf(kind) >= points(); }

void PointBox::showOn(QzSprite* icon, QzBase* touchPart) const
{
    // Boxes are drawn again after each claim. Stopping the old wobble and restoring the rotation
    // keeps the icon from staying tilted or running two wobbles at once.
    icon->stopAllActions();
    icon->restoreSavedRotation();
    if (waits()) PBase::runRewardAction(icon, WobbleTag);
    touchPart->noClickMoveEffect();
    touchPart->setOnClick([box = *this](Node*, QzTouchEvent&) {
        // The state is checked at the tap: a waiting box asks to be claimed, others ask for their
        // rewards to be shown.
        Events::get().dispatch(box.waits() ? "EVENT_DAILYTASK_POINT_REWARD" : "EVENT_DAILYTASK_POINTAWARDDIALOG", box);
    });
}

// --- the bar ---

bool DailyTaskPointLayer::init(QzLayer* pattern, int kind)
{
    if (!QzLayer::init()) return false;
    kind_ = kind;
    const std::vector<PointBox> boxes = PointBox::allOf(kind);
    // The last box marks the full bar, so the table has to list the boxes of a kind by rising
    // points.
    maximum_ = boxes.empty() ? 0 : boxes.back().points();

    const TaskPart view = TaskPart::copyOf(pattern, this);
    setContentSize(pattern->contentSize());
    bar_ = view.putBar("point_progress");
    auto* boxPattern = view.need<QzLayer>("point_reward_layer");
    boxPattern->setVisible(false);
    for (const PointBox& box : boxes) {
        const TaskPart part = TaskPart::copyOf(boxPattern);
        part.layer()->setTag(box.id);
        // A box at 30 of 120 points stands a quarter of the way along the bar. The bar must exist
        // by now, as its width is needed.
        part.layer()->setX(boxPattern->x() + share(box.points(), maximum_) * bar_->contentSize().width);
        part.write("point_reward_num_label", std::to_string(box.points()));
        boxes_.emplace_back(box, part);
    }
    return true;
}

void DailyTaskPointLayer::refreshTaskPointLayer(bool animate)
{
    const int points = pointsOf(kind_);
    TaskPart(this).write("integral_num_label", std::to_string(points));
    const float percent = 100 * share(points, maximum_);
    // Otherwise an earlier growth still running could move the bar away from the new value.
    bar_->stopAllActions();
    if (animate)
        bar_->runAction(act::progressTo(0.5f, percent));
    else
        bar_->setPercentage(percent);

    for (const auto& [box, part] : boxes_) {
        // waits() is false once a box is claimed, so both have to be asked.
        const bool isReached = box.isClaimed() || box.waits();
        part.fitPicture("point_reward_box_icon", pictureOf(box));
        part.show("point_line", !isReached);
        part.show("point_line_attain", isReached);
        part.show("point_reward_reddot", box.waits());
        part.show("point_reward_claimed_icon", box.isClaimed());
        auto* icon = part.need<QzSprite>("point_reward_box_icon");
        box.showOn(icon, icon);
    }
}
