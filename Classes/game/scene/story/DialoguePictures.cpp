/*
 * Shows full pictures, which run through a list of steps, and texts on black. showCGMessage loads
 * the picture and its steps, and showNextCGStep takes one step at a time until none is left, then
 * stops the voices and goes on with the story. A step shows a text or plays animations, and then
 * waits either for a tap or for its own time. Both kinds of text share one label, overlayText_,
 * which lies above the picture.
 */
#include "Classes/game/scene/story/Dialogue.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzActionTimeline.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr int TextStyle = 1068, FingerTag = 5555, FingerOrder = 2500;
constexpr float Margin = 50;
enum StepType { TextStep = 1, AnimationStep };

// Low screens have pictures of their own.
std::string pictureFor(std::string file, float height)
{
    constexpr std::string_view ending = ".json";
    // At 90 percent of the design height or less, "a.json" becomes "a_ipad.json". Names with
    // another ending stay as they are.
    if (height / DesignSize.height <= 0.9f && file.ends_with(ending)) file.insert(file.size() - ending.size(), "_ipad");
    return file;
}

} // namespace

void Dialogue::showCGMessage(const DialogueMessage& line)
{
    if (cgLayer_) cgLayer_->removeFromParent();
    cgLayer_ = QzLayerJson::create(pictureFor(line.expressionFile, m_visibleSize.height));
    // A picture that can't be loaded is passed over, steps and all, so the story doesn't stop
    // here.
    if (!cgLayer_) return showNextMessage();
    cgLayer_->useAnchor(0.5f, 0.5f);
    cgLayer_->setPosition(m_winSize.width / 2, m_winSize.height / 2);
    // Ten above the layout, while the overlay text is added at twenty and so stays in front.
    addChild(cgLayer_, sceneJson()->zOrder() + 10);
    cgStep_ = 0;
    cgSteps_ = TaskConfigHelper::getTaskCGDetail(line.key);
    // Only the first step's music is looked at; a picture without one leaves the present music
    // alone.
    if (!cgSteps_.empty() && !cgSteps_[0].bgMusicId.empty())
        AudioHelper::getInstance()->playGameBgMusic(cgSteps_[0].bgMusicId);
    showNextCGStep();
}

void Dialogue::showNextCGStep()
{
    if (cgStep_ >= cgSteps_.size()) {
        stopAllCGSound();
        return showNextMessage();
    }
    // cgStep_ moves on at once, so it points at the step to show next, and reaches the list's size
    // while the last one is shown.
    const CGEntry step = cgSteps_[cgStep_++];
    if (!step.soundId.empty()) {
        // Voices aren't stopped between steps; their keys gather here until stopAllCGSound.
        cgVoiceKeys_.push_back(step.soundId);
        AudioHelper::getInstance()->playGameVoice(step.soundId);
    }
    if (Node* finger = cgLayer_->childByTag(FingerTag)) {
        // The finger may still be waiting to fade in, and would appear during this step if its
        // actions went on.
        finger->stopAllActions();
        finger->setVisible(false);
    }

    // From when on a tap counts, and how long a step stays that waits for none.
    float untilTaps = 0, duration = 0, untilHint = 1;
    // A text with a delay of 3 takes taps after 0.9 seconds and calls for the finger at 2.9, or
    // goes on by itself after 3 if it needs no tap. Animations take taps when the longest has
    // ended, and the finger is called for one second later. Any other type waits for nothing.
    if (step.type == TextStep) {
        showCGText(step);
        untilTaps = 0.3f * step.delay;
        duration = step.delay;
        untilHint = 2;
    } else if (step.type == AnimationStep) {
        if (overlayText_) overlayText_->setVisible(false);
        untilTaps = duration = playCGAnimations(step.jsonKey);
    }
    QzLayerJson* layout = sceneJson();
    // Taps are off at the start of each step. A step that needs none leaves them off until the
    // next one.
    layout->setEnabled(false, false);
    if (step.click) {
        layout->runAction(
            act::sequence({act::delay(untilTaps), act::call([layout] { layout->setEnabled(true, false); }),
                           act::delay(untilHint), act::call([this] { showCGFingerTip(); })}));
    } else {
        layout->runAction(act::sequence({act::delay(duration), act::call([this] { showNextCGStep(); })}));
    }
}

