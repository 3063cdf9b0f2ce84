/*
 * Drives the result screen of a level with records built by hand, so no level has to be played
 * first. Taps or the back key lead it from the score through the rewards to the buttons and then
 * away, and `stage()` tells how far it has come. The waits between taps let each step finish, so
 * they belong to the sequence. Other tests leave early, try again, share, change the screen's
 * shape, or look at the words for failures and the package that poor results open.
 */
#include "Classes/game/scene/rating/RatingComment.h"
#include "Classes/game/scene/rating/RatingNewScene.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "tests/level/Levels.h"
#include "tests/support/OnScreen.h"

namespace {

// A lambda fills the set so that it can stay const. An item's slot is its id divided by 10000:
// 320007 goes to slot 32.
const ClothesSet outfit = [] {
    ClothesSet set("");
    for (const int item : {310002, 320007, 380001}) set.setItem(static_cast<DressType>(item / 10000), item);
    return set;
}();

// All parameters of the level have the same points.
LevelResultRecord resultOf(int level, ScoreRank rank, int points)
{
    LevelResultRecord result{.levelId = level, .outfit = outfit, .expGained = 10, .gold = 200};
    result.score.rank = rank;
    // The total is the points times the number of parameters: level 101 has five, so 42000 each
    // make 210000. The names come from the level tables, which have to be loaded by the time this
    // is called.
    for (const std::string& name : TaskConfigHelper::getTaskParameterList(level)) {
        result.score.points[name] = points;
        result.score.total += points;
    }
    result.rewardItems = {{320001, 1, true}, {400001, 1, true}};
    if (rank == ScoreRank::F) result.score.failDetail = {.kind = FScoreDetail::Slot, .slot = DressType::Shoes};
    return result;
}

} // namespace

class Result : public Levels {
protected:
    using Levels::Levels;

    // Waits for the scene, so it can follow showResult() directly, and looks it up each time
    // instead of keeping a pointer from one scene to the next.
    RatingNewScene* scene() { return player.waitForScene<RatingNewScene>(); }
    // A star counts if its node exists, whatever it looks like.
    int starsShown() const
    {
        int count = 0;
        for (const char* star : {"star001", "star002", "star003"}) count += player.find(star) != nullptr;
        return count;
    }
    // A corner away from the buttons, so the tap moves the screen on instead of choosing
    // something.
    void tapBeside() { player.tap(Vec2{10, 10}); }
};

// More than twice as tall as it is wide: 1792 / 768 is about 2.33.
class ResultOnTallScreen : public Result {
protected:
    ResultOnTallScreen() : Result({768, 1792}) {}
};
// Close to 4:3, as 1363 / 1022 is about 1.33, which leaves little height for the width.
class ResultOnWideScreen : public Result {
protected:
    ResultOnWideScreen() : Result({1022, 1363}) {}
};

// Watched to its end: the score counts up, the rewards come, and a tap leads on.
TEST_F(Result, ShowsScoreRewardsAndTheWayBack)
{
    showResult(resultOf(101, ScoreRank::S, 42000));
    // Three seconds in which nobody taps, so the score must reach its end and the rewards must
    // come by themselves.
    for (int i = 0; i < 6; ++i) {
        player.takePicture("result_" + std::to_string(i));
        player.wait(0.5);
    }
    EXPECT_EQ(player.read("score_num_label"), "210000");
    EXPECT_EQ(scene()->stage(), RatingNewScene::ShowsRewards);
    EXPECT_TRUE(player.sees("For you!"));
    tapBeside();
    player.wait(1.5);
    player.takePicture("result_buttons");
    EXPECT_EQ(scene()->stage(), RatingNewScene::Done);
    player.tap(Vec2{300, 500});
    EXPECT_TRUE(player.waitUntil([] { return shown() != GameNumber::RatingNewScene; }));
    // The tables decide whether a closing story comes before the map, so they are asked instead of
    // taking one for granted.
    EXPECT_EQ(shown(), TaskConfigHelper::isFinaleExistInTask(101) ? GameNumber::Dialogue : GameNumber::ChapterMap);
}

