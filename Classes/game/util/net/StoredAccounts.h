#pragma once

#include <string>

// What the device remembers of the ways to log in.

enum LoginType { DeviceLogin = 1, MakerLogin = 2, SocialLogin = 3, AppleLogin = 4 };
enum AccountType { AllAccounts = 0, MakerAccount = 1, SocialAccount = 2, AppleAccount = 3 };

// The device's own account while there is none.
LoginType storedLoginType();
// In place of the former one of its type.
void storeAccount(AccountType type, const std::string& id, const std::string& info);
void storeMakerAccount(const std::string& address, const std::string& password, int activation = 0);
// "lina.lan***.org": as it is shown where others might look on.
std::string shortenedAddress(const std::string& address);
