// The requests of single events, with scripted replies.
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Draws.h"
#include "config/tables/Shops.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "events/LatticeConfig.h"
#include "outside/LocalServers.h"
#include "tests/support/EventJourney.h"
#include "tests/support/Tracked.h"

#include <gmock/gmock.h>

namespace {

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
constexpr int Diamonds = ItemId::Diamonds, Blouse = 330001;

class EventRequests : public EventJourney {
protected:
    void SetUp() override
    {
        // Row 12 is there to be unlocked after 9 has been opened, which is checked once all
        // requests are through.
        tables.set<LatticeTemplat>({{.Key = "9", .ItemId = "53003", .LatticeNum = 9, .EventID = 1},
                                    {.Key = "12", .LatticeNum = 9, .EventID = 1}});
        tables.set<ItemRecycleLibTemplate>({{.Key = "320002", .LimtTimes = 5}});
        // She needs enough of everything that the replies charge, since the balances are compared
        // after each request.
        arrive({.items = {{Diamonds, 100}, {Daisies, 10}, {Blouse, 3}}});
        // Collects the codes of the error tips in the order they come. The callback holds this, so
        // TearDown has to remove it before the fixture goes.
        errors_ = Events::get().on("EVENT_SHOW_ERROR_TIPS", [this](Event& event) {
            errors.push_back(static_cast<int>(event.get<ErrorTip>()->code));
        });
    }
    void TearDown() override { Events::get().remove(errors_.get()); }

    static ActivityModel& model() { return *ActivityModel::getInstance(); }
    static ActivityData& progress() { return GameManager::getInstance()->activityData; }

    // Sends it, and tells how often the model's event came.
    int ask(const std::function<void()>& send, const std::string& event)
    {
        int heard = 0;
        // Listening starts before the request goes out, so that an event sent at once isn't
        // missed.
        const Ref<EventListener> listener = Events::get().on(event, [&](Event&) { ++heard; });
        send();
        // The reply needs some time to arrive and be handled. An event that came later than this
        // would not be counted.
        player.wait(0.2);
        // Rewards open a window, and it is dealt with here so that the next request starts without
        // it.
        if (player.find("item_detail")) takeRewards();
        Events::get().remove(listener.get());
        return heard;
    }
    void grant(const std::string& path, const std::string& reply, const std::function<void()>& send,
               const std::string& event)
    {
        // The reply holds just the fields of its own, without the outer braces. Exactly one event
        // must follow: none means that the page hears nothing, and two that the reply was handled
        // twice.
        script(path, reply);
        EXPECT_EQ(ask(send, event), 1) << path;
    }
    // There must have been a request to this path, as the journal's answer is dereferenced
    // unchecked.
    std::string sent(const std::string& path) { return servers.journal.last(path)->sent; }

