#pragma once

#include "Classes/brightmere/BrightmereEvent.h"
#include "config/ItemCount.h"

#include <cstdint>
#include <string>
#include <vector>

enum class GameNumber : int;
struct LevelResultRecord;

// Why the player gains something. Each kind of thing has numbers of its own for it, which BrightmereItems.cpp lists.
enum class BrightmereSource : int {
    Purchase = 100,
    Package = 150,
    FreeOffer = 200,
    PrizeWheel = 300,
    Event = 400,
    EventDraw = 401,
    FreeCardTemplate = 1000,
    Level = 1100,
    LevelBonus = 1200,
    BoutiqueGold = 2100, // clothes
    BoutiqueDiamonds = 2200,
    CrownShop = 2300,
    TrophyShop = 2400,
    MysteryShop = 2500,
    HeartShop = 2600,
    TimedGift = 2700,
    DesignStudio = 3000,
    FragmentSynthesis = 3100,
    DyeingStudio = 3200,
    DressUpgrade = 3300,
    DailyTask = 5100,
    SignIn = 5200,
    Achievement = 5300,
    DailyGoal = 5400,
    OutfitCollection = 5500,
    WeeklyTask = 5600,
    ContestResult = 6100,
    ContestVote = 6200,
    ContestVoteBonus = 6300,
    Share = 7000,
    Mail = 8000,
    LimitedTask = 12008,
    CardTemplateOnPage = 12009,
    CardTemplateInEditor = 12010,
    StaminaRecovery = 100000,
    AgeSurvey = 110000,
    FirstPurchase = 130000,
};

// Analytics for the publishing partner. Nothing is sent without the player's consent, and nothing is sent twice.
//
//     BrightmereHelper::trackSingleEvent("shareClick", {source, 0});
class BrightmereHelper {
public:
    static void trackSingleEvent(const std::string& action, engine::ValueList parameters = {});
    // All in one request.
    static void trackEvent(const std::vector<BrightmereEvent>& events);

    // The way the partner writes levels: 20003 for level 3 of chapter 2, "s" behind side levels.
    static std::string brightmereLevel(int taskId);
    // The group of this build, a number that every request names.
    static inline std::string s_confVersion;
    static void initABType() { s_confVersion = "1440002"; }

    // Seconds since the login or the last call; 0 before the login.
    static int getBrightmereSessionTime();
    // Seconds since the last call; 0 for the first one.
    static int calculateDownloadDuration();
    // A step on the way to the title's buttons: in part 1 versions and files, in part 2 the game's data.
    static void trackDownload(int step, const std::string& detail = {}, const std::string& secondDetail = {},
                              int part = 1);

    // The number of the session and server times, kept by those who start, pause and log in.
    static inline int s_sessionId = 1;
    static inline int64_t s_enterBackgroundTime = 0;
    static inline int64_t s_loginTime = 0;

    // --- sessions (BrightmereSession.cpp) ---

    // The player stops playing, or a day ends: how long it was, where, and what the player has. False when there was no
    // session to tell of.
    static bool trackSessionEnd();
    static BrightmereEvent genCurrencyEvent();
    // The player is back, with so many points of stamina more; `newDay` for one who has played through midnight.
    static BrightmereEvent genLoginEvent(int regainedStamina, bool newDay);

    // --- events that many screens share (BrightmereItems.cpp) ---

    static BrightmereEvent genSingleRewardItemEvent(int itemId, int count, BrightmereSource source, int extra = 0);
    static std::vector<BrightmereEvent> genRewardItemEvents(const std::vector<ItemCount>& items,
                                                            BrightmereSource source, int extra = 0);
    // What the destinations mean is the callers' business.
    static BrightmereEvent genConsumptionEvent(int itemId, int count, int destination, int extra = 0);
    // "" for all but currencies, tokens and tickets.
    static std::string getConsumptionEventName(int itemId);
    static std::string getShareSource(GameNumber scene);

    // --- the end of a level (BrightmereLevel.cpp) ---

    struct StageClear {
        bool played = true;      // false for a fast clear
        bool firstClear = false; // with a rank better than F
        int hintsShown = 0;
    };
    static void handleStageClearData(const LevelResultRecord& result, const StageClear& clear);
};
