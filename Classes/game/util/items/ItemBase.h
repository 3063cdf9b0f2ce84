#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Where an item can be got.
enum class ItemBaseAccess : int {
    DressShop = 1,
    MysteryShop,
    CrownShop,
    TrophyShop,
    HeartShop,
    Lottery1,
    Lottery2,
    Lottery3,
    Recipe,
    Achievement,
    Outfit,
    Dyeing,
    Synthesis,
    Event,
    SignIn,
    Contest,
    OneTimeReward,
    GiftPackage,
    TimedReward,
    LevelReward1,
    LevelReward2,
    LevelReward3,
    LevelReward4,
    LevelReward5,
    RandomBox,
    Upgrade = 28,
};
inline bool isRewardAccess(ItemBaseAccess access)
{
    return access >= ItemBaseAccess::LevelReward1 && access <= ItemBaseAccess::LevelReward5;
}

// An item of the game: what the tables say of it, and what the player has of it. ItemDataManager owns all of them;
// pointers to them live until it builds its catalogue again. Currencies, values of the player and tokens are plain
// ones.
class ItemBase {
public:
    // Item types that no id gives.
    static constexpr int OutfitType = 99999, CustomOutfitType = 99998, SkinType = 9999999;

    ItemBase() = default;
    virtual ~ItemBase() = default;
    ItemBase(const ItemBase&) = delete;
    ItemBase& operator=(const ItemBase&) = delete;

    int id = 0;
    int type = 0;
    std::string name;
    int star = 0;
    std::string description;
    std::string iconFile;
    int64_t hideUntil = 0; // a server time; 0 hides it always, 1 never
    int maxCount = 0;
    int currency = 0; // the item that pays the price
    int price = 0;
    std::map<ItemBaseAccess, std::vector<int>> accessMap; // the shops, tasks, events ... of each kind
    int reward = 0;

    int count = 0;
    bool isFavorite = false;
    bool isNewItem = false;
    // Of clothes: ever obtained; the last change was the first of them; when that was; and in which order.
    bool isActivated = false;
    bool isNewlyActivated = false;
    int activateTime = 0;
    int dbIndex = 0;

    virtual std::string getIconFile() const { return iconFile; }
    // At a server time, or now.
    bool isHide(int64_t time = 0) const;
    // Stored marks last until they are cleared, also over restarts.
    void setIsNewItem(bool isNew, bool store);

    // The only way to give or to take. Keeps the count between 0 and its limit, marks what is new, tells the screens
    // and counts for tasks.
    virtual void changeItemCount(int delta);
    // What she is told that she has. Pass points go into the pass that is running, so it is the pass that tells.
    int countToShow() const;
    // For a player who leaves.
    virtual void restorePlayerData();

    // Nothing in the game calls this.
    bool isCanGetInLevelReward() const;

protected:
    // Within 0 and the limit. True for the first of its kind.
    bool addToCount(int delta);
    void changeItemCountEvent(int delta);
};
