#pragma once

#include "framework/crypto/BodyCipher.h"
#include "outside/HttpListener.h"
#include "outside/server/Endpoint.h"

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <unordered_map>
#include <vector>

namespace outside {

class Journal;

// The game server. It keeps players, judges outfits, sells and gives, by the tables of the application package that the
// client reads as well.
class GameServer {
public:
    struct Options {
        std::string progressFile; // empty: nothing outlives the server
        std::string startFile = "content/server/start.json";
        std::string host = "127.0.0.1";
        int port = 0; // 0: a free one
        unsigned seed = 1;
    };

    GameServer(const Options& options, const ContentNetwork& contentNetwork, Journal& journal);

    HttpListener& listener() { return listener_; }
    const HttpListener& listener() const { return listener_; }

    // UTC seconds: the engine's clock, moved by what tests want.
    int64_t now() const;
    void shiftClock(int64_t seconds) { clockShift_ += seconds; }

    // Looks at the server's memory, or changes it, while no request is at work.
    void change(const std::function<void(World&)>& change);
    // Cheap: tests can begin from a state that an earlier one reached.
    World snapshot();
    void restore(World world);

    struct Key {
        std::string name;
        std::string_view kind; // "i", "t", "[]" or "{}"
        bool optional = false;
    };
    struct Row {
        const Endpoint* endpoint;
        std::vector<Key> keys;
    };
    // All endpoints by their paths, with what a request must hold.
    static std::unordered_map<std::string_view, Row> rows();

private:
    static std::vector<Key> keysOf(std::string_view list);
    HttpReply handle(const HttpRequest& request);
    std::string answer(const HttpRequest& request, const Json& envelope);
    int findSender(const Json& envelope, Call& call);
    int answerOnce(Call& call, const Endpoint& endpoint);
    void keepProgress(std::stop_token stop);

    const Options options_;
    const ContentNetwork& contentNetwork_;
    Journal& journal_;
    const BodyCipher cipher_;
    const std::unordered_map<std::string_view, Row> rows_;
    const Gifts gifts_;
    std::atomic<int64_t> clockShift_ = 0;

    std::mutex mutex_; // guards everything below
    World world_;
    bool changed_ = false;
    std::condition_variable_any wake_;

    // These end in the opposite order: first no more requests come, then the last changes are written.
    std::jthread keeper_;
    HttpListener listener_;
};

} // namespace outside
