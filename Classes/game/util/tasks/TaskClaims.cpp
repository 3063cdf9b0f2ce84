/*
 * Claims the rewards of achievements, daily and weekly tasks, point boxes, the sign-in and the
 * goals of the first week. A claim builds a deal for makeDeal(): the request to send, the rewards
 * expected, a function that books the result, and what to call afterwards. Booking marks things as
 * claimed in GameManager or the managers of achievements and goals, adds points and tells
 * analytics. allAchievements() and dailyTasks() book only the ids that the reply names, the others
 * the id they asked for.
 */
#include "Classes/game/util/tasks/TaskClaims.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/AchievementHelper.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

namespace claims {

namespace {

using Ids = std::vector<int>;
using Tracking = std::vector<BrightmereEvent>;

constexpr int AlreadyClaimed = 1; // among the codes of replies
// These numbers go to analytics and differ from the steps of limited tasks, where Claimed is 3.
enum Step : int { Reached = 0, Claimed = 1 };

GameManager& game() { return *GameManager::getInstance(); }

void sayNothingWaits() { Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById("401020")); }

// A reply that names no id brings nothing.
Ids grantedIds(const Json& reply, Receipt& receipt)
{
    Ids ids = save::integers(reply.get("id_success"));
    if (!ids.empty()) return ids;
    // receipt is the caller's object, so this takes away the rewards it held. With no ids, booking
    // then marks nothing as claimed.
    receipt = {};
    sayNothingWaits();
    return ids;
}

// done is called without a check, so callers must pass something that can be called.
std::function<void(const Receipt&)> call(Done done)
{
    return [done = std::move(done)](const Receipt&) { done(); };
}
constexpr char DailyEvent[] = "EVENT_DAILYTASK_CLAIMED";

// --- achievements ---

void bookAchievements(const Ids& ids)
{
    AchievementManager::getInstance()->setAchievementsGeted(ids);
    Tracking events;
    for (const int id : ids) {
        AppsflyerHelper::trackEvent("achievement", {{"achievement", id}});
        events.push_back(BrightmereEvent("achievements", {id, Claimed}));
    }
    // After a claim of all achievements the reply may name no id, and then there is no batch to
    // send.
    if (!events.empty()) BrightmereHelper::trackEvent(events);
}

// The two callers differ in book: one knows its id, the other has to read the reply. The request
// captures ids by copy, so it doesn't depend on the caller's list.
void claimAchievements(const Ids& ids, std::function<void(const Json&, Receipt&)> book, Done done)
{
    std::vector<ItemCount> promised;
    for (const int id : ids) promised.push_back(AchievementHelper::getAchievementReward(id));
    makeDeal({.send = [ids](ReplyCallback reply) { NetworkDataHelper::getAchievementReward(ids, reply); },
              .error = GameErrorCode::AchievementReward,
              .promised = promised,
              .refusals = {{AlreadyClaimed, "2201"}},
              .rewardsKey = "reward",
              .book = std::move(book),
              .source = BrightmereSource::Achievement,
              .onGranted = call(std::move(done))});
}

// --- points ---

const char* trackingName(int kind) { return kind == DailyTaskInfo::Weekly ? "weeklyTask" : "dailyTask"; }

// Analytics hears of each box of the day that this opens, but only of the first of the week.
void addPoints(int kind, int points, Tracking& events)
{
    // A reference into GameManager, raised only after the loop, which compares with the old
    // number. If the day has 40 points and gets 30, boxes at 50 and 70 are opened now; one at 40
    // was open before, and one at 80 stays shut.
    int& total = kind == DailyTaskInfo::Weekly ? game().weeklyTaskPoints : game().dailyTaskPoints;
    // Ids must run from 1 without a gap, as the first missing one ends the loop.
    for (int id = 1; const DailyTaskIntegrateTemplate* box = DailyTaskIntegrateTemplate::find(id); ++id) {
        if (box->Type != kind || box->Point <= total || box->Point > total + points) continue;
        events.push_back(BrightmereEvent(trackingName(kind), {id, Reached}));
        if (kind == DailyTaskInfo::Weekly) break;
    }
    total += points;
}

void bookTasks(int kind, const Ids& ids, int points)
{
    // Without granted ids the points of the reply are dropped too.
    if (ids.empty()) return;
    Tracking events;
    if (points > 0) {
        // Points of a daily task count for the day and the week, those of a weekly task only for
        // the week: 20 from a daily claim raise both totals by 20.
        if (kind == DailyTaskInfo::Daily) addPoints(DailyTaskInfo::Daily, points, events);
        addPoints(DailyTaskInfo::Weekly, points, events);
        for (const int event : ActivityHelper::getOpenActivitysByType(ActivityType::PassAward))
            game().activityData.addActivityPlane(event, points, 0);
    }
    for (const int id : ids) {
        if (kind == DailyTaskInfo::Weekly)
            game().setWeeklyTaskRewardReceived(id);
        else
            game().setDailyTaskRewardReceived(id);
        AppsflyerHelper::trackEvent("dailytask", {{"dailytask", id}});
        events.push_back(BrightmereEvent(trackingName(kind), {id, Claimed}));
    }
    BrightmereHelper::trackEvent(events);
}

} // namespace

