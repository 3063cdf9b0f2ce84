#pragma once

#include <string>

// What the loading screen shows.
class LoadingConfigHelper {
public:
    // One of the entries that the player has unlocked; 0 when there is none.
    static int randomLoadingConfigId();
    static std::string getRandomCfgTemplateInfoPath(int id);

    // Nothing in the game calls this.
    static std::string getRandomCfgTemplateSummaryTextId(int id);
};
