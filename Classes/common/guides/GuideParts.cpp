/*
 * Supplies the pieces that guides share: finding a target's box, tapping it by code, holding the
 * back key, and building the pulsing frame and the speaker's comment. A Comment has to be
 * initialised first, since init works out the text area that setText fills and the size that
 * floatAt keeps on screen.
 */
#include "Classes/common/guides/GuideParts.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/NaiveRichText.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/ZvToolbar.h"

#include <algorithm>

namespace guides {

namespace {

QzSpriteImageView* stretchable(const std::string& picture)
{
    QzSpriteImageView* view = QzSpriteImageView::create("game/ui/system/guide/" + picture + ".png");
    view->setScale9Enabled(true);
    return view;
}

} // namespace

// A node without a size of its own, on either axis, is measured by its content instead.
Rect boxOf(QzBase* target)
{
    const Node* node = target->nodeInstance();
    const Size size = node->contentSize();
    return size.width > 0 && size.height > 0 ? node->toWorldTransform().apply(Rect({}, size))
                                             : target->getContentRectInWorld();
}

bool press(QzBase* target, std::optional<Vec2> point)
{
    const Rect box = boxOf(target);
    // Keeps the node alive to the end of the tap, as what the tap sets off may remove it.
    const Ref<Node> alive = target->nodeInstance();
    // While a finger is on the screen, nodes take no other one.
    const Touch touch(std::max(QzBase::globalMovingTouchId, 0), point && box.contains(*point) ? *point : box.center());
    if (!target->touchBegan(touch)) return false;
    target->touchEnded(touch);
    return true;
}

void holdBackKey(Node* layer)
{
    layer->addChild(ZvToolbar::createBackKey([] {}));
}

Node* createFocusFrame(const Rect& around)
{
    // A large frame would swing far beyond its target.
    const float reach = std::min(1.f, 200 / std::max({around.width, around.height, 1.f}));
    // The swing shrinks once the longer side exceeds 200: at 100 the scales are 1.13 and 1.07, at
    // 400 they are 1.065 and 1.035.
    const float wide = 1 + 0.13f * reach, narrow = 1 + 0.07f * reach;
    QzSpriteImageView* frame = stretchable("focus");
    frame->setName("guide_frame");
    frame->setContentSize(around.size());
    frame->setPosition(around.center());
    frame->setScale(wide);
    frame->runAction(act::repeatForever(
        act::sequence({act::scaleTo(0.3f, narrow), act::delay(0.15f), act::scaleTo(0.35f, wide), act::delay(0.1f)})));
    return frame;
}

bool Comment::init(Kind kind, const std::string& speaker, int labelStyle)
{
    if (!QzLayer::init()) return false;
    setName("guide_comment");
    style_ = labelStyle;
    const Size window = View::get().windowSize();
    QzSpriteImageView* background = stretchable(kind == Floating ? "guide_side_bg" : "guide_bottom_bg");
    QzSprite* picture = QzSprite::create(speaker);
    if (!picture) picture = QzSprite::create();
    picture->setScale(kind == Floating ? 0.8f : 0.9f);
    const Size face = picture->boundingBox().size();
    Size size = background->contentSize();

    if (kind == Floating) {
        setContentSize({size.width + 10, size.height + 10});
        useAnchor(0.5f, 0.5f);
        // A lower window shrinks the comment by less than its own loss: at 75% of the design
        // height the scale is 0.8.
        setScale(std::min(1.f, window.height / DesignSize.height * 0.8f + 0.2f));
        background->setPosition(size.width / 2 + 5, size.height / 2 + 5);
        picture->setPosition(face.width / 2 + 20, size.height / 2 + 10);
        textArea_ = {face.width + 30, 25, size.width - face.width - 55, size.height - 34};
    } else {
        const float margin = PBase::getInstance() ? PBase::getInstance()->marginBottom() : 0;
        // Uses the height before the margin is added to size below. The margin only lifts text and
        // picture, while the background grows to fill it.
        textArea_ = {face.width + 10, margin + 10, window.width - face.width - 36, size.height - 44};
        size = {window.width, size.height + margin};
        setContentSize(size);
        background->setContentSize(size);
        background->setPosition(size.width / 2, size.height / 2);
        picture->setPosition(face.width / 2, face.height / 2 + margin);
    }
    addChild(background, 100, 200);
    addChild(picture, 200, 300);
    return true;
}

void Comment::setText(const std::string& text)
{
    if (text_) text_->removeFromParent();
    text_ = RichTextHelper::createNaiveRichTextWithConfig(text, style_, static_cast<int>(textArea_.width), false);
    text_->useAnchor(0.5f, 0.5f);
    text_->setPosition(textArea_.center());
    // Shrinks text that is too high and never enlarges it: 145 high in an area of 116 gives 0.8.
    // The inner 1 prevents a division by zero for empty text.
    text_->setScale(std::min(1.f, textArea_.height / std::max(text_->contentSize().height, 1.f)));
    addChild(text_, 200, 100);
}

void Comment::floatAt(Vec2 point)
{
    const Size window = View::get().windowSize(), half = contentSize() * (scale() / 2);
    // With a window 640 wide and a half width of 200, x stays within 200 and 440. If the comment
    // is wider than the window, the outer max wins and its left edge stays on screen.
    setPosition(std::max(half.width, std::min(point.x, window.width - half.width)),
                std::max(half.height, std::min(point.y, window.height - half.height)));
}

} // namespace guides
