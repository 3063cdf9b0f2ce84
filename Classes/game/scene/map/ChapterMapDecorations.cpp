/*
 * Puts a friend's portrait and name beside the levels, and lets light, leaves and water move over
 * the map. Friends are drawn when listening starts and again at each update event of this chapter.
 * Portrait and plate are found by name on the level's layer and used again, so redrawing doesn't
 * pile them up. The effects are endless actions on sprites of the layout, and those sprites have
 * to exist before an effect starts.
 */
#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/animation/Action.h"
#include "engine/core/Random.h"
#include "engine/nodes/Clipping.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char Head[] = "FRIEND_HEAD_SPR", Name[] = "FRIEND_NAME_LABEL";
constexpr int NameStyle = 1021, LongestName = 6;
constexpr int ParticleZ = 2000, Beams = 6, Dim = 64, Half = 128;

// The robot has an id of its own and isn't looked up in the lists. The result may be null, and
// showFriend then leaves the level as it is.
const Friend* friendOf(const FriendLevelData& record)
{
    const int id = leadingInt(record.playerId);
    FriendManager* friends = FriendManager::instance();
    return id == TaskConfigHelper::robotFriendId ? friends->getRobotFriend()
                                                 : friends->getFriendByIdInGameAndFaceList(id);
}

// On the right of the level, or on its left where the menu's column would cover it.
Vec2 besideLevel(const QzLayer* level, const Node* place)
{
    // Mirrors the place within the level's width. With the level at 600 and the place at 80, 600 +
    // 80 + 34 = 714 is beyond 660, so in a level 100 wide the portrait goes to 100 - 80 = 20.
    constexpr float MenuColumn = 660, HalfPortrait = 34;
    const bool isCovered = level->x() + place->x() + HalfPortrait > MenuColumn;
    return {isCovered ? level->contentSize().width - place->x() : place->x(), place->y()};
}

std::string beamName(int beam) { return "light00" + std::to_string(beam); }

} // namespace

// --- friends ---

void ChapterMap::listenToFriends()
{
    // The listener is set up before the data is asked for, so an answer can't come too early for
    // it. The chapter is part of the event's name, so news of other chapters causes no redraw
    // here.
    listen("99FriendLevelDataUpdate" + std::to_string(chapter_), [this](Event&) { initFriendHeadView(); });
    GameManager* game = GameManager::getInstance();
    // A chapter that was asked for already may have nobody beyond its first level.
    initFriendHeadView();
    if (!game->isHavaFriendLevelData(chapter_ * 100 + 2)) game->scheduleFriendLevelDataUpdate(chapter_);
}

void ChapterMap::initFriendHeadView()
{
    // Stops before the first side level, so side levels show no friends.
    for (int level = 1; level < ChapterConfigHelper::getChapterFirstSideLevel(chapter_); ++level) showFriend(level);
}

void ChapterMap::showFriend(int level)
{
    QzLayer* layer = levelLayer(level);
    auto* head = dynamic_cast<CircleAvatar*>(layer->findByName(Head));
    auto* plate = dynamic_cast<LabelScale9Layer*>(layer->findByName(Name));
    const auto records = GameManager::getInstance()->getMaxLevelFriendByChapter(chapter_ * 100 + level);
    // Hidden and not removed, so a later update can fill the same nodes again.
    if (records.empty()) {
        if (head) head->setVisible(false);
        if (plate) plate->setVisible(false);
        return;
    }
    // Both ends can be drawn, so three records give 0 to 2. The check for empty must stay above,
    // or the range would be 0 to -1. The choice is made anew at each call, so an update may bring
    // another friend.
    const FriendLevelData& record = records[Random::between(0, static_cast<int>(records.size()) - 1)];
    const Friend* shown = friendOf(record);
    if (!shown) return;

    if (head) {
        // A portrait that exists gets new clothes and a new frame but keeps its place and scale,
        // which are set when it is created.
        head->init(shown->clothes, shown->frameId, false, true);
    } else if ((head = CircleAvatar::create(shown->clothes, shown->frameId, true, true))) {
        const auto* place = need<QzLayer>("friends_avatar_layer");
        head->setName(Head);
        head->setPosition(besideLevel(layer, place) + Vec2{0, place->contentSize().height / 2});
        // Fills nine tenths of the place: an avatar 120 wide in a place 60 wide gets 60 / 120 *
        // 0.9 = 0.45.
        head->setScale(place->contentSize().width / head->contentSize().width * 0.9f);
        layer->addChild(head, place->zOrder());
    }

    const std::string name = TextHelper::subLongString(record.getViewName(), LongestName);
    auto* place = need<QzSprite>("friends_name_bg");
    if (plate) {
        plate->setLabelText(name);
    } else if ((plate = LabelScale9Layer::create(place->getSpriteFileName(), name, NameStyle, {5, 0}))) {
        plate->setName(Name);
        plate->useAnchor(place->anchor().x, place->anchor().y);
        plate->setPosition(besideLevel(layer, place));
        plate->setScale(place->scaleX(), place->scaleY());
        plate->setMinSizeBySelfBgSprite();
        layer->addChild(plate, place->zOrder());
    }
    // Either may be null if it couldn't be created, and either may have been hidden while the
    // level had no records.
    if (head) head->setVisible(true);
    if (plate) plate->setVisible(true);
}

