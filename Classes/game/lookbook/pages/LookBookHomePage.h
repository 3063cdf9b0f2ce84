#pragma once

#include "Classes/game/lookbook/pages/LookBookPageBase.h"

class LookBookMessageItem;
class LookBookNotifyItem;
struct LookBookMessageStruct;
struct LookBookNotifyStruct;
struct Refusals;

// Welcome recommends players. It takes the place of the followed posts while she follows nobody.
enum class LookBookPageTab : int { None = 0, Hot = 1, Diary = 2, ComingSoon = 3, Welcome = 4 };

// The player's own page of the lookbook: other players' posts, and in her diary her own ones, her messages and her
// notifications. Each group of operations has a source file of its own, named in its heading.
class LookBookHomePage : public LookBookPageBase {
public:
    bool init();
    GameNumber getGameNumber() const override { return GameNumber::LookBookHomePage; }
    int getPlayerId() const override;
    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    void onEnter() override;

    // Without force the tab that is shown stays as it is.
    void changeView(LookBookPageTab tab, bool force);
    void updateLogFollowView(int playerId, bool followed) override;

    // Nothing in the game calls this.
    void updateFollowerLabelView(bool added);

    // --- posts and recommended players (LookBookHomePageFeeds.cpp) ---

    LookBookPostList* currentList() const override;
    // She has blocked that player: neither follows the other any more, and her posts are gone from the lists.
    void onPlayerBlocked(int playerId);

private:
    enum FeedKind { HotPosts, FollowedPosts, OwnPosts };
    enum class DiaryTab { None, Looks, Messages, Notifications };

    void adaptOnResolution();
    void initHeader();
    void initTabs();
    void initSideButtons();
    void onCameraTap();
    void onGetPlayerInfoReq();
    // Others go on giving while she is here.
    void refreshCounters();
    void readCounters(const Json& reply);
    void showCounters();
    // The posts of those whom she follows, and those whom she could follow, take each other's place.
    void followFollowingCount();
    void showExactPopularity();
    void initSlotTipsLayer();
    void refreshSlotTipsLayerView();
    void showTemplateView();
    void onDiaryLayerTabEvent(DiaryTab tab);
    // What hasn't come is asked for again when she chooses its tab once more.
    Refusals diaryRefusals(GameErrorCode error);

    // --- (LookBookHomePageFeeds.cpp) ---

    void initFeeds();
    // Hot or followed posts, for the next time that the hot tab is shown.
    void chooseFeed(FeedKind kind);
    std::optional<FeedKind> currentFeed() const;
    void loadCurrentFeed();
    LookBookPostList* listOf(FeedKind kind);
    void changeShowType(int showType);
    void onRefreshTap();
    void enableRefreshAfter(const char* timer, float seconds);
    void onGetHotItemsReq();
    void onGetSelfItemsReq();
    void onGetHomeItemsReq(int index, bool refresh);
    void refreshViewByWithdrawEvent(const std::string&) override;

    void onFollowButtonEvent(const LookBookLogInfo& post);
    void onDelLogBtnEvent(const LookBookLogInfo& post);
    void trackPostAction(const char* action, const std::string& playerId);

    void onGetRecommendItemsReq();
    void followRecommended();
    void finishWelcome();

    // --- messages (LookBookHomePageMessages.cpp) ---

    void initMessages();
    void onGetMsgReq(int index, bool reload);
    void showMessages(const Json& messages, bool reload);
    void bindMessage(LookBookMessageItem* row);
    void answer(const LookBookMessageStruct& message);
    void deleteMessage(const LookBookMessageStruct& message);
    void onSendMsgEvent();
    void showTextMessageLayer();
    void hideTextMessageLayer();

    // --- notifications (LookBookHomePageNotifications.cpp) ---

    void initNotifyEditLayer();
    void setNotifyScrollView();
    void setEditingNotifies(bool editing);
    void showNotifyControls();
    std::vector<int> selectedNotifies() const;
    void onNotifyItemEvent(LookBookNotifyItem* row);
    void openNotify(const LookBookNotifyStruct& notify);
    void deleteSelectedNotifies();
    void updateLookBookNotifyTips();

    LookBookPageTab currentTab_ = LookBookPageTab::None, entryTab_ = LookBookPageTab::None;
    DiaryTab diaryTab_ = DiaryTab::None;
    FeedKind hotShowType_ = HotPosts;
    int followingCount_ = 0, followerCount_ = 0, hotCount_ = 0;
    int64_t binTouched_ = 0; // or moved, in milliseconds
    bool templateViewOpen_ = false, isEditingNotifies_ = false;
    enum class Slide { Hidden, Moving, Shown } textMessageState_ = Slide::Hidden;

    // In the layout; those of posts and players come with their first reply.
    LookBookPostList* feeds_[3] = {};
    CusTableScroll *recommendScroll_ = nullptr, *messageScroll_ = nullptr, *notifyScroll_ = nullptr;
};
