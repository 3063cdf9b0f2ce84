/*
 * Plays the studio in which five spare pieces are given for one draw from a chest. The tests open
 * a chest by tap or command, fill the slots by hand or with the fill button, and send "/syndraw".
 * Throughout, the last piece of a kind must stay with the player, and the slots may hold only what
 * she can still give, also after refusals, lost replies, new saves and visits to other scenes.
 * Prizes are random, so the tests mostly compare what was given.
 */
#include "Classes/game/scene/studios/SyntheticDrawStudio.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "tests/studios/Studios.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class Exchange : public Studios {
protected:
    // With mode 2 the value is the number of a chest. With mode 1 it is the id of an item, as with
    // Lace, which leads to chest 1.
    SyntheticDrawStudio* openWith(int value, int mode = 2)
    {
        open(GameNumber::SyntheticDrawStudio, SyntheticStudioCommand::create(value, mode));
        return comesTo<SyntheticDrawStudio>(GameNumber::SyntheticDrawStudio);
    }
    // Reads "left/spare": three Ponytails with two in the slots give "0/2". The cell has to be in
    // view, because its label is read straight from the node.
    std::string spare(int id)
    {
        return player.find(cell(id))->findByName("item_count_label")->userObjectAs<Label>()->text();
    }
    // Counts from the first slot to the first empty one. A gap would hide the slots behind it, so
    // the result also shows that pieces move up when one is taken out.
    int filledSlots()
    {
        int filled = 0;
        while (filled < 5 && showsIn("item_layer00" + std::to_string(filled + 1), "slot_piece")) ++filled;
        return filled;
    }
};

TEST_F(Exchange, SheFillsTheSlotsByHand)
{
    OwnTables tables;
    lockLastChest(tables);
    arrive({.items = {{Ponytail, 3}, {Cardigan, 5}, {Poppy, 9}, {Canvas, 2}, {320001, 4}}});
    auto* studio = enter<SyntheticDrawStudio>("exchange_button", GameNumber::SyntheticDrawStudio);
    ASSERT_TRUE(studio);
    player.takePicture("exchange-chests");
    tap("box_003");
    EXPECT_TRUE(player.find("box_layer")) << "it is locked";
    tap("box_001");
    EXPECT_TRUE(player.sees(TextHelper::fillIn("2054", {{"<num>", "1"}})));
    player.takePicture("exchange-nothing-spare");
    tap("back_button");
    tap("box_002");
    EXPECT_THAT(studio->grid()->goods(), ElementsAre(Cardigan, Ponytail, Canvas, Poppy)) << "dyed pieces last";
    EXPECT_TRUE(showsIn(cell(Canvas), "dye_icon"));

    // Seven taps for five slots: the third Ponytail is refused because it is her last, and the
    // third Cardigan because two Ponytails, one Canvas and two Cardigans have filled the slots.
    for (const int piece : {Ponytail, Ponytail, Ponytail, Canvas, Cardigan, Cardigan, Cardigan}) tap(cell(piece), 0.5);
    EXPECT_EQ(spare(Ponytail), "0/2") << "her last one stays";
    EXPECT_EQ(spare(Cardigan), "2/4") << "the slots are full";
    EXPECT_FALSE(player.find("fill_button"));
    player.takePicture("exchange-full");
    // The third slot holds Canvas. The count of four proves that the Cardigans behind it moved up;
    // with a gap it would be two.
    tap("item_layer003");
    EXPECT_EQ(filledSlots(), 4);
    EXPECT_EQ(spare(Canvas), "1/1");
    EXPECT_FALSE(player.find("exchange_button"));
    tap(cell(Cardigan));

    refuseNext("/syndraw", 9);
    tap("exchange_button", 0.3);
    EXPECT_TRUE(says("400002"));
    EXPECT_EQ(filledSlots(), 5);
    // The place is remembered because the second tap must land there after the button has given
    // way to the prize. Such a hasty double tap must not close the prize.
    const Vec2 button = Player::middleOf(player.find("exchange_button"));
    player.tap(button);
    ASSERT_TRUE(player.waitFor("item_detail"));
    player.tap(button);
    player.wait(1);
    EXPECT_TRUE(player.find("item_detail")) << "she has hardly seen it";
    putAway();
    // Two of three Ponytails and three of five Cardigans are gone. Canvas was taken out again, so
    // both pairs are still there.
    EXPECT_EQ(count(Ponytail), 1);
    EXPECT_EQ(count(Cardigan), 2);
    EXPECT_EQ(count(Canvas), 2);
    // Whatever was drawn must be one of these, so only the sum can be checked.
    EXPECT_GT(count(Pearls) + count(RoseDye) + count(SkyDye) + count(412801) + count(Recipe + Gown), 0);
    EXPECT_EQ(filledSlots(), 0);
    EXPECT_FALSE(player.find(cell(Ponytail)));
    expectBooksStayBalanced();
}

