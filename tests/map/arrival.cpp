/*
 * Opens the chapter map and checks what meets the player there: the question of consent, the age
 * survey, the request for a rating, celebrations, stamina and presents. A test usually sets
 * results, items or server faults first and then opens the map. Opening it again shows that
 * something comes only once. Waits stand between the steps so that popups can appear and close
 * before the next tap.
 */
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "tests/map/Maps.h"

// Before anything else the map needs to know whether the player must be asked.
TEST_F(Maps, OutsideTheConsentRegionNothingIsAsked)
{
    openMap();
    player.wait(1);
    EXPECT_EQ(GdprManager::getInstance()->getGdprState(), GdprState::NotRequired);
    EXPECT_FALSE(map()->isCovered());
    // The second map must do with the answer of the first: still one request to the region
    // service.
    openMap(2);
    EXPECT_EQ(servers.journal.count("/iseu"), 1u);
}

TEST_F(Maps, InsideItTheMapWaitsForTheAnswer)
{
    servers.neighbours.setInsideEu(true);
    SceneManager::getInstance()->pushScene(GameNumber::ChapterMap,
                                           ChapterMapCommand::create(ChapterMapCommand::FromDailyGoal, 1, 305));
    SceneManager::getInstance()->showTopEntryScene(false);
    player.waitFor("first_1_btn");
    player.wait(1);
    // The command waits while the question is open, and its enterType falls from 4 to 0 only after
    // the answer. The pointer is read again then, so the map must not be replaced in between.
    auto* command = commandAs<ChapterMapCommand>(map()->enterCommand());
    EXPECT_EQ(command->enterType, 4);
    player.tap("first_1_btn");
    player.wait(1);
    EXPECT_EQ(GdprManager::getInstance()->getGdprState(), GdprState::AllAccepted);
    EXPECT_EQ(command->enterType, 0);
}

TEST_F(Maps, WithoutAnAnswerFromTheRegionServiceThePlayerTriesAgain)
{
    // Only this one request is dropped, so the retry gets a real answer. Until then the state must
    // stay Undecided.
    servers.neighbours.listener().addFault({.path = "/iseu", .dropBefore = true});
    openMap();
    player.waitFor("button_001");
    player.wait(1);
    player.takePicture("map-region-failed");
    EXPECT_EQ(GdprManager::getInstance()->getGdprState(), GdprState::Undecided);
    player.tap("button_001");
    player.wait(2);
    EXPECT_EQ(GdprManager::getInstance()->getGdprState(), GdprState::NotRequired);
    EXPECT_FALSE(map()->isCovered());
}

TEST_F(Maps, APlayerTellsHerAgeAndIsThanked)
{
    hasPlayed({{101, "S"}});
    openMap();
    player.wait(1);
    EXPECT_FALSE(player.find("survey_button"));
    hasPlayed({{102, "S"}});
    openMap();
    player.wait(1);
    const int diamonds = catalogue.getItemCountById(ItemId::Diamonds);
    player.tap("survey_button");
    player.wait(1);
    const auto type = [this](std::initializer_list<int> digits) {
        for (const int digit : digits) player.tap("number_" + std::to_string(digit));
    };
    type({0});
    player.tap("button_40035");
    EXPECT_EQ(servers.journal.count("/agesurvey"), 0u);
    // The zero takes no place and a third digit is ignored, so the field shows 12. Delete clears
    // it whole: if it removed only the 2, typing 3 and 4 would give 13 and not 34.
    type({1, 2, 3});
    EXPECT_TRUE(player.sees("12"));
    player.takePicture("map-age");
    player.tap("delete");
    type({3, 4});

    // A refusal with 5 shows as 36005 and leaves the keypad and the digits in place, so she can
    // send the same age again.
    answer("/agesurvey", 5);
    player.tap("button_40035");
    EXPECT_TRUE(player.seesSoon("36005"));
    EXPECT_TRUE(player.find("number_1"));
    player.wait(3);
    player.tap("button_40035");
    EXPECT_TRUE(player.waitUntil([] { return GameManager::getInstance()->playerAge == 34; }));
    player.wait(1);
    player.takePicture("map-age-reward");
    EXPECT_GT(catalogue.getItemCountById(ItemId::Diamonds), diamonds);
    EXPECT_FALSE(player.find("survey_button"));
}

