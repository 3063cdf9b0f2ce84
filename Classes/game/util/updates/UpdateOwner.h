#pragma once

#include "engine/core/Object.h"

#include <memory>
#include <string>

namespace engine {
class EventListener;
}
namespace gxlib {
class GXAssetsManagerEx;
class GXEventAssetsManagerEx;
} // namespace gxlib

// What those have in common who run an assets manager on the game's files: they hear its events and no others, stop it
// when they let go of it, and give a bad line three tries.
class UpdateOwner {
protected:
    UpdateOwner();
    virtual ~UpdateOwner();

    // Instead of the present one. There is none until onAssetsManagerReady().
    void buildAssetsManager(bool initResOnly);
    void dropAssetsManager();
    virtual void onAssetsManagerReady() = 0;
    virtual void onAssetsManagerEvent(const gxlib::GXEventAssetsManagerEx& event) = 0;

    // Counts a failure. False at the third in a row, which the player has to hear of.
    bool triesAgain();
    // Only a package that gets further than ever earns new tries: one that begins and fails would never end.
    void notePackageProgress(const gxlib::GXEventAssetsManagerEx& event);
    void forgetTries();

    // "37.5%" and "1.50 MB/4.00 MB"
    static std::string percentTextOf(float percent);
    static std::string sizeTextOf(const gxlib::GXEventAssetsManagerEx& event);

    engine::Ref<gxlib::GXAssetsManagerEx> assetsManager_;

private:
    engine::Ref<engine::EventListener> listener_;
    std::shared_ptr<bool> awaited_; // there while a manager is being built
    int failures_ = 0;
    double furthest_ = 0;
};
