/*
 * Shows one person at a time: name plates, dressed figure, greeting and room background.
 * showPlayer is the way in and passes the friend to a method for each part, while slideToPlayer
 * wraps it in a movement that hides the change. The figure, the plates and the outfit menu are
 * made at first use and then filled again, but the greeting is built anew each time. shownId_
 * remembers who is up, for the look book button and its page.
 */
#include "Classes/game/friend/FriendScene.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/common/widgets/NaiveRichText.h"
#include "Classes/game/friend/ClothesSetMenu.h"
#include "Classes/game/lookbook/LookBookVisit.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "engine/animation/Action.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr float SlideTime = 0.3f;

// The frame around a greeting of this size.
Size bubbleFor(Size text)
{
    // A text of 100 by 20 gives a height of 75, which counts as one line: the frame is 80 high and
    // 135 wide, raised to 150. A text of 160 by 60 gives 115, so the frame takes the full 189 and
    // grows in height only.
    constexpr float oneLine = 80, narrowest = 150, widest = 189;
    const float height = text.height + 55;
    return height <= oneLine ? Size{std::clamp(text.width + 35, narrowest, widest), oneLine} : Size{widest, height};
}

} // namespace

void FriendScene::showPlayer(const Friend& player)
{
    // The id has to be set first, because refreshLookBookButton reads it to hide the button for
    // the robot.
    shownId_ = player.id;
    refreshLookBookButton();
    initPlayerNameLabel(player);
    initPlayerModel(&player);
    initPlayerGreeting(player);

    auto* room = need<QzSprite>("friends_bg");
    const RoomBgItem* background = ItemDataManager::getInstance()->getRoomBgById(player.background);
    // The picture is loaded only if it differs from the one in place. An unknown background id
    // leaves the present room.
    if (background && background->modelFile != room->getSpriteFileName()) loadRoomBgImage(background, room);
}

void FriendScene::slideToPlayer(Friend* player)
{
    showCoverLayer(false);
    // Half the window and half the figure: with 1000 and 300 that is 650, enough to take a centred
    // figure just out of sight. The same distance back brings it to where it began, as showPlayer
    // does not move an existing figure.
    const Vec2 away{m_winSize.width / 2 + model_->contentSize().width / 2, 0};
    model_->runAction(act::sequence({act::moveBy(SlideTime, away * -1),
                                     act::call([this, held = Ref<Friend>(player)] { showPlayer(*held); }),
                                     act::moveBy(SlideTime, away), act::call([this] { hideCoverLayer(); })}));
}

// --- name, figure and greeting ---

void FriendScene::initPlayerNameLabel(const Friend& player)
{
    LabelScale9Layer* name = namePlate("game_name");
    name->setLabelText(player.nickname);
    name->setVisible(!player.nickname.empty());
    LabelScale9Layer* social = namePlate("social_name");
    social->setLabelText(player.socialNickname);
    social->setVisible(menu_ == MenuStatus::SocialFriends && !player.socialNickname.empty());
}

// It grows with its text, in the place of a picture of the layout.
LabelScale9Layer* FriendScene::namePlate(const std::string& name)
{
    auto* picture = need<QzSprite>(name + "_bg");
    // The plate is kept as the picture's user object, so later calls find it and do not put a
    // second one on top.
    if (auto* plate = picture->userObjectAs<LabelScale9Layer>()) return plate;
    auto* plate = LabelScale9Layer::create(picture->getSpriteFileName(), "",
                                           UILabelHelper::getLabelFontId(need<QzLayer>(name + "_label")), {20, 0});
    plate->setMinSizeBySelfBgSprite();
    copyNodeTransform(plate, picture);
    plate->useAnchor(picture->anchor());
    picture->parent()->addChild(plate);
    picture->setUserObject(plate);
    return plate;
}

void FriendScene::initPlayerModel(const Friend* player)
{
    if (!model_) {
        auto* place = need<QzLayer>("model_layer");
        model_ = RoomModel::create();
        model_->useAnchor(place->anchor());
        model_->setPosition(place->position());
        place->parent()->addChild(model_, place->zOrder());
    }
    // Without a player, or with one who has no clothes on record, the figure wears the default
    // set.
    const bool isDressed = player && !player->clothes.clothesMap().empty();
    model_->loadClothesSet(isDressed ? player->clothes : ClothesSet::getDefaultSet(0, 0, 0, 0), true, true);
}

void FriendScene::initPlayerGreeting(const Friend& player)
{
    // The player's own greeting stays hidden until the greeting layer has been opened to her;
    // friends' greetings do not depend on that.
    const bool isSilent = player.id == Friend::PlayerId && !DataManager::getInstance()->isOpenGreetLayer();
    setShown("greeting_layer", !isSilent && !player.greeting.empty());
    if (isSilent || player.greeting.empty()) return;

    auto* place = need<QzLayer>("long_text_label");
    const float line = place->contentSize().width;
    if (greeting_) greeting_->removeFromParent();
    // The greeting is a player's own text, so it is escaped before it is read as rich text.
    greeting_ = RichTextHelper::createNaiveRichTextWithConfig(
        markup::escape(player.greeting), UILabelHelper::getLabelFontId(place), static_cast<int>(line), false);
    greeting_->useAnchor(0.5f, 0.5f);
    place->parent()->addChild(greeting_, place->zOrder());

    // The frame hangs by its upper right corner, and has its tail below the text.
    auto* frame = need<QzSpriteImageView>("long_frame_image");
    const Size text = greeting_->getActualSize(), bubble = bubbleFor(text);
    frame->setContentSize(bubble);
    // From the corner, half the bubble leads to its middle, and 10 more upwards leaves room for
    // the tail. The last term evens out the unused part of the line: with a line of 160 and a text
    // of 100, the label moves 30 to the right.
    greeting_->setPosition(frame->x() - bubble.width / 2 + (line - text.width) / 2,
                           frame->y() - bubble.height / 2 + 10);
}

// --- more about her ---

void FriendScene::refreshLookBookButton()
{
    setShown("lookbook_button", FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::LookBook) &&
                                    shownId_ != Friend::RobotId && menu_ != MenuStatus::OutfitDetail);
}

void FriendScene::onLookBookBtnEvent()
{
    playButtonEffect();
    LookBookVisit::openPageOf(this, shownId_);
}

void FriendScene::onDetailButtonClick()
{
    if (menu_ == MenuStatus::None) return;
    playButtonEffect();
    // The menu is made once and later only gets the outfit the figure wears now. If it cannot be
    // created, the scene stays in the menu it was in.
    if (outfitMenu_) {
        outfitMenu_->loadClothesSet(model_->outfit());
    } else {
        outfitMenu_ = ClothesSetMenu::create("game/json/UI/System/dressup/UI_Dressup_002.json", model_->outfit(), this);
        if (!outfitMenu_) return;
        outfitMenu_->setPosition(m_sceneJson->toNode({m_winSize.width / 2, m_winSize.height / 2}));
        // One step above the content layer, so that the menu covers it.
        m_sceneJson->addChild(outfitMenu_, need<QzLayer>("content_layer")->zOrder() + 1);
    }
    showMenu(MenuStatus::OutfitDetail, true);
    AppsflyerHelper::trackEvent("friendlook");
}
