/*
 * Feeds hand-written answers to the readers in NetworkDataHelper and checks what they make of
 * them. Some tests call a parser directly with a piece of JSON; the one about treasures sends a
 * real request and has the server's listener give a prepared reply. What the player already has
 * must be set beforehand, because some results depend on it.
 */
#include "tests/support/Home.h"

#include "Classes/game/friend/GameFriend.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/DressUpScore.h"

TEST_F(Home, AnOutfitsJudgementIsRead)
{
    // She owns this item before the answer is read, so it comes out with false as its last field,
    // and 320002, which she lacks, with true.
    ItemDataManager::getInstance()->setItemCountById(320001, 1);
    const auto data = Json::parse(R"({"score":{"total":900,"details":{"A1":500,"B2":400}},"level":40,"gold":70,)"
                                  R"("items":{"320001":1,"320002":2}})");
    DressUpScore score;
    int gold = 0;
    std::vector<EarnedItem> items;
    EXPECT_TRUE(NetworkDataHelper::parseDressUpScoreInHttpResponse(*data, score, gold, items));
    EXPECT_EQ(score.total, 900);
    EXPECT_EQ(score.rank, ScoreRank::A);
    EXPECT_EQ(score.points.size(), 2u);
    EXPECT_EQ(gold, 70);
    EXPECT_THAT(items, ElementsAre(EarnedItem{320001, 1, false}, EarnedItem{320002, 2, true}));
}

TEST_F(Home, FailuresSayWhy)
{
    using enum FScoreDetail::Kind;
    // Slots come as numbers: 33 is Top, 34 Bottom and 38 Shoes. For rs 5 and 6 the name is the key
    // and the slot its value, and rs may stand before or after it. What is missing stays at its
    // default, as with a part of one slot or a bare rs 6.
    const std::pair<const char*, FScoreDetail> cases[] = {
        {R"({"rs":1,"part":38})", {.kind = Slot, .slot = DressType::Shoes}},
        {R"({"rs":2,"part":[33,34]})", {.kind = TwoSlots, .slot = DressType::Top, .secondSlot = DressType::Bottom}},
        {R"({"rs":2,"part":[33]})", {.kind = TwoSlots, .slot = DressType::Top}},
        {R"({"rs":4,"style":"Sea","num":2})", {.kind = Style, .text = "Sea", .number = 2}},
        {R"({"Sea":33,"rs":5})", {.kind = SlotNeeds, .slot = DressType::Top, .text = "Sea"}},
        {R"({"rs":6,"A1":33})", {.kind = SlotForbids, .slot = DressType::Top, .secondText = "A1"}},
        {R"({"rs":6})", {.kind = SlotForbids}},
        {R"({"rs":7,"item":320001})", {.kind = Item, .itemId = 320001}},
    };
    for (const auto& [reason, expected] : cases) {
        FScoreDetail detail;
        EXPECT_TRUE(NetworkDataHelper::parseFScoreInfoInHttpResponse(Json::parse(reason).get(), detail)) << reason;
        EXPECT_EQ(detail, expected) << reason;
    }
    FScoreDetail detail;
    // An unknown rs is an error, but no reason at all is fine and leaves NoReason.
    EXPECT_FALSE(NetworkDataHelper::parseFScoreInfoInHttpResponse(Json::parse(R"({"rs":9})").get(), detail));
    EXPECT_TRUE(NetworkDataHelper::parseFScoreInfoInHttpResponse(nullptr, detail));
    EXPECT_EQ(detail.kind, NoReason);
}

TEST(Replies, NumbersBeyondTheRangeStayAtItsEnd)
{
    // One number beyond int, then 2^63 and 2^64 - 1, which are beyond the signed and at the end of
    // the unsigned 64 bits, then two doubles. Converting such a double to int without a check is
    // undefined in C++.
    const auto reply = Json::parse("[3000000000, 9223372036854775808, 18446744073709551615, 1e300, -1e300]");
    std::vector<int> numbers;
    for (const Json& number : *reply) numbers.push_back(number.asInt());
    EXPECT_THAT(numbers, ElementsAre(INT_MAX, INT_MAX, INT_MAX, INT_MAX, INT_MIN));
}

