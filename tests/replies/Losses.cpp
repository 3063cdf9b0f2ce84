// Whatever gets lost on the way, player and server agree again: without a new login, and at the latest when her next
// request that takes or gives has been answered.
//
// Each request of a tour that counts once is done by the server, but the answer gets lost; with `Silence::Yes` she
// can't find out at once what it was either. Then she does one of the things below. A row tries some of the ways, the
// environment variable LOSS=each all of them, and LOSS_PATH only the rows of that path.
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "engine/core/Director.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "outside/Json.h"
#include "outside/server/Rules.h"
#include "tests/replies/Tour.h"
#include "tests/support/Twins.h"
#include "tests/support/Wish.h"

namespace {

constexpr char Question[] = "/gettransaction", LastRequest[] = "/getonetimereward";
constexpr double Patience = 8;

enum class Silence { No, Yes };
enum class Next { Nothing, TheSame, Another, OnAnotherDay, Elsewhere };

struct Way {
    const char* words;
    Silence silence;
    Next next;
};
constexpr Way ways[] = {
    {"she goes on", Silence::No, Next::Nothing},
    {"nobody can say what it was, and she does the same again", Silence::Yes, Next::TheSame},
    {"nobody can say what it was, and she asks for another", Silence::Yes, Next::Another},
    {"nobody can say what it was, the day turns, and she does the same again", Silence::Yes, Next::OnAnotherDay},
    {"nobody can say what it was, and she goes elsewhere", Silence::Yes, Next::Elsewhere},
    {"she does the same again", Silence::No, Next::TheSame},
};

engine::Value valueOf(const rapidjson::Value& json)
{
    if (json.IsInt()) return json.GetInt();
    if (json.IsString()) return engine::escapeJson(json.GetString());
    if (json.IsArray()) {
        engine::ValueList list;
        for (const auto& element : json.GetArray()) list.push_back(valueOf(element));
        return list;
    }
    engine::ValueMap map;
    if (json.IsObject())
        for (const auto& [name, member] : json.GetObject()) map.emplace(name.GetString(), valueOf(member));
    return map;
}

// What she asked for, with one more of each number.
engine::ValueMap anotherOf(const std::string& sent)
{
    rapidjson::Document document;
    document.Parse(sent);
    engine::ValueMap parameters;
    for (const auto& [name, member] : document["data"].GetObject()) {
        const std::string_view key = name.GetString();
        if (key == "code" || key == "tranid" || key == "repeat" || key == "stamina") continue;
        parameters.emplace(key, member.IsInt() ? engine::Value(member.GetInt() + 1) : valueOf(member));
    }
    parameters.emplace("another", 1); // where nothing else can differ
    return parameters;
}

// And not that of those who compare the books.
bool isHers(const outside::Journal::Entry& saveRequest)
{
    return saveRequest.sent.find("\"code\"") != std::string::npos;
}

// But not that of the request at the end.
std::set<std::string> refusalsIn(const outside::Journal& journal)
{
    std::set<std::string> refusals;
    for (const auto& entry : journal.entries())
        if (entry.host == "game" && entry.path != LastRequest && entry.status == 200 &&
            entry.answered.find("\"rt\":0") == std::string::npos)
            refusals.insert(entry.path + ' ' + entry.answered.substr(0, 60));
    return refusals;
}

const testing::TestResult& result() { return *testing::UnitTest::GetInstance()->current_test_info()->result(); }
int failures() { return result().total_part_count(); }

} // namespace

void Tourist::takeWithLosses(const Tour& tour)
{
    arrive(*tour.start);
    engine::Director::get().setFrameInterval(1 / 20.f);
    const std::vector<Step> steps = stepsOf(tour);
    unsigned turn = std::accumulate(tour.name.begin(), tour.name.end(), 0u);
    for (std::size_t next = 0, rowStart = 0; next < steps.size(); ++next) {
        if (!steps[next].paths.empty()) {
            tryLosses(std::span(steps).subspan(rowStart, next - rowStart + 1), turn++);
            rowStart = next + 1;
        }
        const int before = failures();
        make(steps[next].move);
        ASSERT_EQ(failures(), before) << "the tour ends at its move " << next + 1;
    }
    expectSaveHoldsIt();
}

// The models have counted by themselves so far. Now they read what the tour has left, and forget what ends with the
// day.
void Tourist::expectSaveHoldsIt()
{
    closePopups();
    comeAgain();
    {
        SCOPED_TRACE("after a new login");
        expectBooksBalance();
    }
    // What is polled while the day turns would bring the whole save again.
    passTime(outside::secondsToNextDay(now()) - 10);
    player.wait(15);
    SCOPED_TRACE("on the next day");
    expectBooksBalance();
}

