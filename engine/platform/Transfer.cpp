/*
 * Runs HTTP transfers on one libcurl worker thread, while the main thread keeps the progress and
 * done callbacks and watches the time limits. Desk::start records an entry and hands the shared
 * Exchange to the Worker; libcurl's callbacks fill the reply and raise counters there, and
 * Desk::watch reads those counters once a frame. When libcurl is through, Worker::finish queues
 * Desk::deliver on the main thread, which calls done. Removing the entry is what settles a
 * transfer: after a stop or a time-out the worker's late delivery finds none and is dropped.
 */
#include "engine/platform/Transfer.h"

#include "engine/core/Background.h"
#include "engine/core/Clock.h"
#include "engine/core/PerProcess.h"
#include "engine/core/Scheduler.h"

#include <atomic>
#include <curl/curl.h>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

namespace engine {
namespace {

// What main thread and worker share of one transfer.
struct Exchange {
    int id = 0;
    Transfer order;      // read only from the start on
    TransferReply reply; // the worker's until it has handed it over
    std::atomic<bool> abandoned = false, connected = false;
    std::atomic<unsigned> activity = 0; // grows with everything that moves
    std::atomic<int64_t> received = 0, total = 0;
    std::optional<Background::Job> job{std::in_place};

    // From here on the worker's alone. The handle keeps pointers to headers and errorText, so both
    // must outlive it.
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    curl_off_t sent = 0;
    char errorText[CURL_ERROR_SIZE] = "";
};
using ExchangePtr = std::shared_ptr<Exchange>;

// --- the worker ---

std::size_t onHeader(char* data, std::size_t size, std::size_t count, void* user)
{
    Exchange& exchange = *static_cast<Exchange*>(user);
    const std::string_view line(data, size * count);
    ++exchange.activity;
    if (line.starts_with("HTTP/")) exchange.reply.headers.clear(); // an interim answer came before
    exchange.reply.headers += line;
    // A different number would make libcurl fail the transfer.
    return line.size();
}

std::size_t onBody(char* data, std::size_t size, std::size_t count, void* user)
{
    Exchange& exchange = *static_cast<Exchange*>(user);
    const std::string_view piece(data, size * count);
    ++exchange.activity;
    // Counted before the check, so that finish can tell from the count that the limit was the
    // reason. With mostBytes at 100, a piece that brings the count to 101 is refused whole.
    exchange.received += piece.size();
    if (exchange.abandoned || exchange.received > exchange.order.mostBytes) return 0;
    if (exchange.order.receive) return exchange.order.receive(piece) ? piece.size() : 0;
    exchange.reply.body += piece;
    return piece.size();
}

int onConnected(void* user, char*, char*, int, int)
{
    Exchange& exchange = *static_cast<Exchange*>(user);
    ++exchange.activity;
    // Comes once the connection stands and before the request goes out; from now on watch applies
    // silenceTimeout instead of connectTimeout.
    exchange.connected = true;
    return CURL_PREREQFUNC_OK;
}

int onProgress(void* user, curl_off_t total, curl_off_t, curl_off_t, curl_off_t sent)
{
    Exchange& exchange = *static_cast<Exchange*>(user);
    exchange.total = total;
    // Uploaded bytes are noticed nowhere else. Without this a long post would look like silence.
    if (sent != std::exchange(exchange.sent, sent)) ++exchange.activity;
    if (!exchange.abandoned) return 0;
    // Giving up while a name is being looked up would block all other transfers until that is over.
    curl_off_t lookedUp = 0;
    curl_easy_getinfo(exchange.handle, CURLINFO_NAMELOOKUP_TIME_T, &lookedUp);
    // Anything but 0 breaks the transfer off. The time stays 0 until the name is resolved, so an
    // abandoned transfer lives on until then.
    return lookedUp > 0;
}

// A header without a value is left out unless it ends in a semicolon; then it is sent with the colon.
std::string headerForLibrary(std::string line)
{
    // "X-Empty: " becomes "X-Empty;", while "X-Full: 1" stays as it is.
    const std::size_t colon = line.find(':');
    if (colon != std::string::npos && line.find_first_not_of(' ', colon + 1) == std::string::npos)
        line.replace(colon, std::string::npos, ";");
    return line;
}

// Owns the thread and libcurl's handles. Between construction and destruction other threads only
// call add and wake; the rest runs on the worker's own thread.
class Worker {
public:
    Worker()
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { run(); });
    }
    // At the end of the process. What is still under way is left to the system: ending it properly could take long.
    ~Worker()
    {
        // The flag is set before the wake-up, or the loop could sleep for another second before it
        // sees it.
        stopped_ = true;
        wake();
        thread_.join();
    }
    void add(ExchangePtr exchange)
    {
        {
            const std::lock_guard lock(mutex_);
            incoming_.push_back(std::move(exchange));
        }
        wake();
    }
    // libcurl allows this from any thread. It ends the poll under way, or else the next one.
    void wake() { curl_multi_wakeup(multi_); }

private:
    void run()
    {
        while (!stopped_) {
            takeIncoming();
            int running = 0;
            curl_multi_perform(multi_, &running);
            int left = 0;
            // finish removes the handle, which makes the message invalid, so handle and result are
            // passed by value.
            while (const CURLMsg* message = curl_multi_info_read(multi_, &left))
                if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
        }
    }

