/*
 * Gives each scene its frame and keeps track of which one is on stage. init() reads the metrics
 * and margins, then adds mask, back key and touch ripple; the layout comes later, from the scene's
 * own initSceneJson(). onEnter() makes the scene the current one and runs the hooks for music,
 * events, guide and enter command, and onLeave() undoes this and clears what was queued for it.
 * Cover, mask and ripple live in the widgets and differ by z-order, the ripple above the cover.
 */
#include "Classes/common/scene/PBase.h"

#include "Classes/common/scene/Loading.h"
#include "Classes/common/scene/MarginSizeManager.h"
#include "Classes/common/scene/PBaseWidgets.h"
#include "Classes/common/widgets/Dusk.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "engine/animation/Action.h"
#include "engine/core/Director.h"
#include "engine/core/Random.h"
#include "engine/data/UserDefaults.h"
#include "engine/graphics/View.h"
#include "engine/nodes/Particles.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSkeletonDataCache.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr int CoverZ = 20000, TouchEffectZ = 20001;
constexpr int KeyToAndroid = 16;
constexpr float MaxTopMargin = 80, MaxBottomMargin = 60;
constexpr Color4 Dimmed{0, 0, 0, 96};

// A layer over the whole screen that can be touched and does nothing by itself.
QzLayer* screenLayer(Size size, bool swallows)
{
    QzLayer* layer = engine::create<QzLayer>();
    layer->setContentSize(size);
    layer->setClickAble(true);
    layer->noClickMoveEffect();
    layer->setTouchSwallowsTouches(swallows);
    layer->setCustomizeTouchRect({{}, size}, true);
    return layer;
}

} // namespace

PBase* PBase::m_instance = nullptr;

PBase::PBase() : widgets_(std::make_unique<Widgets>()) {}
// Defined here because the unique_ptr needs the complete Widgets type to delete it, and the header
// only declares that.
PBase::~PBase() = default;

bool PBase::init()
{
    if (!QzLayer::init()) return false;
    m_winSize = View::get().windowSize();
    m_visibleSize = View::get().visibleSize();
    m_visibleOrigin = View::get().visibleOrigin();
    m_visibleRect = {m_visibleOrigin, m_visibleSize};
    initMarginSize();
    initMaskLayer();
    addChild(ZvToolbar::createBackKey([this] { onBackKey(); }));
    initTouchEffectLayer();
    return true;
}

// The player may set the margin himself, in percent of the largest one.
void PBase::initMarginSize()
{
    const int percent = UserDefaults::getInt("MARGINTOP_PERCENT", -1);
    // -1 stands for no choice by the player: then the phone's own value counts, up to 80. A choice
    // of 50 gives 40, and anything above 100 counts as 100.
    m_marginTop = percent == -1 ? std::min(MarginSizeManager::getInstance()->top(), MaxTopMargin)
                                : static_cast<float>(std::min(percent, 100)) * MaxTopMargin / 100;
    m_marginBottom = std::min(MarginSizeManager::getInstance()->bottom(), MaxBottomMargin);
}

void PBase::initMaskLayer()
{
    widgets_->mask = screenLayer(m_visibleSize, true);
    widgets_->maskColor = engine::create<ColorLayer>(Dimmed, m_visibleSize);
    widgets_->mask->addChild(widgets_->maskColor);
    addChild(widgets_->mask, 0);
}

void PBase::initTouchEffectLayer()
{
    widgets_->touchEffects = engine::create<QzLayer>();
    addChild(widgets_->touchEffects, TouchEffectZ);
    const auto listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->began = [this](const Touch& touch) {
        showTouchEffect(touch.location());
        // The answer false leaves the touch unclaimed, so that the buttons below the ripple still
        // get it.
        return false;
    };
    Input::get().add(listener, widgets_->touchEffects);
}

std::string PBase::getGameName() const { return sceneName(getGameNumber()); }

void PBase::addView(QzLayer* layer, int zOrder)
{
    if (m_instance) m_instance->addChild(layer, zOrder);
}

void PBase::initSceneJson(const std::string& path)
{
    if (m_sceneJson) return;
    m_sceneJson = QzLayerJson::create(path);
    if (!m_sceneJson) return;
    m_sceneJson->useAnchor(0.5f, 0.5f);
    m_sceneJson->setPosition(m_winSize.width / 2, m_winSize.height / 2);
    addChild(m_sceneJson, 0);
}

// --- on stage ---

void PBase::onEnter()
{
    QzLayer::onEnter();
    // Set before the hooks, since what they call may ask getInstance() or addView() for the
    // current scene.
    m_instance = this;
    playGameBgMusic();
    defEnterEvent();
    changeToExecuteGuide();
    changeToExecuteEnterCommon();
}

void PBase::onEntered()
{
    QzLayer::onEntered();
    runActionDelay(0.1f, [] {
        QzSkeletonDataCache::getInstance()->removeUnusedSkeletonData();
        Director::get().purgeCachedData();
        CustomTextureManager::getInstance()->removeUnusedTextures();
    });
    m_adStartTime = m_backgroundTime = 0;
    m_enterTime = ScheduleManager::knownServerTime();
    const SceneEntry* below = SceneManager::getInstance()->lastEntry();
    GameTimerManager::getInstance()->checkOnSceneEnter(getGameNumber(), below ? below->number() : GameNumber::None);
}

