// What the client keeps of the save. A feature adds a line for each member that its requests change: Audit.h says how.
#include "tests/support/Books.h"
#include "Classes/game/lookbook/LBEventModel.h"

#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"
#include "config/ActivityType.h"
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "config/tables/Purchases.h"
#include "engine/core/Lookup.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/contests/ContestHelper.h"
#include "outside/LocalServers.h"
#include "tests/support/Audit.h"
#include "tests/support/Player.h"
#include "tests/support/Wire.h"

#include <gtest/gtest.h>

namespace {

GameManager& game() { return *GameManager::getInstance(); }
ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }

// "*" stands for what the outfits are of.
void outfits(Audit& save, const std::string& path, const std::map<int, ClothesSet>& worn)
{
    // Each slot is a comparison of its own, because the star can only stand for the key before it.
    // An outfit that is wrong in one slot therefore gives one line, which names the slot and the
    // key of the outfit.
    for (int slot = outside::firstSlot; slot <= outside::lastSlot; ++slot)
        save.has(path + "/*/" + std::to_string(slot),
                 each(worn, [slot](const ClothesSet& outfit) { return outfit.getItem(DressType{slot}); }));
}

void profile(Audit& save)
{
    const PlayerData& player = game().playerData;
    save.has("/summary/name", player.name);
    save.has("/summary/frame_id", player.frameId);
    save.has("/summary/edit_cnt", game().summaryData.nicknameEditCount);
    save.has("/summary/stage_id", GuideModel::getInstance()->guideIndex);
    save.has("/age", game().playerAge);
    save.has("/account/vq", player.accountId);
    save.has("/account/fb", player.fbId);
    save.has("/image/greeting", player.greeting);
    save.has("/image/bg", player.imageBgId);
    save.has("/image/skin", player.getSkin());
    save.has("/image/hair_type", player.getHair());
    save.has("/image/makeup_type", player.getMakeup());
    save.has("/image/dress_type", player.getDress());
    save.has("/summary/grade_flag", game().summaryData.gradeFlag);
    // The save keeps the worn pieces beside the skin and the hair, under the bare number of the
    // slot. There is one outfit only, so no star is needed.
    for (int slot = outside::firstSlot; slot <= outside::lastSlot; ++slot)
        save.has("/image/" + std::to_string(slot), player.clothesSet.getItem(DressType{slot}));
}

void items(Audit& save)
{
    // The save has one flat list of counts, while the client spreads its items over many maps.
    // They are gathered here first and compared as one.
    std::map<int, int> counts;
    std::set<int> bookmarks;
    // Takes any number of maps whose items may be of different types, as long as they have count
    // and isFavorite. The fold runs add on one map after the other. An id that occurs in two of
    // them keeps the count of the later one.
    const auto collect = [&](const auto&... kinds) {
        const auto add = [&](const auto& items) {
            for (const auto& [id, item] : items) {
                counts[id] = item.count;
                if (item.isFavorite) bookmarks.insert(id);
            }
        };
        (add(kinds), ...);
    };
    // This has to come before collect, which copies the counts. The returned number itself isn't
    // needed.
    catalogue().getLBRedFreePreCount(); // the client counts free presents only when it looks at them
    const ItemDataManager& all = catalogue();
    collect(all.dressMap, all.recipeMap, all.roomBgMap, all.materialMap, all.greetingCardsMap, all.greetingCardTempMap,
            all.valueMap, all.lookBookPreMap, all.tokenMap, all.boxItemMap, all.couponItemMap, all.avatarFrameMap);
    // These ids have members of their own in the summary. The exchange hands over the count and
    // leaves 0 behind, and a 0 is dropped when the map is spread. With 500 gold, "/summary/gold"
    // is held against 500 and "/items" is expected to have no entry for gold.
    for (const auto& [name, id] : {std::pair<std::string, int>{"gold", ItemId::Gold},
                                   {"diamond", ItemId::Diamonds},
                                   {"stamina", ItemId::Stamina},
                                   {"stamina_max", ItemId::MaxStamina},
                                   {"exp", ItemId::Experience},
                                   {"level", ItemId::PlayerLevel}})
        save.has("/summary/" + name, std::exchange(counts[id], 0));
    // Stamina refills only below its maximum. When it is full, an end of 0 is passed on, which
    // counts as no wait, whatever moment the schedule still holds.
    const bool isTired =
        catalogue().getItemCountById(ItemId::Stamina) < catalogue().getItemCountById(ItemId::MaxStamina);
    // The client keeps the moment when the period began, so its end is that moment plus
    // StaminaPeriod.
    const int sinceWhen = ScheduleManager::getInstance()->staminaTime();
    save.waits("/summary/stamina_cd", isTired ? sinceWhen + ScheduleManager::StaminaPeriod : 0);
    save.has("/items", counts);
    save.has("/items_bm", bookmarks);

    std::set<int> everOwned;
    // Having been activated at all is what counts. Only the ids go on, since the moments are each
    // side's own.
    for (const auto& [id, piece] : all.dressMap)
        if (piece.activateTime > 0) everOwned.insert(id);
    save.hasMoments("/item_first_time", everOwned);
}

