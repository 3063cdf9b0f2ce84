#pragma once

#include "Classes/game/util/items/ClothesSet.h"

#include <map>
#include <string>
#include <vector>

// Small records of the player's state. Times are server times in seconds.

// Who the player is, and how they look to others.
class PlayerData {
public:
    ClothesSet clothesSet;
    std::string greeting;
    std::string name;
    int userCode = 0;
    int imageBgId = 2000001; // the room background of the profile image
    int frameId = 0;         // the avatar frame
    std::string accountId;   // at the maker's
    std::string fbId, fbName;

    const ClothesSet& getClothesSet() const { return clothesSet; }
    // All but the item that reshapes the body.
    void setClothesSet(const ClothesSet& outfit);

    int getSkin() const { return clothesSet.skin; }
    // Looks without a number are the first ones.
    int getHair() const { return clothesSet.hairType > 0 ? clothesSet.hairType : 1; }
    int getMakeup() const { return clothesSet.makeupType > 0 ? clothesSet.makeupType : 1; }
    int getDress() const { return clothesSet.dressType > 0 ? clothesSet.dressType : 1; }
    void setSkin(int skin) { clothesSet.skin = skin; }
    void setHair(int type) { clothesSet.hairType = type; }
    void setMakeup(int type) { clothesSet.makeupType = type; }
    void setDress(int type) { clothesSet.dressType = type; }
};

// How many spins of the prize wheel are left. They come in batches with a pause between them, and end for the day.
class AdsDrawStatus {
public:
    int playTimes = 0;     // left in this batch
    int nextPlayTime = 0;  // when the next batch opens
    int dailyTimes = 0;    // left today
    int nextDailyTime = 0; // when the next day's come

    // Opens the next batch, or the next day's, when its time has come.
    bool isCanDraw();
    // 0 while there are spins left.
    int getNextRefrishTime() const;
    // A new day at this time.
    void startDay(int time);
};

class MonthlyCardData {
public:
    std::map<int, int> cards; // when each kind of card ends

    void onBuyMonthlyCard(int kind, int days);
    bool isOpen(int kind) const;
    // Seconds left, negative for an ended card; -1 without one.
    int getCD(int kind) const;
};

class MysteryShopData {
public:
    int nextRefreshTime = 0; // 0: nothing received yet
    std::vector<int> itemIds;
    int adsRefreshTimes = 0; // refreshes for a video that are left today

    // Seconds left; negative when a refresh is due.
    int getNextRefrshCD();
    void clear() { *this = {}; }
};