void PBase::onLeave()
{
    dropCallbacks();
    GameTimerManager::getInstance()->checkOnSceneExit(getGameNumber());
    QzLayer::onLeave();
    GuideModel::getInstance()->onSceneLeft();
    NetworkMsgQueue::clearQueue();
    QzUtils::hideAds();
    // When the next scene has entered before this one leaves, the pointer is already the other's
    // and must not be cleared.
    if (m_instance == this) m_instance = nullptr;
}

// The device's back key. Title and map leave it to the phone, which asks whether to quit.
void PBase::onBackKey()
{
    // The key isn't a touch, so the cover and the touch block don't stop it by themselves; each
    // state in which taps are refused has to be asked for here.
    if (!isEnabled() || isCovered() || Loading::isLoading() || Input::get().touchesBlocked()) return;
    if (getGameNumber() == GameNumber::Homepage || getGameNumber() == GameNumber::ChapterMap)
        QzUtils::callaction_void(KeyToAndroid, "");
    else if (!stepBack())
        onBackButtonClick();
}

// --- the enter command ---

void PBase::setEnterCommand(SceneEnterCommand* command) { m_enterCommand = command; }

void PBase::changeToExecuteEnterCommon()
{
    // Only the automatic start asks whether the command is executable; a scene that calls
    // executeEnterCommand() itself skips that question.
    if (m_enterCommand && m_enterCommand->executable()) executeEnterCommand();
}

void PBase::executeEnterCommand()
{
    if (m_enterCommand) m_enterCommand->executeOnce();
}

// --- cover, mask and ripple ---

void PBase::showCoverLayer(bool animated)
{
    // Made at the first call and kept, so later calls only show it again, and isCovered() has to
    // allow for null.
    if (!widgets_->cover) {
        widgets_->cover = CoverLayer::create({255, 255, 255, 8});
        addChild(widgets_->cover, CoverZ);
    }
    widgets_->cover->show(animated);
}

void PBase::hideCoverLayer()
{
    if (widgets_->cover) widgets_->cover->hide();
}

bool PBase::isCovered() const { return widgets_->cover && widgets_->cover->isShown(); }

void PBase::showMastLayer(int zOrder, Color4 color)
{
    widgets_->maskColor->setColor(static_cast<Color3>(color));
    // A fade that still runs from an earlier call would work against the new one. The colour is
    // set without its alpha, which is the end of the fade: an alpha of 96 is reached from 0 within
    // 0.2 seconds.
    widgets_->maskColor->stopAllActions();
    widgets_->maskColor->setOpacity(0);
    widgets_->maskColor->runAction(act::fadeTo(0.2f, color.a));
    // The mask is one of the scene's children, so its z-order decides which of the others are
    // dimmed and cut off from touches.
    widgets_->mask->setZOrder(zOrder);
    widgets_->mask->setVisible(true);
}

void PBase::hideMastLayer()
{
    // Only a mask that shows is handed on, with the z-order it had, so hiding twice does nothing
    // more.
    if (widgets_->mask->isVisible()) leaveDusk(widgets_->maskColor, this, widgets_->mask->zOrder());
    widgets_->mask->setVisible(false);
}

void PBase::setTouchEffectLayerVisible(bool visible) { widgets_->touchEffects->setVisible(visible); }

void PBase::showTouchEffect(Vec2 world)
{
    struct Ring {
        float startScale, delay, endScale, duration;
    };
    // The rings start one after the other and overlap; the last begins after 0.35 seconds, runs
    // for 0.9 and is gone after 1.25.
    constexpr Ring rings[] = {{0.2f, 0, 2, 0.7f}, {0.4f, 0.1f, 2.5f, 0.8f}, {0.6f, 0.35f, 2.9f, 0.9f}};

    QzLayer* layer = widgets_->touchEffects;
    const Vec2 place = layer->toNode(world);
    for (const Ring& ring : rings) {
        QzSprite* sprite = QzSprite::create("game/ui/touchEffect.png");
        if (!sprite) break;
        sprite->setPosition(place);
        sprite->setScale(ring.startScale);
        // Hidden until its delay is over, or all three would stand there at their starting size
        // from the first moment.
        sprite->setVisible(false);
        layer->addChild(sprite);
        Action* spreading = act::group({act::scaleTo(ring.duration, ring.endScale), act::fadeOut(ring.duration)});
        sprite->runAction(
            act::sequence({act::delay(ring.delay), act::show(), act::easeRateOut(spreading, 1.5f), act::removeSelf()}));
    }
    if (Particles* sparks = engine::create<Particles>("particles/showClick1.plist")) {
        sparks->setPosition(place);
        layer->addChild(sparks);
        sparks->runAction(act::sequence({act::delay(1), act::removeSelf()}));
    }
}

// --- small questions ---

bool PBase::isAdaptOnResolution(bool tallOnly)
{
    const float height = View::get().visibleSize().height;
    // A height of 1200 is low in both modes, 1000 only without `tallOnly`, and 1353 in neither.
    return height < 1353 && (!tallOnly || height >= 1034);
}

std::string PBase::getTransactionId()
{
    // The count differs for every call within a run, even in the same second. It starts again with
    // the next run, where the time and the random number keep the ids apart.
    static int count = 0;
    return std::to_string(ScheduleManager::knownServerTime()) + '_' + std::to_string(Random::between(0, 999999)) + '_' +
           std::to_string(++count);
}
