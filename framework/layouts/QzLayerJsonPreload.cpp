/*
 * Takes each request through stages that alternate between workers and a timer. A worker job fills
 * in the request, which then waits in found_ until check() picks it up and loads its textures. If
 * there are skeletons, a second job loads them and the request passes through found_ and check()
 * again before it completes. While loading_ is set, check() takes nothing, and taskCount_ keeps
 * the timer alive as long as jobs are out or results wait.
 */
#include "framework/layouts/QzLayerJsonPreload.h"

#include "engine/animation/SkeletonFormat.h"
#include "engine/core/Events.h"
#include "engine/core/Scheduler.h"
#include "engine/core/TaskPool.h"
#include "engine/data/Files.h"
#include "engine/graphics/Texture.h"
#include "framework/layouts/QzLayerJson1x.h"
#include "framework/layouts/QzLayerJson2x.h"
#include "framework/nodes/QzSkeletonDataCache.h"

namespace {

constexpr char CheckKey[] = "check";
constexpr const char* Workers[] = {"layouts 1", "layouts 2"};

} // namespace

// The state of one request, shared by the worker job, the queue and loading_, so it lives until
// the last stage lets go. An empty atlas marks a layout, and skeletonsLoaded tells the second pass
// through check() from the first.
struct QzLayerJsonPreload::PreloadInfo {
    std::string file, atlas; // a layout has no atlas
    void* userData = nullptr;
    Callback callback;
    PreloadJsonResourceInfo resources;
    std::set<std::string> around; // the layouts that it is nested in
    bool skeletonsLoaded = false;
};

// --- workers ---

void PreloadJsonResourceInfo::addTexture(const std::string& path)
{
    // The set keeps a picture used by several nodes once, so loadTextures() asks for it and counts
    // it once.
    if (!path.empty() && Files::get().exists(path)) textures.insert(path);
}

void PreloadJsonResourceInfo::addSkeleton(const std::string& jsonFile, const std::string& atlasFile)
{
    for (const skeleton::Page& page : skeleton::readAtlas(Files::get().readText(atlasFile)))
        addTexture(Files::relativeTo(atlasFile, page.picture));
    // A skeleton file that is already listed keeps its first atlas.
    skeletons.emplace(jsonFile, atlasFile);
}

namespace {

void findResources(PreloadJsonResourceInfo& resources)
{
    const std::unique_ptr<Json> root = QzLayerJson::readJsonFromFile(resources.file);
    // An unreadable layout just leaves the lists empty; the request still goes on and completes.
    if (!root) return;
    if (QzLayerJson::isJson1x(root.get()))
        QzLayerJson1x::parseJsonPreloadRoot(resources, *root);
    else
        QzLayerJson2x::parseJsonPreloadRoot(resources, *root);
}

} // namespace

// --- main thread ---

QzLayerJsonPreload* QzLayerJsonPreload::getInstance()
{
    // Never deleted, so the "this" held by timers and worker callbacks stays valid until the
    // program ends.
    static auto* preload = new QzLayerJsonPreload;
    return preload;
}

void QzLayerJsonPreload::asyncPreload(const std::string& file, void* userData, Callback callback)
{
    // The name is given twice because findResources() sees only the resources, not the request
    // around them.
    announce(std::make_shared<PreloadInfo>(
        PreloadInfo{.file = file, .userData = userData, .callback = std::move(callback), .resources = {.file = file}}));
}

void QzLayerJsonPreload::asyncPreloadSpine(const std::string& jsonFile, const std::string& atlasFile, void* userData,
                                           Callback callback)
{
    announce(std::make_shared<PreloadInfo>(
        PreloadInfo{.file = jsonFile, .atlas = atlasFile, .userData = userData, .callback = std::move(callback)}));
}

void QzLayerJsonPreload::announce(const Request& request)
{
    Events::get().dispatch("AsyncPreloadStartNotification", request->userData);
    work(request, [](PreloadInfo& info) {
        if (info.atlas.empty())
            findResources(info.resources);
        else
            info.resources.addSkeleton(info.file, info.atlas);
    });
}

void QzLayerJsonPreload::announceNested(PreloadInfo& request)
{
    // Guards against layouts that nest each other. If A holds B and B holds A, B is announced with
    // {A} around it; B's own pass then has {A, B} and leaves A out. Only enclosing layouts count,
    // so one nested in two separate places is requested for each.
    std::set<std::string> around = request.around;
    around.insert(request.file);
    // Emptying the list keeps the second pass, after the skeletons, from announcing the same
    // layouts again.
    for (const std::string& file : std::exchange(request.resources.nestedLayouts, {}))
        if (!around.contains(file))
            announce(std::make_shared<PreloadInfo>(
                PreloadInfo{.file = file, .resources = {.file = file}, .around = around}));
}

void QzLayerJsonPreload::work(const Request& request, void (*job)(PreloadInfo&))
{
    // Only the step from 0 to 1 starts the timer; check() removes it when the count is back at 0.
    if (taskCount_++ == 0)
        Scheduler::get().schedule(
            this, CheckKey, [this](float) { check(); }, 0);
    // Jobs alternate between the two workers. The job is a plain function pointer, so all it needs
    // has to travel in the request.
    TaskPool::enqueue(
        Workers[turn_++ % std::size(Workers)], [request, job] { job(*request); },
        [this, request] { found_.push_back(request); });
}

// Takes one result a frame, so that no frame has much to do.
void QzLayerJsonPreload::check()
{
    if (loading_ || found_.empty()) return;
    const Request request = found_.front();
    found_.pop_front();
    announceNested(*request);
    if (request->skeletonsLoaded)
        complete(*request);
    else
        loadTextures(request);
    // Counted down last, so that nested layouts and requests made by a callback find the count
    // above 0 and keep the running timer. With two nested layouts it goes from 1 to 3 and then to
    // 2.
    if (--taskCount_ == 0) Scheduler::get().unschedule(this, CheckKey);
}

void QzLayerJsonPreload::loadTextures(const Request& request)
{
    loading_ = request;
    // One more than there are textures, for those that are there at once.
    const auto missing = std::make_shared<std::size_t>(request->resources.textures.size() + 1);
    // With two textures the count starts at 3 and the call after the loop takes one off, so it
    // can't reach 0 before all have been asked for. Without textures that call alone finishes.
    // Each loadAsync() has to call back, or loading_ stays set and check() stands still.
    const auto loaded = [this, missing](Texture*) {
        if (--*missing == 0) Scheduler::get().scheduleOnce(this, "loaded", [this](float) { texturesLoaded(); });
    };
    for (const std::string& file : request->resources.textures) TextureCache::get().loadAsync(file, loaded);
    loaded(nullptr);
}

void QzLayerJsonPreload::texturesLoaded()
{
    // Frees the slot first, so check() can go on with other requests while this one's skeletons
    // load.
    const Request request = std::exchange(loading_, nullptr);
    if (request->resources.skeletons.empty()) return complete(*request);
    work(request, [](PreloadInfo& info) {
        for (const auto& [json, atlas] : info.resources.skeletons)
            QzSkeletonDataCache::getInstance()->addSkeletonData(json, atlas);
        info.skeletonsLoaded = true;
    });
}

void QzLayerJsonPreload::complete(const PreloadInfo& request)
{
    if (request.callback) request.callback(request.file, request.userData);
    Events::get().dispatch("AsyncPreloadCompleteNotification", request.userData);
}
