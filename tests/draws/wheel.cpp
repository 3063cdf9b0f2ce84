/*
 * Plays through the wheel that gives a prize for a watched film: its daily spins and pause, the
 * turning itself, and what happens when a film, a reply or the login fails on the way. Tests enter
 * from the map and either spin against the real rules of the server or fix the next reply with
 * winNext to try the wheel alone. Reactions of the phone, faults and refusals are set before the
 * tap that meets them. One test asks the server directly for the pause and the limit.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/draws/WheelDeals.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Wire.h"

#include <cmath>

namespace {

class Wheel : public Journey {
protected:
    void enter()
    {
        arrive();
        player.tap("free_spin_button");
        ASSERT_TRUE(reaches(GameNumber::FreeSpin));
    }
    // The server isn't asked: it is the wheel that is tried.
    void winNext(ItemCount prize)
    {
        // next_pack_id names the drop whose prizes the wheel carries next, so it stays at 101.
        // Tests that use this reply don't compare the books afterwards.
        servers.game.listener().addFault({.path = "/adsdraw",
                                          .text = R"({"data":{"rt":0,"next_pack_id":101,"items":[{"item":)" +
                                                  std::to_string(prize.itemId) + R"(,"num":)" +
                                                  std::to_string(prize.count) + "}]}}"});
    }
    // She wins what stops under the pointer.
    void spin()
    {
        // Prizes and counts are read before the tap, because the reply brings the drop for the
        // next spin and the prize at once.
        const auto prizes = AdsLotteryHelper::getDorpRewards(GameManager::getInstance()->summaryData.spinDropId);
        std::vector<int> before;
        for (const ItemCount& prize : prizes) before.push_back(count(prize.itemId));
        player.tap("roll");
        ASSERT_TRUE(player.waitFor("item_detail", 60));
        const float turned = std::fmod(player.find("spin_plate_bg002")->rotation() + 360, 360.f);
        // Eight slots of 45 degrees lie against the direction of the turn. A plate that stands at
        // 300 degrees has 60 left to the full circle, and 60 / 45 gives slot 1, the second prize.
        const auto slot = static_cast<std::size_t>((360 - turned) / 45);
        EXPECT_EQ(count(prizes.at(slot).itemId), before[slot] + prizes[slot].count);
        player.wait(1);
        closePopups();
        player.wait(2.5);
    }
};

TEST_F(Wheel, ARunAPauseTheLastSpinAndTheNextDay)
{
    enter();
    player.takePicture("wheel-ready");
    // Three spins lead to a pause of an hour and two more to the day's limit of five, so the
    // button must go both times.
    for (int i = 0; i < 3; ++i) spin();
    EXPECT_FALSE(player.find("roll"));
    player.takePicture("wheel-pause");
    expectBooksBalance();
    passTime(3600);
    for (int i = 0; i < 2; ++i) spin();
    EXPECT_TRUE(player.sees("Spins left today 0/5"));
    EXPECT_FALSE(player.find("roll"));
    expectBooksBalance();
    nextDay();
    spin();
    expectBooksStayBalanced();
}

TEST_F(Wheel, AFilmClosedEarlyBuysNothingAndALostReplyCountsOnce)
{
    enter();
    android.react(51, {{54}, {55, "", 0, 1}});
    tap("roll", 4);
    EXPECT_EQ(sent("/adsdraw"), 0u);
    expectCountsOnce(
        "/adsdraw", [this] { tap("roll"); }, [this] { tap("button_001", 1); });
    player.pressBack();
    expectBooksStayBalanced();
}

TEST_F(Wheel, SheCantLeaveUntilHerFilmOpensOrFails)
{
    enter();
    android.react(51, {{54, "", 0, 1}, {55, "", 0, 1.5}});
    tap("roll", 0.5);
    // Comes half a second after the tap, while the film is still on its way, so it must not leave
    // the wheel. After the failure below, the same key has to work.
    player.pressBack();
    player.wait(3);
    EXPECT_EQ(shown(), GameNumber::FreeSpin);
    android.react(51, {{55}});
    tap("roll", 1);
    player.pressBack();
    EXPECT_TRUE(reaches(GameNumber::ChapterMap));
}

TEST_F(Wheel, EachSlotStopsUnderThePointer)
{
    OwnTables tables;
    AdsTemplate rules = AdsTemplate::get("1");
    // Eight spins follow one another, which the usual pause after three and limit of five would
    // stop.
    rules.PlayCd = 0, rules.DailyLimit = 9;
    tables.set<AdsTemplate>({rules});
    enter();
    for (int slot = 1; const ItemCount& prize : AdsLotteryHelper::getDorpRewards(101)) {
        winNext(prize);
        player.tap("roll");
        ASSERT_TRUE(player.waitFor("item_detail", 60));
        const Vec2 pointer = Player::middleOf(player.find("arrow"));
        const auto distance = [&](int other) {
            const Vec2 way =
                player.find("slot_" + std::to_string(other) + "_icon")->toWorldTransform().apply(Vec2{67, 67}) -
                pointer;
            return std::hypot(way.x, way.y);
        };
        // The slot whose icon lies nearest to the arrow must be the one whose prize was sent. The
        // reply carries just item and number, so two equal prizes on the wheel couldn't be told
        // apart here.
        EXPECT_EQ(std::ranges::min({1, 2, 3, 4, 5, 6, 7, 8}, {}, distance), slot++);
        player.wait(1);
        closePopups();
        player.wait(2.5);
    }
}

TEST_F(Wheel, ThePurseTellsNothingBeforeThePrizeIsShown)
{
    enter();
    const auto prizes = AdsLotteryHelper::getDorpRewards(101);
    const auto gold = std::ranges::find(prizes, +ItemId::Gold, &ItemCount::itemId);
    ASSERT_NE(gold, prizes.end());
    const std::string before = player.read("gold_label");
    winNext(*gold);
    player.tap("roll");
    ASSERT_TRUE(player.seesSoon(TextHelper::translateEntryById("2302"), 10)) << "it turns";
    EXPECT_EQ(player.read("gold_label"), before);
    ASSERT_TRUE(player.waitFor("item_detail", 60));
    EXPECT_EQ(player.read("gold_label"), TextHelper::getCurrencyDisplay(count(ItemId::Gold)));
    // Without this, a prize too small to change the shortened display would let the test pass
    // without showing anything.
    EXPECT_NE(player.read("gold_label"), before);
}

TEST_F(Wheel, WhoIsLoggedOutWhileItTurnsSeesNoPrizeOnTheTitle)
{
    enter();
    player.tap("roll");
    ASSERT_TRUE(player.seesSoon(TextHelper::translateEntryById("2302"), 10)) << "it turns";
    PBase::getInstance()->onServerLogoutMsg("");
    ASSERT_TRUE(player.waitUntil([] { return shown() == GameNumber::Homepage; }));
    // Gives a prize that is still on its way the time to appear.
    player.wait(2);
    EXPECT_FALSE(player.find("item_detail"));
}

TEST_F(Wheel, APauseBeginsWhenTheServerSaysSoThoughSheHearsOfItLater)
{
    enter();
    for (int i = 0; i < 2; ++i) spin();
    // The third spin begins the hour's pause, but she hears of it 600 seconds later. Counted from
    // the spin, the pause still has 3000 seconds to go, so no spin may be left.
    loseNextReply("/adsdraw");
    tap("roll", 6);
    passTime(600);
    NetworkDataHelper::getOnetimeReward(0, {}); // her next request begins with the question
    player.wait(2);
    closePopups();
    EXPECT_FALSE(isSpinLeft());
    expectBooksBalance();
}

TEST_F(Wheel, APrizeThatCameLateLeavesItReadyForTheNextSpin)
{
    enter();
    loseNextReply("/adsdraw");
    tap("roll", 6);
    NetworkDataHelper::getOnetimeReward(0, {}); // her next request begins with the question
    player.wait(2);
    tap("button_001");
    closePopups();
    player.wait(2.5);
    // The prize came by another way than the usual reply, yet it has used one of the five spins,
    // and the next must work as usual.
    EXPECT_TRUE(player.sees("Spins left today 4/5"));
    spin();
    expectBooksBalance();
}

TEST_F(Wheel, AReplyWithoutAPrizeTakesNoFilm)
{
    enter();
    servers.game.listener().addFault(
        {.path = "/adsdraw", .text = R"({"data":{"rt":0,"next_pack_id":101,"items":[]}})"});
    // Both faults are needed: the first reply names no prize, and the question about it brings
    // none either, so the spin stays hers.
    servers.game.listener().addFault({.path = "/gettransaction", .rt = 9001}); // the server can't say what it was
    player.tap("roll");
    EXPECT_TRUE(says("400002", 10));
    EXPECT_TRUE(player.sees("Spins left today 5/5"));
    player.wait(3);
    spin();
    expectBooksStayBalanced();
}

// After a level the wheel is offered, but not again for some hours. The level's story still comes to its end.
TEST_F(Wheel, WaitsBehindAResultNowAndThen)
{
    arrive();
    const auto offers = [this] { return player.sees(TextHelper::translateEntryById("912103")); };
    // Opens the result directly with a made-up record, so no level has to be played.
    const auto finishLevel = [this] {
        LevelResultRecord result{.levelId = 104, .outfit = ClothesSet::getDefaultSet(), .gold = 10};
        result.score = {.total = 110000, .rank = ScoreRank::B};
        open(GameNumber::RatingNewScene,
             RatingNewCommand::create(std::make_shared<const LevelResultRecord>(std::move(result))));
        for (int taps = 0; taps < 2; ++taps) { // to the end of the score, then the rewards away
            player.tap(Vec2{10, 10});
            player.wait(1);
        }
    };
    finishLevel();
    ASSERT_TRUE(offers());
    player.takePicture("wheel-offer");
    tap("button_002");
    EXPECT_TRUE(player.find("share_button"));
    backToMap();
    finishLevel();
    EXPECT_FALSE(offers());
    backToMap();

    // Exactly the time for which the offer stays away. It ran from the first offer, which she had
    // declined.
    passTime(AdsLotteryHelper::getShowDialogCds("1"));
    finishLevel();
    ASSERT_TRUE(offers());
    tap("button_001");
    ASSERT_TRUE(reaches(GameNumber::FreeSpin));
    // Makes sure that level 104 has a closing story at all, since the way back from the wheel is
    // expected to lead there.
    ASSERT_TRUE(TaskConfigHelper::isFinaleExistInTask(104));
    player.pressBack();
    EXPECT_TRUE(reaches(GameNumber::Dialogue));
}

TEST_F(Wheel, NoFilmAndARefusalTakeNothingAndLeaveItUsable)
{
    enter();
    android.setAnswer(52, "0");
    tap("roll");
    EXPECT_TRUE(player.sees(TextHelper::translateEntryById("1228")));
    android.setAnswer(52, "1");
    // The server itself answers 2 during the pause. Neither refusal may use up a spin, and the
    // attempt without a film sent no request, so the count below is 2.
    for (const int refusal : {9, 2}) {
        refuseNext("/adsdraw", refusal);
        tap("roll", 6);
        EXPECT_TRUE(player.sees("Spins left today 5/5"));
    }
    EXPECT_EQ(sent("/adsdraw"), 2u);
    spin();
    expectBooksStayBalanced();
}

TEST_F(Wheel, SheIsToldOfLostStaminaAndOfHerLastSpin)
{
    enter();
    spin();
    ItemBase* stamina = ItemDataManager::getInstance()->getItemById(ItemId::Stamina);
    // A full store makes the 10 stamina go to waste, so she is warned first, and the prize card
    // follows when she goes on.
    stamina->count = stamina->maxCount;
    winNext({ItemId::Stamina, 10});
    player.tap("roll");
    EXPECT_TRUE(player.seesSoon("Full of energy", 60));
    player.wait(1);
    tap("button_001");
    ASSERT_TRUE(player.waitFor("item_detail"));
    player.wait(1);
    closePopups();
    player.wait(2.5);

    tap("back_button");
    EXPECT_TRUE(player.sees("Once more?"));
    winNext({ItemId::Gold, 500});
    // Two spins are done, and the third is the last before the pause. This button starts it
    // straight from the question, without a tap on the wheel, hence 3 requests.
    tap("button_001");
    ASSERT_TRUE(player.waitFor("item_detail", 60));
    EXPECT_EQ(sent("/adsdraw"), 3u);
}

TEST_F(Wheel, TheServerKeepsThePauseAndTheDaysLimit)
{
    arrive();
    wire::Player& other = secondAccount();
    std::vector<int> answers;
    for (int tries = 0; tries < 7; ++tries) {
        if (tries == 4) passTime(3600);
        // Each try has its own tranid, so none passes for a repeat of an earlier one. The fourth
        // falls into the pause and isn't counted: after the hour two more succeed, which makes
        // five, and the last meets the day's limit.
        answers.push_back(other.ask("/adsdraw", R"("drawid":100,"tranid":"t)" + std::to_string(tries) + '"'));
    }
    EXPECT_EQ(answers, (std::vector{0, 0, 0, 2, 0, 0, 1}));
}

} // namespace
