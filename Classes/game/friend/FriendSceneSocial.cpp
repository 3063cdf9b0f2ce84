#include "Classes/game/friend/FriendScene.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/LoginHelper.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

enum BindRefusal { HasAnotherAccount = 7, BelongsToAnother = 8 };
enum RefreshResult { NotImported = 0, Imported = 1, MayRefresh = 2 };

std::string nameIn(const std::string& userInfo) { return TextHelper::splitParameterString(userInfo)["name"]; }

} // namespace

void FriendScene::listenToSocialNetwork()
{
    listen("99FacebookAuthSuccess", [this](Event&) { onAuthFacebookSuccess(); });
    listen("99FacebookCancel", [this](Event&) { hideCoverLayer(); });
    listen("99FacebookAuthFail", [this](Event&) {
        tip("1527");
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
    const std::string id = SocialManager::getInstance()->facebookId();
    const std::string info = SocialManager::getInstance()->facebookUserInfo();
    LoginHelper::bindFacebookAccount(id, nameIn(info), whileShown([this, id, info](int code, const Json*) {
                                         onBindFacebookAccountCallback(code, id, info);
                                     }));
}

void FriendScene::onBindFacebookAccountCallback(int code, const std::string& id, const std::string& info)
{
    hideCoverLayer();
    if (code != ReplyCode::Success) {
        const char* text = code == HasAnotherAccount ? "1522" : code == BelongsToAnother ? "1525" : "400002";
        showTextTipByErrorCode(TextHelper::translateEntryById(text), GameErrorCode::BindSocialAccount, code);
        if (code == BelongsToAnother) SocialManager::getInstance()->logoutFacebookAccount();
        return;
    }
    SocialManager::getInstance()->onBindFacebookAccountSuccess(id, info);
    PlayerData& player = GameManager::getInstance()->playerData;
    player.fbId = id;
    player.fbName = nameIn(info);
    setIsBindFaceView();
    fetch(FriendType::Social, true, GameErrorCode::SocialFriends, [this] { showSocialFriends(); });
}

// --- her friends there ---

void FriendScene::showSocialFriends()
{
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
    button->setGrayEnabled(!enabled, true);
    button->setEnabled(enabled, true);
}

void FriendScene::onSocialRefreshButtonClick()
{
    playButtonEffect();
    showCoverLayer(true);
    SocialManager::getInstance()->getFacebookFriendList();
}

void FriendScene::onUserRefreshSocialFriend(int result)
{
    if (result == NotImported) {
        hideCoverLayer();
        tip("1677");
    } else if (result == Imported) {
        fetch(FriendType::Social, true, GameErrorCode::SocialFriends, [this] {
            SocialManager::getInstance()->isFriendRefreshPending = false;
            SocialManager::getInstance()->setUserRefreshFriendTime();
            setRefreshSocialFriendButtonEnabled(false);
            showSocialFriends();
        });
    } else if (result == MayRefresh) {
        setRefreshSocialFriendButtonEnabled(true);
    }
}

void FriendScene::onInviteButtonClick()
{
    playButtonEffect();
    SocialManager::getInstance()->facebookInvite();
}
