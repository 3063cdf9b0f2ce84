/*
 * Checks how config rows and the player's progress decide which look and which loading page are
 * shown. Rows are put into the tables of a Game, then the static helpers are asked directly. Time
 * is passed in as an argument, while progress is made through the Game.
 */
#include "Classes/game/util/state/LoadingConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "events/ActivityViewConfig.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

class Views : public testing::Test {
protected:
    Game game;
};

TEST_F(Views, LooksChangeWithTheSeason)
{
    game.table<ActivityViewTemplate>({{.Key = "1", .startTime = 2000010100, .jsonFile = "usual"},
                                      {.Key = "2",
                                       .startTime = 2021031510,
                                       .openTime = 24,
                                       .jsonFile = "spring",
                                       .activityIcon = "a",
                                       .contestIcon = "c"}});
    const int64_t start = TextHelper::configTimeToUTCTime(2021031510);
    EXPECT_EQ(ActivityViewConfig::getActivityView(start + 86400), (ActivityViewConfig::View{"spring", "a", "c"}));
    // The window of 24 hours includes its last second, start + 86400; one second later the older
    // row without an end applies again.
    EXPECT_EQ(ActivityViewConfig::getActivityView(start + 86401).layout, "usual");
}

TEST_F(Views, LoadingPagesFollowTheStory)
{
    game.table<LoadingRandomTemplate>({{.Key = "1", .RandomType = 1},
                                       {.Key = "2", .RandomType = 2, .RandomCondition = "105"},
                                       {.Key = "3", .RandomType = 3}});
    std::set<int> drawn;
    for (int i = 0; i < 60; ++i) drawn.insert(LoadingConfigHelper::randomLoadingConfigId());
    EXPECT_EQ(drawn, std::set{1});
    game.play(105);
    // The set keeps the earlier draws, so page 2 is what level 105 added. Sixty draws make missing
    // one of two equally likely pages practically impossible.
    for (int i = 0; i < 60; ++i) drawn.insert(LoadingConfigHelper::randomLoadingConfigId());
    EXPECT_EQ(drawn, (std::set{1, 2}));
}

} // namespace