void levels(Audit& save)
{
    DataManager& data = *DataManager::getInstance();
    std::map<int, int> scores, ranks;
    std::set<int> presents;
    std::map<int, ClothesSet> best;
    for (const LevelScoreTemplate& row : LevelScoreTemplate::all()) {
        const int level = row.id();
        // Asked before the best score, because the loop skips the rest for a level without one and
        // its present would be lost.
        if (data.isOnetimeRewardReady(level)) presents.insert(level);
        std::string rank;
        // The call fills the score and the rank, and anything but 0 means there is nothing to
        // compare. scores[level] exists by then all the same, but an entry left at 0 vanishes in
        // the comparison.
        if (data.getTaskBestScoreAndRank(level, scores[level], rank) != 0) continue;
        data.getTaskBestSet(level, best[level]);
        // Compared only once the number has moved away from the limit in the table. With a limit
        // of 3, a level with 3 left is passed over and one with 2 left is held against the save.
        if (const int left = game().summaryData.getTaskFreePassTimes(level);
            TaskConfigHelper::isAdvancedTask(level) && left != row.limitTimes)
            save.has("/sd_status/times/" + row.Key, left);
        // The client gives the rank as text, the save as a number. Each number is turned into its
        // text until one fits. If none does, the level gets no entry and counts as having no rank.
        for (const int number : {outside::F, outside::C, outside::B, outside::A, outside::S})
            if (Scorer::rankToString(Scorer::levelToRank(number)) == rank) ranks[level] = number;
    }
    save.has("/scr/*/score", scores);
    save.has("/scr/*/level", ranks);
    // best has an entry only for the levels that got past the score check above, so the others are
    // expected to have no outfit in the save.
    outfits(save, "/di_record", best);
    save.has("/otstages", presents);
    save.has("/sd_status/BuyTimes", game().summaryData.taskBuyPassTimes);
}

void wardrobe(Audit& save)
{
    // The client counts the boxes from 0, the save from 1: index 0 is held against
    // "/custom_outfit_status/1".
    for (int index = 0; index < OutfitBoxes::Most; ++index) {
        const CustomOutfitBase* box = catalogue().getCustomOutfitByIndex(index);
        const std::string path = "/custom_outfit_status/" + std::to_string(index + 1);
        // A missing box has an empty name, which is the same as none in the save. A name that the
        // save has word for word passes at once. Otherwise the usual name is compared as empty, so
        // the save must not have another one there, and a name of her own is compared as it is.
        const std::string name = box ? box->name : "";
        // The server knows the usual name only if she has confirmed it.
        if (!save.says(path + "/name", name))
            save.has(path + "/name", name != OutfitBoxes::defaultName(index) ? name : "");
        // The order of the pieces doesn't count, and a missing box equals an empty one.
        save.has(path + "/items", box ? box->itemIds : std::vector<int>{});
    }
    // A map of flags can be held against a list of ids. True becomes "1" under its id, just as an
    // entry of a list does, and false drops out.
    save.has("/suit_received", each(catalogue().outfitMap, &OutfitBase::isRewarded));
    save.has("/ads_draw_status/0/left_daily_times", game().mysteryShopData.adsRefreshTimes);
}

