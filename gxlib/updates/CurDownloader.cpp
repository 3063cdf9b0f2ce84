/*
 * Checks the target path and opens the temporary file on the caller's thread, then hands all that
 * the request needs to a Transfer. That runs libcurl either right there or on a detached thread.
 * It knows its downloader only by a weak pointer, and posts progress and outcome to the main
 * thread, where the pointer is locked before a callback is called. A plain transfer ends in a
 * rename or a removal, a resumable one leaves the temporary file to its receiver.
 */
#include "gxlib/updates/CurDownloader.h"

#include "engine/core/Background.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Files.h"

#include <cerrno>
#include <cstdio>
#include <curl/curl.h>
#include <thread>

using namespace engine;

namespace {

constexpr char Separators[] = "/\\", Temporary[] = ".tmp";

// One request of the library, with what all have in common.
class Handle {
public:
    // The empty proxy also overrides one from the environment. Without NOSIGNAL the library could
    // use signals for its timeouts, which doesn't go with several threads. FAILONERROR turns a
    // status of 400 or more into an error, so that an error page isn't taken for the file.
    explicit Handle(const std::string& url)
    {
        set(CURLOPT_URL, url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_PROXY, "");
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_FAILONERROR, 1L);
        set(CURLOPT_SSLVERSION, long{CURL_SSLVERSION_TLSv1_2}); // certificate and host are verified by default
    }
    // The library's function is variadic, so the value must already have the type that the option
    // expects: 1L, not 1.
    void set(CURLoption option, auto value) { curl_easy_setopt(get(), option, value); }
    // A handle that couldn't be made is null and ends here as CURLE_FAILED_INIT.
    CURLcode perform() { return get() ? curl_easy_perform(get()) : CURLE_FAILED_INIT; }
    CURL* get() const { return handle_.get(); }

private:
    std::unique_ptr<CURL, void (*)(CURL*)> handle_{curl_easy_init(), &curl_easy_cleanup};
};

// A transfer is given up when it has been slower than this for so long.
struct Patience {
    long bytesPerSecond, seconds;
};

void runOnThread(std::function<void()> work)
{
    std::thread([work = std::move(work), job = std::make_unique<Background::Job>()] { work(); }).detach();
}

} // namespace

// Has all that it needs of its own, so the downloader may go meanwhile.
class CurDownloader::Transfer {
public:
    std::weak_ptr<CurDownloader> downloader;
    std::string url, storagePath, requestId;
    long connectionTimeout = 0;

    bool open(bool resume)
    {
        // "ab" keeps the bytes of an earlier attempt and writes behind them, "wb" starts from an
        // empty file.
        file_.reset(std::fopen((storagePath + Temporary).c_str(), resume ? "ab" : "wb"));
        return file_ != nullptr;
    }

    void download()
    {
        const CURLcode result = perform({1, 5}, 0);
        // The order matters: closing writes out what is still buffered, and only a file that
        // closed without an error gets its final name.
        if (result == CURLE_OK && close() && Files::get().rename(storagePath + Temporary, storagePath))
            return notifySuccess();
        // Built before the removal below, which could change the errno that notStored() reads.
        const Error error = result == CURLE_OK ? notStored() : curlFailure(result);
        Files::get().removeFile(storagePath + Temporary);
        notifyError(error);
    }

    void downLoadFile()
    {
        constexpr Patience patience{30, 60};
        // With 1000 bytes in the temporary file the request starts at byte 1000. A file just
        // opened with "wb" has none, so the whole is asked for.
        CURLcode result = perform(patience, Files::get().fileSize(storagePath + Temporary));
        if (result == CURLE_RANGE_ERROR && open(false)) result = perform(patience, 0); // the server only has the whole
        // Closed whatever the result, so that all received bytes are in the file before the
        // receiver hears of the end.
        const bool isStored = close();
        if (result == CURLE_OK) return isStored ? notifySuccess() : notifyError(notStored());
        // A connection that takes too long and a transfer that stays too slow both come as
        // CURLE_OPERATION_TIMEDOUT.
        notifyError({.code = result == CURLE_OPERATION_TIMEDOUT ? ErrorCode::TimedOut : ErrorCode::TransferFailed});
    }

private:
    CURLcode perform(Patience patience, curl_off_t start)
    {
        Handle handle(url);
        handle.set(CURLOPT_WRITEDATA, file_.get());
        handle.set(CURLOPT_RESUME_FROM_LARGE, start);
        // Progress is off by default; without this the function below would not be called.
        handle.set(CURLOPT_NOPROGRESS, 0L);
        handle.set(CURLOPT_XFERINFOFUNCTION, &downloadProgressFunc);
        handle.set(CURLOPT_XFERINFODATA, this);
        handle.set(CURLOPT_CONNECTTIMEOUT, connectionTimeout);
        handle.set(CURLOPT_LOW_SPEED_LIMIT, patience.bytesPerSecond);
        handle.set(CURLOPT_LOW_SPEED_TIME, patience.seconds);
        return handle.perform();
    }

