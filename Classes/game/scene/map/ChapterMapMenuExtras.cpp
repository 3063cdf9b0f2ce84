/*
 * Runs the extras of the menu: the bubbles that offer a reward for a video, the finger at the free
 * spin, the community links and the pictures of a special season. Tables at the top tie node names
 * to offers, link functions and pictures, and the methods walk through them. The bubbles'
 * visibility is recomputed by a timer, while the links open and close from positions saved when
 * the menu was built.
 */
#include "Classes/game/scene/map/ChapterMapMenu.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/RewardVideo.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/animation/Action.h"
#include "events/ActivityModel.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

// The number of its offer is also the key of its video.
struct Bubble {
    const char* layer;
    int offer;

    bool isReady() const { return QzUtils::isGetFreeRewardVideoReady(std::to_string(offer)); }
};
constexpr Bubble Bubbles[] = {
    {"getfree_gold_layer", 207}, {"getfree_stamina_layer", 201}, {"getfree_diamond_layer", 210}};

constexpr std::pair<const char*, void (*)()> Links[] = {{"facebook_button", PBase::openFaceBookURL},
                                                        {"discord_button", PBase::openDiscordURL},
                                                        {"bbs_button", PBase::openCommunityURL}};

constexpr std::pair<const char*, const char*> SeasonPictures[] = {
    {"achievement_button", "achievement"},
    {"shop_button", "boutique"},
    {"closet_button", "closet"},
    {"community_button", "community"},
    {"activity_button", "Competition"},
    {"studio_button", "design"},
    {"design_guide_button", "design_guide"},
    {"dyeing_button", "dyeing"},
    {"event_map_button", "event_map"},
    {"exchange_button", "exchange"},
    {"fitting_button", "fitting"},
    {"free_spin_button", "free_spin"},
    {"friend_button", "friends"},
    {"lookbook_button", "lookbook"},
    {"lottery_button", "lottery"},
    {"outfit_button", "outfits"},
    {"package_button", "package"},
    {"return_button", "return"},
    {"special_offer_button", "specialOffer"},
    {"survey_button", "survey"},
    {"task_button", "task"},
    {"update_button", "upgrade"},
    {"bottom_bg", "bottom_bg"},
    {"daily_goal_button", "dailyGoal"},
    {"First_recharge_button", "first_recharge"},
    {"limit_task_button", "limit_task"},
    {"time_reward_button", "timereward"},
};

} // namespace

// --- rewards for a video ---

void ChapterMapMenu::initGetFreeLayer()
{
    for (const Bubble& bubble : Bubbles) {
        auto* layer = need<QzLayer>(bubble.layer);
        layer->runAction(shake(0.5f));
        // The callback keeps a reference to the bubble. That holds because Bubbles lives as long
        // as the program, unlike a local table.
        onTap(bubble.layer, [this, layer, &bubble] {
            const std::string source = std::to_string(bubble.offer);
            playButtonEffect();
            BrightmereHelper::trackSingleEvent("ads", {"0", "1", source, "", ""});
            // Asked again at the tap, because the bubble's visibility may be up to five seconds
            // old.
            if (!bubble.isReady()) return;
            IapManager::s_lastGetFreeIapId = bubble.offer;
            playRewardVideo(map_, source, source);
            // Hidden at once rather than at the next tick. onGetFreeUpdate brings it back if the
            // offer still has free turns and a video is ready.
            layer->setVisible(false);
        })->noClickMoveEffect();
    }
}

void ChapterMapMenu::onGetFreeUpdate()
{
    // A bubble needs all three: the feature unlocked, free turns left for its offer, and a video
    // ready to play.
    const bool isOpen = FunctionConfigHelper::isFunctionUnlocked(features::FreeRewards);
    for (const Bubble& bubble : Bubbles)
        need<Node>(bubble.layer)
            ->setVisible(isOpen && IapCooldownManager::getInstance()->getIapFreeTimes(bubble.offer) > 0 &&
                         bubble.isReady());
}

