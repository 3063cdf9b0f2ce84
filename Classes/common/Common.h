#pragma once

#include "engine/core/Geometry.h"
#include "engine/data/Value.h"
#include "framework/bridge/ZvAudioController.h"

#include <string>
#include <string_view>

enum class GameNumber : int;
enum class QzChartboostLocation;

// What scenes share: the sounds, names of scenes, fonts and the list of products.
class Common {
public:
    static ZvAudioController sound;
    // Reads the sounds of the group "Common", so that buttons sound at once.
    static void loadCommonEffect();

    // "ChapterMap", "Room" ...; "P013" for a scene without a name. And back.
    static std::string getGameName(GameNumber number);
    static GameNumber getGameNumber(const std::string& name);

    // In units of a design 768 wide.
    static float getVisibleHeight();
    static std::string getDefaultButtonFont();

    // A map for each product, from the store's own list if it has written one, else from the package.
    static engine::ValueList getProductInfoArray();
    // The product ids of the package, joined by "||".
    static std::string getLocalIapIdList();

    static void showAds();
    static engine::Size getAdsSize();

    // Nothing in the game calls these.
    static std::string getDefaultFontForMultiLanguageText();
    // At every call.
    static void showChartBoost(bool force, QzChartboostLocation location);
    static void showChartBoostOnPlayButton();
};

// Constants of the application in each store's edition: find("Google:THIS_APP_STORE_URL").
struct CommonTemplate {
    std::string Key, Value;

    static const CommonTemplate* find(std::string_view key);
};
