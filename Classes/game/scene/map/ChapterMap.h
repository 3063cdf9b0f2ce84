#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/purchases/IapPurchaseListener.h"

#include <deque>
#include <map>

namespace engine {
class SpriteFrame;
}
class ChapterMapMenu;
class GiftPushDialog;
class QzSprite;
class TipDialog;
struct ChapterMapFields;

// What the map opens by itself, one after the other. Each comes with an id.
enum class MapPopup {
    Congratulations = 0,
    LevelReward = 1,  // the level
    DailyTasks = 3,   // the tab
    DailyGoals = 4,   // the day
    Package = 5,      // the package
    LevelPackage = 6, // the one that a level has opened
    Event = 7,        // the event
    ReturnTasks = 9,  // the day
    FirstRecharge = 10,
    LimitedTask = 11, // the task
    Season = 12,
};

// The hub of the game: one chapter as a large picture to drag, with a button for each level and the hub's menu over it.
// Each group of operations has a source file of its own, named in its heading.
class ChapterMap : public PBase, public IapPurchaseListener {
public:
    // What follows when a dialog has closed, or at once when there is none to show. It may be empty.
    using Next = std::function<void()>;

    bool init(int chapter);
    GameNumber getGameNumber() const override { return GameNumber::ChapterMap; }
    int getChapterId() const { return chapter_; }
    ChapterMapMenu* getMenu() const { return menu_; }

    void initSceneJson(const std::string& path) override;
    void playGameBgMusic() override;
    void onTopDisplayUpdated(int itemId) override;
    // Raises "CHAPTERMAP_SHARE_CLOSE".
    void onShareLayerClosed(Node* node) override;
    // The dot on the button of the events, at once.
    void initHalloweenCountView();
    void onEnter() override;
    void onEntered() override;
    void onLeave() override;

    // Scrolls at once; a number beyond the last level is the gate to the next chapter.
    void moveToLevelToFocus(int level);

    // --- arriving (ChapterMapArrival.cpp) ---

    // The command waits until the player's consent is known.
    void changeToExecuteEnterCommon() override { checkToSetGdpr(); }
    void checkToSetGdpr();
    // Opens a level, or queues popups by the command's enter type, which is 0 afterwards.
    void executeEnterCommand() override;

    // --- popups (ChapterMapPopups.cpp) ---

    // One after the other; each shows the next when it closes.
    void showPopupQueue();
    const std::deque<std::pair<MapPopup, int>>& popupQueue() const { return popups_; }
    // The first such entry, when the player has seen it in another way.
    void removePopupQueue(MapPopup kind, int id);
    // For a dialog that is shown, or null. It takes the dialog's close callback; who needs that calls goOnSoon() there.
    void goOnAfter(TipDialog* dialog, Next next);
    void goOnSoon(Next next);
    // Achievements and outfits that are complete.
    void showCongratNotice(Next next);

    // --- levels and chapters (ChapterMapLevels.cpp) ---

    void enableLevelButton(bool enabled);
    // Marks the level that was played last.
    void setEnteredLevel(int level);
    // From a level to the next one: its star leads the way, hop by hop, and the map follows.
    void walk(int from, int to);
    void onLevelButtonClick(int level);
    // Of another chapter, too.
    void showLevelSummaryByLevel(int taskId);
    // The level's story begins.
    void enterPreludeDialogue(int level);
    void goToChapter(int chapter);
    // 0 or less for none.
    static int lastLevelEntered(bool advanced);

    // Nothing in the game calls these.
    TipDialog* getLevelSummary() const { return levelSummary_; }
    // Purse, levels and the button of the surprise box.
    void refreshChapterMapDisplay();

    // --- presents of levels (ChapterMapRewards.cpp) ---

    // All of the chapter's, beginning with this level's.
    void showLevelRewardDialog(int taskId, Next next = {});

    // The same as one list; level 0 stands for the first present that waits. Congratulations may follow it.
    // Nothing in the game calls this.
    void showLevelBonus(int level, bool withNotice);

    // --- dialogs of the hub (ChapterMapDialogs.cpp) ---

    // What opens the next chapter.
    void showChapterTaskDialog();
    // The list of events, which is a scene.
    void showActivityDialog();
    void showCommunity();
    void showChapterChooseDialog();
    void showAgeSurveyDialog();
    void showDailyTaskDialog(int tab, Next next = {});
    // Day 0 leaves the choice to the dialog.
    void showDailyGoalTaskDialog(int day, Next next = {});
    void showLimitTaskView(int taskId, Next next = {});
    // False when nothing is on offer; `next` isn't called then.
    bool showGiftPushDialog(int packageId, bool taskMode, Next next, int pageKind);
    void onBuyedGiftPackageEnd(int result, int goodsId, int count) override;
    // The package of a level that was pushed last: the button for packages leads there once.
    int pendingPackage = 0;
    void showFirstChargeDialog(Next next = {});
    void showReturnTaskDialog(int day, Next next = {});
    void showReturnTaskTips(Next next);
    void showChristmasActivityDialog(Next next = {});
    // An event that has its page only in the dialog; nothing for the others, and when it is over.
    void showEventDialog(int event, Next next);