void studios(Audit& save) { save.has("/design_used", each(catalogue().recipeMap, &RecipeItem::isDesigned)); }

void tasks(Audit& save)
{
    save.has("/daily_task/*/received", each(game().dailyTasks, &DailyTaskInfo::rewardReceived));
    save.has("/daily_task_point", game().dailyTaskPointStatus);
    save.has("/daily_task_point_num", game().dailyTaskPoints);
    save.has("/week_task/*/received", each(game().weeklyTasks, &DailyTaskInfo::rewardReceived));
    save.has("/week_task_point", game().weeklyTaskPointStatus);
    save.has("/week_task_point_num", game().weeklyTaskPoints);
    save.has("/daily_sign/lastid", game().summaryData.signInRewardId);
    // While the event is closed, this member isn't compared at all. The counts in the next line
    // are compared either way.
    if (ActivityHelper::isOpen(ActivityType::DailyGoals)) save.has("/bo_info", game().summaryData.dailyGoalTaskStates);
    save.has("/seven_ext_obj", game().summaryData.dailyGoalTaskCounts);
    save.has("/daily_task/*/current", each(game().dailyTasks, &DailyTaskInfo::progress));
    save.has("/week_task/*/current", each(game().weeklyTasks, &DailyTaskInfo::progress));

    // Pairs a counter in the summary with the type of the achievement that counts the same thing.
    // "sign_cnt", for example, is held against the progress of type 54.
    constexpr std::pair<const char*, int> kinds[] = {
        {"dyeing_cnt", 1}, {"f_cnt", 16},        {"make_cnt", 19},      {"competition_cnt", 37},
        {"vote_cnt", 38},  {"syn_draw_cnt", 41}, {"gold_draw_cnt", 52}, {"diamond_draw_cnt", 53},
        {"sign_cnt", 54},  {"buy_cnt", 58},
    };
    std::map<int, int> reached; // in all, by kind
    std::set<int> claimable;
    for (const auto& [type, achievement] : AchievementManager::getInstance()->achievements()) {
        reached[type] = achievement.progress;
        // Progress is kept by type, but what can be claimed is listed by the achievement's own id.
        if (achievement.getStatus() == AchievementObj::Claimable) claimable.insert(achievement.id);
    }
    save.has("/achieve_available", claimable);
    // A kind for which the client has no achievement reads as 0 here, so the save must have
    // nothing for it either.
    for (const auto& [name, kind] : kinds) save.has(std::string("/summary/") + name, reached[kind]);
    save.has("/bo_vote", game().summaryData.dailyGoalVoteCounts);
    // Called for what it does to the offers, not for its answer. It has to run before the loop
    // reads them, or offers that are over would be compared too.
    LimitTaskModel::getInstance()->hasLimitTask(); // the client forgets what is over
    for (const auto& [id, offer] : LimitTaskModel::getInstance()->offers())
        save.has("/limit_task/" + std::to_string(id) + "/status_num", offer.progress);
}

void draws(Audit& save)
{
    // The paths are built from the pools that the client knows, one by one, because waits looks up
    // a single full path and knows no stars.
    for (const auto& [pool, draw] : game().summaryData.lotteryDrawInfos) {
        const std::string path = "/draw_status/" + std::to_string(pool);
        save.has(path + "/free", game().summaryData.getLotteryFreeTimes(pool));
        save.waits(path + "/cd", draw.cdTime);
    }
    save.has("/treasure_hunt_times", game().summaryData.treasureHuntTimes);
    save.has("/ads_draw_status/100/left_cont_times", game().summaryData.adsDrawStatus.playTimes);
    save.has("/ads_draw_status/100/left_daily_times", game().summaryData.adsDrawStatus.dailyTimes);
    save.has("/ads_draw_status/100/next_pack_id", game().summaryData.spinDropId);
    // The pause matters only when no plays are left. While some remain, nextPlayTime isn't
    // compared.
    if (const AdsDrawStatus& wheel = game().summaryData.adsDrawStatus; wheel.playTimes <= 0)
        save.waits("/ads_draw_status/100/cont_cd", wheel.nextPlayTime);
}

