// One player's first days, by touches only. Nothing is handed to her: only the clock is turned.
//
// LIFE_TRAIL prints every tap.
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/core/Clock.h"
#include "outside/server/Rules.h"
#include "tests/road/Resident.h"
#include "tests/road/Road.h"
#include "tests/road/Sight.h"

#include <gmock/gmock.h>

namespace {

constexpr int Hour = 3600, LastGuide = 11200;
constexpr int Pinafore = 320008, RedDress = 320007, RosyShoes = 380001, StrawHat = 390001, Apron = 322802;

class Life : public Road {
protected:
    static int count(int item) { return ItemDataManager::getInstance()->getItemCountById(item); }

    // --- her days ---

    bool begin()
    {
        player.start(std::make_unique<GameApplication>());
        player.waitFor("play_btn", 40);
        player.tap("play_btn");
        player.tap("confirm_btn");
        return she.reaches(GameNumber::ChapterMap);
    }

    bool comeBackAfter(int64_t seconds)
    {
        endGame(player);
        Clock::advance(static_cast<double>(seconds));
        player.start(std::make_unique<GameApplication>());
        player.waitFor("start_label", 40);
        if (player.waitUntil([this] { return player.find("notice_close"); }, 2)) player.tap("notice_close");
        player.wait(1);
        player.tap("start_label");
        return she.reaches(GameNumber::ChapterMap) && she.clearScreen();
    }

    // In the evening the books balance, and so they do after a new start.
    bool sleep(int nights = 1)
    {
        SCOPED_TRACE("evening " + std::to_string(++evenings));
        expectBooksBalance();
        if (!comeBackAfter(60)) return false;
        expectBooksBalance();
        return comeBackAfter(outside::secondsToNextDay(servers.game.now()) + (nights - 1) * 24 * Hour + Hour);
    }

    bool clears(std::initializer_list<int> levels)
    {
        return std::ranges::all_of(levels, [this](int level) {
            if (!she.play(level)) return false;
            if (std::getenv("LIFE_TRAIL"))
                std::fprintf(stderr, "LEVEL %d rank %d gold %d diamonds %d stamina %d\n", level,
                             static_cast<int>(GameManager::bestRank(level)), count(ItemId::Gold),
                             count(ItemId::Diamonds), count(ItemId::Stamina));
            EXPECT_GE(GameManager::bestRank(level), ScoreRank::C) << level;
            return true;
        });
    }

    // --- features ---

    std::size_t granted(const std::string& path) const
    {
        return std::ranges::count_if(servers.journal.entries(path), [](const outside::Journal::Entry& entry) {
            rapidjson::Document reply;
            reply.Parse(entry.answered);
            return reply.IsObject() && reply.HasMember("data") && reply["data"]["rt"] == 0;
        });
    }

    // From the map and back. What she does there makes the server grant this request.
    void uses(const std::string& path, const std::function<bool()>& errand)
    {
        SCOPED_TRACE(path);
        const std::size_t before = granted(path);
        if (errand())
            EXPECT_TRUE(player.waitUntil([&] { return granted(path) > before; }, 40))
                << Sight().place() << testing::PrintToString(player.texts());
        player.wait(1);
        she.goHome();
        expectBooksBalance();
    }
    void uses(const std::string& path, std::initializer_list<std::string> taps)
    {
        uses(path, [&] { return she.tap(taps); });
    }

    void settlesIn()
    {
        uses("/getallmailrewards", {"mail_button", "button_40147"});
        uses("/setbgimage",
             [this] { return she.tap("fitting_button") && she.wear(RedDress) && she.tap("save_button"); });
        uses("/setnick", [this] {
            if (!she.tap({"avatar", "rename_button", "nickname_input_l*"})) return false;
            player.type("Philippa");
            return she.tap({"button_002", "button_002"});
        });
        EXPECT_TRUE(she.tap({"closet_button", "dress_entry_layer", "entry_" + std::to_string(Pinafore)}) &&
                    she.reaches(GameNumber::ClosetDetail));
        she.goHome();
    }

    void downloadsAllClothes()
    {
        EXPECT_TRUE(she.tap({"outfit_button", "button_002"}));
        EXPECT_TRUE(player.waitUntil(InitZipManager::hasAllClothes));
        she.goHome();
    }

    void doesHerTasks()
    {
        uses("/getdtaskreward", {"task_button", "daily_task_tab_layer", "daily_click_collection_btn"});
        uses("/dailysign", {"task_button", "sign_tab_layer", "sign_entry_layer_*/sign_entry_choose"});
    }

    void buys(int piece)
    {
        const std::string good = "good_" + std::to_string(piece);
        uses("/buy", {"shop_button", "category_32", good + "/item_icon", good + "/item_buy_mask", "button_002"});
    }

