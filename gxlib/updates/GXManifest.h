#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace gxlib {

// Its numbers stand in stored manifests.
enum class DownloadState { Pending = 0, Downloading = 1, Downloaded = 2, Untracked = 3 };

struct ManifestAsset {
    std::string md5, path;
    bool compressed = false; // a zip, which is unpacked and not kept
    float size = 0;
    DownloadState downloadState = DownloadState::Untracked;
};

// A package: a zip with a whole group of resources, which the phone downloads.
struct ManifestInitRes {
    std::string name, md5, url, localPath;
    DownloadState downloadState = DownloadState::Pending;
};

struct DownloadUnit {
    std::string sourceUrl, storagePath, assetKey;
    float size = 0;
};
using DownloadUnits = std::map<std::string, DownloadUnit>;

// Below, at or above 0. Up to four numbers count, "1.9" is lower than "1.10"; other texts compare by their bytes.
int compareVersionTexts(const std::string& a, const std::string& b);

// A release of the game's files as a JSON file describes it: its version, where its files lie, the digest of each, and
// its packages. The file's document is kept, so that saving loses nothing that this class doesn't know. One thread at a
// time may use a manifest.
class GXManifest : public engine::Object {
public:
    enum class DiffKind { Added, Deleted, Modified };
    struct AssetDiff {
        ManifestAsset asset;
        DiffKind kind;
    };
    using Assets = std::unordered_map<std::string, ManifestAsset>;
    using Packages = std::map<std::string, ManifestInitRes>;
    using VersionCompare = std::function<int(const std::string&, const std::string&)>;

    // Held by the result alone, so workers may make one.
    static engine::Ref<GXManifest> create(const std::string& path = {});
    ~GXManifest() override;

    // --- files ---

    // Nothing is loaded afterwards when the file is missing or no manifest, names no version, or has a name in it that
    // isn't safe to store a file under.
    void parse(const std::string& path);
    // The same without assets and search paths.
    void parseVersion(const std::string& path);
    // A manifest that says nothing but this.
    void startWithVersion(const std::string& version);
    void clear();
    bool saveToFile(const std::string& path) const;

    bool isVersionLoaded() const { return model_.versionLoaded; }
    bool isLoaded() const { return model_.loaded; }

    // Nothing in the game calls these.
    bool isChecked() const { return model_.checked; }
    void setChecked(bool checked) { model_.checked = checked; }
    const std::string& getJsonUrl() const { return jsonUrl_; }

    // --- what it says ---

    const std::string& getVersion() const { return model_.version; }
    // The lowest application that can use this release.
    const std::string& getApkVersion() const { return model_.apkVersion; }
    const std::string& getInitResVersion() const { return model_.initResVersion; }
    int getInitResSize() const { return model_.initResSize; } // megabytes
    bool isDeZipInitRes() const { return model_.isDeZipInitRes; }
    const std::string& getPackageUrl() const { return model_.packageUrl; }
    const std::vector<std::string>& getGroups() const { return model_.groups; }
    const std::map<std::string, std::string>& getGroupVerions() const { return model_.groupVersions; }
    const Assets& getAssets() const { return model_.assets; }
    const Packages& getInitRes() const { return model_.initRes; }
    bool isUpdateInitRes(const std::string& name) const;

    // Below the address that the version check has named; "" before that.
    static std::string getManifestFileUrl();
    static std::string getVersionFileUrl();

    // Where its files lie; at first the folder of the manifest itself.
    void setRootDirectory(std::string folder) { rootDirectory_ = std::move(folder); }
    std::vector<std::string> getSearchPaths() const;
    // From then on its files win over all others.
    void prependSearchPaths() const;

    // Nothing in the game calls these.
    std::string getGroupVersion(const std::string& group) const;
    std::vector<std::string> getAssetFiles() const;
    bool validateAssetLocalFiles() const;

    // --- against another one ---

    // Equal versions count as greater, but for that of the application.
    bool versionGreater(const GXManifest& other, const VersionCompare& compare = {}) const;
    bool initResVersionGreater(const GXManifest& other) const;
    bool apkVersionGreater(const std::string& appVersion) const;
    // By digests alone.
    std::map<std::string, AssetDiff> genDiff(const GXManifest& newer) const;
    // The packages of `other` that this one doesn't know as downloaded; without names, all of them.
    Packages getUpdateInitResList(const GXManifest& other, const std::vector<std::string>& names = {}) const;
    // The assets that are pending or on their way.
    DownloadUnits genResumeAssetsList() const;

    // Nothing in the game calls these.
    bool versionEquals(const GXManifest& other) const;
    Packages getDecompressInitResList() const;

    // --- changes that are saved ---

    void setAssetDownloadState(const std::string& key, DownloadState state);
    void setInitResDownloadState(const std::string& name, DownloadState state);
    void setInitResVersion(const std::string& version);

    // Nothing in the game calls these.
    void setAssetMd5(const std::string& key, const std::string& md5);
    void setIsDeZipInitRes(bool flag);

    // --- changes that are not ---

    void setFileMd5(const std::string& key, const std::string& md5);
    void setVersion(std::string version) { model_.version = std::move(version); }
    // What has arrived on this device is nothing that the network can know.
    void forgetDownloadStates();

private:
    struct Model {
        bool checked = false, versionLoaded = false, loaded = false, isDeZipInitRes = true;
        std::string version, apkVersion, initResVersion, packageUrl;
        int initResSize = 0;
        std::vector<std::string> groups, searchPaths;
        std::map<std::string, std::string> groupVersions;
        Assets assets;
        Packages initRes;
    };
    struct Document;

    GXManifest();
    bool loadJson(const std::string& text);
    bool loadVersion();
    bool loadManifest();

    Model model_;
    std::unique_ptr<Document> document_;
    std::string rootDirectory_, jsonUrl_;
};

} // namespace gxlib