void purchases(Audit& save)
{
    save.has("/first_cash_reward", FirstChargeModel::getInstance()->state);
    save.has("/time_reward_status/*/flag", each(game().limitTimeRewards, &LimitTimeReward::state));
    // The states above fit one pattern with a star, but each wait needs its own path and its own
    // end.
    for (const auto& [id, gift] : game().limitTimeRewards)
        save.waits("/time_reward_status/" + std::to_string(id) + "/cd", gift.endTime);
    save.has("/flag_iap", game().summaryData.iapFlag);
    save.has("/gift_card_status", game().monthlyCardData.cards);
    for (const IAPTemplate& offer : IAPTemplate::all()) {
        IapCooldownManager& limits = *IapCooldownManager::getInstance();
        // A number below 0 is raised to 0, so that it equals a save without an entry. The daily
        // limit below is treated the same way.
        save.has("/mall_status/" + offer.Key + "/getfree/free", std::max(0, limits.getIapFreeTimes(offer.id())));
        save.has("/mall_status/" + offer.Key + "/daily_limit/limit", std::max(0, limits.getIapLimitTimes(offer.id())));
    }
    std::set<int> opened;
    for (const PackageTemplate& row : PackageTemplate::all()) {
        // May be null for a row of the table. The guaranteed times are compared regardless, and
        // what follows checks the pointer first.
        IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(row.id());
        save.has("/package_guaranteed/" + row.Key,
                 IapGiftPackageManager::getInstance()->getPkgGuaranteedTimes(row.id()));
        // Only packages that a level opens and that have started belong in the list. This comes
        // before the next line, which would skip the unlimited ones among them.
        if (package && package->openTaskId > 0 && package->startTime > 0) opened.insert(row.id());
        if (!package || package->limitType == IapGiftPackageItem::Unlimited) continue;
        // The client counts what was bought, the save what is left. With a limit of 3, one bought
        // means 2 left. None bought is compared as 0, not 3, because the save has no entry before
        // the first purchase.
        const int bought = package->getBuyedCount();
        save.has("/gift_status/" + row.Key + "/times", bought == 0 ? 0 : std::max(0, package->limitTimes - bought));
    }
    save.hasMoments("/gift_active", opened);
}

void friends(Audit& save)
{
    save.has("/summary/npc_added", game().robotFriendAdded);
    save.has("/friend/max", game().friendLimit);
    save.has("/friend/accept_stamina", game().friendAcceptStamina);
}

// What was paid into a bargain doesn't come with the save: its page asks for that. Nor does what the whole server has
// reached in an event that is over.
auto withoutSums(auto byEvent)
{
    // byEvent is a copy, so the client's own data stays whole. Bargains go in any case, the two
    // kinds for the whole server only when the event is closed.
    std::erase_if(byEvent, [](const auto& event) {
        const ActivityType type{ActivityTemplate::get(event.first).ActivityType};
        const bool isOfAll = type == ActivityType::FullServer || type == ActivityType::FullServerPackages;
        return type == ActivityType::Bargain || (isOfAll && !ActivityHelper::isOpen(event.first));
    });
    return byEvent;
}

