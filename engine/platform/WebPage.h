#pragma once

#include "engine/nodes/Layer.h"

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// A page from the web inside the game. Without a browser it is a panel that fetches the address, shows the page's
// headings and paragraphs, and reports "finished" or "failed" once, later than the call.
class WebPage : public ColorLayer {
public:
    bool init() { return ColorLayer::init({255, 247, 238}); }
    // The font file for its texts; without one they come in the system's font.
    void setFont(std::string file) { font_ = std::move(file); }
    void load(const std::string& address);
    const std::string& address() const { return address_; }
    void setOnFinished(std::function<void()> handler) { finished_ = std::move(handler); }
    void setOnFailed(std::function<void()> handler) { failed_ = std::move(handler); }

private:
    void showText(std::string_view html);

    std::string address_, font_;
    std::function<void()> finished_, failed_;
};

} // namespace engine
