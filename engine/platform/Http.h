#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

class HttpResponse;

// A POST. Header lines are sent exactly as given. The callback comes exactly once, on the main thread, never before the
// send call has returned, also after a failure.
class HttpRequest : public Object {
public:
    using Callback = std::function<void(const HttpResponse&)>;

    bool init(std::string url, std::string body, Callback callback);
    const std::string& url() const { return url_; }
    const std::string& body() const { return body_; }
    const std::vector<std::string>& headers() const { return headers_; }
    void setHeaders(std::vector<std::string> lines) { headers_ = std::move(lines); }

private:
    friend class Http;
    std::string url_, body_;
    std::vector<std::string> headers_;
    Callback callback_;
};

class HttpResponse {
public:
    HttpRequest* request = nullptr;
    int status = -1; // -1 when no exchange took place
    std::string headers, body;
};

class Http {
public:
    static Http& get();
    // One exchange at a time, first in, first out.
    void send(HttpRequest* request);
    // At once, beside all others.
    void sendImmediately(HttpRequest* request);

    // Seconds of the engine's clock: until the connection stands, and without anything moving on it.
    void setTimeouts(float connect, float read);

private:
    Http();
    void sendNext();
    void exchange(HttpRequest* request, std::function<void()> over);
    struct State;
    State* state_; // lives as long as the process
};

} // namespace engine
