/*
 * Fills the player's part of the settings scene and runs the changes of looks and nickname. Values
 * come from GameManager's player data whenever they are shown, so after a change the callbacks
 * just write them again. A new nickname goes from the account dialog through a check of the text
 * and of the price to a confirmation, and only then to profile::changeNickname(). New looks go
 * straight from their dialog to profile::changeLooks().
 */
#include "Classes/game/scene/settings/GameSettings.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/scene/settings/AccountSettingDialog.h"
#include "Classes/game/scene/settings/AvatarFrameSettingDialog.h"
#include "Classes/game/scene/title/DefaultAvatarDialog.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/settings/Profile.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int FreeNamePopup = 1108, PaidNamePopup = 1109;
constexpr int ShortageZ = 2700, ConfirmationZ = 3100;

const PlayerData& player() { return GameManager::getInstance()->playerData; }

} // namespace

void GameSettings::initUserInfoLayer()
{
    showProfile();
    showExperience();
    write("id_label", std::to_string(player().userCode));

    onButton("change_bg", [this] { onAvatarClick(); });
    onButton("frame_bg", [] {
        playButtonEffect();
        AvatarFrameSettingDialog::showView();
    });
    onButton("rename_button", [this] {
        if (onLockFunctionButtonClick(features::Renaming)) showNicknameDialog();
    });
    onButton("id_button", [this] {
        playButtonEffect();
        if (QzUtils::captureScreen(this, true)) QzUtils::saveLastScreenShotToSystemAlbum("Wardrobia", true);
    });
    onButton("skin_button", [this] { showSkinDialog(); });
}

void GameSettings::showProfile()
{
    initUserAvatar();
    write("name_label", player().name);
    const int skin = player().getSkin();
    // Skins other than 1 and 2 share the third text.
    write("skin_label", TextHelper::translateEntryById(skin == 1 ? "1607" : skin == 2 ? "1608" : "1609"));
}

void GameSettings::initUserAvatar()
{
    if (avatar_) {
        // showProfile() runs again after a change of looks. The avatar is then filled anew, which
        // keeps its place and click handler and avoids adding a second one.
        avatar_->init(player().getClothesSet(), player().frameId, true, true);
        return;
    }
    avatar_ = CircleAvatar::create(player().getClothesSet(), player().frameId, true, true);
    auto* place = need<QzLayer>("avatar_layer");
    avatar_->setName("avatar");
    // Fits the avatar to the placeholder's width: 120 over 200 gives a scale of 0.6.
    avatar_->setScale(place->contentSize().width / avatar_->contentSize().width);
    avatar_->setPosition(place->position());
    place->parent()->addChild(avatar_, place->zOrder() + 1);
    avatar_->setOnClick([this](Node*, QzTouchEvent&) { onAvatarClick(); });
    avatar_->noClickMoveEffect();
}

void GameSettings::showExperience()
{
    const int level = owned(ItemId::PlayerLevel), needed = ExpConfigHelper::getLevelUpExp(level);
    // Experience is a running total, so what the earlier levels took is subtracted. With 1250 in
    // total, 1000 before this level and 300 needed, the bar shows 250 of 300. The cap keeps a
    // surplus from overfilling it.
    const int reached = std::min(needed, owned(ItemId::Experience) - ExpConfigHelper::totalExpToLastLevel(level));
    write("level_label", TextHelper::translateEntryById("500012") + std::to_string(level));
    write("exp_label", outOf(reached, needed));
    // The table's size is taken as the highest level, so the table needs one row per level.
    need<Node>("max_layer")->setVisible(reached == needed && level == static_cast<int>(ExplvTemplate::all().size()));
    showProgress(need<QzSprite>("exp_progress"), reached, needed);
}

void GameSettings::onAvatarClick()
{
    playButtonEffect();
    openScene(GameNumber::FreeDressRoom);
}

void GameSettings::showSkinDialog()
{
    const Looks present{.skin = player().getSkin(),
                        .hair = player().getHair(),
                        .makeup = player().getMakeup(),
                        .dress = player().getDress()};
    const auto choose = [this, present](const Looks& looks) {
        const auto [skin, hair, makeup, dress] = looks;
        // Choosing the looks already worn sends no change and isn't tracked.
        if (skin == present.skin && hair == present.hair && makeup == present.makeup && dress == present.dress) return;
        // The order differs here: changeLooks() takes makeup before hair, while Looks has hair
        // before makeup.
        profile::changeLooks(skin, makeup, hair, dress, whileShown([this] { showProfile(); }));
        BrightmereHelper::trackSingleEvent("adjustRole", {"2", "2", std::to_string(makeup), std::to_string(skin),
                                                          std::to_string(hair), std::to_string(dress)});
    };
    TipDialog* dialog = createDefaultAvatarDialog(present, this, choose);
    if (!dialog) return;
    dialog->show(this);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    BrightmereHelper::trackSingleEvent("adjustRole", {"1", "2"});
}

void GameSettings::showNicknameDialog()
{
    accountDialog_ = AccountSettingDialog::askForNickname(this, player().name,
                                                          [this](const std::string& name) { onNicknameTyped(name); });
}

void GameSettings::onNicknameTyped(const std::string& name)
{
    // Null means that the name is acceptable. Otherwise the account dialog isn't closed, so the
    // player can type another one.
    if (const char* objection = profile::objectionTo(name)) return tell(objection);
    const int price = profile::nicknamePrice();
    // With enough diamonds the account dialog stays open during the confirmation and closes once
    // the name has changed. With too few, the shortage is shown and the dialog closes right away.
    if (affordOrShowShortage(this, ItemId::Diamonds, price, ShortageZ))
        return showNicknameConfirmDialog(name, price == 0);
    closeAccountDialog();
}

void GameSettings::showNicknameConfirmDialog(const std::string& name, bool free)
{
    // The popup closes as soon as the request is made. The name label, the message and the closing
    // of the account dialog wait for the callback.
    const auto confirm = [this, name](TipDialog* popup) {
        playButtonEffect();
        profile::changeNickname(name, whileShown([this] {
                                    write("name_label", player().name);
                                    tell("1533");
                                    closeAccountDialog();
                                }));
        popup->closeAndPlayCloseEffect();
    };
    PopupDialog* popup =
        CommonGameDialog::createCommonTipsDialog(free ? FreeNamePopup : PaidNamePopup, this, {}, confirm);
    if (!popup) return;
    // The name is the player's own text, so it is escaped to keep it from being read as markup.
    popup->fillIn({{"<name>", markup::escape(name)}});
    popup->show(this, ConfirmationZ);
}