TEST_F(Home, TreasuresMoveWhenTheMapIsRefreshed)
{
    ItemDataManager::getInstance()->setItemCountById(ItemId::Diamonds, 50);
    NetworkDataHelper& client = *NetworkDataHelper::getInstance();
    const auto refresh = [&](outside::Fault reply) {
        reply.path = "/refreshtreasure";
        servers.game.listener().addFault(reply);
        NetworkDataHelper::findTreatureRefrishReq(9, 20, NetworkDataHelper::onFindTreatureCallBack, true);
        EXPECT_EQ(client.m_treasureRefreshState, NetworkDataHelper::TreasureRefresh::Asked);
        // The request has to survive this: its reply is still read in the wait that follows.
        NetworkMsgQueue::clearQueue(); // leaving the map changes nothing
        wait();
    };
    refresh({.text = R"({"data":{"rt":0,"activity_id":9,"chapter_id":2,"cd":60,"diamond":20,)"
                     R"("ref_ids":[{"pack_id":5,"position":3,"flag":0}]}})"});
    // A reference, so the check after the failed refresh looks at the same hunt and finds its
    // treasure still there.
    const FindTreasureActivityData& hunt = GameManager::getInstance()->activityData.getFindTreasureActivityData(9);
    EXPECT_EQ(client.m_treasureRefreshState, NetworkDataHelper::TreasureRefresh::Idle);
    ASSERT_EQ(hunt.treasures.size(), 1u);
    EXPECT_EQ(hunt.treasures[0].position, 3);
    // The 20 diamonds named in the reply are taken from her 50.
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(ItemId::Diamonds), 30);

    refresh({.rt = 5});
    EXPECT_EQ(client.m_treasureRefreshState, NetworkDataHelper::TreasureRefresh::Failed);
    EXPECT_EQ(client.m_treasureRefreshError, 5);
    EXPECT_EQ(hunt.treasures.size(), 1u);

    // The next player doesn't wait for a reply that this one has left behind.
    NetworkDataHelper::findTreatureRefrishReq(9, 20, NetworkDataHelper::onFindTreatureCallBack, true);
    // Drops the request for good, so no reply will end its state. Reading a save has to do that.
    NetworkMsgQueue::clearAutoQueue();
    wait();
    EXPECT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(
        Json::parse(R"({"summary":{},"scr":{},"account":{},"items":{}})").get()));
    EXPECT_EQ(client.m_treasureRefreshState, NetworkDataHelper::TreasureRefresh::Idle);
}

TEST_F(Home, FriendsComeInTwoLists)
{
    const auto data = Json::parse(R"({"farray":[{"code":8,"ptype":1}],)"
                                  R"("flist":{"7":{"nick":"Bo","image":{"skin":2,"a":320001,"greeting":"Hi"}}}})");
    // Friend 7 is known with status 2 before the list is read, and keeps it; the list itself gives
    // none.
    DataManager::getInstance()->insertFriend({.id = 7, .status = 2});
    const std::vector<GameFriend> friends = NetworkDataHelper::parseFriendList(*data);
    ASSERT_EQ(friends.size(), 2u);
    EXPECT_EQ(friends[0].nickname + friends[0].greeting, "BoHi");
    // The greeting is taken out of the image, the item goes under 32, and types that weren't sent
    // are filled in with 1.
    EXPECT_EQ(friends[0].clothes, "skin:2;makeup_type:1;hair_type:1;dress_type:1;modelchangeid:0;32:320001;");
    EXPECT_EQ(friends[0].status, 2);
    // Those of farray come last, though it stands first in the text. Its ptype 1 becomes type 2.
    EXPECT_EQ(friends[1].id, 8);
    EXPECT_EQ(friends[1].type, 2);
    EXPECT_EQ(friends[1].status, 4);
}
