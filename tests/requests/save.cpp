/*
 * Checks how a save from the server is spread over the managers and models of the game, what a
 * later save resets and what makes a save unacceptable. The tests hand JSON to
 * NetworkDataHelper::parseSaveInHttpResponse and read the result back from the singletons, which
 * most of them fill from tests/requests/save.json. These singletons are shared state, so loading a
 * second save in the same test shows what is replaced and what stays. A save needs the members
 * summary, scr, account and items.
 */
#include "tests/support/Home.h"

#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "events/ActivityFixedManager.h"
#include "events/ActivityModel.h"
#include "outside/Json.h"

#include <fstream>
#include <iterator>
#include <set>

namespace {

// A save with something in every member that has a reader.
std::unique_ptr<Json> fullSave()
{
    // The path is relative to the working directory, so the tests have to be started from the
    // folder that holds tests/; from elsewhere the stream yields no text.
    std::ifstream file("tests/requests/save.json");
    return Json::parse(std::string(std::istreambuf_iterator<char>(file), {}));
}

} // namespace

TEST_F(Home, TheServersOwnSaveFillsTheGame)
{
    // The save is a member of the reply's data and not the data itself. The code is recorded by
    // hand, because the check of codes below is what proves that this callback, with its own
    // expectation, has run at all.
    NetworkDataHelper::getSave([this](int code, const Json* data) {
        codes.push_back(code);
        EXPECT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(data->find("save")));
    });
    wait();
    EXPECT_THAT(codes, ElementsAre(0));
    ItemDataManager& items = *ItemDataManager::getInstance();
    // These are the values the test server gives its player, so both sides have to agree on the
    // format for them to arrive.
    EXPECT_EQ(items.getItemCountById(ItemId::Stamina), 30);
    EXPECT_EQ(items.getItemCountById(ItemId::Gold), 2000);
    EXPECT_EQ(items.getItemCountById(310001), 1);
    EXPECT_EQ(GameManager::getInstance()->playerData.getSkin(), 2);
}

