#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {
struct TransferReply;
}

namespace outside {

// The download service of the Android side: fetches one package at a time, checks it and tells the client how it goes.
// A package that was paused goes on where it stopped.
class PackageService {
public:
    // Codes and texts as the client's entry point takes them.
    using Tell = std::function<void(int code, const std::string& text)>;

    PackageService(std::string folder, Tell tell);
    ~PackageService();

    // "url,md5,address of the report service"
    void fetch(const std::string& order);
    void pause();

private:
    struct Part;
    void start();
    void finish(const engine::TransferReply& reply);
    // The next order begins anew.
    void giveUp(int code, const std::string& message);
    void tellFailure(int code, const std::string& message);

    const std::string folder_, unfinished_;
    const Tell tell_;
    std::string url_, digest_;
    std::shared_ptr<Part> part_; // what has come so far of an unfinished package
    int transfer_ = 0;           // 0 while none runs
};

} // namespace outside
