// Guides that are interrupted.

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/guides/GuideView.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/level/LevelRewardDialog.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/items/ItemIds.h"
#include "outside/android/Android.h"
#include "tests/guides/Guided.h"
#include "tests/support/Wire.h"

namespace {

// Disturbs the sample game's guides with lost replies, refusals, missing items, early exits and
// returns, then checks that the model, the index kept by the server and her belongings still
// agree. CrucialStep runs three such mishaps over a table whose rows name a guide, its crucial
// step and the request that step sends; the single tests after it each take one situation. The
// usual course is to arrive at a guide, let the pupil follow up to a named step, disturb that step
// and look at the outcome. A fault must be set before the tap that sends the request.
struct Deed {
    int guide;
    const char *step, *path; // the crucial step and what it sends
    const char* button;      // for another try; null where the mask stays
};
// Guide 10700 doesn't start without these: a player who arrives at it with none is counted as past
// it, as a later test shows.
const std::map<int, int> Materials{{1002801, 1}, {1002802, 1}};

class CrucialStep : public Guided, public testing::WithParamInterface<Deed> {
protected:
    // Following up to a step stops while the step still waits for its tap, so a test can arrange a
    // fault before calling tapSpot().
    void comeToIt()
    {
        arriveAt(GetParam().guide, Materials);
        pupil.follow(GetParam().step);
    }
    // Starts a new session. The recorded steps are cleared so that they describe the new visit
    // alone, and guide 10300 needs level 102 to be entered, as it begins there and not on the map.
    void comeAgainToIt()
    {
        pupil.steps.clear();
        comeAgain();
        if (GetParam().guide == 10300) pupil.enterLevel(102);
        player.wait(0.5);
    }
};

TEST_P(CrucialStep, AfterItTheGuideNeverComesBack)
{
    ASSERT_NO_FATAL_FAILURE(comeToIt());
    // Until the crucial step is done the server's index stays below the guide's number, which is
    // why the next visit begins the guide again at its first step.
    EXPECT_LT(indexOnServer(), GetParam().guide);
    comeAgainToIt();
    EXPECT_EQ(guideModel().stepKey, Guide::get(GetParam().guide).beginStep);
    expectBooksBalance();

    ASSERT_NO_FATAL_FAILURE(pupil.follow(GetParam().step));
    pupil.tapSpot();
    player.wait(0.3);
    // The index is already the guide's own number right after the crucial tap, although later
    // steps may still be due. Whoever leaves now isn't led through the guide again.
    EXPECT_EQ(indexOnServer(), GetParam().guide);
    comeAgainToIt();
    EXPECT_FALSE(guideModel().isRunning());
    // Counted over all visits: the first one stopped short of the tap, the second sent the
    // request, and the third must not repeat it.
    EXPECT_EQ(sent(GetParam().path), 1);
    expectBooksBalance();
}

TEST_P(CrucialStep, AfterALostReplySheTriesAgainAndGoesOn)
{
    ASSERT_NO_FATAL_FAILURE(comeToIt());
    // How she tries again depends on what the lost reply left on the screen. Where the mask stays,
    // the same spot takes the tap; a popup without a second button has its first one tapped;
    // otherwise the row's own button is used, such as "button_002" for "/buy".
    const auto again = [this] {
        if (!GetParam().button) return pupil.tapSpot();
        // Some requests ask whether to try again.
        const auto* popup = guides::openDialog<PopupDialog>(PBase::getInstance());
        if (popup && !popup->getButtonByIndex(2)) return player.tap(popup->getButtonByIndex(1));
        player.tap(GetParam().button);
    };
    expectCountsOnce(
        GetParam().path, [this] { pupil.tapSpot(); }, again);
    pupil.follow();
    expectBooksBalance();
}

TEST_P(CrucialStep, AfterARefusalSheCanLeaveAndLaterGuidesCome)
{
    ASSERT_NO_FATAL_FAILURE(comeToIt());
    refuseNext(GetParam().path, 9);
    pupil.tapSpot();
    player.wait(1);
    if (!GetParam().button) pupil.follow(); // the step takes her next tap
    EXPECT_FALSE(guideModel().strongView);
    closePopups();
    // Entering the map is what matters here, so if she is still on it she goes to another scene
    // first and then returns.
    if (shown() == GameNumber::ChapterMap) open(GameNumber::Achievement);
    backToMap();
    EXPECT_FALSE(guideModel().isRunning());
    expectBooksBalance();

    guideModel().check(GuideTriggerType::MapEntered, 303);
    // A refused guide must not block later ones. For the rows up to 11000 the check at level 303
    // starts 11200; for the row 11200 itself the comparison is false and nothing may start, as
    // that guide has just been broken off.
    EXPECT_EQ(guideModel().guideKey, GetParam().guide < 11200 ? "11200" : "");
}

INSTANTIATE_TEST_SUITE_P(
    Guides, CrucialStep,
    testing::Values(Deed{10100, "100113", "/stageclear", "submit_button"}, Deed{10300, "100314", "/buy", "button_002"},
                    Deed{10400, "100203", "/getonetimereward", "button_001"},
                    Deed{10500, "100505", "/draw", "draw_button"}, Deed{10600, "100606", "/faddnpc", nullptr},
                    Deed{10700, "100709", "/makeitem", "make_button"},
                    Deed{10800, "100808", "/comenroll", "submit_button"},
                    Deed{11000, "101009", "/syndraw", "exchange_button"}, Deed{11200, "101211", "/dye", "dye_button"}),
    [](const auto& test) { return std::to_string(test.param.guide); });

TEST_F(Guided, TheServerHearsOfItsEndThoughTheLineWasDead)
{
    arriveAt(10700, Materials);
    // Both of the next two reports of the index are dropped, so right after the guide the server
    // still has the old value. The long wait below gives the client time to report again by
    // itself.
    servers.game.listener().addFault({.path = "/guideindex", .times = 2, .dropBefore = true});
    pupil.follow();
    EXPECT_LT(indexOnServer(), 10700);
    player.wait(70);
    EXPECT_EQ(indexOnServer(), 10700);
}

TEST_F(Guided, ADeliveryOfEarlierIsUnpackedWhenTheGuideIsOver)
{
    arriveAt(10100);
    const int before = count(ItemId::Diamonds);
    const auto& paid = android.store().buy("diamonds_60", outside::StoreReceipt::accountTagOf(code));
    android.raise(android.report(paid, true));
    player.wait(5);
    // The diamonds are credited at once, while the dialog about them is held back until the guide
    // ends. Count and dialog are therefore checked separately.
    EXPECT_EQ(count(ItemId::Diamonds), before + 60);
    EXPECT_FALSE(player.find("button_001"));
    guideModel().skip();
    EXPECT_TRUE(says("913000"));
}

TEST_F(Guided, GoldThatSheEarnsForTheTeaDressIsShownAfterTheGuide)
{
    // Without gold the purchase at step 100314 can't simply go through, which opens the dialogs
    // that this test is about.
    arriveAt(10300, {{ItemId::Gold, 0}});
    pupil.follow("100314");
    pupil.tapSpot();
    player.wait(1);
    const auto tapSecondButton = [this] {
        auto* popup = guides::openDialog<PopupDialog>(PBase::getInstance());
        ASSERT_TRUE(popup);
        player.tap(popup->getButtonByIndex(2));
        player.wait(3);
    };
    tapSecondButton(); // a film instead of gold
    tapSecondButton(); // the question about the dress is still there
    pupil.follow("100317");
    EXPECT_FALSE(player.find("item_detail")) << "it would lie over what the finger points at";
    pupil.follow();
    // What the film brought is still to be shown: the detail was held back at step 100317 and
    // comes up once the last step is over.
    EXPECT_TRUE(player.waitFor("item_detail", 5));
    expectBooksBalance();
}

TEST_F(Guided, TheFirstRoomHasNoWayBack)
{
    arriveAt(10100);
    pupil.follow("100113");
    refuseNext("/stageclear", 9);
    pupil.tapSpot();
    player.wait(1);
    tap("back_button");
    // The refusal has taken the mask away, so the back button can be tapped, yet in this first
    // room it must leave her where she is.
    EXPECT_EQ(shown(), GameNumber::Room);
}

TEST_F(Guided, WhoseFirstEntryFailedIsntToldThatSheIsIn)
{
    arriveAt(10800);
    pupil.follow("100808");
    refuseNext("/comenroll", 9);
    pupil.tapSpot();
    player.wait(1);
    // Two taps on the way back lead to the contest list, where the guide would otherwise have gone
    // on to speak of an entry that the server never accepted.
    tap("back_button", 2);
    tap("back_button", 2);
    EXPECT_EQ(shown(), GameNumber::ContestList);
    EXPECT_FALSE(guideModel().isRunning());
}

TEST_F(Guided, WhoHasGivenThePinaforeAwayEntersByHerselfAndIsLedOn)
{
    // The steps from 100805 on count on this item. Without it the mask goes away after the tap,
    // and she has to dress and enter unaided.
    arriveAt(10800, {{320007, 0}});
    pupil.follow("100805");
    pupil.tapSpot();
    player.wait(1.5);
    EXPECT_FALSE(guideModel().strongView);
    // Another piece is put on directly, as no finger leads to one. The accepted entry then moves
    // the index to 10800 just as the guided one would, and the remaining steps follow in the
    // contest list.
    dynamic_cast<RoomBase*>(PBase::getInstance())->dressClothes(320008);
    tap("submit_button", 2);
    player.pressBack();
    player.wait(3);
    EXPECT_EQ(shown(), GameNumber::ContestList);
    EXPECT_EQ(indexOnServer(), 10800);
    pupil.follow();
    EXPECT_FALSE(guideModel().isRunning());
}

TEST_F(Guided, TheNameOnADrawerOpensItLikeTheIcon)
{
    arriveAt(10100);
    pupil.follow("100105");
    tap("dress_name");
    EXPECT_TRUE(player.waitUntil([] { return guideModel().stepKey == "100107"; }, 3));
}

TEST_F(Guided, TheDrawsWaitUntilSheHasSharedWhatSheGot)
{
    arriveAt(10500);
    pupil.follow("100505");
    pupil.tapSpot();
    ASSERT_TRUE(player.waitFor("item_detail", 10));
    player.wait(1);
    // Sharing is opened on top of the item's detail, so two layers have to be closed before the
    // guide can go on: hence the two taps beside them, each with a wait.
    PBase::getInstance()->showShareLayer(nullptr, "", 1);
    player.wait(2);
    tap("share_facebook", 3);
    EXPECT_EQ(count(ItemId::Diamonds), 105) << "for sharing";
    player.tap(Vec2{10, 10});
    player.wait(2);
    EXPECT_EQ(guideModel().stepKey, "100506");
    player.tap(Vec2{10, 900});
    player.wait(2);
    pupil.follow();
}

TEST_F(Guided, WhoLeavesTheFirstStoryIsShownTheWayAgain)
{
    arriveAt(10100);
    pupil.follow("100103");
    pupil.tapSpot();
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    backToMap();
    // The level hasn't been cleared, so the guide starts from its first step and not from 100103,
    // where she left it.
    EXPECT_EQ(guideModel().stepKey, "100101");
}

TEST_F(Guided, TheFingerAtTheWheelWaitsUntilTheGuideIsOver)
{
    arriveAt(10700, Materials);
    pupil.follow("100706");
    EXPECT_FALSE(player.find("free_spin_finger"));
    guideModel().skip();
    player.wait(0.1);
    EXPECT_TRUE(player.find("free_spin_finger"));
}

TEST_F(Guided, TheFingerAtTheWheelWaitsUntilNoHintPointsElsewhere)
{
    arrive({.cleared = 104, .guideIndex = 10600});
    player.wait(2);
    ASSERT_TRUE(player.find("guide_hint"));
    // A hint holds back the wheel's finger just as a running guide does; otherwise two fingers
    // would point at different places.
    EXPECT_FALSE(player.find("free_spin_finger"));
}

TEST_F(Guided, WhoHasUsedUpTheStudiosFirstMaterialsKnowsTheStudio)
{
    arriveAt(10700);
    EXPECT_FALSE(guideModel().isRunning());
    player.wait(1);
    // The guide is passed over without being shown, yet it still has to be reported as done, or it
    // would be considered again at each visit.
    EXPECT_EQ(indexOnServer(), 10700);
}

TEST_F(Guided, APresentThatIsTakenIsSkipped)
{
    arrive({.cleared = 102, .guideIndex = 10400, .prepare = [](outside::Player& known) {
                known.waitingRewards.insert(102);
            }});
    claimLevelReward(102, [] {});
    closePopups();
    // Sets the server's index back as if the guide had not been done, while the present is already
    // gone. On her return guide 10400 has nothing left to claim, and only its step 100206 is
    // shown.
    onServer([](outside::Player& known) { known.guideStage = 10300; });
    comeAgain();
    pupil.follow();
    EXPECT_EQ(pupil.steps, std::vector<std::string>{"100206"});
    EXPECT_EQ(indexOnServer(), 10400);
}

TEST_F(Guided, WhoHasTheTeaDressIsSparedTheStore)
{
    constexpr int TeaDress = 320066;
    arriveAt(10300, {{TeaDress, 1}});
    pupil.follow("100317");
    EXPECT_EQ(std::ranges::count(pupil.steps, "100311"), 0);
    player.takePicture("guide-tea-dress-owned");
    pupil.follow();
    // Still one dress: the guide must leave out the purchase and not merely the walk to the store.
    EXPECT_EQ(count(TeaDress), 1);
    EXPECT_EQ(indexOnServer(), 10300);
    EXPECT_FALSE(guideModel().isRunning());
    expectBooksBalance();
}

TEST_F(Guided, TheExchangeTakesOnlyTheSamples)
{
    constexpr int Ponytail = 310007;
    arriveAt(11000, {{Ponytail, 6}});
    pupil.follow();
    // She arrives with six and must leave with six, so what the exchange uses up during the guide
    // doesn't come out of her own stock.
    EXPECT_EQ(count(Ponytail), 6);
    expectBooksBalance();
}

TEST_F(Guided, WhoHasGivenThePinaforeAwayExchangesFiveSamplesAllTheSame)
{
    arriveAt(11000, {{320007, 0}});
    pupil.follow();
    EXPECT_EQ(count(320007), 0);
    // The counter proves that the exchange took place although the item was missing, while the
    // count above shows that none was given to her for it.
    onServer([](outside::Player& known) { EXPECT_EQ(known.counters["syn_draw_cnt"], 1); });
    expectBooksBalance();
}

TEST_F(Guided, WhoHasPlayedBeforeMeetsOnlyWhatLiesAhead)
{
    arrive({.cleared = 104, .guideIndex = 0});
    EXPECT_EQ(guideModel().guideKey, "10600");
    // With 104 cleared, guides 10100 to 10500 lie behind her. They are reported as done in one go,
    // and 10600 is the first to be shown.
    EXPECT_EQ(indexOnServer(), 10500);
}

TEST_F(Guided, AGuideHoldsBackThePopupsOfTheMap)
{
    arrive({.cleared = 103, .popups = true, .guideIndex = 10400});
    player.wait(1.5);
    EXPECT_EQ(guideModel().stepKey, "100504");
    EXPECT_FALSE(guides::openDialog<TipDialog>(PBase::getInstance()));
    pupil.follow();
    tap("back_button", 2);
    EXPECT_EQ(shown(), GameNumber::ChapterMap);
    // The popups are not made up for at the moment the guide ends, but at the next entry to the
    // map, which the back button brings about here.
    EXPECT_TRUE(guides::openDialog<TipDialog>(PBase::getInstance())) << "they come at her next arrival";
}

TEST_F(Guided, TheServerKeepsTheHighestIndex)
{
    arrive({.guideIndex = 11200});
    wire::Player& other = secondAccount({.guideIndex = 0});
    // All three requests are answered with 0, but only the first one counts: 10300 and -1 are
    // lower than the stored 10500 and leave it as it is. Each has its own "tranid", so none can
    // pass for a repetition of another.
    for (const char* index : {"10500", "10300", "-1"})
        EXPECT_EQ(other.ask("/guideindex", std::string(R"("index":)") + index + R"(,"tranid":"t)" + index + '"'), 0);
    onServer([](outside::Player& known) { EXPECT_EQ(known.guideStage, 10500); }, other.code);
}

} // namespace
