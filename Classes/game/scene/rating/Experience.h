#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>

class QzLayerJson;
class QzSkeletonAnimation;

// The player has reached a new level: the number falls into a wreath, and below it stands what has grown. It covers
// the scene and goes at a tap. Making one dispatches "EVENT_LEVLE_UP".
//
//     Experience::congratulate(scene, experienceBefore);
class Experience : public QzLayer {
public:
    static constexpr int ZOrder = 3000;

    // With the player's experience before it grew. What it has become is asked for.
    static Experience* create(int experienceBefore);
    // At once, and it leaves nothing behind.
    static void congratulate(Node* scene, int experienceBefore);
    bool init(int experienceBefore);

    void show();
    void close();
    // When it has gone. Without one it stays, hidden.
    void setCloseCallback(std::function<void()> callback) { onClosed_ = std::move(callback); }
    // As soon as it begins to go.
    void setBeforeCloseCallback(std::function<void()> callback) { onClosing_ = std::move(callback); }

private:
    bool initSceneJson();
    void initView(int experienceBefore);
    void initEffSkeAnim();
    void initLevelNum();
    void initTouch();
    void showLevelUpEffect();
    void playNumAni();
    void playLevelupLayerEnterAni();
    void onExpTouchEnded();

    bool closable_ = false;
    QzLayerJson* layout_ = nullptr; // children
    QzLayer *content_ = nullptr, *panel_ = nullptr, *digits_ = nullptr;
    Node* veil_ = nullptr;
    QzSkeletonAnimation* wreath_ = nullptr;
    std::function<void()> onClosed_, onClosing_;
};
