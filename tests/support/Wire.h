#pragma once

#include "framework/crypto/BodyCipher.h"

#include <cstdint>
#include <rapidjson/document.h>
#include <string>
#include <string_view>

// The client's side of the wire without a client: requests as the game writes them, one connection for each.
namespace wire {

struct Reply {
    int status = 0; // 0: no reply
    std::string head, body;
};

// Sends bytes as they are and reads until the other side closes.
Reply sendBytes(int port, std::string_view bytes);
Reply get(int port, std::string_view path, std::string_view headers = {});
Reply post(int port, std::string_view path, std::string_view body, std::string_view headers = {});

// A player at the game server. Asks with enciphered envelopes and remembers who it is.
class Player {
public:
    explicit Player(int port);

    // Sends `data`, the members of the request as JSON without their braces. Answers "rt", or -1 for no readable reply;
    // the reply's members are then in `data`.
    int ask(std::string_view path, std::string_view data = {});
    // The same as a new attempt: with a transaction id of its own, as claims and purchases have.
    int askAnew(std::string_view path, std::string_view data = {});
    const rapidjson::Value& data() const { return reply_["data"]; }
    // A member of the last reply by its path, "/save/summary/gold"; -1 or "" when it isn't there.
    int64_t number(std::string_view path) const;
    std::string text(std::string_view path) const;
    bool has(std::string_view path) const;

    // The road of a new player up to the save; false when a step fails.
    bool begin();
    // The second start: logs in with what the first one stored.
    int logIn();

    std::string device = "3f2504e04f8911d39a0c0305e82c3301";
    std::string token;
    int code = 0;
    std::string password;
    char cipher = 'T'; // the one the reply shall have

private:
    std::string deviceInfo() const;

    const int port_;
    int attempts_ = 0;
    const BodyCipher cipher_;
    rapidjson::Document reply_;
};

} // namespace wire
