/*
 * Sends requests straight to a local server and compares its answer codes, where 0 means accepted.
 * The free functions build the body of a new event and print prize mails; EventServer adds
 * entering, voting and looking into a mailbox. A test asks first and then reads fields of the
 * latest reply, so a read belongs to the ask just before it. Inherited helpers set up events and
 * weekly counts and move the clock, because prizes are due only when an event has ended.
 */
#include "engine/data/Files.h"
#include "tests/lookbook_events/InEvents.h"

using testing::ElementsAre;

namespace {

// Gives the inner fields only, without the outer braces. The texts go in unescaped, so callers
// must pass none with quotes or backslashes.
std::string draft(const std::string& title, const std::string& style = "", const std::string& tag = "", int tier = 1,
                  const std::string& description = "")
{
    return R"("title":")" + title + R"(","description":")" + description + R"(","style":")" + style + R"(","tag":")" +
           tag + R"(","rewards_id":)" + std::to_string(tier);
}

// Skips other mails and keeps the mailbox order. A first place reads 1 {"50003":15}: content, a
// space, the items as JSON.
std::vector<std::string> prizesOf(const outside::Player& player)
{
    std::vector<std::string> prizes;
    for (const outside::Mail& mail : player.mails)
        if (mail.kind == outside::Mail::EventRank) prizes.push_back(mail.content + ' ' + outside::toJson(mail.items));
    return prizes;
}

} // namespace

class EventServer : public InEvents {
protected:
    void SetUp() override { arrive(); }

    int enter(wire::Player& who, int event, const std::string& view = viewOf("Mine"))
    {
        return who.askAnew("/lbreleaselog",
                           R"("label":[],"view":)" + outside::toJson(view) + R"(,"atv_id":)" + std::to_string(event));
    }
    int vote(wire::Player& who, const std::string& post, int event)
    {
        return who.askAnew("/lbsponsorvote",
                           R"("logtm":0,"logid":")" + post + R"(","sponsor_id":)" + std::to_string(event));
    }
    std::vector<std::string> mailOf(const wire::Player& who)
    {
        std::vector<std::string> prizes;
        onServer([&](outside::Player& her) { prizes = prizesOf(her); }, who.code);
        return prizes;
    }
};

TEST_F(EventServer, OnlyAGoodDraftIsPaidForAndOnlyFourAWeek)
{
    wire::Player& she = secondAccount({.items = {{ItemId::Gold, 4500}, {ItemId::Diamonds, 0}}});
    // Each draft breaks one rule, for instance a title of 21 characters, two styles of one letter
    // or a trailing comma. All are answered with 9, so the body is printed to tell them apart.
    for (const std::string& bad :
         {draft(""), draft(std::string(21, 'a')), draft("a", "", "", 1, std::string(151, 'a')), draft("a", "A1,A2"),
          draft("a", "A1,B1,C1,D1,E1"), draft("a", "F1"), draft("a", "A1,"), draft("a", "", "Red"),
          draft("a", "", "Garden,Garden"), draft("a", "", "Garden,Royal,Party"), draft("a", "", "", 99)})
        EXPECT_EQ(she.askAnew("/spontactivitycreate", bad), 9) << bad;
    EXPECT_EQ(she.askAnew("/spontactivitycreate", draft("a", "", "", 3)), 8) << "no diamonds";

    // Twenty characters but forty bytes in UTF-8: the limit has to count characters, or this title
    // would fail like the 21 letters above. Four events at 1000 leave 500 of the 4500 gold, so the
    // refused drafts cost nothing.
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(she.askAnew("/spontactivitycreate", draft("ÄÖÜäöüßéèêÄÖÜäöüßéèê", "A1,B2,C1,D2", "Garden,Royal")), 0);
    EXPECT_EQ(she.number("/costs/10001"), 1000);
    EXPECT_EQ(she.askAnew("/spontactivitycreate", draft("a")), 1);
    she.ask("/getsave");
    EXPECT_EQ(she.number("/save/summary/gold"), 500);

    passTime(Week);
    she.ask("/getsave");
    EXPECT_EQ(she.number("/save/spont_create_count"), 0);
    she.ask("/lbmysponsored");
    EXPECT_TRUE(she.has("/events/3"));
    passTime(24 * Day);
    she.ask("/lbmysponsored");
    EXPECT_FALSE(she.has("/events/0")) << "four weeks after their end";
}

