#pragma once

#include "Classes/game/scene/rating/RatingBase.h"

// What became of an outfit: the dressed figure in the light, its stars, a ring that fills for each parameter and the
// total, then what the level brought. A tap goes on faster, and in the end it leaves.
class RatingNewScene : public RatingBase {
public:
    bool init(const LevelResultRecord& result);
    GameNumber getGameNumber() const override { return GameNumber::RatingNewScene; }
    void onEntered() override;
    void onLeave() override;

    enum Stage { ShowsScore, ShowsRewards, ShowsButtons, Done };
    Stage stage() const { return stage_; }

private:
    void letCommentAppear();
    void onMaskLayerClick() override;
    void showAward();
    void showBtn();

    // --- the score (RatingNewSceneScore.cpp) ---

    void initScoreDetail();
    void createScoreBarProgress(int bar, int layer);
    // All at once when it isn't animated.
    void showScore(bool animate);
    void showStars(bool animate);
    void rainConfetti();
    float fillTime(int points) const;
    // A pace of 0 shows it at once, one above 1 takes longer than usual.
    void showBar(int bar, int points, float pace);

    Stage stage_ = ShowsScore;
};
