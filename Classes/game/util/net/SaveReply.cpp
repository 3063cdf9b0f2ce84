/*
 * Brings a whole save from the server into the game, first into the database cache and then into
 * the models in memory. parseSaveInHttpResponse checks that the four required members are objects,
 * has writeCache replace the cache in one transaction, and only then lets readAll run the readers.
 * Because of this order, readers may use the required members without a check, and a save that is
 * refused leaves the models unchanged. The helpers at the top turn member names, waits and lists
 * into numbers for all readers.
 */
#include "Classes/game/util/net/SaveReply.h"

#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/ConfigTable.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"

#include <string_view>
#include <unordered_map>

using namespace engine;

namespace save {

int idOf(const Json& member) { return leadingInt(member.name()); }

int timeAfter(int seconds)
{
    // Counts from the moment the answer was given, not from now: with server time 1000, an answer
    // 40 seconds old and a wait of 300, the end is 1260. The sum is made in 64 bits, so it can't
    // overflow before it is bounded. Negative seconds give a moment before the answer.
    return bounded::time(int64_t{ScheduleManager::getServerTime()} - Attempts::ageOfAnswer() + seconds);
}

std::vector<int> integers(const Json& list)
{
    std::vector<int> numbers;
    for (const Json& number : list) numbers.push_back(number.asInt());
    return numbers;
}

// --- the player ---

void readSummary(const Json& save)
{
    // There is no check for null, since parseSaveInHttpResponse turns away a save without a
    // summary.
    const Json& summary = *save.find("summary");
    GameManager& game = *GameManager::getInstance();
    game.playerData.name = summary.getText("name");
    game.playerData.frameId = summary.getInt("frame_id");
    game.summaryData.nicknameEditCount = bounded::amount(summary.getInt("edit_cnt"));
    game.summaryData.setCountryCode(summary.getText("country_code", "NONE"));
    game.summaryData.friendCount = bounded::amount(summary.getInt("friend_cnt"));
    game.summaryData.gradeFlag = summary.getInt("grade_flag");
    game.robotFriendAdded = summary.getInt("npc_added") == 1;
    game.dressRecommendFlag = summary.getInt("dress_recommend_flg") == 1;
    game.setCreateTime(bounded::time(summary.getInt("create_time")));
    GuideModel::getInstance()->guideIndex = summary.getInt("stage_id");
    // This flag, the treasure hunts and the age stand in the save itself, not in its summary.
    game.summaryData.iapFlag = save.getInt("flag_iap");
    game.summaryData.treasureHuntTimes = bounded::amount(save.getInt("treasure_hunt_times"));
    game.playerAge = save.getInt("age");

    ItemDataManager& items = *ItemDataManager::getInstance();
    items.setItemCountById(ItemId::Gold, summary.getInt("gold"));
    items.setItemCountById(ItemId::Diamonds, summary.getInt("diamond"));
    items.setItemCountById(ItemId::Experience, summary.getInt("exp"));
    items.setItemCountById(ItemId::PlayerLevel, bounded::amount(summary.getInt("level", 1)));
    items.setItemCountById(ItemId::Stamina, summary.getInt("stamina"));
    items.setMaxStamina(bounded::amount(summary.getInt("stamina_max", 30)));
    // The reply names the seconds left, but the schedule takes the start of the running period. If
    // a period lasted 300 seconds and 120 were left, it began 180 seconds before the answer, hence
    // wait minus period. With no wait, the time of the answer itself is set.
    const int wait = bounded::amount(summary.getInt("stamina_cd"));
    ScheduleManager::getInstance()->setStaminaTime(timeAfter(wait > 0 ? wait - ScheduleManager::StaminaPeriod : 0));
}

void readAccount(const Json& save)
{
    const Json& account = *save.find("account");
    PlayerData& player = GameManager::getInstance()->playerData;
    player.accountId = account.getText("vq");
    player.fbId = account.getText("fb");
    player.fbName = account.getText("fb_name");

    // What this device remembers of linked accounts follows the server.
    DataManager& data = *DataManager::getInstance();
    // Only the account that the player did not log in with is adjusted, and only if the server
    // knows one.
    const LoginType login = storedLoginType();
    std::string id, info;
    if (login == MakerLogin && !player.fbId.empty()) {
        // 0 means an account was found on the device. It is dropped if it isn't the one linked on
        // the server; nothing is stored in its place.
        if (data.getFormalUserAccountInfo(SocialAccount, id, info) == 0 && id != player.fbId)
            data.clearFormalUserAccountInfo(SocialAccount);
    } else if (login == SocialLogin && !player.accountId.empty()) {
        // Here a missing account is stored as well as a different one replaced, with an empty text
        // for its info.
        if (data.getFormalUserAccountInfo(MakerAccount, id, info) != 0 || id != player.accountId)
            data.insertFormalUserAccountInfo(MakerAccount, player.accountId, "");
    }
}

void readLevels(const Json& save)
{
    forEachId(save.get("scr"), [](int level, const Json& result) {
        // A level whose best result is F hasn't been passed and doesn't move the player's
        // progress.
        if (Scorer::levelToRank(result.getInt("level")) != ScoreRank::F)
            GameManager::getInstance()->setMaxMainTask(level);
    });
}

void readAll(const Json& save)
{
    constexpr void (*Readers[])(const Json&) = {
        readSummary,   readAccount,      readLevels,  readItems,    readProfile,      readOutfits,
        readTasks,     readAchievements, readFriends, readContests, readDraws,        readPasses,
        readPurchases, readEvents,       readGoals,   readLookbook, readTimedRewards,
    };
    for (const auto read : Readers) read(save);
}

} // namespace save

