/*
 * Checks that a login starts from a clean slate, that background requests stop with a logout, and
 * how friends' progress and lookbook notices are taken in. For the first, the game's state is
 * written out as text, so that two moments can be compared whole. The other tests feed prepared
 * replies to the game server's listener, move the clock instead of waiting, and look at the
 * journal of requests and at what GameManager then holds.
 */
#include "tests/support/Home.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"

#include <fstream>
#include <sstream>

namespace {

using outside::Fault;

// All that the game holds of its player, but for what only time changes.
std::string everythingOf(const ItemDataManager& items, const GameManager& game)
{
    // Text makes the comparison a single one, and a failure shows which line differs.
    std::ostringstream text;
    // Writes one line per collection: its name, then what the given writer makes of each value. An
    // empty collection still leaves its name, so the lines of two texts match up.
    const auto list = [&](const char* name, const auto& values, auto write) {
        text << name;
        for (const auto& value : values) write(value);
        text << '\n';
    };
    // Items with nothing set are left out, so an entry that merely exists as zeros equals one that
    // is missing. An item owned once with nothing else set is written as 310001:100000/0.
    // isNewlyActivated is printed but doesn't by itself get an item listed.
    const auto writeItem = [&](const auto& entry) {
        const ItemBase& item = entry.second;
        if (item.count || item.isActivated || item.isNewItem || item.isFavorite || item.activateTime || item.dbIndex)
            text << ' ' << item.id << ':' << item.count << item.isActivated << item.isNewItem << item.isFavorite
                 << item.isNewlyActivated << item.activateTime << '/' << item.dbIndex;
    };
    const auto writeNumber = [&](const auto& entry) { text << ' ' << entry.first << '=' << entry.second; };
    // For maps whose values are whole structures. Only the keys are compared, so a changed value
    // under the same key goes unnoticed.
    const auto writeKey = [&](const auto& entry) { text << ' ' << entry.first; };
    const auto writeValue = [&](const auto& value) { text << ' ' << value; };

    list("values", items.valueMap, writeItem);
    list("presents", items.lookBookPreMap, writeItem);
    list("clothes", items.dressMap, writeItem);
    list("recipes", items.recipeMap, writeItem);
    list("materials", items.materialMap, writeItem);
    list("tokens", items.tokenMap, writeItem);
    list("backgrounds", items.roomBgMap, writeItem);
    list("outfits", items.outfitMap, writeItem);
    list("boxes", items.customOutfitMap, [&](const auto& entry) { text << ' ' << entry.second.name; });

    const SummaryData& summary = game.summaryData;
    const ActivityData& events = game.activityData;
    text << game.playerData.name << ' ' << game.playerData.greeting << ' ' << game.playerData.clothesSet.print() << ' '
         << game.playerData.accountId << game.playerData.fbId << '\n';
    text << summary.shareCount << ' ' << summary.signInRewardId << ' ' << summary.nicknameEditCount << ' '
         << summary.gradeFlag << ' ' << summary.treasureHuntTimes << ' ' << summary.friendCount << ' '
         << game.maxMainTask << ' ' << game.maxOtherTask << ' ' << game.dailyTaskPoints << ' ' << game.playerAge << ' '
         << game.friendLimit << ' ' << game.friendAcceptStamina << ' ' << game.contestData.voteCount << ' '
         << game.lookbookLogCount << ' ' << events.shareCodeActivityId << events.shareCodeUserName << ' '
         << summary.spinDropId << ' ' << summary.lookbookModelCount << ' ' << FirstChargeModel::getInstance()->state
         << '\n';
    list("votes", summary.dailyGoalVoteCounts, writeNumber);
    list("goals", summary.dailyGoalTaskCounts, writeNumber);
    list("goal states", summary.dailyGoalTaskStates, writeNumber);
    list("passes", summary.taskFreePassTimes, writeNumber);
    list("bought passes", summary.taskBuyPassTimes, writeNumber);
    list("cards", game.monthlyCardData.cards, writeNumber);
    list("worn in contests", game.contestData.contestUsedDress, writeNumber);
    list("switches", game.functionSwitches, writeNumber);
    list("timed rewards", game.limitTimeRewards, writeKey);
    list("packages", game.iapPackageBuyedCounts, writeKey);
    list("friends", game.friendLevelData, writeKey);
    list("events", events.activityPlanes, writeKey);
    list("own part", events.activitySelfPlanes, writeKey);
    list("rewards", events.activityRewardCounts, writeKey);
    list("treasures", events.findTreasureActivityDatas, writeKey);
    list("likes", game.lookbookLikeIds, writeValue);
    list("tags", game.lookbookTags, writeValue);
    list("tasks", game.dailyTasks, [&](const auto& entry) {
        text << ' ' << entry.first << '=' << entry.second.progress << entry.second.rewardReceived;
    });
    list("achievements", AchievementManager::getInstance()->achievements(), [&](const auto& entry) {
        text << ' ' << entry.second.id << '=' << entry.second.progress << entry.second.getStatus();
    });
    text << LimitTaskModel::getInstance()->hasLimitTask() << ' ' << GuideModel::getInstance()->guideIndex;
    return text.str();
}

class Players : public Home {
protected:
    // Fetches both singletons at each call, so no pointer is carried over a logout.
    static std::string everything()
    {
        return everythingOf(*ItemDataManager::getInstance(), *GameManager::getInstance());
    }
    // Takes bare JSON members and wraps them as a successful reply: "a":1 becomes
    // {"data":{"rt":0,"a":1}}. The data must not be empty, or the comma before it would spoil the
    // JSON.
    void answer(const char* path, const std::string& data)
    {
        servers.game.listener().addFault({.path = path, .text = R"({"data":{"rt":0,)" + data + "}}"});
    }
    // Cast to int so that it can be compared with plain numbers without mixing signed and
    // unsigned.
    int asked(const std::string& path) const { return static_cast<int>(servers.journal.count(path)); }
};

} // namespace

