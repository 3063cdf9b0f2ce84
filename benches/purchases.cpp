/*
 * Measures the purchase store with a table of 300 packages in place of the usual one. The whole
 * store is timed first, then the building of two of its tabs, and last a frame of scrolling. The
 * order of the tabs matters: the second openTab leaves the store open on the 60 packages that are
 * scrolled afterwards.
 */
#include "config/tables/Purchases.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/purchases/IapStore.h"
#include "benches/Bench.h"
#include "engine/graphics/Renderer.h"
#include "tests/purchases/OtherTable.h"
#include "tests/support/Journey.h"

#include <chrono>

namespace {

// 60 are open on the first tab and 10 on each of the others, 12 of them with banners; the rest have closed.
std::vector<PackageTemplate> manyPackages()
{
    // Copies of one row, so whatever isn't changed below is the same in all 300.
    std::vector<PackageTemplate> rows(300, PackageTemplate::get(102406));
    for (int i = 0; PackageTemplate & row : rows) {
        row.Key = std::to_string(110000 + i);
        row.PackageName += ' ' + std::to_string(i);
        // Packages 60 to 89 are dealt out in turn: 60 goes to page 2, 61 to 3, 62 to 4 and 63 to 2
        // again, ten for each page.
        row.page = i < 60 ? 1 : 2 + i % 3;
        if (i >= 12) row.Banner.clear();
        if (i >= 90) row.StartTime = 2020010111;
        ++i;
    }
    return rows;
}

class FullStore : Journey {
public:
    void TestBody() override
    {
        // Set before arrive() and kept until the end of the method, so the game sees these
        // packages throughout.
        const OtherTable packages(manyPackages());
        arrive();
        PBase* map = PBase::getInstance();
        milliseconds("Opening the purchase store with 300 packages and 12 banners", 100, [this] {
            PBase* store = createIapStore(nullptr);
            player.scene()->addChild(store);
            store->removeFromParent();
            // Frees the removed store within the run, so its destruction is part of the time and
            // stores don't pile up.
            ReleasePool::drain();
        });
        // The stores made above can have taken the place of the current scene, so the map is put
        // back before openTab starts from it.
        PBase::setInstance(map);
        openTab("Its tab of supplies", "tab_special_layer");
        openTab("Its tab of 60 packages", "tab_sale_layer");

        // Frames are drawn, but nothing reaches the graphics card.
        Node* list = player.find("package_110000")->parent()->parent();
        player.setDrawing(true);
        Renderer::get().setDropsCalls(true);
        float place = 0;
        milliseconds("A frame while they are scrolled", 4, [&] {
            // 40 units a frame reach 14 000 after 350 frames, and then the list starts again from
            // 0.
            list->setY(place = std::fmod(place + 40, 14000.f));
            player.step();
        });
        Renderer::get().setDropsCalls(false);
    }

private:
    // A list is built once, so each try needs a store of its own.
    void openTab(const std::string& name, const std::string& tab)
    {
        // An hour is longer than any try, so the first one replaces it.
        std::chrono::duration<double, std::milli> shortest = std::chrono::hours(1);
        for (int tries = 0; tries < 7; ++tries) {
            backToMap();
            open(GameNumber::IapStore);
            player.step(2);
            const auto start = std::chrono::steady_clock::now();
            // Clicked directly and not tapped, so no frame passes and only the work of the click
            // is timed.
            QzBase::convertToQzBase(player.find(tab))->click();
            // The shortest of seven counts, since disturbances from outside can only make a try
            // longer. The type is spelled out because the clock's own durations have another one.
            shortest = std::min<decltype(shortest)>(shortest, std::chrono::steady_clock::now() - start);
        }
        figure(name, shortest.count(), bench::Goal::AtMost, 100, "ms");
    }
};

} // namespace

BENCH(purchases) { FullStore().TestBody(); }
