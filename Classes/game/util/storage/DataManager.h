#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "framework/Singleton.h"
#include "framework/db/SqliteCell.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

class ClothesSet;
enum class DressType : int;
struct GameFriend;
struct sqlite3;

namespace engine {
class Value;
}

// The player's data on this device, in two enciphered SQLite databases of the writable folder:
//
// - "data.db", the cache, holds what this run needs of the server's save. Each launch begins it anew.
// - "local.db" lasts. It holds the logins, the settings of the device and a set of tables for every user who has logged
//   in here. Operations on a user's tables follow the app code that is stored at that moment; without one, reads find
//   nothing and writes fail.
//
// Results are 0 for success, -1 for a statement that failed, -4 for a row that isn't there and -5 for a change that
// would pass a lower limit. What a getter fills stays as it was unless it found something or has a default. Main thread
// only.
class DataManager : public Singleton<DataManager> {
public:
    static constexpr int rowMissing = -4, belowMinimum = -5;

    ~DataManager();

    // Letters and digits from the system's random source.
    static std::string generateRandomKey(unsigned long length);

    int beginDataTransaction();
    int commitDataTransaction();
    int rollbackDataTransaction();
    int beginLocalTransaction();
    int commitLocalTransaction();
    int rollbackLocalTransaction();

    // Empties the cache for a new save. Sent friend requests stay: no save brings them back.
    int clearTablesInDataDB();

    // To be called after each login, once the app code is stored. Makes the user's tables where they are missing.
    int createPersonalTablesInLocalDB();
    // "" without a stored app code.
    std::string getPersonalTableName(const std::string& name);

    // Nothing in the game calls this.
    int clearPersonalTablesInLocalDB();

    // --- Settings: texts by key, in one of three tables ---

    enum class Misc { Cache, Device, User };

    int getMiscTableValue(Misc table, const std::string& key, std::string& value);
    int getMiscTableIntValue(Misc table, const std::string& key, int& value, int defaultValue);
    int setMiscTableValue(Misc table, const std::string& key, const std::string& value);
    int setMiscTableIntValue(Misc table, const std::string& key, int value);
    int changeMiscTableIntValue(Misc table, const std::string& key, int delta, int minimum);
    int bulkSetDataMiscTable(const std::map<std::string, std::string>& values);

    // Cache
    int getDefaultSkinColor(int& skin);
    int getDefaultSkinColor();
    int setNickname(const std::string& name);

    // Device
    void getVersion(std::string& version);
    int setVersion(const std::string& version);
    int setResVersion(const std::string& version);

    // User: the dressing room
    int getRoomBackground(int& itemId);
    int setRoomBackground(int itemId);
    int getItemSortMethod(int& method);
    int setItemSortMethod(int method);
    bool isOpenGreetLayer();
    void setIsOpenGreetLayer(bool open);

    // User: levels
    int getLastTaskEntered(int& level);
    int getLastTaskEntered();
    int setLastTaskEntered(int level);
    int getLastChapterEntered();
    int getLastNormalTaskEntered(int& level);
    int setLastNormalTaskEntered(int level);
    int getLastAdvancedTaskEntered(int& level);
    int setLastAdvancedTaskEntered(int level);
    int getTaskFirstCleared(int& value);
    int setTaskFirstCleared(int value);

    // User: sound. False before anybody has logged in.
    void isBgMusicMute(bool& mute);
    int setBgMusicMute(bool mute);
    void isEffectMute(bool& mute);
    int setEffectMute(bool mute);
    void isVoiceMute(bool& mute);
    int setVoiceMute(bool mute);

    // User: what was already shown
    void isGuideFinished(const std::string& name, bool& finished);
    int setGuideFinished(const std::string& name);
    bool isBossDialogueFinished(int boss, int dialogue);
    int saveBossDialogueFinished(int boss, int dialogue);
    bool isPopupeIRateDialogByChapterId(int chapter);
    void setIRateDialogPopupedChapterId(int chapter);
    bool isShowGiftPkgPopup(int packageId);
    void setShowGiftPkgPopuped(int packageId);
    bool isPopuped(int kind, int id);
    void savePopupState(int kind, int id);

