/*
 * Serves HTTP requests with a handler's replies and spoils them as a Fault demands. One receiver
 * thread accepts connections and collects their bytes until a request is whole, then handOver
 * queues it in waiting_; up to 64 workers take requests from there, call the handler and send the
 * reply. A connection carries one request and is closed after it. mutex_ guards the queue, the
 * faults and the counters. changed_ wakes idle workers, a receiver facing a full queue, held
 * replies and pauses, and closing_ ends all these waits.
 */
#include "outside/HttpListener.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <chrono>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace outside {

namespace {

// A head that hasn't ended by then, or an announced body above 1 MiB, is answered with status 400.
constexpr std::size_t mostHeaderBytes = 64 << 10, mostBodyBytes = 1 << 20;
// More than that wait in the system's queue, which holds thousands.
constexpr std::size_t mostWorkers = 64, mostArriving = 256, mostWaiting = 256;
// The seconds a connection has for its whole request, and fewer once mostArriving is reached. The
// first also limits the sending of a reply.
constexpr int patienceSeconds = 20, patienceWhileFull = 3;
// Whoever takes less of a reply in that time leaves the worker to others. Slow phones take more.
constexpr ssize_t leastBytes = 16 << 10;

// Header names are equal regardless of case. tolower needs unsigned values, since a negative char
// is outside its range.
bool sameName(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b,
                              [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

std::string_view trimmed(std::string_view text)
{
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\r')) text.remove_suffix(1);
    return text;
}

std::string_view nextLine(std::string_view& text)
{
    // Without a line break the whole rest is the line. Trimming drops the '\r', so both forms of
    // line end work.
    const std::size_t end = text.find('\n');
    const std::string_view line = trimmed(text.substr(0, end));
    text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
    return line;
}

// Reads everything before the body. False when it isn't HTTP.
bool parseHead(std::string_view head, HttpRequest& request)
{
    const std::string_view first = nextLine(head);
    // "GET /a HTTP/1.1" has these spaces at 3 and 6, so the path is the 2 characters from 4 on.
    // With a single space both are equal and the request is refused.
    const std::size_t afterMethod = first.find(' '), afterPath = first.rfind(' ');
    if (afterMethod == std::string_view::npos || afterPath <= afterMethod + 1) return false;
    if (!first.substr(afterPath + 1).starts_with("HTTP/1.")) return false;
    request.method = first.substr(0, afterMethod);
    request.path = first.substr(afterMethod + 1, afterPath - afterMethod - 1);
    // The query goes off first because takeFault compares the bare path.
    if (const std::size_t mark = request.path.find('?'); mark != std::string::npos) {
        request.query = request.path.substr(mark + 1);
        request.path.resize(mark);
    }
    // The erase below counts on a leading slash: "//getsave" loses 2 - 1 = 1 character, while
    // without any slash 0 - 1 would wrap round.
    if (!request.path.starts_with('/')) return false;
    // A base address that ends in "/" gives "//getsave".
    request.path.erase(0, std::min(request.path.find_first_not_of('/'), request.path.size()) - 1);

    while (!head.empty()) {
        const std::string_view line = nextLine(head);
        if (line.empty()) break;
        const std::size_t colon = line.find(':');
        if (colon == std::string_view::npos) return false;
        request.headers.emplace_back(line.substr(0, colon), trimmed(line.substr(colon + 1)));
    }
    return true;
}

// None when the header is there but holds no length that we accept.
std::optional<std::size_t> bodyLength(const HttpRequest& request)
{
    const std::string_view text = request.header("Content-Length");
    // Without a length there is no body, unless a Transfer-Encoding announces one in a form that
    // isn't read here.
    if (text.empty()) return request.header("Transfer-Encoding").empty() ? std::optional<std::size_t>(0) : std::nullopt;
    std::size_t length = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), length);
    // The whole text must be a number: for "12x" the parsing stops early, and the length is
    // refused.
    if (error != std::errc() || end != text.data() + text.size() || length > mostBodyBytes) return std::nullopt;
    return length;
}

// The host may be a name.
bool bindTo(int socket, const std::string& host, int port)
{
    // IPv4, like the socket. Of several addresses the first is tried.
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return false;
    const bool isBound = bind(socket, found->ai_addr, found->ai_addrlen) == 0;
    freeaddrinfo(found);
    return isBound;
}

std::string headOf(const HttpReply& reply)
{
    // The space before the line end has to stay although no reason follows: HTTP wants it after
    // the status.
    std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " \r\n";
    for (const std::string& line : reply.headers) head += line + "\r\n";
    return head + "Connection: close\r\n\r\n";
}

} // namespace

