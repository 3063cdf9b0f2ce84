// Timed events, the lookbook and what waits for the player.
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/General.h"
#include "events/ActivityFixedManager.h"
#include "events/ActivityModel.h"
#include "events/LatticeConfig.h"

using namespace engine;

namespace {

// Grids hold groups, groups hold cells, and a cell holds the item that was found for it.
void readNineGrids(const Json& grids, ActivityData& events)
{
    // The map is set up before the finds go in, so that cells the save doesn't name have their
    // starting state.
    events.initJiugonggeMap();
    save::forEachId(grids, [&](int grid, const Json& groups) {
        // A group's own name isn't used: grid and cell are enough to place a find.
        for (const Json& group : groups) {
            save::forEachId(group, [&](int cell, const Json& found) {
                // The find is the first member of the cell, with the item's id as its name and the
                // count as its value: {"5001": 2} is two of item 5001. An empty cell is left as it
                // was set up.
                if (const Json* item = found.firstChild())
                    events.setJiugonggeData(grid, cell, {save::idOf(*item), item->asInt()});
            });
            // Asked only once the cells of the group are in place, as it follows on what was
            // found. It is given the grid after this one in the same event; a grid without groups
            // doesn't get here.
            events.checkUnlock(LatticeConfig::getNextLatticeId(LatticeConfig::getActivityIdByLatticeId(grid), grid));
        }
    });
}

void readReturnTasks(const Json& state, ActivityData& events)
{
    // Without the flag nothing is set, and the tasks stay as readEvents() left them after
    // clearing.
    if (state.getInt("recall_task_flag") == 0) return;
    ReturnTaskData& welcome = events.getReturnTaskData();
    welcome.open = true;
    welcome.startTime = bounded::time(state.getInt("recall_task_begin"));
    save::forEachId(state.get("recall_task_status"), [&](int id, const Json& progress) {
        // The tasks must be in the map already. The save only adds their progress, and an id that
        // isn't there is skipped rather than created.
        const auto task = welcome.tasks.find(id);
        if (task == welcome.tasks.end()) return;
        task->second.claimed = progress.getInt("flag") > 0;
        task->second.progress = bounded::amount(progress.getInt("num"));
    });
}

void readRecall(const Json* state, ActivityData& events)
{
    // These fields belong to ActivityData, which readEvents() has just cleared, so nothing of an
    // earlier save shows when the member is missing.
    if (!state) return;
    events.shareCodeActivityId = state->getInt("atv_id");
    events.shareCodeUserName = state->getText("uname");
    events.shareCodeUserLevel = state->getInt("ulvl", 1);
    events.shareCodeReceiveRewarded = state->getInt("rcv_rw_flag") != 0;
    events.shareCodeShareRewarded = state->getInt("shr_rw_flag") != 0;
    events.shareCodeShared = state->getInt("shr_flag") != 0;
}

void readEventModel(const Json& save)
{
    ActivityFixedManager& starts = *ActivityFixedManager::getInstance();
    // Cleared first, or events that the new save no longer names would keep their times.
    starts.clearActicityMap();
    save::forEachId(save.get("rgl_atv_time"),
                    [&](int event, const Json& time) { starts.setActivityTime(event, bounded::time(time.asInt())); });

    // This model lies outside ActivityData, so events.clear() doesn't reach it. Whatever is added
    // here needs a reset of its own, as the choices have below.
    ActivityModel& model = *ActivityModel::getInstance();
    model.anniversaryStatus = save.getInt("anniversary_status");
    model.recallBuyEndTime = bounded::time(save.getInt("recall_buy_endtime"));
    model.clearChooseMap();
    save::forEachId(save.get("choose"),
                    [&](int package, const Json& status) { model.setChooseStatus(package, status.asInt()); });
    model.initOderData(save.find("limit_order_info"));
    model.selectedCamp = save.getInt("camp");
    model.initCampFightData(save.find("camp_status"));
    model.initLimitShopData(save.get("activity_shop_limit_status"));
    if (const Json* guesses = save.find("guess_score_info")) {
        model.guessDailyBuyTime = bounded::amount(guesses->getInt("daily_buy_time"));
        model.guessVoteNum = bounded::amount(guesses->getInt("vote_num"));
    }
    if (const Json* attempts = save.find("activity_chapter_cd")) {
        model.chapterLastNum = bounded::amount(attempts->getInt("last_num"));
        model.chapterBuyNum = bounded::amount(attempts->getInt("buy_num"));
    }
    // Has to run before the save's values are set, or it would put the starting state over them.
    model.initTask9BoxData();
    if (const Json* grid = save.find("sudoku")) {
        // Only the last two digits are kept: 1203 gives 3.
        model.task9BoxRefreshCount = grid->getInt("refresh_id") % 100;
        model.task9BoxGrandStatus = grid->getInt("grand_status");
    }
    model.usedDressList = save::integers(save.get("competition_dress"));
}

} // namespace

