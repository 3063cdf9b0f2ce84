/*
 * Sends handwritten requests from two accounts to the server and compares the result codes, the
 * answers and the stored rows with what the rules demand. The fixture gives both an account and a
 * post, then ask fills the other one's code and post id into a template. An answer stays with the
 * account that asked, so it must be read before her next request replaces it. Some starting states
 * are written straight into the server's world instead of being reached by requests.
 */
#include "Classes/game/util/text/TextHelper.h"
#include "tests/support/InLookbook.h"

namespace {

using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

// Two players who write their requests by hand.
class LookbookServer : public InLookbook {
protected:
    void SetUp() override
    {
        // The accounts come before the posts, because publish needs their codes; ask in turn needs
        // both post ids.
        arrive();
        ann = &secondAccount({.items = {{10001, 250}, {20001, 0}}});
        bea = &secondAccount();
        anns = publish(ann->code, viewOf("Ann"));
        beas = publish(bea->code, viewOf("Bea"));
    }

    // "$" stands for the other one of the two, "@" for her post.
    int ask(wire::Player* who, const char* path, std::string data)
    {
        // Whoever isn't Ann gets Ann as the other one. A code goes in bare and a post id in
        // quotes: with code 7 and post 12, "uid":$,"logid":@ becomes "uid":7,"logid":"12". A
        // message text must hold neither sign, or it would be changed too.
        const wire::Player* other = who == ann ? bea : ann;
        TextHelper::replacePattern(data, "$", std::to_string(other->code));
        TextHelper::replacePattern(data, "@", '"' + (who == ann ? beas : anns) + '"');
        return who->askAnew(path, data);
    }
    static std::vector<std::string> namesIn(const wire::Player* who, const char* member)
    {
        // The ids are the member names of a JSON object, not its values. They keep the order of
        // the answer, so the first name belongs to the row that the server listed first.
        std::vector<std::string> names;
        for (const auto& row : who->data()[member].GetObject()) names.push_back(row.name.GetString());
        return names;
    }
    static constexpr auto Hello = R"("uid":$,"cid":0,"msg":"Hello","logid":@,"logtm":0)";