TEST_F(Exchange, TheSlotsFillThemselvesAsFarAsPiecesAreSpare)
{
    // Four of each are spare. The first fill takes four Ponytails and one Cardigan, which leaves
    // three spare Cardigans: too few for a second exchange.
    arrive({.items = {{Ponytail, 5}, {Cardigan, 5}}});
    ASSERT_TRUE(openWith(2));
    tap("fill_button");
    tap("diamond_add", 0);
    ASSERT_TRUE(comesTo<PBase>(GameNumber::IapStore));
    tap("back_button", 0);
    ASSERT_TRUE(comesTo<PBase>(GameNumber::SyntheticDrawStudio));
    expectCountsOnce(
        "/syndraw", [this] { player.tap("exchange_button"); }, [this] { player.tap("button_001"); });
    closePopups();
    EXPECT_EQ(count(Ponytail), 1);
    EXPECT_EQ(count(Cardigan), 4);
    tap("fill_button");
    EXPECT_EQ(filledSlots(), 3);
    EXPECT_FALSE(player.find("exchange_button"));
    expectBooksStayBalanced();
}

TEST_F(Exchange, AfterALateAnswerOnlyWhatSheHasntGivenStaysInTheSlots)
{
    // Eight Ponytails are spare, so the fill takes five of them and no Canvas.
    arrive({.items = {{Ponytail, 9}, {Canvas, 3}}});
    ASSERT_TRUE(openWith(2));
    tap("fill_button");
    loseNextReply("/syndraw");
    tap("exchange_button");
    closePopups();
    // Canvas replaces the fifth Ponytail while the first exchange is still unanswered. The next
    // tap brings that answer: nine Ponytails become four, the ones in the slots are cleared, and
    // Canvas alone remains.
    tap("item_layer005");
    tap(cell(Canvas));
    EXPECT_EQ(filledSlots(), 5);
    tap("exchange_button");
    putAway();
    EXPECT_EQ(sent("/syndraw"), 1u);
    EXPECT_EQ(count(Ponytail), 4);
    EXPECT_EQ(filledSlots(), 1);
    EXPECT_EQ(spare(Canvas), "1/2");
    EXPECT_TRUE(player.find("fill_button"));
    expectBooksBalance();
}

TEST_F(Exchange, CommandsOpenOnlyChestsThatAreOpen)
{
    OwnTables tables;
    lockLastChest(tables);
    arrive();
    // Chest 0 means that none was opened and the overview with the boxes stays. Chest 3 is the
    // locked one, and mode 3 opens nothing even with the number of an open chest.
    for (const auto& [value, mode, chest] :
         {std::tuple{Lace, 1, 1}, {ItemId::Diamonds, 1, 0}, {Buns, 1, 0}, {3, 2, 0}, {9, 2, 0}, {2, 3, 0}}) {
        SyntheticDrawStudio* studio = openWith(value, mode);
        ASSERT_TRUE(studio);
        EXPECT_EQ(studio->getCurOpeTreasureChestId(), chest) << value;
        EXPECT_EQ(player.find("box_layer") != nullptr, chest == 0) << value;
    }
    // The last command opened no chest, so what she finds on her return can only come from this
    // tap.
    tap("box_002");
    open(GameNumber::DyeingStudio);
    tap("back_button", 0);
    ASSERT_TRUE(comesTo<PBase>(GameNumber::SyntheticDrawStudio));
    EXPECT_TRUE(player.sees("Pearl buttons"));
}

