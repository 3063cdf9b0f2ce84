/*
 * Stores small settings as key and text rows in three tables: Cache in the data database, Device
 * and User in the local one, the last with a table for each app code. The named getters and
 * setters add only a key and a default to getMiscTableValue, setMiscTableValue and their number
 * forms. Yes-or-no settings come in two kinds: some store 1 or 0, while "already shown" flags
 * count as set as soon as their row exists. A getter and its setter must therefore use exactly the
 * same key and table.
 */
#include "Classes/game/util/storage/DataManager.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "config/Settings.h"
#include "engine/data/Value.h"
#include "framework/db/ZvSqliteUtils.h"

#include <cstdlib>

namespace {

// Builds keys such as "BossDialogue_3_2". The underscore between the numbers keeps 1 and 12 apart
// from 11 and 2, which would otherwise both end in 112.
std::string numbered(const char* name, int first, int second)
{
    return name + std::to_string(first) + "_" + std::to_string(second);
}

} // namespace

// --- Texts by key ---

const DataManager::Database& DataManager::database(Misc table) const { return table == Misc::Cache ? data_ : local_; }

std::string DataManager::tableName(Misc table)
{
    switch (table) {
    case Misc::Cache:
        return "data_misc_table";
    case Misc::Device:
        return "global_misc_table";
    case Misc::User:
        break;
    }
    // This name depends on the stored app code and is empty when the code can't be read.
    return getPersonalTableName("local_misc_table");
}

int DataManager::getMiscTableValue(Misc table, const std::string& key, std::string& value)
{
    SqliteCells cells;
    const int result = select(database(table), tableName(table), "key", key, {"value"}, cells);
    if (result == 0) value = cells[0].asString();
    return result;
}

// A missing row counts as success and gives the default. On another error value is left alone and
// the error is returned, so callers that ignore the result should set value beforehand.
int DataManager::getMiscTableIntValue(Misc table, const std::string& key, int& value, int defaultValue)
{
    std::string text;
    const int result = getMiscTableValue(table, key, text);
    if (result == 0) value = std::atoi(text.c_str());
    if (result == rowMissing) value = defaultValue;
    return result == rowMissing ? 0 : result;
}

int DataManager::setMiscTableValue(Misc table, const std::string& key, const std::string& value)
{
    return ZvSqliteUtils::insertRecord(database(table).get(), tableName(table), {key, value});
}

int DataManager::setMiscTableIntValue(Misc table, const std::string& key, int value)
{
    return setMiscTableValue(table, key, std::to_string(value));
}

// Reads, adds and writes back, starting from 0 when there is no row. With 3 stored, delta -1 and
// minimum 0, it writes 2; with 0 stored it returns belowMinimum and writes nothing.
int DataManager::changeMiscTableIntValue(Misc table, const std::string& key, int delta, int minimum)
{
    int value = 0;
    if (const int result = getMiscTableIntValue(table, key, value, 0); result != 0) return result;
    if (value + delta < minimum) return belowMinimum;
    return setMiscTableIntValue(table, key, value + delta);
}

int DataManager::bulkSetDataMiscTable(const std::map<std::string, std::string>& values)
{
    SqliteCells cells;
    // Rows are laid end to end, so two entries become key, value, key, value, and the 2 passed
    // below tells where each row ends.
    for (const auto& [key, value] : values) cells.insert(cells.end(), {key, value});
    return ZvSqliteUtils::bulkInsertRecord(data_.get(), "data_misc_table", 2, cells);
}

// Only the row's presence counts, not its text; a failed read also gives false.
bool DataManager::hasUserSetting(const std::string& key)
{
    std::string value;
    return getMiscTableValue(Misc::User, key, value) == 0;
}

// Here the default covers both a missing row and a failed read, since value starts with it.
int DataManager::userSetting(const std::string& key, int defaultValue)
{
    int value = defaultValue;
    getMiscTableIntValue(Misc::User, key, value, defaultValue);
    return value;
}

// --- Cache ---

int DataManager::getDefaultSkinColor(int& skin) { return getMiscTableIntValue(Misc::Cache, "skin", skin, 1); }

int DataManager::getDefaultSkinColor()
{
    // With no row the skin is 1; 0 comes back only when the read fails.
    int skin = 0;
    getDefaultSkinColor(skin);
    return skin;
}

int DataManager::setDefaultSkinColor(int skin) { return setMiscTableIntValue(Misc::Cache, "skin", skin); }

int DataManager::getNicknameEditCount(int& count) { return getMiscTableIntValue(Misc::Cache, "nick_count", count, 0); }

int DataManager::increaseNicknameEditCount() { return changeMiscTableIntValue(Misc::Cache, "nick_count", 1, 0); }
int DataManager::getNickname(std::string& name) { return getMiscTableValue(Misc::Cache, "nickname", name); }
int DataManager::setNickname(const std::string& name) { return setMiscTableValue(Misc::Cache, "nickname", name); }

