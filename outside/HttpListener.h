#pragma once

#include "outside/Fault.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

namespace outside {

struct HttpRequest {
    std::string method;
    std::string path, query; // "/grade" and "level=2"
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    std::optional<Fault> fault; // the rule that applies to this request

    // The value of a header, whose name may be written in any case; empty without it.
    std::string_view header(std::string_view name) const;
};

struct HttpReply {
    int status = 200;
    std::string body;
    std::vector<std::string> headers; // whole lines, sent to the letter
};

// A small HTTP server: one request for each connection, several connections at once. The handler runs on worker
// threads, for several requests at a time; a request gets one only when all of it has arrived. Whatever bytes arrive,
// the answer is a reply or a closed connection. It is written by hand because the client wants a header line to the
// letter, without the blank that libraries put after the colon.
class HttpListener {
public:
    using Handler = std::function<HttpReply(const HttpRequest&)>;

    // Listens at once; port 0 takes a free one. `name` stands in the log.
    HttpListener(std::string name, Handler handler, const std::string& host = "127.0.0.1", int port = 0);
    // Closes all connections, and waits until the handler has finished what it was doing.
    ~HttpListener();

    HttpListener(const HttpListener&) = delete;
    HttpListener& operator=(const HttpListener&) = delete;

    // 0 when the port could not be taken.
    int port() const { return port_; }
    // "http://127.0.0.1:8080", without a final "/".
    std::string address() const;
    // The same as the sender of a request sees it, who may sit at another machine.
    std::string addressFor(const HttpRequest& request) const;

    void addFault(Fault fault);
    void clearFaults();
    // Lets all replies go that a fault holds back.
    void release();

private:
    struct Arrival;

    void receiveRequests();
    // True when nothing more is to be read there: the connection is closed, or waits for a worker.
    bool receive(Arrival& arrival);
    void handOver(int connection, HttpRequest request);
    void work();
    void answer(int connection, HttpRequest request);
    void send(int connection, std::string_view bytes, int bytesPerSecond = 0);
    // Gives the request the rule that applies to it; returns how often release() was called so far.
    int takeFault(HttpRequest& request);
    // False when the listener closes meanwhile.
    bool pause(double seconds);

    const std::string name_, host_;
    const Handler handler_;
    int socket_ = -1, port_ = 0;

    std::mutex mutex_;
    std::condition_variable changed_;
    bool closing_ = false;
    int idle_ = 0;
    int releases_ = 0;
    std::deque<std::pair<int, HttpRequest>> waiting_;
    std::set<int> open_;
    std::list<Fault> faults_;
    std::vector<std::thread> workers_;
    std::thread receiver_;
};

} // namespace outside
