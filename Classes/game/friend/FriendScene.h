#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/friend/FriendMenu.h"

#include <array>

namespace gxlib {
class GXEditBox;
}
class ClothesSetMenu;
class LabelScale9Layer;
class NaiveRichText;
class RoomModel;

// On the left one player in her room, on the right one of five menus. A tap on the room leads back to the menu before.
// Each group of operations has a source file of its own, named in its heading.
class FriendScene : public PBase {
public:
    enum class MenuStatus { None, GameFriends, SocialFriends, AddFriend, SearchResult, OutfitDetail };

    bool init();
    GameNumber getGameNumber() const override { return GameNumber::FriendScene; }
    void playGameBgMusic() override;
    void onEnter() override;
    void onEntered() override;
    void onLeave() override;

    MenuStatus menuStatus() const { return menu_; }
    // Null before it is built, and while it would be empty.
    FriendScroll* scroll(FriendScroll::Kind kind) const { return scrolls_[kind]; }
    int shownPlayerId() const { return shownId_; }

    // --- what rows do (FriendSceneLists.cpp, FriendSceneActions.cpp) ---

    void onFriendItemClick(FriendRow* row, const Touch& touch);
    void onFriendStaminaButtonClick(int id);
    void onFriendAddButtonClick(int id);
    void onFriendAcceptButtonClick(int id);
    void onFriendRefuseButtonClick(int id);
    void showDeleteFriendDialog(const Friend& player);

    // --- what guides point at; null for what isn't there (FriendSceneLists.cpp) ---

    // Of the robot friend's row.
    QzBase* getSendEnergyBtn() const;
    QzBase* getFriendBtn() const;
    // Of the first recommended player, who is the robot friend during the guide.
    QzBase* getPlayerAddBtn() const;
    QzBase* getBgSprite() { return need<QzSprite>("friends_bg"); }
    QzBase* getBackBtn() { return need<QzSprite>("back_button"); }
    QzBase* getAddBtn() { return need<QzSprite>("friend_add_button"); }

private:
    using Friends = FriendManager::Friends;
    using Ids = std::vector<int>;

    // --- frame and menus (FriendScene.cpp) ---
    void adaptOnResolution();
    void initButtonEvents();
    void setShown(const std::string& name, bool shown) { need<Node>(name)->setVisible(shown); }
    // Behind the cover. A failure is told with this number, and leaves it at `failed`.
    void fetch(FriendType list, bool force, GameErrorCode error, std::function<void()> done,
               std::function<void()> failed = {});
    void onFriendModeButtonClick(bool social);
    void switchMode(bool social);
    void showMenu(MenuStatus status, bool animate);
    Node* menuLayer(MenuStatus status);
    void beforeMenuShown();
    void onMenuShown(bool animate);
    void onSceneBackgroundClick(const Touch& touch);
    void leaveSearchResult();

    // --- the player on the left (FriendSceneShown.cpp) ---
    void showPlayer(const Friend& player);
    // The figure leaves and comes back as the other one, behind the cover.
    void slideToPlayer(Friend* player);
    void initPlayerNameLabel(const Friend& player);
    LabelScale9Layer* namePlate(const std::string& name);
    void initPlayerModel(const Friend* player);
    void initPlayerGreeting(const Friend& player);
    void refreshLookBookButton();
    void onLookBookBtnEvent();
    void onDetailButtonClick();

    // --- the lists (FriendSceneLists.cpp) ---
    FriendScroll* putScroll(FriendScroll::Kind kind, const Friends& players);
    // Whether its rows stand for these players, herself left out.
    bool lists(FriendScroll::Kind kind, const Friends& players) const;
    // Polls and answers change the lists while they are out of sight, and this one also while she looks at it.
    void refreshGameFriendMenu();
    void onFriendsUpdated();
    void initSocialFriendMenu();
    FriendScroll* initFriendList(FriendScroll::Kind kind, Friends friends);
    void refreshStandAloneItem(FriendScroll::Kind kind);
    void setGameFriendCountLabelView();
    void select(FriendRow* row);
    // The row whose player the present menu shows; null for the player herself.
    FriendRow* chooseRow();
    FriendRow* selectedOrFirst(FriendScroll::Kind kind) const;
    void removeRows(FriendScroll::Kind kind, const Ids& ids);
    void onRemoveFriendFromScrollCallback(FriendScroll::Kind kind);
    void showFirstPlayerToAdd();

    // --- requests, recommended players and the search (FriendSceneAdding.cpp) ---
    void onAddButtonClick();
    void setAddButtonCount();
    void initAddFriendMenu(const Friends& recommended);
    void refreshRequests();
    // The buttons for all of them answer those that she sees.
    void onRequestsUpdated();
    void initRecommendedFriendScroll(Friends players);
    void setAddScrollLayerLayoutView();
    void onRecommendedRefreshButtonClick();
    void onSearchExecButtonClick();
    void onSearchExecIdButtonClick();
    void onSearchReply(int code);
    static bool isInRobotGuide();

    // --- the social network (FriendSceneSocial.cpp) ---
    void listenToSocialNetwork();
    void setIsBindFaceView();
    void setRefreshSocialFriendButtonEnabled(bool enabled);
    void onBindFacebookButtonClick();
    void onAuthFacebookSuccess();
    void showSocialFriends();
    void onSocialRefreshButtonClick();
    void onUserRefreshSocialFriend(int result);
    void onInviteButtonClick();

    // --- what is done to one player or to all (FriendSceneActions.cpp) ---
    void initOneKeyButtons();
    void refreshButtons();
    Ids getCanSendStaminaFriends() const;
    void onAllFriendsSendStaminaButtonClick();
    void onAllFriendsAddButtonClick();
    void onAllFriendsAcceptButtonClick();
    void onAllFriendsRefuseButtonClick();
    void sendStamina(const Ids& ids);
    void ask(const Ids& ids);
    void addRobot();
    // `leftOut`: more have asked than her list has room for.
    void accept(const Ids& ids, bool leftOut);
    void refuse(const Ids& ids);
    void showAnswered(const Ids& ids, Friend::Status status);
    void setRowStatus(FriendScroll::Kind kind, const Ids& ids, Friend::Status status);
    void onFriendDeleted(int id);

    MenuStatus menu_ = MenuStatus::None, previousMenu_ = MenuStatus::None;
    bool isSocialMode_ = false; // which tab is chosen
    bool showsRequests_ = true;
    bool waitsForSocialNews_ = false; // she has asked for them
    bool isAddMenuStale_ = false;     // a request was answered in the search result
    int shownId_ = Friend::PlayerId;

    // All in the layout. Lists and the player's own entries below them go by kind.
    std::array<FriendScroll*, FriendScroll::SearchResult + 1> scrolls_{};
    std::array<FriendMenuItem*, FriendScroll::SocialFriends + 1> ownEntries_{};
    RoomModel* model_ = nullptr;
    NaiveRichText* greeting_ = nullptr;
    ClothesSetMenu* outfitMenu_ = nullptr;
    gxlib::GXEditBox *nameBox_ = nullptr, *idBox_ = nullptr;
    TextButton *sendAllButton_ = nullptr, *addAllButton_ = nullptr;
};
