/*
 * Keeps a group of nodes in step with the attempts held by TransformationActivityModel, for
 * whichever screen names them. init wires the button and the countdown once and ends with refresh,
 * which the screen calls again when the number may have changed. Buying goes through a question
 * whose callback sends the request; the number itself is only read here.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/MakeoverRules.h"
#include "engine/text/Label.h"
#include "events/ActivityHelper.h"
#include "events/TransformationActivityModel.h"
#include "events/collections/MakeoverDialogs.h"
#include "events/pieces/EventTips.h"

namespace {

void offerAttempt(const ActivityTemplate& event, PBase* scene)
{
    constexpr int Question = 1130;
    if (!isStillOpen(scene, event)) return;
    // The event is held by reference here and in the button's tap, so its row has to outlive the
    // dialog and the screen.
    const auto buy = [&event](TipDialog* asked) {
        asked->closeDialog();
        TransformationActivityModel::getInstance()->sendBuyTimes(event);
    };
    PopupDialog* question = CommonGameDialog::createCommonTipsDialog(Question, scene, {}, buy);
    if (!question) return;
    question->fillIn({{"<num>", std::to_string(makeover_rules::AttemptPrice)}});
    question->asksAbout([] { return TransformationActivityModel::getInstance()->times; });
    question->show(scene);
}

Label* showTimeLeft(QzLayer* place)
{
    // Clamped, so that a reset time that has just passed shows as zero and not as a negative time.
    const int seconds = std::max(0, ScheduleManager::getInstance()->getNextDailyTimesCD());
    return UILabelHelper::reloadLabelWithLayerTemplate(place, TextHelper::convertTimeToHourMinuteSecondFormat(seconds));
}

} // namespace

void MakeoverAttempts::init(Screen& screen, const ActivityTemplate& event, PBase* scene) const
{
    screen.onTap(buyButton, [&event, scene] { offerAttempt(event, scene); })->noClickMoveEffect();
    auto* place = screen.need<QzLayer>(countdown);
    place->schedule(
        "DAILYTIMESSCHEDULE", [place](float) { showTimeLeft(place); }, 1);
    refresh(screen, event);
}

void MakeoverAttempts::refresh(Screen& screen, const ActivityTemplate& event) const
{
    const int left = TransformationActivityModel::getInstance()->times;
    const std::string number = outOf(left, makeover_rules::AttemptsADay);
    screen.write(count, TextHelper::fillIn("2591", {{"<num>", number}}));
    screen.need<Node>(buyButton)->setVisible(left == 0);
    // The time needs both conditions: with 0 attempts left on the last day, the button shows
    // without it.
    showTimeLeft(screen.need<QzLayer>(countdown))->setVisible(left == 0 && ActivityHelper::isOpenTomorrow(event));
}
