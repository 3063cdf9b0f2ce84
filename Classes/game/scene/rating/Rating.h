#pragma once

#include "Classes/game/scene/rating/RatingBase.h"

class Experience;
namespace engine {
class ProgressNode;
}

// A result in several acts: bars fill beside a bottle of perfume, stars light up, the bottle flies into a medal while
// the rewards come, and somebody comments. A tap ends the present act, and after the last one it leaves. Nothing in the
// game calls this: RatingNewScene took its place.
class Rating : public RatingBase {
public:
    bool init(const LevelResultRecord& result);
    GameNumber getGameNumber() const override { return GameNumber::Rating; }
    void initShareBonusButton() override { refrishShareReward(); }
    void onEntered() override;
    void onLeave() override;

    enum Stage {
        ScoreBars = 0,
        Stars = 1,
        StarPause = 2,
        Comment = 5,
        LevelUp = 6,
        RewardList = 7,
        RewardPause = 8,
        Buttons = 9,
        Rewards = 10,
    };
    Stage stage() const { return stage_; }

private:
    void onMaskLayerClick() override;
    // There is one step to come at a time: this takes the place of the one that waited.
    void nextStep(float seconds, Next step);
    void dropNextStep();
    // From its beginning. Does nothing without the effect.
    static void play(QzSkeletonAnimation* effect, const char* animation);
    // Whatever it was doing, it stands there now.
    static void settle(Node* node);
    static void playSound(const char* key);
    static void stopSound(const char* key);

    void toRewardEnd();
    void skipRewardsAniEnd();
    void showPetAndComments();
    void showShareAndRetryButton();
    void showRewardList();

    // --- bars, stars and the medal (RatingScore.cpp) ---

    // Where a bar and a number end, and when: the animation and the skip both read these.
    struct Fill {
        ProgressNode* bar; // on the layout
        float percentage, wait, duration;
    };
    struct Count {
        Label* label; // on the layout
        int value;
        float duration;
    };
    // An empty bar with another picture, in the place of a sprite.
    static ProgressNode* createBar(QzSprite* place, const std::string& picture, int zOrder, int tag);
    void initScoreDetail();
    void createScoreBar(int bar, const std::string& parameter);
    void createTotalScoreBar();
    int getScoreByRank(ScoreRank rank) const;
    float fillTime() const;
    void showScoreDetail3();
    void playScoreBgSkeAni();
    void playBarShowAni();
    void playProgressAni();
    void skipAniToPrgressEnd();
    void onProgressAniEnd();
    void hideRatingLayer();

    std::string starPicture(int star) const;
    void initStar();
    void playStarAni();
    void playStarAniByStar(int star);
    void skipAniToStarAniEnd();
    void onStarAniEnd();
    void skipStarAniEnd();

    struct Summary {
        Node *medal = nullptr, *sign = nullptr, *digits = nullptr; // on the layout
    };
    void initSummary2();
    void playBottleAni();
    void showSummary();
    void showSummaryScore();

    // --- rewards (RatingRewards.cpp) ---

    void initRewardsLayer();
    void initRewardsScroll();
    void initRewardExpLayer();
    void showRewardLayer();
    void playRewardsExpAni();
    void playRewardsExpProgressAni();
    void playRewardsItemAni();
    void skipAniToRewardsAniEnd();
    void onRewardEnd();
    void showExpLayer();
    void showOffers();

    Stage stage_ = ScoreBars;
    bool rewardsHaveEnded_ = false;
    std::vector<Fill> fills_;
    std::vector<Count> counts_;
    float experienceAtEnd_ = 0; // per cent

    // All children.
    QzLayer* mask_ = nullptr;
    std::vector<QzLayer*> barLayers_;
    std::vector<Node*> rewardCells_;
    std::array<QzSkeletonAnimation*, 3> starEffects_{};
    QzSkeletonAnimation *scoreEffect_ = nullptr, *rewardsEffect_ = nullptr;
    Summary summary_;
    ProgressNode* experienceBar_ = nullptr;
    Experience* levelUp_ = nullptr;
};