    // Static, as the library takes a plain function pointer. It is also called when nothing has
    // arrived, so only a changed byte count is posted.
    static int downloadProgressFunc(void* transfer, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
    {
        Transfer& self = *static_cast<Transfer*>(transfer);
        if (std::exchange(self.downloaded_, received) != received)
            self.post(&CurDownloader::progressCallback, static_cast<double>(total), static_cast<double>(received),
                      self.url, self.requestId);
        // Any other value than 0 could abort the transfer.
        return 0;
    }

    // The pointer is released first, so that the deleter doesn't close the file a second time.
    // False also when no file is open.
    bool close() { return file_ && std::fclose(file_.release()) == 0; }

    Error notStored() const
    {
        // Taken before the strings are built, as an allocation may change errno.
        const int code = errno;
        return {ErrorCode::CodedFailure, code, 0, "Can not store file " + storagePath, requestId};
    }

    Error curlFailure(CURLcode result) const
    {
        const std::string message = result == CURLE_FAILED_INIT ? "Can not init curl with curl_easy_init"
                                                                : std::string("Unable to download file: [curl error]") +
                                                                      curl_easy_strerror(result);
        return {ErrorCode::CurlFailure, 0, result, message, requestId};
    }

    void notifySuccess() const { post(&CurDownloader::successCallback, url, storagePath, requestId); }
    void notifyError(const Error& error) const { post(&CurDownloader::errorCallback, error); }

    // The values are copied into the closure, since the transfer may be gone when it runs. The
    // callback is looked up only then, so the one set at that moment counts, and an empty one is
    // skipped. The lock keeps the downloader alive during the call.
    void post(auto callback, auto... values) const
    {
        Scheduler::get().runOnMainThread([downloader = downloader, callback, values...] {
            if (const auto held = downloader.lock(); held && (*held).*callback) ((*held).*callback)(values...);
        });
    }

    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file_{nullptr, &std::fclose};
    curl_off_t downloaded_ = 0;
};

void CurDownloader::setConnectionTimeout(int seconds)
{
    if (seconds >= 0) connectionTimeout_ = seconds;
}

std::shared_ptr<CurDownloader::Transfer> CurDownloader::prepareDownload(const std::string& url,
                                                                        const std::string& storagePath,
                                                                        const std::string& requestId, bool resume)
{
    const auto fail = [&](ErrorCode code, const std::string& message) {
        if (errorCallback) errorCallback({.code = code, .message = message, .requestId = requestId});
        return nullptr;
    };
    // The path needs a folder: "a.zip" is refused, "files/a.zip" is taken.
    if (storagePath.find_first_of(Separators) == std::string::npos)
        return fail(ErrorCode::InvalidStoragePath, "Invalid url or filename not exist error: " + url);

    const auto transfer = std::make_shared<Transfer>();
    transfer->downloader = weak_from_this();
    transfer->url = url;
    transfer->storagePath = storagePath;
    transfer->requestId = requestId;
    transfer->connectionTimeout = connectionTimeout_;
    if (transfer->open(resume)) return transfer;
    const int code = errno;
    return fail(ErrorCode::CreateFileFailed,
                "Can not create file " + storagePath + Temporary + ": errno " + std::to_string(code));
}

void CurDownloader::downloadSync(const std::string& url, const std::string& storagePath, const std::string& requestId)
{
    // Blocks until the transfer ends, but its outcome still goes through the scheduler.
    if (const auto transfer = prepareDownload(url, storagePath, requestId, false)) transfer->download();
}

void CurDownloader::downloadAsync(const std::string& url, const std::string& storagePath, const std::string& requestId)
{
    if (const auto transfer = prepareDownload(url, storagePath, requestId, false))
        runOnThread([transfer] { transfer->download(); });
}

void CurDownloader::downLoadFileAsync(const std::string& url, const std::string& directory, const std::string& fileName,
                                      bool resume)
{
    // Folder and name are joined as they are, so the folder must end in a separator: "a/b" and "c"
    // would give "a/bc". The name also serves as the request's id.
    if (const auto transfer = prepareDownload(url, directory + fileName, fileName, resume))
        runOnThread([transfer] { transfer->downLoadFile(); });
}

int64_t CurDownloader::getContentSize(const std::string& url)
{
    Handle handle(url);
    // Asks for the headers alone, so that nothing of the file is transferred.
    handle.set(CURLOPT_NOBODY, 1L);
    curl_off_t size = -1;
    if (handle.perform() == CURLE_OK) curl_easy_getinfo(handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    return size;
}

// "a/b.zip" gives "b.zip" and "a/" gives an empty name. A query isn't cut off: "a/b.zip?x=1" gives
// "b.zip?x=1".
std::string CurDownloader::getFileNameFromUrl(const std::string& url)
{
    const std::size_t separator = url.find_last_of(Separators);
    return separator == std::string::npos ? std::string() : url.substr(separator + 1);
}
