// The tables that the game comes with, seen through the same rules as the game sees them.

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/Dialogue.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Shops.h"
#include "config/tables/Texts.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

// The tests walk over whatever the tables hold, so a new level, good or text is checked without a
// change here.
class SampleGame : public testing::Test {
protected:
    SampleGame()
    {
        // The tables have to be added first, since the loop takes its ids from them. Afterwards
        // each item has an entry with the amount 0.
        game.world.addSampleGame();
        for (const ItemTemplate& item : ItemTemplate::all()) game.items[item.id()] = 0;
    }

    // A level's id is its chapter times 100 plus its serial, which starts at 1: serial 5 of
    // chapter 1 is 105.
    static std::vector<int> allLevels()
    {
        std::vector<int> levels;
        for (const int chapter : ChapterConfigHelper::getChapterList(false))
            for (int serial = 1; serial <= ChapterConfigHelper::getChapterTaskCount(chapter); ++serial)
                levels.push_back(chapter * 100 + serial);
        return levels;
    }

    Game game;
};

TEST_F(SampleGame, CanBePlayedToItsEnd)
{
    // Somebody who collects everything and always wins.
    game.dresses = game.outfitPieces = 1000;
    const auto levels = allLevels();
    // Without this, empty tables would pass, as there would be no level that fails to open.
    ASSERT_GE(levels.size(), 10u);
    // Goes over the list repeatedly, as winning a level can open one that was passed earlier. left
    // holds how many were unplayed before the last pass, and the loop ends when a pass wins
    // nothing more. It starts one above the number of levels so that the first pass is made: with
    // 10 levels, 11 is not 10.
    for (std::size_t left = levels.size() + 1; left != levels.size() - game.results.size();) {
        left = levels.size() - game.results.size();
        for (const int level : levels)
            if (!game.results.contains(level) && TaskConfigHelper::isTaskOpen(level)) game.play(level, ScoreRank::S);
    }
    for (const int level : levels) EXPECT_TRUE(game.results.contains(level)) << "never opens: " << level;
}

TEST_F(SampleGame, LevelsAreComplete)
{
    for (const int level : allLevels()) {
        SCOPED_TRACE(level);
        EXPECT_FALSE(TaskConfigHelper::getTaskName(level).empty());
        EXPECT_NE(TaskConfigHelper::getTaskSerial(level).back(), '-');
        EXPECT_FALSE(TaskConfigHelper::getTaskDialogue(level, 1).empty());
        for (const auto& reward : TaskConfigHelper::getTaskOneTimeRewardInfo(level))
            EXPECT_TRUE(ItemTemplate::find(reward.itemId)) << reward.itemId;
        for (const auto& reward : TaskConfigHelper::getTaskRewardInfo(level)) {
            EXPECT_NE(reward.rank, ScoreRank::None);
            // packageId decides whether the reward is a package, which has to hold something, or a
            // single item, which has to have a row.
            const bool isThere = reward.packageId > 0
                                     ? !TaskConfigHelper::getRewardPackageItemList(reward.packageId).empty()
                                     : ItemTemplate::find(reward.itemId) != nullptr;
            EXPECT_TRUE(isThere) << reward.itemId << " " << reward.packageId;
        }
        // What follows is asked of levels that are played for a score, and a story has none of it.
        if (TaskConfigHelper::isStoryOnly(level)) continue;
        EXPECT_GT(TaskConfigHelper::getTaskStaminaCost(level), 0);
        EXPECT_GE(TaskConfigHelper::getTaskParameterList(level).size(), 1u);
        // The scores have to fall strictly: if S and A needed the same score, nobody could end
        // with an A.
        const auto& thresholds = LevelScoreTemplate::get(level);
        EXPECT_TRUE(thresholds.Sscore > thresholds.Ascore && thresholds.Ascore > thresholds.Bscore &&
                    thresholds.Bscore > thresholds.Cscore && thresholds.Cscore > 0);
        const ClothesSet suggestion = TaskConfigHelper::getAutoClearTaskSuggestion(level);
        for (const int item : suggestion.itemIds()) EXPECT_TRUE(DressTemplate::find(item)) << item;
    }
}

TEST_F(SampleGame, EveryGoodStandsOnAPage)
{
    // Checked in both directions: a good on a page needs a price, and a row of the shop table has
    // to turn up on a page. One whose side type lies outside 30 to 200 would fail the second
    // check.
    std::set<int> onPages;
    for (int side = 30; side < 201; ++side)
        for (const auto& good : ShopConfigHelper::getItemsInStore(10001, SideDressType{side})) {
            onPages.insert(good.itemId);
            EXPECT_GT(good.price, 0) << good.itemId;
        }
    for (const FashionshopTemplate& good : FashionshopTemplate::all())
        EXPECT_TRUE(onPages.contains(good.id())) << good.Key << " \"" << good.tag1 << '"';
}

TEST_F(SampleGame, TextsHaveStyles)
{
    for (const TextTemplate& text : TextTemplate::all()) {
        // Without words it is a style for a label that the game fills in.
        EXPECT_TRUE(!text.texten.empty() || text.label_id != 0) << text.Key;
        // 0 means no style. Another number has to lead to a row of the label table.
        const bool hasStyle = text.label_id == 0 || UILabelTemplate::find(text.label_id);
        EXPECT_TRUE(hasStyle) << text.Key << ": " << text.label_id;
    }
}

} // namespace
