#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "framework/nodes/QzSprite.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

// An empty stage for framework nodes, a finger, and notes of what they tell.
class Stage : public testing::Test {
protected:
    static constexpr float Side = 100;
    using Notes = std::vector<std::string>;

    // 100 x 100, by its lower left corner.
    QzSprite* square(Vec2 corner, Node* parent = nullptr)
    {
        QzSprite* sprite = QzSprite::createWithTexture(create<Texture>(100, 100));
        sprite->setAnchor(0, 0);
        sprite->setPosition(corner);
        (parent ? parent : player.scene())->addChild(sprite);
        return sprite;
    }
    void press(Vec2 point, int finger = 0) { Input::get().touchBegan(finger, point); }
    void slide(Vec2 point, int finger = 0) { Input::get().touchMoved(finger, point); }
    void lift(Vec2 point, int finger = 0) { Input::get().touchEnded(finger, point); }

    QzBase::TouchCallback note(const std::string& what)
    {
        return [this, what](Node*, QzTouchEvent&) { notes.push_back(what); };
    }
    // Notes clicks and the end of touches.
    void listen(QzBase* base, const std::string& name = "")
    {
        base->setOnClick(note(name + "click"));
        base->setOnTouchEnded(note(name + "end"));
    }
    Notes taken() { return std::exchange(notes, {}); }

    Player player;
    Notes notes;
};