TEST_F(Home, AFullSaveFillsTheGame)
{
    const auto save = fullSave();
    ASSERT_TRUE(save);
    ScheduleManager& clock = *ScheduleManager::getInstance();
    // Set before parsing, because countdowns in the save are turned into moments by adding them to
    // the server time. One of 300 seconds is expected as now + 300 below.
    clock.setServerTime(1'767'225'600, static_cast<int>(Clock::uptime()));
    const int now = ScheduleManager::getServerTime();
    ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(save.get()));

    const GameManager& game = *GameManager::getInstance();
    ItemDataManager& items = *ItemDataManager::getInstance();
    const SummaryData& summary = game.summaryData;
    ActivityData& events = GameManager::getInstance()->activityData;
    const ActivityModel& eventModel = *ActivityModel::getInstance();
    LBEventModel& lookbookEvents = *LBEventModel::getInstance();
    DataManager& data = *DataManager::getInstance();
    AchievementManager& achievements = *AchievementManager::getInstance();

    // The player
    EXPECT_EQ(game.playerData.name, "Ann \"B\"");
    EXPECT_EQ(game.playerData.accountId + game.playerData.fbId + game.playerData.fbName, "ann@example.com77Ann");
    EXPECT_EQ(game.playerData.greeting, "Hello");
    EXPECT_EQ(game.playerData.imageBgId, 2000002);
    // Differs from the outfit of level 101 below in skin, hair and items, so mixing up the two
    // sources would show.
    EXPECT_EQ(game.playerData.getClothesSet().print(), "skin:3;makeup_type:1;hair_type:2;dress_type:1;modelchangeid:0;"
                                                       "32:320001;");
    EXPECT_EQ(summary.countryCode, "DE");
    EXPECT_TRUE(game.robotFriendAdded);
    const Friend* asked = FriendManager::instance()->getFriendById(100077, FriendType::Asked);
    ASSERT_TRUE(asked);
    EXPECT_EQ(asked->requestTime, now);
    EXPECT_FALSE(game.dressRecommendFlag); // only 1 switches it on
    // This moment lies 260 seconds before now (100 - 360), while the countdowns in the table below
    // end after it.
    EXPECT_EQ(clock.staminaTime(), now + 100 - 360);

    // Levels
    int score = 0;
    std::string rank;
    ClothesSet outfit;
    // 0 stands for a level with a result. Once the level is gone, another value is expected, as
    // the test after this one shows.
    EXPECT_EQ(data.getTaskBestScoreAndRank(101, score, rank), 0);
    EXPECT_EQ(data.getTaskBestSet(101, outfit), 0);
    EXPECT_EQ(std::to_string(score) + rank, "5000S");
    EXPECT_EQ(outfit.print(), "skin:2;makeup_type:1;hair_type:3;dress_type:1;modelchangeid:0;31:310001;32:320001;");
    std::vector<int> rewards;
    data.getOnetimeRewardReadyTaskListInChapter(1, rewards);
    EXPECT_THAT(rewards, ElementsAre(101));
    EXPECT_EQ(data.getContestStatus(9), 2);

    // Items
    EXPECT_EQ(items.getItemById(320001)->activateTime, 1767100000);
    EXPECT_TRUE(items.getItemById(320001)->isFavorite);
    EXPECT_FALSE(items.getItemById(310001)->isFavorite);
    EXPECT_TRUE(items.getItemById(310001)->isActivated);
    // The first outfit gets a numbered default name, counted from 1, so index 0 ends in 01. Just
    // the end is compared, which leaves the words before it open.
    EXPECT_TRUE(items.getCustomOutfitByIndex(0)->name.ends_with(" 01"));
    EXPECT_EQ(items.getCustomOutfitByIndex(2)->name, "Garden");

    // Lists
    EXPECT_THAT(game.lookbookLikeIds, ElementsAre("p1", "p2"));
    EXPECT_THAT(game.lookbookTags, ElementsAre(3, 4));
    // Names of switches are case-sensitive: "Shop" and "shop" stay two entries with different
    // values.
    EXPECT_THAT(game.functionSwitches, ElementsAre(std::pair("Shop", 1), std::pair("shop", 0)));
    ASSERT_EQ(game.contestSuits.size(), 1u);
    EXPECT_EQ(game.contestSuits[0].name, "Bo");
    EXPECT_THAT(eventModel.usedDressList, ElementsAre(310001, 320001));

    // The values are read while the array is being built, so a key that at() doesn't find ends the
    // test with an exception before any row is compared. Moments are held as int here, which has
    // room for the largest of them, 1777000000.
    const std::pair<int, int> numbers[] = {
        {items.getItemCountById(ItemId::Gold), 1500},
        {items.getItemCountById(ItemId::Diamonds), 80},
        {items.getItemCountById(ItemId::Stamina), 12},
        {items.getItemCountById(ItemId::MaxStamina), 40},
        {items.getItemCountById(ItemId::PlayerLevel), 5},
        {items.getItemCountById(320001), 2},
        {items.getFreeLookBookPre()->nextRefillTime, now + 300},
        {game.maxMainTask, 102},
        {game.playerAge, 30},
        {game.friendAcceptStamina, 20},
        {game.dailyTasks.at(4711).progress, 2},
        {game.dailyTaskPoints, 30},
        {game.contestData.voteCount, 6},
        {game.contestData.contestUsedDress.at(320001), 9},
        {game.lookbookLogLimit, 20},
        {game.monthlyCardData.cards.at(1), 1770000000},
        {game.limitTimeRewards.at(5).endTime, now + 30},
        {game.contestSuitsId, 21},
        {GuideModel::getInstance()->guideIndex, 4},
        {achievements.getAchievementObjByType(TaskType::FailedLevels)->progress, 2},
        {achievements.getAchievementObjByType(TaskType::StoryLevels)->id, 102},
        {achievements.getAchievementObjById(401)->getStatus(), AchievementObj::Claimable},
        {LimitTaskModel::getInstance()->hasLimitTask(), 1777000000},
        {summary.signInRewardId, 3},
        {summary.dailyGoalTaskStates.at(101), 1},
        {summary.lotteryDrawInfos.at(1).freeTimes, 1},
        {summary.lotteryDrawInfos.at(2).cdTime, now + 50},
        {summary.adsDrawStatus.nextPlayTime, now + 10},
        {summary.adsDrawStatus.nextDailyTime, 0},
        {summary.spinDropId, 104},
        {summary.freePassCd, 500},
        {summary.treasureHuntTimes, 2},
        {events.getRewardClaimCount(7, 1), 2},
        {events.getActivityPlane(7, 2), 50},
        {events.getActivitySelfPlane(7, 3), 4},
        {events.getFullActivityPlane(8), 11},
        {events.getFindTreasureActivityData(9).cdTime, now + 60},
        {events.getFindTreasureActivityData(9).treasures.at(0).position, 4},
        {events.getLimitTimeLotteryActivityData(10).luckNum, 4},
        {events.getLoginRewardActivityData(11).daily, 2},
        {events.getGreetingCardsActivityData(12).allTime, 9},
        {events.shareCodeActivityId, 13},
        {ActivityFixedManager::getInstance()->getActivityTime(14), 1767200000},
        {eventModel.anniversaryStatus, 1},
        {eventModel.recallBuyEndTime, 1770000001},
        {eventModel.getChooseStatus(41), 2},
        {eventModel.limitOrderInfo->finishTime, now + 600},
        {eventModel.guessVoteNum, 8},
        {eventModel.selectedCamp, 2},
        {eventModel.getAllCampFightScore(), 700},
        {eventModel.getLimitShopLimitTimes(15, 320001), 3},
        {eventModel.chapterLastNum, 4},
        {eventModel.task9BoxRefreshCount, 3},
        {lookbookEvents.createCount, 2},
        {lookbookEvents.enterCount, 7},
        {lookbookEvents.countResetTime, now + 1000},
        {lookbookEvents.voteCounts[61], 3},
    };
    // Purchases
    IapCooldownManager& offers = *IapCooldownManager::getInstance();
    IapGiftPackageManager& packages = *IapGiftPackageManager::getInstance();
    // The pointer is dereferenced at once, so the ids used below must exist among the packages.
    const auto package = [&packages](int id) -> IapGiftPackageItem& { return *packages.getIapGiftPkgItemById(id); };
    EXPECT_EQ(package(100021).topLeftText, "-20%");
    EXPECT_FALSE(package(100022).topLeftType);
    EXPECT_FALSE(package(100001).isHavaBuyCount());
    // The prices of package 100021 fit its "-20%" label: 120 less a fifth is 96. Package 100022
    // has no label, and its original price is 0.
    const std::pair<int, int> purchases[] = {
        {offers.getIapFreeTimes(207), 0},
        {offers.getIapCooldown(207), 50},
        {offers.getIapLimitTimes(202), 2},
        {offers.getIapFreeTimes(201), 3},
        {package(100021).price, 96},
        {package(100021).originalPrice, 120},
        {package(100022).price, 140},
        {package(100022).originalPrice, 0},
        {package(100005).startTime, 1767225000},
        {package(100001).getRefreshCountCooldownTime(), 60},
        {packages.getPkgGuaranteedTimes(100002), 7},
        {FirstChargeModel::getInstance()->state, FirstChargeModel::Recharged},
    };
    int row = 0;
    for (const auto& [value, expected] : purchases) EXPECT_EQ(value, expected) << "purchase row " << row++;
    row = 0;
    for (const auto& [value, expected] : numbers) EXPECT_EQ(value, expected) << "row " << row++;
}

