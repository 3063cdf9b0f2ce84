/*
 * Has the signed-in Facebook account bound to the player and handles the answer.
 * bindSocialAccount() sends the request, and book() either tells the refusal or enters the account
 * in SocialManager and the player data. The caller's callback runs after that, and only on
 * success.
 */
#include "Classes/game/scene/settings/SocialBinding.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/LoginHelper.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

enum Refusal { HasAnotherAccount = 7, BelongsToAnother = 8 };

std::string nameIn(const std::string& profile) { return TextHelper::splitParameterString(profile)["name"]; }

// False for a refusal, which the scene then says.
bool book(PBase& scene, int code, const std::string& id, const std::string& profile)
{
    if (code != ReplyCode::Success) {
        const char* text = code == HasAnotherAccount ? "1522" : code == BelongsToAnother ? "1525" : texts::DidNotWork;
        scene.showTextTipByErrorCode(TextHelper::translateEntryById(text), GameErrorCode::BindSocialAccount, code);
        // An account that belongs to another player is signed out, so that a different one can be
        // tried. Other refusals leave it signed in.
        if (code == BelongsToAnother) SocialManager::getInstance()->logoutFacebookAccount();
        return false;
    }
    SocialManager::getInstance()->onBindFacebookAccountSuccess(id, profile);
    PlayerData& player = GameManager::getInstance()->playerData;
    player.fbId = id;
    player.fbName = nameIn(profile);
    return true;
}

} // namespace

void bindSocialAccount(PBase& scene, std::function<void(const std::string& id)> onBound)
{
    const std::string id = SocialManager::getInstance()->facebookId();
    const std::string profile = SocialManager::getInstance()->facebookUserInfo();
    // The id and profile are captured by copy, so what gets booked is what was sent, even if the
    // sign-in changes meanwhile.
    LoginHelper::bindFacebookAccount(id, nameIn(profile), scene.whileShown([=, &scene](int code, const Json*) {
        scene.hideCoverLayer();
        if (book(scene, code, id, profile)) onBound(id);
    }));
}
