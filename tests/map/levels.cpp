/*
 * Tests the levels of the chapter map and the ways between chapters: how levels look, what locked
 * ones say, how the map is dragged and when the next chapter may be entered. A test usually saves
 * results, opens a map, which reads them, and then acts through the player. Tests of the gate also
 * set the answer of the server, and some results are saved while a map is already open. The last
 * suite opens the maps of three chapters on three screen sizes and checks that the levels keep
 * clear of the borders.
 */
#include "engine/graphics/View.h"
#include "framework/layouts/QzLayerJson.h"
#include "tests/map/Maps.h"

// Passed in place of a level number to tapAt and moveToLevelToFocus, far above the four levels
// checked on each map.
constexpr int Beyond = 99; // the gate to the next chapter

TEST_F(Maps, LevelsShowHowFarThePlayerHasCome)
{
    struct Case {
        int chapter;
        Results results;
        std::vector<std::string> looks;
    };
    const std::string open = "level_open", next = "level_unlock001", locked = "level_lock";
    // The cases share one player and run in this order. The third only adds a failed 103: that
    // level looks open, yet 104 stays locked. In the last, 301 and 302 have three stars and 303 is
    // cleared, which is what the extra level 304 asks for.
    const Case cases[] = {
        {1, {}, {next, locked, locked, locked}},
        {1, {{101, "S"}, {102, "C"}}, {open, open, next, locked}},
        {1, {{103, "F"}}, {open, open, open, locked}},
        {3, {{301, "S"}, {302, "S"}, {303, "B"}}, {open, open, open, next}},
    };
    for (const Case& each : cases) {
        hasPlayed(each.results);
        openMap(each.chapter);
        for (std::size_t i = 0; i < each.looks.size(); ++i) {
            // Node names count from 1 and the index from 0. The cast gives null for a missing node
            // as well as for one of another type, and the assertion stops both.
            const auto* button = dynamic_cast<QzSprite*>(player.find("level_button_00" + std::to_string(i + 1)));
            ASSERT_TRUE(button);
            EXPECT_EQ(button->getSpriteFileName(), "game/ui/system/level/map/" + each.looks[i] + ".png")
                << "chapter " << each.chapter << ", level " << i + 1 << ", " << each.results.size() << " results";
        }
    }
}

TEST_F(Maps, ALockedLevelNamesWhatOpensIt)
{
    openMap();
    // A normal level names the one before it, so 1-3 asks for 1-2, and the gate asks for the last
    // level, 1-4. An extra level states a rule of its own.
    tapAt(3, "level_button_003");
    EXPECT_TRUE(player.sees("Please finish level 1-2 first."));
    player.takePicture("map-locked");
    tapAt(Beyond, "next_chapter_button");
    EXPECT_TRUE(player.sees("Please finish level 1-4 first."));
    openMap(3);
    tapAt(4, "level_button_004");
    EXPECT_TRUE(player.sees("The extra level opens after 3-3 and three stars in 2 levels of this chapter."));
}

TEST_F(Maps, TheMapIsDraggedAndGlidesOffItsEdge)
{
    openMap();
    player.wait(1);
    const Vec2 start = map()->sceneJson()->position();
    // The finger moves down by 200, from 900 to 700, and the map must follow it; 25 is left for
    // the start of the drag and for gliding.
    player.drag(Vec2{600, 900}, Vec2{600, 700});
    EXPECT_NEAR(map()->sceneJson()->y(), start.y - 200, 25);
    // Four drags of 700 make 2800, enough to push the map against its limit. After the pause it
    // has to rest 20 inside that limit, not on it.
    for (int i = 0; i < 4; ++i) player.drag(Vec2{600, 1000}, Vec2{600, 300});
    const float edge = map()->sceneJson()->getMoveAbleRect().y;
    player.wait(0.5);
    EXPECT_NEAR(map()->sceneJson()->y(), edge + 20, 1);
    // The levels can be tapped again.
    player.tap("next_chapter_button");
    player.wait(0.5);
    EXPECT_TRUE(player.sees("Please finish level 1-4 first."));
}

