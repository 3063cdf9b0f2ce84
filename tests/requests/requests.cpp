/*
 * Pins down the text of requests: the envelope, the headers, the way values are written and the
 * data that single endpoints get. The tests call NetworkDataHelper, let the request go out with
 * wait() and read back what the server received, through its journal or dataOf(). Values and
 * envelopes are also checked directly on NetworkHelper, without sending. Since text is compared,
 * the order of members matters as much as their values.
 */
#include "tests/support/Home.h"

#include "Classes/game/util/items/ClothesSet.h"

#include <regex>

TEST_F(Home, ARequestSaysWhoAsks)
{
    NetworkDataHelper::checkNextChapterOpen(2, note());
    wait();

    const std::string code = std::to_string(ann.code);
    // The code and the token go out without quotes. The time changes from run to run, so just its
    // 13 digits are checked. Both inserted values become part of the pattern and must not hold
    // characters with a meaning there.
    EXPECT_THAT(servers.journal.last("/getca")->sent,
                testing::MatchesRegex(R"(\{"data":\{"chapter":2,"code":)" + code +
                                      R"(\},"response-auth":"T","lang":100,"channel":"GOOGLE_PLAY","token":)" +
                                      ann.token + R"(,"tm":[0-9]{13}\})"));
    EXPECT_THAT(NetworkHelper::generateHeaders(2), ElementsAre("AID:90000001ap", "PF:G", "AVS:1.44.102_10000", "RVS:3",
                                                               "Auth:T", "TF:1", "Connection:close"));
}

TEST_F(Home, ValuesAreWrittenAsTheServerReadsThem)
{
    // A float keeps two decimals while a double loses its fraction, so 3.99 becomes 3. A string is
    // put in quotes as it is: its quotes and backslashes must have been escaped by the caller.
    const std::pair<Value, const char*> values[] = {
        {-7, "-7"},
        {2.5f, "2.50"},
        {3.99, "3"},
        {123456789012.0, "123456789012"},
        {"a\\\"b", "\"a\\\"b\""},
        {ValueList{1, 2, 3}, "[1,2,3]"},
        {ValueMap{{"id", 1}, {"list", ValueList()}}, R"({"id":1,"list":[]})"},
    };
    for (const auto& [value, text] : values) EXPECT_EQ(NetworkHelper::printVariantValue(value), text);

    // Without a token the envelope is still JSON.
    DataManager::getInstance()->setFormalToken("");
    // The whole token member is left out, since an unquoted empty value would break the JSON.
    const std::string envelope = NetworkHelper::generateRequestData({}, 2, true, true);
    EXPECT_EQ(envelope, R"({"data":{},"response-auth":"T","lang":100,"channel":"GOOGLE_PLAY","tm":0})");
}

