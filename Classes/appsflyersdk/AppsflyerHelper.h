#pragma once

#include "engine/data/Value.h"

#include <string>
#include <utility>
#include <vector>

// Events for the attribution service, which the Android side carries. Nothing is sent without the player's consent to
// analytics.
//
//     AppsflyerHelper::trackEvent("stage_clear", {{"stage", 203}, {"rank", "A"}});
class AppsflyerHelper {
public:
    // Whole numbers, real numbers and texts.
    using Parameters = std::vector<std::pair<std::string, engine::Value>>;

    static void trackEvent(const std::string& name, const Parameters& parameters = {});
    static void trackIapEvent(int contentId, float revenue, const std::string& currency);
    static void trackRegisterEvent(int source, const std::string& alias);
    static void trackLoginEvent(int source);
    static void trackLevelUpEvent(int level);

    // By which the service knows this installation; "" when the Android side has none.
    static const std::string& getAppsFlyerUniqueID();
};
