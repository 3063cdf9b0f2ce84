/*
 * Runs the frame of a dialog with three tabs: it opens the window, switches pages, counts down to
 * the next reset and reacts to events. Tab taps, granted claims and resets lead to setTabShown,
 * which notes the open page, redraws the tabs, shows the page's nodes and has its content filled
 * from the game's state. A timer started in onEnter keeps the countdown going and redraws the page
 * when the energy offer changes. Taps on point boxes arrive as events carrying a PointBox.
 */
#include "Classes/game/scene/tasks/DailyTaskDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/tasks/DailyTaskPointLayer.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/TaskClaims.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "events/ActivityRewardDetailDialog.h"

namespace {

constexpr char Layout[] = "game/json/UI/System/dailytask/dailytask.json";
constexpr int OpenTabStyle = 509, OtherTabStyle = 609;

} // namespace

DailyTaskDialog* DailyTaskDialog::showView(PBase* scene, DailyTaskPage page)
{
    auto* dialog = engine::create<DailyTaskDialog>(scene);
    if (!dialog) return nullptr;
    dialog->show(scene);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    dialog->setTabShown(page, false);
    return dialog;
}

bool DailyTaskDialog::init(PBase* scene)
{
    if (!TipDialog::init(Layout, scene)) return false;
    showLayoutTexts();
    initTaskLists();
    initSignInList();
    onTap("daily_task_tab_layer", [this] { onTabClick(DailyTaskPage::Daily); })->noClickMoveEffect();
    onTap("weekly_task_tab_layer", [this] { onTabClick(DailyTaskPage::Weekly); })->noClickMoveEffect();
    onTap("sign_tab_layer", [this] { onTabClick(DailyTaskPage::SignIn); })->noClickMoveEffect();
    setDialogTouchRect("daily_task_bg");
    return true;
}

void DailyTaskDialog::onEnter()
{
    TipDialog::onEnter();
    schedule(
        "cdUpdate",
        [this](float) {
            cdUpdate();
            // setTabShown stores the new state in offersTea_, so one change leads to one redraw
            // and not to one each second.
            if (offersTea_ != GameManager::getInstance()->canReceiveEnergyReward()) setTabShown(page_, false);
        },
        1);
    listen("EVENT_DAILYTASK_POINTAWARDDIALOG", [this](Event& event) {
        if (const auto* box = event.get<PointBox>())
            ActivityRewardDetailDialog::showView(claims::rewardsOfPointBox(box->id), ownerScene);
    });
    // The box brings its own kind, since weekly boxes can be tapped on the daily page as well;
    // page_ would not tell the two apart.
    listen("EVENT_DAILYTASK_POINT_REWARD", [this](Event& event) {
        if (const auto* box = event.get<PointBox>()) claimBox(box->kind, box->id);
    });
    for (const char* event : {"99DailyUpdate", "EVENT_LATE_ANSWER"}) listen(event, [this](Event&) { resetAll(); });
}

void DailyTaskDialog::setTabShown(DailyTaskPage page, bool animate)
{
    using enum DailyTaskPage;
    // Goes first because refreshTabs and cdUpdate read page_ to pick the highlighted tab and the
    // right countdown.
    page_ = page;
    offersTea_ = GameManager::getInstance()->canReceiveEnergyReward();
    refreshTabs();
    need<Node>("daily_task_layer")->setVisible(page == Daily);
    need<Node>("weekly_task_layer")->setVisible(page == Weekly);
    need<Node>("sign_layer")->setVisible(page == SignIn);
    need<Node>("list_box")->setVisible(page != SignIn);
    need<Node>("sign_list_box")->setVisible(page == SignIn);
    cdUpdate();
    if (page == SignIn) return initSignInMenu();
    initTaskMenu(page == Daily ? DailyTaskInfo::Daily : DailyTaskInfo::Weekly, animate);
}

void DailyTaskDialog::refreshTabs()
{
    using enum DailyTaskPage;
    GameManager& game = *GameManager::getInstance();
    initTab(Daily, "daily_task_tab", game.getAvailDailyTaskCount());
    initTab(Weekly, "weekly_task_tab", game.getAvailWeeklyTaskCount());
    initTab(SignIn, "sign_tab", game.summaryData.isSignInRewardAvail() ? 1 : 0);
}

void DailyTaskDialog::initTab(DailyTaskPage page, const std::string& prefix, int count)
{
    const bool isOpen = page == page_;
    need<Node>(prefix + "_bg")->setVisible(!isOpen);
    need<Node>(prefix + "_choose_bg")->setVisible(isOpen);
    Label* title = writeOwnText(prefix + "_title");
    UILabelHelper::reloadLabelWithConfig(title, std::string(title->text()), isOpen ? OpenTabStyle : OtherTabStyle);
    PBase::setCountOnButton(nullptr, need<Node>(prefix + "_count_label"), count);
}

void DailyTaskDialog::onTabClick(DailyTaskPage page)
{
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    // A tap on the open tab makes the sound but does not rebuild the page, so the list keeps its
    // place.
    if (page != page_) setTabShown(page, false);
}

void DailyTaskDialog::cdUpdate()
{
    const ScheduleManager& clock = *ScheduleManager::getInstance();
    if (page_ == DailyTaskPage::Weekly) {
        // A negative time leaves the label with its last text.
        if (const int left = clock.getNextWeeklyTimesCD(); left >= 0)
            write("weekly_notice_label_001", TextHelper::formatDuring(left));
    } else if (const int left = clock.getNextDailyTimesCD(); left >= 0) {
        for (const char* name : {"daily_notice_label_001", "sign_notice_label_003"})
            write(name, TextHelper::convertTimeToHourMinuteSecondFormat(left));
    }
}

void DailyTaskDialog::resetAll()
{
    // Clearing the pointer makes initTaskMenu build a new bar when the daily page is next shown.
    // If the weekly page is open now, that waits until the player changes tabs.
    if (daily_.points) std::exchange(daily_.points, nullptr)->removeFromParent();
    setTabShown(page_, false);
}

// The callback opens the page of the claim, even if the player has gone to another tab in the
// meantime.
std::function<void()> DailyTaskDialog::showsAgain(DailyTaskPage page, bool animate)
{
    return whileShown([this, page, animate] { setTabShown(page, animate); });
}
