/*
 * Measures how fast a game of 20 000 items builds its catalogue and lists a page of it, and how
 * fast a dressing room is entered, switched and scrolled. Each bench chooses the package before it
 * makes its player and builds the catalogue. The last measurements share one room that stays in
 * the scene, because the menu and its lists are reached through it.
 */
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "benches/Bench.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "tests/support/Player.h"

#include <filesystem>
#include <thread>

namespace {

// The game of 20 000 items, which the target `large_content` packs.
void playLargeGame() { engine::Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string()); }

// The room gets one frame in the scene, so timing this covers its first step too. The cast gives
// null if createRoom made anything but a Room.
Room* enterRoom(Player& player)
{
    PBase* room = createRoom(RoomCommand::create({.taskId = 101, .clothesSet = ClothesSet("")}));
    player.scene()->addChild(room);
    player.step();
    return dynamic_cast<Room*>(room);
}

} // namespace

BENCH(catalogue)
{
    playLargeGame();
    const Player player;
    ItemDataManager& items = *ItemDataManager::getInstance();
    milliseconds("Building the catalogue of 20 000 items on a worker", 300,
                 [&] { std::jthread([&] { items.initConfigData(); }).join(); });
    milliseconds("Listing a page of the wardrobe among them", 5,
                 [&] { items.getDressByRoomScrollTypeAndFilter(RoomScrollType::Dress, {}, false, 0); });
}

BENCH(room)
{
    playLargeGame();
    Player player;
    ItemDataManager& items = *ItemDataManager::getInstance();
    items.initConfigData();
    int owned = 0;
    // ++owned is never zero here, so it only counts: the first 5000 pieces in the map's order get
    // one copy and the rest keep their count.
    for (auto& [id, dress] : items.dressMap)
        if (owned < 5000 && ++owned) dress.count = 1;

    enterRoom(player)->removeFromParent(); // brings the pictures
    milliseconds("Entering a dressing room with 5 000 pieces", 200, [&] { enterRoom(player)->removeFromParent(); });

    RoomMenuLayer* menu = enterRoom(player)->getRoomMenu();
    const auto showOther = [&] {
        using enum RoomScrollType;
        // Goes to a list that isn't open: from Dress to Hair, from anything else to Dress.
        menu->showRoomScrollByRoomScrollType(menu->curScrollType() == Dress ? Hair : Dress);
        player.waitUntil([&] { return !menu->isSliding(); });
    };
    showOther();
    const std::size_t entries = menu->getCurViewRoomScrollLayer()->entries().size();
    milliseconds("Opening a list of " + std::to_string(entries) + " pieces, with both slides", 200, showOther);

    // Frames are drawn, but nothing reaches the graphics card.
    player.setDrawing(true);
    engine::Renderer::get().setDropsCalls(true);
    float place = 0;
    milliseconds("A frame while such a list is scrolled", 1000 / 60., [&] {
        // Places run 40, 80, 120 and so on, so setY gets a new value in each frame.
        menu->getCurViewRoomScrollLayer()->setY(place += 40);
        player.step();
    });
    engine::Renderer::get().setDropsCalls(false);
}
