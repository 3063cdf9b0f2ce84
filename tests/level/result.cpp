#include "Classes/game/scene/rating/RatingNewScene.h"
#include "Classes/game/util/TaskConfigHelper.h"
#include "tests/level/Levels.h"

namespace {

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
    RatingNewScene* scene() { return player.waitForScene<RatingNewScene>(); }
};

// Watched to its end: the score counts up, the rewards come, and a tap leads back to the map.
TEST_F(Result, ShowsScoreRewardsAndTheWayBack)
{
    showResult(resultOf(101, ScoreRank::S, 42000));
    for (int i = 0; i < 6; ++i) {
        player.takePicture("result_" + std::to_string(i));
        player.wait(0.5);
    }
    EXPECT_EQ(player.read("score_num_label"), "210000");
    EXPECT_EQ(scene()->stage(), RatingNewScene::ShowsRewards);
    EXPECT_TRUE(player.sees("Well done!"));
    player.tap(Vec2{10, 10});
    player.wait(1.5);
    player.takePicture("result_buttons");
    EXPECT_EQ(scene()->stage(), RatingNewScene::Done);
    player.tap(Vec2{300, 500});
    EXPECT_TRUE(player.waitUntil([] { return shown() != GameNumber::RatingNewScene; }));
    EXPECT_EQ(shown(), TaskConfigHelper::isFinaleExistInTask(101) ? GameNumber::Dialogue : GameNumber::ChapterMap);
}
