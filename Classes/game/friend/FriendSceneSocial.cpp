/*
 * Links the friend scene to the social network: binding an account, importing friends from it and
 * inviting others. The buttons only start a request; its outcome comes back through the events
 * that listenToSocialNetwork subscribes to. A successful login or import then fetches the social
 * friends from the server and ends in showSocialFriends. waitsForSocialNews_ tells a refresh she
 * asked for from one that ran by itself.
 */
#include "Classes/game/friend/FriendScene.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/game/scene/settings/SocialBinding.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/core/Events.h"

namespace {

enum RefreshResult { NotImported = 0, Imported = 1, MayRefresh = 2 };

} // namespace

void FriendScene::listenToSocialNetwork()
{
    listen("99FacebookAuthSuccess", [this](Event&) { onAuthFacebookSuccess(); });
    listen("99FacebookCancel", [this](Event&) { hideCoverLayer(); });
    listen("99FacebookAuthFail", [this](Event&) {
        tell("1527");
        hideCoverLayer();
    });
    listen("99SocialFriendRefreshResult", [this](Event& event) {
        if (const int* result = event.get<int>()) onUserRefreshSocialFriend(*result);
    });
}

void FriendScene::setIsBindFaceView()
{
    const bool isBound = !GameManager::getInstance()->playerData.fbId.empty();
    setShown("social_bind_fb_button", !isBound);
    setShown("social_link_layer", !isBound);
    setShown("social_refresh_button", isBound);
    setShown("friend_invite_button", isBound && menu_ == MenuStatus::SocialFriends);
    // The button may come into view while an earlier refresh still cools down, so its state is set
    // here as well.
    setRefreshSocialFriendButtonEnabled(!SocialManager::getInstance()->isRefreshCoolingDown());
}

// --- binding the account ---

void FriendScene::onBindFacebookButtonClick()
{
    showCoverLayer(true);
    playButtonEffect();
    SocialManager::getInstance()->authFacebookAccount();
}

void FriendScene::onAuthFacebookSuccess()
{
    bindSocialAccount(*this, [this](const std::string&) {
        setIsBindFaceView();
        fetch(FriendType::Social, true, GameErrorCode::SocialFriends, [this] { showSocialFriends(); });
    });
}

// --- her friends there ---

void FriendScene::showSocialFriends()
{
    // The rows are built first, so that the menu has them when it is shown.
    initSocialFriendMenu();
    if (menu_ == MenuStatus::SocialFriends)
        onMenuShown(true);
    else
        showMenu(MenuStatus::SocialFriends, true);
    refreshButtons();
}

void FriendScene::setRefreshSocialFriendButtonEnabled(bool enabled)
{
    auto* button = need<QzSprite>("social_refresh_button");
    button->setGrayEnabled(!enabled);
    button->setEnabled(enabled, true);
}

void FriendScene::onSocialRefreshButtonClick()
{
    playButtonEffect();
    showCoverLayer(true);
    waitsForSocialNews_ = true;
    SocialManager::getInstance()->getFacebookFriendList();
}

void FriendScene::onUserRefreshSocialFriend(int result)
{
    // This result only ends the cooldown. It returns before the flag is cleared, so a refresh
    // under way is still awaited.
    if (result == MayRefresh) return setRefreshSocialFriendButtonEnabled(true);
    // The hourly refresh has a result, too, which nobody waits for.
    const bool isAwaited = std::exchange(waitsForSocialNews_, false);
    if (result == Imported) {
        fetch(FriendType::Social, true, GameErrorCode::SocialFriends, [this] {
            // Set in fetch's callback and not on the event, so the import stays pending, and the
            // cooldown does not start, until the list has come.
            SocialManager::getInstance()->isFriendRefreshPending = false;
            SocialManager::getInstance()->setUserRefreshFriendTime();
            setRefreshSocialFriendButtonEnabled(false);
            showSocialFriends();
        });
    } else if (isAwaited) {
        hideCoverLayer();
        tell("1677");
    }
}

void FriendScene::onInviteButtonClick()
{
    playButtonEffect();
    SocialManager::getInstance()->facebookInvite();
}
