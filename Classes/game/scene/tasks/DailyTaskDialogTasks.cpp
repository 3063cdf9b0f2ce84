/*
 * Fills the daily and weekly pages with their task rows and point boxes and sends off the claims.
 * initTaskLists ties each list to showTask with its kind; initTaskMenu then sorts the open tasks,
 * hands their ids to the list and refreshes the bar of points. A row's status decides whether it
 * gets a claim button, a way to the store or just a claimed mark. Claims take a callback that
 * redraws from the game's state once they are granted, so nothing here marks a task as done by
 * itself.
 */
#include "Classes/game/scene/tasks/DailyTaskDialog.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/tasks/DailyTaskPointLayer.h"
#include "Classes/game/scene/tasks/TaskList.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"
#include "Classes/game/util/tasks/TaskClaims.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Tasks.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr int ClaimButton = 40012, BuyButton = 40061;
constexpr int CardPopup = 1019, CardPopupZ = 2500;

GameManager& game() { return *GameManager::getInstance(); }

std::map<int, DailyTaskInfo>& tasksOf(int kind)
{
    // A kind other than Weekly falls back to the daily tasks. The map is the game's own, not a
    // copy.
    return kind == DailyTaskInfo::Weekly ? game().weeklyTasks : game().dailyTasks;
}

// Monthly cards come first; among them and among the others what can be claimed, then what is still to do.
std::vector<int> openTasksInOrder(int kind)
{
    std::vector<std::tuple<bool, int, int, int>> keys;
    for (auto& [id, task] : tasksOf(kind)) {
        if (!task.isOpen()) continue;
        const int status = game().getDailyTaskStatus(id, kind);
        const int group = status == GameManager::Finished ? 0 : status == GameManager::InProgress ? 1 : 2;
        // Tuples compare from left to right and false sorts before true, which puts the cards on
        // top. A finished task of rank 5 has (true, 0, 5, id) and so comes before one in progress
        // of rank 1 with (true, 1, 1, id). The id settles equal ranks.
        keys.emplace_back(task.taskType != DailyTaskInfo::MonthlyCardType, group, task.rank, id);
    }
    std::ranges::sort(keys);
    std::vector<int> ids;
    for (const auto& key : keys) ids.push_back(std::get<3>(key));
    return ids;
}

// A minute of the game's day as the time on her own clock.
std::string onHerClock(int minute)
{
    const int64_t dayBegan = ScheduleManager::getInstance()->getPrevDailyUpdateTime();
    // The minutes count from the last daily update, not from midnight: 720 means twelve hours
    // after it.
    return TextHelper::convertTimeToString(dayBegan + minute * 60, true, false, false);
}

// --- monthly cards ---

void showCardRewards(PBase* scene, const std::vector<ItemCount>& rewards)
{
    if (!QzUtils::canClick("DailyTaskIcon", 500)) return;
    PopupDialog* popup = PopupDialog::createWithConifg(CardPopup, scene);
    if (!popup) return;
    TaskList::put(popup->need<QzLayer>("item_rect"), popup->need<QzLayer>("gift_item_layer"),
                  {.perLine = 4, .lineSpace = 30, .cellSpace = 10},
                  [rewards](const TaskPart& cell, int place) {
                      // The list is filled by showPlaces, so the number passed in is an index into
                      // the rewards and not an item id. The lambda holds its own copy of them, as
                      // the parameter is only a reference.
                      const ItemCount& reward = rewards[static_cast<std::size_t>(place)];
                      cell.fitItem("gift_item_icon", reward.itemId);
                      cell.write("gift_item_count_label", countText(reward.count));
                  })
        ->showPlaces(rewards.size());
    popup->setButtonEvent(1, [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); });
    popup->show(scene, CardPopupZ);
    popup->setClickOutsideCloseByTipModalDialog(true);
}

// The map opens the tasks again when the player is back.
void goToCard(PBase* scene, int packageId)
{
    static constexpr int Packages = 3;
    Screen::playButtonEffect();
    const Road road{.scene = GameNumber::IapStore,
                    .command = [packageId] { return IapStoreCommand::create(Packages, packageId, 1); }};
    road.take(scene, [scene] {
        // Only a chapter map has an entry to change; from other scenes the road is taken without
        // it.
        if (const auto* map = dynamic_cast<ChapterMap*>(scene))
            SceneManager::getInstance()->updateTopEntryCommand(
                GameNumber::ChapterMap,
                ChapterMapCommand::create(ChapterMapCommand::FromDailyTask, map->getChapterId(), 1));
        AppsflyerHelper::trackEvent("iapopen");
    });
}

// --- what a task brings ---