int DataManager::getFreeDressRoomGreeting(std::string& greeting)
{
    return getMiscTableValue(Misc::Cache, "greeting", greeting);
}

int DataManager::setFreeDressRoomGreeting(const std::string& greeting)
{
    return setMiscTableValue(Misc::Cache, "greeting", greeting);
}

// The outfit is rebuilt from the text that print() gave in setUserClothesSet, so the two formats
// must stay in step. On failure the caller's outfit is unchanged.
int DataManager::getUserClothesSet(ClothesSet& outfit)
{
    std::string text;
    const int result = getMiscTableValue(Misc::Cache, "user_set", text);
    if (result == 0) outfit = ClothesSet(text);
    return result;
}

int DataManager::setUserClothesSet(const ClothesSet& outfit)
{
    return setMiscTableValue(Misc::Cache, "user_set", outfit.print());
}

// --- Device ---

void DataManager::getVersion(std::string& version)
{
    // The result is ignored because the check below looks at the text itself: a string that is
    // still empty gets the version from the application's settings.
    getMiscTableValue(Misc::Device, "version_name", version);
    if (version.empty()) version = settings().application.version;
}

int DataManager::setVersion(const std::string& version)
{
    return setMiscTableValue(Misc::Device, "version_name", version);
}

void DataManager::getResVersion(std::string& version)
{
    // Unlike getVersion, this goes by the result: a failed read of either kind gives "10000", even
    // over text the caller passed in.
    if (getMiscTableValue(Misc::Device, "res_ver", version) != 0) version = "10000";
}

int DataManager::setResVersion(const std::string& version)
{
    return setMiscTableValue(Misc::Device, "res_ver", version);
}

// The address itself is the key and only its row's presence is checked, so the word stored by
// setEmailAccountValidated is never compared. These rows share the table with "version_name" and
// "res_ver".
int DataManager::isEmailAccountValidated(const std::string& address, bool& validated)
{
    return exists(local_, tableName(Misc::Device), "key", address, validated);
}

int DataManager::setEmailAccountValidated(const std::string& address)
{
    return setMiscTableValue(Misc::Device, address, "validated");
}

// --- User: the dressing room ---

int DataManager::getRoomBackground(int& itemId)
{
    return getMiscTableIntValue(Misc::User, "background", itemId, 2000001);
}

int DataManager::setRoomBackground(int itemId) { return setMiscTableIntValue(Misc::User, "background", itemId); }
// The default of 1 matches the row that insertInitDataInLocalDB writes for a new user.
int DataManager::getItemSortMethod(int& method) { return getMiscTableIntValue(Misc::User, "sort_method", method, 1); }
int DataManager::setItemSortMethod(int method) { return setMiscTableIntValue(Misc::User, "sort_method", method); }
bool DataManager::isOpenGreetLayer() { return userSetting("opengreetlayer", 1) == 1; }
void DataManager::setIsOpenGreetLayer(bool open) { setMiscTableIntValue(Misc::User, "opengreetlayer", open); }

// --- User: levels ---

int DataManager::getLastTaskEntered(int& level) { return getMiscTableIntValue(Misc::User, "game_entered", level, -1); }

// With no row the level is -1, from the other overload; 101 is left only when the read fails.
int DataManager::getLastTaskEntered()
{
    int level = 101;
    getLastTaskEntered(level);
    return level;
}

int DataManager::setLastTaskEntered(int level) { return setMiscTableIntValue(Misc::User, "game_entered", level); }

int DataManager::getLastChapterEntered()
{
    const int level = getLastTaskEntered();
    // The chapter is the level without its last two digits: 305 gives 3. A level of -1, for none
    // entered yet, gives chapter 1.
    return level > 0 ? level / 100 : 1;
}

// This and the advanced level below keep their own rows beside "game_entered", so setting one
// doesn't move the others; -1 means none yet.
int DataManager::getLastNormalTaskEntered(int& level)
{
    return getMiscTableIntValue(Misc::User, "normal_game_entered", level, -1);
}

int DataManager::setLastNormalTaskEntered(int level)
{
    return setMiscTableIntValue(Misc::User, "normal_game_entered", level);
}

int DataManager::getLastAdvancedTaskEntered(int& level)
{
    return getMiscTableIntValue(Misc::User, "advanced_game_entered", level, -1);
}

int DataManager::setLastAdvancedTaskEntered(int level)
{
    return setMiscTableIntValue(Misc::User, "advanced_game_entered", level);
}

int DataManager::getTaskFirstCleared(int& value)
{
    return getMiscTableIntValue(Misc::User, "game_first_clear", value, 0);
}

int DataManager::setTaskFirstCleared(int value) { return setMiscTableIntValue(Misc::User, "game_first_clear", value); }

// --- User: sound ---