    // User: server times from which something is shown again
    int getNextRefreshFreeSpinTipsTime();
    void setNextRefreshFreeSpinTipsTime(int time);
    int getNextAdsSpinDrawPupupTime();
    void setNextAdsSpinDrawPupupTime(int time);

    // User: free values of other features
    int getLocalTabelValueForKey(const std::string& key, std::string& value);
    engine::Value getLocalTabelValueForKey(const std::string& key);
    int setLocalTabelValueForKey(const std::string& key, const engine::Value& value);

    // Nothing in the game calls these.
    int setDefaultSkinColor(int skin);
    int getNicknameEditCount(int& count);
    int increaseNicknameEditCount();
    int getNickname(std::string& name);
    int getFreeDressRoomGreeting(std::string& greeting);
    int setFreeDressRoomGreeting(const std::string& greeting);
    int getUserClothesSet(ClothesSet& outfit);
    int setUserClothesSet(const ClothesSet& outfit);
    void getResVersion(std::string& version);
    int isEmailAccountValidated(const std::string& address, bool& validated);
    int setEmailAccountValidated(const std::string& address);
    int getQueenRoomGuideFlag();
    int setQueenRoomGuideFlag();
    bool isShowChapterRightMenu();
    void setIsShowChapterRightMenu(bool show);

    // --- Logins ---

    int getLoginInfoTableValue(const std::string& key, std::string& value);
    int setLoginInfoTableValue(const std::string& key, const std::string& value);
    // 1 device account, 2 the maker's account, 3 social network or channel, 4 Apple account.
    int getLoginAccountType(int& type);
    int setLoginAccountType(int type);
    int isUserLoggedOut(bool& loggedOut);
    int setUserLoggedOut(bool loggedOut);
    int getFormalPreToken(int& token);
    int setFormalPreToken(int token);
    int getFormalAppCode(int& code);
    int setFormalAppCode(int code);
    int getFormalAppPassword(std::string& password);
    int setFormalAppPassword(const std::string& password);
    int getFormalToken(std::string& token);
    int setFormalToken(const std::string& token);

    // Accounts linked to the stored app code, one of each type: 1 the maker's, 2 social network or channel, 3 Apple.
    int insertFormalUserAccountInfo(int accountType, const std::string& id, const std::string& info);
    int getFormalUserAccountInfo(int accountType, std::string& id, std::string& info);
    // The maker's account. Without one the password is empty and the activation 0.
    int getOrvelAccountInfo(std::string& id, std::string& password, int& activation);
    // The accounts of this type of every app code; all accounts for a type of 0 or less.
    int clearFormalUserAccountInfo(int accountType);

    // Nothing in the game calls this.
    int removeFormalUserLoginInfo();

    // --- Level results ---

    int saveTaskBestSet(int level, int score, const std::string& rank, const ClothesSet& outfit);
    struct LevelRecord {
        int level = 0, score = 0;
        std::string rank;
        std::string outfit; // its text form
    };
    int bulkSaveTaskBestSet(const std::vector<LevelRecord>& records);
    int getTaskBestScoreAndRank(int level, int& score, std::string& rank);
    int getTaskBestSet(int level, ClothesSet& outfit);
    int saveTaskLastSet(int level, const ClothesSet& outfit);
    int getTaskLastSet(int level, ClothesSet& outfit);

    // Scope: 0 all levels, 1 those of the story, 2 those of advanced chapters.
    int getTotalTaskFinished(int scope, int& count);
    // Ranks "A" and "S" only.
    int getTotalTaskFinishedWithRankNoLessThan(int scope, const std::string& rank, int& count);

    int insertOnetimeRewardReadyTask(int level);
    int removeOnetimeRewardReadyTask(int level);
    int bulkInsertOnetimeRewardReadyTask(const std::vector<int>& levels);
    int getOnetimeRewardReadyTaskListInChapter(int chapter, std::vector<int>& levels);
    bool isOnetimeRewardReady(int level);

    // Side levels that were played with any result: 1 of the story, 2 of advanced chapters, else all.
    // Nothing in the game calls this.
    int getTotalSideTaskFinished(int chapterKind, int& count);

    // --- Marks of the user's clothes ---

