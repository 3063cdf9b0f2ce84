#pragma once

#include "engine/core/Object.h"

#include <concepts>
#include <functional>
#include <memory>
#include <vector>

namespace engine {
class HttpRequest;
class Json;
} // namespace engine

// How an answer is treated that comes after its caller has heard of a failure. For requests that count once; Attempts.h
// says when that happens.
struct LateAnswer {
    // Books what a success has brought, and shows the rewards. It touches no screen and goes on to no next step.
    // Without it the whole save is read again.
    std::function<void(const engine::Json& reply)> book;
    // False for a success that can't be booked. The server is then asked once more what it said.
    std::function<bool(const engine::Json& reply)> isWhole;
    // The same for all tries of one deed. Only for those that she has earned by something (NetworkData::isEarned).
    const void* deed = nullptr;
};

// What a caller gets for its request: the server's reply code, 0 for success, and the reply's members, which it must
// not keep. Without a readable reply there are no members, and the code is one of those below.
//
//     NetworkDataHelper::stageClear(level, outfit, {whileShown([this](int code, const Json* data) { ... }),
//                                                   {.book = [level](const Json& reply) { bookResult(level, reply);
//                                                   }}});
class ReplyCallback : public std::function<void(int code, const engine::Json* data)> {
public:
    using Function = std::function<void(int code, const engine::Json* data)>;

    ReplyCallback() = default;
    template <class Callable>
    requires(!std::derived_from<std::remove_cvref_t<Callable>, ReplyCallback> &&
             std::constructible_from<Function, Callable>) ReplyCallback(Callable&& reply)
        : Function(std::forward<Callable>(reply))
    {
    }
    ReplyCallback(Function reply, LateAnswer late)
        : Function(std::move(reply)), late(std::make_shared<const LateAnswer>(std::move(late)))
    {
    }

    std::shared_ptr<const LateAnswer> late;
};

namespace ReplyCode {
constexpr int Success = 0;
constexpr int Failed = -1;
constexpr int NoResponse = -1000;
// Kinds of failure that only Attempts tells apart; all others hear Failed.
constexpr int Unreadable = -1002, NoSuchPath = -1003, NotStored = -1005;
constexpr bool isFailure(int code)
{
    return code == Failed || code == NoResponse || code == Unreadable || code == NoSuchPath || code == NotStored;
}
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
