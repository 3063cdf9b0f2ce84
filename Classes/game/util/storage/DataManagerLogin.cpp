/*
 * Keeps the device's sign-in data in two tables of the local database: rows of key and text, such
 * as the token and the app code, and account rows filed by app code and account type. The plain
 * getters and setters meet in getLoginInfoTableValue and setLoginInfoTableValue, where numbers
 * travel as text. Account rows are saved and read under the code from getFormalAppCode, so an app
 * code has to be stored first. A result of 0 means success.
 */
#include "Classes/game/util/storage/DataManager.h"

#include "framework/db/ZvSqliteUtils.h"

#include <algorithm>
#include <cstdlib>

namespace {

const std::string loginTable = "formal_login_info_table", accountTable = "formal_login_account_table";
const char* const server = "1"; // one set of logins for each device

} // namespace

int DataManager::getLoginInfoTableValue(const std::string& key, std::string& value)
{
    SqliteCells cells;
    const int result = ZvSqliteUtils::getRecord(local_.get(), loginTable, {"login_info_key", "server_id"},
                                                {key, server}, {"login_info_value"}, cells);
    // The caller's value changes only on success, so a default set before the call survives a
    // missing row.
    if (result == 0) value = cells[0].asString();
    return result;
}

int DataManager::setLoginInfoTableValue(const std::string& key, const std::string& value)
{
    // A new app code means another user, so forgetUser runs first, and it has run even when the
    // insert then fails.
    if (key == "app_code") forgetUser();
    return ZvSqliteUtils::insertRecord(local_.get(), loginTable, {key, server, value});
}

// Text that is no number reads as 0 through atoi; on a failed read, value keeps what the caller
// put there.
int DataManager::getLoginInfoNumber(const std::string& key, int& value)
{
    std::string text;
    const int result = getLoginInfoTableValue(key, text);
    if (result == 0) value = std::atoi(text.c_str());
    return result;
}

int DataManager::getLoginAccountType(int& type) { return getLoginInfoNumber("login_type", type); }
int DataManager::setLoginAccountType(int type) { return setLoginInfoTableValue("login_type", std::to_string(type)); }

int DataManager::isUserLoggedOut(bool& loggedOut)
{
    std::string value;
    const int result = getLoginInfoTableValue("logged_out", value);
    // This is set whatever the result: a missing row or a failed read leaves the text empty and so
    // gives false.
    loggedOut = value == "1";
    return result;
}

int DataManager::setUserLoggedOut(bool loggedOut)
{
    return setLoginInfoTableValue("logged_out", loggedOut ? "1" : "0");
}
int DataManager::getFormalPreToken(int& token) { return getLoginInfoNumber("pre_token", token); }
int DataManager::setFormalPreToken(int token) { return setLoginInfoTableValue("pre_token", std::to_string(token)); }

int DataManager::getFormalAppCode(int& code)
{
    // The code is read from the table once and then answered from appCode_. A failed read stores
    // nothing, so the next call tries again.
    if (!appCode_) {
        int stored = 0;
        if (const int result = getLoginInfoNumber("app_code", stored); result != 0) return result;
        appCode_ = stored;
    }
    code = *appCode_;
    return 0;
}

int DataManager::setFormalAppCode(int code) { return setLoginInfoTableValue("app_code", std::to_string(code)); }

int DataManager::getFormalAppPassword(std::string& password)
{
    return getLoginInfoTableValue("app_password", password);
}

int DataManager::setFormalAppPassword(const std::string& password)
{
    return setLoginInfoTableValue("app_password", password);
}

int DataManager::getFormalToken(std::string& token) { return getLoginInfoTableValue("token", token); }
int DataManager::setFormalToken(const std::string& token) { return setLoginInfoTableValue("token", token); }

int DataManager::insertFormalUserAccountInfo(int accountType, const std::string& id, const std::string& info)
{
    int code = 0;
    // Each failure to read the code becomes -1 here, while getFormalUserAccountInfo passes the
    // original result on.
    if (getFormalAppCode(code) != 0) return -1;
    return ZvSqliteUtils::insertRecord(local_.get(), accountTable, {code, server, accountType, id, info});
}

int DataManager::getFormalUserAccountInfo(int accountType, std::string& id, std::string& info)
{
    int code = 0;
    if (const int result = getFormalAppCode(code); result != 0) return result;
    SqliteCells cells;
    const int result = ZvSqliteUtils::getRecord(local_.get(), accountTable, {"app_code", "server_id", "account_type"},
                                                {code, server, accountType}, {"account_id", "account_info"}, cells);
    if (result == 0) {
        id = cells[0].asString();
        info = cells[1].asString();
    }
    return result;
}

// The info reads "pw:PASSWORD;act:DIGIT"; older ones are the password alone. A password may hold ";" itself.
int DataManager::getOrvelAccountInfo(std::string& id, std::string& password, int& activation)
{
    password.clear();
    activation = 0;
    std::string info;
    if (const int result = getFormalUserAccountInfo(1, id, info); result != 0) return result;

    if (!info.starts_with("pw:")) {
        password = info;
        return 0;
    }
    // The last ";" ends the password, so earlier ones stay in it. For "pw:a;b;act:1" end is 6, the
    // password is "a;b" and activation is 1. Without a ";" rfind gives npos, which min turns into
    // the text's length.
    const std::size_t end = std::min(info.rfind(';'), info.size());
    password = info.substr(3, end - 3);
    if (const std::size_t act = info.find("act:", end); act != std::string::npos) {
        activation = std::atoi(info.substr(act + 4, 1).c_str());
    }
    return 0;
}

int DataManager::clearFormalUserAccountInfo(int accountType)
{
    // Zero or less removes the accounts of every type. Neither branch filters by app code, so rows
    // of other users on this device go too.
    if (accountType <= 0) return ZvSqliteUtils::removeRecord(local_.get(), accountTable, {"server_id"}, {server});
    return ZvSqliteUtils::removeRecord(local_.get(), accountTable, {"server_id", "account_type"},
                                       {server, accountType});
}

int DataManager::removeFormalUserLoginInfo()
{
    int code = 0;
    // The code must be read before the login table is cleared, because it is stored there. If the
    // read fails, code stays 0.
    getFormalAppCode(code);
    forgetUser();
    return inLocalTransaction([&] {
        const int result =
            ZvSqliteUtils::removeRecord(local_.get(), accountTable, {"app_code", "server_id"}, {code, server});
        // The login table is cleared only once the account rows are gone, so a failure there keeps
        // the stored app code.
        return result != 0 ? result : ZvSqliteUtils::clearTable(local_.get(), loginTable);
    });
}
