/*
 * Queues jobs of picture paths and runs each job's callback once none of its pictures is pending
 * at GXRemoteTextureManager. updateTextures and each finished picture lead to onUpdateTexture,
 * which works off the queue from the front and keeps the screen covered as long as a job is left.
 */
#include "gxlib/GXModelTextureUpdateManager.h"

#include "engine/core/Events.h"
#include "gxlib/GXRemoteTextureManager.h"

#include <algorithm>

namespace gxlib {
namespace {

GXModelTextureUpdateManager* instance = nullptr;

} // namespace

GXModelTextureUpdateManager* GXModelTextureUpdateManager::getInstance()
{
    if (!instance) instance = new GXModelTextureUpdateManager;
    return instance;
}

void GXModelTextureUpdateManager::destoryInstance()
{
    // The remote manager's callback holds a pointer to this object, so it is taken out before the
    // delete.
    GXRemoteTextureManager::getInstance()->setModelTextureCallBack({});
    delete instance;
    instance = nullptr;
}

GXModelTextureUpdateManager::GXModelTextureUpdateManager()
{
    GXRemoteTextureManager::getInstance()->setModelTextureCallBack([this] { onUpdateTexture(); });
}

void GXModelTextureUpdateManager::updateTextures(const std::vector<std::string>& paths, std::function<void()> callback)
{
    Job job{{}, std::move(callback)};
    for (const std::string& path : paths) {
        if (GXRemoteTextureManager::getInstance()->addUpdatePath(path)) job.paths.push_back(path);
    }
    jobs_.push_back(std::move(job));
    onUpdateTexture();
}

void GXModelTextureUpdateManager::onUpdateTexture()
{
    const auto isPending = [](const std::string& path) {
        return GXRemoteTextureManager::getInstance()->isPending(path);
    };
    while (!jobs_.empty() && std::ranges::none_of(jobs_.front().paths, isPending)) {
        // The job leaves the queue before its callback runs, because the callback may call
        // updateTextures and so come back into this loop.
        const auto callback = std::move(jobs_.front().callback);
        jobs_.pop_front();
        callback();
    }
    setCovered(!jobs_.empty());
}

void GXModelTextureUpdateManager::setCovered(bool covered)
{
    if (covered == covered_) return;
    covered_ = covered;
    engine::Events::get().dispatch(covered ? "EVENT_SHOW_COVERLAYER" : "EVENT_HIDE_COVERLAYER");
}

} // namespace gxlib
