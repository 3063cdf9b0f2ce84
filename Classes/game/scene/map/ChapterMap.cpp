/*
 * Builds the scene for one chapter, lets the player drag its map and brings the level that matters
 * now into view. init needs its order: the layout comes first, then the menu, whose bar counts in
 * the drag range, then the dragging, and the focus last. Drags and jumps to a level both end at a
 * place given by offTheEdge. What belongs to being on stage, such as listeners, fading in and
 * decorations, starts in onEnter and onEntered.
 */
#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr int MenuZ = 1100, SunnyChapter = 2;
// A drag that ends this near to the edge of the map glides back, at so many points a second.
constexpr float EdgeRoom = 20, GlideSpeed = 100;
constexpr float SideRoom = 100; // beside a level's middle

} // namespace

PBase* createChapterMap(SceneEnterCommand* command)
{
    return engine::create<ChapterMap>(commandAs<ChapterMapCommand>(command)->chapter);
}

void preloadChapterMap(SceneEnterCommand* command)
{
    const int chapter = commandAs<ChapterMapCommand>(command)->chapter;
    // The same file that init loads, requested ahead of the scene.
    QzLayerJsonPreload::getInstance()->asyncPreload(ChapterConfigHelper::getChapterJsonFilename(chapter));
}

bool ChapterMap::init(int chapter)
{
    if (!PBase::init()) return false;
    chapter_ = chapter;
    taskCount_ = ChapterConfigHelper::getChapterTaskCount(chapter);
    initSceneJson(ChapterConfigHelper::getChapterJsonFilename(chapter));
    if (!sceneJson()) return false; // there is no such chapter
    menu_ = engine::create<ChapterMapMenu>(this);
    menu_->setPosition(m_winSize.width / 2, m_winSize.height / 2);
    addChild(menu_, MenuZ);
    // Sets the range that offTheEdge reads, so it has to come before focusFirstLevel.
    initDragging();
    focusFirstLevel();
    return true;
}

void ChapterMap::initSceneJson(const std::string& path)
{
    PBase::initSceneJson(path);
    // init sets chapter_ and taskCount_ before it calls this, so the level buttons can rely on
    // them.
    if (sceneJson()) initLevelButtonStatus();
}

// --- dragging ---

void ChapterMap::initDragging()
{
    QzLayerJson* layout = sceneJson();
    const Size map = need<QzSprite>("map")->contentSize();
    // The picture stands in the middle of the layout, its lower edge on the layout's, and always fills the screen;
    // below the menu's bar it needn't.
    const float halfWidth = std::max(0.f, (map.width - m_visibleSize.width) / 2);
    const float middle = m_winSize.width / 2, layoutHeight = layout->contentSize().height;
    const float highest = layoutHeight / 2 + menu_->bottomBarHeight();
    // The layout is placed by its middle. With a screen 1000 high, a map of 1400, a layout of 1000
    // and a bar of 100, y runs from 100, where the map's top meets the screen's, to 600, where its
    // lower edge lies on the bar. The minimum keeps the range from turning negative for a low map.
    const float lowest = std::min(highest, m_visibleSize.height - map.height + layoutHeight / 2);
    layout->setMoveAbleRect({middle - halfWidth, lowest, 2 * halfWidth, highest - lowest});
    layout->noClickMoveEffect();
    layout->setTouchSwallowsTouches(true);
    layout->setCustomizeTouchRect(Rect({}, m_winSize), false);
    layout->setOnTouchAble([this](Node*, QzTouchEvent&) {
        // A touch catches the map in the middle of a walk, a glide or the fade of onEnter. A fade
        // cut short would leave the map half transparent, hence the full opacity.
        sceneJson()->stopAllActions();
        sceneJson()->setOpacity(255);
        enableLevelButton(false); // for a second finger
        return true;
    });
    layout->setOnWillMoveTo([](Node*, QzTouchEvent&) { return true; });
    // The level buttons work again only when the glide is over. A cancelled touch needs this as
    // well, or they would stay disabled.
    const auto rest = [this](Node* node, QzTouchEvent&) {
        const Vec2 place = offTheEdge(node->position());
        // 20 points take 0.2 seconds; a map that is already well inside takes no time.
        const float time = (place - node->position()).length() / GlideSpeed;
        const auto enable = act::call([this] { enableLevelButton(true); });
        node->runAction(act::sequence({act::ease(act::moveTo(time, place), Easing::SineOut), enable}));
    };
    layout->setOnTouchEnded(rest);
    layout->setOnTouchCancelled(rest);
}

