/*
 * Fills the sign-in calendar and lets the player claim the day that is due. initSignInList sets up
 * the grid once, and initSignInMenu gives it the ids of one calendar page each time the tab is
 * shown; showDay then draws each cell. An id holds the page in its hundreds and the day in the
 * rest, so 203 is day 3 of page 2.
 */
#include "Classes/game/scene/tasks/DailyTaskDialog.h"

#include "Classes/game/scene/tasks/TaskList.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"
#include "Classes/game/util/tasks/TaskClaims.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

constexpr int DaysInRow = 5, NameLength = 12;

int lastSigned() { return GameManager::getInstance()->summaryData.signInRewardId; }

// 0 when there is none today.
int dayToSign()
{
    const bool isDue = GameManager::getInstance()->summaryData.isSignInRewardAvail();
    return isDue ? DailyTaskConfigHelper::getNextSignInRewardId(lastSigned()) : 0;
}

} // namespace

void DailyTaskDialog::initSignInList()
{
    calendar_ = TaskList::put(need<QzLayer>("sign_scroll_rect"), need<QzLayer>("sign_entry_layer"),
                              {.perLine = DaysInRow, .lineSpace = 6, .cellSpace = 6},
                              [this](const TaskPart& day, int id) { showDay(day, id); });
}

void DailyTaskDialog::initSignInMenu()
{
    // The day to sign decides the page, so with 131 signed and 201 due, page 2 is shown. With
    // nothing due, the page of the last signed day stays.
    const int page = (dayToSign() > 0 ? dayToSign() : lastSigned()) / 100;
    calendar_->show(DailyTaskConfigHelper::getSignInRewardListInPage(page));
    calendar_->scrollToId(lastSigned());
}

void DailyTaskDialog::showDay(const TaskPart& day, int id)
{
    const auto [item, count] = DailyTaskConfigHelper::getSignInRewardInfo(id);
    day.write("sign_entry_day_label", std::to_string(id % 100));
    day.fitItem("sign_entry_reward_icon", item);
    day.write("sign_entry_reward_name_label",
              count < 2 ? TextHelper::subLongString(ItemConfigHelper::getItemName(item), NameLength)
                        : countText(count));

    // dayToSign gives 0 when nothing is due, which matches no day, so no cell gets a tap handler
    // then.
    const bool isVip = DailyTaskConfigHelper::getSignInRewardVipLevel(id) > 0, isDue = id == dayToSign();
    day.show("sign_entry_vip_bg", isVip);
    day.show("sign_entry_vip_icon", isVip);
    if (isVip) day.write("sign_entry_vip_label", "X2");
    day.show("sign_entry_choose", isDue);
    day.show("sign_entry_hint", isDue);
    // Relies on ids rising in the order in which days are signed.
    day.show("sign_entry_claimed", id <= lastSigned());
    if (!isDue) return;

    day.layer()->noClickMoveEffect();
    day.layer()->setTouchSwallowsTouches(false);
    day.layer()->setOnClick([this, id](Node*, QzTouchEvent&) {
        playButtonEffect();
        claims::signIn(id, showsAgain(DailyTaskPage::SignIn, false));
    });
}
