/*
 * Lets short texts rise over a scene, limited by two things: ready_, which is false until the
 * newest bubble has cleared its starting place, and the number of bubbles still up. Both are
 * restored by actions on the bubbles, and each time the one waiting text gets its chance. Ordinary
 * tips never wait.
 */
#include "Classes/common/widgets/TextTips.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"

namespace {

constexpr int TipZ = 10000, TipStyle = 503, MostTips = 3;
constexpr Size Space{60, 20}; // between the text and the bubble's edge
constexpr float WidestText = 600;
constexpr float Rise = 90;

} // namespace

TextTips* TextTips::create(PBase* scene) { return engine::create<TextTips>(scene); }

bool TextTips::init(PBase* scene)
{
    scene_ = scene;
    return true;
}

QzLayer* TextTips::createTipsLayer(const std::string& text) const
{
    auto* bubble = LabelScale9Layer::create("game/ui/common/ui/pop001.png", text, TipStyle, Space);
    bubble->label()->setHAlign(HAlign::Center);
    TextHelper::setLabelDisplayWidth(bubble->label(), WidestText);
    bubble->updateScale9SpriteSize();
    bubble->useAnchor(0.5f, 1);
    bubble->setName(PassingMessage);
    return bubble;
}

bool TextTips::hasRoom() const { return ready_ && showingCount_ < MostTips; }

void TextTips::showTips(std::string text)
{
    if (hasRoom() && waiting_.empty()) rise(std::move(text));
}

void TextTips::showInAnyCase(std::string text)
{
    // There is one place to wait: a newer text replaces an older one, and an empty text shows
    // nothing.
    waiting_ = std::move(text);
    showWaiting();
}

void TextTips::showWaiting()
{
    // waiting_ is emptied as the text is taken, so it can't rise twice.
    if (hasRoom() && !waiting_.empty()) rise(std::exchange(waiting_, {}));
}

void TextTips::rise(std::string text)
{
    TextHelper::replaceLineBreak(text);
    QzLayer* bubble = createTipsLayer(text);
    const Size scene = scene_->contentSize();
    bubble->setPosition(scene.width / 2, scene.height / 2 + Rise);
    scene_->addChild(bubble, TipZ);

    // The next one may start when this one is out of its way.
    const float clear = std::floor(bubble->contentSize().height) / Rise;
    // Bubbles climb 90 in a second, so one 45 high is clear after half a second.
    ready_ = false;
    ++showingCount_;
    bubble->runAction(act::sequence({act::delay(clear), act::call([this] {
                                         ready_ = true;
                                         showWaiting();
                                     })}));
    // Runs beside the first action and lasts at least a second longer: 2 seconds in all for a
    // clear of 0.5, 2.5 for 1.5. The bubble thus isn't removed before ready_ is set again.
    bubble->runAction(act::sequence({act::moveBy(1, {0, Rise}), act::delay(clear > 1 ? clear - 0.5f : 0.5f),
                                     act::fadeOut(0.5f), act::call([this] {
                                         --showingCount_;
                                         showWaiting();
                                     }),
                                     act::removeSelf()}));
}
