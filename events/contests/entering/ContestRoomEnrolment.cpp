// From the submit button to the way out.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/dressup/RoomTaskSubmitDialog.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/ContestRequests.h"
#include "events/contests/entering/ContestDialogs.h"
#include "events/contests/entering/ContestRoom.h"

#include <algorithm>

namespace {

constexpr int RewardZOrder = 200, SubmitZOrder = 500, ShortageZOrder = 2010;

bool hasEntered(int contestId)
{
    return DataManager::getInstance()->getContestStatus(contestId) == ContestHelper::Entered;
}

void showWhatIsMissing(PBase* room)
{
    auto* dialog = RoomTaskSubmitDialog::create(room);
    // Without a dialog the tap on the submit button ends here, and nothing is sent.
    if (!dialog) return;
    dialog->reloadRequirementSatisfiedStatus();
    dialog->show(room, SubmitZOrder, true, 0);
    dialog->setClickOutsideCloseByTipModalDialog(true);
}

} // namespace

bool ContestRoom::isStillOpen()
{
    const bool isOpen = ContestHelper::takesEntries(contestId_);
    if (!isOpen) tell("1716");
    return isOpen;
}

void ContestRoom::onModelOkButtonClick()
{
    const auto isMet = [this](const DressLimitStruct& one) {
        // A requirement is met at exactly its count: if it asks for 3, an outfit that satisfies 3
        // passes and one with 2 doesn't.
        return getRoomModelDressLimitStatisfied(one) >= one.count;
    };
    // The checks go from the outfit to the contest to the tickets. The first to fail ends the tap
    // with its own message, before any request. A contest without requirements passes this one.
    if (!std::ranges::all_of(m_taskRequirment, isMet)) return showWhatIsMissing(this);
    // A copy, which the callback keeps as well. The finish dialog thus shows the outfit that was
    // sent, whatever the figure wears by the time of the answer.
    const ClothesSet outfit = m_pRoomModel->outfit();
    if (!Scorer::validate(outfit)) return tell("1005");
    if (!isStillOpen()) return;
    const int tickets = owned(ItemId::ContestTickets);
    // Tickets are checked for a first entry; someone who has already entered passes with none. At
    // a cost of 2, a newcomer with 2 tickets gets through and one with 1 sees the shortage.
    if (!hasEntered(contestId_) && tickets < ContestHelper::getContestTicketCost(contestId_))
        return showShortage(ItemId::ContestTickets, ShortageZOrder);

    ContestRequests::enrol(contestId_, outfit, eventId_, whileShown([this, outfit](ItemCount reward) {
                               showContestFinishDialog(this, contestId_, reward, outfit, [this] { leaveAfter(1); });
                           }));
}

void ContestRoom::showEnterReward(int itemId, int count)
{
    ItemDetail* detail = ItemDetail::create(this, itemId, count, RibbonType::Reward, ButtonType::None);
    // Leaving normally hangs on the closing of the dialog. With no dialog to close, it has to be
    // started here.
    if (!detail) return leaveAfter(0);
    detail->show(this, RewardZOrder);
    detail->setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) { leaveAfter(1.5f); });
}

void ContestRoom::keepDraft()
{
    // An outfit that was entered must not be replaced by a mere draft, and what follows stores the
    // state as Dressed.
    if (hasEntered(contestId_)) return;
    DataManager::getInstance()->setContestCommitInfo(contestId_, ContestHelper::Dressed, m_pRoomModel->outfit());
}

// The rest of it is about her entry, which she may have made by herself: the guide waits in vain for a piece that she
// has given away. Unless it goes on from there, it begins anew on the map, again and again.
void ContestRoom::takeGuideAlong()
{
    constexpr int FirstContest = 10800;
    constexpr char Submitting[] = "100808";
    GuideModel* guides = GuideModel::getInstance();
    if (guides->guideKey != std::to_string(FirstContest)) return;
    if (!hasEntered(contestId_)) return guides->abandon();
    // A guide that has reached this index goes on by itself. At index 3, with the contest entered,
    // the step is set to the submitting one and completed; at 10800 nothing is touched.
    if (guides->guideIndex >= FirstContest) return;
    guides->stepKey = Submitting;
    guides->completeStep();
}

void ContestRoom::leaveAfter(float seconds)
{
    leave();
    runActionDelay(seconds, [this] {
        const SceneEntry* below = SceneManager::getInstance()->lastEntry();
        // Has to happen before goBack, which follows the entries as they then stand. If something
        // other than the summary lies below, it stays.
        if (below && below->number() == GameNumber::ContestSummary) SceneManager::getInstance()->popSceneEntry();
        goBack(false);
    });
}

void ContestRoom::goBack(bool byButton)
{
    // The back button and the delayed call from leaveAfter both end up here. Once the flag is set,
    // a second arrival must not report the visit again.
    if (m_isBackClicked) return;
    keepDraft();
    takeGuideAlong();
    GameTimerManager* timers = GameTimerManager::getInstance();
    // Both timers are told of the exit before the duration is read for the event. Its last value
    // is "2" for the back button and "1" for leaving after an entry.
    timers->checkOnExitByType(GameTimerType::ContestEntry);
    timers->checkOnExitByType(GameTimerType::ContestRoom);
    BrightmereHelper::trackSingleEvent(
        "judgeEnd", {std::to_string(contestId_), ContestHelper::getReconmmendContest(contestId_) != 0 ? "1" : "2",
                     std::to_string(timers->getDurationAndReset(GameTimerType::ContestRoom)), byButton ? "2" : "1"});
    // The class name is needed: this class's own override calls goBack and would lead straight
    // back here.
    RoomBase::onBackButtonClick();
}