Vec2 ChapterMap::offTheEdge(Vec2 place) const
{
    const Rect range = sceneJson()->getMoveAbleRect();
    const auto inside = [](float value, float low, float length) {
        // In a range from 100 that is 500 long, values are kept between 120 and 580. Half the
        // length is the limit for the room, because std::clamp needs its lower bound not to exceed
        // the upper one; a range without length gives its only point.
        const float room = std::min(EdgeRoom, length / 2);
        return std::clamp(value, low + room, low + length - room);
    };
    return {inside(place.x, range.x, range.width), inside(place.y, range.y, range.height)};
}

void ChapterMap::moveToLevelToFocus(int level)
{
    // A walk that is still running would move the map away again.
    sceneJson()->stopActionsByTag(WalkAction);
    sceneJson()->setPosition(placeToSee(level));
}

Vec2 ChapterMap::placeToSee(int level)
{
    const Vec2 seen = levelButton(level)->getPositionWorld();
    // Sideways the map stays in its middle while the level can be seen there: so its neighbours can be seen as well.
    const float middle = m_winSize.width / 2, x = seen.x - sceneJson()->x() + middle;
    // x is where the level would appear with the map in its middle. On a screen from 0 to 640, a
    // level at 600 is to be shown at 540, so the map moves 60 to the left; one at 300 moves
    // nothing.
    const float shown = std::clamp(x, m_visibleRect.x + SideRoom, m_visibleRect.right() - SideRoom);
    return offTheEdge({middle + shown - x, sceneJson()->y() + m_visibleRect.center().y - seen.y});
}

void ChapterMap::focusFirstLevel()
{
    DataManager* data = DataManager::getInstance();
    int firstCleared = 0;
    data->getTaskFirstCleared(firstCleared);
    // A task's number is the chapter times 100 plus the level: 305 is level 5 of chapter 3.
    const int entered = lastLevelEntered(ChapterConfigHelper::isAdvancedChapter(chapter_)), last = entered % 100;
    int focus = 1;
    // If the last level was in another chapter, level 1 keeps the focus. Otherwise it is that
    // level, or the one after it when it has just been cleared; the level before the side levels
    // leads to the gate, which counts as taskCount_ + 1.
    if (entered / 100 == chapter_ && last >= 1) {
        if (last + 1 == ChapterConfigHelper::getChapterFirstSideLevel(chapter_))
            focus = taskCount_ + 1;
        else
            focus = last == taskCount_ || firstCleared < 1 ? last : last + 1;
    }
    setEnteredLevel(focus);
    // Whoever has just cleared a level comes from there.
    const bool goesOn = firstCleared >= 1 && focus > last && last >= 1;
    // The walk starts at the old level, so the map has to show that one first.
    moveToLevelToFocus(goesOn ? last : focus);
    if (!goesOn) return;
    walk(last, focus);
    data->setTaskFirstCleared(0); // once
}

// --- on stage ---

void ChapterMap::playGameBgMusic()
{
    AudioHelper::getInstance()->playGameBgMusic(ChapterConfigHelper::getChapterBgMusic(chapter_, false));
}

void ChapterMap::onEnter()
{
    PBase::onEnter();
    const bool isGuided = guideCommand() || GuideModel::getInstance()->isRunning();
    // A guide opens these buttons whatever state the player left them in.
    menu_->setRightButtonsOpen(isGuided || GameManager::getInstance()->mapRightButtonsOpen, false);
    menu_->showMenu(!isGuided);
    sceneJson()->setOpacity(0);
    sceneJson()->runAction(act::fadeIn(0.6f));
    IapManager::getInstance()->onMapShown();
    listenToFriends();
    initFindTreatureActivity();
    // The scene stays; only its levels, presents and treasures are brought up to date.
    listen("EVENT_LATE_ANSWER", [this](Event&) {
        refreshLevelButtons();
        refreshPresents();
        refreshTreasures();
    });
    listen("FindTreatureRefrishSuccess", [this](Event&) { initFindTreatureActivity(); });
}

void ChapterMap::onEntered()
{
    PBase::onEntered();
    if (chapter_ != SunnyChapter) return;
    playAllLightEffects();
    letLeavesFall();
}

void ChapterMap::onLeave()
{
    GuideModel::viewLeft("ChapterMap", this);
    PBase::onLeave();
}

// Whichever item has changed, all of the menu's currencies are refreshed.
void ChapterMap::onTopDisplayUpdated(int) { menu_->refreshCurrencies(); }

void ChapterMap::onShareLayerClosed(Node* node)
{
    PBase::onShareLayerClosed(node);
    Events::get().dispatch("CHAPTERMAP_SHARE_CLOSE");
}

// Refreshes the menu's side buttons, whatever event is running.
void ChapterMap::initHalloweenCountView() { menu_->refreshSideButtons(); }