TEST_F(Players, InheritNothingFromWhoeverPlayedBefore)
{
    // Hardly anything in her save covers what was there before.
    const auto logInAsAnn = [&] {
        // The code is set before the personal tables are created, and both before the save is
        // read. The other player below is set up in the same order.
        DataManager::getInstance()->setFormalAppCode(ann.code);
        DataManager::getInstance()->createPersonalTablesInLocalDB();
        const auto save = Json::parse(R"({"summary":{},"scr":{},"account":{},"items":{"310001":1}})");
        EXPECT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(save.get()));
    };
    logInAsAnn();
    // What Ann looks like with nobody before her; the second login has to give exactly this text.
    const std::string annAlone = everything();

    // Somebody else has much of everything.
    DataManager::getInstance()->setFormalAppCode(5);
    DataManager::getInstance()->createPersonalTablesInLocalDB();
    // The path is relative, so the tests have to be started from the directory that holds tests.
    std::ifstream file("tests/requests/save.json");
    const auto save = Json::parse(std::string(std::istreambuf_iterator<char>(file), {}));
    ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(save.get()));
    ItemDataManager& items = *ItemDataManager::getInstance();
    // Raises the count of each dress, so that whatever a logout forgets to clear shows up in the
    // comparison.
    for (auto& [id, dress] : items.dressMap) dress.changeItemCount(1);
    for (const int id : {ItemId::ContestTickets, 3000001, 1200003, ItemId::Trophies}) items.changeItemCount(id, 3);
    GameManager::getInstance()->setFriendLevelDataMap(101, {{.playerId = "7"}});
    constexpr int VideoForStamina = 201;
    IapCooldownManager& offers = *IapCooldownManager::getInstance();
    // The condition does the work: each call uses up a free turn until none is left. After that
    // the cooldown is running, which is one more thing Ann must not inherit.
    while (offers.consumeFreeTimes(VideoForStamina) > 0) {
    }
    EXPECT_GT(offers.getIapCooldown(VideoForStamina), 0);
    // Without this difference the comparison after the logout would prove nothing.
    EXPECT_NE(everything(), annAlone);

    PBase::logout();
    EXPECT_FALSE(FriendManager::instance()->getFriendById(100077));
    EXPECT_EQ(FirstChargeModel::getInstance()->state, FirstChargeModel::Unknown);
    logInAsAnn();
    EXPECT_EQ(everything(), annAlone);
    // Asked of a freshly fetched instance, because the reference in offers dates from before the
    // logout. The cooldown isn't part of the text, so it needs its own check.
    EXPECT_EQ(IapCooldownManager::getInstance()->getIapCooldown(VideoForStamina), 0);
}

TEST_F(Players, LeaveNobodyBehindWhoAsksForThem)
{
    ScheduleManager::getInstance()->startBackgroundUpdate();
    wait();
    PBase::logout();
    // Cleared after the logout, so that what was asked while she was still playing doesn't count.
    servers.journal.clear();
    // More than five minutes go by, which is enough for the background update to ask again in the
    // friends test below. Here nobody is logged in, so no mail may be asked for.
    Clock::advance(301);
    player.step(13);
    wait();
    EXPECT_EQ(asked("/maillist"), 0);
}

