#pragma once

#include <cstddef>
#include <optional>
#include <string>

namespace outside {

// Something that goes wrong when a test wants it: for which path, how often, and what. It wins over the normal answer;
// several switches may be set at once.
struct Fault {
    std::string path; // "/getsave", a file of the content network, or empty for every request
    int times = 1;    // -1: until the faults are cleared

    // The connection
    std::optional<int> status;
    bool dropBefore = false;               // the connection closes and nothing was done
    bool dropAfter = false;                // the work is done, but the connection closes without a reply
    double delay = 0;                      // seconds before the reply goes out
    bool hold = false;                     // the reply waits until the listener's release()
    std::optional<std::size_t> cut;        // only so many bytes of the body, which look like the whole
    std::optional<std::size_t> breakAfter; // the connection closes after so many bytes of the body
    int bytesPerSecond = 0;                // above 0: a slow line
    bool unknownLength = false;            // the reply doesn't announce its size

    // The game server's reply
    std::optional<int> rt;
    std::string message, url;        // "smsg" and "url" of a maintenance reply
    std::optional<char> cipher;      // 'N', 'C' or 'T', whatever the client asked for
    std::optional<std::string> auth; // the whole header line that names the cipher; empty for none
    std::optional<std::string> text; // the reply's text before it is enciphered
    std::string without;             // a member taken out of the reply, "/data/save/summary"
};

} // namespace outside
