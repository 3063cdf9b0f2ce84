#pragma once

#include "engine/animation/Skeleton.h"

#include <functional>
#include <map>
#include <mutex>
#include <string>

using namespace engine;

// One parsed copy of each skeleton, by the name of its JSON file as callers write it. Preload workers and the main
// thread add to it; removal belongs to the main thread. An entry that only the cache holds is unused.
class QzSkeletonDataCache {
public:
    static QzSkeletonDataCache* getInstance();

    // Loads it when absent; null when a file is missing or broken.
    Ref<SkeletonData> addSkeletonData(const std::string& jsonFile, const std::string& atlasFile);
    Ref<SkeletonData> getSkeletonData(const std::string& jsonFile);
    void removeUnusedSkeletonData();

    // Nothing in the game calls these.
    void removeSkeletonData(const std::string& jsonFile);
    void removeAllSkeletonData();
    // As addSkeletonData(), on a preload worker, after the pictures of the atlas.
    using Added = std::function<void(const std::string& jsonFile, const std::string& atlasFile, void* userData)>;
    static void addSkeletonDataAsync(const std::string& jsonFile, const std::string& atlasFile,
                                     void* userData = nullptr, Added done = {});

private:
    std::mutex mutex_; // never held while files are read
    std::map<std::string, Ref<SkeletonData>> entries_;
};
