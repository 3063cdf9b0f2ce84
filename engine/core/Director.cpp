/*
 * Drives one frame at a time and moves scenes and the overlay on and off stage. Requests from
 * outside are only noted down: platform calls in a locked queue, a new scene in next_, a restart
 * in a flag. frame() picks them up at fixed points, so a scene never changes in the middle of a
 * step.
 */
#include "engine/core/Director.h"

#include "engine/animation/Action.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "engine/platform/Audio.h"
#include "engine/text/Font.h"

#include <mutex>

namespace engine {
namespace {

std::mutex callsMutex;
std::vector<std::function<void()>> platformCalls;

void servePlatformCalls()
{
    std::vector<std::function<void()>> calls;
    {
        const std::lock_guard lock(callsMutex);
        // Taken out under the lock but run without it, so a call may queue another one; that is
        // served in the next frame.
        calls.swap(platformCalls);
    }
    for (const auto& call : calls) call();
}

} // namespace

Director& Director::get()
{
    static auto* director = new Director;
    return *director;
}

void Director::replaceScene(Scene* scene) { next_ = scene; }

void Director::startLoop()
{
    // Starting a loop that wasn't stopped leaves the flag alone, so no time step is lost.
    restarted_ |= stopped_;
    stopped_ = false;
}

void Director::callFromPlatform(std::function<void()> call)
{
    const std::lock_guard lock(callsMutex);
    platformCalls.push_back(std::move(call));
}

void Director::purgeCachedData()
{
    SpriteFrameCache::get().removeUnused();
    TextureCache::get().removeUnused();
    Font::removeUnused();
}

void Director::frame(float elapsed)
{
    servePlatformCalls();
    if (!stopped_) {
        if (std::exchange(restarted_, false)) elapsed = 0;
        ++frames_;
        Scheduler::get().runPosted();
        Scheduler::get().step(elapsed);
        ActionManager::get().step(elapsed);
        Audio::step();
        if (drawing_) drawScene();
        if (next_) changeScene();
    }
    // Outside the condition, because platform calls can fill the pool while the loop is stopped.
    ReleasePool::drain();
}

void Director::setOverlay(Node* node)
{
    // The reference keeps the former node alive until its leaving calls are done, though overlay_
    // already holds the new one.
    if (const Ref<Node> former = std::exchange(overlay_, node)) {
        former->onLeaving();
        former->onLeave();
        former->cleanup();
    }
    if (!node) return;
    node->onEnter();
    node->onEntered();
}

void Director::drawScene()
{
    Renderer& renderer = Renderer::get();
    renderer.beginFrame();
    if (running_) running_->visit(renderer, {}, false);
    if (overlay_) overlay_->visit(renderer, {}, false);
    renderer.endFrame();
}

void Director::changeScene()
{
    // Emptied before the scene callbacks run, so a replaceScene() made in onEnter() stays for the
    // next frame.
    const Ref<Scene> next = std::exchange(next_, nullptr);
    clearStage();
    running_ = next;
    running_->onEnter();
    running_->onEntered();
}

void Director::clearStage()
{
    if (!running_) return;
    running_->onLeaving();
    running_->onLeave();
    running_->cleanup();
    // Forgotten last: while the scene leaves, runningScene() still returns it.
    running_ = nullptr;
}

void Director::shutDown()
{
    next_ = nullptr;
    setOverlay(nullptr);
    clearStage();
    ReleasePool::drain();
}

} // namespace engine
