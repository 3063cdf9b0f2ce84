/*
 * Fetches a page and turns its headings and paragraphs into centred labels, stacked from the top
 * down. load sends the request; its answer goes through showText if the status is from 200 to 399,
 * and then the matching handler is called. The scan knows just the tags in styles and skips the
 * others.
 */
#include "engine/platform/WebPage.h"

#include "engine/platform/Http.h"
#include "engine/text/Label.h"

namespace engine {

namespace {

struct TextStyle {
    const char* tag;
    float size;
};
constexpr TextStyle styles[] = {{"h1", 48}, {"h2", 36}, {"p", 27}};
constexpr Color4 Ink{80, 60, 75};
constexpr float Margin = 48, BetweenTexts = 28;

// "a<b>c</b>" gives "ac". A ">" is dropped outside a tag too.
std::string withoutTags(std::string_view html)
{
    std::string text;
    bool inTag = false;
    for (const char letter : html) {
        inTag = letter == '<' || (inTag && letter != '>');
        if (!inTag && letter != '>') text += letter;
    }
    return text;
}

} // namespace

void WebPage::load(const std::string& address)
{
    address_ = address;
    auto* request = create<HttpRequest>(address, "", [page = Weak<WebPage>(this)](const HttpResponse& response) {
        const Ref<WebPage> shown(page.get());
        // The page may be gone, or a later load may have asked for another address; such an answer
        // is dropped without a handler call.
        if (!shown || shown->address_ != response.request->url()) return;
        const bool found = response.status >= 200 && response.status < 400;
        if (found) shown->showText(response.body);
        const auto& handler = found ? shown->finished_ : shown->failed_;
        if (handler) handler();
    });
    // Whoever waits for the page sees an empty frame.
    request->setPatience(5);
    Http::get().sendImmediately(request);
}

void WebPage::showText(std::string_view html)
{
    removeAllChildren();
    float y = contentSize().height - 2 * Margin;
    while (!html.empty() && y > 0) {
        // Each round goes to the next "<" and past its ">". Without one the rest is emptied, which
        // ends the loop.
        html.remove_prefix(std::min(html.find('<'), html.size()));
        std::string_view tag = html.substr(0, html.find('>'));
        html.remove_prefix(std::min(tag.size() + 1, html.size()));
        // Cuts off attributes: "<p class=x" becomes "<p". Closing tags begin with "</" and so
        // match no style.
        tag = tag.substr(0, tag.find(' '));
        const auto* style =
            std::ranges::find_if(styles, [&](const TextStyle& known) { return tag == std::string("<") + known.tag; });
        if (style == std::end(styles)) continue;

        const std::size_t end = std::min(html.find(std::string("</") + style->tag), html.size());
        auto* label = create<Label>(withoutTags(html.substr(0, end)), std::string(), style->size,
                                    Size{contentSize().width - 2 * Margin, 0}, HAlign::Center);
        if (!font_.empty()) label->setTrueType({font_, static_cast<int>(style->size)});
        label->setTextColor(Ink);
        label->setAnchor(0.5f, 1);
        label->setPosition(contentSize().width / 2, y);
        addChild(label);
        y -= label->contentSize().height + BetweenTexts;
        // Leaves the closing tag, which the next round skips.
        html.remove_prefix(end);
    }
}

} // namespace engine
