/*
 * Times the opening of the map and then a frame in which its side buttons and marks are brought up
 * to date.
 */
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "benches/Bench.h"
#include "engine/data/Files.h"
#include "tests/support/Journey.h"

#include <filesystem>

namespace {

class FullHub : Journey {
public:
    void TestBody() override
    {
        Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
        arrive({.day = 7});
        // A copy, because the function of each row is replaced and the table itself must stay as
        // it is.
        std::vector<SideButton> rows{sideButtons().begin(), sideButtons().end()};
        for (SideButton& row : rows) row.function = features::AlwaysOpen;

        milliseconds("Opening the map with all its buttons", 100, [&] {
            SceneManager::getInstance()->showTopEntryScene(false);
            player.step();
        });
        // Fetched after the timed openings, so that the menu belongs to the map now shown.
        ChapterMapMenu* menu = player.waitForScene<ChapterMap>()->getMenu();
        menu->initLeftSideButtons(rows);
        milliseconds("A frame of the map in which all countdowns and dots are refreshed", 4, [&] {
            // Refreshed by hand in each run, so every measured frame carries the full work.
            menu->refreshSideButtons();
            menu->refreshMarks();
            player.step();
        });
        // The menu gets the ordinary rows back before the local ones go out of scope.
        menu->initLeftSideButtons(sideButtons());
    }
};

} // namespace

BENCH(hub) { FullHub().TestBody(); }
