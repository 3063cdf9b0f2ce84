// Random taps in a game in which everything is open.
//
// ROAM_SECONDS sets how long each of the three walks is, ROAM_SEED the first seed. ROAM_TRAIL prints every touch.
// At the end it tells which scenes and events it has missed. With ROAM_SECONDS=1800, which take ten minutes under the
// sanitizers, nearly every seed reaches all.
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/items/ItemIds.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "events/ActivityHelper.h"
#include "events/ActivityScene.h"
#include "events/dialog/ActivityDialog.h"
#include "events/dialog/ActivityLayerBase.h"
#include "framework/nodes/ZvModalDialog.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "outside/server/Player.h"
#include "outside/server/Rules.h"
#include "tests/road/Finger.h"
#include "tests/support/Journey.h"
#include "tests/support/Sight.h"
#include "tests/support/Wish.h"

#include <gmock/gmock.h>

namespace {

int failures() { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); }

class Roaming : public Journey {
protected:
    // Plenty of all that can be spent, and every third piece of clothing.
    static std::map<int, int> riches()
    {
        std::map<int, int> items;
        for (int clothes = 0; const ItemTemplate& row : ItemTemplate::all()) {
            const int type = row.id() / 10000;
            if (outside::isClothing(row.id()) && ++clothes % 3 == 0) items[row.id()] = 2;
            if (type == 5 || type == 100 || type == 110 || type == 300) items[row.id()] = 400;
            if (type == 6 || type == 7 || type == 120 || type == 310) items[row.id()] = 3;
        }
        items[ItemId::Gold] = 200000;
        items[ItemId::Diamonds] = 20000;
        return items;
    }

    void walk(unsigned seed, int day, double seconds)
    {
        SCOPED_TRACE("seed " + std::to_string(seed));
        finger.seed(seed);
        arrive({.items = riches(), .cleared = 304, .ranks = {{101, outside::S}}, .day = day, .popups = true});
        Director::get().setFrameInterval(1 / 20.f); // a slow phone: the waits cost less
        const int64_t start = Clock::milliseconds();
        skipped = 0;
        for (int away = 0; (Clock::milliseconds() - start) / 1000.0 - skipped < seconds;) {
            const int failed = failures();
            finger.doSomething();
            lookAround();
            if (finger.between(1, 300) == 1) putThePhoneAside();
            if (shown() == GameNumber::Homepage) comeAgain(true); // she has logged out
            if (isHome() ? away > 0 : away > Patience) goHome();
            away = isHome() ? 0 : away + 1;
            if (failures() > failed) {
                ADD_FAILURE() << "after" << finger.trail();
                comeAgain();
            }
        }
        goHome();
        comeAgain();
        expectBooksBalance();
    }

    void lookAround()
    {
        seen.insert(shown());
        if (const auto* event = dynamic_cast<ActivityScene*>(PBase::getInstance()))
            eventsSeen.insert(event->currentEvent());
        if (const ZvModalDialog* dialog = Sight().dialog())
            if (const auto* events = dynamic_cast<ActivityDialog*>(dialog->getContentNode()))
                if (events->currentPage()) eventsSeen.insert(events->currentPage()->activityId);
        if (shown() == GameNumber::ActivityListScene)
            for (const int event : ActivityHelper::getOpenActivitys()) events.insert(event);
    }

    // Wherever she is, for an hour or over the turn of the day.
    void putThePhoneAside()
    {
        const int64_t pause = finger.between(0, 1) ? 3600 : outside::secondsToNextDay(now()) + 1;
        skipped += static_cast<double>(pause);
        passTime(pause);
    }

    static bool isHome() { return shown() == GameNumber::ChapterMap && !Sight().dialog(); }

    void goHome()
    {
        for (int steps = 0; steps < 150 && !isHome() && shown() != GameNumber::Homepage; ++steps) {
            finger.headFor(GameNumber::ChapterMap);
            lookAround();
        }
        if (isHome()) return expectBooksBalance();
        if (shown() == GameNumber::Homepage) return comeAgain();
        ADD_FAILURE() << "no way out of " << Sight().place();
        player.takePicture("lost-" + std::to_string(failures()));
    }

    static constexpr int Patience = 250; // steps

    Finger finger{player};
    std::set<GameNumber> seen;
    std::set<int> events, eventsSeen; // those in the list, and those whose page has been open
    double skipped = 0;
};

TEST_F(Roaming, BreaksNothing)
{
    const int seconds = wishedNumber("ROAM_SECONDS").value_or(60), seed = wishedNumber("ROAM_SEED").value_or(1);
    android.setExitQuestion([] { return false; });
    // The camps' fight and the cup are over before the draws of the third week begin.
    walk(seed, 7, seconds);
    walk(seed + 1, 16, seconds);
    walk(seed + 2, 21, seconds);

    seen.erase(GameNumber::None);                         // between two scenes
    constexpr GameNumber withoutWay = GameNumber::Rating; // the first form of the result, which has been replaced
    std::vector<std::string> missedScenes, missedEvents;
    for (int number = 1; number <= static_cast<int>(GameNumber::UpgradeScene); ++number) {
        const GameNumber scene{number};
        if (sceneRow(scene).create && !seen.contains(scene) && scene != withoutWay)
            missedScenes.push_back(sceneName(scene));
    }
    for (const int event : events)
        if (!eventsSeen.contains(event)) missedEvents.push_back(ActivityTemplate::get(event).Name);
    std::set<std::string> paths;
    for (const auto& entry : servers.journal.entries())
        if (entry.host == "game") paths.insert(entry.path);
    std::printf(
        "%zu kinds of requests, %zu screens and dialogs, %zu scenes, %zu events; missed %s; missed events: %s\n",
        paths.size(), finger.placesSeen(), seen.size(), eventsSeen.size(), testing::PrintToString(missedScenes).c_str(),
        testing::PrintToString(missedEvents).c_str());
    EXPECT_FALSE(seen.contains(withoutWay)) << "it has a way now";
    if (seconds < 1800) // some seeds spend their minute among the events
        EXPECT_GE(finger.placesSeen(), 20u);
    else
        EXPECT_GE(seen.size(), 36u) << "it missed " << testing::PrintToString(missedScenes);
}

} // namespace
