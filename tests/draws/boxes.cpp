/*
 * Plays through opening boxes and buying them for diamonds, first on the player's screen, then by
 * requests that a second account sends straight to the server. The fixture's helpers bring the
 * player to the dialog or the offer, set the number and tap the rewards away; the tests then
 * compare labels, item counts and sent requests. Tables are changed before the steps that read
 * them. The two server tests fix the seed or take chance away, so that their numbers can be
 * foretold.
 */
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"
#include "config/tables/Purchases.h"
#include "outside/LocalServers.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Wire.h"

namespace {

constexpr int Tin = 62901, Hatbox = 62902, Casket = 62903, CasketPackage = 102901;
constexpr int Gown = 322904, Crown = 392903, Heels = 382903;

class Boxes : public Journey {
protected:
    void openDialog(const std::map<int, int>& boxes)
    {
        arrive({.items = boxes});
        player.wait(0.5);
        tap("randombox_button");
    }
    // Works from the map and from the store. Anywhere but on the map it takes the package to be in
    // reach already, as it is after a purchase in the store.
    void openOffer()
    {
        if (shown() == GameNumber::ChapterMap) {
            player.wait(0.5);
            if (!player.find("package_button")) tap("menu_open");
            go("package_button", GameNumber::IapStore);
            tap("cloth_tab_layer");
        }
        tap("package_" + std::to_string(CasketPackage));
    }
    // One after the other, and their summary.
    void takeRewards()
    {
        ASSERT_TRUE(player.waitFor("item_detail"));
        // Ends once neither a reward nor the summary has shown for 1.5 seconds, so the number of
        // rewards needn't be known. Gaps between two rewards must stay shorter than that.
        while (player.waitUntil([this] { return player.find("item_detail") || player.find("reward_bg"); }, 1.5)) {
            player.wait(1);
            player.tap(engine::Vec2{10, 10});
            player.wait(0.6);
        }
    }
    void choose(const char* button, int times)
    {
        for (int i = 0; i < times; ++i) tap(button, 0.3);
    }
    // Its pieces then come by the guarantee alone.
    void makeCasketStingy()
    {
        // This is a copy of the row. The other two boxes are handed over as they are, so the
        // casket's first weight is all that changes.
        RandomBoxTemplate casket = RandomBoxTemplate::get(Casket);
        casket.weight1 = 0;
        tables.set<RandomBoxTemplate>({RandomBoxTemplate::get(Tin), RandomBoxTemplate::get(Hatbox), casket});
    }