void events(Audit& save)
{
    const ActivityData& progress = game().activityData;
    const ActivityModel& model = *ActivityModel::getInstance();
    // Here the keys below the path are events, which is what withoutSums needs to look up their
    // types.
    save.has("/activity_current_status", withoutSums(progress.activityPlanes));
    save.has("/activity_shop_limit_status", model.limitShopLimitTimesMap);
    save.has("/choose", model.chooseMap);
    save.has("/recall_buy_endtime", model.recallBuyEndTime);
    // What she has left in an event that is over comes by mail, and the server counts it as claimed.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (ActivityHelper::isOpen(event.id()))
            save.has("/activity_rcv_status/" + event.Key, engine::valueOr(progress.activityRewardCounts, event.id()));
    save.has("/activity_self_flower", progress.fullActivityPlanes);
    save.has("/activity_10/*/daily", each(progress.loginRewardActivityDatas, &LoginRewardActivityData::daily));
    save.has("/activity_10/*/flag", each(progress.loginRewardActivityDatas, &LoginRewardActivityData::flag));
    save.has("/sudoku/grand_status", model.task9BoxGrandStatus);
    save.has("/camp", model.selectedCamp);
    save.has("/shr_rcv_code_status/shr_flag", progress.shareCodeShared);
    save.has("/shr_rcv_code_status/shr_rw_flag", progress.shareCodeShareRewarded);
    const auto& cards = progress.greetingCardsActivityDatas;
    save.has("/greet_card_draw_status/*/all_time", each(cards, &GreetingCardsActivityData::allTime));
    save.has("/greet_card_draw_status/*/daily_time", each(cards, &GreetingCardsActivityData::dailyTime));
    // The members of this event and of the two below are compared only while it is open. What
    // either side still holds afterwards makes no difference.
    if (ActivityHelper::isOpen(ActivityType::CampFight)) {
        save.has("/camp_status/mycon", model.campContribution);
        save.has("/camp_status/awardstatus", model.campAwardStatus);
    }
    if (ActivityHelper::isOpen(ActivityType::GuessScore)) {
        save.has("/guess_score_info/vote_num", model.guessVoteNum);
        save.has("/guess_score_info/daily_buy_time", model.guessDailyBuyTime);
    }
    if (ActivityHelper::isOpen(ActivityType::Competition)) save.has("/competition_dress", model.usedDressList);
}

void stories(Audit& save)
{
    const ActivityModel& model = *ActivityModel::getInstance();
    save.has("/activity_chapter_cd/last_num", model.chapterLastNum);
    save.has("/activity_chapter_cd/buy_num", model.chapterBuyNum);
    // Unlike the checks that are skipped for a closed event, this one is always made. With the
    // event closed the value is false, so the save must have nothing there.
    save.has("/anniversary_status", ActivityHelper::isOpen(ActivityType::AnniversaryReview) && model.anniversaryStatus);
    // The page asks for the next day's order when it is opened.
    if (const auto& order = model.limitOrderInfo; order && order->expireTime > ScheduleManager::getServerTime()) {
        // Reached only with an order that hasn't run out, so the pointer-like order can be read
        // without another check.
        save.has("/limit_order_info/id", order->orderId);
        save.has("/limit_order_info/next", order->next);
        save.has("/limit_order_info/refresh_num", order->refreshNum);
        save.has("/limit_order_info/buy_num", order->buyNum);
        save.has("/limit_order_info/task_id", order->orderTaskId);
    }
    if (ReturnTaskData& welcome = game().activityData.getReturnTaskData(); welcome.isOpen()) {
        save.has("/recall_task_info/recall_task_status/*/flag", each(welcome.tasks, &ReturnTask::claimed));
        save.has("/recall_task_info/recall_task_status/*/num", each(welcome.tasks, &ReturnTask::progress));
        // Compared only while the welcome tasks are open, whereas the two flags for sharing in
        // events() are compared every time.
        save.has("/shr_rcv_code_status/rcv_rw_flag", game().activityData.shareCodeReceiveRewarded);
    }
    for (const auto& [event, hunt] : game().activityData.findTreasureActivityDatas) {
        // The client may still hold hunts whose event is closed. They are left out, together with
        // their waits.
        if (!ActivityHelper::isOpen(event)) continue;
        const std::string path = "/activity_treasure_hunt_status/" + std::to_string(event);
        save.has(path + "/luck_value", hunt.luckValue);
        save.has(path + "/luck_drop_flag", hunt.luckDropFlag);
        save.waits(path + "/cd", hunt.cdTime);
    }
}

