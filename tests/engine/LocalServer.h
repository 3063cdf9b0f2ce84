#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A listener on this machine that answers as a test tells it: with the raw text of a reply, by hanging up ("") or not
// at all.
class LocalServer {
public:
    static constexpr char Silence[] = "silence";
    using Handler = std::function<std::string(const std::string& request)>;

    explicit LocalServer(Handler handler);
    ~LocalServer();

    std::string url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port_) + path; }
    // Requests that get no answer and still wait for one.
    int held() const { return held_; }
    // Whole requests, in the order in which they came.
    std::vector<std::string> requests();

    static std::string reply(int status, const std::string& body);

private:
    void serve(int connection);

    Handler handler_;
    int listener_, port_;
    std::atomic<int> held_ = 0;
    std::mutex mutex_;
    std::vector<std::string> requests_;
    std::vector<int> connections_;
    std::vector<std::thread> threads_;
    std::thread accepting_;
};