    OwnTables tables;
};

TEST_F(Boxes, SomeAndThenAllAreOpened)
{
    arrive();
    EXPECT_FALSE(player.find("randombox_button"));
    arrive({.items = {{Hatbox, 1}, {Casket, 4}}});
    player.wait(1);
    EXPECT_TRUE(player.sees("5"));
    player.takePicture("boxes-map");
    tap("randombox_button");
    EXPECT_EQ(player.read("title_text_label"), "Picnic Hatbox");
    EXPECT_FALSE(player.find("prev_button"));
    player.takePicture("boxes-outfit");
    player.drag(engine::Vec2{640, 700}, engine::Vec2{200, 700}, 0.2);
    player.wait(1);
    EXPECT_FALSE(player.find("next_button"));
    choose("open_num_add_btn", 1);
    EXPECT_EQ(player.read("open_num_label"), "4");
    // The count began at all 4, and five taps down stop at 0, where the button sends nothing. One
    // tap up then makes it 1, which leaves 3 caskets.
    choose("open_num_reduce_btn", 5);
    tap("button_40110");
    EXPECT_EQ(sent("/opentreasurebox"), 0u);

    choose("open_num_add_btn", 1);
    tap("button_40110");
    takeRewards();
    EXPECT_EQ(player.read("title_text_label"), "Twilight Casket");
    EXPECT_TRUE(player.sees("Owned: 3"));
    tap("button_40110");
    takeRewards();
    EXPECT_EQ(player.read("title_text_label"), "Picnic Hatbox");
    tap("button_40110");
    takeRewards();
    EXPECT_FALSE(player.find("open_layer"));
    EXPECT_FALSE(player.find("randombox_button"));
    expectBooksStayBalanced();
}

TEST_F(Boxes, OneAmongTheContentsOfAnotherTellsWhatItHolds)
{
    openDialog({{Tin, 1}});
    player.takePicture("boxes-plain");
    tap("content_" + std::to_string(Hatbox));
    EXPECT_TRUE(player.sees("Owned: 0"));
    EXPECT_TRUE(player.sees("Apricot Pinafore"));
    player.takePicture("boxes-detail");
    tap("content_322903");
    EXPECT_FALSE(player.find("item_detail"));
    tap("title_close");
    tap("content_10001");
    EXPECT_TRUE(player.find("item_detail"));
}

TEST_F(Boxes, ARefusalTakesNothingAndALostReplyCountsOnce)
{
    openDialog({{Casket, 3}});
    refuseNext("/opentreasurebox", 9);
    tap("button_40110");
    EXPECT_TRUE(player.sees(TextHelper::translateEntryById("400002")));
    EXPECT_EQ(count(Casket), 3);
    // The refusal left all 3, and two taps down from there make it 1. The lost reply must then
    // cost one casket, so 2 remain.
    choose("open_num_reduce_btn", 2);
    expectCountsOnce("/opentreasurebox", [this] { tap("button_40110"); });
    takeRewards();
    EXPECT_EQ(count(Casket), 2);

    choose("open_num_reduce_btn", 1);
    // The second tap follows without a wait and must not open another casket: 2 become 1, not 0.
    player.tap("button_40110");
    player.tap("button_40110");
    takeRewards();
    EXPECT_EQ(count(Casket), 1);
    expectBooksStayBalanced();
}

TEST_F(Boxes, TheSixthInARowGivesAPieceThatSheLacks)
{
    makeCasketStingy();
    arrive({.items = {{ItemId::Diamonds, 200}, {Gown, 1}, {Heels, 1}}});
    openOffer();
    // A casket costs 30, so 200 diamonds pay for 6. The count begins at 1 and would reach 8, but
    // stops at 6, for 180. One tap down makes it 5, and 50 diamonds remain.
    choose("open_num_add_btn", 7);
    EXPECT_EQ(player.read("price_label"), "180") << "as many as she can pay for";
    choose("open_num_reduce_btn", 1);
    expectCountsOnce("/giftbuy", [this] { tap("buy_btn"); });
    takeRewards();
    EXPECT_EQ(count(Casket), 0);
    EXPECT_EQ(count(Crown), 0);

    comeAgain();
    openOffer();
    EXPECT_EQ(player.read("lucky_count_label"), "5/6");
    player.takePicture("boxes-offer");
    // This is the sixth casket, and the crown is the one piece she lacks. It costs 30 of the 50
    // diamonds, and the 20 left can't pay for another.
    tap("buy_btn");
    takeRewards();
    EXPECT_EQ(count(Crown), 1);
    EXPECT_EQ(count(ItemId::Diamonds), 20);
    closePopups();
    player.takePicture("boxes-store");

    openOffer();
    EXPECT_FALSE(player.find("lucky_progress_layer")) << "she lacks nothing";
    tap("buy_btn");
    EXPECT_FALSE(player.find("buy_btn"));
    EXPECT_TRUE(player.find("button_001")) << "it tells where to get diamonds";
    EXPECT_EQ(sent("/giftbuy"), 2u);
    expectBooksStayBalanced();
}

TEST_F(Boxes, ALimitBoundsTheCountAndRealMoneyBuysNone)
{
    PackageTemplate offer = PackageTemplate::get(CasketPackage);
    offer.LimitType = 1, offer.LimitTimes = 2;
    tables.set<PackageTemplate>({offer});
    arrive({.items = {{ItemId::Diamonds, 500}}});
    openOffer();
    // 500 diamonds would pay for 16 caskets, so it is the limit that stops the count at 2, for 60.
    choose("open_num_add_btn", 3);
    EXPECT_EQ(player.read("price_label"), "60");
    IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(CasketPackage)->priceType =
        IapGiftPackageItem::RealMoney;
    tap("buy_btn", 3);
    EXPECT_EQ(sent("/giftbuy") + sent("/preparecashbuy"), 0u);
}

TEST_F(Boxes, TheServerOpensOnlyWhatIsOwnedAndGoesByTheWeights)
{
    arrive();
    wire::Player& other = secondAccount({.items = {{Casket, 900}}});
    servers.game.change([](outside::World& world) { world.random.seed(29); });
    const auto open = [&](int box, int number) {
        return other.askAnew("/opentreasurebox", R"("stamina":30,"item_id":)" + std::to_string(box) + R"(,"num":)" +
                                                     std::to_string(number));
    };
    // In turn: something that is no box, none, fewer than none, one more than the 900 owned, and a
    // box that this account doesn't have.
    for (const auto& [box, number] :
         {std::pair{ItemId::Gold + 0, 1}, {Casket, 0}, {Casket, -1}, {Casket, 901}, {Tin, 1}})
        EXPECT_GT(open(box, number), 0) << number << " of " << box;
    ASSERT_EQ(open(Casket, 900), 0);
    std::map<int, int> won;
    for (const auto& prize : other.data()["items"].GetArray()) won[prize["item"].GetInt()] = prize["num"].GetInt();
    // That makes 90 heels, 27 gowns and 360 wins of gold. Gold comes as an amount, so it is
    // divided by 800 to get wins.
    EXPECT_NEAR(won[Heels], 900 * 0.2 * 0.5, 25);
    EXPECT_NEAR(won[Gown], 900 * 0.2 * 0.15, 14);
    EXPECT_NEAR(won[ItemId::Gold] / 800., 900 * 0.8 * 0.5, 40);
}

TEST_F(Boxes, OnePurchaseMayReachTheGuaranteeSeveralTimes)
{
    makeCasketStingy();
    arrive();
    wire::Player& other = secondAccount({.items = {{ItemId::Diamonds, 100'000}}});
    const auto buy = [&](int number) {
        return other.ask("/giftbuy",
                         R"("channel":"","gid":102901,"indexs":"","stamina":30,"num":)" + std::to_string(number));
    };
    EXPECT_EQ(buy(1000), 9);
    ASSERT_EQ(buy(20), 0);
    // The guarantee falls on the 6th, 12th and 18th of the 20 caskets and gives a lacking piece
    // each time, so all three come once. The 2 after the 18th stay on the counter.
    for (const int piece : {Gown, Crown, Heels}) EXPECT_EQ(other.number("/rewards/" + std::to_string(piece)), 1);
    EXPECT_EQ(other.number("/guaranteed"), 2);
}

} // namespace
