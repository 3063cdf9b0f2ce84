/*
 * Plays the dyeing studio through its screen. A test sets the stock with arrive(), comes in by a
 * button, by openAt() or by an item's way, picks a colour by its swatch and dyes. It then compares
 * what lies on the bench, what the player owns and how many "/dye" requests went out, since these
 * must agree. Refused and lost replies are staged before the tap they are meant for, because they
 * apply to the next request.
 */
#include "Classes/game/scene/studios/DyeingStudio.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"
#include "tests/studios/Studios.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Wire.h"

class Dyeing : public Studios {
protected:
    // Colour 0 leaves the choice of colour to the studio. Check the result before use, and fetch
    // it again with comesTo() after a visit to another scene.
    DyeingStudio* openAt(int piece, int color = 0)
    {
        open(GameNumber::DyeingStudio, DyeingStudioItemCommand::create(piece, color));
        return comesTo<DyeingStudio>(GameNumber::DyeingStudio);
    }
    static std::string swatch(int id) { return "swatch_" + std::to_string(id); }
    // For a dye that goes through: its result must be put away before the next tap can reach the
    // studio.
    void dye()
    {
        tap("dye_button");
        putAway();
    }
};

TEST_F(Dyeing, APairOfShoesGoesThroughAllItsColours)
{
    // Just enough for three dyes: Canvas to Poppy, Poppy to Sky, Sky back to Canvas. The three
    // threads are used up by the last one.
    arrive({.items = {{Canvas, 1}, {RoseDye, 1}, {SkyDye, 1}, {Thread, 3}}});
    auto* studio = enter<DyeingStudio>("dyeing_button", GameNumber::DyeingStudio);
    ASSERT_TRUE(studio);
    player.takePicture("dyeing-hair");
    tap("tab_dress");
    player.takePicture("dyeing-not-owned");
    tap("tab_shoes");
    EXPECT_EQ(studio->bench().targetId(), Poppy);
    EXPECT_FALSE(player.find(swatch(Canvas))) << "nothing to dye back yet";
    dye();
    EXPECT_EQ(count(Poppy), 1);
    EXPECT_EQ(count(Canvas) + count(RoseDye), 0);

    // A new colour starts from the undyed pair, which the first dye used up, so Poppy has to be
    // picked as the source by hand.
    tap(swatch(Sky));
    tap("dye_button", 0.3);
    EXPECT_TRUE(says("1420")) << "the undyed pair is gone";
    player.wait(3);
    tap("original_choose_btn");
    EXPECT_TRUE(showsIn("source_380011", "item_choose"));
    player.takePicture("dyeing-sources");
    tap("source_385001");
    EXPECT_EQ(player.read("count_count001"), "1/1");
    player.takePicture("dyeing-shoes");
    dye();
    EXPECT_EQ(count(Sky), 1);
    EXPECT_EQ(count(Poppy), 0);

    // Dyeing back chooses a source by itself: Sky is the only colour she has left.
    tap(swatch(Canvas));
    EXPECT_EQ(studio->bench().sourceId(), Sky);
    dye();
    EXPECT_EQ(count(Canvas), 1);
    EXPECT_EQ(count(Sky) + count(Thread), 0);
    EXPECT_FALSE(player.find(swatch(Canvas)));
    EXPECT_EQ(studio->bench().targetId(), Poppy);
    EXPECT_EQ(studio->bench().sourceId(), Canvas);
    EXPECT_EQ(sent("/dye"), 3u);
    expectBooksStayBalanced();
}

TEST_F(Dyeing, TheDialogMarksWhatWillBeUsedUp)
{
    // Two each of Poppy and Sky make a tie, so the choice of source for Canvas cannot rest on the
    // counts.
    arrive({.items = {{Canvas, 1}, {Poppy, 2}, {Sky, 2}}});
    DyeingStudio* studio = openAt(Canvas, Sky);
    ASSERT_TRUE(studio);
    tap("original_choose_btn");
    tap("source_385001");
    tap("diamond_add", 0);
    ASSERT_TRUE(comesTo<PBase>(GameNumber::IapStore));
    tap("back_button", 0);
    studio = comesTo<DyeingStudio>(GameNumber::DyeingStudio);
    ASSERT_TRUE(studio);
    EXPECT_EQ(studio->bench().sourceId(), Poppy) << "it waits in the pot";
    tap(swatch(Canvas));
    EXPECT_EQ(studio->bench().sourceId(), Poppy) << "of equals the higher id";
    // Another target drops the earlier source: Poppy was on the bench, and now the undyed pair is
    // marked again.
    tap(swatch(Sky));
    tap("original_choose_btn");
    EXPECT_TRUE(showsIn("source_380011", "item_choose"));
    EXPECT_FALSE(showsIn("source_385001", "item_choose"));
}

