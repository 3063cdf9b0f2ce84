#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

// What a layout needs besides itself. Workers find it without building anything.
struct PreloadJsonResourceInfo {
    std::string file; // the layout
    std::set<std::string> textures;
    std::map<std::string, std::string> skeletons; // JSON file to atlas file
    std::set<std::string> nestedLayouts;

    // Missing files are left out.
    void addTexture(const std::string& path);
    // With the pages of its atlas.
    void addSkeleton(const std::string& jsonFile, const std::string& atlasFile);
};

// Brings pictures and skeletons of layouts into memory before a screen is built from them. Files are read by two
// workers; one request at a time then loads its textures, and after them its skeletons. Each request announces itself
// by the event "AsyncPreloadStartNotification" at once and by "AsyncPreloadCompleteNotification" when it is done,
// whatever was missing on the way. Layouts nested in a layout are requests of their own, announced before the outer one
// is done, so that a count of starts and ends can't meet too early.
class QzLayerJsonPreload {
public:
    using Callback = std::function<void(const std::string& file, void* userData)>;

    static QzLayerJsonPreload* getInstance();

    // The user data comes back in the callback and in both events.
    void asyncPreload(const std::string& file, void* userData = nullptr, Callback callback = {});
    void asyncPreloadSpine(const std::string& jsonFile, const std::string& atlasFile, void* userData = nullptr,
                           Callback callback = {});

    // Requests that wait for a worker or for the main thread. A request that loads its textures doesn't count.
    // Nothing in the game calls this.
    int getTaskCount() const { return taskCount_; }

private:
    struct PreloadInfo;
    using Request = std::shared_ptr<PreloadInfo>;

    void announce(const Request& request);
    void announceNested(PreloadInfo& request);
    void work(const Request& request, void (*job)(PreloadInfo&));
    void check();
    void loadTextures(const Request& request);
    void texturesLoaded();
    static void complete(const PreloadInfo& request);

    std::deque<Request> found_; // by workers, for the main thread
    Request loading_;
    int taskCount_ = 0;
    unsigned turn_ = 0;
};