TEST_F(Result, IsTheSameForThoseWhoTapThroughIt)
{
    struct Case {
        ScoreRank rank;
        int points, stars;
    };
    // Stars go with the rank: a C with 0 points has one, while an F with 12000 has none.
    for (const auto& [rank, points, stars] :
         {Case{ScoreRank::F, 12000, 0}, Case{ScoreRank::C, 0, 1}, Case{ScoreRank::B, 30000, 2},
          Case{ScoreRank::A, 30001, 3}, Case{ScoreRank::S, 95000, 3}}) {
        SCOPED_TRACE(Scorer::rankToString(rank));
        const LevelResultRecord result = resultOf(203, rank, points);
        const int total = result.score.total;
        showResult(result);
        player.wait(0.1);
        tapBeside(); // the score jumps to its end
        EXPECT_EQ(scene()->stage(), RatingNewScene::ShowsRewards);
        EXPECT_EQ(player.read("score_num_label"), std::to_string(total));
        EXPECT_EQ(starsShown(), stars);
        EXPECT_EQ(player.find("rating_pop_fail_txt") != nullptr, rank == ScoreRank::F);
        player.wait(0.5);
        tapBeside(); // the rewards go
        player.wait(0.2);
        // Ranks are ordered from F upwards, so this means F and C. They have one more step, the
        // suggestions, which must be tapped away before the buttons come.
        if (rank <= ScoreRank::C) { // somebody has a hint
            player.wait(0.5);
            player.takePicture("suggestions");
            EXPECT_TRUE(player.find("info_scroll_rect"));
            tapBeside();
            player.wait(0.2);
        }
        EXPECT_EQ(scene()->stage(), RatingNewScene::ShowsButtons);
        tapBeside();
        player.wait(0.6);
        player.takePicture("result_rank_" + Scorer::rankToString(rank));
        ASSERT_EQ(scene()->stage(), RatingNewScene::Done);
        tapBeside();
        EXPECT_TRUE(player.waitUntil([] { return shown() != GameNumber::RatingNewScene; }));
        player.wait(0.5);
    }
}

TEST_F(Result, TheBackKeyDoesWhatATapDoes)
{
    showResult(resultOf(104, ScoreRank::S, 42000));
    player.wait(1); // a key that follows another at once is dropped
    ASSERT_EQ(scene()->stage(), RatingNewScene::ShowsScore);
    player.pressBack();
    EXPECT_EQ(scene()->stage(), RatingNewScene::ShowsRewards);
    // The first press sends the rewards off, and the buttons settle during the next wait; the
    // second press leaves the scene.
    for (int presses = 0; presses < 2; ++presses) {
        player.wait(2);
        player.pressBack();
    }
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::Dialogue; })) << "the end of the story";
}

TEST_F(Result, TheEndOfTheStoryWaitsWhereverSheGoes)
{
    replace<GameNumber::DressStore>();
    for (const GameNumber place : {GameNumber::DressStore, GameNumber::Room}) {
        showResult(resultOf(104, ScoreRank::S, 42000));
        player.wait(0.5);
        // Trying again finds its own way to the room, while the other way out names its scene. The
        // closing story has to survive both and come up on the way back.
        if (place == GameNumber::Room)
            scene()->onRetryButtonClick();
        else
            scene()->openScene(place);
        ASSERT_TRUE(player.waitUntil([=] { return shown() == place; }));
        player.wait(1);
        player.pressBack();
        EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::Dialogue; }));
    }
}

TEST_F(Result, TheStoryEndsBeforeAWayToTheMap)
{
    showResult(resultOf(104, ScoreRank::S, 42000));
    player.wait(0.5);
    // The map itself is asked for here, so the story is put in between: the dialogue comes first,
    // and the back key then leads on to the map.
    scene()->openScene(GameNumber::ChapterMap, ChapterMapCommand::create(ChapterMapCommand::Visit, 2, 0));
    ASSERT_TRUE(player.waitUntil([] { return shown() == GameNumber::Dialogue; }));
    player.wait(1);
    player.pressBack();
    ASSERT_TRUE(player.waitUntil([] { return shown() == GameNumber::ChapterMap; }));
    // An entry beneath the map would mean that going back from it leads to a second one.
    EXPECT_FALSE(SceneManager::getInstance()->lastEntry()) << "there is one map";
}

TEST_F(Result, ARowOfRewardsThatGoesOnSaysSo)
{
    LevelResultRecord result = resultOf(101, ScoreRank::S, 42000);
    // The record brings 200 gold for the level and 120 among its rewards. They share a cell that
    // shows 320, so six entries stay six cells.
    result.rewardItems = {{320001, 1}, {330007, 1}, {360001, 1}, {430001, 1}, {ItemId::Gold, 120}, {480001, 1}};
    showResult(result);
    player.wait(0.1);
    tapBeside();
    player.wait(2);
    player.takePicture("result_many_rewards");
    const auto& cells = player.find("reward_item_icon")->parent()->parent()->children();
    ASSERT_EQ(cells.size(), 6u);
    EXPECT_TRUE(player.sees("320")) << "gold from a bag and from the level is one sum";
    // The fourth cell's position is the right edge of the visible part, so it is cut in the middle
    // and hints that the row goes on.
    EXPECT_FLOAT_EQ(cells[3]->x(), player.find("reward_item_scroll_rect")->contentSize().width) << "half of it is seen";
}

