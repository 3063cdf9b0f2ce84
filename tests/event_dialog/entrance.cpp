/*
 * Walks the ways into an event's page and back out: from the list on the map, by an event number
 * handed over on arrival, and from the sources shown for an item. Each test arrives with a chosen
 * day first, then checks which scene and dialog are up, and what is left once they are gone.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "tests/event_dialog/Browsing.h"
#include "tests/support/Sight.h"

namespace {

class Entrance : public Browsing {
protected:
    // Enters the map as a caller from elsewhere would, in chapter 1, with the event's number as
    // the last argument.
    void arriveWith(int event) { open(GameNumber::ChapterMap, ChapterMapCommand::create(FromEvent, 1, event)); }
    static constexpr int FromEvent = ChapterMapCommand::FromEvent;
};

TEST_F(Entrance, TheListLeadsToPagesOverTheMap)
{
    for (const auto& [day, events] : {std::pair(EveryPage, std::vector{Cards, Recall}), {FriendsDay, {TwoFriends}}}) {
        arrive({.day = day});
        for (const int event : events) {
            SCOPED_TRACE(event);
            visit(event);
            player.takePicture("dialog-from-list-" + std::to_string(event));
            leave();
            EXPECT_FALSE(Sight().dialog());
            EXPECT_EQ(shown(), GameNumber::ChapterMap);
            EXPECT_FALSE(SceneManager::getInstance()->lastEntry());
        }
    }
}

TEST_F(Entrance, OnArrivalTheMapOpensNoOtherEvents)
{
    arrive({.day = EveryPage});
    // Waiting 1.5 seconds gives a late dialog time to show before its absence counts. Cards below
    // is the counterpart, which proves that a number handed over can open something.
    for (const int event : {int{Festival}, int{Mirror}, int{TwoFriends}, 100001, 0}) {
        arriveWith(event);
        player.wait(1.5);
        EXPECT_FALSE(Sight().dialog()) << event;
    }
    arriveWith(Cards);
    EXPECT_TRUE(player.waitFor("activity_scroll_rect"));
}

TEST_F(Entrance, WhoLeavesTheCardsIsBackAtTheWheelAndInHerChapter)
{
    arrive({.day = EveryPage, .chapter = 3});
    visit(Cards);
    EXPECT_TRUE(player.find("chapter3"));
    tap("jump_btn", 0);
    ASSERT_TRUE(reaches(GameNumber::GreetingCardScene));
    player.wait(1);
    // Back has to restore both the wheel and chapter 3, the one she arrived in.
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    EXPECT_TRUE(player.waitFor("roll"));
    EXPECT_TRUE(player.find("chapter3"));
}

TEST_F(Entrance, TheWayToAPresentLeadsToItsEvent)
{
    constexpr int JarOfJam = 53402;
    arrive({.day = FriendsDay});
    ASSERT_TRUE(open(GameNumber::Cloakroom));
    PBase::getInstance()->showItemAccess(JarOfJam);
    player.wait(1);
    tap("way_1", 0);
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    EXPECT_TRUE(player.seesSoon(ActivityTemplate::get(TwoFriends).Name));
}

} // namespace