TEST_F(Exchange, TheGuidesSamplesAreTakenOnceWhenItSucceeds)
{
    arrive({.items = {{Ponytail, 7}}});
    SyntheticDrawStudio* studio = openWith(2);
    ASSERT_TRUE(studio);
    QzBase* claim = studio->createClaimResolveItem("310007");
    ASSERT_TRUE(claim);
    player.wait(0.8);
    player.tap(claim->nodeInstance());
    putAway();
    // Loads a new save while the samples are in use. The save is read in before the event goes
    // out, so that listeners see the new data; the samples must outlast both.
    NetworkDataHelper::getSave([](int, const Json* reply) {
        ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(reply->find("save")));
        Events::get().dispatch("99DailyUpdate");
    });
    player.wait(0.5);
    player.tap(studio->getResolveItem("")->nodeInstance());
    EXPECT_EQ(filledSlots(), 5) << "also after a new save";
    player.wait(0.5); // the button has changed under her finger
    expectCountsOnce("/syndraw", [this, studio] { player.tap(studio->getResolveSureBtn()->nodeInstance()); });
    // The samples were given, not her own pieces, so all seven Ponytails are still there.
    EXPECT_EQ(count(Ponytail), 7);
    EXPECT_EQ(count(412801), 1);
}

TEST_F(Exchange, RowsFarDownAreMarkedWhenTheyComeIntoView)
{
    Start start;
    // The stock is built from the piece table before arrive(), so the table may have to be loaded
    // here first.
    if (ItemDataManager::getInstance()->dressMap.empty()) ItemDataManager::getInstance()->initConfigData();
    // Three of each piece leave two spare, and there are enough kinds to push the last row out of
    // view.
    for (const DressItem* piece : ItemDataManager::getInstance()->getDressByStar(2, false)) start.items[piece->id] = 3;
    arrive(start);
    SyntheticDrawStudio* studio = openWith(2);
    ASSERT_TRUE(studio);
    GoodsItemPanel* grid = studio->grid();
    const int first = grid->goods().front(), last = grid->goods().back();
    ASSERT_FALSE(player.find(cell(last)));

    // The place is measured while the rows stand still, before the entry animation moves them.
    const Vec2 place = Player::middleOf(player.find(cell(first)));
    grid->playEnterAni();
    player.step(2);
    Input::get().touchBegan(0, place); // the player's own finger would wait
    player.step(2);
    Input::get().touchEnded(0, place);
    player.wait(1);
    EXPECT_EQ(filledSlots(), 0) << "no tap counts while the rows come in";
    tap(cell(first));
    // One drag for every four pieces is enough to bring the last row into view, as the check of
    // its label demands.
    const std::size_t drags = grid->goods().size() / 4;
    const Vec2 firstRow = Player::middleOf(player.find(cell(first))), lowerEdge{firstRow.x, 60};
    for (std::size_t i = 0; i < drags; ++i) player.drag(lowerEdge, firstRow);
    player.wait(2);
    EXPECT_EQ(filledSlots(), 1) << "a drag is no tap";
    EXPECT_EQ(spare(last), "2/2");
    Events::get().dispatch("99DailyUpdate");
    player.wait(0.5);
    EXPECT_TRUE(player.find(cell(last))) << "news leave the list where it is";
    // Back at the top, the first cell must again show its spare count and its mark, although its
    // row was out of view in between.
    for (std::size_t i = 0; i < drags; ++i) player.drag(firstRow, lowerEdge);
    player.wait(2);
    EXPECT_EQ(spare(first), "1/2");
    EXPECT_TRUE(showsIn(cell(first), "item_selected"));
}
