/*
 * Shows the upper part of a dressed figure, either as a live child behind a clip area or as a
 * picture rendered once. Both ways share the same placement and the same visible rectangle, so
 * they look alike in size and position. Only the live kind keeps its model for the next change of
 * clothes; a snapshot is made from a new model each time.
 */
#include "Classes/game/scene/figure/HorizontalAvatar.h"

#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "engine/nodes/RenderTarget.h"

namespace {

constexpr float FigureScale = 0.8f, Below = 528; // so much of the figure lies below the picture
constexpr int PictureOrder = 100;

} // namespace

HorizontalAvatar* HorizontalAvatar::create(const ClothesSet& outfit, AvatarType type)
{
    return engine::create<HorizontalAvatar>(outfit, type);
}

bool HorizontalAvatar::init(const ClothesSet& outfit, AvatarType type)
{
    if (!QzLayer::init()) return false;
    type_ = type;
    setContentSize({165, 165});
    useAnchor(0.5f, 0);
    setClothes(outfit);
    return true;
}

void HorizontalAvatar::setClothes(const ClothesSet& outfit)
{
    Ref<RoomModel> model = model_;
    if (!model) {
        model = RoomModel::create();
        model->useAnchor(0, 0);
        model->setScale(FigureScale);
        model->setPosition(RoomModel::ModelSize.width * -0.175f * FigureScale, -Below);
    }
    model->loadClothesSetInAvatar(outfit);

    const Rect figure = model->toParentTransform().apply(model->getContentRectInNode());
    // Rounded outwards to whole pixels. For a content rect of 330 x 857 the left edge -46.2
    // becomes -47, the width 264 becomes 265 and the top 157.6 becomes 158. The extra 1 makes up
    // for what rounding the left edge took from the right.
    const Rect picture{std::floor(figure.left()), 0, std::ceil(figure.width) + 1, std::ceil(figure.top())};
    if (type_ == AvatarType::Live) {
        if (!model_) addChild(model, PictureOrder);
        model_ = model;
        setClipArea(picture);
    } else {
        takeSnapshot(model, picture);
    }
    CustomTextureManager::getInstance()->removeUnusedTextures();
}

void HorizontalAvatar::takeSnapshot(RoomModel* model, const Rect& area)
{
    if (snapshot_) snapshot_->removeFromParent();
    snapshot_ = engine::create<RenderTarget>(static_cast<int>(area.width), static_cast<int>(area.height));
    if (!snapshot_) return;
    // Moves the area's corner to the target's origin: with a left edge of -47, a model at -46.2 is
    // drawn at 0.8.
    model->setPosition(model->position() - area.origin());
    snapshot_->begin();
    snapshot_->drawNode(model);
    snapshot_->end();
    snapshot_->setPosition(area.center());
    addChild(snapshot_, PictureOrder);
}
