// From the title through all guides of the sample game.

#include "Classes/common/guides/GuideView.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "tests/guides/Guided.h"
#include "tests/road/Road.h"

#include <gmock/gmock.h>

namespace {

// Plays one new account from the title screen through the sample game's guides, once per window
// size. HastyPupil does the tapping and records the steps it meets; follow() waits until a given
// guide runs and has the pupil finish it, and play() takes a level from the map to its result. The
// long test strings these together in level order, because clearing a level is what brings on the
// next guides. At its end the recorded steps are compared with the step table, so a step that is
// missed or shown twice fails.
class NewPlayer : public fixtures::Road, public testing::WithParamInterface<std::pair<const char*, Size>> {
protected:
    NewPlayer() : fixtures::Road(GetParam().second) {}

    void follow(int guide)
    {
        SCOPED_TRACE(guide);
        // The model holds the running guide as text and the reached index as a number, so the same
        // value is compared in two forms, here and after the guide's end.
        ASSERT_TRUE(player.waitUntil([&] { return guideModel().guideKey == std::to_string(guide); }, 3));
        ASSERT_NO_FATAL_FAILURE(pupil.follow());
        EXPECT_EQ(guideModel().guideIndex, guide);
        expectBooksBalance();
    }

    void backToMap()
    {
        // One press of Back may not reach the map. Five tries bound the loop, so a scene that
        // can't be left fails the assertion below instead of hanging the test.
        for (int tries = 0; tries < 5 && PBase::getInstance()->getGameNumber() != GameNumber::ChapterMap; ++tries) {
            player.pressBack();
            player.wait(2);
        }
        ASSERT_TRUE(scene(GameNumber::ChapterMap));
        pupil.closePopups();
    }

    void play(int level)
    {
        SCOPED_TRACE(level);
        ASSERT_NO_FATAL_FAILURE(backToMap());
        ASSERT_NO_FATAL_FAILURE(pupil.enterLevel(level));
        // Guide 10900 comes up inside level 302, before it can be finished; the guides that a
        // cleared level brings are followed by the caller.
        if (level == 302) {
            ASSERT_NO_FATAL_FAILURE(follow(10900));
            give(HastyPupil::Scarf);
        }
        ASSERT_NO_FATAL_FAILURE(pupil.finishLevel());
        ASSERT_EQ(GameManager::getInstance()->maxMainTask, level);
    }

    // Sets the count to 1 on the server and in the running client. Changing one side alone would
    // leave the two disagreeing about what she owns.
    void give(int item)
    {
        servers.game.change(
            [=](outside::World& world) { world.players.at(NetworkHelper::getAppUserCode()).items[item] = 1; });
        ItemDataManager::getInstance()->setItemCountById(item, 1);
    }

    static int trophies() { return ItemDataManager::getInstance()->getItemCountById(ItemId::Trophies); }

    HastyPupil pupil{player};
};

TEST_P(NewPlayer, IsShownAround)
{
    // The suffix keeps the runs' pictures apart: in the tall run, the first one is named
    // "guide-hint-tall".
    pupil.pictures = GetParam().first;
    pupil.fidgets = pupil.pictures->empty();
    // How well she dresses on her own isn't the guides' business, once she has the first chapter's materials.
    servers.game.change([](outside::World& world) {
        for (const int level : {104, 201, 203, 204, 301, 302, 303})
            world.scripts[level].push_back({.total = 100000, .rank = outside::S});
    });
    player.start(std::make_unique<GameApplication>());
    player.waitFor("play_btn", 40);
    player.tap("play_btn");
    player.tap("confirm_btn");
    ASSERT_TRUE(scene(GameNumber::ChapterMap));

    ASSERT_NO_FATAL_FAILURE(follow(10100));
    ASSERT_NO_FATAL_FAILURE(pupil.finishLevel());
    pupil.closePopups();
    EXPECT_EQ(player.find("guide_hint")->parent(), player.find("level_button_002"));
    player.takePicture("guide-hint" + *pupil.pictures);

    pupil.enterLevel(102);
    ASSERT_NO_FATAL_FAILURE(follow(10300));
    EXPECT_TRUE(player.sees("Add whatever you like,\nthen tap Done!"));
    EXPECT_FALSE(player.find("guide_hint")) << "before she has added anything";
    player.takePicture("guide-bubble" + *pupil.pictures);
    player.tap("back_block");
    player.wait(0.7);
    player.tap("shoes_icon");
    player.wait(0.7);
    // The hint at the button appears only once a piece has been added, so this tap has to come
    // between the two checks for it.
    player.tap(firstPiece);
    player.wait(0.2);
    EXPECT_TRUE(player.find("guide_hint"));
    player.tap("submit_button");
    ASSERT_TRUE(scene(GameNumber::RatingNewScene));
    ASSERT_NO_FATAL_FAILURE(pupil.finishLevel());
    ASSERT_NO_FATAL_FAILURE(follow(10400));

    for (const int level : {103, 104, 201, 202, 203, 204, 301, 302, 303}) {
        ASSERT_NO_FATAL_FAILURE(play(level));
        for (const Guide& guide : Guide::all())
            if (guide.trigger_type == "2" && guide.trigger_value == level) ASSERT_NO_FATAL_FAILURE(follow(guide.id()));
        if (level == 204) EXPECT_TRUE(player.waitUntil([] { return trophies() > 0; }, 5)) << "for her first contest";
    }

    for (const GuideStep& step : GuideStep::all()) {
        // These three handlers show her nothing to follow, so their keys must be recorded zero
        // times and the others exactly once; the bool serves as that count.
        const bool isSeen =
            step.callFunc != "emptyStep" && step.callFunc != "interruptStep" && step.callFunc != "showRoomPop";
        EXPECT_EQ(std::ranges::count(pupil.steps, step.Key), isSeen) << step.Key;
    }
    const auto count = [](int item) { return ItemDataManager::getInstance()->getItemCountById(item); };
    EXPECT_THAT((std::array{count(320066), count(320019), count(412801), count(385001), count(320007)}),
                testing::Each(1));
    EXPECT_TRUE(GameManager::getInstance()->robotFriendAdded);
}

INSTANTIATE_TEST_SUITE_P(Screens, NewPlayer,
                         testing::Values(std::pair{"", Size{768, 1363}}, std::pair{"-tall", Size{768, 1792}},
                                         std::pair{"-wide", Size{1022, 1363}}));

} // namespace
