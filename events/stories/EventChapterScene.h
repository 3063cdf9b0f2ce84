#pragma once

#include "Classes/common/scene/PBase.h"

#include <map>

struct ActivityChapterTemplate;

// The levels of one chapter of an event, as far as the player has come, with the attempts that are left for them. It is
// opened with a ChapterMapCommand that names the chapter.
class EventChapterScene : public PBase {
public:
    // False for a chapter that isn't there.
    bool init(int chapterId);
    GameNumber getGameNumber() const override { return GameNumber::EventChapterScene; }

    void playGameBgMusic() override;
    void onDailyUpdate() override { refresh(); }
    void onEnter() override;

    // Nothing in the game calls these.

    // Without the dialog before a level: its story, and one sweep.
    void enterDialogueScene(int level);
    void clearLevelTask(int level);

private:
    void adaptOnResolution();
    void createScrollItems();
    void fillRow(QzLayer* row, int level);
    void refresh();
    void onDailyPassAddButtonClick(int level);
    void jumpToMap();

    const ActivityChapterTemplate* chapter_ = nullptr;
    std::map<int, QzLayer*> rows_; // of the list, by level
};
