#pragma once

#include "Classes/game/util/state/Singleton.h"

#include <memory>
#include <string>

// What the update tells the title scene, as the payload of "QzVersionManager". The scene's source says what it does.
enum class UpdateInfoType : int {
    Progress = 1,
    NeedApkUpdate = 2,
    PlainProgress = 3,
    UpdateFinished = 4,
    UpdateFailed = 5,
    NeedInitResUpdate = 6,
    NoMemory = 7,
    ValidateSucceeded = 8,
    ValidateFailed = 9,
    InitSucceeded = 10,
    InitFailed = 11,
    ShowUpdateUrl = 12,
};

struct UpdateInfo {
    UpdateInfoType updateType{};
    float percent = 0;
    std::string text;
    std::string percentText;
    std::string sizeText;
    std::string countText;
};

// The version of the game's resources, by the manifests of the package and of the content delivery network. A release
// of the network that is newer than the package is noticed but not loaded: the game goes on with what it has.
class VersionManager : public Singleton<VersionManager> {
public:
    std::string resVersion = "10000"; // of the resources in use, once the manifest is read
    std::string updateUrl;            // where the network's manifests lie; ends in "/"
    int initResSize = 300;            // megabytes that the first download of resources needs

    // Reads the local manifest. The answer comes later: InitSucceeded or InitFailed.
    void initAssetsManager();
    // Answers UpdateFinished or UpdateFailed.
    void startUpgradeDownloads();
    // Answers ValidateSucceeded or ValidateFailed.
    void startResValidate(bool all);
    // The title scene leaves: what still comes isn't told any more.
    void removeListener();

    // Every table is read again from its file at its next use.
    static void releaseAllConfigFilesInMemory();

private:
    void post(const UpdateInfo& info) const;
    template <class Callback>
    auto whileHeard(Callback callback) const;

    std::shared_ptr<bool> heard_ = std::make_shared<bool>(true);
};
