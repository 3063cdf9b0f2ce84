#pragma once

#include "engine/core/Events.h"

#include <functional>
#include <string>

namespace gxlib {

class GXAssetsManagerEx;

// What an assets manager tells its owner. It lives as long as its dispatch.
class GXEventAssetsManagerEx : public engine::Event {
public:
    enum class EventCode {
        NO_LOCAL_MANIFEST,
        INIT_RES_DOWNLOAD_FAILED, // the line; worth another try
        MANIFEST_DOWNLOAD_FAILED,
        VERSION_DOWNLOAD_FAILED,
        MANIFEST_PARSE_FAILED,
        NEW_VERSION_FOUND,
        ALREADY_UP_TO_DATE,
        DOWNLOAD_PROGRESS,
        FILE_READY,
        FILE_FAILED, // the others go on
        UPDATE_DONE,
        UPDATE_INCOMPLETE,
        UNZIP_FAILED,
        INIT_RES_FAILED, // the package itself
        STORAGE_FULL,
        CHECK_PROGRESS,
        MOVE_PROGRESS,
        ASSETS_INVALID,
        ASSETS_VALID,
        INIT_RES_UPDATED,
        NEED_APP_UPGRADE,
        INIT_RES_REQUIRED,
        UNZIP_PROGRESS,
    };

    using Event::Event;

    EventCode code{};
    GXAssetsManagerEx* manager = nullptr;
    std::string assetId; // an asset's key, one of the manager's identifiers, or nothing
    std::string message;
    int errorCode = 0, internalErrorCode = 0; // of the downloader
    float percent = 0, percentByFile = 0;
    double totalBytes = 0, downloadedBytes = 0;
};

// Hears the events of all managers: the event says whose it is. Its owner adds it to the dispatcher, and removes it.
class GXEventListenerAssetsManagerEx : public engine::EventListener {
public:
    using Handler = std::function<void(const GXEventAssetsManagerEx&)>;
    static constexpr char LISTENER_ID[] = "GXAssetsManagerEx";

    static GXEventListenerAssetsManagerEx* create(const GXAssetsManagerEx* manager, Handler handler);
    GXEventListenerAssetsManagerEx* clone() const { return create(manager_, handler_); }
    bool checkAvailable() const { return manager_ && handler_; }

    void handle(engine::Event& event) override;

private:
    GXEventListenerAssetsManagerEx(const GXAssetsManagerEx* manager, Handler handler);

    const GXAssetsManagerEx* manager_;
    Handler handler_;
};

} // namespace gxlib