    wire::Player *ann = nullptr, *bea = nullptr;
    std::string anns, beas;
};

// Both follow each other, write on each other's post and are entered as partner on it, so that the
// block has ties to cut in both directions.
TEST_F(LookbookServer, ABlockEndsAllBetweenTheTwo)
{
    for (wire::Player* who : {ann, bea}) {
        ASSERT_EQ(ask(who, "/lbfollowplayer", R"("pid":$)"), 0);
        ASSERT_EQ(ask(who, "/lbaddmessage", Hello), 0);
    }
    servers.game.change([&](outside::World& world) {
        world.rows<outside::Post>().at(std::stoll(anns)).partner = bea->code;
        world.rows<outside::Post>().at(std::stoll(beas)).partner = ann->code;
    });
    ASSERT_EQ(ask(ann, "/addlbblack", R"("lock_id":$)"), 0);
    EXPECT_EQ(ask(ann, "/addlbblack", R"("lock_id":$)"), 2);
    // Bea's follow and message must no longer count among Ann's notices once the block stands.
    EXPECT_THAT(bookOf(ann->code).notifications, SizeIs(1)); // the welcome

    // The list of two ids also holds 200001, whom no block concerns, and still must be refused as
    // a whole: following stays empty below.
    const std::pair<const char*, const char*> refused[] = {
        {"/lbgetfifecount", R"("uid":$)"}, {"/lbgetselflogs", R"("uid":$)"},
        {"/lblikeplayer", R"("logid":@)"}, {"/lbgetOneLog", R"("logid":@,"logtm":0)"},
        {"/lbfollowplayer", R"("pid":$)"}, {"/lbfollowrecplayers", R"("ids":[200001,$])"},
        {"/lbaddmessage", Hello}};
    // Ann, who blocked, gets 10 and Bea, who was blocked, gets 11, for the refusals as well as for
    // the flag itself.
    for (const auto& [who, flag] : {std::pair(ann, 10), {bea, 11}}) {
        for (const auto& [path, data] : refused) EXPECT_EQ(ask(who, path, data), flag) << path;
        EXPECT_THAT(bookOf(who->code).following, IsEmpty());
        ask(who, "/getblackflag", R"("uid":$)");
        EXPECT_EQ(who->number("/black_flag"), flag);
        ask(who, "/lbgetmessage", R"("idx":0,"uid":)" + std::to_string(who->code));
        EXPECT_THAT(namesIn(who, "msgs"), IsEmpty());
        ask(who, "/lbgethotlogs", R"("idx":0,"label":0)");
        EXPECT_THAT(namesIn(who, "lblogs"), testing::Not(testing::Contains(who == ann ? beas : anns)));
    }
    // What is left there, neither could leave or delete any more.
    wire::Player& other = secondAccount();
    // The post meant here is the other one's, on which the asker was partner until the block.
    for (wire::Player* who : {ann, bea})
        EXPECT_EQ(ask(who, "/lbmodifygrouplog", R"("logid":@,"view":"-","reasons":"1","type":1)"), 0)
            << "she is out of it";
    // A third account, which the block doesn't concern, looks at the posts, so a total of 0 shows
    // that the messages are gone and not merely hidden from the two.
    for (const std::string& post : {anns, beas}) {
        EXPECT_EQ(postOf(post).partner, 0);
        ASSERT_EQ(other.askAnew("/lbgetmessageinfo", R"("idx":0,"logtm":0,"logid":")" + post + '"'), 0);
        EXPECT_EQ(other.number("/total"), 0);
        EXPECT_EQ(other.number("/uinfo/" + post + "/com"), 0);
    }
}

// Ann is tied to Bea by follows, messages, a reply addressed to her and a partner entry before she
// goes. Afterwards Bea's side must hold none of it, while Bea's own words stay.
TEST_F(LookbookServer, ADeletedPlayerLeavesNothingBehind)
{
    for (wire::Player* who : {ann, bea}) {
        ASSERT_EQ(ask(who, "/lbfollowplayer", R"("pid":$)"), 0);
        ASSERT_EQ(ask(who, "/lbaddmessage", Hello), 0);
    }
    // Bea answers Ann under her own post, with Ann's code in cid. The post id is spliced in by
    // hand, since the placeholder would give her Ann's post.
    ASSERT_EQ(ask(bea, "/lbaddmessage", R"("uid":$,"cid":$,"msg":"Bye","logid":")" + beas + R"(","logtm":0)"), 0);
    servers.game.change([&](outside::World& world) {
        world.players.at(ann->code).mail = "ann@example.org";
        world.rows<outside::Post>().at(std::stoll(beas)).partner = ann->code;
    });
    ASSERT_EQ(ask(ann, "/iosdel", R"("platform":3)"), 0);
    // The checks run with the clock fourteen days, or 1,209,600 seconds, further on than the
    // request.
    servers.game.shiftClock(14 * 86400);

    EXPECT_NE(ask(bea, "/lbgetOneLog", R"("logid":@,"logtm":0)"), 0);
    ASSERT_EQ(ask(bea, "/lbgetmessageinfo", R"("idx":0,"logtm":0,"logid":")" + beas + '"'), 0);
    EXPECT_EQ(bea->number("/total"), 1) << "her own";
    // These members must be absent, not just empty: the post names no partner, and the reply that
    // stays names no addressee.
    for (const std::string& row : {"/uinfo/" + beas + "/gp_id", "/msgs/" + namesIn(bea, "msgs").front() + "/msgeduid"})
        EXPECT_FALSE(bea->has(row)) << row;
    EXPECT_EQ(postOf(beas).partner, 0);
    const outside::Lookbook book = bookOf(bea->code);
    EXPECT_THAT(book.following, IsEmpty());
    EXPECT_FALSE(book.followers.contains(ann->code));
    EXPECT_THAT(book.notifications, SizeIs(1)); // the welcome
}

TEST_F(LookbookServer, WhatIsNotHersOrNotThereIsRefusedAndChangesNothing)
{
    const std::string own = std::to_string(ann->code);
    // A row holds a path, its data and the expected code. The first one mixes her own post with
    // Bea's: a single foreign id must keep both posts from being deleted.
    const std::tuple<const char*, std::string, int> requests[] = {
        {"/lbdeletelog", R"("str_arry":[")" + anns + R"(",@])", 4},
        {"/lblikeplayer", R"("logid":"999999")", 1},
        {"/lbgetOneLog", R"("logid":"1x","logtm":0)", 1},
        {"/lbfollowplayer", R"("pid":)" + own, 4},
        {"/lbfollowrecplayers", R"("ids":[$,5])", 1},
        {"/addlbblack", R"("lock_id":)" + own, 1},
        {"/lbgetmessage", R"("uid":$,"idx":0)", 4},
        {"/lbaddmessage", R"("uid":$,"cid":0,"msg":"  ","logid":@,"logtm":0)", 2},
        {"/lbaddmessage", R"("uid":$,"cid":5,"msg":"Hi","logid":@,"logtm":0)", 4},
        {"/lbdeletemessage", R"("msgid":"1")", 4},
        {"/cardtemplate", R"("id":2030003)", 1},
        {"/cardtemplate", R"("id":2030002)", 7},
        {"/buyletterpaper", R"("item":2020007)", 1},
        {"/buyletterpaper", R"("item":2020002)", 7},
        {"/addinititem", R"("type":2)", 1}};
    // Sixteen refusals, fifteen from the table and one for a text of 81 characters, lie between
    // the two snapshots, so a single changed row fails the test.
    const auto before = servers.game.snapshot().allRows();
    for (const auto& [path, data, result] : requests) EXPECT_EQ(ask(ann, path, data), result) << path << ' ' << data;
    EXPECT_NE(ask(ann, "/lbaddmessage", R"("uid":$,"cid":0,"logid":@,"logtm":0,"msg":")" + std::string(81, 'x') + '"'),
              0);
    EXPECT_TRUE(servers.game.snapshot().allRows() == before);

    // These purchases change rows, so they come after the comparison. The first succeeds and the
    // second gets 2, as the paper is hers by then.
    for (const int result : {0, 2}) EXPECT_EQ(ask(ann, "/buyletterpaper", R"("item":2020001)"), result);
    ask(ann, "/addinititem", R"("type":1)");
    EXPECT_THAT(namesIn(ann, "reward"), ElementsAre("2010001"));
}

TEST_F(LookbookServer, RepeatsChangeNothingAndFollowingHasALimit)
{
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(ask(ann, "/lblikeplayer", R"("logid":@)"), 0);
        EXPECT_EQ(ask(ann, "/lbfollowplayer", R"("pid":$)"), 0);
    }
    ASSERT_EQ(ask(ann, "/lbaddmessage", Hello), 0);
    // The id comes from the answer to the message just sent and has to be kept before the next
    // request replaces that answer.
    const std::string message = R"("msgid":")" + ann->text("/msgid") + '"';
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ask(ann, "/lbdeletemessage", message), 0);
    // Ann may delete again what is already gone, but Bea gets a refusal, although the message
    // stood on her post.
    EXPECT_NE(ask(bea, "/lbdeletemessage", message), 0);
    ask(ann, "/lbgetfifecount", R"("uid":$)");
    // Two likes and two follows must still count as one.
    for (const char* counter : {"/fecount", "/hotcount", "/bfollow"}) EXPECT_EQ(ann->number(counter), 1) << counter;

