#pragma once

#include "engine/core/Object.h"
#include "engine/platform/Transfer.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace engine {

// Fetches files. Callbacks come on the main thread, in order, never before start() has returned and never after the
// downloader has gone; they may start further tasks. It writes beside the target under a temporary name, creates
// missing folders, and replaces an existing target before it reports.
class Downloader : public Object {
public:
    struct Hints {
        int transfers = 32;
        float timeout = 40; // for connecting or standing still, not for the whole transfer
        std::string temporarySuffix = ".tmp";
    };
    struct Task {
        std::string id, url, path;
        int64_t mostBytes = LongestReply;
    };
    // The inner code is the number of the library, of the HTTP status, or of the system.
    enum Error { NoAnswer = 1, Refused, NotStored };

    Downloader();
    ~Downloader() override;
    bool init(Hints hints);
    void start(Task task);

    std::function<void(const Task&)> onFinished;
    // Comes only when the total is known.
    std::function<void(const Task&, int64_t received, int64_t total)> onProgress;
    std::function<void(const Task&, int code, int innerCode, const std::string& text)> onError;

private:
    struct Running;
    struct State;
    void startNext();
    void transfer(Task task);
    void finish(Running& transfer, const TransferReply& reply);
    // 0 for a file that is in its place.
    int store(const Running& transfer, const TransferReply& reply) const;

    std::unique_ptr<State> state_;
};

} // namespace engine
