/*
 * Times the events of a table with 500 rows: the check for rewards to collect, the opening of the
 * list, and a frame of the list at rest. The rows are set before arrive(), so the game comes up
 * with them.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "benches/Bench.h"
#include "events/ActivityHelper.h"
#include "tests/support/EventJourney.h"

namespace {

// BENCH calls TestBody() directly, so the journey has to be usable as soon as it is constructed.
class ManyEvents : EventJourney {
public:
    void TestBody() override
    {
        using enum ActivityType;
        constexpr ActivityType types[] = {Exchange, SpentTokens, GainedTokens, ClothesPoints, FullServer};
        constexpr const char* banners[] = {"daisy", "picnic", "tide", "letters", "lantern"};
        std::vector<ActivityTemplate> rows;
        for (int id = 1; id <= 500; ++id) {
            // The same remainder picks type and banner: id 7 gives 2, a GainedTokens event with
            // the tide banner.
            rows.push_back(eventRow(id, types[id % 5], std::vector<std::array<int, 3>>(8, {ItemId::Gold, 1, 10})));
            rows.back().banner = std::string("game/ui/system/activity/banner/") + banners[id % 5] + ".png";
            if (id > 40) rows.back().StartTime = 2029010100;
        }
        tables.set(rows);
        arrive();

        milliseconds("All dots of 40 open events among 500", 1, [] { ActivityHelper::isHaveCanGetRewardActivity(); });
        SceneManager::getInstance()->pushScene(GameNumber::ActivityListScene, ActivityListCommand::create());
        milliseconds("Opening the list of 40 events", 100, [this] {
            SceneManager::getInstance()->showTopEntryScene(false);
            player.step();
        });
        milliseconds("A frame of that list, without drawing", 4, [this] { player.step(); });
    }
};

} // namespace

BENCH(events) { ManyEvents().TestBody(); }
