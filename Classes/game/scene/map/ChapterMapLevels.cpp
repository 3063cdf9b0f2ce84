/*
 * Draws the levels of a chapter, answers taps on them and leads to the neighbouring chapters.
 * Levels run from 1 to taskCount_, and the number after that stands for the next chapter's button,
 * so loops that go one further include it. levelLook decides whether a level is cleared, current
 * or locked, and both drawing and tapping ask it. Parts added to a level carry tags, by which they
 * are removed before it is drawn again. Another chapter is reached by pushing a new map scene, not
 * by changing this one.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/level/LevelSummary.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/LevelRules.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char Pictures[] = "game/ui/system/level/map/";
// refreshLevelButtons removes parts by these tags. A new kind of part has to join the list there
// too, or each refresh would add one more.
enum ChildTag { Glow = 5400, Beam = 5500, Star = 5600, Number = 5700, Badge = 5800, Sparkle = 5900 };
constexpr int RankZ = 5800, NumberZ = 200;
constexpr float NumberWidth = 88;
enum LabelStyle { NumberStyle = 103, CurrentNumberStyle = 353 };

// Changes the width and holds the height. It moves to the second value first, and a full round
// lasts twice the given time.
Action* swayFor(float time, float from, float to, float height)
{
    return act::repeatForever(act::sequence({act::scaleTo(time, to, height), act::scaleTo(time, from, height)}));
}

// Down and up by the same distance, so a node is back at its place after 1.5 seconds. The moves
// are relative and work from any position.
Action* nod(float distance)
{
    return act::repeatForever(act::sequence({act::moveBy(0.75f, {0, -distance}), act::moveBy(0.75f, {0, distance})}));
}

// One of two that spread around the level that was played last, again and again.
QzSprite* createRing(const QzLayerJson* layout, bool inner)
{
    QzSprite* ring = PBase::copyJsonSprite(layout, inner ? "level_selected_001" : "level_selected_002");
    ring->setVisible(true);
    // Both rings need 1.62 seconds for a round and so stay in step: 0.01 + 0.01 + 0.2 + 1.4 for
    // the inner one, 0.01 + 0.01 + 1.6 for the outer. The group lasts as long as its longest part,
    // which is the delay.
    ring->runAction(act::repeatForever(act::sequence(
        {act::scaleTo(0.01f, inner ? 1 : 0.8f), act::fadeTo(0.01f, 255), act::delay(inner ? 0.2f : 0),
         act::group({act::scaleTo(0.5f, inner ? 1.6f : 1.2f), act::fadeOut(0.5f), act::delay(inner ? 1.4f : 1.6f)})})));
    return ring;
}

// A button that gives way while it is pressed, unless it is locked.
void setPressable(QzSprite* button, std::function<void()> onClick, bool isLocked = false)
{
    // Anchored at the middle of its foot, so the button stays on the ground when its height
    // shrinks.
    QzUtils::setNodeAnchorPoint(button, {0.5f, 0});
    button->noClickMoveEffect();
    button->setOnClick([onClick = std::move(onClick)](Node*, QzTouchEvent&) { onClick(); });
    // The click is set before this, so a locked button still answers a tap and can say what is
    // missing.
    if (isLocked) return;
    button->setOnTouchAble([](Node* node, QzTouchEvent&) {
        // The width is left alone and keeps the button's true scale. At 0.5 the height goes to
        // 0.46, and letting go brings it back to 0.5. This needs a button with the same scale both
        // ways.
        node->runAction(act::scaleTo(0.25f, node->scaleX(), node->scaleX() * 0.92f));
        return true;
    });
    button->setOnTouchEnded([](Node* node, QzTouchEvent&) {
        // A short tap ends before the press has finished, and both would then pull at the height.
        node->stopAllActions();
        node->runAction(act::scaleTo(0.1f, node->scaleX()));
    });
}

} // namespace

QzLayer* ChapterMap::levelLayer(int level)
{
    return need<QzLayer>(level > taskCount_ ? "next_chapter_layer" : QzUtils::stringAddInt("level_", level, 3));
}

QzSprite* ChapterMap::levelButton(int level)
{
    return need<QzSprite>(level > taskCount_ ? "next_chapter_button"
                                             : QzUtils::stringAddInt("level_button_", level, 3));
}

// The rewards are set up here and not in refreshLevelButtons, which redraws nothing but the
// buttons and their parts.
void ChapterMap::initLevelButtonStatus()
{
    for (int level = 1; level <= taskCount_; ++level) {
        initLevelButton(level);
        initLevelReward(level);
    }
    initPrevChapterButton();
    initNextChapterButton();
}

void ChapterMap::refreshLevelButtons()
{
    for (int level = 1; level <= taskCount_; ++level) {
        for (const int tag : {Glow, Beam, Star, Number, Badge, Sparkle})
            if (Node* part = levelLayer(level)->childByTag(tag)) part->removeFromParent();
        initLevelButton(level);
    }
    // A visible glow means that the next chapter was open already. Setting it up again would start
    // second actions on glow and arrow, which aren't stopped first.
    if (!need<Node>("next_chapter_glow")->isVisible()) initNextChapterButton();
}

void ChapterMap::refreshChapterMapDisplay()
{
    menu_->refreshCurrencies();
    refreshLevelButtons();
    Events::get().dispatch("EVENT_RANDOM_BOX_REFRESH");
}

void ChapterMap::initLevelButton(int level)
{
    QzLayer* layer = levelLayer(level);
    const LevelLook look = levelLook(level);
    const bool mainLine = level < ChapterConfigHelper::getChapterFirstSideLevel(chapter_);
    Label* number =
        UILabelHelper::createLabelWithConfig(TaskConfigHelper::getTaskSerial(chapter_ * 100 + level),
                                             look == Current && mainLine ? CurrentNumberStyle : NumberStyle);
    number->setPosition(need<Node>("level_note")->position());
    // Shrinks long serials and never enlarges short ones: a width of 110 gives 88 / 110 = 0.8, a
    // width of 60 stays at 1.
    number->setScale(std::min(1.f, NumberWidth / number->contentSize().width));
    layer->addChild(number, NumberZ, Number);
    layer->setUserObject(number);

    QzSprite* button = levelButton(level);
    button->setUserTag(static_cast<float>(level));
    setPressable(
        button, [this, level] { onLevelButtonClick(level); }, look == Locked);
    if (look == Cleared) showCleared(level);
    if (look == Locked) button->loadSpriteTexture(std::string(Pictures) + "level_lock.png");
    if (look == Current) showGlow(level);
}

// With a progress of 4, levels 1 to 4 are Cleared, level 5 is Current unless the best rank of
// level 4 is F, and level 6 is Locked. Side levels are counted from their own progress and are all
// Locked until the chapter's side levels are unlocked.
ChapterMap::LevelLook ChapterMap::levelLook(int level) const
{
    const int firstSide = ChapterConfigHelper::getChapterFirstSideLevel(chapter_);
    int done = ChapterConfigHelper::getChapterProgress(chapter_);
    if (level >= firstSide) {
        if (!ChapterConfigHelper::isSideLevelsUnlocked(chapter_)) return Locked;
        // Before any side level is done this puts the progress just below the first one. If that
        // is level 16, done becomes 15 and level 16 is next in line. It opens whatever the rank of
        // level 15.
        done = std::max(ChapterConfigHelper::getChapterSideProgress(chapter_), firstSide - 1);
    }
    if (level <= done) return Cleared;
    // A level that went wrong doesn't open the next one.
    const bool opened =
        level == done + 1 && (level == firstSide || GameManager::bestRank(chapter_ * 100 + done) != ScoreRank::F);
    return opened ? Current : Locked;
}

void ChapterMap::showCleared(int level)
{
    levelButton(level)->loadSpriteTexture(std::string(Pictures) + "level_open.png");
    QzSprite* badge = copyJsonSprite(sceneJson(), "level_rank");
    // Without a rank the badge keeps the picture it has in the layout.
    if (const ScoreRank rank = GameManager::bestRank(chapter_ * 100 + level); rank != ScoreRank::None) {
        const std::string number = rank == ScoreRank::F ? "F" : std::to_string(static_cast<int>(rank));
        badge->loadSpriteTexture("game/ui/common/icon/level_star/level_star_" + number + ".png");
    }
    badge->setVisible(true);
    levelLayer(level)->addChild(badge, RankZ, Badge);
}

void ChapterMap::showGlow(int level)
{
    QzLayer* layer = levelLayer(level);
    levelButton(level)->loadSpriteTexture(std::string(Pictures) + "level_unlock001.png");
    // Copies a sprite of the layout into the level under a tag, and makes the copy visible.
    const auto add = [&](const char* name, int tag) {
        QzSprite* sprite = copyJsonSprite(sceneJson(), name);
        sprite->setVisible(true);
        layer->addChild(sprite, sprite->zOrder(), tag);
        return sprite;
    };
    QzSprite* glow = add("level_glow_001", Glow);
    // Below the children with order 0 or higher, so the glow doesn't cover them.
    glow->setZOrder(-1);
    glow->runAction(swayFor(1, 1.2f, 1.5f, 1));
    QzSprite* beam = add("level_glow_002", Beam);
    beam->runAction(swayFor(1, 0.5f, 0.4f, 1));
    add("level_star", Star)->runAction(nod(10));
    playParticle("particles/map001.plist", layer, beam->position(), beam->zOrder() - 5, Sparkle);
}

// Leaves the rings on one level at most. Rings already on that level are kept and don't start
// over, and a number outside the range, such as 0, clears them all.
void ChapterMap::setEnteredLevel(int entered)
{
    for (int level = 1; level <= taskCount_ + 1; ++level) {
        QzLayer* layer = levelLayer(level);
        for (const int tag : {InnerRing, OuterRing}) {
            Node* ring = layer->childByTag(tag);
            if (level == entered && !ring) layer->addChild(createRing(sceneJson(), tag == InnerRing), -2, tag);
            if (level != entered && ring) ring->removeFromParent();
        }
    }
}

// Shows the way to a newly reached level. After 0.8 seconds the star makes 4 hops of 0.28 while
// the map scrolls along, so everything arrives after 0.8 + 1.12 = 1.92 seconds, when the goal
// bumps and the sound plays.
void ChapterMap::walk(int from, int to)
{
    constexpr float look = 0.8f, hopTime = 0.28f;
    constexpr int hops = 4;
    constexpr Vec2 up{0, 45}, bump{0, 20};
    // The height is added in the first half and taken away in the second, so a hop ends exactly
    // its way further on. For a way of (50, -20) and a height of 45 the halves are (25, 35) and
    // (25, -55).
    const auto hop = [](float time, Vec2 way, Vec2 height) {
        return act::sequence({act::ease(act::moveBy(time / 2, way / 2 + height), Easing::SineOut),
                              act::ease(act::moveBy(time / 2, way / 2 - height), Easing::SineIn)});
    };
    sceneJson()
        ->runAction(act::sequence(
            {act::delay(look), act::ease(act::moveTo(hops * hopTime, placeToSee(to)), Easing::SineInOut)}))
        ->setTag(WalkAction);

    QzLayer* goal = levelLayer(to);
    goal->runAction(act::sequence({act::delay(look + hops * hopTime),
                                   act::call([] { AudioHelper::getInstance()->playGameEffect("Common:star1"); }),
                                   hop(hopTime, {}, bump)}));
    Node* star = goal->childByTag(Star);
    // showGlow gives a star to a current level alone. Without one the map still scrolls and the
    // goal still bumps.
    if (!star) return;
    const Vec2 way = goal->position() - levelLayer(from)->position();
    star->stopAllActions();
    // The star belongs to the goal's layer, so it is set back by the whole way to begin at the old
    // level. If the goal lies (200, -80) further, each of the four hops covers (50, -20) and the
    // star ends at its own place.
    star->setPosition(star->position() - way);
    std::vector<Action*> course{act::delay(look)};
    for (int i = 0; i < hops; ++i) course.push_back(hop(hopTime, way / hops, up));
    // The nod was stopped so that its moves wouldn't mix with the hops. It starts again once the
    // star has arrived.
    course.push_back(act::call([star] { star->runAction(nod(10)); }));
    star->runAction(act::sequence(course));
}

void ChapterMap::enableLevelButton(bool enabled)
{
    // One further than the levels, to include the button of the next chapter.
    for (int level = 1; level <= taskCount_ + 1; ++level) levelButton(level)->setEnabled(enabled, true);
    need<QzSprite>("prev_chapter_button")->setEnabled(enabled, true);
}

// --- opening a level ---

void ChapterMap::tipLevelNeeded(int taskId)
{
    const char* text = TaskConfigHelper::isAdvancedTask(taskId) ? "1183" : "1162";
    showTextTip(TextHelper::fillIn(text, {{"<level>", TaskConfigHelper::getTaskSerial(taskId)}}));
}

void ChapterMap::onLevelButtonClick(int level)
{
    const int taskId = chapter_ * 100 + level;
    // Marks the level before its look is known, so a tap on a locked level moves the rings too.
    setEnteredLevel(level);
    if (levelLook(level) != Locked) {
        levelSummary_ = openLevelSummary(this, taskId, false);
        BrightmereHelper::trackSingleEvent("cilckLevel", {BrightmereHelper::brightmereLevel(taskId), "0"});
    } else if (level == ChapterConfigHelper::getChapterFirstSideLevel(chapter_)) {
        showTextTip(TextHelper::getSideLevelsLockedText(chapter_));
    } else {
        tipLevelNeeded(TaskConfigHelper::getPrevTaskId(taskId));
    }
}

void ChapterMap::showLevelSummaryByLevel(int taskId)
{
    // The new map gets OpenLevel with the same task id, and its enter command leads back to this
    // method. There 412 / 100 is the map's own chapter 4, and the summary opens.
    if (taskId / 100 != chapter_) {
        SceneManager::getInstance()->pushScene(
            GameNumber::ChapterMap, ChapterMapCommand::create(ChapterMapCommand::OpenLevel, taskId / 100, taskId));
        return SceneManager::getInstance()->showTopEntryScene(false);
    }
    moveToLevelToFocus(taskId % 100);
    // Unlike a tap, this opens the summary of a locked level as well, and tells it so.
    levelSummary_ = openLevelSummary(this, taskId, levelLook(taskId % 100) == Locked);
}

void ChapterMap::enterPreludeDialogue(int level)
{
    leave();
    DataManager::getInstance()->setTaskFirstCleared(0);
    // Both pictures are measured on this map, so they are taken before the dialogue is pushed. The
    // first shows the map as it stands, the second centres on the level.
    GameManager::getInstance()->mapSnapshot = mapPicture(level, false);
    GameManager::getInstance()->dialogueBackground = mapPicture(level, true);
    SceneManager::getInstance()->pushScene(GameNumber::Dialogue, DialogueCommand::create(1, chapter_ * 100 + level));
    SceneManager::getInstance()->showTopEntryScene(true);
}

Ref<SpriteFrame> ChapterMap::mapPicture(int level, bool focus)
{
    // Kept so that focusing serves the measuring alone. The corners depend on where the map
    // stands, so it is put back after both are taken.
    const Vec2 place = sceneJson()->position();
    if (focus) moveToLevelToFocus(level);
    const auto* map = need<QzSprite>("map");
    const Size size = map->contentSize();
    const Vec2 low = map->toNode(m_visibleRect.origin());
    const Vec2 high = map->toNode({m_visibleRect.right(), m_visibleRect.top()});
    sceneJson()->setPosition(place);
    // The map ends above the menu, and may begin below the bar at the top.
    const Size seen{std::min(high.x - low.x, size.width), std::min(high.y - low.y, size.height)};
    // Keeps the cut inside the picture. On a map 1000 wide with 640 seen, a start of 500 is pulled
    // back to 360. With a height of 2000, a start of 300 and 1100 seen, the top row is 2000 - 300
    // - 1100 = 600.
    const Vec2 start{std::clamp(low.x, 0.f, size.width - seen.width),
                     std::clamp(low.y, 0.f, size.height - seen.height)};
    // Rows of a texture run downwards.
    return engine::create<SpriteFrame>(map->texture(),
                                       Rect(start.x, size.height - start.y - seen.height, seen.width, seen.height));
}

// --- other chapters ---

int ChapterMap::lastLevelEntered(bool advanced)
{
    DataManager* data = DataManager::getInstance();
    // Stays 0 when the getter writes nothing, and 0 is not the number of a level.
    int level = 0;
    if (advanced)
        data->getLastAdvancedTaskEntered(level);
    else
        data->getLastNormalTaskEntered(level);
    return level;
}

void ChapterMap::goToChapter(int chapter)
{
    leave();
    SceneManager::getInstance()->pushScene(GameNumber::ChapterMap, ChapterMapCommand::create({.chapter = chapter}));
    SceneManager::getInstance()->showTopEntryScene(false);
}

void ChapterMap::initPrevChapterButton()
{
    auto* layer = need<QzLayer>("prev_chapter_layer");
    // Chapters 1 and 101 both leave 1 and have nothing before them in their row, so the button is
    // hidden and not set up.
    layer->setVisible(chapter_ % 100 > 1);
    if (!layer->isVisible()) return;
    UILabelHelper::createLabel(need<QzLayer>("prev_chapter_note"));
    setPressable(need<QzSprite>("prev_chapter_button"), [this] {
        AudioHelper::getInstance()->playGameEffect("Common:button2");
        goToChapter(chapter_ - 1);
    });
    need<QzSprite>("prev_chapter_arrow")->runAction(nod(20));
}

void ChapterMap::initNextChapterButton()
{
    const bool last = ChapterConfigHelper::isLastChapter(chapter_);
    const bool open = ChapterConfigHelper::isNextChapterOpen(chapter_);
    need<QzSprite>("next_chapter_key")->setVisible(!last);
    onTap("next_chapter_key", [this] { showChapterTaskDialog(); });
    auto* button = need<QzSprite>("next_chapter_button");
    button->loadSpriteTexture(std::string(Pictures) + (open ? "chapter_open.png" : "chapter_lock.png"));
    auto* glow = need<QzSprite>("next_chapter_glow");
    auto* arrow = need<QzSprite>("next_chapter_arrow");
    auto* rays = need<QzSprite>("next_chapter_ani_04");
    for (Node* light : {glow, arrow, rays}) light->setVisible(open);
    // This method can run again while the chapter is closed, and a second rotation would add to
    // the first.
    rays->stopAllActions();
    rays->runAction(act::repeatForever(act::rotateBy(12, 360)));
    if (open) {
        glow->runAction(swayFor(0.75f, 1.2f, 0.8f, 1));
        arrow->runAction(nod(20));
    }
    // Not marked as locked even if the chapter is closed, because the tap then explains what is
    // still needed.
    setPressable(button, [this] { onNextChapterClick(); });
}

void ChapterMap::onNextChapterClick()
{
    using enum ChapterConfigHelper::OpenState;
    const int next = chapter_ + 1;
    const auto lastOfMainLine = [](int chapter) {
        // The level before the first side level. If that is level 16, chapter 3 gives 300 + 15 =
        // 315.
        return chapter * 100 + ChapterConfigHelper::getChapterFirstSideLevel(chapter) - 1;
    };
    switch (ChapterConfigHelper::isChapterOpen(next, true)) {
    case Open:
        break;
    case PreviousChapterUnfinished:
        return tipLevelNeeded(lastOfMainLine(chapter_));
    case PreviousGoalsUnmet:
        return showChapterTaskDialog();
    case AdvancedChaptersLocked:
        return tipLevelNeeded(level_rules::opensAdvancedChapters());
    case BaseChapterUnfinished:
        // An advanced chapter waits for the base chapter with the same last two digits: 103 needs
        // the main line of chapter 3.
        return tipLevelNeeded(lastOfMainLine(next % 100));
    case NotAccessible:
        return tell("1153");
    }
    if (ChapterConfigHelper::isLastChapter(chapter_)) return tell("1153");
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    // A rank in its first level shows that the chapter was entered before, so the server isn't
    // asked again.
    if (GameManager::bestRank(next * 100 + 1) != ScoreRank::None) return goToChapter(next);

    // The server agrees before a chapter is entered for the first time.
    showCoverLayer(true);
    NetworkDataHelper::checkNextChapterOpen(
        next, whileShown([this, next](int code, const Json*) {
            // Hidden before the answer is read, so that no outcome leaves the map covered. Code 0
            // enters, 1 shows the goals that are still open, and any other code is reported as an
            // error.
            hideCoverLayer();
            if (code == 0) return goToChapter(next);
            if (code == 1) return showChapterTaskDialog();
            showTextTipByErrorCode(TextHelper::translateEntryById(texts::DidNotWork), GameErrorCode::NextChapter, code);
        }));
}
