#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/RoomScrollLayer.h"
#include "Classes/game/util/ItemDataManager.h"
#include "benches/Bench.h"
#include "config/ConfigTable.h"
#include "engine/Files.h"
#include "engine/Renderer.h"
#include "tests/support/Player.h"

#include <filesystem>

namespace {

// The game of 20 000 items, which the target `large_content` packs.
struct LargeGame {
    LargeGame() { use(std::filesystem::absolute("build/package-large").string()); }
    ~LargeGame()
    {
        ItemDataManager::getInstance()->clearAllData();
        use(former_);
    }
    static void use(const std::string& package)
    {
        engine::Files::get().setPackageRoot(package);
        ConfigTable::releaseAll();
    }

private:
    const std::string former_ = engine::Files::get().packageRoot();
};

Room* enterRoom(Player& player)
{
    PBase* room = createRoom(RoomCommand::create({.taskId = 101, .clothesSet = ClothesSet("")}));
    player.scene()->addChild(room);
    player.step();
    return dynamic_cast<Room*>(room);
}

} // namespace

BENCH(room)
{
    const LargeGame game;
    Player player;
    ItemDataManager& items = *ItemDataManager::getInstance();
    items.initConfigData();
    int owned = 0;
    for (auto& [id, dress] : items.dressMap)
        if (owned < 5000 && ++owned) dress.count = 1;

    enterRoom(player)->removeFromParent(); // brings the pictures
    milliseconds("Entering a dressing room with 5 000 pieces", 200, [&] { enterRoom(player)->removeFromParent(); });

    RoomMenuLayer* menu = enterRoom(player)->getRoomMenu();
    const auto showOther = [&] {
        using enum RoomScrollType;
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
        menu->getCurViewRoomScrollLayer()->setY(place += 40);
        player.step();
    });
    engine::Renderer::get().setDropsCalls(false);
}
