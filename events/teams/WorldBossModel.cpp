/*
 * Keeps the list of world bosses and carries out what the player does with them: attacking,
 * claiming, shortening or skipping the wait, and looking at rankings. sendGetInfo() fills the list
 * and then opens the boss scene; later answers change single entries and announce it through
 * events. Requests about a boss keep its id and look it up again when the answer comes, because
 * the list may have been refilled meanwhile. An attack leaves its boss id and score behind, and
 * showBossScene() uses the id to choose which boss to show first.
 */
#include "events/teams/WorldBossModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/story/Dialogue.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/BossRules.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "events/EventRequest.h"
#include "events/pieces/Ranks.h"

#include <charconv>

using namespace engine;

namespace {

WorldBossInfo readBoss(const Json& boss)
{
    const Json& own = boss.get("attacker");
    const std::string damage = boss.getText("attackHp");
    WorldBossInfo info{.bossId = boss.getInt("bossId"),
                       .state = boss.getInt("state"),
                       .totalScore = bounded::amount(own.getInt("totalScore")),
                       .curThemesId = own.getInt("curThemesId"),
                       .bestScore = own.getInt("bestScore"),
                       .rank = own.getInt("rank"),
                       .isReward = own.getInt("isReward"),
                       .cdTime = bounded::amount(own.getInt("cdTime")),
                       .lastTime = bounded::time(own.getInt("lastTime")),
                       .adNum = bounded::amount(own.getInt("adNum"))};
    // The damage arrives as text. If it is empty or doesn't start with a number, attackHp keeps
    // its initial value.
    std::from_chars(damage.data(), damage.data() + damage.size(), info.attackHp);
    return info;
}

std::vector<WorldBossRank> readRanking(const Json& list)
{
    std::vector<WorldBossRank> rows;
    for (const Json& row : list)
        rows.push_back({.name = row.getText("name"), .level = row.getInt("level"), .score = row.getInt("score")});
    // Ties are ranked first, then undone for scores of 0: the first of them keeps its rank and
    // each later one gets one more, so three zeros that shared rank 4 become 4, 5 and 6. This
    // needs the zeros to stand at the end of the list.
    rankWithTies(rows, AfterTie::Next);
    // Nobody shares a place for having done nothing.
    for (std::size_t i = 1; i < rows.size(); ++i)
        if (rows[i - 1].score == 0) rows[i].rank = rows[i - 1].rank + 1;
    return rows;
}

// False when the player is neither dressing nor looking at a result.
bool leaveAttack()
{
    SceneManager* scenes = SceneManager::getInstance();
    // An empty stack has no top entry to ask, so it counts as being on no screen at all.
    const GameNumber top = scenes->isEmpty() ? GameNumber::None : scenes->topSceneEntry()->number();
    if (top != GameNumber::Room && top != GameNumber::Rating && top != GameNumber::RatingNewScene) return false;
    // Only takes the entry off the stack. The caller has to show what is on top afterwards.
    scenes->popSceneEntry();
    return true;
}

void showResult(const LevelResultRecord& result)
{
    // A reason that only a newer game knows.
    if (result.score.rank == ScoreRank::F && result.score.failDetail.kind == FScoreDetail::Unknown)
        return showEventRefusal(GameErrorCode::WorldBossAttack, ReplyCode::Failed);
    // If the player has already gone elsewhere, the result isn't put on top of that screen.
    if (!leaveAttack()) return;
    SceneManager* scenes = SceneManager::getInstance();
    // The scene gets its own unchangeable copy of the result.
    scenes->pushScene(GameNumber::RatingNewScene,
                      RatingNewCommand::create(std::make_shared<const LevelResultRecord>(result)));
    scenes->showTopEntryScene(false);
}

void setRewardWaiting(int event, int isWaiting)
{
    GameManager::getInstance()->activityData.setActivityPlane(event, isWaiting, event_rules::MainCounter);
}

// The others may win while she dresses, or while she waits for her next attack.
bool tellIfBeaten(int code, const Json*)
{
    constexpr int IsBeaten = 10;
    // Listeners hear of it before the refusal is answered with true; other codes give false and no
    // event.
    if (code == IsBeaten) Events::get().dispatch("EVENT_WORLDBOSS_DIE");
    return code == IsBeaten;
}

// These numbers are sent as text in the tracked event, so changing them changes what is recorded.
enum Deed { Attacked = 1, Refreshed = 2 };

void track(int bossId, int amount, Deed deed)
{
    BrightmereHelper::trackEvent(
        {BrightmereEvent("boss", {std::to_string(bossId), std::to_string(amount), std::to_string(deed)})});
}

} // namespace

