/*
 * Builds what a result scene shows whatever its manner of presentation: title, buttons, the
 * dressed figure and the moving lights. init copies the record before anything else, because
 * title, buttons and figure all read result_, and it loads the layout before nodes are looked up
 * by name. The other half answers questions about the score: theme picks whose parameters count,
 * parameters gives the bars their names, and layerCount and layersOf turn points into filled
 * layers. Makeover and world boss have their own branch wherever they differ from a plain level.
 */
#include "Classes/game/scene/rating/RatingBase.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/rating/Experience.h"
#include "Classes/game/scene/rating/RatingComment.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "events/ActivityHelper.h"
#include "events/TransformationActivityModel.h"
#include "events/teams/WorldBossModel.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSkeletonAnimation.h"

namespace {

constexpr char NoLevelTitle[] = "Duriv'i Roraro";
// Points for one full layer: 30000 as a rule, 10000 for the single layer of a failure.
constexpr int MostLayers = 3, LayerPoints = 30000, FailedLayerPoints = 10000;

// Begins by dimming, so a node should start at full opacity. One round takes twice the duration.
Action* fadeBetween(float duration, uint8_t low)
{
    return act::repeatForever(act::sequence({act::fadeTo(duration, low), act::fadeTo(duration, 255)}));
}

// The second turn undoes the first, so the node is back at its starting angle every two seconds
// and doesn't drift.
Action* swing(float degrees)
{
    return act::repeatForever(act::sequence({act::rotateBy(1, degrees), act::rotateBy(1, -degrees)}));
}

Action* sweep() { return act::repeatForever(act::sequence({act::moveBy(1, {-200, 0}), act::moveBy(1, {200, 0})})); }

} // namespace

bool RatingBase::init(const LevelResultRecord& result, const std::string& layout)
{
    if (!PBase::init()) return false;
    result_ = result;
    initSceneJson(layout);
    // Title to the top, sharing and help to the left, the retry button to the right.
    keepToEdges(
        {{"title_layer", {0, 1}}, {"share_button_layer", {-1, 0}}, {"common_help", {-1, 0}}, {"button_10100", {1, 0}}});
    if (const std::string text = title(); !text.empty()) write("title_label", text);
    initButtons();
    initModel();
    return true;
}

void RatingBase::keepToEdges(std::initializer_list<std::pair<const char*, Vec2>> nodes)
{
    // Each side gets half of the extra room: on a screen 100 wider than the design, {-1, 0} moves
    // a node by -50. The top margin is taken off only for nodes that follow the upper edge.
    const float higher = roomBeyondDesign().height / 2, wider = roomBeyondDesign().width / 2;
    for (const auto& [name, edge] : nodes)
        shift(need<Node>(name), {edge.x * wider, edge.y * higher - (edge.y > 0 ? m_marginTop : 0)});
}

bool RatingBase::isMakeover() const { return result_.eventType == static_cast<int>(ActivityType::Transformation); }

bool RatingBase::isWorldBoss() const { return TaskConfigHelper::isWorldBossTask(result_.levelId); }

std::string RatingBase::title() const
{
    if (isMakeover()) return TextHelper::translateEntryById("2756");
    if (isWorldBoss()) {
        const auto* boss = WorldBossModel::getInstance()->findBoss(result_.levelId);
        // A boss that isn't found gives an empty title, and init then leaves the label as the
        // layout has it.
        return boss ? boss->bossTemplate().Name : "";
    }
    return result_.levelId > 0 ? TaskConfigHelper::getTaskFullName(result_.levelId) : NoLevelTitle;
}

void RatingBase::initButtons()
{
    retryButton_ = putButton(10100, [this] { onRetryButtonClick(); });
    // Made in every case and merely hidden here, since the sharing code uses retryButton_ without
    // asking whether it exists.
    retryButton_->setVisible(!isMakeover() && !isWorldBoss());
    onTap("common_help", [] {
        if (QzUtils::canClick("ktplay_button", 1000)) openCommunityURL();
    });
    need<QzSprite>("common_help")->setVisible(hasCommunityURL());
    onTap("share_button", [this] { onShareButtonClick(); });
}

