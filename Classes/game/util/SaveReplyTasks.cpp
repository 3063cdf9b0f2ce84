// Tasks, friends and contests.
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/util/GameManager.h"
#include "Classes/game/util/SaveReply.h"
#include "engine/Clock.h"

using namespace engine;

namespace {

// Lays the states of the save over tasks that are already in the map. The reply's taskType isn't
// read, so the entries must have theirs before this runs. An id that the map lacks gets a new
// entry through the index operator.
void readProgress(const Json* states, std::map<int, DailyTaskInfo>& tasks)
{
    save::forEachId(states, [&](int id, const Json& state) {
        DailyTaskInfo& task = tasks[id];
        task.progress = state.getInt("current");
        task.rewardReceived = state.getInt("received") > 0;
        // The summary keeps a copy of the share task's progress. Weekly tasks are read after the
        // daily ones, so a weekly task of this type would have the last word.
        if (task.taskType == DailyTaskInfo::ShareType)
            GameManager::getInstance()->summaryData.shareCount = task.progress;
    });
}

} // namespace

void save::readTasks(const Json& save)
{
    GameManager& game = *GameManager::getInstance();
    // The same pair of steps comes four times: initialise a map, then lay the states of the save
    // over it. The order can't be swapped, because readProgress relies on what the initialisation
    // has put into the entries.
    game.initDailyTaskMaps();
    readProgress(save.find("daily_task"), game.dailyTasks);
    game.initDailyTaskPointMaps();
    game.dailyTaskPoints = save.getInt("daily_task_point_num");
    forEachId(save.find("daily_task_point"),
              [&](int id, const Json& state) { game.setDailyTaskPointStatus(id, state.asInt()); });

    game.initWeeklyTaskMaps();
    readProgress(save.find("week_task"), game.weeklyTasks);
    game.initWeeklyTaskPointMaps();
    game.weeklyTaskPoints = save.getInt("week_task_point_num");
    forEachId(save.find("week_task_point"),
              [&](int id, const Json& state) { game.setWeeklyTaskPointStatus(id, state.asInt()); });

    SummaryData& summary = game.summaryData;
    const Json* signIn = save.find("daily_sign");
    // A save without sign-in data sets both numbers to 0, so those of an earlier save don't
    // linger.
    summary.setSignInRewardInfo(signIn ? signIn->getInt("lastid") : 0, signIn ? signIn->getInt("cd") : 0);

    // Needed because emplace doesn't replace an entry that is already there: without the clear, an
    // old state would win over the new one.
    summary.dailyGoalTaskStates.clear();
    forEachId(save.find("bo_info"),
              [&](int id, const Json& state) { summary.dailyGoalTaskStates.emplace(id, state.asInt()); });
    forEachId(save.find("bo_vote"),
              [&](int day, const Json& count) { summary.setDailyGoalVotoCount(day, count.asInt()); });
    summary.dailyGoalTaskCounts.clear();
    forEachId(save.find("seven_ext_obj"),
              [&](int day, const Json& count) { summary.setDailyGoalTaskCount(day, count.asInt()); });
}

void save::readFriends(const Json& save)
{
    // Requests are taken over even when the save has no "friend" member, which ends the method
    // further down.
    for (const int player : integers(save.find("friend_request")))
        FriendManager::instance()->addFriend(player, FriendType::Asked);
    const Json* friends = save.find("friend");
    if (!friends) return;
    GameManager& game = *GameManager::getInstance();
    game.friendLimit = friends->getInt("max");
    game.friendDailyStamina = friends->getInt("daily_stamina");
    game.friendAcceptStamina = friends->getInt("accept_stamina");
    game.robotStaminaCd = friends->getInt("npc_stamina_cd");
    // Marks the moment from which robotStaminaCd counts, so the two have to be set together.
    game.robotStaminaCdTime = static_cast<int>(Clock::uptime());
}

void save::readContests(const Json& save)
{
    ContestData& contests = GameManager::getInstance()->contestData;
    contests.voteCount = save.getInt("daily_vote");
    contests.voteContestId = save.getInt("last_vote_competition");
    // The loop below only adds, so pieces used according to an earlier save have to go first.
    contests.clearContestUsedDressData();
    forEachId(save.find("com_used"),
              [&](int item, const Json& contest) { contests.addContestUsedDressData(item, contest.asInt()); });
}
