// One player's first weeks.
#include "tests/road/life/Company.h"
#include "tests/road/life/Events.h"
#include "tests/road/life/Home.h"
#include "tests/road/life/Shops.h"
#include "tests/road/life/Story.h"
#include "tests/support/Pupil.h"

#include <gmock/gmock.h>

namespace {

// Where the guide has to stand once all the weeks are over; compared a single time, at the end of
// the test.
constexpr int LastGuide = 11200;

// A single player lives through all of this, so the order of the errands matters: many need what
// earlier ones left behind. Three levels come before helpsMarigold, which asks for two; the sale
// and the stockings then give the two pieces that sewsAPatch needs. Two flowers go before
// wearsRosettes, the white shirt is bought before it is dyed, and an order taken among the first
// events is paid in the second week. When moving an errand, look at the note beside its definition
// for what must come first.
TEST_F(Life, LeadsThroughAllChaptersAndFeatures)
{
    using namespace home;
    using namespace story;
    using namespace shops;
    using namespace company;
    using namespace events;
    // The first level has only the dressing as its step, with no way there from the map, while the
    // later levels go through plays().
    const Errand beginsHerStory{"/stageclear", {dressesFor(101)}};

    // clang-format off
    live({
        {"The garden town", {
            beginsHerStory, readsLetters, changesHerSkin, putsUpAPortrait, choosesAName, looksIntoTheCloset,
            plays(102), doesTasks, reachesAGoal, signsIn,
            plays(103), claimsAnAchievement, framesHerPortrait, tellsHerAge,
            plays(104), acceptsFriends, spinsTheWheel, takesTheFreePackage}},
        {"The harbour", {
            plays(201), choosesAGoal, takesATimedGift,
            plays(202), downloadsAllClothes, completesAnOutfit,
            plays(203), likesALook, followsANeighbour, writesToHer, postsALook,
            plays(204), entersAContest, votes, opensACasket,
            doesTasks, draws, travels, sharesAnOutfit, opensTheDaysBox, bindsAnAddress, comesInByHerAddress}},
        {"The winter fair", {
            plays(301), buys("category_32", Apron), buys("category_32", Apron), repeats(101), upgradesAnApron,
            plays(302), plays(303), claimsALimitedTask, plays(304), doesTasks,
            keepsAnOutfitInABox, namesTheBox, writesAGreeting, makesACard, sponsorsAnEvent, votesInAnEvent, givesAFlower(0)}},
        {"The garden by night", {
            plays(10101), plays(10102), plays(10103), plays(10104),
            buysDiamonds, isThanked, buysAPackage, buysStamina, looksAtTheOffers,
            buysAMysteryOffer, seesNewMysteryOffers, mendsCrowns, paysWithCrowns, buysAnotherBox, buysABackground,
            dyesABraid, findsTheCommunity, asksForAFriend, sendsStamina}},
        {"The first events", {
            standsBesideANeighbour, repeats(103), repeats(104), takesAnOrder, callsAFriendBack,
            goesToMarket, spendsDaisies, fillsTheHamper, findsSeashells, getsLoveLetters,
            buysSecondHand, bargains, looksAtThePass, climbsThePass, picksAParcel, fillsAHatbox, opensTheWebsite,
            findsTreasures, sellsHerKeys, playsAScene, goesToTheBoxOffice,
            fightsTheMoth, guessesTenTimes, spendsHerBadges}, 4},
        {"The second week", {
            joinsTheSun, buysAtHerStall, pullsTheRope, getsAPennantsWorth, opensTheDoor, isPaidForTheOrder,
            plays(201), plays(203), plays(204), helpsMarigold,
            goesToTheSale, buys("category_36", Stockings), sewsAPatch,
            givesAFlower(0), givesAFlower(1), wearsRosettes, seesTheBouquet, hangsBunting, seesTheBunting,
            buysBothOutfits, getsAGown, isLoyal, drawsAtSunset, cooksMarmalade, givesMarmalade,
            looksIntoTheMirror, polishesIt, isRanked, spendsHerLaurels}},
        {"What has become of it", {
            seesHerResult, seesTheBest, readsHerAlbum, hasBroughtHerBack, repeats(102), takesStamina, exchangesSpares}, 5},
        {"The third week", {
            repeats(101), repeats(301), drawsStars, combsTheBeach, buysARecipe, knitsAScarf, opensTheAteliersGift,
            makesAHat, isThankedForIt, buysAWhiteShirt, dyesTheShirt, getsAGiftForTheColour, getsACheapCrown}, 2},
        {"A mysterious weekend", {seesTheMystery, sendsACard, repeats(103), sewsADress}, 15},
        {"Home again", {isWelcomedBack, repeats(101), settlesInAgain, fillsHerBasket, findsAGift, doesAFavour}},
    });
    // clang-format on
    expectNothingWasLeftOut();
    // Checked after the whole table, so a guide that was skipped or got stuck in any week shows
    // here, even if each errand went well.
    EXPECT_EQ(guideModel().guideIndex, LastGuide);
    // Bounds the longest queue at four entries. Matching the size of the container, not a bare
    // number, makes a failure print what was in it.
    EXPECT_THAT(she.longestQueue(), testing::SizeIs(testing::Le(4)));
}

} // namespace