void contests(Audit& save)
{
    save.has("/daily_vote", game().contestData.voteCount);
    save.has("/com_used", game().contestData.contestUsedDress);
    // Filled by the call below, whose own result isn't used. With no votes in the series, the
    // contest last voted in isn't compared.
    int series = 0; // the votes in it
    DataManager::getInstance()->getVoteContestTimes(series);
    if (series > 0) save.has("/last_vote_competition", game().contestData.voteContestId);
    std::map<int, ClothesSet> entries;
    for (const CompetitionTemplate& contest : CompetitionTemplate::all()) {
        // Status and outfit start afresh for each contest, so nothing of the one before can end up
        // in an entry. Only contests with the status Entered are kept.
        int status = 0;
        ClothesSet outfit;
        DataManager::getInstance()->getContestCommitInfo(contest.id(), status, outfit);
        if (status == ContestHelper::Entered) entries.emplace(contest.id(), outfit);
    }
    outfits(save, "/com_enroll_info", entries);
}

void eventDraws(Audit& save)
{
    const ActivityData& progress = game().activityData;
    save.has("/design_atv_info", withoutSums(progress.activitySelfPlanes));
    // By board, then by the place of the cell, then by item. The save's cells are named by their
    // places as well, so the client's are numbered from 0 in their own order. If board 7 has 2 of
    // item 101 and then 1 of item 205, the names are "/7/0/101" and "/7/1/205".
    std::map<int, std::map<int, std::map<int, int>>> boards;
    for (const auto& [board, cells] : progress.jiugonggeMap)
        for (int cell = 0; const auto& [item, count] : cells) boards[board][cell++][item] = count;
    save.has("/lattice_drop_info/*/cells", boards);
}

void lookbook(Audit& save)
{
    save.has("/like_list", game().lookbookLikeIds);
    save.has("/lookbook_label", game().lookbookTags);
    save.has("/lb_info/logcount", game().lookbookLogCount);
    const LBEventModel& events = *LBEventModel::getInstance();
    save.has("/spont_create_count", events.createCount);
    save.has("/spont_enter_count", events.enterCount);
    save.has("/spont_vote_num", events.voteCounts);
    save.has("/lb_info/loglimit", game().lookbookLogLimit);
    save.has("/lb_info/modelcount", game().summaryData.lookbookModelCount);
    // May be null. With room for another present the wait is compared; with the count at its
    // maximum it isn't.
    const LookBookPreItem* present = catalogue().getFreeLookBookPre();
    if (present && present->count < present->maxCount) save.waits("/lb_info/pre1cd", present->nextRefillTime);
}

// A topic runs only if it stands in this list. Each one adds its lines to the same Audit, so they
// appear in this order.
constexpr void (*Topics[])(Audit&) = {
    profile,   items,   levels, wardrobe,   studios, tasks,    draws,
    purchases, friends, events, eventDraws, stories, contests, lookbook,
};

std::string differences(outside::LocalServers& servers)
{
    // A second connection to the same server fetches the save, so the client under test doesn't
    // notice the question.
    wire::Player asker(servers.game.listener().port());
    DataManager::getInstance()->getFormalToken(asker.token); // a login of its own would end her session
    // This text isn't empty, so the caller takes it for a difference: it tries once more and then
    // fails the test with it.
    if (asker.ask("/getsave") != 0) return "the server gives her no save";
    // The server's clock is used because the seconds left in its save count from there. The Audit
    // flattens the save at once and keeps no reference to it.
    Audit save(asker.data()["save"], servers.game.now());
    for (const auto topic : Topics) topic(save);
    return save.differences();
}

} // namespace

// Compares once and, if anything differs, brings the client up to date, waits and compares
// everything again with a new save. Only the second result counts, so a difference that was merely
// late doesn't fail the test.
void expectBooksBalance(Player& player, outside::LocalServers& servers)
{
    std::string found = differences(servers);
    if (!found.empty()) {
        // What all players together have reached reaches her with a poll, some minutes later.
        GameManager::getInstance()->refreshFullServerEvent();
        GameManager::getInstance()->refreshFullServerBuyPackage();
        player.wait(2); // what is due in this second may come to her a moment later than to the server
        found = differences(servers);
    }
    // The failure is recorded without ending the test, so the steps after it still run.
    if (!found.empty()) ADD_FAILURE() << "the books differ:\n" << found;
}