TEST_F(Maps, AClearedLevelLeadsOnToTheNextOne)
{
    hasPlayed({{101, "S"}, {102, "S"}, {103, "S"}});
    // Both values are set before the map opens: they make it start at 103 as a level just cleared
    // for the first time and travel on to 104.
    data->setLastNormalTaskEntered(103);
    data->setTaskFirstCleared(1);
    openMap();
    // Finds the button anew at each call and gives its height on the screen, which changes as the
    // map moves beneath it.
    const auto height = [this](const char* level) { return Player::middleOf(player.find(level)).y; };
    const float before = height("level_button_004");
    player.wait(3);
    // The map has travelled up to the next level, so that level's button now lies more than 100
    // lower.
    EXPECT_LT(height("level_button_004"), before - 100);
    player.tap("level_button_004");
    player.wait(0.5);
    EXPECT_TRUE(map()->getLevelSummary());
}

TEST_F(Maps, AStoryHasNothingButMapBehindIt)
{
    hasPlayed({{101, "S"}, {102, "S"}, {103, "S"}});
    openMap();
    player.wait(1);
    // Levels 1 and 4 are near the two ends of the map, where the cut-out could reach beyond the
    // texture.
    for (const int level : {1, 4}) {
        map()->moveToLevelToFocus(level);
        map()->enterPreludeDialogue(level);
        const SpriteFrame* picture = GameManager::getInstance()->mapSnapshot;
        const Size map = picture->texture()->size();
        // A rectangle equals its intersection with the texture only if it lies wholly inside it.
        EXPECT_EQ(picture->rect().intersection(Rect({}, map)), picture->rect()) << "from level " << level;
        // Entering the story has left the map, so the next round needs a new one.
        openMap();
    }
}

TEST_F(Maps, TheServerAgreesBeforeANewChapterIsEntered)
{
    hasPlayed({{101, "S"}, {102, "S"}, {103, "S"}, {104, "S"}});
    openMap();
    // Three answers are tried in turn: 7 shows an error tip, 1 opens the goals and 0 lets the
    // player through. After the first two she has to be on chapter 1 still.
    answer("/getca", 7);
    tapAt(Beyond, "next_chapter_button");
    EXPECT_TRUE(player.seesSoon("19307"));
    answer("/getca", 1);
    tapAt(Beyond, "next_chapter_button");
    EXPECT_TRUE(player.seesSoon("The road ahead"));
    player.wait(1);
    player.takePicture("map-goals-met");
    player.tap("title_close");
    player.wait(1);
    EXPECT_EQ(map()->getChapterId(), 1);

    answer("/getca", 0);
    // A plain tap is enough, because the map still stands at the gate from the attempt before.
    player.tap("next_chapter_button");
    ASSERT_TRUE(player.waitUntil([this] { return map()->getChapterId() == 2; }));
    player.wait(1);
    tapAt(1, "prev_chapter_button");
    ASSERT_TRUE(player.waitUntil([this] { return map()->getChapterId() == 1; }));
    // Going to another chapter and back replaces the map instead of stacking scenes, so the way
    // back doesn't grow.
    EXPECT_EQ(SceneManager::getInstance()->entries().size(), 1u);

    // Somebody who has played there needn't ask again.
    hasPlayed({{201, "C"}});
    player.wait(1);
    tapAt(Beyond, "next_chapter_button");
    ASSERT_TRUE(player.waitUntil([this] { return map()->getChapterId() == 2; }));
    // Three requests for the three answers above; the last crossing added none, because 201
    // already has a result.
    EXPECT_EQ(servers.journal.count("/getca"), 3u);
}

TEST_F(Maps, ThePlayerStaysWhereSheIsWhenAChapterHasNoMap)
{
    openMap();
    map()->goToChapter(102);
    player.wait(1);
    EXPECT_EQ(map()->getChapterId(), 1);
    // The failed change must leave the scene entry in place with its old command, and the map must
    // still react to taps.
    const SceneEntry* entry = SceneManager::getInstance()->topSceneEntry();
    ASSERT_TRUE(entry) << "the way back to this map is lost";
    EXPECT_EQ(commandAs<ChapterMapCommand>(entry->command())->chapter, 1);
    player.tap("level_button_001");
    player.wait(0.5);
    EXPECT_TRUE(map()->getLevelSummary());
}

