#pragma once

#include <map>
#include <string>

// Events for the social network, which the Android side carries.
class FBEventHelper {
public:
    static void logIapEvent(float price, const std::string& currency);
    static void logCustomEvent(const std::string& name, const std::map<std::string, std::string>& parameters);
};
