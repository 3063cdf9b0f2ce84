#pragma once

#include "config/ItemCount.h"

#include <functional>
#include <string>
#include <vector>

// What the rest of the game tells the scene on stage, by named events. Each owns its payload and may have any number of
// listeners; without a scene it is lost.
//
//     Events::get().dispatch("EVENT_SHOW_TEXTTIPS", std::string("..."));
//
//   event                                payload                   the scene
//   EVENT_SHOW_TEXTTIPS                  std::string               shows a text tip
//   EVENT_SHOW_ERROR_TIPS                ErrorTip                  shows a text tip with the error's number
//   EVENT_SHOW_TOPTPIPS                  int: kind of notice       says that a task is done
//   EVENT_SHOW_AWARD                     std::vector<ItemCount>    shows the items one after the other
//   EVENT_SHOW_AWARD_WITH_CUSTOM_DATA    GetRewardEvnetData        the same as the data wants it
//   EVENT_SHOW_COVERLAYER, EVENT_HIDE_COVERLAYER                   puts the busy cover up and takes it down
//   99TopItemUpdate                      int: item id              refreshes a currency
//   99Outfit                             int: outfit id            refreshes what counts outfits (never raised yet)
//   99DailyUpdate, 99HourlyUpdate                                  onDailyUpdate, onHourlyUpdate
//   zvServerLogout                       std::string: message      goes back to the title
//   zvServerMaintenance                  std::string: message|||url  the same
//   sharePhotoCompleted                                            rewards the share
//   zvStoreIapPurchasedNotif, zvGetFree...Notif, zvInterstitial...Notif, zvAdsClick    purchases and advertising

enum class GameErrorCode : int;

struct ErrorTip {
    std::string message;
    GameErrorCode code{};
    int status = 0;
};

// Rewards to show. (The name is spelt as everybody spells it.)
struct GetRewardEvnetData {
    int kind = 0; // 1: they were bought
    bool withSkip = false;
    bool showRewardsAtEnd = false;
    int zOrder = 2999;
    int startIndex = 0;
    std::function<void()> onFinished;
    std::vector<ItemCount> rewards;
};

// The ribbon of an item's detail popup.
enum class RibbonType : int {
    None = 1,
    Reward = 2,
    Purchase = 3,
    Rarity = 4,
    Reward2417 = 5,
    Reward2416 = 6,
};

// The button below an item's detail popup.
enum class ButtonType : int {
    None = 1,
    Get = 2,
    Share = 3,
};

enum class CongratNoticeType : int { Achievement = 0, Outfit = 1 };
struct CongratNotice {
    CongratNoticeType type = CongratNoticeType::Achievement;
    int id = 0;
};
