#pragma once

#include "Classes/game/util/updates/UpdateOwner.h"
#include "framework/Singleton.h"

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

// Brings the game's files up to the release of the content delivery network, and repairs them. The title scene drives
// it and hears how it goes by "QzVersionManager".
class VersionManager : public Singleton<VersionManager>, private UpdateOwner {
public:
    std::string resVersion = "10000"; // of the resources in use, once the manifest is read
    std::string updateUrl;            // where the network's manifests lie; ends in "/"
    int initResSize = 300;            // megabytes that the first download of resources needs

    // At launch, before any asset is read: from then on downloaded files win over those of the application package.
    static void openUpdateDir();
    // Every table but the common constants is read again from its file at its next use.
    static void releaseAllConfigFilesInMemory();

    // Reads the local manifest. The answer comes later: InitSucceeded or InitFailed.
    void initAssetsManager();
    // Also after a failure. Ends in UpdateFinished, UpdateFailed, NoMemory or NeedApkUpdate.
    void startUpgradeDownloads();
    // Ends in ValidateSucceeded, or goes on as an update of what is missing or, with `byMd5`, damaged.
    void startResValidate(bool byMd5);
    // The title scene leaves or begins anew: what is under way stops.
    void removeListener() { dropAssetsManager(); }

    // Everything that was ever downloaded goes.
    // Nothing in the game calls this.
    static void removeUpdateDir();

private:
    void build();
    void onAssetsManagerReady() override;
    void onAssetsManagerEvent(const gxlib::GXEventAssetsManagerEx& event) override;
    void onDownloadProgress(const gxlib::GXEventAssetsManagerEx& event);
    void onUpgradeSuccess();

    bool builtAgain_ = false;
};