void Dialogue::showCGText(const CGEntry& step)
{
    // Must come first, since it creates the label on first use.
    showOverlayText(step.text, 150);
    Vec2 place = toWorld(overlayText_->position());
    if (const QzLayer* beside = cgLayer_->getSubLayer(step.jsonKey)) place = beside->getPositionWorld();
    const float bottom = (m_winSize.height - m_visibleSize.height) / 2;
    // Keeps the label's middle 50 inside the visible height. With a window of 1200 and 1000
    // visible, bottom is 100 and y stays between 150 and 1050.
    place.y = std::clamp(place.y, bottom + Margin, bottom + m_visibleSize.height - Margin);
    overlayText_->setPosition(toNode(place));
}

float Dialogue::playCGAnimations(const std::string& prefix)
{
    float longest = 0;
    if (const QzActionTimeline* timeline = cgLayer_->getActionTimeline()) {
        for (const auto& [name, range] : timeline->ranges()) {
            if (!name.starts_with(prefix)) continue;
            cgLayer_->playAnimationOnly(name, false, false);
            longest = std::max(longest, cgLayer_->getAnimationDuration(name));
        }
    }
    // Matching animations of 1 and 2 seconds give 2.1. Without a timeline or a match it is 0.1.
    return longest + 0.1f;
}

void Dialogue::showCGFingerTip()
{
    // The finger belongs to the picture, so it is made once for each and goes away with it.
    Node* finger = cgLayer_->childByTag(FingerTag);
    if (!finger) {
        finger = QzSprite::create("game/ui/system/level/plot_dialogue/tap_to_continue.png");
        const float bottom = (m_winSize.height - m_visibleSize.height) / 2;
        cgLayer_->addChild(finger, FingerOrder);
        finger->setTag(FingerTag);
        finger->setPosition(cgLayer_->toNode(
            {m_winSize.width / 2 + m_visibleSize.width * 0.3f, bottom + 5 + finger->contentSize().height}));
    }
    finger->setOpacity(0);
    // Needs show() as well as the fade, because showNextCGStep hides the finger between steps.
    finger->runAction(act::sequence({act::delay(1), act::show(), act::fadeIn(1)}));
}

void Dialogue::showCGComponent(bool visible)
{
    if (cgLayer_) cgLayer_->setVisible(visible);
    if (overlayText_) overlayText_->setVisible(visible);
}

void Dialogue::stopAllCGSound()
{
    for (const std::string& key : cgVoiceKeys_) AudioHelper::getInstance()->stopGameVoice(key);
    cgVoiceKeys_.clear();
}

void Dialogue::showOverlayText(const std::string& text, float margins)
{
    if (!overlayText_) {
        overlayText_ = UILabelHelper::createLabelWithConfig(text, TextStyle);
        overlayText_->setPosition(m_winSize.width / 2, m_winSize.height / 2);
        addChild(overlayText_, sceneJson()->zOrder() + 20);
    }
    overlayText_->setVisible(true);
    UILabelHelper::reloadLabelWithConfig(overlayText_, text, TextStyle);
    overlayText_->setHAlign(HAlign::Center);
    overlayText_->setAnchor(0.5f, 0.5f);
    // The margins are for both sides together: 150 leaves 75 on each.
    TextHelper::setLabelDisplayWidth(overlayText_, m_winSize.width - margins);
}

void Dialogue::showBlackBgMessage(const DialogueMessage& line)
{
    showOverlayText(line.text, 100);
    // A picture's text may have moved the shared label, so it is put back in the middle.
    overlayText_->setPosition(m_winSize.width / 2, m_winSize.height / 2);
    playPlayerSound(line.soundId);
    sceneJson()->setEnabled(true, false);
}
