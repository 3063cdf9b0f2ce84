/*
 * Puts a good on the figure, or sends its icon flying to the shop's bag. flyToBag() runs its two
 * callbacks in the course of the animation, first `count`, then `done`; without a bag or badge
 * both run at once, in the same order.
 */
#include "Classes/game/scene/store/StoreGestures.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

void tryOn(RoomModel& model, const ItemBase* item)
{
    const DressItem* dress = ItemMarks::dressOf(item);
    if (!dress) return;
    const DressType slot = ItemTypeToDressType(dress->type);
    model.onModelItemChange(slot, dress->id, slot == DressType::Top || slot == DressType::Bottom, true);
    model.playItemChangeParticle(dress->id);
}

void flyToBag(Node& shop, const DressStoreScrollItem& good, std::function<void()> count, std::function<void()> done)
{
    constexpr int FlyingZ = 10000;
    // The nodes can hang under different parents, so positions go through world coordinates into
    // those of the shop.
    const auto middleOf = [&shop](const Node* node) {
        return shop.toNode(node->toWorld({node->contentSize().width / 2, node->contentSize().height / 2}));
    };
    Node *bagLayer = shop.findByName("general_shop_bag_layer"), *badge = shop.findByName("general_shop_count_bg");
    if (!bagLayer || !badge) return count(), done();
    const Vec2 start = middleOf(&good), bag = middleOf(bagLayer);
    // A thousand units a second, but at least half a second: a drop of 800 takes 0.8, one of 300
    // takes 0.5.
    const float flight = std::max((start.y - bag.y) / 1000, 0.5f);

    QzSprite* icon = PBase::createItemIcon(good.getItemData());
    icon->setPosition(start);
    icon->setScale(0.1f);
    shop.addChild(icon, FlyingZ);
    // The icon runs the whole sequence, the badge's steps included, so it may remove itself only
    // at the end.
    icon->runAction(
        act::sequence({act::scaleTo(0.05f, 0.7f),
                       act::group({act::scaleTo(flight, 0.15f), act::easeRateOut(act::moveTo(flight, bag), 0.3f)}),
                       act::hide(), act::on(badge, act::scaleTo(0.05f, 1.3f)), act::call(std::move(count)),
                       act::on(badge, act::scaleTo(0.05f, 1)), act::call(std::move(done)), act::removeSelf()}));
}
