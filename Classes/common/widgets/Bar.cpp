/*
 * Puts a progress bar in the place of a sprite and remembers it as the sprite's user object, where
 * later calls find it. The sprite needs a parent, since the bar becomes its sibling.
 */
#include "Classes/common/widgets/Bar.h"

#include "framework/nodes/QzLayer.h"

ProgressNode* barOf(Sprite* sprite, BarGrows direction)
{
    if (auto* known = sprite->userObjectAs<ProgressNode>()) return known;
    const bool upwards = direction == BarGrows::Upwards;
    // The bar holds its sprite, and this sprite holds the bar.
    auto* bar = create<ProgressNode>(create<Sprite>(sprite->texture()));
    bar->setKind(ProgressNode::Kind::Bar);
    bar->setMidpoint(upwards ? Vec2{0.5f, 0} : Vec2{0, 1});
    bar->setChangeRate(upwards ? Vec2{0, 1} : Vec2{1, 0});
    copyNodeTransform(bar, sprite);
    sprite->parent()->addChild(bar, sprite->zOrder());
    sprite->setUserObject(bar);
    sprite->setVisible(false);
    return bar;
}

void showProgress(Sprite* sprite, int64_t done, int64_t goal)
{
    // 3 of 4 gives 75 percent, and more than the goal stays at 100.
    const float part = goal > 0 ? static_cast<float>(done) / static_cast<float>(goal) : 1;
    barOf(sprite)->setPercentage(100 * std::clamp(part, 0.f, 1.f));
}
