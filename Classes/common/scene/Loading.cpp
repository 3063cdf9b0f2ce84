/*
 * Changes scenes behind an overlay, as a chain of steps in which the end of one starts the next.
 * gotoScene() puts the overlay on the running scene; once it has slid in, the stage is cleared,
 * caches are freed and layouts preloaded. A counter fed by two events tells when the scene can be
 * built, and after the shortest time it goes on stage while the overlay slides out. The top entry
 * of the stack is read again when the scene is built, so a change during the preload still counts.
 */
#include "Classes/common/scene/Loading.h"

#include "Classes/common/Common.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/LoadingConfigHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Events.h"
#include "engine/graphics/View.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSkeletonDataCache.h"

namespace {

constexpr int OverlayZ = 99999, OverlayTag = 36214;
constexpr float SlideTime = 0.5f, Pause = 0.1f, DotTime = 0.6f;
constexpr int64_t ShortestLoading = 1250; // milliseconds

} // namespace

Loading* Loading::s_shown = nullptr;

Loading::Loading() = default;
Loading::~Loading() = default;

bool Loading::gotoScene()
{
    if (s_shown) {
        if (s_shown->leaving_) return false;
        // A scene that is built but still waits was made from the former top entry, so loading
        // starts over. Before that point nothing has to be done, since the stack is read later
        // anyway.
        if (s_shown->nextScene_) s_shown->loadNextSceneResources();
        return true;
    }
    Scene* stage = Director::get().runningScene();
    Loading* overlay = stage ? engine::create<Loading>() : nullptr;
    if (!overlay) return false;
    stage->addChild(overlay, OverlayZ, OverlayTag);
    return true;
}

bool Loading::init()
{
    if (!QzLayer::init()) return false;
    layout_ = QzLayerJson::create("game/json/UI/System/loading/loading01.json");
    if (!layout_) return false;
    setClickAble(true);
    noClickMoveEffect();
    setTouchSwallowsTouches(true);
    setCustomizeTouchRect({{}, View::get().windowSize()}, false);

    layout_->useAnchor(0.5f, 0.5f);
    layout_->setPosition(View::get().windowSize().width / 2, View::get().windowSize().height / 2);
    addChild(layout_);
    // The picture only grows, and only on screens wider than the layout: a visible width of 960
    // gives 960 / 768 = 1.25.
    if (Node* picture = layout_->getSubNode("adv_layer"))
        picture->setScale(std::max(1.f, View::get().visibleSize().width / DesignSize.width));
    GameManager::getInstance()->renewLoadingInfo();
    showRandomPicture();
    showDots();
    return true;
}

void Loading::showRandomPicture()
{
    QzSprite* sprite = layout_->getSubSprite("adv_img");
    const int id = LoadingConfigHelper::randomLoadingConfigId();
    // Without a valid id the path stays empty, and the layout keeps its own picture.
    const std::string picture = id > 0 ? LoadingConfigHelper::getRandomCfgTemplateInfoPath(id) : "";
    if (sprite && !picture.empty()) sprite->loadSpriteTexture(picture);
}

// One, two, three, none, and again.
void Loading::showDots()
{
    Label* label = layout_->getSubLabel("loading_action_label");
    if (!label) return;
    const auto next = [label, count = std::size_t(0)]() mutable { label->setText(std::string(++count % 4, '.')); };
    label->runAction(act::repeatForever(act::sequence({act::call(next), act::delay(DotTime)})));
}

// --- on stage ---

void Loading::onEntered()
{
    QzLayer::onEntered();
    s_shown = this;
    // While no scene is on stage, nobody else hears that the session is over.
    listeners_.emplace_back(Events::get().on(this, "zvServerLogout", [](Event& event) {
        if (!PBase::getInstance()) PBase::endSession(PBase::LogoutDelay, event.valueOr(std::string()));
    }));
    listeners_.emplace_back(Events::get().on(this, "zvServerMaintenance", [](Event&) {
        if (!PBase::getInstance()) PBase::endSession(PBase::MaintenanceDelay);
    }));

    // Only those count that the next scene waits for, not what it begins once it is built.
    listeners_.emplace_back(Events::get().on(this, "AsyncPreloadStartNotification", [this](Event&) {
        if (pendingPreloads_ > 0) ++pendingPreloads_;
    }));
    listeners_.emplace_back(
        Events::get().on(this, "AsyncPreloadCompleteNotification", [this](Event&) { onPreloaded(); }));

    const float width = View::get().visibleSize().width;
    if (Node* menu = layout_->getSubNode("main_menu")) menu->setX(-width);
    slideTo(0, [this] { clearStage(); });
}

