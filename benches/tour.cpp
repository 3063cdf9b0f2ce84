// Through every scene and every page of an event in the sample game. TOUR_STOPS=1 prints the figures of each.
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "benches/Bench.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "desktop/Openings.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Random.h"
#include "engine/graphics/Renderer.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityPages.h"
#include "events/teams/WorldBossModel.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "outside/server/Rules.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"

namespace {

constexpr int Day = 7, StartOfDay = 2030011411;
constexpr int OpenContest = 31011 + Day, ContestInVote = OpenContest - 2;
constexpr int OpeningFrames = 5; // by then it has all that it has asked the server for

struct Stop {
    std::string name;
    GameNumber number;
    int subject = 0; // the level, contest or event; 0 for the usual one
};

int subjectOf(GameNumber scene)
{
    if (scene == GameNumber::ContestVote) return ContestInVote;
    return scene == GameNumber::ContestSummary || scene == GameNumber::ContestRoom ? OpenContest : 0;
}

std::vector<Stop> allStops()
{
    std::vector<Stop> stops;
    std::vector<GameNumber> scenes = openings::scenes();
    scenes.push_back(GameNumber::GuessScoreVoteScene); // the tour asks for its pair
    for (const GameNumber scene : scenes) stops.push_back({sceneName(scene), scene, subjectOf(scene)});
    stops.push_back({sceneName(GameNumber::WorldBossScene), GameNumber::WorldBossScene});
    for (const int event : ActivityHelper::getOpenActivitys())
        if (hasActivityPage(event))
            stops.push_back({"event " + std::to_string(event), GameNumber::ActivityScene, event});
    return stops;
}

// Pictures stay loaded while somebody holds them.
class HeldPictures {
public:
    void addAll(Node* scene)
    {
        TextureCache::get().forEach([this](const std::string&, Texture* texture) { add(texture); });
        addShown(scene);
    }

private:
    void add(Texture* texture) { held_.try_emplace(texture, texture); }
    void addShown(Node* node)
    {
        if (const auto* sprite = dynamic_cast<Sprite*>(node)) add(sprite->texture());
        if (node->hasInnerNode()) addShown(node->innerNode());
        for (const Ref<Node>& child : node->children()) addShown(child);
    }

    ObjectMap<Texture*, Texture> held_;
};

struct Worst {
    void add(const Stop& stop, double figure)
    {
        if (figure > milliseconds) *this = {stop.name, figure};
    }
    std::string name;
    double milliseconds = 0;
};

class Tourist : Journey {
public:
    // She owns all clothes, and the events of later weeks have begun already.
    Tourist()
    {
        std::vector<ActivityTemplate> events(ActivityTemplate::all().begin(), ActivityTemplate::all().end());
        for (ActivityTemplate& event : events) event.StartTime = std::min(event.StartTime, StartOfDay);
        tables_.set(events);
        std::map<int, int> items{{ItemId::Gold, 200'000}, {ItemId::Diamonds, 20'000}};
        for (const ItemTemplate& item : ItemTemplate::all())
            if (outside::isClothing(item.id())) items[item.id()] = 2;
        arrive({.items = items, .cleared = 304, .day = Day});
        // Two scenes show what the pages of their events have fetched.
        ActivityModel::getInstance()->sendGuessScoreGetPlayers();
        player.wait(1);
        WorldBossModel::getInstance()->sendGetInfo();
        reaches(GameNumber::Dialogue);
    }

    void measureTime()
    {
        std::vector<Stop> stops = allStops();
        stops.push_back({"the title", GameNumber::Homepage});
        Director::get().setDrawing(true);
        Renderer::get().setDropsCalls(true);
        Worst opening, frame;
        for (const Stop& stop : stops) {
            const double opened = timeOfOpening(stop), usualFrame = timeOf99In100Frames();
            opening.add(stop, opened);
            frame.add(stop, usualFrame);
            if (std::getenv("TOUR_STOPS")) std::printf("%-20s %7.2f %7.3f\n", stop.name.c_str(), opened, usualFrame);
        }
        figure("Opening the slowest of " + std::to_string(stops.size()) + " screens, " + opening.name,
               opening.milliseconds, bench::Goal::AtMost, 16, "ms");
        figure("99 of 100 frames of the slowest, " + frame.name + ", draw calls dropped", frame.milliseconds,
               bench::Goal::AtMost, 1, "ms");
    }