void achievement(int id, Done done)
{
    claimAchievements(
        {id}, [id](const Json&, Receipt&) { bookAchievements({id}); }, std::move(done));
}

void allAchievements(Done done)
{
    const Ids ids = AchievementManager::getInstance()->getAllCanReceiveAchievements();
    if (ids.empty()) return sayNothingWaits();
    const auto book = [](const Json& reply, Receipt& receipt) { bookAchievements(grantedIds(reply, receipt)); };
    claimAchievements(ids, book, std::move(done));
}

// --- tasks of the day and of the week ---

std::vector<ItemCount> rewardsOfTask(const DailyTaskInfo& task)
{
    // The monthly card's rewards come from the configuration, and the task's own reward fields are
    // ignored for it. For other tasks an id of 0 or less means no reward.
    if (task.taskType == DailyTaskInfo::MonthlyCardType)
        return DailyTaskConfigHelper::getMonthlyCaldRewardInfo(task.taskId);
    if (task.rewardId <= 0) return {};
    return {{task.rewardId, task.rewardNum}};
}

void dailyTasks(const Ids& ids, Done done)
{
    if (ids.empty()) return sayNothingWaits();
    std::vector<ItemCount> promised;
    for (const int id : ids) std::ranges::copy(rewardsOfTask(game().dailyTasks[id]), std::back_inserter(promised));
    // Tasks that were asked for but aren't named in the reply stay unclaimed. The points are one
    // number for the whole claim and are added once, however many ids there are.
    const auto book = [](const Json& reply, Receipt& receipt) {
        bookTasks(DailyTaskInfo::Daily, grantedIds(reply, receipt), bounded::amount(reply.getInt("point")));
    };
    makeDeal({.send = [ids](ReplyCallback reply) { NetworkDataHelper::getDailyTaskReward(ids, reply); },
              .error = GameErrorCode::TaskReward,
              .promised = promised,
              .rewardsKey = "rewards",
              .book = book,
              .source = BrightmereSource::DailyTask,
              .report = announcing(DailyEvent),
              .onGranted = call(std::move(done))});
}

void weeklyTask(int id, Done done)
{
    const auto book = [id](const Json& reply, Receipt&) {
        bookTasks(DailyTaskInfo::Weekly, {id}, bounded::amount(reply.getInt("point")));
    };
    makeDeal({.send = [id](ReplyCallback reply) { NetworkDataHelper::getWeeklyTaskReward(id, reply); },
              .error = GameErrorCode::TaskReward,
              .promised = rewardsOfTask(game().weeklyTasks[id]),
              .rewardsKey = "rewards",
              .book = book,
              .source = BrightmereSource::WeeklyTask,
              .report = announcing(DailyEvent),
              .onGranted = call(std::move(done))});
}

std::vector<ItemCount> rewardsOfPointBox(int id)
{
    const DailyTaskIntegrateTemplate& box = DailyTaskIntegrateTemplate::get(id);
    std::vector<ItemCount> rewards = itemsOf(box.RewardIdRun(), box.RewardNumRun());
    if (game().haveActivityRewardByDailyPointId(id)) rewards.push_back({box.ActivityReward1, box.ActivityNum3});
    return rewards;
}

