#include "outside/server/KeptReplies.h"

#include "config/ConfigTable.h"
#include "outside/server/Feature.h"

#include <algorithm>
#include <deque>

namespace outside {

namespace {

// A player may do this much else between a lost reply and her second try.
constexpr std::size_t mostKept = 64;
// For a request that came after its sender had asked what became of it, and was told that it never came.
constexpr int givenUp = 9003;

struct KeptReply {
    std::string id, path;
    int rt = 0;
    std::string text; // the members of the reply
    int64_t time = 0;

    static void members(auto& reply, auto member)
    {
        member("id", reply.id), member("path", reply.path), member("rt", reply.rt), member("text", reply.text);
        member("time", reply.time);
    }
};

struct KeptReplies {
    static constexpr auto word = "replies";
    std::deque<KeptReply> list;

    static void members(auto& replies, auto member) { member("list", replies.list); }
};

const KeptReply* findKept(const Call& call, const std::string& id, std::string_view path)
{
    const auto& list = std::as_const(call.player()).state<KeptReplies>().list;
    const auto found =
        std::ranges::find_if(list, [&](const KeptReply& kept) { return kept.id == id && kept.path == path; });
    return found == list.end() ? nullptr : &*found;
}

void keep(Call& call, KeptReply reply)
{
    auto& list = call.player().state<KeptReplies>().list;
    reply.time = call.now;
    list.push_back(std::move(reply));
    if (list.size() > mostKept) list.pop_front();
}

// Whether a reply to this id would still be here. An id begins with the second in which the client made it.
bool wouldRemember(const Call& call, const std::string& id)
{
    constexpr int clocksDiffer = 60;
    const auto& list = std::as_const(call.player()).state<KeptReplies>().list;
    if (list.size() < mostKept) return true;
    const int64_t oldest = list.front().time; // none was noted in old worlds
    return oldest && leadingInt(id) > oldest + clocksDiffer;
}

// A client that has got no answer to an "id" asks what it was. What has changed nothing counts as not come. She may ask
// again, since this reply can get lost, too.
int recall(Call& call)
{
    const std::string id = call.text("id"), path = call.text("path");
    if (const KeptReply* kept = findKept(call, id, path); !kept) {
        call.reply("known", int{wouldRemember(call, id)});
        keep(call, {.id = id, .path = path, .rt = givenUp, .text = call.reply.members()});
    } else if (kept->rt == givenUp) {
        call.reply.setMembers(kept->text);
    } else {
        call.reply.addRaw("answer",
                          "{\"rt\":" + std::to_string(kept->rt) + (kept->text.empty() ? "" : ",") + kept->text + '}');
    }
    return 0;
}

constexpr Endpoint endpoints[] = {{"/gettransaction", "id:t path:t", recall}};

} // namespace

Feature keptRepliesFeature() { return {.endpoints = endpoints}; }

int answerOnce(Call& call, const Endpoint& endpoint)
{
    const std::string id = call.text("tranid");
    if (id.empty() || !call.sender) return endpoint.answer(call);

    if (const KeptReply* kept = findKept(call, id, endpoint.path)) {
        call.reply.setMembers(kept->text);
        return kept->rt;
    }
    const std::vector<StoredRow> before = call.world.changes();
    const int rt = endpoint.answer(call);
    if (call.world.changes() == before) return rt;

    keep(call, {.id = id, .path = std::string(endpoint.path), .rt = rt, .text = call.reply.members()});
    return rt;
}

} // namespace outside
