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

    open("/closed")->removeFromParent();
    ReleasePool::drain();
    player.step(3);
    EXPECT_EQ(reports.size(), 2u);
}
