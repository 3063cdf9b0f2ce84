/*
 * Opens the event dialog on a day with many events, turns through its pages and then reloads it
 * again and again. It reports the slowest first show of a page, the cost of a swipe, and the nodes
 * and listeners that reloads leave behind. The longer event table is set before arrive(), and each
 * later step works on the one dialog opened at the start.
 */
#include "benches/Scenes.h"
#include "engine/core/Events.h"
#include "events/dialog/ActivityDialog.h"
#include "events/dialog/ActivityLayerBase.h"
#include "tests/support/EventJourney.h"

namespace {

constexpr int EveryPage = 17; // the day on which the sample has the most kinds
constexpr int OpenEvents = 30;

// Counts the node itself too, so one without children gives 1.
int nodesIn(const Node* node)
{
    int nodes = 1;
    for (const Ref<Node>& child : node->children()) nodes += nodesIn(child);
    return nodes;
}

class ManyPages : EventJourney {
public:
    void TestBody() override
    {
        std::vector<ActivityTemplate> events(ActivityTemplate::all().begin(), ActivityTemplate::all().end());
        // Three more exchange events, to help reach the 30 pages that the first figure demands.
        for (const int id : {4297, 4298, 4299})
            events.push_back(eventRow(id, ActivityType::Exchange, {{10001, 100, 5}}));
        tables.set(events);
        arrive({.day = EveryPage});
        const double opening = timeOf([this] { dialog_ = ActivityDialog::open(PBase::getInstance()); });
        figure("Pages of the dialog", static_cast<double>(dialog_->pages().size()), bench::Goal::AtLeast, OpenEvents);
        figure("Opening the dialog", opening, bench::Goal::AtMost, 100, "ms");
        player.wait(1);

        double slowest = 0;
        // Starts at 1 because opening the dialog has already shown a page: 30 pages take 29 taps.
        for (std::size_t turns = 1; turns < dialog_->pages().size(); ++turns) {
            slowest = std::max(slowest, timeOf([this] { player.tap("next_layer"); }));
            player.wait(1);
        }
        figure("The slowest first show of a page", slowest, bench::Goal::AtMost, 100, "ms");
        measureScrolling(player, "A frame of a swipe", {200, 1150}, {560, 1150});

        // One reload comes before the first count, so that what a reload adds just once is no
        // leak. The next 20 may then add nothing at all.
        const auto [nodes, listeners] = afterReloads(1);
        const auto [moreNodes, moreListeners] = afterReloads(20);
        figure("Nodes that 20 reloads leave behind", moreNodes - nodes, bench::Goal::AtMost, 0);
        figure("Listeners that 20 reloads leave behind", moreListeners - listeners, bench::Goal::AtMost, 0);
    }

private:
    double timeOf(const std::function<void()>& work)
    {
        // The work of this thread, including one frame after the call, where the page may still be
        // building.
        const double before = bench::millisecondsWorked();
        work();
        player.step();
        return bench::millisecondsWorked() - before;
    }

    std::pair<int, int> afterReloads(int times)
    {
        while (times-- > 0) dialog_->reload(0);
        player.wait(1);
        int listeners = 0;
        // Listeners are counted by the name of their event, so a leak shows only for the names
        // listed here.
        for (const char* event :
             {"activityRefrishTokenEvent", "FindTreatureRefrishSuccess", "CHAPTERMAP_SHARE_CLOSE",
              "EVENT_TRANSFORMATION_REFRESHVIEW", "EVENT_ACTIVITY_BUY_TOKEN", "CUSEADDACTIVITYPLANE"})
            listeners += Events::get().count(event);
        return {nodesIn(dialog_), listeners};
    }

    ActivityDialog* dialog_ = nullptr;
};

} // namespace

BENCH(event_dialog) { ManyPages().TestBody(); }