// --- one boss ---

const BossTemplate& WorldBossInfo::bossTemplate() const { return BossTemplate::get(bossId); }

int WorldBossInfo::cooldown() const
{
    // Added up in 64 bits so that a late time plus a long wait can't overflow. A last attack at
    // 1000 with a wait of 300 leaves 200 at server time 1100; at 1400 it would be -100, which
    // becomes 0. A boss that isn't being fought has no wait.
    const int64_t left = int64_t{lastTime} + cdTime - ScheduleManager::getServerTime();
    return state == Fighting ? std::max(0, bounded::amount(left)) : 0;
}

int WorldBossInfo::unheardStory() const
{
    if (state != Fighting && state != Beaten) return 0;
    // A boss being fought has the story from before the battle and a beaten one the story from
    // after it. 0 means there is nothing to play.
    const int part = state == Fighting ? Dialogue::BeforeBoss : Dialogue::AfterBoss;
    const auto lines = TaskConfigHelper::getTaskDialogue(bossId, part);
    // The key of the first line stands for the whole dialogue when looking up whether it has been
    // finished.
    if (lines.empty() || DataManager::getInstance()->isBossDialogueFinished(bossId, leadingInt(lines.front().key)))
        return 0;
    return part;
}

std::string WorldBossInfo::bandText() const
{
    const auto tiers = boss_rules::tiersOf(bossTemplate());
    const std::size_t tier = boss_rules::tierOf(bossTemplate(), rank);
    // The first band has no lower limit, so a translated text takes its place. With limits 1, 5
    // and 10, tier 2 reads "5%~10%", and tier 0 reads that text followed by "1%". The tier must be
    // a valid index into the limits.
    const auto limit = [&](std::size_t of) { return std::to_string(tiers[of].limit) + "%"; };
    return (tier == 0 ? TextHelper::translateEntryById("2569") : limit(tier - 1) + "~") + limit(tier);
}

// --- the list ---

const WorldBossInfo* WorldBossModel::bossAt(int index) const
{
    // Null for an index outside the list, -1 included. The pointer goes stale when sendGetInfo()
    // refills the list, so don't keep it across a request.
    return index >= 0 && index < std::ssize(bossList) ? &bossList[static_cast<std::size_t>(index)] : nullptr;
}

int WorldBossModel::indexOf(int bossId) const
{
    const auto found = std::ranges::find(bossList, bossId, &WorldBossInfo::bossId);
    return found == bossList.end() ? -1 : static_cast<int>(found - bossList.begin());
}

WorldBossInfo* WorldBossModel::listedBoss(int bossId)
{
    const int index = indexOf(bossId);
    return index < 0 ? nullptr : &bossList[static_cast<std::size_t>(index)];
}

// An unknown id gives -1, which is raised to 0, so the first boss is returned instead. Null comes
// back only when the list is empty.
const WorldBossInfo* WorldBossModel::findBoss(int bossId) const { return bossAt(std::max(0, indexOf(bossId))); }

std::vector<ItemCount> WorldBossModel::getBossAward(int rewardKey)
{
    const BossRewardTemplate* row = BossRewardTemplate::find(rewardKey);
    // A key without a row gives an empty list of rewards.
    return row ? itemsOf(row->ItemIdRun(), row->ItemNumRun()) : std::vector<ItemCount>{};
}

void WorldBossModel::sendGetInfo(std::function<void()> onFailed)
{
    const auto onReply = [this, onFailed = std::move(onFailed)](int code, const Json* data) {
        if (code == ReplyCode::Success) {
            const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::WorldBoss);
            // With no open event the earlier number stays, and later requests go on using it.
            if (!events.empty()) event_ = events.front();
            bossList.clear();
            for (const Json& boss : data->get("boss"))
                if (BossTemplate::find(boss.getInt("bossId"))) bossList.push_back(readBoss(boss));
            return showBossScene();
        }
        // Once the event is over no answer will ever come, and this request is the only way out of an attack.
        if (!ActivityHelper::isOpen(ActivityType::WorldBoss) && leaveAttack())
            return SceneManager::getInstance()->showTopEntryScene(true);
        // Reached while the event is still open, or when it is over but no attack screen was on
        // top. Only here does the caller hear of the failure.
        showEventRefusal(GameErrorCode::WorldBossInfo, code);
        if (onFailed) onFailed();
    };
    NetworkDataHelper::sendMessage("/getbossinfo", {}, onReply, EventQuestionOptions);
}

