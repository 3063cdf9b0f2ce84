/*
 * Sends requests as transfers, either one after another or at once. send puts a request in the
 * queue and sendNext takes the first one if none is under way; the end of that exchange clears the
 * busy flag and calls sendNext again. sendImmediately goes straight to exchange and leaves queue
 * and flag alone.
 */
#include "engine/platform/Http.h"

#include "engine/platform/Transfer.h"

#include <deque>

namespace engine {

struct Http::State {
    std::deque<Ref<HttpRequest>> waiting;
    bool busy = false;
    float connectTimeout = 30, readTimeout = 60;
};

bool HttpRequest::init(std::string url, std::string body, Callback callback)
{
    url_ = std::move(url);
    body_ = std::move(body);
    callback_ = std::move(callback);
    return true;
}

Http::Http() : state_(new State) {}

Http& Http::get()
{
    // Not destroyed, so transfers that end late can still use the pointer they hold.
    static auto* http = new Http;
    return *http;
}

void Http::setTimeouts(float connect, float read)
{
    state_->connectTimeout = connect;
    state_->readTimeout = read;
}

void Http::send(HttpRequest* request)
{
    state_->waiting.emplace_back(request);
    sendNext();
}

void Http::sendNext()
{
    if (state_->busy || state_->waiting.empty()) return;
    // Set before the exchange starts, so a further send just joins the queue.
    state_->busy = true;
    const Ref<HttpRequest> request = std::move(state_->waiting.front());
    state_->waiting.pop_front();
    exchange(request, [this] {
        state_->busy = false;
        sendNext();
    });
}

void Http::sendImmediately(HttpRequest* request) { exchange(request, {}); }

void Http::exchange(HttpRequest* request, std::function<void()> over)
{
    // A positive value replaces both timeouts for this request.
    const float patience = request->patience_;
    startTransfer({
        .url = request->url(),
        .headers = request->headers(),
        .post = request->body(),
        .connectTimeout = patience > 0 ? patience : state_->connectTimeout,
        .silenceTimeout = patience > 0 ? patience : state_->readTimeout,
        .done =
            [held = Ref(request), over = std::move(over)](TransferReply& reply) {
                // The queue moves on before the callback runs, so a slow callback doesn't hold up
                // the next request, and one that sends again lines up behind those already
                // waiting.
                if (over) over();
                // The callback may be taken back while it runs.
                const HttpRequest::Callback callback = held->callback_;
                if (!callback) return;
                callback({held, reply.status, std::move(reply.headers), std::move(reply.body)});
            },
    });
}

} // namespace engine