// A connection whose request hasn't come as a whole yet.
struct HttpListener::Arrival {
    enum State { Incomplete, Complete, Malformed };

    int connection;
    // Isn't renewed when bytes come, so the patience covers the request as a whole.
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::string data = {};
    HttpRequest request = {};
    // bodyStart is 0 until the head has been parsed, and at least 4 from then on. That keeps the
    // head from being parsed twice.
    std::size_t bodyStart = 0, length = 0;
    bool isRefused = false;

    State add(std::string_view bytes)
    {
        data += bytes;
        if (bodyStart == 0) {
            // Searches all that has come, because the blank line may be split between two reads.
            const std::size_t end = data.find("\r\n\r\n");
            if (end == std::string::npos) return data.size() > mostHeaderBytes ? Malformed : Incomplete;
            if (!parseHead(std::string_view(data).substr(0, end), request)) return Malformed;
            const auto announced = bodyLength(request);
            if (!announced) return Malformed;
            bodyStart = end + 4;
            length = *announced;
        }
        // With the blank line found at 40 the body starts at 44, and a length of 10 needs 54
        // bytes. What follows them is ignored.
        if (data.size() < bodyStart + length) return Incomplete;
        request.body = data.substr(bodyStart, length);
        return Complete;
    }
};

std::string_view HttpRequest::header(std::string_view name) const
{
    // A missing header and an empty one look the same to the caller.
    const auto found = std::ranges::find_if(headers, [&](const auto& header) { return sameName(header.first, name); });
    return found == headers.end() ? std::string_view() : found->second;
}

HttpListener::HttpListener(std::string name, Handler handler, const std::string& host, int port)
    : name_(std::move(name)), host_(host), handler_(std::move(handler))
{
    sockaddr_in place{};
    socklen_t size = sizeof place;
    const int on = 1;
    // Non-blocking, so that accept4 returns even if the client has gone since poll.
    socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    // getsockname tells the real port, which the system chooses when 0 was asked for.
    if (!bindTo(socket_, host, port) || listen(socket_, SOMAXCONN) != 0 ||
        getsockname(socket_, reinterpret_cast<sockaddr*>(&place), &size) != 0) {
        engine::Log::print(engine::Log::Error, "outside", "%s: can't listen at %s:%d", name_.c_str(), host.c_str(),
                           port);
        return;
    }
    port_ = ntohs(place.sin_port);
    receiver_ = std::thread([this] { receiveRequests(); });
}

HttpListener::~HttpListener()
{
    {
        std::lock_guard lock(mutex_);
        // Set under the lock, so that no waiter misses it between its test and its sleep. Shutting
        // down the open connections frees workers that are stuck in sending.
        closing_ = true;
        for (const int connection : open_) shutdown(connection, SHUT_RDWR);
    }
    changed_.notify_all();
    // Makes poll report POLLHUP, which ends the loop in receiveRequests.
    shutdown(socket_, SHUT_RDWR);
    // The receiver goes first, since handOver may add workers until then.
    if (receiver_.joinable()) receiver_.join();
    for (std::thread& worker : workers_) worker.join();
    for (const auto& [connection, request] : waiting_) close(connection);
    if (socket_ >= 0) close(socket_);
}

std::string HttpListener::address() const
{
    return "http://" + (host_ == "0.0.0.0" ? "127.0.0.1" : host_) + ':' + std::to_string(port_);
}

std::string HttpListener::addressFor(const HttpRequest& request) const
{
    const std::string_view host = request.header("Host");
    if (host.empty()) return address();
    return "http://" + std::string(host.substr(0, host.find(':'))) + ':' + std::to_string(port_);
}

void HttpListener::addFault(Fault fault)
{
    std::lock_guard lock(mutex_);
    faults_.push_back(std::move(fault));
}

void HttpListener::clearFaults()
{
    {
        std::lock_guard lock(mutex_);
        faults_.clear();
    }
    // Takes the mutex itself, so the lock above must have ended.
    release();
}

