/*
 * Plays the achievement screen against the local servers. Each test arrives with a prepared
 * account, opens the list by its button or through a notice, and compares what is on the screen
 * with the client's model and the items. The cases are claiming one by one and all at once,
 * returning from the store, and a claim that the player calls off or the server refuses.
 */
#include "tests/tasks/TaskJourney.h"

#include "Classes/game/util/tasks/AchievementManager.h"
#include "tests/support/OnScreen.h"

namespace {

const std::string Claim = buttonName(10002);
// The types of the climbs, which are also the ends of the row names.
enum { StoryLevels = 11, Failures = 16, Dresses = 26, SignIns = 54 };

std::string row(int type) { return "achievement_entry_layer_" + std::to_string(type); }
const AchievementObj& climb(int type) { return *AchievementManager::getInstance()->getAchievementObjByType(type); }

class Achievements : public TaskJourney {
protected:
    void openAchievements()
    {
        player.tap("achievement_button");
        ASSERT_TRUE(reaches(GameNumber::Achievement));
        player.wait(1);
    }
};

TEST_F(Achievements, ANoticeLeadsToItsStepAndAllAreClaimedAtOnce)
{
    // One dress is missing for the first step of its climb, and the sign-ins bring it.
    arrive({.items = {{320001, 1}}, .cleared = 204, .prepare = [](outside::Player& known) {
                // 20 sign-ins make that step claimable. The dress is taken out of both the items
                // and the record of first times, which leaves the climb for dresses at 3.
                known.counters["sign_cnt"] = 20;
                known.items.erase(320000), known.firstTimes.erase(320000);
            }});
    ASSERT_EQ(climb(Dresses).progress, 3);
    map()->showCongratNoticeDialog({{CongratNoticeType::Achievement, 801}}, 0);
    player.wait(1);
    player.tap("button_40021");
    ASSERT_TRUE(reaches(GameNumber::Achievement));
    player.wait(1);
    player.takePicture("tasks-achievements");
    ASSERT_TRUE(isOnScreen(player.find(row(SignIns))));

    const int diamonds = count(ItemId::Diamonds);
    // Remembered to show below that claiming doesn't move the row.
    const float place = Player::middleOf(player.find(row(SignIns))).y;
    expectCountsOnce("/getachievereward", [this] { tapIn(row(SignIns), Claim); });
    takeRewards();
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 10);
    EXPECT_TRUE(player.sees("Sign in on 20 days."));

    // Claims everything else in one go. The sign-ins have just brought the missing dress, so its
    // climb moves on to 402 as well.
    player.tap("click_collection_btn");
    takeRewards();
    player.takePicture("tasks-achievements-claimed");
    EXPECT_EQ(count(322303), 1);
    EXPECT_EQ(climb(Dresses).id, 402);
    EXPECT_EQ(climb(StoryLevels).id, 103);
    EXPECT_TRUE(partOf(row(SignIns), "achievement_reward_claimed"));
    EXPECT_FALSE(partOf(row(SignIns), Claim));
    EXPECT_EQ(Player::middleOf(player.find(row(SignIns))).y, place);

    // Nothing is left to claim, so this tap brings only a message.
    player.tap("click_collection_btn");
    EXPECT_TRUE(says("401020"));
    expectBooksBalance();
    // Coming back shows that the progress didn't live in the client alone.
    comeAgain();
    EXPECT_EQ(climb(Dresses).id, 402);
    EXPECT_FALSE(isMarked("achievement_button"));
}

TEST_F(Achievements, TheListStaysWhereItIsWhileSheVisitsTheStore)
{
    arrive();
    openAchievements();
    player.drag(Vec2{384, 400}, Vec2{384, 900}, 1);
    player.wait(1);
    // The texts on the screen stand for the scroll position. A set also gives them sorted, as
    // set_difference needs them.
    const auto names = [this] {
        std::vector<std::string> titles = player.texts();
        return std::set(titles.begin(), titles.end());
    };
    const std::set<std::string> before = names();
    player.tap("diamond_add");
    ASSERT_TRUE(reaches(GameNumber::IapStore));
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::Achievement));
    player.wait(1);
    std::vector<std::string> gone;
    std::ranges::set_difference(before, names(), std::back_inserter(gone));
    // With 20 different texts, 20 / 3 is 6, so up to 5 may be gone.
    EXPECT_LT(gone.size(), before.size() / 3) << "the same rows, but for those at the edges";
}

TEST_F(Achievements, StaminaAsksFirstAndARefusalChangesNothing)
{
    // Stamina begins at 994 of at most 999, and one failure makes the first step of that climb
    // claimable.
    arrive({.items = {{ItemId::Stamina, MostStamina - 5}}, .cleared = 102, .prepare = [](outside::Player& known) {
                known.counters["f_cnt"] = 1;
            }});
    EXPECT_TRUE(isMarked("achievement_button"));
    openAchievements();
    tapIn(row(StoryLevels), Claim); // not reached
    tapIn(row(Failures), Claim);
    player.wait(0.8);
    // Closing the question must leave the server unasked, as the count of requests shows.
    player.tap("title_close");
    player.wait(0.8);
    EXPECT_EQ(sent("/getachievereward"), 0);

    // The server now holds the step as claimed while the client still offers it, so the confirmed
    // claim is refused. Step and stamina must stay as they were.
    onServer([](outside::Player& known) { known.achievements.insert(301); });
    tapIn(row(Failures), Claim);
    player.wait(0.8);
    player.tap("button_001");
    EXPECT_TRUE(says("2201"));
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    EXPECT_EQ(climb(Failures).id, 301);
    EXPECT_EQ(count(ItemId::Stamina), MostStamina - 5);
}

} // namespace