    // What a software renderer holds back comes and goes by megabytes, so only the last tour is really drawn.
    void measureMemory()
    {
        Renderer::get().setDropsCalls(true);
        start_ = now();
        tour();
        // The middle one of three tours: the threads of the local server may hold something at the moment of a count.
        std::array<double, 3> objects{}, heap{};
        for (std::size_t i = 0; i < objects.size(); ++i) {
            const long objectsBefore = bench::bytesOfObjects();
            const double heapBefore = bench::megabytesAllocated();
            tour();
            objects[i] = static_cast<double>(bench::bytesOfObjects() - objectsBefore);
            heap[i] = bench::megabytesAllocated() - heapBefore;
        }
        std::ranges::sort(objects);
        std::ranges::sort(heap);
        // Some text may have become longer by a few letters. What is lost at a screen is larger.
        figure("Memory that objects gain in a further tour through all screens", objects[1], bench::Goal::AtMost, 64,
               "bytes");
        figure("The whole heap, which rounds up, draw calls dropped", heap[1], bench::Goal::AtMost, 0.01, "MB");
        Renderer::get().setDropsCalls(false);
        tour();
        figure("The most memory in these and one that is drawn", bench::mostMegabytesUsed(), bench::Goal::AtMost, 400,
               "MB");
    }

private:
    void TestBody() override {}

    // Each stop is entered from the map.
    void goTo(const Stop& stop)
    {
        if (stop.number == GameNumber::Homepage) return SceneManager::replaceScene(createHomepage(nullptr));
        SceneManager* scenes = SceneManager::getInstance();
        while (scenes->entries().size() > 1) scenes->popSceneEntry();
        scenes->pushScene(stop.number, stop.number == GameNumber::WorldBossScene
                                           ? WorldBossSceneCommand::create()
                                           : openings::commandFor(stop.number, stop.subject));
        scenes->showTopEntryScene(false);
    }

    // The first visit brings the pictures. Of the others the shortest counts: a busy machine only adds to them.
    double timeOfOpening(const Stop& stop)
    {
        constexpr int Visits = 3, FramesOfFirstVisit = 30;
        HeldPictures pictures;
        goTo(stop);
        for (int frame = 0; frame < FramesOfFirstVisit; ++frame) {
            player.step();
            pictures.addAll(player.scene());
        }
        double shortest = std::numeric_limits<double>::max();
        for (int visit = 0; visit < Visits; ++visit) {
            Director::get().replaceScene(create<Scene>());
            player.step();
            const double start = bench::millisecondsWorked();
            goTo(stop);
            player.step(OpeningFrames);
            shortest = std::min(shortest, bench::millisecondsWorked() - start);
        }
        EXPECT_EQ(shown(), stop.number) << stop.name;
        return shortest;
    }

    double timeOf99In100Frames()
    {
        std::vector<double> frames(600);
        for (double& frame : frames) {
            const double start = bench::millisecondsWorked();
            player.step();
            frame = bench::millisecondsWorked() - start;
        }
        std::ranges::sort(frames);
        return frames[frames.size() * 99 / 100];
    }

    // Each tour meets the same chances and countdowns: new ones would bring pictures and digits that stay in the
    // caches.
    void turnBack()
    {
        servers.game.shiftClock(start_ - now());
        ScheduleManager::getInstance()->setServerTime(static_cast<int>(now()), static_cast<int>(Clock::uptime()));
        servers.game.change([](outside::World& world) { world.random.seed(1); });
        Random::seed(1);
        Random::seedUniform(1);
    }

    // Every screen is drawn once, so that it makes its letters. The tour ends on the map.
    void tour()
    {
        turnBack();
        std::vector<Stop> stops = allStops();
        stops.push_back(stops.front());
        for (const Stop& stop : stops) {
            goTo(stop);
            player.wait(1);
            player.colorAt({1, 1});
            EXPECT_EQ(shown(), stop.number) << stop.name;
            if (std::getenv("TOUR_STOPS"))
                std::printf("%-20s %8.3f %6.0f\n", stop.name.c_str(), bench::megabytesAllocated(),
                            bench::megabytesUsed());
        }
        player.tap(Vec2{1, 1}); // listeners of what has gone are forgotten at the next touch
        player.wait(2);
        // What the stand-ins note for tests is no memory of the game.
        servers.journal.clear();
        android.clearCalls();
    }

    OwnTables tables_;
    int64_t start_ = 0;
};

} // namespace

BENCH(tour_of_memory) { Tourist().measureMemory(); }
BENCH(tour_of_time) { Tourist().measureTime(); }