TEST_F(Home, NothingOfTheFormerSaveIsLeft)
{
    ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(fullSave().get()));
    // The smallest save that is accepted: the four needed members, all empty. Whatever is still
    // found afterwards comes from the full save before it.
    ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(
        Json::parse(R"({"summary":{},"scr":{},"account":{},"items":{}})").get()));
    const GameManager& game = *GameManager::getInstance();
    const ActivityModel& eventModel = *ActivityModel::getInstance();
    EXPECT_THAT(game.lookbookLikeIds, IsEmpty());
    EXPECT_THAT(game.lookbookTags, IsEmpty());
    EXPECT_THAT(game.functionSwitches, IsEmpty());
    EXPECT_THAT(game.limitTimeRewards, IsEmpty());
    EXPECT_THAT(game.monthlyCardData.cards, IsEmpty());
    EXPECT_THAT(game.contestSuits, IsEmpty());
    // These two flags go back to true, not to false.
    EXPECT_TRUE(game.contestSuitsUsed && game.selfImageUsed);
    EXPECT_THAT(game.activityData.activityRewardCounts, IsEmpty());
    EXPECT_THAT(eventModel.chooseMap, IsEmpty());
    EXPECT_THAT(eventModel.campScoreMap, IsEmpty());
    EXPECT_THAT(eventModel.limitShopLimitTimesMap, IsEmpty());
    EXPECT_THAT(eventModel.usedDressList, IsEmpty());
    EXPECT_EQ(eventModel.task9BoxRefreshCount, 0);
    // An activity without a time gives -1, so 0 would not do as a sign that it is gone.
    EXPECT_EQ(ActivityFixedManager::getInstance()->getActivityTime(14), -1);
    EXPECT_THAT(LBEventModel::getInstance()->voteCounts, IsEmpty());
    int score = 0;
    std::string rank;
    EXPECT_NE(DataManager::getInstance()->getTaskBestScoreAndRank(101, score, rank), 0);
}