// Once a day, until she has been at the wheel.
void ChapterMapMenu::pointAtFreeSpin()
{
    auto* layer = need<QzLayer>("free_spin_layer");
    // The search by name keeps a second finger from being added when the menu is entered again.
    if (map_->guideCommand() || !layer->isVisible() || layer->findByName("free_spin_finger") ||
        ScheduleManager::getServerTime() < DataManager::getInstance()->getNextRefreshFreeSpinTipsTime())
        return;
    const auto* button = need<QzSprite>("free_spin_button");
    auto* finger = engine::create<Sprite>("game/ui/system/guide/guide_finger.png");
    finger->setName("free_spin_finger");
    // The anchor lies near the picture's upper left corner, so the position set below is that of
    // this point, not of the middle.
    finger->setAnchor(0.15f, 0.95f);
    finger->setScale(0.7f);
    finger->setPosition(button->position() + Vec2{20, -20});
    // The two moves cancel out, so the finger comes back to the same spot after each second.
    finger->runAction(act::repeatForever(act::sequence({act::moveBy(0.5f, {20, -20}), act::moveBy(0.5f, {-20, 20})})));
    // Guides and hints may come and go at any time, and have a finger of their own.
    const auto giveWay = [this, finger](float) {
        const GuideModel* guides = GuideModel::getInstance();
        finger->setVisible(!guides->isRunning() && !guides->weakView && !map_->guideLayer());
    };
    // Run once before the finger is added, so that it does not flash up over a running guide.
    // After that it is checked in each frame by the finger's own schedule, which therefore never
    // outlives the finger it holds.
    giveWay(0);
    finger->schedule("giveWay", giveWay, 0);
    layer->addChild(finger, button->zOrder() + 10);
    layer->setZOrder(100); // it reaches over the next button
}

// --- the community ---

void ChapterMapMenu::initKTPlayButton()
{
    for (const auto& [name, open] : Links) {
        need<QzSprite>(name)->setVisible(false);
        // The place from the layout is kept as the goal for unfolding, since folding moves the
        // link away from it.
        need<QzSprite>(name)->saveCurrentPosition();
        onTap(name, [open = open] {
            if (QzUtils::canClick("CommunityButton", 500)) open();
        })->noClickMoveEffect();
    }
}

void ChapterMapMenu::onKTPlayButtonClick()
{
    constexpr float FoldTime = 0.3f;
    const Size button = need<Node>("community_button")->contentSize();
    const Vec2 middle{button.width / 2, button.height / 2};
    // The first link speaks for all, as they open and close together. While folding they stay
    // visible to the end, so a tap in that time starts the folding anew from where they are.
    const bool areOut = need<Node>(Links[0].first)->isVisible();
    for (const auto& [name, open] : Links) {
        auto* link = need<QzSprite>(name);
        // A move still under way would pull against the new one, and its act::hide could hide a
        // link that is about to unfold.
        link->stopAllActions();
        if (areOut) {
            link->runAction(act::sequence({act::ease(act::moveTo(FoldTime, middle), Easing::BackIn), act::hide()}));
            continue;
        }
        link->setVisible(true);
        link->setOpacity(0);
        link->setPosition(middle);
        link->runAction(act::group(
            {act::ease(act::moveTo(FoldTime, link->getSavedPosition()), Easing::BackOut), act::fadeIn(0.1f)}));
    }
}

// --- the special season ---

void ChapterMapMenu::setActivityIcon()
{
    // Outside the season the pictures from the layout stay as they are.
    if (!ActivityModel::isInSpecialActivity()) return;
    // Set before the loop, because bottom_bg is in the table too and must not take on the size of
    // its new picture.
    need<QzSpriteImageView>("bottom_bg")->keepContentSize(true);
    // The pair of shop_button and "boutique", for example, loads boutique_h.png from the season's
    // folder.
    for (const auto& [node, picture] : SeasonPictures)
        need<QzSprite>(node)->loadSpriteTexture(std::string("game/ui/common/button/halloween/") + picture + "_h.png");
}
