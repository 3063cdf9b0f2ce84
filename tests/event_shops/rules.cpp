// What the server refuses when it is asked without a client.
#include "config/tables/Purchases.h"
#include "outside/server/events/EventShops.h"
#include "outside/server/shops/Purchases.h"
#include "tests/event_shops/Customer.h"
#include "tests/support/OtherTables.h"
#include "tests/support/Wire.h"

namespace {

// Ann is a second account that speaks to the server directly. Her requests can therefore be ones
// that no page would send, and her record can be changed between them.
class ShopRules : public Customer {
protected:
    // members holds the JSON members of the request without the outer braces; answer is the code
    // the server must return.
    struct Case {
        std::string path, members;
        int answer;
    };

    void SetUp() override
    {
        arrive({.day = 3});
        ann_ = &secondAccount({.items = {{Gold, 5000}, {Diamonds, 1000}, {Seashells, 10}, {73601, 1}}});
    }
    int ask(const std::string& path, const std::string& members) { return ann_->askAnew(path, members); }
    // Without her code the change would not be aimed at Ann's record.
    void change(const std::function<void(outside::Player&)>& visit) { onServer(visit, ann_->code); }
    // Sends the requests one after another and compares her items before and after. A case may
    // also expect 0, as with preparing a payment, which gives and takes nothing yet.
    void expectRefused(const std::vector<Case>& cases)
    {
        outside::Items before, after;
        change([&](outside::Player& ann) { before = ann.items; });
        for (const auto& [path, members, answer] : cases) EXPECT_EQ(ask(path, members), answer) << path << members;
        change([&](outside::Player& ann) { after = ann.items; });
        // Stamina is left out on both sides, so that a change in it isn't taken for a payment or a
        // gift.
        before.erase(ItemId::Stamina), after.erase(ItemId::Stamina);
        EXPECT_EQ(after, before);
    }

    // The candidates go into indexs as one text, with semicolons between them.
    static Case giftBuy(int package, const std::string& indexs, int answer)
    {
        return {"/giftbuy",
                R"("channel":"x","num":1,"stamina":0,"gid":)" + std::to_string(package) + R"(,"indexs":")" + indexs +
                    '"',
                answer};
    }
    static Case prepare(int package, const std::string& product, int answer)
    {
        return {"/preparecashbuy",
                R"("type":3,"indexs":"","pre_type":2,"pro_id":)" + std::to_string(package) + R"(,"iap_id":")" +
                    product + '"',
                answer};
    }

    wire::Player* ann_ = nullptr;
};

// One bad entry spoils the whole request, even beside a good one. Answer 1 means she has too
// little, as with 11 tokens when she owns 10; the other cases here get 9.
TEST_F(ShopRules, TheShopAndTheBargainTakeAllOrNothing)
{
    expectRefused({
        {"/buy", R"("activity_id":3605,"items":[])", 9},
        {"/buy", R"("activity_id":3605,"items":[353601,353601,353601])", 9},
        {"/buy", R"("activity_id":3605,"items":[353601,393602])", 9}, // not on sale yet
        {"/buy", R"("activity_id":3605,"items":[353601,463601])", 9}, // no daisies
        {"/buy", R"("activity_id":3605,"items":[353601,320002])", 9},
        {"/buy", R"("activity_id":3606,"items":[353601])", 9},
        {"/buy", R"("activity_id":0,"items":[353601])", 9},
        {"/bargainitem", R"("activity_id":3607,"id":1,"num":0)", 9},
        {"/bargainitem", R"("activity_id":3607,"id":1,"num":-5)", 9},
        {"/bargainitem", R"("activity_id":3607,"id":4,"num":1)", 9},
        {"/bargainitem", R"("activity_id":3607,"id":1,"num":11)", 1},
        {"/bargainitem", R"("activity_id":3605,"id":1,"num":1)", 9},
    });
    // Six days later 393602 is on sale and the same server takes the order. After 40 more days
    // both events are over.
    passTime(6 * Day);
    EXPECT_EQ(ask("/buy", R"("activity_id":3605,"items":[393602])"), 0);
    ASSERT_EQ(ask("/getbargainatvinfo", R"("activity_id":3607)"), 0);
    EXPECT_GT(ann_->number("/contribution/1"), 300) << "the neighbours go on paying";
    passTime(40 * Day);
    expectRefused(
        {{"/buy", R"("activity_id":3605,"items":[353601])", 9}, {"/getbargainatvinfo", R"("activity_id":3607)", 9}});
}