TEST_F(Result, ANewLevelOfThePlayerIsCelebratedFirst)
{
    // The catalogue already holds the state after the clear, so the screen has to work out the old
    // values: level 1, and 30 as the maximum before 32.
    catalogue.setItemCountById(ItemId::Experience, 25);
    catalogue.setItemCountById(ItemId::PlayerLevel, 2);
    catalogue.setItemCountById(ItemId::MaxStamina, 32);
    LevelResultRecord result = resultOf(101, ScoreRank::B, 20000);
    result.newMaxStamina = 32;
    showResult(result);
    player.wait(0.1);
    tapBeside();
    player.wait(1.5);
    player.takePicture("result_level_up");
    ASSERT_TRUE(player.find("levelup_layer"));
    EXPECT_EQ(player.read("level_origin_level_label"), "1");
    EXPECT_EQ(player.read("levelup_layer_stamina_label"), "30");
    // The key may close the celebration only, not the rewards behind it as well.
    player.pressBack();
    player.wait(0.8);
    EXPECT_FALSE(player.find("levelup_layer"));
    EXPECT_TRUE(player.sees("For you!")) << "the rewards are still there";
}

TEST_F(Result, TheNextTryBeginsInTheSameClothes)
{
    showResult(resultOf(101, ScoreRank::B, 20000));
    player.wait(0.1);
    player.tap("rating_bg");
    player.wait(0.5);
    tapBeside();
    player.wait(1.2);
    // 3 is one too few and 4 is exactly enough, which pins the price of a try at this level to 4.
    catalogue.setItemCountById(ItemId::Stamina, 3);
    player.tap("button_10100");
    EXPECT_TRUE(player.seesSoon(TextHelper::getItemNotEnoughFeedback(ItemId::Stamina), 1));
    EXPECT_EQ(shown(), GameNumber::RatingNewScene);
    catalogue.setItemCountById(ItemId::Stamina, 4);
    player.tap("button_10100");
    ASSERT_TRUE(player.waitUntil([] { return shown() == GameNumber::Room; }));
    // The outfit travels in the room's command, so it is checked there.
    const auto* command = commandAs<RoomCommand>(SceneManager::getInstance()->topSceneEntry()->command());
    ASSERT_TRUE(command);
    EXPECT_EQ(command->taskId, 101);
    EXPECT_EQ(command->clothesSet.getItem(DressType::Dress), 320007);
}

TEST_F(Result, AnAdvancedLevelIsTriedAgainAsLongAsTheDayHasRounds)
{
    // With 0 rounds left the button answers with a message, and the scene stays.
    GameManager::getInstance()->summaryData.taskFreePassTimes[10101] = 0;
    showResult(resultOf(10101, ScoreRank::B, 20000));
    player.wait(0.1);
    player.tap("rating_bg");
    player.wait(0.5);
    tapBeside();
    player.wait(1.2);
    player.tap("button_10100");
    EXPECT_TRUE(player.seesSoon(TextHelper::translateEntryById("1166"), 1));
    EXPECT_EQ(shown(), GameNumber::RatingNewScene);
}

TEST_F(Result, IsSharedWithoutItsButtons)
{
    showResult(resultOf(101, ScoreRank::S, 20000));
    player.wait(0.1);
    tapBeside();
    player.wait(0.5);
    tapBeside();
    player.wait(1.2);
    player.tap("share_button");
    player.wait(1);
    player.takePicture("result_share");
    EXPECT_TRUE(scene()->getShareLayer());
    // Closing the share layer has to bring back what was hidden for the picture.
    player.pressBack();
    player.wait(1);
    EXPECT_TRUE(player.find("share_button"));
    EXPECT_TRUE(player.find("rating_comment"));
}

TEST_F(ResultOnTallScreen, FillsIt)
{
    showResult(resultOf(204, ScoreRank::A, 21000));
    // Left alone for three seconds, the screen has come to its rewards, so a single tap is enough
    // to reach the end.
    player.wait(3);
    tapBeside();
    player.wait(1.2);
    player.takePicture("result_tall");
    for (const char* name : {"button_10100", "share_button", "tap_to_continue"})
        EXPECT_TRUE(isOnScreen(player.find(name))) << name;
    EXPECT_EQ(scene()->stage(), RatingNewScene::Done);
}

