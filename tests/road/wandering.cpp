/*
 * Lets random touches loose on a new game and checks that she gets about and can still reach the
 * map or the title afterwards. doSomething draws a tap, a drag or the back key from one seeded
 * generator, and the test repeats it until the time is up. findsHome is the way out, used at the
 * end and whenever the store holds her too long. The draws share that generator, so one more or
 * one fewer changes the rest of the walk.
 */
#include "engine/core/Clock.h"
#include "tests/road/Road.h"
#include "tests/support/PastGuides.h"
#include "tests/support/Wish.h"

#include <random>

// Somebody who taps wherever her finger happens to be.
class Wandering : public Road, public testing::WithParamInterface<unsigned> {
protected:
    int between(int low, int high) { return std::uniform_int_distribution(low, high)(random); }
    Vec2 anywhere() { return {static_cast<float>(between(0, 767)), static_cast<float>(between(0, 1362))}; }

    // Buttons are hit more often than the space between them.
    Vec2 somewhereLikely()
    {
        std::vector<Vec2> buttons;
        collect(player.scene(), buttons);
        // With no button in sight the upper bound would be -1, which the distribution doesn't
        // allow, hence the fallback.
        return buttons.empty() ? anywhere() : buttons[between(0, static_cast<int>(buttons.size()) - 1)];
    }
    static void collect(const Node* node, std::vector<Vec2>& buttons)
    {
        // A hidden node hides its children too, so the whole branch is left out.
        if (!node || !node->isVisible()) return;
        for (const char* part : {"button", "btn", "close", "_icon"})
            if (node->name().find(part) != std::string::npos) {
                const Vec2 middle = Player::middleOf(node);
                if (middle.x >= 0 && middle.x < 768 && middle.y >= 0 && middle.y < 1363) buttons.push_back(middle);
                // One match is enough: close_button fits two of the parts but must be listed once,
                // or it would be drawn twice as often.
                break;
            }
        for (const Ref<Node>& child : node->children()) collect(child, buttons);
    }

    void doSomething()
    {
        // Of a hundred draws about 70 go to buttons, 15 anywhere, 10 to drags and 5 to the back
        // key.
        const int kind = between(1, 100);
        if (kind <= 70)
            player.tap(somewhereLikely());
        else if (kind <= 85)
            player.tap(anywhere());
        else if (kind <= 95)
            player.drag(anywhere(), anywhere(), between(1, 8) / 10.0);
        else
            player.pressBack();
        player.wait(between(0, 10) / 10.0);
    }

    static GameNumber place()
    {
        PBase* scene = PBase::getInstance();
        return scene ? scene->getGameNumber() : GameNumber::None;
    }
    bool findsHome()
    {
        // Back and a tap in the corner take turns, as some places yield to one and some to the
        // other. Sixty steps of 1.5 seconds give her 90 seconds. The place is checked first, so
        // nothing is pressed once she is there.
        for (int steps = 0; steps < 60; ++steps) {
            if (place() == GameNumber::ChapterMap || place() == GameNumber::Homepage) return true;
            if (steps % 2)
                player.tap(Vec2{10, 10});
            else
                player.pressBack();
            player.wait(1.5);
        }
        return false;
    }

    std::mt19937 random{GetParam()};
};

// ROAM_SECONDS sets how long.
TEST_P(Wandering, AlwaysFindsAWayOut)
{
    const int seconds = wishedNumber("ROAM_SECONDS").value_or(60);
    android.setExitQuestion([] { return false; });
    player.start(std::make_unique<GameApplication>());
    player.tap("play_btn");
    player.waitFor("confirm_btn");
    putGuidesBehind(servers);
    player.tap("confirm_btn");
    ASSERT_TRUE(player.waitUntil([] { return place() == GameNumber::ChapterMap; }));

    // Longer when luck keeps her at one place.
    std::set<GameNumber> seen;
    int tapsInStore = 0;
    const int64_t start = Clock::milliseconds();
    const auto walked = [start] { return (Clock::milliseconds() - start) / 1000.0; };
    // With 60 seconds the walk ends after 60 if three scenes have been seen, and otherwise goes on
    // until the third or until 600.
    while (walked() < seconds || (seen.size() < 3 && walked() < 10 * seconds)) {
        doSomething();
        seen.insert(place());
        // The purchase store is so full of things to tap that she would spend the whole walk there.
        tapsInStore = place() == GameNumber::IapStore ? tapsInStore + 1 : 0;
        // The ninth action in a row that ends in the store sends her home. Any other scene in
        // between sets the count back to 0.
        if (tapsInStore > 8) ASSERT_TRUE(findsHome());
    }
    EXPECT_GE(seen.size(), 3u) << "it hardly went anywhere";
    if (!findsHome()) {
        player.takePicture("lost-" + std::to_string(GetParam()));
        ADD_FAILURE() << "no way out of scene " << static_cast<int>(place());
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, Wandering, testing::Values(1u, 2u, 3u));