void HttpListener::release()
{
    {
        std::lock_guard lock(mutex_);
        // A counter instead of a flag frees the replies held now, while later ones wait for the
        // next change.
        ++releases_;
    }
    changed_.notify_all();
}

int HttpListener::takeFault(HttpRequest& request)
{
    std::lock_guard lock(mutex_);
    const auto found = std::ranges::find_if(
        faults_, [&](const Fault& fault) { return fault.path.empty() || fault.path == request.path; });
    if (found != faults_.end()) {
        request.fault = *found;
        // 2 becomes 1 and stays, 1 becomes 0 and is erased, -1 stays until clearFaults.
        if (found->times > 0 && --found->times == 0) faults_.erase(found);
    }
    // Read under the lock that took the fault, so answer doesn't miss a release that comes while
    // the handler works.
    return releases_;
}

void HttpListener::receiveRequests()
{
    constexpr int millisecondsToLookAgain = 1000;
    std::list<Arrival> arrivals; // the oldest first
    std::vector<pollfd> watched;
    for (;;) {
        const bool hasRoom = arrivals.size() < mostArriving;
        // Without room no new connections are watched for, but poll reports POLLHUP even so.
        watched.assign(1, {socket_, static_cast<short>(hasRoom ? POLLIN : 0), 0});
        for (const Arrival& arrival : arrivals) watched.push_back({arrival.connection, POLLIN, 0});
        poll(watched.data(), watched.size(), arrivals.empty() ? -1 : millisecondsToLookAgain);
        if (watched.front().revents & POLLHUP) break;

        const auto now = std::chrono::steady_clock::now(); // who speaks while others are handed over isn't silent
        auto state = watched.begin();
        // watched was built from arrivals in this order, with the listening socket in front, so
        // both advance in step. New arrivals may be appended only after this.
        arrivals.remove_if([&](Arrival& arrival) { return (++state)->revents && receive(arrival); });
        if (watched.front().revents) {
            if (const int connection = accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC); connection >= 0)
                arrivals.push_back({connection});
            else if (errno != EAGAIN && !pause(0.05)) // without a free descriptor there will soon be one again
                break;
        }
        // Those who have kept silent longest make room.
        const auto patience = [&] {
            return std::chrono::seconds(arrivals.size() < mostArriving ? patienceSeconds : patienceWhileFull);
        };
        // The patience is worked out anew each time: among 256 arrivals one of 4 seconds is
        // closed, then at 255 the next of 4 seconds may stay.
        while (!arrivals.empty() && arrivals.front().start + patience() < now) {
            close(arrivals.front().connection);
            arrivals.pop_front();
        }
    }
    for (const Arrival& arrival : arrivals) close(arrival.connection);
}

// True when the arrival is to leave the list, because its connection was handed over or closed.
bool HttpListener::receive(Arrival& arrival)
{
    char buffer[64 << 10];
    const ssize_t count = recv(arrival.connection, buffer, sizeof buffer, MSG_DONTWAIT);
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return false;
    const bool hasEnded = count <= 0;

    // A connection that ends without a byte is closed silently. After a refusal, what still comes
    // is read and dropped.
    if (!arrival.isRefused && (!hasEnded || !arrival.data.empty())) {
        const Arrival::State state = hasEnded ? Arrival::Malformed : arrival.add({buffer, std::size_t(count)});
        if (state == Arrival::Complete) return handOver(arrival.connection, std::move(arrival.request)), true;
        if (state == Arrival::Incomplete) return false;
        engine::Log::print(engine::Log::Warning, "outside", "%s: what arrived is no request", name_.c_str());
        send(arrival.connection, headOf({.status = 400, .body = {}, .headers = {"Content-Length: 0"}}));
        // It stays open: a sender that is still talking would otherwise lose the reply.
        shutdown(arrival.connection, SHUT_WR);
        arrival.isRefused = true;
    }
    if (hasEnded) close(arrival.connection);
    return hasEnded;
}

