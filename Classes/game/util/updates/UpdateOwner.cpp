/*
 * Looks after the life of one assets manager: builds it, passes its events on, lets it go, and
 * counts failures for the subclasses. Creation answers through a callback, so awaited_ serves as a
 * token that tells whether the answer is still wanted. Building anew first drops the old manager
 * and the old counts.
 */
#include "Classes/game/util/updates/UpdateOwner.h"

#include "Classes/game/util/text/TextHelper.h"
#include "config/Settings.h"
#include "gxlib/updates/GXAssetsManagerEx.h"

using namespace gxlib;

UpdateOwner::UpdateOwner() = default;

UpdateOwner::~UpdateOwner() { dropAssetsManager(); }

void UpdateOwner::buildAssetsManager(bool initResOnly)
{
    dropAssetsManager();
    forgetTries();
    awaited_ = std::make_shared<bool>();
    const auto ready = [this, awaited = std::weak_ptr(awaited_)](GXAssetsManagerEx* manager) {
        // Dropping the manager or destroying the owner expires the token, and then `this` must not
        // be touched.
        if (awaited.expired()) return;
        assetsManager_ = manager;
        manager->appVersion = settings().application.version;
        listener_ = GXEventListenerAssetsManagerEx::create(manager, [this](const GXEventAssetsManagerEx& event) {
            if (event.manager == assetsManager_) onAssetsManagerEvent(event);
        });
        engine::Events::get().add(listener_);
        onAssetsManagerReady();
    };
    GXAssetsManagerEx::create(updateFiles::PackagedManifest, updateFiles::storageFolder(), initResOnly, ready);
}

void UpdateOwner::dropAssetsManager()
{
    awaited_ = nullptr;
    // The listener goes first, so nothing that stop() may raise comes back to the subclass.
    engine::Events::get().remove(std::exchange(listener_, nullptr));
    if (assetsManager_) std::exchange(assetsManager_, nullptr)->stop();
}

bool UpdateOwner::triesAgain()
{
    constexpr int Tries = 3;
    // Runs 1, 2, 0: the third failure gives false and leaves the count ready for three new tries.
    failures_ = (failures_ + 1) % Tries;
    return failures_ != 0;
}

void UpdateOwner::notePackageProgress(const GXEventAssetsManagerEx& event)
{
    // After a failure at 3,000,000 bytes, a fresh start from 0 clears the count only beyond that
    // mark.
    if (event.downloadedBytes <= furthest_) return;
    furthest_ = event.downloadedBytes;
    failures_ = 0;
}

void UpdateOwner::forgetTries() { furthest_ = failures_ = 0; }

std::string UpdateOwner::percentTextOf(float percent)
{
    char text[16];
    std::snprintf(text, sizeof text, "%.1f%%", percent);
    return text;
}

std::string UpdateOwner::sizeTextOf(const GXEventAssetsManagerEx& event)
{
    return TextHelper::bytesToDisplaySize(std::llround(event.downloadedBytes)) + '/' +
           TextHelper::bytesToDisplaySize(std::llround(event.totalBytes));
}
