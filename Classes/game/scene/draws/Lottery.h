#pragma once

#include "Classes/common/scene/PBase.h"

class QzSkeletonAnimation;

// The scene in which clothes are drawn. It shows one of three pools at a time.
class Lottery : public PBase {
public:
    bool init(int pool);
    GameNumber getGameNumber() const override { return GameNumber::Lottery; }
    void updateEnterCommand(int) override;
    void onEnter() override;
    void onEntered() override;
    void onLeave() override;

    // For guides.
    TextButton* getDrawBtn() const { return drawButton_; }
    void onDrawButtonClick();
    // Its scripted guides (SceneGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

private:
    // --- showing a pool (Lottery.cpp) ---
    void initTabs();
    void adaptOnResolution();
    void playEnterAni();
    void switchTo(int pool);
    void initContents();
    void refresh();
    void showPrice(bool tenfold);
    void showRateUpNotices();
    QzLayer* pictureLayer();
    void show(const std::string& name, bool visible);

    // --- drawing (LotteryDrawing.cpp) ---
    void onDraw10ButtonClick();
    void draw(bool tenfold);
    void showLotteryAnimation(const std::vector<ItemCount>& rewards, bool tenfold);
    void onLotteryAnimationEnd();
    void showControls(bool visible);

    int pool_ = 1;
    bool isDrawing_ = false;
    TextButton* drawButton_ = nullptr; // children
    QzSkeletonAnimation* animation_ = nullptr;
};