// --- weather ---

void ChapterMap::playAllLightEffects()
{
    // A flash starts from this opacity and ends at it, so the first one begins without a jump.
    for (int beam = 1; beam <= Beams; ++beam) need<QzSprite>(beamName(beam))->setOpacity(Dim);
    // Each call starts an endless round of its own, and the three run side by side. In the first
    // round beam 2 comes up every 2.4 seconds, while a flash takes 0.4 + 0.8 + 0.4 + 0.4 = 2
    // seconds, so one is over before the next begins.
    const auto inTurn = [this](std::initializer_list<int> beams, float pause) {
        std::vector<Action*> steps;
        for (const int beam : beams)
            steps.insert(steps.end(), {act::call([this, beam] { playLightEffect(beam); }), act::delay(pause)});
        runAction(act::repeatForever(act::sequence(steps)));
    };
    inTurn({1, 2, 3, 2}, 1.2f);
    inTurn({4, 5}, 1.2f);
    inTurn({4}, 2.4f);
}

// Brightens the beam from 64 over 128 to 255 and back the same way. The motes appear at 128 on the
// way up and are taken away at 128 on the way down, so the dim beam has none.
void ChapterMap::playLightEffect(int beam)
{
    enum Tag { Motes = 1000, SmallMotes = 2000 };
    auto* light = need<QzSprite>(beamName(beam));
    const auto sparkle = [this, light, beam] {
        const Vec2 source{light->contentSize().width * 0.95f, light->contentSize().height * 0.85f};
        playParticle("particles/map003_sun.plist", light, source, ParticleZ, Motes);
        if (beam <= 3) playParticle("particles/map003_sun002.plist", light, source, ParticleZ, SmallMotes);
    };
    const auto settle = [light] {
        // Looked up by tag when the step runs, since beams above 3 have no small motes.
        for (const int tag : {Motes, SmallMotes})
            if (Node* motes = light->childByTag(tag)) motes->removeFromParent();
    };
    light->runAction(act::sequence({act::fadeTo(0.4f, Half), act::call(sparkle), act::fadeTo(0.8f, 255),
                                    act::fadeTo(0.4f, Half), act::call(settle), act::fadeTo(0.4f, Dim)}));
}

void ChapterMap::letLeavesFall()
{
    constexpr float Interval = 9;
    constexpr struct {
        const char* file;
        Vec2 place;
        float delay;
    } gusts[] = {
        {"particles/map003_leaf.plist", {768, 630}, 0},        {"particles/map003_leaf002.plist", {400, 2120}, 1.5f},
        {"particles/map003_leaf002.plist", {450, 2130}, 4.5f}, {"particles/map003_leaf002.plist", {-25, 1200}, 3},
        {"particles/map003_leaf002.plist", {0, 380}, 4.5f},
    };
    // All gusts share the interval of 9, and their own delays keep most of them from starting
    // together.
    for (const auto& gust : gusts)
        repeatPlayParticle(gust.file, sceneJson(), gust.place, gust.delay, Interval, ParticleZ);
}

// A shimmer crosses the map, and is seen wherever the mask leaves it free.
void ChapterMap::playWaterEffect()
{
    constexpr Vec2 from{-666, 664}, to{1412, 1854};
    auto* mask = need<QzSprite>("mask");
    auto* water = need<QzSprite>("water");
    auto* stencil = engine::create<Sprite>(mask->getSpriteFileName());
    // Running actions mean that the water moves already. A second call must stop here, or it would
    // add another clipping node over the map.
    if (!stencil || water->runningActionCount() > 0) return;
    mask->setVisible(false);
    stencil->setAnchor(0, 0);
    stencil->setScale(mask->scaleX(), mask->scaleY());
    auto* sea = engine::create<ClippingNode>(stencil);
    // Inverted, so water is drawn where the mask's picture is clear, with alpha up to 0.05
    // counting as clear.
    sea->setAlphaThreshold(0.05f);
    sea->setInverted(true);
    // The corner of the mask becomes the origin of the sea. The stencil has its anchor in that
    // same corner, so it covers what the hidden mask covered.
    sea->setPosition(sceneJson()->toNode(mask->getContentRectInWorld().origin()));
    sceneJson()->addChild(sea, mask->zOrder() + 1);

    water->moveTo(sea, 100);
    water->setVisible(true);
    // Both ends are given in the map's coordinates, but the water is now a child of the sea. With
    // the sea at (10, 20) the start becomes (-676, 644).
    const Vec2 start = from - sea->position();
    water->setPosition(start);
    // Crosses in 15 seconds, jumps back in no time and rests for 2, so a round takes 17 seconds.
    water->runAction(act::repeatForever(
        act::sequence({act::moveTo(15, to - sea->position()), act::moveTo(0, start), act::delay(2)})));
}
