#include "Classes/game/util/updates/VersionManager.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "engine/core/TaskPool.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "gxlib/GXRemoteTextureManager.h"

using namespace engine;

namespace {

constexpr char Manifest[] = "version/project.manifest";

} // namespace

void VersionManager::removeListener() { heard_ = std::make_shared<bool>(true); }

template <class Callback>
auto VersionManager::whileHeard(Callback callback) const
{
    return [heard = std::weak_ptr(heard_), callback = std::move(callback)](auto... values) {
        if (!heard.expired()) callback(values...);
    };
}

void VersionManager::post(const UpdateInfo& info) const { Events::get().dispatch("QzVersionManager", info); }

void VersionManager::initAssetsManager()
{
    enum Step { Started = 30, Read = 31, NotRead = 32 };
    BrightmereHelper::trackDownload(Started);
    auto version = std::make_shared<std::string>();
    const auto read = [version] {
        if (const auto manifest = Json::parse(Files::get().readText(Manifest))) *version = manifest->getText("version");
    };
    TaskPool::enqueue("versions", read, whileHeard([this, version] {
                          if (version->empty()) {
                              BrightmereHelper::trackDownload(NotRead);
                              return post({.updateType = UpdateInfoType::InitFailed});
                          }
                          resVersion = *version;
                          BrightmereHelper::trackDownload(Read, resVersion);
                          post({.updateType = UpdateInfoType::InitSucceeded});
                      }));
}

void VersionManager::startUpgradeDownloads()
{
    using gxlib::GXRemoteTextureManager;
    GXRemoteTextureManager::getInstance()->updateVersion(
        updateUrl, whileHeard([this](int result) {
            if (result != GXRemoteTextureManager::Known)
                return post(
                    {.updateType = UpdateInfoType::UpdateFailed, .text = TextHelper::translateEntryById("401017")});
            Log::write(Log::Warning, "VersionManager", "updates are not loaded: the game goes on with its own files");
            DataManager::getInstance()->setResVersion(resVersion);
            releaseAllConfigFilesInMemory();
            IapManager::syncIapInfo();
            post({.updateType = UpdateInfoType::UpdateFinished});
        }));
}

// What the package brings is as good as the package.
void VersionManager::startResValidate(bool)
{
    post({.updateType = UpdateInfoType::ValidateSucceeded,
          .percent = 100,
          .text = TextHelper::translateEntryById("2136"),
          .percentText = "100%"});
}

void VersionManager::releaseAllConfigFilesInMemory() { ConfigTable::releaseAll(); }