TEST_F(EventServer, OneEntryForAnEventAndFiftyAWeekWhichStayUpWhileItRuns)
{
    wire::Player& she = secondAccount();
    const int first = addEvent({.title = "First"}), second = addEvent({.title = "Second"});
    // With 49 entries this week the next accepted one is the fiftieth, and the one after it meets
    // the limit with 12.
    setWeek(0, 49, she.code);
    EXPECT_EQ(enter(she, 9999), 13);
    EXPECT_EQ(enter(she, first), 0);
    EXPECT_EQ(enter(she, second), 12);
    // With the count back at one the weekly limit is out of play; this 12 comes from the entry she
    // already has in the event.
    setWeek(0, 1, she.code);
    EXPECT_EQ(enter(she, first), 12);
    ASSERT_EQ(bookOf(she.code).posts.size(), 1);

    const std::string takeDown = R"("str_arry":[")" + std::to_string(*bookOf(she.code).posts.begin()) + R"("])";
    EXPECT_EQ(she.askAnew("/lbdeletelog", takeDown), 1);
    passTime(Day);
    EXPECT_EQ(enter(she, second), 13);
    EXPECT_EQ(she.askAnew("/lbdeletelog", takeDown), 0);
    EXPECT_EQ(she.ask("/lbeventcheck", R"("id":)" + std::to_string(first)), 0);
}

TEST_F(EventServer, VotesAreForEntriesOfARunningEventAndBlocksHideThem)
{
    wire::Player& she = secondAccount();
    const int event = addEvent({.title = "Votes"}), other = addEvent({.title = "Other"});
    std::vector<std::string> posts;
    for (const int owner : {she.code, Hazel, Hazel + 1, Hazel + 2, Hazel + 3}) posts.push_back(addEntry(event, owner));
    const std::string late = addEntry(other, Hazel);
    servers.game.change([&](outside::World& world) { outside::block(world, Hazel + 3, she.code); });

    // Refusals must not use up votes: three fail here, and three more are still accepted below.
    EXPECT_NE(vote(she, posts[1], other), 0);
    EXPECT_NE(vote(she, publish(Hazel, viewOf("No entry")), 0), 0);
    EXPECT_EQ(vote(she, posts[4], event), outside::IsBlocked);
    EXPECT_EQ(vote(she, posts[0], event), 0) << "her own";
    EXPECT_NE(vote(she, posts[0], event), 0);
    EXPECT_EQ(vote(she, posts[1], event), 0);
    EXPECT_EQ(vote(she, posts[2], event), 0);
    // Posts 0, 1 and 2 have her votes, so this is the fourth and one too many.
    EXPECT_NE(vote(she, posts[3], event), 0);

    she.ask("/lbevententerlookbooks", R"("index_id":0,"id":)" + std::to_string(event));
    EXPECT_EQ(she.number("/lblogs/" + posts[1] + "/spont_user"), she.code);
    EXPECT_EQ(she.number("/lblogs/" + posts[3] + "/spont_user"), 0);
    EXPECT_FALSE(she.has("/lblogs/" + posts[4]));
    passTime(Day);
    EXPECT_EQ(vote(she, late, other), 13);
}

TEST_F(EventServer, VotesAndThenTheEarlierEntryDecideAndAVoidEventBringsNothing)
{
    const int event = addEvent({.sponsor = code, .title = "Four", .tier = WithGap});
    std::vector<wire::Player*> all;
    for (int i = 0; i < 4; ++i) ASSERT_EQ(enter(*all.emplace_back(&secondAccount()), event), 0);
    // One vote lifts the third entrant to first place. The others have none and keep their order
    // of entry: all[0] second, all[1] third and all[3] fourth, for which this tier pays nothing.
    vote(*all[0], std::to_string(*bookOf(all[2]->code).posts.begin()), event);
    enter(*all[3], addEvent({.sponsor = code, .title = "Void"}));
    passTime(Day);

    all[3]->ask("/lbmyattend");
    // The later entry comes first in the list: index 0 is the event she entered alone, void with
    // 105, and index 1 is her fourth place.
    EXPECT_EQ(all[3]->number("/events/0/rank_status"), 105);
    EXPECT_EQ(all[3]->number("/events/1/rank_status"), 4);
    EXPECT_THAT(mailOf(*all[2]), ElementsAre(R"(1 {"50003":15})"));
    EXPECT_THAT(mailOf(*all[0]), ElementsAre(R"(2 {"50003":10})"));
    EXPECT_THAT(mailOf(*all[1]), ElementsAre(R"(3 {"50003":5})"));
    EXPECT_THAT(mailOf(*all[3]), ElementsAre());
    all[0]->ask("/lbsponsorrank");
    EXPECT_EQ(all[0]->number("/hotplayers/" + std::to_string(code) + "/hot_num"), 50);
    EXPECT_EQ(all[0]->text("/hotrank"), "100%");
}

