/*
 * Walks one player through the contest scenes with 400 contests in the table and times each
 * opening and the scrolling of the long lists. It then votes several hundred times to see whether
 * memory grows, and lastly has the server settle a crowded contest. The steps build on each other:
 * scenes are pushed one on another, each scroll acts on what was opened just before it, and the
 * votes need the vote scene on top.
 */
#include "config/tables/Contests.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "benches/Scenes.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/entering/DressSearchResultMenu.h"
#include "events/contests/results/ContestResult.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Contests.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Wire.h"

namespace {

// Ids are derived from the day: on day 100 Open is 31111 and Closed is 31107.
constexpr int Contests = 400, Day = 100, Open = 31011 + Day, Closed = Open - 4;
constexpr int FirstResident = 200001, FirstStranger = 210000;

// Entries of players who have left, in the outfit of a resident.
void addEntries(outside::World& world, int contest, int number)
{
    // The result of look() is used unchecked, so the resident has to exist in the world.
    const outside::Outfit outfit = world.look(FirstResident)->image;
    // Appeal runs from 0 to 119 and starts again, so large crowds have many ties: of 10 000
    // entries, 83 or 84 share each value.
    for (int i = 0; i < number; ++i)
        world.rows<outside::ContestEntry>()[{contest, FirstStranger + i}] = {.outfit = outfit, .appeal = i % 120};
}

class Contestant : public Journey {
public:
    void TestBody() override
    {
        OwnTables tables;
        std::vector<CompetitionTemplate> contests(CompetitionTemplate::all().begin(), CompetitionTemplate::all().end());
        // Each new contest is a copy of the last one with the next id, until there are 400. The
        // table needs at least one row to copy, and a longer one is left as it is.
        while (std::ssize(contests) < Contests) {
            contests.push_back(contests.back());
            contests.back().Key = std::to_string(contests.back().id() + 1);
        }
        tables.set(contests);
        arrive({.day = Day});
        // The ranking of 100 measured below shows these entries, so they are added before any
        // scene asks for them.
        servers.game.change([](outside::World& world) { addEntries(world, Closed, 100); });

        measureOpening("the portal", GameNumber::ContestPortal, [] { return nullptr; });
        measureOpening("the list", GameNumber::ContestList, [] { return nullptr; });
        measureScrolling(player, "A frame of the list of contests", {384, 300}, {384, 500});
        measureOpening("a summary", GameNumber::ContestSummary, [] { return ContestSummaryCommand::create(Open); });
        measureSearch();
        measureOpening("the world ranking", GameNumber::ContestRank, [] { return nullptr; });
        measureScrolling(player, "A frame of the closed contests", {384, 200}, {384, 500});
        measureOpening("a ranking of 100", GameNumber::ContestResult,
                       [] { return ContestIdCommand::create(Closed, ContestResult::FromRanking); });
        measureScrolling(player, "A frame of a ranking of 100", {560, 300}, {560, 700});
        measureOpening("the room", GameNumber::ContestRoom,
                       [] { return ContestRoomCommand::create(Open, ClothesSet::getDefaultSet()); });
        measureOpening("the vote", GameNumber::ContestVote, [] { return ContestIdCommand::create(Open - 2); });
        measureVotes();
        measureClosing();
    }

private:
    // Until all that it has asked for is there; the work of the main thread counts.
    void measureOpening(const std::string& name, GameNumber number, const std::function<SceneEnterCommand*()>& command)
    {
        const double before = bench::millisecondsWorked();
        // The command is made here, not by the caller, so that making it is part of the figure.
        SceneManager::getInstance()->pushScene(number, command());
        SceneManager::getInstance()->showTopEntryScene(false);
        player.step(4);
        figure("Opening " + name, bench::millisecondsWorked() - before, bench::Goal::AtMost, 100, "ms");
        // Not in the figure: lets the scene settle before the next one is opened or scrolled.
        player.wait(2);
    }

    void measureSearch()
    {
        const DressLimitStruct wide{.styleParameters = {"A1"}, .text = "Simple"};
        // The search runs once beforehand, only to put the number of pieces it finds into the name
        // of the row.
        const std::string pieces = std::to_string(ItemDataManager::getInstance()->getDressByDressLimit(wide).size());
        auto* menu = engine::create<DressSearchResultMenu>(PBase::getInstance());
        PBase::getInstance()->addChild(menu, 100);
        menu->showSearchMenu();
        // The menu is made and shown once, outside the measurement. Each run only fills the list
        // anew and steps one frame.
        milliseconds("A search that finds " + pieces + " pieces", 100, [&] {
            menu->initItemScroll(wide);
            player.step();
        });
        player.wait(1);
        measureScrolling(player, "A frame of its list", {640, 300}, {640, 700});
    }

    void vote(int times)
    {
        for (int i = 0; i < times; ++i) {
            if (player.find("button_40020")) player.tap("button_40020");
            player.wait(2);
            // Takes the second model when i is even and the first when it is odd, so both sides
            // get votes.
            player.tap(i % 2 ? "model001_like_icon" : "model002_like_icon");
            player.wait(0.5);
            // A vote can bring up layers that cover the stage. Taps near the corner go on until
            // both are gone, for the next vote needs the stage free.
            while (player.find("player001_layer") || player.find("item_detail")) {
                player.tap(Vec2{20, 20});
                player.wait(1.2);
            }
        }
    }

    // What a pair wears takes up to 3 MB while it is on the stage, so lightest pairs are compared.
    double lightestOf(int votes)
    {
        double lightest = bench::megabytesAllocated();
        // Goes down by two because each round casts two votes: 30 votes give 15 samples, besides
        // the one taken at the start.
        for (; votes > 0; votes -= 2) {
            vote(2);
            lightest = std::min(lightest, bench::megabytesAllocated());
        }
        return lightest;
    }

    void measureVotes()
    {
        // The first 30 votes are a warm-up, so that what is loaded once doesn't count as a gain.
        // The 200 votes are the 170 below and the 30 of the second lightestOf(). With both sets of
        // 30 before them that makes 260, the number that must have been counted.
        vote(30);
        const double before = lightestOf(30);
        vote(170);
        figure("Memory gained over 200 votes", lightestOf(30) - before, bench::Goal::AtMost, 2, "MB");
        figure("Votes that were counted", GameManager::getInstance()->contestData.voteCount, bench::Goal::AtLeast, 260);
    }

    // A contest is settled only once, so there is no second run.
    void measureClosing()
    {
        constexpr int Crowded = Closed - 10;
        wire::Player& asker = secondAccount();
        servers.game.change([](outside::World& world) { addEntries(world, Crowded, 10'000); });
        // Time passed, not the work of this thread as in measureOpening(): whatever the answer
        // waits for counts. The entries are added before the clock starts.
        const auto start = std::chrono::steady_clock::now();
        asker.ask("/comgettops", R"("comid":)" + std::to_string(Crowded));
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        figure("Closing a contest of 10 000 entries", took.count(), bench::Goal::AtMost, 100, "ms");
    }
};

} // namespace

BENCH(contests)
{
    // Set before Contestant is constructed, so that the journey starts with this package. The path
    // is relative, so the bench has to be run from the folder that holds build.
    engine::Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    Contestant().TestBody();
}
