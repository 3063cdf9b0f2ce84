/*
 * Wraps the scene nodes that the editor arranges, so that models, props, effects and card pieces
 * can be scaled, framed and read back in the same way. Each derived init gets or makes a node,
 * passes it to EditItem::init and goes on only when there is one. Scale, rotation, position and
 * order are kept in the node alone, and placement() gathers them from there.
 */
#include "Classes/game/lookbook/editor/EditItem.h"

#include "Classes/game/lookbook/rows/LookBookRow.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

#include <cmath>

namespace {

constexpr int FrameOrder = 100000; // above all that a model wears
constexpr float FadeTime = 0.2f;

} // namespace

bool EditItem::init(int itemId, Node* node)
{
    itemId_ = itemId;
    node_ = node;
    return node;
}

void EditItem::makeSelectable()
{
    frame_ = QzSpriteImageView::create(lookBookPicture("others/lb_model_choose"));
    frame_->setScale9Enabled(true);
    frame_->setName("selection_frame");
    frame_->setVisible(false);
    frame_->addChild(QzSprite::create(lookBookPicture("others/lb_model_icon_move")));
    node_->addChild(frame_, FrameOrder);
    node_->setName("stage_" + std::to_string(itemId_));

    QzBase* body = QzBase::convertToQzBase(node_);
    body->noClickMoveEffect();
    body->setMoveAble(true);
    // The frame's visibility is the selection itself, so hiding it also stops the dragging.
    body->setOnTouchAble([frame = frame_](Node*, QzTouchEvent&) { return frame->isVisible(); });
}

// Rounded and not cut off, so that a product just short of 110 still reads as 110.
int EditItem::getItemScale() const { return static_cast<int>(std::lround(node_->scale() * 100)); }
void EditItem::setItemScale(int percent) { node_->setScale(static_cast<float>(percent) / 100); }

// The frame is fitted each time, since a picture may have arrived meanwhile.
void EditItem::setSelected(bool selected)
{
    // Card pieces never get a frame, so selecting one does nothing.
    if (!frame_) return;
    const Size size = node_->contentSize();
    frame_->setVisible(selected);
    frame_->setContentSize(size);
    frame_->setPosition(size.width / 2, size.height / 2);
    frame_->children().back()->setPosition(size.width, size.height);
}

bool EditItem::isSelected() const { return frame_ && frame_->isVisible(); }

LookBookLogNodeInfo EditItem::placement() const
{
    return {itemId_, node_->scale(), node_->rotation(), isFlipX(), node_->position(), node_->zOrder()};
}

// --- props and effects ---

bool EditOpeItem::init(const LookBookLogNodeInfo& placement)
{
    if (!EditItem::init(placement.id, LookBookComposition::createItem(placement))) return false;
    makeSelectable();
    return true;
}

void EditOpeItem::setFlipX(bool flipped) { static_cast<QzSprite*>(node())->setFlippedX(flipped); }
bool EditOpeItem::isFlipX() const { return static_cast<QzSprite*>(node())->isFlippedX(); }
// The digits above the last four are the type: 123456 / 10000 gives 12.
bool EditOpeItem::isEffect() const { return DressType{getItemId() / 10000} == DressType::Effect; }

// --- models ---

bool EditModel::init(const LookBookLogNodeInfo& placement, const ClothesSet& outfit)
{
    if (!EditItem::init(placement.id, LookBookComposition::createModel(placement, outfit))) return false;
    outfit_ = outfit;
    makeSelectable();
    // Lets the fade reach the children of the node, too.
    node()->setCascadesOpacity(true);
    node()->setOpacity(0);
    node()->runAction(act::fadeIn(FadeTime));
    return true;
}

void EditModel::setFlipX(bool flipped) { static_cast<RoomModel*>(node())->setFlippedX(flipped); }
bool EditModel::isFlipX() const { return static_cast<RoomModel*>(node())->isFlippedX(); }

// --- card frames ---

bool EditGreetingCard::init(QzSprite* piece, int templateId, int whichPart, const Node& models)
{
    if (!EditItem::init(templateId, piece)) return false;
    part = whichPart;
    // Read before the piece goes onto the stage, where its node gets a new order. At an equal
    // order the piece counts as behind the models.
    templateOrder = piece->zOrder();
    isInFront = templateOrder > models.zOrder();
    return true;
}
