/*
 * Checks how achievements climb from step to step, without screens or a server. The tests add
 * progress for one type, play the server's part by passing lists of received ids, and look at the
 * state of the current step and at the lists of what can be shown or claimed.
 */
#include "tests/support/World.h"

#include "Classes/game/util/tasks/AchievementManager.h"
#include "config/tables/Tasks.h"

namespace {

constexpr int Shopping = 58, Accessories = 32;

class AchievementModel : public World {
protected:
    AchievementModel()
    {
        addDress({.Key = "400001"});
        build();
        // Type 58 climbs through 101, 102 and 103 at 2, 5 and 9. 201 is a second climb for the
        // same type, and 401 has a type that isn't a number.
        tables.set<AchievementTemplate>(
            {{.Key = "101", .Para1 = "58", .Para2 = "2", .RewardId = 50121, .RewardNum = 1},
             {.Key = "102", .Para1 = "58", .Para2 = "5", .RewardId = 400001, .RewardNum = 1},
             {.Key = "103", .Para1 = "58", .Para2 = "9"},
             {.Key = "201", .Para1 = "58", .Para2 = "1"},
             {.Key = "301", .Para1 = "32", .Para2 = "1"},
             {.Key = "401", .Para1 = "nothing", .Para2 = "1"}});
        // World doesn't destroy this manager, so an empty list puts it back to the first steps.
        manager.restoreDataAndSetDataByServer({});
    }
    AchievementState stateAfter(int amount)
    {
        manager.addAchievementPlane(Shopping, amount);
        return shopping().state;
    }
    AchievementObj& shopping() { return *manager.getAchievementObjByType(Shopping); }

    AchievementManager& manager = *AchievementManager::getInstance();
};

} // namespace

TEST_F(AchievementModel, GoOnBehindWhatWasReceived)
{
    EXPECT_EQ(shopping().id, 101) << "of two climbs for the same thing the first counts";
    // The order of the ids matters: 102 comes before its turn and 101 then leads only to 102. In
    // the right order the climb ends at 103, its last step, and stays there.
    manager.restoreDataAndSetDataByServer({102, 101});
    EXPECT_EQ(shopping().id, 102) << "nobody skips a step";
    manager.restoreDataAndSetDataByServer({101, 102, 103});
    EXPECT_EQ(shopping().id, 103);
    EXPECT_EQ(stateAfter(50), AchievementState::Finished);
}

TEST_F(AchievementModel, AreCelebratedOnce)
{
    EXPECT_EQ(stateAfter(1), AchievementState::InProgress);
    // 1 + 5 = 6 passes the targets 2 and 5 at once, so two steps are shown.
    EXPECT_EQ(stateAfter(5), AchievementState::NewlyDone);
    EXPECT_THAT(manager.getAllCanShowAchievement(), ElementsAre(101, 102));
    for (const int step : {101, 102}) manager.updateAchievementStateNewDoneToDone(step);
    EXPECT_THAT(manager.getAllCanShowAchievement(), IsEmpty());
    // Back at 1 the step is open again; at 6 it is Done and no longer NewlyDone, as it has been
    // shown before.
    EXPECT_EQ(stateAfter(-5), AchievementState::InProgress);
    EXPECT_EQ(stateAfter(5), AchievementState::Done);

    // Also after another login.
    manager.restoreDataAndSetDataByServer({});
    stateAfter(6);
    EXPECT_THAT(manager.getAllCanShowAchievement(), IsEmpty());
}

TEST_F(AchievementModel, BringAllTheirRewardsInOneClaim)
{
    // The server's word makes the step claimable by itself, but it doesn't enter the list of what
    // can be received.
    manager.setEnforceCompleted({101});
    EXPECT_EQ(shopping().getStatus(), AchievementObj::Claimable) << "the server says so";
    EXPECT_THAT(manager.getAllCanReceiveAchievements(), IsEmpty());
    EXPECT_FALSE(manager.isHaveCanRewardAchievementTask());

    stateAfter(6);
    // The second step brings the first accessory.
    const AchievementManager::Ids all = manager.getAllCanReceiveAchievements();
    // 6 is enough for 101 and 102 but not for 103. The reward of 102 is item 400001, an accessory,
    // so 301 can be claimed along with it before any accessory is counted.
    EXPECT_THAT(all, ElementsAre(101, 102, 301));
    EXPECT_EQ(shopping().id, 101) << "nothing is claimed yet";

    manager.addAchievementPlane(Accessories, 1);
    manager.setAchievementsGeted(all);
    EXPECT_EQ(shopping().id, 103);
    EXPECT_EQ(shopping().getStatus(), AchievementObj::Open);
    EXPECT_EQ(manager.getAchievementObjByType(Accessories)->getStatus(), AchievementObj::AllClaimed);
}