TEST_F(Dyeing, AColourThatIsStillToComeIsNotOffered)
{
    arrive({.items = {{Canvas, 1}}});
    DressItem* poppy = ItemDataManager::getInstance()->getDressById(Poppy);
    // Poppy is hidden for an hour of server time. The old value goes back before the first ASSERT,
    // which would leave the test at once and keep the shared piece changed for later tests.
    const int64_t always = std::exchange(poppy->hideUntil, ScheduleManager::getServerTime() + 3600);
    DyeingStudio* studio = openAt(Canvas, Poppy);
    poppy->hideUntil = always;
    ASSERT_TRUE(studio);
    EXPECT_EQ(studio->bench().targetId(), Sky);
    EXPECT_FALSE(player.find(swatch(Poppy)));
}

TEST_F(Dyeing, AWayLeadsToTheColourAndSheFindsItAgain)
{
    arrive();
    PBase::getInstance()->showItemAccess(Sky, 2999, 2);
    player.wait(0.8);
    takeWay("1322");
    auto* studio = comesTo<DyeingStudio>(GameNumber::DyeingStudio);
    ASSERT_TRUE(studio);
    EXPECT_EQ(studio->bench().targetId(), Sky);
    tap("count_frame001");
    takeWay("1301");
    ASSERT_TRUE(comesTo<PBase>(GameNumber::DressStore));
    tap("back_button", 0);
    studio = comesTo<DyeingStudio>(GameNumber::DyeingStudio);
    ASSERT_TRUE(studio);
    EXPECT_EQ(studio->bench().targetId(), Sky);

    // A dyed piece selects the undyed one of its group, as the grid has one cell for all colours.
    // Canvas is no hair, so the second call falls back to a piece of the hair tab.
    studio->initStudioMenu(SideDressType::Shoes, Poppy);
    EXPECT_EQ(studio->grid()->selectedId(), Canvas);
    studio->initStudioMenu(SideDressType::Hair, Canvas);
    EXPECT_EQ(studio->grid()->selectedId(), 310002);
}

TEST_F(Dyeing, ARefusalChangesNothingAndALostReplyCountsOnce)
{
    // Two of everything would pay for a second dye, so a request counted twice would show as two
    // Poppies.
    arrive({.items = {{Canvas, 2}, {RoseDye, 2}, {Thread, 2}}});
    ASSERT_TRUE(openAt(Canvas));
    refuseNext("/dye", 9);
    tap("dye_button", 0.3);
    EXPECT_TRUE(says("400002"));
    EXPECT_EQ(count(Canvas), 2);
    expectCountsOnce("/dye", [this] { player.tap("dye_button"); });
    EXPECT_EQ(count(Poppy), 1);
}

TEST_F(Dyeing, AnAnswerThatComesLateLeavesNothingOnTheBenchThatIsUsedUp)
{
    // With a single Canvas, the dye whose reply is lost has already used up what the bench still
    // shows.
    arrive({.items = {{Canvas, 1}, {RoseDye, 1}, {SkyDye, 1}, {Thread, 2}}});
    ASSERT_TRUE(openAt(Canvas));
    loseNextReply("/dye");
    tap("dye_button", 3);
    EXPECT_EQ(count(Canvas), 1) << "nobody can say what became of it";
    // This tap asks for Sky but only brings the answer to the first dye: she gets Poppy, the
    // source reads "0/1", and the number of requests stays at one.
    tap(swatch(Sky));
    tap("dye_button");
    putAway();
    EXPECT_EQ(count(Poppy), 1);
    EXPECT_EQ(player.read("count_count001"), "0/1");
    EXPECT_EQ(sent("/dye"), 1u);
    expectBooksBalance();
}

