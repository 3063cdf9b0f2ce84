/*
 * Measures the lookbook's events for one visitor on a crowded server. All events, entries and
 * sponsors are made in a single change of the world before the scene is opened. Each timed opening
 * ends with the way back, so the next one starts from the same scene, and so does the scrolling
 * through the entries of the crowded event. Real draw calls are made for one frame and dropped
 * from then on.
 */
#include "Classes/game/lookbook/events/LBEventScene.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "benches/Bench.h"
#include "engine/core/Clock.h"
#include "engine/graphics/Renderer.h"
#include "outside/LocalServers.h"
#include "outside/server/lookbook/LookbookEvents.h"
#include "tests/support/Journey.h"

namespace {

using bench::Goal;

// One loop over Running makes all of these, so none of the other numbers may exceed it; the
// surplus would never be created.
constexpr int Running = 500, Attended = 200, Ranked = 100, Entries = 300;

class Visitor : public Journey {
public:
    void TestBody() override
    {
        arrive();
        servers.game.change([this](outside::World& world) { crowd(world); });
        open(GameNumber::LBEventScene, LBEventCommand::create(1));
        player.wait(1);
        player.setDrawing(true);
        player.step();
        Renderer::get().setDropsCalls(true);
        measureOpening("Opening the list of 500 running events", "button_10049", "visit_btn");
        measureOpening("Opening the list of 200 attended events", "i_enter_frame", "visit_btn");
        measureOpening("Opening a ranking of 100 sponsors", "hall_of_fame", "fame_visit_icon");
        measureScrolling();
    }

private:
    // Players without a past: all enter the first event, and some have sponsored one that has just ended.
    void crowd(outside::World& world) const
    {
        // Taken once, so that all starts and entries are counted from the same moment.
        const int64_t time = servers.game.now();
        const std::string view = std::as_const(world).rows<outside::Post>().at(1).view;
        // Returns the id of the new event. Tiers go round from 1 to 8: number 10 leaves 2 and gets
        // tier 3.
        const auto sponsor = [&](int by, int number, int64_t began) {
            const std::string title = "Event " + std::to_string(number);
            return outside::sponsorEvent(world, {.sponsor = by, .title = title, .tier = 1 + number % 8, .began = began})
                .id;
        };
        // The event that collects the 300 entries for the scrolling. It has to exist before the
        // loop, which enters players into it.
        const int crowded = sponsor(200001, 0, time);
        for (int i = 0; i < Running; ++i) {
            outside::Player& other = *world.addPlayer();
            other.hasSave = true;
            other.name = "Player " + std::to_string(i);
            // Starts lie one apart, the oldest 499 before now, so all of them are still running as
            // long as Duration is longer than that.
            const int event = sponsor(other.code, i, time - i);
            // Here the visitor herself enters, once in each of the first 200 events; the line
            // below enters the other players.
            if (i < Attended) outside::enterEvent(world, {.owner = code, .time = time, .view = view}, event);
            if (i < Entries) outside::enterEvent(world, {.owner = other.code, .time = time, .view = view}, crowded);
            // A second event of the same sponsor. Starting one whole Duration ago puts its end at
            // this very moment.
            if (i < Ranked) sponsor(other.code, i, time - lookbook_events::Duration);
        }
    }

    void measureOpening(const std::string& name, const std::string& button, const std::string& partOfRow)
    {
        // The time runs from the tap until a part of a row is there, so an empty list doesn't
        // count as opened.
        const double start = bench::millisecondsWorked();
        player.tap(button);
        player.waitFor(partOfRow);
        figure(name, bench::millisecondsWorked() - start, Goal::AtMost, 100, "ms");
        // The pauses before and after going back are not timed; they let one screen settle before
        // the next tap.
        player.wait(1);
        player.tap("btn_back");
        player.wait(1);
    }

    // As a finger does it; pages come as the end is reached.
    void measureScrolling()
    {
        const auto* scene = dynamic_cast<LBEventScene*>(PBase::getInstance());
        player.tap("lb_hot01_layer");
        // Without a list there is nothing to scroll, so none of the three figures is reported.
        if (!player.waitUntil([scene] { return scene->currentList(); })) return;
        // Kept for the whole scrolling, so the scene must not exchange its list meanwhile.
        const LookBookPostList* list = scene->currentList();
        const double start = bench::millisecondsWorked(), began = static_cast<double>(Clock::milliseconds());
        std::optional<double> earlyMemory;
        // Ends at 300 entries or, if no more pages come, after 5 000 drags.
        for (int drags = 0; list->getItemCount() < Entries && drags < 5000; ++drags) {
            player.drag(Vec2{384, 200}, {384, 840}, 0.4);
            player.wait(0.2);
            // Read only once, with the first 50 entries already built, so the cost of the first
            // pages is left out of the growth.
            if (!earlyMemory && list->getItemCount() > 50) earlyMemory = bench::megabytesAllocated();
        }
        // Game time as frames at 60 a second: 0.4 s of dragging and 0.2 s of rest are 36 frames.
        const double frames = (static_cast<double>(Clock::milliseconds()) - began) * 60 / 1000;
        figure("Entries of an event scrolled through", list->getItemCount(), Goal::AtLeast, Entries);
        figure("A frame of scrolling through them", (bench::millisecondsWorked() - start) / frames, Goal::AtMost, 4,
               "ms");
        // With no early reading, all allocated memory is reported instead of the growth.
        figure("Memory gained from the 50th to the 300th entry", bench::megabytesAllocated() - earlyMemory.value_or(0),
               Goal::AtMost, 15, "MB");
    }
};

} // namespace

BENCH(lookbook_events) { Visitor().TestBody(); }
