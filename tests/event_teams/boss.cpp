/*
 * Plays an event in which all players together wear down one boss after another by dressing to its
 * themes. The stories go from the event page through a dialogue to the boss, then to the dressing
 * room, the result and back, and compare the labels with the client's model. To bring a boss close
 * to defeat they write damage straight into the server's world, and a second account plays the
 * rival who gets there first. The last story checks the server's rules by requests alone.
 */
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "config/BossRules.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "events/ActivityHelper.h"
#include "events/teams/WorldBossModel.h"
#include "framework/nodes/QzSprite.h"
#include "tests/event_teams/Teams.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Tracked.h"

namespace {

constexpr int Event1 = 3801, Moth = 9003801, Cloud = 9003802, FirstTheme = 9003811;
// Seeded is the damage that the boss has already taken when the event opens, which leaves 950 001
// hit points for the stories.
constexpr int64_t HitPoints = 9'600'000, Seeded = 8'649'999;

// Gives members without the outer braces, so a caller can append more clothes after a comma.
std::string attackOn(int boss, int theme)
{
    return R"("stamina":30,"dress":320007,"bossid":)" + std::to_string(boss) + R"(,"themeid":)" + std::to_string(theme);
}

class Boss : public Teams {
protected:
    // Looked up anew at each call, so the caller reads the boss as the latest answer describes it.
    static const WorldBossInfo& moth() { return WorldBossModel::getInstance()->bossList.at(0); }

