/*
 * Runs the frame of the friends screen: it places the layout, wires the buttons, fetches lists and
 * moves between the menus. A menu change usually starts in fetch, which holds the cover up until
 * the reply, and goes on in showMenu. That records menu_ and previousMenu_, lets beforeMenuShown
 * refresh lists and visibility, and leaves the choice of row and player to onMenuShown. Several
 * checks compare menu_ with < or >=, so the order of the MenuStatus values carries meaning: the
 * two friend lists come before AddFriend, and the menus that a tap on the room closes come from
 * there on.
 */
#include "Classes/game/friend/FriendScene.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/game/friend/ClothesSetMenu.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "framework/layouts/QzLayerJsonPreload.h"

namespace {

constexpr char Layout[] = "game/json/UI/System/friends/friends.json";

} // namespace

PBase* createFriendScene(SceneEnterCommand*) { return create<FriendScene>(); }
// Takes the same path as init, so the layout that is loaded ahead is the one the scene asks for.
void preloadFriendScene(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }

// --- the screen ---

bool FriendScene::init()
{
    if (!PBase::init()) return false;
    initSceneJson(Layout);
    // The steps below look nodes up by name in the layout, so nothing can be set up without it.
    if (!m_sceneJson) return false;
    adaptOnResolution();
    showLayoutTexts();
    // No player is known yet: the first list is fetched in onEntered.
    initPlayerModel(nullptr);
    initButtonEvents();
    initOneKeyButtons();
    return true;
}

// The lists take what a taller screen has more, and the menus keep to the right edge of a wider one.
void FriendScene::adaptOnResolution()
{
    // The extra room is split evenly between opposite edges. With 200 more in height and margins
    // of 60 above and 0 below, half is 100, up is 40 and down is 100.
    const float side = roomBeyondDesign().width / 2;
    const float half = roomBeyondDesign().height / 2;
    const float up = half - m_marginTop, down = half - m_marginBottom;
    const auto move = [this](std::initializer_list<const char*> names, Vec2 by) {
        for (const char* name : names) shift(need<Node>(name), by);
    };
    // Each list sinks by as much as it grows, so its upper edge stays in place and only the lower
    // one moves. With up 40 and down 100, a full-height list becomes 140 longer.
    const auto lengthen = [&](std::initializer_list<const char*> names, float by) {
        move(names, {0, -by});
        for (const char* name : names) {
            Node* list = need<Node>(name);
            list->setContentSize({list->contentSize().width, list->contentSize().height + by});
        }
    };
    move({"top_blackbg"}, {0, half});
    move({"buttom_blackbg"}, {0, -half});
    move({"back_button"}, {-side, up});
    move({"friends_type_tab_layer", "player_name_layer"}, {0, up});
    move({"greeting_layer"}, {0, -pushedFromAbove(*this, 40)}); // below the name
    move({"function_button_layer", "friend_add_layer", "social_friend_layer", "game_friend_layer",
          "energy_shortcut_layer", "friend_add_shortcut_layer"},
         {side, up});
    move({"back_hint_layer"}, {0, -down});
    move({"friend_notice_layer"}, {side, 0});
    move({"detail_button", "lookbook_button", "friend_community_button"}, {-side, -down});
    move({"social_player_layer", "game_friend_line", "social_line"}, {0, -(up + down)});
    lengthen({"game_scroll_rect", "social_scroll_rect", "friend_search_scroll_rect"}, up + down);
    // Requests and recommended players stand one above the other and share the gain. Of 140, each
    // list gets 70, and the lower layer moves down by 70 to make room for the upper one.
    move({"recommended_layer", "requested_line"}, {0, -(up + down) / 2});
    lengthen({"requested_scroll_rect", "recommended_scroll_rect"}, (up + down) / 2);
    // This is the home position that setAddScrollLayerLayoutView returns to, so it has to be saved
    // after the moves above and before the layer first slides.
    need<QzLayer>("recommended_layer")->saveCurrentPosition();
}