    void takeIncoming()
    {
        std::vector<ExchangePtr> incoming;
        {
            const std::lock_guard lock(mutex_);
            // Swapped out, so that the main thread needn't wait for the lock while handles are set
            // up.
            incoming.swap(incoming_);
        }
        for (ExchangePtr& exchange : incoming) {
            open(*exchange);
            curl_multi_add_handle(multi_, exchange->handle);
            // Keeps the exchange alive while libcurl holds raw pointers into it.
            active_[exchange->handle] = std::move(exchange);
        }
    }

    static void open(Exchange& exchange)
    {
        const Transfer& order = exchange.order;
        CURL* handle = exchange.handle = curl_easy_init();
        const auto set = [handle](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
        for (const std::string& line : order.headers)
            exchange.headers = curl_slist_append(exchange.headers, headerForLibrary(line).c_str());
        // Without a value this takes out the header that libcurl adds to larger posts, after which
        // it would wait for a go-ahead.
        exchange.headers = curl_slist_append(exchange.headers, "Expect:");

        set(CURLOPT_URL, order.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
        set(CURLOPT_HTTPHEADER, exchange.headers);
        set(CURLOPT_PROXY, "");
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_RESUME_FROM_LARGE, curl_off_t{order.start});
        set(CURLOPT_ERRORBUFFER, exchange.errorText);
        // libcurl doesn't copy the body, so order.post must stay untouched until the handle is
        // cleaned up.
        if (order.post) {
            set(CURLOPT_POST, 1L);
            set(CURLOPT_POSTFIELDS, order.post->data());
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(order.post->size()));
        }
        set(CURLOPT_HEADERFUNCTION, &onHeader);
        set(CURLOPT_HEADERDATA, &exchange);
        set(CURLOPT_WRITEFUNCTION, &onBody);
        set(CURLOPT_WRITEDATA, &exchange);
        set(CURLOPT_PREREQFUNCTION, &onConnected);
        set(CURLOPT_PREREQDATA, &exchange);
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFOFUNCTION, &onProgress);
        set(CURLOPT_XFERINFODATA, &exchange);
    }

    void finish(CURL* handle, CURLcode result);

    CURLM* multi_;
    std::map<CURL*, ExchangePtr> active_;
    std::mutex mutex_;
    std::vector<ExchangePtr> incoming_;
    std::atomic<bool> stopped_ = false;
    std::thread thread_;
};

// --- the main thread ---

// Sees to time-outs and progress once a frame, as long as there are transfers.
class Desk {
public:
    static Desk& get()
    {
        static auto* desk = new Desk;
        return *desk;
    }

    int start(Transfer transfer);
    void stop(int id);
    // The exchange is over.
    void deliver(Exchange& exchange);

private:
    // The main thread's side of a transfer. progress and done live here and not in the exchange,
    // so the worker neither calls nor destroys them.
    struct Entry {
        ExchangePtr exchange;
        std::function<void(int64_t, int64_t)> progress;
        std::function<void(TransferReply&)> done;
        int64_t lastMove = 0;
        unsigned seenActivity = 0;
        int64_t reported = 0;
    };

    static Worker& worker() { return perProcess<Worker>(); }

    void watch();
    void report(int id);
    void finish(int id, TransferReply& reply);

    std::map<int, Entry> entries_;
    int lastId_ = 0;
};