void pointBox(int id, Done done)
{
    // Boxes of the day and of the week share a table and a request, so the row's kind decides
    // which list is marked and which name analytics gets.
    const int kind = DailyTaskIntegrateTemplate::get(id).Type;
    const bool isWeekly = kind == DailyTaskInfo::Weekly;
    const auto markClaimed = [id, isWeekly] {
        if (isWeekly)
            game().setWeeklyTaskPointStatus(id, 1);
        else
            game().setDailyTaskPointStatus(id, 1);
    };
    // If the server says that the box was claimed before, the game's own state lags behind: the
    // box is marked, and listeners and the caller are told, but analytics hears nothing. done is
    // copied here, before the original is moved into onGranted below.
    const auto onRefused = [markClaimed, done](int code, const Json*) {
        if (code != AlreadyClaimed) return false;
        markClaimed();
        announcing(DailyEvent)({});
        done();
        return false;
    };
    const auto book = [id, kind, markClaimed](const Json&, Receipt&) {
        markClaimed();
        BrightmereHelper::trackSingleEvent(trackingName(kind), {id, Claimed});
    };
    makeDeal({.send = [id](ReplyCallback reply) { NetworkDataHelper::getDailyTaskPointReward(id, reply); },
              .error = GameErrorCode::TaskReward,
              .promised = rewardsOfPointBox(id),
              .onRefused = onRefused,
              .rewardsKey = "reward",
              .book = book,
              .source = isWeekly ? BrightmereSource::WeeklyTask : BrightmereSource::DailyTask,
              .report = announcing(DailyEvent),
              .onGranted = call(std::move(done))});
}

// --- the sign-in ---

void signIn(int dayId, Done done)
{
    const auto book = [dayId](const Json& reply, Receipt& receipt) {
        // Only the first reward is kept, the one that show displays below.
        if (receipt.rewards.size() > 1) receipt.rewards.resize(1);
        game().summaryData.setSignInRewardInfo(dayId, bounded::amount(reply.getInt("cd")));
        // Reaches achievements, timed events and the daily tasks as type 54 with the amount 1.
        GameTaskUtils::addGameTaskPlane(GameTaskSource::SignIn, 1);
        AppsflyerHelper::trackEvent("sign", {{"signid", dayId}});
        BrightmereHelper::trackSingleEvent("checkIn", {dayId});
    };
    // done is called from report here, as onGranted is taken by the display of the item.
    const auto report = [tellAll = announcing(DailyEvent), done = std::move(done)](const Receipt& receipt) {
        tellAll(receipt);
        done();
    };
    const auto show = [](const Receipt& receipt) {
        PBase* scene = PBase::getInstance();
        // Both checks are needed: without a scene there is nowhere to show the item, and front()
        // of an empty list is undefined.
        if (!scene || receipt.rewards.empty()) return;
        const auto [item, count] = receipt.rewards.front();
        scene->showItemDetail(item, count, PBase::ItemZ, PBase::PopsIn, RibbonType::Reward, ButtonType::Share);
    };
    makeDeal({.send = [dayId](ReplyCallback reply) { NetworkDataHelper::dailySignIn(dayId, reply); },
              .error = GameErrorCode::SignIn,
              .promised = {DailyTaskConfigHelper::getSignInRewardInfo(dayId)},
              .rewardsKey = "reward",
              .book = book,
              .source = BrightmereSource::SignIn,
              .report = report,
              .onGranted = show,
              .show = Deal::Show::ByScreen});
}

// --- the first week ---

void goal(int id, Done done)
{
    // Two steps in a row: the goal is confirmed first, and the reward is asked for only if that
    // succeeds. A failure goes to reply as the claim's own answer, with its code and no JSON, so
    // that the deal still hears of it.
    const auto send = [id](ReplyCallback reply) {
        DailyGoalTaskManager::getInstance()->confirmDone(id, [id, reply](int code) {
            if (code != ReplyCode::Success) return reply(code, nullptr);
            NetworkDataHelper::getDailyGoalReward(id, reply);
        });
    };
    const auto book = [id](const Json&, Receipt&) {
        DailyGoalTaskManager::getInstance()->setClaimed(id);
        BrightmereHelper::trackSingleEvent("sevendaysTask", {id, Claimed});
    };
    const DailyGoalTemplate& row = DailyGoalTemplate::get(id);
    makeDeal({.send = send,
              .error = GameErrorCode::DailyGoalReward,
              .promised = {{row.rewardId, row.rewardNum}},
              .book = book,
              .source = BrightmereSource::DailyGoal,
              .report = announcing("EVENT_REFRESHDAILYGOAL"),
              .onGranted = call(std::move(done))});
}

} // namespace claims
