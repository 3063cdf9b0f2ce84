#pragma once

#include "Classes/game/scene/SceneTable.h"
#include "engine/data/Files.h"
#include "gxlib/updates/GXEventAssetsManagerEx.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/Journey.h"
#include "tests/updates/Disk.h"

using Told = gxlib::GXEventAssetsManagerEx;

// A device on which nothing has been downloaded, and a network that publishes what a test wants.
class Updates : public Journey {
protected:
    static constexpr char Lost[] = "The parcel got lost", NoRoom[] = "Your device is full";

    Updates();
    ~Updates() override;

    // --- the network ---

    // The packed release with these files. Package "1", if there is one, is new as well.
    void publish(const std::string& version, const Texts& files, const Texts& firstPackage = {});
    outside::HttpListener& line() { return servers.contentNetwork.listener(); }
    std::size_t asked(const std::string& path) { return servers.journal.count(path); }
    // Requests for anything but manifests.
    std::size_t filesAsked();
    // From its next request on this path gets no answer, and time goes on meanwhile.
    void silence(const std::string& path, std::size_t afterRequests = 0);
    void mendLine();

    // --- the device ---

    void launch();
    void quit();
    // Removes all downloads.
    void reinstall();
    // The folders of updates, as a kill would leave them now.
    Texts downloads() const { return downloadsIn(writable); }
    static Texts downloadsIn(const std::string& writable);
    void restore(const Texts& downloads);
    // What the game gets when it reads this file.
    static std::string read(const std::string& name) { return engine::Files::get().readText(name); }
    // Hears the managers before their owners do.
    void whenTold(Told::EventCode code, std::function<void(const Told&)> action);

    // --- playing ---

    bool reachesButtons();
    // Waits for a popup with this text, lets the cause be mended, and takes the popup's first button.
    void goOnFromPopup(const std::string& text, const std::function<void()>& mend);
    void enterGame();
    // The game runs on the network's release: by its version and by each of its files.
    void expectWholeRelease();

    const std::string writable = engine::Files::get().writablePath(), storage = writable + "upgrade/";

private:
    const std::string packageRoot_ = engine::Files::get().packageRoot();
    const outside::Release packed_ = servers.contentNetwork.release();
    std::vector<engine::Ref<engine::EventListener>> listeners_;
};
