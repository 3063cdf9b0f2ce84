/*
 * Measures the lookbook against a server with 10 000 posts. The world is filled before the reader
 * taps her way in; one method times the opening up to the first picture, and the next goes on from
 * the page left open, dragging through the followed posts. It reports the work for each frame and
 * the memory that later pages add.
 */
#include "outside/server/lookbook/Lookbook.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "benches/Bench.h"
#include "engine/core/Clock.h"
#include "engine/graphics/Renderer.h"
#include "outside/LocalServers.h"
#include "tests/support/Journey.h"

namespace {

constexpr int FirstResident = 200001, Residents = 58, Posts = 10'000, Followed = 300;

// The seeded posts again and again, from all residents.
void crowd(outside::World& world)
{
    const auto& posts = std::as_const(world).rows<outside::Post>();
    // Taken before anything is published, so only the first posts are copied. The reference above
    // sees the table grow, and that ends the loop.
    const auto seeded = std::ssize(posts);
    for (int i = 0; std::ssize(posts) < Posts; ++i) {
        // Ids start at 1. With 30 seeded posts, i = 30 comes back to post 1; there must be at
        // least one, or the remainder would divide by zero.
        outside::Post post = posts.at(1 + i % seeded);
        post.owner = FirstResident + i % Residents;
        post.messages = {};
        outside::publish(world, post);
    }
}

class Reader : public Journey {
public:
    void TestBody() override
    {
        arrive();
        servers.game.change([this](outside::World& world) {
            crowd(world);
            // 10 000 posts among 58 residents are about 170 for each, so two of them bring the 300
            // that the scrolling needs.
            for (const int resident : {FirstResident, FirstResident + 1}) outside::follow(world, code, resident);
        });
        player.setDrawing(true);
        player.step();
        Renderer::get().setDropsCalls(true);
        measureOpening();
        measureScrolling();
    }

private:
    static LookBookPostList* list()
    {
        // Null while another scene is current or the page has no list yet, which is why the waits
        // can poll it.
        const auto* page = dynamic_cast<LookBookPageBase*>(PBase::getInstance());
        return page ? page->currentList() : nullptr;
    }

    void measureOpening()
    {
        const double start = bench::millisecondsWorked();
        player.tap("lookbook_button");
        player.waitUntil([] { return list() && list()->findByName("post_picture"); });
        figure("Opening the lookbook, 10 000 posts on the server", bench::millisecondsWorked() - start,
               bench::Goal::AtMost, 100, "ms");
    }

    // As a finger does it, a screen in each half second; pages come as the end is reached.
    void measureScrolling()
    {
        player.tap("hot_follow_btn");
        player.waitUntil([] { return list() && list()->getItemCount() > 0; });
        const double start = bench::millisecondsWorked(), began = static_cast<double>(Clock::milliseconds());
        std::optional<double> earlyMemory;
        // The number of drags is limited, so a list that stops growing ends the loop and shows up
        // in the first figure below.
        for (int drags = 0; list()->getItemCount() <= Followed && drags < 5000; ++drags) {
            player.drag(Vec2{384, 250}, {384, 1050}, 0.5);
            player.wait(0.2);
            // Read once, when the first pages are in, so that their pictures and rows don't count
            // as growth.
            if (!earlyMemory && list()->getItemCount() > 50) earlyMemory = bench::megabytesAllocated();
        }
        // Game time turned into frames at 60 a second: a drag of 0.5 s and a pause of 0.2 s make
        // 42.
        const double frames = (static_cast<double>(Clock::milliseconds()) - began) * 60 / 1000;
        figure("Followed posts scrolled through", list()->getItemCount(), bench::Goal::AtLeast, Followed);
        figure("A frame of scrolling through them", (bench::millisecondsWorked() - start) / frames, bench::Goal::AtMost,
               4, "ms");
        // If the list never got past 50 posts, nothing is subtracted and the whole allocated
        // memory is reported.
        figure("Memory gained from the 50th to the 300th", bench::megabytesAllocated() - earlyMemory.value_or(0),
               bench::Goal::AtMost, 15, "MB");
    }
};

} // namespace

BENCH(lookbook) { Reader().TestBody(); }
