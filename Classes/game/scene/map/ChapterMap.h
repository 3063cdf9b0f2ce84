#pragma once

#include "Classes/common/PBase.h"

namespace engine {
class SpriteFrame;
}
class ChapterMapMenu;
class QzSprite;
class TipDialog;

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
    void executeEnterCommand() override;
    void onEnter() override;

    // Scrolls at once; a number beyond the last level is the gate to the next chapter.
    void moveToLevelToFocus(int level);

    // --- levels and chapters (ChapterMapLevels.cpp) ---

    void enableLevelButton(bool enabled);
    // Marks the level that was played last.
    void setEnteredLevel(int level);
    void onLevelButtonClick(int level);
    // Of another chapter, too.
    void showLevelSummaryByLevel(int taskId);
    TipDialog* getLevelSummary() const { return levelSummary_; }
    // The level's story begins.
    void enterPreludeDialogue(int level);
    void goToChapter(int chapter);

    // --- dialogs of the hub (ChapterMapDialogs.cpp) ---

    void showChapterTaskDialog();

private:
    enum LevelLook { Cleared, Locked, Current };

    void initDragging();
    void focusFirstLevel();

    void initLevelButtonStatus();
    void initLevelButton(int level);
    LevelLook levelLook(int level) const;
    void showCleared(int level);
    void showGlow(int level);
    void initPrevChapterButton();
    void initNextChapterButton();
    void onNextChapterClick();
    void tipLevelNeeded(int taskId);
    QzLayer* levelLayer(int level);
    QzSprite* levelButton(int level);
    // The part of the map that is seen now, or with the level in its middle.
    Ref<SpriteFrame> mapPicture(int level, bool focus);

    int chapter_ = 0, taskCount_ = 0;
    ChapterMapMenu* menu_ = nullptr; // child
    Weak<TipDialog> levelSummary_;
};