void showRewards(const TaskPart& row, const DailyTaskInfo& task, PBase* scene)
{
    auto* pattern = row.need<QzLayer>("reward_item_layer");
    std::vector<TaskPart> cells;
    const auto addCell = [&](const std::string& text) {
        cells.push_back(TaskPart::copyOf(pattern));
        cells.back().write("task_entry_reward_label", text);
        return cells.back();
    };

    const std::vector<ItemCount> rewards = claims::rewardsOfTask(task);
    // A single reward is shown as itself, by name if there is just one of it. Several share one
    // gift cell, whose tap lists them in a popup, so a row never needs more than two cells: the
    // reward and the points.
    if (rewards.size() == 1) {
        const auto [item, count] = rewards.front();
        addCell(count < 2 ? ItemConfigHelper::getItemName(item) : countText(count))
            .fitItem("task_entry_reward_icon", item);
    } else if (!rewards.empty()) {
        const TaskPart gift = addCell(countText(1));
        gift.fitPicture("task_entry_reward_icon", "game/ui/common/button/gift_icon.png");
        gift.layer()->setName("card_gift");
        gift.layer()->setOnClick([scene, rewards](Node*, QzTouchEvent&) { showCardRewards(scene, rewards); });
    }
    if (task.point > 0)
        addCell(countText(task.point))
            .fitPicture("task_entry_reward_icon", "game/ui/system/dailyTask/integral_icon.png");

    const Size room = pattern->parent()->contentSize();
    // Places count in halves of the room and are centred on 1. One cell gets place 1, the middle;
    // two get 0.5 and 1.5, which in a room 200 wide means x at 50 and 150.
    float place = 1 - static_cast<float>(cells.size() - 1) / 2;
    for (const TaskPart& cell : cells) cell.layer()->setPosition(room.width / 2 * place++, room.height / 2);
}

} // namespace

void DailyTaskDialog::initTaskLists()
{
    const auto put = [this](const char* frame, int kind) {
        // Both lists copy the same row pattern; the captured kind tells showTask which map an id
        // belongs to, as the id alone does not.
        return TaskList::put(need<QzLayer>(frame), need<QzLayer>("task_entry_layer"), {},
                             [this, kind](const TaskPart& row, int id) { showTask(row, kind, id); });
    };
    daily_.list = put("daily_task_scroll_rect", DailyTaskInfo::Daily);
    weekly_.list = put("weekly_task_scroll_rect", DailyTaskInfo::Weekly);
    onTap("daily_click_collection_btn", [this] { onReceiveAllBtnClick(); })->noClickMoveEffect();
}

void DailyTaskDialog::initTaskMenu(int kind, bool animate)
{
    Tasks& page = kind == DailyTaskInfo::Weekly ? weekly_ : daily_;
    // Also true after resetAll has dropped the daily bar, not just on the first visit.
    if (!page.points) {
        const Node* frame = page.list->parent();
        page.points = engine::create<DailyTaskPointLayer>(need<QzLayer>("task_point_layer"), kind);
        // The bar becomes a sibling of the list's frame, one step above it, so it does not scroll
        // with the rows.
        frame->parent()->addChild(page.points, frame->zOrder() + 1);
    }
    page.points->refreshTaskPointLayer(animate);

    page.list->show(openTasksInOrder(kind));
    float delay = 0;
    for (QzLayer* row : page.list->cellsOnScreen()) {
        row->setY(-150);
        // Rows slide up one after another to the origin of their cells. Each starts 0.04 s after
        // the one before, so the third sets off at 0.08 s and arrives at 0.23 s.
        row->runAction(act::sequence({act::delay(delay), act::ease(act::moveTo(0.15f, {}), Easing::SineIn)}));
        delay += 0.04f;
    }

    // What follows belongs to the daily page alone: the copy of the weekly boxes and the button
    // that collects everything.
    if (kind == DailyTaskInfo::Weekly) return;
    refreshWeeklyTaskPointLayer();
    need<QzSprite>("daily_click_collection_btn")->setGrayEnabled(game().getAllCanReceiveDailyIds().empty());
}

// --- a task ---

