/*
 * Answers the requests for several small services by their paths, with 404 as the reply that
 * stands unless a branch puts another in its place. Whichever branch ran, the request and its
 * reply go into the journal. The emergency address is shared with its setter under the mutex,
 * while the region flag is atomic and needs no lock.
 */
#include "outside/hosts/Neighbours.h"

#include "config/Settings.h"
#include "engine/core/Log.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "outside/Journal.h"

#include <string_view>

namespace outside {

namespace {

constexpr std::string_view page =
    "<!doctype html><html><head><meta charset=\"utf-8\"><title>News</title></head>"
    "<body style=\"font-family:sans-serif;text-align:center;background:#fff5f8;color:#5b4a52\">"
    "<h1>Welcome back!</h1>"
    "<p>The garden path is open, and the first visitors are waiting for something to wear.</p>"
    "<h2>New on the lane</h2>"
    "<p>Marigold has hung out her washing between the apple trees. Somebody should tell her that it's hers.</p>"
    "<h2>In the harbour</h2>"
    "<p>Captain Finn is looking for a first mate with a feeling for stripes.</p>"
    "<h2>At the winter fair</h2>"
    "<p>Bring mittens. Bring two pairs of mittens.</p>"
    "</body></html>";

} // namespace

// The listener is the last member, so what its handler uses is there before it starts and is
// destroyed after it.
Neighbours::Neighbours(Journal& journal, const std::string& host, int port)
    : journal_(journal), signingKey_(settings().keys.analyticsSigning),
      listener_(
          "other hosts", [this](const HttpRequest& request) { return handle(request); }, host, port)
{
}

void Neighbours::setEmergency(std::string address)
{
    std::lock_guard lock(mutex_);
    emergency_ = std::move(address);
}

HttpReply Neighbours::handle(const HttpRequest& request)
{
    const std::string& path = request.path;
    HttpReply reply{.status = 404, .body = {}, .headers = {}};
    if (path == "/iseu") {
        reply = {.status = 200, .body = insideEu_ ? "1" : "0", .headers = {}};
    } else if (path.starts_with("/v1/track/")) {
        reply = takeEvents(request);
    } else if (path == "/emergency.jsp") {
        // The lock ends with this branch and isn't held while the journal is written. An empty
        // address leaves the 404.
        std::lock_guard lock(mutex_);
        if (!emergency_.empty()) reply = {.status = 200, .body = emergency_ + '\n', .headers = {}};
    } else if (path == "/") {
        reply = {.status = 200, .body = std::string(page), .headers = {"Content-Type: text/html; charset=utf-8"}};
    }
    journal_.add(
        {.host = "neighbours", .path = path, .sent = request.body, .answered = reply.body, .status = reply.status});
    return reply;
}

HttpReply Neighbours::takeEvents(const HttpRequest& request) const
{
    // The signature is the digest of the body with the key behind it, so it has to be taken over
    // the body exactly as it came.
    if (request.header("sign") == ZvCryptUtils::MD5Digest(request.body + signingKey_))
        return {.status = 200, .body = "{}", .headers = {}};
    engine::Log::write(engine::Log::Warning, "outside", "analytics: a wrong signature");
    return {.status = 403, .body = "{}", .headers = {}};
}

} // namespace outside
