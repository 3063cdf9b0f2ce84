#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/RoomScrollLayer.h"
#include "Classes/game/util/ItemDataManager.h"
#include "benches/Bench.h"
#include "engine/Files.h"
#include "engine/Renderer.h"
#include "tests/support/Player.h"

#include <filesystem>

// A wardrobe of 5 000 pieces, in a game of 20 000 items.
BENCH(room)
{
    const std::string package = engine::Files::get().packageRoot();
    engine::Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    {
        Player player;
        ItemDataManager& items = *ItemDataManager::getInstance();
        items.initConfigData();
        int owned = 0;
        for (auto& [id, dress] : items.dressMap)
            if (owned < 5000 && ++owned) dress.count = 1;

        const auto enter = [&] {
            PBase* room = createRoom(RoomCommand::create({.taskId = 101, .clothesSet = ClothesSet("")}));
            player.scene()->addChild(room);
            player.step();
            return dynamic_cast<Room*>(room);
        };
        enter()->removeFromParent(); // brings the pictures
        milliseconds("Entering a dressing room with 5 000 pieces", 200, [&] { enter()->removeFromParent(); });

        RoomMenuLayer* menu = enter()->getRoomMenu();
        const auto fill = [&] {
            menu->showRoomScrollByRoomScrollType(
                menu->curScrollType() == RoomScrollType::Dress ? RoomScrollType::Hair : RoomScrollType::Dress);
            player.waitUntil([&] { return !menu->isSliding(); });
        };
        fill();
        const std::size_t entries = menu->getCurViewRoomScrollLayer()->entries().size();
        milliseconds("Opening a list of " + std::to_string(entries) + " pieces, with both slides", 200, fill);

        // Frames are drawn, but nothing reaches the graphics card.
        player.setDrawing(true);
        engine::Renderer::get().setDropsCalls(true);
        float place = 0;
        milliseconds("A frame while such a list is scrolled", 1000 / 60., [&] {
            menu->getCurViewRoomScrollLayer()->setY(place += 40);
            player.step();
        });
        engine::Renderer::get().setDropsCalls(false);
        items.clearAllData();
    }
    engine::Files::get().setPackageRoot(package);
}
