/*
 * Gives scenes the shared sounds, names, fonts, product lists, advertising calls and constants of
 * the application. Most methods only pass a call on with fixed arguments. The constants are built
 * from the settings at the first CommonTemplate::find and kept from then on, so the settings have
 * to be complete by then. The product list may come from the store's own copy, but the list of
 * product ids is read from the package.
 */
#include "Classes/common/Common.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/game/scene/SceneTable.h"
#include "config/ConfigLanguageSetting.h"
#include "config/Settings.h"
#include "config/tables/Sounds.h"
#include "engine/core/Lookup.h"
#include "engine/data/PropertyList.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"

#include <map>
#include <set>

namespace {

constexpr char ProductFile[] = "productInfo.plist";
constexpr int Chinese = 1;
constexpr char ChineseFont[] = "fonts/fzzy_gbk.ttf";
constexpr char BannerType = '5';

std::string packagedProducts() { return std::string("store/") + ProductFile; }

// std::less<> lets find() search with a string_view, without making a string for each lookup.
std::map<std::string, CommonTemplate, std::less<>> constants()
{
    const Settings::Addresses& addresses = settings().addresses;
    std::map<std::string, CommonTemplate, std::less<>> rows;
    for (const std::string platform : {"Google", "Amazon", "iOS"}) {
        const auto add = [&](const char* name, std::string value) {
            const std::string key = platform + ":" + name;
            rows[key] = {key, std::move(value)};
        };
        // Ends up in the feedback subject: Google gives "|Feedback about Silk Parade!(Android) V"
        // after the mail address, iOS has nothing in front of " V".
        const std::string edition = platform == "Google" ? "(Android)" : platform == "Amazon" ? "(Amazon)" : "";
        const std::string bannerId = platform == "iOS" ? "none" : "xxxxxxxxxxxxx";
        add("THIS_APP_ID", settings().application.id);
        add("THIS_APP_STORE_URL", addresses.storeLink);
        add("THIS_APP_STORE_URL_LONG", addresses.storePage);
        add("GOOGLE_ADS_ID", bannerId);
        add("GOOGLE_ADS_ID_INTERSTITIAL", bannerId);
        add("EMAIL_FEEDBACK", addresses.feedbackMail + "|Feedback about Silk Parade!" + edition + " V");
        add("EMAIL_SHARE", "|Silk Parade!|Come and dress up with me in Silk Parade! %s");
        // Only the iOS rows have this name; the same name under "Google:" or "Amazon:" isn't in
        // the map.
        if (platform == "iOS") add("RATE_URL_NEW", addresses.storeLink);
    }
    return rows;
}

} // namespace

ZvAudioController Common::sound;

void Common::loadCommonEffect()
{
    for (const SoundTemplate* row : SoundTemplate::Lis("Common")) sound.preloadOne(row->Key);
}

std::string Common::getGameName(GameNumber number) { return sceneName(number); }
GameNumber Common::getGameNumber(const std::string& name) { return sceneNumber(name); }

float Common::getVisibleHeight()
{
    const Size visible = View::get().visibleSize();
    // Scales the height by the ratio of design width to visible width: with a design 768 wide,
    // 1080 x 1920 gives about 1365.
    return visible.height / visible.width * DesignSize.width;
}

std::string Common::getDefaultFontForMultiLanguageText()
{
    return ConfigLanguageSetting::instance()->getCurLanguage() == Chinese ? ChineseFont : "Arial";
}

std::string Common::getDefaultButtonFont()
{
    return ConfigLanguageSetting::instance()->getCurLanguage() == Chinese ? ChineseFont : "game_arial";
}

ValueList Common::getProductInfoArray()
{
    const std::string stored = QzUtils::getCachesFolderPath("store") + ProductFile;
    // One file is taken whole; the two lists are never merged.
    return PropertyList::readList(QzUtils::fileExists(stored) ? stored : packagedProducts());
}

std::string Common::getLocalIapIdList()
{
    // The set drops duplicates and sorts: products b, a, a give "a||b". Products without a
    // "productID" are passed over.
    std::set<std::string> ids;
    for (const Value& product : PropertyList::readList(packagedProducts()))
        if (const auto id = product.map().find("productID"); id != product.map().end()) ids.insert(id->second.asText());
    std::string list;
    for (const std::string& id : ids) list += (list.empty() ? "" : "||") + id;
    return list;
}

void Common::showAds()
{
    // The pointer is used unchecked, which relies on constants() adding GOOGLE_ADS_ID for
    // "Google". Renaming that row means changing this key too.
    QzUtils::showAds(CommonTemplate::find("Google:GOOGLE_ADS_ID")->Value, BannerType, -2, -1, 0, 0, QzAlignment::None,
                     {});
}

// Asks with the same type that showAds() uses, so the size belongs to that banner.
Size Common::getAdsSize() { return QzUtils::getAdsSize(BannerType); }

void Common::showChartBoost(bool force, QzChartboostLocation location) { QzUtils::showChartboost(1, force, location); }

void Common::showChartBoostOnPlayButton() { QzUtils::showChartboostOnPlayButton(true, 1); }

const CommonTemplate* CommonTemplate::find(std::string_view key)
{
    static const auto rows = constants();
    return lookUp(rows, key);
}
