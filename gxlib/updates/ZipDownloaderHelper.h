#pragma once

#include "framework/Singleton.h"

#include <functional>
#include <string>

// This end of the phone's download service, which fetches one package at a time and checks its digest. Results come on
// the main thread. Each failure is reported to the game server, whether anybody listens or not.
class ZipDownloaderHelper : public Singleton<ZipDownloaderHelper> {
public:
    // All other codes count as NoConnection.
    enum Error { NoConnection = -1, Refused = -2, NotInstallable = -3 };

    // Also goes on with a package that was paused.
    void DownloadZip(const std::string& url, const std::string& md5);
    void pauseDownload();

    const void* receiver = nullptr; // whose callbacks these are
    std::function<void(const std::string& zipPath)> successCallback;
    std::function<void(double total, double downloaded)> progressCallback;
    std::function<void(int code, const std::string& message)> errorCallback;
    void clearData();

    static void native_callback(int actionType, const std::string& param);

private:
    static void sendErrorMessage(int code, const std::string& message);
};