    std::vector<int> errors;

private:
    Ref<EventListener> errors_;
};

TEST_F(EventRequests, EachBooksItsReplyAndARefusalNothing)
{
    struct Case {
        std::string path;
        std::function<void()> send;
        // The code of the tip that a refusal must show.
        int error;
        std::string event, reply;
        int diamonds, daisies, lanterns; // the change
        Tracked::Events told = {};       // analytics, in this order
    };
    // The pair is sent when the players are asked for and again with the result of a vote, which
    // brings the next two.
    const std::string pair = R"("playera":{"code":4},"playerb":{"code":5},"competition_id":3)";
    // clang-format off
    const Case cases[] = {
        {"/refreshsudoku", [] { model().sendRefreshTask9BoxCd(1, 401); }, 299, "EVENT_TASK9BOX_REFRESHCD", R"("diamond":5)", -5, 0, 0},
        {"/getOrder", [] { model().sendGetOrderInfo(1); }, 731, "EVENT_GETORDERINFO", R"("limit_order_info":{"id":4})", 0, 0, 0},
        {"/receiveOrder", [] { model().sendSubmitOrder(1); }, 732, "EVENT_GETORDERINFO", R"("cost":{"53001":1})", 0, -1, 0,
         {"useItem 1 143 0 53001", "limitOrder 1 1 0 0"}},
        {"/receiveOrder", [] { model().sendGetOrderAward(1); }, 733, "EVENT_REFRESH_ORDER_ANI", R"("reward":{"53003":2})", 0, 0, 2,
         {"gotItem 2 53003 9", "limitOrder 1 3 0 0"}},
        {"/receiveOrder", [] { model().sendAbandonOrder(1); }, 734, "EVENT_REFRESH_ORDER_ANI", "", 0, 0, 0,
         {"limitOrder 1 2 0 0"}},
        {"/obtainOrder", [] { model().sendRefreshOrder(1); }, 734, "EVENT_REFRESH_ORDER_ANI", R"("limit_order_info":{"id":5,"diamond":3})", -3, 0, 0,
         {"useDiamond 3 146 0 20001", "limitOrder 1 5 0 0"}},
        {"/purchaseOrder", [] { model().sendByOrderTimes(1, 2); }, 735, "EVENT_GETORDERINFO", R"("cost":{"20001":4})", -4, 0, 0,
         {"useDiamond 4 147 0 20001", "limitOrder 1 4"}},
        {"/anniversary", [] { model().sendGetExperienceReviewInfo(1); }, 739, "EVENT_ANNIVERSARY",
         R"("data":{"item":{"five_stars":2}},"status":{"item_status":1,"competition_status":1,"day_status":1})", 0, 0, 0},
        {"/receive_anniversary", [] { model().sendGetExperienceReviewAward(1, 3); }, 740, "EVENT_RECEIVE_ANNIVERSARY", R"("reward":{"53003":1})", 0, 0, 1},
        {"/choosehalloweencamp", [] { model().sendChooseCamp(1, 0); }, 279, "EVENT_CHOOSE_CAMP", R"("camp":2,"reward":{"53003":1})", 0, 0, 1,
         {"campBattle 1 2 2"}},
        {"/halloweencampinfo", [] { model().sendGetCampFightInfo(1); }, 278, "EVENT_CAMP_FIGHT_INFO", R"("mycon":1)", 0, 0, 0},
        {"/halloweencampranking", [] { model().sendGetCampFightRank(1, 2); }, 277, "EVENT_CAMP_FIGHT_RANK", R"("ranking":[{"score":4},{"score":4}])", 0, 0, 0},
        {"/halloweencampredeem", [] { model().sendExchangeScore(1, {{Daisies, 2}}); }, 276, "EVENT_CAMP_EXCHANGE_SCORE", R"("myscore":3,"campdark":9)", 0, -2, 0,
         {"useItem 2 41 0 53001", "campBattle 1 4 - 2"}},
        {"/halloweencampreceive", [] { model().sendGetCampAward(1); }, 276, "EVENT_CAMP_RCV_REWARD", R"("reward":{"53003":1})", 0, 0, 1},
        {"/itemRecycle", [] { model().sendGetRecycleShopData(1); }, 736, "EVENT_GETITEMRECYCLE", R"("lucky":[7,8])", 0, 0, 0},
        {"/itemRecycleRefresh", [] { model().sendRefreshRecycleShop(1, 0); }, 737, "EVENT_ITEMRECYCLEREFRESH", R"("diamond":6,"item":[{"item_id":320002,"limit_times":4}])", -6, 0, 0,
         {"useDiamond 6 34 0 20001"}},
        {"/itemRecycleLucky", [] { model().sendSetRecycleShopLuckyOutfit(1, 8); }, 738, "EVENT_ITEMRECYCLELUCKY", "", 0, 0, 0},
        {"/getbargainatvinfo", [] { model().sendGetBargainInfo(1); }, 287, "EVENT_GET_BARGAIN_INFO", R"("contribution_self":{"2":5},"contribution":{"2":50})", 0, 0, 0},
        {"/buyitemdyeingactivity", [] { model().sendBuyItemByLimitDyeing(1, 3, 0); }, 622, "EVENT_BUY_ITEM_LIMITDYEING", R"("cost":7,"reward":{"53003":1})", -7, 0, 1,
         {"useDiamond 7 143 0 20001", "gotItem 1 53003 9"}},
        {"/receivedyeingactivity", [] { model().sendGetItemByLimitDyeing(1, 8); }, 621, "EVENT_GET_ITEM_LIMITDYEING", R"("reward":{"53003":1})", 0, 0, 1,
         {"gotItem 1 53003 9"}},
        {"/getmakedrwaing", [] { model().sendClaimAllRecipe(1); }, 296, "EVENT_LIMITCLOTHINGNEW_CLAIMRECIPE", R"("rewards":{"53003":1})", 0, 0, 1},
        {"/refreshtreasure", [] { model().sendRefreshTreatureReq(1, 9); }, 281, "EVENT_FINDTREATURE_REFRISH_SUCCESS", R"("activity_id":1,"diamond":8,"ref_ids":[{"position":2}])", -8, 0, 0,
         {"useDiamond 8 145 0 20001", "treasureHunt 1 2 40 0 - 8"}},
        {"/lattice", [] { model().sendJiugonggeOpen(1, 9, 4); }, 291, "EVENT_JIUGONGGE_OPEN", R"("item":{"53003":1,"20001":9},"cost":{"53001":1})", 0, -1, 1,
         {"luckyLotto 1 3 10 53003"}},
        {"/getrankcompetition", [] { model().sendGetCompetitionRankInfo(1); }, 297, "EVENT_COMPETITIONEVENT_GETRANK",
         R"("ranklist":{"friend":[{"player_id":1},{"rank":6,"player_id":)" + std::to_string(code) + "}]}", 0, 0, 0},
        {"/getcompetitionreward", [] { model().sendGetCompetitionReward(1); }, 298, "EVENT_COMPETITIONEVENT_GETAWARD", R"("rewards":{"53003":1})", 0, 0, 1},
        {"/getguessstwoplayer", [] { model().sendGuessScoreGetPlayers(); }, 292, "EVENT_GUESSSCORE_GETPLAYERS", pair, 0, 0, 0},
        {"/buyguessscoretimes", [] { model().sendGuessScoreBuyTimes(3, 1); }, 295, "EVENT_GUESSSCORE_BUYTIMES", R"("reduce_diamond":2)", -2, 0, 0,
         {"fashionistasQuiz 1 4"}},
        {"/voteguessscore", [] { model().sendGuessScoreVote(2, 1); }, 294, "EVENT_GUESSSCORE_VOTE",
         pair + R"(,"player_socre_winner":70,"playerbr_socre_loser":80,"add_rewards":{"53003":1})", 0, 0, 1,
         {"fashionistasQuiz 1 3 1 0"}},
        {"/getrankguessscore", [] { model().sendGuessScoreGetRank(1); }, 293, "EVENT_GUESSSCORE_GETRANK", R"("ranklist":{"my":{"rank":"5%"}})", 0, 0, 0},
    };
    // clang-format on
    model().guessVoteNum = 0;
    // The order is that of the three changes in a case, and they are compared by position.
    const auto purse = [] { return std::array{count(Diamonds), count(Daisies), count(Lanterns)}; };
    Tracked tracked(servers.journal);
    for (const Case& one : cases) {
        SCOPED_TRACE(one.path);
        // Taken once for both tries, so the final balance also shows that the refused one cost
        // nothing.
        const auto before = purse();
        errors.clear();
        // The first try is refused: it must send no event and leave the purse as it was. The same
        // request then succeeds, which shows that a refusal doesn't block the next try.
        servers.game.listener().addFault({.path = one.path, .rt = 9});
        // The page of the review waits for an answer of either kind.
        EXPECT_EQ(ask(one.send, one.event), std::string(one.path) == "/anniversary" ? 1 : 0);
        EXPECT_EQ(purse(), before);
        grant(one.path, one.reply, one.send, one.event);
        // For example, the exchange takes 2 daisies and leaves diamonds and lanterns alone, so
        // just the middle number falls by 2.
        EXPECT_THAT(purse(), ElementsAre(before[0] + one.diamonds, before[1] + one.daisies, before[2] + one.lanterns));
        // One code for two tries: the refusal shows its tip, and the success adds none.
        EXPECT_THAT(errors, ElementsAre(one.error));
        // Covers both tries as well, so a refused request that told analytics of a purchase would
        // show up as an extra line.
        EXPECT_EQ(tracked.take({"useItem", "useDiamond", "gotItem", "limitOrder", "campBattle", "treasureHunt",
                                "luckyLotto", "fashionistasQuiz"}),
                  one.told);
    }

    // Two refreshes were asked for and one was granted, and the refused one isn't counted.
    EXPECT_EQ(model().task9BoxRefreshCount, 1);
    EXPECT_EQ(model().limitOrderInfo->orderId, 5);
    EXPECT_EQ(model().anniversaryReviewData->fiveStarCount, 2);
    EXPECT_EQ(model().anniversaryStatus, 1);
    // The exchange answered with a score of 3, which replaces the 1 that came earlier with the
    // state of the fight.
    EXPECT_EQ(model().campContribution, 3);
    // The request asked for camp 0 and the server answered with 2. The answer is what counts, so
    // her camp's score is the 9 of campdark.
    EXPECT_EQ(model().getCampFightScore(model().selectedCamp), 9);
    // Both rows have a score of 4, so the last one shares the first rank.
    EXPECT_EQ(model().campRankList.back().rank, 1);
    // The table allows 5 and the reply says 4, which leaves a difference of 1.
    EXPECT_EQ(model().getRecycleShopLimitTimes(1, 320002), 1);
    EXPECT_EQ(model().getRecycleShopData(1)->luckyOutfitId, 8);
    EXPECT_EQ(progress().getActivitySelfPlane(1, 2), 5);
    EXPECT_EQ(progress().getActivityPlane(1, 2), 50);
    EXPECT_TRUE(progress().isClaimActivityReward(1, 8));
    EXPECT_EQ(progress().getFindTreasureActivityData(1).luckValue, 8);
    // Opening 9 makes 12 the next one to be announced.
    EXPECT_EQ(LatticeConfig::getNewUnlockLatticeId(1), 12);
    // Her own row is found in the list by her player code. It is the second one, so taking the
    // first would give the wrong rank.
    EXPECT_EQ(std::pair(model().competitionSelfRank->rank, model().competitionSelfRank->status), std::pair(6, 1));
    // The page passes the place of the chosen player, 2, but the server is sent that player's
    // code, 5.
    EXPECT_THAT(sent("/voteguessscore"), HasSubstr(R"("winner":5)"));
    // She chose the second player, so the 70 belongs to B and the 80 to A. A has more, and the
    // guess was wrong.
    EXPECT_EQ(std::pair(model().guessVoteResult->scoreA, model().guessVoteResult->correct), std::pair(80, false));
    // Three votes were bought and one was cast. Refused tries changed neither number.
    EXPECT_EQ(model().guessVoteNum, 2);
    EXPECT_EQ(model().guessMyRank->rankText, "5%");

    // Half a pair is none.
    errors.clear();
    // The reply itself is a success, but without playerb it is treated like a refusal: the tip
    // comes and the event doesn't. The pair from before stays whole, so A is still 4 and not 8.
    script("/getguessstwoplayer", R"("playera":{"code":8})");
    EXPECT_EQ(ask([] { model().sendGuessScoreGetPlayers(); }, "EVENT_GUESSSCORE_GETPLAYERS"), 0);
    EXPECT_THAT(errors, ElementsAre(292));
    EXPECT_EQ(model().guessPlayerA->code, 4);

    // What the model holds belongs to one session. A new login must not show the shop, the review
    // or the players of the last one.
    comeAgain();
    EXPECT_FALSE(model().getRecycleShopData(1) || model().anniversaryReviewData || model().guessPlayerA);
}

TEST_F(EventRequests, AnOrderTakesTheClothesThatWerePutAsideIfSheStillHasThem)
{
    model().limitOrderInfo = {.orderId = 4, .orderTaskId = 2};
    // Each place alone could be served from her three blouses, but together they want four.
    model().orderItemMap = {{1, {{Blouse, 2}}}, {2, {{Blouse, 2}}}};
    EXPECT_EQ(ask([] { model().sendSubmitOrder(1); }, "EVENT_REFRESH_ORDERITEM"), 1);
    // The client finds this out by itself: it empties every place and has the page redrawn, and no
    // request goes out.
    EXPECT_TRUE(model().orderItemMap.empty());
    EXPECT_FALSE(servers.journal.last("/receiveOrder"));

    // Now the places want two in all, and she has three. The entry with a count of 0 stands for
    // clothes that needn't be sent.
    model().orderItemMap = {{1, {{Blouse, 1}, {330003, 0}}}, {2, {{Blouse, 1}}}};
    grant(
        "/receiveOrder", "", [] { model().sendSubmitOrder(1); }, "EVENT_GETORDERINFO");
    // The places are added up into one count per item. The closing brace in the text proves that
    // the item with a count of 0 was left out.
    EXPECT_THAT(sent("/receiveOrder"), HasSubstr(R"("cloth":{"330001":2})"));
    // The reply names no cost, so the client itself takes away the two it has sent: 3 - 2 = 1.
    EXPECT_EQ(count(Blouse), 1);
}

} // namespace