void HttpListener::handOver(int connection, HttpRequest request)
{
    // ::send gives up after a second without progress, so that send can look at its patience.
    const timeval untilNextLook{1, 0};
    const int on = 1;
    setsockopt(connection, SOL_SOCKET, SO_SNDTIMEO, &untilNextLook, sizeof untilNextLook);
    setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);

    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return closing_ || waiting_.size() < mostWaiting; });
    if (closing_) {
        close(connection);
        return;
    }
    waiting_.emplace_back(connection, std::move(request));
    // A worker is added when more requests wait than workers are idle: with one idle, the second
    // waiting request adds one. Otherwise all are notified, as changed_ has other waiters that a
    // single wake-up might reach instead.
    if (waiting_.size() > static_cast<std::size_t>(idle_) && workers_.size() < mostWorkers)
        workers_.emplace_back([this] { work(); });
    else
        changed_.notify_all();
}

void HttpListener::work()
{
    std::unique_lock lock(mutex_);
    for (;;) {
        ++idle_;
        changed_.wait(lock, [this] { return closing_ || !waiting_.empty(); });
        --idle_;
        if (closing_) return;
        auto [connection, request] = std::move(waiting_.front());
        waiting_.pop_front();
        // The queue has just gone from 256 to 255, and handOver may be waiting for that.
        if (waiting_.size() == mostWaiting - 1) changed_.notify_all();
        open_.insert(connection);
        // The handler and the sending may take long, and answer locks the mutex itself.
        lock.unlock();
        answer(connection, std::move(request));
        lock.lock();
        // Removed before the close and under the lock: otherwise the destructor could shut down a
        // number that the system has given to another connection.
        open_.erase(connection);
        close(connection);
    }
}

void HttpListener::answer(int connection, HttpRequest request)
{
    const int releasesBefore = takeFault(request);
    const Fault fault = request.fault.value_or(Fault());
    if (fault.dropBefore) return;

    // The request carries its fault, so the handler can see it. The work is done before a hold, a
    // delay or dropAfter takes effect.
    HttpReply reply = handler_(request);
    if (fault.hold) {
        std::unique_lock lock(mutex_);
        changed_.wait(lock, [&] { return closing_ || releases_ != releasesBefore; });
    }
    if (fault.delay > 0 && !pause(fault.delay)) return;
    if (fault.dropAfter) return;

    if (fault.status) reply.status = *fault.status;
    // The order decides. Of 100 bytes, a cut to 10 comes before the length and announces 10;
    // breakAfter 10 comes after it and sends 10 of 100 announced. HEAD likewise keeps the length
    // and loses the body.
    if (fault.cut) reply.body.resize(std::min(reply.body.size(), *fault.cut));
    if (!fault.unknownLength) reply.headers.push_back("Content-Length: " + std::to_string(reply.body.size()));
    if (fault.breakAfter) reply.body.resize(std::min(reply.body.size(), *fault.breakAfter));
    if (request.method == "HEAD") reply.body.clear();
    send(connection, headOf(reply) + reply.body, fault.bytesPerSecond);
}

void HttpListener::send(int connection, std::string_view bytes, int bytesPerSecond)
{
    using Clock = std::chrono::steady_clock;
    // A tenth of a second's share at a time: 2000 per second make pieces of 200, with a pause
    // after each. At least 1, or nothing would move.
    const std::size_t step = bytesPerSecond > 0 ? std::max(1, bytesPerSecond / 10) : bytes.size();
    Clock::time_point start = Clock::now();
    ssize_t taken = 0; // since then
    while (!bytes.empty()) {
        // MSG_NOSIGNAL turns a closed connection into an error instead of a signal that would end
        // the process by default.
        const ssize_t count = ::send(connection, bytes.data(), std::min(step, bytes.size()), MSG_NOSIGNAL);
        if (count < 0 && errno != EAGAIN) return;
        bytes.remove_prefix(std::max<ssize_t>(count, 0));
        taken += std::max<ssize_t>(count, 0);
        // Each 16 KiB taken starts a new span of 20 seconds; a span that runs out first ends the
        // sending.
        if (taken >= leastBytes)
            start = Clock::now(), taken = 0;
        else if (Clock::now() - start > std::chrono::seconds(patienceSeconds))
            return;
        if (bytesPerSecond > 0 && !pause(0.1)) return;
    }
}

bool HttpListener::pause(double seconds)
{
    std::unique_lock lock(mutex_);
    // False when the listener closes meanwhile, and then the caller stops. It locks the mutex, so
    // the caller mustn't hold it.
    return !changed_.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return closing_; });
}

} // namespace outside
