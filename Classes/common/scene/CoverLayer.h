#pragma once

#include "framework/nodes/QzLayer.h"

#include <vector>

class QzSprite;

// The busy cover: takes every touch while the game waits for an answer. With animation, a ring of dots turns on it once
// the wait lasts longer than a moment. Show and hide it as often as you like.
class CoverLayer : public QzLayer {
public:
    static CoverLayer* create(Color4 color);
    bool init(Color4 color);

    void show(bool animated);
    void hide();
    bool isShown() const { return shown_; }

private:
    std::vector<QzSprite*> dots_; // children
    QzSprite* panel_ = nullptr;   // child
    bool shown_ = false;
};
