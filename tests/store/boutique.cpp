/*
 * Plays through the store: its shops, the bag, the cart of the dressing room and the purchases
 * made from them. Tests set up money and goods with arrive, tap buttons by name and compare item
 * counts, labels and the number of requests sent. Many lose or refuse a reply: the game then has
 * to ask what became of the order before it sends another, and only what was really paid may leave
 * the bag. Prices follow the clock, which passTime moves on while a scene or popup is open.
 */
#include "tests/store/Shopping.h"

#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/dressup/menu/TaskRoomMenuLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "config/tables/Shops.h"
#include "outside/server/shops/Store.h"
#include "tests/support/OnScreen.h"
#include "tests/support/OwnTables.h"

using enum SideDressType;
using ItemId::Gold, ItemId::Diamonds, ItemId::Crowns;

class Boutique : public Shopping {};

TEST_F(Boutique, APieceIsTriedOnAndBoughtOnceThoughItsReplyIsLost)
{
    arrive({.items = {{Gold, 5000}}});
    DressStore* store = enterStore();
    ASSERT_TRUE(store);
    EXPECT_TRUE(player.sees("-50%")) << "it opens on the sale";
    player.takePicture("store-sale");

    goTo(Featured);
    select(Lilac);
    // Selecting a piece is enough to try it on; nothing has been bought yet.
    EXPECT_EQ(store->previewModel()->outfit().getItem(DressType::Dress), Lilac);
    EXPECT_TRUE(player.sees("Silk"));
    player.takePicture("store-boutique");
    tap("tips_switch_desc_bg");
    EXPECT_TRUE(player.sees("Cut from the colour of the hedge behind the gate."));
    tap("tips_switch_main_bg");

    askFor(Lilac);
    // The second action taps on after the reply is lost. However often the order is repeated, one
    // dress and one payment may come of it: 5000 - 2400 = 2600 gold.
    expectCountsOnce(
        "/buy", [this] { tap("button_002"); }, [this] { tap("button_001"); });
    EXPECT_EQ(count(Lilac), 1);
    EXPECT_EQ(count(Gold), 2600);
    EXPECT_TRUE(player.sees("It's yours!"));
    player.takePicture("store-bought");
    closePopups();
    EXPECT_TRUE(showsIn(good(Lilac), "item_owned_icon"));
    EXPECT_EQ(player.read("item_owned_label"), "Owned: 1");

    // Takes the piece off the model and clears its description, although it is owned by now.
    tap("reset_btn");
    EXPECT_NE(store->previewModel()->outfit().getItem(DressType::Dress), Lilac);
    EXPECT_FALSE(player.sees("Silk"));
    expectBooksStayBalanced();
}

TEST_F(Boutique, WhatSheCantHaveIsNeitherAskedForNorBooked)
{
    // Gold is one short of the 2400 that the dress costs, and the diamonds are exactly the price
    // of Mint. With 102 cleared, the coat for Level 2-1 is still locked.
    arrive({.items = {{Gold, 2399}, {Diamonds, 60}}, .cleared = 102});
    ASSERT_TRUE(enterStore());
    EXPECT_FALSE(player.find("shop_3")) << "the crown shop opens later";
    tap("general_shop_bag_btn");
    EXPECT_TRUE(player.sees("Your bag is empty."));

    goTo(Coat);
    select(352201);
    EXPECT_TRUE(player.sees("Level 2-1"));
    EXPECT_FALSE(showsIn(good(352201), "item_buy_mask"));
    player.takePicture("store-locked");

    goTo(Dress);
    askFor(Lilac);
    tap("button_002");
    EXPECT_TRUE(player.find("button_003")) << "the popup that leads to more gold";
    // Too little gold is noticed before anything goes out, so the server isn't asked.
    EXPECT_EQ(sent("/buy"), 0u);
    closePopups();

    putInBag(Mint);
    tap("general_shop_bag_btn");
    refuseNext("/buy", 9);
    tap("button_40064");
    EXPECT_EQ(sent("/buy"), 1u) << "exactly enough will do";
    // After the refusal nothing is booked: the diamonds are still there and Mint stays in the bag
    // for another try.
    EXPECT_EQ(count(Diamonds), 60);
    EXPECT_EQ(count(Mint), 0);
    EXPECT_TRUE(player.find("line_322201"));
}

