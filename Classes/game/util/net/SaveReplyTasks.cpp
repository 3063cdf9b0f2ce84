// Tasks, friends and contests.
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "engine/core/Clock.h"

using namespace engine;

namespace {

// Serves daily and weekly tasks alike. The map must be set up beforehand: the task type tested
// below isn't read from the reply, so it has to be in the entry already.
void readProgress(const Json& states, std::map<int, DailyTaskInfo>& tasks)
{
    save::forEachId(states, [&](int id, const Json& state) {
        // An id that the map lacks gets a new entry here rather than being skipped.
        DailyTaskInfo& task = tasks[id];
        task.progress = bounded::amount(state.getInt("current"));
        task.rewardReceived = state.getInt("received") > 0;
        if (task.taskType == DailyTaskInfo::ShareType)
            GameManager::getInstance()->summaryData.shareCount = task.progress;
    });
}

} // namespace

// Each kind is set up first and then overlaid with the save, daily before weekly. An init call
// must not move below the reads that follow it, or it could discard what the server said.
void save::readTasks(const Json& save)
{
    GameManager& game = *GameManager::getInstance();
    game.initDailyTaskMaps();
    readProgress(save.get("daily_task"), game.dailyTasks);
    game.initDailyTaskPointMaps();
    game.dailyTaskPoints = bounded::amount(save.getInt("daily_task_point_num"));
    forEachId(save.get("daily_task_point"),
              [&](int id, const Json& state) { game.setDailyTaskPointStatus(id, state.asInt()); });

    game.initWeeklyTaskMaps();
    readProgress(save.get("week_task"), game.weeklyTasks);
    game.initWeeklyTaskPointMaps();
    game.weeklyTaskPoints = bounded::amount(save.getInt("week_task_point_num"));
    forEachId(save.get("week_task_point"),
              [&](int id, const Json& state) { game.setWeeklyTaskPointStatus(id, state.asInt()); });

    const Json& signIn = save.get("daily_sign");
    game.summaryData.setSignInRewardInfo(bounded::amount(signIn.getInt("lastid")),
                                         bounded::amount(signIn.getInt("cd")));

    LimitTaskModel::getInstance()->praseTask(save.get("limit_task"));
}

// The received and the available achievements go in before the lifetime counts are added. Each row
// of the table ties a member of the summary to the task type that its count goes to, so sign_cnt,
// for example, is added under type 54.
void save::readAchievements(const Json& save)
{
    // What the server counts over a player's whole life, in the summary.
    constexpr std::pair<const char*, GameTaskType> counters[] = {
        {"dyeing_cnt", 1}, {"f_cnt", 16},        {"make_cnt", 19},      {"competition_cnt", 37},
        {"vote_cnt", 38},  {"syn_draw_cnt", 41}, {"gold_draw_cnt", 52}, {"diamond_draw_cnt", 53},
        {"sign_cnt", 54},  {"buy_cnt", 58},
    };
    AchievementManager& achievements = *AchievementManager::getInstance();
    achievements.restoreDataAndSetDataByServer(integers(save.get("achieve_received")));
    achievements.setEnforceCompleted(integers(save.get("achieve_available")));
    for (const auto& [name, type] : counters)
        achievements.addAchievementPlane(type, bounded::amount(save.find("summary")->getInt(name)));
}

// After the events, for the goals go by the time at which theirs began.
void save::readGoals(const Json& save)
{
    SummaryData& summary = GameManager::getInstance()->summaryData;
    // emplace doesn't replace an entry that exists, so without this a state from an earlier save
    // would win over the new one.
    summary.dailyGoalTaskStates.clear();
    forEachId(save.get("bo_info"),
              [&](int id, const Json& state) { summary.dailyGoalTaskStates.emplace(id, state.asInt()); });
    forEachId(save.get("bo_vote"),
              [&](int id, const Json& count) { summary.setDailyGoalVotoCount(id, bounded::amount(count.asInt())); });
    // Drops the counts of types that this save no longer lists.
    summary.dailyGoalTaskCounts.clear();
    forEachId(save.get("seven_ext_obj"), [&](int type, const Json& count) {
        summary.setDailyGoalTaskCount(type, bounded::amount(count.asInt()));
    });
    // Comes last, when the states, votes and counts of the save are all filled in.
    DailyGoalTaskManager::getInstance()->initAllData();
}

void save::readFriends(const Json& save)
{
    for (const int player : integers(save.get("friend_request")))
        FriendManager::instance()->addFriend(player, FriendType::Asked);
    // The requests above are taken in even if this member is missing; only the limits and the
    // cooldown then stay as they were.
    const Json* friends = save.find("friend");
    if (!friends) return;
    GameManager& game = *GameManager::getInstance();
    game.friendLimit = bounded::amount(friends->getInt("max"));
    game.friendDailyStamina = bounded::amount(friends->getInt("daily_stamina"));
    game.friendAcceptStamina = bounded::amount(friends->getInt("accept_stamina"));
    game.robotStaminaCd = bounded::amount(friends->getInt("npc_stamina_cd"));
    // Gives the cooldown above its starting point, since it is a number of seconds: 300 read at
    // uptime 50 are over at 350.
    game.robotStaminaCdTime = static_cast<int>(Clock::uptime());
}

void save::readContests(const Json& save)
{
    ContestData& contests = GameManager::getInstance()->contestData;
    contests.voteCount = bounded::amount(save.getInt("daily_vote"));
    // An id, so it is taken as it comes and not bounded like the counts.
    contests.voteContestId = save.getInt("last_vote_competition");
    // Entries are only added below, so those of an earlier save have to go first.
    contests.clearContestUsedDressData();
    forEachId(save.get("com_used"),
              [&](int item, const Json& contest) { contests.addContestUsedDressData(item, contest.asInt()); });
}
