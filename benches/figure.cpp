/*
 * Times the change of a single piece on a dressed figure, with two other figures wearing the tops
 * it switches between.
 */
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "benches/Bench.h"
#include "tests/support/Player.h"

BENCH(figure)
{
    Player player;
    ItemDataManager::getInstance()->initConfigData();
    auto* figure = RoomModel::create();
    player.scene()->addChild(figure);
    figure->loadClothesSet(ClothesSet("skin:1;31:310002;33:330001;34:340001;36:360001;38:380001;39:390001;51:510001;"),
                           true, true);

    // Other figures keep the pictures loaded.
    const int tops[] = {330005, 330001};
    for (const int top : tops) {
        auto* other = RoomModel::create();
        player.scene()->addChild(other);
        other->onModelItemChange(DressType::Top, top, true, true);
    }
    int turn = 0;
    // The figure starts in 330001 and the first turn picks 330005, then they alternate, so each
    // run is a real change and not the same top again.
    milliseconds("Putting on a piece whose picture is loaded", 2,
                 [&] { figure->onModelItemChange(DressType::Top, tops[turn++ % 2], true, true); });
}
