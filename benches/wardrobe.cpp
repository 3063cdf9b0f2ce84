/*
 * Times entering the free dressing room and the wardrobe with a very large set of clothes, then
 * scrolling and changing category there. The package root is set before the item data is read, so
 * that the tables come from the large package. Rooms are first entered once untimed, and removed
 * after each entry until the last one, which stays open.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "benches/Scenes.h"

BENCH(wardrobe)
{
    Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    Player player;
    ItemDataManager* items = ItemDataManager::getInstance();
    items->initConfigData();
    // Odd ids are owned once and even ones not at all.
    for (const auto& [id, dress] : items->dressMap) items->setItemCountById(id, id % 2);
    GameManager::getInstance()->playerData.clothesSet = ClothesSet::getDefaultSet();

    const auto enterRoom = [&] { enter(player, createFreeDressRoom(nullptr))->removeFromParent(); };
    enterRoom(); // brings the pictures
    milliseconds("Entering the free room with 10 000 pieces", 100, enterRoom);

    const auto enterCloset = [&](int itemId) {
        return enter(player, createCloakroom(CloakroomCommand::create(itemId)));
    };
    enterCloset(0)->removeFromParent();
    milliseconds("Entering the wardrobe of 20 000 pieces", 100, [&] { enterCloset(0)->removeFromParent(); });

    const ItemDataManager::Dresses accessories = items->getDressBySideType(SideDressType::Accessories, false);
    // Pieces that aren't activated compare highest, then the larger rank order, then the larger
    // id.
    const DressItem* last = std::ranges::max(accessories, {}, [](const DressItem* dress) {
        return std::tuple(!dress->isActivated, dress->rankOrder, dress->id);
    });
    milliseconds("Coming back to the last of " + std::to_string(accessories.size()) + " accessories", 100,
                 [&] { enterCloset(last->id)->removeFromParent(); });

    enterCloset(last->id);
    measureScrolling(player, "A frame while they are scrolled, from their end", {200, 1000}, {200, 200});
    // Kept outside the lambda so that the taps alternate: dresses first, as the room was opened at
    // an accessory, then accessories again.
    int turns = 0;
    milliseconds("A change of category", 100,
                 [&] { player.tap(++turns % 2 ? "dress_entry_layer" : "access_entry_layer"); });
}
