#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <vector>

namespace engine {
class HttpRequest;
class Json;
} // namespace engine

// What a caller gets for its request: the server's reply code, 0 for success, and the reply's members, which it must
// not keep. Without a readable reply there are no members, and the code is one of those below.
using ReplyCallback = std::function<void(int code, const engine::Json* data)>;

namespace ReplyCode {
constexpr int Success = 0;
constexpr int Failed = -1;
constexpr int NoResponse = -1000;
} // namespace ReplyCode

// The requests whose senders still wait for an answer, those of the server client and of the login client together. A
// normal request belongs to the scene that sent it, an auto request or a transaction to the player who is logged in. A
// reply to a request that isn't listed any more reaches nobody.
class NetworkMsgQueue {
public:
    static void pushRequest(engine::HttpRequest* request, bool isAuto);
    // Strikes the request off and calls back, unless it isn't listed.
    static void executeResponse(const engine::HttpRequest* request, const ReplyCallback& reply, int code,
                                const engine::Json* data);

    // The scene is left.
    static void clearQueue();
    // The player has logged out. Whatever still arrives for the old session is dropped unread.
    static void clearAutoQueue();
    // Changes with each log-out.
    static int session();

private:
    struct Entry {
        engine::Ref<engine::HttpRequest> request;
        bool isAuto;
    };
    static std::vector<Entry> requests_;
    static int session_;
};
