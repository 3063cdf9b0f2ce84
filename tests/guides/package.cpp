// The one scripted guide that players meet.

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "tests/guides/Guided.h"

// Plays level 203 twice with scripted weak ranks, F and then C, and checks that the map then
// starts the guide that points at the package button. The overlay has to ignore taps for its first
// three seconds, then end at a tap and leave the button usable.
TEST_F(Guided, AfterTwoWeakResultsSheIsShownWhereThePackageWaits)
{
    arrive({.cleared = 202, .chapter = 2, .guideIndex = 10700});
    for (const int rank : {outside::F, outside::C}) {
        closePopups();
        servers.game.change([=](outside::World& world) { world.scripts[203].push_back({.total = 1, .rank = rank}); });
        pupil.enterLevel(203);
        pupil.finishLevel();
    }
    PBase* map = reaches(GameNumber::ChapterMap);
    // Tips may lie in the way of the guide, so each round waits and closes one. Five rounds at
    // most keep the loop from running on if the guide never starts.
    for (int left = 5; left > 0 && !map->guideLayer(); --left) {
        player.wait(1.2);
        guides::closing<TipDialog>(map)();
    }
    ASSERT_TRUE(guides::isInGuide(map, "GiftPkgPush_Task"));
    player.wait(0.5);
    player.takePicture("guide-package");
    player.tap(Vec2{300, 600});
    EXPECT_TRUE(map->guideLayer()) << "it stays for three seconds";
    player.wait(3);
    player.tap(Vec2{300, 600});
    EXPECT_FALSE(map->guideLayer() || map->guideCommand());
    tap("package_button");
    EXPECT_TRUE(reaches(GameNumber::IapStore));
}
