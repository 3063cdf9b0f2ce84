/*
 * Runs the whole game against local servers and gives tests the steps of a player: createPlayer
 * leads to the map, clearLevel from there through a level and back. Each step taps, then waits for
 * the scene it expects. A failed ASSERT leaves only the step it stands in, so the test itself goes
 * on unless it checks.
 */
#pragma once

#include "Classes/GameApplication.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/story/Dialogue.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/Settings.h"
#include "engine/data/Files.h"
#include "engine/graphics/View.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/Books.h"
#include "tests/support/EndOfGame.h"
#include "tests/support/PastGuides.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

// The game has a Road too (Roads.h); the linker must keep them apart.
inline namespace fixtures {

// The whole game, from its first start on, as a player meets it: through touches only.
class Road : public testing::Test {
protected:
    explicit Road(Size screen = {768, 1363}) : player(screen)
    {
        // The members exist by now, so the servers can enter their addresses into a copy of the
        // settings.
        Settings local = settings();
        servers.enterAddresses(local);
        useSettings(std::move(local));
    }
    ~Road() override
    {
        // The game ends first, while the settings it ran with still hold.
        endGame(player);
        useSettings(former_);
    }

    PBase* scene(GameNumber number)
    {
        // There may be no scene for a moment, hence the check for null.
        const bool came = player.waitUntil(
            [number] { return PBase::getInstance() && PBase::getInstance()->getGameNumber() == number; }, 40);
        EXPECT_TRUE(came) << "scene " << static_cast<int>(number) << " doesn't come";
        return came ? PBase::getInstance() : nullptr;
    }

    void createPlayer()
    {
        player.tap("play_btn");
        player.waitFor("confirm_btn");
        // Done before the tap that leads to the map.
        putGuidesBehind(servers);
        player.tap("confirm_btn");
        ASSERT_TRUE(scene(GameNumber::ChapterMap));
        player.wait(2);
    }

    // From the map through a level and back.
    void clearLevel(const std::string& button)
    {
        SCOPED_TRACE(button);
        player.tap(button);
        player.tap("button_40001");
        ASSERT_TRUE(scene(GameNumber::Dialogue));
        player.wait(1);
        player.tap("skip_button");
        ASSERT_TRUE(scene(GameNumber::Room));
        player.wait(1);
        player.tap("dress_icon");
        player.wait(1);
        // A fixed point, not a name: the drawer must be open by now.
        player.tap(firstPiece);
        player.wait(0.5);
        player.tap("submit_button");
        ASSERT_TRUE(scene(GameNumber::RatingNewScene));
        goOnToTheMap();
    }

    void goOnToTheMap()
    {
        const Vec2 beside{10, 10};
        // Up to 30 taps with 1.5 seconds after each, so 45 seconds or more for result, story and
        // popups.
        for (int taps = 0; taps < 30 && PBase::getInstance()->getGameNumber() != GameNumber::ChapterMap; ++taps) {
            if (PBase::getInstance()->getGameNumber() == GameNumber::Dialogue)
                player.tap("skip_button");
            else
                player.tap(beside);
            player.wait(1.5);
        }
        ASSERT_TRUE(scene(GameNumber::ChapterMap));
        player.wait(2);
    }

    // Without the leading colons the name would find this method itself.
    void expectBooksBalance() { ::expectBooksBalance(player, servers); }

    Player player;
    const Size screen = View::get().windowSize();
    // In a window of 768 by 1363 this is (640, 1100).
    const Vec2 firstPiece{screen.width - 128, screen.height - 263}; // in the wardrobe's list
    // Taken before the constructor's body changes the settings, and declared before scrambled_,
    // which reads it.
    const Settings former_ = settings();
    const bool scrambled_ = ZvDecryptFileUtils::install(former_.assetScramble);
    outside::Android android{Files::get().writablePath() + "phone/"};
    outside::LocalServers servers{{}};
};

} // namespace fixtures