void FriendScene::initButtonEvents()
{
    onTap("friends_game_btn_layer", [this] { onFriendModeButtonClick(false); })->noClickMoveEffect();
    onTap("friends_social_btn_layer", [this] { onFriendModeButtonClick(true); })->noClickMoveEffect();
    onTap("friend_community_button", [] { openCommunityURL(); });
    onButton("back_button", [this] { onBackButtonClick(); });
    onButton("detail_button", [this] { onDetailButtonClick(); });
    onButton("lookbook_button", [this] { onLookBookBtnEvent(); });
    onButton("friend_add_button", [this] { onAddButtonClick(); });
    onButton("friend_invite_button", [this] { onInviteButtonClick(); });
    onButton("social_bind_fb_button", [this] { onBindFacebookButtonClick(); });
    onButton("social_refresh_button", [this] { onSocialRefreshButtonClick(); });
    onButton("recommended_refresh_button", [this] { onRecommendedRefreshButtonClick(); });
    onButton("search_exec_button", [this] { onSearchExecButtonClick(); });
    onButton("search_id_exec_button", [this] { onSearchExecIdButtonClick(); });

    auto* room = need<QzSprite>("friends_bg");
    room->noClickMoveEffect();
    // The handler needs the touch itself, because a tap on the part of the room behind the menu
    // must not count.
    room->setOnClick([this](Node*, QzTouchEvent& event) { onSceneBackgroundClick(event.touch); });
    refreshLookBookButton();
    setAddButtonCount();
}

void FriendScene::playGameBgMusic()
{
    // If getRoomBackground leaves the value alone, -1 is what the music key is looked up with.
    int background = -1;
    DataManager::getInstance()->getRoomBackground(background);
    AudioHelper::getInstance()->playGameBgMusic(TaskConfigHelper::getRoomBgMusicKey(background), true);
}

void FriendScene::onEnter()
{
    PBase::onEnter();
    listenToSocialNetwork();
    listen("99ReqFriendUpdate", [this](Event&) { onRequestsUpdated(); });
    listen("99FriendUpdate", [this](Event&) { onFriendsUpdated(); });
    GuideModel::viewAppeared("FriendScene", this);
}

void FriendScene::onEntered()
{
    // The first menu opens without the slide. If the fetch fails, menu_ stays None, and a tap on
    // the chosen tab tries again.
    PBase::onEntered();
    fetch(FriendType::Game, false, GameErrorCode::FriendList, [this] { showMenu(MenuStatus::GameFriends, false); });
}

void FriendScene::onLeave()
{
    PBase::onLeave();
    GuideModel::viewLeft("FriendScene", this);
}

// Exactly one of the two callbacks follows a reply: `done` on success, `failed`, if there is one,
// after the error tip.
void FriendScene::fetch(FriendType list, bool force, GameErrorCode error, std::function<void()> done,
                        std::function<void()> failed)
{
    const auto reply = [this, error, done = std::move(done), failed = std::move(failed)](int code) {
        // The cover goes down before `done` runs, so a `done` that starts another fetch or calls
        // showMenu puts up its own.
        hideCoverLayer();
        if (code == ReplyCode::Success) return done();
        showTextTipByErrorCode(TextHelper::translateEntryById(texts::DidNotWork), error, code);
        if (failed) failed();
    };
    FriendManager& manager = *FriendManager::instance();
    // Somebody whom she has asked may be a friend by now.
    force |= list == FriendType::Game && !manager.getFriendsByFriendType(FriendType::Asked).empty();
    showCoverLayer(true);
    manager.refreshFriendList(list, force, whileShown(reply));
}

// --- the two tabs ---

void FriendScene::onFriendModeButtonClick(bool social)
{
    // After a failure the chosen tab has no menu.
    const MenuStatus other = social ? MenuStatus::GameFriends : MenuStatus::SocialFriends;
    // isSocialMode_ changes before the reply, menu_ only after it. If she taps the social tab and
    // the fetch fails, the mode is social while menu_ is still GameFriends, which equals `other`,
    // so a second tap gets through. In the add menu a tap on the chosen tab is ignored.
    if (social == isSocialMode_ && menu_ != MenuStatus::None && menu_ != other) return;
    playButtonEffect();
    switchMode(social);
}

void FriendScene::switchMode(bool social)
{
    isSocialMode_ = social;
    setShown("game_mode_choose_btn", !social);
    setShown("social_mode_choose_btn", social);
    fetch(social ? FriendType::Social : FriendType::Game, false, GameErrorCode::FriendList, [this, social] {
        // The social list is built here, before the menu shows. The game list needs no such step,
        // since beforeMenuShown refreshes it.
        if (social) initSocialFriendMenu();
        showMenu(social ? MenuStatus::SocialFriends : MenuStatus::GameFriends, true);
    });
}

// --- from menu to menu ---