void DataManager::isBgMusicMute(bool& mute) { mute = userSetting("bgm_mute", 0) == 1; }
// The bool is stored as 1 or 0. The getters of the three sound settings test for exactly 1, so
// sound is on when there is no row or the read fails.
int DataManager::setBgMusicMute(bool mute) { return setMiscTableIntValue(Misc::User, "bgm_mute", mute); }
void DataManager::isEffectMute(bool& mute) { mute = userSetting("effect_mute", 0) == 1; }
int DataManager::setEffectMute(bool mute) { return setMiscTableIntValue(Misc::User, "effect_mute", mute); }
void DataManager::isVoiceMute(bool& mute) { mute = userSetting("voice_mute", 0) == 1; }
int DataManager::setVoiceMute(bool mute) { return setMiscTableIntValue(Misc::User, "voice_mute", mute); }

// --- User: what was already shown ---

int DataManager::getQueenRoomGuideFlag()
{
    std::string value;
    // The result code is the answer: 0 when the flag was set, rowMissing when it wasn't. The text
    // is dropped.
    return getMiscTableValue(Misc::User, "queenroom", value);
}

int DataManager::setQueenRoomGuideFlag() { return setMiscTableValue(Misc::User, "queenroom", "1"); }

// The row's presence means finished, and "guide_" keeps guide names apart from other keys in the
// table.
void DataManager::isGuideFinished(const std::string& name, bool& finished)
{
    finished = hasUserSetting("guide_" + name);
}
int DataManager::setGuideFinished(const std::string& name)
{
    return setMiscTableValue(Misc::User, "guide_" + name, "1");
}

bool DataManager::isBossDialogueFinished(int boss, int dialogue)
{
    return hasUserSetting(numbered("BossDialogue_", boss, dialogue));
}

int DataManager::saveBossDialogueFinished(int boss, int dialogue)
{
    return setMiscTableValue(Misc::User, numbered("BossDialogue_", boss, dialogue), "1");
}

// One row for each chapter marks that the dialog was shown; it is false until
// setIRateDialogPopupedChapterId has written it.
bool DataManager::isPopupeIRateDialogByChapterId(int chapter)
{
    return hasUserSetting("IRateDialog_" + std::to_string(chapter));
}

void DataManager::setIRateDialogPopupedChapterId(int chapter)
{
    setMiscTableValue(Misc::User, "IRateDialog_" + std::to_string(chapter), "1");
}

bool DataManager::isShowGiftPkgPopup(int packageId)
{
    return hasUserSetting("Gift_Pkg_Show_Popup_" + std::to_string(packageId));
}

void DataManager::setShowGiftPkgPopuped(int packageId)
{
    setMiscTableValue(Misc::User, "Gift_Pkg_Show_Popup_" + std::to_string(packageId), "1");
}

// Kind and id together make the key, so the same id can be marked separately under two kinds.
bool DataManager::isPopuped(int kind, int id) { return hasUserSetting(numbered("Show_Popup_State_", kind, id)); }

void DataManager::savePopupState(int kind, int id)
{
    setMiscTableValue(Misc::User, numbered("Show_Popup_State_", kind, id), "1");
}

// The menu shows by default: with no row or a failed read the setting is 1, and only another
// stored number hides it.
bool DataManager::isShowChapterRightMenu() { return userSetting("IsShowChapterRightMenu", 1) == 1; }
void DataManager::setIsShowChapterRightMenu(bool show)
{
    setMiscTableIntValue(Misc::User, "IsShowChapterRightMenu", show);
}

// --- User: server times ---

int DataManager::getNextRefreshFreeSpinTipsTime() { return userSetting("RefreshFreeSpinTipsTime", 0); }

void DataManager::setNextRefreshFreeSpinTipsTime(int time)
{
    setMiscTableIntValue(Misc::User, "RefreshFreeSpinTipsTime", time);
}

// The key must stay the one its setter uses; 0 means no time was saved yet or the read failed.
int DataManager::getNextAdsSpinDrawPupupTime() { return userSetting("Last_Ads_Popup_Time", 0); }

void DataManager::setNextAdsSpinDrawPupupTime(int time)
{
    setMiscTableIntValue(Misc::User, "Last_Ads_Popup_Time", time);
}

// --- User: free values ---

int DataManager::getLocalTabelValueForKey(const std::string& key, std::string& value)
{
    // The prefix keeps freely chosen keys from hitting fixed ones: "bgm_mute" is stored as
    // "localMisc_bgm_mute" and leaves the sound setting alone.
    return getMiscTableValue(Misc::User, "localMisc_" + key, value);
}

engine::Value DataManager::getLocalTabelValueForKey(const std::string& key)
{
    std::string value;
    // The result is dropped, so a missing key and an empty text look the same to the caller. Use
    // the overload with a result code to tell them apart.
    getLocalTabelValueForKey(key, value);
    return value;
}

int DataManager::setLocalTabelValueForKey(const std::string& key, const engine::Value& value)
{
    // Values are stored as text, so their type is not kept: a number comes back as a Value made
    // from a string.
    return setMiscTableValue(Misc::User, "localMisc_" + key, value.asText());
}