TEST_F(Boutique, TheBagOutlastsAVisitToAnotherSceneAndIsPaidAtOnce)
{
    arrive({.items = {{Gold, 9000}, {Diamonds, 100}}});
    ASSERT_TRUE(enterStore());
    goTo(Dress);
    for (const int id : {Lilac, Coral, Mint, Lilac}) putInBag(id);
    EXPECT_EQ(player.read("general_shop_count_label"), "4");
    // Leaving with a full bag brings up a question first, and button_002 answers it by staying.
    player.pressBack();
    player.wait(1);
    tap("button_002");
    ASSERT_EQ(shown(), GameNumber::DressStore) << "she was asked, and stays";

    tap("general_shop_bag_btn");
    player.takePicture("store-cart");
    tapIn("line_320004", "item_delete_btn");
    ASSERT_TRUE(open(GameNumber::OutfitPortal));
    player.wait(1);
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::DressStore));
    player.wait(1);
    // The bag was open when she left and is open again on her return, so its sums can be read at
    // once. Without Coral they are 2 x 2400 = 4800 gold and 60 diamonds.
    EXPECT_EQ(player.read("money_02_count_label"), "4800");
    EXPECT_EQ(player.read("money_01_count_label"), "60");

    // Two taps without a pause between them. The second must not send another order: one request
    // is counted below, and 9000 - 4800 = 4200 gold are left.
    player.tap("button_40064");
    tap("button_40064");
    closePopups();
    EXPECT_EQ(sent("/buy"), 1u);
    EXPECT_EQ((std::vector{count(Lilac), count(Coral), count(Mint), count(Gold), count(Diamonds)}),
              (std::vector{2, 0, 1, 4200, 40}));
    EXPECT_EQ(player.read("general_shop_count_label"), "0");
    expectBooksStayBalanced();
}

TEST_F(Boutique, APurchaseThatIsBookedLateTakesOnlyItsOwnGoodsOutOfTheBag)
{
    arrive({.items = {{Gold, 9000}, {Diamonds, 100}}});
    ASSERT_TRUE(enterStore());
    goTo(Dress);
    for (const int id : {Lilac, Coral}) putInBag(id);
    loseNextReply("/buy");
    tap("general_shop_bag_btn");
    tap("button_40064");
    closePopups();
    putInBag(Mint);
    askFor(Mint);
    tap("button_002"); // begins with the question what became of the bag
    closePopups();
    // The question brings in Lilac and Coral from the first order. Mint isn't bought by this tap,
    // and as it wasn't part of that order it stays in the bag as the 1 below.
    EXPECT_EQ((std::vector{count(Lilac), count(Coral), count(Mint)}), (std::vector{1, 1, 0}));
    EXPECT_EQ(player.read("general_shop_count_label"), "1");
    expectBooksBalance();
}

TEST_F(Boutique, APieceThatCameLateLeavesTheBagThatSheHasPutItIntoSince)
{
    // The late dress is ordered once from the room's cart and once straight from the shelf.
    // Neither order came from the bag.
    for (const bool beganInRoom : {false, true}) {
        arrive({.items = {{Gold, 9000}}});
        if (beganInRoom)
            ASSERT_TRUE(
                open(GameNumber::Room, RoomCommand::create({.taskId = 101, .clothesSet = ClothesSet("32:320002;")})));
        else
            ASSERT_TRUE(enterStore());
        // Has to stand before the purchase, since it takes away the reply to the next order.
        loseNextReply("/buy");
        if (beganInRoom) {
            tap("submit_button");
            tap("button_40064");
            closePopups();
            ASSERT_TRUE(enterStore());
        } else {
            goTo(Dress);
            buy(Lilac);
        }
        goTo(Dress);
        for (const int id : {Lilac, Coral}) putInBag(id);
        tap("general_shop_bag_btn");
        tap("button_40064"); // begins with the question what became of the dress
        closePopups();
        // The answer brings the dress that was already paid, so the one in the bag is taken out
        // and not bought again. Coral is neither bought nor lost and makes the 1 below.
        EXPECT_EQ((std::vector{count(Lilac), count(Coral)}), (std::vector{1, 0}));
        EXPECT_EQ(player.read("general_shop_count_label"), "1");
        expectBooksBalance();
    }
}