// Its page may be open, and asks only once.
TEST_F(Home, WhatOnlyRequestsBringOutlivesASave)
{
    ActivityModel& eventModel = *ActivityModel::getInstance();
    ActivityData& events = GameManager::getInstance()->activityData;
    // Filled in by hand before the save arrives, because this data comes from requests of its own.
    // If parsing cleared it, an open page would stay empty, as it doesn't ask again.
    eventModel.recycleShopDataMap[1].luckyOutfitId = 2;
    eventModel.anniversaryReviewData.emplace();
    eventModel.guessPlayerA.emplace();
    eventModel.competitionSelfRank.emplace();
    events.recalledFriends = {{.userId = 3}};
    events.recalledFriendCount = 1;
    ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(fullSave().get()));
    // The emplaced values are empty, so what counts is that they are still there, not what they
    // hold.
    EXPECT_TRUE(eventModel.getRecycleShopData(1) && eventModel.anniversaryReviewData && eventModel.guessPlayerA &&
                eventModel.competitionSelfRank);
    EXPECT_EQ(events.recalledFriends.size(), 1u);
    EXPECT_EQ(events.recalledFriendCount, 1);
}

TEST_F(Home, AnIncompleteSaveChangesNothing)
{
    const auto save = fullSave();
    // Gives the game something to lose; the refused saves below are measured against it.
    ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(save.get()));
    EXPECT_FALSE(NetworkDataHelper::parseSaveInHttpResponse(nullptr));
    for (const char* member : {"summary", "scr", "account", "items"}) {
        // Names another player, so a save that is refused only after it has been partly applied
        // would show as "Bo" in the name.
        std::string text = R"({"summary":{"name":"Bo"},"scr":{},"account":{},"items":{}})";
        // Renames one member by its first letter, "summary" to "-ummary". The text stays valid
        // JSON, so the refusal is due to the absent member and not to a parse error.
        text.replace(text.find(member), 1, "-");
        EXPECT_FALSE(NetworkDataHelper::parseSaveInHttpResponse(Json::parse(text).get())) << member;
    }
    EXPECT_EQ(GameManager::getInstance()->playerData.name, "Ann \"B\"");
    int score = 0;
    std::string rank;
    // The result of level 101 has survived the refusals, so nothing was cleared before the save
    // had been checked.
    EXPECT_EQ(DataManager::getInstance()->getTaskBestScoreAndRank(101, score, rank), 0);
}