bool RatingBase::writeComment(ScoreRank rank)
{
    // A copy, so that a caller can ask for the words of another rank while the record keeps its
    // own. The reason for a failure comes along with it.
    DressUpScore score = result_.score;
    score.rank = rank;
    const RatingComment comment = RatingComment::of(result_.levelId, score);
    // Bubble and speaker go together: without a text neither is shown.
    for (const char* name : {"rating_comment", "rating_pet"}) need<QzSprite>(name)->setVisible(!comment.text.empty());
    if (comment.text.empty()) return false;
    UILabelHelper::reloadWrappedLabel(need<QzLayer>("comment_area"), comment.text);
    need<QzSprite>("rating_pet")->loadSpriteTexture(comment.picture);
    return true;
}

std::vector<ItemCount> RatingBase::earnedItems() const
{
    std::vector<ItemCount> items;
    for (const EarnedItem& item : result_.rewardItems) items.push_back({item.itemId, item.count});
    return items;
}

Experience* RatingBase::createLevelUp()
{
    // The gain is already part of what she owns, so it is taken off again: 1200 owned after a gain
    // of 200 opens the popup at 1000.
    const int experience = owned(ItemId::Experience);
    Experience* popup = Experience::create(experience - result_.expGained);
    if (popup) addChild(popup, Experience::ZOrder);
    return popup;
}

// --- the stage ---

QzSkeletonAnimation* RatingBase::effectAt(Node* place, int zOrder)
{
    auto* effect = QzSkeletonAnimation::createWithFile("game/skeleton/JieSuanNew/JieSuan");
    if (!effect) return nullptr;
    effect->setPosition(place->position());
    effect->setVisible(false);
    // A sibling of the node, so that the copied position means the same spot.
    place->parent()->addChild(effect, zOrder);
    return effect;
}

void RatingBase::initModel()
{
    // Only a placeholder: the figure takes over its anchor, position and order, and the layer
    // itself stays hidden.
    auto* place = need<QzLayer>("model_layer");
    place->setVisible(false);
    model_ = RoomModel::create();
    model_->loadClothesSet(result_.outfit, true, true);
    model_->useAnchor(place->anchor());
    model_->setPosition(place->position());
    sceneJson()->addChild(model_, place->zOrder());

    // Its order is one lower than the figure's. Without the skeleton the figure simply stands
    // there without a shine.
    QzSkeletonAnimation* shine = effectAt(place, place->zOrder() - 1);
    if (!shine) return;
    shine->setY(shine->y() - 70);
    shine->setVisible(true);
    shine->setToSetupPose();
    shine->playAnimation("RenWuTeXiao1", true);
}

void RatingBase::onEntered()
{
    PBase::onEntered();
    playBackgroundLightEffect();
    AudioHelper::getInstance()->playGameEffect("Common:rating_enter");
}

void RatingBase::playBackgroundLightEffect()
{
    const auto light = [this](const char* name) { return need<QzSprite>(name); };
    // The two beams turn in step, 40 degrees apart: the first between -40 and 0, the second
    // between 0 and 40.
    light("light001")->setRotation(-40);
    light("light001")->runAction(swing(40));
    light("light002")->setRotation(0);
    light("light002")->runAction(swing(40));
    // A sweep goes 200 to the left first. Starting 200 further right, this light comes as far as
    // its place in the layout, while light006 starts from its own place and goes beyond it.
    light("light005")->setX(light("light005")->x() + 200);
    light("light005")->runAction(sweep());
    light("light006")->runAction(sweep());
    light("light008")->runAction(fadeBetween(0.5f, 51));
    // Half a second is half a round of the fade, so this light grows brighter while light008 grows
    // dimmer. The endless fade is started from a callback once the delay is over.
    light("light009")->runAction(act::sequence({act::delay(0.5f), act::callWithNode([](Node* node) {
                                                    node->runAction(fadeBetween(0.5f, 78));
                                                })}));
    light("light011")->runAction(fadeBetween(0.25f, 78));
    light("light012")->runAction(fadeBetween(0.25f, 78));
    light("light014")
        ->runAction(act::repeatForever(
            act::sequence({act::fadeOut(0.15f), act::delay(0.15f), act::fadeIn(0.15f), act::delay(0.15f)})));
}