TEST_F(Boutique, WhatWasPaidLateHasLeftTheBagWhereverSheHasBeenMeanwhile)
{
    constexpr const char* Purse = "offer_205";
    // Pays for a bag with one dress, loses the reply and moves on to the other store. The order
    // stays open, and the two rounds below settle it in different places.
    const auto payInVain = [this] {
        putInBag(Lilac);
        loseNextReply("/buy");
        tap("general_shop_bag_btn");
        tap("button_40064");
        closePopups();
        return go("gold_add", GameNumber::IapStore) != nullptr;
    };
    const auto comeBack = [this] {
        tap("back_button", 0);
        const bool isBack = reaches(GameNumber::DressStore) != nullptr;
        player.wait(1); // the bag can't be opened at once
        return isBack;
    };
    arrive({.items = {{Gold, 9000}, {Diamonds, 100}}});
    ASSERT_TRUE(enterStore());
    goTo(Dress);
    ASSERT_TRUE(payInVain());
    tap(Purse);
    tap("button_002"); // begins with the question what became of the bag
    closePopups();
    EXPECT_EQ(count(Lilac), 1);
    ASSERT_TRUE(comeBack());
    // The order was settled while another scene was showing. The bag must have heard of it all the
    // same, or the dress would be offered for payment again.
    EXPECT_EQ(player.read("general_shop_count_label"), "0");

    goTo(Dress);
    ASSERT_TRUE(payInVain());
    ASSERT_TRUE(comeBack());
    tap("general_shop_bag_btn");
    tap("button_40064");
    closePopups();
    // This time the question is asked from the bag itself. The total is 2 and not 3: the tap
    // settled the second order and didn't add another.
    EXPECT_EQ(count(Lilac), 2);
    EXPECT_EQ(player.read("general_shop_count_label"), "0");
    expectBooksBalance();
}

TEST_F(Boutique, AFullWardrobeIsToldInEveryShopBeforeAnythingIsSent)
{
    constexpr int Boots = 380004, Offer = 2205, Trousers = 340007;
    // A piece can be owned up to 99 times. The boots have room for one more, the trousers for
    // none.
    arrive({.items = {{Gold, 9000}, {Boots, 98}, {Trousers, 99}}});
    onServer([&](outside::Player& known) {
        // Puts the offer into the server's record for the next hour, so the test doesn't depend on
        // which offers would come up.
        known.state<outside::StoreRecord>().offers = {Offer};
        known.state<outside::StoreRecord>().offersUntil = now() + 3600;
    });
    ASSERT_TRUE(enterStore());
    goTo(Shoes);
    putInBag(Boots);
    // Each pair alone would fit, but 98 + 2 is more than 99, so the bag has to be checked as a
    // whole.
    putInBag(Boots);
    tap("general_shop_bag_btn");
    tap("button_40064", 0.3);
    EXPECT_TRUE(says("500556"));
    closePopups();
    buy(Boots);
    EXPECT_EQ(count(Boots), 99);
    player.wait(2);

    goTo(DressStoreType::Mystery);
    askFor(Offer);
    tap("button_002", 0.3);
    EXPECT_TRUE(says("500556"));
    // The single purchase of boots is the only request. Both refusals came before anything was
    // sent.
    EXPECT_EQ(sent("/buy") + sent("/mysbuy"), 1u);
}

TEST_F(Boutique, TheBagForgetsWhatSheHasGotElsewhere)
{
    arrive({.items = {{Crowns, 100}}});
    ASSERT_TRUE(enterStore());
    goTo(DressStoreType::Crown);
    for (const int id : {Gown, Locket}) putInBag(id);
    ASSERT_TRUE(open(GameNumber::OutfitPortal));
    // The gown arrives by another way than the store. As it is sold only once it drops out of the
    // bag, while the locket can be bought repeatedly and remains.
    ItemDataManager::getInstance()->changeItemCount(Gown, 1);
    player.wait(1);
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::DressStore));
    EXPECT_EQ(player.read("general_shop_count_label"), "1");
}

