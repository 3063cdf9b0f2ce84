#include "outside/server/KeptReplies.h"

#include <algorithm>
#include <deque>

namespace outside {

namespace {

// A player may do this much else between a lost reply and her second try.
constexpr std::size_t mostKept = 64;

struct KeptReply {
    std::string id, path;
    int rt = 0;
    std::string text; // the members of the reply

    static void members(auto& reply, auto member)
    {
        member("id", reply.id), member("path", reply.path), member("rt", reply.rt), member("text", reply.text);
    }
};

struct KeptReplies {
    static constexpr auto word = "replies";
    std::deque<KeptReply> list;

    static void members(auto& replies, auto member) { member("list", replies.list); }
};

} // namespace

int answerOnce(Call& call, const Endpoint& endpoint)
{
    const std::string id = call.text("tranid");
    if (id.empty() || !call.sender) return endpoint.answer(call);

    for (const KeptReply& kept : std::as_const(call.player()).state<KeptReplies>().list) {
        if (kept.id != id || kept.path != endpoint.path) continue;
        call.reply.setMembers(kept.text);
        return kept.rt;
    }
    const std::vector<StoredRow> before = call.world.changes();
    const int rt = endpoint.answer(call);
    if (call.world.changes() == before) return rt;

    auto& list = call.player().state<KeptReplies>().list;
    list.push_back({.id = id, .path = std::string(endpoint.path), .rt = rt, .text = call.reply.members()});
    if (list.size() > mostKept) list.pop_front();
    return rt;
}

} // namespace outside