    // The 998 ids from 1 to 998 and Bea make 999. Two more would be 1001 and are refused with 3;
    // one more makes 1000 and fits; the next is refused again.
    onServer(
        [](outside::Player& her) {
            for (int i = 1; i < 999; ++i) her.state<outside::Lookbook>().following.insert(i);
        },
        ann->code);
    EXPECT_EQ(ask(ann, "/lbfollowrecplayers", R"("ids":[200001,200002])"), 3);
    EXPECT_EQ(ask(ann, "/lbfollowplayer", R"("pid":200001)"), 0);
    EXPECT_EQ(ask(ann, "/lbfollowplayer", R"("pid":200002)"), 3);
}

TEST_F(LookbookServer, TheWeeksPostsComeBeforeOlderFavourites)
{
    // Thirty new posts and the two from the fixture make 32 from this week, more than the page of
    // 30 holds. The post of eight days ago therefore finds no room, though it has as many presents
    // as Ann's, which leads the page.
    for (int i = 0; i < 30; ++i) publish(bea->code, viewOf(""));
    const std::string old = publish(bea->code, viewOf(""), 8 * 86400);
    servers.game.change([&](outside::World& world) {
        for (const std::string& id : {old, anns})
            for (const int giver : {Hazel, Hazel + 1}) // more than any seeded post has
                world.rows<outside::Post>().at(std::stoi(id)).presents2[giver] = now();
    });
    ask(ann, "/lbgethotlogs", R"("idx":0,"label":0)");
    const auto hot = namesIn(ann, "lblogs");
    ASSERT_THAT(hot, SizeIs(30));
    EXPECT_EQ(hot[0], anns);
    EXPECT_THAT(hot, testing::Not(testing::Contains(old)));
}