TEST_F(Boutique, APatternIsSoldOnce)
{
    constexpr int Pattern = 1382801;
    arrive({.items = {{Gold, 5000}}});
    ASSERT_TRUE(enterStore());
    goTo(Shoes);
    putInBag(Pattern);
    EXPECT_EQ(readIn(good(Pattern), "item_buy_label"), "In bag");
    // A second tap adds nothing, since one pattern is all she can use.
    putInBag(Pattern);
    EXPECT_EQ(player.read("general_shop_count_label"), "1");
    tap("general_shop_bag_btn");
    tap("button_40064");
    closePopups();
    EXPECT_EQ(count(Pattern), 1);
    EXPECT_EQ(readIn(good(Pattern), "item_buy_label"), "Yours");
    player.takePicture("store-pattern-owned");

    // Changing the category and coming back shows the shelf afresh. The pattern must still be
    // barred from the bag and from the popup, so the one request stays the only one.
    goTo(Dress);
    goTo(Shoes);
    putInBag(Pattern);
    askFor(Pattern);
    EXPECT_FALSE(player.find("button_002"));
    EXPECT_EQ(player.read("general_shop_count_label"), "0");
    EXPECT_EQ(sent("/buy"), 1u);
}

TEST_F(Boutique, AFilterHoldsInEveryCategoryUntilItIsLifted)
{
    arrive();
    DressStore* store = enterStore();
    ASSERT_TRUE(store);
    goTo(Dress);
    // No dress is of this material. Such a filter is refused with false and the shelf stays as it
    // was, so Coral can still be found.
    EXPECT_FALSE(store->setFilter({{ItemDataManager::Materials, {"Fur"}}}));
    EXPECT_TRUE(player.find(good(Coral))) << "one that leaves nothing changes nothing";

    tap("fliter_btn");
    tap("A2");
    tap("button_40145", 1);
    EXPECT_TRUE(player.find(good(Lilac)));
    EXPECT_FALSE(player.find(good(Coral)));
    goTo(Bag);
    EXPECT_TRUE(player.sees("Nothing suits your filter."));
    player.takePicture("store-filtered");
    // While a filter holds, the same button lifts it instead of opening the choice. That is why
    // one tap brings the bags back.
    tap("fliter_btn");
    EXPECT_TRUE(player.find(good(460001)));
    EXPECT_TRUE(player.sees("Filter"));
}

TEST_F(Boutique, WhenASaleEndsShelvesAndBagShowTheFullPrice)
{
    // Starts on the last day of the sale, so that one day more ends it.
    arrive({.items = {{Gold, 5000}}, .day = 29});
    ASSERT_TRUE(enterStore());
    buy(Basket);
    EXPECT_EQ(count(Gold), 5000 - 560);
    putInBag(Basket);
    tap("general_shop_bag_btn");
    EXPECT_EQ(player.read("money_02_count_label"), "560");

    // The bag is open while the sale ends. Its sum has to change from 560 to 800 under her eyes,
    // or she would pay another price than the one shown.
    passTime(Day);
    player.wait(1.5);
    EXPECT_EQ(player.read("money_02_count_label"), "800");
    // The category of the sale goes with it, and the shelves turn to one that still has goods.
    EXPECT_FALSE(player.find("category_1"));
    EXPECT_TRUE(player.find(good(Lilac)));
    tap("button_40064");
    EXPECT_EQ(count(Gold), 5000 - 560 - 800);
    expectBooksStayBalanced();
}

TEST_F(Boutique, EachTokenShopSellsForItsOwnToken)
{
    arrive({.items = {{Crowns, 50}, {ItemId::Trophies, 70}, {ItemId::HeartValue, 40}}});
    ASSERT_TRUE(enterStore());
    goTo(DressStoreType::Crown);
    EXPECT_FALSE(player.find(good(312201))) << "not sold yet";
    putInBag(Gown);
    putInBag(Gown);
    putInBag(Locket);
    putInBag(Locket);
    // Two gowns and two lockets were tapped, and 1 + 2 = 3 are in the bag.
    EXPECT_EQ(player.read("general_shop_count_label"), "3") << "the gown is sold once";
    select(Gown);
    player.takePicture("store-crowns");
    tap("general_shop_bag_btn");
    tapIn("line_322202", "item_delete_btn");
    closePopups();
    // A gown taken out of the bag may be put in again; only one that is in it or owned is barred.
    putInBag(Gown);
    tap("general_shop_bag_btn");
    expectCountsOnce(
        "/tokenbuy", [this] { tap("button_40064"); }, [this] { tap("button_001"); });
    closePopups();
    EXPECT_EQ((std::vector{count(Gown), count(Locket)}), (std::vector{1, 2}));
    // The gown costs 40 and each locket 2, so 50 - 40 - 2 x 2 = 6. The same label shows the token
    // of whichever shop is open.
    EXPECT_EQ(player.read("crown_label"), "6");

    goTo(DressStoreType::Trophy);
    select(352202);
    // This piece has no way into the bag and is bought directly. Once bought it leaves the shelf
    // altogether.
    EXPECT_FALSE(showsIn(good(352202), "addbag_layer"));
    player.takePicture("store-trophies");
    buy(352202);
    EXPECT_FALSE(player.find(good(352202)));
    EXPECT_EQ(player.read("crown_label"), "10");

    goTo(DressStoreType::HeartValue);
    buy(412202);
    EXPECT_EQ(player.read("crown_label"), "15");
    player.takePicture("store-hearts");
    expectBooksStayBalanced();
}