int Desk::start(Transfer transfer)
{
    const auto exchange = std::make_shared<Exchange>();
    const int id = exchange->id = ++lastId_;
    // Takes both callbacks before the rest moves into the exchange, and stands before the worker
    // hears of the transfer.
    entries_[id] = {
        .exchange = exchange,
        .progress = std::move(transfer.progress),
        .done = std::move(transfer.done),
        .lastMove = Clock::milliseconds(),
    };
    exchange->order = std::move(transfer);
    if (entries_.size() == 1)
        Scheduler::get().schedule(
            this, "transfers", [this](float) { watch(); }, 0);
    worker().add(exchange);
    return id;
}

void Desk::stop(int id)
{
    const auto found = entries_.find(id);
    if (found == entries_.end()) return;
    // The callbacks may own who asks for this, so they go last.
    const Entry entry = std::move(found->second);
    entries_.erase(found);
    if (entries_.empty()) Scheduler::get().unschedule(this, "transfers");
    // onBody or onProgress sees this on the worker, which then winds the transfer up itself.
    entry.exchange->abandoned = true;
    worker().wake();
}

void Desk::finish(int id, TransferReply& reply)
{
    // Taken out first, because stop destroys the entry. By the time done runs the entry is gone,
    // so it may start or stop transfers without being called twice. Callers must have checked the
    // id, as the brackets would add a missing one.
    const auto done = std::move(entries_[id].done);
    stop(id);
    if (done) done(reply);
}

void Desk::deliver(Exchange& exchange)
{
    // Gives the last progress before done. Its handler may stop the transfer, hence the second
    // look for the entry.
    report(exchange.id);
    if (entries_.contains(exchange.id)) finish(exchange.id, exchange.reply);
}

void Desk::report(int id)
{
    const auto found = entries_.find(id);
    if (found == entries_.end()) return;
    Entry& entry = found->second;
    const int64_t received = entry.exchange->received, total = entry.exchange->total;
    if (!entry.progress || total <= 0 || received == entry.reported) return;
    entry.reported = received;
    // A copy, because the handler may call stopTransfer and destroy the entry that holds it.
    const auto progress = entry.progress;
    progress(received, total);
}

void Desk::watch()
{
    // Handlers may add or remove entries, so the loop goes over copied ids and looks each one up
    // again.
    std::vector<int> ids;
    for (const auto& [id, entry] : entries_) ids.push_back(id);
    const int64_t now = Clock::milliseconds();
    for (const int id : ids) {
        report(id);
        const auto found = entries_.find(id);
        if (found == entries_.end()) continue;
        Entry& entry = found->second;
        const Exchange& exchange = *entry.exchange;
        if (const unsigned activity = exchange.activity; activity != entry.seenActivity) {
            entry.seenActivity = activity;
            entry.lastMove = now;
            continue;
        }
        const float limit = exchange.connected ? exchange.order.silenceTimeout : exchange.order.connectTimeout;
        // With a limit of 60 seconds, 59999 ms without movement pass and 60000 end the transfer.
        if (now - entry.lastMove < limit * 1000) continue;
        // A separate reply, since the worker may still be writing to the one in the exchange.
        TransferReply reply{.error = CURLE_OPERATION_TIMEDOUT, .errorText = "No answer in time"};
        finish(id, reply);
    }
}

void Worker::finish(CURL* handle, CURLcode result)
{
    const ExchangePtr exchange = active_.extract(handle).mapped();
    // libcurl reports the piece that onBody refused as a write error. The code is replaced, and
    // the text emptied so that the one below fits the new code.
    if (exchange->received > exchange->order.mostBytes) {
        result = CURLE_FILESIZE_EXCEEDED;
        *exchange->errorText = '\0';
    }
    if (result == CURLE_OK) {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        exchange->reply.status = static_cast<int>(status);
    } else {
        const char* text = *exchange->errorText ? exchange->errorText : curl_easy_strerror(result);
        // Replaces the whole reply: after a failure the status is -1, and headers and body are
        // empty.
        exchange->reply = {.error = result, .errorText = text};
    }
    // The order matters: the handle leaves multi_, then it is cleaned up, and only then may the
    // header list it points to go.
    curl_multi_remove_handle(multi_, handle);
    curl_easy_cleanup(handle);
    curl_slist_free_all(exchange->headers);
    Scheduler::get().runOnMainThread([exchange] { Desk::get().deliver(*exchange); });
    exchange->job.reset();
}

} // namespace

int startTransfer(Transfer transfer) { return Desk::get().start(std::move(transfer)); }

void stopTransfer(int id) { Desk::get().stop(id); }

} // namespace engine