std::vector<FindTreasureActivityData::Treasure> save::treasures(const Json& list)
{
    std::vector<FindTreasureActivityData::Treasure> treasures;
    // Serves both the save and the reply to a refresh, which list treasures in the same form under
    // different names. Order and duplicates stay as they came.
    for (const Json& treasure : list)
        treasures.push_back({.claimed = treasure.getInt("flag") > 0,
                             .packId = treasure.getInt("pack_id"),
                             .position = treasure.getInt("position")});
    return treasures;
}

FindTreasureActivityData& save::readNewTreasures(const Json& reply)
{
    // A reference to the stored hunt, so everything below changes it in place, and the caller gets
    // the same object. The fields not named here, such as luckDropFlag, keep their values.
    FindTreasureActivityData& hunt =
        GameManager::getInstance()->activityData.getFindTreasureActivityData(reply.getInt("activity_id"));
    hunt.activityId = reply.getInt("activity_id");
    hunt.chapterId = reply.getInt("chapter_id");
    // The new list replaces the old one as a whole; claimed flags come from the reply and aren't
    // carried over.
    hunt.treasures = treasures(reply.get("ref_ids"));
    // The reply gives the seconds still to wait, the hunt keeps the moment they end. That moment
    // is right only while the reply is being booked.
    hunt.cdTime = timeAfter(reply.getInt("cd"));
    // Only a paid refresh counts as a hunt and brings luck, in proportion to its price: with a
    // para of 3, 20 diamonds add 60. It is added to the luck at hand, so reading the same reply
    // twice would count it twice.
    if (const int paid = bounded::amount(reply.getInt("diamond")); paid > 0) {
        ++GameManager::getInstance()->summaryData.treasureHuntTimes;
        hunt.luckValue += paid * ParaConfigTemplate::get("4002").para;
    }
    return hunt;
}

void save::readEvents(const Json& save)
{
    ActivityData& events = GameManager::getInstance()->activityData;
    // No save tells which friends have come back, and their page may be open.
    const int friendCount = events.recalledFriendCount;
    // Moved out and back rather than copied, which leaves the records where they are in memory, so
    // that a page that holds them isn't left with dead ones.
    std::vector<RecalledFriend> friends = std::move(events.recalledFriends);
    // Everything below fills ActivityData anew, so this has to come before all of it, and what
    // must outlast a save has to be put aside above.
    events.clear();
    events.recalledFriendCount = friendCount;
    events.recalledFriends = std::move(friends);
    // Events hold values by keys of their own.
    const auto forEachValue = [&](const char* member, auto take) {
        // Walks two levels of numbered members: {"17": {"3": 5}} calls take(17, 3, 5). Values are
        // bounded here, so the functions below can use them as they are.
        forEachId(save.get(member), [&](int event, const Json& values) {
            forEachId(values, [&](int key, const Json& value) { take(event, key, bounded::amount(value.asInt())); });
        });
    };
    forEachValue("activity_rcv_status",
                 [&](int event, int tier, int count) { events.setActivityRewardCount(event, tier, count); });
    // The value goes before the key, here and for the next member, but the reward count above
    // takes the key first. All of them are int, so the compiler wouldn't notice a swap.
    forEachValue("activity_current_status",
                 [&](int event, int key, int value) { events.addActivityPlane(event, value, key); });
    forEachValue("design_atv_info",
                 [&](int event, int key, int value) { events.setActivitySelfPlane(event, value, key); });
    // One number for the whole event, without keys, so forEachValue doesn't fit.
    forEachId(save.get("activity_self_flower"), [&](int event, const Json& value) {
        events.setFullActivityPlane(event, bounded::amount(value.asInt()));
    });
    forEachId(save.get("activity_treasure_hunt_status"), [&](int event, const Json& state) {
        // Replaces the event's hunt as a whole, unlike readNewTreasures(), which updates it. The
        // luck is the server's total here and isn't added to anything.
        events.setFindTreasureActivityData(event, {.chapterId = state.getInt("chapter_id"),
                                                   .treasures = treasures(state.get("treasures_info")),
                                                   .cdTime = timeAfter(state.getInt("cd")),
                                                   .activityId = event,
                                                   .luckValue = bounded::amount(state.getInt("luck_value")),
                                                   .luckDropFlag = state.getInt("luck_drop_flag")});
    });
    forEachId(save.get("activity_timedraw_status"), [&](int event, const Json& state) {
        // The braces fill the fields by position, here and in the next two, so their order has to
        // follow the structs' declarations.
        events.getLimitTimeLotteryActivityData(event) = {state.getInt("pck_id"),
                                                         bounded::amount(state.getInt("luck_num"))};
    });
    forEachId(save.get("activity_10"), [&](int event, const Json& state) {
        events.getLoginRewardActivityData(event) = {bounded::amount(state.getInt("daily")), state.getInt("flag") != 0};
    });
    forEachId(save.get("greet_card_draw_status"), [&](int event, const Json& state) {
        events.getGreetingCardsActivityData(event) = {bounded::amount(state.getInt("all_time")),
                                                      bounded::amount(state.getInt("daily_time"))};
    });
    // These come after the clearing above, since they write into the same events.
    readRecall(save.find("shr_rcv_code_status"), events);
    readNineGrids(save.get("lattice_drop_info"), events);
    readReturnTasks(save.get("recall_task_info"), events);
    readEventModel(save);
}

