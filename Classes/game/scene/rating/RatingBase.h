#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/purchases/PackageDialogs.h"

class QzSkeletonAnimation;
class RoomModel;

// What the two result scenes share: the dressed figure in the light, the dialogs that follow the rewards, the buttons
// and the ways out. How score and rewards are presented is their own.
class RatingBase : public PBase, public IapGiftPackageDelegate {
public:
    void playGameBgMusic() override;
    void onEntered() override;
    // What follows the package's dialog goes on.
    void onBuyedGiftPackageEnd(int, int, int) override { closeGiftPackageBuyDialog(); }

    // --- leaving and sharing (RatingBaseLeaving.cpp) ---

    // The back key does what a tap does.
    void onBackButtonClick() override { onMaskLayerClick(); }
    void onBackgroundClick();
    void openScene(GameNumber number, SceneEnterCommand* command = nullptr, bool withLoading = false,
                   int hint = 0) override;
    void updateEnterCommand(int) override;
    void onRetryButtonClick();
    void onShareButtonClick();
    void onShareLayerBefore(Node* node) override;
    void onShareLayerClosed(Node* node) override;

protected:
    using Next = std::function<void()>;
    static constexpr int BarCount = 5;
    static constexpr char Pictures[] = "game/ui/system/rating/";

    bool init(const LevelResultRecord& result, const std::string& layout);
    // A tap goes on faster, and in the end it leaves.
    virtual void onMaskLayerClick() = 0;
    // A node and how far it follows the screen's edges: {0, 1} is the upper edge, {-1, 0} the left one.
    void keepToEdges(std::initializer_list<std::pair<const char*, Vec2>> nodes);
    // One of the result's effects in the place of a node, hidden. Null without the skeleton.
    static QzSkeletonAnimation* effectAt(Node* place, int zOrder);
    // "bar002_layer"
    static std::string barName(int bar, const char* part = "");

    bool isMakeover() const;
    bool isWorldBoss() const;
    // By name, at most one for each bar.
    std::vector<std::string> parameters() const;
    int pointsOf(const std::string& parameter) const;
    // A parameter's bar has up to three layers, which fill one after the other. A failure has one, which fills sooner.
    int layerCount(int points) const;
    // How many the points fill; may be more than there are.
    float layersOf(int points) const;
    bool isFailure() const;
    // Invisible, to be faded in.
    void initEventBonus();
    // Fills in bubble and speaker. False when nobody has anything to say.
    bool writeComment(ScoreRank rank);
    std::vector<ItemCount> earnedItems() const;
    // With the experience that she had before. Null without its layout.
    class Experience* createLevelUp();

    // --- what follows the rewards (RatingBaseOffers.cpp) ---

    // Whoever has trouble with a level is offered a package for it. Once for each result.
    void countForPackage();
    enum class Advice { UnlessOffered, Always };
    // The level's package, advice for a weak result, a limited task that is complete, a timed gift: those that there
    // are, one after the other. When there is none, now and then the prize wheel.
    void showRewardDialog(Advice advice, Next next);

    LevelResultRecord result_;
    TextButton* retryButton_ = nullptr; // child
    std::vector<const char*> hiddenInPictures_{"share_button_layer", "common_help", "rating_pet", "rating_comment"};

private:
    std::string title() const;
    // The level whose parameters count; 0 for none.
    int theme() const;
    void initButtons();
    void initModel();
    void playBackgroundLightEffect();

    void showSuggestionDialog(Next next);
    void showLimitTask(Next next);
    void showLimitTimeRewardDialog(Next next);
    void offerPrizeWheel(Next next);
    bool hasFinale() const;

    RoomModel* model_ = nullptr; // child
    bool wasHeldUp_ = false;     // by one of the dialogs that follow the rewards
};
