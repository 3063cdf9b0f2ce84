/*
 * Buys and marks things through the player ann, and checks both the reply she gets and what the
 * server has booked. SetUp lets her begin, and the expected sums start from 100 diamonds and 2000
 * gold. Days and pauses pass by shifting the game server's clock.
 */
#include "tests/support/Town.h"

namespace {

class Shop : public Town {
protected:
    void SetUp() override { ASSERT_TRUE(ann.begin()); }
    // Whatever is passed as more follows directly on the offer's number, so it has to begin with a
    // comma.
    int buy(int offer, const std::string& more = {})
    {
        return ann.ask("/mallbuy", R"("channel":"GOOGLE_PLAY","stamina":30,"bid":)" + std::to_string(offer) + more);
    }
};

// Offer 201 costs 30 diamonds for 500 gold, twice a day. Three purchases over two days leave 100 -
// 90 = 10 diamonds.
TEST_F(Shop, OffersHavePricesAndLimits)
{
    ASSERT_EQ(buy(201), 0);
    EXPECT_EQ(ann.number("/diamond"), 30);
    EXPECT_EQ(ann.number("/bitems/0/num"), 500);
    EXPECT_EQ(known().count(outside::Gold), 2500);
    EXPECT_EQ(buy(201), 0);
    EXPECT_EQ(buy(201), 2) << "two a day";
    ann.ask("/getsave");
    // The save holds what is left of the limit, not what was used: two of two bought gives 0.
    EXPECT_EQ(ann.number("/save/mall_status/201/daily_limit/limit"), 0);
    servers.game.shiftClock(86400);
    EXPECT_EQ(buy(201), 0);
    // Only the second purchase of the new day, so the limit allows it and the lack of diamonds
    // decides.
    EXPECT_EQ(buy(201), 1) << "ten diamonds left";
    EXPECT_EQ(known().count(outside::Diamonds), 10);
    EXPECT_EQ(buy(999), 9);
}

TEST_F(Shop, AVideoGivesMoreStaminaThanFitsAndThenPauses)
{
    ASSERT_EQ(buy(207), 0);
    EXPECT_EQ(ann.number("/final_stamina"), 35);
    EXPECT_EQ(buy(207), 2);
    // One second more than half an hour.
    servers.game.shiftClock(1801);
    EXPECT_EQ(buy(207), 0);
}

TEST_F(Shop, FavouritesStandInTheSave)
{
    // Path and item together make a tranid that differs for each question here, so no answer can
    // be the stored reply to an earlier one.
    const auto mark = [&](const char* path, const std::string& item) {
        return ann.ask(path, "\"item_id\":" + item + ",\"tranid\":\"" + path + item + '"');
    };
    EXPECT_EQ(mark("/addwearitemtobookmark", "320001"), 0);
    EXPECT_EQ(mark("/addwearitemtobookmark", "330001"), 0);
    EXPECT_EQ(mark("/addwearitemtobookmark", "999999"), 9);
    EXPECT_EQ(mark("/deletewearitemtobookmark", "320001"), 0);
    ann.ask("/getsave");
    // The exact text shows that the deleted item is gone and that the refused 999999 left nothing
    // behind.
    EXPECT_EQ(outside::toJson(ann.data()["save"]["items_bm"]), R"({"330001":1})");
}

TEST_F(Shop, ClothesArePaidTogetherOrNotAtAll)
{
    tables.world.set<ItemTemplate>(
        {{.Key = "330002", .hide = 1}, {.Key = "340002", .hide = 1}, {.Key = "350002", .hide = 1}});
    // The prices are set against 2000 gold and 100 diamonds: 1500 gold and 60 diamonds can be
    // paid, but 120 diamonds can't.
    tables.world.set<FashionshopTemplate>({{.Key = "330002", .moneytype = outside::Gold, .price = 1500},
                                           {.Key = "340002", .moneytype = outside::Diamonds, .price = 60},
                                           {.Key = "350002", .moneytype = outside::Gold, .price = 2'000'000'000}});
    const auto buyClothes = [&](const std::string& items) {
        return ann.ask("/buy", "\"items\":[" + items + "],\"tranid\":\"" + items + '"');
    };
    EXPECT_EQ(buyClothes("330002,340002,340002"), 9) << "there is the gold, but not the diamonds";
    // The sum is 4,000,000,000, while a 32-bit int ends at 2,147,483,647. An overflowed sum would
    // be negative and look affordable.
    EXPECT_EQ(buyClothes("350002,350002"), 9) << "twice that price is more than an int holds";
    EXPECT_EQ(known().count(outside::Gold), 2000);
    EXPECT_EQ(buyClothes("330002,340002"), 0);
    EXPECT_EQ(known().count(outside::Gold), 500);
    EXPECT_EQ(known().count(outside::Diamonds), 40);
    EXPECT_TRUE(known().owns(330002) && known().owns(340002));
    ann.ask("/getsave");
    EXPECT_EQ(ann.data()["save"]["summary"]["buy_cnt"].GetInt(), 2) << "achievements count them";
}

TEST_F(Shop, BackgroundsAreBoughtOnce)
{
    const auto buyBackground = [&](int id) { return ann.ask("/buybg", "\"bgid\":" + std::to_string(id)); };
    EXPECT_EQ(buyBackground(2000002), 0);
    EXPECT_EQ(known().count(2000002), 1);
    // 80 of the 100 diamonds are spent.
    EXPECT_EQ(known().count(outside::Diamonds), 20);
    EXPECT_EQ(buyBackground(2000002), 9) << "owned";
    EXPECT_EQ(buyBackground(2000003), 8) << "too dear";
    EXPECT_EQ(buyBackground(2000004), 9) << "not for sale";
}

TEST_F(Shop, APurchaseWhoseReplyGotLostIsPaidOnce)
{
    const std::string transaction = R"(,"tranid":"t1","repeat":)";
    // The server handles the purchase and only then is the reply dropped, so the client sees -1
    // although 30 diamonds are paid.
    servers.game.listener().addFault({.path = "/mallbuy", .dropAfter = true});
    EXPECT_EQ(buy(201, transaction + '0'), -1);
    EXPECT_EQ(known().count(outside::Diamonds), 70);

    // The same tranid brings back the stored reply, so the diamonds stay at 70.
    EXPECT_EQ(buy(201, transaction + '1'), 0);
    EXPECT_EQ(ann.number("/bitems/0/num"), 500) << "the reply is there after all";
    EXPECT_EQ(known().count(outside::Diamonds), 70);
    EXPECT_EQ(buy(201, R"(,"tranid":"t2")"), 0);
    EXPECT_EQ(known().count(outside::Diamonds), 40);
    // t2 already stands for a purchase that succeeded. A reply found by tranid alone would be 0
    // here.
    EXPECT_EQ(ann.ask("/addwearitemtobookmark", R"("item_id":999999,"tranid":"t2")"), 9) << "another question";
}

} // namespace
