#pragma once

#include "engine/Object.h"

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

// Fetches files. Callbacks come on the main thread, in order, and never after the downloader has gone. It writes beside
// the target under a temporary name and replaces an existing target before it reports. A status of 400 and above is an
// error.
class Downloader : public Object {
public:
    struct Hints {
        int transfers = 32;
        float timeout = 40; // for connecting or standing still, not for the whole transfer
        std::string temporarySuffix = ".tmp";
    };
    struct Task {
        std::string id, url, path;
    };

    Downloader();
    ~Downloader() override;
    bool init(const Hints& hints);
    void start(const Task& task);

    std::function<void(const Task&)> onFinished;
    // Comes only when the total is known.
    std::function<void(const Task&, int64_t received, int64_t total)> onProgress;
    std::function<void(const Task&, int code, int innerCode, const std::string& text)> onError;

private:
    struct State;
    std::shared_ptr<State> state_;
};

} // namespace engine
