#pragma once

#include "engine/nodes/Node.h"

#include <functional>

class QzSkeletonAnimation;

// A letter comes by itself; one tap opens it, the next one puts it away. Its words are the labels of "title_layer",
// "text_layer" and "name_layer" in a layer of a layout, which is shown meanwhile.
class Envelope : public engine::Node {
public:
    // The words take `fadeIn` seconds to appear. `onClosed` runs when it has gone.
    bool init(engine::Node* letter, float fadeIn, std::function<void()> onClosed);

    // For each tap. Those that come while it moves are lost.
    void showNextEnvelopeStep();
    // At once, and without a word to anybody.
    void putAway();

private:
    enum Step { Appear, Open, Close };
    void fadeWords(float delay, float duration, uint8_t opacity);

    QzSkeletonAnimation* paper_ = nullptr; // child
    float fadeIn_ = 0;
    std::function<void()> onClosed_;
    int step_ = Appear;
    bool isBusy_ = false;
};