TEST_F(ShopRules, TheRecycleShopSellsOnlyItsPresentOffers)
{
    const std::string shop = R"("activity_id":3606)";
    const auto bag = [&](const std::string& items) { return shop + R"(,"items":{)" + items + "}"; };
    ASSERT_EQ(ask("/itemRecycleRefresh", shop + R"(,"type":1)"), 0);
    const auto offers = [this] {
        std::vector<int> items;
        for (const auto& offer : ann_->data()["item"].GetArray()) items.push_back(offer["item_id"].GetInt());
        return items;
    };
    const std::vector<int> drawn = offers();
    // Asking again, or asking for a refresh of type 1 too soon, must not draw new offers.
    for (const char* path : {"/itemRecycle", "/itemRecycleRefresh"}) {
        ASSERT_EQ(ask(path, shop + R"(,"type":1)"), 0);
        EXPECT_EQ(offers(), drawn);
        EXPECT_GT(ann_->number("/rs"), 0);
    }

    // The shelf is set by hand, so the cases know what is on it. With 15 diamonds she can't pay
    // for a refresh of type 0, which gives answer 1.
    change([](outside::Player& ann) {
        ann.state<outside::EventShopping>().shelves[Recycling].offers = {{400002, {.percent = 70}}, {310007, {}}};
        ann.items[Diamonds] = 15;
    });
    expectRefused({{"/buyItemRecycle", bag(R"("400002":3)"), 9},
                   {"/buyItemRecycle", bag(R"("400002":1,"310007":0)"), 9},
                   {"/buyItemRecycle", bag(R"("400002":-1)"), 9},
                   {"/buyItemRecycle", bag(R"("400002":1,"380004":1)"), 9},
                   {"/itemRecycleRefresh", shop + R"(,"type":0)", 1},
                   {"/itemRecycleRefresh", shop + R"(,"type":2)", 9},
                   {"/itemRecycleLucky", shop + R"(,"outfit_id":1001)", 9},
                   {"/itemRecycle", R"("activity_id":3605)", 9}});
    // Two are allowed where three were refused. They cost 560 together, 280 each.
    EXPECT_EQ(ask("/buyItemRecycle", bag(R"("400002":2)")), 0);
    EXPECT_EQ(ann_->number("/consume/10001"), 560);
    // Four hours later the shelf has changed, and 310007, which was on it before, is refused.
    passTime(4 * 3600);
    expectRefused({{"/buyItemRecycle", bag(R"("310007":1)"), 9}});
}

TEST_F(ShopRules, AWishThatCameTrueElsewhereIsToldOnce)
{
    const std::string shop = R"("activity_id":3606)";
    EXPECT_EQ(ask("/itemRecycleLucky", shop + R"(,"outfit_id":2202)"), 0);
    EXPECT_EQ(ask("/itemRecycleLucky", shop + R"(,"outfit_id":2201)"), 9);
    // She gets the three parts of outfit 2202 without the shop. The next request reports the wish
    // as fulfilled, the one after it reports 0.
    change([this](outside::Player& ann) {
        for (const int part : {322201, 310007, 360003}) ann.change(part, 1, now());
    });
    for (const int wish : {2202, 0}) {
        ASSERT_EQ(ask("/itemRecycle", shop), 0);
        EXPECT_EQ(ann_->number("/outfit_id"), wish);
    }
    // She owns the outfit now, so it can't be wished for again.
    EXPECT_EQ(ask("/itemRecycleLucky", shop + R"(,"outfit_id":2202)"), 9);
}

TEST_F(ShopRules, PackagesGoByTheirEvents)
{
    // The whole list of packages is replaced, so that earlier purchases don't disturb the next
    // cases.
    const auto buyOnly = [this](int package) {
        change([=](outside::Player& ann) { ann.state<outside::Purchases>().packages = {{package, {.count = 1}}}; });
    };
    // Answer 5 stands for an event that isn't open to her. 103626 belongs to another package, so
    // it spoils the choice for 103611.
    expectRefused({giftBuy(103623, "", 9), giftBuy(103611, "103623;103626", 9), giftBuy(103613, "103626;103627", 5),
                   prepare(103604, "golden_pass_coupon", 0)});
    // One single outfit closes the bundle with answer 2 but not the other single; the bundle in
    // turn closes the single.
    buyOnly(103601);
    expectRefused({prepare(103603, "dawn_and_midnight", 2), prepare(103602, "midnight", 0)});
    buyOnly(103603);
    expectRefused({prepare(103602, "midnight", 2)});
    buyOnly(103621);
    // On day 31 the sale is over while the pass goes on. 103621 has been bought already, so a
    // choice that contains it is refused.
    passTime(28 * Day);
    expectRefused(
        {prepare(103601, "sunrise", 5), prepare(103604, "golden_pass_coupon", 0), giftBuy(103611, "103621;103623", 9)});
    {
        constexpr int WinterCoupon = 72701; // it has run out
        OtherTables tables;
        tables.set<CouponTemplate>(
            {{.Key = std::to_string(WinterCoupon), .iapId = "golden_pass_coupon", .packId = 103604}});
        change([=, this](outside::Player& ann) { ann.change(WinterCoupon, 1, now()); });
        // A coupon that has run out doesn't open the lower price, but the pass can still be had at
        // the full one.
        expectRefused({prepare(103604, "golden_pass_coupon", 9), prepare(103604, "golden_pass", 0)});
    }
    // Now the pass is over as well, and even the full price is refused with 5.
    passTime(14 * Day);
    expectRefused({prepare(103604, "golden_pass", 5)});
}

} // namespace