// Each member, and then whatever stands in each of them, becomes something that nobody expects there.
TEST_F(Home, AStrangeSaveDoesNoHarm)
{
    std::ifstream file("tests/requests/save.json");
    const std::string text(std::istreambuf_iterator<char>(file), {});
    // Replacing one of these would make the save unacceptable as a whole, and the rest would not
    // be read. Their contents are replaced in the second pass.
    const std::set<std::string> needed{"summary", "scr", "account", "items"};
    // Besides wrong types, these have keys that are hard to read as numbers: an empty one, a
    // negative one and the two ends of the int range.
    for (const char* odd :
         {"null", "-1", "[]", "{}", R"("x")", R"([[],{"":7},null])", R"({"":{},"-1":-1,"0":[0],"77":{"1":{"2":[3]}}})",
          R"({"-2147483648":{},"2147483647":{}})"}) {
        for (const bool isInside : {false, true}) {
            SCOPED_TRACE(odd);
            // Parsed anew for each pass, so that the changes of one pass don't pile up on those of
            // the former.
            rapidjson::Document save, value;
            save.Parse(text);
            value.Parse(odd);
            for (auto& [name, member] : save.GetObject()) {
                // With the outer replacement, the needed members keep their place and content.
                if (!isInside && needed.contains(name.GetString())) continue;
                if (!isInside)
                    member.CopyFrom(value, save.GetAllocator());
                else if (member.IsObject())
                    for (auto& inner : member.GetObject()) inner.value.CopyFrom(value, save.GetAllocator());
                else if (member.IsArray())
                    for (auto& inner : member.GetArray()) inner.CopyFrom(value, save.GetAllocator());
            }
            // Goes through text, since the document changed here is rapidjson's and the game reads
            // its own Json. The save must still be accepted, however odd its values are.
            EXPECT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(Json::parse(outside::toJson(save)).get()));
            // Loading is half of the test. The background update and some steps make the game work
            // with the values, where a bad index or an empty list would do its damage.
            ScheduleManager::getInstance()->startBackgroundUpdate();
            player.step(12);
        }
    }
}

TEST_F(Home, LinkedAccountsFollowTheServer)
{
    enum { WithMakersAccount = 2, WithSocialNetwork = 3 };
    // Logins and accounts are numbered differently: the social network is 3 as a login but 2 as an
    // account.
    enum { Makers = 1, Social = 2 };
    DataManager& data = *DataManager::getInstance();
    // Logs in one way, loads a save with the given account members and returns the id then stored
    // for an account. An empty result means that no id is stored.
    const auto stored = [&](int login, int account, const std::string& told) {
        data.setLoginAccountType(login);
        EXPECT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(
            Json::parse(R"({"summary":{},"scr":{},"items":{},"account":{)" + told + "}}").get()));
        std::string id, info;
        data.getFormalUserAccountInfo(account, id, info);
        return id;
    };
    // The link has to exist beforehand, so that the first check shows it being kept and the second
    // shows it being removed.
    data.insertFormalUserAccountInfo(Social, "77", "");
    EXPECT_EQ(stored(WithMakersAccount, Social, R"("fb":"77")"), "77");
    EXPECT_EQ(stored(WithMakersAccount, Social, R"("fb":"78")"), "") << "it belongs to somebody else now";
    // Nothing was stored for this account before, so here the save itself adds the id.
    EXPECT_EQ(stored(WithSocialNetwork, Makers, R"("vq":"ann@example.com")"), "ann@example.com");
}
