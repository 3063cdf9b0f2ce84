/*
 * Plays an event told in chapters, from its page and from a scene of its own, and then asks the
 * server for the same things without a page. Levels open one after another, and chapters after the
 * one before or on their day. Stories use no rounds, while dressing and sweeping take them from a
 * number that the chapter's levels share. Tests arrive with ranks where they need her further on.
 * A score has to be scripted before she submits, and a story read to its end before the next scene
 * is awaited.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/stories/EventChapterScene.h"
#include "tests/event_stories/Stories.h"
#include "tests/support/Wire.h"

namespace {

using outside::A, outside::C, outside::F, outside::S;

constexpr int Play = 3441, BoxOffice = 3442, Playbills = 53401, Casting = 3401;
// Both first chapters done to the last level, so what still closes the third is its day.
const std::map<int, int> TwoChapters{{340101, S}, {340102, A}, {340103, C}, {340201, S}, {340202, C}};

class EventStory : public StoryJourney {
protected:
    static int attempts() { return ActivityModel::getInstance()->chapterLastNum; }

    // Taps through the story until something shows, or the story is over.
    void readUntil(const std::string& name = {})
    {
        // At most 40 taps, so a story that hangs can't hold the test for ever. The scene is looked
        // at again after the wait, because the story may have ended meanwhile and the tap would
        // fall on the next scene.
        for (int taps = 0; taps < 40 && shown() == GameNumber::Dialogue; ++taps) {
            player.wait(1.5);
            if (!name.empty() && player.find(name)) return;
            if (shown() == GameNumber::Dialogue) player.tap(Vec2{384, 60});
        }
        // Reached when the story is over or the taps are used up. Without a name that is no
        // failure here, so callers check the next scene themselves.
        EXPECT_TRUE(name.empty()) << name << " never came";
    }
    // From the dialog before a level. A tap takes the news of a level-up away.
    void sweepAll()
    {
        tap("button_40098", 5);
        player.tap(Vec2{10, 10});
        player.wait(1);
        closePopups();
    }
    void dressAndSeeResult(int level)
    {
        putOnADress();
        // The server takes its rating from this script, so it has to be there before the tap on
        // submit_button. Rank A is enough to clear the level.
        servers.game.change([level](outside::World& world) {
            world.scripts[level].push_back({.total = 150000, .rank = A, .items = {{Playbills, 4}}});
        });
        player.tap("submit_button");
        ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
        for (int taps = 0; taps < 12 && shown() == GameNumber::RatingNewScene; ++taps) {
            player.tap(Vec2{10, 10});
            player.wait(1.5);
        }
    }
};

TEST_F(EventStory, IsReadAndDressedThroughToTheNextChapter)
{
    arrive({.items = {{ItemId::Diamonds, 100}, {ItemId::Stamina, 80}}});
    openEvent(Play);
    player.takePicture("stories-chapters");
    EXPECT_EQ(player.read("challenge_count_label"), "Rounds: 5/5");

    player.tap("level_340101");
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    readUntil("letter_layer");
    readUntil("story_branches_layer");
    player.takePicture("stories-choice");
    tap("branches_02_bg");
    readUntil("item_detail");
    readUntil();
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    EXPECT_EQ(count(Playbills), 10) << "a story brings its present along";
    // The story has left all 5 rounds. The dressed level after it takes one, hence 4/5 further
    // down.
    EXPECT_EQ(attempts(), 5);
    expectBooksBalance();

    tap("level_340102");
    player.tap("button_40001");
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    readUntil();
    dressAndSeeResult(340102);
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    EXPECT_TRUE(player.seesSoon("Marigold"));
    readUntil();
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    EXPECT_EQ(player.read("challenge_count_label"), "Rounds: 4/5");

    tapIn("level_340102", "level_dress_reward");
    expectCountsOnce("/getonetimereward", [this] { player.tap("button_001"); });
    takeRewards();
    // 100 and 10 from the reward, which can be taken once: its button has gone afterwards.
    EXPECT_EQ(count(ItemId::Diamonds), 110);
    EXPECT_FALSE(findIn("level_340102", "level_dress_reward"));

    tap("level_340102");
    // The sweep uses up the 4 rounds that are left, so that the button for buying more can be
    // tried. One purchase fills them to 5 again.
    sweepAll();
    EXPECT_EQ(player.read("challenge_count_label"), "Rounds: 0/5");
    tap("challenge_add_btn");
    expectCountsOnce("/buy_ac_cd", [this] { player.tap("button_40039"); });
    player.wait(1);
    EXPECT_EQ(player.read("challenge_count_label"), "Rounds: 5/5");

    // Chapter 3402 stays locked until 340103, the last level before it, is cleared. Then it is
    // marked as new, but she isn't moved there.
    EXPECT_TRUE(findIn("chapter_3402", "chapter_unlock_icon"));
    tap("level_340103");
    player.tap("button_40001");
    dressAndSeeResult(340103);
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    EXPECT_TRUE(findIn("chapter_3401", "chapter_choose_frame")) << "she is back in her chapter";
    EXPECT_TRUE(findIn("chapter_3402", "chapter_new_icon"));
    player.takePicture("stories-chapter-done");
    tap("chapter_3402");
    EXPECT_TRUE(findIn("level_340201", "level_story_open"));
    expectBooksStayBalanced();
}

TEST_F(EventStory, SaysWhatIsLockedAndLeadsToItsExchangeAndPackages)
{
    arrive({.items = {{ItemId::Stamina, 1}, {ItemId::Diamonds, 20}}});
    ActivityScene* scene = openEvent(Play);
    // Three locks with a text each: the level before isn't done, the chapter before isn't done, or
    // the day hasn't come.
    expectTip("level_340102", "401000");
    expectTip("chapter_3402", "2717");
    expectTip("chapter_3403", "2718");
    tap("level_340101");
    EXPECT_EQ(shown(), GameNumber::ActivityScene) << "she is too tired";
    closePopups();

    tap("btn_package");
    EXPECT_TRUE(player.sees("Interval Tea"));
    player.takePicture("stories-packages");
    closePopups();
    tap("btn_exchange");
    EXPECT_EQ(scene->currentEvent(), BoxOffice);
    player.takePicture("stories-box-office");
}

TEST_F(EventStory, ALaterChapterOpensWhileThePageShows)
{
    arrive({.items = {{ItemId::Stamina, 1}}, .ranks = TwoChapters});
    openEvent(Play);
    EXPECT_TRUE(findIn("chapter_3402", "chapter_choose_frame")) << "the last one that is open";
    EXPECT_TRUE(findIn("chapter_3403", "chapter_time_bg"));
    tap("level_340201");
    ASSERT_TRUE(reaches(GameNumber::Dialogue)) << "she isn't too tired to read it again";
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    // Nothing is reopened here: the page that shows has to take the lock away by itself when the
    // day comes.
    passTime(3 * Day);
    player.wait(2);
    EXPECT_FALSE(findIn("chapter_3403", "chapter_time_bg"));
    tap("chapter_3403");
    EXPECT_TRUE(player.find("level_340301"));
    player.takePicture("stories-last-chapter");

    passTime(366 * Day);
    expectTip("level_340301", "2412");
}

TEST_F(EventStory, ALongChapterOpensAtTheLevelThatIsNext)
{
    ActivityChapterTemplate casting = ActivityChapterTemplate::get(Casting);
    // The row is a copy, so it is changed and then put into the tables, before she arrives. With 9
    // levels and 6 of them done, 340107 is next, and the page must scroll until its lower edge
    // meets that of level_enter_rect.
    casting.levelcount = 9;
    tables.set(std::vector{casting});
    arrive({.ranks = {{340101, S}, {340102, A}, {340103, C}, {340104, S}, {340105, S}, {340106, S}}});
    openEvent(Play);
    player.wait(1);
    const auto bottomOf = [this](const char* name) { return player.find(name)->toWorld({}).y; };
    EXPECT_NEAR(bottomOf("level_340107"), bottomOf("level_enter_rect"), 1);
}

TEST_F(EventStory, TheServerKeepsTheGates)
{
    arrive();
    wire::Player &fresh = secondAccount(), &far = secondAccount({.ranks = TwoChapters});
    // Gives the server's answer, where 0 means that the level was accepted. Asking directly gets
    // past the page, which would stop these taps itself.
    const auto clear = [](wire::Player& who, int level) {
        return who.ask("/stageclear", R"("stamina":30,"stage":)" + std::to_string(level));
    };
    EXPECT_NE(clear(fresh, 340102), 0) << "the level before it";
    EXPECT_NE(clear(fresh, 340201), 0) << "the chapter before it";
    EXPECT_NE(clear(far, 340301), 0) << "its day hasn't come";
    EXPECT_NE(clear(far, ChangeTemplate::all().begin()->id()), 0) << "a theme of the makeover";
    passTime(3 * Day);
    EXPECT_EQ(clear(far, 340301), 0);
    EXPECT_NE(far.ask("/getonetimereward", R"("stamina":30,"stage":340301)"), 0) << "it came with the story";

    const std::string sweep = R"("stamina":30,"stage":340102,"num":1)";
    // The same sweep is taken during the event and refused after it, so the refusal comes from the
    // date alone.
    EXPECT_EQ(far.ask("/stagesweep", sweep), 0);
    passTime(366 * Day);
    EXPECT_NE(far.ask("/stagesweep", sweep), 0);
    EXPECT_NE(clear(far, 340102), 0);
}

TEST_F(EventStory, TheSceneOfAChapterSharesItsAttemptsAmongItsLevels)
{
    arrive({.items = {{ItemId::Diamonds, 15}}, .ranks = {{340101, S}, {340102, A}, {340103, F}}});
    auto* scene =
        dynamic_cast<EventChapterScene*>(open(GameNumber::EventChapterScene, ChapterMapCommand::create(0, Casting, 0)));
    ASSERT_TRUE(scene);
    EXPECT_GT(Player::middleOf(player.find("level_340103")).y, Player::middleOf(player.find("level_340101")).y);
    EXPECT_FALSE(findIn("level_340102", "daily_times_add"));

    scene->clearLevelTask(340102);
    player.wait(3);
    closePopups();
    // The round was spent on 340102 but is missing at 340103 too: 5 less 1 for both.
    EXPECT_EQ(readIn("level_340103", "daily_times_num_label"), "4/5");
    tap("level_340102");
    sweepAll();
    player.takePicture("stories-chapter-scene");

    tapIn("level_340102", "daily_times_add");
    expectCountsOnce("/buysd", [this] { player.tap("button_40039"); });
    player.wait(1);
    EXPECT_EQ(readIn("level_340103", "daily_times_num_label"), "5/5");
    EXPECT_FALSE(findIn("level_340103", "daily_times_add"));
    // 15 less 10 for the rounds. They are full again, so the button for more is hidden as it was
    // at the start.
    EXPECT_EQ(count(ItemId::Diamonds), 5);

    scene->enterDialogueScene(340101);
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    // Going back from the story must lead to this scene and not to the event's page, from where
    // stories are read as well.
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::EventChapterScene));
    player.tap("jump_btn");
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    expectBooksStayBalanced();
}

} // namespace
