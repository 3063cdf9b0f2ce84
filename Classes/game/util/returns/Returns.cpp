/*
 * Lets a returning player claim check-in gifts, task rewards and the reward for a friend's code.
 * The three claims go through claim(), which turns them into a Deal with the same reward key and
 * source; they differ in the request, the goods promised and what is noted. Check-in states and
 * claimed tasks are written to the shared data(), from which the day queries read. The check-in
 * states come from askForCheckIns().
 */
#include "Classes/game/util/returns/Returns.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"

namespace returns {

namespace {

void claim(std::function<void(ReplyCallback)> send, GameErrorCode error, std::vector<ItemCount> promised,
           std::function<void(const Json&)> note, std::function<void()> onClaimed,
           std::vector<BrightmereEvent> reports = {}, std::map<int, std::string> refusals = {})
{
    // `note` is run as the booking step and `onClaimed` as the later onGranted step, so a screen
    // that redraws itself in the callback finds the new state in data().
    makeDeal({.send = std::move(send),
              .error = error,
              .promised = std::move(promised),
              .refusals = std::move(refusals),
              .rewardsKey = "reward",
              .book = [note](const Json& reply, Receipt&) { note(reply); },
              .source = BrightmereSource::Event,
              .analytics = [reports = std::move(reports)](const Receipt&) { return reports; },
              .onGranted = [onClaimed = std::move(onClaimed)](const Receipt&) { onClaimed(); }});
}

} // namespace

ReturnTaskData& data() { return GameManager::getInstance()->activityData.getReturnTaskData(); }

int claimedOn(int day)
{
    int claimed = 0;
    // For day 2 these are the tasks 201 to 203. The bonus, 200, isn't counted.
    for (int number = 1; number <= TasksOfDay; ++number) claimed += valueOr(data().tasks, day * 100 + number).claimed;
    return claimed;
}

int dayWithReward()
{
    // An open task of any day goes before a bonus from the loop below. Task 203 gives day 2, as
    // the division drops the number; ids under 100 belong to no day.
    for (const auto& [id, task] : data().tasks)
        if (task.progress >= task.target && !task.claimed && id >= 100) return id / 100;
    // The bonus is due when all three tasks of the day are claimed and the task with the number 0
    // isn't.
    for (int day = 1; day <= Days; ++day)
        if (claimedOn(day) == TasksOfDay && !valueOr(data().tasks, day * 100).claimed) return day;
    return 0;
}

void askForCheckIns(std::function<void()> onKnown)
{
    if (PBase* scene = PBase::getInstance()) scene->showCoverLayer(true);
    NetworkDataHelper::getReturnSignInfoReq([onKnown = std::move(onKnown)](int code, const Json* reply) {
        // The scene is asked for again, since another one may be on stage when the reply comes.
        if (PBase* scene = PBase::getInstance()) scene->hideCoverLayer();
        // After a failure `onKnown` isn't called and the states stay as they were.
        if (code != ReplyCode::Success) return;
        save::forEachId(reply->get("recall_task_sign"), [](int day, const Json& isTaken) {
            data().checkInStates[day] = isTaken.asInt() == 0 ? Waiting : Taken;
        });
        onKnown();
    });
}

void claimCheckIn(int day, std::function<void()> onClaimed)
{
    // The gifts' rows start at 101, so day 2 reads row 102.
    const ReturnSignInTemplate& gift = ReturnSignInTemplate::get(100 + day);
    claim([day](ReplyCallback reply) { NetworkDataHelper::getReturnSignRewardReq(day, std::move(reply)); },
          GameErrorCode::ReturnCheckIn, {{gift.ItemId, gift.ItemNum}},
          [day](const Json&) { data().checkInStates[day] = Taken; }, std::move(onClaimed));
}

void claimTask(int taskId, std::function<void()> onClaimed)
{
    const ReturnTaskTemplate& task = ReturnTaskTemplate::get(taskId);
    claim([taskId](ReplyCallback reply) { NetworkDataHelper::getReturnTaskRewardReq(taskId, std::move(reply)); },
          GameErrorCode::ReturnTaskReward, {{task.rewardId, task.rewardNum}},
          [taskId](const Json&) { data().tasks[taskId].claimed = true; }, std::move(onClaimed));
}

void claimForCode(int userCode, int activityId, std::function<void()> onClaimed)
{
    constexpr int NobodysCode = 4;
    const auto send = [=](ReplyCallback reply) {
        NetworkDataHelper::getInputRecallCodeRewardReq(activityId, userCode, std::move(reply));
    };
    const auto note = [](const Json& reply) {
        ActivityData& events = GameManager::getInstance()->activityData;
        events.shareCodeUserName = reply.getText("uname");
        events.shareCodeUserLevel = reply.getInt("ulvl", 1);
        events.shareCodeReceiveRewarded = true;
    };
    // No goods are promised, unlike for the other two claims, which know theirs from a table. Code
    // 4 gets a text of its own.
    claim(send, GameErrorCode::ReturnOtherReward, {}, note, std::move(onClaimed),
          {BrightmereEvent("activityReward", {std::to_string(activityId), "1"})}, {{NobodysCode, "2480"}});
}

} // namespace returns
