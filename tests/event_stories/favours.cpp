/*
 * Gives gifts to the characters of an event and takes the rewards that their hearts open, with the
 * dialogs shown directly instead of through the event's page. Hearts and rewards are kept for each
 * character, so a test names one whenever it opens a dialog. Picking changes nothing that she owns
 * until the gifts are sent. Two further tests cover the daily renewal of rounds and the list of a
 * drop group.
 */
#include "events/stories/Favours.h"
#include "Classes/common/scene/PBase.h"
#include "events/ActivityModel.h"
#include "events/stories/DropAwardDialog.h"
#include "events/stories/FavourDialogs.h"
#include "tests/event_stories/Stories.h"
#include "tests/support/Wire.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

constexpr int Jam = 53402, Boat = 53403, MusicBox = 53404;

class TwoFavours : public StoryJourney {
protected:
    static constexpr int FirstDay = 28;

    static const ActivityTemplate& event() { return ActivityTemplate::get(3426); }
    // The function type becomes a pointer here, so any dialog with the same parameters can be
    // passed. Popups are closed first, or names such as award_0 could be found in an older dialog.
    void show(decltype(NewFavorPointGiftDialog::showView) dialog, int character)
    {
        closePopups();
        dialog(event(), character, PBase::getInstance());
        player.wait(1);
    }
};

TEST_F(TwoFavours, GiftsFillHeartsAndBringThatCharactersRewards)
{
    arrive({.items = {{Jam, 3}, {Boat, 5}}, .day = FirstDay});
    show(NewFavorPointGiftDialog::showView, 2);
    tapIn("gift_53404", "gift_01_bg");
    EXPECT_FALSE(player.find("gift_mask")) << "she has none";
    tapIn("gift_53403", "gift_01_bg");
    // One picked and one taken back makes none, so sending is answered by a tip.
    tapIn("gift_53403", "gift_01_reduce_btn");
    expectTip("button_40115", "2606");

    // All 5 are picked, one more isn't possible, and one is taken back: 4 go, and 1 Boat is left
    // after sending.
    tapIn("gift_53403", "button_40114");
    tapIn("gift_53403", "gift_01_add_btn");
    tapIn("gift_53403", "gift_01_reduce_btn");
    tapIn("gift_53402", "gift_01_bg");
    EXPECT_EQ(readIn("gift_53402", "gift_01_num_label"), "0/3") << "that tap only closes the other one";
    tapIn("gift_53402", "gift_01_bg");
    EXPECT_EQ(player.read("lovepoint_num_label"), "44");
    player.takePicture("stories-gifts-picked");
    expectCountsOnce("/senditemtolovenpc", [this] { player.tap("button_40115"); });
    EXPECT_EQ(count(Boat), 1);
    // Six hearts in percent, filled from the first: two are full and the third is begun. The rest
    // stay at 0.
    EXPECT_THAT(favours::heartsOf(event(), 2), ElementsAre(100, 100, testing::FloatNear(46.7f, 0.1f), 0, 0, 0));
    player.wait(4);
    player.takePicture("stories-gifts");

    show(NewFavorPointAwardDialog::showView, 1);
    tap("award_0");
    EXPECT_EQ(sent("/rcvactivityreward"), 0u) << "the other one has had nothing";
    show(NewFavorPointAwardDialog::showView, 2);
    const int gold = count(ItemId::Gold);
    expectCountsOnce("/rcvactivityreward", [this] { player.tap("award_6"); });
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 500);
    show(NewFavorPointAwardDialog::showView, 2);
    // A reward that has been taken moves below those still open, so award_6 now stands lower than
    // award_11. Greater y is higher up.
    EXPECT_LT(Player::middleOf(player.find("award_6")).y, Player::middleOf(player.find("award_11")).y);
    player.takePicture("stories-favour-rewards");
    expectBooksStayBalanced();
}

TEST_F(TwoFavours, AFullHeartTakesNoMoreAndTheServerOnlyTakesOwnedGifts)
{
    arrive({.items = {{MusicBox, 30}, {Jam, 1}}, .day = FirstDay});
    show(NewFavorPointGiftDialog::showView, 1);
    tapIn("gift_53404", "gift_01_bg");
    tapIn("gift_53404", "button_40114");
    tap("button_40115", 2);
    // She has 30, but the hearts are full after 10. The rest must stay with her instead of being
    // given for nothing.
    EXPECT_EQ(count(MusicBox), 20) << "all that bring something";
    tapIn("gift_53402", "gift_01_bg");
    expectTip("button_40115", "2605");
    player.takePicture("stories-gifts-full");

    wire::Player& other = secondAccount({.items = {{Jam, 2}}});
    // Each text completes the npc_id and adds the gifts. In order: 3 of the 2 she owns, a negative
    // number, no gift at all, an item that is no gift, and a character that the event doesn't
    // have.
    for (const char* wrong : {R"(1,"items_map":{"53402":3})", R"(1,"items_map":{"53402":-1})", R"(1,"items_map":{})",
                              R"(1,"items_map":{"10001":1})", R"(3,"items_map":{"53402":1})"})
        EXPECT_NE(other.ask("/senditemtolovenpc", R"("activity_id":3426,"tranid":"t","npc_id":)" + std::string(wrong)),
                  0)
            << wrong;
}

TEST_F(TwoFavours, RoundsAreRenewedWithTheDayWhenNoEventHasAChapter)
{
    std::vector<ActivityTemplate> events(ActivityTemplate::all().begin(), ActivityTemplate::all().end());
    std::erase_if(events, [](const ActivityTemplate& row) {
        return ActivityType{row.ActivityType} == ActivityType::EventChapter;
    });
    tables.set(events);
    arrive({.day = 7});
    // Set to 0 by hand, so that the 5 can come from nothing but the new day.
    ActivityModel::getInstance()->chapterLastNum = 0;
    nextDay();
    EXPECT_EQ(ActivityModel::getInstance()->chapterLastNum, 5);
}

TEST_F(TwoFavours, ADropGroupIsListedByItsParameter)
{
    arrive({.items = {{543401, 1}}});
    DropAwardDialog::showView(302, PBase::getInstance());
    player.wait(1);
    EXPECT_EQ(readIn("drop_10001", "item_count_label"), "200");
    EXPECT_FALSE(findIn("drop_10001", "item_get")) << "only clothes are ticked";
    player.takePicture("stories-drops");
    closePopups();
    DropAwardDialog::showView(4001, PBase::getInstance());
    player.wait(1);
    // She owns this piece since her arrival, hence the tick. A piece of clothing shows no number,
    // unlike the 200 above.
    EXPECT_TRUE(findIn("drop_543401", "item_get"));
    EXPECT_EQ(readIn("drop_543401", "item_count_label"), "");
}

} // namespace