namespace {

// What screens look up in the cache of this run: best results, rewards that wait, contest entries. All or nothing.
bool writeCache(const Json& save)
{
    DataManager& data = *DataManager::getInstance();
    // The old tables are cleared inside the transaction, so a failure further down brings the old
    // cache back with the rollback.
    data.beginDataTransaction();
    // DataManager reports success with 0. As &= doesn't cut short, later writes are still tried
    // after one has failed; the single check at the end decides about all of them.
    bool written = data.clearTablesInDataDB() == 0;

    // The wait is stored as a length, together with the uptime at which it was written, since a
    // length alone wouldn't tell how much of it has passed.
    if (const Json* passes = save.find("sd_status"))
        written &= data.bulkSetDataMiscTable(
                       {{"free_pass_cd", std::to_string(bounded::amount(passes->getInt("cd")))},
                        {"free_pass_system_time", std::to_string(Clock::uptime())},
                        {"free_pass_period", std::to_string(bounded::amount(passes->getInt("period")))}}) == 0;

    const std::vector<int> rewards = save::integers(save.get("otstages"));
    if (!rewards.empty()) written &= data.bulkInsertOnetimeRewardReadyTask(rewards) == 0;

    // Outfits are kept apart from the results and share only the level's name, so an index spares
    // a search through all of them for each result. Its keys and pointers lead into the save,
    // which has to outlive it.
    std::unordered_map<std::string_view, const Json*> outfits;
    for (const Json& outfit : save.get("di_record")) outfits.emplace(outfit.name(), &outfit);
    std::vector<DataManager::LevelRecord> records;
    for (const Json& result : *save.find("scr")) {
        ClothesSet outfit;
        // A result without a recorded outfit is stored with a freshly made set. Unlike
        // readLevels(), this keeps results of rank F too.
        if (const auto worn = outfits.find(result.name()); worn != outfits.end())
            NetworkDataHelper::parseClothesSet(*worn->second, outfit);
        records.push_back({save::idOf(result), result.getInt("score"),
                           Scorer::rankToString(Scorer::levelToRank(result.getInt("level"))), outfit.print()});
    }
    written &= data.bulkSaveTaskBestSet(records) == 0;

    constexpr int Entered = 2;
    save::forEachId(save.get("com_enroll_info"), [&](int contest, const Json& worn) {
        ClothesSet outfit;
        NetworkDataHelper::parseClothesSet(worn, outfit);
        written &= data.setContestCommitInfo(contest, Entered, outfit) == 0;
    });

    // A commit that fails is handled like a failed write.
    if (written && data.commitDataTransaction() == 0) return true;
    data.rollbackDataTransaction();
    Log::write(Log::Error, "save", "the cache of this run can't be written");
    return false;
}

} // namespace

bool NetworkDataHelper::parseSaveInHttpResponse(const Json* save)
{
    // A member of another kind than Object counts as missing, as does everything if there is no
    // save at all. The first one that fails ends the check.
    for (const char* member : {"summary", "scr", "account", "items"}) {
        const Json* found = save ? save->find(member) : nullptr;
        if (found && found->kind() == Json::Kind::Object) continue;
        Log::print(Log::Error, "save", "%s is missing", member);
        return false;
    }
    // The cache comes before the models: if it can't be written, the game keeps its state in
    // memory. Readers such as readItems() also ask DataManager, and by then the transaction is
    // over.
    if (!writeCache(*save)) return false;

    getInstance()->m_treasureRefreshState = TreasureRefresh::Idle; // a log-out drops the reply
    save::readAll(*save);
    return true;
}
