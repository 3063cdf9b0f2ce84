/*
 * Plays stories from their first line to the scene that follows, with the sample tables or with
 * rows that a test sets itself. The fixture opens a map first, so a dialogue has a scene below it
 * to return to. A test then starts a story with tell, goes on by taps and waits for the next
 * scene. Tests with their own rows must set them before the story starts. Where a level ends with
 * its story, the requests in the server's journal are counted too.
 */
#include "config/tables/Story.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "config/tables/Events.h"
#include "tests/support/LoggedIn.h"

namespace {

// A spot where a tap moves the story on without choosing anything.
constexpr Vec2 Anywhere{384, 250};
constexpr int EventLevel = 100101;

// A player who has just started a level on the map.
class Stories : public LoggedIn {
protected:
    // The targets are replaced before the map is opened, since the map itself is one of them.
    Stories()
    {
        replace<GameNumber::ChapterMap>();
        replace<GameNumber::Room>();
        open(GameNumber::ChapterMap, ChapterMapCommand::create(0, 1, 0));
    }
    // try_emplace adds the level only if it is absent, so a result that the server already holds
    // survives a second telling. The wait lets the scene come in before the first tap.
    void tell(int level, int part = 1)
    {
        // To the server she has come that far.
        servers.game.change([&](outside::World& world) { world.players.at(server.code).levels.try_emplace(level); });
        open(GameNumber::Dialogue, DialogueCommand::create(part, level));
        player.wait(1.5);
    }
    void tapOn(double wait = 1)
    {
        player.tap(Anywhere);
        player.wait(wait);
    }
    // Gives false when the scene hasn't come by the end of the wait, so the caller decides whether
    // that ends the test.
    bool comes(GameNumber number)
    {
        return player.waitUntil([number] { return shown() == number; });
    }
    static std::size_t scenes() { return SceneManager::getInstance()->entries().size(); }
};

TEST_F(Stories, SpeakersTakeTurnsUntilTheDressingRoomOpens)
{
    tell(101);
    EXPECT_TRUE(player.find("letter_layer"));
    for (int taps = 0; taps < 2; ++taps) tapOn(2);
    EXPECT_EQ(player.read("passage_other_name_label"), "Pin");
    EXPECT_TRUE(player.find("pet"));
    player.wait(1);
    tapOn();
    EXPECT_EQ(player.read("passage_major_name_label"), "Lina");
    // The pet belongs to the other speaker and must go when the turn passes to Lina.
    EXPECT_FALSE(player.find("pet"));
    // The limit ends the loop if a story gets stuck; the check after it then fails instead of the
    // test running for ever.
    for (int taps = 0; taps < 20 && shown() == GameNumber::Dialogue; ++taps) tapOn();
    EXPECT_TRUE(comes(GameNumber::Room));
    // The map and the dressing room: the dialogue was replaced, not left between them.
    EXPECT_EQ(scenes(), 2u) << "the way back leads past the story";
}

// The end is a picture: the ribbon is back.
TEST_F(Stories, EveryStoryOfTheSampleGameIsReadToItsEnd)
{
    for (const DialogueTemplate& line : DialogueTemplate::all()) {
        // Index 1 marks the first line of a story, so each story is told once and not once per
        // line. Its SpeakPre decides between part 1 and part 2.
        if (line.Index != 1) continue;
        SCOPED_TRACE(line.Key);
        tell(std::stoi(line.Level), line.SpeakPre ? 1 : 2);
        for (int taps = 0; taps < 30 && shown() == GameNumber::Dialogue; ++taps) {
            if (player.sees("So the ribbon came home.")) player.takePicture("story-end");
            tapOn(1.6);
        }
        EXPECT_NE(shown(), GameNumber::Dialogue);
    }
}

TEST_F(Stories, ASkippedStoryOpensTheDressingRoomAtOnce)
{
    tell(101);
    player.tap("skip_button");
    EXPECT_TRUE(comes(GameNumber::Room));
}

TEST_F(Stories, AStoryOnlyLevelCanBeSentAgainAfterAFailure)
{
    tell(202);
    servers.game.listener().addFault({.path = "/stageclear", .rt = 7});
    // Skipping ends the story, and for this level the end is what gets sent to the server. When
    // that is refused, the dialogue must stay and the level must not count as cleared.
    player.tap("skip_button");
    EXPECT_TRUE(player.seesSoon("That didn't work. Please try again."));
    player.wait(2);
    EXPECT_EQ(shown(), GameNumber::Dialogue);
    EXPECT_FALSE(TaskConfigHelper::isCleared(202));

    servers.game.listener().clearFaults();
    tapOn();
    // The refused request is in the journal too, so 2 means that this single tap has sent it once
    // more.
    ASSERT_TRUE(player.waitUntil([this] { return servers.journal.count("/stageclear") == 2; }));
    for (int taps = 0; taps < 10 && shown() == GameNumber::Dialogue; ++taps) tapOn(2);
    EXPECT_TRUE(comes(GameNumber::ChapterMap));
    EXPECT_TRUE(TaskConfigHelper::isCleared(202));

    tell(202);
    player.tap("skip_button");
    EXPECT_TRUE(comes(GameNumber::ChapterMap));
    // Still 2 after another reading: a level that is already cleared isn't sent again.
    EXPECT_EQ(servers.journal.count("/stageclear"), 2) << "reading it again costs nothing";
}

TEST_F(Stories, ChoicesAreTakenOnceEach)
{
    table<DialogueEventTemplate>(
        {{.Key = "1",
          .Level = "100101",
          .nextStep = 2,
          .Character = "5",
          .Text = "Hello",
          .Profile = true,
          .SpeakPre = true},
         {.Key = "2",
          .Level = "100101",
          .nextStep = -1,
          .Character = "2",
          .branch1Text = "Left",
          .branch1 = 3,
          .branch2 = 4,
          .branch2Text = "Right",
          .SpeakPre = true},
         {.Key = "3", .Level = "100101", .nextStep = 2, .Character = "998", .Text = "Night", .SpeakPre = true},
         {.Key = "4", .Level = "100101", .nextStep = 0, .Character = "2", .Text = "Home", .SpeakPre = true}});
    tell(EventLevel);
    // The first line has Profile set and shows a card that must be tapped away before the choices
    // come.
    EXPECT_TRUE(player.sees("Who is it?"));
    player.takePicture("story-card");
    player.wait(1);
    tapOn();
    EXPECT_FALSE(player.sees("Who is it?"));
    player.takePicture("story-choices");
    player.tap("branches_01_bg");
    player.wait(0.5);
    EXPECT_TRUE(player.sees("Night"));
    // The line of 998 is shown without the usual dialogue box.
    EXPECT_FALSE(player.find("dialogue_layer"));
    player.takePicture("story-night");
    tapOn();
    // The first choice was taken before, so this tap must lead nowhere: the choices stay, with
    // only the first marked as complete.
    player.tap("branches_01_bg");
    player.wait(0.5);
    EXPECT_TRUE(player.find("branches_01_complete"));
    EXPECT_FALSE(player.find("branches_02_complete"));
    player.takePicture("story-taken");
    player.tap("branches_02_bg");
    player.wait(1);
    EXPECT_EQ(player.read("passage_major_name_label"), "Lina");
    tapOn();
    EXPECT_TRUE(comes(GameNumber::Room));
}

TEST_F(Stories, GoOnWhenEveryChoiceWasTaken)
{
    table<DialogueEventTemplate>(
        {{.Key = "1", .Level = "100101", .nextStep = 2, .Character = "5", .Text = "Ask me!", .SpeakPre = true},
         {.Key = "2", .Level = "100101", .nextStep = -1, .branch1Text = "Who are you?", .branch1 = 3, .SpeakPre = true},
         {.Key = "3", .Level = "100101", .nextStep = 2, .Character = "5", .Text = "Pin.", .SpeakPre = true}});
    tell(EventLevel);
    tapOn();
    player.tap("branches_01_bg");
    player.wait(1);
    tapOn();
    EXPECT_TRUE(comes(GameNumber::Room));
}

// Where the fight is, and only skipped by those who know it.
TEST_F(Stories, TheStoryOfABossIsHeardOnce)
{
    constexpr int Boss = 9000001;
    table<BossTemplate>({{.Key = "9000001", .Name = "The Great Moth", .Background = "game/scene/loading/winter.png"}});
    table<DialogueTemplate>(
        {{.Key = "7", .Level = "9000001", .Index = 1, .Character = "5", .Text = "It eats wool!", .SpeakPre = true}});
    // The same player hears it twice. The first telling offers no way to skip; it is remembered,
    // so the second does. Both lead back to the map and not to the dressing room.
    for (const bool isKnown : {false, true}) {
        tell(Boss, 3);
        EXPECT_TRUE(player.sees("The Great Moth"));
        EXPECT_FALSE(player.find("back_button"));
        // Compares presence with expectation in one line: no button in the first round, one in the
        // second.
        EXPECT_EQ(player.find("skip_button") != nullptr, isKnown);
        player.takePicture("story-boss");
        if (isKnown)
            player.tap("skip_button");
        else
            tapOn();
        EXPECT_TRUE(comes(GameNumber::ChapterMap));
    }
}

TEST_F(Stories, LettersAndPicturesGoOnByTaps)
{
    // Three kinds of line follow each other: a letter, a picture and plain speech. Of the
    // picture's three steps only the last waits for a click, so its text has to appear without
    // further taps.
    table<DialogueEventTemplate>(
        {{.Key = "1",
          .Level = "100101",
          .nextStep = 2,
          .Character = "996",
          .Text = "Come and see us.",
          .SpeakPre = true,
          .lettertitle = "Dear Lina",
          .lettername = "Finn"},
         {.Key = "2",
          .Level = "100101",
          .nextStep = 3,
          .Character = "999",
          .ExpressionFile = "game/json/UI/System/level/chapter2.json",
          .SpeakPre = true},
         {.Key = "3", .Level = "100101", .nextStep = 0, .Character = "2", .Text = "Home", .SpeakPre = true}});
    table<CGTemplate>({{.Key = "1", .CG = "2", .Index = 1, .Type = 2, .JsonKey = "in"},
                       {.Key = "2", .CG = "2", .Index = 2, .Type = 9},
                       {.Key = "3", .CG = "2", .Index = 3, .Type = 1, .Text = "Far away", .Click = true, .Delay = 1}});
    tell(EventLevel);
    // This tap brings up the letter, and the next one leaves it for the picture.
    tapOn(1.5);
    EXPECT_TRUE(player.sees("Dear Lina"));
    player.takePicture("story-letter");
    tapOn(1);
    ASSERT_TRUE(player.seesSoon("Far away"));
    player.wait(0.5);
    player.takePicture("story-picture");
    tapOn();
    EXPECT_FALSE(player.sees("Far away"));
    EXPECT_EQ(player.read("passage_major_name_label"), "Lina");
}

TEST_F(Stories, TheOpeningPlaysByItselfAndLeadsBack)
{
    open(GameNumber::Opening, OpeningCommand::create(0));
    // There are no taps in this first run; the texts have to follow one another in time and end on
    // the map. The second run leaves by the skip button.
    ASSERT_TRUE(player.seesSoon("It opens Grandma's old dressing room."));
    player.wait(1);
    player.takePicture("opening-1");
    ASSERT_TRUE(player.seesSoon("And the whole lane is waiting to see what you wear."));
    player.wait(1);
    player.takePicture("opening-2");
    EXPECT_TRUE(comes(GameNumber::ChapterMap));

    open(GameNumber::Opening, OpeningCommand::create(0));
    player.tap("skip_button");
    EXPECT_TRUE(comes(GameNumber::ChapterMap));
}

} // namespace