TEST_F(Boutique, ARecipeIsSoldOnceAndTriedOnAsThePieceItMakes)
{
    constexpr int Recipe = 1322801, Dress = 322801;
    // Copies the gown's entry under the recipe's id, so the recipe is sold on the same terms: 40
    // crowns, and only once.
    TokenshopTemplate good = TokenshopTemplate::get(Gown);
    good.Key = std::to_string(Recipe);
    OwnTables tables;
    tables.set(std::vector{good});
    arrive({.items = {{Crowns, 50}}});
    DressStore* store = enterStore();
    ASSERT_TRUE(store);
    goTo(DressStoreType::Crown);
    select(Recipe);
    // The model can't wear a recipe, so it shows the dress with the id one million lower: 1322801
    // - 1000000 = 322801.
    EXPECT_EQ(store->previewModel()->outfit().getItem(DressType::Dress), Dress);
    player.takePicture("store-recipe");

    for (int times = 0; times < 2; ++times) putInBag(Recipe);
    EXPECT_EQ(player.read("general_shop_count_label"), "1");
    tap("general_shop_bag_btn");
    player.takePicture("store-recipe-cart");
    tapIn("line_1322801", "item_delete_btn");
    closePopups();
    buy(Recipe);
    // Buying the recipe gives the recipe and not the dress: 1 and 0, with 50 - 40 = 10 crowns
    // left.
    EXPECT_EQ((std::vector{count(Recipe), count(Dress), count(Crowns)}), (std::vector{1, 0, 10}));
    // The local good hides the method of that name, which is why the class is written out.
    EXPECT_TRUE(showsIn(Shopping::good(Recipe), "item_owned_icon"));
    expectBooksStayBalanced();
}

TEST_F(Boutique, ACommandFindsItsShopAndItsGood)
{
    arrive({.cleared = 203, .day = 15});
    auto* store = dynamic_cast<DressStore*>(open(GameNumber::DressStore, DressStoreCommand::create(5, 472201)));
    ASSERT_TRUE(store);
    EXPECT_EQ(store->storeType(), DressStoreType::HeartValue) << "though the trophy shop before it is closed";
    EXPECT_TRUE(showsIn(good(472201), "item_buy_mask"));
    EXPECT_TRUE(store->getDressBuyBtn("472201") && store->getCategoryBtn("hair"));

    // The first command asks for a closed shop and ends up in the boutique. The second finds its
    // shop, but the piece isn't on sale yet. The third names no piece. The first entry spells out
    // the tuple's type and the others take it over.
    for (const auto& [command, shop, text] : {std::tuple(DressStoreFields{4, 352202}, DressStoreType::Boutique, "-50%"),
                                              {{3, 312201}, DressStoreType::Crown, "It's on sale from a later day."},
                                              {{3, 0}, DressStoreType::Crown, "-30%"}}) {
        backToMap();
        store = dynamic_cast<DressStore*>(open(GameNumber::DressStore, DressStoreCommand::create(command)));
        ASSERT_TRUE(store);
        EXPECT_EQ(store->storeType(), shop);
        EXPECT_TRUE(player.seesSoon(text, 1)) << text;
    }
}