TEST_F(EventServer, TheResidentsVoteForWhatFitsSoALonePlayerCanWinAndLose)
{
    // Makes an account, an event and an entry in it, and gives the place once the event has ended.
    // A fresh account each time keeps /events/0 pointing at this entry, and no player votes, so
    // the residents alone decide.
    const auto placeWith = [this](const std::string& outfit) {
        wire::Player& she = secondAccount();
        she.askAnew("/spontactivitycreate", draft("Garden", "A1,D1", "Garden"));
        const int event = static_cast<int>(she.number("/id"));
        passTime(Hour);
        enter(she, event, outside::toJson(outside::Composition{.placed = {{101, {}}}, .outfits = {{101, outfit}}}));
        passTime(2 * Day);
        she.ask("/lbmyattend");
        return she.number("/events/0/rank_status");
    };
    EXPECT_EQ(placeWith("31:310002;32:320001;35:350001;36:360001;38:380001;39:390001;40:400001;41:410001;46:460001;48:"
                        "480001;51:510001;"),
              1);
    EXPECT_EQ(placeWith("32:320005;"), 104);
}

TEST_F(EventServer, TheResidentsKeepTwelveEventsGoingWithinTheirSlots)
{
    wire::Player& she = secondAccount();
    // Short steps let events end and be replaced one by one; the jump of 40 days makes the server
    // catch up after a long time without a request.
    for (const int days : {0, 2, 2, 3, 3, 3, 3, 3, 40}) {
        passTime(days * Day);
        she.ask("/lbprocessingevent");
        EXPECT_EQ(she.number("/sum"), 12) << days;
        she.ask("/lbopenevent");
        EXPECT_TRUE(she.has("/events/4") && !she.has("/events/5"));
        EXPECT_EQ(she.number("/events/0/attend_count"), 15) << days;
    }
    for (int resident = Hazel; resident < Hazel + 60; ++resident)
        EXPECT_LE(bookOf(resident).posts.size(), outside::freePostSlots);
}

TEST_F(EventServer, PrizesArePaidOnceHoweverOftenTheServerStarts)
{
    const outside::LocalServers::Options options{.progressFile = Files::get().writablePath() + "events.db"};
    int winner = 0;
    std::string password;
    {
        // The inner block ends this server before another opens the same progress file; only the
        // code and the password outlive it.
        outside::LocalServers first(options);
        wire::Player she(first.game.listener().port());
        ASSERT_TRUE(she.begin());
        ASSERT_EQ(she.askAnew("/spontactivitycreate", draft("Hers")), 0);
        const int event = static_cast<int>(she.number("/id"));
        ASSERT_EQ(enter(she, event), 0);
        winner = she.code, password = she.password;
        first.game.change([&](outside::World& world) {
            for (int fan = 200040; fan < 200060; ++fan)
                outside::voteFor(world, fan, *outside::lookbookOf(*world.look(winner)).posts.begin());
        });
    }
    for (int start = 0; start < 2; ++start) {
        outside::LocalServers later(options);
        later.game.shiftClock(Week + Day);
        wire::Player she(later.game.listener().port());
        she.code = winner, she.password = password;
        ASSERT_EQ(she.logIn(), 0);
        ASSERT_EQ(she.ask("/lbsponsorrank"), 0);
        EXPECT_EQ(she.number("/hotnum"), 0);
        // Each start must find exactly two prize mails, the second with any content. A prize paid
        // again would add a third and fail the match.
        EXPECT_THAT(prizesOf(*later.game.snapshot().look(winner)), ElementsAre(R"(1 {"10001":500})", testing::_));
    }
}
