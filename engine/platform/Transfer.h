#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One HTTP exchange. Http and Downloader are made of these. One worker moves the bytes of all; functions are called on
// the main thread unless they say otherwise.
namespace engine {

struct TransferReply {
    int status = -1; // -1 when no whole exchange took place
    std::string headers, body;
    int error = 0; // the library's number, with its text
    std::string errorText;
};

// Whoever answers without an end would fill the memory or the disk.
constexpr int64_t LongestReply = 8 << 20, LongestFile = 256 << 20;

struct Transfer {
    std::string url;
    std::vector<std::string> headers; // sent exactly as they are
    std::optional<std::string> post;  // without it the exchange is a GET
    // Seconds of the engine's clock: until the connection stands, and without any byte moving.
    float connectTimeout = 30, silenceTimeout = 60;
    // The first byte that is wanted. A peer that only has the whole ends the exchange with CURLE_RANGE_ERROR.
    int64_t start = 0;

    // A longer body is broken off, and the exchange ends with CURLE_FILESIZE_EXCEEDED.
    int64_t mostBytes = LongestReply;
    // Gets the body piece by piece on the worker and answers false to give up. Without it the reply holds the body.
    std::function<bool(std::string_view)> receive;
    // At most once a frame, when the total is known.
    std::function<void(int64_t received, int64_t total)> progress;
    // Exactly once, never before startTransfer has returned.
    std::function<void(TransferReply&)> done;
};

// The answer is a number for stopTransfer.
int startTransfer(Transfer transfer);
// Ends it in silence: neither progress nor done will come.
void stopTransfer(int id);

} // namespace engine