TEST_F(Players, SeeHowFarTheirFriendsHaveCome)
{
    // Installs itself as the one who answers the game's questions and takes itself out when the
    // test ends, so no pointer to a dead local stays behind. Only player 9 is no friend.
    struct Popular : GameQuestions {
        Popular() { answerWith(this); }
        ~Popular() override { answerWith(nullptr); }
        bool isFriend(int playerId) const override { return playerId != 9; }
    } popular;
    GameManager& game = *GameManager::getInstance();
    int updates = 0;
    Ref<EventListener> listener = Events::get().on("99FriendLevelDataUpdate1", [&](Event&) { ++updates; });

    servers.game.listener().addFault({.path = "/getfstages", .rt = 5});
    game.scheduleFriendLevelDataUpdate(1);
    // The second call comes while the first request is still under way and must not send another.
    // The failure that follows must not be announced as an update.
    game.scheduleFriendLevelDataUpdate(1);
    wait();
    EXPECT_EQ(asked("/getfstages"), 1);
    EXPECT_EQ(updates, 0);

    // A failure isn't the end.
    answer("/getfstages",
           R"("fstages":{"101":{"7":{"nick":"Bo","score":5},"8":{"fbname":"Cy"},"9":{}},"102":{"7":{}}})");
    ScheduleManager::getInstance()->startBackgroundUpdate();
    // The clock is moved by 300 seconds and the game stepped on, which makes the background update
    // ask again after the failure.
    Clock::advance(300);
    player.step(13);
    wait();
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(game.getFriendLevelData(101).size(), 3u);
    // The raw data keeps three players for 101, but 7 also appears in 102 and so has gone on, and
    // 9 is no friend. That leaves 8, who has an fbname and no nick. In 102 only 7 remains.
    const auto ahead = game.getMaxLevelFriendByChapter(101);
    ASSERT_EQ(ahead.size(), 1u) << "one has gone on, another is no friend any more";
    EXPECT_EQ(ahead[0].getViewName(), "Cy") << "there is no other name";
    EXPECT_EQ(game.getMaxLevelFriendByChapter(102).size(), 1u);
    // The listener holds a reference to the local updates, so it must not outlive the test.
    Events::get().remove(listener);
}

TEST_F(Players, HearFromTheLookbook)
{
    GameManager& game = *GameManager::getInstance();
    // Five notices come in and three stay. Of the two of type 5, the one with three parts in
    // ntfcon is kept and the one with two is dropped; type 2 without content is dropped as well.
    answer("/lbgetnotify", R"("notifies":{
        "1":{"type":5,"ntfcon":"77_3"}, "2":{"type":5,"ntfcon":"77_3_4","ntfcd":60}, "3":{"type":2}, "4":{"type":9},
        "5":{"type":3,"ntfcon":"Hi","name":"Bo"}})");
    game.onGetLookBookNotifysReq([this](int code) { codes.push_back(code); });
    wait();
    std::vector<std::pair<int, int>> notices;
    for (const LookBookNotifyStruct& notice : game.lookbookNotifies) notices.emplace_back(notice.id, notice.type);
    // The notice of type 9 was sent under key 4 but is held as id 1 and stands first. The other
    // two keep their keys as ids.
    EXPECT_THAT(notices, ElementsAre(std::pair(1, 9), std::pair(2, 5), std::pair(5, 3)));
    // Sent without ntfcd, this notice is expected to last 30 days, or 2592000 seconds, from the
    // server's present time.
    EXPECT_EQ(game.lookbookNotifies[0].expireTime, ScheduleManager::getServerTime() + 30 * 24 * 3600);
    EXPECT_EQ(game.lookbookNotifies[2].noticeText, "Hi");

    // Those that haven't expired needn't be sent again; a failure takes nothing away.
    Clock::advance(61);
    // 61 seconds have gone by, so notice 2 with its ntfcd of 60 has expired and the request
    // reports two instead of three. The reply fails with 5, and the list still holds its three
    // entries.
    servers.game.listener().addFault({.path = "/lbgetnotify", .rt = 5});
    game.onGetLookBookNotifysReq([this](int code) { codes.push_back(code); });
    wait();
    EXPECT_THAT(codes, ElementsAre(0, 5));
    EXPECT_THAT(dataOf("/lbgetnotify"), testing::HasSubstr("\"num\":2"));
    EXPECT_EQ(game.lookbookNotifies.size(), 3u);
}
