#pragma once

#include "config/ItemCount.h"

#include <string>
#include <vector>

struct PackageTemplate;
enum class ScoreRank : int;

// The tab of the purchase store on which a package stands.
enum class PackageTagType : int { Clothes = 1, Limited = 2, Junior = 3, Daily = 4 };

// A bundle of items that is sold as one offer: what is in it, when it is open and how often the player has bought it.
//
// Some packages are open from a config time on. Others wait for a player who has trouble with a level: after so many
// poor results they are activated. Either may close some hours later.
class IapGiftPackageItem {
public:
    enum OpenType : int { Timed = 0, ForLevel = 1 };
    enum PriceType : int { Gold = 1, Diamonds = 2, RealMoney = 3, Free = 5, Trophies = 6, HeartValue = 7 };
    enum LimitType : int { Unlimited = 0, ForEver = 1, EachDay = 2, EachWeek = 3, EachSeason = 4 }; // 210 days
    enum PackageClass : int { MonthlyCard = 3, RandomBox = 4, Pass = 7 };

    explicit IapGiftPackageItem(const PackageTemplate& row);

    int id = 0;
    int packageClass = 0;
    std::vector<ItemCount> rewardItems;
    int taskId = 0; // which monthly card it is
    int contribution = 0;

    // --- price ---

    std::string iapId1, iapId2; // products of the platform store: this one, and one at the former price
    int priceType = 0, price = 0;
    int originalPrice = 0; // crossed out; 0 for none
    bool topLeftType = false;
    std::string topLeftText; // on a badge, if topLeftType is set

    // --- looks ---

    std::string packageName, text;
    std::string iconFile, modelFile, bannerFile;
    bool type = false; // shown with a list of its items, not as a single one
    PackageTagType tagType{};
    int taskStart = 0; // the level to be cleared before a tab shows it
    int arrange = 0;   // higher ones first
    bool popup = false;
    int popupUIType = 0;
    std::vector<std::string> popupIcons;

    // --- when it is open ---

    int openType = Timed;
    int startTime = 0;    // server time; 0 for a level's package that isn't activated
    int openDuration = 0; // seconds, 0: for ever
    int openTaskId = 0;   // the level that activates it
    int openTaskTimes = 0, openTaskProgress = 0;
    ScoreRank openTaskRank{}; // the best result that still counts

    bool isOpen() const;
    // Seconds until it closes; 0 when it doesn't.
    int getCooldownTime() const;

    // --- how often it can be bought ---

    int limitType = Unlimited;
    int limitTimes = 0;
    int buyedCount = 0;            // may be of a day or week that is over: ask getBuyedCount()
    int buyedCountRefreshTime = 0; // server time

    int getBuyedCount();
    bool isHavaBuyCount() { return limitType == Unlimited || getBuyedCount() < limitTimes; }
    // Seconds until the count begins anew; 0 when it doesn't.
    int getRefreshCountCooldownTime();
    void setBuyedCountDataByServer(int timesLeft, int refreshIn);

    // The item it is paid with; 0 for real money and for nothing.
    int getCurrencyId() const;
    // Whether several can be bought at once.
    bool isBatchBuy() const;
};
