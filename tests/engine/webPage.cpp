/*
 * Loads pages from a local server into WebPage nodes and checks their reports and how much they
 * build. A page reports its end or failure once, in a later step and not from within load(); if it
 * is gone before then, it stays silent.
 */
#include "engine/platform/WebPage.h"
#include "LocalServer.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;

TEST(WebPages, ReportOnceAndLater)
{
    Player player;
    LocalServer server([](const std::string& request) {
        return LocalServer::reply(request.find("/missing") == std::string::npos ? 200 : 404, "a page");
    });
    std::vector<std::string> reports;
    const auto open = [&](const std::string& path) {
        Ref<WebPage> page = create<WebPage>();
        page->setContentSize({300, 200});
        page->setOnFinished([&, path] { reports.push_back(path + " finished"); });
        page->setOnFailed([&, path] { reports.push_back(path + " failed"); });
        page->load(server.url(path));
        player.scene()->addChild(page);
        return page;
    };
    open("/news");
    EXPECT_TRUE(reports.empty());
    player.step(2);
    open("/missing");
    player.step(2);
    EXPECT_THAT(reports, ElementsAre("/news finished", "/missing failed"));
    EXPECT_GT(player.colorAt({100, 100}).r, 200);

    // The returned reference ends with this statement and the pool is drained next, so the page
    // dies before a step could bring its answer. Its callbacks must not run after that.
    open("/closed")->removeFromParent();
    ReleasePool::drain();
    player.step(3);
    EXPECT_EQ(reports.size(), 2u);
}

TEST(WebPages, ShowNoMoreThanFits)
{
    Player player;
    std::string text;
    // Half a million tags without text and 10,000 lines are far more than 600 units of height can
    // show, so the page has to stop making nodes once it is full.
    for (int tag = 0; tag < 500'000; ++tag) text += "<a>";
    for (int line = 0; line < 10'000; ++line) text += "<p>a line</p>";
    LocalServer server([&](const std::string&) { return LocalServer::reply(200, text); });
    auto* page = create<WebPage>();
    page->setContentSize({300, 600});
    page->load(server.url("/news"));
    player.scene()->addChild(page);
    EXPECT_TRUE(player.waitUntil([page] { return !page->children().empty(); }, 5));
    EXPECT_LT(page->children().size(), 20u);
}
