/*
 * Describes a visit to each timed event as an errand: the requests it is about and the steps on
 * its page. visits puts the way from the map in front of the steps, and claims builds on it for
 * gifts found by their words, so the constants hold only what is special to an event. Steps that
 * depend on what she owns or on what is on the screen are functions that get the Life, and a false
 * from one of them means that the errand has failed. Several events take two or more visits, which
 * have to be made in order.
 */
#pragma once

#include "Classes/game/util/items/ItemDataManager.h"
#include "config/tables/Events.h"
#include "events/TransformationActivityModel.h"
#include "tests/road/life/Life.h"
#include "tests/support/Sight.h"

// The timed events, each on its page: what it asks for, and what that has earned. Before each stands its kind, from
// ActivityType.h.
namespace events {

using Errand = Life::Errand;
using Step = Life::Step;

// From the map to its page, and these steps there.
inline Errand visits(int event, std::string paths, std::vector<Step> steps)
{
    // The number is captured by value, as the step runs long after visits has returned.
    const auto opens = [event](Life& life) {
        // Notes the kind of each event that is opened, so that Life can tell which kinds have been
        // seen.
        life.kindsOfEvents.insert(ActivityTemplate::get(event).ActivityType);
        // The chain ends at the first touch that fails. The event is picked by its name from the
        // table, in single quotes because it is looked for as words on the screen and not as a
        // node's name.
        return life.she.tap("event_halloween_button") && life.she.clearScreen() &&
               life.she.tap("'" + std::string(ActivityTemplate::get(event).Name) + "'");
    };
    // Goes in front, so each errand can start from the map whatever steps it was given.
    steps.insert(steps.begin(), opens);
    return {std::move(paths), std::move(steps)};
}
// A gift that its words or its price tell from the others.
inline Errand claims(int event, const std::string& words)
{
    // For claims(3001, "300") the steps are: open event 3001, switch to the gifts, touch the words
    // 300.
    return visits(event, "/rcvactivityreward", {"gift_switch_layer", "'" + words + "'"});
}

// --- tokens and tasks ---

// Exchange, SpentTokens, GainedTokens, ClothesPoints
inline const Errand spendsDaisies = claims(3001, "300"), fillsTheHamper = claims(3002, "Goal: 10 Daisies"),
                    findsSeashells = claims(3003, "Find 10 Seashells"),
                    getsLoveLetters = claims(3004, "Earn 13 Romantic points");
// LoginRewards
inline const Errand opensTheDoor = visits(3502, "/rcvactivityreward", {"activity07_reward_list_layer"});
// DayTasks, after two levels
inline const Errand helpsMarigold = visits(3503, "/rcvactivityreward", {"'Take it'"});
// TaskGrid, after three levels and two pieces
inline const Errand sewsAPatch = visits(3504, "/rcvactivityreward", {"horizontal_reward_icon#0"});
// GiveFlowers, after two flowers in the lookbook
inline const Errand wearsRosettes = claims(3507, "600");
// FullServerPackages and FullServer
inline const Errand hangsBunting =
    visits(3505, "/giftbuy", {"'Join in'", "tab_sale_layer", "daily_tab_layer", "package_103501", "sale_iap_button"});
// These gifts are picked by their place in the list and not by words: #0 is the first.
inline const Errand seesTheBunting = visits(3505, "/rcvactivityreward", {"gift_switch_layer", "reward_layer#0"}),
                    seesTheBouquet = visits(3508, "/rcvactivityreward", {"gift_switch_layer", "reward_layer#0"});

// --- shops ---

// LimitShop and RecycleShop
inline const Errand goesToMarket =
    visits(3605, "/buy", {"good_50121/item_icon", "good_50121/addbag_layer", "general_shop_bag_btn", "button_40064"});
// The star stands for whichever item is on offer, where the market above asks for 50121 by number.
inline const Errand buysSecondHand = visits(
    3606, "/buyItemRecycle", {"good_*/item_icon", "good_*/addbag_layer", "general_shop_bag_btn", "button_40064"});
// Bargain
inline const Errand bargains = visits(3607, "/bargainitem", {"button_40091"});
// PassAward, which has a button of its own
inline const Errand climbsThePass = visits(3611, "/rcvactivityreward", {"free_reward_layer"}),
                    looksAtThePass = {"", {"event_map_button"}};
// ChooseOneOfThree
inline const Errand picksAParcel = visits(3603, "/activitychoose", {"package_3602", "button_10105", "button_002"});
// OptionalPackage
inline const Errand fillsAHatbox =
    visits(3608, "/giftbuy", {"choose_button", "candidate_103621", "candidate_103622", "button_40137", "buy_button"});
// LimitedSale
inline const Errand buysBothOutfits = visits(3610, "/cashbuyreport", {"purchase_btn"});
// RechargeReward and AccumulatedRecharge, after that
inline const Errand getsAGown = visits(3601, "/rcvactivityreward", {"button_10052"});
inline const Errand isLoyal = visits(3602, "/rcvactivityreward", {"reward_icon#0"});
// WebBox
inline const Errand opensTheWebsite = visits(3604, "", {"event_jump_btn"});
// BoutiqueDiscount
inline const Errand goesToTheSale =
    visits(2201, "/buy", {"button_40090", "good_382201/item_icon", "good_382201/item_buy_mask", "button_002"});

// TokenShopDiscount
inline const Errand getsACheapCrown =
    visits(2202, "/tokenbuy", {"button_40090", "good_392201/item_icon", "good_392201/item_buy_mask", "button_002"});
// MysteryShop
inline const Errand seesTheMystery =
    visits(4203, "/mysbuy", {"button_40057", "good_*/item_icon", "good_*/item_buy_mask", "button_002"});
// RecallPackage, when she has been away
inline const Errand fillsHerBasket =
    visits(3609, "/giftbuy", {"choose_button", "candidate_103626", "candidate_103630", "button_40137", "buy_button"});

// --- draws ---

// TreasureMap
inline const Errand findsTreasures = visits(
    3406, "/gettreasure", {"chapter_icon", "treasure_*", closesPopups, "treasure_*", closesPopups, "treasure_*"});
// Counted from 0, so this is the fifth item of the exchange.
inline const Errand sellsHerKeys = visits(3406, "/rcvactivityreward", {"exchange_btn", "item_layer#4"});
// RateUpDraw
inline const Errand drawsAtSunset = visits(2901, "/draw", {"lottery_btn", "draw_button"});

// LimitedLottery
inline const Errand drawsStars =
    visits(3701, "/buytoken /timelimitdrawactivity", {"add_btn", "button_40113", closesPopups, "button_10012"});
// NineGrid
inline const Errand combsTheBeach = visits(3702, "/lattice", {"activity02_list_layer#0", "item_layer#4"});
// ClothingDesign
inline const Errand buysARecipe = visits(3703, "/rcvactivityreward", {"shop_icon", "item_layer#3", "button_002"}),
                    knitsAScarf = visits(3703, "/makeitem",
                                         {"shop_icon", "item_layer#3/goto_design_btn", "button_002", "make_button"}),
                    opensTheAteliersGift = visits(3703, "/rcvactivityreward", {"gift_box#0"});
// ClothingDesignNew
inline const Errand makesAHat = visits(3704, "/makeitem",
                                       {closesPopups, "button_10104", "item_layer#4", "button_40156", "make_button"}),
                    isThankedForIt = visits(3704, "/rcvactivityreward", {"'Goal: 1'"});
// LimitedDyeing
inline const Errand buysAWhiteShirt = visits(3705, "/buyitemdyeingactivity", {"item_buy_btn", "button_002"}),
                    dyesTheShirt = visits(3705, "/dye", {"dyeing_btn", "dye_button"}),
                    getsAGiftForTheColour =
                        visits(3705, "/rcvactivityreward", {"color_switch_layer", "'Colours needed: 1'"});

// --- stories ---

// EventChapter
inline const Errand playsAScene = visits(3441, "/stageclear", {"level_340101", hearsAStory});
inline const Errand goesToTheBoxOffice = claims(3442, "800");
// LimitedOrders. Of what she has most goes first, since it is gone then.
inline bool putsClothesAside(Life& life)
{
    // An order has up to two places to fill. One without a button to touch is passed over, so an
    // order with a single place works too.
    for (const char* place : {"01", "02"}) {
        const std::string button = std::string("activity_items_add") + place + "_btn";
        if (!life.she.canTap(button)) continue;
        // Read before the touch below opens the list of pieces.
        const std::string amount = life.player.read(std::string("activity_items_amount") + place + "_label"); // "0/2"
        if (!life.she.tap(button)) return false;
        // Looks at the screen only now, with the list open, since the pieces are found through the
        // nodes that are in sight.
        const Sight sight;
        std::map<int, int> owned;
        // A name such as piece_32 gives 32. atoi yields 0 where no number follows, and such nodes
        // are left out. A piece seen twice just gets the same count again.
        for (const Node* node : sight.nodes())
            if (node->name().starts_with("piece_"))
                if (const int piece = std::atoi(node->name().substr(6).c_str())) owned[piece] = Life::count(piece);
        // From "0/2" this takes the part after the slash, 2, and so sets two pieces aside. Without
        // a slash, find gives npos, adding 1 wraps to 0, and the whole text is read as the number.
        for (int wanted = std::atoi(amount.substr(amount.find('/') + 1).c_str()); wanted > 0; --wanted) {
            // The count goes down with each piece taken, so the choice moves on by itself. With
            // three of piece 5 and two of piece 7, two wanted pieces both come from 5: at two each
            // the first of the equals wins. The end is reached only if no piece was in sight.
            const auto most = std::ranges::max_element(owned, {}, [](const auto& each) { return each.second; });
            if (most == owned.end()) return false;
            --most->second;
            if (!life.she.tap("piece_" + std::to_string(most->first) + "/popup_object_add02_btn")) return false;
        }
        // Each place is confirmed on its own before the loop looks at the next.
        if (!life.she.tap("exchange_btn")) return false;
    }
    return true;
}
inline const Errand takesAnOrder =
    visits(3444, "/receiveOrder", {closesPopups, Step(putsClothesAside), "start_btn", "button_002"});
// Same request and same button as for taking the order, so it counts as the payment only if
// takesAnOrder came earlier and the order has had time to finish.
inline const Errand isPaidForTheOrder = visits(3444, "/receiveOrder", {"start_btn"});
// FavorPoints
inline const Errand cooksMarmalade = visits(35, "/stageclear", {"episode_01", "button_40001", dressesFor(350001)});
// Two requests belong to this one visit; their paths stand in one string, parted by a space.
inline const Errand givesMarmalade =
    visits(35, "/atvcopygivegift /rcvactivityreward", {"send_gift_btn_layer", closesPopups, "reward_icon#0"});
// Transformation
inline const Errand looksIntoTheMirror =
    visits(3506, "/challenges", {"activity_challenge_btn", "activity_start_bg", [](Life& life) {
                                     // The themes are read from the model when the step runs,
                                     // after the challenge has been opened, so the outfit follows
                                     // what is asked for and isn't fixed here.
                                     return life.she.dressFor(TransformationActivityModel::getInstance()->curThemes);
                                 }});
// Needs the challenge of looksIntoTheMirror behind it.
inline const Errand polishesIt = visits(3506, "/rcvactivityreward", {"activity_rewards_btn", "activity_claim_btn"});
// AnniversaryReview
inline const Step turnsAllPages = [](Life& life) {
    // Stops as soon as the gift can be touched, or after five pages, which is a wait of 60 in all.
    // It returns true either way; if the gift never shows, the step after it in readsHerAlbum is
    // the one that fails.
    for (int pages = 0; pages < 5 && !life.she.canTap("card_1/receive_icon"); ++pages) {
        life.player.tap(Vec2{384, 100});
        life.player.wait(12);
    }
    return true;
};
inline const Errand readsHerAlbum = visits(3447, "/anniversary /receive_anniversary",
                                           {"tips01_start_icon", waits(6), turnsAllPages, "card_1/receive_icon"});

// --- over the map ---

// Sharing brings a present on some days.
inline const Step shares = [](Life& life) {
    if (!life.she.tap("share_facebook")) return false;
    life.player.wait(2);
    // A present is taken if there is one, and a day without one is no failure.
    return !life.she.canTap("item_detail") || life.she.tap("item_detail");
};
// The commas run both calls and leave true as the result, so this step can't fail.
inline const Step goesBack = [](Life& life) { return life.player.pressBack(), life.player.wait(1), true; };
// RecallFriends; neighbours answer within the week
inline const Errand callsAFriendBack =
    visits(3413, "/fbshared /sharerecallcode", {"button_40068", shares, goesBack, "recall_item_icon"});
// The second half of callsAFriendBack. It has to wait for a later week, when a neighbour has
// answered the call.
inline const Errand hasBroughtHerBack = visits(3413, "/sharerecallcodegetreward /rcvactivityreward",
                                               {"reward_gift_icon", "item_detail", "progress_gift_icon"});
// GreetingCards
inline const Errand sendsACard = visits(4214, "/fbshared /greetcarddraw",
                                        {"jump_btn", "button_40072", "letter_2020002", "button_002", "letter_2020002",
                                         "button_40072", "letter_layer", "mood_input*=The kettle is on!", "button_002",
                                         "share_btn", "share_camera", shares, "'Go there'", "roll"});
// TreasureHunt
inline const Errand findsAGift = visits(3426, "/gettreasure", {"chapter_icon", "treasure_*"});
// Gives away the first of three gifts that she owns, in the order listed. With none of them the
// step returns false and the errand fails.
inline const Errand doesAFavour =
    visits(3426, "/senditemtolovenpc",
           {"sent_left_layer",
            [](Life& life) {
                for (const int gift : {53402, 53403, 53404})
                    if (Life::count(gift) > 0) return life.she.tap("gift_" + std::to_string(gift) + "/gift_01_bg");
                return false;
            },
            "button_40115"});

// --- with others ---

// WorldBoss
inline const Errand fightsTheMoth =
    visits(3801, "/attackboss",
           {"button_40089", hearsAStory, "challenge_btn", wears({RedDress}), "submit_button", seesTheResult});
// GuessScore
inline const Errand guessesTenTimes = visits(3802, "/voteguessscore", {"button_10103", [](Life& life) {
                                                                           // Each round is one guess, a wait, and a touch in
                                                                           // the corner, away from the icon, before the next. A
                                                                           // single guess that can't be made ends the errand as
                                                                           // failed.
                                                                           for (int guess = 0; guess < 10; ++guess) {
                                                                               if (!life.she.tap("model001_like_icon"))
                                                                                   return false;
                                                                               life.player.wait(1);
                                                                               life.player.tap(Vec2{10, 10});
                                                                           }
                                                                           return true;
                                                                       }});
// The guesses are made in event 3802, but the badges are spent in 3803, an event of its own.
inline const Errand spendsHerBadges = claims(3803, "1000");
// Competition, after a contest
inline const Errand isRanked = visits(3804, "/getcompetitionreward", {"result_layer", "button_40157"});
// The fourth offer of the shop, counted from 0. It is paid with laurels, so isRanked goes first.
inline const Errand spendsHerLaurels = visits(3804, "/rcvactivityreward", {"activity_shop_btn", "exchange_btn#3"});
// CampChoice, CampFight and CampExchange
inline const Errand joinsTheSun =
    visits(3805, "/choosehalloweencamp", {"camp_title_text02_icon", "button_002", "button_001"});
// max_icon puts in as much as she can at once, so a single visit can be enough for the goal of 5
// Pennants below.
inline const Errand pullsTheRope =
    visits(3806, "/halloweencampredeem",
           {"activity_contribution_icon", "popup_contribution_quantity02_layer/max_icon", "exchange_btn"});
// Comes after pullsTheRope, since the goal counts what was contributed there.
inline const Errand getsAPennantsWorth = visits(3806, "/rcvactivityreward", {"'Goal: 5 Pennants'"});
// The camp's stall is event 3501, apart from the choice in 3805 and the rope in 3806; the gift is
// told by its price, 7.
inline const Errand buysAtHerStall = claims(3501, "7");

} // namespace events