void WorldBossModel::showBossScene() const
{
    // Takes the attack screen off first, if there is one, so that the boss scene doesn't end up
    // above it.
    leaveAttack();
    // She sees what her last attack has done before anything else.
    const auto isStruck = [this](const WorldBossInfo& boss) {
        return boss.state == WorldBossInfo::Fighting && boss.bossId == lastAttackBossId;
    };
    const auto isDue = [](const WorldBossInfo& boss) {
        return boss.state == WorldBossInfo::Fighting || boss.hasRewardWaiting();
    };
    // The boss attacked last comes first if it is still being fought, otherwise the first one that
    // is being fought or has a reward waiting.
    auto due = std::ranges::find_if(bossList, isStruck);
    if (due == bossList.end()) due = std::ranges::find_if(bossList, isDue);
    // With nothing due the search ends one past the last boss, so the last one is shown: 4 bosses
    // give min(4, 3) = 3. An empty list gives -1, for which bossAt() returns null.
    const auto index = std::min(due - bossList.begin(), std::ssize(bossList) - 1);
    SceneManager* scenes = SceneManager::getInstance();
    scenes->pushScene(GameNumber::WorldBossScene, WorldBossSceneCommand::create(static_cast<int>(index)));
    // Pushed after the boss scene, so the story plays on top of it and the boss scene lies
    // beneath. Nothing is shown until both are in place.
    if (const int story = due == bossList.end() ? 0 : due->unheardStory())
        scenes->pushScene(GameNumber::Dialogue, DialogueCommand::create(story, due->bossId));
    scenes->showTopEntryScene(true);
}

void WorldBossModel::sendGetBossRewardStatus()
{
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::WorldBoss);
    if (events.empty()) return;
    const auto onReply = [event = events.front()](int code, const Json* data) {
        // The event number was copied when the request was sent. A failed answer leaves the mark
        // as it was.
        if (code == ReplyCode::Success) setRewardWaiting(event, data->getInt("isReward"));
    };
    NetworkDataHelper::sendMessage(
        "/getbossrewardstatus", {}, onReply,
        {.addUserCode = true, .zeroTimestamp = true, .addToken = true, .addTransactionId = true, .isQuestion = true});
}

// --- requests about one boss ---

void WorldBossModel::ask(const std::string& path, ValueMap parameters, GameErrorCode error,
                         std::function<void(const Json& reply)> onAnswer) const
{
    const auto send = [path, parameters = std::move(parameters)](ReplyCallback reply) {
        // A copy of the shared options, so that hiding the cover layer affects this request alone.
        NetworkData options = EventQuestionOptions;
        options.showCoverLayer = false; // it has one of its own
        // The parameters are passed on and not moved out, so sending again would carry the same
        // ones.
        NetworkDataHelper::sendMessage(path, parameters, std::move(reply), options);
    };
    sendEventRequest(send, event_, error, std::move(onAnswer));
}

void WorldBossModel::sendGetRank(int index)
{
    const WorldBossInfo* boss = bossAt(index);
    if (!boss) return;
    const auto onRank = [this, id = boss->bossId](const Json& reply) {
        // Stored before the event goes out, so a listener that reads the model finds the new rank.
        // The ranking is announced even if the boss has left the list.
        if (WorldBossInfo* listed = listedBoss(id)) listed->rank = reply.getInt("myrank");
        Events::get().dispatch("EVENT_WORLDBOSS_ONGETRANK", readRanking(reply.get("rank")));
    };
    ask("/getbossrank", {{"bossid", boss->bossId}}, GameErrorCode::WorldBossRanking, onRank);
}

void WorldBossModel::makeBossDeal(int index, const std::string& path, ValueMap parameters, Booking book, Deal deal,
                                  const NetworkData& options)
{
    const WorldBossInfo* boss = bossAt(index);
    if (!boss) return;
    // Has to come before the parameters are moved into the request. An index outside the list has
    // already ended the call without a request.
    parameters.emplace("bossid", boss->bossId);
    // Callers hand over only what to change in the boss; finding it is done here, and if it is no
    // longer listed nothing is booked. The book, send and onRefused of the deal are set here, so
    // values given by a caller would be lost.
    deal.book = [this, id = boss->bossId, book = std::move(book)](const Json& reply, Receipt&) {
        if (WorldBossInfo* listed = listedBoss(id)) book(*listed, reply);
    };
    deal.send = countsOnce(path, std::move(parameters), options);
    deal.onRefused = tellIfBeaten;
    makeEventDeal(event_, std::move(deal));
}

