/*
 * Sends the servers broken, oversized, numerous and random requests, and checks that all are
 * answered and the world stays sound. Raw bytes go through wire::sendBytes, single HTTP requests
 * through wire::post and wire::get, and requests in the game's own form through ann.ask. That
 * gives the rt of the reply, or -1 when no usable reply came. Later tests cover the faults that
 * can be switched on, the content network and the neighbouring hosts.
 */
#include "config/Settings.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "outside/server/Feature.h"
#include "tests/support/Town.h"

#include <chrono>
#include <thread>

#include <arpa/inet.h>

namespace {

using Wire = Town;

// The same seed gives the same bytes in every run, so a failure can be repeated.
std::string noise(int length, unsigned seed)
{
    std::mt19937 random(seed);
    std::string bytes(length, '\0');
    for (char& byte : bytes) byte = static_cast<char>(random());
    return bytes;
}

TEST_F(Wire, AnyBytesOnAnyPortAreAnswered)
{
    ASSERT_TRUE(ann.begin());
    const std::string before = outside::toJson(servers.game.snapshot().allRows());
    // Among them are lengths that are negative or too large for 64 bits, and a long text without
    // any line end.
    std::vector<std::string> attempts{
        "\r\n\r\n",
        "GET\r\n\r\n",
        "GET / HTTP/1.1\r\nno colon\r\n\r\n",
        "POST /getsave HTTP/1.1\r\nContent-Length: 99999999999999999999\r\n\r\n",
        "POST /getsave HTTP/1.1\r\nContent-Length: -1\r\n\r\n",
        std::string(200'000, 'x'),
        noise(3000, 1),
        noise(100'000, 2),
    };
    for (const int port : {servers.game.listener().port(), servers.contentNetwork.listener().port(),
                           servers.neighbours.listener().port()})
        for (const std::string& bytes : attempts) EXPECT_EQ(wire::sendBytes(port, bytes).status, 400);

    // Well-formed requests with bodies that make no sense.
    const std::string deep(1'000'000, '[');
    // One is nested a million deep, which a reader that calls itself for each level would not
    // survive.
    const std::string bodies[] = {"",
                                  "{",
                                  "{\"data\":[]}",
                                  "{\"data\":" + deep,
                                  "AAAA",
                                  noise(333, 3),
                                  R"({"data":{"stage":"x","stamina":1e99},"token":[]})"};
    for (const std::string& body : bodies) {
        // The status is 200 even for these, as a refusal is told in the body.
        const auto reply = wire::post(port(), "/stageclear", body, "Auth:T\r\n");
        EXPECT_EQ(reply.status, 200);
        EXPECT_FALSE(reply.body.empty());
    }
    EXPECT_EQ(outside::toJson(servers.game.snapshot().allRows()), before);
    EXPECT_EQ(ann.ask("/getsave"), 0);
}

TEST_F(Wire, SilentConnectionsKeepNobodyWaiting)
{
    sockaddr_in place{};
    place.sin_family = AF_INET, place.sin_port = htons(port()), place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    std::vector<int> connections;
    // The even ones say nothing at all, the odd ones stop in the middle of the first line. All
    // stay open while ann registers.
    for (int i = 0; i < 400; ++i) {
        connections.push_back(socket(AF_INET, SOCK_STREAM, 0));
        ASSERT_EQ(connect(connections.back(), reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
        // If the server has closed the connection, send fails instead of ending the test with
        // SIGPIPE.
        if (i % 2) send(connections.back(), "POST /", 6, MSG_NOSIGNAL);
    }
    const auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(ann.begin());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    for (const int connection : connections) close(connection);
}

// As when the day turns in a thousand games.
TEST_F(Wire, ACrowdIsAnsweredToTheLast)
{
    constexpr int People = 450;
    // Each reply is held back for a tenth of a second, without end to the fault. Answered one
    // after another, 450 people would take 45 seconds.
    servers.neighbours.listener().addFault({.times = -1, .delay = 0.1});
    std::atomic<int> answered = 0;
    {
        // The threads are joined at the end of this block, before the sum is compared.
        std::vector<std::jthread> crowd;
        for (int i = 0; i < People; ++i)
            crowd.emplace_back(
                [&] { answered += wire::post(servers.neighbours.listener().port(), "/iseu", "").status == 200; });
    }
    EXPECT_EQ(answered, People);
}

TEST_F(Wire, TextsAndListsHaveBounds)
{
    ASSERT_TRUE(ann.begin());
    const auto times = [](int count, const std::string& part) {
        std::string text;
        while (count--) text += part;
        return text;
    };
    const auto name = [](const std::string& text) { return R"("fb":7,"fccode":"","fbname":")" + text + '"'; };
    // The same number comes back when a key is missing.
    constexpr int refused = 9002;
    // Names are measured in characters: 64 times é is 128 bytes and fits, 65 times e is 65 bytes
    // and doesn't. Bytes that begin no character must not slip through uncounted. A list may have
    // 1000 elements, which 999 and the last one make.
    const struct {
        const char* path;
        std::string data;
        int rt;
    } cases[] = {
        {"/bindfb", name(times(64, "é")), 0},
        {"/bindfb", name(times(65, "e")), refused},
        {"/bindfb", name(times(1000, "\x80")), refused},
        {"/getsave", R"("tranid":")" + times(257, "1") + '"', refused},
        {"/getsave", R"("list":[)" + times(999, "1,") + "1]", 0},
        {"/getsave", R"("list":[)" + times(1000, "1,") + "1]", refused},
        {"/getsave", R"("list":[{")" + times(257, "x") + R"(":1}])", refused},
        {"/getsave", R"("list":)" + times(50'000, "[") + times(50'000, "]"), refused},
    };
    for (const auto& [path, data, rt] : cases) EXPECT_EQ(ann.ask(path, data), rt) << data.substr(0, 50);
}

TEST_F(Wire, OnlyRepliesThatChangedSomethingAreKept)
{
    ASSERT_TRUE(ann.begin());
    // Every call is the same attempt, so once it has succeeded the kept reply is given again.
    const auto buy = [&] { return ann.ask("/mallbuy", R"("channel":"","stamina":0,"bid":201,"tranid":"1")"); };
    const auto owns = [&](int count) {
        change([=](outside::Player& player) { player.items[outside::Diamonds] = count; });
    };
    owns(0);
    EXPECT_EQ(buy(), 1);
    owns(100);
    EXPECT_EQ(buy(), 0) << "a refusal isn't repeated";

    // Their tranids differ, so if questions were kept they would crowd out the purchase.
    for (int i = 0; i < 100; ++i) ann.ask("/getsave", R"("tranid":")" + std::to_string(i) + '"');
    EXPECT_EQ(buy(), 0);
    // 100 less 30 for one purchase: the second success was the kept reply and cost nothing.
    EXPECT_EQ(known().count(outside::Diamonds), 70) << "questions push no purchase out";

    // The age changes between 20 and 21, so each request changes something and its reply is kept.
    for (int i = 0; i < 200; ++i)
        ann.ask("/agesurvey", R"("tranid":")" + std::to_string(i) + R"(","age":)" + std::to_string(20 + i % 2));
    EXPECT_EQ(outside::toJson(known()).find("/mallbuy"), std::string::npos) << "old replies are forgotten";
}

TEST(Endpoints, EachBelongsToOneFeature)
{
    std::set<std::string_view> paths;
    for (const outside::Feature& feature : outside::features())
        for (const outside::Endpoint& endpoint : feature.endpoints)
            EXPECT_TRUE(paths.insert(endpoint.path).second) << endpoint.path;
}

// A client that has lost its mind, or somebody who would like to have it all.
TEST_F(Wire, NoRequestBreaksTheBooks)
{
    // Fills the tables whose keys are used below as numbers in the requests.
    tables.world.addSampleGame();
    ASSERT_TRUE(ann.begin());
    wire::Player bea(port());
    // She needs a device of her own to be registered beside ann.
    bea.device = "5d2504e04f8911d39a0c0305e82c3301";
    ASSERT_TRUE(bea.begin());
    const outside::Items hers = servers.game.snapshot().players.at(bea.code).items;
    // The fixed seed makes every run send the same requests.
    std::mt19937 random(1);
    const auto oneOf = [&](const std::vector<std::string>& values) { return values[random() % values.size()]; };
    // These ten have to stay in front, as number() picks among them by index. The last is bea's
    // code, so that ann's requests also name another player.
    std::vector<std::string> ids{"0",  "1",          "2",           "5",     "50",
                                 "-1", "2147483647", "-2147483648", "1e300", std::to_string(bea.code)};
    const auto addKeys = [&ids](const auto& rows) {
        for (const auto& row : rows) ids.push_back(row.Key);
    };
    addKeys(ItemTemplate::all()), addKeys(IAPTemplate::all()), addKeys(PackageTemplate::all());
    addKeys(LevelScoreTemplate::all()), addKeys(ChapterTemplate::all());
    // Half of the numbers come from the ten special ones, which would otherwise be rare among all
    // the keys of the tables.
    const auto number = [&] { return random() % 2 ? ids[random() % 10] : oneOf(ids); };
    // The value has the kind that the endpoint asks for, and is odd in its content: limits of int,
    // a null character, bytes that are no UTF-8, empty or nested lists.
    const auto value = [&](std::string_view kind) -> std::string {
        if (kind == "i") return number();
        if (kind == "t")
            return oneOf(
                {R"("")", R"("1")", R"("-1;101")", R"("\u0000{}[]%s\"")", "\"\xff\xc0\"", '"' + number() + '"'});
        if (kind == "[]")
            return oneOf({"[]", "[[[]]]", R"(["x",{}])", '[' + number() + ']', '[' + number() + ',' + number() + ']'});
        return oneOf({"{}", R"({"x":{"":[]}})", "{\"" + number() + "\":" + number() + '}'});
    };

    for (const auto& [path, row] : outside::GameServer::rows()) {
        for (int i = 0; i < 100; ++i) {
            std::string data;
            for (const auto& key : row.keys) data += (data.empty() ? "\"" : ",\"") + key.name + "\":" + value(key.kind);
            // Any rt will do, a refusal as well. What counts is that a reply came, and the failure
            // shows the request that got none.
            if (ann.ask(path, data) >= 0) continue;
            FAIL() << path << ' ' << data;
        }
    }

    const outside::World world = servers.game.snapshot();
    EXPECT_EQ(bea.ask("/getsave"), 0);
    EXPECT_EQ(world.players.at(bea.code).items, hers) << "nobody acts for another";
    for (const auto& [code, player] : world.players)
        for (const auto& [item, count] : player.items) EXPECT_GE(count, 0) << "item " << item;
    // She began with 100. Some may be earned honestly, but not ten times as much.
    EXPECT_LT(world.players.at(ann.code).count(outside::Diamonds), 1000) << "somebody has found a mint";
    // All of it can be kept.
    outside::World again;
    // Each row is read back from its text into an empty world, which must then give the same rows.
    for (const auto& [table, key, text] : world.allRows()) EXPECT_TRUE(again.load(table, key, *text)) << table << key;
    EXPECT_TRUE(again.allRows() == world.allRows());
}

TEST_F(Wire, RequestsMayComeInEveryFormThatTheClientSends)
{
    // Plain text whatever the header says, an empty token, a doubled slash, all three ciphers for the reply.
    const auto plain = wire::post(port(), "//getaddr",
                                  R"({"data":{"version":"1"},"response-auth":"N","token":,"tm":0})", "Auth:T\r\n");
    // The reply follows the wish in the body, not the header of the request, and can be read here
    // without deciphering.
    EXPECT_NE(plain.head.find("\r\nAuth:N\r\n"), std::string::npos);
    EXPECT_EQ(plain.body.find(R"({"data":{"rt":0,"addr":"http://127.0.0.1:)"), 0u);
    for (const char cipher : {'N', 'C', 'T'}) {
        ann.cipher = cipher;
        EXPECT_EQ(ann.ask("/getaddr", R"("version":"1")"), 0) << cipher;
    }
    EXPECT_EQ(ann.ask("/nosuchthing"), 9001);
    EXPECT_EQ(ann.ask("/getaddr"), 9002) << "a key is missing";
}

TEST_F(Wire, FaultsAreSwitchedOnForAsOftenAsWanted)
{
    auto& game = servers.game.listener();
    const auto ask = [&] { return ann.ask("/getaddr", R"("version":"1")"); };
    // Two requests use the fault up, and the third is answered as usual.
    game.addFault({.path = "/getaddr", .times = 2, .status = 500});
    EXPECT_EQ(ask(), -1);
    EXPECT_EQ(ask(), -1);
    EXPECT_EQ(ask(), 0);
    // Without a path it meets whatever comes next, and without a count it lasts for one request.
    game.addFault({.rt = 999, .message = "Closed", .url = "http://example.com"});
    EXPECT_EQ(ask(), 999);
    EXPECT_EQ(ann.text("/smsg"), "Closed");
    // Takes one member out of the reply and leaves the rest, so rt is still 0.
    game.addFault({.without = "/data/addr"});
    EXPECT_EQ(ask(), 0);
    EXPECT_FALSE(ann.has("/addr"));
    for (const outside::Fault& fault :
         {outside::Fault{.cut = 20}, {.dropBefore = true}, {.auth = ""}, {.text = "no JSON"}, {.text = "{}"}}) {
        game.addFault(fault);
        EXPECT_EQ(ask(), -1);
    }

    // A reply that is held back doesn't keep others waiting.
    servers.journal.clear();
    game.addFault({.path = "/getaddr", .hold = true});
    // ask returns when the reply is released, so it needs a thread of its own.
    std::thread waiting([&] { EXPECT_EQ(ask(), 0); });
    // Makes sure that the request is being held before ben asks. The journal was cleared because
    // the earlier requests to this path would have ended the wait at once.
    EXPECT_TRUE(servers.journal.wait("/getaddr"));
    wire::Player ben(port());
    EXPECT_EQ(ben.ask("/checkversion", R"("channel":"x")"), 0);
    // Has to come before the join, which would otherwise wait for a reply that is still held.
    game.release();
    waiting.join();
}

TEST_F(Wire, TheContentNetworkServesAReleaseAndWhatBelongsToIt)
{
    auto& network = servers.contentNetwork;
    const int port = network.listener().port();
    const std::filesystem::path content = folder.path / "content";
    EXPECT_NE(wire::get(port, "/version.manifest").body.find(R"("version":"0")"), std::string::npos);
    EXPECT_EQ(ann.ask("/checkversion", R"("channel":"x")"), 0);

    std::filesystem::create_directories(content / "game");
    for (const char* file : {"game/dress.png", "game/dress.webp"}) std::ofstream(content / file) << "0123456789";
    // The assets given here go into the manifest beside the files found in the folder, with their
    // paths as they stand.
    network.publish({.version = "1.0.1", .folder = content, .assets = {{"../escape", "0"}}});
    EXPECT_EQ(ann.ask("/checkversion", R"("channel":"x")"), 1) << "the client has 1.0.0";
    const std::string manifest = wire::get(port, "/project.manifest").body;
    EXPECT_NE(
        manifest.find(R"("game/dress.png":{"md5":"781e5e245d69b566979b86e28d23f2c7","size":10,"compressed":false})"),
        std::string::npos)
        << manifest;
    EXPECT_NE(manifest.find("../escape"), std::string::npos);
    EXPECT_EQ(manifest.find(".webp"), std::string::npos) << "pictures that come one by one are not listed";

    EXPECT_EQ(wire::get(port, "/game/dress.webp").body, "0123456789");
    // Positions count from 0, so of ten bytes the last three are left.
    const auto rest = wire::get(port, "/game/dress.webp", "Range: bytes=7-\r\n");
    EXPECT_EQ(rest.status, 206);
    EXPECT_EQ(rest.body, "789");
    // A folder is no file, and start.json lies outside the published one. Dots, encoded dots and
    // an absolute path must not lead there.
    for (const char* path : {"/missing", "/game", "/../start.json", "/%2e%2e/start.json", "//etc/passwd"})
        EXPECT_EQ(wire::get(port, path).status, 404) << path;

    network.publish({.version = "1.0.0", .packagesVersion = "2", .folder = content});
    EXPECT_EQ(ann.ask("/checkversion", R"("channel":"x")"), 0) << "only the version of the resources counts";

    // The header promises all ten bytes although the connection breaks after four, so a client can
    // tell that something is missing.
    network.listener().addFault({.breakAfter = 4});
    EXPECT_NE(wire::get(port, "/game/dress.webp").head.find("Content-Length: 10"), std::string::npos);
}

TEST_F(Wire, TheOtherHostsAnswerAsTheGameExpects)
{
    const int port = servers.neighbours.listener().port();
    EXPECT_EQ(wire::post(port, "/iseu", "").body, "0");
    EXPECT_EQ(wire::post(port, "/emergency.jsp", "").status, 404);
    servers.neighbours.setEmergency("http://example.com/news");
    EXPECT_EQ(wire::post(port, "/emergency.jsp", "").body, "http://example.com/news\n");

    const std::string events = R"({"$client":"Android","$events":[]})";
    // The signature is the MD5 of the body followed by the key. One more space in the body is
    // enough to make it wrong.
    const std::string sign = ZvCryptUtils::MD5Digest(events + settings().keys.analyticsSigning);
    EXPECT_EQ(wire::post(port, "/v1/track/1180", events, "sign:" + sign + "\r\n").status, 200);
    EXPECT_EQ(wire::post(port, "/v1/track/1180", events + ' ', "sign:" + sign + "\r\n").status, 403);
    // A refused request is in the journal too, just as it was sent.
    EXPECT_EQ(servers.journal.last("/v1/track/1180")->sent, events + ' ');
}

} // namespace
