#include "Classes/game/scene/rating/RatingNewScene.h"

#include "Classes/common/Pending.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/rating/RatingComment.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSkeletonAnimation.h"

namespace {

constexpr char GuideName[] = "RatingNewScene";
constexpr char NoLevelTitle[] = "Duriv'i Roraro";

Action* fadeBetween(float duration, uint8_t low)
{
    return act::repeatForever(act::sequence({act::fadeTo(duration, low), act::fadeTo(duration, 255)}));
}

Action* swing(float degrees)
{
    return act::repeatForever(act::sequence({act::rotateBy(1, degrees), act::rotateBy(1, -degrees)}));
}

Action* sweep() { return act::repeatForever(act::sequence({act::moveBy(1, {-200, 0}), act::moveBy(1, {200, 0})})); }

} // namespace

PBase* createRatingNewScene(SceneEnterCommand* command)
{
    const auto* rating = commandAs<RatingNewCommand>(command);
    return rating && rating->result ? engine::create<RatingNewScene>(*rating->result) : nullptr;
}

bool RatingNewScene::init(const LevelResultRecord& result)
{
    if (!PBase::init()) return false;
    result_ = result;
    initSceneJson("game/json/UI/System/rating/rating_count.json");
    initModel();
    initScoreDetail();
    return true;
}

void RatingNewScene::initSceneJson(const std::string& path)
{
    PBase::initSceneJson(path);
    adaptOnResolution();
    QzBase* mask = onTap("rating_bg", [this] { onMaskLayerClick(); });
    mask->noClickMoveEffect();
    mask->setCustomizeTouchRect(m_visibleRect, false);
    write("title_label", title());
    initButtons();
    initComment();
}

bool RatingNewScene::isWorldBoss() const { return TaskConfigHelper::isWorldBossTask(result_.levelId); }

std::string RatingNewScene::title() const
{
    if (isMakeover()) return TextHelper::translateEntryById("2756");
    return result_.levelId > 0 ? TaskConfigHelper::getTaskFullName(result_.levelId) : NoLevelTitle;
}

// The title goes to the upper edge, who comments to the lower one, scores and buttons to the sides.
void RatingNewScene::adaptOnResolution()
{
    const float higher = (m_visibleSize.height - 1363) / 2, wider = (m_visibleSize.width - 768) / 2;
    const auto move = [this](const char* name, float x, float y) {
        auto* node = need<Node>(name);
        node->setPosition(node->position() + Vec2{x, y});
    };
    move("title_layer", 0, higher - m_marginTop);
    for (const char* name : {"rating_comment", "rating_pet"}) move(name, 0, -higher);
    for (const char* name : {"share_button_layer", "common_help"}) move(name, -wider, 0);
    for (const char* name : {"button_10100", "rating001"}) move(name, wider, 0);
}

void RatingNewScene::initButtons()
{
    retryButton_ = putButton(10100, [this] { onRetryButtonClick(); });
    retryButton_->setVisible(!isMakeover() && !isWorldBoss());
    onTap("common_help", [] {
        if (QzUtils::canClick("ktplay_button", 1000)) openCommunityURL();
    });
    need<QzSprite>("common_help")->setVisible(hasCommunityURL());
    onTap("share_button", [this] { onShareButtonClick(); });

    // Nobody shall leave by a button that can't be seen yet.
    auto* buttons = need<QzLayer>("rating002");
    buttons->setOpacity(0);
    buttons->setVisible(false);
}

void RatingNewScene::initComment()
{
    const RatingComment comment = RatingComment::of(result_.levelId, result_.score);
    need<QzSprite>("rating_comment")->setVisible(!comment.text.empty());
    if (comment.text.empty()) return need<QzSprite>("rating_pet")->setVisible(false);
    UILabelHelper::reloadWrappedLabel(need<QzLayer>("comment_area"), comment.text);
    need<QzSprite>("rating_pet")->loadSpriteTexture(comment.picture, false);
}

void RatingNewScene::initModel()
{
    auto* place = need<QzLayer>("model_layer");
    place->setVisible(false);
    model_ = RoomModel::create();
    model_->loadClothesSet(result_.outfit, true, true);
    model_->useAnchor(place->anchor());
    model_->setPosition(place->position());
    sceneJson()->addChild(model_, place->zOrder());

    auto* shine = QzSkeletonAnimation::createWithFile("game/skeleton/JieSuanNew/JieSuan");
    if (!shine) return;
    shine->setPosition(place->position() - Vec2{0, 70});
    place->parent()->addChild(shine, place->zOrder() - 1);
    shine->setToSetupPose();
    shine->playAnimation("RenWuTeXiao1", true);
}

void RatingNewScene::playBackgroundLightEffect()
{
    const auto light = [this](const char* name) { return need<QzSprite>(name); };
    light("light001")->setRotation(-40);
    light("light001")->runAction(swing(40));
    light("light002")->setRotation(0);
    light("light002")->runAction(swing(40));
    light("light005")->setX(light("light005")->x() + 200);
    light("light005")->runAction(sweep());
    light("light006")->runAction(sweep());
    light("light008")->runAction(fadeBetween(0.5f, 51));
    light("light009")->runAction(act::sequence({act::delay(0.5f), act::callWithNode([](Node* node) {
                                                    node->runAction(fadeBetween(0.5f, 78));
                                                })}));
    light("light011")->runAction(fadeBetween(0.25f, 78));
    light("light012")->runAction(fadeBetween(0.25f, 78));
    light("light014")
        ->runAction(act::repeatForever(
            act::sequence({act::fadeOut(0.15f), act::delay(0.15f), act::fadeIn(0.15f), act::delay(0.15f)})));
}

void RatingNewScene::playGameBgMusic()
{
    if (result_.levelId > 0) AudioHelper::getInstance()->playGameBgMusic("BG:100");
}

void RatingNewScene::onEntered()
{
    PBase::onEntered();
    playBackgroundLightEffect();
    AudioHelper::getInstance()->playGameEffect("Common:rating_enter");
    showScore(true);
    letCommentAppear();
}

// Whoever comments has seen the stars first, and jumps for joy at three.
void RatingNewScene::letCommentAppear()
{
    constexpr float afterStars = 0.9f;
    auto* bubble = need<QzSprite>("rating_comment");
    QzUtils::setNodeAnchorPoint(bubble, {0.1f, 0});
    bubble->setScale(0.01f);
    bubble->runAction(act::sequence({act::delay(afterStars), act::ease(act::scaleTo(0.35f, 1), Easing::BackOut)}));
    const unsigned hops = result_.score.rank == ScoreRank::S ? 3 : 1;
    Action* hop = act::sequence({act::ease(act::moveBy(0.14f, {0, 26}), Easing::SineOut),
                                 act::ease(act::moveBy(0.14f, {0, -26}), Easing::SineIn)});
    need<QzSprite>("rating_pet")->runAction(act::sequence({act::delay(afterStars), act::repeat(hop, hops)}));
}

void RatingNewScene::onLeave()
{
    pending::hideGuideTarget(GuideName);
    PBase::onLeave();
}

void RatingNewScene::onMaskLayerClick()
{
    switch (stage_) {
    case ShowsScore:
        return showScore(false);
    case ShowsRewards:
        return showBtn();
    case ShowsButtons:
        return;
    case Done:
        need<QzSprite>("rating_bg")->setEnabled(false, true);
        return onBackgroundClick();
    }
}