void WorldBossModel::sendGetAward(int index)
{
    const auto book = [](WorldBossInfo& boss, const Json&) { boss.isReward = 1; };
    const auto tell = [this, event = event_](const Receipt&) {
        Events::get().dispatch("EVENT_WORLDBOSS_ONGETAWARD");
        // Worked out over the whole list, so the mark stays while another boss still has a reward.
        // It counts on this boss having been booked already.
        setRewardWaiting(event, std::ranges::any_of(bossList, &WorldBossInfo::hasRewardWaiting));
    };
    makeBossDeal(index, "/getbossaward", {}, book, {.error = GameErrorCode::WorldBossReward, .report = tell});
}

void WorldBossModel::sendWatchAd(int index, int cdtime)
{
    const auto book = [](WorldBossInfo& boss, const Json& reply) {
        ++boss.adNum;
        // The reply carries the new length of the wait, which replaces the old one. As lastTime
        // stays, cooldown() still counts from the last attack.
        boss.cdTime = bounded::amount(reply.getInt("cdtime"));
    };
    makeBossDeal(index, "/watchbossad", {{"cdtime", cdtime}}, book,
                 {.error = GameErrorCode::WorldBossVideo, .report = announcing("EVENT_WORLDBOSS_ONWATCHAD")},
                 {.isEarned = true});
}

void WorldBossModel::sendRefreshCD(int index)
{
    const auto book = [](WorldBossInfo& boss, const Json& reply) {
        boss.curThemesId = reply.getInt("themesId");
        boss.bestScore = reply.getInt("bestScore");
        // With no length left, cooldown() reaches 0 as soon as the server time is at or past the
        // last attack.
        boss.cdTime = 0;
        // The amount comes from the reply, under the same key that the deal below names as its
        // cost.
        track(boss.bossId, bounded::amount(reply.getInt("diamonds")), Refreshed);
    };
    makeBossDeal(index, "/refreshbosscd", {}, book,
                 {.error = GameErrorCode::WorldBossRefresh,
                  .costsKey = "diamonds",
                  .report = announcing("EVENT_WORLDBOSS_ONREFRESH")});
}

// --- in the dressing room ---

void WorldBossModel::sendGetBossBestClothesSet(int bossId, int themeId)
{
    const auto onOutfit = [](const Json& reply) {
        ClothesSet outfit;
        // Without any pieces the outfit stays empty and is still announced, so whoever asked gets
        // an answer.
        if (const Json& pieces = reply.get("theme").get("collocation"); pieces.size() > 0)
            NetworkDataHelper::parseClothesSet(pieces, outfit);
        Events::get().dispatch("EVENT_WORLDBOSS_ONGETBEST", outfit);
    };
    ask("/getbossthemeattacker", {{"bossid", bossId}, {"themeid", themeId}}, GameErrorCode::WorldBossOutfit, onOutfit);
}

void WorldBossModel::sendAttackBoss(int bossId, int themeId, const ClothesSet& outfit)
{
    ValueMap parameters{{"bossid", bossId}, {"themeid", themeId}};
    outfit.printToValueMap(parameters);
    // Shared by the two callbacks below: booking fills it from the reply, and showResult() reads
    // it afterwards. The outfit is put in now, as it was when the attack was sent.
    const auto result = std::make_shared<LevelResultRecord>(LevelResultRecord{.levelId = bossId, .outfit = outfit});
    makeEventDeal(event_,
                  {.send = countsOnce("/attackboss", std::move(parameters), {.addStamina = true}),
                   .error = GameErrorCode::WorldBossAttack,
                   .onRefused = tellIfBeaten,
                   .book = [this, result](const Json& reply, Receipt& receipt) { bookAttack(reply, *result, receipt); },
                   .booksItems = true,
                   .onGranted = [result](const Receipt&) { showResult(*result); },
                   .show = Deal::Show::ByScreen});
}

void WorldBossModel::bookAttack(const Json& reply, LevelResultRecord& result, Receipt& receipt)
{
    // Stays -1 unless the reply puts a total in its place.
    result.score.total = -1;
    NetworkDataHelper::parseLevelResult(&reply, result);
    // Booking may raise the total to an earlier best one, which isn't the damage of this attack.
    LevelResultRecord booked = result;
    // Gets the copy, so that the result shown and the score kept below are those of this attack.
    handleStageClearData(ClearRoad::Played, booked);
    // Gold is added to the receipt by hand, and only when there is some, so no reward of 0 turns
    // up.
    if (result.gold > 0) receipt.rewards.push_back({ItemId::Gold, result.gold});
    // Remembered so that showBossScene() can return to this boss as long as it is still being
    // fought.
    lastAttackBossId = result.levelId;
    lastAttackScore = result.score.total;
    track(result.levelId, lastAttackScore, Attacked);
}
