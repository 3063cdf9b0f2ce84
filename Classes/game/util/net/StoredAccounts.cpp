/*
 * Reads and writes the remembered login type and accounts through DataManager, and shortens
 * addresses for display.
 */
#include "Classes/game/util/net/StoredAccounts.h"

#include "Classes/game/util/storage/DataManager.h"

LoginType storedLoginType()
{
    // Preset in case the store leaves it alone. Numbers outside 1 to 4 also end as DeviceLogin.
    int type = DeviceLogin;
    DataManager::getInstance()->getLoginAccountType(type);
    return type >= DeviceLogin && type <= AppleLogin ? LoginType(type) : DeviceLogin;
}

void storeAccount(AccountType type, const std::string& id, const std::string& info)
{
    DataManager* store = DataManager::getInstance();
    store->clearFormalUserAccountInfo(type);
    store->insertFormalUserAccountInfo(type, id, info);
}

void storeMakerAccount(const std::string& address, const std::string& password, int activation)
{
    storeAccount(MakerAccount, address, "pw:" + password + ";act:" + std::to_string(activation));
}

std::string shortenedAddress(const std::string& address)
{
    constexpr std::size_t Whole = 14, Head = 8, Tail = 4;
    // Longer addresses always come out with 15 characters, 8 + 3 + 4.
    return address.size() <= Whole ? address : address.substr(0, Head) + "***" + address.substr(address.size() - Tail);
}