TEST_F(Dyeing, ARefusalForWhatALostAnswerHasUsedUpBringsThatAnswer)
{
    arrive({.items = {{Canvas, 1}, {RoseDye, 1}, {Thread, 1}}});
    ASSERT_TRUE(openAt(Canvas));
    loseNextReply("/dye");
    tap("dye_button", 3);
    // Any request that names the used-up Canvas will do here. It makes the game catch up with the
    // lost dye without another tap in the studio.
    OutfitBoxes::fill(0, {Canvas}, {});
    player.wait(1);
    EXPECT_EQ(count(Canvas), 0);
    EXPECT_EQ(count(Poppy), 1);
    expectBooksBalance();
}

TEST_F(Dyeing, AnEventLocksAPieceUntilItsConditionWasOwned)
{
    OwnTables tables;
    tables.set<ActivityTemplate>(
        {{.Key = "1", .ActivityType = 28, .OpenType = 1, .StartTime = 2030010100, .OpenTime = 999}});
    // The condition lists two pieces, and dyeing hair to 310003 further down is enough to meet it.
    tables.set<DyeingActivity>({{.Key = "380011", .Condition = "322806;310003", .activityId = 1}});
    const Start start{.items = {{Canvas, 1}, {RoseDye, 2}, {Thread, 1}}};
    arrive(start);
    // A second account with the same stock asks the server directly, which shows that the lock
    // does not depend on the grey button.
    EXPECT_EQ(secondAccount(start).ask("/dye", R"("nitem":385001,"oitem":380011,"tranid":"1")"), 3);
    DyeingStudio* studio = openAt(Canvas);
    ASSERT_TRUE(studio);
    // Grey is only a look: the button still takes the tap and answers with the reason.
    EXPECT_TRUE(studio->getDyeBtn()->isGrayEnabled());
    tap("dye_button", 0.3);
    EXPECT_TRUE(says("401044"));

    tap("tab_hair");
    tap(swatch(310003));
    dye();
    tap("tab_shoes");
    EXPECT_FALSE(studio->getDyeBtn()->isGrayEnabled());
    dye();
    EXPECT_EQ(count(Poppy), 1);
}

TEST_F(Dyeing, OpensOnTheFirstTabAndBearsAnEmptyTable)
{
    OwnTables tables;
    tables.set<DyeingTemplate>({{.Key = "380011", .groupId = 1, .colornum = "#ffffff", .tag = "1", .consumeId = Canvas},
                                {.Key = "385001", .groupId = 1, .colornum = "#ff0000", .consumeId = Canvas}});
    arrive();
    DyeingStudio* studio = openAt(0);
    ASSERT_TRUE(studio);
    EXPECT_EQ(studio->grid()->selectedId(), Canvas);
    backToMap();

    // The table is emptied while the game runs. The scene must still open, without material
    // frames, and the dye button must send nothing.
    tables.set<DyeingTemplate>({});
    ASSERT_TRUE(openAt(Canvas, Poppy));
    EXPECT_FALSE(player.find("count_frame001"));
    tap("dye_button");
    EXPECT_EQ(sent("/dye"), 0u);
}

TEST_F(Dyeing, TheGuideShowsSamplesAndDyesForNothing)
{
    arrive();
    DyeingStudio* studio = openAt(Canvas);
    ASSERT_TRUE(studio);
    EXPECT_TRUE(showsIn(cell(Canvas), "item_get"));
    // She owns no Canvas, as the mark above shows. The claim puts samples on the bench, so the
    // counts read "1/1" and the mark disappears.
    QzBase* claim = studio->createClaimDyeItem("385001");
    ASSERT_TRUE(claim);
    player.wait(0.8);
    player.tap(claim->nodeInstance());
    putAway();
    EXPECT_EQ(player.read("count_count001"), "1/1");
    EXPECT_EQ(player.read("count_count002"), "1/1");
    EXPECT_FALSE(showsIn(cell(Canvas), "item_get"));
    // The argument true asks for the free dye. Afterwards she really owns Poppy, which keeps the
    // mark off the cell that stands for the whole group.
    expectCountsOnce("/dye", [studio] { studio->dye(true); });
    EXPECT_EQ(count(Poppy), 1);
    EXPECT_FALSE(showsIn(cell(Canvas), "item_get"));
    expectBooksStayBalanced();
}
