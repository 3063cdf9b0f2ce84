#pragma once

#include "Classes/game/util/updates/UpdateOwner.h"
#include "framework/Singleton.h"

#include <string>

class PBase;

enum ZipUpdateState {
    ZIP_IDLE = 0,
    ZIP_STARTED = 1,
    ZIP_VERSION_FAILED = 2,
    ZIP_DOWNLOADING = 3,
    ZIP_DOWNLOAD_FAILED = 4,
    ZIP_UNZIPPING = 5,
    ZIP_FAILED = 6, // the package can't be installed
    ZIP_NO_SPACE = 7,
    ZIP_PAUSED = 8,
    ZIP_COPYING = 9,
    ZIP_DONE = 10,
};

// Downloads a package of resources while the player plays, one at a time, and raises "EVENT_ZIP_DOWNLOAD" at every
// change. What needs the further clothes begins with
//
//     if (InitZipManager::offerMissingClothes(scene)) return;
class InitZipManager : public AccountModel<InitZipManager>, private UpdateOwner {
public:
    static constexpr char Clothes[] = "3";

    // Whether the package is installed.
    static bool isUpdateZip(const std::string& group);
    static bool hasAllClothes() { return isUpdateZip(Clothes); }
    // False when there is nothing to download.
    static bool offerMissingClothes(PBase* scene);
    // Asks whether to download them, in the words for a closed door or for the settings. (scene/updates/ZipOffer.cpp)
    enum class Offer { AtFeature, InSettings };
    static void showNeedUpdateZipDialog(PBase* scene, Offer offer = Offer::AtFeature);
    // The text with "<network>" replaced by the kind of line that the phone is on.
    static std::string withNetworkName(std::string text);

    // True when a new download begins. One of this group that has failed or rests goes on.
    bool startUpdateZip(const std::string& group);
    // Pauses, or ends the pause.
    void pauseUpdate();
    // After a failure.
    void restartUpdate();

    ZipUpdateState state() const { return state_; }
    bool hasFailed() const;
    const std::string& groupName() const { return groupName_; }
    // Of the present step: fetching, unpacking or moving.
    float percent() const { return percent_; }
    const std::string& percentText() const { return percentText_; }
    const std::string& sizeText() const { return sizeText_; }

private:
    void begin();
    void onAssetsManagerReady() override;
    void onAssetsManagerEvent(const gxlib::GXEventAssetsManagerEx& event) override;
    void showProgress(ZipUpdateState state, float percent, std::string sizeText);
    void enter(ZipUpdateState state);

    ZipUpdateState state_ = ZIP_IDLE;
    std::string groupName_, percentText_, sizeText_;
    float percent_ = 0;
};
