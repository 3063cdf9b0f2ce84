/*
 * Times the opening of an event shop with 500 goods and of a pass with 100 tiers, then scrolls
 * each while another event's page lies behind it. The rows are copies of the sample's with new
 * keys, set before arrive(). Both events go through measure(), which ends on the map so that the
 * next one starts from the same place.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "benches/Bench.h"
#include "benches/Scenes.h"
#include "config/tables/Items.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "config/tables/Tasks.h"
#include "events/ActivityScene.h"
#include "tests/support/EventJourney.h"

namespace {

constexpr int Market = 3605, Recycling = 3606, Pass = 3611;

class LongShelves : EventJourney {
public:
    void TestBody() override
    {
        fillTables();
        arrive({.day = 3});
        measure(Market, "an event shop of 500 goods");
        measure(Pass, "a pass of 100 tiers");
    }

private:
    void fillTables()
    {
        std::vector<ItemTemplate> items(ItemTemplate::all().begin(), ItemTemplate::all().end());
        std::vector<DressTemplate> clothes(DressTemplate::all().begin(), DressTemplate::all().end());
        std::vector<EventshopLimitTemplate> goods;
        for (int i = 0; i < 500; ++i) {
            // Keys run from 329000 to 329499. Each good gets an item and a piece of clothing under
            // the same key, both copied from 320001, so that it can be looked up in either table.
            const std::string key = std::to_string(329000 + i);
            items.emplace_back(ItemTemplate::get(320001)).Key = key;
            clothes.emplace_back(DressTemplate::get(320001)).Key = key;
            goods.push_back({.Key = key,
                             .moneytype = ItemId::Gold,
                             .price = 900,
                             .sale = 80,
                             .limitTimes = 2,
                             .ActivityId = Market,
                             .num = 1});
        }
        std::vector<PassTemplate> tiers;
        for (int key = 1; key <= 100; ++key) {
            // Repeats tiers 1 to 8 of the sample: key 1 copies tier 2, key 7 copies tier 8 and key
            // 8 copies tier 1. Only the key and the tokens are new, rising by 50 a tier to 5000.
            PassTemplate& tier = tiers.emplace_back(PassTemplate::get(1 + key % 8));
            tier.Key = std::to_string(key);
            tier.TokenNum = key * 50;
        }
        tables.set(items), tables.set(clothes), tables.set(goods), tables.set(tiers);
    }

    void measure(int event, const std::string& name)
    {
        // Pushed once, outside the work, which may run several times and only shows the scene on
        // top.
        SceneManager::getInstance()->pushScene(GameNumber::ActivityScene, ActivityCommand::create(event));
        milliseconds("Opening " + name, 100, [this] {
            SceneManager::getInstance()->showTopEntryScene(false);
            player.step();
        });
        // Visits the recycling page and comes back, which leaves that page hidden behind the one
        // to be scrolled.
        for (const int page : {Recycling, event}) {
            player.waitForScene<ActivityScene>()->showActivityView(page);
            player.wait(1);
        }
        measureScrolling(player, "A frame of " + name + ", with a countdown behind it", {556, 250}, {556, 650});
        backToMap();
    }
};

} // namespace

BENCH(event_shops) { LongShelves().TestBody(); }