    int getItemNewTag(int itemId, int& mark);
    int setItemNewTag(int itemId, int mark);
    bool isNewTagItem(int itemId);
    int setIsNewTagItem(int itemId, bool isNew);
    // In which order the clothes were first gained: 1, 2, 3 ... A number never changes; 0 is none.
    int getItemDBIndex(int itemId);
    // Gives an item its number if it has none yet.
    int setItemDBIndex(int itemId);

    // Nothing in the game calls this.
    int getNewTagItemList(std::vector<int>& itemIds);

    // --- Achievements and outfits whose completion was shown ---

    int addAchievementFlagByAchievementId(int achievementId);
    int getAchievementFlags(std::vector<int>& achievementIds);
    int addShowedOutfit(int outfitId);
    int getShowedOutfit(std::vector<int>& outfitIds);

    // --- Item counts, never above an item's limit. ItemDataManager holds what the player really has ---

    int getItemCount(int itemId, int& count);
    int getItemCount(int itemId);
    int setItemCount(int itemId, int count);
    // -5, and nothing written, for a count that would fall below 0.
    int changeItemCount(int itemId, int delta);

    int setMaxStamina(int count);
    // These change what the player really has. Stamina stops at 0, and at its maximum unless it may pass it.
    int changeStamina(int delta, bool overMaximum);

    // Owned clothes and recipes of a category, which bears the name of its first type; of all for DressType::None. The
    // default dress, top and bottom are listed but not counted.
    int getClosetItemCount(DressType category, int& count);
    int getRecipeList(DressType category, std::vector<int>& itemIds);

    // Nothing in the game calls these.
    int getGold(int& count) { return getItemCount(ItemId::Gold, count); }
    int setGold(int count) { return setItemCount(ItemId::Gold, count); }
    int changeGold(int delta) { return changeItemCount(ItemId::Gold, delta); }
    int getDiamond(int& count) { return getItemCount(ItemId::Diamonds, count); }
    int setDiamond(int count) { return setItemCount(ItemId::Diamonds, count); }
    int changeDiamond(int delta) { return changeItemCount(ItemId::Diamonds, delta); }
    int getStamina(int& count) { return getItemCount(ItemId::Stamina, count); }
    int setStamina(int count) { return setItemCount(ItemId::Stamina, count); }
    int getMaxStamina(int& count) { return getItemCount(ItemId::MaxStamina, count); }
    int getExperience(int& count) { return getItemCount(ItemId::Experience, count); }
    int setExperience(int count) { return setItemCount(ItemId::Experience, count); }
    int changeExperience(int delta) { return changeItemCount(ItemId::Experience, delta); }
    int getCharacterLevel(int& level) { return getItemCount(ItemId::PlayerLevel, level); }
    int setCharacterLevel(int level) { return setItemCount(ItemId::PlayerLevel, level); }
    int getContestTicket(int& count) { return getItemCount(ItemId::ContestTickets, count); }
    int setContestTicket(int count) { return setItemCount(ItemId::ContestTickets, count); }
    int changeContestTicket(int delta) { return changeItemCount(ItemId::ContestTickets, delta); }
    int changeMaxStamina(int delta);
    int getClosetTotalItemCount(int& count);
    int getClosetItemList(DressType category, std::vector<int>& itemIds);
    int getRecipeTotalCount(int& count);
    // Pairs of item and count.
    int bulkInsertItem(const std::vector<std::pair<int, int>>& items);
    // Those that the player has never used.
    int getNewRecipeCount(DressType category, int& count);
    // By the finer categories of the dressing room, with the new mark of each.
    int getScrollItemList(DressType category, std::vector<int>& itemIds, std::vector<int>& newMarks);
    // Copies the clothes' table into "local_dress_table", for questions in SQL. Once, unless it shall do it again.
    int importDressInfoIntoLocalDB(bool again);

    // --- Friends: copies of the server's lists in one of the tables "friend_table", "recomm_friend_table" and
    // "search_friend_table" ---

    int getAutoSendStaminaSetting(int& value);
    int setAutoSendStaminaSetting(int value);

