/*
 * Follows treasure boxes that lie on the chapter map, are opened by a tap and are replaced after a
 * wait or for diamonds. The stories read the boxes from the client's activity data and find their
 * nodes by position. They then compare the map, the player's items and the number of requests
 * sent. The last story speaks to the server directly, to check prices, wrong boxes and the daily
 * limit.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/layouts/QzLayerJson.h"
#include "tests/event_stories/Stories.h"
#include "tests/support/Wire.h"

namespace {

constexpr int Trail = 3406, Moth = 543401, RarePack = 3419, CoolDown = 8 * 3600;
using Treasure = FindTreasureActivityData::Treasure;

class Treasures : public StoryJourney {
protected:
    // This refers to the live data, which changes when boxes are opened or replaced. The stories
    // therefore copy a Treasure before they act on it.
    static FindTreasureActivityData& hunt()
    {
        return GameManager::getInstance()->activityData.getFindTreasureActivityData(Trail);
    }
    static std::string nameOf(const Treasure& box) { return "treasure_" + std::to_string(box.position); }
    // A box may hold different things, so these counts are added up: the sum rises whichever of
    // them it gives.
    static int wealth() { return count(53406) + count(ItemId::Gold) + count(ItemId::Diamonds) + count(Moth); }

    ChapterMap* map() { return player.waitForScene<ChapterMap>(); }
    ChapterMap* goToBoxes()
    {
        open(GameNumber::ChapterMap, ChapterMapCommand::create(0, hunt().chapterId, 0));
        closePopups();
        return map();
    }
    int boxesShown()
    {
        return static_cast<int>(std::ranges::count_if(
            map()->sceneJson()->children(), [](const auto& node) { return node->name().starts_with("treasure_"); }));
    }
    // Drags the map until the box is clear of the hub's buttons.
    void dragTo(const Treasure& box)
    {
        // The way is what the box still lacks to the middle. A box at x 84 lacks 300, so the
        // finger moves 250, the most for one drag; if the map follows it, 50 remain and the loop
        // ends. After eight drags it gives up silently, and the caller's tap has to show the
        // failure.
        const Vec2 middle{384, 680};
        for (int drags = 0; drags < 8; ++drags) {
            const Vec2 way = middle - Player::middleOf(player.waitFor(nameOf(box)));
            if (std::abs(way.x) < 200 && std::abs(way.y) < 380) return;
            player.drag(middle, middle + Vec2{std::clamp(way.x, -250.f, 250.f), std::clamp(way.y, -400.f, 400.f)});
            player.wait(1);
        }
    }
};

TEST_F(Treasures, ABoxOnTheMapIsOpenedOnce)
{
    arrive();
    goToBoxes();
    ASSERT_EQ(boxesShown(), 3);
    const Treasure box = hunt().treasures[1];
    dragTo(box);
    player.takePicture("stories-treasure");
    const int before = wealth();
    expectCountsOnce("/gettreasure", [&] { player.tap(nameOf(box)); });
    takeRewards();
    EXPECT_GT(wealth(), before);
    EXPECT_EQ(boxesShown(), 2);

    expectBooksStayBalanced();
    // Entering the map anew builds its boxes from the data again, so the opened one must be
    // missing there too.
    goToBoxes();
    EXPECT_EQ(boxesShown(), 2);
    EXPECT_FALSE(player.find(nameOf(box)));
}

TEST_F(Treasures, NewOnesComeWhenTheWaitIsOverAndAFailureIsTriedAgainAfterAMinute)
{
    arrive({.cleared = 104, .ranks = {{101, outside::C}, {102, outside::C}, {103, outside::C}}});
    ASSERT_EQ(hunt().chapterId, 1) << "the only one that she can enter";
    const int diamonds = count(ItemId::Diamonds);
    refuseNext("/refreshtreasure", 3);
    // Two seconds past the eight hours, so the client asks for new boxes by itself and meets the
    // refusal.
    passTime(CoolDown + 2);
    player.wait(30);
    EXPECT_EQ(sent("/refreshtreasure"), 1u);
    EXPECT_EQ(boxesShown(), 3) << "the old ones are back";

    // Together with the 30 seconds before, this is 65, just past the minute after which the client
    // tries again.
    player.wait(35);
    EXPECT_EQ(sent("/refreshtreasure"), 2u);
    EXPECT_EQ(boxesShown(), 3);
    // cdTime is a point in time. The new wait must run from the successful request, a few seconds
    // ago, and not from the refused one.
    EXPECT_GT(hunt().cdTime, now() + CoolDown - 60);
    EXPECT_EQ(count(ItemId::Diamonds), diamonds);
    expectBooksStayBalanced();
}

TEST_F(Treasures, DiamondsBringNewOnesEarlyAndLuckBringsTheRareBox)
{
    arrive({.items = {{ItemId::Diamonds, 30}}});
    expectCountsOnce("/refreshtreasure", [&] { map()->treatureRefrishReq(Trail); });
    // A refresh costs 12: 30 becomes 18, then 6, and the third one can no longer be paid.
    EXPECT_EQ(count(ItemId::Diamonds), 18);
    EXPECT_FALSE(hunt().hasRareTreasure());
    map()->treatureRefrishReq(Trail);
    player.wait(1);
    // This has to hold before the search below, whose result is used without another check.
    ASSERT_TRUE(hunt().hasRareTreasure());

    map()->treatureRefrishReq(Trail);
    EXPECT_TRUE(player.seesSoon(TextHelper::translateEntryById("2432"), 1));
    EXPECT_EQ(count(ItemId::Diamonds), 6);

    goToBoxes();
    const Treasure rare = *std::ranges::find(hunt().treasures, RarePack, &Treasure::packId);
    dragTo(rare);
    player.tap(nameOf(rare));
    takeRewards();
    EXPECT_EQ(count(Moth), 1);
    expectBooksStayBalanced();
}

TEST_F(Treasures, TheServerKnowsItsBoxesAndItsClock)
{
    arrive();
    wire::Player& other = secondAccount({.items = {{ItemId::Diamonds, 500}}});
    const auto ask = [&](const char* path, const std::string& members) {
        return other.askAnew(path, R"("activity_id":3406,)" + members);
    };
    ASSERT_EQ(ask("/refreshtreasure", R"("diamond":11)"), 0);
    EXPECT_EQ(other.data()["diamond"].GetInt(), 0) << "for less than it costs she gets the present ones";
    ASSERT_EQ(ask("/refreshtreasure", R"("diamond":99)"), 0);
    EXPECT_EQ(other.data()["diamond"].GetInt(), 12);

    // The values are copied into strings at once, because the next answer replaces the data that
    // this refers to.
    const auto& first = other.data()["ref_ids"][0];
    const std::string place = R"("position":)" + std::to_string(first["position"].GetInt());
    const std::string box = place + R"(,"pack_id":)" + std::to_string(first["pack_id"].GetInt());
    // The right place with the wrong pack gives 2, while a box that is already open gives 1.
    EXPECT_EQ(ask("/gettreasure", place + R"(,"pack_id":3419)"), 2);
    EXPECT_EQ(ask("/gettreasure", box), 0);
    EXPECT_EQ(ask("/gettreasure", box), 1);

    // Counting starts at 1 because the request with 99 diamonds was the first paid one. Nine more
    // make ten, at 120 of her 500 diamonds, so the refusal that follows can't come from a lack of
    // money.
    for (int paid = 1; paid < 10; ++paid) ASSERT_EQ(ask("/refreshtreasure", R"("diamond":12)"), 0);
    EXPECT_EQ(ask("/refreshtreasure", R"("diamond":12)"), 2) << "ten a day";
}

} // namespace
