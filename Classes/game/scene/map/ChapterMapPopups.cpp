/*
 * Shows the map's waiting popups one at a time. showPopupQueue takes the first entry of popups_,
 * finds its kind in the Popups table and hands the matching function a `next` that calls
 * showPopupQueue again. When the queue is empty, the weak guide for a clear map is checked
 * instead. goOnAfter and goOnSoon link the closing of a dialog to such a `next`, and
 * showCongratNotice is one of the steps that use it.
 */
#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "engine/animation/Action.h"

#include <algorithm>

namespace {

using Next = ChapterMap::Next;

constexpr int PushedOnArrival = 1;

void pushPackage(ChapterMap* map, int id, Next next)
{
    if (!map->showGiftPushDialog(id, false, next, PushedOnArrival)) next();
}

// A guide takes over from the queue.
void pushLevelPackage(ChapterMap* map, int id, Next next)
{
    // This is passed where `next` would go, so closing the dialog does not move the queue on.
    // pendingPackage is read and cleared by openPackages, which then opens the store at this
    // package, so it is set before the guide begins.
    const auto lead = [map, id] {
        IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(id);
        if (!package) return;
        map->pendingPackage = id;
        if (package->isHavaBuyCount()) guides::begin(map, "GiftPkgPush_Task", 2);
    };
    if (!map->showGiftPushDialog(id, true, lead, PushedOnArrival)) next();
}

// Each calls `next` when it has closed, or at once when it has nothing to show.
struct PopupRow {
    MapPopup kind;
    // What `id` means depends on the kind: a level, a tab, a day, an event, a task or a package.
    // Kinds that need none ignore it.
    void (*show)(ChapterMap* map, int id, Next next);
};
constexpr PopupRow Popups[] = {
    {MapPopup::Congratulations, [](ChapterMap* map, int, Next next) { map->showCongratNotice(next); }},
    {MapPopup::LevelReward, [](ChapterMap* map, int level, Next next) { map->showLevelRewardDialog(level, next); }},
    {MapPopup::DailyTasks, [](ChapterMap* map, int tab, Next next) { map->showDailyTaskDialog(tab, next); }},
    {MapPopup::DailyGoals, [](ChapterMap* map, int day, Next next) { map->showDailyGoalTaskDialog(day, next); }},
    {MapPopup::Package, pushPackage},
    {MapPopup::LevelPackage, pushLevelPackage},
    {MapPopup::Event, [](ChapterMap* map, int event, Next next) { map->showEventDialog(event, next); }},
    {MapPopup::ReturnTasks, [](ChapterMap* map, int day, Next next) { map->showReturnTaskDialog(day, next); }},
    {MapPopup::FirstRecharge, [](ChapterMap* map, int, Next next) { map->showFirstChargeDialog(next); }},
    {MapPopup::LimitedTask, [](ChapterMap* map, int task, Next next) { map->showLimitTaskView(task, next); }},
    {MapPopup::Season, [](ChapterMap* map, int, Next next) { map->showChristmasActivityDialog(next); }},
};

} // namespace

void ChapterMap::showPopupQueue()
{
    if (popups_.empty())
        return GuideModel::getInstance()->checkWeak(WeakTriggerType::MapIsClear,
                                                    GameManager::getInstance()->maxMainTask);
    // The entry is copied and taken off before it is shown, because a popup with nothing to show
    // calls `next` at once. That enters this method again, and an entry still in front would be
    // shown twice.
    const auto [kind, id] = popups_.front();
    popups_.pop_front();
    const auto* row = std::ranges::find(Popups, kind, &PopupRow::kind);
    if (row != std::end(Popups)) row->show(this, id, whileShown([this] { showPopupQueue(); }));
}

void ChapterMap::removePopupQueue(MapPopup kind, int id)
{
    // Both kind and id must match, and only the first match goes; a duplicate further back stays
    // queued.
    const auto entry = std::ranges::find(popups_, std::pair(kind, id));
    if (entry != popups_.end()) popups_.erase(entry);
}

void ChapterMap::goOnAfter(TipDialog* dialog, Next next)
{
    // Without a dialog there is no closing to wait for, so `next` runs at once. An empty `next` is
    // allowed on both paths.
    if (!dialog) return next ? next() : void();
    dialog->setOnDialogCloseByTipModalDialog([this, next = std::move(next)](ZvModalDialog*) { goOnSoon(next); });
}

void ChapterMap::goOnSoon(Next next)
{
    if (!next) return;
    // If a visible dialog is among the map's children when the delay ends, another delay is
    // started, and so on until none is left. Each new try comes from a fresh action, so waiting
    // long does not nest the calls.
    runActionDelay(TipDialog::TimeToLeave, [this, next = std::move(next)] {
        // What she has just got may lie over the map.
        const bool isCovered = std::ranges::any_of(children(), [](const Ref<Node>& child) {
            return child->isVisible() && dynamic_cast<const ZvModalDialog*>(child.get());
        });
        if (isCovered)
            goOnSoon(next);
        else
            next();
    });
}

// Achievements come before outfits in one list, and outfits whose notice was shown already are
// left out. If the list stays empty, `next` runs at once, unless it is empty too, as when
// showLevelBonus calls this.
void ChapterMap::showCongratNotice(Next next)
{
    std::vector<CongratNotice> notices;
    for (const int step : AchievementManager::getInstance()->getAllCanShowAchievement())
        notices.push_back({CongratNoticeType::Achievement, step});
    ItemDataManager* items = ItemDataManager::getInstance();
    for (const OutfitBase* outfit : items->getAllCanGetRewardOutfitByPage(0, false))
        if (!outfit->isTipsShown) notices.push_back({CongratNoticeType::Outfit, outfit->id});
    if (!notices.empty()) return showCongratNoticeDialog(notices, 0, std::move(next));
    if (next) next();
}
