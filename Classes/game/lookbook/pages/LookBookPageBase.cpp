/*
 * Holds what the lookbook pages share: event listeners, the back button, the column switch, the
 * flower activity hints and the restoring of open popups. noteOverlays writes the open popup and
 * post detail into a command, and readOverlays takes them back into pendingEnterInfo_ and
 * reopenDetail_ when the page is entered again. A page then calls executeEnterInfo once its
 * content is there, since a post with a row is shown from that row.
 */
#include "Classes/game/lookbook/pages/LookBookPageBase.h"

#include "Classes/game/lookbook/detail/LookBookShowLogInfoLayer.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr int EventInfoPage = 5;

// Three hops with a short rest and a fourth with a long one: 4 x 1.2 s of moving plus 2.1 s and 3
// s of rest make a round of 9.9 s. Each hop goes 7 up and 7 down, so the node doesn't drift
// however long it runs.
Action* bobbing()
{
    std::vector<Action*> steps;
    for (const float pause : {0.7f, 0.7f, 0.7f, 3.f})
        steps.insert(steps.end(), {act::moveBy(0.6f, {0, 7}), act::moveBy(0.6f, {0, -7}), act::delay(pause)});
    return act::repeatForever(act::sequence(steps));
}

} // namespace

bool LookBookPageBase::init()
{
    s_isOpenGiveFlowerActivity = ActivityHelper::getOpenedGiveFlowerActivityId() > 0;
    return PBase::init();
}

void LookBookPageBase::onEnter()
{
    PBase::onEnter();
    listen("EVENT_LB_SHOW_WITHDRAWDIALOG",
           [this](Event& event) { showWithdrawDialog(event.valueOr<LookBookLogInfo*>(nullptr)); });
    listen("EVENT_LBEVENT_GETEVENTINFO", [this](Event&) {
        // The event scene gets this event as well if it is such a page, and mustn't open itself
        // again.
        if (getGameNumber() != GameNumber::LBEventScene)
            openScene(GameNumber::LBEventScene, LBEventCommand::create(EventInfoPage));
    });
}

void LookBookPageBase::onLeave()
{
    // The input box must not call back into a page that has left. Pages without a message box have
    // none to detach.
    if (msgInputBox) msgInputBox->setDelegate(nullptr);
    PBase::onLeave();
}

void LookBookPageBase::setFlowerActivityView(Node* hint, Node* secondHint)
{
    for (Node* node : {hint, secondHint}) {
        node->setVisible(s_isOpenGiveFlowerActivity);
        // Each node gets an action of its own, as bobbing() builds a new one per call.
        if (s_isOpenGiveFlowerActivity) node->runAction(bobbing());
    }
}

// --- the frame ---

void LookBookPageBase::initBackButton()
{
    onButton("btn_back", [this] { onBackButtonClick(); });
}

void LookBookPageBase::initColumnSwitch(std::function<void(int)> onChange)
{
    for (const auto& [name, to] : {std::pair("lb_switch_layout01", LookBookPostList::OneColumn),
                                   {"lb_switch_layout02", LookBookPostList::TwoColumns}}) {
        // Both buttons share one click key, so switching there and back in quick succession is
        // held off too. They stay hidden until the page calls showColumnSwitch.
        onTap(name, [this, onChange, showType = to] {
            if (!QzUtils::canClick("changeLookView", 2000)) return;
            showColumnSwitch(showType);
            onChange(showType);
        })->noClickMoveEffect();
        need<Node>(name)->setVisible(false);
    }
}

// The button shown is the one for the other layout: with one column only lb_switch_layout02 is
// visible, with two only lb_switch_layout01.
void LookBookPageBase::showColumnSwitch(int showType)
{
    need<Node>("lb_switch_layout01")->setVisible(showType == LookBookPostList::TwoColumns);
    need<Node>("lb_switch_layout02")->setVisible(showType == LookBookPostList::OneColumn);
}

void LookBookPageBase::writeCount(const std::string& name, int count)
{
    // The label's user string holds the id of its text, so a count of 12 gives the translated
    // text, a space and "12".
    write(name, TextHelper::translateEntryById(need<QzLayer>(name)->getUserString()) + ' ' + std::to_string(count));
}

// --- coming back ---

void LookBookPageBase::noteOverlays(LookBookHomePageFields& command) const
{
    command.infoKind = openPopup_.kind;
    // An open detail layer takes precedence over the popup's key, since the command has a single
    // field for both.
    command.logKey = logInfoLayer_ ? logInfoLayer_->post()->attribute.key : openPopup_.logKey;
    command.otherLogInfo = openPopup_.otherLogInfo;
    command.otherUserId = openPopup_.otherUserId;
    command.otherLogKey = openPopup_.otherLogKey;
    command.reopenDetail = logInfoLayer_;
}

void LookBookPageBase::readOverlays(LookBookHomePageFields& command)
{
    // The kind is cleared in the command, so entering again with the same command doesn't open the
    // popup a second time.
    pendingEnterInfo_ = {std::exchange(command.infoKind, Nothing), command.logKey, command.otherLogInfo,
                         command.otherUserId, command.otherLogKey};
    reopenDetail_ = command.reopenDetail;
}

void LookBookPageBase::forgetEnterInfo()
{
    pendingEnterInfo_ = {};
    reopenDetail_ = false;
}

void LookBookPageBase::executeEnterInfo(bool animate)
{
    // Taken out before use, so later calls, such as after loading more rows, find Nothing and
    // return.
    const SceneEnterInfo info = std::exchange(pendingEnterInfo_, {});
    // A partner's post, or one from a notification, has no row.
    const auto showDetail = [this, key = info.logKey](bool slidesIn) {
        if (const LookBookLogItem* row = currentList() ? currentList()->rowOf(key) : nullptr)
            showLogInfoLayer(row->post(), slidesIn);
        else
            showLogInfoLayer(key.logId, key.logTime, false);
    };
    switch (info.kind) {
    case Nothing:
        return;
    case PostDetail:
        return showDetail(animate);
    case Likes:
        onGetLogCommentInfoReq(info.logKey.logId, 0);
        break;
    case MessageAboutPost:
        setRevLogMsgInfo(info.logKey);
        break;
    case GroupPhotoChoice:
        showGroupPhotoDialog(info.otherLogInfo, info.otherUserId, info.otherLogKey);
        break;
    }
    // A popup may have been open above a post detail, which is brought back here, once, without
    // sliding in.
    if (!std::exchange(reopenDetail_, false)) return;
    // Runs about a frame later, when info is gone; showDetail works because it holds its own copy
    // of the key.
    scheduleOnce(
        "showLogInfoLayer", [showDetail](float) { showDetail(false); }, 1 / 60.f);
}