    void entersAContest()
    {
        uses("/comenroll", [this] {
            return she.tap({"activity_button", "challenge_layer", "contest_31011", "button_10010"}) &&
                   she.clearScreen() && she.wear(RedDress) && she.wear(RosyShoes) && she.wear(StrawHat) &&
                   she.tap({"submit_button", "save_btn"});
        });
        uses("/comvote", [this] {
            if (!she.tap({"activity_button", "vote_layer", "button_40020"})) return false;
            player.wait(2);
            return she.tap("model001_like_icon");
        });
    }

    void postsALook()
    {
        uses("/lbreleaselog", [this] {
            return she.tap({"lookbook_button", "btn_camera"}) && she.clearScreen() && she.wear(Pinafore) &&
                   she.tap({"done_button", "lb_show_button", "diary_frame_ok_btn", "button_70040"});
        });
    }

    bool opensEvent(const std::string& name)
    {
        return she.tap("event_halloween_button") && she.clearScreen() && she.tap("'" + name + "'");
    }

    Resident she{player};
    int evenings = 0;
};

TEST_F(Life, LeadsThroughAllChaptersAndFeatures)
{
    // The garden town.
    ASSERT_TRUE(begin() && she.dressFor(101) && she.goHome());
    settlesIn();
    ASSERT_TRUE(clears({102}));
    doesHerTasks();
    uses("/getboreward", {"daily_goal_button", "text_button_40007"});
    ASSERT_TRUE(clears({103}));
    uses("/getachievereward", {"achievement_button", "click_collection_btn"});
    ASSERT_TRUE(clears({104}));
    uses("/faccept", {"friend_button", "friend_add_button", "friend_add_allaccept_btn"});
    uses("/adsdraw", {"free_spin_button", "roll"});
    ASSERT_TRUE(sleep());

    // The harbour.
    ASSERT_TRUE(clears({201, 202}));
    downloadsAllClothes();
    uses("/getsuitreward", {"outfit_button", "claim_*"});
    uses("/gettimerewardgift", {"time_reward_button", "btn_claim"});
    ASSERT_TRUE(clears({203}));
    postsALook();
    ASSERT_TRUE(clears({204}));
    entersAContest();
    uses("/opentreasurebox", {"randombox_button", "button_40110"});
    doesHerTasks();
    ASSERT_TRUE(sleep());

    // The winter fair.
    ASSERT_TRUE(clears({301}));
    for (int i = 0; i < 2; ++i) buys(Apron);
    ASSERT_TRUE(she.goToChapter(1)); // for silk thread
    for (int i = 0; i < 2; ++i) uses("/stagesweep", {"level_button_001", "button_40000"});
    uses("/dressUpgrade", {"update_button", "tab_dress", "level_button"});
    ASSERT_TRUE(clears({302, 303, 304}));
    doesHerTasks();
    ASSERT_TRUE(sleep());

    // The garden by night.
    ASSERT_TRUE(clears({10101, 10102, 10103, 10104}));
    uses("/cashbuyreport", {"First_recharge_button", "recharge_button", "offer_101"});
    uses("/getfirstcashbuyreward", {"First_recharge_button", "claim_button"});
    ASSERT_TRUE(sleep(5));

    // The events of the second week.
    uses("/voteguessscore", [this] {
        return opensEvent("The Sharp Eye Quiz") && she.tap({"button_10103", "model001_like_icon"});
    });
    uses("/attackboss", [this] {
        return opensEvent("Three Troublemakers") && she.tap("button_40089") && she.skipStory() &&
               she.tap("challenge_btn") && she.wear(RedDress) && she.tap("submit_button") && she.leaveResult();
    });
    uses("/stageclear",
         [this] { return opensEvent("The Midsummer Play") && she.tap("level_340101") && she.skipStory(); });
    uses("/rcvactivityreward",
         [this] { return opensEvent("Seven Mornings") && she.tap("activity07_reward_list_item_icon"); });
    uses("/gettreasure", [this] { return opensEvent("Treasure Trail") && she.tap({"chapter_icon", "treasure_*"}); });
    uses("/comrcvreward", {"mail_button", "competition_tab", "competition_entry_title_label"});
    ASSERT_TRUE(sleep());

    // What the guides had her do, and what she took on her way.
    for (const char* path : {"/draw", "/faddnpc", "/sendstamina", "/makeitem", "/syndraw", "/dye", "/getonetimereward"})
        EXPECT_GT(granted(path), 0u) << path;
    EXPECT_EQ(guideModel().guideIndex, LastGuide);
    EXPECT_THAT(she.longestQueue(), testing::SizeIs(testing::Le(4)));
}

} // namespace
