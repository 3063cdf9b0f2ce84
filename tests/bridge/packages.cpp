/*
 * Downloads from a listener run by the test and checks what PackageService reports: 4001 for a
 * finished package, 4003 with a negative code for a failure. A fault cuts the first transfer at
 * 100'000 of 300'000 bytes, so the next fetch has something to go on from. The listener answers
 * with the rest or with the whole, as knowsRanges says.
 */
#include "tests/bridge/Phone.h"

#include "framework/crypto/ZvCryptUtils.h"
#include "outside/HttpListener.h"

using outside::PackageService;

// The service is a stand-in, but what it tells decides how the game's update goes on.
TEST_F(Phone, FetchesPackagesAndGoesOnWhereItStopped)
{
    const std::string package(300'000, 'p');
    std::string range;
    std::atomic<bool> knowsRanges = true;
    outside::HttpListener network("packages", [&](const outside::HttpRequest& request) {
        range = request.header("Range");
        // "bytes=" takes six characters. Of "bytes=100000-" this leaves "100000-", and stoul stops
        // at the dash.
        const std::size_t start = range.empty() ? 0 : std::stoul(range.substr(6));
        if (start == 0 || !knowsRanges) return outside::HttpReply{.body = package};
        return outside::HttpReply{
            206, package.substr(start), {"Content-Range: bytes " + std::to_string(start) + "-/*"}};
    });
    std::vector<std::string> told;
    PackageService service(Files::get().writablePath() + "packages/",
                           [&](int code, const std::string& text) { told.push_back(std::to_string(code) + text); });
    const auto fetch = [&](const std::string& digest, const std::string& path = "/3.zip") {
        // Emptied before each fetch, so that ends() can't be satisfied by the report of the one
        // before.
        told.clear();
        service.fetch(network.address() + path + ',' + digest + ",http://reports");
    };
    const auto last = [&] { return told.empty() ? std::string() : told.back(); };

    const auto ends = [&](const std::string& how) {
        return player.waitUntil([&] { return last().starts_with(how); }, 2);
    };

    network.addFault({.path = "/3.zip", .breakAfter = 100'000});
    fetch(ZvCryptUtils::MD5Digest(package));
    EXPECT_TRUE(ends(R"(4003{"code":-1)"));
    fetch(ZvCryptUtils::MD5Digest(package));
    service.pause();
    player.wait(1);
    // A paused fetch reports neither success nor failure.
    EXPECT_EQ(last(), "");
    fetch(ZvCryptUtils::MD5Digest(package));
    EXPECT_TRUE(ends("4001"));
    EXPECT_GT(range, "bytes=0");
    EXPECT_EQ(Files::get().readText(Files::get().writablePath() + "packages/3.zip"), package);

    // Without ranges the reply is the whole package again. Added to the 100'000 bytes already
    // there it would make 400'000, so the part must give way.
    knowsRanges = false;
    network.addFault({.path = "/whole.zip", .breakAfter = 100'000});
    fetch(ZvCryptUtils::MD5Digest(package), "/whole.zip");
    EXPECT_TRUE(ends(R"(4003{"code":-1)"));
    fetch(ZvCryptUtils::MD5Digest(package), "/whole.zip");
    EXPECT_TRUE(ends("4001"));
    EXPECT_EQ(Files::get().readText(Files::get().writablePath() + "packages/whole.zip"), package);

    // The same order sent through the bridge lands under phone/packages/, not in this test's own
    // folder.
    QzUtils::callaction_void(4000,
                             network.address() + "/4.zip," + ZvCryptUtils::MD5Digest(package) + ",http://reports");
    EXPECT_TRUE(
        player.waitUntil([] { return Files::get().exists(Files::get().writablePath() + "phone/packages/4.zip"); }, 2));

    // The code in the report tells the failures apart: -1 for the cut connections above, -3 for a
    // digest that doesn't match, -2 for the 404.
    fetch("another digest");
    EXPECT_TRUE(ends(R"(4003{"code":-3)"));
    network.addFault({.path = "/3.zip", .status = 404});
    fetch("");
    EXPECT_TRUE(ends(R"(4003{"code":-2)"));
}
