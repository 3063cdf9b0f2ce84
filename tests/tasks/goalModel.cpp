/*
 * Checks the achievements, the first week's goals and the limited tasks in the game's managers,
 * without opening their dialogs. Levels are scripted on the server, cleared by request and counted
 * by the game from the reply, while the server counts for itself. A new login then replaces the
 * game's figures by the server's, and both must agree. Requests are answered during wait(), so a
 * result may be read only after it, and the codes of noted replies gather in order in `codes`.
 */
#include "tests/support/Home.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"

#include <sstream>

namespace {

using Goal = DailyGoalTaskManager::Task;

constexpr int Day = 24 * 3600;
// Levels, not goals, although goals 101 to 103 share the numbers.
constexpr int OpensTheWeek = 101, OpensATask = 103;

// A player who has just come to the lane, and plays.
class Goals : public Home {
protected:
    Goals() { logIn(); }

    // Also used in the middle of a test, to drop what the game has counted and keep only what the
    // server knows. The clock is set before the save is read, because goals and limited tasks
    // depend on the time.
    void logIn()
    {
        PBase::logout();
        ScheduleManager::getInstance()->setServerTime(static_cast<int>(servers.game.now()),
                                                      static_cast<int>(Clock::uptime()));
        NetworkDataHelper::getSave(
            [](int, const Json* data) { NetworkDataHelper::parseSaveInHttpResponse(data->find("save")); });
        wait();
    }
    void play(int level, int rank = outside::S)
    {
        // The outcome has to be in the server's script before the clear is sent, since the reply
        // is made from it.
        servers.game.change([&](outside::World& world) { world.scripts[level].push_back({.total = 1, .rank = rank}); });
        NetworkDataHelper::stageClear(level, {}, [level](int, const Json* data) {
            LevelResultRecord result{.levelId = level};
            NetworkDataHelper::parseLevelResult(data, result);
            handleStageClearData(ClearRoad::Played, result);
        });
        wait();
    }
    // New ones, of which the server knows as well.
    void findClothes()
    {
        for (const int id : {320001, 320002, 320003}) {
            servers.game.change([&](outside::World& world) {
                outside::Player& player = world.players.at(ann.code);
                ++player.items[id];
                // When the clothes are found a second time, try_emplace leaves the first date
                // alone, so they don't become new again.
                player.firstTimes.try_emplace(id, servers.game.now());
            });
            ItemDataManager::getInstance()->changeItemCount(id, 1);
        }
    }
    outside::Player known() { return servers.game.snapshot().players.at(ann.code); }

    // Everything that counts, and how far it is.
    static std::string standing()
    {
        std::ostringstream text;
        for (const auto& [type, record] : AchievementManager::getInstance()->achievements())
            text << record.id << ':' << record.progress << ' ';
        // Goals and tasks that don't exist are left out, so one that appears or vanishes changes
        // the text too. The end time is in it to show a limited task that was started anew.
        for (int id = 101; id <= 103; ++id)
            if (const Goal* goal = DailyGoalTaskManager::getInstance()->getTaskById(id))
                text << id << ':' << goal->progress << '/' << goal->state << ' ';
        for (int id = 1; id <= 3; ++id)
            if (const LimitTaskData* task = LimitTaskModel::getInstance()->getTaskById(id))
                text << id << ':' << task->progress << '/' << task->endTime << ' ';
        return text.str();
    }
    static DailyGoalTaskManager& week() { return *DailyGoalTaskManager::getInstance(); }
};

} // namespace

