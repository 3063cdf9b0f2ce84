#pragma once

#include "outside/server/Content.h"
#include "outside/server/World.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace outside {

class ContentNetwork;
class HttpListener;
struct HttpRequest;

// What the server gives away of its own accord: content/server/start.json.
struct Gifts {
    Items start{{310001, 1}, {510001, 1}};
    std::map<int, Items> levels; // on reaching a player level
    Items ageSurvey, firstRecharge;

    static void members(auto& gifts, auto member)
    {
        member("start", gifts.start), member("levels", gifts.levels), member("ageSurvey", gifts.ageSurvey);
        member("firstRecharge", gifts.firstRecharge);
    }
};

// One request at its endpoint: what was sent, who sent it, and what is answered.
struct Call {
    World& world;
    const Content& content;
    const Gifts& gifts;
    const HttpRequest& request;
    const HttpListener& server;
    const ContentNetwork& contentNetwork;
    const Json& data;
    const int64_t now; // UTC seconds
    Player* sender;    // none before a login

    Player& player() const { return *sender; }

    // A member of the request. The endpoint's keys say what is there; an optional one reads as 0, "" or nothing.
    template <class T = int>
    T get(const char* name) const
    {
        T value{};
        if (const auto found = data.FindMember(name); found != data.MemberEnd()) readJson(found->value, value);
        return value;
    }

    int number(const char* name) const { return get<int>(name); }
    std::string text(const char* name) const { return get<std::string>(name); }
    // The clothes travel among the other members.
    Outfit outfit() const
    {
        Outfit outfit;
        outfit.readJson(data);
        return outfit;
    }

    JsonObject reply; // its members beside "rt"
};

struct Endpoint {
    // Who may ask: a player by the token of a login, anybody, or whoever brings a pre-token, which is used up.
    enum Access { Session, Open, Login };

    std::string_view path;
    // What must be there, and of which kind: "stage:i name:t items:[] mails:{}". A "?" at the end makes a key optional;
    // "device" stands for the three identifiers of a device. The player's "code" and a "tranid" need no mention.
    // A request is refused when any text in it has more than 256 characters or any list more than 1000 elements; a
    // number behind the kind sets another bound for that key: "greeting:t80 ffbids:[]5000?".
    std::string_view keys;
    // Answers "rt" and adds the other members of the reply. When a request with a "tranid" has changed something, its
    // reply is kept and given again to a repeat, which never gets here.
    int (*answer)(Call&);
    Access access = Session;
};

} // namespace outside