TEST_F(Maps, TheThirdChapterAsksOnceHowThePlayerLikesTheGame)
{
    GameManager::getInstance()->summaryData.gradeFlag = 0;
    openMap(3);
    EXPECT_TRUE(player.seesSoon("Do you like the lane?", 2));
    openMap(3);
    EXPECT_FALSE(player.seesSoon("Do you like the lane?", 2));
}

TEST_F(Maps, ACompleteOutfitIsCelebratedOnce)
{
    for (const DressItem* part : catalogue.getOutfitById(1002)->parts) catalogue.changeItemCount(part->id, 1);
    openMap();
    EXPECT_TRUE(player.seesSoon("Harbour Walk", 3));
    player.wait(1);
    player.takePicture("map-outfit");
    player.tap(Vec2{384, 100});
    player.wait(2);
    openMap(2);
    EXPECT_FALSE(player.seesSoon("Harbour Walk", 3));
}

TEST_F(Maps, AchievementsAreCelebratedOneAfterTheOther)
{
    hasPlayed({{101, "S"}, {102, "S"}, {103, "A"}});
    AchievementManager::getInstance()->restoreDataAndSetDataByServer({});
    openMap();
    for (const char* name : {"New in the Lane", "Not a Thread Out of Place"}) {
        EXPECT_TRUE(player.seesSoon(name, 3));
        player.wait(1);
        player.takePicture("map-achievement");
        player.tap(Vec2{384, 100});
        player.wait(1);
    }
    openMap(2);
    EXPECT_FALSE(player.seesSoon("Achievement!", 3));
}

TEST_F(Maps, LittleStaminaShowsTheTimeToTheNextPoint)
{
    catalogue.setItemCountById(ItemId::Stamina, 10);
    openMap();
    player.wait(2);
    EXPECT_TRUE(player.sees("10/30"));
    catalogue.setItemCountById(ItemId::Stamina, 9);
    // Six minutes are 360 seconds; 100 of them are gone, so about 260 remain, which is 4:20. The
    // seconds are left out of the check because the clock runs on.
    ScheduleManager::getInstance()->setStaminaTime(ScheduleManager::getServerTime() - 100);
    player.wait(1);
    EXPECT_TRUE(player.sees("9 (04:")) << "of six minutes";
}

// Announced on the map, opened once, and gone.
TEST_F(Maps, ALevelWonWellEnoughGivesItsPresentOnce)
{
    // The server must hold the present as waiting and the game must have it marked as ready: the
    // one pays it out, the other lets the map offer it.
    servers.game.change([this](outside::World& world) { world.find(server.code)->waitingRewards = {102}; });
    hasPlayed({{101, "S"}, {102, "C"}});
    data->insertOnetimeRewardReadyTask(102);
    const int diamonds = catalogue.getItemCountById(ItemId::Diamonds);
    SceneManager::getInstance()->pushScene(GameNumber::ChapterMap,
                                           ChapterMapCommand::create(ChapterMapCommand::LevelCleared, 1, 102));
    SceneManager::getInstance()->showTopEntryScene(false);
    player.waitFor("button_001");
    player.wait(0.6);
    player.takePicture("map-present");
    // The first try fails as 20105 and must leave the present to be opened again; the second
    // brings the ten diamonds.
    answer("/getonetimereward", 5);
    player.tap("button_001");
    EXPECT_TRUE(player.seesSoon("20105"));
    player.wait(2);
    player.tap("button_001");
    EXPECT_TRUE(player.waitUntil([&] { return catalogue.getItemCountById(ItemId::Diamonds) == diamonds + 10; }));
    player.wait(1);
    player.tap(Vec2{384, 100}); // what was won is put away
    player.wait(1);
    EXPECT_TRUE(player.sees("Thank you, opened!"));
    player.tap("next_button");
    player.wait(0.6);
    player.takePicture("map-present-later");
    EXPECT_TRUE(player.sees("to open this present."));
    player.tap("button_001"); // it is grey
    player.tap("title_close");
    player.wait(1.5);
    player.takePicture("map-presents");
    openMap();
    player.wait(1);
    // One failed and one successful request. The grey button and the new map sent none.
    EXPECT_EQ(servers.journal.count("/getonetimereward"), 2u);
}