TEST_F(Maps, GoalsTellWhatIsStillMissing)
{
    // All four levels are cleared but only one has three stars, so the chapter is played through
    // while its goals aren't met.
    hasPlayed({{201, "S"}, {202, "C"}, {203, "C"}, {204, "C"}});
    openMap(2);
    tapAt(Beyond, "next_chapter_key");
    player.wait(1);
    player.takePicture("map-goals");
    EXPECT_TRUE(player.sees("The Winter Fair"));
    EXPECT_TRUE(player.sees("Stars in this chapter"));
    // Chapter 2 asks for 20 pieces of clothing; the number after the stroke is that goal.
    EXPECT_TRUE(player.sees("/20"));
    player.tap("title_close");
    EXPECT_TRUE(player.waitUntil([this] { return !player.sees("The road ahead"); }));
}

TEST_F(Maps, ThePlayerTravelsToAnyOpenChapter)
{
    hasPlayed({{101, "S"}, {201, "C"}});
    openMap(1);
    player.tap("bonus_bg");
    player.wait(1);
    player.takePicture("map-chapters");
    // A closed chapter only gives a tip. The list stays open, so chapter 2 can be tapped right
    // after it.
    player.tap("chapter_3");
    player.wait(0.5);
    EXPECT_TRUE(player.sees("This chapter is still closed."));
    player.tap("chapter_2");
    EXPECT_TRUE(player.waitUntil([this] { return map()->getChapterId() == 2; }));
}

class Screens : public Maps, public testing::WithParamInterface<std::pair<const char*, Size>> {
protected:
    // The parameter can be read here already, because the framework sets it before it builds the
    // fixture.
    Screens() : Maps(GetParam().second) {}
};

// To look at: nothing may lie under the top bar, no level beside the screen.
TEST_P(Screens, ShowEveryMap)
{
    const std::string name = GetParam().first;
    hasPlayed({{101, "S"}, {102, "A"}, {201, "B"}, {202, "C"}});
    data->setLastNormalTaskEntered(102);
    for (int chapter = 1; chapter <= 3; ++chapter) {
        openMap(chapter);
        player.wait(8); // until petals and snow are in the air
        player.takePicture("map-" + std::to_string(chapter) + '-' + name);
        for (int level = 1; level <= 4; ++level) {
            map()->moveToLevelToFocus(level);
            const Node* button = player.find("level_button_00" + std::to_string(level));
            ASSERT_TRUE(button);
            const float x = Player::middleOf(button).x, y = Player::middleOf(button).y;
            const Rect seen(View::get().visibleOrigin(), View::get().visibleSize());
            // Measures the middle of the button: 66 from each side, 200 from the top and 100 from
            // the bottom. For a visible area of 768 by 1363 that starts at 0,0, x must lie between
            // 66 and 702 and y between 100 and 1163.
            EXPECT_TRUE(x > seen.x + 66 && x < seen.right() - 66 && y < seen.top() - 200 && y > seen.y + 100)
                << chapter << '-' << level << ": " << x << ", " << y;
            // Focusing may move the map only up and down; sideways it stays centred on the screen.
            EXPECT_NEAR(map()->sceneJson()->x(), seen.center().x, 1) << "its neighbours are out of sight";
        }
        map()->moveToLevelToFocus(Beyond);
        player.wait(0.2);
        player.takePicture("map-" + std::to_string(chapter) + "-gate-" + name);
    }
}

// The last argument makes the suffix of each test's name from the first half of the pair, which
// also ends the picture's file name. It must therefore be unique and hold only letters, digits or
// underscores.
INSTANTIATE_TEST_SUITE_P(Map, Screens,
                         testing::Values(std::pair("design", Size(768, 1363)), std::pair("phone", Size(768, 1792)),
                                         std::pair("tablet", Size(1022, 1363))),
                         [](const auto& info) { return std::string(info.param.first); });