void RatingBase::playGameBgMusic()
{
    if (result_.levelId > 0) AudioHelper::getInstance()->playGameBgMusic("BG:100");
}

// --- the score ---

std::string RatingBase::barName(int bar, const char* part) { return QzUtils::stringAddInt("bar", bar, 3) + part; }

// Makeover and boss are judged by the theme that their event has at present, not by the level in
// the record.
int RatingBase::theme() const
{
    if (isMakeover()) return TransformationActivityModel::getInstance()->curThemes;
    if (!isWorldBoss()) return result_.levelId;
    const auto* boss = WorldBossModel::getInstance()->findBoss(result_.levelId);
    return boss ? boss->curThemesId : 0;
}

std::vector<std::string> RatingBase::parameters() const
{
    std::vector<std::string> names;
    // The five general names stand in only for a plain result without a level. A makeover or boss
    // without a theme gets an empty list, and so no names for bars.
    if (const int level = theme(); level > 0)
        names = TaskConfigHelper::getTaskParameterList(level);
    else if (!isMakeover() && !isWorldBoss())
        for (const char* id : {"2", "3", "6", "8", "10"}) names.push_back(TextHelper::translateEntryById(id));
    // A level may list more parameters than there are bars; those beyond the fifth are dropped.
    if (names.size() > BarCount) names.resize(BarCount);
    return names;
}

int RatingBase::pointsOf(const std::string& parameter) const
{
    // A parameter that the score doesn't mention counts as 0 points.
    const auto points = result_.score.points.find(parameter);
    return points == result_.score.points.end() ? 0 : points->second;
}

// Against the world boss nobody fails.
bool RatingBase::isFailure() const { return result_.score.rank == ScoreRank::F && !isWorldBoss(); }

int RatingBase::layerCount(int points) const
{
    if (isFailure()) return 1;
    // One point is taken off so that a layer filled exactly doesn't open the next: 30000 gives
    // 29999 / 30000 + 1 = 1, and 30001 gives 2. No points still give one layer, and 100000 would
    // give 4 but is held at 3.
    return std::clamp((points - 1) / LayerPoints + 1, 1, MostLayers);
}

float RatingBase::layersOf(int points) const
{
    // Not limited, unlike layerCount: 45000 points are 1.5 layers, 120000 are 4. In a failure 5000
    // points are half a layer.
    return static_cast<float>(points) / (isFailure() ? FailedLayerPoints : LayerPoints);
}

void RatingBase::initEventBonus()
{
    auto* bonus = need<QzLayer>("event_bonus_layer");
    bonus->setVisible(isMakeover());
    if (!isMakeover()) return;
    write("event_bonus_label", TextHelper::fillIn("2599", {{"<count>", std::to_string(result_.score.additions)}}));
    bonus->setOpacity(0);
    // The first open event decides the icon. Without an open event the layout's icon stays; an
    // event that names no picture hides the whole layer.
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::Transformation);
    if (events.empty()) return;
    const std::string& picture = ActivityTemplate::get(events.front()).Para;
    bonus->setVisible(!picture.empty());
    if (!picture.empty())
        need<QzSprite>("event_icon")->loadSpriteTexture("game/ui/common/icon/item_event/" + picture + ".png");
}
