#include "Classes/game/util/items/ItemIds.h"
#include "outside/android/Android.h"
#include "tests/support/Journey.h"

namespace {

constexpr int PlayVideo = 51;

class HubExtras : public Journey {};

TEST_F(HubExtras, VideosPayUntilTheDaysPlaysAreUsedUp)
{
    arrive({.cleared = 201});
    EXPECT_FALSE(player.find("getfree_gold_layer"));

    arrive({.items = {{ItemId::Stamina, 1}}});
    const int gold = count(ItemId::Gold);
    // This one reaction replaces a video watched to its end, so the tap may bring no gold.
    android.react(PlayVideo, {{54}, {55, "", 0, 1}}); // closed early
    tap("getfree_gold_layer", 8);
    EXPECT_EQ(count(ItemId::Gold), gold);

    for (const auto& [bubble, item] : {std::pair{"getfree_gold_layer", ItemId::Gold},
                                       {"getfree_stamina_layer", ItemId::Stamina},
                                       {"getfree_diamond_layer", ItemId::Diamonds}}) {
        int plays = 0;
        // The loop ends when the bubble is gone. The limit of 20 keeps it from running forever,
        // and reaching it counts as a failure below.
        for (; player.find(bubble) && plays < 20; ++plays) {
            // Counted anew before each video, so that each has to pay for itself.
            const int before = count(item);
            tap(bubble, 6);
            closePopups();
            player.wait(5);
            EXPECT_GT(count(item), before) << bubble;
        }
        EXPECT_GT(plays, 0) << bubble;
        EXPECT_LT(plays, 20) << bubble;
    }
    expectBooksStayBalanced();
    EXPECT_FALSE(player.find("getfree_gold_layer"));
    nextDay();
    player.wait(6);
    EXPECT_TRUE(player.find("getfree_gold_layer"));
}

TEST_F(HubExtras, TheCommunityFoldsOutItsPages)
{
    arrive();
    player.wait(1);
    tap("community_button");
    player.takePicture("hub-community");
    for (const auto& [link, host] :
         {std::pair{"facebook_button", "social."}, {"discord_button", "chat."}, {"bbs_button", "board."}}) {
        // Without this, the call made for an earlier link would still be in the list.
        android.clearCalls();
        tap(link);
        const auto& calls = android.calls();
        // The copy by name is needed where a compiler won't let a lambda capture a structured
        // binding directly.
        EXPECT_TRUE(std::ranges::any_of(calls, [host = host](const outside::Android::Call& call) {
            return call.text.find(std::string("https://") + host) != std::string::npos;
        })) << link;
    }
    // The same button folds the pages in again.
    tap("community_button");
    EXPECT_FALSE(player.find("bbs_button"));
}

TEST_F(HubExtras, TheSeasonHasItsOwnButtons)
{
    // Reads the colour 31 to the left of the button's middle. The blue of an ordinary day is kept
    // and compared with that of day 39, so no fixed colour is written down here.
    const auto rim = [this] {
        return player.colorAt(Player::middleOf(player.find("task_button")) + engine::Vec2{-31, 0});
    };
    arrive();
    player.wait(1);
    const auto usual = rim();
    arrive({.day = 39});
    player.wait(1);
    player.takePicture("hub-season");
    EXPECT_NE(rim().b, usual.b);
}

} // namespace
