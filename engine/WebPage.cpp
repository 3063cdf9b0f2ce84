/*
 * Fetches an address and reports only whether that worked; the body of the answer is not used, and
 * draw() fills the node's area with one pale panel.
 */
#include "engine/WebPage.h"

#include "engine/Http.h"
#include "engine/Renderer.h"

namespace engine {

void WebPage::load(const std::string& address)
{
    address_ = address;
    auto* request = create<HttpRequest>(address, "", [page = Weak<WebPage>(this)](const HttpResponse& response) {
        // An answer may come after the page is gone or after a load() of another address. Either
        // way it is dropped and neither handler is called.
        const Ref<WebPage> shown(page.get());
        if (!shown || shown->address_ != response.request->url()) return;
        const auto& handler = response.status >= 200 && response.status < 400 ? shown->finished_ : shown->failed_;
        if (handler) handler();
    });
    Http::get().sendImmediately(request);
}

void WebPage::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    const Color4 color = premultiplied(Color4({245, 245, 240}, displayedOpacity()));
    const auto corner = [&](float x, float y) {
        return Vertex{toWorld.apply({x * contentSize().width, y * contentSize().height}), color, {}};
    };
    const Vertex quad[] = {corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)};
    renderer.quad(quad, nullptr, PremultipliedBlend);
}

} // namespace engine
