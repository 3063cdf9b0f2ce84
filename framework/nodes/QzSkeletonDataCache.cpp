/*
 * Parses skeletons with their atlases and shares the results through a map behind one mutex. A
 * load looks in the map first, then parses without the lock, then takes the lock again to decide
 * which copy stays. The asynchronous way leaves the work to the layer preloader and merely adapts
 * its callback.
 */
#include "framework/nodes/QzSkeletonDataCache.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "framework/layouts/QzLayerJsonPreload.h"

QzSkeletonDataCache* QzSkeletonDataCache::getInstance()
{
    static auto* cache = new QzSkeletonDataCache;
    return cache;
}

Ref<SkeletonData> QzSkeletonDataCache::addSkeletonData(const std::string& jsonFile, const std::string& atlasFile)
{
    // The JSON name alone is the key: when an entry exists, atlasFile is ignored.
    if (Ref<SkeletonData> present = getSkeletonData(jsonFile)) return present;

    // Workers load too, so nothing goes through the main thread's release pool.
    const auto atlas = Ref<SkeletonAtlas>::adopt(new SkeletonAtlas);
    if (!atlas->init(atlasFile)) {
        Log::print(Log::Debug, "QzUtils", "create spine atlas failed: %s, %s", jsonFile.c_str(), atlasFile.c_str());
        return nullptr;
    }
    const auto data = Ref<SkeletonData>::adopt(new SkeletonData);
    const bool loaded = data->init(jsonFile, atlas);
    // An error text is logged even if init() succeeded; what ends the load is the false result
    // below.
    if (!data->error().empty()) {
        Log::print(Log::Debug, "QzUtils", "create spine read skeleton data file error: %s, %s, %s",
                   data->error().c_str(), jsonFile.c_str(), atlasFile.c_str());
    }
    if (!loaded) {
        Log::print(Log::Debug, "QzUtils", "create spine data failed: %s, %s", jsonFile.c_str(), atlasFile.c_str());
        return nullptr;
    }
    // Another thread may have been quicker.
    const std::lock_guard lock(mutex_);
    // emplace() leaves an existing entry alone, so the slower of two threads returns the first
    // one's object and drops its own.
    return entries_.emplace(jsonFile, data).first->second;
}

void QzSkeletonDataCache::addSkeletonDataAsync(const std::string& jsonFile, const std::string& atlasFile,
                                               void* userData, Added done)
{
    QzLayerJsonPreload::getInstance()->asyncPreloadSpine(
        jsonFile, atlasFile, userData, [atlasFile, done = std::move(done)](const std::string& file, void* data) {
            if (done) done(file, atlasFile, data);
        });
}

Ref<SkeletonData> QzSkeletonDataCache::getSkeletonData(const std::string& jsonFile)
{
    const std::lock_guard lock(mutex_);
    return valueOr(entries_, jsonFile);
}

void QzSkeletonDataCache::removeSkeletonData(const std::string& jsonFile)
{
    const std::lock_guard lock(mutex_);
    entries_.erase(jsonFile);
}

void QzSkeletonDataCache::removeUnusedSkeletonData()
{
    const std::lock_guard lock(mutex_);
    // The map's own reference counts as 1. The lock keeps getSkeletonData() from handing out
    // another one between the test and the erase.
    std::erase_if(entries_, [](const auto& entry) { return entry.second->referenceCount() == 1; });
}

void QzSkeletonDataCache::removeAllSkeletonData()
{
    const std::lock_guard lock(mutex_);
    entries_.clear();
}
