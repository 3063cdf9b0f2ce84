/*
 * Keeps a static list of the requests that await an answer, from pushRequest until executeResponse
 * or one of the clear methods takes them out, with a session counter beside it.
 */
#include "Classes/game/util/net/NetworkMsgQueue.h"

#include "engine/platform/Http.h"

std::vector<NetworkMsgQueue::Entry> NetworkMsgQueue::requests_;
int NetworkMsgQueue::session_ = 0;

void NetworkMsgQueue::pushRequest(engine::HttpRequest* request, bool isAuto) { requests_.push_back({request, isAuto}); }

void NetworkMsgQueue::executeResponse(const engine::HttpRequest* request, const ReplyCallback& reply, int code,
                                      const engine::Json* data)
{
    const auto entry = std::ranges::find_if(requests_, [=](const Entry& listed) { return listed.request == request; });
    if (entry == requests_.end()) return;
    // Must come before the callback, which may itself push requests or clear the list and so make
    // the iterator invalid.
    requests_.erase(entry);
    if (reply) reply(code, data);
}

void NetworkMsgQueue::clearQueue()
{
    std::erase_if(requests_, [](const Entry& entry) { return !entry.isAuto; });
}

void NetworkMsgQueue::clearAutoQueue()
{
    std::erase_if(requests_, [](const Entry& entry) { return entry.isAuto; });
    ++session_;
}

int NetworkMsgQueue::session() { return session_; }