void Loading::onLeave()
{
    for (const Ref<EventListener>& listener : listeners_) Events::get().remove(listener);
    listeners_.clear();
    QzLayer::onLeave();
    nextScene_ = nullptr;
    // Another overlay may have entered in the meantime, and its pointer must stay.
    if (s_shown == this) s_shown = nullptr;
}

void Loading::slideTo(float x, std::function<void()> done)
{
    Node* menu = layout_->getSubNode("main_menu");
    // Without the menu a plain delay of the same length takes its place, so that `done` still runs
    // and the chain goes on.
    Action* slide = menu ? act::on(menu, act::ease(act::moveTo(SlideTime, {x, menu->y()}), Easing::SineOut))
                         : act::delay(SlideTime);
    runAction(act::sequence({slide, act::call(std::move(done))}));
}

void Loading::clearStage()
{
    // A copy, because removing a child changes the parent's own list during the loop.
    const ObjectList<Node> present = parent()->children();
    for (const Ref<Node>& child : present)
        if (child != this) child->removeFromParent();
    // The shortest loading time counts from here, without the slide that came before.
    loadStart_ = Clock::milliseconds();
    runActionDelay(Pause, [this] {
        releaseResources();
        loadNextSceneResources();
    });
}

void Loading::releaseResources()
{
    // This has to come after clearStage(): what the old scene still held would count as used and
    // stay.
    QzSkeletonDataCache::getInstance()->removeUnusedSkeletonData();
    QzUtils::releaseLastScreenShot();
    Director::get().purgeCachedData();
    Common::loadCommonEffect();
}

// The scene tells which layouts it needs; each is announced when it is queued and when it is done.
void Loading::loadNextSceneResources()
{
    // Stops the wait that createNextScene() may have begun; otherwise showNextScene() would run
    // for a scene that is dropped in the next line.
    stopActionsByTag(OverlayTag);
    nextScene_ = nullptr;
    const SceneEntry* entry = SceneManager::getInstance()->topSceneEntry();
    const auto preload = entry ? sceneRow(entry->number()).preload : nullptr;
    if (!preload) return createNextScene();

    // The count begins at 1 for this method itself, so that layouts that are done while others are
    // still being queued can't bring it to 0. The onPreloaded() below gives that one back. With
    // two layouts it goes 1, 2, 3, then 2, 1, 0; with none, the scene is built at once.
    pendingPreloads_ = 1;
    preload(entry->command());
    onPreloaded();
}

void Loading::onPreloaded()
{
    if (pendingPreloads_ > 0 && --pendingPreloads_ == 0) createNextScene();
}

// Whoever emptied the stack, at the end of a session, brings the next scene himself.
void Loading::createNextScene()
{
    SceneManager* scenes = SceneManager::getInstance();
    // An entry whose scene can't be built is dropped and the one below it tried, until one works
    // or the stack is empty.
    while (!nextScene_ && scenes->topSceneEntry()) {
        nextScene_ = SceneManager::createSceneNode(scenes->topSceneEntry());
        if (!nextScene_) scenes->popSceneEntry();
    }
    if (!nextScene_) {
        if (SceneManager::s_inServerLogoutProcess) return;
        return PBase::showTitle();
    }
    // If 400 ms have passed, 850 are left; after 1250 or more the rest is 0.
    const int64_t rest = std::max<int64_t>(0, loadStart_ + ShortestLoading - Clock::milliseconds());
    Action* waiting = act::delay(static_cast<float>(rest) / 1000);
    runAction(act::sequence({waiting, act::call([this] { showNextScene(); })}))->setTag(OverlayTag);
}

void Loading::showNextScene()
{
    // The stack can be emptied during the wait. The built scene is then kept back, and the next
    // gotoScene() finds it and loads anew.
    if (SceneManager::getInstance()->isEmpty()) return;
    leaving_ = true;
    parent()->addChild(std::exchange(nextScene_, nullptr), 0, PBase::SceneTag);
    slideTo(View::get().visibleSize().width, [this] { removeFromParent(); });
}
