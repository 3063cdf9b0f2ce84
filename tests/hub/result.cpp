/*
 * Follows the scene that shows the result of a level, from the score through stars and rewards to
 * the buttons. A record comes from play(), which asks the server, or is written by hand. show()
 * opens the scene with it and keeps the pointer that reach(), percentage() and picture() then
 * read, so it has to come first. The tests tap at different paces, or not at all, and compare the
 * stage, the bars and what is on the screen.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/rating/Rating.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/nodes/ProgressNode.h"
#include "events/TransformationActivityModel.h"
#include "outside/LocalServers.h"
#include "outside/server/GameServer.h"
#include "tests/support/Journey.h"
#include "tests/support/OnScreen.h"

#include <sstream>

namespace {

// A tap here hurries the scene on, and leaves it once the buttons have been there for a moment.
const Vec2 Beside{40, 700};
constexpr auto WheelOffer = "912103"; // its title

class SecondResult : public Journey {
protected:
    using Journey::Journey;

    // She plays the level, and the server says how it went.
    LevelResultRecord play(int level, outside::LevelScript script)
    {
        // The script must be in place before the request below, as the server takes its answer
        // from it.
        servers.game.change([&](outside::World& world) { world.scripts[level].push_back(script); });
        LevelResultRecord result{.levelId = level, .outfit = ClothesSet::getDefaultSet()};
        bool answered = false;
        NetworkDataHelper::stageClear(level, result.outfit, [&](int code, const Json* data) {
            // An answer counts only if the code is 0 and the record can be read. It is then
            // applied to the state of the game, as after a real round, before any scene shows it.
            answered = code == 0 && NetworkDataHelper::parseLevelResult(data, result);
            if (answered) handleStageClearData(ClearRoad::Played, result);
        });
        EXPECT_TRUE(player.waitUntil([&] { return answered; }));
        return result;
    }
    static LevelResultRecord withPoints(LevelResultRecord result, int level, std::vector<int> points)
    {
        // Deals the points out in turn and begins again when they run out: 12 and 7 over five
        // parameters give 12, 7, 12, 7, 12. A single value goes to all of them, and the list must
        // not be empty.
        for (const std::string& name : TaskConfigHelper::getTaskParameterList(level)) {
            result.score.points[name] = points.front();
            std::ranges::rotate(points, points.begin() + 1);
        }
        return result;
    }
    Rating* show(const LevelResultRecord& result)
    {
        return scene = dynamic_cast<Rating*>(
                   open(GameNumber::Rating, RatingCommand::create(std::make_shared<const LevelResultRecord>(result))));
    }
    // She waits for that act, and closes what gets in its way. An impatient player taps all the while.
    bool reach(Rating::Stage stage, double tapsEvery = 0)
    {
        // Stops after 400 looks, which is 80 seconds at the usual 0.2. The stage has to match
        // exactly, so one that is passed between two looks is missed.
        for (int i = 0; i < 400 && scene->stage() != stage; ++i) {
            player.wait(tapsEvery > 0 ? tapsEvery : 0.2);
            // A new level, the advice and the wheel offer hold the scene up until they are closed,
            // so even a patient player taps then.
            const bool isHeldUp = player.find("levelup_layer") || player.find("info_scroll_rect") ||
                                  player.sees(TextHelper::translateEntryById(WheelOffer));
            // The stage is looked at again after the wait, because a tap now would push the scene
            // past the act that was just reached.
            if (scene->stage() != stage && (tapsEvery > 0 || isHeldUp)) player.tap(Vec2{10, 10});
        }
        return scene->stage() == stage;
    }
    float percentage(const char* parent, int tag) const
    {
        const Node* group = scene->sceneJson()->findByName(parent);
        const auto* bar = dynamic_cast<const ProgressNode*>(group->childByTag(tag));
        // Rounded to whole percents so that the tests can compare for equality. -1 says that there
        // is no bar under the tag, while the parent has to exist.
        return bar ? std::round(bar->percentage()) : -1;
    }
    // All that stands still on the screen: texts, bars, and which of the named parts are there.
    std::string picture() const
    {
        // One string holds it all, so that two runs can be compared at once. A part that isn't
        // there adds nothing, which makes its absence a difference too.
        std::ostringstream text;
        for (const std::string& line : player.texts()) text << line << '|';
        for (const char* name : {"rating_S", "rating_F", "result_digits", "rating_s_star_layer", "result_fail_txt",
                                 "rating_star001", "rating_star003", "rating_pop_fail_txt", "bg_bottle", "bg_score",
                                 "bar005_layer", "reward_exp_layer", "reward_arrow", "EXP_PROGRESS_NAME"})
            if (const Node* node = player.find(name)) {
                // int{} has the opacity written as a number, since a byte would go out as a
                // character.
                text << name << Player::middleOf(node).y << ' ' << node->scaleX() << ' ' << int{node->opacity()};
                if (const auto* bar = dynamic_cast<const ProgressNode*>(node)) text << ' ' << bar->percentage();
            }
        for (int tag = 3002; tag <= 3005; ++tag) text << ' ' << percentage("score_area_layer", tag);
        for (const int tag : {4001, 5001, 6001}) text << ' ' << percentage("bar001_layer", tag);
        return text.str();
    }

    Rating* scene = nullptr;
};

TEST_F(SecondResult, EndsAlikeHoweverSheTaps)
{
    arrive({.items = {{ItemId::Stamina, 30}}});
    for (const auto& [rank, total] : {std::pair{outside::F, 20000},
                                      {outside::C, 70000},
                                      {outside::B, 110000},
                                      {outside::A, 150000},
                                      {outside::S, 260000}}) {
        const outside::Items drops{{1002801, 2}, {1002802, 1}, {1102801, 3}, {1102802, 1}, {1002803, 12}};
        // The points fall from one parameter to the next so that the bars differ: a total of 20000
        // gives 6666, 5000, 4000, 3333 and 1000.
        LevelResultRecord result = withPoints(play(101, {.total = total, .rank = rank, .items = drops}), 101,
                                              {total / 3, total / 4, total / 5, total / 6, total / 20});
        // Takes away a new level, whose celebration would come between the acts compared here.
        result.newMaxStamina = -1;
        const std::string name = Scorer::rankToString(result.score.rank);
        SCOPED_TRACE(name);
        std::string score, rewards;
        // The run without taps has to be first, because it stores the pictures that the two others
        // are held against. Rank A gets a slow 1.9, so that its taps fall at other moments than
        // those of the other ranks.
        for (const double tapsEvery : {0., 0.1, rank == outside::A ? 1.9 : 0.7}) {
            show(result);
            ASSERT_TRUE(reach(Rating::StarPause, tapsEvery));
            // Lets the last movement end, as picture() also notes heights, scales and opacity.
            player.wait(0.6);
            if (tapsEvery == 0) {
                score = picture();
                player.takePicture("rating-score-" + name);
                EXPECT_TRUE(player.sees(std::to_string(total)));
            }
            EXPECT_EQ(picture(), score);
            ASSERT_TRUE(reach(Rating::RewardPause, tapsEvery));
            player.wait(1.2);
            if (tapsEvery == 0) {
                rewards = picture();
                player.takePicture("rating-rewards-" + name);
                EXPECT_TRUE(player.find("reward_arrow"));
            }
            EXPECT_EQ(picture(), rewards);
            backToMap();
        }
    }
    expectBooksStayBalanced();
}

TEST_F(SecondResult, FillsBarsByLayersAndBands)
{
    struct Case {
        ScoreRank rank;
        int total, points;
        std::array<float, 3> layers;
        std::array<float, 4> bands; // -1: there is none
    };
    arrive();
    // Level 101 asks for 57000, 102000, 141000 and 174000.
    for (const Case& one : {Case{ScoreRank::F, 22800, 25000, {250, -1, -1}, {40, -1, -1, -1}},
                            Case{ScoreRank::C, 79500, 30000, {100, -1, -1}, {100, 50, -1, -1}},
                            Case{ScoreRank::A, 141000, 45000, {100, 50, -1}, {100, 100, 100, 0}},
                            Case{ScoreRank::S, 400000, 95000, {100, 100, 100}, {100, 100, 100, 100}}}) {
        show(withPoints({.levelId = 101, .score = {.total = one.total, .rank = one.rank}}, 101, {one.points}));
        // One tap ends the filling, so the bars can be read at their final values without a wait.
        player.tap(Beside);
        // 30000 points fill one layer, 45000 one and a half, and 95000 all three. Under rank F
        // there is a single layer that isn't held to 100: 25000 reads as 250.
        for (int layer = 0; layer < 3; ++layer)
            EXPECT_EQ(percentage("bar001_layer", 4001 + layer * 1000), one.layers[layer]) << one.points;
        // A band shows the way from one asked score to the next. 22800 of 57000 is 40, and 79500
        // is 22500 into the 45000 between 57000 and 102000, so 50. At exactly 141000 the third
        // band is full and the fourth begins at 0.
        for (int band = 0; band < 4; ++band)
            EXPECT_EQ(percentage("score_area_layer", 3002 + band), one.bands[band]) << one.total;
        backToMap();
    }
    // The second band of this level begins and ends at the same score, so there is no share to
    // work out.
    show({.levelId = 777, .score = {.total = 5, .rank = ScoreRank::C}});
    player.tap(Beside);
    EXPECT_EQ(percentage("score_area_layer", 3003), 100) << "a band without width is full";
}

TEST_F(SecondResult, CelebratesALevelThenSharesAndTriesAgain)
{
    arrive({.items = {{ItemId::Experience, 15}}, .cleared = 101});
    const LevelResultRecord result = withPoints(play(101, {.total = 150000, .rank = outside::A}), 101, {30000});
    // A value above 0 is what marks a new level in the record, and without it the act awaited
    // below would never come.
    ASSERT_GT(result.newMaxStamina, 0);
    show(result);
    ASSERT_TRUE(reach(Rating::LevelUp, 0.3));
    const auto* bar = dynamic_cast<const ProgressNode*>(scene->sceneJson()->findByName("EXP_PROGRESS_NAME"));
    EXPECT_NEAR(bar->percentage(), 100 * 10 / 30., 0.1) << "what this result has brought";
    player.wait(1.5);
    player.takePicture("rating-level-up");
    ASSERT_TRUE(reach(Rating::Buttons));
    // Comes at the very moment the buttons appear, and must not leave the scene. Other tests wait
    // 0.4 first, and there the same tap does.
    player.tap(Beside);
    player.wait(0.5);
    ASSERT_EQ(shown(), GameNumber::Rating) << "not before the buttons are there";
    player.takePicture("rating-buttons");

    tap("share_button", 1);
    ASSERT_TRUE(scene->getShareLayer());
    EXPECT_FALSE(player.find("rating_comment"));
    // The back key has to close the share layer alone and bring the comment back, with the result
    // still open beneath it.
    player.pressBack();
    player.wait(1);
    EXPECT_TRUE(player.find("rating_comment"));
    // Trying again leads to the room, where she dresses for the level.
    tap("button_10100", 0);
    EXPECT_TRUE(reaches(GameNumber::Room));
    expectBooksBalance();
}

// The second weak result of level 203 opens its package.
TEST_F(SecondResult, CountsOnceForAPackageAndAdvisesAfterIt)
{
    arrive();
    const LevelResultRecord result = withPoints(play(203, {.total = 60000, .rank = outside::C}), 203, {12000});
    show(result);
    // The first showing is taken past the rewards' beginning to be sure that nothing is sent for a
    // single weak result.
    ASSERT_TRUE(reach(Rating::RewardPause, 0.05));
    EXPECT_EQ(sent("/giftactivate"), 0u);
    backToMap();

    // The same record shown again counts as the second weak result. The fault makes its first
    // request fail.
    servers.game.listener().addFault({.path = "/giftactivate", .status = 500});
    show(result);
    ASSERT_TRUE(reach(Rating::Rewards, 0.3));
    player.tap(Beside);
    player.wait(1);
    EXPECT_EQ(sent("/giftactivate"), 1u);
    // The advice has to wait behind the offer of the package, and comes once the back key has
    // closed that.
    EXPECT_FALSE(player.find("info_scroll_rect"));
    player.pressBack();
    EXPECT_TRUE(player.waitFor("info_scroll_rect", 3));
    EXPECT_TRUE(reach(Rating::Buttons));
    // The second request is the repeat of the failed one. It may take a while, hence the 35
    // seconds, and the server must end up with one package and not two.
    EXPECT_TRUE(player.waitUntil([this] { return sent("/giftactivate") == 2; }, 35)) << "or it is offered but not sold";
    onServer([](outside::Player& her) { EXPECT_EQ(her.activePackages.size(), 1u); });
}

TEST_F(SecondResult, LeadsIntoTheFinaleUnlessSheFailed)
{
    arrive();
    for (const auto& [rank, next] :
         {std::pair{ScoreRank::F, GameNumber::ChapterMap}, {ScoreRank::B, GameNumber::Dialogue}}) {
        show({.levelId = 104, .score = {.total = 100, .rank = rank}});
        ASSERT_TRUE(reach(Rating::Buttons, 0.3));
        // A tap too soon after the buttons appear is ignored, see the test of the new level.
        player.wait(0.4);
        player.tap(Beside);
        EXPECT_TRUE(reaches(next));
    }
}

TEST_F(SecondResult, OfAWorldBossHasNoStarsAndAsksForTheWayBack)
{
    arrive();
    // The record says F, yet the scene has to treat it as the best: the last band is full and the
    // comment is there.
    show({.levelId = 9000001, .score = {.total = 88000, .rank = ScoreRank::F}});
    player.tap(Beside);
    // A single tap passes over the stars to the rewards.
    EXPECT_EQ(scene->stage(), Rating::RewardPause);
    EXPECT_EQ(percentage("score_area_layer", 3005), 100);
    ASSERT_TRUE(reach(Rating::Buttons));
    player.wait(0.4);
    EXPECT_TRUE(player.find("rating_comment")) << "it counts as the best rank";
    EXPECT_FALSE(player.find("rating_S"));
    player.tap(Beside);
    // The way back needs the state of the boss, so the tap sends one request for it.
    EXPECT_TRUE(player.waitUntil([this] { return sent("/getbossinfo") == 1; }));
}

TEST_F(SecondResult, OfAMakeoverWaitsForHerAndListsItsRewards)
{
    arrive();
    // The theme decides how many parameters there are, so the third bar is expected below and the
    // fourth is not.
    TransformationActivityModel::getInstance()->curThemes = 202; // three parameters
    LevelResultRecord result{.score = {.total = 90000, .additions = 700, .rank = ScoreRank::S}, .eventType = 24};
    result.outfit = ClothesSet::getDefaultSet();
    result.rewardItems = {{1002801, 2, false}};
    show(withPoints(result, 202, {30000}));
    ASSERT_TRUE(reach(Rating::StarPause));
    // Other results go on from here by themselves. This one must still stand at the same act after
    // six seconds and move only when she taps.
    player.wait(6);
    player.takePicture("rating-makeover");
    EXPECT_EQ(scene->stage(), Rating::StarPause);
    // The 700 are the additions of the record, filled into the text.
    EXPECT_TRUE(player.sees(TextHelper::fillIn("2599", {{"<count>", "700"}})));
    EXPECT_TRUE(player.find("bar003_layer"));
    EXPECT_FALSE(player.find("bar004_layer"));
    // The tap that ends the waiting brings up the list of rewards.
    player.tap(Beside);
    EXPECT_TRUE(player.waitFor("item_detail", 2));
    ASSERT_TRUE(reach(Rating::Buttons, 1));
    player.wait(1);
    EXPECT_FALSE(player.find("share_button"));
    player.tap(Beside);
    EXPECT_TRUE(reaches(GameNumber::ChapterMap));
}

class WideSecondResult : public SecondResult {
protected:
    // Wide for its height, to see whether the parts at the sides still fit.
    WideSecondResult() : SecondResult({1022, 1363}) {}
};

TEST_F(WideSecondResult, WithoutALevelGoesFromANewLevelStraightToTheButtons)
{
    arrive();
    // There is no level in this record, but a new maximum of stamina, so the new level is
    // celebrated all the same.
    show({.score = {.total = 1234, .rank = ScoreRank::B}, .newMaxStamina = 32});
    EXPECT_TRUE(player.sees("Duriv'i Roraro"));
    ASSERT_TRUE(reach(Rating::Rewards, 0.3));
    player.tap(Beside);
    // With the celebration behind her, one tap at the rewards has to end at the buttons, with no
    // further pause between.
    EXPECT_EQ(scene->stage(), Rating::Buttons);
    player.wait(0.5);
    player.takePicture("rating-wide");
    for (const char* name : {"share_button", "rating_S", "bg_reward"})
        EXPECT_TRUE(isOnScreen(player.find(name))) << name;
}

} // namespace