void Tourist::tryLosses(std::span<const Step> row, unsigned turn)
{
    const bool triesAllWays = wishedWord("LOSS", {"each"}).has_value();
    if (onlyPath && std::ranges::count(row.back().paths, *onlyPath) == 0) return;
    const outside::World world = servers.game.snapshot();
    Twins twins(engine::Files::get().writablePath());
    int64_t daysTurned = 0;
    twins.onMessage = [&](int64_t seconds) {
        servers.game.shiftClock(seconds);
        daysTurned += seconds;
    };
    const auto restore = [&] {
        servers.game.shiftClock(-std::exchange(daysTurned, 0));
        servers.game.listener().clearFaults();
        servers.game.restore(world);
    };

    const int64_t beginning = now();

    // She can do again what she did since something last happened without her.
    std::size_t hers = row.size();
    while (hers > 0 && row[hers - 1].move.isHers) --hers;

    // Which of them count once, and what is refused anyway when she does it twice? An order of real money has an id of
    // its own, and is reported until it is answered.
    servers.journal.clear();
    twins.run([&] {
        make(row.back().move);
        closePopups();
        for (const Step& step : row.subspan(hers)) make(step.move);
        return true;
    });
    const std::set<std::string> usualRefusals = refusalsIn(servers.journal);
    restore();
    std::map<std::string, std::string> requests;
    for (const std::string& path : row.back().paths)
        if (const auto sent = servers.journal.entries(path);
            path != "/cashbuyreport" && !sent.empty() && sent.front().sent.find("\"tranid\"") != std::string::npos)
            requests.emplace(path, sent.front().sent);
    if (onlyPath) EXPECT_TRUE(requests.contains(*onlyPath)) << *onlyPath << " doesn't count once";

    for (const auto& [path, sent] : requests) {
        for (std::size_t i = 0; i < std::size(ways); ++i) {
            if (!triesAllWays && i != turn % std::size(ways)) continue;
            const Way& way = ways[i];
            servers.game.listener().addFault({.path = path, .dropAfter = true});
            if (way.silence == Silence::Yes) servers.game.listener().addFault({.path = Question, .dropBefore = true});
            servers.journal.clear();
            const std::string fate = twins.run([&] {
                make(row.back().move);
                closePopups();
                if (way.next == Next::OnAnotherDay) {
                    const int64_t wait = outside::secondsToNextDay(now()) + 1;
                    twins.atHome(now() - beginning + wait); // there the clock stands still
                    passTime(wait);
                }
                if (way.next == Next::Elsewhere) backToMap();
                if (way.next == Next::TheSame || way.next == Next::OnAnotherDay)
                    for (const Step& step : row.subspan(hers)) make(step.move);
                closePopups();

                const auto place = [] {
                    return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None;
                };
                const GameNumber before = place();
                const auto isAnswered = std::make_shared<bool>(false);
                const ReplyCallback answer = [isAnswered](int, const engine::Json*) { *isAnswered = true; };
                if (way.next == Next::Another)
                    NetworkDataHelper::sendMessage(
                        path, anotherOf(sent), answer,
                        {.addUserCode = true, .addStamina = true, .addToken = true, .addTransactionId = true});
                else
                    NetworkDataHelper::getOnetimeReward(0, answer); // there is none
                player.waitUntil([&] { return *isAnswered; }, Patience);
                player.wait(1);
                const int failuresBefore = failures();
                if (!*isAnswered) ADD_FAILURE() << "her next request is never answered";
                EXPECT_EQ(place(), before) << "a late answer takes her elsewhere";
                expectBooksBalance();
                if (failures() == failuresBefore) return true;
                std::fprintf(stderr, "LOST %s: %s\n%s\n", path.c_str(), way.words,
                             result().GetTestPartResult(failuresBefore).message());
                return false;
            });
            for (const std::string& refusal : refusalsIn(servers.journal))
                if (way.next != Next::Another && way.next != Next::OnAnotherDay)
                    EXPECT_TRUE(usualRefusals.contains(refusal))
                        << "only refused when the answer to " << path << " is lost: " << refusal << ": " << way.words;
            restore();
            // What can be booked by itself is shown to her, and leaves alone what she is at.
            if (way.next != Next::OnAnotherDay)
                EXPECT_FALSE(std::ranges::any_of(servers.journal.entries("/getsave"), isHers))
                    << "the answer to " << path << " is looked for in the whole save: " << way.words;
            EXPECT_EQ(fate, "") << "the answer to " << path << " is lost: " << way.words;
        }
    }
}
