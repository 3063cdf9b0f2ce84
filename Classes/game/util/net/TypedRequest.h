#pragma once

#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "engine/data/Value.h"

#include <deque>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// One kind of request to the game server. It is called like a function: first the arguments that its keys name, then
// the callback for the reply, which may be left out. Whoever asks covers the screen meanwhile, and tells of a failure:
//
//     constexpr TypedRequest<int> askForChapter{"/getca", "chapter"};
//
//     showCoverLayer(true);
//     askForChapter(chapter, whileShown([this](int code, const Json* data) {
//         hideCoverLayer();
//         if (code != ReplyCode::Success) return tell(texts::DidNotWork);
//         ...
//     }));
template <class... Arguments>
class TypedRequest;

// The part of a request that needs no types, and the function that sends them all.
struct RequestRow {
    enum Flags {
        Standard = 0,
        Stamina = 1,  // carries the player's stamina
        ZeroTime = 2, // carries no time
        Auto = 4,     // outlives the scene, overtakes others, fails in silence
        Once = 8,     // a second one would change something again: see NetworkData::addTransactionId
        Repeat = 16,  // with Once: tells whether it is tried again
        Earned = 32,  // with Once: she has shared something for it (NetworkData::isEarned)
    };

    const char* path;
    std::string_view keys; // "stage num", one for each argument
    int flags;

    void send(engine::ValueList arguments, ReplyCallback reply) const;

    // As requests carry them. Texts are escaped.
    static engine::Value value(int number) { return number; }
    static engine::Value value(bool flag) { return static_cast<int>(flag); }
    static engine::Value value(const std::string& text);
    template <class List>
    static engine::Value value(const List& list)
    {
        engine::ValueList values;
        for (const auto& element : list) values.push_back(value(element));
        return values;
    }
};

template <class... Arguments>
class TypedRequest {
public:
    consteval TypedRequest(const char* path, std::string_view keys = {}, int flags = RequestRow::Standard)
        : row_{path, keys, flags}
    {
        std::size_t count = keys.empty() ? 0 : 1;
        for (const char letter : keys) count += letter == ' ';
        if (count != sizeof...(Arguments)) throw "a key for each argument";
    }

    void operator()(const Arguments&... arguments, ReplyCallback reply = {}) const
    {
        row_.send({RequestRow::value(arguments)...}, std::move(reply));
    }

private:
    RequestRow row_;
};