TEST_F(Boutique, FragmentsBecomeCrowns)
{
    // Fifty fragments make a crown, so 149 give 2 and leave 49, one short of another.
    arrive({.items = {{CrownFragment, 149}}});
    ASSERT_TRUE(enterStore());
    goTo(DressStoreType::Crown);
    tap("crown_add");
    player.takePicture("store-synthesis");
    expectCountsOnce("/synthesize", [this] { tap("button_70006"); });
    EXPECT_EQ(player.read("crown_label"), "2");
    EXPECT_EQ(count(CrownFragment), 49);

    player.wait(1);
    askFor(Gown);
    tap("button_002");
    tap("button_002", 1); // from the popup about too few crowns
    tap("button_70006");
    // The second try stops at 49 fragments before anything is sent, so the count is still that of
    // the first.
    EXPECT_EQ(sent("/synthesize"), 1u);
    EXPECT_TRUE(player.sees("You don't have enough Pattern Scraps."));
    expectBooksStayBalanced();
}

TEST_F(Boutique, TheRoomLeadsToTheStoreAndHasACartOfItsOwn)
{
    arrive({.items = {{Gold, 9000}}});
    ClothesSet outfit = ClothesSet::getDefaultSet();
    auto* room =
        dynamic_cast<Room*>(open(GameNumber::Room, RoomCommand::create({.taskId = 102, .clothesSet = outfit})));
    ASSERT_TRUE(room);
    for (const int id : {Lilac, 400002}) room->dressClothes(id);
    player.wait(1);
    player.takePicture("store-room");
    ASSERT_TRUE(enterStore());
    goTo(Hair);
    // Bought from the store itself for 1800, so it must not turn up in the room's cart later.
    buy(310007);
    tap("back_button", 0);
    // The old pointer isn't used after the visit; the room is fetched anew once it is showing
    // again.
    room = dynamic_cast<Room*>(reaches(GameNumber::Room));
    ASSERT_TRUE(room);
    player.wait(1);
    EXPECT_EQ(room->getRoomMenu()->curScrollType(), RoomScrollType::Hair) << "where the new piece is";

    tap("submit_button");
    // The cart holds the worn pieces that aren't owned: 2400 for the dress and 500 for 400002.
    EXPECT_EQ(player.read("money_02_count_label"), "2900");
    tapIn("line_400002", "item_delete_btn");
    // Striking a line from this cart also takes the piece off the model, so the outfit and the
    // cart agree.
    EXPECT_FALSE(room->getRoomModel()->outfit().isItemInClothesSetByItemId(400002));
    tap("button_40064", 1);
    EXPECT_FALSE(player.find("cart"));
    closePopups();
    EXPECT_EQ((std::vector{count(Lilac), count(400002), count(Gold)}), (std::vector{1, 0, 9000 - 1800 - 2400}));
    expectBooksStayBalanced();
}

TEST_F(Boutique, TheRoomsCartDoesNotSellOnceMoreWhatWasPaidLate)
{
    constexpr int Shoes = 382201;
    arrive({.items = {{Gold, 9000}}});
    ASSERT_TRUE(open(GameNumber::Room, RoomCommand::create({.taskId = 101, .clothesSet = ClothesSet("32:320002;")})));
    const auto buyAll = [this] {
        tap("submit_button");
        tap("button_40064", 1);
    };
    // The dress is paid on the server, but the room doesn't learn of it and would still count it
    // as missing.
    loseNextReply("/buy");
    buyAll();
    closePopups();
    ASSERT_TRUE(enterStore());
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::Room));
    player.wait(1);
    dynamic_cast<Room*>(PBase::getInstance())->dressClothes(Shoes);
    // Settles the old order and goes no further. The dress leaves the cart, and the shoes wait
    // there for a payment of their own, made by the second buyAll.
    buyAll(); // begins with the question what became of the dress
    ASSERT_TRUE(player.find("line_382201"));
    EXPECT_FALSE(player.find("line_320002")) << "it is hers";
    closePopups();
    buyAll();
    closePopups();
    EXPECT_EQ((std::vector{count(Lilac), count(Shoes)}), (std::vector{1, 1}));
    expectBooksBalance();
}

