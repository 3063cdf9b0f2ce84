/*
 * Plays a letter in three steps, which are to appear, to open and to close. init hides the words,
 * puts the envelope into the letter's layer and starts the first step; each later call of
 * showNextEnvelopeStep plays one more. After the last, the envelope takes itself away and calls
 * onClosed_.
 */
#include "Classes/game/scene/story/Envelope.h"

#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSkeletonAnimation.h"

namespace {

std::vector<Label*> wordsOf(const Node* letter)
{
    std::vector<Label*> labels;
    for (const char* name : {"title_layer", "text_layer", "name_layer"})
        if (const Node* place = letter->findByName(name); place && place->userObjectAs<Label>())
            labels.push_back(place->userObjectAs<Label>());
    return labels;
}

} // namespace

bool Envelope::init(Node* letter, float fadeIn, std::function<void()> onClosed)
{
    fadeIn_ = fadeIn;
    onClosed_ = std::move(onClosed);
    for (Label* label : wordsOf(letter)) {
        // A fade left from an earlier letter in the same layer would work against the new one.
        label->stopAllActions();
        label->setOpacity(0);
    }
    paper_ = QzSkeletonAnimation::createWithFile("game/skeleton/envelope/envelope");
    if (paper_) addChild(paper_);
    setPosition(letter->contentSize().width / 2, letter->contentSize().height / 2);
    // Behind the layer's other children, so the words lie on the paper.
    letter->addChild(this, -1);
    letter->setVisible(true);
    showNextEnvelopeStep();
    return true;
}

void Envelope::showNextEnvelopeStep()
{
    // Also guards the array below: isBusy_ stays true after Close, so step_ never gets used beyond
    // it.
    if (std::exchange(isBusy_, true)) return;
    constexpr const char* animations[] = {"appear", "open", "close"};
    const int step = step_++;
    const SkeletonPlay* play = paper_ ? paper_->playAnimation(animations[step], false) : nullptr;
    // Without a skeleton a step still runs, and lasts just 0.1 seconds.
    const float duration = play ? play->animation->duration : 0;
    if (play && step == Appear) paper_->addAnimation("wait", true, 0, 0);
    if (step == Open) fadeWords(1, fadeIn_, 255);
    if (step == Close) fadeWords(0, 0.2f, 0);

    const auto end = [this, step] {
        isBusy_ = step == Close;
        if (step != Close) return;
        // Copied, because putAway may destroy this envelope, and the callback may replace it by
        // the next letter.
        const std::function<void()> onClosed = onClosed_;
        putAway();
        onClosed();
    };
    runAction(act::sequence({act::delay(duration + 0.1f), act::call(end)}));
}

void Envelope::fadeWords(float delay, float duration, uint8_t opacity)
{
    for (Label* label : wordsOf(parent())) {
        // A letter closed early may still have words fading in; that fade must not go on beside
        // this one.
        label->stopAllActions();
        label->runAction(act::sequence({act::delay(delay), act::fadeTo(duration, opacity)}));
    }
}

void Envelope::putAway()
{
    if (!parent()) return;
    // Before the removal, after which parent() no longer gives the layer.
    parent()->setVisible(false);
    removeFromParent();
}
