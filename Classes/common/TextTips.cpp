/*
 * Shows a short message in a bubble that rises over a scene and fades away. showTips() has
 * createTipsLayer() build the bubble, then gives it two sequences: one reopens ready_, the other
 * moves, fades and removes it and lowers showingCount_. A message that comes while ready_ is false
 * or three bubbles are up is dropped, not queued.
 */
#include "Classes/common/TextTips.h"

#include "Classes/common/PBase.h"
#include "Classes/game/util/TextHelper.h"
#include "Classes/game/util/UILabelHelper.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "framework/QzSprite.h"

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
    Label* label = UILabelHelper::createLabelWithConfig(text, TipStyle);
    label->setHAlign(HAlign::Center);
    TextHelper::setLabelDisplayWidth(label, WidestText);
    // Measured after the width limit is set, which can change the label's size. A label of 200 by
    // 30 makes a bubble of 320 by 70.
    const Size size{label->contentSize().width + Space.width * 2, label->contentSize().height + Space.height * 2};
    const Vec2 middle{size.width / 2, size.height / 2};

    QzLayer* bubble = engine::create<QzLayer>();
    bubble->setContentSize(size);
    bubble->setIgnoresAnchor(false);
    bubble->setAnchor(0.5f, 1);
    NineSlice* background = engine::create<NineSlice>("game/ui/common/ui/pop001.png");
    background->setContentSize(size);
    background->setPosition(middle);
    bubble->addChild(background);
    label->setPosition(middle);
    bubble->addChild(label, 1);
    return bubble;
}

void TextTips::showTips(std::string text)
{
    if (showingCount_ >= MostTips || !ready_) return;
    TextHelper::replaceLineBreak(text);
    QzLayer* bubble = createTipsLayer(text);
    const Size scene = scene_->contentSize();
    bubble->setPosition(scene.width / 2, scene.height / 2 + Rise);
    scene_->addChild(bubble, TipZ);

    // The next one may start when this one is out of its way.
    const float clear = std::floor(bubble->contentSize().height) / Rise;
    ready_ = false;
    ++showingCount_;
    bubble->runAction(act::sequence({act::delay(clear), act::call([this] { ready_ = true; })}));
    // A bubble 60 high reopens ready_ after 0.67 seconds and is gone after 2; one 180 high reopens
    // it after 2 and is gone after 3. The gate must open before removeSelf, which ends the
    // bubble's actions.
    bubble->runAction(act::sequence({act::moveBy(1, {0, Rise}), act::delay(clear > 1 ? clear - 0.5f : 0.5f),
                                     act::fadeOut(0.5f), act::call([this] { --showingCount_; }), act::removeSelf()}));
}