// Where arguments, keys or values are not what one would guess.
TEST_F(Home, RequestsCarryWhatTheirEndpointsWant)
{
    using Client = NetworkDataHelper;
    // No call below passes this 12; it turns up as "stamina" in the first case, which shows that
    // the count is read when sending.
    ItemDataManager::getInstance()->setItemCountById(30001, 12);
    // Members are in alphabetical order, so "boids" and "atv_id" stand before the code and the
    // others after it.
    const std::string code = "\"code\":" + std::to_string(ann.code);
    ClothesSet outfit("skin:2;31:310001;");

    struct Case {
        const char* path;
        std::function<void()> send;
        std::string data;
    };
    // Some arguments change on the way. buyDailyPass(101, 2, 3) sends 2 as type_num and 3 as type,
    // and outfit positions count from 1, so index 0 goes out as 1 and index 2 as 3. Nicknames and
    // outfit names get escaped, while the view of /lbreleaselog comes escaped already and passes
    // unchanged.
    const Case cases[] = {
        {"/getonetimereward", [&] { Client::getOnetimeReward(101, note()); },
         code + R"(,"stage":101,"stamina":12,"tranid":"*")"},
        {"/buysd", [&] { Client::buyDailyPass(101, 2, 3); },
         code + R"(,"stage":101,"tranid":"*","type":3,"type_num":2)"},
        {"/setnick", [&] { Client::setNickname("Ann \"\\\" B", note()); },
         code + R"(,"nick":"Ann \"\\\" B","tranid":"*")"},
        {"/initsave", [&] { Client::initSave("", 1, 2, 3, 4, note()); },
         code + R"(,"dress_type":4,"hair_type":3,"makeup_type":2,"skin":1)"},
        {"/tokenbuy",
         [&] {
             // The 5 stands there twice on purpose: duplicates must be kept, in their order.
             Client::tokenBuy({5, 7, 5}, note());
         },
         code + R"(,"items":[5,7,5],"repeat":0,"tranid":"*","type":0)"},
        {"/completebo", [&] { Client::setDailyGoalDone({101}, {}); }, R"("boids":[101],)" + code + R"(,"extra":[])"},
        {"/getnotice", [&] { Client::getBulletin(note()); }, R"("channel":"GOOGLE_PLAY")"},
        {"/refreshmys", [&] { Client::refreshMysReq(1, 9, note()); }, code + R"(,"tranid":"*","type":1)"},
        {"/savecustomsuits", [&] { Client::saveCustomOutfit(0, {}, note()); }, code + R"(,"items":[],"position":1)"},
        {"/modifynamecustomsuits", [&] { Client::updataCustomOutfitName(2, "My \"best\"", note()); },
         code + R"(,"name":"My \"best\"","position":3)"},
        {"/lbgetfollowings", [&] { Client::lbGetFollowingsReq(5, 12); }, code + R"(,"idx":12,"uid":5)"},
        {"/lbreleaselog", [&] { Client::lbSaveLogReq(R"({\"a\":1})", 0, {3}, note()); },
         R"("atv_id":0,)" + code + R"(,"label":[3],"tranid":"*","view":"{\"a\":1}")"},
        {"/rcvstamina",
         [&] {
             Client::receiveFriendStamina({{1, 2}}, 0, 5, note());
         },
         code + R"(,"fmails":[{"friend":2,"id":1}],"return":0,"stamina":5,"tranid":"*")"},
        {"/importfbf",
         [&] {
             // Ids come as text and go out as numbers. The long one doesn't fit into 32 bits and
             // must keep its digits; "x" is no number and becomes 0.
             Client::importFacebookFriend("h", {"100001234567890", "x"}, note());
         },
         code + R"(,"fccode":"h","ffbids":[100001234567890,0])"},
        {"/comgetversus",
         [&] {
             Client::getContestVotePlayers(4, {1, 2});
         },
         code + R"(,"comid":4,"exclude":[1,2])"},
    };
    // Transaction ids differ between runs, so their digits are replaced by a star; $1 puts the key
    // and the opening quote back.
    const std::regex transactionId(R"(("tranid":")[0-9_]+)");
    for (const Case& expected : cases) {
        expected.send();
        wait();
        EXPECT_EQ(std::regex_replace(dataOf(expected.path), transactionId, "$1*"), '{' + expected.data + '}')
            << expected.path;
    }

    // An outfit goes along item by item, and the server knows it again.
    Client::setUserImage(outfit, 2000001, note());
    Client::stageClear(101, outfit, note());
    wait();
    EXPECT_THAT(dataOf("/stageclear"), testing::HasSubstr(":310001"));
    EXPECT_THAT(dataOf("/stageclear"), testing::HasSubstr(R"("skin":2)"));
}

TEST_F(Home, PollsCarryNoTimeAndOvertakeOthers)
{
    // The time is the last member of the envelope, so the end of the text is enough to tell a poll
    // from other requests.
    const auto ends = [this](const char* path, const char* end) {
        EXPECT_TRUE(servers.journal.last(path)->sent.ends_with(end)) << path;
    };
    NetworkDataHelper::getFriendList(1, note(), true);
    NetworkDataHelper::getBargainActivityInfo(3, note());
    wait();
    ends("/flist", "\"tm\":0}");
    ends("/getbargainatvinfo", "\"tm\":0}");
    // The same request with false as its last argument has to carry a real time, so that argument
    // decides and not the path.
    NetworkDataHelper::getFriendList(1, note(), false);
    wait();
    EXPECT_FALSE(servers.journal.last("/flist")->sent.ends_with("\"tm\":0}"));
}