TEST_F(ResultOnWideScreen, FillsIt)
{
    showResult(resultOf(204, ScoreRank::F, 9000));
    player.wait(3);
    player.takePicture("result_wide");
    EXPECT_TRUE(isOnScreen(player.find("rating_comment")));
}

TEST_F(Result, EveryReasonToFailHasItsWords)
{
    // Each entry fills just the fields that its kind speaks of, such as two slots for TwoSlots.
    const FScoreDetail reasons[] = {
        {.kind = FScoreDetail::NoReason},
        {.kind = FScoreDetail::Slot, .slot = DressType::Shoes},
        {.kind = FScoreDetail::TwoSlots, .slot = DressType::Hair, .secondSlot = DressType::Shoes},
        {.kind = FScoreDetail::NoReasonGiven},
        {.kind = FScoreDetail::Style, .text = "Garden", .number = 3},
        {.kind = FScoreDetail::SlotNeeds, .slot = DressType::Top, .text = "Garden"},
        {.kind = FScoreDetail::SlotForbids, .slot = DressType::Top, .secondText = "A1"},
        {.kind = FScoreDetail::Item, .itemId = 320007},
        {.kind = FScoreDetail::StyleForbidden, .secondText = "Garden"},
    };
    std::set<std::string> said;
    for (const FScoreDetail& reason : reasons) {
        const RatingComment comment = RatingComment::of(106, {.rank = ScoreRank::F, .failDetail = reason});
        // A '<' left in the text would be a placeholder that wasn't filled, and two spaces in a
        // row one that was filled with nothing.
        EXPECT_EQ(comment.text.find('<'), std::string::npos) << comment.text;
        EXPECT_EQ(comment.text.find("  "), std::string::npos) << "a word is missing: " << comment.text;
        said.insert(comment.text);
        EXPECT_EQ(RatingComment::of(103, {.rank = ScoreRank::F, .failDetail = reason}).text, comment.text);
    }
    // The set drops equal texts, so the sizes match only if no two reasons share their words.
    EXPECT_EQ(said.size(), std::size(reasons));
    EXPECT_FALSE(said.contains(""));
    EXPECT_EQ(RatingComment::of(106, {.rank = ScoreRank::F}).text, "") << "a reason that nobody knows";
    EXPECT_EQ(RatingComment::of(0, {}).text, "Wow. This is really a fabulous dress!");
}

class Finale : public LoggedIn {};

TEST_F(Finale, IsToldAfterALevelThatWentWell)
{
    // The map is opened first so that there is a scene to return to when the story ends.
    open(GameNumber::ChapterMap, ChapterMapCommand::create(0, 1, 0));
    open(GameNumber::RatingNewScene,
         RatingNewCommand::create(std::make_shared<const LevelResultRecord>(resultOf(104, ScoreRank::S, 14000))));
    const Vec2 beside{10, 10};
    for (int taps = 0; taps < 3; ++taps) {
        player.tap(beside);
        player.wait(1.2);
    }
    ASSERT_TRUE(player.waitUntil([] { return shown() == GameNumber::Dialogue; }));
    player.wait(1);
    player.takePicture("finale");
    // The length of the story isn't fixed here. Twenty taps are the limit, so one that hangs ends
    // in the check below.
    for (int taps = 0; taps < 20 && shown() == GameNumber::Dialogue; ++taps) {
        player.tap(Vec2{384, 200});
        player.wait(1);
    }
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::ChapterMap; }));
}

TEST_F(Result, PoorOnesOpenAPackageForTheLevel)
{
    IapGiftPackageManager::getInstance()->initWithPackageTemplateConfig();
    // Clears the server's record of level 203, so earlier results on it don't count.
    servers.game.change([this](outside::World& world) { world.players.at(server.code).levels[203] = {}; });
    const auto active = [this] { return servers.game.snapshot().players.at(server.code).activePackages.size(); };
    // The values are the packages expected after each failure: none after the first, one after the
    // second.
    for (const std::size_t opened : {0, 1}) {
        showResult(resultOf(203, ScoreRank::F, 9000));
        player.waitUntil([this] { return scene()->stage() >= RatingNewScene::ShowsRewards; });
        player.wait(1);
        EXPECT_EQ(active(), opened);
    }
    EXPECT_TRUE(IapGiftPackageManager::getInstance()->getIapTaskGiftPkgItemByTaskId(203)->isOpen());
}
