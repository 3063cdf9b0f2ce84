#pragma once

#include "framework/crypto/BodyCipher.h"
#include "outside/HttpListener.h"
#include "outside/server/Endpoint.h"

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace outside {

class Journal;
class Progress;

// The game server. It keeps players, judges outfits, sells and gives, by the tables of the application package that the
// client reads as well. A request is one transaction: what it has changed is stored before it is answered, or undone.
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
    ~GameServer();

    // False when its port or its progress file can't be used.
    bool running() const;

    HttpListener& listener() { return listener_; }
    const HttpListener& listener() const { return listener_; }

    // UTC seconds: the engine's clock, moved to the world's calendar and by what tests want.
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
        std::size_t most = 0; // characters or elements; 0: as usual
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
    // Not enciphered yet.
    HttpReply answer(const HttpRequest& request, const Json& envelope);
    World openWorld();
    // Stores and keeps what has changed, or undoes it.
    bool commit(World& world);

    const Options options_;
    const ContentNetwork& contentNetwork_;
    Journal& journal_;
    const BodyCipher cipher_;
    const std::unordered_map<std::string_view, Row> rows_;
    const Content content_;
    const Gifts gifts_;
    std::atomic<int64_t> calendarShift_ = 0, clockShift_ = 0;

    std::mutex mutex_;                         // guards everything below
    const std::unique_ptr<Progress> progress_; // none without a file
    bool isOpen_ = false;
    World world_;

    HttpListener listener_; // the last to begin and the first to end
};

} // namespace outside
