#pragma once

#include <functional>

class DressStoreScrollItem;
class ItemBase;
class RoomModel;
namespace engine {
class Node;
}

// What all shops with a figure and a bag do with a good.

// A recipe stands for its piece; what can't be worn changes nothing.
void tryOn(RoomModel& model, const ItemBase* item);

// Its icon flies over the shop to "general_shop_bag_layer", whose badge "general_shop_count_bg" bumps: `count` runs
// while that is large, `done` at the very end.
void flyToBag(engine::Node& shop, const DressStoreScrollItem& good, std::function<void()> count,
              std::function<void()> done);
