#pragma once

#include "engine/Node.h"

#include <functional>
#include <string>

namespace engine {

// A page from the web inside the game. Without a browser it is a plain panel that fetches the address and reports
// "finished" or "failed" once, later than the call.
class WebPage : public Node {
public:
    void load(const std::string& address);
    const std::string& address() const { return address_; }
    void setOnFinished(std::function<void()> handler) { finished_ = std::move(handler); }
    void setOnFailed(std::function<void()> handler) { failed_ = std::move(handler); }
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

private:
    std::string address_;
    std::function<void()> finished_, failed_;
};

} // namespace engine
