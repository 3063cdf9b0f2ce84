#pragma once

#include "Classes/common/scene/PBase.h"

#include <deque>
#include <map>

namespace engine {
class SpriteFrame;
}
class ChapterMapMenu;
class QzSprite;
class TipDialog;
struct ChapterMapFields;

// The hub of the game: one chapter as a large picture to drag, with a button for each level and the hub's menu over it.
// Each group of operations has a source file of its own, named in its heading.
class ChapterMap : public PBase {
public:
    bool init(int chapter);
    GameNumber getGameNumber() const override { return GameNumber::ChapterMap; }
    int getChapterId() const { return chapter_; }
    ChapterMapMenu* getMenu() const { return menu_; }

    void initSceneJson(const std::string& path) override;
    void playGameBgMusic() override;
    void onTopDisplayUpdated(int itemId) override;
    void onEnter() override;

    // Scrolls at once; a number beyond the last level is the gate to the next chapter.
    void moveToLevelToFocus(int level);

    // --- arriving (ChapterMapArrival.cpp) ---

    // The command waits until the player's consent is known.
    void changeToExecuteEnterCommon() override { checkToSetGdpr(); }
    void checkToSetGdpr();
    // Opens a level, or queues popups by the command's enter type, which is 0 afterwards.
    void executeEnterCommand() override;
    // One after the other; each shows the next when it closes.
    void showPopupQueue();
    // Achievements and outfits that are complete.
    void showCongratNotice(std::function<void()> onFinished);

    // --- levels and chapters (ChapterMapLevels.cpp) ---

    void enableLevelButton(bool enabled);
    // Marks the level that was played last.
    void setEnteredLevel(int level);
    // From a level to the next one: its star leads the way, hop by hop, and the map follows.
    void walk(int from, int to);
    void onLevelButtonClick(int level);
    // Of another chapter, too.
    void showLevelSummaryByLevel(int taskId);
    TipDialog* getLevelSummary() const { return levelSummary_; }
    // The level's story begins.
    void enterPreludeDialogue(int level);
    void goToChapter(int chapter);
    // 0 or less for none.
    static int lastLevelEntered(bool advanced);

    // --- presents of levels (ChapterMapRewards.cpp) ---

    // All of the chapter's, beginning with this level's.
    void showLevelRewardDialog(int taskId, std::function<void()> onFinished = {});

    // --- dialogs of the hub (ChapterMapDialogs.cpp) ---

    // What opens the next chapter.
    void showChapterTaskDialog();
    void showChapterChooseDialog();
    void showAgeSurveyDialog();

private:
    enum LevelLook { Cleared, Locked, Current };
    // Shows itself, and calls the given function when it has closed.
    using Popup = std::function<void(std::function<void()> onFinished)>;
    static constexpr int WalkAction = 1;

    void initDragging();
    // The nearest place for the layout at which the map's edge isn't on the screen's.
    Vec2 offTheEdge(Vec2 place) const;
    Vec2 placeToSee(int level);
    void focusFirstLevel();

    void queuePopups(const ChapterMapFields& command);
    bool askForRating();

    void initLevelButtonStatus();
    void initLevelButton(int level);
    LevelLook levelLook(int level) const;
    void showCleared(int level);
    void showGlow(int level);
    void initPrevChapterButton();
    void initNextChapterButton();
    void onNextChapterClick();
    void tipLevelNeeded(int taskId);
    void initLevelReward(int level);
    // In the layout. What follows the last level is the gate to the next chapter.
    QzLayer* levelLayer(int level);
    QzSprite* levelButton(int level);
    // The part of the map that is seen now, or with the level in its middle.
    Ref<SpriteFrame> mapPicture(int level, bool focus);

    int chapter_ = 0, taskCount_ = 0;
    ChapterMapMenu* menu_ = nullptr;    // child
    std::map<int, QzSprite*> presents_; // by task, on the layout
    Weak<TipDialog> levelSummary_, ageSurvey_;
    std::deque<Popup> popups_;
};