TEST_F(Boutique, TheRoomsPriceTagFollowsASale)
{
    // Copies the sale of the basket under the dress's id, so the dress costs 560 instead of 2400
    // while the sale lasts.
    FashionshopSaleTemplate sale = FashionshopSaleTemplate::get(Basket);
    sale.Key = std::to_string(Lilac);
    OwnTables tables;
    tables.set(std::vector{sale});
    arrive({.items = {{Gold, 5000}}});
    auto* room = dynamic_cast<Room*>(
        open(GameNumber::Room, RoomCommand::create({.taskId = 302, .clothesSet = ClothesSet::getDefaultSet()})));
    ASSERT_TRUE(room);
    player.wait(1);
    auto* menu = dynamic_cast<TaskRoomMenuLayer*>(room->getRoomMenu());
    menu->showDefaultItemMenu(Lilac);
    player.wait(1);
    player.tap(menu->getCurViewRoomScrollLayer()->getRoomItemByItemId(Lilac));
    player.wait(1);
    player.tap(menu->getPriceLayerBuyBtn()->nodeInstance());
    player.wait(0.5);
    EXPECT_TRUE(player.sees("560"));

    player.tap(menu->getPriceLayerConfirmBtn()->nodeInstance());
    ASSERT_TRUE(player.waitFor("button_002"));
    // The sale ends while the popup is still asking. Confirming must not buy at the higher price,
    // so the order is dropped with a message and nothing is sent.
    passTime(30 * Day);
    tap("button_002", 0.3);
    EXPECT_TRUE(says("400006")) << "it would cost more than she was asked for";
    EXPECT_EQ(sent("/buy"), 0u);
}

// As the shops of events use it.
TEST_F(Boutique, AGoodCanBeLimitedAndWaitForItsTime)
{
    arrive();
    DressStore* store = enterStore();
    ASSERT_TRUE(store);
    auto* area = engine::create<QzLayer>();
    area->setContentSize({360, 460});
    area->setPosition(350, 300);
    store->addChild(area, 100);
    // Builds a table of its own on top of the store, with the store's goods as a pattern, to reach
    // settings that the shops above don't use.
    auto* table =
        StoreTable::in<DressStoreScrollItem>(area, store->need<QzLayer>("item_layer"), GXScrollType::Vertical, 2);
    std::vector<gxlib::GXItemData*> records;
    for (int id = 1; id <= 40; ++id) {
        gxlib::GXItemData* record = records.emplace_back(gxlib::GXItemData::create(id));
        record->item = ItemDataManager::getInstance()->getItemById(Gold);
        record->setItem("currency", Diamonds);
        record->setItem("price", 199);
        // 85 is the percentage still to be paid: 199 x 0.85 = 169.15, shown as 169.
        record->setItem("discount", 85);
        record->setItem("itemnum", 500);
    }
    records[0]->setItem("opentime", static_cast<int>(now()) + 90);
    table->setItems(records, -1);
    table->getItemById<DressStoreScrollItem>(2)->setlimitTimes(3, 5, 1);
    // Seven taken out of five doesn't go below zero: the label reads 0 of 5 and the good counts as
    // sold. With the third argument above, the label is 5 - 1 = 4.
    table->getItemById<DressStoreScrollItem>(3)->setlimitTimes(7, 5);
    table->getItemById<DressStoreScrollItem>(40)->setlimitTimes(2, 9);
    player.takePicture("store-event-goods");
    for (const char* text : {"169", "x500", "4 of 5 left", "0 of 5 left"}) EXPECT_TRUE(player.sees(text)) << text;
    EXPECT_TRUE(showsIn(good(1), "item_opentime_layer"));
    EXPECT_TRUE(showsIn(good(3), "item_sold_icon"));
    EXPECT_FALSE(showsIn(good(2), "item_sold_icon") || showsIn(good(2), "item_owned_icon"));

    // One second past the 90 after which the first good opens. The wait that follows gives the
    // table time to notice.
    passTime(91);
    player.wait(1.1);
    EXPECT_FALSE(showsIn(good(1), "item_opentime_layer"));
    EXPECT_FALSE(player.sees("7 of 9 left"));
    // Index 39 is the good with id 40, as ids start at 1. It was given 2 of 9 while out of view
    // and has to show 9 - 2 = 7 now.
    table->scrollToItemByIndex(39);
    EXPECT_TRUE(player.sees("7 of 9 left")) << "it was told before it had a face";
}

class WideBoutique : public Shopping {
protected:
    // Runs the same journey on a wide screen, where nodes that are placed by the edges could slip
    // out of view.
    WideBoutique() : Shopping({1024, 1366}) {}
};

TEST_F(WideBoutique, EverythingIsOnScreen)
{
    arrive();
    ASSERT_TRUE(enterStore());
    for (const char* name : {"menu_rect", "tips_layer", "tab_rect"}) EXPECT_TRUE(isOnScreen(player.find(name))) << name;
    player.takePicture("store-wide");
}