TEST_F(Goals, AreTheSameForGameAndServer)
{
    play(OpensTheWeek);
    play(101, outside::F);
    play(102);
    play(OpensATask);
    const std::string played = standing();
    EXPECT_EQ(AchievementManager::getInstance()->getAchievementObjByType(TaskType::FailedLevels)->progress, 1);
    EXPECT_TRUE(LimitTaskModel::getInstance()->getTaskById(1)->isReached());
    logIn();
    EXPECT_EQ(standing(), played);

    // What can be claimed here is given there.
    const auto steps = AchievementManager::getInstance()->getAllCanReceiveAchievements();
    EXPECT_THAT(steps, ElementsAre(101, 201, 301));
    NetworkDataHelper::getAchievementReward(steps, [&](int code, const Json* data) {
        codes.push_back(code);
        EXPECT_EQ(data->find("id_success")->size(), 3);
        // Marked as received only with the reply, which must list all three steps.
        AchievementManager::getInstance()->setAchievementsGeted(steps);
    });
    wait();
    NetworkDataHelper::getAchievementReward(steps, note());
    // Counted after the first claim has paid. The second one is refused with code 1, so the 5 more
    // diamonds can only come from the limited task.
    const int diamonds = ItemDataManager::getInstance()->getItemCountById(ItemId::Diamonds);
    LimitTaskModel::getInstance()->sendGetTaskRewardReq(1);
    wait();
    EXPECT_THAT(codes, ElementsAre(0, 1)) << "once";
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(ItemId::Diamonds), diamonds + 5);
    EXPECT_EQ(LimitTaskModel::getInstance()->hasLimitTask(), 0);
    const std::string claimed = standing();
    logIn();
    EXPECT_EQ(standing(), claimed);
}

TEST_F(Goals, OfTheFirstWeekComeDayByDay)
{
    int notices = 0;
    // Counts only the notices that carry a 2. The listener writes to a local variable and so has
    // to be removed before the test returns.
    const Ref<EventListener> listener =
        Events::get().on("EVENT_SHOW_TOPTPIPS", [&](Event& event) { notices += event.valueOr(0) == 2; });
    EXPECT_FALSE(week().isOpen());
    // Cleared while the week is still closed. Opening it must find this level again, which
    // finishes two goals at once and gives two notices.
    play(102);
    play(OpensTheWeek);
    EXPECT_TRUE(week().isOpen());
    EXPECT_EQ(week().getCurDay(), 1);
    EXPECT_EQ(week().getTaskById(101)->state, Goal::Done) << "its level was cleared before";
    EXPECT_EQ(week().getTaskById(103)->state, Goal::Done);
    EXPECT_EQ(notices, 2);
    EXPECT_THAT(known().goals, ElementsAre(std::pair(101, 0), std::pair(103, 0)));
    EXPECT_THAT(GameQuestions::get().openDailyGoals(TaskType::NewClothes), ElementsAre(102));

    findClothes();
    // Reported means that the game has told the server but has no answer yet; after wait() the
    // goal can be claimed.
    EXPECT_EQ(week().getTaskById(102)->state, Goal::Reported);
    wait();
    EXPECT_THAT(week().getCanRewardTaskByDay(1), ElementsAre(101, 102, 103));

    // The day itself is the last reward.
    const auto claim = [&](int goal) {
        NetworkDataHelper::getDailyGoalReward(goal, note());
        wait();
    };
    // Goal 100 stands for day 1 as a whole. It is reported here before the day's three goals are
    // claimed, so the server refuses its reward, and it has to be reported again further down.
    week().onSetDailyGoalDoneReq({100}, {1});
    wait();
    for (const int id : {101, 102, 103, 100}) claim(id);
    EXPECT_THAT(codes, ElementsAre(0, 0, 0, 1)) << "too early";
    logIn();
    findClothes();
    EXPECT_THAT(week().getCanRewardTaskByDay(1), ElementsAre(100)) << "what was claimed isn't reached again";
    week().onSetDailyGoalDoneReq({100}, {1});
    wait();
    claim(100);
    EXPECT_EQ(codes.back(), 0);
    week().onSetDailyGoalDoneReq({101}, {});
    wait();
    EXPECT_EQ(week().getServerTaskState(101), Goal::Claimed) << "late news takes nothing back";
    EXPECT_THAT(week().getCanRewardTaskByDay(0), IsEmpty()) << "a day without goals";

    // The next day begins while the game runs.
    ScheduleManager::getInstance()->startBackgroundUpdate();
    EXPECT_EQ(week().getTaskById(201), nullptr);
    Clock::advance(Day);
    // Nothing calls refresh() here: the background update has to notice the new day by itself.
    player.step(13);
    EXPECT_EQ(week().getCurDay(), 2);
    EXPECT_NE(week().getTaskById(203), nullptr);

    // Far beyond the week. The goals must be gone and nothing may be left to claim.
    Clock::advance(8 * Day);
    week().refresh();
    EXPECT_FALSE(week().isOpen());
    EXPECT_EQ(week().getTaskById(201), nullptr);
    EXPECT_EQ(week().cheakAllTaskStatusAndGetCanGetRewardCount(), 0);
    Events::get().remove(listener);
}
