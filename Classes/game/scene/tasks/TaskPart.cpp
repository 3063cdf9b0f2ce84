/*
 * Fills copies of layout parts with texts, pictures, buttons and bars, which are found by name. A
 * name that is missing is logged and replaced by a hidden node, so callers can go on without a
 * test for null. Pictures of other sizes are scaled to the room the sprite had before.
 */
#include "Classes/game/scene/tasks/TaskPart.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/core/Log.h"
#include "engine/nodes/ProgressNode.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

// The room is measured before the change, and the longer sides are matched. A sprite of 100 x 80
// at scale 0.5 has room for 50 x 40. A new picture of 200 x 100 gets 50 / 200 = 0.25 and is shown
// as 50 x 25. A picture without a size keeps the old scale, which avoids a division by zero.
template <class Change>
void changeKeepingSize(QzSprite* sprite, Change change)
{
    const Size room = sprite->contentSize() * sprite->scaleX();
    change();
    const Size size = sprite->contentSize();
    if (size.width <= 0 || size.height <= 0) return;
    sprite->setScale(std::max(room.width, room.height) / std::max(size.width, size.height));
}

} // namespace

TaskPart TaskPart::copyOf(QzLayer* pattern, Node* parent)
{
    auto* copy = static_cast<QzLayer*>(pattern->clone(false, false)->nodeInstance());
    // The pattern may be hidden, as TaskList::put() leaves it.
    copy->setVisible(true);
    (parent ? parent : pattern->parent())->addChild(copy, pattern->zOrder());
    return TaskPart(copy);
}

void TaskPart::reportMissing(const std::string& name, Node* standIn) const
{
    Log::print(Log::Error, Screen::LogTag, "%s has no %s of the kind that is needed", root()->name().c_str(),
               name.c_str());
    standIn->setVisible(false);
    root()->addChild(standIn);
}

Label* TaskPart::writeWrapped(const std::string& name, const std::string& text) const
{
    return UILabelHelper::reloadWrappedLabel(need<QzLayer>(name), text);
}

void TaskPart::fitItem(const std::string& name, int itemId) const
{
    auto* sprite = need<QzSprite>(name);
    changeKeepingSize(sprite, [&] { PBase::initItemIcon(sprite, itemId); });
}

void TaskPart::fitPicture(const std::string& name, const std::string& file) const
{
    auto* sprite = need<QzSprite>(name);
    changeKeepingSize(sprite, [&] { sprite->loadSpriteTexture(file); });
}

TextButton* TaskPart::putButton(int style, std::function<void()> action, const std::string& place) const
{
    TextButton* button = TextButton::createFromConfig(style, "game_arial");
    button->setName(buttonName(style));
    button->addByPlaceHolder(need<Node>(place.empty() ? "button_" + std::to_string(style) : place));
    button->setClickCallback(std::move(action));
    return button;
}

ProgressNode* TaskPart::putBar(const std::string& name) const
{
    // Naming the node lets bar() find it by that name even when need() had to make it.
    need<QzSprite>(name)->setName(name); // its stand-in, too
    return bar(name);
}

void TaskPart::showProgress(const std::string& prefix, int progress, int target) const
{
    // The first test also covers a target of 0, which would otherwise divide by zero. 3 of 5 gives
    // 60.
    const float percent = progress >= target ? 100 : 100.f * static_cast<float>(progress) / static_cast<float>(target);
    putBar(prefix + "_bar")->setPercentage(percent);
    write(prefix + "_label", outOf(progress, target));
}

std::string buttonName(int style) { return "text_button_" + std::to_string(style); }

std::string countText(int count) { return "x" + std::to_string(count); }
