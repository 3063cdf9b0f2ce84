/*
 * Times building a catalogue of 20 000 items on a worker thread and listing a page of it, then
 * clears the items and puts back the earlier package root.
 */
#include "Classes/game/util/ItemDataManager.h"
#include "benches/Bench.h"
#include "engine/Files.h"
#include "tests/support/Player.h"

#include <filesystem>
#include <thread>

// A game of 20 000 items, whose tables are read from their files each time.
BENCH(catalogue)
{
    // Files is shared, so the old root returns once the inner block has ended and the player is
    // gone.
    const std::string package = engine::Files::get().packageRoot();
    engine::Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    {
        Player player;
        ItemDataManager& items = *ItemDataManager::getInstance();
        milliseconds("Building the catalogue of 20 000 items on a worker", 300,
                     [&] { std::jthread([&] { items.initConfigData(); }).join(); });
        milliseconds("Listing a page of the wardrobe among them", 5,
                     [&] { items.getDressByRoomScrollTypeAndFilter(RoomScrollType::Dress, {}, false, 0); });
        items.clearAllData();
    }
    engine::Files::get().setPackageRoot(package);
}
