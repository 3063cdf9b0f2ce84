/*
 * Fills a page with copies of one pattern from its layout and decorates them with buttons,
 * sparkles and digits. The helpers keep no state of their own, but showSparkles() remembers its
 * particles in the present's user object, which must not be used for anything else.
 */
#include "events/pieces/Cells.h"

#include "Classes/common/widgets/TextButton.h"
#include "engine/nodes/Particles.h"
#include "framework/nodes/QzSprite.h"

LayoutPart copyBeside(QzLayer* pattern, Vec2 offset)
{
    const LayoutPart copy = LayoutPart::copy(pattern, pattern->parent());
    copy.root()->setPosition(pattern->toParentTransform().apply(Vec2{}) + offset); // whatever its anchor
    copy.root()->setZOrder(pattern->zOrder());
    pattern->setVisible(false);
    return copy;
}

LayoutPart copyBeside(QzLayer* pattern, int right, int down)
{
    // Down is negative because y grows upwards: (2, 1) with a pattern of 100 by 50 gives the
    // offset (200, -50).
    const Size step = pattern->contentSize();
    return copyBeside(pattern, Vec2{static_cast<float>(right) * step.width, -static_cast<float>(down) * step.height});
}

TextButton* putButtonIn(LayoutPart part, int style, std::function<void()> action)
{
    TextButton* button = TextButton::createFromConfig(style, "game_arial");
    button->setClickCallback(std::move(action));
    button->addByPlaceHolder(part.find("button_" + std::to_string(style)));
    return button;
}

void showSparkles(Node* present, bool shown)
{
    auto* sparkles = present->userObjectAs<Particles>();
    // Repeated calls with the same answer end here, so particles don't pile up.
    if (shown == (sparkles != nullptr)) return;
    if (sparkles) {
        sparkles->removeFromParent();
        return present->setUserObject(nullptr);
    }
    sparkles = create<Particles>("particles/swap.plist");
    if (!sparkles) return;
    sparkles->setPosition(present->position());
    // A sibling of the present, not its child: hiding or moving the present later doesn't take the
    // sparkles along.
    present->parent()->addChild(sparkles, present->zOrder() + 1);
    present->setUserObject(sparkles);
}

void showDigits(Node* place, int number, const std::string& folder)
{
    const std::string digits = std::to_string(std::max(0, number));
    place->removeAllChildren();
    const Size room = place->contentSize();
    const auto count = static_cast<float>(digits.size());
    // Counted in digit widths from the middle: three digits stand at -1, 0 and 1, two at -0.5 and
    // 0.5.
    float step = 0, position = (1 - count) / 2;
    for (const char digit : digits) {
        QzSprite* sprite = QzSprite::create(folder + digit + ".png");
        step = sprite->contentSize().width;
        sprite->setPosition(room.width / 2 + step * position++, room.height / 2);
        place->addChild(sprite);
    }
    // Shrinks but never enlarges: four digits of width 30 in a room of 90 get 90 / 120 = 0.75.
    place->setScale(std::min(1.f, room.width / (count * step)));
}
