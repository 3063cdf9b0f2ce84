#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>

namespace outside {

// The download service of the Android side: fetches one package at a time, checks it and tells the client how it goes.
// A package that was paused goes on where it stopped.
class PackageService {
public:
    // Codes and texts as the client's entry point takes them.
    using Tell = std::function<void(int code, const std::string& text)>;

    PackageService(std::string folder, Tell tell) : folder_(std::move(folder)), tell_(std::move(tell)) {}
    ~PackageService() { pause(); }

    // "url,md5,address of the report service"
    void fetch(const std::string& order);
    void pause();

private:
    // What has come so far. The transfer's worker writes, the main thread reads when it is over or paused.
    struct Bytes {
        std::mutex mutex;
        std::string text;
    };
    void finish(int status, const std::string& error);
    void fail(int code, const std::string& message);

    const std::string folder_;
    const Tell tell_;
    std::string url_, digest_;
    std::shared_ptr<Bytes> bytes_;
    std::size_t start_ = 0; // of the running transfer
    int transfer_ = 0;      // 0 while none runs
};

} // namespace outside