    // Expects the dialogue to be coming and fails without it. A boss's opening story is told on
    // the first visit, so later visits use go() instead.
    void hearStory(const std::string& picture = {})
    {
        ASSERT_TRUE(reaches(GameNumber::Dialogue));
        for (int taps = 0; taps < 20 && shown() == GameNumber::Dialogue; ++taps) {
            player.wait(1.5);
            if (!picture.empty() && player.find("boss_expression")) player.takePicture(picture);
            player.tap(Vec2{384, 600});
        }
        ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
        player.wait(0.6);
    }
    void toBoss(Start start = {})
    {
        // Overwrites any day that the caller has set, since the event must be open.
        start.day = 1;
        arrive(start);
        ASSERT_TRUE(openEvent(Event1));
        player.tap("button_40089");
        hearStory();
    }
    void dress()
    {
        go("challenge_btn", GameNumber::Room);
        wear({RedDress, StrawHat});
    }
    void leaveResult()
    {
        // The count is read before anything is tapped. A new request for the bosses is the sign
        // that the result is being left, and the tapping stops there so that no further tap falls
        // on the boss page.
        const std::size_t asked = sent("/getbossinfo");
        ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
        for (int taps = 0; taps < 12 && sent("/getbossinfo") == asked; ++taps) {
            player.wait(1.5);
            player.tap(Vec2{10, 10});
            player.step(3);
        }
    }
    void attack()
    {
        dress();
        player.tap("submit_button");
        leaveResult();
    }
    // Replaces a player's total instead of adding to it, and creates the row if there is none. The
    // boss loses the same amount, so 940 000 leaves 10 001 of the 950 001, less than one good
    // attack.
    void setDamage(int playerCode, int damage, int boss = Moth)
    {
        servers.game.change([=](outside::World& world) {
            world.rows<outside::BossAttacker>()[{{Event1, boss}, playerCode}].total = damage;
        });
    }
    // Before any attack this gives "950001/9600000".
    std::string hitPointsAfter(int64_t damage) { return std::to_string(HitPoints - Seeded - damage) + "/9600000"; }
};

TEST_F(Boss, SheHearsItsStoryAttacksRestsAndAttacksAgain)
{
    arrive({.day = 1});
    ASSERT_TRUE(openEvent(Event1));
    player.takePicture("boss-page");
    player.tap("button_40089");
    hearStory("boss-story");
    EXPECT_EQ(player.read("hp_progress_label"), hitPointsAfter(0));
    EXPECT_EQ(player.read("rangking_label"), "Not ranked");
    player.takePicture("boss-scene");
    tap("theme_btn");
    EXPECT_TRUE(player.sees("Garden"));
    player.takePicture("boss-theme");
    tapBeside();

    const int stamina = count(ItemId::Stamina), diamonds = count(ItemId::Diamonds);
    dress();
    Tracked tracked(servers.journal);
    tracked.take({});
    tap("hint_button");
    EXPECT_TRUE(player.sees("Homely"));
    // Looking at the hint must not be reported as a clicked button.
    EXPECT_EQ(tracked.take({"clickButton"}), Tracked::Events{});
    tapBeside();
    player.takePicture("boss-room");
    expectCountsOnce("/attackboss", [this] { player.tap("submit_button"); });
    ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
    EXPECT_TRUE(player.sees("Madam Moth"));
    EXPECT_EQ(count(ItemId::Stamina), stamina - 4);
    leaveResult();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    const Node* damage = player.waitFor("reduce_count", 1);
    ASSERT_TRUE(damage);
    player.wait(0.4);
    player.takePicture("boss-hit");
    // Copied now, because the later attacks change what moth() returns.
    const int score = moth().totalScore;
    EXPECT_GT(score, 50'000);
    // The damage is drawn with one node for each digit, so a score above 50 000 has at least five.
    EXPECT_EQ(damage->children().size(), std::to_string(score).size());
    EXPECT_EQ(player.read("hp_progress_label"), hitPointsAfter(score));
    // Each attack moves her on to the next theme.
    EXPECT_EQ(moth().curThemesId, FirstTheme + 1);

    tap("challenge_btn");
    EXPECT_TRUE(player.sees("Catch your breath"));
    tap("button_001");
    EXPECT_EQ(player.read("money_count_label"), "x3");
    const auto watch = [this] { tap("ads_btn", 0), player.wait(1.5); };
    // The first film's answer gets lost, yet the film must count exactly once. Three films take
    // 1800 seconds each from the 7200 of the rest, which leaves 1800, and the price falls from 3
    // diamonds to 1.
    loseNextReply("/watchbossad");
    for (int films = 0; films < 3; ++films) watch(), player.wait(4);
    EXPECT_EQ(moth().cdTime, 1800);
    EXPECT_FALSE(player.find("ads_btn"));
    EXPECT_EQ(player.read("money_count_label"), "x1");
    tap("theme_btn");
    player.takePicture("boss-theme-resting");
    // Two quick taps must pay once.
    expectCountsOnce("/refreshbosscd", [this] { tapTwice("refresh_btn"); });
    EXPECT_EQ(count(ItemId::Diamonds), diamonds - 1);
    EXPECT_TRUE(player.sees("Party")) << "the theme that she has read while resting";
    tapBeside();
    EXPECT_FALSE(player.find("refresh_layer"));

    go("challenge_btn", GameNumber::Room);
    tap("memory_button");
    tap("best_button");
    // She has no best outfit here yet, as her first attack was on another theme.
    EXPECT_TRUE(says("2552"));
    // One piece fewer than the first time. The best score must stay that of the first attack.
    wear({RedDress});
    tapTwice("submit_button");
    leaveResult();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    EXPECT_EQ(count(ItemId::Stamina), stamina - 8 + 10) << "her new level brings some";
    EXPECT_EQ(moth().bestScore, score);

    // Two hours are the whole rest. With three themes, the attack that follows uses the last one,
    // and the next visit to the room meets the first again.
    passTime(2 * Hour);
    attack();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    passTime(2 * Hour);
    go("challenge_btn", GameNumber::Room);
    tap("memory_button");
    tap("best_button");
    EXPECT_TRUE(
        dynamic_cast<Room&>(*PBase::getInstance()).getRoomModel()->outfit().isItemInClothesSetByItemId(StrawHat))
        << "the first theme has come round again";
    go("back_button", GameNumber::WorldBossScene);
    go("back_button", GameNumber::ActivityScene);
    expectBooksStayBalanced();
}

TEST_F(Boss, SheBeatsItClaimsAndGoesOnToTheNext)
{
    toBoss();
    tap("rewards_btn");
    EXPECT_TRUE(says("2535"));
    tapBeside();
    // Her 940 000 also lie above the best resident's 891 231, so the attack both beats the boss
    // and puts her first.
    setDamage(code, 940'000);
    attack();
    hearStory("boss-ending");
    EXPECT_EQ(moth().rank, 1);
    player.takePicture("boss-claim");
    tapBeside();
    const int diamonds = count(ItemId::Diamonds);
    expectCountsOnce("/getbossaward", [this] { tapTwice("claim_btn"); });
    takeRewards();
    EXPECT_EQ(count(323801), 1);
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 50);
    EXPECT_TRUE(player.find("claimed_icon") && player.find("new_tips_icon") && player.find("cleanup_icon"));
    EXPECT_FALSE(player.find("challenge_btn"));
    EXPECT_EQ(player.read("rangking_label"), "1st");
    player.takePicture("boss-beaten");
    tap("rewards_btn");
    player.takePicture("boss-rewards");
    tapBeside();

    tap("rank_btn");
    player.takePicture("boss-ranking");
    tap("boss_03_tab_layer");
    EXPECT_TRUE(says("2531") && says("700084"));
    tap("boss_01_tab_layer");
    // Opening the ranking and tapping two tabs make just two requests.
    EXPECT_EQ(sent("/getbossrank"), 2u);
    EXPECT_TRUE(player.find("selfrank_line_icon"));
    tapBeside();

    player.tap("next_page_btn");
    hearStory("boss-story-2");
    EXPECT_EQ(player.read("boss_name_label"), "Lord Drizzle");
    player.takePicture("boss-second");
    // The third boss can be looked at while the second still stands, but it is at full strength
    // and offers no attack.
    tap("next_page_btn");
    EXPECT_EQ(player.read("hp_progress_label"), "18600000/18600000");
    EXPECT_FALSE(player.find("next_page_btn") || player.find("challenge_btn"));
    EXPECT_TRUE(player.find("waiting_label")) << "she is told why";
    player.takePicture("boss-third");
    expectBooksStayBalanced();
}

TEST_F(Boss, SheSeesWhatHerAttackHasDoneAndIsRemindedOfEveryPrize)
{
    const auto isReminded = [] { return ActivityHelper::isHaveCanGetActivityReward(&ActivityTemplate::get(Event1)); };
    toBoss();
    setDamage(code, 940'000);
    attack();
    hearStory();
    // She leaves the first prize unclaimed, and the scene must still come back to the second boss,
    // the one she has just attacked.
    tap("title_close");
    player.tap("next_page_btn");
    hearStory();
    attack();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    EXPECT_TRUE(player.waitFor("reduce_count", 1));
    EXPECT_EQ(player.read("boss_name_label"), "Lord Drizzle");

    passTime(2 * Hour);
    const WorldBossInfo& second = WorldBossModel::getInstance()->bossList.at(1);
    // attackHp is the damage taken so far, not what is left. Her new total is her old one plus all
    // but one of the remaining points, so any hit finishes the boss.
    const int64_t left = boss_rules::hitPointsOf(second.bossTemplate()) - second.attackHp;
    setDamage(code, second.totalScore + static_cast<int>(left) - 1, Cloud);
    attack();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    // Two prizes are open. After the first claim she must still be reminded, and after the second
    // no longer. The break keeps her from paging on when nothing is left to claim.
    for (const bool isAnyLeft : {true, false}) {
        player.wait(0.6);
        player.tap("claim_btn");
        takeRewards();
        EXPECT_EQ(isReminded(), isAnyLeft);
        if (!isAnyLeft) break;
        player.tap("next_page_btn");
    }
    expectBooksBalance();
}

TEST_F(Boss, AnotherPlayerBeatsItWhileSheIsDressing)
{
    toBoss();
    wire::Player& other = secondAccount();
    ASSERT_EQ(other.askAnew("/attackboss", attackOn(Moth, FirstTheme)), 0);
    const int64_t hers = other.number("/score/total");
    attack();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    // The label must include the rival's damage, done after her page was loaded, along with her
    // own.
    EXPECT_EQ(player.read("hp_progress_label"), hitPointsAfter(hers + moth().totalScore));
    other.askAnew("/getbossinfo");
    EXPECT_EQ(other.text("/boss/0/attackHp"), std::to_string(moth().attackHp));

    // The page ignores taps right after she arrives from the result, so this waits until they
    // count.
    player.wait(1.1);
    tap("ads_btn", 0);
    // The rest runs out while the video plays, so there is nothing left to shorten and no request
    // may go out.
    passTime(moth().cooldown());
    player.wait(1);
    EXPECT_EQ(sent("/watchbossad"), 0u) << "the cooldown has ended before the video";
    dress();
    // Leaves a single point. If she has done 60 000, the rival gets 890 000, and together that is
    // 950 000 of 950 001. The rival's next attack then beats the boss while she is still in the
    // room.
    setDamage(other.code, static_cast<int>(HitPoints - Seeded) - moth().totalScore - 1);
    ASSERT_EQ(other.askAnew("/attackboss", attackOn(Moth, FirstTheme + 1)), 0);
    const int stamina = count(ItemId::Stamina);
    tap("submit_button");
    EXPECT_TRUE(says("911028"));
    EXPECT_EQ(count(ItemId::Stamina), stamina);
    player.tap("button_001");
    hearStory();
    // The last blow is far bigger than the point that was left, but the damage stops at the boss's
    // full hit points.
    EXPECT_EQ(moth().attackHp, HitPoints);
    player.takePicture("boss-claim-band");
    expectBooksBalance();

    comeAgain();
    passTime(301);
    EXPECT_TRUE(ActivityHelper::isHaveCanGetActivityReward(&ActivityTemplate::get(Event1)));

    // OpenTime is in hours, so the event is over by now. Asking twice must not send the letter
    // twice.
    passTime(ActivityTemplate::get(Event1).OpenTime * Hour);
    for (int times = 0; times < 2; ++times) other.askAnew("/getbossinfo");
    const auto letters = lettersCalled("Three Troublemakers are gone", other.code);
    ASSERT_EQ(letters.size(), 1u) << "her part is waiting";
    EXPECT_GT(letters.front().items.at(ItemId::Diamonds), 0);
}

TEST_F(Boss, AnotherPlayerBeatsItWhileSheRests)
{
    toBoss();
    attack();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    const int diamonds = count(ItemId::Diamonds);
    // Both taps fall into the moment in which the page doesn't listen yet, so nothing may be
    // bought.
    for (int taps = 0; taps < 2; ++taps) tap("refresh_btn", 0.3);
    EXPECT_EQ(sent("/refreshbosscd"), 0u) << "her finger comes from the result, and she hasn't seen the page yet";
    player.wait(1);
    // This alone is all that the boss had left, and her own damage comes on top.
    setDamage(secondAccount().code, static_cast<int>(HitPoints - Seeded));
    for (const char* button : {"ads_btn", "refresh_btn"}) {
        tap(button);
        EXPECT_TRUE(says("911028")) << button;
        // The comparison needs a std::string, as two plain pointers would be compared by address.
        // The second message is left open because its button is tapped after the loop.
        if (button == std::string("ads_btn")) closePopups();
    }
    EXPECT_EQ(count(ItemId::Diamonds), diamonds);
    player.tap("button_001");
    hearStory();
    EXPECT_TRUE(player.find("claim_btn"));
    expectBooksBalance();
}

TEST_F(Boss, WhatSheLacksIsToldAndNoFailureTrapsHer)
{
    // Five points of stamina pay for one attack at 4, and two diamonds are one short of the price
    // for ending a full rest.
    toBoss({.items = {{ItemId::Stamina, 5}, {ItemId::Diamonds, 2}}});
    go("back_button", GameNumber::ActivityScene);
    // The refused visit leaves her on the event page, where the same button must work at the next
    // tap.
    refuseNext("/getbossinfo");
    tap("button_40089");
    go("button_40089", GameNumber::WorldBossScene);

    dress();
    player.tap("submit_button");
    // A refused request is counted as well, so leaveResult() ends as usual although no boss was
    // loaded. The back key must then get her out.
    refuseNext("/getbossinfo");
    leaveResult();
    player.wait(1);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    player.wait(1);
    tap("refresh_btn");
    EXPECT_TRUE(player.find("button_001"));
    EXPECT_EQ(sent("/refreshbosscd"), 0u);
    closePopups();

    servers.game.change([this](outside::World& world) {
        // The rest is ended on the server alone, so she has to leave the scene and enter it again
        // to learn of it.
        world.rows<outside::BossAttacker>().at({{Event1, Moth}, code}).cooldown = 0;
    });
    go("back_button", GameNumber::ActivityScene);
    go("button_40089", GameNumber::WorldBossScene);
    tap("challenge_btn");
    EXPECT_TRUE(player.find("button_001")) << "one point of stamina is left";
    closePopups();

    // An hour brings back enough stamina to let her into the room. The event then ends while she
    // is dressing.
    passTime(Hour);
    dress();
    passTime(365 * Day);
    closePopups();
    tap("submit_button");
    EXPECT_TRUE(says("2412"));
    go("back_button", GameNumber::WorldBossScene);
    player.wait(3);
    tap("challenge_btn");
    EXPECT_TRUE(says("2412")) << "she needn't dress for that";
    EXPECT_EQ(shown(), GameNumber::WorldBossScene);
    // Parts this tip from the next one, which has the same number and could otherwise be taken for
    // it.
    player.wait(3);
    tap("rank_btn");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(sent("/getbossrank"), 0u);
}

TEST_F(Boss, AnAttackThatIsAnsweredLateIsShownByItsScene)
{
    toBoss();
    go("challenge_btn", GameNumber::Room);
    wear({RedDress});
    // The attack reaches the server but its answer doesn't reach her. She changes her outfit and
    // submits twice more, and all of this must end in the result of that one attack, not in a
    // second one.
    loseNextReply("/attackboss");
    tap("submit_button");
    closePopups();
    wear({StrawHat});
    tap("submit_button");
    EXPECT_TRUE(player.waitFor("item_detail", 3));
    closePopups();
    EXPECT_EQ(shown(), GameNumber::Room);
    tap("submit_button");
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    EXPECT_TRUE(player.waitFor("reduce_count", 1));
    EXPECT_EQ(sent("/attackboss"), 1u);
    expectBooksBalance();
}

TEST_F(Boss, WithoutBossesOrHitPointsTheSceneDoesNoHarm)
{
    std::vector<ParaConfigTemplate> parameters;
    // Every row but number 100 is kept. Without it the bosses have no hit points, and the label at
    // the end must show "0/0".
    for (const ParaConfigTemplate& row : ParaConfigTemplate::all())
        if (row.id() != 100) parameters.push_back(row);
    tables.set(parameters);
    arrive({.day = 1});
    ASSERT_TRUE(openEvent(Event1));
    // The answer names a boss that the client's tables don't know, so the scene opens without a
    // story and every button must bear being tapped.
    script("/getbossinfo", R"("boss":[{"bossId":77,"state":1}])");
    go("button_40089", GameNumber::WorldBossScene);
    for (const char* button :
         {"up_page_btn", "next_page_btn", "story_start_btn", "story_end_btn", "rank_btn", "rewards_btn"})
        tap(button);
    EXPECT_EQ(sent("/getbossrank"), 0u);
    go("back_button", GameNumber::ActivityScene);
    go("button_40089", GameNumber::WorldBossScene);
    EXPECT_EQ(player.read("hp_progress_label"), "0/0");
}

TEST_F(Boss, ThePageShowsWhatTheBestGet)
{
    OwnTables tables;
    // Set before she arrives, so that the page is built from this one row. The expected picture
    // comes from the same function that makes item icons elsewhere.
    tables.set<BossRewardTemplate>({{.Key = "3813", .ItemId1 = StrawHat, .ItemNum1 = 1}});
    arrive({.day = 1});
    ASSERT_TRUE(openEvent(Event1));
    const auto* prize = dynamic_cast<const QzSprite*>(player.find("first_prize"));
    ASSERT_TRUE(prize);
    EXPECT_EQ(prize->getSpriteFileName(), PBase::createItemIcon(StrawHat)->getSpriteFileName());
}

TEST_F(Boss, TheServerKeepsItsRules)
{
    arrive();
    wire::Player& she = secondAccount({.items = {{ItemId::Stamina, 7}, {ItemId::Diamonds, 2}}});
    const std::string moth = R"("bossid":9003801)";
    // The event hasn't opened yet, so even plain questions are refused. A day later they are
    // allowed.
    for (const char* path : {"/getbossinfo", "/getbossrewardstatus", "/getbossrank"})
        EXPECT_NE(she.askAnew(path, moth), 0);
    passTime(Day);
    // The day that has passed may have refilled her stamina. Setting the maximum to 7 as well
    // keeps it from growing beyond that.
    onServer([](outside::Player& her) { her.items[ItemId::Stamina] = her.items[ItemId::MaxStamina] = 7; }, she.code);

    // Neither a boss nor a theme may be cleared as if it were an ordinary level.
    for (const int stage : {Moth, FirstTheme})
        EXPECT_NE(she.askAnew("/stageclear", R"("stamina":7,"dress":320007,"stage":)" + std::to_string(stage)), 0);
    EXPECT_NE(she.askAnew("/attackboss", attackOn(Moth, FirstTheme + 1)), 0) << "another theme";
    EXPECT_NE(she.askAnew("/attackboss", attackOn(Cloud, 9003821)), 0) << "not its turn";
    EXPECT_NE(she.askAnew("/watchbossad", moth + R"(,"cdtime":1800)"), 0) << "nothing to shorten";
    std::string thirteen;
    for (const int slot : {39, 40, 41, 42, 43, 44, 45, 47, 48, 49, 50, 52, 53}) {
        // Slot 39 gives piece 390009. She is given each piece first, so the refusal can only be
        // about their number.
        const std::string piece = std::to_string(slot * 10000 + 9);
        onServer([&](outside::Player& her) { her.items[std::stoi(piece)] = 1; }, she.code);
        thirteen += ",\"" + std::to_string(slot) + "\":" + piece;
    }
    EXPECT_NE(she.askAnew("/attackboss", attackOn(Moth, FirstTheme) + thirteen), 0) << "too many accessories";
    // The attack counts although she doesn't own 390003; that piece is just left out. An item's
    // slot is its number divided by 10 000, so the dress 320007 is found under 32 and the crown
    // would be under 39.
    ASSERT_EQ(she.askAnew("/attackboss", attackOn(Moth, FirstTheme) + R"(,"head":390003)"), 0);
    she.askAnew("/getbossthemeattacker", moth + R"(,"themeid":9003811)");
    EXPECT_EQ(she.number("/theme/collocation/32"), RedDress);
    EXPECT_FALSE(she.has("/theme/collocation/39")) << "the crown isn't hers";
    EXPECT_NE(she.askAnew("/attackboss", attackOn(Moth, FirstTheme + 1)), 0) << "she rests";
    // The boss still stands, so there is no prize to claim.
    EXPECT_NE(she.askAnew("/getbossaward", moth), 0);
    EXPECT_NE(she.askAnew("/refreshbosscd", moth), 0) << "it takes three diamonds";
    // The server ignores the time she names and takes off 1800 seconds for each film, from 7200
    // down. A fourth film is refused.
    for (const int left : {5400, 3600, 1800}) {
        ASSERT_EQ(she.askAnew("/watchbossad", moth + R"(,"cdtime":99999)"), 0);
        EXPECT_EQ(she.number("/cdtime"), left);
    }
    EXPECT_NE(she.askAnew("/watchbossad", moth + R"(,"cdtime":1800)"), 0);
    ASSERT_EQ(she.askAnew("/refreshbosscd", moth), 0);
    // Only 1800 seconds were left to buy off, which costs one of her two diamonds.
    EXPECT_EQ(she.number("/diamonds"), 1);
    EXPECT_NE(she.askAnew("/attackboss", attackOn(Moth, FirstTheme + 1)), 0) << "three points of stamina";

    // The residents have from 891 231 down; 344 098 is the fourth of them, 230 055 the tenth.
    const std::pair<int, int> ranks[] = {{1, 100},      {150'000, 50}, {229'400, 20},
                                         {230'055, 10}, {344'098, 4},  {960'000, 1}};
    // Each entry replaces her total. With exactly as much as a resident she stands level with that
    // rank and not behind it, while 229 400, just below the tenth, already gives 20. The last
    // entry exceeds the 950 001 points that were left and so beats the boss, which the checks
    // after the loop rely on.
    for (const auto& [damage, rank] : ranks) {
        setDamage(she.code, damage);
        she.askAnew("/getbossrank", moth);
        EXPECT_EQ(she.number("/myrank"), rank) << damage;
        EXPECT_EQ(she.data()["rank"].Size(), 50u);
    }
    // The answer 10 stands for a boss that is already beaten. It comes although she is still
    // resting.
    EXPECT_EQ(she.askAnew("/attackboss", attackOn(Moth, FirstTheme + 1)), 10);
    EXPECT_NE(secondAccount().askAnew("/getbossaward", moth), 0) << "who hasn't attacked gets nothing";
    EXPECT_EQ(she.askAnew("/getbossaward", moth), 0);
    EXPECT_NE(she.askAnew("/getbossaward", moth), 0);
    she.askAnew("/getbossrewardstatus");
    EXPECT_EQ(she.number("/isReward"), 0);
}

} // namespace
