/*
 * Builds a portrait from three layers: a background, a live figure clipped to a mask, and a frame
 * with an optional animation. The background picture sets the size by which the others are placed,
 * so it comes first even when it is to be invisible. The figure stays a child, which lets it
 * change its clothes by itself once missing pictures have arrived.
 */
#include "Classes/game/scene/figure/CircleAvatar.h"

#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/nodes/Clipping.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSprite.h"

namespace {

const std::string folder = "game/ui/system/login/";
enum ZOrder { BackgroundOrder = 100, FigureOrder = 200, FrameOrder = 300 };

} // namespace

CircleAvatar* CircleAvatar::create(const ClothesSet& outfit, int frameId, bool showBackground, bool showFrame)
{
    return engine::create<CircleAvatar>(outfit, frameId, showBackground, showFrame);
}

CircleAvatar* CircleAvatar::createOn(Node* place, const ClothesSet& outfit, int frameId)
{
    CircleAvatar* avatar = create(outfit, frameId, false, true);
    if (!avatar) return nullptr;
    const Size size = place->contentSize();
    // The avatar becomes 3% wider than its place: for a place of 100 and an avatar of 200 the
    // scale is 0.515, which shows it 103 wide.
    avatar->setScale(size.width * 1.03f / avatar->contentSize().width);
    avatar->setPosition(size.width / 2, size.height / 2);
    place->addChild(avatar);
    return avatar;
}

bool CircleAvatar::init(const ClothesSet& outfit, int frameId, bool showBackground, bool showFrame)
{
    QzSprite* background = QzSprite::create(folder + "head_bg.png");
    if (!QzLayer::init() || !background) return false;
    // Makes init repeatable. The old frame goes too, so frame_ mustn't be used again until
    // addFrame has set it.
    removeAllChildren();
    setContentSize(background->contentSize());
    useAnchor(0.5f, 0.5f);

    background->setPosition(contentSize().width / 2, contentSize().height / 2);
    background->setVisible(showBackground);
    addChild(background, BackgroundOrder);
    addFigure(outfit);
    addFrame(frameId);
    frame_->setVisible(showFrame);
    return true;
}

void CircleAvatar::addFigure(const ClothesSet& outfit)
{
    auto* stencil = engine::create<Sprite>(folder + "head_mask.png");
    auto* circle = engine::create<ClippingNode>(stencil);
    if (stencil) {
        stencil->setAnchor(0.5f, 0);
        // The anchor is at the bottom centre, so half the difference in height centres the mask:
        // 200 against 180 puts its lower edge at 10.
        stencil->setPosition(contentSize().width / 2, (contentSize().height - stencil->contentSize().height) / 2);
    }
    circle->setAlphaThreshold(0.98f);
    addChild(circle, FigureOrder);

    auto* model = RoomModel::create();
    constexpr float scale = 0.75f;
    model->useAnchor(0, 0);
    model->setScale(scale);
    // Scaled, the figure is 642.75 high. With 500.625 of it below the portrait's lower edge, only
    // the top 142.125 can show. Another scale needs another offset.
    model->setPosition(RoomModel::ModelSize.width * -0.145f * scale, -500.625f);
    model->loadClothesSetInAvatar(outfit);
    circle->addChild(model);
}

void CircleAvatar::addFrame(int frameId)
{
    const AvatarFrameItem* item = ItemDataManager::getInstance()->getAvatarFrameById(frameId);
    frame_ = QzSprite::create();
    // An unknown frame id falls back to the ordinary frame.
    frame_->loadSpriteTexture(item ? item->modelFile : folder + "head_frame.png");
    frame_->setPosition(contentSize().width / 2, contentSize().height / 2);
    addChild(frame_, FrameOrder);
    if (!item || item->animation.empty()) return;

    const std::string name = "game/skeleton/head_skeleton/" + item->animation + "/" + item->animation;
    if (QzSkeletonAnimation* animation = QzSkeletonAnimation::createWithFile(name)) {
        animation->setPosition(frame_->contentSize().width / 2, frame_->contentSize().height / 2);
        // As a child of the frame, the animation is hidden along with it; the negative order puts
        // it behind the frame's picture.
        frame_->addChild(animation, -1);
        animation->playAnimation("ckk", true);
    }
}

void CircleAvatar::setForeground(const std::string& picture)
{
    // Only the texture is replaced; an animation that came with the frame goes on playing.
    if (!picture.empty()) frame_->loadSpriteTexture(picture);
}
