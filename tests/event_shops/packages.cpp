// The bargain, and the events that sell gift packages.
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Purchases.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "outside/android/Android.h"
#include "outside/server/events/Events.h"
#include "tests/event_shops/Customer.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Tracked.h"
#include "tests/support/Wire.h"

namespace {

// Drives the package pages through their buttons. What a second player does goes straight to the
// server, so that the client under test learns of it only through its own requests.
class EventPackages : public Customer {
protected:
    // Opens the package's dialog, taps the candidates in the given order and confirms with
    // button_40137. Slots that were filled before stay filled, so a caller may name just the
    // candidates that are still lacking.
    void compose(const std::string& package, const std::vector<int>& candidates)
    {
        tapIn(package, "choose_button");
        for (const int id : candidates) tap("candidate_" + std::to_string(id));
        tap("button_40137");
    }
    // Pays into event 3607 in the other player's name and returns the server's answer: 0 when the
    // tokens are taken, 9 when the event no longer takes any.
    static int payInto(wire::Player& other, int outfit, int tokens)
    {
        return other.askAnew("/bargainitem", R"("activity_id":3607,"id":)" + std::to_string(outfit) + R"(,"num":)" +
                                                 std::to_string(tokens));
    }
};

TEST_F(EventPackages, TwoPlayersBargainAPriceDown)
{
    arrive({.items = {{Seashells, 6}, {Diamonds, 500}}, .day = 2});
    wire::Player& other = secondAccount({.items = {{Seashells, 2000}}});
    // The other player's 16 tokens are part of the 117 read below, so the remaining 101 come from
    // elsewhere. With 117 the first outfit still costs its full 120.
    EXPECT_EQ(payInto(other, 1, 16), 0);
    visit(Haggling);
    EXPECT_EQ(player.read("progress_count_label"), "All together: 117");
    EXPECT_EQ(player.read("sale_price_label"), "120");
    // The amount starts at 1 and doesn't go below it: the first tap changes nothing, three more
    // make 4, and the last brings it back to 3.
    for (const char* button : {"reduce_btn", "add_btn", "add_btn", "add_btn", "reduce_btn"}) tap(button);
    EXPECT_EQ(player.read("free_count_label"), "3");
    // Her 3 tokens lift the total from 117 to 120, which is enough for the next step: the price
    // falls from 120 to 108.
    expectCountsOnce("/bargainitem", [this] { tap("button_40091"); });
    EXPECT_EQ(player.read("contribution_count_label"), "3");
    EXPECT_EQ(player.read("sale_price_label"), "108");
    // A double tap must pay once. She had 3 of her 6 seashells left and the amount is back at 1,
    // so 2 remain.
    tapTwice("button_40091");
    EXPECT_EQ(count(Seashells), 2);
    for (int taps = 0; taps < 2; ++taps) tap("add_btn");
    EXPECT_EQ(player.read("free_count_label"), "2") << "she has no more";
    player.wait(3);
    player.takePicture("event-shops-bargain");

    // Only the client is told of 899 for outfit 3, one short of the last step at 900. The server's
    // own total is not touched.
    GameManager::getInstance()->activityData.setActivityPlane(Haggling, 899, 3);
    tap("outfit_03_btn_bg");
    tap("add_btn");
    EXPECT_EQ(player.read("free_count_label"), "1") << "the last step needs no more";
    // The other player now completes outfit 3 behind the client's back. Her own payment comes too
    // late and is refused, and her 2 seashells stay with her.
    EXPECT_EQ(payInto(other, 3, 900), 0);
    tap("button_40091");
    EXPECT_TRUE(says("2617"));
    EXPECT_EQ(count(Seashells), 2);
    EXPECT_EQ(player.read("outfit_03_sale_label"), "-40%") << "the refusal brings the totals";
    EXPECT_EQ(IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(100023)->price, 96) << "the store follows";
    // The count is taken before the page is hidden, so that a request caused by the reward event
    // would show as a difference.
    const std::size_t asked = sent("/getbargainatvinfo");
    player.waitForScene<ActivityScene>()->showActivityView(Market);
    engine::Events::get().dispatch("EVENT_GETACTIVITYREWARD");
    player.wait(1);
    EXPECT_EQ(sent("/getbargainatvinfo"), asked) << "out of sight, the page doesn't follow each reward";

    comeAgain();
    // From here on a new session buys the outfit in the money store, where the bargained price of
    // 108 must hold as well: 500 diamonds become 392.
    tap("diamond_add");
    ASSERT_TRUE(reaches(GameNumber::IapStore));
    tap("tab_sale_layer");
    EXPECT_TRUE(player.find("package_100021"));
    player.drag(Vec2{384, 150}, Vec2{384, 750}, 1);
    player.wait(1);
    player.takePicture("event-shops-bargain-store");
    buyPackage(PBase::getInstance(), {.packageId = 100021});
    takeGoods();
    EXPECT_EQ(count(Diamonds), 500 - 108);

    comeAgain();
    visit(Haggling);
    expectCountsOnce("/bargainitem", [this] { tap("button_40091"); });
    EXPECT_EQ(count(Seashells), 1) << "she has that outfit, and helps the others";
    // After 18 days the bargaining is over but the page still opens: the pay button is gone, the
    // final price stays, and the server answers a late payment with 9.
    passTime(18 * Day);
    comeAgain();
    visit(Haggling);
    EXPECT_FALSE(player.find("button_40091"));
    tap("outfit_03_btn_bg");
    EXPECT_EQ(player.read("final_price_label"), "96");
    player.takePicture("event-shops-bargain-final");
    EXPECT_EQ(payInto(other, 2, 1), 9);
    expectBooksBalance();
}

// Two bargains sell the same packages. The earlier one shows its own price on its page but must
// leave the store's price alone, while the later one sets it.
TEST_F(EventPackages, OfTwoBargainsTheStoreFollowsTheLaterOne)
{
    constexpr int Later = 3619;
    // The existing events are copied and the new one is added to them, so that the table set below
    // still holds them. It is set before arrive, so she finds both bargains open.
    std::vector<ActivityTemplate> events(ActivityTemplate::all().begin(), ActivityTemplate::all().end());
    ActivityTemplate later = ActivityTemplate::get(Haggling);
    later.Key = std::to_string(Later);
    later.StartTime += 100; // a day
    events.push_back(later);
    OwnTables tables;
    tables.set(events);

    arrive({.day = 4});
    ASSERT_TRUE(ActivityHelper::isOpen(Later));
    wire::Player& other = secondAccount({.items = {{Seashells, 2000}}});
    EXPECT_EQ(payInto(other, 1, 900), 0);
    // The item is looked up anew on each call, so the price is the one the store has at that
    // moment.
    const auto price = [] { return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(100021)->price; };
    const int before = price();
    visit(Haggling);
    // The 900 tokens bring the full 40 percent off: 120 becomes 72. The store must still have the
    // price it had before this visit.
    EXPECT_EQ(player.read("sale_price_label"), "72");
    EXPECT_EQ(price(), before);
    expectBooksBalance();
    // payInto names event 3607, so the later bargain is paid by a request of its own. Its 400
    // tokens bring 120 down to 96, and now the store follows.
    EXPECT_EQ(other.ask("/bargainitem", R"("activity_id":3619,"id":1,"num":400,"tranid":"later")"), 0);
    visit(Later);
    EXPECT_EQ(player.read("sale_price_label"), "96");
    EXPECT_EQ(price(), 96);
}

// The same candidates serve two packages: one is bought for diamonds, the other for money. What is
// bought in one counts as sold out in the other, and a choice stays until it has been paid for.
TEST_F(EventPackages, SheComposesPackagesAndBuysThemForDiamondsAndForMoney)
{
    const std::string two = "package_103611", three = "package_103612";
    arrive({.items = {{Diamonds, 100}, {Gold, 0}}, .day = 3});
    visit(Custom);
    tapIn(two, "choose_button");
    tap("candidate_103621");
    // One candidate for two slots isn't enough, so confirming brings message 2636 and the dialog
    // stays open for the steps below.
    tap("button_40137");
    EXPECT_TRUE(says("2636"));
    for (const auto& [candidate, picture] : {std::pair{"candidate_103622", "dress"}, {"candidate_103625", "box"}}) {
        tapIn(candidate, "package_item_check_btn");
        player.wait(2);
        player.takePicture(std::string("event-shops-candidate-") + picture);
        player.tap(Vec2{10, 10});
        player.wait(0.8);
    }
    // 103624 takes the second slot beside 103621, so 103623 finds no room and brings message 2639.
    // A tap on chosen_1 frees that slot again, and 103623 then fits.
    tap("candidate_103624");
    tap("candidate_103623");
    EXPECT_TRUE(says("2639"));
    tap("chosen_1");
    tap("candidate_103623");
    player.wait(2);
    player.takePicture("event-shops-compose");
    tap("button_40137");
    compose(three, {103621, 103622, 103625});

    // She leaves the page for another event and for the store before she buys. Both choices must
    // still be there when she returns.
    for (const int event : {Market, Custom}) {
        player.waitForScene<ActivityScene>()->showActivityView(event);
        player.wait(0.5);
    }
    open(GameNumber::IapStore, IapStoreCommand::create(1, Diamonds, 1));
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    player.takePicture("event-shops-custom");
    expectCountsOnce("/giftbuy", [&] { tapIn(two, "buy_button"); });
    takeGoods();
    // The package took 90 of her 100 diamonds. Its slots are empty again, so the page offers
    // choosing instead of buying.
    EXPECT_EQ(count(Diamonds), 10);
    EXPECT_EQ(count(Gold), 3500);
    EXPECT_EQ(count(323607), 1);
    EXPECT_TRUE(showsIn(two, "choose_button"));
    EXPECT_EQ(readIn(three, "item_name_label"), "Peach Dress") << "the pinafore is sold out";

    // 103621 went with the first package and left a gap in this one. The other two candidates are
    // still chosen, so one new candidate completes it.
    compose(three, {103623});
    // The phone brings no payment back for the next attempt. The reward event then makes the page
    // react, and neither may cost her the choice.
    android.react(Pay, {});
    tapIn(three, "buy_button");
    Events::get().dispatch("EVENT_GETACTIVITYREWARD");
    player.wait(1);
    tapIn(three, "buy_button"); // the cancelled payment has left her choice alone
    tap("button_002");
    takeGoods();
    EXPECT_EQ(count(Gold), 7000);
    EXPECT_EQ(count(323608), 1);
    expectBooksBalance();

    comeAgain();
    visit(Custom);
    EXPECT_EQ(readIn(three, "limit_label"), "Left: 1/2");
    // 103622 was bought in the package of three, and yet it is marked as sold out among the
    // candidates of the package of two.
    tapIn(two, "choose_button");
    EXPECT_TRUE(showsIn("candidate_103622", "soldout_icon"));
}

// A purchase succeeds on the server while its reply is lost. The next request of any kind shown
// here first settles what became of it, and the paid choice must then be cleared, both in the
// store and on another event's page.
TEST_F(EventPackages, AChoiceThatIsPaidForWhileSheIsElsewhereIsNotOfferedOnceMore)
{
    const std::string two = "package_103611", three = "package_103612";
    arrive({.items = {{Diamonds, 500}, {Seashells, 5}}, .day = 3});
    visit(Custom);
    compose(three, {103621, 103622, 103625});
    compose(two, {103624, 103625});
    // The reply is lost, not the purchase: the limit falls from 3 to 2 later on, although the page
    // itself never heard of it.
    loseNextReply("/giftbuy");
    tapIn(two, "buy_button");
    open(GameNumber::IapStore, IapStoreCommand::create(2, Gold, 1));
    tap("offer_205");
    tap("button_002"); // begins with the question what became of the package
    closePopups();
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    EXPECT_EQ(readIn(two, "limit_label"), "Left: 2/3");
    EXPECT_TRUE(showsIn(two, "choose_button"));
    // Both packages contain 103625, so clearing by candidate instead of by package would empty
    // this one as well.
    EXPECT_TRUE(showsIn(three, "buy_button")) << "this one was never bought";

    compose(two, {103624, 103625});
    loseNextReply("/giftbuy");
    tapIn(two, "buy_button");
    closePopups();
    // This time the question is asked from the page of another event in the same scene. The
    // composing page is hidden meanwhile and must be right when it is shown again.
    player.waitForScene<ActivityScene>()->showActivityView(Haggling);
    player.wait(1);
    tap("button_40091"); // so does this
    closePopups();
    player.waitForScene<ActivityScene>()->showActivityView(Custom);
    EXPECT_EQ(readIn(two, "limit_label"), "Left: 1/3");
    // Going to the store and back must not bring the paid choice back to life.
    open(GameNumber::IapStore);
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    EXPECT_TRUE(showsIn(two, "choose_button"));
    EXPECT_TRUE(showsIn(three, "buy_button"));
    expectBooksBalance();
}

TEST_F(EventPackages, StaminaThatDoesNotFitIsAskedAboutFirst)
{
    constexpr int Festival = 3001, Teapot = 103624, GoldBox = 103625;
    // With 990 of at most 999 stamina there is room for 9 more. A package or reward that brings
    // more must lead to a question before any request is sent.
    arrive({.items = {{Diamonds, 100}, {ItemId::Stamina, 990}, {Daisies, 100}}, .day = 8});
    visit(Custom);
    compose("package_103611", {Teapot, GoldBox});
    tapIn("package_103611", "buy_button");
    EXPECT_EQ(sent("/giftbuy"), 0u);
    // Closing the question counts as a refusal: nothing has been bought, and the choice costs her
    // nothing.
    closePopups();

    visit(Festival);
    const ActivityTemplate& event = ActivityTemplate::get(Festival);
    // The request is made through the model and not by a button, so the question has to come from
    // the model's side and not just from a page.
    for (const ActivityAwardInfo& good : ActivityHelper::getRewards(event))
        if (good.itemId == ItemId::Stamina)
            ActivityModel::getInstance()->sendGetActivityRewardReq(event, good.rewardIndex);
    player.wait(1);
    EXPECT_EQ(sent("/rcvactivityreward"), 0u);
    // Once she agrees the reward is taken, and what doesn't fit is lost: the count stops at 999.
    tap("button_001");
    takeGoods();
    EXPECT_EQ(count(ItemId::Stamina), 999) << "she has agreed";
    expectBooksBalance();
}

TEST_F(EventPackages, MoreSlotsThanFitShrinkInTheDialogAndSlideOnThePage)
{
    const std::string two = "package_103611";
    // Five slots are enough for the candidates 103621 to 103625. The row is set before arrive, so
    // that her first visit already shows them.
    tables.set(
        std::vector<DesirePurchaseTemplate>{{.Key = "103611", .activityNum = Custom, .GearType = 1, .RangeNum = 5}});
    arrive({.day = 3});
    visit(Custom);
    EXPECT_TRUE(showsIn(two, "sliding_icon"));
    tapIn(two, "choose_button");
    for (int id = 103621; id <= 103625; ++id) tap("candidate_" + std::to_string(id));
    player.takePicture("event-shops-five-slots");
    // The first and the last slot are tapped to show that both can be reached. Emptying slot 0
    // must not move the others, or chosen_4 would no longer hold 103625.
    for (const char* slot : {"chosen_0", "chosen_4"}) tap(slot);
    EXPECT_FALSE(showsIn("candidate_103621", "package_item_selected"));
    EXPECT_FALSE(showsIn("candidate_103625", "package_item_selected"));
    closePopups();
    player.takePicture("event-shops-five-slots-page");
}

TEST_F(EventPackages, APlayerWhoIsBackHasPackagesOfHerOwnForSomeDays)
{
    const std::string basket = "package_103613";
    arrive({.items = {{Diamonds, 100}, {Gold, 0}}, .day = 3});
    EXPECT_FALSE(ActivityHelper::isOpen(Homecoming));
    // The event isn't tied to a day that is the same for everybody: it opens because she has been
    // away for 15 days, and only once she comes again.
    passTime(15 * Day);
    comeAgain();
    closePopups();
    visit(Homecoming);
    compose(basket, {103626, 103630});
    tapIn(basket, "buy_button");
    takeGoods();
    EXPECT_EQ(count(Gold), 5000);
    // The basket can be bought once for each return. It still has a name when sold out.
    EXPECT_TRUE(showsIn(basket, "soldout_icon"));
    EXPECT_NE(readIn(basket, "item_name_label"), "");
    player.takePicture("event-shops-homecoming");
    expectBooksBalance();
    // Five days later her own event has ended, although nothing else about her has changed.
    passTime(5 * Day);
    EXPECT_FALSE(ActivityHelper::isOpen(Homecoming));

    // Each return brings another one.
    passTime(20 * Day);
    comeAgain();
    closePopups();
    visit(Homecoming);
    EXPECT_TRUE(showsIn(basket, "choose_button"));
}

TEST_F(EventPackages, ASingleOutfitClosesTheBundleAndTheBundleBothSingles)
{
    arrive({.day = 3});
    visit(Sale);
    EXPECT_EQ(player.read("oldprice_label"), "$14.99");
    player.takePicture("event-shops-sale");
    // The single outfit is bought first. Afterwards the bundle's button must do nothing, so the
    // count of /preparecashbuy stays at the one from this purchase.
    tap("model_02_view_btn");
    player.takePicture("event-shops-sale-single");
    tap("sale_iap_button");
    takeGoods();
    EXPECT_EQ(count(353602), 1);
    expectBooksBalance();
    comeAgain();
    visit(Sale);
    EXPECT_TRUE(player.find("model_02_owned"));
    EXPECT_FALSE(player.find("model_01_owned") || player.find("claimed_icon"));
    tap("purchase_btn");
    EXPECT_EQ(sent("/preparecashbuy"), 1u);

    // A second arrival starts without the outfit bought above. The bundle then brings both
    // outfits, and the single one can no longer be bought from its view.
    arrive({.day = 3});
    visit(Sale);
    tap("purchase_btn");
    takeGoods();
    EXPECT_EQ(count(323605) + count(353602), 2);
    EXPECT_TRUE(player.find("model_01_owned") && player.find("claimed_icon"));
    player.takePicture("event-shops-sale-bought");
    tap("model_01_view_btn");
    EXPECT_FALSE(player.find("sale_iap_button"));
    expectBooksBalance();
}

TEST_F(EventPackages, TasksClimbThePassWhosePaidTiersNeedItsPurchase)
{
    // She starts with 45 points, which is too few for tier 2. A cleared level and its task bring
    // 15 more, and 60 is enough.
    arrive({.items = {{Gold, 0}, {Diamonds, 0}}, .day = 3, .prepare = [](outside::Player& known) {
                known.state<outside::EventProgress>().add(Pass, 45);
            }});
    player.wait(1);
    player.takePicture("event-shops-pass-button");
    tap("event_map_button");
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    player.wait(0.5);
    tapIn("tier_2", "free_reward_layer");
    closePopups();
    clearLevel(101);
    tap("pass_point_add");
    tapIn("task_entry_layer_2", "button_40012");
    closePopups();
    EXPECT_EQ(player.read("pass_point_label"), "60");
    // The points suffice for tier 1, but its paid reward needs the pass. Neither this tap nor the
    // earlier one on tier 2 may have sent a request.
    tapIn("tier_1", "pass_reward_layer");
    closePopups();
    EXPECT_EQ(sent("/rcvactivityreward"), 0u);

    // Both are read after the level and the task, so that the sums below measure just what the
    // tiers give.
    const int gold = count(Gold), diamonds = count(Diamonds);
    Tracked tracked(servers.journal);
    tapIn("tier_2", "free_reward_layer");
    takeRewards();
    EXPECT_EQ(count(Gold), gold + 300);
    player.takePicture("event-shops-pass");
    tap("pass_icon");
    EXPECT_EQ(player.read("price_sale_text_label"), "$7.99");
    tap("purchase_btn");
    takeGoods();
    EXPECT_EQ(android.last(Pay).text.find("coupon"), std::string::npos);
    tapIn("tier_1", "pass_reward_layer");
    takeRewards();
    EXPECT_EQ(count(Diamonds), diamonds + 30);
    // The free reward of tier 2 is reported as 2, the paid one of tier 1 as 100001, each after the
    // step of the pass that made it possible.
    EXPECT_EQ(
        tracked.take({"pass", "activityReward"}),
        (Tracked::Events{"pass 1 2 0", "activityReward 3611 2", "pass 100000 2 1", "activityReward 3611 100001"}));
    expectBooksBalance();

    comeAgain();
    visit(Pass);
    EXPECT_TRUE(player.find("pass_activated_icon"));
    EXPECT_TRUE(showsIn("tier_1", "pass_item_claimed_icon"));
    EXPECT_FALSE(showsIn("tier_3", "pass_item_claim_reddot"));
}

class OnATablet : public Customer {
protected:
    OnATablet() : Customer({1024, 1363}) {}
};

// The coupon lies in the free reward of tier 1. It lowers the price from $7.99 to $5.99 and is
// gone after the payment.
TEST_F(OnATablet, ACouponLowersThePriceOfThePassAndIsUsedUp)
{
    constexpr int Coupon = 73601;
    constexpr const char* CouponToCome = "7136040";
    arrive({.day = 3, .prepare = [](outside::Player& known) { known.state<outside::EventProgress>().add(Pass, 60); }});
    visit(Pass);
    tap("pass_icon");
    EXPECT_TRUE(says(CouponToCome)) << "the full price, while she could have the coupon";
    player.pressBack();
    player.wait(1);
    tapIn("tier_1", "free_reward_layer");
    takeRewards();
    EXPECT_TRUE(player.find("pass_coupon_hint_img"));
    tap("pass_icon");
    EXPECT_EQ(player.read("price_sale_text_label"), "$5.99");
    // The hint at a coupon to come must vanish once she has it. The shorter wait is for a text
    // that should not appear.
    EXPECT_FALSE(says(CouponToCome, 0.5));
    player.takePicture("event-shops-pass-coupon");
    tap("purchase_btn");
    takeGoods();
    EXPECT_EQ(count(Coupon), 0);
    tapIn("tier_2", "pass_reward_layer");
    takeRewards();
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/4");
    player.takePicture("event-shops-pass-tablet");
    expectBooksBalance();
}

TEST_F(EventPackages, SheIsAskedForNoMoreThanThePassCostsInItsDialog)
{
    constexpr int Coupon = 73601;
    arrive({.items = {{Coupon, 1}}, .day = 29});
    auto* coupon = dynamic_cast<CouponItem*>(ItemDataManager::getInstance()->getItemById(Coupon));
    ASSERT_TRUE(coupon);
    // The coupon has to run out while the pass is still on sale, so its life is cut to 672 hours.
    coupon->durationHours = 28 * 24; // it usually lasts as long as the pass
    visit(Pass);
    // The dialog is opened before the day passes, so it still has the coupon's price when she
    // taps. The tap is turned down without a request and the dialog changes to $7.99; only a
    // second tap pays.
    tap("pass_icon");
    passTime(Day);
    tap("purchase_btn");
    EXPECT_TRUE(says("400006"));
    EXPECT_EQ(sent("/preparecashbuy"), 0u);
    EXPECT_EQ(player.read("price_sale_text_label"), "$7.99");
    player.takePicture("event-shops-pass-coupon-over");
    tap("purchase_btn");
    takeGoods();
    EXPECT_TRUE(player.find("pass_activated_icon"));
}

// The pages stay open while the time runs past the end of their events. The purchase button must
// then bring message 2412 and never get as far as preparing a payment.
TEST_F(EventPackages, NoPaymentBeginsOnThePageOfAnEventThatIsOver)
{
    arrive({.day = 3});
    visit(Sale);
    passTime(21 * Day);
    closePopups();
    tap("purchase_btn");
    EXPECT_TRUE(says("2412"));
    visit(Pass);
    passTime(21 * Day);
    closePopups();
    tap("pass_icon");
    tap("purchase_btn");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(sent("/preparecashbuy"), 0u);
}

TEST_F(EventPackages, APaymentThatWasBegunInTimeIsHonouredAfterTheEnd)
{
    arrive({.day = 22, .hour = 20});
    visit(Sale);
    // The phone gives no answer yet, so the purchase is prepared in time and stays open while the
    // event ends.
    android.react(Pay, {});
    tap("purchase_btn");
    passTime(Day);
    closePopups();
    ASSERT_FALSE(ActivityHelper::isOpen(Sale));
    // The receipt carries the tag of her account. It is reported only now, a day after the
    // purchase was begun, and must still bring the goods.
    const auto& paid = android.store().buy("dawn_and_midnight", outside::StoreReceipt::accountTagOf(code));
    android.raise(android.report(paid, false));
    takeGoods();
    EXPECT_EQ(count(323605), 1);
    expectBooksBalance();
}

} // namespace
