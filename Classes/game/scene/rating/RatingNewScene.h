#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/purchases/PackageDialogs.h"

class RoomModel;

// What became of an outfit: the dressed figure in the light, its stars, a ring that fills for each parameter and the
// total, then what the level brought. A tap goes on faster, and in the end it leaves.
class RatingNewScene : public PBase, public IapGiftPackageDelegate {
public:
    bool init(const LevelResultRecord& result);
    GameNumber getGameNumber() const override { return GameNumber::RatingNewScene; }
    void initSceneJson(const std::string& path) override;
    void playGameBgMusic() override;
    void onEntered() override;
    void onLeave() override;
    // What follows the package's dialog goes on.
    void onBuyedGiftPackageEnd(int, int) override { closeGiftPackageBuyDialog(); }

    enum Stage { ShowsScore, ShowsRewards, ShowsButtons, Done };
    Stage stage() const { return stage_; }

    // --- leaving and sharing (RatingNewSceneLeaving.cpp) ---

    void onBackgroundClick();
    void onRetryButtonClick();
    void onShareButtonClick();
    void onShareLayerBefore(Node* node) override;
    void onShareLayerClosed(Node* node) override;

private:
    static constexpr int MakeoverEvent = 24;
    bool isMakeover() const { return result_.eventType == MakeoverEvent; }
    bool isWorldBoss() const;
    std::string title() const;
    void adaptOnResolution();
    void initButtons();
    void initComment();
    void initModel();
    void playBackgroundLightEffect();
    void letCommentAppear();
    void onMaskLayerClick();

    // --- the score (RatingNewSceneScore.cpp) ---

    std::vector<std::string> parameters() const;
    int pointsOf(const std::string& parameter) const;
    bool isFailure() const;
    int layerCount(int points) const;
    void initScoreDetail();
    void initEventBonus();
    void createScoreBarProgress(int bar, int layer);
    // All at once when it isn't animated.
    void showScore(bool animate);
    void showStars(bool animate);
    void rainConfetti();
    float layersOf(int points) const;
    float fillTime(int points) const;
    // A pace of 0 shows it at once, one above 1 takes longer than usual.
    void showBar(int bar, int points, float pace);

    // --- rewards and what follows them (RatingNewSceneRewards.cpp) ---

    void showAward();
    void showLevelUp();
    void showHelp();
    void showLimitTask();
    void showTimedGift();
    void showSuggestionDialog();
    void showBtn();

    LevelResultRecord result_;
    Stage stage_ = ShowsScore;
    RoomModel* model_ = nullptr; // children
    TextButton* retryButton_ = nullptr;
};