void DailyTaskDialog::showTask(const TaskPart& row, int kind, int id)
{
    // The ids come from openTasksInOrder, so the entry exists; with an unknown id, operator[]
    // would add an empty task to the game's map.
    const DailyTaskInfo& task = tasksOf(kind)[id];
    const int status = game().getDailyTaskStatus(id, kind);
    std::string description =
        status == GameManager::Unavailable ? TextHelper::translateEntryById("1236") : task.description;
    TextHelper::replaceLineBreak(description);
    // Tasks of this type use target and the number leading param3 as the first and last minute of
    // a time window. As target is no amount to reach here, the progress bar is hidden further
    // down.
    if (task.taskType == DailyTaskInfo::StaminaType) {
        TextHelper::replacePattern(description, "<from>", onHerClock(task.target));
        TextHelper::replacePattern(description, "<to>", onHerClock(leadingInt(task.param3)));
    }
    row.writeWrapped("task_entry_name_label", description);

    if (task.taskType == DailyTaskInfo::StaminaType) {
        row.show("task_entry_progress_bg", false);
        row.show("task_entry_progress_bar", false);
    } else {
        row.showProgress("task_entry_progress", task.progress, task.target);
    }
    if (task.taskType == DailyTaskInfo::MonthlyCardType && status != GameManager::Unavailable) {
        const std::string left = TextHelper::formatDuring(game().monthlyCardData.getCD(task.packageId));
        row.show("task_entry_limit_bg", true);
        row.write("task_entry_limit_label", TextHelper::fillIn("1218", {{"<surplus_time>", left}}));
    }

    row.show("task_entry_reward_claimed", status == GameManager::Rewarded);
    // A rewarded row ends here, without rewards or a button, which is one case where
    // getFristClaimButton finds nothing.
    if (status == GameManager::Rewarded) return;
    showRewards(row, task, ownerScene);
    if (status == GameManager::Unavailable) {
        row.putButton(BuyButton, [this, package = task.packageId] { goToCard(ownerScene, package); });
        return;
    }
    TextButton* claim = row.putButton(ClaimButton, [this, kind, id] { onDailyTaskItemClick(kind, id); });
    // Grey only changes the look as far as this code goes; onDailyTaskItemClick checks the status
    // itself.
    claim->setGrayEnabled(status != GameManager::Finished);
}

TextButton* DailyTaskDialog::getFristClaimButton() const
{
    const Node* first = daily_.list->getItem(0);
    // A first row that is already rewarded or offers a purchase has no button of this name, and
    // the cast passes the null on.
    return first ? dynamic_cast<TextButton*>(first->findByName(buttonName(ClaimButton))) : nullptr;
}

void DailyTaskDialog::onDailyTaskItemClick(int kind, int id)
{
    // The status is read again at the tap, since the row shows the state from when it was drawn.
    if (game().getDailyTaskStatus(id, kind) != GameManager::Finished) return;
    playButtonEffect();
    if (kind == DailyTaskInfo::Weekly) return claims::weeklyTask(id, showsAgain(DailyTaskPage::Weekly, true));
    claims::dailyTasks({id}, showsAgain(DailyTaskPage::Daily, true));
}

void DailyTaskDialog::onReceiveAllBtnClick()
{
    if (!QzUtils::canClick("DAILYTASKDIALOG_ONRECEIVEALLBTNCLICK", 500)) return;
    // Read at the tap and not kept from the last redraw, so tasks finished since then are
    // included.
    const std::vector<int> ids = game().getAllCanReceiveDailyIds();
    if (!ids.empty()) playButtonEffect();
    claims::dailyTasks(ids, showsAgain(DailyTaskPage::Daily, true));
}

// --- boxes ---

// As many as the layout has room for.
void DailyTaskDialog::refreshWeeklyTaskPointLayer()
{
    write("point_cumulative_label", std::to_string(game().weeklyTaskPoints));
    for (int place = 0; const PointBox& box : PointBox::allOf(DailyTaskInfo::Weekly)) {
        // Names count from 1: the second box uses weekly_reward02_layer and
        // reward02_integral_label. The place is the box's position among the weekly ones, not its
        // id.
        const std::string name = "reward0" + std::to_string(++place);
        QzLayer* layer = layoutJson->getSubLayer("weekly_" + name + "_layer");
        if (!layer) continue;
        layer->setVisible(true);
        const TaskPart part(layer);
        part.write(name + "_integral_label", std::to_string(box.points()));
        part.show(name + "_claim_reddot", box.waits());
        part.show(name + "_claimed_icon", box.isClaimed());
        box.showOn(part.need<QzSprite>("weekly_" + name + "_icon"), layer);
    }
}

void DailyTaskDialog::claimBox(int kind, int id)
{
    if (kind == DailyTaskInfo::Daily) return claims::pointBox(id, showsAgain(DailyTaskPage::Daily, false));
    // A weekly box can be claimed from the daily or the weekly page, so the open page stays and
    // just the parts that show weekly points are redrawn. The weekly bar is missing until its page
    // has been visited.
    claims::pointBox(id, whileShown([this] {
                         refreshTabs();
                         refreshWeeklyTaskPointLayer();
                         if (weekly_.points) weekly_.points->refreshTaskPointLayer(false);
                     }));
}
