/*
 * Tests two things the chapter map offers beside its levels: the list of presents for cleared
 * levels, and the master chapter with the rounds it sells. The state of the player on the server
 * is set through arrive(), the taps go through the real menus, and the item counts show what was
 * given or paid.
 */
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/LevelBonusMenu.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameManager.h"
#include "outside/server/Player.h"
#include "tests/support/Journey.h"

namespace {

class HubChapters : public Journey {
protected:
    ChapterMap* map() { return player.waitForScene<ChapterMap>(); }
};

// The present of level 102 has one item, and that of 104 needs rank A.
TEST_F(HubChapters, ListsThePresentsAndGivesOne)
{
    // Three states side by side: 102 still waits to be claimed, 103 is cleared but no longer
    // waiting and so counts as claimed, and 104 has only a B.
    arrive({.cleared = 104, .ranks = {{104, outside::B}}, .prepare = [](outside::Player& her) {
                her.waitingRewards = {102};
            }});
    map()->showLevelBonus(0, false);
    player.wait(0.6);
    player.takePicture("hub-presents");
    EXPECT_TRUE(showsIn("present_103", "reward_entry_claimed"));
    EXPECT_TRUE(showsIn("present_104", "not_earned_button"));
    dynamic_cast<LevelBonusMenuItem*>(player.find("present_102"))->addSurroundingEffect();

    const int diamonds = count(ItemId::Diamonds);
    // The refused claim may give nothing and has to leave the present open, since the same button
    // is tapped again below and then brings 10 diamonds.
    refuseNext("/getonetimereward", 9);
    tapIn("present_102", "claim_button", 3);
    EXPECT_EQ(count(ItemId::Diamonds), diamonds);
    expectCountsOnce("/getonetimereward", [this] { tapIn("present_102", "claim_button"); });
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 10);
    EXPECT_TRUE(showsIn("present_102", "reward_entry_claimed"));
    // An amount goes before the name, a single piece stands without one, and each item has its own
    // line.
    EXPECT_EQ(LevelBonusMenuItem::generateNameText({{ItemId::Gold, 500}, {310001, 1}}), "500 Gold\nEveryday Hair");
}

TEST_F(HubChapters, TheMasterChapterOpensAfterTheLastLevelAndSellsRounds)
{
    // 303 is one level short. The second arrive() below starts over with 304 cleared, and the
    // button is there.
    arrive({.cleared = 303});
    player.wait(1);
    EXPECT_FALSE(player.find("master_button"));

    arrive({.items = {{ItemId::Diamonds, 50}, {ItemId::Stamina, 30}}, .cleared = 304, .ranks = {{10101, outside::S}}});
    player.wait(1);
    tap("master_button", 2);
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    EXPECT_EQ(map()->getChapterId(), 101);
    closePopups();
    player.wait(3);
    player.takePicture("hub-master");

    tap("level_button_001");
    player.takePicture("hub-master-level");
    tap("button_40098", 4);
    closePopups();
    tap("levelup_layer", 1); // three rounds make a new level
    tap("level_button_001");
    // The free rounds are used up by now, so button_40000 leads to the sale. button_40039 then
    // takes 10 of the 50 diamonds and there are rounds again.
    EXPECT_EQ(GameManager::getInstance()->summaryData.getTaskFreePassTimes(10101), 0);
    tap("button_40000");
    player.takePicture("hub-master-rounds");
    tap("button_40039", 2);
    EXPECT_EQ(count(ItemId::Diamonds), 40);
    EXPECT_GT(GameManager::getInstance()->summaryData.getTaskFreePassTimes(10101), 0);

    closePopups();
    tap("normal_button", 2);
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    // The chapters of the normal map have numbers below 100, so this tells the way back from the
    // master chapter, 101.
    EXPECT_LT(map()->getChapterId(), 100);
    expectBooksStayBalanced();
}

} // namespace
