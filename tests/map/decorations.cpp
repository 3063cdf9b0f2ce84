/*
 * Tests what the chapter map shows around its levels: friends' heads, light and wind, lookups for
 * guides and the bulletin, and also the registry of chapters behind it. The map tests first
 * arrange accounts on the test server, then arrive on the map and read the scene through the
 * player. Changes made on the server after arrival only count once the game has had time to ask
 * again, so waits and passed time are part of the order. The registry test needs no map and works
 * on a singleton.
 */
#include "Classes/game/scene/map/BulletinSystem.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/levels/ChapterTaskManager.h"
#include "engine/nodes/Particles.h"
#include "framework/layouts/QzLayerJson.h"
#include "outside/LocalServers.h"
#include "outside/server/Rules.h"
#include "tests/support/Journey.h"
#include "tests/support/OnScreen.h"
#include "tests/support/Wire.h"

namespace {

class OnTheMap : public Journey {
protected:
    // Looks the scene up at each call, so a test holds no pointer to a map that has since been
    // replaced.
    ChapterMap* map() { return player.waitForScene<ChapterMap>(); }
    // A head that exists but is hidden counts as none, so EXPECT_FALSE holds for both. The level
    // must name a node of the current map, because the result of find is used unchecked.
    Node* headAt(const std::string& level)
    {
        Node* head = player.find(level)->findByName("FRIEND_HEAD_SPR");
        return head && head->isVisible() ? head : nullptr;
    }
};

TEST_F(OnTheMap, AFriendStandsOnTheLastLevelThatSheHasCleared)
{
    // Her account comes first, because its code is captured by the lambda that prepares the
    // player's own account.
    const int hers =
        secondAccount({.cleared = 102, .prepare = [](outside::Player& known) { known.name = "<b>Wilhelmina Rose"; }})
            .code;
    arrive({.prepare = [hers](outside::Player& known) { known.friends.insert(hers); }});
    // The friendship is entered on both sides: above on the player's record, here on hers.
    onServer([this](outside::Player& known) { known.friends.insert(code); }, hers);
    ASSERT_TRUE(player.waitUntil([this] { return headAt("level_002"); }, 2));
    EXPECT_FALSE(headAt("level_001"));
    // Nine characters are kept and dots are added. The opening tag counts as three of them, so
    // "<b>" and "Wilhel" remain.
    EXPECT_TRUE(player.sees("<b>Wilhel...")) << "her name is text, whatever it looks like";
    EXPECT_LT(headAt("level_002")->x(), 0) << "on the other side are the buttons of the menu";

    // Counts the parts before a second drawing: a head laid over the old one would raise the
    // number.
    const std::size_t parts = headAt("level_002")->children().size();
    map()->initFriendHeadView();
    EXPECT_EQ(headAt("level_002")->children().size(), parts) << "drawn anew, not once more";

    // Her progress and name change while the map is open. Once time has passed, the head has to
    // move from level 2 to level 3, onto the other side of the button, and leave nothing behind at
    // level 2.
    onServer(
        [](outside::Player& known) {
            known.levels[103] = {.score = 900, .rank = outside::B};
            known.name = "Wilma";
        },
        hers);
    passTime(301);
    ASSERT_TRUE(headAt("level_003"));
    EXPECT_GT(headAt("level_003")->x(), 0);
    EXPECT_FALSE(headAt("level_002"));
    player.takePicture("map-friend");
}

TEST_F(OnTheMap, AFriendOnTheFirstLevelStandsBesideTheWayBack)
{
    // Turns a node's own rectangle into world coordinates, since nodes with different parents
    // can't be compared otherwise.
    const auto placeOf = [this](const char* name) {
        const Node* node = player.waitFor(name);
        return node->toWorldTransform().apply(Rect({}, node->contentSize()));
    };
    for (const int chapter : {2, 3}) {
        // Gives 201 and 301, the first level of the chapter that is shown.
        const int hers = secondAccount({.cleared = chapter * 100 + 1}).code;
        arrive({.chapter = chapter, .prepare = [hers](outside::Player& known) { known.friends = {hers}; }});
        onServer([this](outside::Player& known) { known.friends = {code}; }, hers);
        ASSERT_TRUE(player.waitUntil([this] { return headAt("level_001"); }, 2));
        EXPECT_FALSE(placeOf("FRIEND_NAME_LABEL").intersects(placeOf("prev_chapter_arrow"))) << chapter;
    }
}

TEST_F(OnTheMap, TheHarbourHasSunAndWindThatDoNotPileUp)
{
    arrive({.chapter = 2});
    // Counts only direct children of the map's layout; particles deeper in the tree are left out.
    const auto gusts = [this] {
        return std::ranges::count_if(map()->sceneJson()->children(),
                                     [](Node* node) { return dynamic_cast<Particles*>(node); });
    };
    EXPECT_TRUE(player.waitUntil([this] { return player.find("light005")->opacity() > 250; }, 4));
    EXPECT_EQ(player.find("light006")->opacity(), 64);
    // Starts the effect again and moves the map, neither of which may add to the wind that is
    // already there.
    map()->playWaterEffect();
    map()->moveToLevelToFocus(4);
    player.wait(6);
    player.takePicture("map-harbour-sun");
    player.wait(9);
    // The count is taken after 15 seconds and again 18 seconds later. Old gusts have to go as new
    // ones come: with 3 blowing now, at most 5 may be there then.
    const auto blowing = gusts();
    EXPECT_GT(blowing, 1);
    player.wait(18);
    EXPECT_LE(gusts(), blowing + 2);
}

TEST_F(OnTheMap, GuidesFindLevelsAndPresents)
{
    arrive({.cleared = 203, .chapter = 2, .prepare = [](outside::Player& known) { known.waitingRewards = {204}; }});
    // Turns to level 1 first, so that level 4 has to be on the screen although the focus was put
    // elsewhere.
    map()->moveToLevelToFocus(1);
    QzBase* level = map()->getChapterNode(204);
    ASSERT_TRUE(level);
    EXPECT_EQ(level->nodeInstance()->name(), "level_button_004");
    EXPECT_TRUE(isOnScreen(level->nodeInstance()));
    // Both give null: 104 belongs to another chapter than the one shown, and 250 is no level of
    // this one.
    EXPECT_FALSE(map()->getChapterNode(104));
    EXPECT_FALSE(map()->getChapterNode(250));
    // The box at 204 still waits. The one at 203 is gone because its reward was claimed, which is
    // told apart from 201, where there was no box to claim.
    EXPECT_TRUE(map()->getChapterBox(204));
    EXPECT_FALSE(map()->getChapterBox(203));
    EXPECT_TRUE(map()->isclaimChapterBoxReward(203));
    EXPECT_FALSE(map()->isclaimChapterBoxReward(201)) << "it never had one";
    EXPECT_FALSE(map()->getNextLevelBtn());
}

TEST_F(OnTheMap, TheBulletinComesFromTheServerWithoutALogin)
{
    arrive();
    map()->showBulletinSystemDialog();
    player.wait(0.6);
    player.tap("button_70007");
    player.wait(1);
    EXPECT_FALSE(player.find("bulletin_box_bg"));
    map()->showBulletinSystemDialog();
    EXPECT_TRUE(player.waitFor("bulletin_box_bg", 1));

    PBase::logout();
    PBase::showTitle();
    auto* title = player.waitForScene<Homepage>();
    player.waitFor("notice_close");
    player.wait(1);
    // The title shows its notice unasked. It is closed first, so that the bulletin found later
    // must come from the requests below.
    player.tap("notice_close");
    servers.game.listener().addFault({.path = "/getnotice", .rt = 9});
    title->onBulletinReq();
    EXPECT_TRUE(player.seesSoon("35009", 2)) << "the error tip";
    player.wait(3);
    // The same request is simply made again; after the refused one it has to bring the bulletin.
    title->onBulletinReq();
    ASSERT_TRUE(player.waitFor("bulletin_box_bg", 2));
    player.wait(0.6);
    EXPECT_TRUE(player.sees("Ribbon Lane is open!"));
    // The expected text comes from the dialogue's own formatter, so this checks which time is
    // shown and not how it is written.
    EXPECT_TRUE(player.sees(BulletinSystem::dateOf(outside::secondsOf(2030010712))));
    player.takePicture("bulletin");
}

TEST(ChapterRegistry, HoldsTheChaptersWithTheirLevels)
{
    const Player player;
    ChapterTaskManager& registry = *ChapterTaskManager::getInstance();
    registry.initData();
    using enum ChapterTargetType;
    ASSERT_TRUE(registry.getChapter(2));
    EXPECT_EQ(registry.getChapter(2)->targets, (std::map<ChapterTargetType, int>{{Stars, 8}, {Clothes, 20}}));
    EXPECT_EQ(registry.getChapter(2)->tasks.size(), 4u);
    // Null for an unknown level, both in a chapter that exists and in one that doesn't.
    EXPECT_FALSE(registry.getTaskItemByTaskId(205));
    EXPECT_FALSE(registry.getTaskItemByTaskId(5001));

    // The order matters: 102 comes after 203 and must not lower the maximum. 304 and 10101 are
    // higher numbers but don't count as normal levels.
    for (const int level : {203, 102, 304, 10101}) registry.setMaxPassTask(level);
    EXPECT_EQ(registry.getMaxPassTask(TaskDifficulty::Normal), 203) << "304 is a side level";
    registry.getTaskItemByTaskId(304)->rank = 'S';
    // Clearing resets the rank to 'N' but keeps the item itself, which is looked up again below.
    registry.clearServerData();
    EXPECT_EQ(registry.getTaskItemByTaskId(304)->rank, 'N');
    // The registry is shared by the whole process, so its changes would otherwise reach later
    // tests.
    ChapterTaskManager::destroyInstance();
}

} // namespace
