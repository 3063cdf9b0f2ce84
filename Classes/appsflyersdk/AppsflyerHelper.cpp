/*
 * Writes an event as one line of text and hands it to the Java side. The name comes first, then
 * the player, the installation's id and the type, then the caller's parameters in their order. The
 * special events only choose names and parameters and go through trackEvent, so its check of
 * consent covers them too.
 */
#include "Classes/appsflyersdk/AppsflyerHelper.h"

#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "engine/core/Log.h"
#include "engine/platform/JavaCalls.h"

#include <cstdio>

using namespace engine;

namespace {

constexpr char JavaClass[] = "com/orvel/utils/gx/AppsFlyerHelper";

// "i_5", "d_4.990", "s_text"
std::string typed(const Value& value)
{
    switch (value.kind()) {
    case Value::Kind::Int:
        return "i_" + value.asText();
    case Value::Kind::Text:
        return "s_" + value.asText();
    case Value::Kind::Float:
    case Value::Kind::Double: {
        // Room for the longest double: 309 digits before the point, with mark, sign, point and
        // three decimals, make 316 characters.
        char text[400];
        std::snprintf(text, sizeof text, "d_%.3f", value.asDouble());
        return text;
    }
    // Empty means a kind that cannot be sent. An empty text is not such a case, as it still gives
    // "s_".
    default:
        return {};
    }
}

} // namespace

void AppsflyerHelper::trackEvent(const std::string& name, const Parameters& parameters)
{
    if (!GdprManager::getInstance()->functionIsOpen(GdprFunction::Analytics)) return;
    Parameters all = {{"user", GameQuestions::get().playerId()}, {"aid", getAppsFlyerUniqueID()}, {"type", name}};
    all.insert(all.end(), parameters.begin(), parameters.end());

    // For player 7, the event "stage_clear" with stage 203 becomes
    // "event:stage_clear;user:i_7;aid:s_...;type:s_stage_clear;stage:i_203".
    std::string text = "event:" + name;
    for (const auto& [key, value] : all) {
        const std::string written = typed(value);
        // A value of another kind is reported and left out; the rest of the event still goes.
        if (written.empty())
            Log::assertionFailed(__FILE__, __func__, __LINE__);
        else
            text += ";" + key + ":" + written;
    }
    JavaCalls::call(JavaClass, "trackAppsFlyerEvent", "(Ljava/lang/String;)V", {text});
}

void AppsflyerHelper::trackIapEvent(int contentId, float revenue, const std::string& currency)
{
    // The content id is turned into text and so goes out marked "s_", while the revenue is marked
    // "d_" and has three decimals.
    trackEvent("AFEventPurchase", {{"AFEventParamContentId", std::to_string(contentId)},
                                   {"AFEventParamContentType", "Diamond"},
                                   {"AFEventParamRevenue", revenue},
                                   {"AFEventParamCurrency", currency}});
}

void AppsflyerHelper::trackRegisterEvent(int source, const std::string& alias)
{
    trackEvent("AFEventCompleteRegistration", {{"source", source}, {"alias", alias}});
}

void AppsflyerHelper::trackLoginEvent(int source) { trackEvent("AFEventLogin", {{"source", source}}); }

void AppsflyerHelper::trackLevelUpEvent(int level)
{
    trackEvent("AFEventLevelAchieved", {{"AFEventParamLevel", level}});
}

const std::string& AppsflyerHelper::getAppsFlyerUniqueID()
{
    static std::string id;
    // Kept once it is known. An empty answer is not kept, so the next call asks again.
    if (id.empty()) id = JavaCalls::callForText(JavaClass, "getAppsFlyerUniqueID", "()Ljava/lang/String;", {});
    return id;
}