    // Nothing in the game calls this.
    void showBulletinSystemDialog();

    // --- the boxes of a treasure hunt (ChapterMapTreasures.cpp) ---

    // Shows those of the hunt that runs, and asks for new ones whenever their time has come.
    void initFindTreatureActivity();
    // New ones now; before their time they cost diamonds. "FindTreatureRefrishSuccess" or "FindTreatureRefrishError"
    void treatureRefrishReq(int activityId);

    // --- for guides to point at (ChapterMapGuides.cpp) ---

    // It is brought into view.
    QzBase* hubButton(const char* name);
    QzBase* getDrawBtn() { return hubButton("lottery_button"); }
    QzBase* getTaskBtn() { return hubButton("task_button"); }
    QzBase* getFriendBtn() { return hubButton("friend_button"); }
    QzBase* getStudioBtn() { return hubButton("studio_button"); }
    QzBase* getEmailBtn() { return hubButton("mail_button"); }
    QzBase* getCompetitionBtn() { return hubButton("activity_button"); }
    QzBase* getDyeBtn() { return hubButton("dyeing_button"); }
    QzBase* getResolveBtn() { return hubButton("exchange_button"); }
    QzBase* getMasterButton() { return hubButton("master_button"); }
    // The gate to the next chapter; null while it is closed.
    QzBase* getNextLevelBtn();
    // A level's button, and its present while that is there; null for those of other chapters. Beyond the first chapter
    // the map moves to the level.
    QzBase* getChapterNode(int taskId);
    QzBase* getChapterBox(int taskId);
    bool isclaimChapterBoxReward(int taskId) const;
    // The lights around the gate.
    void setNextChapterAniVisible(bool visible);
    // Its scripted guides (MapGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

    // --- decorations (ChapterMapDecorations.cpp) ---

    // On each level of the main line, one of the friends who have come that far.
    void initFriendHeadView();
    void playAllLightEffects();
    void playLightEffect(int beam);

    // Nothing in the game calls this.
    void playWaterEffect();

private:
    enum LevelLook { Cleared, Locked, Current };
    static constexpr int WalkAction = 1;
    static constexpr int InnerRing = 40081, OuterRing = 40082; // tags, around the level that was played last

    void initDragging();
    // The nearest place for the layout at which the map's edge isn't on the screen's.
    Vec2 offTheEdge(Vec2 place) const;
    Vec2 placeToSee(int level);
    void focusFirstLevel();

    void queuePopups(const ChapterMapFields& command);
    void queueLevelPopups(int level);
    void queueDailyPopups();
    void queueFirstRecharge();
    bool welcomeBack();
    bool askForRating();

    void initLevelButtonStatus();
    void refreshLevelButtons();
    void initLevelButton(int level);
    LevelLook levelLook(int level) const;
    void showCleared(int level);
    void showGlow(int level);
    void initPrevChapterButton();
    void initNextChapterButton();
    void onNextChapterClick();
    void tipLevelNeeded(int taskId);
    void initLevelReward(int level);
    void refreshPresents();
    // In the layout. What follows the last level is the gate to the next chapter.
    QzLayer* levelLayer(int level);
    QzSprite* levelButton(int level);
    // The part of the map that is seen now, or with the level in its middle.
    Ref<SpriteFrame> mapPicture(int level, bool focus);

    void refreshTreasures();
    void refrishFindTreatureActivityView(int activityId);
    void removeTreasures();
    void onTreatureClicked(int activityId, int position, QzSprite* sprite);
    void watchTreasures();
    void treatureRefrishUpdate();

    void startGuides();
    void bringIntoView(int taskId);

    void listenToFriends();
    void showFriend(int level);
    void letLeavesFall();

    int chapter_ = 0, taskCount_ = 0;
    ChapterMapMenu* menu_ = nullptr;    // child
    std::map<int, QzSprite*> presents_; // by task, on the layout
    std::vector<QzSprite*> treasures_;  // that are still to be found, on the layout
    int nextTreasureTry_ = 0;           // a refresh that has failed isn't repeated before this time
    Weak<GiftPushDialog> giftPush_;
    Weak<TipDialog> levelSummary_, ageSurvey_, bulletin_;
    std::deque<std::pair<MapPopup, int>> popups_;
};
