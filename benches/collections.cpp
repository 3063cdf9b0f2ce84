/*
 * Times how long two long event pages, a shop and a task list, take to show for the first time,
 * then scrolls another page while those already visited are hidden. The tables are filled before
 * arrive(), and one ActivityScene serves the whole run.
 */
#include "benches/Scenes.h"
#include "config/tables/Items.h"
#include "config/tables/Tasks.h"
#include "events/ActivityScene.h"
#include "tests/support/EventJourney.h"

namespace {

constexpr int Market = 3501, Apprentice = 3503, FirstDay = 7;
// With these two, one event for each kind of page.
constexpr int OtherPages[] = {3001, 3002, 3502, 3504, 3505, 35, 3506};

class LongEvents : EventJourney {
public:
    void TestBody() override
    {
        fillTables();
        arrive({.day = FirstDay});
        scene_ = openEvent(3003);
        measureOpening("Opening a camp of 100 goods", Market);
        measureOpening("Opening 30 days of 10 tasks", Apprentice);
        for (const int event : OtherPages) {
            scene_->showActivityView(event);
            player.wait(1);
        }
        // Market, Apprentice and the seven OtherPages make the nine hidden pages.
        scene_->showActivityView(3003);
        measureScrolling(player, "A frame with nine pages of events hidden", {560, 450}, {560, 750});
    }

private:
    void fillTables()
    {
        // Stops at 100 goods, or at fewer if there are fewer clothes.
        std::vector<ExchangeTemplate> goods;
        for (const DressTemplate& piece : DressTemplate::all())
            if (goods.size() < 100)
                goods.push_back({.Key = piece.Key, .TokenNum = 10, .Camp = 1, .Type = true, .activityId = Market});
        std::vector<EventTaskTemplate> tasks;
        for (int day = 1; day <= 30; ++day)
            for (int task = 0; task <= 10; ++task)
                tasks.push_back({.Key = std::to_string(day * 100 + task),
                                 .title = "Finish 2 story levels",
                                 .para1 = task == 0 ? "200" : "11",
                                 .para3 = "2",
                                 .rewardId = 10001,
                                 .rewardNum = 100});
        tables.set(goods);
        tables.set(tasks);
    }

    void measureOpening(const std::string& name, int event)
    {
        const double before = bench::millisecondsWorked();
        scene_->showActivityView(event);
        // The step is inside the figure, so work put off until the next frame counts too.
        player.step();
        figure(name, bench::millisecondsWorked() - before, bench::Goal::AtMost, 100, "ms");
    }

    ActivityScene* scene_ = nullptr;
};

} // namespace

BENCH(collections) { LongEvents().TestBody(); }