// Each of her requests would take longer and longer.
TEST_F(LookbookServer, NobodyFloodsABoard)
{
    // Of the texts 0 to 1099 the board keeps 1000, so 0 to 99 must go.
    servers.game.change([&](outside::World& world) {
        for (int i = 0; i < 1100; ++i)
            outside::leaveMessage(world, {.post = std::stoll(beas), .writer = ann->code, .text = std::to_string(i)});
    });
    EXPECT_THAT(postOf(beas).messages, SizeIs(1000));
    // Bea has one post, so her board and its list of messages must match entry for entry; trimming
    // just one of them would show here.
    EXPECT_EQ(bookOf(bea->code).board, postOf(beas).messages);
    ASSERT_EQ(ask(bea, "/lbgetmessage", R"("idx":0,"uid":)" + std::to_string(bea->code)), 0);
    EXPECT_EQ(bea->data()["msgs"].MemberBegin()->value["msg"].GetString(), std::string("1099")) << "the oldest go";
}

TEST_F(LookbookServer, APostTakesItsMessagesWithIt)
{
    ASSERT_EQ(ask(bea, "/lbaddmessage", Hello), 0);
    // The uid of 1 is neither player, yet the notice of this reply must reach Bea, whom cid names.
    ASSERT_EQ(ask(ann, "/lbaddmessage", R"("uid":1,"cid":$,"msg":"Hi","logtm":0,"logid":")" + anns + '"'), 0);
    EXPECT_EQ(bookOf(ann->code).notifications.back().target, anns);
    // A reply's notice points to the message itself: for code 7, post 12 and message 5 its target
    // is 7_12_5. The notice to the post's owner points just to the post.
    EXPECT_EQ(bookOf(bea->code).notifications.back().target,
              std::to_string(bea->code) + '_' + anns + '_' + ann->text("/msgid"));
    // With the post go Bea's message on Ann's board and Ann's reply on Bea's.
    ASSERT_EQ(ask(ann, "/lbdeletelog", R"("str_arry":[")" + anns + R"("])"), 0);
    for (const wire::Player* who : {ann, bea}) EXPECT_THAT(bookOf(who->code).board, IsEmpty());
}

} // namespace
