#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

// Fetches single files over HTTP or HTTPS, each on a thread of its own, into the target's name with ".tmp" appended.
// It must be held by a shared pointer. Callbacks come on the main thread, and not after it has gone; only an error
// before the transfer is told at once. It never tries again by itself.
class CurDownloader : public std::enable_shared_from_this<CurDownloader> {
public:
    enum class ErrorCode {
        CreateFileFailed = 0,
        TransferFailed = 1, // of a resumable transfer
        CodedFailure = 5,   // the file can't be closed or renamed; the auxiliary code is the system's
        CurlFailure = 6,    // of a plain transfer
        InvalidStoragePath = 7,
        TimedOut = 9, // of a resumable transfer
    };
    struct Error {
        ErrorCode code{};
        int auxiliaryCode = 0, curlCode = 0;
        std::string message, requestId;
    };

    std::function<void(const Error&)> errorCallback;
    // A resumed transfer counts only the bytes that were missing.
    std::function<void(double total, double downloaded, const std::string& url, const std::string& requestId)>
        progressCallback;
    std::function<void(const std::string& url, const std::string& storagePath, const std::string& requestId)>
        successCallback;

    // Nothing in the game calls these.

    // Seconds; 0 for none. A negative one is ignored.
    int getConnectionTimeout() const { return connectionTimeout_; }
    void setConnectionTimeout(int seconds);
    // The file gets its name when it is whole; a failure leaves nothing behind.
    void downloadSync(const std::string& url, const std::string& storagePath, const std::string& requestId);
    void downloadAsync(const std::string& url, const std::string& storagePath, const std::string& requestId);
    // The temporary file stays, however it ends: for the receiver to check and rename, or to be resumed.
    void downLoadFileAsync(const std::string& url, const std::string& directory, const std::string& fileName,
                           bool resume);
    // Blocks. -1 when the request fails or the server names no size.
    static int64_t getContentSize(const std::string& url);
    static std::string getFileNameFromUrl(const std::string& url);

private:
    class Transfer;
    // Null after an error.
    std::shared_ptr<Transfer> prepareDownload(const std::string& url, const std::string& storagePath,
                                              const std::string& requestId, bool resume);

    int connectionTimeout_ = 5;
};
