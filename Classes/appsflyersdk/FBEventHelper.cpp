/*
 * Joins an event's parameters into one text with "||" between keys and values, and passes it to
 * the Java side with the name. The map sorts by key: a purchase reads
 * "Currency||USD||Price||4.990000".
 */
#include "Classes/appsflyersdk/FBEventHelper.h"

#include "engine/platform/JavaCalls.h"

void FBEventHelper::logIapEvent(float price, const std::string& currency)
{
    logCustomEvent("Purchase", {{"Price", std::to_string(price)}, {"Currency", currency}});
}

void FBEventHelper::logCustomEvent(const std::string& name, const std::map<std::string, std::string>& parameters)
{
    std::string text;
    for (const auto& [key, value] : parameters) text += (text.empty() ? "" : "||") + key + "||" + value;
    engine::JavaCalls::call("com/orvel/utils/gx/FacebookHelper", "logFacebookEvent",
                            "(Ljava/lang/String;Ljava/lang/String;)V", {name, text});
}
