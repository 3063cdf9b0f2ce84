/*
 * Plays the studio that turns several pieces into a better one, and asks its model directly for
 * lists and chains. The tests choose a piece and an amount, check the tips at the limits, and send
 * "/dressUpgrade". The amount is bounded both by the materials and by the room for the result in
 * the wardrobe.
 */
#include "Classes/game/scene/studios/UpgradeScene.h"
#include "Classes/game/util/studios/UpgradeModel.h"
#include "config/tables/Studios.h"
#include "outside/android/Android.h"
#include "tests/studios/Studios.h"
#include "tests/support/OwnTables.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class Upgrade : public Studios {
protected:
    UpgradeScene* openAt(int piece)
    {
        open(GameNumber::UpgradeScene, UpgradeCommand::create(piece));
        return comesTo<UpgradeScene>(GameNumber::UpgradeScene);
    }
    // For taps that lead to nothing but a message.
    void expectTip(const char* button, const char* textId)
    {
        tap(button);
        EXPECT_TRUE(says(textId)) << button;
        player.wait(2); // until it is out of the next one's way
    }
};

TEST_F(Upgrade, TwoAtOnceAndTheWholeChain)
{
    // One upgrade takes two Aprons, two threads and 300 gold. Five Aprons therefore allow two
    // upgrades, although thread and gold would last for more.
    arrive({.items = {{Apron, 5}, {Thread, 9}, {Gold, 1000}}});
    auto* studio = enter<UpgradeScene>("update_button", GameNumber::UpgradeScene);
    ASSERT_TRUE(studio);
    EXPECT_THAT(studio->grid()->goods(), ElementsAre(Hat));
    EXPECT_FALSE(player.find("count_label_layer003"));
    player.takePicture("upgrade-event");
    expectTip("level_button", "1420");
    expectTip("tab_hair", "500549");

    tap("tab_dress");
    EXPECT_TRUE(showsIn(cell(Apron), "item_ready"));
    // The amount starts at 1, so it cannot go down. It stops at 2, whether reached by plus or by
    // the button for the most.
    expectTip("number_reduce", "500546");
    tap("number_plus");
    expectTip("number_plus", "500547");
    tap("number_reduce");
    tap("number_max");
    expectTip("number_max", "500548");
    EXPECT_EQ(player.read("count_count001"), "5/4");
    EXPECT_EQ(player.read("count_count003"), "600");
    player.takePicture("upgrade-two");
    // A purchase that is paid out in the middle refreshes the possessions. The chosen amount must
    // survive that, and no upgrade may be sent by it.
    android.raise(android.report(android.store().buy("diamonds_60", outside::StoreReceipt::accountTagOf(code)), false));
    putAway();
    EXPECT_EQ(player.read("number_label"), "2") << "diamonds that arrive change nothing";
    EXPECT_EQ(sent("/dressUpgrade"), 0u);

    expectCountsOnce("/dressUpgrade", [this] { player.tap("level_button"); });
    closePopups();
    EXPECT_EQ(count(Frock), 2);
    EXPECT_EQ(count(Apron), 1);
    EXPECT_EQ(count(Thread), 5);
    EXPECT_EQ(count(Gold), 400);
    // The amount falls back to 1, and the single Apron left is too little for the ready mark.
    EXPECT_EQ(player.read("number_label"), "1");
    EXPECT_FALSE(showsIn(cell(Apron), "item_ready"));
    EXPECT_FALSE(showsIn(cell(Frock), "item_get"));

    tap(cell(Frock));
    tap("item_detail");
    EXPECT_TRUE(player.sees("Shop Apron") && player.sees("Opening Gown"));
    player.takePicture("upgrade-chain");
    expectBooksStayBalanced();
}

TEST_F(Upgrade, TheResultMustFitIntoTheWardrobe)
{
    // The materials would do for more, but with 98 Crowns there is room for just one. After that
    // the studio refuses by itself, so only one request goes out.
    arrive({.items = {{Hat, 5}, {Lace, 30}, {Crown, 98}}});
    ASSERT_TRUE(openAt(Hat));
    expectTip("number_plus", "500547");
    tap("level_button");
    putAway();
    expectTip("level_button", "500556");
    EXPECT_EQ(sent("/dressUpgrade"), 1u);
}

TEST_F(Upgrade, WaysSelectThePieceBeforeAndSheFindsItAgain)
{
    arrive();
    UpgradeScene* studio = openAt(Frock);
    ASSERT_TRUE(studio);
    tap("item001_get");
    // This way stays in the same scene and selects the piece that Frock is made from.
    takeWay("1340");
    EXPECT_EQ(PBase::getInstance(), studio);
    EXPECT_EQ(studio->grid()->selectedId(), Apron);
    tap("item003_get", 0);
    ASSERT_TRUE(comesTo<PBase>(GameNumber::IapStore));
    closePopups();
    tap("back_button", 0);
    studio = comesTo<UpgradeScene>(GameNumber::UpgradeScene);
    ASSERT_TRUE(studio);
    EXPECT_EQ(studio->grid()->selectedId(), Apron);
}

TEST_F(Upgrade, ListsWhatHasBegunAndBearsAnEmptyTable)
{
    OwnTables tables;
    // One piece and one thread make the result, so the rows differ only in their links, start and
    // arrangement.
    const auto row = [](int piece, int result, int start, int arrange = 0) {
        return UpdateTemplate{.Key = std::to_string(piece),
                              .selfnum = 1,
                              .m1id = Thread,
                              .m1num = 1,
                              .upid = result,
                              .StartTime = start,
                              .arrange = arrange};
    };
    // 320004 has start 0 and 320005 begins later, so neither is listed. The list runs from the
    // highest id down, and the arrangement 5 of 320003 does not move it.
    tables.set<UpdateTemplate>({row(320001, 320002, 1), row(320002, 320003, 2030010100), row(320003, 320001, 1, 5),
                                row(320004, 320005, 0), row(320005, 320006, 2031010100), row(320007, 320008, 1)});
    arrive();
    EXPECT_THAT(UpgradeModel::getItemBySideType(SideDressType::Dress), ElementsAre(320007, 320003, 320002, 320001));
    // A chain is followed in both directions, also through rows that are not listed. In a circle
    // each piece appears once, which is what ends the walk.
    EXPECT_THAT(UpgradeModel::getUpgradeChain(320005), ElementsAre(320004, 320005, 320006));
    EXPECT_THAT(UpgradeModel::getUpgradeChain(320001), ElementsAre(320001, 320002, 320003)) << "a circle ends";

    tables.set<UpdateTemplate>({});
    ASSERT_TRUE(openAt(Apron));
    EXPECT_FALSE(player.find("level_button"));
}