    int bulkInsertFriend(const std::string& table, const std::vector<GameFriend>& friends);
    int getFriend(const std::string& table, int code, GameFriend& player);
    // Type: 1 game friends, 2 all other kinds, else everybody. A status below 1 counts as 1.
    int getFriendList(int type, int status, std::vector<GameFriend>& friends);

    int bulkInsertRequestedFriend(const std::vector<int>& codes);

    // Nothing in the game calls these.
    int getFriendFetchTime(int type, int& time);
    int setFriendFetchTime(int type, int time);
    int insertFriend(const GameFriend& player);
    int removeFriend(int code);
    int getFriendClothesSet(const std::string& table, int code, ClothesSet& outfit);
    int getFriendCount(int type, int status, int& count);
    int getFullFriendList(const std::string& table, std::vector<GameFriend>& friends);
    int clearRecommendedFriendTable();
    int clearSearchFriendTable();
    int insertRequestedFriend(int code);
    int isFriendRequested(int code, bool& requested);
    int removeAcceptedFriendInRequestedTable(const std::vector<GameFriend>& friends);
    // Of this type and status; a status of 0 means any, both 0 everybody.
    int bulkRemoveFriend(int type, int status);
    int updateFriendStatus(int code, int status);
    int updateFriendStaminaCooldown(int code, int cooldown, int systemTime);

    // --- Contests ---

    // Status: 0 nothing, 1 a draft, 2 entered.
    int setContestCommitInfo(int contestId, int status, const ClothesSet& outfit);
    int getContestCommitInfo(int contestId, int& status, ClothesSet& outfit);
    int getContestStatus(int contestId);

    // By the server's clock; 0 for never.
    int setContestReddotRefreshTime(int contestId);
    int getContestReddotRefreshTime(int contestId);

    int getVoteContest(int& contestId);
    int setVoteContest(int contestId);
    int getVoteContestTimes(int& times);
    int setVoteContestTimes(int times);
    int increaseVoteContestTimes(int delta);
    int isContestEntered(int contestId, int& entered);
    int setContestEntered(int contestId);

    // Nothing in the game calls these.

    // Forgets the entered ones; drafts stay.
    int clearContestCommitInfoTable();
    int insertUsedDressInContest(const std::vector<int>& itemIds);
    int isDressUsedInContest(int itemId, bool& used);

private:
    struct Closer {
        void operator()(sqlite3* db) const;
    };
    using Database = std::unique_ptr<sqlite3, Closer>;
    using Names = std::vector<std::string>;

    friend Singleton;
    DataManager();
    static Database open(const std::string& folder, const std::string& name, const std::string& key);
    static void setAside(const std::string& folder, const std::string& name);

    int createDataDBTables();
    int createFormalLoginInfoTablesInLocalDB();
    int insertInitDataInLocalDB();

    // Any step that fails undoes them all.
    int inLocalTransaction(const std::function<int()>& steps);

    // The wanted columns of the rows whose key has this value. A table without a name has no rows.
    static int select(const Database& db, const std::string& table, const std::string& keyColumn, const SqliteCell& key,
                      const Names& columns, SqliteCells& cells);
    static int exists(const Database& db, const std::string& table, const std::string& keyColumn, const SqliteCell& key,
                      bool& found);
    static int countRows(const Database& db, const std::string& table, const std::string& condition, int& count);
    int listItems(const std::string& condition, std::vector<int>& itemIds);
    static int readOutfit(const Database& db, const std::string& table, int level, ClothesSet& outfit);
    // Appends the columns' numbers, row after row.
    int readUserRows(const std::string& table, const Names& columns, std::vector<int>& values);
    int loadClothesMarks();

    const Database& database(Misc table) const;
    std::string tableName(Misc table);
    bool hasUserSetting(const std::string& key);
    int userSetting(const std::string& key, int defaultValue);
    int getLoginInfoNumber(const std::string& key, int& value);

    // What has been read of the present user is kept: a save asks for the marks of every piece of clothing.
    void forgetUser();

    Database data_;
    Database local_;
    std::optional<int> appCode_;
    struct ClothesMarks {
        std::set<int> newItems;
        std::unordered_map<int, int> numbers;
    };
    std::optional<ClothesMarks> marks_;
};