void FriendScene::showMenu(MenuStatus status, bool animate)
{
    // A new result takes the place of the last one.
    if (status == menu_ && status != MenuStatus::SearchResult) return;
    // The cover stays up past the end of this method, and onMenuShown or the slide it starts has
    // to take it down.
    showCoverLayer(false);
    if (Node* former = menuLayer(menu_)) former->setVisible(false);
    // A repeated search keeps previousMenu_ as it was: AddFriend, SearchResult, SearchResult still
    // leaves AddFriend there.
    if (status != menu_) previousMenu_ = std::exchange(menu_, status);
    beforeMenuShown();
    menuLayer(menu_)->setVisible(true);
    runActionDelay(0, [this, animate] { onMenuShown(animate); });
}

// The add menu and the search result share one layer, and beforeMenuShown switches between their
// inner layers. The result is null for None, and for OutfitDetail until outfitMenu_ is set, so
// that menu must be built before showMenu is called with it.
Node* FriendScene::menuLayer(MenuStatus status)
{
    switch (status) {
    case MenuStatus::GameFriends:
        return need<QzLayer>("game_friend_layer");
    case MenuStatus::SocialFriends:
        return need<QzLayer>("social_friend_layer");
    case MenuStatus::AddFriend:
    case MenuStatus::SearchResult:
        return need<QzLayer>("friend_add_layer");
    case MenuStatus::OutfitDetail:
        return outfitMenu_;
    default:
        return nullptr;
    }
}

// Visibility is worked out from menu_ alone, not from the way she came, so each menu looks the
// same from wherever it is entered.
void FriendScene::beforeMenuShown()
{
    if (menu_ == MenuStatus::GameFriends) refreshGameFriendMenu();
    if (menu_ == MenuStatus::AddFriend) refreshRequests();
    for (const char* name : {"friends_type_tab_layer", "detail_button", "function_button_layer"})
        setShown(name, menu_ != MenuStatus::OutfitDetail);
    setShown("back_hint_layer", menu_ >= MenuStatus::AddFriend);
    setShown("friend_add_button", menu_ == MenuStatus::GameFriends);
    setShown("friend_add_default_layer", menu_ == MenuStatus::AddFriend);
    setShown("friend_add_search_layer", menu_ == MenuStatus::SearchResult);
    setIsBindFaceView();
    setGameFriendCountLabelView();
    refreshLookBookButton();
    // Has to follow refreshRequests, which can change showsRequests_, and with it whether the
    // buttons for all requests appear.
    refreshButtons();
}

void FriendScene::onMenuShown(bool animate)
{
    // The outfit menu has no rows, and the player on the left stays as she is.
    if (menu_ == MenuStatus::OutfitDetail) return hideCoverLayer();
    FriendRow* row = chooseRow();
    if (row) select(row);
    Friend* player = row ? row->player() : FriendManager::instance()->getPlayer();
    // Coming back from the outfit menu, the player is shown at once even when a slide was asked
    // for. The sliding branch leaves here with the cover still up.
    if (animate && previousMenu_ != MenuStatus::OutfitDetail) return slideToPlayer(player);
    showPlayer(*player);
    hideCoverLayer();
}

void FriendScene::onSceneBackgroundClick(const Touch& touch)
{
    // The two friend lists are where the way back ends, so a tap on the room does nothing there.
    if (menu_ < MenuStatus::AddFriend) return;
    const bool isOutfit = menu_ == MenuStatus::OutfitDetail;
    const float menuWidth = isOutfit ? outfitMenu_->frameWidth() : menuLayer(menu_)->contentSize().width;
    // Menus stand at the right edge. With that edge at 1280 and a menu 500 wide, a tap beyond x =
    // 780 belongs to the menu and is ignored.
    if (touch.location().x > m_visibleRect.right() - menuWidth) return;

    playButtonEffect();
    // The outfit menu returns to where it was opened, the add menu to the game friends, with their
    // list fetched again, and the search result to the add menu. previousMenu_ goes by value, so
    // showMenu may overwrite it meanwhile.
    if (isOutfit)
        showMenu(previousMenu_, true);
    else if (menu_ == MenuStatus::AddFriend)
        switchMode(false);
    else
        leaveSearchResult();
}

void FriendScene::leaveSearchResult()
{
    // When she has asked somebody who had asked her, the lists aren't known any more.
    if (FriendManager::instance()->fetchTime(FriendType::Asking) == 0) return onAddButtonClick();
    // showAnswered sets the flag when a request is answered in the search result, because the
    // request rows of the add menu aren't touched then. Otherwise the add menu comes back as she
    // left it.
    if (isAddMenuStale_) initAddFriendMenu({});
    showMenu(MenuStatus::AddFriend, true);
}