void save::readLookbook(const Json& save)
{
    GameManager& game = *GameManager::getInstance();
    // Likes are added one by one, so those of the save before have to go first.
    game.clearLookbookLikeId();
    for (const Json& post : save.get("like_list")) game.addLookbookLikeId(std::string(post.asText()));
    game.setLookbookTags(integers(save.get("lookbook_label")));
    LBEventModel::getInstance()->readSave(save);

    constexpr int PostLimit = 12, PresentPeriod = 28800;
    const Json* limits = save.find("lb_info");
    // Without "lb_info" the limit is 12 and nothing has been logged yet. The limit is 12 as well
    // if only that member is missing.
    game.lookbookLogLimit = limits ? bounded::amount(limits->getInt("loglimit", PostLimit)) : PostLimit;
    game.lookbookLogCount = limits ? bounded::amount(limits->getInt("logcount")) : 0;
    if (limits) game.summaryData.lookbookModelCount = bounded::amount(limits->getInt("modelcount"));
    // With "lb_info" the free present waits as long as the server says; without it, a full period
    // of 28800 seconds, which is 8 hours. There may be no such present, and then nothing is set.
    if (LookBookPreItem* present = ItemDataManager::getInstance()->getFreeLookBookPre())
        present->nextRefillTime = timeAfter(limits ? limits->getInt("pre1cd") : PresentPeriod);

    game.clearLoadingInfo();
    game.readContestSuits(save.find("compet_suits_status"));
    // An empty object counts as no image, so readSelfImage() always gets one with content.
    if (const Json* image = save.find("self_suits_status"); image && image->size() > 0) game.readSelfImage(image);
}

void save::readTimedRewards(const Json& save)
{
    GameManager& game = *GameManager::getInstance();
    // emplace() doesn't overwrite a key that is there, so without clearing, an old switch would
    // win over the new one. The same goes for the cards and the rewards below.
    game.functionSwitches.clear();
    for (const Json& feature : save.get("func_lists")) game.functionSwitches.emplace(feature.name(), feature.asInt());
    game.monthlyCardData.cards.clear();
    // The value is already the moment a card ends, so it is only bounded. The timed rewards below
    // name a wait in seconds instead, which timeAfter() turns into a moment.
    forEachId(save.get("gift_card_status"),
              [&](int card, const Json& end) { game.monthlyCardData.cards.emplace(card, bounded::time(end.asInt())); });
    game.limitTimeRewards.clear();
    forEachId(save.get("time_reward_status"), [&](int id, const Json& state) {
        game.limitTimeRewards.emplace(id, LimitTimeReward{state.getInt("flag"), timeAfter(state.getInt("cd"))});
    });
}
