#pragma once

#include "outside/HttpListener.h"

#include <atomic>
#include <mutex>
#include <string>

namespace outside {

class Journal;

// The small hosts that the game talks to besides its own server: region service, analytics partner, and the maker's web
// pages. One listener serves them all, for their paths differ.
class Neighbours {
public:
    explicit Neighbours(Journal& journal, const std::string& host = "127.0.0.1", int port = 0);

    HttpListener& listener() { return listener_; }
    const HttpListener& listener() const { return listener_; }

    // What the region service says of the player.
    void setInsideEu(bool inside) { insideEu_ = inside; }
    // The page that the emergency notice leads to; without one there is no emergency.
    void setEmergency(std::string address);

private:
    HttpReply handle(const HttpRequest& request);
    HttpReply takeEvents(const HttpRequest& request) const;

    Journal& journal_;
    const std::string signingKey_;
    std::atomic<bool> insideEu_ = false;
    std::mutex mutex_;
    std::string emergency_;
    HttpListener listener_;
};

} // namespace outside
